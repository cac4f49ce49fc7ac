/*
 * Defines lasting effects that react to damage or heals on the unit that bears them, plus an
 * accumulation effect that only carries settings. Data becomes a value with frames and ratios
 * converted, and the value creates the effect. After Activate, Begin subscribes to the processor's
 * events; an event that passes the filters reaches Answer, which queues a follow-up for the next
 * frame. Each late pass calls Tick, and End unsubscribes once the marker has expired. Events can
 * therefore still arrive after expiry and are checked against Holder.IsExpired.
 * AddGroggyByDamagedRatioEffect follows the same cycle but feeds the raid battle directly.
 */
namespace Zorv.Battles;

/// <summary>What makes an effect answer hits or heals on its target, and what ends it early. Damage and heals share the numbers.</summary>
public enum HitTriggerType
{
    /// <summary>
    /// With this value Begin subscribes to neither event, so the effect never answers and only its
    /// removal condition is still polled.
    /// </summary>
    None,
    Damaged,
    Healed,
}

/// <summary>
/// Decides how IsRemoveConditionMet reads RemoveConditionArgument: as a hit point rate for the two
/// Hp kinds, as a number of answers for TriggerCountOver, not at all for None.
/// </summary>
public enum HitTriggerRemoveCondition
{
    None,
    HpRateOver,
    HpRateUnder,
    TriggerCountOver,
}

public sealed class DamageByHitEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSourceFirst;
    public long BonusRateFirst;
    /// <summary>
    /// Milliseconds; -1 becomes int.MaxValue frames and any other value at least one frame, so 0
    /// still gives 1.
    /// </summary>
    public int Duration;
    public HitTriggerType TriggerType;
    public bool IsDispellable;
    public bool ApplyBulletType;
    public bool ApplyDefense;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;
    public HitTriggerRemoveCondition RemoveCondition;
    public int RemoveConditionArgument;
    public ExtraStatType AddSource;
    public long AddRate;
    public long MaxDamageRate;
    public long DefensePenetrationRate;
    /// <summary>
    /// Comma-separated SkillType names, matched exactly after trimming. Unknown names are dropped;
    /// null, an empty text or a lone None lifts the filter.
    /// </summary>
    public string? TriggerArgument;
    /// <summary>
    /// Basis points of the triggering damage or heal that are added to the answer; 0 leaves the
    /// answer at its own amount.
    /// </summary>
    public long AddTriggerValueRate;

    public override LogicEffectValue ToLogicEffectValue() => new DamageByHitEffectValue(this);
}

/// <summary>
/// What HitTriggeredEffect reads through its type parameter, so that one base class can filter,
/// count and end both the damage and the heal variant.
/// </summary>
public interface IHitTriggerValue
{
    public int DurationFrame { get; }
    public bool IsDispellable { get; }
    public HitTriggerType TriggerType { get; }
    public HitTriggerRemoveCondition RemoveCondition { get; }
    public int RemoveConditionArgument { get; }
    /// <summary>Null or empty: every skill type triggers.</summary>
    public HashSet<SkillType>? TriggerArgument { get; }
    public long AddTriggerValueRate { get; }
}

public sealed class DamageByHitEffectValue(DamageByHitEffectData data) : LogicEffectValue(data), IHitTriggerValue
{
    public long Amount { get; } = data.Amount;
    /// <summary>
    /// None in the data is taken as AttackPower, so a bonus rate without a named stat scales with
    /// attack power.
    /// </summary>
    public StatType BonusSourceFirst { get; } = data.BonusSourceFirst.OrAttackPower();
    public BasisPoint BonusRateFirst { get; } = new(data.BonusRateFirst);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public HitTriggerType TriggerType { get; } = data.TriggerType;
    public bool IsDispellable { get; } = data.IsDispellable;
    public bool ApplyBulletType { get; } = data.ApplyBulletType;
    public bool ApplyDefense { get; } = data.ApplyDefense;
    public bool ApplyDamageRatio { get; } = data.ApplyDamageRatio;
    public bool ApplyDamageRatio2 { get; } = data.ApplyDamageRatio2;
    public HitTriggerRemoveCondition RemoveCondition { get; } = data.RemoveCondition;
    public int RemoveConditionArgument { get; } = data.RemoveConditionArgument;
    public ExtraStatType AddSource { get; } = data.AddSource;
    public long AddRate { get; } = data.AddRate;
    public long MaxDamageRate { get; } = data.MaxDamageRate;
    public long DefensePenetrationRate { get; } = data.DefensePenetrationRate;
    public HashSet<SkillType>? TriggerArgument { get; } = ParseSkillTypes(data.TriggerArgument);
    public long AddTriggerValueRate { get; } = data.AddTriggerValueRate;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamageByHitEffect(this, source);

