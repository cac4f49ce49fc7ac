/*
 * Counts the team members whose school is favoured where the team is headed, and marks them on
 * their places. The favoured schools come from FromUI and StageId: conquest takes them from the
 * tile's buff row, week dungeons from their own table, and other origins give null.
 * CountBuffedSchools also takes any list of members, so a team can be counted without standing on
 * the screen.
 */
namespace Zorv.Screens;

public sealed partial class UIEchelonInfo
{
    /// <summary>How many members of each favoured school stand in the team; null where schools don't count.</summary>
    public Dictionary<School, int>? GetGroupBuffAppliedStudents(bool activeBuffOn)
    {
        var counts = CountBuffedSchools(AllPositions.Select(static position => position.Occupant).OfType<CharacterObject>());
        // With activeBuffOn false the counts are returned and the marks stay as they are.
        if (activeBuffOn && counts != null)
            SetSelectBuffCharacter(who => counts.ContainsKey(who.School));
        return counts;
    }

    /// <summary>Marks the members that the place favours.</summary>
    public void SetSelectBuffCharacter(Predicate<CharacterObject> isFavoured)
    {
        // Each place is set to on or off, so marks of an earlier choice vanish and empty places
        // get none.
        foreach (var position in AllPositions)
            position.ActiveBuffOnObject(position.Occupant is CharacterObject who && isFavoured(who));
    }

    public Dictionary<School, int>? CountBuffedSchools(IEnumerable<CharacterObject> members)
    {
        if (BuffedSchools is not HashSet<School> schools)
            return null;
        var most = (int)ConstData.CombatData.MaxGroupBuffLevel;
        var counts = new Dictionary<School, int>();
        // Counts stop at the highest buff level. If that were 3, four members of one school would
        // count 1, 2, 3, 3. Schools without a member get no entry.
        foreach (var member in members)
            if (schools.Contains(member.School))
                counts[member.School] = Math.Min(most, counts.GetValueOrDefault(member.School) + 1);
        return counts;
    }

    /// <summary>
    /// Null means that schools don't count here, while an empty set would give an empty dictionary.
    /// The week dungeons are recognised by the beginning of the enum value's name, so renaming such
    /// a value changes the result.
    /// </summary>
    private HashSet<School>? BuffedSchools => FromUI == UIFormation.From.Conquest ? ConquestBuff?.GetSchoolArray().ToHashSet()
        : $"{FromUI}".StartsWith("WeekDungeon", StringComparison.Ordinal)
        ? DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(StageId)?.Select(static row => row.School).ToHashSet() : null;

    /// <summary>What the enemy of a tile grants to some schools; null for nothing.</summary>
    public ConquestGroupBuffExcel? ConquestBuff => FromUI == UIFormation.From.Conquest
        && DataManager.Need<ConquestData>().TryGetConquestGroupBuffByConquestUnit(StageId, out var row) ? row : null;
}
