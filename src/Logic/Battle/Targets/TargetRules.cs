/*
 * Describes which targets a skill may pick, in what order and how many. The essential, optional
 * and sort rules are plain structs read from data, and TargetFindRule bundles the three.
 * TargetCandidateRule merges the essential and optional parts once into the form that the finder
 * asks for every candidate. Zero values mostly stand for "not asked", but a count of zero means
 * that nothing is picked.
 */
namespace Zorv.Battles;

/// <summary>
/// Self 2, Ally_Except_Self 4, Enemy 8 and Neutral 16 are the single bits, and the other named
/// values combine them: Ally is 2 + 4 = 6. All_Except_Self is 4 + 8 = 12 and so holds no Neutral
/// bit. A side fits when its bits overlap with those asked for, so the values must stay as they
/// are.
/// </summary>
[Flags]
public enum TargetSideId
{
    None = 0,
    Self = 2,
    Ally_Except_Self = 4,
    Ally = 6,
    Enemy = 8,
    Self_or_Enemy = 10,
    All_Except_Self = 12,
    Ally_or_Enemy = 14,
    Neutral = 16,
    Self_or_Neutral = 18,
    Ally_or_Neutral = 22,
    Enemy_or_Neutral = 24,
    ALL = int.MaxValue,
}

/// <summary>
/// Target aims at entities, Position at a point that needs none.
/// </summary>
public enum TargetingType
{
    None,
    Target,
    Position,
}

/// <summary>
/// Values combine: Character with Obstacle is 3. TSS is a bit of its own, so asking for Character
/// doesn't bring it in.
/// </summary>
[Flags]
public enum TargetEntityType
{
    None = 0,
    Character = 1,
    Obstacle = 2,
    TSS = 4,
    Supporter = 8,
}

/// <summary>
/// None and Alive both let only the living through the finder's life check, but they aren't the
/// same: EntityTargetContainer gives up a dead main target under None and holds on to it under
/// Alive.
/// </summary>
[Flags]
public enum AliveState
{
    None = 0,
    Alive = 1,
    Dying = 2,
    AliveOrDying = 3,
    Dead = 4,
    AliveOrDead = 5,
    DeadOrDying = 6,
    All = -1,
}

/// <summary>
/// Plain values, not flags; None asks nothing about cover.
/// </summary>
public enum CoverState
{
    None,
    NotCovered,
    Covered,
}

public enum TargetSortCriteria
{
    None,
    CurrentHP,
    MaxHP,
    HPRate,
    Distance,
    AttackPower,
    DefensePower,
    BuffCount,
    DebuffCount,
    CrowdControlCount,
    LogicEffectTemplateCount,
    Stat,
    All,
}

public enum TargetSortOrder
{
    None,
    Highest,
    Lowest,
    Random,
}

/// <summary>What may be picked. Read from skill data: a rule written without `MaxTargetCount` picks nothing.</summary>
[WireNamespace("Zorv.Logic.Data")]
public struct EssentialCandidateRule : IEquatable<EssentialCandidateRule>
{
    public static readonly EssentialCandidateRule Default =
        new()
        {
            TargetSide = TargetSideId.Enemy,
            TargetingType = TargetingType.Target,
            ApplyEntityType = TargetEntityType.Character,
            MaxTargetCount = 1
        };
    /// <summary>
    /// Its count is 0, so a search with it picks nothing.
    /// </summary>
    public static readonly EssentialCandidateRule Empty = default;

    public TargetSideId TargetSide;
    public TargetingType TargetingType;
    public TargetEntityType ApplyEntityType;
    /// <summary>-1 for no limit.</summary>
    public int MaxTargetCount;

    /// <summary>
    /// Goes through Equals, so a rule that sets nothing but MaxTargetCount still counts as Empty
    /// and is not valid.
    /// </summary>
    public readonly bool IsValid => this != Empty;

    /// <summary>The count takes no part.</summary>
    public readonly bool Equals(EssentialCandidateRule other) =>
        TargetSide == other.TargetSide && TargetingType == other.TargetingType && ApplyEntityType == other.ApplyEntityType;

    public override readonly bool Equals(object? other) => other is EssentialCandidateRule rule && Equals(rule);

    /// <summary>
    /// Must cover the same fields as Equals. Two rules that differ only in counts of 1 and 5 are
    /// equal and have to share a hash.
    /// </summary>
    public override readonly int GetHashCode() => HashFold.Of((int)TargetSide, (int)TargetingType, (int)ApplyEntityType);

