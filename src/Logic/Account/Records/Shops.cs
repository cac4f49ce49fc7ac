/*
 * Holds the state of shops, their products and purchase histories, nearly all of it as plain data.
 * The logic sits in ShopProductDB, which is filled from a row of either the general or the refresh
 * table and keeps its own purchase count. From that count and the limit it derives whether it is
 * sold out, how many purchases are left and which goods come next, so whoever records a purchase
 * only has to raise PurchaseCount.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum ShopProductType
{
    None = 0,
    General = 1,
    Refresh = 2,
}

public class ShopInfoDB
{
    public long EventContentId { get; set; }
    public ShopCategoryType Category { get; set; }
    public long? ManualRefreshCount { get; set; }
    public bool IsRefresh { get; set; }
    public DateTime? NextAutoRefreshDate { get; set; }
    public DateTime? LastAutoRefreshDate { get; set; }
    public List<ShopProductDB>? ShopProductList { get; set; }
}

public class ShopProductDB
{
    public long EventContentId { get; set; }
    public long ShopExcelId { get; set; }
    public ShopCategoryType Category { get; set; }
    public long DisplayOrder { get; set; }
    public long PurchaseCount { get; set; }
    /// <summary>
    /// 0 stands for no limit. With a limit of 3 and 5 purchases the product is sold out and
    /// PurchasesLeft is 0, not -2.
    /// </summary>
    public long PurchaseCountLimit { get; set; }
    public long Price { get; set; }
    public ShopProductType ProductType { get; set; }

    /// <summary>
    /// Newtonsoft.Json needs this one, as it can't choose between the two constructors that take a
    /// row.
    /// </summary>
    public ShopProductDB()
    {
    }

    /// <summary>
    /// The limit is copied, so a later change in the table doesn't reach products that already
    /// exist. Price is not set here and stays 0 until the caller fills it.
    /// </summary>
    public ShopProductDB(ShopExcelData shopExcelData)
    {
        EventContentId = shopExcelData.EventContentId;
        ShopExcelId = shopExcelData.UniqueId;
        Category = shopExcelData.CategoryType;
        DisplayOrder = shopExcelData.DisplayOrder;
        PurchaseCountLimit = shopExcelData.PurchaseCountLimit;
        ProductType = ShopProductType.General;
    }

    /// <summary>What a refresh draws is sold once.</summary>
    public ShopProductDB(ShopRefreshExcelData shopRefreshExcelData)
    {
        EventContentId = shopRefreshExcelData.EventContentId;
        ShopExcelId = shopRefreshExcelData.UniqueId;
        Category = shopRefreshExcelData.CategoryType;
        DisplayOrder = shopRefreshExcelData.DisplayOrder;
        PurchaseCountLimit = 1;
        ProductType = ShopProductType.Refresh;
    }

    /// <summary>More than the limit was bought where it has been lowered since.</summary>
    [JsonIgnore] public bool SoldOut => PurchaseCountLimit != 0 && PurchaseCount >= PurchaseCountLimit;

    /// <summary>How many more purchases there are; without a limit there is no end.</summary>
    [JsonIgnore] public long PurchasesLeft => PurchaseCountLimit < 1 ? long.MaxValue : Math.Max(0, PurchaseCountLimit - PurchaseCount);

    /// <summary>
    /// What the next purchase buys: each one moves on to the product's next goods, the last of which stay. -1 without a row.
    /// </summary>
    public long GetGoodsId(bool isRefresh)
    {
        var shop = DataManager.Need<ShopData>();
        // ShopExcelId is an id of one table or the other, so the flag has to match the ProductType
        // with which this product was made.
        if (isRefresh)
            return shop.FindShopRefreshExcel(ShopExcelId)?.GoodsId ?? -1;
        // The pattern also fails for a missing row and for a null goods list, so each of these
        // gives -1, as an empty list does. PurchaseCount picks the goods, so ask before raising it
        // for the purchase at hand.
        return shop.FindShopExcelData(ShopExcelId) is { GoodsId.Length: > 0 } product
            ? ShopData.GetGoodsId(product.GoodsId, PurchaseCount, PurchaseCountLimit) : -1;
    }
}

public class ShopRecruitDB
{
    public long Id { get; set; }
    public DateTime SalesStartDate { get; set; }
    public DateTime SalesEndDate { get; set; }
    public DateTime UpdateDate { get; set; }
}

public class ShopDoviruHistoryDB
{
    public long CharacterUniqueId { get; set; }
    public long PurchaseCount { get; set; }
}

public class ShopFreeRecruitHistoryDB
{
    public long UniqueId { get; set; }
    public int RecruitCount { get; set; }
    public DateTime LastUpdateDate { get; set; }
}

public class ProductPurchaseCountDB
{
    public long EventContentId { get; set; }
    public long AccountId { get; set; }
    public long ShopExcelId { get; set; }
    public int PurchaseCount { get; set; }
    public DateTime LastPurchaseDate { get; set; }
    public PurchaseCountResetType PurchaseCountResetType { get; set; }
    public DateTime ResetDate { get; set; }
}

public class GachaLogDB
{
    public long CharacterId { get; set; }
}

public class CardShopElementDB
{
    public long EventContentId { get; set; }
    public int SlotNumber { get; set; }
    public long CardShopElementId { get; set; }

    public bool SoldOut => CardShopElementId != 0;
}

public class CardShopPurchaseHistoryDB
{
    public long EventContentId { get; set; }
    public Rarity Rarity { get; set; }
    public long PurchaseCount { get; set; }
}
