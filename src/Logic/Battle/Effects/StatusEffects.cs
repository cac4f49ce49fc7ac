/*
 * Adds and removes statuses, grants immunities and describes dispels for a battle target. Data
 * objects turn into values through ToLogicEffectValue, and CreateEffect makes the effect that
 * carries the value's settings. The immunity effects hold logic of their own: HasImmune answers
 * whether an incoming effect is to be stopped, judged by its template id or by what its sender
 * carries. The other effects state what is to be done, and some of them set ResolvePriority to
 * choose the step in which they resolve.
 */
using System.Globalization;

namespace Zorv.Battles;

public class StatusAddEffectData : LogicEffectData
{
    public HeroStatus TargetStatus;
    public int Duration;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new StatusAddEffectValue(this);
}

public sealed class StatusAddWithParameterEffectData : StatusAddEffectData
{
    public long Parameter;

    /// <summary>
    /// The number becomes text so that one value class can hold both kinds of parameter; the
    /// invariant culture keeps its form the same whatever the machine's settings.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() =>
        new StatusAddEffectValue(this, Parameter.ToString(CultureInfo.InvariantCulture), null);
}

public sealed class StatusAddWithStringParameterEffectData : StatusAddEffectData
{
    public string? Parameter;
    public string? ParameterSecond;

    public override LogicEffectValue ToLogicEffectValue() => new StatusAddEffectValue(this, Parameter, ParameterSecond);
}

/// <summary>Serves the statuses with and without parameters.</summary>
public sealed class StatusAddEffectValue : LogicEffectValue
{
    /// <summary>
    /// Converts the duration and lets the other constructor set the shared fields; the parameters
    /// follow after that. For a plain status both are left out and stay null.
    /// </summary>
    public StatusAddEffectValue(StatusAddEffectData data, string? parameter = null, string? parameterSecond = null)
        : this(data, LogicFrames.Duration(data.Duration)) =>
        (Parameter, ParameterSecond) = (parameter, parameterSecond);

    /// <summary>
    /// Takes the length in frames as given and does not look at data.Duration. The parameters stay
    /// null on this path.
    /// </summary>
    public StatusAddEffectValue(StatusAddEffectData data, int durationFrame) : base(data)
    {
        TargetStatus = data.TargetStatus;
        DurationFrame = durationFrame;
        Dispellable = data.Dispellable;
    }

    public HeroStatus TargetStatus { get; }
    public int DurationFrame { get; }
    public bool Dispellable { get; }
    public string? Parameter { get; }
    public string? ParameterSecond { get; }

    public override LogicEffect CreateEffect(in EffectSource source) => new StatusAddEffect(this, source);
}

public sealed class StatusAddEffect(StatusAddEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public int DurationFrame => value.DurationFrame;
    public HeroStatus ChangedStatus => value.TargetStatus;
    public bool Dispellable => value.Dispellable;
    public string? Parameter => value.Parameter;
    public string? ParameterSecond => value.ParameterSecond;

    /// <summary>
    /// Crowd control statuses resolve in a step of their own, which forced moves share; a status of
    /// another category falls under StatusAdd.
    /// </summary>
    public override ResolvePriority ResolvePriority =>
        Category == LogicEffectCategory.CrowdControl ? ResolvePriority.CrowdControlStatusAdd : ResolvePriority.StatusAdd;
}

public sealed class StatusRemoveEffectData : LogicEffectData
{
    public HeroStatus TargetStatus;

    public override LogicEffectValue ToLogicEffectValue() => new StatusRemoveEffectValue(this);
}

public sealed class StatusRemoveEffectValue(StatusRemoveEffectData data) : LogicEffectValue(data)
{
    public HeroStatus TargetStatus { get; } = data.TargetStatus;

    public override LogicEffect CreateEffect(in EffectSource source) => new StatusRemoveEffect(this, source);
}

public sealed class StatusRemoveEffect(StatusRemoveEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>
    /// A settable copy: changing it affects this effect alone, not the value that other effects may
    /// share.
    /// </summary>
    public HeroStatus TargetStatus { get; set; } = value.TargetStatus;

    public override bool IsDurationChangedByStat => false;
}

// Immunities.

public abstract class ImmuneEffectBaseData : LogicEffectData
{
    public long Duration;
    public bool Dispellable;
}

public abstract class ImmuneEffectValue(ImmuneEffectBaseData data) : LogicEffectValue(data)
{
    public long DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool Dispellable { get; } = data.Dispellable;
}

/// <summary>Stops the effects that it recognises before they reach its target.</summary>
public abstract class ImmuneEffect(ImmuneEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public bool Dispellable => value.Dispellable;
    public long DurationFrame => value.DurationFrame;

    /// <summary>
    /// True means that logicEffect is to be stopped. The method just answers; the caller has to ask
    /// before applying the effect and act on the result.
    /// </summary>
    public abstract bool HasImmune(LogicEffect logicEffect);
}

