/*
 * Fills a popup for one stage from the stage's record and the player's history of it. SetData
 * stores both and must run before OnOpened, which draws what depends on the stage. RefreshHistory
 * then redraws goals, number, sweep and cost; sweep answers, bought plays and the change of day
 * seen in Update lead back to it, while a currency change redraws the cost alone. The arrows look
 * for a neighbouring stage, close this popup and let the stage list or the event lobby open
 * another one for it.
 */
namespace Zorv.Screens;

/// <summary>Stands between a list of stages and a battle: goals, rewards and cost of one stage.</summary>
public abstract partial class UIPopup_StageInfo : UIBase
{
    [Bind(Optional = true)] public ZorvButton? prevStageButton, nextStageButton, rankInfoButton, challengeListButton, enemyInfoButton;
    [Bind] public ZorvButton okButton = null!;
    [Bind] public Label stageNameLabel = null!, stageIndexLabel = null!;
    [Bind(Optional = true)] public Label? recommandedLevelLabel, trStageNumLabel;
    [Bind(Optional = true)]
    public SceneObject? recommandedLevelRoot, warFogIcon, subStageIcon, missionDisplayRoot, emptyStarGoalDisplay,
        rankInfoButtonRoot, stageSweepDisableRoot;
    [Bind(Optional = true)] public StageSweep? stageSweep;
    [Bind] public Sprite stageThemeIcon = null!;
    [Bind(Optional = true)] public CampaignMissionDisplay? missionDisplay_Cleared, missionDisplay_WinCount, missionDisplay_TurnCount;
    [Bind] public UIAdmissionDisplay normalAdmissionDisplay = null!;
    [Bind(Optional = true)] public UIAdmissionDisplay? hardAdmissionDisplay;
    [Bind] public ScrollView rewardListScrollView = null!;
    [Bind] public Grid rewardListGrid = null!;
    [Bind] public UISmallParcelCard rewardListItemRes = null!;

    private readonly List<UISmallParcelCard> rewardListItmeList = [];

    /// <summary>
    /// Starts as Invalid and not as null, so the properties that read it need no null check before
    /// SetData has run.
    /// </summary>
    protected CampaignStageInfo stageInfo = CampaignStageInfo.Invalid;
    protected CampaignStageHistoryDB? stageHistory;
    /// <summary>
    /// Server time of the last RefreshHistory. Update compares it with the present to notice that
    /// the day has changed.
    /// </summary>
    private DateTime shownAt;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Neighbour casts stageInfo to EventContentStageInfo whenever this is true, so a content type
    /// added here must come with that class.
    /// </summary>
    private bool IsEventStage =>
        stageInfo.ContentType is ContentType.EventContentMainStage or ContentType.EventContentSubStage
        or ContentType.EventContentMainGroundStage;

    /// <summary>The first steps of a special operation cost nothing.</summary>
    private bool SpecialOperationEventFreeStageCheck =>
        stageInfo is { IsEventContent: true, StageDifficulty: StageDifficulty.Normal, StageEnterCostAmount: 0 }
        && UIManager.Instance.IsOpened<UISpecialOperationLobby>();

