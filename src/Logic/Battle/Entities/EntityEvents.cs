/*
 * Defines the records that travel with the events of characters, skill cards, support skills and
 * passives. Each takes its values in the constructor and offers them without setters, so one
 * listener can't reassign them for the next. Several pick single values out of a larger object,
 * such as a status, an actor or a passive execution, and fill in a neutral value where that object
 * has none. DebuffEventArgs also works out a duration in frames.
 */
using System.Globalization;

namespace Zorv.Battles;

// What single entities announce. One record is made for every occurrence and never reused.

public enum SkillCardState
{
    None = 0,
    InHand = 1,
    InDeck = 2,
    Used = 3,
    Cast = 4,
    InputReceived = 5,
    CoolTime = 6,
    CoolTimeComplete = 7,
    Disabled = 8,
    Waiting = 9,
    Switched = 10,
}

/// <summary>
/// A struct, so raising this event needs no new object on the heap. It doesn't derive from
/// EventArgs, which EventHandler&lt;T&gt; doesn't require.
/// </summary>
public readonly struct ActionChangedEventArgs(EntityId id, BehaviorType behavior, ActionState state, bool isActionStartedEvent)
{
    public EntityId EntityId { get; } = id;
    public BehaviorType Behavior { get; } = behavior;
    public ActionState ActionState { get; } = state;
    public bool IsActionStartedEvent { get; } = isActionStartedEvent;
}

public sealed class StatusResistEventArgs(EntityId targetId, bool hasImmune) : EventArgs
{
    public EntityId EntityId { get; } = targetId;
    public bool HasImmune { get; } = hasImmune;
}

public sealed class StatusAddedEventArgs(EntityId id, StatusParams status) : EventArgs
{
    public EntityId EntityId { get; } = id;
    public EntityId InvokerId { get; } = status.InvokerId;
    public int SkillId { get; } = status.SkillId;
    public HeroStatus Status { get; } = status.Status;

    /// <summary>In frames.</summary>
    public int Duration { get; } = status.Duration;
    public bool IsCrowdControl { get; } = status.IsCrowdControl;
    public ForceMoveParams ForceMove { get; } = status.ForceMove;
}

/// <summary>
/// Unlike the record for an added status it names no invoker or skill; a listener can match the two
/// only by entity and status.
/// </summary>
public sealed class StatusRemovedEventArgs(EntityId id, HeroStatus status) : EventArgs
{
    public EntityId EntityId { get; } = id;
    public HeroStatus Status { get; } = status;
}

public sealed class ImmuneAddedEventArgs(EntityId id, EntityId invokerId, string immuneTemplateId) : EventArgs
{
    public EntityId EntityId { get; } = id;
    public EntityId InvokerId { get; } = invokerId;
    public string ImmunTemplateId { get; } = immuneTemplateId;
}

public sealed class ImmuneRemovedEventArgs(EntityId id, string immuneTemplateId) : EventArgs
{
    public EntityId EntityId { get; } = id;
    public string ImmuneTemplateId { get; } = immuneTemplateId;
}

public readonly struct SkillCardEventArgs(GroupTag groupTag, int index, SkillCard skillCard)
{
    public GroupTag GroupTag { get; } = groupTag;
    public int Index { get; } = index;
    public SkillCard SkillCard { get; } = skillCard;

    /// <summary>As it was when the record was made.</summary>
    public SkillCardState State { get; } = skillCard.State;
}

public sealed class SupportSkillEventArgs(SkillCardState state, SkillActor actor) : EventArgs
{
    public EntityId EntityId { get; } = actor.EntityId;
    public SkillCardState State { get; } = state;
    /// <summary>
    /// The target container is read only if the actor has a target. Vec2.Zero stands for no target,
    /// but is a possible position too.
    /// </summary>
    public Vec2 TargetPosition { get; } = actor.HasTarget ? actor.TargetContainer.TargetPosition : Vec2.Zero;
    /// <summary>
    /// 0 when the actor isn't a SupportActor.
    /// </summary>
    public long CharacterId { get; } = (actor as SupportActor)?.CharacterId ?? 0;
}

public sealed class PassiveTriggeredEventArgs(PassiveExecution execution) : EventArgs
{
    public int SkillId { get; } = execution.Skill.SkillId;
    public SkillSlot Slot { get; } = execution.Skill.Slot;
    public EntityId OwnerId { get; } = execution.Invoker.EntityId;
    /// <summary>
    /// A passive may be triggered without a source; Invalid then takes the place of an id, so
    /// listeners get no null.
    /// </summary>
    public EntityId TriggerSourceId { get; } = execution.TriggerSource?.EntityId ?? EntityId.Invalid;
    public PassiveTriggerEvent TriggerEvent { get; } = execution.Skill.TriggerEvent;

    public override string ToString() => $"{SkillId}:{Slot}:{OwnerId}:{TriggerSourceId}:{TriggerEvent}";
}

/// <summary>A debuff that the other members of a raid are to see.</summary>
public sealed class DebuffEventArgs(EntityId id, StatChangeEffect statChange, int level) : EventArgs
{
    public EntityId InvokerId { get; } = id;
    public string GroupId { get; } = statChange.GroupId;
    public string TemplateId { get; } = statChange.TemplateId ?? "";
    public int Level { get; } = level;
    public SkillSlot SkillSlot { get; } = statChange.SkillSlot;

    /// <summary>0 for an effect that ends by something else than time.</summary>
    public int DurationFrame { get; } = FramesOf(statChange);

    /// <summary>
    /// The condition is checked before parsing, because the argument is a number of milliseconds
    /// only when the effect ends by time. Text that is no whole number, or one too large for an
    /// int, throws while the record is being made.
    /// </summary>
    private static int FramesOf(StatChangeEffect effect)
    {
        if (effect.EndCondition != EndCondition.Duration)
            return 0;
        var milliseconds = int.Parse(effect.EndConditionArgumentFirst, NumberStyles.Integer, CultureInfo.InvariantCulture);
        // -1 means without end and becomes int.MaxValue. Any other time gives at least 1 frame,
        // even one that converts to 0, so that 0 stays free for effects that don't end by time.
        return milliseconds == -1 ? int.MaxValue : Math.Max(1, BattleService.MilliSecondToLogicFrame(milliseconds));
    }
}
