/*
 * Shows one campaign chapter in one difficulty as a list of stages. Co_Loading fetches the
 * histories and settles chapter and difficulty, and OnOpened paints them. Turning the chapter or
 * switching the difficulty leads to LoadList, which restarts CoInitList; that rebuilds the rows
 * and plays the news unless a sequence is already running. Difficulty and chapter index are static
 * and outlast the screen, while the index only has meaning within openedChapterInfoList, which is
 * computed anew.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The campaign: a chapter at a time, in one difficulty, with its stages in a list.</summary>
public sealed partial class UIStageSelect : UIBase
{
    [Bind] public ZorvButton NormalButton = null!, HardButton = null!, NextButton = null!, PrevButton = null!;
    [Bind] public Sprite NormalOn = null!, HardOn = null!;
    [Bind] public UIStageSelect_ChapterWidgets chapterWidgets = null!;
    [Bind] public Grid StageGrid = null!;
    [Bind] public UIStageSelectItemActive MainNormalItemRes = null!, MainHardItemRes = null!, SubItemRes = null!, TrItemRes = null!;
    [Authored] public int NormalStageGridCellHeight = 230, HardStageGridCellHeight = 230;

    // The player comes back to where he was, as long as the game runs.
    private static StageDifficulty stageDifficulty = StageDifficulty.Normal;
    /// <summary>
    /// Position in openedChapterInfoList, not a chapter id. -1 means not chosen yet, and
    /// InitCurrentChapter turns it into the last open chapter.
    /// </summary>
    private static int curChapterIndex = -1;
    /// <summary>
    /// The account that the two static values above belong to. Co_Loading resets them when another
    /// one is signed in.
    /// </summary>
    private static long shownTo;

    private List<CampaignChapterInfo> openedChapterInfoList = [];
    private ScrollView? _scrollView;
    /// <summary>
    /// The build of the list that is now running, or null when there is none.
    /// </summary>
    private Routine? listRoutine;
    /// <summary>
    /// Set by ApplyShortcut and used up by InitOpenSequence.
    /// </summary>
    private CampaignStageInfo? shortcutStageInfo;

    private static CampaignObject Campaign => ZorvAccount.Instance.CampaignInfo;

    private static CampaignData Table => DataManager.Need<CampaignData>();

    private static CampaignChapterProgressSaveData Shown => ClientSaveDataRepository.Instance.Get<CampaignChapterProgressSaveData>();

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    /// <summary>
    /// Null when the index lies outside the open chapters, as it does before loading or with no
    /// open chapter. Callers then draw no list and leave the widgets alone.
    /// </summary>
    public CampaignChapterInfo? CurChapterInfo =>
        curChapterIndex >= 0 && curChapterIndex < openedChapterInfoList.Count ? openedChapterInfoList[curChapterIndex] : null;

    public StageDifficulty StageDifficulty => stageDifficulty;

    private ScrollView Scroll => _scrollView != null ? _scrollView : _scrollView = StageGrid.GetComponentInParent<ScrollView>()!;

    /// <summary>
    /// Collected from the grid at each call, so it reflects the rows present at that moment.
    /// </summary>
    private List<UIStageSelectItemActive> Rows => StageGrid.GetComponentsInChildren<UIStageSelectItemActive>();

    protected override void OnCreate()
    {
        base.OnCreate();
        NormalButton.onClick.Add(() => ChooseDifficulty(StageDifficulty.Normal));
        HardButton.onClick.Add(() => ChooseDifficulty(StageDifficulty.Hard));
        NextButton.onClick.Add(OnNextStage);
        PrevButton.onClick.Add(OnPrevStage);
    }

    // Opening.

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Which chapters and stages are open is worked out from the histories, so the list is
        // fetched before any of that.
        yield return NetworkTaskManager.Send<CampaignListNetworkTask>();
        // A newcomer would begin before the last account's hard stages, all of them locked.
        if (shownTo != ZorvAccount.Instance.AccountInfo.AccountServerId)
        {
            shownTo = ZorvAccount.Instance.AccountInfo.AccountServerId;
            stageDifficulty = StageDifficulty.Normal;
            curChapterIndex = -1;
        }
        InitCurrentChapter();
        // A player that looked there too early would come back to locks alone.
        if (stageDifficulty == StageDifficulty.Hard && !CampaignService.GetOpenHardStages(CurChapterInfo, Campaign.StageHistoryDBs).Any())
            stageDifficulty = StageDifficulty.Normal;
        // Comes last, since it needs the final chapter and difficulty, and may itself step back
        // one chapter.
        CheckChapterSequence();
    }

    private void InitCurrentChapter()
    {
        openedChapterInfoList = [.. CampaignService.GetOpenChapters(Table.ChapterUniqueIds, Campaign.StageHistoryDBs)];
        // An index that no longer fits goes to the newest chapter: with five open, -1 becomes 4.
        // With none open it stays -1 and CurChapterInfo is null.
        if (curChapterIndex < 0 || curChapterIndex >= openedChapterInfoList.Count)
            curChapterIndex = openedChapterInfoList.Count - 1;
    }

    /// <summary>
    /// Only remembered here. It must be called before InitOpenSequence, which queues the opening of
    /// that stage.
    /// </summary>
    public void ApplyShortcut(CampaignStageInfo stageInfo) => shortcutStageInfo = stageInfo;

    /// <summary>Shows the highest chapter that was cleared in that difficulty.</summary>
    public void SetStageHighestCleared(StageDifficulty difficulty)
    {
        stageDifficulty = difficulty;
        curChapterIndex = -1;
        InitCurrentChapter();
        // Normal stays at the newest chapter. Otherwise the index goes down until the chapter
        // before is cleared in this difficulty and the chapter itself in Normal, or until 0. With
        // four chapters open, hard cleared at 0 and 1, and Normal at 0 to 2, index 3 fails because
        // 2 isn't cleared in hard, and the walk stops at 2.
        if (difficulty != StageDifficulty.Normal)
            while (curChapterIndex > 0
                && !(IsCleared(curChapterIndex - 1, difficulty) && IsCleared(curChapterIndex, StageDifficulty.Normal)))
                curChapterIndex--;
        CheckChapterSequence();
    }

    /// <summary>
    /// The index must lie within openedChapterInfoList; it isn't checked here.
    /// </summary>
    private bool IsCleared(int chapter, StageDifficulty difficulty) =>
        CampaignService.IsClearedChapter(openedChapterInfoList[chapter], Campaign.StageHistoryDBs, difficulty);

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        SetOpenSequence();
        // A shortcut takes the place of the story offer, so the two popups don't meet. The stage
        // is copied to a local because the field is emptied before the track runs.
        if (shortcutStageInfo is CampaignStageInfo stage)
            Sequencer.AddTrack(() => StartRoutine(CoOpenShortcut(stage)));
        else
            Sequencer.AddTrack(DecideToShowScenarioModeMessagePopup);
        shortcutStageInfo = null;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        ResourceService.HasCampaign = false;
        // The widgets are initialised before Repaint, which refreshes them.
        chapterWidgets.Initialize();
        Repaint();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // The build is stopped before the rows are destroyed. Otherwise it could go on to fill the
        // grid of a closed screen.
        StopRoutine(listRoutine);
        listRoutine = null;
        Utility.DestroyAllChild(StageGrid.Transform);
        chapterWidgets.chapterRewardPopup?.OnClickClose();
    }

    public override void OnAndroidBackButton()
    {
        // The reward popup lies on top, so the back key closes it first and the screen only on the
        // next press.
        if (chapterWidgets.chapterRewardPopup is { SceneObject.ActiveSelf: true } rewards)
            rewards.OnClickClose();
        else
            base.OnAndroidBackButton();
    }

    public void Repaint()
    {
        // An open stage popup belongs to the list that is about to go. Its OnClosed shows the
        // chapter arrows, and they are set again below for the chapter shown.
        UIManager.Instance.Close<UIPopup_StageInfo_New>();
        UIManager.Instance.Close<UIPopup_StageInfo_Sub>();
        ShowDifficulty();
        LoadList();
        SetPrevNextChapterButtonVisibility(true);
        RefreshWidgets();
    }

    private void RefreshWidgets(bool showNextChapterSequence = false)
    {
        if (CurChapterInfo is CampaignChapterInfo chapter)
            chapterWidgets.Refresh(chapter, stageDifficulty, false, showNextChapterSequence);
    }

    private void ShowDifficulty()
    {
        // The current difficulty shows its lit mark and the other one its button, so only the
        // other can be chosen.
        var isHard = stageDifficulty == StageDifficulty.Hard;
        HardOn.SceneObject.SetActive(isHard);
        NormalButton.SceneObject.SetActive(isHard);
        NormalOn.SceneObject.SetActive(!isHard);
        HardButton.SceneObject.SetActive(!isHard);
    }

    /// <summary>
    /// Visible is a permission, not an order. With three chapters, index 0 shows only Next, 1 shows
    /// both and 2 only Prev; false hides both, as the stage popup asks.
    /// </summary>
    public void SetPrevNextChapterButtonVisibility(bool visible)
    {
        NextButton.SceneObject.SetActive(visible && curChapterIndex < openedChapterInfoList.Count - 1);
        PrevButton.SceneObject.SetActive(visible && curChapterIndex > 0);
    }

    // What the player does.

    private void ChooseDifficulty(StageDifficulty difficulty)
    {
        // Choosing the difficulty already shown would rebuild the list for nothing. The chapter
        // index is kept when switching, so the arrows needn't be set again.
        if (stageDifficulty == difficulty)
            return;
        stageDifficulty = difficulty;
        ShowDifficulty();
        LoadList();
        RefreshWidgets();
    }

    public void OnNextStage() => Step(1);

    public void OnPrevStage() => Step(-1);

    /// <summary>
    /// Turns by one chapter, with way as 1 or -1, and does nothing at either end. It doesn't call
    /// CheckChapterSequence, so turning the page plans no new sequence.
    /// </summary>
    private void Step(int way)
    {
        if (curChapterIndex + way < 0 || curChapterIndex + way >= openedChapterInfoList.Count)
            return;
        curChapterIndex += way;
        Repaint();
        // A device that doesn't know of the stamp learns of it.
        StartRoutine(CoShowChapterCompleteStamp());
    }

    public void OnChapterSelect(int index)
    {
        // Set first, because CheckChapterSequence reads it and may move it back. An index outside
        // the open chapters gives an empty list.
        curChapterIndex = index;
        CheckChapterSequence();
        Repaint();
    }

    /// <summary>A list that still glides was meant, not the chapter.</summary>
    public override void Swipe(SwipeDir swipe)
    {
        if (MathF.Abs(Scroll.CurrentMomentum.Y) > 0.01f)
            return;
        // The buttons stand for the rule: a swipe works only where its arrow shows, so it also
        // does nothing while a stage popup hides them.
        if (swipe == SwipeDir.Right && PrevButton.ActiveAndEnabled)
            OnPrevStage();
        else if (swipe == SwipeDir.Left && NextButton.ActiveAndEnabled)
            OnNextStage();
    }

    public void OpenStageInfoPopup(CampaignStageInfo stageInfo, CampaignStageHistoryDB? history)
    {
        // The type chooses the popup: main and extra stages get the one with star goals, sub and
        // tutorial stages the other. Other types open nothing.
        if (stageInfo.ContentType is ContentType.CampaignMainStage or ContentType.CampaignExtraStage)
            UIManager.Instance.OpenAsync<UIPopup_StageInfo_New>(popup => popup.SetData(stageInfo, history));
        else if (stageInfo.ContentType is ContentType.CampaignSubStage or ContentType.CampaignTutorialStage)
            UIManager.Instance.OpenAsync<UIPopup_StageInfo_Sub>(popup => popup.SetData(stageInfo, history));
    }

    // The list.

    public StageSelectListItem? FindListItem(long stageId) => FindRow(stageId)?.ItemList[0];

    private UIStageSelectItemActive? FindRow(long stageId) => Rows.Find(row => row.StageInfo?.UniqueId == stageId);

    public void RefreshListItem(CampaignStageHistoryDB? historyDB)
    {
        // Redraws the first item of that stage's row and nothing else. A stage that isn't in the
        // list is ignored.
        if (historyDB != null)
            FindListItem(historyDB.StageUniqueId)?.RefreshHistory(historyDB);
    }

    public void LoadList()
    {
        // Two builds at once would both fill the same grid, so an unfinished one is stopped first.
        StopRoutine(listRoutine);
        listRoutine = StartRoutine(CoInitList());
    }

    private IEnumerator CoInitList()
    {
        Utility.DestroyAllChild(StageGrid.Transform);
        // The grid is empty for a frame before the new rows come. Code that needs the rows waits
        // with CoWaitForCreateStageList.
        yield return null;
        CreateStageList();
        ShowNextToPlay();
        // Cleared before the news is queued, so that the first track finds no list to wait for.
        listRoutine = null;
        // A sequence that is already playing, such as the one of the opening, waits for this list
        // and tells the news itself.
        if (Sequencer.IsPlaying)
            yield break;
        // News is told also after a change of the chapter or the difficulty.
        SetOpenSequence();
        Sequencer.Play();
    }

    private void CreateStageList()
    {
        if (CurChapterInfo is not CampaignChapterInfo chapter)
            return;
        var isHard = stageDifficulty == StageDifficulty.Hard;
        var histories = Campaign.StageHistoryDBs;
        // The open stages only decide how a row is drawn. Locked ones get a row too, with false
        // passed to Initialize.
        var open = (isHard ? CampaignService.GetOpenHardStages(chapter, histories)
            : CampaignService.GetOpenNormalStages(chapter, histories)).Select(static stage => stage.UniqueId).ToHashSet();
        foreach (var id in isHard ? chapter.HardStageUniqueIds : chapter.NormalStageUniqueIds.Concat(chapter.NormalExtraStageUniqueIds))
        {
            // Ids that the table doesn't know and deprecated stages get no row.
            if (Table.GetStageInfo(id) is not { IsDeprecated: false } stage)
                continue;
            // What is played once is gone afterwards. The one just won stays until it has faded.
            var history = Campaign.GetHistory(id);
            if (stage.ContentType == ContentType.CampaignSubStage && history != null && Campaign.SubStageSaveData?.StageUniqueId != id)
                continue;
            var row = Utility.InstanceWithTemplate(TemplateFor(stage), StageGrid.Transform);
            row.SceneObject.SetActive(true);
            row.Initialize(stage, history, open.Contains(id));
        }
        // The height must be set before Reposition, which lays the rows out by it. The width of
        // the cell is kept.
        StageGrid.Cell = StageGrid.Cell with { Y = isHard ? HardStageGridCellHeight : NormalStageGridCellHeight };
        StageGrid.Reposition();
        ResetScroll();
        // A second pass, made when all rows exist and are in place.
        foreach (var row in Rows)
            row.CheckLockObjectActivation();
    }

    /// <summary>
    /// Tutorial and sub stages have one template for both difficulties. For the rest, extra stages
    /// included, the difficulty chooses.
    /// </summary>
    private UIStageSelectItemActive TemplateFor(CampaignStageInfo stage) => stage.ContentType switch
    {
        ContentType.CampaignTutorialStage => TrItemRes,
        ContentType.CampaignSubStage => SubItemRes,
        _ => stage.StageDifficulty == StageDifficulty.Hard ? MainHardItemRes : MainNormalItemRes,
    };

    public void ResetScroll() => Scroll.ResetPosition();

    /// <summary>Back from a fight, that is the stage that was fought. News about a stage scrolls to that stage instead.</summary>
    private void ShowNextToPlay()
    {
        // A stage counts as played as soon as it has a history. With a latest cleared stage
        // waiting, CoShowEarningStageClearStar does the scrolling instead.
        if (Campaign.LatestClearStageId == 0)
            StageListMoves.JumpToNext(Scroll, Rows, Campaign.SubStageSaveData, static id => Campaign.GetHistory(id) != null);
    }

    /// <summary>The region that the sample shows; all before it are cleared.</summary>
    public static long SampleChapter { get; set; } = 101;

    /// <summary>
    /// Replaces the sample account's histories with a made-up run through the campaign, up to a
    /// point within SampleChapter.
    /// </summary>
    public override void Sample()
    {
        SampleAccount.Fill();
        stageDifficulty = StageDifficulty.Normal;
        curChapterIndex = -1;
        Campaign.StageHistoryDBs.Clear();
        // Chapters before SampleChapter get three stars on every normal stage. In SampleChapter
        // itself only the first three stages are cleared, the third with two stars, because its
        // index is 2. Later chapters get nothing.
        foreach (var (chapter, id, stars) in Table.ChapterUniqueIds.Where(static id => id <= SampleChapter)
            .SelectMany(static id => DataManager.Need<CampaignData>().GetChapterInfo(id)!.NormalStageUniqueIds.Index()
                .Take(id == SampleChapter ? 3 : int.MaxValue)
                .Select(stage => (id, stage.Item, id == SampleChapter && stage.Index == 2 ? 2 : 3))))
            Campaign.StageHistoryDBs.Add(new()
            {
                ChapterUniqueId = chapter,
                StageUniqueId = id,
                Star1Flag = true,
                Star2Flag = stars > 1,
                Star3Flag = stars > 2,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = ServerClock.Now
            });
        // Has to come after the histories are added, since they decide which chapters are open.
        // The index of -1 then becomes the last of these.
        InitCurrentChapter();
    }
}