public sealed class ImmuneEffectData : ImmuneEffectBaseData
{
    /// <summary>
    /// Unused slots may be null or empty, since the value drops them. A new slot has to be added to
    /// the array there as well.
    /// </summary>
    public string? TargetLogicEffectTemplateId00;
    public string? TargetLogicEffectTemplateId01;
    public string? TargetLogicEffectTemplateId02;
    public string? TargetLogicEffectTemplateId03;
    public string? TargetLogicEffectTemplateId04;
    public string? TargetLogicEffectTemplateId05;
    public string? TargetLogicEffectTemplateId06;
    public string? TargetLogicEffectTemplateId07;
    public string? TargetLogicEffectTemplateId08;
    public string? TargetLogicEffectTemplateId09;
    public string? TargetLogicEffectTemplateId10;
    public string? TargetLogicEffectTemplateId11;
    public string? TargetLogicEffectTemplateId12;

    public override LogicEffectValue ToLogicEffectValue() => new ImmuneToLogicEffectTemplateIdEffectValue(this);
}

public sealed class ImmuneToLogicEffectTemplateIdEffectValue(ImmuneEffectData data) : ImmuneEffectValue(data)
{
    /// <summary>
    /// OfType drops the null slots and Where the empty ones, so "A", null, "", "B" gives A and B in
    /// that order. An empty entry left in would match an effect whose TemplateId is empty.
    /// </summary>
    public readonly string[] TargetLogicEffectTemplateIds =
        [.. ((string?[])[data.TargetLogicEffectTemplateId00, data.TargetLogicEffectTemplateId01, data.TargetLogicEffectTemplateId02,
            data.TargetLogicEffectTemplateId03,
            data.TargetLogicEffectTemplateId04, data.TargetLogicEffectTemplateId05, data.TargetLogicEffectTemplateId06,
            data.TargetLogicEffectTemplateId07,
            data.TargetLogicEffectTemplateId08, data.TargetLogicEffectTemplateId09, data.TargetLogicEffectTemplateId10,
            data.TargetLogicEffectTemplateId11,
            data.TargetLogicEffectTemplateId12]).OfType<string>().Where(id => id.Length > 0)];

    public override LogicEffect CreateEffect(in EffectSource source) => new ImmuneToLogicEffectTemplateIdEffect(this, source);
}

public sealed class ImmuneToLogicEffectTemplateIdEffect(ImmuneToLogicEffectTemplateIdEffectValue value, in EffectSource source)
    : ImmuneEffect(value, source)
{
    public IReadOnlyList<string> TargetLogicEffectTemplateIds => value.TargetLogicEffectTemplateIds;

    /// <summary>
    /// Compares whole ids, case included. With no ids in the data the array is empty, IndexOf gives
    /// -1 and nothing is stopped.
    /// </summary>
    public override bool HasImmune(LogicEffect logicEffect) =>
        Array.IndexOf(value.TargetLogicEffectTemplateIds, logicEffect.TemplateId) >= 0;
}

/// <summary>
/// Shared settings of two data classes that differ in one flag: whether the sender must carry the
/// group or must lack it.
/// </summary>
public abstract class ImmuneInvokerLogicEffectIdCondtionEffectData : ImmuneEffectBaseData
{
    public string? ImmuneSkillType;
    public string? ImmuneCategory;
    public string? CheckLogicEffectGroupId;
    public FontType FloaterType;
}

public sealed class ImmuneInvokerWithLogicEffectIdEffectData : ImmuneInvokerLogicEffectIdCondtionEffectData
{
    /// <summary>
    /// True: the immunity works against senders that carry the group.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() => new ImmuneInvokerLogicEffectIdCondtionEffectValue(this, true);
}

public sealed class ImmuneInvokerWithoutLogicEffectIdEffectData : ImmuneInvokerLogicEffectIdCondtionEffectData
{
    /// <summary>
    /// False: the immunity works against senders that do not carry the group.
    /// </summary>
    public override LogicEffectValue ToLogicEffectValue() => new ImmuneInvokerLogicEffectIdCondtionEffectValue(this, false);
}

