namespace Zorv.Battles;

/// Anything that stands in a battle under an id of its own.
public abstract class Entity(EntityId entityId)
{
    public EntityId EntityId { get; private set; } = entityId;

    public bool Active { get; protected set; }

    /// Conditions of the stage's script that watch the entity.
    public List<string> ConditionIdList { get; private set; } = [];

    /// Commands of the stage's script that act on it.
    public List<string> CommandIdList { get; private set; } = [];

    public virtual void SetActive(bool active) => Active = active;

    public void InitConditionCommand(IList<string>? condition, IList<string>? command)
    {
        ConditionIdList = [.. condition ?? []];
        CommandIdList = [.. command ?? []];
    }

    /// For tools that number entities themselves.
    public void ToolSetEntityId(EntityId entityId) => EntityId = entityId;
}
