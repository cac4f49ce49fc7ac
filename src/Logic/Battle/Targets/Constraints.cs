/*
 * Tests whether a combatant fits what skill data asks for: school, weapon, role, tags, health and
 * the like. Each IsMatch first works out a plain membership or takes a number, then lets Allows or
 * Holds apply the include, exclude or comparison mode. The None modes accept everything, so a
 * default constraint lets all through. Constraints holding arrays or lists write their own
 * equality, because a record struct would compare those by reference and a test against Empty
 * could fail for equal content.
 */
namespace Zorv.Battles;

/// <summary>
/// None comes first, so an unset field means no restriction.
/// </summary>
public enum IncludeType
{
    None,
    Include,
    Exclude,
}

public enum DiffOperatorType
{
    None,
    GreaterOrEqual,
    LessOrEqual,
    Equal,
    NotEqual,
}

internal static class Inclusion
{
    /// <summary>
    /// Turns membership into a verdict: Include passes it on, Exclude reverses it. None, and any
    /// number outside the enum, allows everything.
    /// </summary>
    public static bool Allows(this IncludeType type, bool isMember) => type switch
    {
        IncludeType.Include => isMember,
        IncludeType.Exclude => !isMember,
        _ => true,
    };

    /// <summary>
    /// The tested value stands on the left: GreaterOrEqual with value 3 and reference 2 holds, the
    /// reverse does not. None or an unknown operator holds for every pair.
    /// </summary>
    public static bool Holds(this DiffOperatorType type, long value, long reference) => type switch
    {
        DiffOperatorType.GreaterOrEqual => value >= reference,
        DiffOperatorType.LessOrEqual => value <= reference,
        DiffOperatorType.Equal => value == reference,
        DiffOperatorType.NotEqual => value != reference,
        _ => true,
    };
}

// What a combatant must be, as skill data asks for it. A constraint equal to its `Empty` asks nothing and is not tested.

[WireNamespace("Zorv.Logic.Data")]
public record struct SchoolConstraint
{
    /// <summary>
    /// Equality with Empty compares both fields, so a constraint naming a school but left at None
    /// differs from Empty and yet matches every school.
    /// </summary>
    public static readonly SchoolConstraint Empty = default;

    public School School;
    public IncludeType IncludeType;

    public readonly bool IsMatch(School school) => IncludeType.Allows(school == School);
}

[WireNamespace("Zorv.Logic.Data")]
public record struct WeaponConstraint
{
    public static readonly WeaponConstraint Empty = default;

    public WeaponType Weapon;
    public IncludeType IncludeType;

    public readonly bool IsMatch(WeaponType weapon) => IncludeType.Allows(weapon == Weapon);
}

[WireNamespace("Zorv.Logic.Data")]
public record struct SquadTypeConstraint
{
    public static readonly SquadTypeConstraint Empty = default;

    public SquadType SquadType;
    public IncludeType IncludeType;

    public readonly bool IsMatch(SquadType squadType) => IncludeType.Allows(squadType == SquadType);
}

[WireNamespace("Zorv.Logic.Data")]
public record struct BulletConstraint
{
    /// <summary>
    /// Names BulletType.None explicitly, so Empty does not rely on None being the enum's zero
    /// value.
    /// </summary>
    public static readonly BulletConstraint Empty = new() { BulletType = BulletType.None };

    public BulletType BulletType;
    public IncludeType IncludeType;

    public readonly bool IsMatch(BulletType bulletType) => IncludeType.Allows(bulletType == BulletType);
}

public record struct ArmorTypeConstraint
{
    public static readonly ArmorTypeConstraint Empty = default;

    /// <summary>
    /// Null means no armor type is named. It equals no actual type, so Include then rejects all and
    /// Exclude accepts all.
    /// </summary>
    public ArmorType? ArmorType;
    public IncludeType IncludeType;

    public readonly bool IsMatch(ArmorType armorType) => IncludeType.Allows(armorType == ArmorType);
}

[WireNamespace("Zorv.Logic.Data")]
public record struct TacticEntityConstraint
{
    public static readonly TacticEntityConstraint Empty = default;

    public TacticEntityType TacticEntity;
    public IncludeType IncludeType;

    /// <summary>
    /// TacticEntity is a set of bits, and type is a member when it has no bit outside that set.
    /// With the set 0110, type 0010 leaves 0 and belongs, while 1010 leaves 1000 and does not. A
    /// type of 0 always belongs.
    /// </summary>
    public readonly bool IsMatch(TacticEntityType type) => IncludeType.Allows((type & ~TacticEntity) == 0);
}

