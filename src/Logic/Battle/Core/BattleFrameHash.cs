namespace Zorv.Battles;

/// <summary>The state of a battle after one frame as five sums, so that two runs can be compared and a difference names its area.</summary>
public readonly record struct BattleFrameHash(int Frame, ulong Battle, ulong Characters, ulong Entities, ulong Sides, ulong Waiting)
{
    /// <summary>The areas in which the two differ, none when they are equal.</summary>
    public string DifferenceTo(BattleFrameHash other)
    {
        var areas = new List<string>();
        if (Frame != other.Frame)
            areas.Add($"frame ({Frame} and {other.Frame})");
        if (Battle != other.Battle)
            areas.Add("battle");
        if (Characters != other.Characters)
            areas.Add("characters");
        if (Entities != other.Entities)
            areas.Add("other entities");
        if (Sides != other.Sides)
            areas.Add("sides");
        if (Waiting != other.Waiting)
            areas.Add("waiting effects, spawns and routines");
        return string.Join(", ", areas);
    }
}
