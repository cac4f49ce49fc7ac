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
            return new ShopBuyDoviruNetworkTask
            {
                ShopUniqueId = product.ShopExcelId,
                GoodsUniqueId = goodsId,
                CharacterUniqueId = StudentOf(goodsId),
                PurchaseCount = count,
            };
        }
        if (product.EventContentId < 1)
        {
            return new ShopBuyMerchandiseNetworkTask
            {
                IsRefreshGoods = isRefresh,
                ShopUniqueId = product.ShopExcelId,
                GoodsUniqueId = goodsId,
                PurchaseCount = count,
            };
        }
        return new EventContentShopBuyMerchandiseNetworkTask
        {
            EventContentId = product.EventContentId,
            ShowRewardUI = true,
            IsRefreshMerchandise = isRefresh,
            ShopUniqueId = product.ShopExcelId,
            GoodsUniqueId = goodsId,
            PurchaseCount = count,
        };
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
        NetworkTaskManager.Send(new ShopListNetworkTask { Category = categories }, task => done(task.Response));
    }
}
