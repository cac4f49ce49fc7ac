/*
 * Indexes the spoken lines of characters and picks which line or group to play. Each row is
 * wrapped in an info object at load and filed by character; lines sharing a GroupId are gathered
 * anew on each request. Ordinary lines are filtered by birthday, season and DialogOccasion before
 * a group is chosen, while event lines are matched by event and condition detail, with fallbacks.
 * Random choices draw on one shared generator. Results depend on today's date and the current
 * player, so the same call can answer differently from day to day.
 */
namespace Zorv.Data;

/// <summary>One spoken line, of the ordinary table or of an event's. What picking asks of every line is deciphered once.</summary>
public abstract class CharacterDialogInfoBase(ICharacterDialogExcel row)
{
    /// <summary>
    /// Properties with an initializer are read from the row once, at construction; those written
    /// with an arrow go back to the row on each access. A column that a filter or index asks for
    /// belongs with the first kind.
    /// </summary>
    public long CharacterId { get; } = row.CharacterId;
    public DialogCategory DialogCategory { get; } = row.DialogCategory;
    public DialogCondition DialogCondition { get; } = row.DialogCondition;
    public long GroupId { get; } = row.GroupId;
    public long DisplayOrder => row.DisplayOrder;
    public string ActionName => row.ActionName;
    public long Duration => row.Duration;
    public DialogType DialogType => row.DialogType;
    public string LocalizeKR => row.LocalizeKR;
    public string LocalizeJP => row.LocalizeJP;
    public int VoiceClipsKrLength => row.VoiceClipsKrLength;
    public int VoiceClipsJpLength => row.VoiceClipsJpLength;
    public bool CollectionVisible => row.CollectionVisible;
    public CVCollectionType CVCollectionType => row.CVCollectionType;
    public string LocalizeCVGroup { get; } = row.LocalizeCVGroup;
    public string AnimationName => row.AnimationName;

    /// <summary>
    /// The index runs from 0 to VoiceClipsKrLength - 1.
    /// </summary>
    public string VoiceClipsKr(int index) => row.VoiceClipsKr(index);

    public string VoiceClipsJp(int index) => row.VoiceClipsJp(index);
}

public class CharacterDialogInfo(CharacterDialogExcel excel) : CharacterDialogInfoBase(excel)
{
    public CharacterDialogExcel Excel => excel;
    /// <summary>
    /// Anniversary and the two dates are copied because Filter asks them of every candidate line.
    /// </summary>
    public Anniversary Anniversary { get; } = excel.Anniversary;
    public string StartDate { get; } = excel.StartDate;
    public string EndDate { get; } = excel.EndDate;
    public bool ApplyPosition => excel.ApplyPosition;
    public float PosX => excel.PosX;
    public float PosY => excel.PosY;
    /// <summary>
    /// Not looked at by the picking methods of CharacterDialogData; it is only passed on to the
    /// caller.
    /// </summary>
    public long UnlockFavorRank => excel.UnlockFavorRank;
}

public class CharacterDialogEventInfo(CharacterDialogEventExcel excel) : CharacterDialogInfoBase(excel)
{
    public CharacterDialogEventExcel Excel => excel;
    public long EventId { get; } = excel.EventID;
    /// <summary>
    /// WithDetail compares the detail and its value together; None with 0 marks a line that serves
    /// as the fallback.
    /// </summary>
    public DialogConditionDetail DialogConditionDetail { get; } = excel.DialogConditionDetail;
    public long DialogConditionDetailValue { get; } = excel.DialogConditionDetailValue;
    public long UnlockEventSeason => excel.UnlockEventSeason;
    public long ScenarioGroupId => excel.ScenarioGroupId;
    /// <summary>
    /// Key of the second event index, which TryGetAllEventCVList reads. The picking methods go by
    /// CharacterId instead.
    /// </summary>
    public long OriginalCharacterId { get; } = excel.OriginalCharacterId;
}

