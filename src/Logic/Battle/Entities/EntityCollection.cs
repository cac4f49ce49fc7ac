namespace Zorv.Battles;

/// <summary>
/// Entities in ascending order of id. It can be walked by index while entities join: a new id is the highest of its kind.
/// </summary>
public class EntityCollection<T>(EntityIdComparer comparer) : SortedList<EntityId, T>(comparer)
    where T : Entity
{
    public EntityCollection() : this(new EntityIdComparer())
    {
    }

    public void Add(T entity) => Add(entity.EntityId, entity);

    public bool Contains(T entity) => ContainsKey(entity.EntityId);

    public T? Find(EntityId id) => TryGetValue(id, out var entity) ? entity : default;
}
