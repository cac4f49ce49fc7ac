/*
 * Damage that is dealt directly: rolled hits, released accumulations, damage based on hit points,
 * fixed damage, stacked hits and damage passed on to others. Data objects become values through
 * ToLogicEffectValue, and values become effects through CreateEffect. Three data classes meet in
 * DamageEffect, two of them by way of DamageEffectValue and the third by way of
 * ExtraStatDamageEffectValue. Changes by extra cost are worked out in the effect's constructor,
 * not in the value, because a value may serve many casts. Multipliers, modifiers and fixed
 * additions are then put on the finished DamageEffect through its setters, so they must be in
 * place before it is resolved.
 */
namespace Zorv.Battles;

/// <summary>
/// None comes first and so has the number 0, which makes it what a definition gets when it sets no
/// CriticalCheck.
/// </summary>
public enum DamageCriticalType
{
    None,
    Never,
    Check,
    Always,
}

/// <summary>
/// Names whose hit points are read, the invoker's or the target's, and in which form. None is the
/// default and marks a source as unused, which HasExtraStatDamage relies on.
/// </summary>
public enum ExtraStatType
{
    None,
    InvokerCurrentHP,
    TargetCurrentHP,
    InvokerMaxHP,
    TargetMaxHP,
    InvokerLostHP,
    TargetLostHP,
}

public sealed class DamageEffectData : LogicEffectData
{
    public DamageCriticalType CriticalCheck;
    public bool CanEvade;
    public long Amount;
    public StatType BonusSourceFirst;
    public long BonusRateFirst;
    public long LifeRecover;
    public bool ApplyBulletType;
    public bool ApplyDefense;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;
    public long DefensePenetrationRate;
    /// <summary>
    /// Text that the value parses once into ChangeRateByCostList; the effect then applies that list
    /// to both Amount and BonusRateFirst.
    /// </summary>
    public string? ChangeRateByCost;

    public override LogicEffectValue ToLogicEffectValue() => new DamageEffectValue(this);
}

/// <summary>The damage that an accumulation deals with what it has gathered.</summary>
public sealed class AccumulateDamageEffectData : LogicEffectData
{
    /// <summary>
    /// This definition has no amount and no bonus stat, since what was gathered isn't known until
    /// battle. The amount reaches the value later, through SetAmount.
    /// </summary>
    public bool IsOverrideBulletType;
    public BulletType BulletType;
    public DamageCriticalType CriticalCheck;
    public bool CanEvade;
    public bool ApplyBulletType;
    public bool ApplyDefense;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;
    public long DefensePenetrationRate;

    public override LogicEffectValue ToLogicEffectValue() => new DamageEffectValue(this);
}

/// <summary>
/// Serves both plain and accumulated damage. The constructor used decides which it is, and
/// IsAccumulatedDamage carries that on to the effect.
/// </summary>
public sealed class DamageEffectValue : LogicEffectValue
{
    public DamageEffectValue(DamageEffectData data, bool isParentDamageOverTime = false) : base(data)
    {
        CriticalCheck = data.CriticalCheck;
        CanEvade = data.CanEvade;
        Amount = data.Amount;
        BonusSourceFirst = data.BonusSourceFirst.OrAttackPower();
        BonusRateFirst = new BasisPoint(data.BonusRateFirst);
        LifeRecoverRate = new BasisPoint(data.LifeRecover);
        ApplyBulletType = data.ApplyBulletType;
        ApplyDefense = data.ApplyDefense;
        ApplyDamageRatio = data.ApplyDamageRatio;
        ApplyDamageRatio2 = data.ApplyDamageRatio2;
        DefensePenetrationRate = new BasisPoint(data.DefensePenetrationRate);
        // A plain hit keeps its own bullet type: OverrideBulletType stays false, and None is
        // stored beside it.
        BulletTypeToOverride = BulletType.None;
        ChangeRateByCostList = ParseBasisPointString(data.ChangeRateByCost);
        IsParentDamageOverTime = isParentDamageOverTime;
    }

