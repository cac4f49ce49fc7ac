/*
 * Holds the skills that a battle event can set off, with their targeting rules, and describes the
 * steps of a school's group buff. ManualSkill takes its values from a definition once, at
 * construction, and EventSkill pairs an optional ManualSkill with a target rule and forwards the
 * skill's values. GroupBuffDescription is a separate value type that either of two table rows can
 * fill, through constructors that all end in the primary one.
 */
namespace Zorv.Battles;

/// <summary>The abilities are those of the definition's highest level, whatever level was asked for.</summary>
public class ManualSkill(ManualSkillData definition)
{
    public int SkillId { get; } = definition.SkillId;
    public string GroupName { get; } = definition.GroupName;
    public ManualSkillTypes ManualSkillType { get; } = definition.ManualSkillType;
    public List<SkillAbilityValue> Abilities { get; } = SkillAbilityValue.ListOf(definition.Abilities, definition.MaxLevel);
}

public class EventSkill(ManualSkill? skill, TargetFindRule rule)
{
    public ManualSkill? Skill { get; } = skill;
    public TargetCandidateRule CandidateRule { get; } = new(rule.EssentialCandidate, rule.OptionalCandidate);
    public TargetFindRule TargetRule { get; } = rule;

    /// <summary>
    /// Without a skill this is null, while SkillId falls back to 0 and GroupName to empty text, so
    /// callers have to check this one.
    /// </summary>
    public List<SkillAbilityValue>? Abilities => Skill?.Abilities;
    public int SkillId => Skill?.SkillId ?? 0;
    public string GroupName => Skill?.GroupName ?? "";
    public TargetSortRule SortRule => TargetRule.Sort;
}

/// <summary>One step of a school's buff: so many students, so much effect.</summary>
public readonly struct GroupBuffDescription(long originBuffId, School school, uint localizeId, int studentCount, BasisPoint amount)
    : IEquatable<GroupBuffDescription>
{
    /// <summary>
    /// With no amount given, the step gets BasisPoint.One, the same value that damage modifiers
    /// return when they change nothing.
    /// </summary>
    public GroupBuffDescription(WeekDungeonGroupBuffExcel row, int studentCount) : this(row, studentCount, BasisPoint.One)
    {
    }

    public GroupBuffDescription(WeekDungeonGroupBuffExcel row, int studentCount, BasisPoint amount)
        : this(row.WeekDungeonBuffId, row.School, row.FormationLocalizeEtcId, studentCount, amount)
    {
    }

    public GroupBuffDescription(ConquestGroupBuffExcel row, int schoolIndex, int studentCount)
        : this(row, schoolIndex, studentCount, BasisPoint.One)
    {
    }

    /// <summary>
    /// A row lists several schools and schoolIndex picks one, so a description covers a single
    /// school of the row.
    /// </summary>
    public GroupBuffDescription(ConquestGroupBuffExcel row, int schoolIndex, int studentCount, BasisPoint amount)
        : this(row.ConquestBuffId, row.School(schoolIndex), row.RecommandLocalizeEtcId, studentCount, amount)
    {
    }

    public long OriginBuffId { get; } = originBuffId;
    public School School { get; } = school;
    public uint LocalizeId { get; } = localizeId;
    public int StudentCount { get; } = studentCount;
    public BasisPoint Amount { get; } = amount;

    /// <summary>
    /// Amount is left out, so two steps that differ only in amount are equal and a set would keep
    /// just one.
    /// </summary>
    public bool Equals(GroupBuffDescription other) =>
        OriginBuffId == other.OriginBuffId && School == other.School && LocalizeId == other.LocalizeId
        && StudentCount == other.StudentCount;

    public override bool Equals(object? other) => other is GroupBuffDescription description && Equals(description);

    /// <summary>
    /// OriginBuffId is missing from the hash, which is allowed: steps that differ only there
    /// collide and Equals tells them apart. The unchecked cast lets large ids wrap instead of
    /// throwing.
    /// </summary>
    public override int GetHashCode() => HashFold.Of((int)School, unchecked((int)LocalizeId), StudentCount);

    public static bool operator ==(GroupBuffDescription a, GroupBuffDescription b) => a.Equals(b);

    public static bool operator !=(GroupBuffDescription a, GroupBuffDescription b) => !a.Equals(b);
}
