/*
 * Turns marker, terrain, form and movement settings into effects on a battle target. A data object
 * gives its value through ToLogicEffectValue; the value copies the fields, in several cases
 * converting times to frames, and CreateEffect builds an effect for a given source. The effects
 * mostly expose what the value holds, so effects made from one value share its contents.
 * DummyEffect is also built straight from code: CarrierOf takes its identity from a running effect
 * and expects frames. DummyEffectEmptyValue and ForceMoveEffectValue do not override CreateEffect,
 * so they leave that answer to the base class.
 */
namespace Zorv.Battles;

public sealed class DummyEffectData : LogicEffectData
{
    public EndCondition EndCondition;
    public int EndConditionArgument;
    public bool StackSameEffectApplied;
    public int StackSameEffectCount;
    public bool ExpireOldIfStackCountOver;
    public bool IsDispellable;

    public override LogicEffectValue ToLogicEffectValue() => new DummyEffectValue(this);
}

public class DummyEffectValue : LogicEffectValue
{
    public DummyEffectValue(DummyEffectData data) : base(data)
    {
        EndCondition = data.EndCondition;
        // The condition goes along because it decides what the argument means: a time has to
        // become frames, another kind of argument must not be treated as a time. Storing the raw
        // argument would leave a duration in the unit of the data.
        EndConditionArgument = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgument);
        StackSameEffectApplied = data.StackSameEffectApplied;
        // With the flag off the count is forced to 0, so code that reads the count alone sees no
        // stacking: flag false with count 5 gives 0, flag true with count 5 gives 5.
        StackSameEffectCount = data.StackSameEffectApplied ? data.StackSameEffectCount : 0;
        ExpireOldIfStackCountOver = data.ExpireOldIfStackCountOver;
        IsDispellable = data.IsDispellable;
    }

    /// <summary>
    /// For derived values whose data class is not DummyEffectData. It converts the argument as the
    /// constructor above does, so callers pass it raw, and it leaves the stack settings at false
    /// and 0.
    /// </summary>
    protected DummyEffectValue(LogicEffectData data, EndCondition endCondition, int endConditionArgument, bool isDispellable) : base(data)
    {
        EndCondition = endCondition;
        EndConditionArgument = LogicFrames.EndArgument(endCondition, endConditionArgument);
        IsDispellable = isDispellable;
    }

    /// <summary>For a marker that the rules make themselves; the argument is frames already.</summary>
    public DummyEffectValue(int level, bool isDispellable, EndCondition endCondition, int endConditionArgument, string groupId,
        string templateId, LogicEffectCategory category, int channel, string commonVisualId)
        : base(level, groupId, templateId, category, channel, commonVisualId)
    {
        IsDispellable = isDispellable;
        EndCondition = endCondition;
        EndConditionArgument = endConditionArgument;
    }

    /// <summary>
    /// Shorthand for a marker that ends by time: it fixes the condition to EndCondition.Duration
    /// and hands durationFrame on unchanged, so 90 means 90 frames.
    /// </summary>
    public DummyEffectValue(int level, bool isDispellable, int durationFrame, string groupId, string templateId,
        LogicEffectCategory category, int channel, string commonVisualId)
        : this(level, isDispellable, EndCondition.Duration, durationFrame, groupId, templateId, category, channel,
        commonVisualId)
    {
    }

    /// <summary>What marks that another effect runs, for as many frames.</summary>
    public static DummyEffectValue Marking(LogicEffect effect, int durationFrame, bool isDispellable) =>
        new(effect.Level, isDispellable, durationFrame, effect.GroupId, effect.TemplateId, effect.Category, effect.Channel,
            effect.CommonVisualId);

    public EndCondition EndCondition { get; }
    public int EndConditionArgument { get; }
    public bool StackSameEffectApplied { get; }
    public int StackSameEffectCount { get; }
    public bool ExpireOldIfStackCountOver { get; }
    public bool IsDispellable { get; }

    /// <summary>
    /// Markers made from data pass false, so the effect reports that stats do not change its
    /// duration. HideCharacterEffectValue overrides this method to build its own type.
    /// </summary>
    public override LogicEffect CreateEffect(in EffectSource source) => new DummyEffect(this, source, false);
}

