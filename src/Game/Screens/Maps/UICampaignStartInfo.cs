/*
 * Shows what a stage demands and gives over the campaign map, together with two popups opened from
 * there and the campaign's red dot. OpenCampaignInfo has to come before the buttons are used: it
 * stores the map's screen, from which the stage, the save and the retreat are read later, and
 * takes the map's input away until Close gives it back. Retreat and restart merely open a
 * question; on a yes, the restart popup looks up the opened UICampaign and calls it. The red dot
 * is independent of the rest and works itself out when it is enabled.
 */
namespace Zorv.Screens;

/// <summary>What the stage asks and gives; during a play also the ways out of it.</summary>
public sealed class UICampaignStartInfo : Behaviour
{
    /// <summary>From so many turns on they are no longer counted.</summary>
    public const int HideTurn = 100;

    [Bind]
    public Label StageName = null!, StageNumber = null!, RecommandLevel = null!, ClearCondition = null!, FailCondition = null!,
        Turns = null!, SquadCounts = null!;
    [Bind] public Sprite StageThemeIcon = null!;
    [Bind] public SceneObject NormalInfoRoot = null!;
    [Bind]
    public ZorvButton ButtonX = null!, ButtonOk = null!, ButtonRetreat = null!, restartButton = null!, rankInfoButton = null!,
        enemyInfoButton = null!, challengeListButton = null!;
    [Bind] public CampaignMissionDisplay missionDisplay_Cleared = null!, missionDisplay_WinCount = null!, missionDisplay_TurnCount = null!;
    [Bind] public ScrollView rewardListScrollView = null!;
    [Bind] public Grid rewardListGrid = null!;
    [Bind] public UISmallParcelCard rewardListItemRes = null!;

    /// <summary>
    /// Kept from one opening to the next and never shortened, so it is as long as the largest
    /// reward count met so far.
    /// </summary>
    private readonly List<UISmallParcelCard> rewardListItmeList = [];
    private UICampaign screen = null!;

    /// <summary>
    /// Read from the flow at each use. The exclamation mark checks nothing: a screen must have been
    /// set by OpenCampaignInfo and its flow must have a stage.
    /// </summary>
    private CampaignStageInfo Stage => screen.Flow.StageInfo!;

