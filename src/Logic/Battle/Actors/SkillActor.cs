/*
 * Lets a side, not a fighter, use skills. Register files each skill's action by behavior and by
 * slot and listens to its events. The UseSkill methods check that the actor is free, settle the
 * targets and call Activate, which only notes the action; the next Update enters it. Its Started
 * event then sets ActionLock, and its Finished or Interrupted event frees the lock, leaves the
 * action and clears the target. Apart from this the actor keeps tables of what its bullets do
 * against armour, from which entries go when the lasting ability behind them is removed.
 */
using System.Collections.Frozen;

namespace Zorv.Battles;

/// <summary>Stands for a side instead of fighting for it: it uses skills in the side's name, from the side's middle.</summary>
public class SkillActor : BattleEntity
{
    private readonly GroupTag groupTag;
    private HeroAction? currentAction;
    /// <summary>
    /// True from Activate until the next update, which enters the action before its first Update.
    /// </summary>
    private bool skillActivated;

    public SkillActor(Battle battle, EntityId id, GroupTag tag) : this(battle, id, tag, BattleEntityStat.Empty)
    {
    }

    public SkillActor(Battle battle, EntityId id, GroupTag tag, BattleEntityStat stat) : base(id)
    {
        Battle = battle;
        groupTag = tag;
        Body = new Body2D();
        StatProcessor = new BattleEntityStatProcessor(this, stat);
        DotProcessor = new DotProcessor(this);
    }

    /// <summary>A skill is put to use.</summary>
    public event EventHandler<ActionChangedEventArgs>? ActionChanged;

    public event EventHandler<SupportSkillEventArgs>? StateChanged;

    public Battle Battle { get; set; }

    public SkillProcessor SkillProcessor { get; } = new();

    /// <summary>Locked while a skill runs.</summary>
    public ActionLock ActionLock { get; } = new();

    /// <summary>
    /// Serves the use by behavior; the use by slot goes through SkillProcessor. Register fills both
    /// with the same action.
    /// </summary>
    public Dictionary<BehaviorType, NewSkillAction> ActionTable { get; } = [];

    public IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> BulletArmorFactorTable { get; set; } =
        FrozenDictionary<(BulletType, ArmorType), BulletArmorFactor>.Empty;

    public OrderedDictionary<SkillSlot, List<(BulletType BulletType, int Channel)>> BulletTypeOverrideTable { get; set; } = [];

    public OrderedDictionary<BulletType, List<BulletFactorChange>> BulletArmorDamageFactorOverrideTable { get; set; } = [];

    /// <summary>What the last use of each skill cost beyond its price.</summary>
    public Dictionary<SkillSlot, int> ExtraSkillCostTable { get; } = [];

    public override bool Alive => true;

    public override GroupTag GroupTag => groupTag;

    /// <summary>
    /// Worked out anew at each read, so it moves with the side; read it once where two uses must
    /// agree.
    /// </summary>
    public override Vec2 Position2D => BattleService.GetAllyCenter(Battle, GroupTag);

    public override Vec2 Direction => BattleService.GetAllyToEnemyDirection(Battle, GroupTag);

    public override BehaviorType CurrentBehavior
    {
        get => currentAction?.BehaviorType ?? BehaviorType.None;
        set => throw new NotSupportedException("A skill actor can't be told what to do.");
    }

    public override ActionState CurrentActionState => ActionState.Default;

    public override HeroAction? CurrentAction
    {
        get => currentAction;
        protected set => currentAction = value;
    }

    public virtual HeroSummaryDetailFlag SummaryDetail => HeroSummaryDetailFlag.Default;

    public override int GetExtraSkillCostUsed(SkillSlot slot) => ExtraSkillCostTable.GetValueOrDefault(slot);

    /// <summary>-1 for a skill it lacks.</summary>
    public virtual int GetSkillLevel(SkillSlot slot, bool isFormConversed) =>
        SkillProcessor.FindSkillPack(slot, isFormConversed)?.Level ?? -1;

    // Its skills.

