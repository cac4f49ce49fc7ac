/*
 * Works out shop lists, purchases and refreshes for one call, either for the common shops or, with
 * an event id, for that event's shops. Kept products are found by Product and sold by Buy, which
 * counts them in the book's Purchases. Changing products live in the book's Offers: Offer keeps or
 * renews them, BuyOffered sells them, and Refresh draws new ones for a price. Both kinds of sale
 * meet in Settle, which checks limits and room before it pays and gives. Purchase counts are
 * raised only after Settle returns.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.LocalServer;

/// <summary>What shops offer now, and what each single purchase takes and gives: the common ones, or those of one event.</summary>
internal sealed class ShopCounter(ServerCall call, long eventContentId = 0)
{
    /// <summary>Each purchase of a call is worked out by itself, and some products have no limit.</summary>
    public const int MostAtOnce = 10_000;

    private static ShopData Rows => DataManager.Need<ShopData>();

    /// <summary>
    /// Event id zero stands for the common shops here and throughout the class; an event keeps its
    /// shop inside its own event book.
    /// </summary>
    private ShopBook Book => eventContentId == 0 ? call.Read(Books.Shops) : call.Read(Books.Event(eventContentId)).Shop;

    /// <summary>
    /// Asks for the same book as Book does, but for writing. BuyOffered and Refresh drop the
    /// result, since they already hold the offer that they go on to alter.
    /// </summary>
    private ShopBook Changed() => eventContentId == 0 ? call.Change(Books.Shops) : call.Change(Books.Event(eventContentId)).Shop;

    /// <summary>An event's shops open and close with the event; the common ones have dates of their own.</summary>
    private bool TryFind(ShopCategoryType category, [NotNullWhen(true)] out ShopInfoExcelData? shop) => eventContentId == 0
        ? Rows.TryGetShopInfoExcelDataForCommonShop(category, out shop) && TimeService.Between(call.Now, shop.OpenPeriodFrom, shop.OpenPeriodTo)
        : Rows.TryGetShopInfoExcelDataByKeyPair(eventContentId, category, out shop);

    /// <summary>
    /// An unknown or closed shop gives an empty list and no error, so one such category doesn't
    /// spoil the answer for the others. For a changing shop this may also draw and store a new
    /// offer.
    /// </summary>
    public ShopInfoDB Show(ShopCategoryType category)
    {
        var shown = new ShopInfoDB { EventContentId = eventContentId, Category = category, ShopProductList = [] };
        if (!TryFind(category, out var shop))
            return shown;
        if (shop.IsRefresh)
        {
            var offer = Offer(shop);
            shown.IsRefresh = true;
            shown.ManualRefreshCount = offer.ByHand;
            shown.LastAutoRefreshDate = offer.Since;
            shown.NextAutoRefreshDate = offer.Until;
            // An offered id whose row can't be found becomes null, and OfType drops it, so the
            // rest of the offer is still shown.
            shown.ShopProductList.AddRange(offer.Products.Select(bought => Rows.FindShopRefreshExcel(bought.Key) is ShopRefreshExcelData row
                ? new ShopProductDB(row) { PurchaseCount = bought.Value } : null).OfType<ShopProductDB>()
                .OrderBy(static product => product.DisplayOrder));
        }
        // Of pieces the client makes its own list, by the students it has.
        else if (category != ShopCategoryType.SecretStone)
            shown.ShopProductList.AddRange((Rows.GetShopExcelByShopCategory(eventContentId, category) ?? [])
                .Where(product => Rows.IsShopProductOpen(product.UniqueId, call.Now))
                .OrderBy(static product => product.DisplayOrder)
                .Select(product => new ShopProductDB(product) { PurchaseCount = Book.CountOf(product.UniqueId, call.Now) }));
        return shown;
    }

    // Products that stay.

    public ShopExcelData Product(long id)
    {
        // A product of another event, or an event product asked for at the common counter, is
        // treated as unknown.
        if (!Rows.TryGetShopExcelData(id, out var product) || product.EventContentId != eventContentId)
            throw new GameError(WebAPIErrorCode.ShopExcelNotFound, $"There is no product {id}.");
        // The product's own dates and its shop must both allow the sale; a product still within
        // its dates isn't sold from a closed shop.
        if (!Rows.IsShopProductOpen(id, call.Now) || !TryFind(product.CategoryType, out var shop))
            throw new GameError(WebAPIErrorCode.ShopNotOpened, $"The product {id} isn't sold now.");
        return product;
    }

    /// <summary>
    /// The product should come from Product, which checks that it is on sale; here only the count
    /// and the limit are checked.
    /// </summary>
    public ShopProductDB Buy(ShopExcelData product, long count)
    {
        var purchases = Changed().Purchases;
        var record = purchases.Find(known => known.ShopExcelId == product.UniqueId);
        // The first purchase of a product makes its record, so the limit check below has something
        // to work on.
        if (record == null)
            purchases.Add(record = new()
            {
                EventContentId = eventContentId,
                AccountId = call.Account,
                ShopExcelId = product.UniqueId,
                PurchaseCountResetType = product.PurchaseCountResetType
            });
        // The range is tested first, so the casts to int can't cut the count. The service must run
        // before the steps are made, because they start from the record's count, which it may
        // reset.
        if (count is < 1 or > MostAtOnce || !ProductPurchaseCountService.TryResetPurchaseCountAndUpdateLastPurchaseDate(record, product, (int)count,
            call.Now))
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, $"{count} more of {product.UniqueId} can't be bought.");
        // Every unit gets its own step, counted from the purchases so far: with 2 bought and 3
        // wanted the steps are 2, 3 and 4. The step picks the goods from the product's list, so
        // units of one purchase may differ in price and content.
        Settle(Enumerable.Range(record.PurchaseCount, (int)count)
            .Select(step => (ShopData.GetGoodsId(product.GoodsId, step, product.PurchaseCountLimit), (long)step)),
            product.RestrictBuyWhenInventoryFull);
        // Raised only now, so a purchase that Settle refuses isn't counted.
        record.PurchaseCount += (int)count;
        record.ResetDate = ProductPurchaseCountService.CalculatePurchaseCountResetDate(product, call.Now);
        return new ShopProductDB(product) { PurchaseCount = record.PurchaseCount };
    }

    /// <summary>Each purchase by its own goods and its own step, paid in one sum.</summary>
    public void Settle(IEnumerable<(long Goods, long Step)> purchases, bool needsRoom = false)
    {
        // Everything is gathered first, so that the ledger is touched only when all the goods are
        // known and all checks have passed.
        var (costs, rewards) = (new List<ParcelInfo>(), new List<ParcelInfo>());
        foreach (var (id, step) in purchases)
        {
            if (!Rows.TryGetValue(id, out var cost, out var reward) || !Rows.TryGetValue(id, out var goods))
                throw new GameError(WebAPIErrorCode.ShopGoodsNotFound, $"There are no goods {id}.");
            // With a step length of zero the listed price holds. Otherwise the amount for this
            // step takes the place of the listed one, and only the kind of parcel is kept.
            costs.AddRange(goods.ConsumeExtraStepLength == 0 ? cost.ParcelInfos
                : cost.ParcelInfos.Select(parcel => new ParcelInfo(parcel.Key, ShopData.GetCurrentStepConsumeExtraAmount(goods, step))));
            rewards.AddRange(reward);
            call.Did(MissionCompleteConditionType.Reset_BuyShopGoods, 1, id);
            call.Did(MissionCompleteConditionType.Reset_ShopBuyCount);
        }
        // The check below looks at one reward at a time, so equal kinds must be summed first. With
        // 800 points and a limit of 999, two purchases of 120 would pass one by one at 920 but
        // together make 1040.
        rewards = ParcelService.Total(rewards);
        // Only action points are held to this limit, and a limit of zero means none. Reaching it
        // exactly is allowed.
        foreach (var reward in rewards)
            if (reward.Key == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.ActionPoint)
                && DataManager.Need<CurrencyData>().TryGetValue(CurrencyTypes.ActionPoint, out var row)
                && row.OverChargeLimit > 0
                && call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint) + reward.Amount > row.OverChargeLimit)
                throw new GameError(WebAPIErrorCode.ShopCannotPurchaseActionPointLimitOver, "So many points can't be kept.");
        // Tickets come by themselves, perhaps while the player is still asked whether to buy them.
        var isForNothing = rewards.Count > 0 && rewards.TrueForAll(reward =>
            reward.Key.Type == ParcelType.Currency && call.Ledger.Room((CurrencyTypes)reward.Key.Id) == 0);
        // A purchase is for nothing when all its rewards are currencies without room; one reward
        // of another kind is enough to let it through. Room for the whole is asked only where the
        // product demands it.
        if (isForNothing || needsRoom && !call.Ledger.HasRoom(rewards))
            throw new GameError(WebAPIErrorCode.ShopRestrictBuyWhenInventoryFull, "Bag or purse has no room for it.");
        // Paying comes first, so what is bought can't help to pay for itself.
        call.Ledger.Pay(costs);
        call.Ledger.Give(rewards);
    }

    // Products that change.

    /// <summary>One of each group, by weight. It stays until its date, however often it is looked at.</summary>
    private ShopOffer Offer(ShopInfoExcelData shop)
    {
        var offers = Book.Offers;
        // An offer holds from Since up to but not including Until. A clock that stands before
        // Since also ends it, so an offer from a later time isn't kept.
        if (offers.TryGetValue(shop.CategoryType, out var offer) && call.Now < offer.Until && offer.Since <= call.Now)
            return offer;
        // The refreshes made by hand are carried over, or the automatic renewal would bring their
        // price back to the start within the same day.
        offer = new()
        {
            Since = shop.CalcRecentRefreshTime(call.Now),
            Until = shop.CalcNextRefreshTime(call.Now),
            ByHand = offer?.ByHand ?? 0,
            LastByHand = offer?.LastByHand ?? default
        };
        // The first offer made on a new day begins again with no refreshes by hand.
        if (!TimeService.IsSameDay(offer.LastByHand, call.Now))
            offer.ByHand = 0;
        offer.Products = Draw(shop);
        return Changed().Offers[shop.CategoryType] = offer;
    }

    /// <summary>
    /// Gives the drawn product ids, each with zero purchases. Legacy rows are left out. The groups
    /// are put in order before drawing, so the random source is used in a fixed sequence. A pick of
    /// -1 means that the group gave nothing, and the offer is one product shorter.
    /// </summary>
    private Dictionary<long, long> Draw(ShopInfoExcelData shop) =>
        (Rows.GetShopRefreshExcelListByCategory(eventContentId, shop.CategoryType) ?? []).Where(static row => !row.IsLegacy)
        .GroupBy(static row => row.RefreshGroup).OrderBy(static group => group.Key)
            .Select(group => GachaService.PickOne([.. group.Select(static row => KeyValuePair.Create(row.UniqueId, row.Prob))],
                call.Random)).Where(static id => id != -1).ToDictionary(static id => id, static _ => 0L);

    public ShopProductDB BuyOffered(long id)
    {
        if (!Rows.TryGetShopRefreshExcelData(id, out var row) || row.EventContentId != eventContentId
            || !TryFind(row.CategoryType, out var shop))
            throw new GameError(WebAPIErrorCode.ShopExcelNotFound, $"There is no product {id}.");
        // This renews an offer whose time is over, so a product that the client still shows from
        // the old one is refused below unless it was drawn again.
        var offer = Offer(shop);
        if (!offer.Products.TryGetValue(id, out var bought))
            throw new GameError(WebAPIErrorCode.ShopNotOpened, $"The product {id} isn't offered now.");
        if (bought > 0)
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, "There is one of each.");
        Changed();
        // These goods are settled at step 0, since each is bought once at most per offer. The mark
        // that it is sold follows after, so a refused payment leaves it on offer.
        Settle([(row.GoodsId, 0)]);
        offer.Products[id] = 1;
        return new ShopProductDB(row) { PurchaseCount = 1 };
    }

    /// <summary>New products at a rising price; the date of the next free ones stays.</summary>
    public ShopInfoDB Refresh(ShopCategoryType category)
    {
        if (!TryFind(category, out var shop) || !shop.IsRefresh)
            throw new GameError(WebAPIErrorCode.ShopCannotRefresh, "The shop always offers the same.");
        var offer = Offer(shop);
        // Offer resets the count only when it makes a new offer. One that has lasted past the
        // change of day still carries the old count, so it is reset here too.
        if (!TimeService.IsSameDay(offer.LastByHand, call.Now))
            offer.ByHand = 0;
        // Refused when the day's refreshes are used up, and also shortly before the automatic
        // renewal, when the player would pay for products soon to be replaced.
        if (offer.ByHand >= shop.RefreshableCount || (offer.Until - call.Now).TotalSeconds <= ShopData.BlockRefreshSecond)
            throw new GameError(WebAPIErrorCode.ShopCannotNewGoodsRefresh, "It was refreshed often enough, or does so by itself at once.");
        // The price is looked up with the count before it is raised: the day's first refresh asks
        // for 0, the second for 1. A missing price is an error and not a free refresh.
        call.Ledger.Pay(ProductPurchaseCountService.FindExcelAndCostForRefreshProductList(eventContentId, shop.CategoryType, offer.ByHand).Cost
            ?? throw new GameError(WebAPIErrorCode.ShopCannotRefresh, "The refresh has no price."));
        Changed();
        offer.ByHand = offer.ByHand + 1;
        offer.LastByHand = call.Now;
        // The new draw starts with zero purchases, so a product bought from the former offer can
        // be bought again if it is drawn again.
        offer.Products = Draw(shop);
        return Show(shop.CategoryType);
    }
}
