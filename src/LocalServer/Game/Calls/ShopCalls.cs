using Zorv.Accounts;
using Zorv.Rules;

namespace Zorv.LocalServer;

/// <summary>Shops: what they offer now, and what each single purchase takes and gives.</summary>
internal static class ShopCalls
{
    /// <summary>Each purchase of a call is worked out by itself, and some products have no limit.</summary>
    private const int MostAtOnce = 10_000;

    public static void Register(GameServer server)
    {
        server.On<ShopListRequest, ShopListResponse>(static (call, request) => new()
        {
            ShopInfos = [.. (request.CategoryList ?? []).Distinct().Select(category => Show(call, category))],
            ShopDoviruHistoryDBs = [.. call.Read(Books.Shops).Stones.Select(static bought =>
                new ShopDoviruHistoryDB { CharacterUniqueId = bought.Key, PurchaseCount = bought.Value })],
        });
        server.On<ShopBuyMerchandiseRequest, ShopBuyMerchandiseResponse>(static (call, request) =>
        {
            if (request.IsRefreshGoods)
                return request.PurchaseCount == 1 ? new() { ShopProductDB = BuyOffered(call, request.ShopUniqueId) }
                    : throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, "There is one of each.");
            var product = Product(request.ShopUniqueId, call.Now);
            // These have calls of their own, which ask for more.
            if (product.CategoryType is ShopCategoryType.SecretStone or ShopCategoryType.RecruitSellection
                || !product.GoodsId.Contains(request.GoodsId))
                throw new GameError(WebAPIErrorCode.ShopAndGoodsNotMatched,
                    $"The product {product.UniqueId} has no goods {request.GoodsId}.");
            return new() { ShopProductDB = Buy(call, product, request.PurchaseCount) };
        });
        server.On<ShopBuyAPRequest, ShopBuyAPResponse>(static (call, request) =>
        {
            var product = Product(request.ShopUniqueId, call.Now);
            if (product.CategoryType != ShopCategoryType.Ap)
                throw new GameError(WebAPIErrorCode.ShopInvalidGoods, $"The product {product.UniqueId} gives no points.");
            call.Did(MissionCompleteConditionType.Reset_ShopBuyActionPointCount, request.PurchaseCount);
            return new() { ShopProductDB = Buy(call, product, request.PurchaseCount) };
        });
        server.On<ShopBuyDoviruRequest, ShopBuyDoviruResponse>(BuyStones);
        server.On<ShopBuyRefreshMerchandiseRequest, ShopBuyRefreshMerchandiseResponse>(static (call, request) =>
            new() { ShopProductDB = [.. (request.ShopUniqueIds ?? []).Select(id => BuyOffered(call, id))] });
        server.On<ShopRefreshRequest, ShopRefreshResponse>(Refresh);
    }

    private static ShopData Rows => DataManager.Need<ShopData>();

    private static ShopInfoDB Show(ServerCall call, ShopCategoryType category)
    {
        var shown = new ShopInfoDB { Category = category, ShopProductList = [] };
        if (!Rows.TryGetShopInfoExcelDataForCommonShop(category, out var shop)
            || !TimeService.Between(call.Now, shop.OpenPeriodFrom, shop.OpenPeriodTo))
            return shown;
        if (shop.IsRefresh)
        {
            var offer = Offer(call, shop);
            shown.IsRefresh = true;
            shown.ManualRefreshCount = offer.ByHand;
            shown.LastAutoRefreshDate = offer.Since;
            shown.NextAutoRefreshDate = offer.Until;
            shown.ShopProductList.AddRange(offer.Products.Select(bought => Rows.FindShopRefreshExcel(bought.Key) is ShopRefreshExcelData row
                ? new ShopProductDB(row) { PurchaseCount = bought.Value } : null).OfType<ShopProductDB>()
                .OrderBy(static product => product.DisplayOrder));
        }
        // Of pieces the client makes its own list, by the students it has.
        else if (category != ShopCategoryType.SecretStone)
            shown.ShopProductList.AddRange((Rows.GetShopExcelByShopCategory(0, category) ?? [])
                .Where(product => Rows.IsShopProductOpen(product.UniqueId, call.Now))
                .OrderBy(static product => product.DisplayOrder)
                .Select(product => new ShopProductDB(product)
                {
                    PurchaseCount = call.Read(Books.Shops)
                    .CountOf(product.UniqueId, call.Now)
                }));
        return shown;
    }

    // Products that stay.

    private static ShopExcelData Product(long id, DateTime now)
    {
        if (!Rows.TryGetShopExcelData(id, out var product) || product.EventContentId != 0)
            throw new GameError(WebAPIErrorCode.ShopExcelNotFound, $"There is no product {id}.");
        if (!Rows.IsShopProductOpen(id, now) || !Rows.TryGetShopInfoExcelDataForCommonShop(product.CategoryType, out var shop)
            || !TimeService.Between(now, shop.OpenPeriodFrom, shop.OpenPeriodTo))
            throw new GameError(WebAPIErrorCode.ShopNotOpened, $"The product {id} isn't sold now.");
        return product;
    }

    private static ShopProductDB Buy(ServerCall call, ShopExcelData product, long count)
    {
        var purchases = call.Change(Books.Shops).Purchases;
        var record = purchases.Find(known => known.ShopExcelId == product.UniqueId);
        if (record == null)
            purchases.Add(record = new()
            {
                AccountId = call.Account,
                ShopExcelId = product.UniqueId,
                PurchaseCountResetType = product.PurchaseCountResetType
            });
        if (count is < 1 or > MostAtOnce
            || !ProductPurchaseCountService.TryResetPurchaseCountAndUpdateLastPurchaseDate(record, product, (int)count,
            call.Now))
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, $"{count} more of {product.UniqueId} can't be bought.");
        Settle(call, Enumerable.Range(record.PurchaseCount, (int)count)
            .Select(step => (ShopData.GetGoodsId(product.GoodsId, step, product.PurchaseCountLimit), (long)step)),
            product.RestrictBuyWhenInventoryFull);
        record.PurchaseCount += (int)count;
        record.ResetDate = ProductPurchaseCountService.CalculatePurchaseCountResetDate(product, call.Now);
        return new ShopProductDB(product) { PurchaseCount = record.PurchaseCount };
    }

    /// <summary>Each purchase by its own goods and its own step, paid in one sum.</summary>
    private static void Settle(ServerCall call, IEnumerable<(long Goods, long Step)> purchases, bool needsRoom = false)
    {
        var (costs, rewards) = (new List<ParcelInfo>(), new List<ParcelInfo>());
        foreach (var (id, step) in purchases)
        {
            if (!Rows.TryGetValue(id, out var cost, out var reward) || !Rows.TryGetValue(id, out var goods))
                throw new GameError(WebAPIErrorCode.ShopGoodsNotFound, $"There are no goods {id}.");
            costs.AddRange(goods.ConsumeExtraStepLength == 0 ? cost.ParcelInfos
                : cost.ParcelInfos.Select(parcel => new ParcelInfo(parcel.Key, ShopData.GetCurrentStepConsumeExtraAmount(goods, step))));
            rewards.AddRange(reward);
            call.Did(MissionCompleteConditionType.Reset_BuyShopGoods, 1, id);
            call.Did(MissionCompleteConditionType.Reset_ShopBuyCount);
        }
        rewards = ParcelService.Total(rewards);
        foreach (var reward in rewards)
            if (reward.Key == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.ActionPoint)
                && DataManager.Need<CurrencyData>().TryGetValue(CurrencyTypes.ActionPoint, out var row)
                && row.OverChargeLimit > 0
                && call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint) + reward.Amount > row.OverChargeLimit)
                throw new GameError(WebAPIErrorCode.ShopCannotPurchaseActionPointLimitOver, "So many points can't be kept.");
        if (needsRoom && !call.Ledger.HasRoom(rewards))
            throw new GameError(WebAPIErrorCode.ShopRestrictBuyWhenInventoryFull, "The bag has no room for it.");
        call.Ledger.Pay(costs);
        call.Ledger.Give(rewards);
    }

    /// <summary>Pieces are sold for students that are here, and no more of them than stars and weapon can still take.</summary>
    private static ShopBuyDoviruResponse BuyStones(ServerCall call, ShopBuyDoviruRequest request)
    {
        var product = Product(request.ShopUniqueId, call.Now);
        var student = call.Read(Books.Characters).Find(known => known.UniqueId == request.CharacterUniqueId)
            ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, "She isn't here yet.");
        var goods = product.GoodsId.FirstOrDefault();
        if (product.CategoryType != ShopCategoryType.SecretStone || goods != request.GoodsUniqueId
            || !Rows.TryGetGoodsParcelInfos(goods, out var rewards)
            || rewards.Find(reward => reward.Key == new ParcelKeyPair(ParcelType.Item, student.UniqueId)) is not ParcelInfo pieces)
            throw new GameError(WebAPIErrorCode.ShopInvalidGoods, "The goods are for another student.");
        var stones = call.Change(Books.Shops).Stones;
        var (bought, count) = (stones.GetValueOrDefault(student.UniqueId), request.PurchaseCount);
        if (count is < 1 or > MostAtOnce || (product.PurchaseCountLimit > 0 && count > product.PurchaseCountLimit - bought))
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, $"{count} more can't be bought.");
        var weapon = call.Read(Books.Weapons).Find(known => known.BoundCharacterServerId == student.ServerId);
        var need = CharacterDBService.CalcRemainDoviruCountForMaxGrade(true, student.UniqueId, student.StarGrade,
            weapon?.StarGrade ?? 1) - call.Ledger.Count(pieces.Key);
        if ((count - 1) * pieces.Amount >= need)
            throw new GameError(WebAPIErrorCode.ShopDoviruOverPurchase, "She has no use for so many.");
        Settle(call, Enumerable.Range(0, (int)count).Select(i => (goods, bought + i)));
        stones[student.UniqueId] = bought + count;
        return new() { ShopProductDB = new ShopProductDB(product) { PurchaseCount = bought + count } };
    }

    // Products that change.

    /// <summary>One of each group, by weight. It stays until its date, however often it is looked at.</summary>
    private static ShopOffer Offer(ServerCall call, ShopInfoExcelData shop)
    {
        var offers = call.Read(Books.Shops).Offers;
        if (offers.TryGetValue(shop.CategoryType, out var offer) && call.Now < offer.Until && offer.Since <= call.Now)
            return offer;
        offer = new()
        {
            Since = shop.CalcRecentRefreshTime(call.Now),
            Until = shop.CalcNextRefreshTime(call.Now),
            ByHand = offer?.ByHand ?? 0,
            LastByHand = offer?.LastByHand ?? default
        };
        if (!TimeService.IsSameDay(offer.LastByHand, call.Now))
            offer.ByHand = 0;
        offer.Products = Draw(call, shop);
        return call.Change(Books.Shops).Offers[shop.CategoryType] = offer;
    }

    private static Dictionary<long, long> Draw(ServerCall call, ShopInfoExcelData shop) =>
        (Rows.GetShopRefreshExcelListByCategory(0, shop.CategoryType) ?? []).Where(static row => !row.IsLegacy)
        .GroupBy(static row => row.RefreshGroup).OrderBy(static group => group.Key)
            .Select(group => GachaService.PickOne([.. group.Select(static row => KeyValuePair.Create(row.UniqueId, row.Prob))],
                call.Random)).Where(static id => id != -1).ToDictionary(static id => id, static _ => 0L);

    private static ShopProductDB BuyOffered(ServerCall call, long id)
    {
        if (!Rows.TryGetShopRefreshExcelData(id, out var row) || !Rows.TryGetShopInfoExcelDataForCommonShop(row.CategoryType, out var shop))
            throw new GameError(WebAPIErrorCode.ShopExcelNotFound, $"There is no product {id}.");
        var offer = Offer(call, shop);
        if (!offer.Products.TryGetValue(id, out var bought))
            throw new GameError(WebAPIErrorCode.ShopNotOpened, $"The product {id} isn't offered now.");
        if (bought > 0)
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, "There is one of each.");
        call.Change(Books.Shops);
        Settle(call, [(row.GoodsId, 0)]);
        offer.Products[id] = 1;
        return new ShopProductDB(row) { PurchaseCount = 1 };
    }

    /// <summary>New products at a rising price; the date of the next free ones stays.</summary>
    private static ShopRefreshResponse Refresh(ServerCall call, ShopRefreshRequest request)
    {
        if (!Rows.TryGetShopInfoExcelDataForCommonShop(request.ShopCategoryType, out var shop) || !shop.IsRefresh)
            throw new GameError(WebAPIErrorCode.ShopCannotRefresh, "The shop always offers the same.");
        var offer = Offer(call, shop);
        if (!TimeService.IsSameDay(offer.LastByHand, call.Now))
            offer.ByHand = 0;
        if (offer.ByHand >= shop.RefreshableCount || (offer.Until - call.Now).TotalSeconds <= ShopData.BlockRefreshSecond)
            throw new GameError(WebAPIErrorCode.ShopCannotNewGoodsRefresh, "It was refreshed often enough, or does so by itself at once.");
        call.Ledger.Pay(ProductPurchaseCountService.FindExcelAndCostForRefreshProductList(0, shop.CategoryType, offer.ByHand).Cost
            ?? throw new GameError(WebAPIErrorCode.ShopCannotRefresh, "The refresh has no price."));
        call.Change(Books.Shops);
        offer.ByHand = offer.ByHand + 1;
        offer.LastByHand = call.Now;
        offer.Products = Draw(call, shop);
        return new() { ShopInfoDB = Show(call, shop.CategoryType) };
    }
}
