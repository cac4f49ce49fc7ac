/*
 * Turns the abilities of a skill from data into values for one level, and holds the small structs
 * that describe areas and their hits. ListOf is the way in for whole lists: it calls
 * ToSkillAbilityValue on each entry, whose override picks the value type, and the base constructor
 * looks up the effects by group id and level.
 */
namespace Zorv.Battles;

/// <summary>A bundle of effects that a hit applies, if its conditions hold.</summary>
[WireNamespace("Zorv.Logic.Data")]
public abstract class LevelSkillAbilityData
{
    public int StartDelay;
    public List<string>? LogicEffectGroupIds;
    [OmitEmpty] public List<AbilityModifierData>? Modifiers;

    public abstract SkillAbilityValue ToSkillAbilityValue(int level);
}

public sealed class LevelOneTimeAbilityData : LevelSkillAbilityData
{
    public override SkillAbilityValue ToSkillAbilityValue(int level) => new OneTimeAbilityValue(this, level);
}

public sealed class LevelDotAbilityData : LevelSkillAbilityData
{
    public int TotalCount;
    public int Interval;

    public override SkillAbilityValue ToSkillAbilityValue(int level) => new DotAbilityValue(this, level);
}

public class SkillAbilityValue(LevelSkillAbilityData data, int level)
{
    public int StartDelay { get; } = data.StartDelay;
    /// <summary>Groups without a definition are left out.</summary>
    public List<LogicEffectValue> LogicEffectValues { get; } =
        [.. (data.LogicEffectGroupIds ?? []).Select(id => LogicEffectFactory.CreateLogicEffectValue(id, level)).OfType<LogicEffectValue>()];
    /// <summary>
    /// Null stands for both a missing and an empty list, so a reader needs just the null test to
    /// learn whether there are modifiers.
    /// </summary>
    public List<AbilityModifier>? Modifiers { get; } = data.Modifiers is { Count: > 0 } modifiers
        ? modifiers.ConvertAll(modifier => modifier.ToAbilityModifier()) : null;

    /// <summary>
    /// A missing list gives an empty one and null entries are skipped, so callers get a list
    /// without nulls, in the order of the data.
    /// </summary>
    public static List<SkillAbilityValue> ListOf(List<LevelSkillAbilityData>? abilities, int level) =>
        [.. (abilities ?? []).Where(ability => ability != null).Select(ability => ability.ToSkillAbilityValue(level))];
}

public sealed class OneTimeAbilityValue(LevelSkillAbilityData data, int level) : SkillAbilityValue(data, level);

/// <summary>
/// Takes the derived data type, since TotalCount and Interval don't exist on the base.
/// </summary>
public sealed class DotAbilityValue(LevelDotAbilityData data, int level) : SkillAbilityValue(data, level)
{
    public int TotalCount { get; } = data.TotalCount;
    public int Interval { get; } = data.Interval;
}

public enum AreaTransformTypes
{
    None,
    RadiusIncrement,
    RadiusDecrement,
    ObbCenterIncrement,
    ObbCenterDecrement,
    FanClockWise,
    FanCounterClockWise,
    FanClockwiseRound,
    FanCounterClockwiseRound,
}

/// <summary>How an area's shape changes from hit to hit.</summary>
[WireNamespace("Zorv.Logic.Data")]
public record struct AreaCollisionProperty
{
    public static readonly AreaCollisionProperty Empty = default;

    public AreaTransformTypes TransformType;
    public int TransformCount;

    /// <summary>
    /// Both parts are needed: RadiusIncrement with a count of 0 is not valid, nor is None with a
    /// count of 3. Empty fails on both, which relies on None being the enum's zero.
    /// </summary>
    public static bool IsValid(AreaCollisionProperty property) =>
        property.TransformType != AreaTransformTypes.None && property.TransformCount != 0;
}

public record struct AreaHitIntervalProperty
{
    public int StartDelay;
    public int Count;
    public int Interval;
}