    /// <summary>
    /// Leaves Amount, BonusSourceFirst, BonusRateFirst and LifeRecoverRate at their defaults.
    /// Amount is therefore 0 until SetAmount is called, which has to happen before CreateEffect, as
    /// the effect copies the number when it is built.
    /// </summary>
    public DamageEffectValue(AccumulateDamageEffectData data) : base(data)
    {
        IsAccumulatedDamage = true;
        CriticalCheck = data.CriticalCheck;
        CanEvade = data.CanEvade;
        ApplyBulletType = data.ApplyBulletType;
        ApplyDefense = data.ApplyDefense;
        ApplyDamageRatio = data.ApplyDamageRatio;
        ApplyDamageRatio2 = data.ApplyDamageRatio2;
        DefensePenetrationRate = new BasisPoint(data.DefensePenetrationRate);
        OverrideBulletType = data.IsOverrideBulletType;
        BulletTypeToOverride = data.BulletType;
        // The effect's constructor passes this list to ByExtraCost for accumulated damage too, so
        // it is filled the same way as for a plain definition without cost text.
        ChangeRateByCostList = ParseBasisPointString(null);
    }

    public DamageCriticalType CriticalCheck { get; }
    public bool CanEvade { get; }
    /// <summary>
    /// The one property of this value that can change after construction. Effects copy it when they
    /// are created, so a new amount counts for later effects and leaves earlier ones as they were.
    /// </summary>
    public long Amount { get; set; }
    public StatType BonusSourceFirst { get; }
    public BasisPoint BonusRateFirst { get; }
    public BasisPoint LifeRecoverRate { get; }
    public bool ApplyBulletType { get; }
    public bool ApplyDefense { get; }
    public bool ApplyDamageRatio { get; }
    public bool ApplyDamageRatio2 { get; }
    public BasisPoint DefensePenetrationRate { get; }
    public bool OverrideBulletType { get; }
    public BulletType BulletTypeToOverride { get; }
    public bool IsAccumulatedDamage { get; }
    public int[] ChangeRateByCostList { get; }
    public bool IsParentDamageOverTime { get; }

    public void SetAmount(long amount) => Amount = amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamageEffect(this, source);
}

public sealed class ExtraStatDamageEffectData : LogicEffectData
{
    public DamageCriticalType CriticalCheck;
    public bool CanEvade;
    public long Amount;
    public StatType BonusSourceFirst;
    public long BonusRateFirst;
    public ExtraStatType MultiplySource;
    public long MultiplierConstant;
    public ExtraStatType AddSource;
    public long AddRate;
    public long MaxDamageRate;
    public bool ApplyBulletType;
    public bool ApplyDefense;
    public bool ApplyDamageRatio;
    public bool ApplyDamageRatio2;
    public long DefensePenetrationRate;
    public string? ChangeRateByCost;

    /// <summary>
    /// The flags keep the flat Amount out of the change by extra cost and let it act on the bonus
    /// rate, the multiplier constant and the add rate. A plain DamageEffectData differs in that its
    /// Amount is changed as well.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() =>
        new ExtraStatDamageEffectValue(this, false, true, true, true, DamageEffect.DamageSourceType.None);
}