[WireNamespace("Zorv.Logic.Data")]
public struct TacticRangeConstraint : IEquatable<TacticRangeConstraint>
{
    public static readonly TacticRangeConstraint Empty = default;

    public TacticRange[]? TacticRanges;
    public IncludeType IncludeType;

    /// <summary>
    /// A null or empty array has no members, so Include rejects every range and Exclude accepts
    /// every one.
    /// </summary>
    public readonly bool IsMatch(TacticRange range) => IncludeType.Allows(TacticRanges != null && Array.IndexOf(TacticRanges, range) >= 0);

    /// <summary>
    /// Null and empty arrays count as equal, so data that gives an empty list still equals Empty.
    /// </summary>
    public readonly bool Equals(TacticRangeConstraint other) =>
        IncludeType == other.IncludeType && EnumerableService.AreEqual(TacticRanges ?? [], other.TacticRanges ?? []);

    public override readonly bool Equals(object? other) => other is TacticRangeConstraint constraint && Equals(constraint);

    /// <summary>
    /// Treats null as empty, as Equals does; otherwise two equal constraints could get different
    /// hashes.
    /// </summary>
    public override readonly int GetHashCode() => HashFold.Of([0, .. (TacticRanges ?? []).Select(range => (int)range), (int)IncludeType]);

    public static bool operator ==(TacticRangeConstraint a, TacticRangeConstraint b) => a.Equals(b);

    public static bool operator !=(TacticRangeConstraint a, TacticRangeConstraint b) => !a.Equals(b);
}

[WireNamespace("Zorv.Logic.Data")]
public struct TacticRoleConstraint : IEquatable<TacticRoleConstraint>
{
    public static readonly TacticRoleConstraint Empty = default;

    public TacticRole[]? TacticRole;
    public IncludeType IncludeType;

    /// <summary>
    /// One matching role in the array is enough; with no roles named, Include fails and Exclude
    /// passes.
    /// </summary>
    public readonly bool IsMatch(TacticRole role) => IncludeType.Allows(TacticRole != null && Array.IndexOf(TacticRole, role) >= 0);

    /// <summary>
    /// Follows the same rule as the range constraint: a missing array equals an empty one.
    /// </summary>
    public readonly bool Equals(TacticRoleConstraint other) =>
        IncludeType == other.IncludeType && EnumerableService.AreEqual(TacticRole ?? [], other.TacticRole ?? []);

    public override readonly bool Equals(object? other) => other is TacticRoleConstraint constraint && Equals(constraint);

    public override readonly int GetHashCode() => HashFold.Of([0, .. (TacticRole ?? []).Select(role => (int)role), (int)IncludeType]);

    public static bool operator ==(TacticRoleConstraint a, TacticRoleConstraint b) => a.Equals(b);

    public static bool operator !=(TacticRoleConstraint a, TacticRoleConstraint b) => !a.Equals(b);
}

[WireNamespace("Zorv.Logic.Data")]
public struct AdaptationConstraint : IEquatable<AdaptationConstraint>
{
    /// <summary>
    /// The empty array here and the null of a default value compare equal, so both are recognized
    /// as Empty.
    /// </summary>
    public static readonly AdaptationConstraint Empty = new() { AdaptationValues = [] };

    /// <summary>
    /// Part of equality and hash, but IsMatch does not read it: the caller has to pass the
    /// adaptation value of this stat.
    /// </summary>
    public StatType AdaptationType;
    public TerrainAdaptationStat[]? AdaptationValues;
    public IncludeType IncludeType;

    public readonly bool IsMatch(TerrainAdaptationStat value) =>
        IncludeType.Allows(AdaptationValues != null && Array.IndexOf(AdaptationValues, value) >= 0);

    public readonly bool Equals(AdaptationConstraint other) => AdaptationType == other.AdaptationType && IncludeType == other.IncludeType
        && EnumerableService.AreEqual(AdaptationValues ?? [], other.AdaptationValues ?? []);

    public override readonly bool Equals(object? other) => other is AdaptationConstraint constraint && Equals(constraint);

    public override readonly int GetHashCode() =>
        HashFold.Of([(int)AdaptationType, .. (AdaptationValues ?? []).Select(value => (int)value), (int)IncludeType]);

    public static bool operator ==(AdaptationConstraint a, AdaptationConstraint b) => a.Equals(b);

    public static bool operator !=(AdaptationConstraint a, AdaptationConstraint b) => !a.Equals(b);
}

[WireNamespace("Zorv.Logic.Data")]
public struct TagConstraint : IEquatable<TagConstraint>
{
    public static readonly TagConstraint Empty = default;

    [OmitEmpty] public List<string>? TagNames;
    public IncludeType IncludeType;