    /// <summary>What each trigger deals.</summary>
    public ExtraStatDamageEffectValue ToDamageValue() => new(new ExtraStatDamageEffectData
    {
        Level = Level,
        GroupId = GroupId,
        TemplateId = TemplateId,
        Category = Category,
        Channel = Channel,
        CommonVisualId = CommonVisualId,
        ApplyRate = BasisPoint.Multiplier,
        CriticalCheck = DamageCriticalType.Never,
        Amount = Amount,
        BonusSourceFirst = BonusSourceFirst,
        BonusRateFirst = BonusRateFirst.RawValue,
        ApplyBulletType = ApplyBulletType,
        ApplyDamageRatio = ApplyDamageRatio,
        ApplyDamageRatio2 = ApplyDamageRatio2,
        ApplyDefense = ApplyDefense,
        AddSource = AddSource,
        AddRate = AddRate,
        MaxDamageRate = MaxDamageRate,
        DefensePenetrationRate = DefensePenetrationRate,
    }, false, true, true, true, DamageEffect.DamageSourceType.None);
}

/// <summary>Answers each hit or heal of its target, until its marker or its own condition ends it.</summary>
public abstract class HitTriggeredEffect<TValue>(TValue value, in EffectSource source)
    : LastingEffect(value, source) where TValue : LogicEffectValue, IHitTriggerValue
{
    public TValue Value { get; } = value;
    public int DurationFrame => Value.DurationFrame;
    public bool Dispellable => Value.IsDispellable;
    /// <summary>
    /// Answers sent so far. Only Answer raises it, so events that fail a filter do not use up a
    /// TriggerCountOver limit.
    /// </summary>
    public int CurrentCount { get; private set; }

    protected override void Begin()
    {
        if (Value.TriggerType == HitTriggerType.Healed)
            Processor.LifeGain += OnLifeGain;
        else if (Value.TriggerType == HitTriggerType.Damaged)
            Processor.DamageProcessed += OnDamage;
    }

    /// <summary>
    /// Need not ask which event Begin chose, because removing a handler that was not added does
    /// nothing.
    /// </summary>
    protected override void End()
    {
        Processor.LifeGain -= OnLifeGain;
        Processor.DamageProcessed -= OnDamage;
    }

    protected override void Tick(bool isFirst)
    {
        // Hit point rates also move without a trigger, so the condition is polled here; an effect
        // whose condition already holds ends at its first check.
        if (IsRemoveConditionMet())
            Holder.Expire();
    }

    private void OnDamage(object? sender, DamageResultEventArgs args)
    {
        // Leaves out results of the skill that applied this effect, whose id its own answers carry
        // too, since EffectSource.From copies SkillId. Hits of 0 damage neither get an answer nor
        // count.
        if (args.TargetId == TargetEntityId && args.TriggerOtherEffect && args.SkillId != SkillId && args.Damage > 0
            && IsTriggeredBy(args.SkillSlot))
            Answer(args.Damage, args.HitPosition, args.BulletPosition, args.BulletDirection, args.BulletEntity);
    }

    private void OnLifeGain(object? sender, LifeGainEventArgs args)
    {
        // The same filter as in OnDamage, plus the kind: life gained in other ways than Heal is
        // left out.
        if (args.TargetId == TargetEntityId && args.LifeGainType == LifeGainType.Heal && args.TriggerOtherEffect && args.SkillId != SkillId
            && args.Amount > 0
            && IsTriggeredBy(args.SkillSlot))
            Answer(args.Amount, args.HitPosition, args.BulletPosition, args.BulletDirection, args.BulletEntity);
    }

    /// <summary>
    /// The pattern fails for null and for an empty set alike, and then the type of the slot is not
    /// even looked up.
    /// </summary>
    private bool IsTriggeredBy(SkillSlot slot) =>
        Value.TriggerArgument is not { Count: > 0 } types || types.Contains(SkillService.GetSkillType(slot));

    /// <summary>
    /// Takes a filtered event through to the queue. With TriggerCountOver and an argument of 3, the
    /// third event is answered with index 3, the count becomes 3 and the marker expires; a fourth
    /// event in the same frame stops at the first check.
    /// </summary>
    private void Answer(long trigger, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection, Entity? bulletEntity)
    {
        // Expire ends only the marker. The handler stays subscribed until Check runs again and
        // calls End, so later events of the frame still get here.
        if (Holder.IsExpired)
            return;
        // The hit point rate may have crossed its limit since the last Tick; the effect then ends
        // without answering this event.
        if (IsRemoveConditionMet())
        {
            Holder.Expire();
            return;
        }
        // At an AddTriggerValueRate of 1500, a hit of 2000 adds 300. The index is the count plus
        // one because the count is raised only afterwards, so the first answer gets 1.
        Send(CreateAnswer(trigger * new BasisPoint(Value.AddTriggerValueRate), CurrentCount + 1, hitPosition, bulletPosition,
            bulletDirection, bulletEntity));
        CurrentCount++;
        // Asked again so that the answer which reaches the limit ends the marker now and not in
        // the next late pass.
        if (IsRemoveConditionMet())
            Holder.Expire();
    }

    /// <summary>
    /// Only builds the effect; Answer sends and counts it. Implementations turn off
    /// TriggerOtherEffect, the flag that the handlers here require, so that answers do not set off
    /// further answers.
    /// </summary>
    protected abstract LogicEffect CreateAnswer(long addition, int index, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity);

    /// <summary>
    /// At a raw rate of exactly 5000, an argument of 5000 meets HpRateOver but not HpRateUnder,
    /// which needs 4999 or less. For TriggerCountOver an argument of 0 is met before any hit. The
    /// two rate cases need a target; the count does not.
    /// </summary>
    private bool IsRemoveConditionMet() => Value.RemoveCondition switch
    {
        HitTriggerRemoveCondition.HpRateOver => Target!.HitPointRate.RawValue >= Value.RemoveConditionArgument,
        HitTriggerRemoveCondition.HpRateUnder => Target!.HitPointRate.RawValue < Value.RemoveConditionArgument,
        HitTriggerRemoveCondition.TriggerCountOver => CurrentCount >= Value.RemoveConditionArgument,
        _ => false,
    };
}

