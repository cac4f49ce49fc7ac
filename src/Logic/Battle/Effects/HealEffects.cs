/*
 * Defines healing, shields, revival and the confrontation gauge through the same chain of data,
 * value and effect, and leaves the giving of points to other code. On the way, rates become
 * BasisPoint, and durations and periods become frames. Instant heals and shields are also scaled
 * by ByExtraCost while the effect is being built. Some effects copy their numbers at that moment
 * and others read through to the value, which matters where a value has SetAmount: it has to be
 * called before CreateEffect. The effects over time expose their value, from which single portions
 * can be made.
 */
namespace Zorv.Battles;

public sealed class HealEffectData : LogicEffectData
{
    /// <summary>
    /// The flat part of the heal; BonusRate and ExtraStatRate add shares of the stats named beside
    /// them.
    /// </summary>
    public long Amount;
    public StatType BonusSource;
    /// <summary>
    /// In basis points, so 5000 is half of the stat.
    /// </summary>
    public long BonusRate;
    public ExtraStatType ExtraStatSource;
    public long ExtraStatRate;
    /// <summary>
    /// A string of rates, parsed into numbers by the value and applied by ByExtraCost in the
    /// effect.
    /// </summary>
    public string? ChangeRateByCost;

    public override LogicEffectValue ToLogicEffectValue() => new HealEffectValue(this);
}

/// <summary>The heal that an accumulation gives with what it has gathered.</summary>
public sealed class AccumulateHealEffectData : LogicEffectData
{
    public override LogicEffectValue ToLogicEffectValue() => new HealEffectValue(this);
}

/// <summary>
/// Serves two definitions: an ordinary heal with its numbers set in the data, and an accumulated
/// one whose amount becomes known during battle. IsAccumulatedHeal tells them apart.
/// </summary>
public sealed class HealEffectValue : LogicEffectValue
{
    public HealEffectValue(HealEffectData data) : base(data)
    {
        Amount = data.Amount;
        BonusSource = data.BonusSource;
        BonusRate = new BasisPoint(data.BonusRate);
        ExtraStatSource = data.ExtraStatSource;
        ExtraStatRate = new BasisPoint(data.ExtraStatRate);
        ChangeRateByCost = data.ChangeRateByCost;
        // Parsed here once, so that effects made from this value need not read the string again.
        ChangeRateByCostList = ParseBasisPointString(data.ChangeRateByCost);
    }

    /// <summary>
    /// The definition has no numbers, so Amount stays 0 until SetAmount is called, and the stat
    /// sources and rates keep their defaults.
    /// </summary>
    public HealEffectValue(AccumulateHealEffectData data) : base(data)
    {
        IsAccumulatedHeal = true;
        // A null string goes through the same parser, so the effect's constructor can hand the
        // list to ByExtraCost without a case for accumulated heals.
        ChangeRateByCostList = ParseBasisPointString(null);
    }

    public bool IsAccumulatedHeal { get; }
    public long Amount { get; set; }
    public StatType BonusSource { get; }
    public BasisPoint BonusRate { get; }
    public ExtraStatType ExtraStatSource { get; }
    public BasisPoint ExtraStatRate { get; }
    public string? ChangeRateByCost { get; }
    public int[] ChangeRateByCostList { get; }

    /// <summary>
    /// Call it before CreateEffect. HealEffect takes its amount in the constructor, so effects
    /// already made keep the old one, while later effects from this value get the new one.
    /// </summary>
    public void SetAmount(long amount) => Amount = amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new HealEffect(this, source);
}

public sealed class HealEffect : LogicEffect
{
    /// <summary>
    /// The flat amount and both rates go through ByExtraCost with the same list, so the heal
    /// changes as a whole and keeps the balance between its parts. The results are stored, so later
    /// changes to the value do not reach this effect.
    /// </summary>
    public HealEffect(HealEffectValue value, in EffectSource source) : base(value, source)
    {
        IsAccumulatedHeal = value.IsAccumulatedHeal;
        Amount = ByExtraCost(value.Amount, value.ChangeRateByCostList);
        BonusSource = value.BonusSource;
        BonusRate = ByExtraCost(value.BonusRate, value.ChangeRateByCostList);
        ExtraStatSource = value.ExtraStatSource;
        ExtraStatRate = ByExtraCost(value.ExtraStatRate, value.ChangeRateByCostList);
    }