    protected override void OnCreate()
    {
        ButtonX.onClick.Set(Close);
        ButtonOk.onClick.Set(Close);
        ButtonRetreat.onClick.Set(OnClickRetreat);
        restartButton.onClick.Set(OnClickRestart);
        rankInfoButton.onClick.Set(static () => UIManager.Instance.OpenAsync<UIPopup_BattleRankInfo>(static popup => popup.SetData()));
        // Stage is read when the popup calls back, not when the handler is set, so OnCreate may
        // run before any screen is known.
        enemyInfoButton.onClick.Set(() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(Stage)));
        challengeListButton.onClick.Set(() =>
            UIManager.Instance.OpenAsync<UIPopup_ChallengeMission>(popup => popup.Initialize(Stage)));
    }

    public void OpenCampaignInfo(UICampaign map, bool tacticStart)
    {
        screen = map;
        // Without a save the panel isn't opened. This stands before OnCanInput(false), or the map
        // would lose its input with no panel there to give it back.
        if (map.Flow.MainStageSave is not CampaignMainStageSaveDB save)
            return;
        map.OnCanInput(false);
        SceneObject.SetActive(true);
        var isStory = Stage.ContentType == ContentType.StoryStrategyStage;
        NormalInfoRoot.SetActive(!isStory);
        // Before the start they are there, but grey.
        ButtonRetreat.isColliderEnabled = tacticStart;
        restartButton.isColliderEnabled = tacticStart;
        StageName.Text = Stage.GetStageName();
        StageNumber.Text = Stage.GetStageNumber();
        UIService.SetUISprite(StageThemeIcon, UIService.GetStageTopographyIconSpriteName(Stage.StageTopography) ?? "");
        ClearCondition.Text = map.GetVictoryConditionMessage();
        FailCondition.Text = ScreenLooks.Localize("CAMPAIGN_FAIL_CONDITION");
        RecommandLevel.Text = UIService.GetParcelLevelText(Stage.RecommandLevel);
        // On turn 3 a stage with MaxTurn 99 shows "3 / 99", one with MaxTurn 100 just "3".
        Turns.Text = Stage.MaxTurn < HideTurn ? $"{save.CurrentTurn} / {Stage.MaxTurn}" : $"{save.CurrentTurn}";
        SquadCounts.Text = $"{save.EchelonInfos.Count}/{Stage.MaxEchelonCount}";
        challengeListButton.SceneObject.SetActive(UIPopup_ChallengeMission.HasValidMission(Stage));
        // A story stage ends here, with NormalInfoRoot already hidden: neither reward cards nor
        // star missions are filled in.
        if (isStory)
            return;
        var history = map.Flow.StageHistroy;
        SetReward(history);
        UIService.SetStageStarAll(Stage.ContentType, Stage.UniqueId, missionDisplay_Cleared, missionDisplay_WinCount,
            missionDisplay_TurnCount, history, save);
    }

    private void SetReward(CampaignStageHistoryDB? history)
    {
        // With 5 cards needed and 3 in the list, two are made. With 2 needed, missing is -1 and
        // the loop doesn't run; the surplus card stays in the list and is handed to the service
        // with the others.
        for (var missing = UIService.GetCampaignStageRewardPacelCardCount(Stage,
            history) - rewardListItmeList.Count; missing > 0; missing--)
            rewardListItmeList.Add(SceneObject.Instantiate(rewardListItemRes, rewardListGrid.Transform));
        UIService.SetCampaignStageRewardParcelCards([.. rewardListItmeList], Stage, history);
        rewardListGrid.Reposition();
        rewardListScrollView.ResetPosition();
    }

    public void Close()
    {
        // Closing before the first opening is allowed: screen is still null then, and the panel is
        // just hidden.
        if (screen != null)
            screen.OnCanInput(true);
        SceneObject.SetActive(false);
    }

    private void OnClickRetreat()
    {
        // Closed before the question is put, so the map has its input back even if the player
        // cancels. Close leaves screen set, which the popup's callback still needs for
        // RequestRetreat.
        Close();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("UI_CAMPAIGN_POPUP_EXIT_TITLE",
            "UI_CAMPAIGN_POPUP_EXIT_TEXT", "UI_CAMPAIGN_POPUP_EXIT_BUTTON_OK", "BUTTON_CANCEL", screen.Flow.RequestRetreat, null));
    }

    private void OnClickRestart()
    {
        // Unlike for a retreat, the panel isn't closed here, so the map's input isn't given back
        // while the question stands.
        var refund = CurrencyService.CalcRefundAmount(Stage.StageEnterCostAmount);
        UIManager.Instance.OpenAsync<UICampaign_Popup_Restart>(popup => popup.Initialize(refund));
    }
}

/// <summary>Asks whether the stage shall begin anew, and tells what comes back of its fee.</summary>
public sealed class UICampaign_Popup_Restart : UIBase
{
    [Bind] public SceneObject CountAP = null!;
    [Bind] public ZorvButton RestartButton = null!;
    [Bind] public Label CurAP = null!, Message = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The map is looked up at the click; if UICampaign isn't opened by then, nothing happens.
        RestartButton.onClick.Set(static () => UIManager.Instance.GetOpened<UICampaign>()?.CampaignRestart());
    }

    public void Initialize(long refundAP)
    {
        // Zero and negative refunds take the plain question and hide the amount. A refund of 10
        // takes the other text and shows "10".
        Message.Text = ScreenLooks.Localize(refundAP < 1 ? "UICAMPAIGN_POPUP_RESTART" : "UICAMPAIGN_POPUP_RESTART_REFUND");
        CountAP.SetActive(refundAP >= 1);
        CurAP.Text = $"{refundAP}";
    }

    public override void Sample() => Initialize(9);
}

/// <summary>How fights on a map are graded.</summary>
public sealed class UIPopup_BattleRankInfo : UIBase
{
    [Bind] public ZorvButton ComfirmButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        ComfirmButton.onClick.Set(() => UIManager.Instance.Close(this));
    }

    /// <summary>The popup says the same on every map.</summary>
    public void SetData()
    {
    }
}

/// <summary>Something waits in the campaign: a reward, or stages that the player hasn't seen.</summary>
public sealed class UICampaignRedDot : Behaviour
{
    [Bind] public Sprite redDot = null!;

    protected override void OnEnable() => SetRedDot();

    public void SetRedDot()
    {
        var hasReward = ZorvAccount.Instance.CampaignInfo.ShowRedDot;
        // A reward outranks unseen stages: if both wait, the sprite is that of the reward. If
        // neither does, the dot is hidden and the sprite set below isn't seen.
        redDot.SceneObject.SetActive(hasReward || RedDotService.ShowCampaignAllExtraStagesYellowDot());
        UIService.SetUISprite(redDot, hasReward ? "Common_Icon_Reddot" : "Common_Icon_Reddot2");
    }
}
