/*
 * Checks what DataValidator reports about ids, ranges and references. The constructor points its
 * static sink at a list of lines, each test calls the checks and compares the text, and Dispose
 * resets the sink so that later tests don't write into this list.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class DataValidatorTests : IDisposable
{
    private readonly TablesInMemory tables = new();
    private readonly List<string> lines = [];

    public DataValidatorTests() => DataValidator.Sink = (_, line) => lines.Add(line);

    public void Dispose()
    {
        DataValidator.Sink = null;
        tables.Dispose();
    }

    /// <summary>
    /// The expected text is the reported lines joined by semicolons, so an empty one means silence.
    /// TSS 3 gives two lines, one for the character and one for its own table.
    /// </summary>
    [Theory]
    [InlineData(ParcelType.Character, 1, "")]
    [InlineData(ParcelType.Character, 2,
        "[ValidateParcel] Warning : CharacterUniqueId = 2 is not released yet, current production step is Complete")]
    [InlineData(ParcelType.TSS, 3,
        "[ValidateParcel] Character Define Excel is null. CharacterUniqueId = 3. in Mail;[ValidateParcel] CharacterUniqueId = 3 does not have TSSExcel.")]
    [InlineData(ParcelType.Item, 9, "[ValidateParcel] No ItemData(9. in Mail)")]
    [InlineData(ParcelType.Recipe, 9, "")]
    public void A_parcel_that_names_nothing_is_reported(ParcelType type, long id, string expected)
    {
        tables.With("Character", new { Id = 1L, ProductionStep = "Release" }, new { Id = 2L, ProductionStep = "Complete" })
            .With("ObstacleFireLineCheck", new { });
        tables.Load<CharacterData>();
        tables.Load<ItemData>();
        // The answer is true in each of these cases, so the lines and not the result show whether
        // something is wrong.
        Assert.True(DataValidator.ValidateParcel(type, id, "Mail"));
        Assert.Equal(expected, string.Join(';', lines));
    }

    [Fact]
    public void Ids_ranges_and_references()
    {
        var items = tables.Load<ItemData>();
        DataValidator.Validate_AddUniqueId(items, 4);
        // The second 4 is reported as a duplicate but still added, hence [4, 4].
        DataValidator.Validate_AddUniqueId(items, 4);
        Assert.Equal([4, 4], items.Validate_UniqueIds!);
        // Both limits belong to the range: 1 and 10 pass, 0 and 11 are reported.
        foreach (var value in (long[])[0, 1, 10, 11])
            DataValidator.Validate_RangeValue(value, 1, 10, "Level");
        // A missing reference is reported while the result stays true; a duplicate id, checked
        // next, gives false.
        Assert.True(DataValidator.ValidateCheckRelation(new Dictionary<long, ItemExcel>(), 5, "ItemId"));
        Assert.False(DataValidator.ValidateUniqueId([(1L, 2)], (1L, 2), "Skill"));
        Assert.Equal(["UniqueId(4) Duplicated", "0: is overflow data. in Level", "11: is overflow data. in Level",
            "ItemExcel ItemId: 5 is InvalidData",
            "Skill: (1, 2) is not uniqueId. It's duplicated."], lines);
    }
}