    /// <summary>
    /// Only stores the two values. Nothing is drawn until OnOpened or RefreshHistory runs.
    /// </summary>
    public void SetData(CampaignStageInfo stage, CampaignStageHistoryDB? history) => (stageInfo, stageHistory) = (stage, history);

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOkButton);
        // The handlers are added once but read stageInfo when clicked, so they follow whatever
        // SetData stored last.
        prevStageButton?.onClick.Add(() => MoveToPrevNextStage(stageInfo.UniqueId, false));
        nextStageButton?.onClick.Add(() => MoveToPrevNextStage(stageInfo.UniqueId, true));
        enemyInfoButton?.onClick.Add(() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(stageInfo)));
        rankInfoButton?.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_BattleRankInfo>(static popup => popup.SetData()));
        challengeListButton?.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_ChallengeMission>(popup => popup.Initialize(stageInfo)));
        this.Hear<ContentSweepResponseMessage>(HandleSweep);
        // A change of currency touches only what the player owns against the cost, so goals and
        // sweep are not redrawn.
        this.Hear<CurrencyUpdateMessage>(_ => RefreshAdmission(stageHistory));
        this.Hear<CampaignPurchasePlayCountHardStageResponseMessage>(_ => HandlePlaysBought());
        this.Hear<EventContentPurchasePlayCountHardStageResponseMessage>(_ => HandlePlaysBought());
    }

    /// <summary>A refusal was told by the request.</summary>
    private void HandleSweep(ContentSweepResponseMessage message)
    {
        // An answer that carries no history keeps the present one and still redraws. A response of
        // another kind closes the popup.
        if (message.Response is ContentSweepResponse answer)
            RefreshHistory(answer.CampaignStageHistoryDB ?? stageHistory);
        else
            UIManager.Instance.Close(this);
    }

    private void HandlePlaysBought()
    {
        // The history is read from the account again, because the purchase message isn't looked
        // at. Without a history the display stays as it is.
        if (HistoryOf(stageInfo) is CampaignStageHistoryDB history)
            RefreshHistory(history);
    }

    /// <summary>
    /// Event stages keep their histories per event, so the event id chooses the store and the stage
    /// id the entry. The result is null when the account has nothing for that event.
    /// </summary>
    private static CampaignStageHistoryDB? HistoryOf(CampaignStageInfo stage) =>
        stage is EventContentStageInfo { EventContentId: var id } ? Account.EventContentInfo[id]?.GetHistory(stage.UniqueId)
        : Account.CampaignInfo.GetHistory(stage.UniqueId);

    /// <summary>
    /// Loading ahead for the formation starts only when the opening animation is over, and goes by
    /// the ground of the stage.
    /// </summary>
    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        UIFormation.LoadAhead(stageInfo.GroundId);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var type = stageInfo.ContentType;
        subStageIcon?.SetActive(type is ContentType.CampaignSubStage or ContentType.EventContentSubStage);
        Utility.SetActive(trStageNumLabel, type == ContentType.CampaignTutorialStage);
        // The usual number is hidden only if a tutorial label exists to replace it. A layout
        // without trStageNumLabel keeps stageIndexLabel for tutorial stages too.
        Utility.SetActive(stageIndexLabel, trStageNumLabel == null || type != ContentType.CampaignTutorialStage);
        trStageNumLabel?.Text = $"TR-{stageInfo.TutorialStageNumber}";
        recommandedLevelRoot?.SetActive(type != ContentType.CampaignTutorialStage);
        rankInfoButtonRoot?.SetActive(type is not (ContentType.CampaignExtraStage or ContentType.EventContentMainGroundStage));
        Utility.SetActive(challengeListButton, UIPopup_ChallengeMission.HasValidMission(stageInfo));
        // Also sets shownAt, from which Update measures the day.
        RefreshHistory(stageHistory);
        RefreshNavigateButton();
        stageNameLabel.Text = stageInfo.GetStageName();
        UIService.SetUISprite(stageThemeIcon, UIService.GetStageTopographyIconSpriteName(stageInfo.StageTopography) ?? "");
        warFogIcon?.SetActive(stageInfo.StrategyEnvironment == StrategyEnvironment.MapFog);
        recommandedLevelLabel?.Text = UIService.GetParcelLevelText(stageInfo.RecommandLevel);
        ShowWhetherSweeps();
        // The reward cards are laid out only at opening. A later RefreshHistory leaves them alone.
        SetReward(stageHistory);
        // The chapter arrows of the list would turn the page beneath this popup, so they are
        // hidden until OnClosed.
        if (UIManager.Instance.IsOpened<UIStageSelect>())
            UIManager.Instance.Get<UIStageSelect>()!.SetPrevNextChapterButtonVisibility(false);
    }

    /// <summary>Some stages of events must be fought each time.</summary>
    private void ShowWhetherSweeps()
    {
        // Without both objects there is nothing to switch between, and the layout stays as
        // authored.
        if (stageSweep == null || stageSweepDisableRoot == null)
            return;
        // Stages outside events pass at once. An event stage needs InstantClear: with it the sweep
        // part shows, without it the disabled part does.
        var sweeps = !IsEventStage || stageInfo is EventContentStageInfo { InstantClear: true };
        stageSweep.SceneObject.SetActive(sweeps);
        stageSweepDisableRoot.SetActive(!sweeps);
    }

    public override void OnClosed()
    {
        // True only lifts the hiding done in OnOpened. The list still decides from its chapter
        // index which arrows appear.
        if (UIManager.Instance.IsOpened<UIStageSelect>())
            UIManager.Instance.Get<UIStageSelect>()!.SetPrevNextChapterButtonVisibility(true);
        UIManager.Instance.GetOpened<UIEventLobby>()?.Refresh();
        base.OnClosed();
    }

    /// <summary>
    /// The common way to redraw after a change of history. The value given is stored first, because
    /// RefreshStarGoalDisplay and the later calls that pass stageHistory read the field.
    /// </summary>
    public void RefreshHistory(CampaignStageHistoryDB? history)
    {
        stageHistory = history;
        shownAt = ServerClock.Now;
        RefreshStarGoalDisplay();
        stageIndexLabel.Text = stageInfo.GetStageNumber();
        // A free special operation stage leaves the sweep part uninitialised. RefreshAdmission
        // hides both cost displays for it by the same check.
        if (!SpecialOperationEventFreeStageCheck)
            stageSweep?.Initialize(stageInfo, history);
        RefreshAdmission(history);
    }

    /// <summary>Today's plays are counted anew at 04:00.</summary>
    protected override void Update()
    {
        base.Update();
        // RefreshHistory sets shownAt to the present, so the test fails again in the next frame
        // and the redraw happens once per change of day.
        if (!TimeService.IsSameDay(shownAt, ServerClock.Now))
            RefreshHistory(stageHistory);
    }

    private void RefreshStarGoalDisplay()
    {
        // Only an event stage with an empty goal list has no goals. A campaign stage doesn't match
        // the pattern, so its goals are shown.
        var hasGoals = stageInfo is not EventContentStageInfo { StarGoals.Count: 0 };
        missionDisplayRoot?.SetActive(hasGoals);
        emptyStarGoalDisplay?.SetActive(!hasGoals);
        if (!hasGoals || missionDisplay_Cleared == null || missionDisplay_WinCount == null || missionDisplay_TurnCount == null)
            return;
        // Main and extra stages are filled by type and id, ground stages from their table row. For
        // other types, such as sub stages, the three displays are not written.
        if (stageInfo.ContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage or ContentType.CampaignExtraStage)
            UIService.SetStageStarAll(stageInfo.ContentType, stageInfo.UniqueId, missionDisplay_Cleared, missionDisplay_WinCount,
                missionDisplay_TurnCount, stageHistory);
        else if (stageInfo.ContentType == ContentType.EventContentMainGroundStage
            && DataManager.Need<EventContentData>().TryGetStageExcel(stageInfo.UniqueId, out var row))
            UIService.SetEventContentStageMissions([missionDisplay_Cleared, missionDisplay_WinCount, missionDisplay_TurnCount], row,
                stageHistory);
    }

    /// <summary>
    /// Cards are kept and reused, and only missing ones are made. With 3 cards and a count of 5,
    /// two are added; with a count of 2 none is, and all 3 still go to the service, which receives
    /// the whole list.
    /// </summary>
    private void SetReward(CampaignStageHistoryDB? history)
    {
        var count = UIService.GetCampaignStageRewardPacelCardCount(stageInfo, history);
        while (rewardListItmeList.Count < count)
        {
            var card = Utility.InstanceWithTemplate(rewardListItemRes, rewardListGrid.Transform);
            card.SceneObject.SetActive(true);
            card.SetDragScrollView(rewardListScrollView);
            rewardListItmeList.Add(card);
        }
        UIService.SetCampaignStageRewardParcelCards([.. rewardListItmeList], stageInfo, history);
        // The grid is laid out after the cards are filled, and the scroll position is reset last,
        // on the finished layout.
        rewardListGrid.Reposition();
        rewardListScrollView.Panel.UpdateAnchors();
        rewardListScrollView.ResetPosition();
    }

    /// <summary>
    /// Shows one of two cost displays or neither: none for a free stage, the one with plays for a
    /// limited hard stage, otherwise the normal one.
    /// </summary>
    private void RefreshAdmission(CampaignStageHistoryDB? history)
    {
        // A missing EnterParcelInfo counts as free. The null-forgiving reads further down rely on
        // the early return that follows from this.
        var isFree = SpecialOperationEventFreeStageCheck || stageInfo.EnterParcelInfo == null;
        // Other difficulties get a limit of 0, which leads to the normal display. So does a hard
        // stage whose layout has no hardAdmissionDisplay.
        var limit = stageInfo.StageDifficulty == StageDifficulty.Hard ? UIService.GetHardTotalPlayCounts(stageInfo.ContentType) : 0;
        var showsPlays = !isFree && limit > 0 && hardAdmissionDisplay != null;
        Utility.SetActive(normalAdmissionDisplay, !isFree && !showsPlays);
        Utility.SetActive(hardAdmissionDisplay, showsPlays);
        if (isFree)
            return;
        var (cost, owned) = (stageInfo.EnterParcelInfo!, Account.GetCurrentAssetCount(stageInfo.EnterParcelInfo!));
        // The last argument is the plays left today: with a limit of 3 and one play used it is 2.
        // Without a history no play counts as used, and it equals the limit.
        if (showsPlays)
            hardAdmissionDisplay!.SetCostWithCampaignHardStageCount(owned, 1, stageInfo.StageEnterCostAmount, cost, limit,
                limit - (history?.TodayPlayCountForUI ?? 0));
        else
            normalAdmissionDisplay.SetCost(owned, 1, stageInfo.StageEnterCostAmount, cost, 0);
    }

    // The stages beside it.

    private void RefreshNavigateButton()
    {
        var (hasPrevious, hasNext) = (false, false);
        if (IsEventStage)
        {
            // The event arrows ask the same search as the click does, so they appear when that
            // search finds a stage.
            hasPrevious = Neighbour(stageInfo.UniqueId, false) != null;
            hasNext = Neighbour(stageInfo.UniqueId, true) != null;
        }
        else if (DataManager.Get<CampaignData>() is CampaignData campaign
            && campaign.GetChapterInfo(stageInfo.ChapterUniqueId) is CampaignChapterInfo chapter)
        {
            // Ids of zero or less mean that there is none. The first stage of a chapter still gets
            // the arrow if an earlier chapter exists.
            hasPrevious = chapter.GetPreviousStageUniqueId(stageInfo.UniqueId) > 0
                || campaign.PreviousChapterUniqueId(chapter.UniqueId) > 0;
            // Going forward also needs this stage to have been cleared once. Going back doesn't.
            hasNext = stageHistory is { IsClearedEver: true }
                && (chapter.GetNextStageUniqueId(stageInfo.UniqueId) > 0 || campaign.NextChapterUniqueId(chapter.UniqueId) > 0);
        }
        Utility.SetActive(prevStageButton, hasPrevious);
        Utility.SetActive(nextStageButton, hasNext);
    }

    private void MoveToPrevNextStage(long currentStageId, bool isNext)
    {
        // With no stage to go to, the popup stays open and unchanged.
        if (Neighbour(currentStageId, isNext) is not CampaignStageInfo stage)
            return;
        var history = HistoryOf(stage);
        // This popup closes before the other opens, because the neighbour may need the other popup
        // class: a main stage uses UIPopup_StageInfo_New, a sub stage UIPopup_StageInfo_Sub.
        UIManager.Instance.Close(this);
        if (stage is not EventContentStageInfo && UIManager.Instance.IsOpened<UIStageSelect>())
            UIManager.Instance.Get<UIStageSelect>()!.OpenStageInfoPopup(stage, history);
        else
            EventLobbyUIOpener.Opened?.ShowStageSelectInfo(stage, history);
    }

    /// <summary>The next one that can be entered. What is played once is passed over when it was.</summary>
    private CampaignStageInfo? Neighbour(long stageId, bool isNext)
    {
        // Walks on over cleared sub stages and stops at the first other stage. If B is a cleared
        // sub stage and C an open main stage, going forward from A passes B and returns C. If C is
        // locked the result is null; nothing behind it is tried.
        while (true)
        {
            // The event id comes from the stage shown and stays the same during the walk. Only
            // stageId moves.
            var stage = IsEventStage ? EventNeighbour(((EventContentStageInfo)stageInfo).EventContentId, stageId, isNext)
                : CampaignNeighbour(stageId, isNext);
            if (stage == null || stage.ContentType is not (ContentType.CampaignSubStage or ContentType.EventContentSubStage)
                || HistoryOf(stage) is not { IsClearedEver: true })
                return stage != null && IsOpen(stage) ? stage : null;
            // The search continues from the stage passed over. Without this step the loop would
            // find the same one forever.
            stageId = stage.UniqueId;
        }
    }

    private static CampaignStageInfo? CampaignNeighbour(long stageId, bool isNext) =>
        isNext ? DataManager.Need<CampaignData>().GetNextStageInfo(stageId)
        : DataManager.Need<CampaignData>().GetPreviousStageInfo(stageId);

    internal static EventContentStageInfo? EventNeighbour(long eventContentId, long stageId, bool isNext)
    {
        // An event without progress in the account is searched with an empty list of histories.
        var (events, histories) = (DataManager.Need<EventContentData>(),
            Account.EventContentInfo[eventContentId]?.StageHistoryList ?? []);
        return (isNext ? events.TryGetNextDisplayStageInfo(stageId, histories, out var stage)
            : events.TryGetPrevDisplayStageInfo(stageId, histories, out stage)) ? stage : null;
    }

    /// <summary>
    /// Decides whether a stage may be entered. Campaign stages are judged by stage histories and
    /// cleared scenario modes, event stages by their own rules below.
    /// </summary>
    internal static bool IsOpen(CampaignStageInfo stage)
    {
        if (stage is not EventContentStageInfo { EventContentId: var id } eventStage)
            return CampaignService.IsOpenStage(stage, Account.CampaignInfo.StageHistoryDBs, Account.ScenarioHistory.ClearModeIds);
        var progress = Account.EventContentInfo[id];
        // A PrevStageId of zero or less asks for no earlier stage. Otherwise missing progress
        // counts as not cleared, and the service then judges by time, stories, histories and
        // points, with 0 points when there is no progress.
        return (eventStage.PrevStageId <= 0 || progress?.IsClearedEver(eventStage.PrevStageId) == true)
            && EventContentService.IsOpenStage(ServerClock.Now, eventStage, Account.ScenarioHistory.GetScenarioGroupHistoryDBs(),
                progress?.StageHistoryList, progress?.StagePoint ?? 0, null);
    }

    public override void Sample() => Sample(48);

    /// <summary>
    /// The account is filled first, so that the action points set here aren't overwritten.
    /// Different points let the cost be seen as affordable or not.
    /// </summary>
    public void Sample(long points)
    {
        SampleAccount.Fill();
        ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.ActionPoint] = points;
        SetData(DataManager.Need<CampaignData>().GetStageInfo(SampleStage)!,
            new() { StageUniqueId = SampleStage, Star1Flag = true, Star2Flag = true, Star3Flag = true });
    }

    /// <summary>
    /// Must name a stage in the campaign table, because Sample uses the lookup's result without a
    /// null check.
    /// </summary>
    protected abstract long SampleStage { get; }
}

/// <summary>With goals for stars, and the short way for players that have them all.</summary>
public sealed class UIPopup_StageInfo_New : UIPopup_StageInfo
{
    protected override long SampleStage => 1011203;
}

/// <summary>For stages that are played once.</summary>
public sealed class UIPopup_StageInfo_Sub : UIPopup_StageInfo
{
    protected override long SampleStage => 1011106;
}