    public bool IsAccumulatedHeal { get; }
    public long Amount { get; }
    public StatType BonusSource { get; }
    public BasisPoint BonusRate { get; }
    public ExtraStatType ExtraStatSource { get; }
    public BasisPoint ExtraStatRate { get; }
    /// <summary>
    /// Starts at one, which leaves the heal unchanged. It belongs to this effect, not to the shared
    /// value.
    /// </summary>
    public BasisPoint PeriodMultiplier { get; set; } = BasisPoint.One;
    public long AddFixedAmount { get; set; }
    /// <summary>
    /// On unless the maker of the heal turns it off.
    /// </summary>
    public bool TriggerOtherEffect { get; set; } = true;

    public override bool IsDurationChangedByStat => false;

    /// <summary>
    /// Replaces the earlier rate: setting one half twice leaves one half, not a quarter.
    /// </summary>
    public void SetPeriodMultiplier(BasisPoint rate) => PeriodMultiplier = rate;

    /// <summary>
    /// Adds to what is there, unlike SetPeriodMultiplier: 50 and then 30 leave 80.
    /// </summary>
    public void AddAddFixedAmount(long amount) => AddFixedAmount += amount;
}

public sealed class HealOverTimeEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;
    public ExtraStatType ExtraStatSource;
    public long ExtraStatRate;
    public int Duration;
    /// <summary>
    /// Time between heals, in the same raw form as Duration; the value turns both into frames.
    /// </summary>
    public int Period;
    public bool IsDispellable;
    public string? ChangeRateByCost;
    public long ApplyPeriodRate;
    public long PeriodMaxHealRate;
    public long PeriodMinHealRate;

    public override LogicEffectValue ToLogicEffectValue() => new HealOverTimeEffectValue(this);
}

public sealed class HealOverTimeEffectValue(HealOverTimeEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;
    /// <summary>
    /// Goes through OrAttackPower, which the single heal's value does not do, so the same
    /// BonusSource in the data can name another stat here.
    /// </summary>
    public StatType BonusSource { get; } = data.BonusSource.OrAttackPower();
    public BasisPoint BonusRate { get; } = new(data.BonusRate);
    public ExtraStatType ExtraStatSource { get; } = data.ExtraStatSource;
    public BasisPoint ExtraStatRate { get; } = new(data.ExtraStatRate);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    /// <summary>
    /// Uses Period and not Duration, since the two conversions have separate rules; do not swap
    /// them.
    /// </summary>
    public int PeriodFrame { get; } = LogicFrames.Period(data.Period);
    public bool IsDispellable { get; } = data.IsDispellable;
    public string? ChangeRateByCost { get; } = data.ChangeRateByCost;
    /// <summary>
    /// HealOverTimeEffect does not scale by this list in its constructor, as HealEffect does; a
    /// reader gets the unscaled numbers and the list through Value.
    /// </summary>
    public int[] ChangeRateByCostList { get; } = ParseBasisPointString(data.ChangeRateByCost);
    /// <summary>
    /// This rate and the two limits below stay plain longs, unlike BonusRate, so a reader has to
    /// convert them before using them as BasisPoint.
    /// </summary>
    public long ApplyPeriodRate { get; } = data.ApplyPeriodRate;
    public long PeriodMaxHealRate { get; } = data.PeriodMaxHealRate;
    public long PeriodMinHealRate { get; } = data.PeriodMinHealRate;

    public override LogicEffect CreateEffect(in EffectSource source) => new HealOverTimeEffect(this, source);
}

/// <summary>Given by the target's records, one heal a period.</summary>
public sealed class HealOverTimeEffect(HealOverTimeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// Exposed whole, so the code that gives the heals can take amounts, rates and limits from it.
    /// </summary>
    public HealOverTimeEffectValue Value { get; } = value;
    public int DurationFrame => Value.DurationFrame;
    public int PeriodFrame => Value.PeriodFrame;
    public bool IsDispellable => Value.IsDispellable;
}

public sealed class HealConvertDamageEffectData : LogicEffectData
{
    /// <summary>
    /// In basis points: at 3000, a heal of 1000 corresponds to 300.
    /// </summary>
    public long TransferRatio;
    public long Duration;
    public bool Dispellable;
    /// <summary>
    /// Both group ids may be null and are passed on unchanged, so readers must be ready for that.
    /// </summary>
    public string? DamageCheckGroupID;
    public string? TransferredHealDamageGroupID;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;