    /// <summary>
    /// Cache behind TagNameList. Once filled it is not rebuilt when TagNames changes; setting
    /// TagNameList to null makes the next read parse again.
    /// </summary>
    private List<Tag>? tagNameList;

    /// <summary>Parsed on first use; a name that is no tag is an error of the skill data.</summary>
    [Newtonsoft.Json.JsonIgnore]
    public List<Tag>? TagNameList
    {
        // Without names the result is null and nothing is cached. Enum.Parse is case-sensitive
        // here and throws on an unknown name.
        get => tagNameList ??= TagNames is { Count: > 0 } ? TagNames.ConvertAll(Enum.Parse<Tag>) : null;
        set => tagNameList = value;
    }

    /// <summary>
    /// Not readonly, since reading TagNameList may fill the cache. This is a struct, so a call on a
    /// copy or through a readonly field fills only that copy, and the names are parsed again next
    /// time.
    /// </summary>
    public bool IsMatch(List<Tag>? tags)
    {
        // Returning before TagNameList is read means an unrestricted constraint never parses its
        // names, and so cannot fail on a bad one.
        if (IncludeType == IncludeType.None)
            return true;
        var isMember = false;
        // One shared tag is enough: wanted A and B against tags B and C is a match, which Include
        // accepts and Exclude rejects. Null or empty on either side means no match.
        if (tags is { Count: > 0 } && TagNameList is { Count: > 0 } wanted)
            foreach (var tag in wanted)
                isMember |= tags.Contains(tag);
        return IncludeType.Allows(isMember);
    }

    /// <summary>Only lists already parsed take part.</summary>
    public readonly bool Equals(TagConstraint other) => IncludeType == other.IncludeType
        && (tagNameList == null || other.tagNameList == null ? tagNameList == other.tagNameList
            : tagNameList.TrueForAll(other.tagNameList.Contains));

    public override readonly bool Equals(object? other) => other is TagConstraint constraint && Equals(constraint);

    public override readonly int GetHashCode() => HashFold.Of([0, .. (tagNameList ?? []).Select(tag => (int)tag), (int)IncludeType]);

    public static bool operator ==(TagConstraint a, TagConstraint b) => a.Equals(b);

    public static bool operator !=(TagConstraint a, TagConstraint b) => !a.Equals(b);
}

[WireNamespace("Zorv.Logic.Data")]
public record struct CountConstraint
{
    public static readonly CountConstraint Empty = default;

    public int Count;
    public DiffOperatorType DiffOperator;

    /// <summary>
    /// The actual count is compared with the required one, so GreaterOrEqual with Count 2 accepts 3
    /// and rejects 1.
    /// </summary>
    public readonly bool IsMatch(int count) => DiffOperator.Holds(count, Count);
}

public enum HPRateConstraintType
{
    None,
    HPOver,
    HPUnder,
}

[WireNamespace("Zorv.Logic.Data")]
public record struct HPRateConstraint
{
    public static readonly HPRateConstraint Empty = default;

    public HPRateConstraintType ConstraintType;
    public int HPRate;

    /// <summary>
    /// Both bounds include the limit, so a rate equal to HPRate passes HPOver and HPUnder alike.
    /// HPRate is compared with RawValue and must be in the same raw units. Any value other than
    /// None and HPOver is tested as HPUnder.
    /// </summary>
    public readonly bool IsMatch(BasisPoint rate) => ConstraintType switch
    {
        HPRateConstraintType.None => true,
        HPRateConstraintType.HPOver => rate.RawValue >= HPRate,
        _ => rate.RawValue <= HPRate,
    };
}

/// <summary>
/// Has no test of its own; code that uses it must compare the fields itself.
/// </summary>
public record struct CharacterConstraint
{
    public static readonly CharacterConstraint Empty = default;

    public School School;
    public WeaponType WeaponType;
    public ObstacleCoverType CoverType;
}

/// <summary>Asks of a whole team that so many of its members come from a school or carry a weapon.</summary>
[WireNamespace("Zorv.Logic.Data")]
public record struct EchelonConstraint
{
    public static readonly EchelonConstraint Empty = default;

    /// <summary>
    /// Holds the number the team's matching members must satisfy; the two constraints after it say
    /// which members match. The counting is left to the caller.
    /// </summary>
    public CountConstraint CountConstraint;
    public SchoolConstraint SchoolConstraint;
    public WeaponConstraint WeaponConstraint;

    /// <summary>
    /// Compares all three nested constraints field by field, so any one that is set makes this
    /// false. It is derived, hence kept out of the JSON.
    /// </summary>
    [Newtonsoft.Json.JsonIgnore] public readonly bool IsEmpty => this == Empty;
}
