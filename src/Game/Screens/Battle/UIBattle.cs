/*
 * Draws the screen over a running battle and keeps it in step with the logic. OnCreate fetches the
 * battle task, OnOpened sets battleType and, unless SetHideBattleUI was called, lets OpenWhole
 * build the screen anew; Update then refreshes the cost gauge and the clock. Card events arrive
 * through Apply, and the depth methods lift or sink the card panels around the operator and
 * stories. Battle may be used just while the task has one, whereas Scene gives null when there is
 * no handler. Buttons, counts and skipping share task and battleType.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The battle's opening animation has played.</summary>
public sealed class UIBattleAniEndMessage : BaseMessage;

/// <summary>What lies over a battle: its name and clock, the fighters left, the cards and what they cost.</summary>
public sealed partial class UIBattle : UIBase
{
    /// <summary>What is counted beside the clock.</summary>
    public enum CountDisplayType { Normal, None, Wave, FindGift }

    [Bind(Optional = true)]
    public SceneObject? StartImageParent, StartImage, FightImage, TimeObject, TimeLimitIndicator,
        RaidTimeLimitIndicator, RaidGroup;
    [Bind(Optional = true)] public Widget? StartBg;
    [Bind] public Label TimeLabel = null!;
    [Bind(Optional = true)] public Label? RaidTimeLabel, RaidBestPointLabel;
    [Bind] public UISkillCard[] SkillCards = [];
    [Bind(Optional = true)] public UITSSSkillCard? TSSSkillCard;
    [Bind(Optional = true)] public UITacticSupportCard? TacticSupportCard;
    [Bind] public UISkillCostGauge CostGauge = null!;
    [Bind] public Panel SkillCostPanel = null!;
    [Bind(Optional = true)]
    public SupporterPublicSkillDialogPlayer? allySupporterPublicSkillDialogPlayer,
        enemySupporterPublicSkillDialogPlayer;
    [Bind(Optional = true)] public ObjectHPBar? UIObjectHPBar;
    [Bind(Optional = true)] public Transform? ConfrontationGaugeParent;

    /// <summary>
    /// Types without an entry, such as raids, get the enum's default value from GetValueOrDefault
    /// in OpenWhole.
    /// </summary>
    private static readonly Dictionary<BattleTypes, OperatorCondition> StartConditions = new()
    {
        [BattleTypes.Adventure] = OperatorCondition.AdventureCombatStart,
        [BattleTypes.EventContent] = OperatorCondition.AdventureCombatStart,
        [BattleTypes.WeekDungeonChaserA] = OperatorCondition.WeekDungeonCombatStart,
        [BattleTypes.WeekDungeonChaserB] = OperatorCondition.WeekDungeonCombatStart,
        [BattleTypes.WeekDungeonChaserC] = OperatorCondition.WeekDungeonCombatStart,
        [BattleTypes.WeekDungeonBlood] = OperatorCondition.WeekDungeonCombatStart,
        [BattleTypes.WeekDungeonFindGift] = OperatorCondition.WeekDungeonCombatStart,
        [BattleTypes.Arena] = OperatorCondition.ArenaCombatStart,
        [BattleTypes.TimeAttack] = OperatorCondition.TimeAttackDungeonStart,
        [BattleTypes.SchoolDungeonA] = OperatorCondition.SchoolDungeonCombatStart,
        [BattleTypes.SchoolDungeonB] = OperatorCondition.SchoolDungeonCombatStart,
        [BattleTypes.SchoolDungeonC] = OperatorCondition.SchoolDungeonCombatStart,
    };

    private ZorvBattleTask? task;
    private PlayerSkillCardManager? skillCardManager;
    private SceneObject? timeLimitObject;
    private Battle? watched;
    private BattleTypes battleType;
    /// <summary>
    /// Both are milliseconds of remaining time, not of time passed. The second is set for the arena
    /// alone.
    /// </summary>
    private long timeLimitAlarm, timeArenaActiveSkipBtn;
    /// <summary>
    /// operatorDepth stays 0 until the operator has been shown. shownSecond is the second last
    /// written, with -1 to force the first write.
    /// </summary>
    private int operatorDepth, shownSecond = -1;
    private TimeSpan shownRaidTime;
    /// <summary>
    /// Good for one opening: OnOpened clears it after skipping OpenWhole.
    /// </summary>
    private bool isHideBattleUICalled;

    public bool ShowBattleStartSign { get; set; } = true;

    public ConfrontationGauge? ConfrontationBar { get; set; }

    public override bool HasBGM => false;

    /// <summary>
    /// Silences the null warnings but checks nothing: without a task it throws, and without a
    /// battle it hands out null. Use it where OnOpened has passed its test.
    /// </summary>
    private Battle Battle => task!.Battle!;

    private BattleSceneHandler? Scene => task is { Handler: BattleSceneHandler handler } && handler != null ? handler : null;

    private TutorialTask? Tutorial => TaskManager.Instance.GetTask<TutorialTask>();

    /// <summary>The player's hand and what she may spend.</summary>
    public PlayerSkillCardManager? SkillCardManager =>
        skillCardManager ??= Battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) as PlayerSkillCardManager;

    protected override void OnCreate()
    {
        base.OnCreate();
        task = TaskManager.Instance.GetTask<ZorvBattleTask>();
        BindControls();
        ShowCount(null);
    }

    protected override void OnEnable()
    {
        MessagingSystem.Instance.AttachListener<UIOpenMessage>(HearOpened);
        MessagingSystem.Instance.AttachListener<UICloseMessage>(HearClosed);
        MessagingSystem.Instance.AttachListener<OnStartStepTutorialMessege>(HearStep);
        MessagingSystem.Instance.AttachListener<OnEndStepTutorialMessege>(HearStepEnd);
        // Disabling dropped the death handler, so it is attached again here and the count brought
        // up to date; before InitCount this does nothing.
        Watch();
    }

    protected override void OnDisable()
    {
        // At shutdown the messaging system may be gone before this screen, and then there is
        // nothing to detach from.
        if (MessagingSystem.IsAlive)
        {
            MessagingSystem.Instance.DetachListener<UIOpenMessage>(HearOpened);
            MessagingSystem.Instance.DetachListener<UICloseMessage>(HearClosed);
            MessagingSystem.Instance.DetachListener<OnStartStepTutorialMessege>(HearStep);
            MessagingSystem.Instance.DetachListener<OnEndStepTutorialMessege>(HearStepEnd);
        }
        StopWatching();
        // A player that comes back from a scene in the middle of a fight isn't told of its beginning again.
        Utility.SetActive(StartImageParent, false);
        Utility.SetActive(StartBg, false);
        base.OnDisable();
    }

    private bool HearOpened(BaseMessage message) => HearStory((message as UIOpenMessage)?.UIBase, true);

    private bool HearClosed(BaseMessage message) => HearStory((message as UICloseMessage)?.UIBase, false);

    /// <summary>A story told in the battle has the sound for itself.</summary>
    private bool HearStory(UIBase? screen, bool isTold)
    {
        // Other screens are let pass: just UIScenarioNew pauses the sound and hides the gauge's
        // thumb, and its closing brings both back.
        if (screen == null || !UIManager.IsScreen(screen, nameof(UIScenarioNew)))
            return true;
        AudioService.AllPauseAudioSources(isTold, true);
        CostGauge.ShowThumb(!isTold);
        return true;
    }

    private bool HearStep(BaseMessage message) => CostGauge.ShowThumb(false);

    private bool HearStepEnd(BaseMessage message) => CostGauge.ShowThumb(true);

    // Opening.

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The battle may have been left while its screen was loaded.
        if (task?.Battle == null)
            return;
        CostGauge.SetActiveFullFx(false);
        // After a scene in its middle the battle only goes on.
        var isBeginning = ShowBattleStartSign && !isBack;
        Utility.SetActive(StartImageParent, isBeginning);
        Utility.SetActive(StartBg, isBeginning);
        battleType = Battle.BattleType;
        Utility.SetActive(StartImage, battleType != BattleTypes.Arena);
        Utility.SetActive(FightImage, battleType == BattleTypes.Arena);
        if (!isHideBattleUICalled)
            OpenWhole();
        isHideBattleUICalled = false;
    }

    private void OpenWhole()
    {
        // The cached manager belongs to the last battle; dropping it makes SkillCardManager look
        // in the present one. The two shown values are set to what no clock reaches, so the first
        // picture writes the text.
        skillCardManager = null;
        shownSecond = -1;
        shownRaidTime = TimeSpan.MinValue;
        SetStageLabel();
        var isRaid = Battle.IsRaid;
        Utility.SetActive(RaidGroup, isRaid);
        if (isRaid)
            ShowBestPoint();
        timeLimitObject = isRaid ? RaidTimeLimitIndicator : TimeLimitIndicator;
        // Both are hidden, as a reopened screen may still show the one of the former battle;
        // UpdateTime lights the chosen one.
        Utility.SetActive(TimeLimitIndicator, false);
        Utility.SetActive(RaidTimeLimitIndicator, false);
        InitSkillCard();
        CostGauge.Init(this);
        Utility.SetActive(TimeObject, !isRaid);
        TimeLabel.SceneObject.SetActive(!isRaid);
        Utility.SetActive(RaidTimeLabel, isRaid);
        if (ConfrontationBar != null)
            ConfrontationBar.SceneObject.SetActive(false);
        InitCount();
        InitAutoButton();
        InitSpeedButton();
        InitArenaSkipButton();
        ReadTimeLimits();
        PauseButton.SceneObject.SetActive(true);
        RefreshChaserChampions();
        if (BattleRaidSet != null)
            BattleRaidSet.Initialize();
        UIOperator.Say(StartConditions.GetValueOrDefault(battleType));
        // Last, since it hides what the steps before have shown, such as the pause button.
        HideForTutorials();
    }

    private void ShowBestPoint()
    {
        var raid = ZorvAccount.Instance.PlayingRaidObject;
        if (raid.RaidLobbyInfo != null)
            UIService.SetRaidRankPoint(RaidBestPointLabel, raid.PointsToBeat);
    }

    private void ReadTimeLimits()
    {
        if (battleType == BattleTypes.Arena)
        {
            var arena = ConstData.ArenaData;
            // The constants count from the start, the limits from the end. With a duration of
            // 120000, an EndAlarm of 100000 lights the indicator at 20000 ms left, and a skip time
            // of 30000 opens the skip at 90000 left.
            timeLimitAlarm = arena.BattleDuration - arena.EndAlarm;
            timeArenaActiveSkipBtn = arena.BattleDuration - arena.SkipAllowedTimeMilliSeconds;
        }
        else
        {
            timeLimitAlarm = ConstData.CombatData.TimeLimitAlarm;
        }
    }

    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        CostGauge.SetActiveFullFx(true);
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        // Without a clip the wait is left out, yet the steps below still run: they mark the
        // animation as ended and free the input.
        if (ChangeUIAni is { Clip: AnimationClip clip } player)
            yield return UIManager.Instance.StartRoutine(close ? Utility.ReverseNonTimeScale(player, clip, null)
                : Utility.Play(player, clip.Name, false, null));
        if (!close)
            MessagingSystem.Instance.TriggerMessage(new UIBattleAniEndMessage());
        IsAnimationEnd = true;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        endAction?.Invoke();
    }

    public IEnumerator CoDisappear()
    {
        Utility.SetActive(StartImageParent, false);
        Utility.SetActive(StartBg, false);
        SetSkillCardColliders(true);
        using (InputProtecter.Hold(InputLayer.UIOpen))
            yield return CoOpenAnimation(true, null, false);
        if (UIManager.IsAlive)
            UIManager.Instance.Close(this);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // The pause menu holds this screen as its pauser and must not outlive it.
        if (UIManager.Instance.IsOpened<UIPause>())
            UIManager.Instance.Close<UIPause>();
    }

    /// <summary>The next opening goes on where this one ends.</summary>
    public void SetHideBattleUI() => isHideBattleUICalled = true;

    public void SetShowBattleStartSign(bool show) => ShowBattleStartSign = show;

    // Each picture.

    protected override void Update()
    {
        CostGauge.Refresh();
        // Without a scene or battle the clock keeps its last text, while the gauge is still
        // refreshed.
        if (Scene is { Battle: Battle battle })
            UpdateTime(TimeService.LogicFrameToTimeSpan(battle.RemainGameTimeFrame));
    }

    private void UpdateTime(TimeSpan remaining)
    {
        if (Battle.IsRaid)
        {
            if (RaidTimeLabel != null && remaining != shownRaidTime)
                RaidTimeLabel.Text = (shownRaidTime = remaining).ToString(@"mm\:ss\.fff", CultureInfo.InvariantCulture);
        }
        else if ((int)remaining.TotalSeconds is var second && second != shownSecond)
        {
            // Whole seconds decide: 156.9 and 156.1 both show 02:36, and the text is built again
            // at 155.
            shownSecond = second;
            TimeLabel.Text = remaining.ToString(@"mm\:ss", CultureInfo.InvariantCulture);
        }
        // Tested anew each picture, so the indicator goes out again should the remaining time rise
        // above the limit.
        Utility.SetActive(timeLimitObject, remaining.TotalMilliseconds <= timeLimitAlarm);
        // The arena's skip opens by itself here as the clock runs down; InitArenaSkipButton left
        // it locked.
        if (battleType == BattleTypes.Arena && remaining.TotalMilliseconds <= timeArenaActiveSkipBtn)
            ShowSkip(true);
    }

    // Cards.

    public void InitSkillCard()
    {
        foreach (var card in SkillCards)
            card.Initialize();
        if (TSSSkillCard != null)
            TSSSkillCard.Initialize();
        if (TacticSupportCard != null)
            TacticSupportCard.Init();
    }

    /// <summary>What happened to one of the hand's cards in a logic frame.</summary>
    public void Apply(SkillCardEventArgs snapshot)
    {
        // The vehicle's card tells the first place of the hand, but isn't in it.
        if (snapshot.SkillCard is TSSSkillCard)
        {
            // In the test above the name means the card's type; here it is the widget field.
            if (TSSSkillCard != null)
                TSSSkillCard.Apply(snapshot);
        }
        else if (snapshot.Index >= 0 && snapshot.Index < SkillCards.Length)
            SkillCards[snapshot.Index].Apply(snapshot);
    }

    public void Apply(SupportSkillEventArgs snapshot)
    {
        if (TacticSupportCard != null && snapshot.EntityId == Battle.PlayerGroup.SkillActor?.EntityId)
            TacticSupportCard.ApplyStateChanged(snapshot);
    }

    public void ClearSkillCardSnapshot()
    {
        foreach (var card in SkillCards)
            card.ClearSnapshot();
        if (TSSSkillCard != null)
            TSSSkillCard.ClearSnapshot();
    }

    public void SetSkillCardColliders(bool isEnabled)
    {
        foreach (var card in SkillCards)
            if (card.GetComponent<TouchArea>() is TouchArea area)
                area.Enabled = isEnabled;
    }

    public void CancelBulletTime(SkillCard? skillCard)
    {
        // Finds the widget that now holds the card; if the card has left the hand, nothing is
        // deselected.
        if (skillCard is not null && Array.Find(SkillCards, card => card.SkillCard == skillCard) is UISkillCard shown)
            shown.SelectCard(false);
    }

    // Aiming.

    /// <summary>Something else wants the player's fingers: what they have begun with the cards is given up.</summary>
    public void LetGoOfCards()
    {
        Scene?.CancelBulletTime();
        foreach (var card in SkillCards)
            card.LetGo();
    }

    public void ShowBulletTimeUI(SkillCard skillCard) => UIManager.Instance.GetOrOpenAsync<UIOperator>(screen =>
    {
        // Runs once the screen is there, which may be later than the call. The depth must be read
        // first because SetDepthSkillAndCost builds on it; an operator without a panel counts as
        // 0.
        operatorDepth = screen.GetComponent<Panel>()?.Depth ?? 0;
        SetDepthSkillAndCost(skillCard);
        screen.Show(skillCard);
        // The aim may have ended while the screen loaded, and then the operator is hidden at once.
        if (Scene is not { IsBulletTime: true })
            screen.HideSkillOperator();
    });

    public void HideOperatorUI() => UIManager.Instance.Get<UIOperator>()?.HideSkillOperator();

    /// <summary>The card in question and the cost lie above the operator, the other cards below her.</summary>
    public void SetDepthSkillAndCost(SkillCard skillCard)
    {
        // Lifts the panels just when the cost lies below the operator, so repeated calls don't
        // raise them further. With the operator at 500, panels at 205 and 230 become 605 and 630:
        // the remainder by 100 keeps their order within one hundred.
        if (SkillCostPanel.Depth < operatorDepth)
        {
            foreach (var panel in CardPanels)
                panel.Depth = operatorDepth + panel.Depth % 100 + 100;
            // Needed where the cost panel isn't among CardPanels; if it is, the loop has already
            // lifted it.
            if (SkillCostPanel.Depth < operatorDepth)
                SkillCostPanel.Depth = operatorDepth + SkillCostPanel.Depth % 100 + 100;
        }
        // The chosen card shares the cost's depth, and with the operator at 500 the others go to
        // 499.
        foreach (var card in SkillCards)
            if (card.GetComponent<Panel>() is Panel panel)
                panel.Depth = card.SkillCard == skillCard ? SkillCostPanel.Depth : operatorDepth - 1;
    }

    /// <summary>
    /// Searched anew at each call, inactive panels included. It starts from the first card's
    /// parent, so the hand needs at least one card.
    /// </summary>
    private List<Panel> CardPanels => SkillCards[0].Transform.Parent!.SceneObject.GetComponentsInChildren<Panel>(includeInactive: true);

    /// <summary>A story told in the battle covers the cards.</summary>
    public void SetSkillCardsOnScenarioStart(out Dictionary<int, int> depths)
    {
        // The depths are keyed by instance id and handed to the caller, who has to give them back
        // to SetSkillCardsOnScenarioEnd; nothing is kept here.
        depths = [];
        foreach (var panel in CardPanels)
        {
            depths[panel.SceneObject.InstanceId] = panel.Depth;
            panel.Depth = operatorDepth;
        }
    }

    public void SetSkillCardsOnScenarioEnd(Dictionary<int, int> depths)
    {
        // Panels added since the start have no entry and keep the depth they have.
        foreach (var panel in CardPanels)
            if (depths.TryGetValue(panel.SceneObject.InstanceId, out var depth))
                panel.Depth = depth;
    }

    public void ShowPublicSkillDialog(long characterId, uint skillNameKey, bool isEnemy)
    {
        var player = isEnemy ? enemySupporterPublicSkillDialogPlayer : allySupporterPublicSkillDialogPlayer;
        if (player != null)
            player.ShowPublicSkillDialog(characterId, skillNameKey);
    }

    public override void Sample()
    {
        // Fixed texts and numbers, with no look here at the task or the battle.
        StageLabel.Text = "1-4";
        TimeLabel.Text = "02:36";
        foreach (var (card, index) in SkillCards.Select(static (card, index) => (card, index)))
            card.Sample(index);
        CostGauge.UpdateProgressVar(3.6f, 10, true);
    }
}
