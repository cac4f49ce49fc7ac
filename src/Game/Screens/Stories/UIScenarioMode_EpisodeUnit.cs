/*
 * Shows one row of an episode list, where the id is either a scenario mode episode or a scenario
 * to replay. The owning list's Type decides which: SetData takes number, title and flags from
 * DescribeReplay or DescribeEpisode and writes them to the row. SetData also leaves modeId and
 * canWatch behind, and the click handler uses them to enter or to tell why the row is locked.
 * Entering opens the episode popup for ordinary types, while a replay starts its scenario groups
 * directly.
 */
namespace Zorv.Screens;

/// <summary>An episode in its chapter, or something to be seen again.</summary>
public sealed class UIScenarioMode_EpisodeUnit : ScrollViewElement<long>
{
    private const string Unknown = "???";
    private const int MostConditions = 3;

    [Bind] public SceneObject newTagRoot = null!;
    [Bind] public SceneObject numberObject = null!;
    [Bind] public Label episodeNumber = null!;
    [Bind] public Label episodeTitle = null!;
    [Bind] public SceneObject infoBattleRoot = null!;
    /// <summary>What the first look brings; other screens' rows leave it out.</summary>
    [Bind(Optional = true)] public UISmallParcelCard? gift;
    [Bind] public StageClearIconPlayer stageClearIconPlayer = null!;
    [Bind] public StageOpenConditionController stageOpenConditionController = null!;

    private long modeId;
    private bool canWatch = true;

    private EpisodeListScrollViewController List => (EpisodeListScrollViewController)controller!;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    /// <summary>The title of what is still to come stays hidden.</summary>
    public static string TitleOf(ScenarioModeExcel row) =>
        Account.CanWatchScenarioMode(row) ? ScreenLooks.Localize(Data.GetEpisodeLocalizeKey(row.ModeId)) : Unknown;

    public override void SetData(long id)
    {
        modeId = id;
        // Set back first, because an earlier SetData may have left false here and DescribeReplay
        // doesn't write it. Replays can thus be entered at a click.
        canWatch = true;
        var (number, title, hasBattle, isNew) = List.Type == ScenarioModeTypes.Replay ? DescribeReplay()
            : DescribeEpisode(Data.GetScenarioMode(id));
        // A number of -1 means that there is none and hides numberObject; 0 still counts and shows
        // as 00.
        numberObject.SetActive(number >= 0);
        episodeNumber.Text = $"{number:D2}";
        episodeTitle.Text = title;
        infoBattleRoot.SetActive(hasBattle);
        ShowGift();
        newTagRoot.SetActive(isNew);
        stageClearIconPlayer.Initialize(List.Type, id);
        stageOpenConditionController.CheckForStory(id, List.Type, true);
    }

    private void ShowGift()
    {
        if (gift == null)
            return;
        // Stays null for replays. Both null and an empty list hide the gift below.
        List<ParcelInfo>? rewards = null;
        if (List.Type != ScenarioModeTypes.Replay)
            Data.TryGetDisplayedRewards(modeId, out rewards);
        gift.SceneObject.SetActive(rewards is [_, ..]);
        if (rewards is not [var first, ..])
            return;
        gift.Init(first, RewardTag.Default);
        gift.SetDisabled(Account.ScenarioHistory.Cleared(modeId));
    }

    private (long Number, string Title, bool HasBattle, bool IsNew) DescribeEpisode(ScenarioModeExcel row)
    {
        // Sets canWatch besides returning the tuple. An episode is new while it can be watched and
        // isn't cleared.
        canWatch = Account.CanWatchScenarioMode(row);
        return (row.EpisodeId, TitleOf(row), row.GroundId > 0 || row.StrategyId > 0, canWatch && !Account.ScenarioHistory.Cleared(modeId));
    }