/// <summary>Damage that also draws on hit points.</summary>
public sealed class ExtraStatDamageEffectValue(ExtraStatDamageEffectData data, bool isAmountChangedByExtraCost,
    bool isBonusRateChangedByExtraCost, bool isMultiplierConstantChangedByExtraCost, bool isAddRateConstantChangedByExtraCost,
    DamageEffect.DamageSourceType damageSourceType, bool isParentDamageOverTime = false) : LogicEffectValue(data)
{
    public DamageCriticalType CriticalCheck { get; } = data.CriticalCheck;
    public bool CanEvade { get; } = data.CanEvade;
    public long Amount { get; } = data.Amount;
    public StatType BonusSourceFirst { get; } = data.BonusSourceFirst.OrAttackPower();
    public BasisPoint BonusRateFirst { get; } = new(data.BonusRateFirst);
    public ExtraStatType MultiplySource { get; } = data.MultiplySource;
    public BasisPoint MultiplierConstant { get; } = new(data.MultiplierConstant);
    public ExtraStatType AddSource { get; } = data.AddSource;
    public BasisPoint AddRate { get; } = new(data.AddRate);
    public BasisPoint MaxDamageRate { get; } = new(data.MaxDamageRate);
    public bool ApplyBulletType { get; } = data.ApplyBulletType;
    public bool ApplyDefense { get; } = data.ApplyDefense;
    public bool ApplyDamageRatio { get; } = data.ApplyDamageRatio;
    public bool ApplyDamageRatio2 { get; } = data.ApplyDamageRatio2;
    public BasisPoint DefensePenetrationRate { get; } = new(data.DefensePenetrationRate);
    public int[] ChangeRateByCostList { get; } = ParseBasisPointString(data.ChangeRateByCost);
    /// <summary>
    /// These four flags each decide whether one number goes through ByExtraCost when the effect is
    /// built. They come from the caller and not from the data, so one definition can be converted
    /// with different rules.
    /// </summary>
    public bool IsAmountChangedByExtraCost { get; } = isAmountChangedByExtraCost;
    public bool IsBonusRateChangedByExtraCost { get; } = isBonusRateChangedByExtraCost;
    public bool IsMultiplierConstantChangedByExtraCost { get; } = isMultiplierConstantChangedByExtraCost;
    public bool IsAddRateConstantChangedByExtraCost { get; } = isAddRateConstantChangedByExtraCost;
    public DamageEffect.DamageSourceType DamageSourceType { get; } = damageSourceType;
    public bool IsParentDamageOverTime { get; } = isParentDamageOverTime;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamageEffect(this, source);
}

/// <summary>
/// The common form of rolled damage, whichever value it comes from. Get-only properties are fixed
/// at construction from the value; those with setters are adjusted for the single hit afterwards,
/// and don't flow back into the value.
/// </summary>
public sealed class DamageEffect : LogicEffect
{
    /// <summary>
    /// Tells which kind of damage over time a hit belongs to, if any.
    /// DamagedMultiplierbyDamageOverTimeEffect names the kind it applies to with the same enum.
    /// </summary>
    public enum DamageSourceType
    {
        None,
        DamageOverTime,
        ChangeDamageOverTime,
    }

    /// <summary>
    /// Records which constructor ran. It isn't the same as HasExtraStatDamage, which looks at the
    /// sources that were actually set.
    /// </summary>
    private readonly bool isExtraStat;

    /// <summary>
    /// Leaves both extra stat sources at None, so HasExtraStatDamage is false, and SourceType at
    /// None unless a caller sets it later.
    /// </summary>
    public DamageEffect(DamageEffectValue value, in EffectSource source) : base(value, source)
    {
        OriginalTargetWhenHitObstacle = source.OriginalTarget;
        IsAccumulatedDamage = value.IsAccumulatedDamage;
        OverridebulletType = value.OverrideBulletType;
        BulletTypeToOverride = value.BulletTypeToOverride;
        CriticalCheck = value.CriticalCheck;
        CanEvade = value.CanEvade;
        // Amount and BonusRateFirst go through the same cost list, so flat part and stat part
        // change together.
        Amount = ByExtraCost(value.Amount, value.ChangeRateByCostList);
        BonusSourceFirst = value.BonusSourceFirst;
        BonusRateFirst = ByExtraCost(value.BonusRateFirst, value.ChangeRateByCostList);
        LifeRecoverRate = value.LifeRecoverRate;
        ApplyBulletType = value.ApplyBulletType;
        ApplyDefense = value.ApplyDefense;
        ApplyDamageRatio = value.ApplyDamageRatio;
        ApplyDamageRatio2 = value.ApplyDamageRatio2;
        DefensePenetrationRate = value.DefensePenetrationRate;
        // This value type has no cap of its own. Without this line the property would be left at
        // the default BasisPoint rather than at one.
        MaxDamageRate = BasisPoint.One;
        IsParentDamageOverTime = value.IsParentDamageOverTime;
    }