/// <summary>A mark on the target: an icon, a thing that conditions ask about, or the clock of another effect.</summary>
public class DummyEffect(DummyEffectValue value, in EffectSource source, bool isDurationChangedByStat) : LogicEffect(value, source)
{
    /// <summary>The marker that times another effect on its target.</summary>
    public static DummyEffect CarrierOf(LogicEffect effect, bool isDispellable, EndCondition endCondition, int endConditionArgument) =>
        new(new DummyEffectValue(effect.Level, isDispellable, endCondition, endConditionArgument, effect.GroupId, effect.TemplateId,
            effect.Category, effect.Channel, effect.CommonVisualId), EffectSource.From(effect, effect.Target),
            effect.IsDurationChangedByStat);

    public DummyEffectValue Value { get; } = value;
    public EndCondition EndCondition => Value.EndCondition;
    public int EndConditionArgument => Value.EndConditionArgument;
    public bool IsDispellable => Value.IsDispellable;
    public int StackSameEffectCount => Value.StackSameEffectCount;
    public bool ExpireOldIfStackCountOver => Value.ExpireOldIfStackCountOver;

    /// <summary>
    /// Set once by whoever builds the effect. CreateEffect passes false; CarrierOf passes the
    /// answer of the effect it times, so that marker and timed effect agree on whether stats change
    /// the duration.
    /// </summary>
    public override bool IsDurationChangedByStat => isDurationChangedByStat;
}

/// <summary>Carries the base fields of a marker.</summary>
public sealed class DummyEffectEmptyData : LogicEffectData
{
    public override LogicEffectValue ToLogicEffectValue() => new DummyEffectEmptyValue(this);
}

/// <summary>
/// Adds nothing to the base fields and does not override CreateEffect, so the answer of
/// LogicEffectValue stands.
/// </summary>
public sealed class DummyEffectEmptyValue(DummyEffectEmptyData data) : LogicEffectValue(data);

public sealed class HideCharacterEffectData : LogicEffectData
{
    public EndCondition EndCondition;
    public int EndConditionArgument;
    public bool IsDispellable;

    public override LogicEffectValue ToLogicEffectValue() => new HideCharacterEffectValue(this);
}

/// <summary>
/// Hands the raw argument to the protected base constructor, which does the conversion; converting
/// it here as well would do it twice.
/// </summary>
public sealed class HideCharacterEffectValue(HideCharacterEffectData data)
    : DummyEffectValue(data, data.EndCondition, data.EndConditionArgument, data.IsDispellable)
{
    /// <summary>
    /// Needed so that a HideCharacterEffect comes out. The inherited method would build a plain
    /// DummyEffect, which a type test for the hide effect does not match.
    /// </summary>
    public override LogicEffect CreateEffect(in EffectSource source) => new HideCharacterEffect(this, source);
}

/// <summary>The screen hides its target while it lasts.</summary>
public sealed class HideCharacterEffect(HideCharacterEffectValue value, in EffectSource source) : DummyEffect(value, source, false);

public sealed class CountLogicEffectCategoryEffectData : LogicEffectData
{
    public LogicEffectCategory CountCategory;
    public int Color0;
    public int Color1;
    public int Color2;
    public int Color3;
    public int Color4;
    public int Color5;
    public int Color6;
    public int Color7;
    public int Color8;
    public int Color9;
    public int ColorOver10;
    public EndCondition EndCondition;
    /// <summary>In frames, unlike elsewhere.</summary>
    public string EndConditionArgument = "";
    public string EndConditionArgumentSecond = "";
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new CountLogicEffectCategoryEffectValue(this);
}

public sealed class CountLogicEffectCategoryEffectValue(CountLogicEffectCategoryEffectData data) : LogicEffectValue(data)
{
    /// <summary>
    /// The position carries the meaning: index 0 to 9 hold Color0 to Color9 and index 10 holds
    /// ColorOver10. The array has 11 entries, so a larger index, say 14, throws and has to be
    /// limited to 10 first.
    /// </summary>
    public readonly int[] ColorIndexList = [data.Color0, data.Color1, data.Color2, data.Color3, data.Color4, data.Color5, data.Color6,
        data.Color7, data.Color8,
        data.Color9, data.ColorOver10];

    public LogicEffectCategory CountCategory { get; } = data.CountCategory;
    public EndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// Taken over without LogicFrames.EndArgument because the data already holds frames; a
    /// conversion here would treat frames as if they were another unit.
    /// </summary>
    public string EndConditionArgument { get; } = data.EndConditionArgument;
    public string EndConditionArgumentSecond { get; } = data.EndConditionArgumentSecond;
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new CountLogicEffectCategoryEffect(this, source);
}

