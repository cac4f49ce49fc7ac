/*
 * Tells how the play of a map ended, with its record, a speaking leader and the account's level,
 * and leads on to the gains or the refund. Initialize belongs before OnOpened, which goes by
 * isVictory for the replay button and the level gauge. The exit opens UICampaignVictory or
 * UIDefeat, with Leave as the way out if that is refused. Portraits load in the background: shown
 * and portrait decide whether one that arrives is still wanted, and closing the screen removes it.
 */
namespace Zorv.Screens;

/// <summary>How the play of a map has ended. A victory's gains follow; after a defeat, what comes back of the fee.</summary>
public sealed class UICampaign_Result : UIBase
{
    /// <summary>Speaks when no team of the player's is left.</summary>
    private const long DefaultLeader = 10001;

    private const long SampleStage = 1011105;

    [Bind] public SceneObject VictoryRoot = null!, DefeatRoot = null!, recordObject = null!, squadLeader = null!;
    [Bind] public Label stageName = null!, turnLabel = null!, killedUnits = null!, defeatedEchelons = null!, lastEchelonLeaderName = null!;
    [Bind] public SceneObject LeaderAnchor = null!;
    [Bind] public Widget veil = null!;
    [Bind] public ZorvButton replayButton = null!, exitButton = null!;
    [Bind] public AccountLevelExpIndicator playerInfo = null!;

    /// <summary>
    /// Owned by this screen: RemovePortrait destroys it, before another leader is shown and on
    /// closing.
    /// </summary>
    private PortraitSpineCharacter? portrait;
    /// <summary>
    /// Id of the character asked for last, 0 for none. It is set before the portrait has loaded.
    /// </summary>
    private long shown;
    private CampaignStageInfo? stageInfo;
    private bool isVictory;

    private static CampaignTask? Flow => CampaignTask.ActivatedTask;

    protected override void OnCreate()
    {
        base.OnCreate();
        replayButton.onClick.Set(OnClickReplay);
        exitButton.onClick.Set(OnClickExit);
    }

    public void Initialize(CampaignStageInfo? stage, CharacterObject? leader, bool victory)
    {
        // Both fields are set ahead of the rest, since ShowLeader picks the voice and the mood by
        // isVictory.
        stageInfo = stage;
        isVictory = victory;
        VictoryRoot.SetActive(victory);
        DefeatRoot.SetActive(!victory);
        exitButton.SceneObject.SetActive(true);
        stageName.Text = stage?.GetStageName() ?? "";
        var save = Flow?.MainStageSave;
        // Without a task the pattern holds, but save is null then, so the record stays hidden. The
        // labels are filled regardless: empty for turn and kills, "0" for the teams.
        recordObject.SetActive(Flow is not { IsSkippedCampaign: true } && save != null);
        turnLabel.Text = $"{save?.CurrentTurn}";
        killedUnits.Text = $"{save?.EnemyClearCount}";
        defeatedEchelons.Text = $"{save?.WithdrawInfos?.Count ?? 0}";
        ShowLeader(leader);
        ShowLevel(victory ? Flow?.MainStageEndSummary : null);
        UIOperator.Say(victory ? OperatorCondition.StrategyVictory : OperatorCondition.StrategyDefeat);
    }

    private void ShowLevel(CampaignMainStageEndSummary? won)
    {
        var account = ZorvAccount.Instance.AccountInfo;
        if (won == null)
        {
            // No summary, as after a defeat: the account as it is now, with no gain to add.
            playerInfo.SetData(account, 0, 0);
            return;
        }
        // As it was before, so that the gauge rises to what it is now.
        playerInfo.SetData(new AccountInfo { Level = won.OldLevel, Exp = won.OldExp, Nickname = account.Nickname },
            won.ParcelResultDB?.BaseAccountExp ?? 0, won.ParcelResultDB?.AdditionalAccountExp ?? 0);
    }