public sealed class DamageByHitEffect(DamageByHitEffectValue value, in EffectSource source)
    : HitTriggeredEffect<DamageByHitEffectValue>(value, source)
{
    /// <summary>
    /// Built once and shared by all answers; whatever differs from one answer to the next is set on
    /// the DamageEffect itself.
    /// </summary>
    private readonly ExtraStatDamageEffectValue extraStatDamageEffectValue = value.ToDamageValue();

    /// <summary>
    /// Filled by LogicEffectFactory.PostProcess and handed on to each answer in CreateAnswer. While
    /// it is zero, the answer keeps its own multiplier.
    /// </summary>
    public BasisPoint DamageMultiplier { get; set; }
    /// <summary>
    /// Null until the first modifier arrives, which PostProcess takes as none. Conditions are
    /// matched when PostProcess adds them here, then again for each answer.
    /// </summary>
    public List<AbilityModifier>? DamageModifiers { get; set; }

    public void SetDamageMultiplier(BasisPoint rate) => DamageMultiplier = rate;

    public void AddDamageModifier(AbilityModifier modifier) => (DamageModifiers ??= []).Add(modifier);

    /// <summary>From where this effect itself came, not from where the triggering hit did.</summary>
    protected override LogicEffect CreateAnswer(long addition, int index, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity)
    {
        // The damage lands on the unit that bears this effect, not on the one that struck it, and
        // is sent in the name of this effect's invoker.
        var damage = new DamageEffect(extraStatDamageEffectValue, EffectSource.From(this, Target));
        LogicEffectFactory.PostProcess(Battle, damage, DamageMultiplier, DamageModifiers, BasisPoint.One);
        damage.TriggerOtherEffect = false;
        damage.DotIndex = index;
        damage.AddAddFixedAmount(addition);
        return damage;
    }
}

public sealed class HealByHitEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;
    public int Duration;
    public HitTriggerType TriggerType;
    public ExtraStatType ExtraStatSource;
    public long ExtraStatRate;
    public bool IsDispellable;
    public HitTriggerRemoveCondition RemoveCondition;
    public int RemoveConditionArgument;
    public string? TriggerArgument;
    public long AddTriggerValueRate;

    public override LogicEffectValue ToLogicEffectValue() => new HealByHitEffectValue(this);
}

