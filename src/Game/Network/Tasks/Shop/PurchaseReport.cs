namespace Zorv.Network;

/// <summary>What goods of a shop cost in gems.</summary>
internal static class PurchaseReport
{
    /// <summary>The price may rise with every purchase: what counts is the step at which this one began.</summary>
    public static void OfShop(long shopUniqueId, ShopProductDB? product, long count)
    {
        if (product != null && product.PurchaseCount >= count && DataManager.Get<ShopData>() is ShopData shop
            && shop.TryGetShopExcelData(shopUniqueId, out var row) && row.GoodsId is { Length: > 0 } goods)
            Send(row.BuyReportEventName, ShopData.GetGoodsId(goods, product.PurchaseCount - count, row.PurchaseCountLimit), count);
    }

    public static void OfRefreshedShop(long shopUniqueId, long count)
    {
        if (DataManager.Get<ShopData>()?.TryGetShopRefreshExcelData(shopUniqueId, out var row) == true)
            Send(row.BuyReportEventName, row.GoodsId, count);
    }

    public static void OfRefreshedShops(List<long>? shopUniqueIds)
    {
        foreach (var id in shopUniqueIds ?? [])
            OfRefreshedShop(id, 1);
    }

    private static void Send(string? eventName, long goodsId, long count)
    {
        if (DataManager.Need<ShopData>().TryGetValueGoodsCost(goodsId, out var cost))
            GemReport.Send(eventName, cost, count);
    }
}
