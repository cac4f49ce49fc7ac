/*
 * Builds the localisation keys for story volumes, chapters and episodes, and lists what an episode
 * asks of the player. The title and description methods choose a key and hand it to Text.
 * Conditions pairs each requirement of a row with its result in a ScenarioWatchConditionCheck;
 * GetScenarioModeOpenConditions keeps the unmet ones as strings, while ScenarioModeConditionSetup
 * writes met and unmet ones into a screen's UIScenarioMode_Condition entries. The overloads
 * without a check fetch one from ZorvAccount first.
 */
namespace Zorv.Ui;

/// <summary>How volumes, chapters and episodes of stories are named, and what they ask for.</summary>
public static partial class UIService
{
    private const string OpenCondition = "ScenarioModeOpenCondition_";

    /// <summary>
    /// The volume id is read as the number of a ScenarioContentType, whose name ends the key. A
    /// number without a name is written as digits, so the key then ends in the number.
    /// </summary>
    private static string ReplayKey(long volumeId) => $"Replay_Contents_{(ScenarioContentType)volumeId}";

    /// <summary>
    /// Only replays look at replayType; the other three accept any value there. A replay of a kind
    /// not listed here, such as None, throws instead of showing a wrong title.
    /// </summary>
    public static string GetScenarioModeVolumeTitle(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId) =>
        (type, replayType) switch
        {
            (ScenarioModeTypes.Main, _) => Text($"Main_Volume_Title_{volumeId}"),
            (ScenarioModeTypes.Sub, _) => SubVolumeTitle(volumeId),
            (ScenarioModeTypes.Mini, _) => Text($"Mini_Volume_Title_{volumeId}"),
            (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Favor or ScenarioModeReplayTypes.Work) => Text(ReplayKey(volumeId)),
            (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Event) => Text($"Event_Title_{volumeId}"),
            (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.EventMeetup) => Text($"Event_Title_{volumeId}_Meetup"),
            _ => throw new ArgumentOutOfRangeException(nameof(type), $"There are no volumes of {type} {replayType}."),
        };

    private static string SubVolumeTitle(long volumeId)
    {
        // The volume's first episode decides for the whole volume. A missing or empty list leaves
        // a default row, which IsEmpty catches before SubType is read.
        var first = (DataManager.Need<ScenarioModeData>().GetExcels(ScenarioModeTypes.Sub, volumeId, false) ?? []).FirstOrDefault();
        return first.IsEmpty ? Text("Sub_Volume_Title") : first.SubType switch
        {
            ScenarioModeSubTypes.TSS => CharacterName(first.NeedTSS),
            ScenarioModeSubTypes.Club => Text($"Sub_Volume_Title_{volumeId}"),
            _ => Text("Sub_Volume_Title"),
        };
    }

    private static string CharacterName(long characterId) =>
        DataManager.Need<LocalizeEtcData>().GetName(DataManager.Need<CharacterData>().GetCharacterData(characterId).LocalizeEtcId);

    public static string GetScenarioModeVolumeInfoText(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId) =>
        type != ScenarioModeTypes.Replay ? Text($"{type}_Volume_Description_{volumeId}")
        : replayType == ScenarioModeReplayTypes.Event ? "" : Text(ReplayKey(volumeId) + "_Text");

    /// <summary>
    /// Only types outside replays use chapterId: Sub, volume 2, chapter 5 gives
    /// Sub_Chapter_Title_2_5. In a replay all chapters of a volume share one title.
    /// </summary>
    public static string GetScenarioModeChapterTitle(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId,
        long chapterId) =>
        Text(type != ScenarioModeTypes.Replay ? $"{type}_Chapter_Title_{volumeId}_{chapterId}"
            : replayType == ScenarioModeReplayTypes.Event ? $"Event_Title_{volumeId}" : ReplayKey(volumeId));

    public static string GetScenarioModeChapterInfo(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId,
        long chapterId) =>
        Text(type != ScenarioModeTypes.Replay ? $"{type}_Chapter_Description_{volumeId}_{chapterId}"
            : replayType == ScenarioModeReplayTypes.Event ? $"Event_Description_{volumeId}" : ReplayKey(volumeId) + "_Text");

    /// <summary>The episode that must be watched first; empty when it has no words of its own.</summary>
    public static string GetClearModeEpisodeText(LocalizeData? localizeData, ScenarioModeExcel clearedModeExcel)
    {
        var (volume, chapter, episode) = (clearedModeExcel.VolumeId, clearedModeExcel.ChapterId, clearedModeExcel.EpisodeId);
        // The arm for the volume from TryGetLofVolumeId must stand before the plain Main arm,
        // which would otherwise take it and pass the volume number too. Sub episodes other than
        // Club get an empty string, by which Conditions leaves them out.
        return clearedModeExcel.ModeType switch
        {
            ScenarioModeTypes.Mini =>
                Fill("EpisodeClear_Mini", GetScenarioModeVolumeTitle(ScenarioModeTypes.Mini, ScenarioModeReplayTypes.None, volume),
                    episode),
            ScenarioModeTypes.Sub when clearedModeExcel.SubType == ScenarioModeSubTypes.Club => Fill("EpisodeClear_Club", chapter, episode),
            ScenarioModeTypes.Main when DataManager.Need<ScenarioModeData>().TryGetLofVolumeId(out var last) && last == volume =>
                Fill("EpisodeClear_Final", chapter, episode),
            ScenarioModeTypes.Main => Fill("EpisodeClear", volume, chapter, episode),
            _ => "",
        };

        // Without a table or a text the key itself becomes the format, and since it holds no
        // placeholders the values drop out. The order of values must match the placeholders of the
        // texts: the first is the volume for EpisodeClear but the chapter for EpisodeClear_Club
        // and EpisodeClear_Final.
        string Fill(string key, params object[] values) =>
            string.Format(Culture, localizeData?.GetText(OpenCondition + key) ?? OpenCondition + key, values);
    }

