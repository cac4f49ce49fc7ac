/*
 * Describes a status in two stages: StatusParams while it is being given, and StatusResult once
 * somebody has it. The parameters are built either from single values or from a StatusAddEffect,
 * and a StatusResult copies from them what has to last. Duration, parameters and forced movement
 * are not copied; they are there for the code that starts the status. All three types define their
 * own equality, and each hash uses the same fields as its Equals, so a field added to one must be
 * added to the other.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>How a status moves its bearer: away in a direction, or towards a point.</summary>
public readonly record struct ForceMoveParams(Vec2 Direction, float Distance, TransitionType Transition)
{
    /// <summary>
    /// Moves nothing, as its distance is 0. It points up, so it is not equal to a default value,
    /// whose direction is zero.
    /// </summary>
    public static readonly ForceMoveParams Empty = new(Vec2.Up, 0, TransitionType.None);

    /// <summary>
    /// The distance is compared exactly, without tolerance.
    /// </summary>
    public bool Equals(ForceMoveParams other) =>
        Transition == other.Transition && Distance == other.Distance && Direction == other.Direction;

    public override int GetHashCode() => HashFold.Of(Direction.GetHashCode(), Distance.GetHashCode(), (int)Transition);
}

/// <summary>A status on its way to somebody.</summary>
public record struct StatusParams
{
    /// <summary>
    /// No constructor runs for a default value, so Level is 0 and the strings are null, where the
    /// constructors from single values set -1 and empty strings.
    /// </summary>
    public static readonly StatusParams Empty = default;

    /// <summary>Without end, and without a sender.</summary>
    public StatusParams(HeroStatus status, bool isDurationChangedByStat) : this(status, int.MaxValue, isDurationChangedByStat)
    {
    }

    public StatusParams(HeroStatus status, int duration, bool isDurationChangedByStat)
        : this(status, duration, null, isDurationChangedByStat)
    {
    }

    /// <summary>
    /// Without a skill id the status is made not dispellable, and the shorter constructors above
    /// pass through here.
    /// </summary>
    public StatusParams(HeroStatus status, int duration, BattleEntity? invoker, bool isDurationChangedByStat)
        : this(status, duration, invoker, 0, ForceMoveParams.Empty, LogicEffectCategory.None, false, isDurationChangedByStat)
    {
    }

    /// <summary>
    /// With a skill id the status is dispellable. That is the difference to the overload above,
    /// apart from the id itself.
    /// </summary>
    public StatusParams(HeroStatus status, int duration, BattleEntity? invoker, int skillId, bool isDurationChangedByStat)
        : this(status, duration, invoker, skillId, ForceMoveParams.Empty, LogicEffectCategory.None, true, isDurationChangedByStat)
    {
    }

    /// <summary>
    /// The other constructors from single values end here. GroupId, SkillEntityName and
    /// ExpirationCheck are not set and stay null.
    /// </summary>
    public StatusParams(HeroStatus status, int duration, BattleEntity? invoker, int skillId, ForceMoveParams forceMove,
        LogicEffectCategory category, bool isDispellable, bool isDurationChangedByStat)
    {
        Status = status;
        Duration = duration;
        Invoker = invoker;
        SkillId = skillId;
        ForceMove = forceMove;
        // Without an invoker the id is Invalid rather than a default value, so comparisons with it
        // stay meaningful.
        InvokerId = invoker?.EntityId ?? EntityId.Invalid;
        // Decided by the status itself and not by the category, so a status passed with the
        // category None can still count as crowd control.
        IsCrowdControl = HeroService.IsCrowdControl(status);
        Category = category;
        Dispellable = isDispellable;
        IsDurationChangedByStat = isDurationChangedByStat;
        Level = -1;
        TemplateId = VisualId = Parameter = ParameterSecond = "";
    }

    public StatusParams(StatusAddEffect statusAddEffect)
    {
        ArgumentNullException.ThrowIfNull(statusAddEffect);
        Status = statusAddEffect.ChangedStatus;
        Duration = statusAddEffect.DurationFrame;
        Invoker = statusAddEffect.Invoker;
        // Taken from the effect and not worked out from Invoker as in the constructor above.
        InvokerId = statusAddEffect.InvokerEntityId;
        SkillId = statusAddEffect.SkillId;
        Level = statusAddEffect.Level;
        GroupId = statusAddEffect.GroupId;
        SkillEntityName = statusAddEffect.SkillEntityName;
        Category = statusAddEffect.Category;
        TemplateId = statusAddEffect.TemplateId;
        VisualId = statusAddEffect.CommonVisualId;
        Parameter = statusAddEffect.Parameter;
        ParameterSecond = statusAddEffect.ParameterSecond;
        Dispellable = statusAddEffect.Dispellable;
        ExpirationCheck = statusAddEffect.ExpirationCheck;
        IsDurationChangedByStat = statusAddEffect.IsDurationChangedByStat;
        // An effect brings no forced movement, so a status built here has a distance of 0.
        ForceMove = ForceMoveParams.Empty;
        // Here the category decides, unlike in the constructor from single values.
        IsCrowdControl = statusAddEffect.Category == LogicEffectCategory.CrowdControl;
    }

    public EntityId InvokerId { get; }
    public BattleEntity? Invoker { get; }
    public int SkillId { get; }
    public HeroStatus Status { get; }
    public bool IsCrowdControl { get; }

    /// <summary>In frames; the largest number for no end.</summary>
    public int Duration { get; set; }
    public ForceMoveParams ForceMove { get; }
    public string? GroupId { get; }
    public int Level { get; }
    public string? TemplateId { get; }
    public string? VisualId { get; }
    public string? Parameter { get; }
    public string? ParameterSecond { get; }
    public LogicEffectCategory Category { get; }
    public bool Dispellable { get; }
    public string? SkillEntityName { get; }

    /// <summary>Ends the status early when it answers true.</summary>
    public Func<bool>? ExpirationCheck { get; }
    public bool IsDurationChangedByStat { get; }

    /// <summary>
    /// Parsed on each call. "12" gives 12 and " -3 " gives -3, while "1.5", null and a number too
    /// large for a long give 0. The invariant culture keeps the result the same on every device.
    /// </summary>
    public readonly long ParameterNumber =>
        long.TryParse(Parameter, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>
    /// Leaves out level, group, category, parameters and the rest, so two values that differ only
    /// there are equal.
    /// </summary>
    public readonly bool Equals(StatusParams other) =>
        InvokerId == other.InvokerId && SkillId == other.SkillId && Status == other.Status && Duration == other.Duration
        && IsCrowdControl == other.IsCrowdControl && ForceMove == other.ForceMove;

    public override readonly int GetHashCode() =>
        HashFold.Of(InvokerId.GetHashCode(), SkillId, (int)Status, Duration, IsCrowdControl ? 1 : 0, ForceMove.GetHashCode());
}

/// <summary>A status that somebody has. They are ordered by status alone.</summary>
public sealed record StatusResult : ICarriedEffect, IComparable<StatusResult>
{
    /// <summary>
    /// Duration is left behind because the holder around the result keeps the time, not the result.
    /// </summary>
    public StatusResult(in StatusParams args)
    {
        Invoker = args.Invoker;
        Status = args.Status;
        SkillId = args.SkillId;
        Level = args.Level;
        GroupId = args.GroupId;
        IsCrowdControl = args.IsCrowdControl;
        VisualId = args.VisualId;
        TemplateId = args.TemplateId;
        Category = args.Category;
        Dispellable = args.Dispellable;
        SkillEntityName = args.SkillEntityName;
        ExpirationCheck = args.ExpirationCheck;
        IsDurationChangedByStat = args.IsDurationChangedByStat;
    }

    /// <summary>
    /// Enough to stand for a status in a comparison, since equality looks at these two values only.
    /// The rest stays at its default, so it is neither dispellable nor crowd control.
    /// </summary>
    public StatusResult(HeroStatus status, int skillId)
    {
        Status = status;
        SkillId = skillId;
        Level = -1;
        VisualId = TemplateId = "";
    }

    public BattleEntity? Invoker { get; }
    public HeroStatus Status { get; }
    public int SkillId { get; }
    public int Level { get; }
    public string? GroupId { get; }
    public bool IsCrowdControl { get; }
    public string? VisualId { get; }
    public string? TemplateId { get; }
    public LogicEffectCategory Category { get; }
    public bool Dispellable { get; }
    public string? SkillEntityName { get; }
    public Func<bool>? ExpirationCheck { get; }
    public bool IsDurationChangedByStat { get; }

    /// <summary>
    /// Invoker and level do not count: the same status from the same skill is equal whoever sent
    /// it.
    /// </summary>
    public bool Equals(StatusResult? other) => other is not null && Status == other.Status && SkillId == other.SkillId;

    public override int GetHashCode() => HashFold.Of((int)Status, SkillId);

    /// <summary>
    /// A result of 0 does not mean equal. The same status from skills 1 and 2 compares as 0 while
    /// Equals is false, so a sorted set would keep only one of them. Null sorts before everything
    /// else.
    /// </summary>
    public int CompareTo(StatusResult? other) => other is null ? 1 : ((int)Status).CompareTo((int)other.Status);

    /// <summary>
    /// The operators read Status on both sides and throw on null, unlike CompareTo.
    /// </summary>
    public static bool operator <(StatusResult a, StatusResult b) => a.Status < b.Status;

    public static bool operator >(StatusResult a, StatusResult b) => a.Status > b.Status;

    /// <summary>
    /// True in both directions for two results with the same status, even when their skills differ.
    /// </summary>
    public static bool operator <=(StatusResult a, StatusResult b) => a.Status <= b.Status;

    public static bool operator >=(StatusResult a, StatusResult b) => a.Status >= b.Status;
}