    /// <summary>
    /// LifeRecoverRate, IsAccumulatedDamage and OverridebulletType keep their defaults, as
    /// ExtraStatDamageEffectValue has nothing to fill them with. Damage of this kind is thus
    /// neither marked as accumulated nor given another bullet type.
    /// </summary>
    public DamageEffect(ExtraStatDamageEffectValue value, in EffectSource source) : base(value, source)
    {
        isExtraStat = true;
        OriginalTargetWhenHitObstacle = source.OriginalTarget;
        BulletTypeToOverride = BulletType.None;
        CriticalCheck = value.CriticalCheck;
        CanEvade = value.CanEvade;
        var rates = value.ChangeRateByCostList;
        // Each number is changed by cost only if its own flag says so. As built by
        // ExtraStatDamageEffectData, the Amount stays as it is while BonusRateFirst and the two
        // extra stat rates are changed.
        Amount = value.IsAmountChangedByExtraCost ? ByExtraCost(value.Amount, rates) : value.Amount;
        BonusSourceFirst = value.BonusSourceFirst;
        BonusRateFirst = value.IsBonusRateChangedByExtraCost ? ByExtraCost(value.BonusRateFirst, rates) : value.BonusRateFirst;
        ExtraStatDamageMultiplierSource = value.MultiplySource;
        ExtraStatDamageMultiplierConstant = value.IsMultiplierConstantChangedByExtraCost ? ByExtraCost(value.MultiplierConstant, rates)
            : value.MultiplierConstant;
        ExtraStatDamageAddSource = value.AddSource;
        ExtraStatDamageAddRate = value.IsAddRateConstantChangedByExtraCost ? ByExtraCost(value.AddRate, rates) : value.AddRate;
        MaxDamageRate = value.MaxDamageRate;
        ApplyBulletType = value.ApplyBulletType;
        ApplyDefense = value.ApplyDefense;
        ApplyDamageRatio = value.ApplyDamageRatio;
        ApplyDamageRatio2 = value.ApplyDamageRatio2;
        DefensePenetrationRate = value.DefensePenetrationRate;
        // Taken from whoever built the value. It is None for a definition converted by
        // ToLogicEffectValue.
        SourceType = value.DamageSourceType;
        IsParentDamageOverTime = value.IsParentDamageOverTime;
    }

    public DamageCriticalType CriticalCheck { get; }
    public bool CanEvade { get; }
    public long Amount { get; }
    public StatType BonusSourceFirst { get; }
    public BasisPoint BonusRateFirst { get; }
    public ExtraStatType ExtraStatDamageMultiplierSource { get; }
    public BasisPoint ExtraStatDamageMultiplierConstant { get; }
    public ExtraStatType ExtraStatDamageAddSource { get; }
    public BasisPoint ExtraStatDamageAddRate { get; }
    /// <summary>What the hit points add is at most this share of the attack power.</summary>
    public BasisPoint MaxDamageRate { get; }
    public BasisPoint LifeRecoverRate { get; }
    /// <summary>`Amount` is the attack power itself, without any roll.</summary>
    public bool IsAccumulatedDamage { get; }
    public bool OverridebulletType { get; }
    public BulletType BulletTypeToOverride { get; }
    public bool ApplyBulletType { get; }
    public bool ApplyDefense { get; }
    public bool ApplyDamageRatio { get; }
    public bool ApplyDamageRatio2 { get; }
    public BasisPoint DefensePenetrationRate { get; }
    /// <summary>Zero or one means none.</summary>
    public BasisPoint DamageMultiplier { get; set; }
    /// <summary>
    /// Stays null until AddDamageModifier is first called, so readers must expect null as well as a
    /// list.
    /// </summary>
    public List<DamageModifier>? DamageModifiers { get; set; }
    /// <summary>
    /// Starts at one, unlike DamageMultiplier, which starts at the default BasisPoint. Code that
    /// multiplies by this needs no special case for an effect on which it was never set.
    /// </summary>
    public BasisPoint PeriodMultiplier { get; set; } = BasisPoint.One;
    /// <summary>All ticks of one application share the first tick's stability roll.</summary>
    public bool UseFixedStabilityRate { get; set; }
    public BasisPoint FixedStabilityRate { get; set; }
    /// <summary>
    /// Lets the owner of a series learn the rate that a hit used, so that it can hand it to the
    /// following hits. Null if nobody needs to know.
    /// </summary>
    public Action<BasisPoint>? OnStabilityRateApplied { get; set; }
    public long AddFixedAmount { get; set; }
    public bool TriggerOtherEffect { get; set; } = true;
    public DamageSourceType SourceType { get; set; }
    public bool IsParentDamageOverTime { get; set; }

