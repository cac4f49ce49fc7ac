/*
 * Checks the small records a battle leaves behind: entity ids, the kill log, number sums, cost
 * snapshots, side mappings, commands and frame hashes. Each test builds its own record, feeds it a
 * few values and compares the result whole, so the tests share only the two character ids. Where a
 * record is saved, the test also sends it through JsonService and back, which ties down both the
 * JSON text and the equality of the record.
 */
namespace Zorv.Game.Tests.Battles;

public class BattleRecordTests
{
    private static readonly EntityId First = new(BattleEntityType.Character, 1);
    private static readonly EntityId Second = new(BattleEntityType.Character, 2);

    [Fact]
    public void Ids_carry_kind_and_number()
    {
        // The kind sits in the top byte and the number below it. The 0x01 in the top byte of the
        // number given here is therefore dropped, leaving 2, and the text shows 80000002.
        var item = new EntityId(BattleEntityType.BattleItem, 0x01000002);
        Assert.Equal((BattleEntityType.BattleItem, 2, "80000002"), (item.EntityType, item.InstanceId, item.ToString()));
        Assert.Equal(item, EntityId.Parse("80000002"));
        // Only a signed comparison puts 0x80000002 below 0x01000001, so battle items sort before
        // characters.
        Assert.True(item < First);
        Assert.False(EntityId.TryParse("one", out _));
        Assert.Equal("""{"uniqueId":16777217}""", JsonService.SerializePlainObject(First));
        Assert.Equal(First, JsonService.DeserializePlainObject<EntityId>("""{"uniqueId":16777217}"""));
    }

    [Fact]
    public void Ids_are_numbered_within_their_kind()
    {
        var provider = new BattleEntityIdProvider();
        // Each kind has its own counter starting at 1: the supporter asked for in between gets 1,
        // and the next character still gets 2.
        Assert.Equal([First, new EntityId(BattleEntityType.Supporter, 1), Second],
            [provider.NextId(BattleEntityType.Character), provider.NextId(BattleEntityType.Supporter),
                provider.NextId(BattleEntityType.Character)]);
    }

    [Fact]
    public void Who_dies_twice_is_in_the_log_twice()
    {
        var kills = new KillLogCollection { { 10, First }, { 20, Second }, { 90, First } };
        var text = JsonService.SerializePlainObject(kills);
        // The victim's id is the JSON key and the frame its value, so a key may repeat. Reading
        // this into an ordinary dictionary would lose frame 10.
        Assert.Equal("""{"16777217":10,"16777218":20,"16777217":90}""", text);
        Assert.Equal(kills, JsonService.DeserializePlainObject<KillLogCollection>(text));
    }

    [Fact]
    public void Amounts_keep_their_extremes()
    {
        var log = new BattleNumericLog(BattleEntityType.Character, BattleLogCategory.Damage, BattleLogSourceType.Ex);
        log.Add(100, 80, false, 0);
        log.Add(300, 50, true, 20000);
        Assert.Equal((400L, 130L, 2L, 1L, 20000L),
            (log.CalculatedSum, log.AppliedSum, log.Count, log.CriticalCount, log.CriticalMultiplierMax));
        // Minimum and maximum are kept apart for both amounts: the second hit has the larger
        // calculated amount, 300, but the smaller applied one, 50.
        Assert.Equal((100L, 300L, 50L, 80L), (log.CalculatedMin, log.CalculatedMax, log.AppliedMin, log.AppliedMax));
        Assert.Equal(log, JsonService.DeserializePlainObject<BattleNumericLog>(JsonService.SerializePlainObject(log)));
    }

    [Fact]
    public void The_first_change_of_the_cost_in_a_frame_stands()
    {
        var costs = new CostRegenSnapshotCollection();
        foreach (var (frame, regen) in new[] { (1L, 0.02f), (1L, 0.03f), (2L, 0.02f), (3L, 0.03f) })
            costs.WriteIfChanged(frame, regen);
        // Frame 1 already has an entry when 0.03 arrives, frame 2 repeats the stored 0.02, and
        // frame 3 brings a new value, so two entries remain.
        Assert.Equal([(1L, 0.02f), (3L, 0.03f)], costs.Select(cost => (cost.Frame, cost.Regen)));
    }

    [Fact]
    public void Sides_are_friends_foes_or_neither()
    {
        var sides = new CharacterGroupTargetSideMapping();
        sides.AddAllyGroup(GroupTag.Group01, GroupTag.Group01);
        sides.AddEnemyGroup(GroupTag.Group01, GroupTag.Group02);
        // The mapping has a direction. Group01 sees Group02 as an enemy, but nothing was added for
        // Group02, so the way back is neutral.
        Assert.Equal([TargetSideId.Ally, TargetSideId.Enemy, TargetSideId.Neutral],
            [sides.GetTargetSide(GroupTag.Group01, GroupTag.Group01), sides.GetTargetSide(GroupTag.Group01, GroupTag.Group02),
                sides.GetTargetSide(GroupTag.Group02, GroupTag.Group01)]);
    }

    [Fact]
    public void Equal_orders_are_equal()
    {
        Assert.Equal(new ReviveCommand(GroupTag.Group01, First), new ReviveCommand(GroupTag.Group01, First));
        Assert.NotEqual(new ReviveCommand(GroupTag.Group01, First), new ReviveCommand(GroupTag.Group01, Second));
        Assert.NotEqual(new ReviveCommand(GroupTag.Group01, First), new ReviveCommand(GroupTag.Group02, First));
    }

    [Fact]
    public void Frame_sums_name_the_area_that_differs()
    {
        var frame = new BattleFrameHash(7, 1, 2, 3, 4, 5);
        Assert.Equal("", frame.DifferenceTo(frame));
        Assert.Equal("characters, sides", frame.DifferenceTo(frame with { Characters = 0, Sides = 0 }));
    }
}
