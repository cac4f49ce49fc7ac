namespace Zorv.Screens;

/// <summary>The shop of students' pieces. The server knows the prices; what is offered follows from the students that are here.</summary>
internal static class SecretStoneShop
{
    /// <summary>The newest students come first.</summary>
    public static void Fill(ShopInfoDB shopInfo, List<ShopDoviruHistoryDB>? histories)
    {
        shopInfo.IsRefresh = false;
        var bought = (histories ?? []).ToLookup(static history => history.CharacterUniqueId, static history => history.PurchaseCount);
        var shop = DataManager.Need<ShopData>();
        var offers = (shop.GetShopExcelByShopCategory(0, ShopCategoryType.SecretStone) ?? [])
            .Where(row => row.GoodsId.Length > 0 && shop.TryGetValue(row.GoodsId[0], out var goods) && goods.ParcelIdLength > 0)
            .ToLookup(row => shop.FindGoods(row.GoodsId[0]).ParcelId(0));
        var students = ZorvAccount.Instance.CharacterInventory.All.ToList();
        CharacterSortingService.Sort(SortingRule.GetTime, SortingOrder.Descending, ref students, ContentLockType.None);
        (shopInfo.ShopProductList ??= [])
            .AddRange(students.SelectMany(student =>
                offers[student.UniqueId].Select(row =>
                    new ShopProductDB(row) { PurchaseCount = bought[student.UniqueId].FirstOrDefault() })));
    }
}