    /// <summary>
    /// One source is enough: with the multiplier source at None and the add source at TargetMaxHP
    /// this is true. With both at None it is false, even for an effect built from an
    /// ExtraStatDamageEffectValue.
    /// </summary>
    public bool HasExtraStatDamage =>
        ExtraStatDamageMultiplierSource != ExtraStatType.None || ExtraStatDamageAddSource != ExtraStatType.None;

    /// <summary>
    /// Follows the constructor used, not HasExtraStatDamage, so an effect from an
    /// ExtraStatDamageEffectValue resolves at Normal priority even when both its sources are None.
    /// </summary>
    public override ResolvePriority ResolvePriority => isExtraStat ? ResolvePriority.Normal : ResolvePriority.Damage;

    public override bool IsDurationChangedByStat => false;

    /// <summary>
    /// Replaces the multiplier instead of combining it with the one before: after calls with 1.2
    /// and then 1.5 the rate is 1.5. Several independent changes belong in AddDamageModifier.
    /// </summary>
    public void SetDamageMultiplier(BasisPoint rate) => DamageMultiplier = rate;

    public void SetPeriodMultiplier(BasisPoint rate) => PeriodMultiplier = rate;

    /// <summary>
    /// Creates the list on first use, and then appends. The order of calls is kept, and adding the
    /// same modifier twice stores it twice.
    /// </summary>
    public void AddDamageModifier(DamageModifier modifier) => (DamageModifiers ??= []).Add(modifier);

    /// <summary>
    /// Adds up over calls, unlike the Set methods: 100 and then 50 give 150. A negative amount
    /// lowers the sum.
    /// </summary>
    public void AddAddFixedAmount(long amount) => AddFixedAmount += amount;

    /// <summary>
    /// Sets flag, rate and callback together, since a rate without the flag would look like one
    /// that was never set. A second call overwrites all three, and a null callback drops the former
    /// one.
    /// </summary>
    public void SetFixedStabilitySetting(BasisPoint fixedStabilityRate, Action<BasisPoint>? onStabilityRateApplied)
    {
        UseFixedStabilityRate = true;
        FixedStabilityRate = fixedStabilityRate;
        OnStabilityRateApplied = onStabilityRateApplied;
    }
}

// Fixed and stacked damage.

public sealed class DeadlyAttackEffectData : LogicEffectData
{
    public long Amount;

    public override LogicEffectValue ToLogicEffectValue() => new DeadlyAttackValue(this);
}

/// <summary>
/// Keeps the amount as defined. Limits depend on the invoker, who is first known in CreateEffect,
/// so the effect applies them.
/// </summary>
public sealed class DeadlyAttackValue(DeadlyAttackEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new DeadlyAttackEffect(this, source);
}

