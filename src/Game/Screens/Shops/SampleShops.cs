/*
 * Builds a shop's product list from the data tables instead of a server answer. Student pieces
 * come from the shop that derives its offers from the owned students, refreshing shops get one
 * product per group and a next refresh in five hours, and other shops get what is open now.
 */
namespace Zorv.Screens;

/// <summary>Shops to look at, as the server would show them to a player that has bought a little.</summary>
internal static class SampleShops
{
    public static ShopInfoDB Make(ShopCategoryType category)
    {
        var (shops, now) = (DataManager.Need<ShopData>(), ServerClock.Now);
        var info = new ShopInfoDB { Category = category, ShopProductList = [] };
        if (category == ShopCategoryType.SecretStone)
        {
            SecretStoneShop.Fill(info, null);
        }
        else if (shops.GetShopInfoExcelDataByShopType(0, category) is { IsRefresh: true })
        {
            info.IsRefresh = true;
            info.ManualRefreshCount = 1;
            info.NextAutoRefreshDate = now.AddHours(5);
            // The first row of each RefreshGroup stands for its group.
            info.ShopProductList.AddRange((shops.GetShopRefreshExcelListByCategory(0, category) ?? [])
                .GroupBy(static row => row.RefreshGroup).Select(static group => new ShopProductDB(group.First())));
        }
        else
        {
            info.ShopProductList.AddRange((shops.GetShopExcelByShopCategory(0, category) ?? [])
                .Where(row => shops.IsShopProductOpen(row.UniqueId, now)).Select(static row => new ShopProductDB(row)));
        }
        // With two or more products, the second is shown as bought up to its limit.
        if (info.ShopProductList is [_, var second, ..])
            second.PurchaseCount = second.PurchaseCountLimit;
        return info;
    }
}