    private (long, string, bool, bool) DescribeReplay()
    {
        var texts = DataManager.Need<LocalizeData>();
        switch (List.ReplayTypes)
        {
            // If no schedule is found, the guard fails and the switch ends in the default case.
            // The Event case does the same.
            case ScenarioModeReplayTypes.Favor when DataManager.Need<AcademyData>()
                .FindFavorScheduleByScenarioId(modeId) is AcademyFavorScheduleData meeting:
                return (meeting.OrderInGroup, texts.GetText(meeting.ScenarioTitleId), false, false);
            case ScenarioModeReplayTypes.Event when DataManager.Need<EventContentData>().TryGetScenario(List.VolumeId, modeId, out var row):
                return (row.Value.Order, ScreenLooks.Localize($"Event_Episode_Title_{List.VolumeId}_{row.Value.Order}"), false, false);
            default:
                // A title id of 0 means no title in the table; the text then comes from a key
                // built with the id, such as ScenarioDigest_Title_500.
                var title = DataManager.Need<ContentsScenarioData>().GetLocalizeIdByScenarioId(modeId);
                return (-1, title != 0 ? texts.GetText(title) : ScreenLooks.Localize($"ScenarioDigest_Title_{modeId}"), false, false);
        }
    }

    /// <summary>Once for each account: noted before it plays.</summary>
    public float PlayUnlockAnimation()
    {
        var (seen, key) = (ClientSaveDataRepository.Instance.Get<OpenedCondition>(), $"ScenarioOpenConditionCheck_{List.Type}_{modeId}");
        // Returns 0 when there is nothing to play, so a caller can use the result as a waiting
        // time in both cases.
        if (List.Type == ScenarioModeTypes.Replay || seen.Contains(key))
            return 0;
        seen.AddOpened(key);
        return stageOpenConditionController.PlayAnimation();
    }

    public void OnClickEnterButton()
    {
        if (canWatch)
            EnterScenarioMode();
        else
            TellWhyLocked();
    }

    private void TellWhyLocked()
    {
        // The later Prepend lands in front, so the lines are the message, a blank one and then the
        // conditions. Five conditions are cut to three, which makes five lines.
        var conditions = UIService.GetScenarioModeOpenConditions(Data.GetScenarioMode(modeId)).Take(MostConditions).Prepend("")
            .Prepend(ScreenLooks.Localize("ScenarioModeOpenCondition_Message"));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(string.Join('\n', conditions), null));
    }

    private void EnterScenarioMode()
    {
        List.SaveLastEnteredIndex(myIndex);
        if (List.Type == ScenarioModeTypes.Replay)
            Replay(FindReplay());
        else
            UIManager.Instance.OpenAsync<UIScenarioMode_EpisodePopup>(popup => popup.SetData(List.Type, List.ReplayTypes, modeId));
    }

    /// <summary>
    /// An Event id that isn't found gives an empty array, which ends in the notice in Replay. A
    /// Work id that isn't found fails its guard and falls back to the id itself as the one group.
    /// </summary>
    private long[] FindReplay() => List.ReplayTypes switch
    {
        ScenarioModeReplayTypes.Event => DataManager.Need<EventContentData>().TryGetScenario(List.VolumeId, modeId, out var row)
            ? row.Value.GetScenarioGroupIdArray() : [],
        ScenarioModeReplayTypes.Work when DataManager.Need<ContentsScenarioData>().TryGetByScenarioId(modeId, out var row) =>
            row!.Value.GetScenarioGroupIdArray(),
        _ => [modeId],
    };

    /// <summary>What isn't there any more leaves the player where she is.</summary>
    private void Replay(long[] groups)
    {
        // Groups without scenarios drop out and the rest keep their order: 11, 12, 13 with nothing
        // for 12 plays 11 and 13.
        groups = [.. groups.Where(DataManager.Need<ScenarioData>().HasScenarios)];
        if (groups.Length == 0)
        {
            UIManager.Instance.OpenPopupForUnderConstruction();
            return;
        }
        // Copied to locals, so the callback reopens the list as it was at the click and doesn't
        // read List when it runs.
        var (type, replayType, volumeId) = (List.Type, List.ReplayTypes, List.VolumeId);
        TaskManager.Instance.GetOrAddTask<ScenarioTask>()
            .StartScenarioGroupContinuous(groups, () => new ScenarioChapterUIOpener(type, replayType, volumeId).OpenUI(), 0, true);
    }
}
