/*
 * Checks when shops change, what is on sale, what goods cost, how free recruits are counted and
 * which gacha elements can be drawn. Each test fills only the tables it needs and then calls Load,
 * which adds a currency and loads it before the shop. Most answers depend on a time handed in by
 * the test, so none of them hangs on the clock.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class ShopTests : IDisposable
{
    /// <summary>
    /// The cool time is in milliseconds.
    /// </summary>
    private const long SixHours = 6 * 3600 * 1000;
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private ShopData Load()
    {
        tables.With("Currency", new { ID = 1L, CurrencyType = "Gold" }).Load<CurrencyData>();
        return tables.Load<ShopData>();
    }

    /// <summary>
    /// Days turn at 04:00, and a cool time counts from there: six hours give 04, 10, 16 and 22, so
    /// 03:59 still belongs to 22:00 of the day before. Without a cool time both answers are 04:00
    /// of that day. An update day changes the shop once a month, also at 04:00, so on the 15th at
    /// 03:59 the last change was a month ago.
    /// </summary>
    [Theory]
    [InlineData(SixHours, 0, "2024-03-05 15:30", "2024-03-05 10:00", "2024-03-05 16:00")]
    [InlineData(SixHours, 0, "2024-03-05 03:59", "2024-03-04 22:00", "2024-03-05 04:00")]
    [InlineData(0, 0, "2024-03-05 15:30", "2024-03-05 04:00", "2024-03-05 04:00")]
    [InlineData(0, 15, "2024-03-15 03:59", "2024-02-15 04:00", "2024-03-15 04:00")]
    [InlineData(0, 15, "2024-03-15 04:00", "2024-03-15 04:00", "2024-04-15 04:00")]
    [InlineData(0, 28, "2024-01-10 12:00", "2023-12-28 04:00", "2024-01-28 04:00")]
    public void Shops_change_on_time(long coolTime, int updateDay, string now, string recent, string next)
    {
        tables.With("ShopInfo", new
        {
            CategoryType = "General",
            IsRefresh = updateDay == 0,
            AutoRefreshCoolTime = coolTime,
            ShopUpdateDate = updateDay,
            ShopUpdateGroupId2 = 2,
            ShopUpdateGroupId12 = 12
        });
        var shop = Load().GetShopInfoExcelDataByShopType(0, ShopCategoryType.General)!;
        var time = DateTime.Parse(now);
        Assert.Equal((DateTime.Parse(recent), DateTime.Parse(next)), (shop.CalcRecentRefreshTime(time), shop.CalcNextRefreshTime(time)));
        // The group goes by the month of the last change: on 10 January that was 28 December,
        // hence group 12.
        if (updateDay == 28)
            Assert.Equal(12, shop.GetCurrentGroupId(time));
    }

    [Fact]
    public void A_product_is_on_sale_between_both_of_its_dates()
    {
        static object Product(long id, string from, string to) =>
            new { Id = id, CategoryType = "General", SalePeriodFrom = from, SalePeriodTo = to, GoodsId = new[] { 11L, 12L } };
        tables.With("ShopInfo", new { CategoryType = "General" })
            .With("Shop", Product(1, "2024-01-01", "2024-02-01"), Product(2, "2024-01-01", ""), new { Id = 3L, CategoryType = "Raid" });
        var shop = Load();
        Assert.Equal((true, false, false),
            (shop.IsShopProductOpen(1, new(2024, 1, 1)), shop.IsShopProductOpen(1, new(2024, 2, 1)),
                shop.IsShopProductOpen(1, new(2023, 12, 31))));
        // Product 2 has no end date, and then its start doesn't bind either: it is on sale in
        // 2020, years before it.
        Assert.True(shop.IsShopProductOpen(2, new(2020, 1, 1)));
        Assert.False(shop.IsShopProductOpen(3, new(2024, 1, 1)), "its shop has no description");
        var goods = shop.FindShopExcelData(1)!.GoodsId;
        // The number of purchases picks the goods, and the last ones stay once the list is used
        // up: 0 gives 11, while 1 and 9 give 12.
        Assert.Equal([11, 12, 12], new[] { 0L, 1, 9 }.Select(count => ShopData.GetGoodsId(goods, count, 0)));
    }

    [Fact]
    public void Goods_grow_dearer_by_blocks_of_purchases()
    {
        tables.With("Goods", new { Id = 5L, ConsumeExtraStep = new[] { 2L, 3L }, ConsumeExtraAmount = new[] { 10L, 20L } });
        var goods = Load().FindGoods(5);
        // The first 2 purchases add 10, the next 3 add 20, and beyond the steps the last amount
        // goes on.
        Assert.Equal([10, 10, 20, 20, 20, 20], Enumerable.Range(0, 6)
            .Select(purchase => ShopData.GetCurrentStepConsumeExtraAmount(goods, purchase)));
        Assert.Equal([10, 10, 20, 20, 20, 20, 20], ShopData.GetConsumeExtraAmountList(goods, 7));
        // The list covers the steps in full, 2 + 3 = 5 entries, even when only 3 are asked for;
        // the 7 above are filled up with the last amount.
        Assert.Equal(5, ShopData.GetConsumeExtraAmountList(goods, 3).Count);
    }

    [Fact]
    public void The_parts_of_a_price_are_all_due_or_one_of_them()
    {
        tables.With("Goods", new
        {
            Id = 5L,
            ConsumeParcelType = new[] { "Currency", "Currency" },
            ConsumeParcelId = new[] { 1L, 1L },
            ConsumeParcelAmount = new[] { 3L, 4L },
            ConsumeCondition = new[] { "And", "Or" }
        });
        // And and Or are mixed in one price, which can't be read as either, so loading itself must
        // fail.
        Assert.Throws<DataException>(Load);
    }

    /// <summary>
    /// The second interval begins on the 15th. With Reset it replaces the first, so on the 20th 5
    /// are free and the 2 used on 2 May no longer count. With Accumulation it adds up to 3 + 5 = 8
    /// and the 2 stay used. On the 31st the period is over and both are 0.
    /// </summary>
    [Theory]
    [InlineData("Reset", 10, 3, 2)]
    [InlineData("Reset", 20, 5, 0)]
    [InlineData("Accumulation", 10, 3, 2)]
    [InlineData("Accumulation", 20, 8, 2)]
    [InlineData("Accumulation", 31, 0, 0)]
    public void Free_recruits_add_up_or_begin_anew(string type, int day, int total, int used)
    {
        static object Interval(long id, string date, int count) =>
            new { ShopFreeRecruitId = 1L, ShopFreeRecruitIntervalId = id, IntervalDate = date, FreeRecruitCount = count };
        tables.With("ShopFreeRecruit",
            new
            {
                Id = 1L,
                FreeRecruitPeriodFrom = "2024-05-01",
                FreeRecruitPeriodTo = "2024-05-31",
                FreeRecruitType = type,
                ShopRecruitId = new[] { 77L }
            })
            .With("ShopFreeRecruitPeriod", Interval(1, "2024-05-01", 3), Interval(2, "2024-05-15", 5))
            .With("ShopRecruit", new { Id = 77L, OneGachaGoodsId = 5L });
        var shop = Load();
        var now = new DateTime(2024, 5, day);
        var free = shop.GetFreeRecruitData(1)!;
        Assert.Equal((total, used),
            (free.CalcFreeRecruitTotalCount(now),
                free.CalcFreeRecruitUsedCount(now, new() { RecruitCount = 2, LastUpdateDate = new(2024, 5, 2) })));
        // The way from recruit 77 and goods 5 to the free offer exists only while there are free
        // recruits.
        Assert.Equal(total > 0, shop.TryGetFreeRecruitDataFromShopRecruitGoodId(now, 77, 5, out _));
    }

    [Fact]
    public void The_servers_dates_of_recruits_go_as_they_came()
    {
        tables.With("ShopRecruit", new { Id = 77L, SalePeriodFrom = "2024-01-01", SalePeriodTo = "2024-02-01" });
        var shop = Load();
        DataManager.ClearFlatTableObject();
        var march = new DateTime(2024, 3, 1);
        // Recruit 78 isn't in the table, and the server naming it must not cause an error.
        shop.ShopRecruitChangeDataCheck([new() { Id = 77, SalesStartDate = march, SalesEndDate = march.AddDays(9) }, new() { Id = 78 }]);
        Assert.True(shop.IsShopRecruitOpen(77, march) && shop.IsShopRecruitDataChanged);
        // Null takes the server's dates back: March is closed, January is open again by the table,
        // and the change flag is cleared.
        shop.ShopRecruitChangeDataCheck(null);
        Assert.False(shop.IsShopRecruitOpen(77, march) || shop.IsShopRecruitDataChanged);
        Assert.True(shop.IsShopRecruitOpen(77, new(2024, 1, 5)));
    }

    [Fact]
    public void Only_crafting_draws_from_groups_without_weight()
    {
        static object Element(long id, long group, int prob) =>
            new { ID = id, GachaGroupID = group, Prob = prob, ParcelType = "GachaGroup", ParcelID = 1L };
        tables.With("GachaGroup", new { ID = 1L, GroupType = "None" }, new { ID = 2L, GroupType = "System_Craft" })
            .With("GachaElement", Element(10, 1, 30), Element(11, 1, 0))
            .With("GachaElementRecursive", Element(20, 1, 5), Element(21, 1, 0), Element(22, 2, 0));
        var shop = Load();
        // Elements of both tables are joined, the plain ones first. Those without weight drop out
        // of group 1, which leaves 30 + 5 = 35, but element 22 stays because its group is a
        // crafting one.
        Assert.Equal([10, 20], shop.GetGachaElementsByGroup(1)!.Select(element => element.Id));
        Assert.Equal(35, shop.GetGachaElementsAndProbSumByGroupId(1)!.ProbabilitySum);
        Assert.Equal(22, shop.GetGachaElementsByGroup(2)!.Single().Id);
    }
}
