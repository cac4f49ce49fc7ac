/*
 * Checks weighted draws, the two kinds of craft and the cafe's production. Each test writes the
 * table rows it needs, loads them into the static game data and then calls the service, as the
 * services read their numbers from there. Random draws use a seeded generator whose Sequence tells
 * how many numbers were taken, so both the results and the cost of a draw can be checked.
 */
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

/// <summary>Draws, craft and the cafe's earnings.</summary>
[Collection("Static game data")]
public sealed class DrawTests : IDisposable
{
    private static readonly DateTime Noon = new(2024, 5, 8, 12, 0, 0);

    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// Keys count from 1 in the order of the weights, so Weights(1, 1, 1) gives the keys 1, 2 and
    /// 3.
    /// </summary>
    private static KeyValuePair<long, long>[] Weights(params long[] weights) =>
        [.. weights.Select((weight, i) => KeyValuePair.Create(i + 1L, weight))];

    /// <summary>
    /// Weights of 0, 1000 and 3000 give key 2 a quarter of 4000 draws, about 1000; the range leaves
    /// 150 on either side.
    /// </summary>
    [Fact]
    public void Weights_decide_and_nothing_never_wins()
    {
        var random = new PseudoRandom(5);
        var counts = new Dictionary<long, int>();
        ParcelInfo[] parcels = [new(ParcelType.Item, 1, 9, 0), new(ParcelType.Item, 2, 9, 1000), new(ParcelType.Item, 3, 9, 3000)];
        for (var i = 0; i < 4000; i++)
        {
            var key = GachaService.PickOne(parcels, random)!.Key.Id;
            counts[key] = counts.GetValueOrDefault(key) + 1;
        }
        Assert.False(counts.ContainsKey(1));
        Assert.InRange(counts[2], 850, 1150);
        // One number for each draw: taking more would shift all later results of the same seed.
        Assert.Equal(4000, random.Sequence);
    }

    [Fact]
    public void Draws_without_return_take_one_number_each()
    {
        var random = new PseudoRandom(5);
        // More is asked for than there is, so all keys come back in their order and no number is
        // taken.
        Assert.Equal([1, 2, 3], GachaService.PickWithoutDuplication(Weights(1, 1, 1), null, 4, random)!);
        Assert.Equal(0, random.Sequence);
        // Three of three are really drawn, in random order, which is why the result is sorted
        // before comparing.
        Assert.Equal([1, 2, 3], GachaService.PickWithoutDuplication(Weights(1, 1, 1), null, 3, random)!.Order());
        Assert.Equal(3, random.Sequence);
        // With every key excluded, or with weights of 0 alone, nothing can be drawn and the answer
        // is -1.
        Assert.Equal(-1, GachaService.PickOneWithoutDuplication(Weights(1, 1), [1, 2], random));
        Assert.Equal(-1, GachaService.PickOne(Weights(0, 0), random));
    }

    /// <summary>
    /// An item is worth 60 and a copy usually costs 60, so two items make two copies and nine are
    /// cut to the slot's three. For a count of 1 the recipe asks 100, more than one item gives.
    /// Refused requests report 0 copies.
    /// </summary>
    [Theory]
    [InlineData(1, 2, 2, true, "two full copies")]
    [InlineData(1, 1, 0, false, "not enough for one")]
    [InlineData(1, 9, 3, true, "the slot holds three")]
    [InlineData(2, 2, 0, false, "shares no tag")]
    [InlineData(3, 2, 0, false, "the reward itself")]
    [InlineData(4, 1, 0, false, "locked")]
    [InlineData(9, 1, 0, false, "not owned")]
    [InlineData(1, -5, 0, false, "would add")]
    public void Materials_with_the_right_tag_become_copies(long serverId, long count, long copies, bool valid, string why)
    {
        tables.LoadConstants(new { ShiftingCraftSlotMaxCapacity = 3 });
        tables.With("Item", new { Id = 7L, Tags = new[] { Tag.ExpItem }, ShiftingCraftQuality = 60L },
            new { Id = 8L, Tags = new[] { Tag.FavorItem }, ShiftingCraftQuality = 60L },
            new { Id = 9L, Tags = new[] { Tag.ExpItem }, ShiftingCraftQuality = 60L })
            .With("ShiftingCraftRecipe",
                new
                {
                    Id = 5L,
                    ResultParcel = ParcelType.Item,
                    ResultId = 9L,
                    ResultAmount = 1L,
                    IngredientTag = new[] { Tag.ExpItem },
                    IngredientExp = count == 1 ? 100L : 60L
                });
        tables.Load<CafeData>();
        tables.Load<EquipmentItemData>();
        tables.Load<ItemData>().DataPreprocessing();
        tables.Load<CraftData>();
        // Server ids 1 and 4 are the same item, once free and once locked; 3 is the item the
        // recipe makes.
        ItemDB[] owned = [Item(1, 7), Item(2, 8), Item(3, 9), new() { ServerId = 4, UniqueId = 7, StackCount = 9, IsLocked = true }];
        Assert.True(valid == CraftService.ValidateAndCalcShiftingCraftCount(5,
            new ConsumeRequestDB(new Dictionary<long, long> { [serverId] = count }), owned, out var made), why);
        Assert.Equal(copies, made);

        static ItemDB Item(long server, long id) => new() { ServerId = server, UniqueId = id, StackCount = 9 };
    }