public sealed class HealByHitEffectValue(HealByHitEffectData data) : LogicEffectValue(data), IHitTriggerValue
{
    public long Amount { get; } = data.Amount;
    public StatType BonusSource { get; } = data.BonusSource.OrAttackPower();
    public BasisPoint BonusRate { get; } = new(data.BonusRate);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public HitTriggerType TriggerType { get; } = data.TriggerType;
    public ExtraStatType ExtraStatSource { get; } = data.ExtraStatSource;
    public BasisPoint ExtraStatRate { get; } = new(data.ExtraStatRate);
    public bool IsDispellable { get; } = data.IsDispellable;
    public HitTriggerRemoveCondition RemoveCondition { get; } = data.RemoveCondition;
    public int RemoveConditionArgument { get; } = data.RemoveConditionArgument;
    public HashSet<SkillType>? TriggerArgument { get; } = ParseSkillTypes(data.TriggerArgument);
    public long AddTriggerValueRate { get; } = data.AddTriggerValueRate;

    public override LogicEffect CreateEffect(in EffectSource source) => new HealByHitEffect(this, source);

    /// <summary>
    /// Goes back through a data object, hence RawValue for the rates. ApplyRate is the full 10000,
    /// so each heal applies always, whatever rate the effect itself had.
    /// </summary>
    public HealEffectValue ToHealValue() => new(new HealEffectData
    {
        Level = Level,
        GroupId = GroupId,
        TemplateId = TemplateId,
        Category = Category,
        Channel = Channel,
        CommonVisualId = CommonVisualId,
        ApplyRate = BasisPoint.Multiplier,
        Amount = Amount,
        BonusSource = BonusSource,
        BonusRate = BonusRate.RawValue,
        ExtraStatSource = ExtraStatSource,
        ExtraStatRate = ExtraStatRate.RawValue,
    });
}

public sealed class HealByHitEffect(HealByHitEffectValue value, in EffectSource source)
    : HitTriggeredEffect<HealByHitEffectValue>(value, source)
{
    private readonly HealEffectValue healEffectValue = value.ToHealValue();

    protected override LogicEffect CreateAnswer(long addition, int index, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity)
    {
        // Sender, skill and target come from this effect, but the positions and the bullet from
        // the triggering event, unlike in DamageByHitEffect.
        var heal = new HealEffect(healEffectValue, EffectSource.From(this, Target) with
        {
            HitPosition = hitPosition,
            BulletPosition = bulletPosition,
            BulletDirection = bulletDirection,
            BulletEntity = bulletEntity,
        });
        heal.TriggerOtherEffect = false;
        heal.DotIndex = index;
        heal.AddAddFixedAmount(addition);
        return heal;
    }
}

public sealed class AddGroggyByDamagedRatioEffectData : LogicEffectData
{
    public EndCondition EndCondition;
    public string EndConditionArgument = "";
    /// <summary>
    /// Basis points: at 500, a hit of 2000 gives 100 groggy points.
    /// </summary>
    public long GroggyRatioByDamaged;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new AddGroggyByDamagedRatioEffectValue(this);
}

public sealed class AddGroggyByDamagedRatioEffectValue(AddGroggyByDamagedRatioEffectData data) : LogicEffectValue(data)
{
    public EndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// Only under EndCondition.Duration is the text parsed as milliseconds and turned into frames,
    /// "-1" becoming "2147483647"; text that is no integer then throws. Under other conditions it
    /// passes unchanged.
    /// </summary>
    public string EndConditionArgument { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgument);
    public long GroggyRatioByDamaged { get; } = data.GroggyRatioByDamaged;
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new AddGroggyByDamagedRatioEffect(this, source);
}

/// <summary>Turns damage to a raid boss into groggy points.</summary>
public sealed class AddGroggyByDamagedRatioEffect(AddGroggyByDamagedRatioEffectValue value, in EffectSource source)
    : LastingEffect(value, source)
{
    public EndCondition EndCondition => value.EndCondition;
    public string EndConditionArgument => value.EndConditionArgument;
    public long GroggyRatioByDamaged => value.GroggyRatioByDamaged;
    public bool Dispellable => value.Dispellable;

    protected override void Begin() => Processor.DamageProcessed += OnDamage;

    protected override void End() => Processor.DamageProcessed -= OnDamage;

    private void OnDamage(object? sender, DamageResultEventArgs args)
    {
        // There is no skill filter, so hits of the skill that applied this effect count too. Only
        // the type of the battle is tested: outside a RaidBattle the effect stays subscribed but
        // adds nothing.
        if (!Holder.IsExpired && args.TargetId == TargetEntityId && args.TriggerOtherEffect && args.Damage > 0 && Battle is RaidBattle raid)
            raid.AddPlayerGroggy(args.Damage * new BasisPoint(value.GroggyRatioByDamaged));
    }
}

