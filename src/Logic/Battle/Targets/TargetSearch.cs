namespace Zorv.Battles;

/// <summary>One question to a target finder. Ranges are centimetres, angles degrees.</summary>
public readonly record struct TargetSearch(TargetCandidateRule Candidate, TargetSortRule Sort)
{
    /// <summary>The centre of the search; without one, the searching entity.</summary>
    public Vec2? TargetPosition { get; init; }
    public long Range { get; init; } = long.MaxValue;
    public long Angle { get; init; }
    /// <summary>Zero for the entity's own facing.</summary>
    public Vec2 Direction { get; init; }
    public long MinRange { get; init; }
    public SkillSlot SkillSlot { get; init; }
    public bool ApplyMaxCount { get; init; } = true;
    public bool CheckConfusion { get; init; }
    public bool OnlyVisible { get; init; }
    /// <summary>Puts first the character that his side has set up to draw fire.</summary>
    public bool CheckConcentratedTarget { get; init; }
    /// <summary>Characters before obstacles, and nothing else.</summary>
    public bool IsCharacterFirst { get; init; }
    /// <summary>Comes first in the result when it is a candidate.</summary>
    public BattleEntity? MustInclude { get; init; }
    public bool KeepMustIncludeOutOfRange { get; init; }
    /// <summary>For a random order; without one, the battle's own, whose draws are part of the battle.</summary>
    public IPseudoRandomService? Random { get; init; }
}