/// <summary>Shows on the target's health bar how many effects of a category it carries.</summary>
public sealed class CountLogicEffectCategoryEffect(CountLogicEffectCategoryEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public LogicEffectCategory CountCategory => value.CountCategory;
    /// <summary>
    /// Hands out the value's own array, not a copy. Effects created from the same value share it,
    /// so writing to an element would change them all.
    /// </summary>
    public int[] ColorIndexList => value.ColorIndexList;
    public EndCondition EndCondition => value.EndCondition;
    public string EndConditionArgument => value.EndConditionArgument;
    public string EndConditionArgumentSecond => value.EndConditionArgumentSecond;
    public bool Dispellable => value.Dispellable;
}

/// <summary>
/// Carries two times in different units: EndConditionArgument is converted when the value is built,
/// while ReleaseFormConversionDuration is in frames from the start and is copied as it is.
/// </summary>
public sealed class FormConversionEffectData : LogicEffectData
{
    public LogicEffectEndCondition FormConversionEndCondition;
    public int EndConditionArgument;
    public int FormIndex;
    public int NormalAttackIndex;
    public int PublicSkillIndex;
    public bool Dispellable;
    public bool ReleaseFormConversionRequired;
    /// <summary>In frames.</summary>
    public int ReleaseFormConversionDuration;
    public bool DisableUseSkill;

    public override LogicEffectValue ToLogicEffectValue() => new FormConversionEffectValue(this);
}

public sealed class FormConversionEffectValue(FormConversionEffectData data) : LogicEffectValue(data)
{
    public LogicEffectEndCondition FormConversionEndCondition { get; } = data.FormConversionEndCondition;
    public int EndConditionArgument { get; } = LogicFrames.EndArgument(data.FormConversionEndCondition, data.EndConditionArgument);
    public int FormIndex { get; } = data.FormIndex;
    public int NormalAttackIndex { get; } = data.NormalAttackIndex;
    public int PublicSkillIndex { get; } = data.PublicSkillIndex;
    public bool Dispellable { get; } = data.Dispellable;
    public bool ReleaseFormConversionRequired { get; } = data.ReleaseFormConversionRequired;
    public int ReleaseFormConversionDuration { get; } = data.ReleaseFormConversionDuration;
    public bool DisableUseSkill { get; } = data.DisableUseSkill;

    public override LogicEffect CreateEffect(in EffectSource source) => new FormConversionEffect(this, source);
}

/// <summary>
/// Has no behaviour of its own: it forwards the indexes, flags and end condition of the value. Its
/// end condition is a LogicEffectEndCondition, not the EndCondition of the markers above, so the
/// two cannot be compared directly.
/// </summary>
public sealed class FormConversionEffect(FormConversionEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public FormConversionEffectValue Value { get; } = value;
    public LogicEffectEndCondition FormConversionEndCondition => Value.FormConversionEndCondition;
    public int EndConditionArgument => Value.EndConditionArgument;
    public int FormIndex => Value.FormIndex;
    public int NormalAttackIndex => Value.NormalAttackIndex;
    public int PublicSkillIndex => Value.PublicSkillIndex;
    public bool Dispellable => Value.Dispellable;
    public bool ReleaseFormConversionRequired => Value.ReleaseFormConversionRequired;
    public int ReleaseFormConversionDuration => Value.ReleaseFormConversionDuration;
    public bool DisableUseSkill => Value.DisableUseSkill;
}

public sealed class OverrideStageTopographyEffectData : LogicEffectData
{
    public EndCondition EndCondition;
    public string EndConditionArgumentFirst = "";
    public string EndConditionArgumentSecond = "";
    public StageTopography StageTopography;

    public override LogicEffectValue ToLogicEffectValue() => new OverrideStageTopographyEffectValue(this);
}

public sealed class OverrideStageTopographyEffectValue(OverrideStageTopographyEffectData data) : LogicEffectValue(data)
{
    public EndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// Just the first argument is treated as a possible time and converted with its condition; the
    /// second is copied unchanged.
    /// </summary>
    public string EndConditionArgumentFirst { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgumentFirst);
    public string EndConditionArgumentSecond { get; } = data.EndConditionArgumentSecond;
    public StageTopography StageTopography { get; } = data.StageTopography;