    /// <summary>In the order in which screens list them. Conditions without words take no place.</summary>
    private static IEnumerable<(string Text, bool IsMet)> Conditions(ScenarioModeExcel excel, ZorvAccount.ScenarioWatchConditionCheck check)
    {
        if (excel.AccountLevelLimit > 0)
            yield return (Format(OpenCondition + "AccountLevel", excel.AccountLevelLimit), check.AccountLevelCheck);
        // The index i joins ClearedModeId(i) to its entry in ClearedModeCheck, so a skipped
        // episode still counts it up. An index past the end of the checks reads as false, hence
        // unmet.
        for (var i = 0; i < excel.ClearedModeIdLength; i++)
            if (DataManager.Need<ScenarioModeData>().TryGetModeExcel(excel.ClearedModeId(i), out var before)
                && GetClearModeEpisodeText(DataManager.Get<LocalizeData>(), before) is { Length: > 0 } text)
                yield return (text, check.ClearedModeCheck.ElementAtOrDefault(i));
        // An unknown stage gives a null number, which string.Format writes as nothing; the
        // condition still takes its place.
        if (excel.ClearedStageId > 0)
            yield return (Format(OpenCondition + "CampaignStageClear", DataManager.Need<CampaignData>()
                .GetStageInfo(excel.ClearedStageId)?.GetStageNumber()), check.ClearedStageCheck);
        if (excel.NeedClub != Club.None && excel.NeedClubStudentCount > 0)
            yield return (Format(OpenCondition + "CharacterNeeded", GetClubName(excel.NeedClub), excel.NeedClubStudentCount),
                check.ClubCheck);
        if (excel.NeedTSS > 0)
            yield return (Format(OpenCondition + "TSANeeded", CharacterName(excel.NeedTSS)), check.TSACheck);
        if (excel.EventContentId >= 1)
            yield return (Text($"{OpenCondition}{excel.EventContentId}_{excel.EventContentType}_{excel.EventContentCondition}"),
                check.EventCheck);
    }

    public static List<string> GetScenarioModeOpenConditions(ScenarioModeExcel excel) =>
        GetScenarioModeOpenConditions(excel, ZorvAccount.Instance.GetScenarioWatchConditionCheck(excel));

    public static List<string> GetScenarioModeOpenConditions(ScenarioModeExcel excel,
        ZorvAccount.ScenarioWatchConditionCheck conditionCheck) =>
        [.. Conditions(excel, conditionCheck).Where(static condition => !condition.IsMet).Select(static condition => condition.Text)];

    public static void ScenarioModeConditionSetup(IReadOnlyList<UIScenarioMode_Condition>? conditions, ScenarioModeExcel excel) =>
        ScenarioModeConditionSetup(conditions, excel, false, ZorvAccount.Instance.GetScenarioWatchConditionCheck(excel));

    public static void ScenarioModeConditionSetup(IReadOnlyList<UIScenarioMode_Condition>? conditions, ScenarioModeExcel excel,
        bool canWatch, ZorvAccount.ScenarioWatchConditionCheck conditionCheck)
    {
        if (conditions == null)
            return;
        var shown = Conditions(excel, conditionCheck).ToList();
        for (var i = 0; i < conditions.Count; i++)
        {
            // With four entries and two conditions the last two are switched off, which also hides
            // what an earlier episode left there. With more conditions than entries the surplus is
            // not shown.
            Utility.SetActive(conditions[i], i < shown.Count);
            if (i < shown.Count)
                conditions[i].SetText(shown[i].Text, shown[i].IsMet);
        }
    }
}

/// <summary>One condition of a story episode, and whether it is met.</summary>
public class UIScenarioMode_Condition : Behaviour
{
    [Bind] public Label text = null!;
    [Bind(Optional = true)] public SceneObject? opened;
    [Bind(Optional = true)] public SceneObject? locked;

    /// <summary>
    /// A layout may have either of the two optional objects, both or none. The entry then switches
    /// itself on, whatever its state was.
    /// </summary>
    public virtual void SetText(string condition, bool ok)
    {
        text.Text = condition;
        opened?.SetActive(ok);
        locked?.SetActive(!ok);
        SceneObject.SetActive(true);
    }
}