/// <summary>Damage dealt as it stands, past the damage formula.</summary>
public sealed class DeadlyAttackEffect : LogicEffect
{
    public DeadlyAttackEffect(DeadlyAttackValue value, in EffectSource source) : base(value, source)
    {
        OriginalTargetWhenHitObstacle = source.OriginalTarget;
        Amount = value.Amount;
        // The limits are looked up by the invoker's TacticEntityType, so they need an invoker that
        // is a BattleEntity, loaded CharacterData and an entry for that type. If one of these is
        // missing the amount stays as defined, with no error.
        if (source.Invoker is BattleEntity invoker
            && DataManager.Get<CharacterData>()?.GetBattleCalculationLimitData(invoker.TacticEntityType) is { } limits)
        {
            // With limits of 1 and 1,000, a defined amount of 5,000 becomes 1,000 and one of 0
            // becomes 1.
            var (min, max) = limits[BattleCalculationStat.FinalDamage];
            Amount = MathHelper.Clamp(Amount, min, max);
        }
    }

    public long Amount { get; }

    public override bool IsDurationChangedByStat => false;
}

public sealed class StackDamageEffectData : LogicEffectData
{
    public string? StackCountGroupId;
    public int ActuateStackCount;
    public string? ActuateGroupId;
    /// <summary>
    /// Three groups of four fields follow, told apart by their number. The value gathers them into
    /// one array, so a fourth group has to be added there too.
    /// </summary>
    public string? ApplyLogicEffectGroupId01;
    public int MinApplyStackCount01;
    public long DefaultDistributeRate01;
    public long AddDistributeRatePerStackCount01;
    public string? ApplyLogicEffectGroupId02;
    public int MinApplyStackCount02;
    public long DefaultDistributeRate02;
    public long AddDistributeRatePerStackCount02;
    public string? ApplyLogicEffectGroupId03;
    public int MinApplyStackCount03;
    public long DefaultDistributeRate03;
    public long AddDistributeRatePerStackCount03;
    public long Duration;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new StackDamageEffectValue(this);
}

/// <summary>Hits of one group pile up, and go off together.</summary>
public sealed class StackDamageEffectValue : LogicEffectValue
{
    /// <summary>Group, least stacks, base rate, rate per stack.</summary>
    public readonly (string? GroupId, int MinStackCount, long DefaultRate, long RatePerStack)[] ApplyLogifEffectList;

    public StackDamageEffectValue(StackDamageEffectData data) : base(data)
    {
        StackCountGroupId = data.StackCountGroupId;
        ActuateStackCount = data.ActuateStackCount;
        ActuateGroupId = data.ActuateGroupId;
        // Holds three entries in the order of the field numbers, whether or not a group is filled
        // in. An unset group keeps its place with a null GroupId, so code that walks the array has
        // to check for that.
        ApplyLogifEffectList =
        [
            (data.ApplyLogicEffectGroupId01, data.MinApplyStackCount01, data.DefaultDistributeRate01,
                data.AddDistributeRatePerStackCount01),
            (data.ApplyLogicEffectGroupId02, data.MinApplyStackCount02, data.DefaultDistributeRate02,
                data.AddDistributeRatePerStackCount02),
            (data.ApplyLogicEffectGroupId03, data.MinApplyStackCount03, data.DefaultDistributeRate03,
                data.AddDistributeRatePerStackCount03),
        ];
        // Goes through OpenDuration, not the Duration conversion that DamageTransferEffectValue
        // uses, and the result is a long.
        DurationFrame = LogicFrames.OpenDuration(data.Duration);
        Dispellable = data.Dispellable;
        // Looked up once, here, so the definition must be in the repository before it is
        // converted; a later registration doesn't update the value. The property is declared as
        // new, so code that holds this as a plain LogicEffectValue doesn't read it.
        Level = LogicEffectDataRepository.Instance.GetLevel(data);
    }

    public string? StackCountGroupId { get; }
    /// <summary>Below 1, stacks alone never fire it.</summary>
    public int ActuateStackCount { get; }
    public string? ActuateGroupId { get; }
    public long DurationFrame { get; }
    public bool Dispellable { get; }

    /// <summary>The level under which the definition stands in the store; -1 for one that doesn't.</summary>
    public new int Level { get; }

    public override LogicEffect CreateEffect(in EffectSource source) => new StackDamageEffect(this, source);
}

