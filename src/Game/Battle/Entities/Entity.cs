namespace Zorv.Battles;

/// Anything that stands in a battle under an id of its own.
public abstract class Entity(EntityId entityId)
{
    // Made when somebody asks: every shot is an entity, and nobody asks a shot.
    private List<string>? conditionIds, commandIds;

    public EntityId EntityId { get; private set; } = entityId;

    public bool Active { get; protected set; }

    /// Conditions of the stage's script that watch the entity.
    public List<string> ConditionIdList => conditionIds ??= [];

    /// Commands of the stage's script that act on it.
    public List<string> CommandIdList => commandIds ??= [];

    public virtual void SetActive(bool active) => Active = active;

    public void InitConditionCommand(IList<string>? condition, IList<string>? command) => (conditionIds, commandIds) = ([.. condition ?? []], [.. command ?? []]);

    /// For tools that number entities themselves.
    public void ToolSetEntityId(EntityId entityId) => EntityId = entityId;
}
