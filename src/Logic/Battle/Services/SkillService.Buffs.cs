/*
 * Builds the lists of school buffs from the week dungeon and conquest tables. For each level, the
 * listing methods look up the skill of the row's group and take the amount from
 * GetLogicEffectAmount; levels without such a skill are left out. GetAppliedBuffs instead
 * describes what a given group of players has earned. For week dungeons, null means that no rows
 * were available, while an empty list means that no row led to a buff.
 */
namespace Zorv.Battles;

// The buffs that a team gets for members of one school, as the formation screens list them.
public static partial class SkillService
{
    private const int ConquestBuffLevels = 6;

    public static IList<GroupBuffDescription>? GetWeekDungeonGroupBuffs(long stageId) =>
        Describe(DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(stageId));

    public static IList<GroupBuffDescription>? GetWeekDungeonGroupBuffs(WeekDungeonType weekDungeonType) =>
        Describe(DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(weekDungeonType));

    private static List<GroupBuffDescription>? Describe(IEnumerable<WeekDungeonGroupBuffExcel>? rows)
    {
        if (rows is null)
            return null;
        var buffs = new List<GroupBuffDescription>();
        // Grouped by row with levels rising from 1, so the list holds all levels of one buff
        // before the next begins.
        foreach (var row in rows)
            for (var level = 1; level <= ConstData.CombatData.MaxGroupBuffLevel; level++)
                if (NewSkillDataRepository.Instance.FindManual(row.SkillGroupId, level) is ManualSkillData manual)
                    buffs.Add(new GroupBuffDescription(row, level, GetLogicEffectAmount(manual, level)));
        return buffs;
    }

    /// <summary>One list for each school of the unit's buff; at least one.</summary>
    public static List<IList<GroupBuffDescription>> GetConquestBattleBuffs(long unitId)
    {
        var schools = new List<IList<GroupBuffDescription>>();
        if (DataManager.Need<ConquestData>().TryGetConquestGroupBuffByConquestUnit(unitId, out var row))
            for (var school = 0; school < row.SchoolLength; school++)
            {
                // Every school reads the same skill group, so the lists differ only in the school
                // index they carry.
                var buffs = new List<GroupBuffDescription>();
                for (var level = 1; level <= ConquestBuffLevels; level++)
                    if (NewSkillDataRepository.Instance.FindManual(row.SkillGroupId, level) is ManualSkillData manual)
                        buffs.Add(new GroupBuffDescription(row, school, level, GetLogicEffectAmount(manual, level)));
                schools.Add(buffs);
            }
        // Lets a caller read the first list even for a unit without a buff.
        if (schools.Count == 0)
            schools.Add([]);
        return schools;
    }

    public static IList<GroupBuffDescription>? GetAppliedBuffs(PlayerGroup playerGroup, int stageId)
    {
        if (DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(stageId) is not IEnumerable<WeekDungeonGroupBuffExcel> rows)
            return null;
        var buffs = new List<GroupBuffDescription>();
        // Schools with no member in the group are skipped; for the others the head count goes into
        // the description.
        foreach (var row in rows)
            if (playerGroup.GetSchoolCount(row.School) is var count and not 0)
                buffs.Add(new GroupBuffDescription(row, count));
        return buffs;
    }

    /// <summary>
    /// Looks only at the first effect group of the first ability, and only if it is a stat change;
    /// anything else, null data included, gives zero. A base amount takes precedence: base 0 with
    /// coefficient 1500 gives 1500, base 200 gives 200.
    /// </summary>
    public static BasisPoint GetLogicEffectAmount(ManualSkillData? data, int level)
    {
        if (data?.Abilities is not [{ LogicEffectGroupIds: [var groupId, ..] }, ..]
            || LogicEffectDataRepository.Instance.Find((groupId, level)) is not StatChangeEffectData change)
            return BasisPoint.Zero;
        return new BasisPoint(change.BaseAmount != 0 ? change.BaseAmount : change.TargetCoefficientAmount);
    }
}