    public override LogicEffect CreateEffect(in EffectSource source) => new OverrideStageTopographyEffect(this, source);
}

/// <summary>The whole battle takes another terrain for a while.</summary>
public sealed class OverrideStageTopographyEffect(OverrideStageTopographyEffectValue value, in EffectSource source)
    : LogicEffect(value, source)
{
    public EndCondition EndCondition => value.EndCondition;
    public string EndConditionArgumentFirst => value.EndConditionArgumentFirst;
    public string EndConditionArgumentSecond => value.EndConditionArgumentSecond;
    public StageTopography StageTopography => value.StageTopography;

    /// <summary>
    /// Reports that stats do not change the duration, so the terrain keeps the length that the data
    /// gives.
    /// </summary>
    public override bool IsDurationChangedByStat => false;
}

// Movement.

public enum ForceMoveType
{
    /// <summary>
    /// The first member has the number 0, so data whose DirectionType is never set means None. The
    /// numbers follow the order of the names; a new member in the middle shifts those after it.
    /// </summary>
    None,
    ToTarget,
    FromTarget,
    EntityDirection,
    TeamDirection,
    InvokerDirection,
}

/// <summary>
/// The two measures are converted at different stages: Duration becomes frames in the value,
/// Distance is copied there and becomes metres in ForceMoveEffect.
/// </summary>
public sealed class ForceMoveEffectData : LogicEffectData
{
    public int Duration;
    public long Distance;
    public ForceMoveType DirectionType;
    public TransitionType Transition;

    public override LogicEffectValue ToLogicEffectValue() => new ForceMoveEffectValue(this);
}

/// <summary>No effect comes of it: forced moves are skill entities.</summary>
public sealed class ForceMoveEffectValue(ForceMoveEffectData data) : LogicEffectValue(data)
{
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public long Distance { get; } = data.Distance;
    public ForceMoveType DirectionType { get; } = data.DirectionType;
    public TransitionType Transition { get; } = data.Transition;
}

/// <summary>
/// The properties start as copies of the value and can be set, so adjusting one move does not alter
/// a value that other effects may share. A Distance of 250 centimetres in the value starts here as
/// 2.5 metres.
/// </summary>
public sealed class ForceMoveEffect(ForceMoveEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public int DurationFrame { get; set; } = value.DurationFrame;
    /// <summary>In metres.</summary>
    public float Distance { get; set; } = MathHelper.ToMeter(value.Distance);
    public ForceMoveType DirectionType { get; set; } = value.DirectionType;
    public TransitionType Transition { get; set; } = value.Transition;

    /// <summary>
    /// Fixed, whatever the category: a forced move resolves in the same step as crowd control
    /// statuses. StatusAddEffect, by contrast, chooses its step by category.
    /// </summary>
    public override ResolvePriority ResolvePriority => ResolvePriority.CrowdControlStatusAdd;

    public override bool IsDurationChangedByStat => false;
}

public sealed class KnockbackEffectData : LogicEffectData
{
    public long MoveDuration;
    public long MoveDistance;
    public KnockbackDirection KnockbackDirection;

    public override LogicEffectValue ToLogicEffectValue() => new KnockbackEffectValue(this);
}

/// <summary>
/// Keeps both measures in the units of the data, unlike ForceMoveEffectValue, which stores frames.
/// Code that moves a body frame by frame has to convert first: 300 stays 300 milliseconds and 150
/// stays 150 centimetres.
/// </summary>
public sealed class KnockbackEffectValue(KnockbackEffectData data) : LogicEffectValue(data)
{
    /// <summary>In milliseconds.</summary>
    public long MoveDuration { get; } = data.MoveDuration;
    /// <summary>In centimetres.</summary>
    public long MoveDistance { get; } = data.MoveDistance;
    public KnockbackDirection KnockbackDirection { get; } = data.KnockbackDirection;

    public override LogicEffect CreateEffect(in EffectSource source) => new KnockbackEffect(this, source);
}

/// <summary>
/// Reads through to the value and has no setters, so a knockback cannot be adjusted after creation
/// as a ForceMoveEffect can.
/// </summary>
public sealed class KnockbackEffect(KnockbackEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public long MoveDuration => value.MoveDuration;
    public long MoveDistance => value.MoveDistance;
    public KnockbackDirection KnockbackDirection => value.KnockbackDirection;

    public override bool IsDurationChangedByStat => false;
}
