/*
 * Builds the map screen and keeps what stands beside the map in step with the save. Co_Loading
 * lays the ground and the tiles, gives the screen to the flow, lets it take the save and then sets
 * the camera. OnOpened leaves again if any of that is missing; otherwise it fills the labels and
 * resumes the flow. From then on RefreshSaveData redraws from the save, and Update runs the clock
 * and the dragging of teams. Flow and Map stay null until Co_Loading sets them, so whatever can be
 * called earlier must test them.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// A stage that is played on a map: teams are placed, walk, meet and win or lose. The active flow asks the server and says what comes next;
/// the screen shows it, and tells the flow what the player wants.
/// </summary>
public sealed partial class UICampaign : UIBase
{
    private const float BackgroundAway = 12;

    /// <summary>The stage's goals cover so much of the world left of the map; a unit on a tile reaches so far above it.</summary>
    private const float GoalsWidth = 4, FigureHeight = 2.2f;

    /// <summary>The turns above the map and the team's panel below it take these shares of the picture.</summary>
    private const float HeaderShare = 0.1f, PanelShare = 0.27f;

    private const float ListenerMove = 0.2f, HearingDistance = 12;

    [Bind] public UICampaignSquadInfo UICampaignSquadInfo = null!;
    [Bind] public AirDropPopup AirDropPopup = null!;
    [Bind] public HealPopup HealPopup = null!;
    [Bind] public UICampaignStartInfo CampaigInfoPopup = null!;
    [Bind] public ClipPlayer Banners = null!;
    [Bind]
    public ZorvButton BackButton = null!, StartCampaignButton = null!, TurnEndButton = null!, CampaignInfoButton = null!,
        ScenarioSkipButton = null!, MissionFoldButton = null!, EnemyInfoButton = null!, InformationButton = null!, EventBuffButton = null!;
    [Bind]
    public SceneObject StartCampaignDisable = null!, TurnEndEffect = null!, TagRoot = null!, MissionFoldObject = null!,
        MissionObject = null!, Preparation = null!, InPlay = null!, guideBack = null!, eventDebuffBonus = null!;
    [Bind]
    public Label TimeLabel = null!, MissionStartCostLabel = null!, EchelonCount = null!, VictoryCondition = null!, TurnLabel = null!,
        StageNameLabel = null!, Guide = null!, eventDebuffBonusValue = null!;
    [Bind] public Sprite eventDebuffBonusIcon = null!;
    [Bind] public ZorvToggle AutoTurnToggle = null!;
    [Bind] public TacticSkipToggle TacticSkipToggle = null!;
    [Bind] public CampaignMissionDisplay missionDisplay_Cleared = null!, missionDisplay_WinCount = null!, missionDisplay_TurnCount = null!;
    [Bind] public HexaUI hexaUI = null!;

    /// <summary>
    /// The tags hang under TagRoot and not under their figures, so the screen has to destroy them
    /// itself when it closes.
    /// </summary>
    private readonly List<HexaUI> tagList = [];
    private HexaStage stage = null!;
    /// <summary>
    /// The seconds part last written, so the label changes once a second and not in every frame.
    /// </summary>
    private int shownSecond;
    /// <summary>
    /// Outlives a closing of the screen: OnOpened folds the missions as they were left.
    /// </summary>
    private bool missionFolded;

    public HexaCameraTranslate HexaCameraTranslate => stage.Mover;

    public HexaTileMapVisual Map { get; private set; } = null!;

    /// <summary>Whose map it is.</summary>
    public CampaignTask Flow { get; private set; } = null!;

    /// <summary>
    /// Only for use once Co_Loading has found a stage; the callers don't test it.
    /// </summary>
    private CampaignStageInfo Stage => Flow.StageInfo!;

    private static CommonSaveData Choices => ClientSaveDataRepository.Instance.Get<CommonSaveData>();

    /// <summary>Before the first turn.</summary>
    private bool IsBeforeStart => Flow.State == CampaignState.BeforeStart;

    private bool IsStory => Stage.ContentType == ContentType.StoryStrategyStage;

    /// <summary>
    /// Filtered anew at each use, so it follows the map that is there now.
    /// </summary>
    private IEnumerable<HexaTileVisual> StartTiles => Map.HexaTileVisualList.Where(static tile => tile.Data.StartTile);

    protected override void OnCreate()
    {
        base.OnCreate();
        stage = AddComponent<HexaStage>();
        // Fingers can tap from here on, long before there is a map; Tap tests for that.
        stage.Stage.Fingers.Tapped += Tap;
        // OnAndroidBackButton takes an active popup for an open one, so they must begin inactive.
        CampaigInfoPopup.SceneObject.SetActive(false);
        AirDropPopup.SceneObject.SetActive(false);
        HealPopup.SceneObject.SetActive(false);
        BackButton.onClick.Set(OnBack);
        StartCampaignButton.onClick.Set(OnClickCampaignStart);
        TurnEndButton.onClick.Set(OnClickTurnEnd);
        CampaignInfoButton.onClick.Set(OnClickInfo);
        EnemyInfoButton.onClick.Set(() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(Stage)));
        InformationButton.onClick.Set(() => OpenInformation(GetCampaignInformationPage()));
        ScenarioSkipButton.onClick.Set(OnSkipScenarioClick);
        EventBuffButton.onClick.Set(() =>
        {
            // Only an event's save has buffs to show; with any other the button does nothing.
            if (Flow.MainStageSave is EventContentMainStageSaveDB save)
                UIManager.Instance.OpenAsync<UIEventBuffInfo>(popup => popup.Initialize(save));
        });
        MissionFoldButton.onClick.Set(() => MissionFold(!missionFolded));
        AutoTurnToggle.Initialize();
        AutoTurnToggle.OnChanged += static (_, value) =>
        {
            // BeginOrders reads the stored choice and not the toggle, so it must be written here
            // to have any effect.
            Choices.CampaignAutoTurnEnd = value;
            Choices.Save();
        };
    }

    // Coming and going. A visit to the formation and each fight close the screen; what the save tells stands there again.

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        Flow = CampaignTask.ActivatedTask!;
        // Without a stage or its map, Map stays null, and OnOpened then goes back to the stages.
        if (Flow?.StageInfo?.HexaTileMap is not HexaTileMap template)
            yield break;
        // Kept to see after the long waits whether the screen was destroyed meanwhile.
        var root = stage.Stage.Root;
        // Asked for before the map is built and awaited only after it, so the two needn't wait for
        // each other.
        var picture = new Answer<Texture?>(done => ResourceService.LoadAsync("Campaign/Background/" + Stage.BackgroundBG, done));
        Map = stage.LayGround().AddComponent<HexaTileMapVisual>();
        // Both hooks are set before anything is built, or the first figures and marks would come
        // without a tag.
        Map.UnitMade = view => view.HexaUI = AddTagUI(view, view.Data.IsPlayer ? HexaUI.UIType.Player : HexaUI.UIType.Enemy);
        Map.StrategyMade = view =>
        {
            if (view.NeedUI())
                view.HexaUI = AddTagUI(view, HexaUI.UIType.Start);
        };
        // A copy, so what happens in this play doesn't get into the stage's own template.
        yield return Map.CoBuild(template.Clone());
        yield return picture;
        if (root == null)
            yield break;
        // Without a picture the map is shown all the same.
        if (picture.Value is Texture texture)
            ShowBackground(root, texture);
        // The flow must know the screen before it takes the save, since the save is shown on this
        // map.
        Flow.InitHexaMap(this);
        yield return Flow.Co_RefreshSaveData();
        if (root == null)
            yield break;
        // Comes after the save, because the camera looks first for the chosen team, which only the
        // save brings.
        InitCamera();
        BGMPlayer.Instance.Play(Stage.BGMId);
    }

    /// <summary>Behind the map, and always as large as the picture.</summary>
    private void ShowBackground(Transform root, Texture texture)
    {
        var back = new SceneObject("Background", root);
        back.Transform.LocalPosition = new Vector3(0, 0, BackgroundAway);
        var sprite = back.AddComponent<SpriteRenderer>();
        sprite.Texture = texture;
        sprite.Size = new Vector2(64, 36);
        // The mover is given the picture, so it can stay behind the map wherever the camera goes.
        HexaCameraTranslate.Background = back;
    }

    private HexaUI AddTagUI(Behaviour target, HexaUI.UIType type)
    {
        // Tags that were destroyed in the meantime are dropped here, so the list doesn't grow as
        // figures come and go.
        tagList.RemoveAll(static tag => tag == null);
        var tag = SceneObject.Instantiate(hexaUI, TagRoot.Transform);
        // The copy is made from hexaUI, which may itself be switched off.
        tag.SceneObject.SetActive(true);
        tag.Initialize(this, target, type);
        tagList.Add(tag);
        return tag;
    }

    private void InitCamera()
    {
        var constants = ConstData.StrategyData;
        stage.SetLens(constants.CameraZoomMin, constants.CameraZoomMax, constants.CameraZoomDefault);
        // Measured as the camera sees them, so that differences in Y and X can be compared with
        // the height and width of the picture.
        Vector3[] tiles = [.. stage.AsSeen([.. Map.HexaTileVisualList.Select(static tile => tile.Transform.Position)])];
        float side = constants.HexaMapBoundaryOffset;
        // The header and the panel leave 1 - 0.1 - 0.27 = 0.63 of the height to the map. Rows 4.1
        // apart and a figure of 2.2 make 6.3, so the picture must show a height of 10.
        if (!Map.Data.IsBig && tiles.Length > 0)
        {
            // A small map is seen whole, from the heads of its last row down and beside the goals, however wide the window is.
            var high = (tiles.Max(static at => at.Y) - tiles.Min(static at => at.Y) + FigureHeight) / (1 - HeaderShare - PanelShare);
            // The goals take room on one side only, the margin on both.
            var wide = tiles.Max(static at => at.X) - tiles.Min(static at => at.X) + GoalsWidth + 2 * side;
            // Dividing by the aspect turns the width into the height that would show it; the
            // larger need wins. With high 10, wide 24 and an aspect of 2, a height of 12 is
            // needed: if 8 is seen, the zoom grows by 1.5, and if 16 is seen, it stays. It is
            // never made smaller than the default.
            stage.Zoom.Zoom *= Math.Max(1, Math.Max(high, wide / stage.Camera.CurrentAspect) / stage.SeenHeight);
        }
        // Read only now, since the zoom may just have changed.
        var seen = stage.SeenHeight;
        // The margins go left, bottom, right, top: goals, panel, nothing more, and header with a
        // figure's height.
        var middle = stage.SetLimits(tiles, new Vector4(side + GoalsWidth, seen * PanelShare, side, seen * HeaderShare + FigureHeight),
            new Vector2(2, 4 / 3f));
        // The chosen team comes first. Without one, a big map begins near its first start, and a
        // small one at its middle.
        if (Map.GetVisualUnit(CurSquad) is HexaUnitVisual squad)
            HexaCameraTranslate.SetPos(squad.Transform.Position, true);
        else if (Map.Data.IsBig && StartTiles.FirstOrDefault() is HexaTileVisual start)
        {
            float inward = constants.HexaMapStartCameraOffset;
            var from = start.Transform.Position;
            // Moves from the start towards the middle, two thirds as far in height as in width.
            // With the start at x 10 and the middle at x 4, it goes to the left.
            HexaCameraTranslate.SetPos(from + new Vector3(middle.X < from.X ? -inward : inward,
                (middle.Y < from.Y ? -inward : inward) * 2 / 3, 0), false);
        }
        else
            HexaCameraTranslate.SetPos(middle, false);
        // What the map doesn't reach isn't shown either.
        HexaCameraTranslate.Translate(default);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ResourceService.HasCampaign = true;
        // Co_Loading can stop early in several places; here each of them leads back to the stages
        // instead of to an empty map.
        if (Flow?.MainStageSave == null || Map == null || Flow.MapData == null)
        {
            BattleExit.ToStages(Flow?.StageInfo);
            return;
        }
        AudioListenerManager.Instance.SetListener(stage.Camera.Transform, Map.Transform, ListenerMove, HearingDistance);
        AutoTurnToggle.Value = Choices.CampaignAutoTurnEnd;
        TacticSkipToggle.Initialize(Stage, value =>
        {
            Flow.IsTacticSkipOn = value;
            RefreshSkipMarkState();
        });
        shownSecond = -1;
        // Stays until the first turn, because UpdateTimeLabel writes nothing before the start.
        TimeLabel.Text = "--:--:--";
        StageNameLabel.Text = Stage.GetStageNumber() + "  " + Stage.GetStageName();
        VictoryCondition.Text = GetVictoryConditionMessage();
        MissionStartCostLabel.Text = $"{Stage.StageEnterCostAmount}";
        MissionFoldObject.SetActive(!IsStory);
        MissionFold(missionFolded);
        var pages = GetCampaignInformationPage();
        InformationButton.SceneObject.SetActive(pages.Count > 0);
        ScenarioSkipButton.SceneObject.SetActive(CanSkipStory);
        // The screen must show the save before the flow resumes below, as that can begin to play
        // at once.
        RefreshSaveData();
        // A player's first map is told by her guide instead.
        if (!isBack && IsBeforeStart && Flow.StageHistroy?.IsClearedEver != true && pages.Exists(static page => page.IsNew)
            && Flow.ToldStageId != Stage.UniqueId && TaskManager.Instance.GetTask<TutorialTask>()?.HasStepsFor(nameof(UICampaign)) != true)
            OpenInformation(pages);
        // Remembered by the flow and not by the screen, so the pages don't open by themselves
        // again when the screen is reopened for the same stage.
        Flow.ToldStageId = Stage.UniqueId;
        Flow.Resume();
    }

    public override void OnClosed()
    {
        UIManager.Instance.Close<UIOperator>();
        // The manager may already be gone when the screen closes, so it is asked for first.
        if (AudioListenerManager.IsAlive)
            AudioListenerManager.Instance.SetListenerAsUIMode(ListenerMove);
        Flow?.Clear();
        foreach (var tag in tagList)
            if (tag != null)
                Destroy(tag.SceneObject);
        tagList.Clear();
        // Ends a choice of place or a drag that was under way; otherwise the resting buttons would
        // still be off at the next opening.
        CancelPositionChangeMode();
        StopDrag();
        base.OnClosed();
    }

    /// <summary>Before the start only; a play that goes on is left by its menu.</summary>
    public override void OnBack()
    {
        if (Flow != null)
            Flow.StartCampaign = false;
        // As the only screen on the stack it has nothing below to go back to, so the list of
        // stages is opened instead.
        if (UIManager.Instance.UIStack.Count > 1)
            base.OnBack();
        else
            BattleExit.ToStages(Flow?.StageInfo);
    }

    public override void OnAndroidBackButton()
    {
        // An open popup is closed before anything else, one per press. In play the button then
        // opens the menu and doesn't leave the map.
        if (UICampaignSquadInfo.BuffPopup.SceneObject.ActiveInHierarchy)
            UICampaignSquadInfo.BuffPopup.Close();
        else if (AirDropPopup.SceneObject.ActiveInHierarchy)
            AirDropPopup.Close();
        else if (HealPopup.SceneObject.ActiveInHierarchy)
            HealPopup.Close();
        else if (CampaigInfoPopup.SceneObject.ActiveInHierarchy)
            CampaigInfoPopup.Close();
        else if (Flow != null && !IsBeforeStart)
            OnClickInfo();
        else
            OnBack();
    }

    /// <summary>Popups of the map hold it while they are open.</summary>
    public void OnCanInput(bool on)
    {
        // Zoom and movement are switched together, or one of them could still shift the map behind
        // the popup.
        stage.Zoom.Enabled = on;
        HexaCameraTranslate.Enable = on;
    }

    public void CampaignRestart()
    {
        CampaigInfoPopup.Close();
        // UIManager runs it, since the routine closes this very screen on its way.
        UIManager.Instance.StartRoutine(CoCampaignRestart());
    }

    private IEnumerator CoCampaignRestart()
    {
        using var hold = InputProtecter.Hold(InputLayer.CampaignEnter);
        // Set only by the request's callback; without it the screen stays open with the play as it
        // was.
        var isNew = false;
        yield return Flow.ReqeustRestartMainStage(() => isNew = true);
        UIManager.Instance.Close<UICampaign_Popup_Restart>();
        if (!isNew)
            yield break;
        // The map isn't reset in place: closing and opening again sends it through Co_Loading with
        // the new save.
        UIManager.Instance.Close(this);
        yield return UIManager.Instance.Open<UICampaign>();
    }

    // What is shown beside the map.

    /// <summary>After every answer.</summary>
    public void RefreshSaveData()
    {
        if (Flow.MainStageSave is not CampaignMainStageSaveDB save)
            return;
        EventBuffButton.SceneObject.SetActive(save is EventContentMainStageSaveDB { SelectedBuffDict.Count: > 0 });
        ShowDebuffBonus(EventContentService.FindDebuffs(save).Count);
        // A save whose turn is still 0 is shown as turn 1.
        var turn = Math.Max(1, save.CurrentTurn);
        // A limit of HideTurn or more isn't shown, only the turn itself.
        TurnLabel.Text = Stage.MaxTurn < UICampaignStartInfo.HideTurn ? $"{turn} / {Stage.MaxTurn}" : $"{turn}";
        EchelonCount.Text = $"{save.EchelonInfos.Count}/{Stage.MaxEchelonCount}";
        Preparation.SetActive(IsBeforeStart);
        InPlay.SetActive(!IsBeforeStart);
        BackButton.SceneObject.SetActive(IsBeforeStart);
        // Button and disabled look take turns: without a team only the second is shown.
        StartCampaignButton.SceneObject.SetActive(save.EchelonInfos.Count > 0);
        StartCampaignDisable.SetActive(save.EchelonInfos.Count == 0);
        // A player that has won here once knows how it goes.
        guideBack.SetActive(Flow.StageHistroy?.IsClearedEver != true);
        // The first case must stand before the second, which would also match without a team.
        // Before the start it says place or go; in play it says move while any team has an action,
        // and else end the turn.
        Guide.Text = ScreenLooks.Localize((IsBeforeStart, save.EchelonInfos.Values.Any(static team => team.ActionCount > 0)) switch
        {
            (true, _) when save.EchelonInfos.Count == 0 => "UI_Map_Guide_Place",
            (true, _) => "UI_Map_Guide_Go",
            (_, true) => "UI_Map_Guide_Move",
            _ => "UI_Map_Guide_End",
        });
        if (!IsStory)
            UIService.SetStageStarAll(Stage.ContentType, Stage.UniqueId, missionDisplay_Cleared, missionDisplay_WinCount,
                missionDisplay_TurnCount, Flow.StageHistroy, save);
        foreach (var mark in Map.StrategyVisualList)
            if (mark.HexaUI != null)
            {
                mark.HexaUI.SetIsBeforeBattle(IsBeforeStart);
                // A start's tag gives way while a team stands there, and comes back when it
                // leaves.
                mark.HexaUI.SceneObject.SetActive(!Flow.EchelonList.Exists(team => team.Location == mark.Data.Location));
            }
        // Figures may have been made since the last answer, and their tags don't have the mark
        // yet.
        RefreshSkipMarkState();
        SetSlot();
    }

    /// <summary>Each handicap of an event raises one of its coins.</summary>
    private void ShowDebuffBonus(int debuffs)
    {
        // Hidden first, so that each way out below leaves it hidden.
        eventDebuffBonus.SetActive(false);
        if (debuffs == 0 || Stage is not EventContentStageInfo { EventContentId: var id }
            || !DataManager.Need<EventContentData>().TryGetDebuffRewardExcel(id, Stage.UniqueId, out var bonus)
            || !DataManager.Need<EventContentData>().TryGetEventCurrencyItemExcel(id, bonus.EventContentItemType, out var coin))
            return;
        eventDebuffBonus.SetActive(true);
        // The share grows evenly: three handicaps give three times the percentage of one.
        eventDebuffBonusValue.Text = UIEventBuffSelectPopup.Percent(bonus.RewardPercentage * debuffs);
        UIService.SetItemSprite(eventDebuffBonusIcon, coin.Id);
    }

    public void SetSlot()
    {
        // Runs both after a new choice and after each answer, so the panel never keeps a team that
        // is gone.
        if (CurSquad is HexaUnit squad)
            UICampaignSquadInfo.Reffresh(this, squad);
        else
            UICampaignSquadInfo.SceneObject.SetActive(false);
    }

    /// <summary>Only the campaign's own maps have somebody that heals.</summary>
    public bool CanHeal(long team, long student) => Stage.ContentType == ContentType.CampaignMainStage
        && Flow.State == CampaignState.PlayerPhase && CampaignService.CanStarategyMapHeal(Flow.MainStageSave, team, student);

    private void RefreshSkipMarkState()
    {
        // The toggle can be on before the start, but the marks appear only in play.
        foreach (var view in Map.UnitVisualList)
            if (view.HexaUI != null)
                view.HexaUI.RefreshSkipMarkState(Flow.IsTacticSkipOn && !IsBeforeStart);
    }

    private void MissionFold(bool isFold)
    {
        missionFolded = isFold;
        MissionFoldButton.Transform.LocalEuler = new Vector3(0, 0, isFold ? 180 : 0);
        MissionObject.SetActive(!isFold);
    }

    /// <summary>What wins the map, in words.</summary>
    public string GetVictoryConditionMessage()
    {
        // Looks only at events that win the battle and returns the text of the first condition it
        // knows; others are passed over. If the unit's death is listed before a turn, only the
        // death is named. Without a match the text is empty.
        foreach (var part in Stage.HexaTileMap?.Events ?? [])
            if (part.HexaCommands.Exists(static command => command is HexaCommandEndBattle { EndBattleType: CampaignEndBattle.Win }))
                foreach (var condition in part.HexaConditions)
                    switch (condition)
                    {
                        case HexaConditionUnitDead:
                            return ScreenLooks.Localize("UI_CAMPAIGN_CLEAR_UNITDEADBOSS");
                        case HexaConditionArriveTile:
                            return ScreenLooks.Localize("UI_CAMPAIGN_CLEAR_ARRIVETILE");
                        case HexaConditionTurn turn:
                            return ScreenLooks.Localize("UI_CAMPAIGN_CLEAR_TURN", turn.TurnNumber);
                    }
        return "";
    }

    /// <summary>What earlier maps have taught, and what is new on this one.</summary>
    private List<(string PageName, string TextKey, bool IsNew)> GetCampaignInformationPage()
    {
        var campaign = DataManager.Need<CampaignData>();
        // A stage already won brings its pages through the history, so they aren't added a second
        // time as new.
        var isKnown = Flow.StageHistroy?.IsClearedEver == true;
        return [.. Flow.StageHistoryDBs.Where(history => history.IsClearedEver)
                .SelectMany(history => campaign.GetInformationPage(history.StageUniqueId)).Select(static row =>
                    (row.PageName, row.LocalizeCodeId, false)),
            .. isKnown ? [] : campaign.GetInformationPage(Stage.UniqueId).Select(static row => (row.PageName, row.LocalizeCodeId, true))];
    }

    private static void OpenInformation(List<(string PageName, string TextKey, bool IsNew)> pages)
    {
        // Opens at the first new page. Without one FindIndex gives -1, which becomes the first
        // page.
        if (pages.Count > 0)
            UIManager.Instance.OpenAsync<UIInformationPopup>(popup =>
                popup.Initialize(pages, Math.Max(0, pages.FindIndex(static page => page.IsNew))));
    }

    private void OnClickInfo() => CampaigInfoPopup.OpenCampaignInfo(this, !IsBeforeStart);

    /// <summary>
    /// Only a story episode that was cleared before can be skipped, and only when it was entered
    /// with an id.
    /// </summary>
    private bool CanSkipStory => IsStory && TaskManager.Instance.GetTask<ScenarioModeTask>() is { HasModeId: true, ModeId: var episode }
        && ZorvAccount.Instance.ScenarioHistory.Cleared(episode);

    /// <summary>
    /// With a flow of another kind, agreeing does nothing.
    /// </summary>
    private void OnSkipScenarioClick() => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeOkCancelWithKey("SCENARIO_SKIP_QUESTION", () => (Flow as ScenarioCampaignTask)?.RequestSkipMainStage(), null));

    protected override void Update()
    {
        base.Update();
        // Update already runs while the screen is loading, when neither map nor save need be
        // there.
        if (Map == null || Flow?.MainStageSave is not CampaignMainStageSaveDB save)
            return;
        UpdateTimeLabel(save);
        UpdateDrag();
    }

    private void UpdateTimeLabel(CampaignMainStageSaveDB save)
    {
        if (save.CampaignState == CampaignState.BeforeStart)
            return;
        // Counted from the making of the save and not from the first turn: with a limit of an hour
        // and a save 50 minutes old, 10 minutes are left.
        var left = Stage.PlayTimeLimit - (ServerClock.Now - save.CreateTime);
        if (left.Seconds != shownSecond)
        {
            shownSecond = left.Seconds;
            // Shown as zero once the time is over, never below.
            TimeLabel.Text = (left > TimeSpan.Zero ? left : TimeSpan.Zero).ToString(@"hh\:mm\:ss");
        }
        // Waits until nothing plays and input is free, so running out of time doesn't break into
        // an animation or a popup.
        if (left <= TimeSpan.Zero && UIManager.CanInputLayer.CanInput && !Flow.IsPlaying)
            Flow.InvalidSaveData();
    }
}
