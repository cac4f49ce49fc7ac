/*
 * Serves the shops of an event: listing, refreshing and buying. Each request gets a ShopCounter
 * from Counter, which first checks that the event's shop season is still rewardable, so buying can
 * go on after play has ended. Buy separates goods of a refreshed offer from fixed products, and a
 * fixed product can also unlock pieces of the event's collection.
 */
namespace Zorv.LocalServer;

/// <summary>Shops of an event take only its coins.</summary>
internal static class EventShopCalls
{
    public static void Register(GameServer server)
    {
        // Counter runs once, before any category is shown, so a closed shop is refused even for an
        // empty list.
        server.On<EventContentShopListRequest, EventContentShopListResponse>(static (call, request) => new()
        {
            ShopInfos = [.. (request.CategoryList ?? []).Distinct().Select(Counter(call, request.EventContentId).Show)],
            ShopDoviruHistoryDBs = [],
        });
        server.On<EventContentShopRefreshRequest, EventContentShopRefreshResponse>(static (call, request) =>
            new() { ShopInfoDB = Counter(call, request.EventContentId).Refresh(request.ShopCategoryType) });
        server.On<EventContentShopBuyMerchandiseRequest, EventContentShopBuyMerchandiseResponse>(Buy);
        server.On<EventContentShopBuyRefreshMerchandiseRequest, EventContentShopBuyRefreshMerchandiseResponse>(static (call, request) =>
        {
            // One counter serves the whole list, and an id that is sent twice is also tried twice.
            var counter = Counter(call, request.EventContentId);
            return new() { ShopProductDB = [.. (request.ShopUniqueIds ?? []).Select(counter.BuyOffered)] };
        });
    }

    private static ShopCounter Counter(ServerCall call, long eventContentId) =>
        new(call, EventSeasons.Rewardable(call, eventContentId, EventContentType.Shop).EventContentId);

    private static EventContentShopBuyMerchandiseResponse Buy(ServerCall call, EventContentShopBuyMerchandiseRequest request)
    {
        var counter = Counter(call, request.EventContentId);
        // A refreshed offer is bought singly, so any count but 1 is refused before the counter is
        // asked.
        if (request.IsRefreshMerchandise)
            return request.PurchaseCount == 1 ? new() { ShopProductDB = counter.BuyOffered(request.ShopUniqueId) }
                : throw new GameError(WebAPIErrorCode.ShopExceedPurchaseCountLimit, "There is one of each.");
        var product = counter.Product(request.ShopUniqueId);
        // Checked before the purchase, so that a product can't be bought with the goods of
        // another.
        if (!product.GoodsId.Contains(request.GoodsUniqueId))
            throw new GameError(WebAPIErrorCode.ShopAndGoodsNotMatched,
                $"The product {product.UniqueId} has no goods {request.GoodsUniqueId}.");
        var sold = counter.Buy(product, request.PurchaseCount);
        // Uses the count in the record that Buy returns, not the one requested, so it has to come
        // after the purchase.
        EventSeasons.Unlock(call, request.EventContentId, EventCollectionUnlockType.PurchaseSpecificItemCount, product.UniqueId,
            sold.PurchaseCount);
        return new() { ShopProductDB = sold };
    }
}
