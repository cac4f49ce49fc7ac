/*
 * Checks what an account can pay, hold and charge: costs in currencies and pieces, caps, action
 * points that grow with time, mail and daily purchases. The constructor registers the rows that
 * most tests share and then loads the data classes; the purchase test adds its shop rows later and
 * loads ShopData itself. Purse and Item build the stock, and the services are called with it
 * directly. Time is always handed in, counted from Noon, so no result depends on the real clock.
 */
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class PayingTests : IDisposable
{
    private static readonly DateTime Noon = new(2024, 5, 8, 12, 0, 0);

    private readonly TablesInMemory tables = new();

    public PayingTests()
    {
        // The refund rate is in percent, so 10 spent points give 9 back.
        tables.LoadConstants(new { StageFailedCurrencyRefundRate = 90, MailStorageSoftCap = 150L, MailStorageHardCap = 200L });
        // Both kinds of gems have the limit 15, which is held against their sum. A limit of 0, as
        // for MasterCoin, means that there is none.
        tables.With("Currency", Currency(CurrencyTypes.Gold, 5000), Currency(CurrencyTypes.GemPaid, 15),
            Currency(CurrencyTypes.GemBonus, 15), Currency(CurrencyTypes.MasterCoin, 0),
            new
            {
                ID = 5L,
                CurrencyType = CurrencyTypes.ActionPoint,
                AutoChargeMsc = 360000,
                AutoChargeAmount = 1,
                ChargeLimit = 60L,
                OverChargeLimit = 999L
            });
        tables.With("AccountLevel", new { Id = 1L, Level = 1L, Exp = 20L, APAutoChargeMax = 60L });
        tables.With("AcademyTicket", new { LocationRankSum = 0L, ScheduleTicktetMax = 3L });
        tables.With("Item", new { Id = 7L, StackableMax = 99L }, new { Id = 8L, StackableMax = 99L });
        tables.With("Furniture", new { Id = 70L, StackableMax = 99L });
        tables.Load<CurrencyData>();
        tables.Load<AccountExpInfoData>();
        tables.Load<AcademyData>();
        tables.Load<CafeData>();
        tables.Load<EquipmentItemData>();
        tables.Load<ItemData>().DataPreprocessing();
    }

    public void Dispose() => tables.Dispose();

    private static object Currency(CurrencyTypes type, long limit) => new { ID = (long)type, CurrencyType = type, OverChargeLimit = limit };

    /// <summary>
    /// The default of 100 gold is just enough for the cost of 100 in the tests below, so a refusal
    /// there comes from the chosen pieces and not from the purse.
    /// </summary>
    private static CurrencySnapshot Purse(long gold = 100, long paid = 0, long bonus = 0, DateTime? updated = null) =>
        new(new AccountCurrencyDB
        {
            AccountLevel = 1,
            CurrencyDict = new() { [CurrencyTypes.Gold] = gold, [CurrencyTypes.GemPaid] = paid, [CurrencyTypes.GemBonus] = bonus },
            UpdateTimeDict = new() { [CurrencyTypes.Gold] = updated ?? Noon },
        }, Noon);

    private static ItemDB Item(long serverId, long id, long count, bool locked = false) =>
        new() { ServerId = serverId, UniqueId = id, StackCount = count, IsLocked = locked };

    /// <summary>
    /// Two requirements of 3 need 6 of item 7 together. Checked one at a time, a stack of 5 would
    /// seem to be enough for both. The 50 of item 8 must not help.
    /// </summary>
    [Theory]
    [InlineData(6, 0, true, "both requirements draw on one sum")]
    [InlineData(5, 0, false, "the second falls short")]
    [InlineData(5, 10, false, "locked stacks don't count")]
    public void Requirements_share_the_stacks_of_a_piece(long free, long locked, bool affordable, string why) =>
        Assert.True(affordable == ItemDBService.CanAffordCost([Item(0, 7, 3), Item(0, 7, 3)],
            [Item(1, 7, free), Item(2, 7, locked, locked: true), Item(3, 8, 50)]), why);

    /// <summary>
    /// Zero and negative counts are refused like a count above the stack; taking away -5 would
    /// otherwise add 5 to it.
    /// </summary>
    [Theory]
    [InlineData(42, 2, WebAPIErrorCode.None, "within its stack")]
    [InlineData(42, 3, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "more than the stack")]
    [InlineData(42, 0, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "nothing")]
    [InlineData(42, -5, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "would add")]
    [InlineData(43, 1, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "stands in the cafe")]
    [InlineData(44, 1, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "worn")]
    [InlineData(99, 1, WebAPIErrorCode.AccountCurrencyCannotAffordCost, "not owned")]
    public void Chosen_pieces_are_checked_one_by_one(long serverId, long count, WebAPIErrorCode expected, string why)
    {
        // A piece of furniture with a location in the cafe and equipment bound to a character are
        // in use, so neither can be given away, though one of each is owned.
        FurnitureDB[] furniture = [new() { ServerId = 43, UniqueId = 70, StackCount = 1, Location = FurnitureLocation.Floor }];
        EquipmentDB[] equipment = [new() { ServerId = 44, UniqueId = 1, BoundCharacterServerId = 5 }];
        var cost = new ParcelCost(new ParcelInfo(CurrencyTypes.Gold, 100));
        var request = new Dictionary<long, long> { [serverId] = count };

        // The comparison is read from the left: first whether no error is expected, then whether
        // that equals the answer. The overload with one mixed list has to give the same code as
        // the one with separate lists.
        Assert.True(expected == WebAPIErrorCode.None == ParcelService.CanAffordCost(Purse(), equipment, [Item(42, 7, 2)], furniture, cost,
            null, request, out var code), why);
        Assert.Equal(expected, code);
        ParcelService.CanAffordCost(Purse(), [.. equipment, Item(42, 7, 2), .. furniture], cost, null, request, out code);
        Assert.Equal(expected, code);
    }

    [Fact]
    public void Each_negative_stock_needs_a_reward_of_its_own()
    {
        // Both items are one short. A reward of item 7 makes good only its own stock, so the
        // request passes only when item 8 is rewarded as well.
        ItemDB[] owed = [Item(1, 7, -1), Item(2, 8, -1)];
        Assert.False(ParcelService.CanAffordCost(Purse(), null, owed, null, null, [new ParcelInfo(ParcelType.Item, 7, 1)], out var code));
        Assert.Equal(WebAPIErrorCode.AccountItemCannotAffordCost, code);
        Assert.True(ParcelService.CanAffordCost(Purse(), null, owed, null, null,
            [new ParcelInfo(ParcelType.Item, 7, 1), new ParcelInfo(ParcelType.Item, 8, 1)], out _));
        // A purse below zero is refused even without any cost, and the code names the currency
        // that is short.
        Assert.False(ParcelService.CanAffordCost(Purse(paid: -1), null, null, null, null, null, out code));
        Assert.Equal(WebAPIErrorCode.AccountGemPaidCannotAffordCost, code);
    }

    [Fact]
    public void What_stands_at_its_cap_is_named()
    {
        // The gems count together: 10 paid and 5 bonus reach 15, so both are named, each with the
        // sum and not with its own amount. Item 8 has 98 of 99 and is not named.
        Assert.False(ParcelService.HasFreeSpace(Purse(5000, 10, 5), [Item(1, 7, 99), Item(2, 8, 98)], null, null, out var full));
        Assert.Equal([new(CurrencyTypes.Gold, 5000), new(CurrencyTypes.GemPaid, 15), new(CurrencyTypes.GemBonus, 15),
            new ParcelInfo(ParcelType.Item, 7, 99)], full);
        // One gold and one gem less are enough to have space again.
        Assert.True(ParcelService.HasFreeSpace(Purse(4999, 10, 4), [Item(2, 8, 98)], null, null, out _));
        var coins = Purse();
        coins.SetValue(CurrencyTypes.MasterCoin, 70000);
        Assert.True(ParcelService.HasFreeSpace(coins, out _));
    }

    [Fact]
    public void A_currency_named_twice_is_added_up()
    {
        Assert.True(ParcelService.TryGetCostAmount([new(CurrencyTypes.Gold, 100), new(CurrencyTypes.Gold, 50)], CurrencyTypes.Gold,
            out var gold));
        Assert.Equal(150, gold);
        // A currency that is not in the cost is no failure: it costs 0. An item in the list is
        // one, since it can't be expressed in a currency.
        Assert.True(ParcelService.TryGetCostAmount([new(CurrencyTypes.Gold, 100)], CurrencyTypes.ActionPoint, out gold));
        Assert.Equal(0, gold);
        Assert.False(ParcelService.TryGetCostAmount([new(CurrencyTypes.Gold, 100), new(ParcelType.Item, 7, 1)], CurrencyTypes.Gold, out _));
    }

    [Theory]
    [InlineData(-60, 20, "a clock that was set back takes nothing")]
    [InlineData(5, 20, "no whole step yet")]
    [InlineData(15, 22, "two steps")]
    [InlineData(600, 60, "up to the limit")]
    public void Charging_is_stored_by_whole_steps(int minutes, long expected, string why)
    {
        var stored = new AccountCurrencyDB
        {
            AccountLevel = 1,
            CurrencyDict = new() { [CurrencyTypes.ActionPoint] = 20 },
            UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = Noon }
        };
        var now = Noon.AddMinutes(minutes);

        // Only whole steps of six minutes are stored. After 15 minutes these are two, and the
        // remaining three minutes must not be lost.
        var local = CurrencyService.MakeLocalUpdate(stored, now);

        Assert.True(expected == local.CurrencyDict[CurrencyTypes.ActionPoint], why);
        Assert.Equal(1, local.AccountLevel);
        // Storing in between costs nothing: an hour later both have the same.
        Assert.Equal(new CurrencySnapshot(stored, Noon.AddMinutes(61)).ActionPoint,
            minutes > 60 ? 30 : new CurrencySnapshot(local, Noon.AddMinutes(61)).ActionPoint);
        Assert.Equal(9, CurrencyService.CalcRefundAmount(10));
    }

    [Fact]
    public void Who_cannot_pay_everything_pays_nothing()
    {
        var values = new Dictionary<CurrencyTypes, long>
        {
            [CurrencyTypes.Gold] = 500,
            [CurrencyTypes.GemPaid] = 10,
            [CurrencyTypes.GemBonus] = 5
        };
        // Gem stands for both kinds together. The purse has 10 + 5 = 15, one less than the 16
        // asked for.
        var price = new CurrencyTransaction(new Dictionary<CurrencyTypes, long> { [CurrencyTypes.Gold] = 100, [CurrencyTypes.Gem] = 16 });
        Assert.Throws<InvalidOperationException>(() => CurrencyService.GetCurrencyValuesAfterPayCost(values, price));
        // The gold alone would have been enough, but it is still 500: everything is checked before
        // anything is taken.
        Assert.Equal((500, 10, 5), (values[CurrencyTypes.Gold], values[CurrencyTypes.GemPaid], values[CurrencyTypes.GemBonus]));
        price.SetValue(CurrencyTypes.Gem, 12);
        CurrencyService.GetCurrencyValuesAfterPayCost(values, price);
        // Paid gems go first: 12 take all 10 of them and 2 of the bonus, which leaves 3. The
        // dictionary that was handed in is changed itself.
        Assert.Equal((400, 0, 3), (values[CurrencyTypes.Gold], values[CurrencyTypes.GemPaid], values[CurrencyTypes.GemBonus]));
    }

    [Fact]
    public void A_request_tells_what_it_leaves_behind()
    {
        var request = new ConsumeRequestDB(new Dictionary<long, long> { [1] = 3, [2] = 1 });
        var left = ItemDBService.GenerateConsumeResultDB([Item(1, 7, 3), Item(2, 8, 5)], [], request)!;
        // A stack that is used up is listed as removed, and only one with something left appears
        // among the remaining counts, here 5 - 1 = 4.
        Assert.Equal([1], left.RemovedServerIds!);
        Assert.Equal(new() { [2] = 4 }, left.UsedServerIdAndRemainingCounts!);
        // A locked stack or a negative count throws, so no result is made for a request that may
        // not be carried out.
        Assert.Throws<InvalidOperationException>(() =>
            ItemDBService.GenerateConsumeResultDB([Item(1, 7, 3, locked: true), Item(2, 8, 5)], null, request));
        Assert.Throws<InvalidOperationException>(() =>
            ItemDBService.GenerateConsumeResultDB([Item(1, 7, 3)], [], new ConsumeRequestDB(new Dictionary<long, long> { [1] = -5 })));
    }

    [Fact]
    public void Mail_is_counted_up_to_its_caps_and_its_parcels_are_added_up()
    {
        MailDB[] mails = [new() { ParcelInfos = [new(CurrencyTypes.Gold, 100)] },
            new() { ParcelInfos = [new(CurrencyTypes.Gold, 100)], ExpireDate = Noon }];
        // Both mails are added up, the expired one too; whether a mail still counts is only asked
        // by Valid.
        Assert.Equal([new ParcelInfo(CurrencyTypes.Gold, 200)], MailService.ExtractAttachedParcelInfos(mails));
        // A mail ends at the very moment of its ExpireDate, and one without a date stays valid.
        Assert.Equal((true, false), (MailService.Valid(mails[0], Noon), MailService.Valid(mails[1], Noon)));
        // The count shown stops at the soft cap of 150. The hard cap is only returned when it
        // would be passed: 150 + 50 = 200 still fits and gives null, 51 gives 200.
        Assert.Equal((150, null, 200L),
            (MailService.FloorMailCountByCap(180), MailService.GetHardCapWhenMailCountOverHardCap(150, 50),
                MailService.GetHardCapWhenMailCountOverHardCap(150, 51)));
    }

    /// <summary>
    /// The limit of 5 holds for the old counter plus the new count, and on a new day for the count
    /// alone.
    /// </summary>
    [Theory]
    [InlineData(4, "2024-05-08 11:00", 1, true, 4, "the last one of today")]
    [InlineData(4, "2024-05-08 11:00", 2, false, 4, "above the limit")]
    [InlineData(5, "2024-05-07 11:00", 5, true, 0, "a new day")]
    [InlineData(5, "2024-05-07 11:00", 6, false, 5, "above the limit on a new day too")]
    [InlineData(0, "2024-05-08 11:00", -1, false, 0, "would give back")]
    public void Purchases_are_counted_by_the_day(int before, string last, int count, bool allowed, int counter, string why)
    {
        tables.With("Shop", new
        {
            Id = 5L,
            CategoryType = ShopCategoryType.General,
            PurchaseCountLimit = 5L,
            PurchaseCountResetType = PurchaseCountResetType.Day
        });
        tables.With("ShopInfo", new { CategoryType = ShopCategoryType.General });
        var goods = tables.Load<ShopData>().FindShopExcelData(5)!;
        var counted = new ProductPurchaseCountDB
        {
            ShopExcelId = 5,
            PurchaseCount = before,
            LastPurchaseDate = DateTime.Parse(last),
            PurchaseCountResetType = PurchaseCountResetType.Day
        };

        Assert.True(allowed == ProductPurchaseCountService.TryResetPurchaseCountAndUpdateLastPurchaseDate(counted, goods, count, Noon),
            why);
        // The counter is reset on a new day but the purchase itself is not added, so 4 stays 4. A
        // refusal changes neither counter nor date, even when the day is new: 5 stays 5.
        Assert.Equal((counter, allowed ? Noon : DateTime.Parse(last)), (counted.PurchaseCount, counted.LastPurchaseDate));
    }
}
