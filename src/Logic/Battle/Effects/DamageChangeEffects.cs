/*
 * Settings that change the damage a target takes, through caps, changed rates or a switched bullet
 * type. Each family passes through the same three stages: ToLogicEffectValue turns a data object
 * with plain fields into a get-only value, and the value's CreateEffect pairs itself with an
 * EffectSource to make the effect. Arguments of end conditions are converted by
 * LogicFrames.EndArgument in the first step, so effects already expose the converted form. The
 * effects compute no damage themselves; they forward properties of their value, so effects made
 * from one value share it.
 */
namespace Zorv.Battles;

// What changes the damage that a target takes.

public class DamagedLimitEffectData : LogicEffectData
{
    public long LimitAmount;
    public long LimitHPRate;
    public ExtraStatType ExtraStatType;
    public EndCondition EndCondition;
    public string EndConditionArgumentFirst = "";
    public string EndConditionArgumentSecond = "";
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new DamagedLimitEffectValue(this);
}

public class DamagedLimitEffectValue(DamagedLimitEffectData data) : LogicEffectValue(data)
{
    public long LimitAmount { get; } = data.LimitAmount;
    public long LimitHPRate { get; } = data.LimitHPRate;
    public ExtraStatType ExtraStatType { get; } = data.ExtraStatType;
    public EndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// The first argument is converted with its condition at hand, while the second is copied as
    /// written. Code that needs the converted form must read it here or from the effect, not from
    /// the data.
    /// </summary>
    public string EndConditionArgumentFirst { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgumentFirst);
    public string EndConditionArgumentSecond { get; } = data.EndConditionArgumentSecond;
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamagedLimitEffect(this, source);
}

/// <summary>Caps each damage taken.</summary>
public class DamagedLimitEffect(DamagedLimitEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public long LimitAmount => value.LimitAmount;
    /// <summary>
    /// The value keeps the plain number and the wrapping happens here at each read, so holders of
    /// the value see a long and holders of the effect see a BasisPoint.
    /// </summary>
    public BasisPoint LimitHPRate => new(value.LimitHPRate);
    public ExtraStatType ExtraStatType => value.ExtraStatType;
    public EndCondition EndCondition => value.EndCondition;
    public string EndConditionArgumentFirst => value.EndConditionArgumentFirst;
    public string EndConditionArgumentSecond => value.EndConditionArgumentSecond;
    public bool Dispellable => value.Dispellable;
}

public class DamagedMultiplierbyDamageOverTimeEffectData : LogicEffectData
{
    public long AddRate;
    public string? ApplyLogicEffectTemplateId;
    public EndCondition RemoveCondition;
    public string RemoveConditionArgument = "";
    public bool IsDispellable;

    /// <summary>
    /// Passes the tag that stands for this data class. The derived class overrides this method to
    /// pass another tag, so a new kind needs its own override or it is taken for plain damage over
    /// time.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() =>
        new DamagedMultiplierbyDamageOverTimeEffectValue(this, DamageEffect.DamageSourceType.DamageOverTime);
}

/// <summary>
/// Adds no fields and builds the same value and effect types as its base. Once converted, the two
/// kinds differ only in ApplyLogicEffectType, which is ChangeDamageOverTime here.
/// </summary>
public sealed class DamagedMultiplierbyChangeDamageOverTimeEffectData : DamagedMultiplierbyDamageOverTimeEffectData
{
    public override LogicEffectValue ToLogicEffectValue() =>
        new DamagedMultiplierbyDamageOverTimeEffectValue(this, DamageEffect.DamageSourceType.ChangeDamageOverTime);
}

public sealed class DamagedMultiplierbyDamageOverTimeEffectValue(DamagedMultiplierbyDamageOverTimeEffectData data,
    DamageEffect.DamageSourceType applyLogicEffectType)
    : LogicEffectValue(data)
{
    public long AddRate { get; } = data.AddRate;
    public string? ApplyLogicEffectTemplateId { get; } = data.ApplyLogicEffectTemplateId;
    public EndCondition RemoveCondition { get; } = data.RemoveCondition;
    public string RemoveConditionArgument { get; } = LogicFrames.EndArgument(data.RemoveCondition, data.RemoveConditionArgument);
    public bool IsDispellable { get; } = data.IsDispellable;
    /// <summary>
    /// Set by the class of the data rather than by one of its fields, so it can't be changed
    /// through the definition's content.
    /// </summary>
    public DamageEffect.DamageSourceType ApplyLogicEffectType { get; } = applyLogicEffectType;

    public override LogicEffect CreateEffect(in EffectSource source) => new DamagedMultiplierbyDamageOverTimeEffect(this, source);
}

/// <summary>Makes damage over time of one template, or of all, worse for the target.</summary>
public sealed class DamagedMultiplierbyDamageOverTimeEffect(DamagedMultiplierbyDamageOverTimeEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public long AddRate => value.AddRate;
    public string? ApplyLogicEffectTemplateId => value.ApplyLogicEffectTemplateId;
    public EndCondition RemoveCondition => value.RemoveCondition;
    public string RemoveConditionArgument => value.RemoveConditionArgument;
    public bool IsDispellable => value.IsDispellable;
    public DamageEffect.DamageSourceType ApplyLogicEffectType => value.ApplyLogicEffectType;
}