    public override LogicEffectValue ToLogicEffectValue() => new HealConvertDamageEffectValue(this);
}

public sealed class HealConvertDamageEffectValue(HealConvertDamageEffectData data) : LogicEffectValue(data)
{
    public BasisPoint TransferRatio { get; } = new(data.TransferRatio);
    /// <summary>In frames.</summary>
    public int Duration { get; } = LogicFrames.Duration(data.Duration);
    public bool Dispellable { get; } = data.Dispellable;
    public string? DamageCheckGroupID { get; } = data.DamageCheckGroupID;
    public string? TransferredHealDamageGroupID { get; } = data.TransferredHealDamageGroupID;
    public bool ApplyDamageRatio { get; } = data.ApplyDamageRatio;
    public bool ApplyDamageRatio2 { get; } = data.ApplyDamageRatio2;

    public override LogicEffect CreateEffect(in EffectSource source) => new HealConvertDamageEffect(this, source);
}

/// <summary>Heals of the target hurt the carriers of one group's effects.</summary>
public sealed class HealConvertDamageEffect(HealConvertDamageEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// Read through from the value, which has no setters for these members, so the numbers stay
    /// fixed for the life of the effect.
    /// </summary>
    public BasisPoint TransferRatio => value.TransferRatio;
    public int Duration => value.Duration;
    public bool Dispellable => value.Dispellable;
    public string? DamageCheckGroupID => value.DamageCheckGroupID;
    public string? TransferredHealDamageGroupID => value.TransferredHealDamageGroupID;
    public bool ApplyDamageRatio => value.ApplyDamageRatio;
    public bool ApplyDamageRatio2 => value.ApplyDamageRatio2;

    public override bool IsDurationChangedByStat => false;
}

/// <summary>The same definition as for damage, read for heals.</summary>
public sealed class HealedLimitEffectData : DamagedLimitEffectData
{
    /// <summary>
    /// Needed although the fields are inherited: it is what turns the shared definition into a
    /// limit on heals and not on damage.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() => new HealedLimitEffectValue(this);
}

/// <summary>
/// Takes its members from the damage limit's value and changes the kind of effect that is made, so
/// a change to the base class reaches heals too.
/// </summary>
public sealed class HealedLimitEffectValue(HealedLimitEffectData data) : DamagedLimitEffectValue(data)
{
    public override LogicEffect CreateEffect(in EffectSource source) => new HealedLimitEffect(this, source);
}

/// <summary>Caps each heal received.</summary>
public sealed class HealedLimitEffect(HealedLimitEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public long LimitAmount => value.LimitAmount;
    /// <summary>
    /// Built anew on each read from the inherited number; 2500 stands for a quarter.
    /// </summary>
    public BasisPoint LimitHPRate => new(value.LimitHPRate);
    public ExtraStatType ExtraStatType => value.ExtraStatType;
    public EndCondition EndCondition => value.EndCondition;
    /// <summary>
    /// The arguments are strings here, unlike the integer argument of a skill cost change, and are
    /// not converted into frames by this class.
    /// </summary>
    public string EndConditionArgumentFirst => value.EndConditionArgumentFirst;
    public string EndConditionArgumentSecond => value.EndConditionArgumentSecond;
    public bool Dispellable => value.Dispellable;
}

// Shields.

public sealed class ShieldEffectData : LogicEffectData
{
    /// <summary>
    /// A flat amount, to which a share of one stat of the target and one of the caster can be
    /// added; the two stats are chosen separately.
    /// </summary>
    public long BaseAmount;
    public StatType TargetStatType;
    public long TargetCoefficientAmount;
    public StatType CasterStatType;
    public long CasterCoefficientAmount;
    public long Duration;
    public bool IsDispellable;
    public string? ChangeRateByCost;

    public override LogicEffectValue ToLogicEffectValue() => new ShieldEffectValue(this);
}

