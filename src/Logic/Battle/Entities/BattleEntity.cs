/*
 * Gives fighting entities their common ground: a body on a plane, hit points, stats read through
 * StatProcessor, targets held in TargetContainer, and effects handed on to processors. The
 * constructor makes the parts that need nothing but the entity itself; Body, StatProcessor and
 * DotProcessor must be set by a derived class before the members that lean on them are used. Once
 * the stats are there, InitHitPoint fills the hit points, and later changes go through AddHitPoint
 * or SetHitPoint. Attaching passes an effect to a processor, and Dispel later gathers matching
 * holders from these processors and expires them.
 */
namespace Zorv.Battles;

/// <summary>An entity with a body, hit points and stats, which can be a target and carries what skills do to it.</summary>
public abstract partial class BattleEntity : Entity, IEquatable<BattleEntity>
{
    /// <summary>Below this length a direction counts as none.</summary>
    private const float NoLength = 1e-5f;
    /// <summary>
    /// The square of NoLength, 0.00001 times 0.00001, so that TurnBy can compare a squared length
    /// without taking a root.
    /// </summary>
    private const float NoLengthSquared = 1e-10f;

    /// <summary>
    /// Counts the bans in force rather than keeping a flag, because several effects may ban at the
    /// same time.
    /// </summary>
    private int costRegenBanEffectCount;

    protected BattleEntity(EntityId entityId) : base(entityId)
    {
        EntityTargetFinder = new EntityTargetFinder(this);
        TargetContainer = new EntityTargetContainer(this);
        ImmuneProcessor = new ImmuneProcessor(this);
        StackDamageProcessor = new StackDamageProcessor();
        AccumulateEffectProcessor = new AccumulateEffectProcessor();
    }

    public event EventHandler<BattleEntityDamagedEventArgs>? Damaged;
    public event EventHandler<PassiveTriggeredEventArgs>? PassiveTriggered;

    public TacticEntityType TacticEntityType { get; internal set; }
    public SquadType SquadType { get; internal set; }
    public EntityTargetContainer TargetContainer { get; }
    public EntityTargetFinder EntityTargetFinder { get; }
    public string Name { get; protected set; } = "";
    public Body2D Body { get; protected set; } = null!;
    public int AIGroupId { get; set; }
    /// <summary>
    /// Changed through SetNearestGroundNode; while it is null, PositionVisual uses a height of 0.
    /// </summary>
    public GroundNode? NearestGroundNode { get; private set; }
    public long HitPoint { get; private set; }
    /// <summary>
    /// The hit points as they stood before the last SetHitPoint; AddHitPoint works out the real
    /// change from it.
    /// </summary>
    public long HitPointBefore { get; private set; }
    public ArmorType ArmorType { get; protected set; }
    public BattleEntityStatProcessor StatProcessor { get; protected set; } = null!;
    public StackDamageProcessor StackDamageProcessor { get; }
    public AccumulateEffectProcessor AccumulateEffectProcessor { get; }
    public ImmuneProcessor ImmuneProcessor { get; }
    public DotProcessor DotProcessor { get; protected set; } = null!;

    // When an untargetable entity may be aimed at, and what can't hurt it.

    public string UntargetableExceptionLogicEffect { get; private set; } = "";
    /// <summary>
    /// Null until skill types are first given; a reset empties the set but keeps it, so readers
    /// must cope with both null and empty.
    /// </summary>
    public HashSet<SkillType>? UntargetableExceptionSkillTypes { get; private set; }
    public HashSet<SkillType>? ImmuneDamageBySkillTypes { get; private set; }

    /// <summary>
    /// Replaced only by way of RemoveDamageTransferEffect, so that the one before it is stopped and
    /// not merely forgotten.
    /// </summary>
    public DamageTransferEffectInfo? CurrentDamageTransferEffect { get; private set; }
    public HealConvertDamageEffectInfo? CurrentHealConvertDamageEffect { get; private set; }

    public abstract bool Alive { get; }
    public abstract GroupTag GroupTag { get; }
    public abstract BehaviorType CurrentBehavior { get; set; }
    public abstract ActionState CurrentActionState { get; }
    public abstract HeroAction? CurrentAction { get; protected set; }

    public abstract int GetExtraSkillCostUsed(SkillSlot slot);

    public abstract void Update(Battle battle);

    public virtual SkillSlot FindSkillSlot(int skillId, bool isFormConversed) => SkillSlot.None;

    // Identity.

