/*
 * Carries one skill from deck to hand to use as a small state machine that tells its listeners of
 * each step. InitForDeck parks the card, InitForHand numbers it and starts the cool time, Update
 * counts that down, and ReceiveInput or AutoUseCard stores the aim for the subclass's UseCard.
 * Beside this, CheckCostChangeDotAbility rebuilds the changeable costs from the data row and the
 * owner's running effects, on entering deck or hand and whenever DotAbilityChanged reports the
 * owner.
 */
namespace Zorv.Battles;

/// <summary>An EX skill of one combatant on its way through deck and hand: its cost, its cool time and the aiming input.</summary>
public abstract class SkillCard : IDisposable
{
    /// <summary>
    /// Coefficients count in ten-thousandths: 10000 adds the whole cost once more.
    /// </summary>
    private const float CostRate = 0.0001f;

    /// <summary>Shared by all battles: it only tells a fresh draw of a card from the one before.</summary>
    private static int skillUniqueIndex;

    protected SkillCard(SkillDataPack skillData, SkillSlot slot, bool isFormConversed)
    {
        SkillData = skillData;
        SkillSlot = slot;
        IsFormConversed = isFormConversed;
        var row = skillData.Excel;
        ActiveGauge = row.UseAtg;
        OriginalCost = Cost = row.SkillCost;
        ExtraCost = row.ExtraSkillCost;
        EnemyCost = row.EnemySkillCost;
        ExtraEnemyCost = row.ExtraEnemySkillCost;
        NPCCost = row.NPCSkillCost;
        ExtraNPCCost = row.ExtraNPCSkillCost;
    }

    /// <summary>Comes with every change of state and with every frame of a cool time.</summary>
    public event EventHandler? StateChanged;

    public static int SkillUniqueIndex => skillUniqueIndex;

    public SkillDataPack SkillData { get; }
    public NewSkillAction Action => SkillData.Action;
    public BehaviorType BehaviorType => SkillData.Action.BehaviorType;
    public bool CheckCanUseSkillPoint => SkillData.CheckCanUseSkillPoint;
    public int SkillId => SkillData.Action.SkillId;
    public string ActionName => SkillData.Excel.GroupId;
    public int SkillLevel => SkillData.Level;
    public bool IsFormConversed { get; set; }
    public int ActiveGauge { get; }
    public SkillSlot SkillSlot { get; }

    /// <summary>In frames, as all cool times: what the next draw starts from.</summary>
    public int CoolTime { get; set; }
    public int RemainCoolTime { get; set; }
    public SkillCardState State { get; protected set; }
    public int HandIndex { get; set; }
    public Vec3 InputPosition { get; set; }
    public Vec3 GuidePosition { get; set; }
    public Vec3 GuideDirection { get; set; }
    public List<BattleEntity>? SelectTargets { get; set; }
    public bool AutoTargeting { get; set; }
    public bool IsAutoUse { get; set; }
    public int SkillCardUniqueId { get; set; }
    public int OriginalCost { get; }
    public int Cost { get; set; }
    public int ExtraCost { get; }
    public int EnemyCost { get; set; }
    public int ExtraEnemyCost { get; }
    public int NPCCost { get; set; }
    public int ExtraNPCCost { get; }
    public int CostUsed { get; set; }
    public bool IsNPCCard { get; protected init; }

    /// <summary>-1 for a card without a limit of uses.</summary>
    public int SkillRemainCount { get; set; } = -1;

    public abstract BattleEntity OwnerEntity { get; }
    public abstract EntityId OwnerEntityId { get; }
    public abstract long CharacterId { get; }
    public TargetCandidateRule CandidateRule => SkillData.Action.PrimaryCandidateRule;
    public TargetSortRule SortRule => SkillData.Action.PrimarySortRule;

    public abstract bool CanUseAutoTargeting(BehaviorType behaviorType);

    /// <summary>Starts the skill and notes its price; nothing has changed when the answer is false.</summary>
    public abstract bool UseCard(int costUsed);

    protected abstract void Dispose(bool disposing);

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public void SetState(SkillCardState state)
    {
        // Setting the same state again is silent; otherwise State is written first, so listeners
        // already read the new one.
        if (state == State)
            return;
        State = state;
        OnStateChanged(EventArgs.Empty);
    }

    public void OnStateChanged(EventArgs e) => StateChanged?.Invoke(this, e);

    public virtual void InitForDeck()
    {
        HandIndex = -1;
        InputPosition = Vec3.Zero;
        CheckCostChangeDotAbility();
        SelectTargets = null;
        SetState(SkillCardState.InDeck);
    }

    public virtual void InitForHand(int index) => InitForHand(index, SkillCardState.InHand);

    public void InitForHandSwitch(int index) => InitForHand(index, SkillCardState.Switched);

    public void InitForHand(int index, SkillCardState handState)
    {
        // Increment returns the new value, so one less is the number this draw claims; being
        // atomic, it keeps battles on two threads from claiming the same one.
        SkillCardUniqueId = Interlocked.Increment(ref skillUniqueIndex) - 1;
        HandIndex = index;
        RemainCoolTime = CoolTime;
        // Listeners first learn how the card came to the hand, then that its clock runs;
        // RemainCoolTime is filled before, so they read the full time.
        SetState(handState);
        SetState(SkillCardState.CoolTime);
        CheckCostChangeDotAbility();
    }

