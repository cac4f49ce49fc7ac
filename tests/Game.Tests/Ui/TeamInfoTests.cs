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
        Assert.Equal(supporters.Sum(static who => who.CurrentStatValue(StatType.AttackPower) / 10), sum, 2.0);
        Assert.All(UIFormation_SupportInfoPopup.Sums([]), static row => Assert.Equal(0, row.Value));
        Assert.NotEqual(StatType.None, attack);
    }

    [Fact]
    public void Each_school_of_a_chase_has_a_value_for_every_number_of_members()
    {
        var buffs = SkillService.GetWeekDungeonGroupBuffs(33001)!;
        Assert.Equal([500, 1000, 1500, 2000, 2500, 3000], buffs.Where(static buff => buff.School == School.Brightwater)
            .Select(static buff => buff.Amount.RawValue));
        Assert.Equal(2, buffs.Select(static buff => buff.School).Distinct().Count());
        Assert.Empty(SkillService.GetWeekDungeonGroupBuffs(34001)!);
    }
}
