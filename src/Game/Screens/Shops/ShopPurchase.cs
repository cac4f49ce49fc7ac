namespace Zorv.Screens;

/// <summary>Buys a product in the way of its shop, and asks shops what they offer.</summary>
internal static class ShopPurchase
{
    public static void Send(ShopProductDB product, bool isRefresh, long goodsId, long count) =>
        NetworkTaskManager.Request(TaskFor(product, isRefresh, goodsId, count));

    private static AbstractNetworkTask TaskFor(ShopProductDB product, bool isRefresh, long goodsId, long count)
    {
        if (product.Category == ShopCategoryType.SecretStone)
        {
            var stones = NetworkTaskManager.CreateTask<ShopBuyDoviruNetworkTask>();
            stones.ShopUniqueId = product.ShopExcelId;
            stones.GoodsUniqueId = goodsId;
            stones.CharacterUniqueId = StudentOf(goodsId);
            stones.PurchaseCount = count;
            return stones;
        }
        if (product.EventContentId < 1)
        {
            var goods = NetworkTaskManager.CreateTask<ShopBuyMerchandiseNetworkTask>();
            goods.IsRefreshGoods = isRefresh;
            goods.ShopUniqueId = product.ShopExcelId;
            goods.GoodsUniqueId = goodsId;
            goods.PurchaseCount = count;
            return goods;
        }
        var events = NetworkTaskManager.CreateTask<EventContentShopBuyMerchandiseNetworkTask>();
        events.EventContentId = product.EventContentId;
        events.IsRefreshMerchandise = isRefresh;
        events.ShopUniqueId = product.ShopExcelId;
        events.GoodsUniqueId = goodsId;
        events.PurchaseCount = count;
        return events;
    }

    /// <summary>A student and her pieces have one number.</summary>
    private static long StudentOf(long goodsId) =>
        DataManager.Need<ShopData>().TryGetGoodsParcelInfos(goodsId, out var rewards) ? rewards.FirstOrDefault()?.Key.Id ?? 0 : 0;

    /// <summary>
    /// Answers once, with null when the server refused or couldn't be reached. Another screen's question isn't mistaken for it.
    /// </summary>
    public static void AskList(List<ShopCategoryType> categories, Action<ShopListResponse?> done)
    {
        if (ZorvAccount.Instance.AccountInfo.SessionKey == null)
        {
            done(null);
            return;
        }
        var task = NetworkTaskManager.CreateTask<ShopListNetworkTask>();
        task.Category = categories;
        NetworkTaskManager.Request(task, _ => done(task.Response));
    }
}