public sealed class AccumulateEffectData : LogicEffectData
{
    public AccumulateEffect.AccumulateCheckType AccumulateType;
    public long AccumulateRate;
    public TargetSideId AccumulateCasterTargetSideFilter;
    public StatType LimitSourceStat;
    public long LimitSourceStatRate;
    public long LimitAmount;
    public AccumulateEffect.ExecuteCondition ExecuteConditionType;
    public long ExecuteConditionAmount;
    public long Duration;
    public string? ExecuteAccumulateLogicEffectOnly;
    public string? ExecuteLogicEffectGroupId01;
    public string? ExecuteLogicEffectGroupId02;
    public string? ExecuteLogicEffectGroupId03;
    public string? ExecuteLogicEffectGroupId04;

    public override LogicEffectValue ToLogicEffectValue() => new AccumulateEffectValue(this);
}

public sealed class AccumulateEffectValue(AccumulateEffectData data) : LogicEffectValue(data)
{
    public AccumulateEffect.AccumulateCheckType AccumulateType { get; } = data.AccumulateType;
    public long AccumulateRate { get; } = data.AccumulateRate;
    public TargetSideId AccumulateCasterTargetSideFilter { get; } = data.AccumulateCasterTargetSideFilter;
    public StatType LimitSourceStat { get; } = data.LimitSourceStat;
    public long LimitSourceStatRate { get; } = data.LimitSourceStatRate;
    public long LimitAmount { get; } = data.LimitAmount;
    public AccumulateEffect.ExecuteCondition ExecuteConditionType { get; } = data.ExecuteConditionType;
    public long ExecuteConditionAmount { get; } = data.ExecuteConditionAmount;
    /// <summary>
    /// Any negative number is open here, not just -1: -500 gives long.MaxValue, while 0 gives one
    /// frame.
    /// </summary>
    public long DurationFrame { get; } = LogicFrames.OpenDuration(data.Duration);
    /// <summary>
    /// Null and empty ids drop out and the rest close up, so an index is not the number of a field:
    /// with only 02 and 04 set, 02 is at 0 and 04 at 1. The id from
    /// ExecuteAccumulateLogicEffectOnly, if set, comes first.
    /// </summary>
    public List<string> ExecuteLogicEffectGroupIdList { get; } =
        [.. ((string?[])[data.ExecuteAccumulateLogicEffectOnly, data.ExecuteLogicEffectGroupId01, data.ExecuteLogicEffectGroupId02,
            data.ExecuteLogicEffectGroupId03,
            data.ExecuteLogicEffectGroupId04]).OfType<string>().Where(id => id.Length > 0)];

    public override LogicEffect CreateEffect(in EffectSource source) => new AccumulateEffect(this, source);
}

/// <summary>Gathers damage or heals on its target and lets them loose at once.</summary>
public sealed class AccumulateEffect(AccumulateEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public enum AccumulateCheckType
    {
        Damage,
        Heal,
    }

    public enum ExecuteCondition
    {
        OverAccumulateAmount,
        OverDuration,
    }

    public AccumulateCheckType AccumulateType => value.AccumulateType;
    /// <summary>
    /// The value keeps raw longs, which are wrapped at each read; 10000 stands for a factor of one.
    /// </summary>
    public BasisPoint AccumulateRate => new(value.AccumulateRate);
    public TargetSideId AccumulateCasterTargetSideFilter => value.AccumulateCasterTargetSideFilter;
    public StatType LimitSourceStat => value.LimitSourceStat;
    public BasisPoint LimitSourceStatRate => new(value.LimitSourceStatRate);
    public long LimitAmount => value.LimitAmount;
    public ExecuteCondition ExecuteConditionType => value.ExecuteConditionType;
    public long ExecuteConditionAmount => value.ExecuteConditionAmount;
    public long DurationFrame => value.DurationFrame;
    public List<string> ExecuteLogicEffectGroupIdList => value.ExecuteLogicEffectGroupIdList;

    /// <summary>
    /// Under DefaultLogicEffectComparer this sorts after Normal effects but before StatusAdd and
    /// Damage, so it resolves ahead of damage in the same batch.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.CrowdControlStatusAdd;
}
