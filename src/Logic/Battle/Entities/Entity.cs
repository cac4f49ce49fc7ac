namespace Zorv.Battles;

/// <summary>Anything that stands in a battle under an id of its own.</summary>
public abstract class Entity(EntityId entityId)
{
    // Made on demand: every shot is an entity, and no condition asks for a shot.
    private List<string>? conditionIds, commandIds;

    public EntityId EntityId { get; private set; } = entityId;

    public bool Active { get; protected set; }

    /// <summary>Conditions of the stage's script that watch the entity.</summary>
    public List<string> ConditionIdList => conditionIds ??= [];

    /// <summary>Commands of the stage's script that act on it.</summary>
    public List<string> CommandIdList => commandIds ??= [];

    public virtual void SetActive(bool active) => Active = active;

    public void InitConditionCommand(IList<string>? condition, IList<string>? command) =>
        (conditionIds, commandIds) = ([.. condition ?? []], [.. command ?? []]);

    /// <summary>For tools that number entities themselves.</summary>
    public void ToolSetEntityId(EntityId entityId) => EntityId = entityId;
}