public sealed class ShieldEffectValue(ShieldEffectData data) : LogicEffectValue(data)
{
    public long BaseAmount { get; } = data.BaseAmount;
    public StatType TargetStatType { get; } = data.TargetStatType;
    /// <summary>
    /// In basis points, like the caster's rate: 2000 is a fifth of the chosen stat.
    /// </summary>
    public BasisPoint TargetCoefficientAmount { get; } = new(data.TargetCoefficientAmount);
    public StatType CasterStatType { get; } = data.CasterStatType;
    public BasisPoint CasterCoefficientAmount { get; } = new(data.CasterCoefficientAmount);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool IsDispellable { get; } = data.IsDispellable;
    public int[] ChangeRateByCostList { get; } = ParseBasisPointString(data.ChangeRateByCost);

    public override LogicEffect CreateEffect(in EffectSource source) => new ShieldEffect(this, source);
}

public sealed class ShieldEffect : LogicEffect
{
    private readonly ShieldEffectValue value;

    /// <summary>
    /// Scales the flat amount and both rates by the same list, so each part of the shield changes
    /// alike. Stat types, duration and dispellability do not depend on the cost and are read from
    /// the value.
    /// </summary>
    public ShieldEffect(ShieldEffectValue value, in EffectSource source) : base(value, source)
    {
        this.value = value;
        BaseAmount = ByExtraCost(value.BaseAmount, value.ChangeRateByCostList);
        TargetCoefficientAmount = ByExtraCost(value.TargetCoefficientAmount, value.ChangeRateByCostList);
        CasterCoefficientAmount = ByExtraCost(value.CasterCoefficientAmount, value.ChangeRateByCostList);
    }

    public long BaseAmount { get; }
    public StatType TargetStatType => value.TargetStatType;
    public BasisPoint TargetCoefficientAmount { get; }
    public StatType CasterStatType => value.CasterStatType;
    public BasisPoint CasterCoefficientAmount { get; }
    public int DurationFrame => value.DurationFrame;
    public bool IsDispellable => value.IsDispellable;
}

public sealed class ShieldHealEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;

    public override LogicEffectValue ToLogicEffectValue() => new ShieldHealEffectValue(this);
}

public sealed class ShieldHealEffectValue(ShieldHealEffectData data) : LogicEffectValue(data)
{
    /// <summary>
    /// Can be changed through SetAmount; do that before CreateEffect, since the effect copies the
    /// number.
    /// </summary>
    public long Amount { get; set; } = data.Amount;
    public StatType BonusSource { get; } = data.BonusSource;
    public BasisPoint BonusRate { get; } = new(data.BonusRate);

    public void SetAmount(long amount) => Amount = amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new ShieldHealEffect(this, source);
}

/// <summary>Refills a shield that is there.</summary>
public sealed class ShieldHealEffect(ShieldHealEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// A copy, so an amount set on the value later does not change this refill.
    /// </summary>
    public long Amount { get; } = value.Amount;
    public StatType BonusSource { get; } = value.BonusSource;
    public BasisPoint BonusRate { get; } = value.BonusRate;
}

public sealed class ShieldHealOverTimeEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;
    public int Duration;
    public int Period;
    public bool IsDispellable;

    public override LogicEffectValue ToLogicEffectValue() => new ShieldHealOverTimeEffectValue(this);
}

public sealed class ShieldHealOverTimeEffectValue(ShieldHealOverTimeEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;
    /// <summary>
    /// As with the heal over time, the stat goes through OrAttackPower; the single shield heal
    /// takes it as given.
    /// </summary>
    public StatType BonusSource { get; } = data.BonusSource.OrAttackPower();
    public BasisPoint BonusRate { get; } = new(data.BonusRate);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    /// <summary>
    /// In frames already, despite the plain name; the effect shows it as PeriodFrame. Converting it
    /// again would give a wrong interval.
    /// </summary>
    public int Period { get; } = LogicFrames.Period(data.Period);
    public bool IsDispellable { get; } = data.IsDispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new ShieldHealOverTimeEffect(this, source);
}

public sealed class ShieldHealOverTimeEffect(ShieldHealOverTimeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// The members below read through it, so this effect holds no numbers of its own.
    /// </summary>
    public ShieldHealOverTimeEffectValue Value { get; } = value;
    public long Amount => Value.Amount;
    public StatType BonusSource => Value.BonusSource;
    public BasisPoint BonusRate => Value.BonusRate;
    public int DurationFrame => Value.DurationFrame;
    public int PeriodFrame => Value.Period;
    public bool IsDispellable => Value.IsDispellable;
}

