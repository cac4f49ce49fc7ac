/*
 * Packs the kind and the number of a battle object into one int, so that equality, order, hash,
 * text and JSON all rest on that single value. The main constructor joins the two parts, and
 * EntityType and InstanceId mask them out again. Parse and TryParse read back the hexadecimal text
 * that ToString writes. EntityIdComparer offers the same rules to collections that want a separate
 * comparer.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>The kind of a battle object, one flag in the top byte of its id.</summary>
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
    /// This is 0x80000000, the sign bit, so ids of this kind are negative ints and sort before
    /// those of the other kinds.
    /// </summary>
    BattleItem = int.MinValue,
}

/// <summary>Names every object of a battle: its kind in the top byte, its number in the other three.</summary>
[WireNamespace("Zorv.Logic.BattleEntities")]
public readonly struct EntityId : IEquatable<EntityId>, IComparable<EntityId>, IComparable
{
    private const uint typeMask = 0xFF000000;
    private const int instanceIdMask = 0x00FFFFFF;

    public static readonly EntityId Invalid = default;

    [JsonProperty]
    private readonly int uniqueId;

    /// <summary>
    /// Json.NET matches the stored value to this parameter by name, so the parameter and the field
    /// must go on sharing theirs.
    /// </summary>
    [JsonConstructor]
    public EntityId(int uniqueId) => this.uniqueId = uniqueId;

    /// <summary>
    /// Bits above the lower 24 are cut off so that they can't spill into the kind: Character with 5
    /// gives 0x01000005, and so does Character with 0x02000005.
    /// </summary>
    public EntityId(BattleEntityType type, int instanceId) => uniqueId = (int)type | (instanceId & instanceIdMask);

    [JsonIgnore]
    public BattleEntityType EntityType => (BattleEntityType)(uniqueId & unchecked((int)typeMask));

    [JsonIgnore]
    public int InstanceId => uniqueId & instanceIdMask;

    [JsonIgnore]
    public int UniqueId => uniqueId;

    /// <summary>
    /// Only 0 fails: a kind with number 0, such as 0x01000000, still counts as valid.
    /// </summary>
    [JsonIgnore]
    public bool IsValid => uniqueId != 0;

    public static EntityId Clone(int value) => new(value);

    public static EntityId Parse(string text) =>
        new(int.Parse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture));

    /// <summary>
    /// Null or unreadable text gives false and Invalid, while the text 0 gives true and an id equal
    /// to Invalid.
    /// </summary>
    public static bool TryParse(string? text, out EntityId id)
    {
        var parsed = int.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value);
        id = parsed ? new EntityId(value) : Invalid;
        return parsed;
    }

    public int CompareTo(EntityId other) => uniqueId.CompareTo(other.uniqueId);

    public int CompareTo(object? obj) => obj is EntityId other
        ? CompareTo(other)
        : throw new ArgumentException("obj is not an instance of type EntityTypeId", nameof(obj));

    public bool Equals(EntityId other) => uniqueId == other.uniqueId;

    public override bool Equals(object? obj) => obj is EntityId other && Equals(other);

    public override int GetHashCode() => uniqueId;

    /// <summary>
    /// Writes no leading zeros: 0x01000005 becomes 1000005, which Parse turns into the same id.
    /// </summary>
    public override string ToString() => uniqueId.ToString("X", CultureInfo.InvariantCulture);

    public static bool operator ==(EntityId a, EntityId b) => a.uniqueId == b.uniqueId;

    public static bool operator !=(EntityId a, EntityId b) => a.uniqueId != b.uniqueId;

    public static bool operator <(EntityId a, EntityId b) => a.uniqueId < b.uniqueId;

    public static bool operator >(EntityId a, EntityId b) => a.uniqueId > b.uniqueId;

    public static bool operator <=(EntityId a, EntityId b) => a.uniqueId <= b.uniqueId;

    public static bool operator >=(EntityId a, EntityId b) => a.uniqueId >= b.uniqueId;
}

public sealed class EntityIdComparer : IEqualityComparer<EntityId>, IComparer<EntityId>
{
    public bool Equals(EntityId x, EntityId y) => x.UniqueId == y.UniqueId;

    public int GetHashCode(EntityId id) => id.UniqueId;

    public int Compare(EntityId x, EntityId y) => x.UniqueId.CompareTo(y.UniqueId);
}