    public static bool operator ==(EssentialCandidateRule a, EssentialCandidateRule b) => a.Equals(b);

    public static bool operator !=(EssentialCandidateRule a, EssentialCandidateRule b) => !a.Equals(b);
}

/// <summary>Further filters on candidates.</summary>
[WireNamespace("Zorv.Logic.Data")]
public record struct OptionalCandidateRule
{
    /// <summary>
    /// Only these two constraints are given their Empty value by hand; the others keep their zero
    /// value.
    /// </summary>
    public static readonly OptionalCandidateRule Default = new()
    {
        AdaptationConstraint = AdaptationConstraint.Empty,
        BulletConstraint = BulletConstraint.Empty,
    };

    public AliveState AliveState;
    public SchoolConstraint SchoolConstraint;
    public WeaponConstraint WeaponConstraint;
    public SquadTypeConstraint SquadTypeConstraint;
    public AdaptationConstraint AdaptationConstraint;
    public BulletConstraint BulletConstraint;
    public TacticRangeConstraint TacticRangeConstraint;
    public TagConstraint TagConstraint;
    public CoverState CoverState;
    public HPRateConstraint HPRateConstraint;
    public TacticRoleConstraint TacticRoleConstraint;

    /// <summary>
    /// Follows the .NET ShouldSerialize naming convention, by which a serializer leaves the member
    /// out when this returns false. The name has to change along with the field's.
    /// </summary>
    public readonly bool ShouldSerializeTacticRangeConstraint() => TacticRangeConstraint != TacticRangeConstraint.Empty;

    public readonly bool ShouldSerializeTacticRoleConstraint() => TacticRoleConstraint != TacticRoleConstraint.Empty;
}

/// <summary>Both rules as the target finder reads them, with the constraints that ask something marked beforehand.</summary>
public sealed record TargetCandidateRule
{
    private const int Unlimited = -1;

    /// <summary>
    /// A count of 0 makes FindTargets return null at once, and a side of None makes IsValid false.
    /// </summary>
    public static readonly TargetCandidateRule Invalid = new(0);

    /// <summary>
    /// Not readonly, because member calls on a readonly struct field can work on a copy and lose
    /// what they store.
    /// </summary>
    private TagConstraint tagConstraint;

    public TargetCandidateRule(EssentialCandidateRule essential, OptionalCandidateRule optional)
    {
        TargetingType = essential.TargetingType;
        ApplyEntityType = essential.ApplyEntityType;
        TargetSide = essential.TargetSide;
        // With int.MaxValue the finder's comparison with the number of candidates never cuts
        // anything. Other counts pass unchanged: 0 stays 0 and 3 stays 3.
        MaxCount = essential.MaxTargetCount == Unlimited ? int.MaxValue : essential.MaxTargetCount;
        AliveState = optional.AliveState;
        SchoolConstraint = optional.SchoolConstraint;
        WeaponConstraint = optional.WeaponConstraint;
        SquadTypeConstraint = optional.SquadTypeConstraint;
        AdaptationConstraint = optional.AdaptationConstraint;
        BulletConstraint = optional.BulletConstraint;
        TacticRangeConstraint = optional.TacticRangeConstraint;
        tagConstraint = optional.TagConstraint;
        // The value is discarded; the getter is run on this field now, ahead of the first
        // MatchesTags.
        _ = tagConstraint.TagNameList;
        HPRateConstraint = optional.HPRateConstraint;
        TacticRoleConstraint = optional.TacticRoleConstraint;
        CoverState = optional.CoverState;
        // Worked out once, so that the finder can skip ArePropertiesMatch for rules without such
        // constraints. A constraint checked there has to be listed here too, or it is passed over
        // when it is the only one set. Life state, cover and hit point rate are left out because
        // IsMatch asks them itself.
        AsksProperties = SchoolConstraint != SchoolConstraint.Empty || WeaponConstraint != WeaponConstraint.Empty
            || SquadTypeConstraint != SquadTypeConstraint.Empty
            || AdaptationConstraint != AdaptationConstraint.Empty || BulletConstraint != BulletConstraint.Empty
            || TacticRangeConstraint != TacticRangeConstraint.Empty
            || tagConstraint != TagConstraint.Empty || TacticRoleConstraint != TacticRoleConstraint.Empty;
    }