    /// <summary>One frame of the card's clock.</summary>
    public void Update()
    {
        // Uses can run out in whatever state the card is in; -1 passes this test.
        // SkillCardManager.RemoveUsedUp looks for just this pair of Disabled and 0.
        if (SkillRemainCount == 0)
        {
            SetState(SkillCardState.Disabled);
            return;
        }
        if (State != SkillCardState.CoolTime)
            return;
        // With RemainCoolTime 3 the third call completes it; with 0 the first call gives -1, which
        // is set back to 0.
        if (--RemainCoolTime <= 0)
        {
            RemainCoolTime = 0;
            // Written past SetState, since the call below raises the event anyway and listeners
            // would hear of this frame twice.
            State = SkillCardState.CoolTimeComplete;
        }
        OnStateChanged(EventArgs.Empty);
    }

    public void CoolTimeComplete()
    {
        RemainCoolTime = 0;
        SetState(SkillCardState.CoolTimeComplete);
    }

    public int CalcCoolTime() => CoolTime;

    public virtual void ReceiveInput(Vec3 inputPosition, Vec3 guidePosition, Vec3 guideDirection, List<BattleEntity>? battleEntities,
        bool autoTargeting, bool isAutoUse, bool isIgnoreCoolTime)
    {
        // With isIgnoreCoolTime true, input is dropped unless the cool time is over; with false it
        // is accepted in every state.
        if (isIgnoreCoolTime && State != SkillCardState.CoolTimeComplete)
            return;
        KeepInput(inputPosition, guidePosition, guideDirection, battleEntities, autoTargeting, isAutoUse);
        SetState(SkillCardState.InputReceived);
    }

    protected void KeepInput(Vec3 inputPosition, Vec3 guidePosition, Vec3 guideDirection, List<BattleEntity>? battleEntities,
        bool autoTargeting, bool isAutoUse)
    {
        // The caller's list itself is kept, so later changes to it show up here.
        SelectTargets = battleEntities;
        InputPosition = inputPosition;
        GuidePosition = guidePosition;
        GuideDirection = guideDirection;
        AutoTargeting = autoTargeting;
        IsAutoUse = isAutoUse;
    }

    public void AutoUseCard(int costUsed)
    {
        if (State != SkillCardState.CoolTimeComplete)
            return;
        // KeepInput instead of ReceiveInput leaves the state at CoolTimeComplete until UseCard
        // runs; no targets are given, only the wish for auto targeting.
        KeepInput(Vec3.Zero, Vec3.Zero, Vec3.Zero, null, true, false);
        UseCard(costUsed);
    }

    public void DotAbilityChanged(object? sender, DotEventArgs e)
    {
        // The battle's event reaches every card that follows it, whoever was hit, so effects on
        // other combatants are sorted out here.
        if (e.TargetId == OwnerEntity.EntityId)
            CheckCostChangeDotAbility();
    }

    public void CheckCostChangeDotAbility()
    {
        long costBase = 0, costCoefficient = 0;
        foreach (var holder in OwnerEntity.RuntimeDotAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel is SkillCostChangeDummyEffect mark)
            {
                costBase += mark.SkillCostChangeEffect.BaseAmount;
                costCoefficient += mark.SkillCostChangeEffect.Coefficient;
            }
        var row = SkillData.Excel;
        // Starts from the row, not from the present Cost; otherwise each call would apply the same
        // effects again.
        Cost = Changed(row.SkillCost, costBase, costCoefficient);
        EnemyCost = Changed(row.EnemySkillCost, costBase, costCoefficient);
        NPCCost = Changed(row.NPCSkillCost, costBase, costCoefficient);
    }

    private static int Changed(int cost, long costBase, long costCoefficient)
    {
        if (costBase == 0 && costCoefficient == 0)
            return cost;
        // The flat part is added before scaling: cost 3, base 2 and coefficient -5000 give 0.5 * 5
        // = 2.5, rounded to 3. A reduction below zero ends at 0.
        var product = (costCoefficient * CostRate + 1f) * (costBase + cost);
        return Math.Max(0, (int)Math.Round((double)product, MidpointRounding.AwayFromZero));
    }

    protected void CountUse()
    {
        // Stops at 0, because one step further would be -1, which means no limit.
        if (SkillRemainCount > 0)
            SkillRemainCount--;
    }

    protected int ExtraCostOf(int costUsed) => Math.Max(0, costUsed - Cost);

    protected static int Frames(long milliseconds) => BattleService.MilliSecondToLogicFrame(milliseconds);

    protected int NextCoolTime(CharacterGroup? group)
    {
        var row = SkillData.Excel;
        // IsNPCCard outranks the side, and a null group gets the enemy's cool time, as it is no
        // PlayerGroup.
        return Frames(IsNPCCard ? row.NPCCoolTime : group is PlayerGroup ? row.CoolTime : row.EnemyCoolTime);
    }

    /// <summary>
    /// CostUsed has to be set before this call, as the event carries it.
    /// </summary>
    protected void TellUse(Battle battle, GroupTag groupTag) =>
        battle.OnPlayerSkillCardUsed(new PlayerSkillCardUsedEventArgs(groupTag, CharacterId, CostUsed, ActionName, SkillLevel));
}