    public void Register(SkillSlot slot, NewSkillActionData actionData, NewSkillAction? action, int skillLevel, bool isUsePlayerCoolTime,
        bool isNPC)
    {
        // A slot without an action is left out of both tables, so a later use of it does nothing.
        if (action is null)
            return;
        action.Started += Action_Started;
        action.Finished += Action_Finished;
        // A broken-off skill must free the lock and drop the action just as a finished one does,
        // hence the shared handler.
        action.Interrupted += Action_Finished;
        ActionTable[action.BehaviorType] = action;
        SkillProcessor.RegisterActiveSkill(slot, false,
            SkillService.CreateAutoUseCheck(Battle, this, actionData, skillLevel, isUsePlayerCoolTime, isNPC), actionData, action,
            skillLevel);
    }

    public override void Update(Battle battle) => UpdateCurrentAction(battle);

    protected void UpdateCurrentAction(Battle battle)
    {
        // Kept in a local because a finish during Enter or Update sets currentAction to null.
        if (currentAction is not HeroAction action)
            return;
        if (skillActivated)
        {
            // Dropped before Enter, so that a skill activated during it still gets its own entry
            // in the next update.
            skillActivated = false;
            action.Enter(battle);
        }
        action.Update(battle);
    }

    /// <summary>An EX skill breaks off a public one; otherwise a skill runs to its end.</summary>
    private bool IsFreeFor(SkillSlot slot)
    {
        // More than a question: for an EX skill during a public one it interrupts the running
        // action before saying yes, and the lock isn't asked, since the public skill holds it.
        // With any other pair the lock decides, so a second EX skill is refused while one runs.
        if (!SkillService.IsExSkill(slot) || !SkillService.IsPublicSkill(SkillService.FindSkillSlot(CurrentBehavior)))
            return !ActionLock.IsLocked;
        CurrentAction!.Interrupt();
        return true;
    }

    public void UseSkill(Battle battle) => UseSkill(battle, BehaviorType.UseExSkill01, 0);

    public void UseSkill(Battle battle, BehaviorType behaviorType, int extraCostUsed)
    {
        var slot = SkillService.FindSkillSlot(behaviorType);
        // CanUseAutoTargetingSkill also makes sure the behavior is in ActionTable, which the
        // indexer below relies on. Its target list isn't handed out, so the search runs again.
        if (!IsFreeFor(slot) || !CanUseAutoTargetingSkill(behaviorType))
            return;
        var action = ActionTable[behaviorType];
        if (FindTargets(battle, action) is not { Count: > 0 } targets)
            return;
        var rule = action.PrimaryCandidateRule;
        if (rule.TargetingType == TargetingType.Position)
        {
            // A skill aimed at a place goes for the middle of all targets found, and its direction
            // runs from the actor's own position to there.
            var center = HeroService.CalcPositionCenter(targets);
            TargetContainer.SetTarget(behaviorType, center, center - Position2D, targets, rule.TargetingType, rule);
        }
        else
        {
            TargetContainer.SetTarget(behaviorType, targets[0], targets, rule);
        }
        Activate(action, slot, extraCostUsed);
    }

    private List<BattleEntity>? FindTargets(Battle battle, NewSkillAction action) => EntityTargetFinder.FindTargets(battle,
        new TargetSearch(action.PrimaryCandidateRule, action.PrimarySortRule)
        {
            Range = action.Range,
            Angle = action.Angle,
            Direction = Direction,
            MinRange = action.MinRange,
            SkillSlot = action.SkillSlot,
            CheckConfusion = true,
        });