public sealed class StackDamageEffect(StackDamageEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// Exposes the whole value instead of forwarding single properties, so readers reach group ids,
    /// counts and rates through it.
    /// </summary>
    public StackDamageEffectValue Value { get; } = value;

    /// <summary>
    /// Resolves at the same priority as a plain DamageEffect, which keeps stacked hits among the
    /// damage and not among the Normal effects.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.Damage;

    public override bool IsDurationChangedByStat => false;
}

// Damage passed on to others.

public sealed class DamageTransferEffectData : LogicEffectData
{
    public long Duration;
    public long TransferRatio;
    public bool IsDispellable;
    public string? TransferredDamageEffectGroupId;
    public int TransferredDamageEffectLevel;

    public override LogicEffectValue ToLogicEffectValue() => new DamageTransferEffectValue(this);
}

public sealed class DamageTransferEffectValue(DamageTransferEffectData data) : LogicEffectValue(data)
{
    /// <summary>
    /// The ratio is wrapped and the duration turned into frames once, when the value is built, so
    /// effects made from it just forward the results.
    /// </summary>
    public BasisPoint TransferRatio { get; } = new(data.TransferRatio);
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool IsDispellable { get; } = data.IsDispellable;
    /// <summary>
    /// Group and level name the effect definition for the damage passed on; here they are carried
    /// along and not looked up.
    /// </summary>
    public string? TransferredDamageEffectGroupId { get; } = data.TransferredDamageEffectGroupId;
    public int TransferredDamageEffectLevel { get; } = data.TransferredDamageEffectLevel;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamageTransferEffect(this, source);
}

/// <summary>While it lasts, its caster shares the damage that the target takes.</summary>
public sealed class DamageTransferEffect(DamageTransferEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public BasisPoint TransferRatio => value.TransferRatio;
    public int DurationFrame => value.DurationFrame;
    public bool IsDispellable => value.IsDispellable;
    public string? TransferredDamageEffectGroupId => value.TransferredDamageEffectGroupId;
    public int TransferredDamageEffectLevel => value.TransferredDamageEffectLevel;

    public override bool IsDurationChangedByStat => false;
}

/// <summary>
/// Has no fields of its own, because the damage, the rate and the category are known only when a
/// hit is passed on.
/// </summary>
public sealed class TransferredDamageEffectData : LogicEffectData
{
    public override LogicEffectValue ToLogicEffectValue() => new TransferredDamageEffectValue(this);
}

/// <summary>
/// Doesn't override CreateEffect: TransferredDamageEffect needs a damage, a rate, a category and
/// two flags besides the source, so it has to be constructed directly.
/// </summary>
public sealed class TransferredDamageEffectValue(TransferredDamageEffectData data) : LogicEffectValue(data);

/// <summary>
/// Takes a general LogicEffectValue, and gets its numbers from the caller instead of from that
/// value. Category is declared as new, so the attack's category is seen only through a reference of
/// this type; through LogicEffect the base's own is read.
/// </summary>
public sealed class TransferredDamageEffect(long damage, BasisPoint transferRate, LogicEffectValue value, LogicEffectCategory category,
    in EffectSource source, bool applyDamageRatio, bool applyDamageRatio2) : LogicEffect(value, source)
{
    /// <summary>
    /// The share that is passed on: 1,000 damage at a rate of 30% gives 300. OriginalDamage keeps
    /// the 1,000 beside it.
    /// </summary>
    public long TransferredDamage { get; } = damage * transferRate;
    public long OriginalDamage { get; } = damage;
    public BasisPoint TransferRate { get; } = transferRate;
    /// <summary>
    /// Both flags are handed in by the creator, as the definition has no fields for them.
    /// </summary>
    public bool ApplyDamageRatio { get; } = applyDamageRatio;
    public bool ApplyDamageRatio2 { get; } = applyDamageRatio2;

    /// <summary>That of the attack it comes from.</summary>
    public new LogicEffectCategory Category { get; } = category;

    public override bool IsDurationChangedByStat => false;
}
