/*
 * Builds the list of voice entries for a student and decides which of them are open. FindAll joins
 * three sources: her normal lines, her event lines, and the common lines that FindCommon tests
 * against the audio files. The two From methods turn table rows into entries and give null for
 * what shall not be listed; FindAll drops those nulls. Only then does CheckCVOpenCondition set
 * isUnlocked, which is false on a new entry.
 */
namespace Zorv.Screens;

/// <summary>One entry of a student's voice collection: lines that belong together.</summary>
public sealed class CVCollectionInfo
{
    private CVCollectionInfo(CVCollectionType type, long displayOrder, string title)
    {
        CVCollectionType = type;
        DisplayOrder = displayOrder;
        LocalizeCVGroup = title;
    }

    public CVCollectionType CVCollectionType { get; }
    public long DisplayOrder { get; }

    /// <summary>The text key of its title.</summary>
    public string LocalizeCVGroup { get; }

    /// <summary>Below 1, no rank is asked for.</summary>
    public long UnlockFavorRank { get; private init; }

    /// <summary>The event whose story opens it; below 1, none.</summary>
    public long UnlockEventSeason { get; private init; }
    public long ScenarioGroupId { get; private init; }

    /// <summary>The clips of each line, and how long it lasts; 0 is as long as they are.</summary>
    public List<(string[] Clips, float Seconds)> AudioClipPathList { get; private init; } = [];

    public bool isUnlocked { get; private set; }

    /// <summary>Null for lines that no collection lists.</summary>
    public static CVCollectionInfo? From(IEnumerable<CharacterDialogInfoBase> dialog)
    {
        // Sorted first because the foremost line speaks for the whole group: it gives type, order,
        // title and conditions.
        CharacterDialogInfoBase[] lines = [.. dialog.OrderBy(static line => line.DisplayOrder)];
        // An empty group fails this pattern too. Later lines aren't asked whether they are
        // visible.
        if (lines is not [{ CollectionVisible: true } first, ..])
            return null;
        // Null for a line that belongs to no event. Season and scenario group then become 0, which
        // counts as no condition.
        var ofEvent = first as CharacterDialogEventInfo;
        return new(first.CVCollectionType, first.DisplayOrder, first.LocalizeCVGroup)
        {
            UnlockFavorRank = (first as CharacterDialogInfo)?.UnlockFavorRank ?? 0,
            UnlockEventSeason = ofEvent?.UnlockEventSeason ?? 0,
            ScenarioGroupId = ofEvent?.ScenarioGroupId ?? 0,
            AudioClipPathList = [.. lines.Select(static line => (ClipsOf(line), line.Duration / 1000f))],
        };
    }

    /// <summary>
    /// The table gives a length and a getter by index, so the array is built by calling the getter
    /// for 0 up to length - 1. A length of 0 gives an empty array.
    /// </summary>
    private static string[] ClipsOf(CharacterDialogInfoBase line) => GameSetting.Language == Language.Kr
        ? [.. Enumerable.Range(0, line.VoiceClipsKrLength).Select(line.VoiceClipsKr)]
        : [.. Enumerable.Range(0, line.VoiceClipsJpLength).Select(line.VoiceClipsJp)];

    /// <summary>A line that every student may have, under the title and at the place of `shown`. Null when she hasn't said it.</summary>
    public static CVCollectionInfo? From(string voiceName, VoiceRoomExcel row, VoiceRoomExcel shown)
    {
        // The folder is the part of the clip name before its first underscore: `Abc_Hello` is
        // looked for at `Audio/VOC_JP/JP_Abc/Abc_Hello`.
        var clip = voiceName + row.AudioClipJp;
        return !MediaService.AudioFileExist($"Audio/VOC_JP/JP_{clip.Split('_')[0]}/{clip}") ? null
            : new(row.CVCollectionType, shown.DisplayOrder, shown.LocalizeCVGroup)
            {
                UnlockFavorRank = row.UnlockFavorRank,
                AudioClipPathList = [([clip], 0)]
            };
    }

    /// <summary>
    /// Both conditions must hold. With UnlockFavorRank 5, rank 4 keeps the entry locked and rank 5
    /// opens it, if the event allows. The result is stored, so it must be asked again after the
    /// rank or the story history changes.
    /// </summary>
    public void CheckCVOpenCondition(CharacterObject character) =>
        isUnlocked = (UnlockFavorRank < 1 || character.FavorRank >= UnlockFavorRank)
        && (UnlockEventSeason < 1 || ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDB(UnlockEventSeason, ScenarioGroupId));

    /// <summary>Everything that she can be heard saying.</summary>
    public static List<CVCollectionInfo> FindAll(CharacterObject character)
    {
        var dialogs = DataManager.Need<CharacterDialogData>();
        var found = new List<CVCollectionInfo?>();
        if (dialogs.TryGetAllNormalCVList(character.UniqueId, out var normal))
            found.AddRange(normal!.Values.Select(From));
        if (dialogs.TryGetAllEventCVList(character.UniqueId, out var events))
            found.AddRange(events!.Values.Select(From));
        found.AddRange(FindCommon(dialogs, character));
        List<CVCollectionInfo> all = [.. found.OfType<CVCollectionInfo>()];
        foreach (var entry in all)
            entry.CheckCVOpenCondition(character);
        return all;
    }

    private static IEnumerable<CVCollectionInfo?> FindCommon(CharacterDialogData dialogs, CharacterObject character)
    {
        // `other` and `barred` may be read only when their flag is true; the conditions below test
        // the flag first.
        var hasOther = dialogs.TryGetVoiceRoomExceptionExcelForCharacterId(character.UniqueId, out var other);
        var hasBarred = dialogs.TryGetVoiceRoomExceptionExcelForSquadType(character.SquadType, out var barred);
        var isReplaced = hasOther && (int)other.LinkedCharacterVoicePrintType == 1;
        // When she is replaced, the linked character's voice name stands in for her own in the
        // whole search.
        var own = AudioService.ModelNameToVoiceName(isReplaced ? other.LinkedCharacterName : character.CharacterExcel.ModelPrefabName);
        foreach (var rows in dialogs.GetEtcVoiceCategoryDictionary().Values)
        {
            // Counts the entries given out in this category, and so points at the row whose title
            // the next linked line takes.
            var count = 0;
            foreach (var row in rows)
                if (row.CollectionVisible && !(hasBarred && barred.GetBlackListNameHashArray().Contains(row.NameHash))
                    && From(own, row, row) is CVCollectionInfo entry)
                {
                    count++;
                    yield return entry;
                }
            if (!hasOther || other.LinkedCharacterVoicePrintType != CVPrintType.Add)
                continue;
            // The linked one's lines follow her own, under the titles that come next.
            var linked = AudioService.ModelNameToVoiceName(other.LinkedCharacterName);
            // With 5 rows and 2 lines of her own, the first linked clip that exists takes title
            // and order from rows[2], the next from rows[3]. At 5 the test stops the search, which
            // also keeps the index in range. Clip, type and rank still come from `row`.
            foreach (var row in rows)
                if (count < rows.Count && From(linked, row, rows[count]) is CVCollectionInfo entry)
                {
                    count++;
                    yield return entry;
                }
        }
    }
}