/// <summary>What characters say, and which of it now. Lines that are spoken in one go share a group.</summary>
public class CharacterDialogData : DataBase
{
    private Dictionary<long, List<CharacterDialogInfo>> dialogs = [];
    private Dictionary<long, List<CharacterDialogEventInfo>> eventDialogs = [];
    /// <summary>
    /// Holds the same info objects as eventDialogs, filed under OriginalCharacterId.
    /// </summary>
    private Dictionary<long, List<CharacterDialogEventInfo>> characterIdEventDialogDict = [];
    private Dictionary<(long EventId, DialogCategory Category), HashSet<long>> eventCharacterIdSet = [];
    private Dictionary<string, List<VoiceRoomExcel>> voiceRoomCategoryList = [];
    private Dictionary<long, VoiceRoomExceptionExcel> characterIdVoiceRoomExceptionDict = [];
    private Dictionary<SquadType, VoiceRoomExceptionExcel> squadTypeVoiceRoomExceptionDict = [];

    /// <summary>
    /// Shared by all random picks here, so each draw moves the sequence on for the next one.
    /// </summary>
    public IRandomService random { get; } = new PseudoRandom();

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterDialogExcelTable>();
        LoadTableFromAsset<CharacterDialogEventExcelTable>();
        LoadTableFromAsset<VoiceRoomExcelTable>();
        LoadTableFromAsset<VoiceRoomExceptionExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        dialogs = DataManager.GetTable<CharacterDialogExcelTable>().Rows().Select(row => new CharacterDialogInfo(row))
            .ListsBy(info => info.CharacterId);
        // Kept as a list because three indexes are built from it; a lazy query would wrap every
        // row anew for each.
        var eventLines = DataManager.GetTable<CharacterDialogEventExcelTable>().Rows().Select(row => new CharacterDialogEventInfo(row))
            .ToList();
        eventDialogs = eventLines.ListsBy(info => info.CharacterId);
        characterIdEventDialogDict = eventLines.ListsBy(info => info.OriginalCharacterId);
        // Sets, so that a character with many lines in an event is held once and does not weigh
        // more in GetRandomCharacterIdForEvent.
        eventCharacterIdSet = eventLines.ListsBy(info => (info.EventId, info.DialogCategory), info => info.CharacterId)
            .ToDictionary(group => group.Key, group => group.Value.ToHashSet());
        voiceRoomCategoryList = DataManager.GetTable<VoiceRoomExcelTable>().Rows().ListsBy(row => row.VoiceCategory);
        var exceptions = DataManager.GetTable<VoiceRoomExceptionExcelTable>().Rows().ToList();
        // Rows are split by ExceptionTarget first, so that each is filed only under the column it
        // is aimed at.
        characterIdVoiceRoomExceptionDict = exceptions.Where(row => row.ExceptionTarget == CVExceptionTarget.CharacterId)
            .FirstBy(row => row.CharacterId);
        squadTypeVoiceRoomExceptionDict = exceptions.Where(row => row.ExceptionTarget == CVExceptionTarget.SquadType)
            .FirstBy(row => row.SquadType);
    }

    public override bool ValidateData() => true;

    public long GetRandomCharacterIdForEvent(long eventId, DialogCategory dialogCategory)
    {
        // A mini event is looked up under its OriginalEventContentId, since the lines are filed
        // under that id. Without event data or a matching season the given id is used as it is.
        if (DataManager.Get<EventContentData>() is EventContentData events
            && events.TryGetSeasonInfo(eventId, EventContentType.MiniEvent, out var season))
            eventId = season.OriginalEventContentId;
        // 0 means that no character has a line for this event and category.
        return eventCharacterIdSet.TryGetValue((eventId, dialogCategory), out var characters) ? characters.RandomElement(random) : 0;
    }

    /// <summary>
    /// Ignores dates, birthdays and occasions, so a true answer does not promise that GetDialogList
    /// finds something today.
    /// </summary>
    public bool Any(DialogCategory category, long characterId, DialogCondition condition) =>
        dialogs.TryGetValue(characterId, out var lines)
        && lines.Exists(line => line.DialogCategory == category && line.DialogCondition == condition);

    public bool HasData(DialogCategory category, long characterId) =>
        dialogs.TryGetValue(characterId, out var lines) && lines.Exists(line => line.DialogCategory == category);

    /// <summary>
    /// Chooses a group first and then a line inside it, so a line's chance depends on the size of
    /// its group. Null when no group fits.
    /// </summary>
    public CharacterDialogInfo? PickRandomOne(DialogCategory category, long characterId, DialogCondition condition, long ignoreGroupId) =>
        GetDialogList(category, characterId, condition, ignoreGroupId) is { Count: > 0 } group ? group.RandomElement(random) : null;

    /// <summary>What she says when a draw or a gift brings her. Her introduction is for the first time.</summary>
    public CharacterDialogInfo? PickGreeting(long characterId, bool isNew) =>
        (isNew ? null : PickRandomOne(DialogCategory.CharacterGet, characterId, DialogCondition.Enter, 0))
        ?? PickRandomOne(DialogCategory.CharacterGet, characterId, DialogCondition.Idle, 0);

    /// <summary>
    /// Draws from the lines of all characters together. Neither Filter nor the grouping is applied,
    /// so a character with more matching lines comes up more often.
    /// </summary>
    public CharacterDialogInfo? PickRandomOne(DialogCategory category, DialogCondition condition)
    {
        var lines = dialogs.Values.SelectMany(list => list)
            .Where(line => line.DialogCategory == category && line.DialogCondition == condition).ToList();
        return lines.Count > 0 ? lines.RandomElement(random) : null;
    }

    /// <summary>The group to play now. A character with a single group says it on any day.</summary>
    public List<CharacterDialogInfo>? GetDialogList(DialogCategory category, long characterId, DialogCondition condition,
        long ignoreGroupId)
    {
        if (!dialogs.TryGetValue(characterId, out var all))
            return null;
        var groups = Groups(all.Where(line => line.DialogCategory == category && line.DialogCondition == condition));
        // Returns before any filtering, with null if there is no group at all.
        if (groups.Count <= 1)
            return groups.FirstOrDefault();
        var (userBDay, characterBDay) = BirthDays(characterId);
        // Lines that do not fit today are dropped inside each group, and groups left empty are
        // removed. The reads of group[0] below rely on that.
        groups = [.. groups.Select(group => Filter(group, userBDay, characterBDay)).Where(group => group.Count > 0)];
        if (groups.Count == 0)
            return null;
        // On Enter, an occasion beats chance, in this order: last battle, the player's birthday,
        // the character's birthday, a season. Passing false to CheckSeasonDate keeps undated
        // groups from counting as seasonal. An occasion is returned even if it has the ignored
        // group id.
        if (condition == DialogCondition.Enter && (groups.Find(group => DialogOccasion.IsOfLastBattle(group[0].LocalizeCVGroup))
            ?? groups.Find(group => group[0].Anniversary == Anniversary.UserBDay)
            ?? groups.Find(group => group[0].Anniversary == Anniversary.StudentBDay)
            ?? groups.Find(group => CheckSeasonDate(group[0], false))) is List<CharacterDialogInfo> occasion)
            return occasion;
        // No occasion applies, or the condition is not Enter: a group is drawn at random, leaving
        // out the one just played where possible.
        return PickGroup(groups, ignoreGroupId);
    }

    /// <summary>All groups that fit today: birthdays first, then the season's, then the rest.</summary>
    public List<List<CharacterDialogInfo>>? GetAllIdleDialogList(DialogCategory category, long characterId)
    {
        if (!dialogs.TryGetValue(characterId, out var all))
            return null;
        var (userBDay, characterBDay) = BirthDays(characterId);
        // Filters before grouping, so here even a character's only group is dropped if it does not
        // fit today.
        var groups = Groups(Filter(all.FindAll(line => line.DialogCategory == category && line.DialogCondition == DialogCondition.Idle),
            userBDay, characterBDay));
        // Order compares tuples: the anniversary's number, then int.MaxValue - 1 for dated lines,
        // then int.MaxValue for the rest. Ties go by GroupId, except that seasonal groups all get
        // 0 and keep their incoming order, as OrderBy is stable. Only the first line of a group
        // decides its place.
        return groups.Count == 0 ? null : [.. groups.OrderBy(Order)];

        (int, long) Order(List<CharacterDialogInfo> group) => group[0] switch
        {
            { Anniversary: not Anniversary.None } line => ((int)line.Anniversary, line.GroupId),
            var line when CheckSeasonDate(line, false) => (int.MaxValue - 1, 0),
            var line => (int.MaxValue, line.GroupId),
        };
    }

    public List<List<CharacterDialogEventInfo>>? GetAllIdleDialogList(long eventId, long characterId, DialogCategory category,
        DialogConditionDetail conditionDetail, long conditionDetailValue)
    {
        var lines = eventDialogs.GetValueOrDefault(characterId)?
            .FindAll(line => line.EventId == eventId && line.DialogCategory == category && line.DialogCondition == DialogCondition.Idle)
            ?? [];
        // Lines for the exact detail win as a whole; those without a detail are used only if there
        // are none. The two are not mixed.
        var kept = WithDetail(lines, conditionDetail, conditionDetailValue) ?? WithDetail(lines, DialogConditionDetail.None, 0);
        return kept == null ? null : Groups(kept);
    }

    /// <summary>The event's own lines come before those of event 0, which serve every event.</summary>
    public List<CharacterDialogEventInfo>? GetDialogListEvent(long eventId, long characterId, DialogCategory category,
        DialogCondition condition, DialogConditionDetail conditionDetail, long conditionDetailValue, long ignoreGroupId)
    {
        // A character without event lines gives an empty list, so all four lookups below come to
        // null and so does the result.
        var lines = eventDialogs.GetValueOrDefault(characterId)?.FindAll(line => line.DialogCategory == category
            && line.DialogCondition == condition) ?? [];
        var own = lines.FindAll(line => line.EventId == eventId);
        var common = lines.FindAll(line => line.EventId == 0);
        // The first non-empty set wins. A line of the event itself without a detail thus goes
        // before a line of event 0 that matches the detail exactly.
        var kept = WithDetail(own, conditionDetail, conditionDetailValue) ?? WithDetail(own, DialogConditionDetail.None, 0)
            ?? WithDetail(common, conditionDetail, conditionDetailValue) ?? WithDetail(common, DialogConditionDetail.None, 0);
        return kept == null ? null : PickGroup(Groups(kept), ignoreGroupId);
    }

    /// <summary>
    /// Gives null instead of an empty list, so that callers can chain fallbacks with ??.
    /// </summary>
    private static List<CharacterDialogEventInfo>? WithDetail(List<CharacterDialogEventInfo> lines, DialogConditionDetail detail,
        long value) =>
        lines.FindAll(line => line.DialogConditionDetail == detail && line.DialogConditionDetailValue == value) is { Count: > 0 } kept
        ? kept : null;

    /// <summary>
    /// A group exists only because some line belongs to it, so group[0] may be read without a check
    /// as long as nothing is removed.
    /// </summary>
    private static List<List<TLine>> Groups<TLine>(IEnumerable<TLine> lines) where TLine : CharacterDialogInfoBase =>
        [.. lines.ListsBy(line => line.GroupId).Values];

    private List<TLine> PickGroup<TLine>(List<List<TLine>> groups, long ignoreGroupId) where TLine : CharacterDialogInfoBase
    {
        // The ignored group is taken out only if another remains; a lone group is repeated. This
        // changes the list passed in, which callers build for the purpose, so the indexes stay
        // untouched.
        if (groups.Count > 1 && groups.FindIndex(group => group[0].GroupId == ignoreGroupId) is >= 0 and var played)
            groups.RemoveAt(played);
        return groups.RandomElement(random);
    }

    private static (bool User, bool Character) BirthDays(long characterId)
    {
        // A birthday that was never set has the default value and must not match. Missing
        // character data likewise counts as no birthday.
        var today = DateTime.Today;
        var birthDay = Player.Current.BirthDay;
        return (birthDay != default && FlatDataService.IsToday(today, birthDay.Month, birthDay.Day),
            DataManager.Get<CharacterData>()?.IsBirthDay(characterId) == true);
    }

    /// <summary>
    /// FindAll returns a new list, so the stored lines are not altered.
    /// </summary>
    public List<CharacterDialogInfo> Filter(List<CharacterDialogInfo> infos, bool userBDay, bool characterBDay) =>
        infos.FindAll(info => Filter(info, userBDay, characterBDay));

    /// <summary>
    /// All three tests must hold. An anniversary line needs its own birthday, and values other than
    /// the three named never pass; undated lines pass the season test because of the true argument.
    /// </summary>
    public bool Filter(CharacterDialogInfo info, bool userBDay, bool characterBDay) => info.Anniversary switch
    {
        Anniversary.None => true,
        Anniversary.StudentBDay => characterBDay,
        Anniversary.UserBDay => userBDay,
        _ => false,
    } && CheckSeasonDate(info, true) && DialogOccasion.Fits(info.LocalizeCVGroup);

    public bool CheckSeasonDate(CharacterDialogInfo info, bool checkEmptyDate) => CheckSeasonDate(info, checkEmptyDate, DateTime.Today);

    /// <summary>Days are compared as month × 100 + day: the 29th of February is no date in most years.</summary>
    public static bool CheckSeasonDate(CharacterDialogInfo info, bool checkEmptyDate, DateTime date)
    {
        // For a line without dates the caller decides: Filter passes true, as it fits any day,
        // while the search for a seasonal occasion passes false.
        if (info.StartDate.Length == 0 && info.EndDate.Length == 0)
            return checkEmptyDate;
        // Both dates must convert; if either one does not, the line is out of season.
        if (!FlatDataService.ConvertToMonthAndDay(info.StartDate, out var month, out var day)
            || !FlatDataService.ConvertToMonthAndDay(info.EndDate, out var endMonth, out var endDay))
            return false;
        var (start, end, today) = (month * 100 + day, endMonth * 100 + endDay, date.Month * 100 + date.Day);
        // A start after the end means the season runs over New Year. From 1220 to 105, both 1231
        // and 103 fit and 600 does not. Both end days are included.
        return start <= end ? start <= today && today <= end : today >= start || today <= end;
    }

    /// <summary>
    /// Groups all of a character's lines by LocalizeCVGroup, with no regard to date or condition.
    /// On false, lines is null.
    /// </summary>
    public bool TryGetAllNormalCVList(long characterId, out Dictionary<string, List<CharacterDialogInfo>>? lines)
    {
        lines = dialogs.GetValueOrDefault(characterId)?.ListsBy(line => line.LocalizeCVGroup);
        return lines != null;
    }

    public bool TryGetAllEventCVList(long originalCharacterId, out Dictionary<string, List<CharacterDialogEventInfo>>? lines)
    {
        lines = characterIdEventDialogDict.GetValueOrDefault(originalCharacterId)?.ListsBy(line => line.LocalizeCVGroup);
        return lines != null;
    }

    /// <summary>
    /// Hands out the index itself and not a copy, so callers must not change it.
    /// </summary>
    public Dictionary<string, List<VoiceRoomExcel>> GetEtcVoiceCategoryDictionary() => voiceRoomCategoryList;

    /// <summary>
    /// On a miss excel holds only its type's default, so the result has to be checked before it is
    /// read.
    /// </summary>
    public bool TryGetVoiceRoomExceptionExcelForCharacterId(long characterId, out VoiceRoomExceptionExcel excel) =>
        characterIdVoiceRoomExceptionDict.TryGetValue(characterId, out excel);

    public bool TryGetVoiceRoomExceptionExcelForSquadType(SquadType squadType, out VoiceRoomExceptionExcel excel) =>
        squadTypeVoiceRoomExceptionDict.TryGetValue(squadType, out excel);

    public bool TryGetVoiceRoomCategoryList(string category, out List<VoiceRoomExcel>? rows) =>
        voiceRoomCategoryList.TryGetValue(category, out rows);
}
