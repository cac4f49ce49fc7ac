/*
 * Gives each entity of a battle a 32-bit id and keeps entities sorted by it.
 * BattleEntityIdProvider counts up per kind, EntityId packs kind and number into one integer, and
 * EntityCollection finds entities by binary search over these integers. Since the kind sits in the
 * top byte, entities sort by kind first and by number within a kind. An id must not change while
 * its entity is in a collection, or the search will miss it.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// One bit each, in the top byte of an entity's id.
[Flags]
public enum BattleEntityType
{
    None = 0,
    Character = 0x01000000,
    SkillActor = 0x02000000,
    Obstacle = 0x04000000,
    Point = 0x08000000,
    Projectile = 0x10000000,
    EffectArea = 0x20000000,
    Supporter = 0x40000000,
    /// <summary>
    /// This is the top bit, which makes the id negative, so battle items sort before all other
    /// kinds.
    /// </summary>
    BattleItem = int.MinValue,
}

/// Kind and running number in 32 bits. Ids order entities wherever nothing else does.
public readonly struct EntityId : IEquatable<EntityId>, IComparable<EntityId>, IComparable
{
    /// <summary>
    /// The two masks split the id without overlap: 0x01000005 is the character with number 5.
    /// </summary>
    private const uint typeMask = 0xFF000000;
    private const int instanceIdMask = 0x00FFFFFF;

    public static readonly EntityId Invalid = new(0);

    /// <summary>
    /// The one value written to JSON; everything else is worked out from it.
    /// </summary>
    [JsonProperty] private readonly int uniqueId;

    [JsonConstructor]
    public EntityId(int uniqueId) => this.uniqueId = uniqueId;

    /// <summary>
    /// The number is cut to 24 bits so that it can't spill into the kind: 0x01000000 would become
    /// 0.
    /// </summary>
    public EntityId(BattleEntityType type, int instanceId) => uniqueId = (int)type | (instanceId & instanceIdMask);

    public static EntityId Clone(int value) => new(value);

    /// <summary>
    /// The mask is larger than the largest int, so the constant needs an unchecked cast to compile.
    /// </summary>
    [JsonIgnore] public BattleEntityType EntityType => (BattleEntityType)(uniqueId & unchecked((int)typeMask));
    [JsonIgnore] public int InstanceId => uniqueId & instanceIdMask;
    [JsonIgnore] public int UniqueId => uniqueId;
    [JsonIgnore] public bool IsValid => uniqueId != 0;

    public static bool operator ==(EntityId a, EntityId b) => a.uniqueId == b.uniqueId;
    public static bool operator !=(EntityId a, EntityId b) => a.uniqueId != b.uniqueId;
    public static bool operator <(EntityId a, EntityId b) => a.uniqueId < b.uniqueId;
    public static bool operator >(EntityId a, EntityId b) => a.uniqueId > b.uniqueId;
    public static bool operator <=(EntityId a, EntityId b) => a.uniqueId <= b.uniqueId;
    public static bool operator >=(EntityId a, EntityId b) => a.uniqueId >= b.uniqueId;

    public bool Equals(EntityId other) => uniqueId == other.uniqueId;

    public override bool Equals(object? other) => other is EntityId id && Equals(id);

    public override int GetHashCode() => uniqueId;

    public int CompareTo(EntityId other) => uniqueId.CompareTo(other.uniqueId);

    public int CompareTo(object? obj) => obj is EntityId id ? CompareTo(id) : throw new ArgumentException("obj is not an instance of type EntityTypeId", nameof(obj));

    /// <summary>
    /// Hexadecimal without a prefix, as Parse reads it: character 5 is 1000005. Negative ids take
    /// eight digits and come back negative.
    /// </summary>
    public override string ToString() => uniqueId.ToString("X", CultureInfo.InvariantCulture);

    public static EntityId Parse(string text) => new(int.Parse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture));

    public static bool TryParse(string? text, out EntityId id)
    {
        var isNumber = int.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value);
        // If the text is no number, or null, the value is 0 and the id equals Invalid.
        id = new EntityId(value);
        return isNumber;
    }
}

public sealed class EntityIdComparer : IEqualityComparer<EntityId>, IComparer<EntityId>
{
    public bool Equals(EntityId x, EntityId y) => x == y;

    public int GetHashCode(EntityId id) => id.UniqueId;

    public int Compare(EntityId x, EntityId rhs) => x.CompareTo(rhs);
}

/// Entities by id, in ascending order. What is added during a walk comes after the entities that were there.
public class EntityCollection<T> : IReadOnlyList<T> where T : Entity
{
    /// <summary>
    /// Sorted by id without duplicates. IndexOf relies on this, and Add keeps it.
    /// </summary>
    private readonly List<T> entities = [];

    public int Count => entities.Count;

    public T this[int index] => entities[index];

    /// <summary>
    /// Returns the position, or the complement of the place where the id belongs. Among 1, 3 and 7,
    /// a search for 5 ends with low at 2 and returns -3, which Add turns back into 2.
    /// </summary>
    private int IndexOf(EntityId id)
    {
        int low = 0, high = entities.Count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var order = entities[middle].EntityId.CompareTo(id);
            if (order == 0)
                return middle;
            if (order < 0)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return ~low;
    }

    public void Add(T entity)
    {
        ArgumentNullException.ThrowIfNull(entity);
        var index = IndexOf(entity.EntityId);
        if (index >= 0)
            throw new ArgumentException($"The entity {entity.EntityId} is there already.", nameof(entity));
        entities.Insert(~index, entity);
    }

    public bool Contains(T entity) => IndexOf(entity.EntityId) >= 0;

    public T? Find(EntityId id) => IndexOf(id) is var index and >= 0 ? entities[index] : null;

    public bool Remove(EntityId id)
    {
        var index = IndexOf(id);
        if (index < 0)
            return false;
        entities.RemoveAt(index);
        return true;
    }

    /// <summary>
    /// Adding or removing during a foreach makes the next step throw; a loop that changes the
    /// collection has to go by index.
    /// </summary>
    public IEnumerator<T> GetEnumerator() => entities.GetEnumerator();

    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => GetEnumerator();
}

/// A side's battle entities.
public class HeroCollection : EntityCollection<BattleEntity>
{
    public IEnumerable<BattleEntity> All => this;
    /// <summary>
    /// Filtered anew on each walk, so the result follows later deaths.
    /// </summary>
    public IEnumerable<BattleEntity> Alives => this.Where(entity => entity.IsAlive);
    public IEnumerable<BattleEntity> Deads => this.Where(entity => !entity.IsAlive);
}

/// Numbers the entities of one battle, each kind from 1.
public sealed class BattleEntityIdProvider
{
    /// <summary>
    /// A kind that isn't listed here has no counter, and NextId throws for it.
    /// </summary>
    private static readonly BattleEntityType[] counted = [BattleEntityType.Character, BattleEntityType.SkillActor, BattleEntityType.Obstacle,
        BattleEntityType.Point, BattleEntityType.EffectArea, BattleEntityType.Projectile, BattleEntityType.Supporter];

    private readonly Dictionary<BattleEntityType, int> lastInstanceIds = [];

    public BattleEntityIdProvider() => Reset();

    public void Reset()
    {
        foreach (var type in counted)
            lastInstanceIds[type] = 0;
    }

    public EntityId NextId(BattleEntityType type)
    {
        var last = lastInstanceIds[type];
        // After 0xFFFFFF the count goes on at 1, so number 0 is never given out.
        lastInstanceIds[type] = last = last > 0xFFFFFE ? 1 : last + 1;
        return new EntityId(type, last);
    }

    /// Numbers the heroes who have none yet; supporters count as characters here.
    public void Provide(BattleSetting setting)
    {
        ArgumentNullException.ThrowIfNull(setting);
        // The order fixes the ids: left team before right, starters before supporters. With three
        // new heroes on the left, those on the right begin at 4. Heroes with an id keep it, and
        // use up no number.
        foreach (var team in (TeamSetting?[])[setting.LeftTeam, setting.RightTeam])
            if (team != null)
                foreach (var hero in team.Starters.Concat(team.Supporters))
                    if (!hero.EntityId.IsValid)
                        hero.EntityId = NextId(BattleEntityType.Character);
    }
}