public sealed class ReviveEffectData : LogicEffectData
{
    /// <summary>
    /// In basis points, so 5000 stands for half.
    /// </summary>
    public long HPRecoverRate;
    public bool ResetCoolTime;

    public override LogicEffectValue ToLogicEffectValue() => new ReviveEffectValue(this);
}

public sealed class ReviveEffectValue(ReviveEffectData data) : LogicEffectValue(data)
{
    public BasisPoint HPRecoverRate { get; } = new(data.HPRecoverRate);
    public bool ResetCoolTime { get; } = data.ResetCoolTime;

    public override LogicEffect CreateEffect(in EffectSource source) => new ReviveEffect(this, source);
}

public sealed class ReviveEffect(ReviveEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// The value's HPRecoverRate under another name; a search for one will miss the other.
    /// </summary>
    public BasisPoint HitPointRate => value.HPRecoverRate;
    public bool ResetCoolTime => value.ResetCoolTime;

    /// <summary>
    /// Places revival with the effects that remove a status when effects are resolved by priority.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.StatusRemove;

    public override bool IsDurationChangedByStat => false;
}

// The confrontation gauge, which a stage command activates.

public sealed class ConfrontationGaugeRecoverEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;

    public override LogicEffectValue ToLogicEffectValue() => new ConfrontationGaugeRecoverEffectValue(this);
}

public sealed class ConfrontationGaugeRecoverEffectValue(ConfrontationGaugeRecoverEffectData data) : LogicEffectValue(data)
{
    /// <summary>
    /// A constant, since this value has no accumulating definition as HealEffectValue has; it keeps
    /// the two alike for readers.
    /// </summary>
    public bool IsAccumulatedHeal => false;
    public long Amount { get; set; } = data.Amount;
    public StatType BonusSource { get; } = data.BonusSource;
    public BasisPoint BonusRate { get; } = new(data.BonusRate);

    /// <summary>
    /// The same order holds as for heals: set the amount first, then create the effect, which
    /// copies it.
    /// </summary>
    public void SetAmount(long amount) => Amount = amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new ConfrontationGaugeRecoverEffect(this, source);
}

public sealed class ConfrontationGaugeRecoverEffect(ConfrontationGaugeRecoverEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public bool IsAccumulatedHeal { get; } = value.IsAccumulatedHeal;
    public long Amount { get; } = value.Amount;
    public StatType BonusSource { get; } = value.BonusSource;
    public BasisPoint BonusRate { get; } = value.BonusRate;
    /// <summary>
    /// Starts at 0 and is not written in this class; the code that applies the effect can record
    /// the result here. It is kept apart from Amount, so what was asked for stays readable beside
    /// what was given.
    /// </summary>
    public long AmountApplied { get; set; }

    public override bool IsDurationChangedByStat => false;
}

public sealed class ConfrontationGaugeRecoverOverTimeEffectData : LogicEffectData
{
    public long Amount;
    public StatType BonusSource;
    public long BonusRate;
    public int Duration;
    public int Period;
    public bool IsDispellable;

    public override LogicEffectValue ToLogicEffectValue() => new ConfrontationGaugeRecoverOverTimeEffectValue(this);
}

public sealed class ConfrontationGaugeRecoverOverTimeEffectValue(ConfrontationGaugeRecoverOverTimeEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;
    /// <summary>
    /// OrAttackPower is applied here but not in the instant recovery, so the two can draw on
    /// different stats from the same data.
    /// </summary>
    public StatType BonusSource { get; } = data.BonusSource.OrAttackPower();
    public BasisPoint BonusRate { get; } = new(data.BonusRate);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    /// <summary>
    /// Frames, shown by the effect as PeriodFrame.
    /// </summary>
    public int Period { get; } = LogicFrames.Period(data.Period);
    public bool IsDispellable { get; } = data.IsDispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new ConfrontationGaugeRecoverOverTimeEffect(this, source);
}

public sealed class ConfrontationGaugeRecoverOverTimeEffect(ConfrontationGaugeRecoverOverTimeEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    /// <summary>
    /// Amount, stat and rate have no shortcuts on this effect, so readers take them from here.
    /// </summary>
    public ConfrontationGaugeRecoverOverTimeEffectValue Value { get; } = value;
    public int DurationFrame => Value.DurationFrame;
    public int PeriodFrame => Value.Period;
    public bool IsDispellable => Value.IsDispellable;
}
