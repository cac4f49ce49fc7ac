/*
 * Damage that is dealt in repeated hits over a duration, at a constant strength or changing from
 * hit to hit. Data is turned into a value, with times converted to frames, and the value makes an
 * effect that exposes it for others to read; no hit is dealt or timed here. The changing kind
 * doesn't repeat the common settings: its value wraps a DamageOverTimeEffectValue, and its effect
 * derives from DamageOverTimeEffect. Code written for the plain effect can therefore handle both,
 * but must test for the derived type to see the change rates.
 */
namespace Zorv.Battles;

public class DamageOverTimeEffectData : LogicEffectData
{
    /// <summary>
    /// None is the default, so a definition that sets no condition has none based on the hit point
    /// rate.
    /// </summary>
    public enum DamageOverTimeRemoveCondition
    {
        None,
        HpRateOver,
        HpRateUnder,
    }

    public long Amount;
    public StatType BonusSourceFirst;
    public long BonusRateFirst;
    public int Duration;
    public int Period;
    public bool IsDispellable;
    public bool ApplyBulletType;
    public bool ApplyDefense;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;
    public DamageOverTimeRemoveCondition RemoveCondition;
    public int RemoveConditionArgument;
    public ExtraStatType AddSource;
    public long AddRate;
    public long MaxDamageRate;
    public long DefensePenetrationRate;
    public string? ChangeRateByCost;

    /// <summary>
    /// True keeps the change by extra cost, which the changing kind switches off.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() => new DamageOverTimeEffectValue(this, true);
}

public sealed class DamageOverTimeEffectValue(DamageOverTimeEffectData data, bool changesByCost) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;
    public StatType BonusSourceFirst { get; } = data.BonusSourceFirst.OrAttackPower();
    public BasisPoint BonusRateFirst { get; } = new(data.BonusRateFirst);
    /// <summary>
    /// Duration and period go through separate conversions, so an odd value such as zero needn't be
    /// treated alike in both.
    /// </summary>
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public int Period { get; } = LogicFrames.Period(data.Period);
    public bool IsDispellable { get; } = data.IsDispellable;
    public bool ApplyBulletType { get; } = data.ApplyBulletType;
    public bool ApplyDefense { get; } = data.ApplyDefense;
    public bool ApplyDamageRatio { get; } = data.ApplyDamageRatio;
    public bool ApplyDamageRatio2 { get; } = data.ApplyDamageRatio2;
    public DamageOverTimeEffectData.DamageOverTimeRemoveCondition RemoveCondition { get; } = data.RemoveCondition;
    public int RemoveConditionArgument { get; } = data.RemoveConditionArgument;
    public ExtraStatType AddSource { get; } = data.AddSource;
    /// <summary>
    /// This rate and the two below stay plain longs, while BonusRateFirst is already a BasisPoint.
    /// Wrap them before using them as rates.
    /// </summary>
    public long AddRate { get; } = data.AddRate;
    public long MaxDamageRate { get; } = data.MaxDamageRate;
    public long DefensePenetrationRate { get; } = data.DefensePenetrationRate;
    /// <summary>
    /// Text and parsed list are switched off together: with changesByCost false both are null, even
    /// if the definition has cost text. Readers must allow for a null list here, unlike in
    /// DamageEffectValue.
    /// </summary>
    public string? ChangeRateByCost { get; } = changesByCost ? data.ChangeRateByCost : null;
    public int[]? ChangeRateByCostList { get; } = changesByCost ? ParseBasisPointString(data.ChangeRateByCost) : null;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamageOverTimeEffect(this, source);
}

/// <summary>Dealt by the target's records, one hit a period.</summary>
public class DamageOverTimeEffect(DamageOverTimeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// Amount and rates are exposed as defined. Unlike DamageEffect, this constructor doesn't apply
    /// the cost list, so that is left to the code that reads the value.
    /// </summary>
    public DamageOverTimeEffectValue Value { get; } = value;
    public int DurationFrame => Value.DurationFrame;
    public int PeriodFrame => Value.Period;
    public bool IsDispellable => Value.IsDispellable;
    public BasisPoint DamageMultiplier { get; set; }
    /// <summary>
    /// Null until the first AddDamageModifier call; the modifiers belong to this effect and not to
    /// the shared value.
    /// </summary>
    public List<DamageModifier>? DamageModifiers { get; set; }

    public void AddDamageModifier(DamageModifier modifier) => (DamageModifiers ??= []).Add(modifier);
}

/// <summary>Damage over time that grows or fades from tick to tick.</summary>
public sealed class ChangeDamageOverTimeEffectData : DamageOverTimeEffectData
{
    public long ChangeDamageRate;
    public long MaxChangeDamageRate;
    public long MinChangeDamageRate;

    public override LogicEffectValue ToLogicEffectValue() => new ChangeDamageOverTimeEffectValue(this);
}

public sealed class ChangeDamageOverTimeEffectValue(ChangeDamageOverTimeEffectData data) : LogicEffectValue(data)
{
    /// <summary>
    /// The data derives from DamageOverTimeEffectData and so can fill the common value directly.
    /// False drops its cost text, so ChangeRateByCost has no effect on this kind.
    /// </summary>
    public DamageOverTimeEffectValue DamageOverTimeEffectValue { get; } = new(data, false);
    public long ChangeDamageRate { get; } = data.ChangeDamageRate;
    public long MaxChangeDamageRate { get; } = data.MaxChangeDamageRate;
    public long MinChangeDamageRate { get; } = data.MinChangeDamageRate;

    public override LogicEffect CreateEffect(in EffectSource source) => new ChangeDamageOverTimeEffect(this, source);
}

/// <summary>
/// The base gets the inner value, so Value and the frame counts come from there, while the three
/// rates below come from the outer one.
/// </summary>
public sealed class ChangeDamageOverTimeEffect(ChangeDamageOverTimeEffectValue value, in EffectSource source)
    : DamageOverTimeEffect(value.DamageOverTimeEffectValue, source)
{
    public long ChangeDamageRate => value.ChangeDamageRate;
    public long MaxChangeDamageRate => value.MaxChangeDamageRate;
    public long MinChangeDamageRate => value.MinChangeDamageRate;
}