public sealed class BulletArmorDamageFactorChangeEffectData : LogicEffectData
{
    public BulletType BulletType;
    public long AddDamageRate;
    public long MultiplyDamageRate;
    public LogicEffectEndCondition EndCondition;
    public int EndConditionArgument;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new BulletArmorDamageFactorChangeEffectValue(this);
}

public sealed class BulletArmorDamageFactorChangeEffectValue(BulletArmorDamageFactorChangeEffectData data) : LogicEffectValue(data)
{
    public BulletType BulletType { get; } = data.BulletType;
    /// <summary>
    /// Both rates stay plain longs from the data through to the effect, with no BasisPoint wrap on
    /// the way, so the code that reads them has to apply the unit itself.
    /// </summary>
    public long AddDamageRate { get; } = data.AddDamageRate;
    public long MultiplyDamageRate { get; } = data.MultiplyDamageRate;
    public LogicEffectEndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// Condition and argument have other types here than in the damage limit, a
    /// LogicEffectEndCondition and an int instead of an EndCondition and text, so this call binds
    /// to a different form of EndArgument.
    /// </summary>
    public int EndConditionArgument { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgument);
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new BulletArmorDamageFactorChangeEffect(this, source);
}

public sealed class BulletArmorDamageFactorChangeEffect(BulletArmorDamageFactorChangeEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public BulletType BulletType => value.BulletType;
    public long AddDamageRate => value.AddDamageRate;
    public long MultiplyDamageRate => value.MultiplyDamageRate;
    public LogicEffectEndCondition EndCondition => value.EndCondition;
    public int EndConditionArgument => value.EndConditionArgument;
    public bool Dispellable => value.Dispellable;
}

public sealed class BulletTypeChangeEffectData : LogicEffectData
{
    public LogicEffectEndCondition EndCondition;
    public int EndConditionArgument;
    public BulletType ChangeBulletType;
    /// <summary>
    /// Each of the six flags stands for a run of ten skill slots; the value expands them into
    /// ChangeSkillCategoryList, and the effect exposes that list but not the flags.
    /// </summary>
    public bool IsChangeNormal;
    public bool IsChangeEx;
    public bool IsChangePublic;
    public bool IsChangeLeader;
    public bool IsChangePassive;
    public bool IsChangeExtraPassive;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new BulletTypeChangeEffectValue(this);
}

public sealed class BulletTypeChangeEffectValue(BulletTypeChangeEffectData data) : LogicEffectValue(data)
{
    public LogicEffectEndCondition EndCondition { get; } = data.EndCondition;
    public int EndConditionArgument { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgument);
    public BulletType ChangeBulletType { get; } = data.ChangeBulletType;
    /// <summary>
    /// Joins the runs of the flags that are set, in the order written. With just IsChangeNormal and
    /// IsChangeEx set, the list has 20 entries: NormalAttack01 and the nine values after it, then
    /// ExSkill01 and its nine. With no flag set it is empty, not null.
    /// </summary>
    public List<SkillSlot> ChangeSkillCategoryList { get; } =
    [
        .. Slots(data.IsChangeNormal, SkillSlot.NormalAttack01), .. Slots(data.IsChangeEx, SkillSlot.ExSkill01),
        .. Slots(data.IsChangePublic, SkillSlot.PublicSkill01),
        .. Slots(data.IsChangeLeader, SkillSlot.LeaderSkill01), .. Slots(data.IsChangePassive, SkillSlot.Passive01),
        .. Slots(data.IsChangeExtraPassive, SkillSlot.ExtraPassive01),
    ];
    public bool Dispellable { get; } = data.Dispellable;

    /// <summary>
    /// Counts up from the first slot by adding 0 to 9 to the enum's number. This relies on
    /// SkillSlot numbering the slots of a category in one unbroken run; inserting or moving members
    /// there changes which slots are picked here, without a compile error.
    /// </summary>
    private static IEnumerable<SkillSlot> Slots(bool isChanged, SkillSlot first) =>
        isChanged ? Enumerable.Range(0, 10).Select(i => first + i) : [];

    public override LogicEffect CreateEffect(in EffectSource source) => new BulletTypeChangeEffect(this, source);
}

public sealed class BulletTypeChangeEffect(BulletTypeChangeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public LogicEffectEndCondition EndCondition => value.EndCondition;
    public int EndConditionArgument => value.EndConditionArgument;
    public bool Dispellable => value.Dispellable;
    public BulletType ChangeBulletType => value.ChangeBulletType;
    /// <summary>
    /// Hands out the value's own list, not a copy, so a change made through one effect shows in the
    /// others made from that value.
    /// </summary>
    public List<SkillSlot> ChangeSkillCategoryList => value.ChangeSkillCategoryList;
}