public sealed class ImmuneInvokerLogicEffectIdCondtionEffectValue(ImmuneInvokerLogicEffectIdCondtionEffectData data,
    bool isIncludeCheckLogicEffectGroupId)
    : ImmuneEffectValue(data)
{
    private const string All = "All";

    public bool IsIncludeCheckLogicEffectGroupId { get; } = isIncludeCheckLogicEffectGroupId;
    public List<SkillType> ImmuneSkillTypeList { get; } = Names<SkillType>(data.ImmuneSkillType);
    public List<LogicEffectCategory> ImmuneCategoryList { get; } = Names<LogicEffectCategory>(data.ImmuneCategory);
    public string? CheckLogicEffectGroupId { get; } = data.CheckLogicEffectGroupId;
    public FontType FloaterType { get; } = data.FloaterType;

    /// <summary>
    /// A null text is read as an empty one. The search for All is case-sensitive and looks anywhere
    /// in the text, so "X,All" gives every value of T and X is not parsed.
    /// </summary>
    private static List<T> Names<T>(string? list) where T : struct, Enum =>
        list?.Contains(All, StringComparison.Ordinal) == true ? [.. Enum.GetValues<T>()] : EnumExtenstions.CSVToEnums<T>(list ?? "");

    public override LogicEffect CreateEffect(in EffectSource source) => new ImmuneInvokerLogicEffectIdCondtionEffect(this, source);
}

/// <summary>Depends on whether the sender carries an effect of one group.</summary>
public sealed class ImmuneInvokerLogicEffectIdCondtionEffect(ImmuneInvokerLogicEffectIdCondtionEffectValue value, in EffectSource source)
    : ImmuneEffect(value, source)
{
    public ImmuneInvokerLogicEffectIdCondtionEffectValue EffectValue { get; } = value;

    /// <summary>
    /// Built once, because the count is asked for with a list and HasImmune may run often. A null
    /// id gives a list holding "", which HasImmune does not reach, as it tests for null first.
    /// </summary>
    private readonly List<string> checkedGroup = [value.CheckLogicEffectGroupId ?? ""];

    /// <summary>
    /// The &gt; binds before ==, so this reads (count &gt; 0) == flag: a count of 2 passes with the
    /// flag true and fails with it false. A null Invoker makes the comparison false, so an effect
    /// without a sender counts as not carrying the group and passes just when the flag is false.
    /// Category and skill type must then both be listed; an empty list stops nothing.
    /// </summary>
    public override bool HasImmune(LogicEffect logicEffect) => EffectValue.CheckLogicEffectGroupId != null
        && logicEffect.Invoker?.GetLogicEffectGroupIdCount(checkedGroup) > 0 == EffectValue.IsIncludeCheckLogicEffectGroupId
        && EffectValue.ImmuneCategoryList.Contains(logicEffect.Category)
        && EffectValue.ImmuneSkillTypeList.Contains(SkillService.GetSkillType(logicEffect.SkillSlot));
}

// Dispels.

public sealed class DispelEffectData : LogicEffectData
{
    public LogicEffectCategory DispelTarget;
    public int DispelCount;

    public override LogicEffectValue ToLogicEffectValue() => new DispelEffectValue(this);
}

public sealed class DispelEffectValue(DispelEffectData data) : LogicEffectValue(data)
{
    public LogicEffectCategory DispelTarget { get; } = data.DispelTarget;
    public int DispelCount { get; } = data.DispelCount;

    public override LogicEffect CreateEffect(in EffectSource source) => new DispelEffect(this, source);
}

public sealed class DispelEffect(DispelEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public LogicEffectCategory DispelTarget => value.DispelTarget;
    public int DispelCount => value.DispelCount;

    /// <summary>
    /// Dispels resolve in a step of their own, apart from added statuses and stat changes.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.Dispel;

    /// <summary>
    /// A dispel carries no duration, so there is nothing for stats to change.
    /// </summary>
    public override bool IsDurationChangedByStat => false;
}

/// <summary>
/// Names one effect template to dispel, where DispelEffectData names a whole category.
/// </summary>
public sealed class DispelLogicEffectTemplateEffectData : LogicEffectData
{
    public string LogicEffectTemplateToDispel = "";
    public int DispelCount;

    public override LogicEffectValue ToLogicEffectValue() => new DispelLogicEffectTemplateEffectValue(this);
}

public sealed class DispelLogicEffectTemplateEffectValue(DispelLogicEffectTemplateEffectData data) : LogicEffectValue(data)
{
    public string LogicEffectTemplateToDispel { get; } = data.LogicEffectTemplateToDispel;
    public int DispelCount { get; } = data.DispelCount;

    public override LogicEffect CreateEffect(in EffectSource source) => new DispelLogicEffectTemplateEffect(this, source);
}

public sealed class DispelLogicEffectTemplateEffect(DispelLogicEffectTemplateEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public string LogicEffectTemplateToDispel => value.LogicEffectTemplateToDispel;
    public int DispelCount => value.DispelCount;

    /// <summary>
    /// The same step as DispelEffect, so both kinds of dispel keep one place in the order; a change
    /// to one calls for a look at the other.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.Dispel;

    public override bool IsDurationChangedByStat => false;
}