    /// <summary>Targets that are given must not be empty unless the skill aims at a place.</summary>
    public void UseSkill(SkillSlot skillSlot, IReadOnlyList<BattleEntity>? targets, Vec2 position, Vec2 direction, bool autoTargeting,
        int extraCostUsed)
    {
        // Finds the action by slot and, unlike the overload by behavior, doesn't consult the list
        // of skills barred from automatic use.
        if (!IsFreeFor(skillSlot) || SkillProcessor.FindSkillAction(skillSlot, false) is not NewSkillAction action)
            return;
        if (autoTargeting)
        {
            // Replaces whatever the caller passed. The place becomes the first target's position,
            // not the middle of all as in the use by behavior.
            targets = FindSkillTargets(skillSlot, action);
            if (targets is not { Count: > 0 })
                return;
            position = targets[0].Position2D;
            direction = position - Position2D;
        }
        var rule = action.PrimaryCandidateRule;
        // A place is enough here, so targets may be null or empty; every other skill needs at
        // least one, or nothing is activated and no cost is noted.
        if (rule.TargetingType == TargetingType.Position)
            TargetContainer.SetTarget(action.BehaviorType, position, direction, targets, rule.TargetingType, rule);
        else if (targets is { Count: > 0 })
            TargetContainer.SetTarget(action.BehaviorType, targets[0], targets, rule);
        else
            return;
        Activate(action, skillSlot, extraCostUsed);
    }

    /// <summary>Characters first, and among them the one that draws fire.</summary>
    public List<BattleEntity>? FindSkillTargets(SkillSlot slot, NewSkillAction action) => FindSkillTargets(slot, action, []);

    /// <summary>Fills the caller's list, for actions that ask frame after frame.</summary>
    protected List<BattleEntity>? FindSkillTargets(SkillSlot slot, NewSkillAction action, List<BattleEntity> found) =>
        EntityTargetFinder.FindTargets(Battle,
        new TargetSearch(action.PrimaryCandidateRule, action.PrimarySortRule)
        {
            TargetPosition = Position2D,
            Range = action.Range,
            Angle = action.Angle,
            Direction = Direction,
            MinRange = action.MinRange,
            CheckConcentratedTarget = true,
            SkillSlot = slot,
            IsCharacterFirst = true,
            CheckConfusion = true,
        }, found);

    private void Activate(NewSkillAction action, SkillSlot slot, int extraCostUsed)
    {
        // Written before the action is entered, because TimelineSkillAction.Enter reads it through
        // GetExtraSkillCostUsed to tell its spawner.
        ExtraSkillCostTable[slot] = extraCostUsed;
        Activate(action);
        // Raised when the skill is chosen, ahead of the update that enters it.
        ActionChanged?.Invoke(this, new ActionChangedEventArgs(EntityId, action.BehaviorType, ActionState.None, true));
    }

    /// <summary>The next update enters it.</summary>
    protected void Activate(NewSkillAction action) => (currentAction, skillActivated) = (action, true);

    /// <summary>Doesn't ask whether another skill runs.</summary>
    public bool CanUseAutoTargetingSkill(BehaviorType behaviorType) => ActionTable.TryGetValue(behaviorType, out var action)
        && !SkillProcessor.AutoUseDisabledSkillList.Contains(action.SkillSlot) && FindTargets(Battle, action) is { Count: > 0 };

    public void Ready() => OnStateChanged(SkillCardState.CoolTimeComplete);

    private void OnStateChanged(SkillCardState state) => StateChanged?.Invoke(this, new SupportSkillEventArgs(state, this));

    private void Action_Started(object? sender, EventArgs e)
    {
        ActionLock.Set(true);
        OnStateChanged(SkillCardState.Used);
    }

    private void Action_Finished(object? sender, EventArgs e)
    {
        // InDeck is announced last, when the lock is open, the action gone and the target cleared,
        // so a listener may use a skill at once. Leave comes before CurrentAction is emptied, so
        // the action is still current while it tidies up.
        ActionLock.Set(false);
        (sender as HeroAction)?.Leave();
        CurrentAction = null;
        ClearTargetAndSkillCommandInfo();
        OnStateChanged(SkillCardState.InDeck);
    }

    // What its bullets do.

    public void CreateBulletArmorFactorTable(string? bulletArmorDamageFactorGroupId)
    {
        BulletArmorFactorTable = BulletFactors.Of(bulletArmorDamageFactorGroupId);
        BulletTypeOverrideTable = [];
        BulletArmorDamageFactorOverrideTable = [];
        // Removing first keeps one subscription however often the table is made; removing a
        // handler that isn't there does nothing. Two subscriptions would take two entries per list
        // for one ended ability.
        Battle.DotAbilityRemoved -= Battle_DotAbilityRemoved;
        Battle.DotAbilityRemoved += Battle_DotAbilityRemoved;
    }

