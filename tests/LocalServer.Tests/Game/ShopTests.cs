/*
 * Buys, draws and refreshes with times, counts and prices at their edges, and checks what is
 * charged, given or refused. Each test makes its own guest, gives it what it needs and compares
 * purse, items or history before and after. Calls within a test build on each other, so their
 * order matters: a purchase uses up the limit that the next one runs into. Daily limits, free
 * draws and tickets turn over at 04:00. The later tests hold draws against the page of rates, and
 * follow expired items into the mailbox and spent action points into coins.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Zorv.LocalServer.Tests;

/// <summary>Shops and recruitment take what their tables say, whatever the client names.</summary>
public sealed class ShopTests
{
    /// <summary>
    /// Coin is an item: ten draws bring ten of it, and 200 pay for a chosen student. Gem is cast to
    /// long because parcels name a currency by its number.
    /// </summary>
    private const long Coin = 9001, Gem = (long)CurrencyTypes.GemBonus;

    /// <summary>
    /// Evening and LastMinute belong to one shop day although their dates differ. The next day
    /// begins one second after LastMinute.
    /// </summary>
    private static readonly DateTime Evening = new(2026, 3, 4, 20, 0, 0), LastMinute = new(2026, 3, 5, 3, 59, 59),
        NewDay = new(2026, 3, 5, 4, 0, 0);

    private static ShopInfoDB List(Guest guest, ShopCategoryType category) =>
        Assert.Single(guest.Ask<ShopListResponse>(new ShopListRequest { CategoryList = [category] }).ShopInfos!);

    /// <summary>
    /// A price may come out of both kinds of gems, so their sum is compared. The pattern gives the
    /// purse a name, so that both amounts come from one reading.
    /// </summary>
    private static long Gems(Guest guest) =>
        guest.Purse is var purse ? purse.CurrencyDict[CurrencyTypes.GemBonus] + purse.CurrencyDict[CurrencyTypes.GemPaid] : 0;

    /// <summary>
    /// The count is handed on unchecked, so that tests can send zero, negative and huge ones.
    /// </summary>
    private static ShopBuyMerchandiseRequest Goods(long shop, long goods, long count) =>
        new() { ShopUniqueId = shop, GoodsId = goods, PurchaseCount = count };

    [Fact]
    public void Limits_missions_and_refreshes_change_at_four_and_not_a_second_before()
    {
        using var guest = new Guest { Now = Evening };
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.Gold, 1_000_000);
        // Ten is the day's limit for these goods, so a single one more is refused.
        Assert.Equal(10, guest.Ask<ShopBuyMerchandiseResponse>(Goods(1, 20001, 10)).ShopProductDB!.PurchaseCount);
        Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit, guest.Refusal(Goods(1, 20001, 1)));
        var reward = new MissionRewardRequest { MissionUniqueId = 1001 };
        guest.Ask<MissionRewardResponse>(reward);
        var offered = List(guest, ShopCategoryType.Raid);
        Assert.Equal(NewDay, offered.NextAutoRefreshDate);

        guest.Now = LastMinute;
        Assert.Equal(10, List(guest, ShopCategoryType.General).ShopProductList!.Single(product => product.ShopExcelId == 1).PurchaseCount);
        Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit, guest.Refusal(Goods(1, 20001, 1)));
        Assert.Contains(1001, guest.Ask<MissionListResponse>(new MissionListRequest()).MissionHistoryUniqueIds!);
        // Asking again within the day does not refresh the shop: the date is still that of the
        // first listing.
        Assert.Equal(offered.LastAutoRefreshDate, List(guest, ShopCategoryType.Raid).LastAutoRefreshDate);

        guest.Now = NewDay;
        // The count is back at 0 before anything is bought, and the purchase after it is number 1
        // and not number 11.
        Assert.Equal(0, List(guest, ShopCategoryType.General).ShopProductList!.Single(product => product.ShopExcelId == 1).PurchaseCount);
        Assert.Equal(1, guest.Ask<ShopBuyMerchandiseResponse>(Goods(1, 20001, 1)).ShopProductDB!.PurchaseCount);
        var missions = guest.Ask<MissionListResponse>(new MissionListRequest());
        Assert.DoesNotContain(1001, missions.MissionHistoryUniqueIds!);
        // Coming by on a new day is what it asks for.
        Assert.True(missions.ProgressDBs!.Single(progress => progress.MissionUniqueId == 1001).Complete);
        Assert.Equal(NewDay, List(guest, ShopCategoryType.Raid).LastAutoRefreshDate);
    }

    /// <summary>The question whether to buy them may stand open while the day's own tickets come.</summary>
    [Fact]
    public void Tickets_are_sold_only_while_the_purse_has_room_for_one()
    {
        using var guest = new Guest { Now = LastMinute };
        // Pays away whatever number the purse holds. It is needed again after four, because the
        // new day brings tickets.
        void UseUp() => guest.Do(static call =>
            call.Ledger.Pay(CurrencyTypes.ArenaTicket, call.Ledger.Snapshot.GetValue(CurrencyTypes.ArenaTicket)));
        UseUp();
        var gems = Gems(guest);
        guest.Now = NewDay;
        // The purse was empty a second ago, but the new day's tickets have come since. Room is
        // judged at the moment of the purchase, and a refusal costs no gems.
        Assert.Equal(WebAPIErrorCode.ShopRestrictBuyWhenInventoryFull, guest.Refusal(Goods(801, 40, 1)));
        Assert.Equal(gems, Gems(guest));
        UseUp();
        // Refusal sends the request and gives None when it is granted, so this really buys: 30
        // gems for five tickets.
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(Goods(801, 40, 1)));
        Assert.Equal((gems - 30, 5L), (Gems(guest), guest.Purse.CurrencyDict[CurrencyTypes.ArenaTicket]));
    }

    [Fact]
    public void A_free_draw_a_day_is_there_again_at_four()
    {
        using var guest = new Guest { Now = new(2027, 1, 4, 20, 0, 0) };
        var gems = Gems(guest);
        // The times must ascend, because a draw that is granted uses up its day: the one at
        // 20:00:00 still blocks 03:59:59 on the next date, and the one at 04:00:00 blocks the
        // second after it.
        foreach (var (time, refusal) in new[]
        {
            ("4 20:00:00", WebAPIErrorCode.None), ("4 20:00:01", WebAPIErrorCode.ShopFreeRecruitInvalid),
            ("5 03:59:59", WebAPIErrorCode.ShopFreeRecruitInvalid),
            ("5 04:00:00", WebAPIErrorCode.None), ("5 04:00:01", WebAPIErrorCode.ShopFreeRecruitInvalid),
        })
        {
            guest.Now = DateTime.Parse($"2027-01-{time}", null);
            // The time serves as the message, so a failure tells which step it was.
            Assert.True(refusal == guest.Refusal(new ShopBuyGacha3Request { ShopUniqueId = 3, GoodsId = 10201, FreeRecruitId = 2 }), time);
        }
        Assert.Equal(gems, Gems(guest));
    }

    [Fact]
    public void Each_purchase_has_its_own_price_and_a_refreshed_shop_sells_one_of_each()
    {
        using var guest = new Guest { Now = Evening };
        guest.Give(ParcelType.Currency, Gem, 10_000);
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.MasterCoin, 400);
        var gems = Gems(guest);
        // Three cost 30, three 60, the rest 100.
        Assert.Equal(4, guest.Ask<ShopBuyAPResponse>(new ShopBuyAPRequest
        {
            ShopUniqueId = 201,
            PurchaseCount = 4
        }).ShopProductDB!.PurchaseCount);
        // Three at 30 and one at 60 make 150: the price rises in the middle of a single request.
        Assert.Equal(gems - 150, Gems(guest));
        // Four are bought already. Seven more make eleven and break the purchase limit; the six
        // asked for next make ten, which the limit allows, but their action points would be too
        // many. The limit is therefore checked before the points.
        Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit,
            guest.Refusal(new ShopBuyAPRequest { ShopUniqueId = 201, PurchaseCount = 7 }));
        Assert.Equal(WebAPIErrorCode.ShopCannotPurchaseActionPointLimitOver,
            guest.Refusal(new ShopBuyAPRequest { ShopUniqueId = 201, PurchaseCount = 6 }));
        Assert.Equal(WebAPIErrorCode.ShopAndGoodsNotMatched, guest.Refusal(Goods(1, 20007, 1)));
        Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit, guest.Refusal(Goods(1, 20001, -1)));
        // The last has no limit of its own.
        foreach (var count in new[] { 0, int.MaxValue, long.MaxValue, -4_291_967_296, -4_294_967_295 })
        {
            // Cut to 32 bits, the last two counts would turn into 3,000,000 and 1 and look like
            // honest purchases. The two largest would overflow once multiplied by a price.
            Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit, guest.Refusal(Goods(9, 20009, count)));
            Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new ShopBuyAPRequest { ShopUniqueId = 201, PurchaseCount = count }));
        }
        // Shop and goods do not go together in this call. The Doviru call below refuses the same
        // pair with another code.
        Assert.Equal(WebAPIErrorCode.ShopAndGoodsNotMatched, guest.Refusal(Goods(402, 24002, 1)));
        Assert.Equal(WebAPIErrorCode.ShopInvalidGoods, guest.Refusal(new ShopBuyAPRequest { ShopUniqueId = 1, PurchaseCount = 1 }));

        // Twenty pieces at 1, then some at 2.
        ShopBuyDoviruRequest Pieces(long count) =>
            new() { ShopUniqueId = 401, GoodsUniqueId = 24001, CharacterUniqueId = 10001, PurchaseCount = count };
        guest.Ask<ShopBuyDoviruResponse>(Pieces(23));
        // 20 pieces at 1 and 3 at 2 make 26, again across a step in the price within one request.
        Assert.Equal(400 - 26, guest.Purse.CurrencyDict[CurrencyTypes.MasterCoin]);
        Assert.Equal(23, guest.Ask<ShopListResponse>(new ShopListRequest()).ShopDoviruHistoryDBs!.Single(bought =>
            bought.CharacterUniqueId == 10001).PurchaseCount);
        Assert.Equal(WebAPIErrorCode.ShopInvalidGoods,
            guest.Refusal(new ShopBuyDoviruRequest
            {
                ShopUniqueId = 402,
                GoodsUniqueId = 24002,
                CharacterUniqueId = 10001,
                PurchaseCount = 1
            }));

        var offer = List(guest, ShopCategoryType.Raid).ShopProductList!;
        Assert.Equal(6, offer.Count);
        // Looking again must show the same six in the same order, since a listing is not a
        // refresh.
        Assert.Equal(offer.Select(product => product.ShopExcelId),
            List(guest, ShopCategoryType.Raid).ShopProductList!.Select(product => product.ShopExcelId));
        guest.Give(ParcelType.Item, 9101, 500);
        guest.Give(ParcelType.Item, 9102, 500);
        var all = new ShopBuyRefreshMerchandiseRequest { ShopUniqueIds = offer.ConvertAll(product => product.ShopExcelId) };
        Assert.All(guest.Ask<ShopBuyRefreshMerchandiseResponse>(all).ShopProductDB!, product => Assert.True(product.SoldOut));
        // A new request object with the same ids, so this is a second purchase and not the first
        // one sent again.
        Assert.Equal(WebAPIErrorCode.ShopExceedPurchaseCountLimit,
            guest.Refusal(new ShopBuyRefreshMerchandiseRequest { ShopUniqueIds = all.ShopUniqueIds }));
        gems = Gems(guest);
        for (var i = 1; i <= 4; i++)
            Assert.Equal(i, guest.Ask<ShopRefreshResponse>(
                new ShopRefreshRequest { ShopCategoryType = ShopCategoryType.Raid }).ShopInfoDB!.ManualRefreshCount);
        // The four refreshes cost 130 together, and a fifth on the same day is refused.
        Assert.Equal(gems - 130, Gems(guest));
        Assert.Equal(WebAPIErrorCode.ShopCannotNewGoodsRefresh,
            guest.Refusal(new ShopRefreshRequest { ShopCategoryType = ShopCategoryType.Raid }));
    }

    [Fact]
    public void Gems_tickets_free_draws_and_points_each_pay_what_was_shown()
    {
        using var guest = new Guest { Now = Evening };
        using var tables = guest.Server.Tables.Use();
        guest.Give(ParcelType.Currency, Gem, 3_000);
        guest.Give(ParcelType.Item, 9201, 1);
        var gems = Gems(guest);
        // Without a cost the request carries null, and the server goes by its own price, as the
        // free draws below show.
        ShopBuyGacha3Request Draw(long goods, ParcelInfo? cost = null, long free = 0, long shop = 1) =>
            new() { ShopUniqueId = shop, GoodsId = goods, FreeRecruitId = free, Cost = cost == null ? null : new ParcelCost(cost) };

        // The currency is right but the amount is not: ten draws cost 1200. The single ticket in
        // the next call is refused as well, since it pays for one draw, goods 10001, and not for
        // ten.
        Assert.Equal(WebAPIErrorCode.GachaCostNotValid, guest.Refusal(Draw(10010, new ParcelInfo(ParcelType.Currency, 4, 1))));
        Assert.Equal(WebAPIErrorCode.GachaCostNotValid, guest.Refusal(Draw(10010, new ParcelInfo(ParcelType.Item, 9201, 1))));
        var ten = guest.Ask<ShopBuyGacha3Response>(Draw(10010, new ParcelInfo(ParcelType.Currency, 4, 1200)));
        Assert.Equal(10, ten.GachaResults!.Count);
        // Exactly one of the two must be set; both or neither fails.
        Assert.All(ten.GachaResults, result => Assert.True(result.Character != null ^ result.Stone != null));
        Assert.Equal((gems - 1200, 10L),
            (ten.GemBonusRemain + ten.GemPaidRemain, ten.AcquiredItems.Single(item => item.UniqueId == Coin).StackCount));

        var one = guest.Ask<ShopBuyGacha3Response>(Draw(10001, new ParcelInfo(ParcelType.Item, 9201, 1)));
        // The used ticket is reported as a stack of 0 and not left out, and the gems stay where
        // the ten draws left them.
        Assert.Equal((1, gems - 1200, 0L),
            (one.GachaResults!.Count, one.GemBonusRemain + one.GemPaidRemain, Assert.Single(one.ConsumedItems!).StackCount));

        // RecruitCount counts draws and not calls, so two calls of ten tell 10 and then 20.
        for (var used = 10; used <= 20; used += 10)
            Assert.Equal(used, guest.Ask<ShopBuyGacha3Response>(Draw(10010, free: 1)).FreeRecruitHistoryDB!.RecruitCount);
        Assert.Equal(WebAPIErrorCode.ShopFreeRecruitInvalid, guest.Refusal(Draw(10001, free: 1)));
        Assert.Equal(gems - 1200, Gems(guest));

        // The first meeting brings eight faces that no new account has, and one of them has three stars.
        var welcome = guest.Ask<ShopBuyGacha3Response>(Draw(90101, shop: 901)).GachaResults!.ConvertAll(static result => result.CharacterId);
        Assert.Equal((10, true), (welcome.Count, welcome.Contains(10002)));
        // Except also drops duplicates, so this asks for eight different students outside the five
        // named.
        Assert.True(welcome.Except([10001, 10003, 10004, 10006, 10009]).Count() >= 8);
        Assert.Equal(WebAPIErrorCode.GachaCostNotValid, guest.Refusal(Draw(90101, shop: 901)));

        guest.Give(ParcelType.Item, Coin, 500);
        // The item has the same number as the student. No stack yet counts as 0, and choosing the
        // student must make it grow.
        var before = guest.Items.Find(item => item.UniqueId == 10001)?.StackCount ?? 0;
        var points = guest.Ask<ShopBuyGacha3Response>(Draw(15001, new ParcelInfo(ParcelType.Item, Coin, 200), shop: 2));
        Assert.Equal(10001, Assert.Single(points.GachaResults!).CharacterId);
        Assert.True(guest.Items.Single(item => item.UniqueId == 10001).StackCount > before);
        Assert.Equal(WebAPIErrorCode.ShopAndGoodsNotMatched, guest.Refusal(Draw(15002, shop: 2)));
    }

    /// <summary>Fourteen days from the account's first, and one more for an invitation that is still there.</summary>
    [Fact]
    public void A_newcomers_invitation_is_the_only_price_and_serves_once_within_its_time()
    {
        // Fifteen days after 4 March, 04:00: the fourteen and the one more. This moment is already
        // too late, and a second earlier is still in time.
        using var guest = new Guest { Now = new(2026, 3, 19, 4, 0, 0) };
        // Keeps the server's tables in use until the test ends, because DataManager is asked below
        // outside guest.Do.
        using var tables = guest.Server.Tables.Use();
        var gems = Gems(guest);
        ShopBuyGacha3Request Draw(ParcelInfo? cost = null) =>
            new() { ShopUniqueId = 6, GoodsId = 10610, Cost = cost == null ? null : new ParcelCost(cost) };
        Assert.Equal(WebAPIErrorCode.ShopNewbieGachaInvalid, guest.Refusal(Draw()));
        guest.Now = guest.Now.AddSeconds(-1);
        // Even a price of 0 gems is refused, so no other cost can stand in for the invitation.
        Assert.Equal(WebAPIErrorCode.GachaCostNotValid, guest.Refusal(Draw(new ParcelInfo(CurrencyTypes.Gem, 0))));
        var drawn = guest.Ask<ShopBuyGacha3Response>(Draw(new ParcelInfo(ParcelType.Item, 9205, 1))).GachaResults!;
        // The tenth result is held to SSR, while the other nine are left open.
        Assert.Equal((10, Rarity.SSR), (drawn.Count, DataManager.Need<CharacterData>().GetCharacterData(drawn[^1].CharacterId).Rarity));
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Draw()));
        Assert.Equal(gems, Gems(guest));

        // Here the invitation ends on 4 March at noon. The draw is then refused for its expiry,
        // although the request names no cost at all.
        using var late = new Guest(SampleWorld.TablesWith("Item", new()
        {
            ["Id"] = 9205,
            ["StackableMax"] = 1,
            ["ExpirationDateTime"] = "2026-03-04 12:00:00",
        }));
        Assert.Equal(WebAPIErrorCode.ItemOverExpirationDateTime, late.Refusal(Draw()));
    }

    [Fact]
    public void The_page_of_a_choice_names_all_who_can_be_chosen_and_tells_no_chances()
    {
        using var guest = new Guest();
        var page = RatesPage.Write(guest.Server.Tables, 7)!;
        using var _ = guest.Server.Tables.Use();
        var characters = DataManager.Need<CharacterData>();
        // One list entry is expected for each SSR student that the filter lets through, counted
        // from the same tables the page is written from.
        Assert.Equal(characters.GetCharacterIdsByStudentAndReleaseFilter().Count(id => characters.GetCharacterData(id).Rarity == Rarity.SSR),
            Regex.Count(page, "<li>"));
        Assert.DoesNotContain("%", page);
    }

    /// <summary>The page is what players are promised. It tells a rarity's share as "&lt;h2&gt;SSR 3%&lt;/h2&gt;".</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(5)]
    [InlineData(8)]
    [InlineData(9)]
    [InlineData(10)]
    [InlineData(11)]
    public void A_hundred_thousand_draws_match_the_page_of_rates(long banner)
    {
        const int Draws = 100_000;
        using var guest = new Guest();
        // Reads a share of 3% as 0.03, with a point as the decimal sign whatever the machine's
        // culture. A rarity named twice would make ToDictionary throw.
        var promised = Regex.Matches(RatesPage.Write(guest.Server.Tables, banner)!, "<h2>(\\w+) ([\\d.]+) ?%</h2>")
            .ToDictionary(static rate => Enum.Parse<Rarity>(rate.Groups[1].Value),
                static rate => double.Parse(rate.Groups[2].Value, CultureInfo.InvariantCulture) / 100);
        // This also fails when the pattern finds nothing on the page, since the sum is then 0.
        Assert.Equal(1, promised.Values.Sum(), 3);
        var counts = new Dictionary<Rarity, int>();
        guest.Do(call =>
        {
            var shop = DataManager.Need<ShopData>();
            shop.TryGetShopRecruitValue(banner, out var row);
            shop.TryGetGoodsParcelInfos(row.OneGachaGoodsId, out var goods);
            // The goods of a single draw lead to the group that is drawn from. Going to the ledger
            // with that group needs no gems and meets no purchase limit.
            var group = goods!.Find(static parcel => parcel.Key.Type == ParcelType.GachaGroup)!;
            foreach (var parcel in call.Ledger.Draw([new ParcelInfo(group.Key, Draws)], 1))
                if (DataManager.Need<CharacterData>().TryGetCharacterData(parcel.Key.Id, out var student))
                    counts[student.Rarity] = counts.GetValueOrDefault(student.Rarity) + 1;
        });
        // A share of 3% means 3000 draws, and 2700 to 3300 are accepted. A rarity that is promised
        // but never drawn fails too, because counts has no entry for it.
        Assert.All(promised, rate => Assert.InRange(counts[rate.Key], Draws * rate.Value * 0.9, Draws * rate.Value * 1.1));
    }

    [Fact]
    public void What_has_expired_is_told_once_and_its_worth_comes_by_mail()
    {
        using var guest = new Guest(SampleWorld.TablesWith("Item", new()
        {
            ["Id"] = 9301,
            ["StackableMax"] = 99,
            ["ExpirationDateTime"] = "2027-09-01 04:00:00",
            ["ExpiryChangeParcelType"] = "Currency",
            ["ExpiryChangeId"] = 1,
            ["ExpiryChangeAmount"] = 100,
        }));
        guest.Give(ParcelType.Item, 9301, 7);
        Assert.Empty(guest.Ask<ItemListResponse>(new ItemListRequest()).ExpiryItemDBs!);
        // The very second of the expiry date already counts as expired.
        guest.Now = new(2027, 9, 1, 4, 0, 0);
        var answer = guest.Ask<ItemListResponse>(new ItemListRequest());
        Assert.Equal([(9301L, 7L)], answer.ExpiryItemDBs!.Select(item => (item.UniqueId, item.StackCount)));
        Assert.DoesNotContain(answer.ItemDBs!, item => item.UniqueId == 9301);
        Assert.Empty(guest.Ask<ItemListResponse>(new ItemListRequest()).ExpiryItemDBs!);
        // Looked up after two further listings, so a single mail shows that the worth was sent
        // once. Seven items at 100 each make 700.
        var mail = Assert.Single(guest.Ask<MailListResponse>(new MailListRequest()).MailDBs!,
            mail => mail.Type == MailType.ExpiryChangeItem);
        Assert.Equal(700, Assert.Single(mail.ParcelInfos!).Amount);
    }

    [Fact]
    public void Every_fourth_point_that_stays_spent_brings_a_coin_and_a_week_brings_at_most_500()
    {
        using var guest = new Guest { Now = new(2026, 3, 8, 12, 0, 0) };
        long Coins() => guest.Purse.CurrencyDict[CurrencyTypes.MasterCoin];
        var points = new ParcelInfo(CurrencyTypes.ActionPoint, 10);
        guest.Do(call => call.Ledger.Pay([points]));
        guest.Do(call => call.Ledger.Pay([points]));
        // Two payments of 10 bring 5 coins. Rounding each down by itself would give 2 and 2, so
        // the rest of one payment is carried into the next.
        Assert.Equal(5, Coins());
        for (var i = 0; i < 20; i++)
        {
            guest.Do(call => call.Ledger.Pay([points]));
            guest.Do(call => call.Ledger.Refund([points]));
        }
        // Twenty payments of 10 would bring 50 coins if taking them back did not count. At most 3
        // may be gained.
        Assert.InRange(Coins(), 5, 8);

        for (var i = 0; i < 3; i++)
        {
            guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 900);
            guest.Do(call => call.Ledger.Pay(CurrencyTypes.ActionPoint, 900));
        }
        // 2700 points would be worth 675 coins, but the week stops at 500, the first five
        // included.
        Assert.Equal(500, Coins());
        // Monday at four opens a new week. The 40 points bring their 10 coins, and what went past
        // the limit before is not made up for.
        guest.Now = new(2026, 3, 9, 4, 0, 0);
        guest.Do(call => call.Ledger.Pay(CurrencyTypes.ActionPoint, 40));
        Assert.Equal(510, Coins());
    }
}
