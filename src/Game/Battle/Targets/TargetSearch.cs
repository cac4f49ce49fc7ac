namespace Zorv.Battles;

/// One question to a target finder. Ranges are centimetres, angles degrees.
public readonly record struct TargetSearch(TargetCandidateRule Candidate, TargetSortRule Sort)
{
    /// The centre of the search; without one, the searching entity.
    public Vec2? TargetPosition { get; init; }
    public long Range { get; init; } = long.MaxValue;
    public long Angle { get; init; }
    /// Zero for the entity's own facing.
    public Vec2 Direction { get; init; }
    public long MinRange { get; init; }
    public SkillSlot SkillSlot { get; init; }
    public bool ApplyMaxCount { get; init; } = true;
    public bool CheckConfusion { get; init; }
    public bool OnlyVisible { get; init; }
    /// Puts first whom his side has set up to draw fire.
    public bool CheckConcentratedTarget { get; init; }
    /// Characters before obstacles, and nobody else.
    public bool IsCharacterFirst { get; init; }
    /// Comes first in the result when it is a candidate.
    public BattleEntity? MustInclude { get; init; }
    public bool KeepMustIncludeOutOfRange { get; init; }
}