    /// <summary>Ends what lived on the channel of a lasting ability, unless another one of the channel runs on.</summary>
    private void Battle_DotAbilityRemoved(object? sender, DotEventArgs e)
    {
        if (e.TargetId != EntityId)
            return;
        // Bullet types are kept by channel alone, damage changes by channel and skill, so the two
        // ask IsChannelRunning differently. While another ability runs on the channel, its entries
        // must stay.
        if (BulletTypeOverrideTable.Count > 0)
        {
            if (IsChannelRunning(e.Channel))
                return;
            BulletFactors.RemoveChannel(BulletTypeOverrideTable, e.Channel);
        }
        if (BulletArmorDamageFactorOverrideTable.Count > 0 && !IsChannelRunning(e.Channel, e.SkillSlot))
            BulletFactors.RemoveChannel(BulletArmorDamageFactorOverrideTable, e.Channel, e.SkillSlot);
    }

    // Nothing happens to it, and nothing lasts on it: what its skills do for the whole side reaches the actor too.

    public override void AddStatus(StatusParams args)
    {
    }

    public override void RemoveStatus(HeroStatus status)
    {
    }

    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType) => 0;

    public override void AddStatChangeEffect(StatChangeEffect? effect)
    {
    }

    public override void Attach(Battle battle, DotAbility ability, List<AbilityModifier>? modifiers)
    {
    }

    public override void Attach(Battle battle, DamageOverTimeEffect effect)
    {
    }

    public override void Attach(Battle battle, HealOverTimeEffect effect)
    {
    }

    public override void Attach(Battle battle, ShieldHealOverTimeEffect effect)
    {
    }

    public override ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DummyEffect effect, bool checkSkillType) => null;

    public override void Attach(EffectArea area)
    {
    }

    /// <summary>
    /// These answers must go with the empty methods above: nothing is kept, so a question right
    /// after an Attach still gets no, or 0.
    /// </summary>
    public override bool HasStatus(HeroStatus status) => false;

    public override bool HasStatusImmune(HeroStatus status) => false;

    public override bool HasCrowdControl => false;

    public override bool HasLogicEffectTemplateId(string templateId) => false;

    public override bool HasLogicEffect(Predicate<LogicEffect> predicate) => false;

    public override bool HasLogicEffect(string groupId) => false;

    public override bool HasLogicEffect(int skillId, string groupId) => false;

    public override bool HasLogicEffect(LogicEffectCategory category) => false;

    public override int GetLogicEffectTemplateIdCount(string templateId) => 0;

    public override int GetLogicEffectGroupIdCount(List<string> groupIds) => 0;

    public override int GetLogicEffectCount(LogicEffectCategory category) => 0;
}

/// <summary>Uses its skill from a spot of its own.</summary>
public sealed class FixedPositionSkillActor : SkillActor
{
    private const float Radius = 0.5f;

    private readonly Vec2 position;
    private Vec2 direction;

    public FixedPositionSkillActor(Battle battle, EntityId id, GroupTag tag, Vec2 position, Vec2 direction, BattleEntityStat stat)
        : base(battle, id, tag, stat)
    {
        this.position = position;
        this.direction = direction;
        // Replaces the body made by the base constructor with a circle at the spot, as this actor
        // has a place of its own.
        Body = new Body2D(new Circle(position, Radius));
    }

    /// <summary>
    /// Fixed, so FindSkillTargets and the inherited UseSkill methods start from here and not from
    /// the side's middle.
    /// </summary>
    public override Vec2 Position2D => position;

    /// <summary>
    /// Stored and not computed, so a turn made by a running skill lasts until the next one.
    /// </summary>
    public override Vec2 Direction
    {
        get => direction;
        set => direction = value;
    }
}