    public virtual bool Equals(BattleEntity? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    /// <summary>
    /// Anything that is not a BattleEntity becomes null in the cast and so counts as unequal.
    /// </summary>
    public override bool Equals(object? obj) => Equals(obj as BattleEntity);

    /// <summary>
    /// Must rest on the same id as Equals, or sets of entities would fail to find a member through
    /// another object with that id.
    /// </summary>
    public override int GetHashCode() => EntityId.GetHashCode();

    /// <summary>
    /// Two nulls are equal by reference; a null on the left alone gives false without calling
    /// Equals on it.
    /// </summary>
    public static bool operator ==(BattleEntity? a, BattleEntity? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(BattleEntity? a, BattleEntity? b) => !(a == b);

    // Body.

    public virtual Vec2 Position2D => Body.Position2D;

    public virtual Vec2 Direction
    {
        get => Body.Forward;
        set
        {
            // Stores a unit vector: (3, 4) has length 5 and becomes (0.6, 0.8). A length of
            // NoLength or less gives zero, since dividing by almost nothing would blow up the
            // result.
            var length = value.Magnitude;
            Body.Forward = length > NoLength ? value / length : Vec2.Zero;
        }
    }

    public float BodyRadius => Body.BodyRadius;

    /// <summary>For the presentation: the logic's plane lifted to the ground.</summary>
    public Vec3 PositionVisual => new(Position2D.X, NearestGroundNode?.PositionHeight ?? 0, Position2D.Y);

    public void SetPosition(Vec2 position) => Body.Warp(position);

    public void Move(Vec2 position) => Body.Move(position);

    /// <summary>
    /// Does nothing while there is no body yet, as does ApplyForce; SetPosition and Move need one.
    /// </summary>
    public void StopMove() => Body?.Stop();

    public void ApplyForce(float deltaTime, Vec2 force) => Body?.MoveByForce(deltaTime, force);

    public void LookAt(BattleEntity? target)
    {
        // The comparison goes by id, and an entity has no direction towards itself.
        if (target is not null && target != this)
            TurnBy(target.Position2D - Position2D);
    }

    /// <summary>Negative infinity stands for no point.</summary>
    public void LookAt(Vec2 point)
    {
        // TargetPosition gives this value when there is no target, so it can be passed in
        // unchecked; subtracting from it would give an infinite offset.
        if (!point.Equals(Vec2.NegativeInfinity))
            TurnBy(point - Position2D);
    }

    private void TurnBy(Vec2 offset)
    {
        // A target on the same spot leaves the facing as it was; handing the tiny offset to
        // Direction would set the facing to zero.
        if (offset.SqrMagnitude >= NoLengthSquared)
            Direction = offset;
    }

    public virtual void SetNearestGroundNode(GroundNode? node) => NearestGroundNode = node;

    // Hit points.

    public long MaxHitPoint => CurrentStat?[StatType.MaxHP] ?? 0;

    /// <summary>
    /// Reads the maximum afresh, so it moves with the stats even when HitPoint stays the same.
    /// </summary>
    public long LostHitPoint => MaxHitPoint - HitPoint;

    /// <summary>
    /// The maximum is read once and tested before the division: 250 of 1000 gives a quarter, and an
    /// entity without a maximum counts as full.
    /// </summary>
    public BasisPoint HitPointRate => MaxHitPoint is var max and not 0 ? BasisPoint.FromDouble((double)HitPoint / max) : BasisPoint.One;

    /// <summary>Gives what really changed.</summary>
    public long AddHitPoint(long value)
    {
        // The dead and the dying are neither healed nor drained here, and HitPointBefore stays
        // untouched; SetHitPoint itself makes no such check.
        if (HasStatus(HeroStatus.Dead) || HasStatus(HeroStatus.Dying))
            return 0;
        SetHitPoint(HitPoint + value);
        // With 90 of 100 hit points, adding 30 stops at 100 and gives 10, while adding -120 stops
        // at 0 and gives -90.
        return HitPoint - HitPointBefore;
    }

    public void SetHitPoint(long value)
    {
        // Must come before the new value is stored, or AddHitPoint would report no change.
        HitPointBefore = HitPoint;
        // The upper bound is applied first and zero last, so the result is never negative, and it
        // is 0 when the maximum is 0.
        HitPoint = Math.Max(0, Math.Min(value, MaxHitPoint));
    }

    /// <summary>
    /// Needs the stats in place, since without them the maximum is 0. Both values are set alike, so
    /// the filling doesn't look like a change.
    /// </summary>
    public void InitHitPoint() => HitPoint = HitPointBefore = MaxHitPoint;

    /// <summary>No entity enters a fight with less than two.</summary>
    public void InitHitPoint(BasisPoint rate) => HitPoint = HitPointBefore = Math.Max(2, MaxHitPoint * rate);

    public abstract long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType);

    /// <summary>
    /// An event can be raised only inside the class that declares it, so derived classes raise
    /// Damaged through this.
    /// </summary>
    protected void OnDamaged(BattleEntityDamagedEventArgs e) => Damaged?.Invoke(this, e);

    public void OnPassiveTriggered(PassiveTriggeredEventArgs e) => PassiveTriggered?.Invoke(this, e);

    // Stats.

    public BattleEntityStat DefaultStat => StatProcessor?.DefaultStat!;

    /// <summary>
    /// Null while there is no StatProcessor, although the type doesn't say so. MaxHitPoint allows
    /// for that; the TryGet methods below need the stats to be there.
    /// </summary>
    public BattleEntityStat CurrentStat => StatProcessor?.CurrentStat!;

    /// <summary>
    /// Without stats an entity counts as level 1, and likewise as grade 1.
    /// </summary>
    public int Level => DefaultStat?.Level ?? 1;

    public int Grade => DefaultStat?.Grade ?? 1;

    public long BattlePower => StatProcessor.BattlePower;

    public bool TryGetValueStat(StatType statType, out long value) => CurrentStat.TryGetValue(statType, out value);

    public bool TryGetRateStat(StatType statType, out BasisPoint rate)
    {
        var found = CurrentStat.TryGetValue(statType, out var raw);
        // The rate is made from the raw number even when the stat was not found, so callers must
        // go by the returned flag.
        rate = new BasisPoint(raw);
        return found;
    }

    public void ApplyStatCorrection(StatCorrection correction) => StatProcessor.ApplyStatCorrection(correction);

    /// <summary>
    /// Gives the first holder that matches on skill, group and dot index together, or null. Expired
    /// holders are not filtered out, so a caller that cares must look at IsExpired.
    /// </summary>
    public ExpirableObjectHolder<StatChangeEffect>? FindStatEffectExpirable(int skillId, string groupId, int dotIndex)
    {
        foreach (var holder in StatProcessor.RuntimeEffects)
            if (holder.Value.SkillId == skillId && holder.Value.GroupId == groupId && holder.Value.DotIndex == dotIndex)
                return holder;
        return null;
    }

    public virtual long EquipmentSumOf(EquipmentOptionType optionType) => 0;

    // Targeting.

    public bool HasTarget => TargetContainer.HasTarget;

    public bool HasMainTarget => TargetContainer.HasMainTarget;

    public BattleEntity? MainTarget => TargetContainer.MainTarget;

    public IReadOnlyList<BattleEntity> CurrentTargets => TargetContainer.Targets;

    /// <summary>Negative infinity without a target.</summary>
    public Vec2 TargetPosition => TargetContainer.TargetPosition;

    public Vec2 TargetDirection => TargetContainer.TargetDirection;

    public void ClearTarget() => TargetContainer.Clear();

    /// <summary>
    /// Clears only the target here, as this class keeps no skill command; a class that does must
    /// override it.
    /// </summary>
    public virtual void ClearTargetAndSkillCommandInfo() => ClearTarget();

    public bool CanBeTargeted(BattleEntity attacker, SkillSlot skillSlot)
    {
        // Without the Untargetable status the exceptions don't matter. With it, either one is
        // enough: an effect that the attacker bears, or the type of the skill it aims with.
        if (!HasStatus(HeroStatus.Untargetable))
            return true;
        // The length is tested first so that a missing exception is not looked up on the attacker
        // as if it were a template.
        if (UntargetableExceptionLogicEffect.Length > 0 && attacker.HasLogicEffectTemplateId(UntargetableExceptionLogicEffect))
            return true;
        // Comparing with true turns the null of a missing set into a plain no.
        return UntargetableExceptionSkillTypes?.Contains(SkillService.GetSkillType(skillSlot)) == true;
    }

    /// <summary>Without skill types the earlier ones stay.</summary>
    public void SetUntargetableException(string? logicEffectTemplateId, string? skillTypes)
    {
        // The two arguments treat null differently: a null template removes that exception, while
        // null skill types leave theirs alone.
        UntargetableExceptionLogicEffect = logicEffectTemplateId ?? "";
        if (skillTypes is not null)
            UntargetableExceptionSkillTypes = ReadSkillTypes(skillTypes);
    }

    public void ResetUntargetableException()
    {
        UntargetableExceptionLogicEffect = "";
        UntargetableExceptionSkillTypes?.Clear();
    }

    public void SetImmuneDamageBySkillTypes(string? skillTypes)
    {
        // A given text replaces the whole set and adds nothing to the earlier one; null keeps the
        // earlier one in force.
        if (skillTypes is not null)
            ImmuneDamageBySkillTypes = ReadSkillTypes(skillTypes);
    }

    public void ResetImmuneDamageBySkillTypes() => ImmuneDamageBySkillTypes?.Clear();

    public bool HasImmune(SkillType skillType) => ImmuneDamageBySkillTypes?.Contains(skillType) == true;

    /// <summary>Names or numbers, separated by commas; what is neither is passed over.</summary>
    private static HashSet<SkillType> ReadSkillTypes(string text)
    {
        var types = new HashSet<SkillType>();
        // Names must match in case. The set swallows repeats, so "1, 1,?" yields a single entry
        // for 1. A number is accepted even if the enum names no such member.
        foreach (var piece in text.Split(','))
            if (Enum.TryParse<SkillType>(piece.Trim(), out var type))
                types.Add(type);
        return types;
    }

    // Statuses and effects.

    public abstract void AddStatus(StatusParams args);

    public abstract void RemoveStatus(HeroStatus status);

    /// <summary>
    /// Does nothing here; a class that tracks where its statuses come from must override it for
    /// removal by source to work.
    /// </summary>
    public virtual void RemoveStatus(HeroStatus status, int sourceId)
    {
    }

    public abstract bool HasStatus(HeroStatus status);

    public abstract bool HasStatusImmune(HeroStatus status);

    public abstract bool HasCrowdControl { get; }

    public abstract bool HasLogicEffectTemplateId(string templateId);

    public abstract int GetLogicEffectTemplateIdCount(string templateId);

    public abstract int GetLogicEffectGroupIdCount(List<string> groupIds);

    public abstract bool HasLogicEffect(Predicate<LogicEffect> predicate);

    public abstract bool HasLogicEffect(string groupId);

    public abstract bool HasLogicEffect(int skillId, string groupId);

    public abstract bool HasLogicEffect(LogicEffectCategory category);

    public abstract int GetLogicEffectCount(LogicEffectCategory category);

    public abstract void AddStatChangeEffect(StatChangeEffect? effect);

    public virtual void RemoveLogicEffect(int skillId)
    {
    }

    /// <summary>
    /// Two bans with one removed leave a count of 1, so the ban still holds. Each attach therefore
    /// needs exactly one matching remove.
    /// </summary>
    public bool IsCostRegenBan => costRegenBanEffectCount > 0;

    public virtual void AttachCostRegenBanEffect() => costRegenBanEffectCount++;

    public virtual void RemoveCostRegenBanEffect() => costRegenBanEffectCount--;

    public List<ExpirableObjectHolder<ImmuneEffect>> RuntimeImmunes => ImmuneProcessor.RuntimeImmunes;

    public List<ExpirableObjectHolder<DotAbility>> RuntimeDotAbilities => DotProcessor.ExpirableAbilities;

    public virtual void AddLogicEffectImmune(ImmuneEffect effect) => ImmuneProcessor.Add(effect);

    public virtual ImmuneEffect? FindLogicEffectImmune(LogicEffect effect) => ImmuneProcessor.FindImmune(effect);

    public T? FindLogicEffectInDotProcessor<T>() where T : LogicEffect => DotProcessor.FindLogicEffect<T>();

    public List<T> FindLogicEffectsInDotProcessor<T>() where T : LogicEffect => DotProcessor.FindLogicEffects<T>();

    /// <summary>One at a time: a new one ends the one before it.</summary>
    public virtual void AttachDamageTransferEffect(Battle battle, ExpirableObjectHolder<DotAbility>? holder, DamageTransferEffect effect)
    {
        // Comes before the check of the holder, so a call with a null holder just ends the current
        // effect.
        RemoveDamageTransferEffect();
        if (holder is not null)
            CurrentDamageTransferEffect = new DamageTransferEffectInfo(battle, this, holder, effect);
    }

    public virtual void RemoveDamageTransferEffect()
    {
        // Stopped before the reference is dropped, because afterwards nothing here could reach it.
        // Calling this with no effect present is harmless.
        CurrentDamageTransferEffect?.Stop();
        CurrentDamageTransferEffect = null;
    }

    public virtual void AttachHealConvertDamageEffect(Battle battle, ExpirableObjectHolder<DotAbility>? holder,
        HealConvertDamageEffect effect)
    {
        // Works as the damage transfer does: the old effect ends first, and only a holder brings a
        // new one.
        RemoveHealConvertDamageEffect();
        if (holder is not null)
            CurrentHealConvertDamageEffect = new HealConvertDamageEffectInfo(battle, this, holder, effect);
    }

    public virtual void RemoveHealConvertDamageEffect()
    {
        CurrentHealConvertDamageEffect?.Stop();
        CurrentHealConvertDamageEffect = null;
    }

    /// <summary>
    /// The overloads hand over to DotProcessor, which must be set by then. The compiler chooses
    /// among them by the declared type of the argument, not by what the object turns out to be.
    /// </summary>
    public virtual void Attach(Battle battle, DotAbility ability, List<AbilityModifier>? modifiers) =>
        DotProcessor.Attach(battle, ability, false, modifiers);

    public virtual void Attach(Battle battle, DamageOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, HealOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, ShieldHealOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, DamagedLimitEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, HealedLimitEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, DamagedMultiplierbyDamageOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual void Attach(Battle battle, ConfrontationGaugeRecoverOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public virtual ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DummyEffect effect, bool checkSkillType) =>
        DotProcessor.Attach(battle, effect, checkSkillType);

    public virtual ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DummyEffect effect, EndCondition endCondition,
        string argumentFirst, string argumentSecond) =>
        DotProcessor.Attach(battle, effect, endCondition, argumentFirst, argumentSecond);

    public virtual void Attach(EffectArea area) => DotProcessor.AttachArea(area);

    protected bool IsChannelRunning(int channel)
    {
        // Holders can be expired and still be in the list, so they are skipped. An ability without
        // an effect compares null with the channel and doesn't match.
        foreach (var holder in DotProcessor.ExpirableAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel?.Channel == channel)
                return true;
        return false;
    }

    /// <summary>
    /// Narrower than the check by channel alone: effects from manual skills don't count, and the
    /// effect's slot must be of the same skill type as the one asked about.
    /// </summary>
    protected bool IsChannelRunning(int channel, SkillSlot slot)
    {
        foreach (var holder in DotProcessor.ExpirableAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel is LogicEffect effect && effect.Channel == channel
                && !SkillService.IsManualSkill(effect.SkillSlot) && SkillService.IsSkillTypeEquals(effect.SkillSlot, slot))
                return true;
        return false;
    }

    // Dispelling: the youngest matching effects go first, whatever holds them. A negative count takes all.

    public virtual void Dispel(string templateId, int count, StatusProcessor? statusProcessor) =>
        Dispel(effect => effect.TemplateId == templateId, status => status.TemplateId == templateId, count, statusProcessor);

    public virtual void Dispel(LogicEffectCategory category, int count, StatusProcessor? statusProcessor) =>
        Dispel(effect => effect.Category == category, status => status.Category == category, count, statusProcessor);

    /// <summary>
    /// Takes two tests because statuses are held as StatusResult and the rest as effects. With a
    /// count of 2 and matches that have run for 5, 30 and 12, those at 5 and 12 are expired.
    /// </summary>
    private void Dispel(Predicate<LogicEffect> isMeant, Predicate<StatusResult> isStatusMeant, int count, StatusProcessor? statusProcessor)
    {
        if (count == 0)
            return;
        // One list of the common holder type lets all sources compete for the same count.
        // Gathering first also means that no processor's list is being walked when Expire runs.
        var candidates = new List<ExpirableObjectHolder>();
        foreach (var holder in StatProcessor.RuntimeEffects)
            if (!holder.IsExpired && holder.Value.Dispellable && isMeant(holder.Value))
                candidates.Add(holder);
        // An ability is matched through the effect it carries; one without such an effect can't be
        // a candidate even if it is dispellable.
        foreach (var holder in DotProcessor.ExpirableAbilities)
            if (!holder.IsExpired && holder.Value is { IsDispellable: true, LogicEffectToDispel: LogicEffect effect } && isMeant(effect))
                candidates.Add(holder);
        // Statuses are kept outside this class, so the caller passes their processor in; null
        // leaves them out.
        if (statusProcessor is not null)
            foreach (var holder in statusProcessor.RuntimeStatus)
                if (!holder.IsExpired && holder.Value.Dispellable && isStatusMeant(holder.Value))
                    candidates.Add(holder);
        foreach (var holder in ImmuneProcessor.RuntimeImmunes)
            if (!holder.IsExpired && holder.Value.Dispellable && isMeant(holder.Value))
                candidates.Add(holder);
        // The sort is stable, so equal ages go in the order gathered: stat effects, abilities,
        // statuses, immunities. The pick is fixed as a list before the first Expire, so what an
        // expiry sets off can't change it.
        foreach (var holder in candidates.OrderBy(holder => holder.Elapsed).Take(count < 0 ? int.MaxValue : count).ToList())
            holder.Expire(true);
    }
}
