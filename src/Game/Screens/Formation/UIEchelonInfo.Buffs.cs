namespace Zorv.Ui;

public sealed partial class UIEchelonInfo
{
    /// <summary>How many members of each favoured school stand in the team; null where schools don't count.</summary>
    public Dictionary<School, int>? GetGroupBuffAppliedStudents(bool activeBuffOn)
    {
        if (!$"{FromUI}".StartsWith("WeekDungeon", StringComparison.Ordinal) || DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(StageId) is not { } rows)
            return null;
        var schools = rows.Select(static row => row.School).ToHashSet();
        var most = (int)ConstData.CombatData.MaxGroupBuffLevel;
        var counts = new Dictionary<School, int>();
        foreach (var position in AllPositions)
        {
            var counted = position.Occupant is { } who && schools.Contains(who.School);
            if (activeBuffOn)
                position.ActiveBuffOnObject(counted);
            if (counted)
                counts[position.Occupant!.School] = Math.Min(most, counts.GetValueOrDefault(position.Occupant.School) + 1);
        }
        return counts;
    }
}
