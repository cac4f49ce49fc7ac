/*
 * Fills the list with an event's stages, one difficulty at a time. Initialize groups the stages by
 * difficulty, shows a title for one or tabs for several, and chooses where to start. A chosen tab
 * is stored in currStageDifficultyDict and starts Co_RefreshStageList, which empties the grid,
 * makes a row for each listed stage and then runs the cover, the news and the completion in turn.
 * A new refresh stops the one before it. Difficulty and the refresh rest on seasonInfo, so
 * Initialize has to come first.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The stages of an event, one difficulty at a time. Special operations have the same list.</summary>
public partial class UIEventLobbyContentController_StageList : UIEventLobbyContentController
{
    [Bind] public Label stageListTitleLabel = null!;
    [Bind] public StageDifficultyTabController stageDifficulty2Tab = null!, stageDifficulty3Tab = null!;
    [Bind]
    public UIStageSelectItemActive mainNormalItemRes = null!, subNormalItemRes = null!, mainHardItemRes = null!,
        mainHardNoStoneItemRes = null!;
    [Bind] public ScrollView stageListScrollView = null!;
    [Bind] public Grid stageListGrid = null!;
    [Authored] public float stageGridNormalCellHeight = 230, stageGridHardCellHeight = 230;
    [Bind] public SceneObject timeOutDisableObject = null!;

    /// <summary>The clip shows how the lock falls.</summary>
    [Bind] public ClipPlayer challengeListLockRoot = null!;
    [Bind] public Label challengeListLockDateLabel = null!;
    [Bind] public SceneObject subEventListTitle = null!;
    [Bind] public Label subEventItemCountLabel = null!;

    /// <summary>The player comes back to where she was, as long as the game runs.</summary>
    private static readonly Dictionary<long, StageDifficulty> currStageDifficultyDict = [];

    /// <summary>
    /// Sorted by key, which ChooseDifficulty counts on: it takes the first key for the lowest
    /// difficulty and the last for the highest.
    /// </summary>
    private readonly SortedDictionary<StageDifficulty, List<EventContentStageInfo>> stageInfoListDict = [];
    private Routine? refreshing;

    protected EventContentSeasonInfo? seasonInfo;
    /// <summary>
    /// Starts empty, and Initialize puts an empty one in for an event that the account has nothing
    /// on, so histories can be asked for without a null check.
    /// </summary>
    protected EventContentObject eventContentObject = new();

    /// <summary>Told before new stages are shown: whether there are any, and which difficulty is seen.</summary>
    public Action<bool, StageDifficulty>? onDialogPlayCondition { get; set; }

    public bool IsRefreshing => refreshing is { IsDone: false };

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private StageDifficulty Difficulty => seasonInfo == null ? StageDifficulty.None
        : currStageDifficultyDict.GetValueOrDefault(seasonInfo.EventContentId);

    private List<EventContentStageInfo> Shown => stageInfoListDict.GetValueOrDefault(Difficulty) ?? [];

    private StageDifficultyTabController Tabs => stageInfoListDict.Count == 2 ? stageDifficulty2Tab : stageDifficulty3Tab;

    /// <summary>
    /// Read from the grid on each use, since a refresh replaces the rows and a cleared sub stage
    /// takes one out.
    /// </summary>
    private List<UIStageSelectItemActive> Rows => stageListGrid.GetComponentsInChildren<UIStageSelectItemActive>();

    private bool IsSeasonOn => seasonInfo != null && UIEventLobby.IsActivated(seasonInfo, ServerClock.Now);

    protected override void OnCreate()
    {
        stageDifficulty2Tab.OnChanged += OnChangedStageDifficultyTab;
        stageDifficulty3Tab.OnChanged += OnChangedStageDifficultyTab;
    }

    public override void Initialize(long eventContentId)
    {
        if (!Events.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out seasonInfo))
            return;
        eventContentObject = ZorvAccount.Instance.EventContentInfo[eventContentId] ?? new();
        stageInfoListDict.Clear();
        foreach (var group in Events.StageInfos.Where(stage => stage.EventContentId == eventContentId)
            .GroupBy(static stage => stage.StageDifficulty))
            stageInfoListDict.Add(group.Key, [.. group.OrderBy(static stage => stage.StageDisplay)]);
        stageListTitleLabel.SceneObject.SetActive(stageInfoListDict.Count == 1);
        stageDifficulty2Tab.SceneObject.SetActive(stageInfoListDict.Count == 2);
        stageDifficulty3Tab.SceneObject.SetActive(stageInfoListDict.Count > 2);
        // There is no tab to change here, so the list is refreshed directly.
        if (stageInfoListDict.Count == 1)
        {
            var only = stageInfoListDict.Keys.First();
            currStageDifficultyDict[eventContentId] = only;
            stageListTitleLabel.Key = StageDifficultyTabController.NameKey(only);
            RefreshStageList();
            return;
        }
        Tabs.ChangeTabKey([.. stageInfoListDict.Keys]);
        if (ChooseDifficulty(currStageDifficultyDict.GetValueOrDefault(eventContentId)) is not StageDifficulty chosen)
            return;
        // Also the one that is shown already has to fill the list.
        currStageDifficultyDict[eventContentId] = StageDifficulty.None;
        Tabs.SetTab(chosen);
    }

    /// <summary>What she looked at last, else the first with something new, else the highest but the challenges.</summary>
    private StageDifficulty? ChooseDifficulty(StageDifficulty last)
    {
        if (last != StageDifficulty.None && stageInfoListDict.ContainsKey(last))
            return last;
        if (stageInfoListDict.Count == 0)
            return null;
        // Off season nothing new is searched for, and the lowest difficulty is shown.
        if (!IsSeasonOn)
            return stageInfoListDict.Keys.First();
        foreach (var (difficulty, stages) in stageInfoListDict)
            if (stages.Exists(stage => !eventContentObject.IsClearedEver(stage.UniqueId) && IsOpen(stage, null)))
                return difficulty;
        var falling = stageInfoListDict.Keys.Reverse().ToList();
        // With nothing new in Normal, Hard and VeryHard, falling starts with VeryHard, so
        // falling[1], Hard, is taken. Without VeryHard the highest is falling[0].
        return falling[0] == StageDifficulty.VeryHard && falling.Count > 1 ? falling[1] : falling[0];
    }

    private bool IsOpen(EventContentStageInfo stage, EventContentChangeDB? change) => EventContentService.IsOpenStage(ServerClock.Now, stage,
        ZorvAccount.Instance.ScenarioHistory.GroupHistoryDBs, eventContentObject.StageHistoryList, eventContentObject.StagePoint, change);

    private void OnChangedStageDifficultyTab(bool activated, StageDifficulty difficulty)
    {
        // A tab that is left reports too, and the same difficulty would only fill the list again
        // for nothing. Initialize gets past this check by storing None first.
        if (!activated || seasonInfo == null || difficulty == Difficulty)
            return;
        currStageDifficultyDict[seasonInfo.EventContentId] = difficulty;
        RefreshStageList();
    }

    /// <summary>
    /// A difficulty that the event doesn't have is passed over in silence, and so is any call for
    /// an event of one difficulty. CompleteStages relies on that when it moves on to the next one.
    /// </summary>
    public void SetStageDifficultyTab(StageDifficulty difficulty)
    {
        if (stageInfoListDict.Count > 1 && stageInfoListDict.ContainsKey(difficulty))
            Tabs.SetTab(difficulty);
    }

    public override void RefreshContent() => RefreshStageList();

    public void RefreshStageList()
    {
        // Two runs would fill the same grid, so the last one is stopped wherever it stands.
        StopRoutine(refreshing);
        refreshing = StartRoutine(Co_RefreshStageList());
    }

    public override void SetActiveContent(bool active)
    {
        stageListGrid.SceneObject.SetActive(active);
        timeOutDisableObject.SetActive(!active);
    }

    /// <summary>
    /// The title hidden here may have been shown by Initialize, so this has to come after it. A
    /// false leaves that title as it is.
    /// </summary>
    public void SetSubEventStageList(bool currentSubEvent, string subEventCurrentItemCount)
    {
        subEventListTitle.SetActive(currentSubEvent);
        if (!currentSubEvent)
            return;
        stageListTitleLabel.SceneObject.SetActive(false);
        subEventItemCountLabel.Text = subEventCurrentItemCount;
    }

    public StageSelectListItem? GetStageListItem(long stageUniqueId) => FindRow(stageUniqueId)?.ItemList[0];

    private UIStageSelectItemActive? FindRow(long stageId) => Rows.Find(row => row.StageInfo?.UniqueId == stageId);

    // The list.

    private IEnumerator Co_RefreshStageList()
    {
        Utility.DestroyAllChild(stageListGrid.Transform);
        // One frame lets the old rows go before Rows and Reposition read the grid's children.
        yield return null;
        if (seasonInfo == null)
            yield break;
        foreach (var stage in Shown)
            if (IsListed(stage, eventContentObject.GetHistory(stage.UniqueId)))
                CreateStageListItem(stage, eventContentObject.GetHistory(stage.UniqueId));
        // Only Hard has its own height; VeryHard shares that of Normal. With no difficulty chosen
        // the cell stays as it is.
        if (Difficulty != StageDifficulty.None)
            stageListGrid.Cell = stageListGrid.Cell with
            {
                Y = Difficulty == StageDifficulty.Hard ? stageGridHardCellHeight : stageGridNormalCellHeight,
            };
        stageListGrid.Reposition();
        stageListScrollView.ResetPosition();
        foreach (var row in Rows)
            row.CheckLockObjectActivation();
        yield return CoShowChallengeCover();
        yield return CoShowNews();
        // Comes last, as it may switch the tab, and the refresh which that starts stops this one;
        // by then the news has been told.
        CompleteStages();
    }

    /// <summary>A sub stage is played once; it stays for the moment in which the player sees it go.</summary>
    private bool IsListed(EventContentStageInfo stage, CampaignStageHistoryDB? history) => stage.ContentType switch
    {
        ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage or ContentType.EventContentStoryStage => true,
        ContentType.EventContentSubStage => history == null || eventContentObject.SubStageSave?.StageUniqueId == stage.UniqueId,
        _ => false,
    };

    private void CreateStageListItem(EventContentStageInfo stage, CampaignStageHistoryDB? history)
    {
        // VeryHard and story stages take the normal row. So a Hard main stage gets one of the two
        // hard rows, by whether it gives stones, and a sub stage gets subNormalItemRes at any
        // difficulty.
        var isNormal = stage.ContentType == ContentType.EventContentStoryStage
            || stage.StageDifficulty is StageDifficulty.Normal or StageDifficulty.VeryHard;
        var template = stage.ContentType == ContentType.EventContentSubStage ? subNormalItemRes
            : isNormal ? mainNormalItemRes
            : GivesStones(stage) ? mainHardItemRes : mainHardNoStoneItemRes;
        // Without an opened lobby there is no change to count in, and IsOpen gets null as it does
        // in ChooseDifficulty.
        var change = UIManager.Instance.GetOpened<UIEventLobby>() is UIEventLobby lobby ? lobby.GetChangeDB() : null;
        var row = Utility.InstanceWithTemplate(template, stageListGrid.Transform);
        row.SceneObject.SetActive(true);
        row.Initialize(stage, history, IsOpen(stage, change));
    }

    /// <summary>
    /// A stage without a reward list gives no stones, and an item that the data doesn't know isn't
    /// counted as one.
    /// </summary>
    private static bool GivesStones(EventContentStageInfo stage) => (stage.StageReward ?? []).Any(static reward =>
        reward.Parcel.Key.Type == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(reward.Parcel.Key.Id, out var item)
        && item.ItemCategory == ItemCategory.SecretStone);
}
