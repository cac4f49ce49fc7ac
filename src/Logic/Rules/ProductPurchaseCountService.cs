namespace Zorv.Rules;

/// <summary>How often a product was bought since its counter began anew, and what a new list of products costs.</summary>
public static class ProductPurchaseCountService
{
    public static DateTime CalculatePurchaseCountResetDate(ShopExcelData shopInfo, DateTime serverTime) =>
        shopInfo.PurchaseCountResetType switch
        {
            PurchaseCountResetType.None => DateTime.MaxValue,
            PurchaseCountResetType.Day => TimeService.GetNextRefreshDate(serverTime),
            PurchaseCountResetType.Week => TimeService.GetNextWeeklyRefreshDate(serverTime, 1),
            PurchaseCountResetType.Month => TimeService.GetNextMonthlyRefreshDate(serverTime, 1),
            var type => throw new NotSupportedException($"PurchaseCountResetType : {type} is not implemented"),
        };

    public static bool CanReset(ProductPurchaseCountDB productPurchaseCountDB, DateTime serverTime)
    {
        ArgumentNullException.ThrowIfNull(productPurchaseCountDB);
        var last = productPurchaseCountDB.LastPurchaseDate;
        var shops = DataManager.Need<ShopData>();
        if (shops.FindShopExcelData(productPurchaseCountDB.ShopExcelId) is not ShopExcelData goods)
            return false;
        if (shops.TryGetShopInfoExcelDataByKeyPair(goods.EventContentId, goods.CategoryType, out var shop) && shop.ShopUpdateDate != 0
            && last < shop.CalcRecentRefreshTime(serverTime))
            return true;
        return productPurchaseCountDB.PurchaseCountResetType switch
        {
            PurchaseCountResetType.None => false,
            PurchaseCountResetType.Day => serverTime > last && !TimeService.IsSameDay(last, serverTime),
            PurchaseCountResetType.Week => serverTime > last && !TimeService.DatesAreInTheSameWeek(last, serverTime),
            PurchaseCountResetType.Month => serverTime > last && !TimeService.DatesAreInTheSameMonth(last, serverTime),
            var type => throw new NotSupportedException($"PurchaseCountResetType : {type} is not implemented"),
        };
    }

    /// <summary>
    /// Whether the purchase fits under the limit (0: there is none). Only then the record changes: a counter that is due begins anew, and
    /// the date is written. The caller adds the purchase to the count once it is settled.
    /// </summary>
    public static bool TryResetPurchaseCountAndUpdateLastPurchaseDate(ProductPurchaseCountDB productPurchaseCountDB, ShopExcelData shopInfo,
        int purchaseCount, DateTime serverTime)
    {
        var before = CanReset(productPurchaseCountDB, serverTime) ? 0 : productPurchaseCountDB.PurchaseCount;
        if (purchaseCount < 1 || (shopInfo.PurchaseCountLimit != 0 && shopInfo.PurchaseCountLimit < (long)before + purchaseCount))
            return false;
        productPurchaseCountDB.PurchaseCount = before;
        productPurchaseCountDB.LastPurchaseDate = serverTime;
        return true;
    }

    /// <summary>Beyond the list of prices the last one stays.</summary>
    public static (ParcelCost? Cost, ShopInfoExcelData Shop) FindExcelAndCostForRefreshProductList(long eventContentId,
        ShopCategoryType shopType, int refreshCount)
    {
        var shops = DataManager.Need<ShopData>();
        var shop = shops.GetShopInfoExcelDataByShopType(eventContentId, shopType)
            ?? throw new DataException($"ShopInfo has no row for {eventContentId}/{shopType}");
        return (shops.TryGetValueGoodsCost(ShopData.GetGoodsId(shop.RefreshServiceGoodsIds, refreshCount, shop.RefreshableCount),
            out var cost) ? cost : null, shop);
    }
}