    [Fact]
    public void No_leaf_stands_under_two_nodes()
    {
        tables.LoadConstants(new { CraftLeafNodeGenerateLv1Count = 3, CraftBaseGoldRequired = new[] { 1000L, 2000L } });
        tables.With("GachaCraftNode", [.. Enumerable.Range(1, 8).Select(id => (object)new { ID = (long)id, Tier = 1L, Property = 100L })])
            .With("GachaCraftNodeGroup",
                [.. Enumerable.Range(1, 8).Select(id => (object)new { NodeId = (long)id, GachaGroupId = 9L, ProbWeight = 1L })]);
        tables.Load<CraftData>();
        // The first two share a seed and would draw the same leaves if they were drawn
        // independently. The last has its leaf already and must keep it.
        CraftNodeDB[] nodes = [new() { NodeLevel = 1, NodeRandomSeed = 5 }, new() { NodeLevel = 1, NodeRandomSeed = 5 },
            new() { NodeLevel = 0 }, new() { NodeLevel = 1, LeafNodeIds = [99] }];
        Assert.Equal(3, CraftService.GenerateLeafNodeIds(nodes, new PseudoRandom(1)).Count);
        // Three leaves each, six different ones together: what one node took is closed to the
        // other.
        Assert.Equal(6, nodes[0].LeafNodeIds.Concat(nodes[1].LeafNodeIds).Distinct().Count());
        Assert.Equal([99], nodes[3].LeafNodeIds);
        // Base reads the first entry of CraftBaseGoldRequired and None the second.
        Assert.Equal((1000, 2000),
            (CraftService.GetGoldCostParcelInfoByNodeTier(CraftNodeTier.Base).Amount,
                CraftService.GetGoldCostParcelInfoByNodeTier(CraftNodeTier.None).Amount));
        // Hours run on past a day, to 26, and a time already over shows zeros, not a negative
        // span.
        CraftService.CraftTimer(Noon, Noon.AddHours(26).AddMinutes(3), out var left);
        CraftService.CraftTimer(Noon, Noon.AddHours(-1), out var over);
        Assert.Equal(("26:03:00", "00:00:00"), (left, over));
    }

    [Fact]
    public void A_cafe_earns_by_its_comfort_and_keeps_fractions()
    {
        tables.LoadConstants(new { CafeProductionDecimalPosition = 2, CafeAutoChargePeriodInMsc = 3600000, CafeSetGroupApplyCount = 1 });
        tables.With("CafeRank", new
        {
            Rank = 1L,
            ComfortMax = 200L,
            ActionPointProductionCoefficient = 100L,
            ActionPointProductionCorrectionValue = 5000L,
            ActionPointStorageMax = 60L,
            GoldProductionCoefficient = 2500L,
            GoldProductionCorrectionValue = 10000L,
            GoldStorageMax = 1000L
        })
            .With("Furniture", new { Id = 1L, ComfortBonus = 30L, SetGroudpId = 1L }, new { Id = 2L, ComfortBonus = 30L, SetGroudpId = 1L },
                new { Id = 3L, ComfortBonus = 0L, SetGroudpId = 2L })
            .With("FurnitureGroup", new { Id = 1L, RequiredFurnitureCount = new[] { 2, 3 }, ComfortBonus = new[] { 10, 90 } },
                new { Id = 2L, RequiredFurnitureCount = new[] { 1 }, ComfortBonus = new[] { 5 } });
        tables.Load<CafeData>();
        var cafe = new CafeDB
        {
            CafeRank = 1,
            FurnitureDBs = [.. new long[] { 1, 1, 2,
                3 }.Select(id => new FurnitureDB { UniqueId = id, Location = FurnitureLocation.Floor }),
                new FurnitureDB { UniqueId = 2, Location = FurnitureLocation.Inventory }],
            CurrencyDict = new() { [CurrencyTypes.Gold] = 0, [CurrencyTypes.ActionPoint] = 0, [CurrencyTypes.MasterCoin] = 7 },
            UpdateTimeDict = new() { [CurrencyTypes.Gold] = Noon, [CurrencyTypes.ActionPoint] = Noon, [CurrencyTypes.MasterCoin] = Noon },
        };
        // The four placed pieces give 30 + 30 + 30 + 0 = 90; the one in the inventory doesn't
        // count. The first set has two different pieces, as a double counts once, and adds 10. One
        // set applies, so the second set's 5 stays out.
        Assert.Equal(100, CafeService.CalcComfort(cafe));

        var collected = CafeService.CollectProduction(cafe, Noon.AddMinutes(90), static _ => long.MaxValue)!;
        // An hour yields (2500 x 100 + 10000) / 10000 = 26 gold and (100 x 100 + 5000) / 10000 =
        // 1.5 action points. Ninety minutes hold one full period, and whole points are paid out.
        Assert.Equal((26, 1, 0), (collected.Gold, collected.ActionPoint, collected.MasterCoin));
        // The half point left is kept as 50, at two decimal places.
        Assert.Equal((0, 50), (cafe.CurrencyDict[CurrencyTypes.Gold], cafe.CurrencyDict[CurrencyTypes.ActionPoint]));
        // The clock moves on by the full hour and not to 13:30, so the half hour begun isn't lost.
        Assert.Equal(Noon.AddHours(1), cafe.UpdateTimeDict[CurrencyTypes.Gold]);
        // The kept half and another 1.5 make 2 action points.
        Assert.Equal((26, 2), (CafeService.CollectProduction(cafe, Noon.AddHours(2), static _ => long.MaxValue) is CurrencyTransaction next
            ? (next.Gold, next.ActionPoint) : default));
        // No period has passed since, and without anything to collect the result is null.
        Assert.Null(CafeService.CollectProduction(cafe, Noon.AddHours(2), static _ => long.MaxValue));
    }
}
