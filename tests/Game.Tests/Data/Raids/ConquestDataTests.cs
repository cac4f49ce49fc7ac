/*
 * Checks how the steps of a conquest map open, how they follow each other, and what a group of
 * students adds. Each test describes its rows with anonymous objects, and Load then reads them and
 * runs the preprocessing, which the lookups and the errors for unreadable conditions are tested
 * through. The event season has to be loaded before that where a condition counts days from its
 * opening.
 */
namespace Zorv.Game.Tests.Data;

/// <summary>
/// DataManager is static, and xUnit doesn't run the classes of one collection side by side, so they
/// can't replace each other's tables.
/// </summary>
[Collection("Static game data")]
public sealed class ConquestDataTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private ConquestData Load()
    {
        var conquest = tables.Load<ConquestData>();
        conquest.DataPreprocessing();
        return conquest;
    }

    private static object Step(int step, string map, string[] types, params string[] parameters) =>
        new
        {
            EventContentId = 5L,
            MapDifficulty = "Normal",
            StepIndex = step,
            ConquestMap = map,
            StepOpenConditionType = types,
            StepOpenConditionParameter = parameters
        };

    [Fact]
    public void Steps_open_by_their_conditions()
    {
        tables.With("ConquestMap", Step(1, "one", []),
            Step(2, "one", ["OpenDateOffset", "ItemAcquire", "ItemAcquire", "KillUnit"], "3", "Item;1001;5", "Item;1002;1", "77"),
            Step(3, "two", []))
            .With("EventContentSeason",
                new { EventContentId = 5L, EventContentType = "Conquest", EventContentOpenTime = "2024-01-10 11:00" });
        tables.Load<EventContentData>();
        var conquest = Load();
        Assert.True(conquest.TryGetConquestMapExcel(5, StageDifficulty.Normal, 2, out var step));
        Assert.True(step.TryGetStepOpenCondition<ConquestItemAcquireCondition>(out var items));
        Assert.Equal([1001, 1002], items.Select(condition => condition.ConditionParcel.Key.Id));
        // "Item;1001;5" asks for five of item 1001, so a stack of 4 leaves the step closed and 5
        // opens it.
        Assert.Equal([false, true],
            new[] { 4, 5 }.Select(count => items.First().IsOpen([new ItemDB { UniqueId = 1001, StackCount = count }])));
        // Conditions are found by their own class; asking for the base class finds none.
        Assert.False(step.TryGetStepOpenCondition<ConquestCondition>(out _));

        Assert.True(step.TryGetStepOpenCondition<ConquestDateOffsetCondifion>(out var dates));
        // The event opens on the 10th at 11:00, and three days on is the 13th, counted from 04:00
        // and not from 11:00. That very moment is still closed; one tick later is open.
        var reset = new DateTime(2024, 1, 13, 4, 0, 0);
        Assert.Equal((false, true), (dates.Single().IsOpen(reset), dates.Single().IsOpen(reset.AddTicks(1))));

        Assert.True(step.TryGetStepOpenCondition<ConquestKillUnitCondition>(out var kills));
        // Unit 77 stands on tile 1, so the condition opens only when tile 1 is in the second list,
        // and not for tile 2.
        ConquestTile[] tiles = [new() { TileUniqueId = 1, Unit = new() { ConquestUnitId = 77 } }, new() { TileUniqueId = 2 }];
        Assert.Equal((false, false, true),
            (kills.Single().IsOpen(tiles, []), kills.Single().IsOpen(tiles, [new() { TileUniqueId = 2 }]), kills.Single()
                .IsOpen(tiles, [new() { TileUniqueId = 1 }])));

        Assert.True(conquest.TryGetFirstStepMapExcelOnSameMap(step, out var first) && first.StepIndex == 1);
        // Step 3 exists but lies on map "two", so step 2 is the last on its map.
        Assert.False(conquest.TryGetNextStepMapExcelOnSameMap(5, StageDifficulty.Normal, "one", 2, out _));
    }

    [Theory]
    [InlineData("ItemAcquire", "Item;1001")]
    [InlineData("ItemAcquire", "Item;1001;5;7")]
    [InlineData("ItemAcquire", "Nothing;1001;5")]
    [InlineData("KillUnit", "")]
    public void A_condition_that_cant_be_read_names_its_row(string type, string parameter)
    {
        tables.With("ConquestMap", Step(2, "one", [type], parameter));
        Assert.Contains("5/Normal/2", Assert.Throws<DataException>(Load).Message);
    }

    /// <summary>
    /// The thresholds stand out of order as 3, 8, 5, so the highest one reached must win, not the
    /// last column: 9 students reach 8 and get 3000, 7 reach 5 and get 2000, and 2 reach none.
    /// </summary>
    [Theory]
    [InlineData(2, 0, 0)]
    [InlineData(7, 5, 2000)]
    [InlineData(9, 8, 3000)]
    public void More_students_of_a_school_give_more(int students, int reached, long bonus)
    {
        tables.With("ConquestGroupBonus", new
        {
            ConquestBonusId = 1L,
            BonusParcelType = new[] { "Item" },
            BonusId = new[] { 9L },
            BonusCharacterCount1 = new[] { 3 },
            BonusPercentage1 = new[] { 1000L },
            BonusCharacterCount2 = new[] { 8 },
            BonusPercentage2 = new[] { 3000L },
            BonusCharacterCount3 = new[] { 5 },
            BonusPercentage3 = new[] { 2000L },
        });
        Assert.True(Load().TryGetConquestGroupBonus(1, out var group));
        Assert.Equal((reached, new BasisPoint(bonus)), group.BonusElements.Single().GetMaxBonusWithStudentCount(students));
    }
}
