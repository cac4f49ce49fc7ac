/*
 * Takes the shop calls and hands the work to a ShopCounter for the common shops, made anew for
 * each request. Kept products go through Product and Buy, and products of a changing offer through
 * BuyOffered. Student pieces have their own path in BuyStones: it counts purchases by student in
 * the shop book's Stones, does its own limit checks, and uses the counter only to find the product
 * and to settle.
 */
namespace Zorv.LocalServer;

/// <summary>Shops: what they offer now, and what each single purchase takes and gives.</summary>
internal static class ShopCalls
{
    public static void Register(GameServer server)
    {
        // A missing category list is taken as empty, and a category named twice is shown once. One
        // counter serves the whole list.
        server.On<ShopListRequest, ShopListResponse>(static (call, request) => new()
        {
            ShopInfos = [.. (request.CategoryList ?? []).Distinct().Select(new ShopCounter(call).Show)],
            ShopDoviruHistoryDBs = [.. call.Read(Books.Shops).Stones.Select(static bought =>
                new ShopDoviruHistoryDB { CharacterUniqueId = bought.Key, PurchaseCount = bought.Value })],
        });
        server.On<ShopBuyMerchandiseRequest, ShopBuyMerchandiseResponse>(static (call, request) =>
        {
            var counter = new ShopCounter(call);
            // With this flag the id names a row of the changing offer and not a kept product, so
            // it is looked up by BuyOffered. An offered product is sold once, hence the fixed
            // count.
            if (request.IsRefreshGoods)
                return request.PurchaseCount == 1 ? new() { ShopProductDB = counter.BuyOffered(request.ShopUniqueId) }
                    : throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, "There is one of each.");
            var product = counter.Product(request.ShopUniqueId);
            // These have calls of their own, which ask for more.
            if (product.CategoryType is ShopCategoryType.SecretStone or ShopCategoryType.RecruitSellection
                || !product.GoodsId.Contains(request.GoodsId))
                throw new GameError(WebAPIErrorCode.ShopAndGoodsNotMatched,
                    $"The product {product.UniqueId} has no goods {request.GoodsId}.");
            return new() { ShopProductDB = counter.Buy(product, request.PurchaseCount) };
        });
        server.On<ShopBuyAPRequest, ShopBuyAPResponse>(static (call, request) =>
        {
            var counter = new ShopCounter(call);
            var product = counter.Product(request.ShopUniqueId);
            // The call reports a mission for buying action points, so products of other categories
            // are turned away. The mission gets the number of purchases and not of points: buying
            // 3 times reports 3.
            if (product.CategoryType != ShopCategoryType.Ap)
                throw new GameError(WebAPIErrorCode.ShopInvalidGoods, $"The product {product.UniqueId} gives no points.");
            call.Did(MissionCompleteConditionType.Reset_ShopBuyActionPointCount, request.PurchaseCount);
            return new() { ShopProductDB = counter.Buy(product, request.PurchaseCount) };
        });
        server.On<ShopBuyDoviruRequest, ShopBuyDoviruResponse>(BuyStones);
        // The ids are bought one after another by the same counter. An id that comes twice fails
        // the second time, as BuyOffered has marked it bought by then.
        server.On<ShopBuyRefreshMerchandiseRequest, ShopBuyRefreshMerchandiseResponse>(static (call, request) =>
            new() { ShopProductDB = [.. (request.ShopUniqueIds ?? []).Select(new ShopCounter(call).BuyOffered)] });
        server.On<ShopRefreshRequest, ShopRefreshResponse>(static (call, request) =>
            new() { ShopInfoDB = new ShopCounter(call).Refresh(request.ShopCategoryType) });
    }

    /// <summary>Pieces are sold for students that are here, and no more of them than stars and weapon can still take.</summary>
    private static ShopBuyDoviruResponse BuyStones(ServerCall call, ShopBuyDoviruRequest request)
    {
        var counter = new ShopCounter(call);
        var product = counter.Product(request.ShopUniqueId);
        var student = call.Read(Books.Characters).Find(known => known.UniqueId == request.CharacterUniqueId)
            ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, "She isn't here yet.");
        var goods = product.GoodsId.FirstOrDefault();
        // Only the first goods of the product are used. They must contain the item whose id equals
        // the student's own id, which ties the pieces to her and also tells how many one purchase
        // brings.
        if (product.CategoryType != ShopCategoryType.SecretStone || goods != request.GoodsUniqueId
            || !DataManager.Need<ShopData>().TryGetGoodsParcelInfos(goods, out var rewards)
            || rewards.Find(reward => reward.Key == new ParcelKeyPair(ParcelType.Item, student.UniqueId)) is not ParcelInfo pieces)
            throw new GameError(WebAPIErrorCode.ShopInvalidGoods, "The goods are for another student.");
        var stones = call.Change(Books.Shops).Stones;
        var (bought, count) = (stones.GetValueOrDefault(student.UniqueId), request.PurchaseCount);
        // A limit of zero or less means none. With a limit of 20 and 15 bought, 5 more pass and 6
        // don't. The count bought is kept by student.
        if (count is < 1 or > ShopCounter.MostAtOnce || (product.PurchaseCountLimit > 0 && count > product.PurchaseCountLimit - bought))
            throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, $"{count} more can't be bought.");
        var weapon = call.Read(Books.Weapons).Find(known => known.BoundCharacterServerId == student.ServerId);
        // What she can still take, less the pieces already in the bag. Without a weapon the
        // reckoning starts from weapon grade 1.
        var need = CharacterDBService.CalcRemainDoviruCountForMaxGrade(true, student.UniqueId, student.StarGrade,
            weapon?.StarGrade ?? 1) - call.Ledger.Count(pieces.Key);
        // Only the last purchase may go past the need. If she needs 25 and each purchase brings
        // 10, then 3 pass, since two bring just 20, but 4 are refused, since three bring 30
        // already. With no need left even a single one is refused.
        if ((count - 1) * pieces.Amount >= need)
            throw new GameError(WebAPIErrorCode.ShopDoviruOverPurchase, "She has no use for so many.");
        // The steps go on from what was bought before, so a price that rises by step doesn't start
        // over: after 5 purchases, 3 more are steps 5, 6 and 7. The new count is stored only once
        // this has gone through.
        counter.Settle(Enumerable.Range(0, (int)count).Select(i => (goods, bought + i)));
        stones[student.UniqueId] = bought + count;
        return new() { ShopProductDB = new ShopProductDB(product) { PurchaseCount = bought + count } };
    }
}