    /// <summary>
    /// Runs the record's copy constructor, then replaces the side. AsksProperties is copied and
    /// stays right, as it doesn't depend on the side.
    /// </summary>
    public TargetCandidateRule(TargetCandidateRule rule, TargetSideId targetSideOverride) : this(rule) => TargetSide = targetSideOverride;

    /// <summary>
    /// Side, entity kinds and targeting type stay at None, so the result is not valid and needs no
    /// search.
    /// </summary>
    public TargetCandidateRule(int maxCount)
        : this(new EssentialCandidateRule { MaxTargetCount = maxCount }, OptionalCandidateRule.Default) => MaxCount = maxCount;

    public TargetingType TargetingType { get; }
    public TargetEntityType ApplyEntityType { get; }
    public int MaxCount { get; private init; }
    public TargetSideId TargetSide { get; private init; }
    public AliveState AliveState { get; }
    public SchoolConstraint SchoolConstraint { get; }
    public WeaponConstraint WeaponConstraint { get; }
    public SquadTypeConstraint SquadTypeConstraint { get; }
    public AdaptationConstraint AdaptationConstraint { get; }
    public BulletConstraint BulletConstraint { get; }
    public TacticRangeConstraint TacticRangeConstraint { get; }
    public TagConstraint TagConstraint => tagConstraint;
    public HPRateConstraint HPRateConstraint { get; }
    public TacticRoleConstraint TacticRoleConstraint { get; }
    public CoverState CoverState { get; }

    /// <summary>Whether anything is asked about what a candidate is, rather than how it fares.</summary>
    public bool AsksProperties { get; }

    /// <summary>
    /// Looks at the side alone, unlike EssentialCandidateRule, where an entity kind or targeting
    /// type is enough.
    /// </summary>
    public bool IsValid => TargetSide != TargetSideId.None;

    public bool NeedSearchTarget => TargetingType == TargetingType.Target;

    public bool MatchesTags(List<Tag>? tags) => tagConstraint.IsMatch(tags);
}

/// <summary>In which order candidates are taken.</summary>
[WireNamespace("Zorv.Logic.Data")]
public struct TargetSortRule : IEquatable<TargetSortRule>
{
    /// <summary>
    /// FindTargets compares with this to decide whether to sort at all.
    /// </summary>
    public static readonly TargetSortRule Empty = default;

    public TargetSortCriteria SortCriteria;
    public StatType SortStat;
    /// <summary>For `LogicEffectTemplateCount`: template ids, separated by commas.</summary>
    public string? SortParameter;
    public TargetSortOrder OrderBy;

    /// <summary>
    /// Looks only at the criteria. A rule with Random order and criteria None is not valid here,
    /// yet it differs from Empty, so FindTargets still reorders by it.
    /// </summary>
    public readonly bool IsValid => SortCriteria != TargetSortCriteria.None;

    public readonly bool RandomTargetSelect => OrderBy == TargetSortOrder.Random;

    /// <summary>
    /// SortParameter takes no part, so two rules that count different template ids compare as
    /// equal. GetHashCode covers the same three fields and has to follow any change.
    /// </summary>
    public readonly bool Equals(TargetSortRule other) =>
        SortCriteria == other.SortCriteria && OrderBy == other.OrderBy && SortStat == other.SortStat;

    public override readonly bool Equals(object? other) => other is TargetSortRule rule && Equals(rule);

    public override readonly int GetHashCode() => HashFold.Of((int)SortCriteria, (int)OrderBy, (int)SortStat);

    public static bool operator ==(TargetSortRule a, TargetSortRule b) => a.Equals(b);

    public static bool operator !=(TargetSortRule a, TargetSortRule b) => !a.Equals(b);
}

/// <summary>
/// Its generated equality uses the Equals of its parts, so MaxTargetCount and SortParameter don't
/// count here either.
/// </summary>
[WireNamespace("Zorv.Logic.Data")]
public record struct TargetFindRule
{
    /// <summary>
    /// Built from OptionalCandidateRule.Default and not from a zeroed struct, so use this value and
    /// not default for an empty rule.
    /// </summary>
    public static readonly TargetFindRule Empty = new(TargetSortRule.Empty, EssentialCandidateRule.Empty, OptionalCandidateRule.Default);

    public TargetSortRule Sort;
    public EssentialCandidateRule EssentialCandidate;
    public OptionalCandidateRule OptionalCandidate;

    public TargetFindRule(TargetSortRule sort, EssentialCandidateRule essential, OptionalCandidateRule optional)
    {
        Sort = sort;
        EssentialCandidate = essential;
        OptionalCandidate = optional;
    }
}
