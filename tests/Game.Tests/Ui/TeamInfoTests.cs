/*
 * Checks numbers that team popups promise against the tables and account they come from. The
 * constructor loads the sample battle tables and fills a team, and both tests read them through
 * static services. Dispose therefore has to reset that shared state for the tests that follow.
 */
using Zorv.Engine.Testing;
using SampleBattle = Zorv.ContentBuilder.SampleBattle;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class TeamInfoTests : ScreenTest
{
    public TeamInfoTests()
    {
        SampleBattle.LoadTables();
        SampleAccount.FillTeam();
    }

    public override void Dispose()
    {
        // Account and tables outlive this instance, so both are reset before the base class cleans
        // up.
        ZorvAccount.Instance.Initialize();
        DataManager.Initialize();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void Supporters_add_a_share_of_their_values_and_two_who_add_the_same_are_summed()
    {
        CharacterObject[] supporters = [.. ZorvAccount.Instance.CharacterInventory.All.Where(static who =>
            who.SquadType == SquadType.Support).Take(2)];
        Assert.Equal(2, supporters.Length);
        var (attack, sum) = UIFormation_SupportInfoPopup.Sums(supporters).Single(static row => row.Stat == StatType.AttackPower);
        // Each supporter adds a tenth of the attack value. The tolerance of 2 leaves room for
        // rounding each share separately.
        Assert.Equal(supporters.Sum(static who => who.CurrentStatValue(StatType.AttackPower) / 10), sum, 2.0);
        Assert.All(UIFormation_SupportInfoPopup.Sums([]), static row => Assert.Equal(0, row.Value));
        Assert.NotEqual(StatType.None, attack);
    }

    /// <summary>Each step that a popup shows for members of some schools asks for no more students than these have.</summary>
    [Fact]
    public void Favoured_schools_promise_what_their_students_reach()
    {
        var buffs = SkillService.GetWeekDungeonGroupBuffs(33001)!;
        // Compares the whole sequence, so a missing, extra or reordered step fails.
        Assert.Equal([500, 1000], buffs.Where(static buff => buff.School == School.Brightwater)
            .Select(static buff => buff.Amount.RawValue));
        Assert.Equal(2, buffs.Select(static buff => buff.School).Distinct().Count());
        Assert.Empty(SkillService.GetWeekDungeonGroupBuffs(34001)!);

        var rows = DataManager.Need<CharacterData>();
        // Counts the released students of each school. A school without any has no key, so looking
        // it up below throws and fails the test too.
        var students = rows.GetCharacterIdsByStudentAndReleaseFilter().CountBy(id => rows.GetCharacterData(id).School).ToDictionary();
        foreach (var stage in DataManager.GetTable<WeekDungeonExcelTable>().Rows())
            Assert.All(SkillService.GetWeekDungeonGroupBuffs(stage.StageId)!,
                buff => Assert.InRange(buff.StudentCount, 1, students[buff.School]));
        foreach (var unit in DataManager.GetTable<ConquestUnitExcelTable>().Rows())
            if (SkillService.GetConquestBattleBuffs(unit.Id) is [{ Count: > 0 }, ..] schools)
                Assert.InRange(schools[0].Max(static buff => buff.StudentCount), 1, schools.Sum(levels => students[levels[0].School]));
        foreach (var row in DataManager.GetTable<ConquestGroupBonusExcelTable>().Rows())
        {
            var bonus = new ConquestGroupBonusExcelData(row);
            Assert.InRange(bonus.BonusElements[0].BonusCharacterCountAndPercentages.Max(static step => step.StudentCount),
                1, bonus.Schools.Sum(school => students[school]));
        }
    }
}