    private void ShowLeader(CharacterObject? leader)
    {
        // Must precede the new request, because it sets shown back to 0.
        RemovePortrait();
        // Without a leader, the default's row supplies voice and portrait, while squadLeader is
        // hidden and the name stays empty.
        var row = leader?.CharacterExcel ?? DataManager.Need<CharacterData>().GetCharacterData(DefaultLeader);
        SoundManager.Instance.StopVoice();
        AudioService.CreateCommonVoicePlayInfo(isVictory ? VoiceEvent.CampaignResultVictory : VoiceEvent.CampaignResultDefeat,
            row.ModelPrefabName ?? "", static voice =>
            {
                if (voice != null)
                    SoundManager.Instance.PlayVoice(voice.SoundClip);
            });
        // The local keeps the id of this request, the field that of the latest one; the callback
        // compares the two.
        var wanted = shown = row.Id;
        UIService.LoadPortraitSpineCharacterAsync(wanted, LeaderAnchor, veil, loaded =>
        {
            if (loaded == null)
                return;
            // If a second leader is asked for while the first still loads, shown holds the
            // second's id and the first portrait is destroyed on arrival. If the same id was asked
            // for twice, the one that comes first stays. The screen itself may also be gone by
            // then.
            if (this == null || shown != wanted || portrait != null)
            {
                Destroy(loaded.SceneObject);
                return;
            }
            portrait = loaded;
            portrait.PlayUIDefaultAnimation();
            // A victory keeps the default animation; after a defeat both the idle clip and the
            // talk are sad.
            if (isVictory)
                return;
            portrait.ClipToPlayOnIdle = UILostLeader.Sad;
            portrait.PlayTalkAnimation(UILostLeader.Sad);
        }, true, false);
        squadLeader.SetActive(leader != null);
        lastEchelonLeaderName.Text = leader == null ? "" : DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character,
            leader.UniqueId);
    }

    private void RemovePortrait()
    {
        if (portrait != null)
            Destroy(portrait.SceneObject);
        portrait = null;
        // A load still under way no longer finds its id here, so its portrait is destroyed instead
        // of appearing late.
        shown = 0;
    }

    private void OnClickReplay()
    {
        if (stageInfo != null)
            Flow?.RequestConfirmMainStage(stageInfo, false, null);
    }

    private void OnClickExit()
    {
        // Without a stage there are neither gains nor a refund to show, so the screen just closes.
        if (stageInfo == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        // Hidden so that neither button can be pressed again while the next screen is opening.
        exitButton.SceneObject.SetActive(false);
        replayButton.SceneObject.SetActive(false);
        // The rewards would cover half of it.
        squadLeader.SetActive(false);
        if (isVictory)
        {
            UIManager.Instance.OpenAsync<UICampaignVictory>(refused: Leave);
            return;
        }
        // True for story stages; UIDefeat is told so once it has opened.
        var noRefund = stageInfo.ContentType == ContentType.StoryStrategyStage;
        UIManager.Instance.OpenAsync<UIDefeat>(opendCallback: defeat =>
        {
            defeat.OpenPopupsAfterMissionFailed(noRefund);
            defeat.HideSummaryButton();
        }, refused: Leave);
    }

    /// <summary>What should follow can't be shown.</summary>
    private void Leave()
    {
        // Closes this screen itself, since no following screen has come to take over.
        UIManager.Instance.Close(this);
        BattleExit.ToStages(stageInfo);
    }

    /// <summary>Once.</summary>
    public override void OnAndroidBackButton()
    {
        if (!IsAnimationEnd || androidBackButtonAction is not Action action)
            return;
        // Emptied before the call, so a second press finds nothing until OnOpened sets it again. A
        // press during the animation returns earlier and leaves the action in place.
        androidBackButtonAction = null;
        action();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        androidBackButtonAction = OnClickExit;
        // Another play would begin before the player has seen what the first victory has brought.
        replayButton.SceneObject.SetActive(!isVictory || Flow?.MainStageEndSummary is not { IsFirstClear: true });
        // Nothing moves before the screen stands.
        if (isVictory)
            playerInfo.Play();
    }

    public override void OnClosed()
    {
        // The operator was made to speak in Initialize and goes with this screen.
        UIManager.Instance.Close<UIOperator>();
        RemovePortrait();
        base.OnClosed();
    }

    public override void Sample()
    {
        // Set before ShowLeader is called, which would otherwise show the sad leader of a defeat.
        // Initialize isn't used, so the picture needs no campaign task.
        isVictory = true;
        VictoryRoot.SetActive(true);
        DefeatRoot.SetActive(false);
        stageName.Text = DataManager.Need<CampaignData>().GetStageInfo(SampleStage)!.GetStageName();
        turnLabel.Text = "4";
        killedUnits.Text = "3";
        defeatedEchelons.Text = "0";
        ShowLeader(null);
        playerInfo.SetData(new AccountInfo { Nickname = "Sensei", Level = 12, Exp = 60 }, 10, 0);
    }
}
