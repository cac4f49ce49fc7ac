/*
 * Holds the shop rows in memory: the key that names one shop, the products with fixed goods and
 * the candidates for a refresh. Both product classes take either a common row or an event row and
 * end in the same shape, so later code need not care which table a product came from.
 * EventContentId tells them apart, as the constructors for common rows leave it at 0. Fields that
 * an event row does not fill keep their default values. Nothing is checked or drawn here; the
 * classes only carry values.
 */
namespace Zorv.Data;

/// <summary>One category of shop: the common one (event 0) or an event's.</summary>
public readonly struct EventContentShopKeyPair(long eventContentId, ShopCategoryType categoryType) : IEquatable<EventContentShopKeyPair>
{
    /// <summary>
    /// Both properties can only be read, so a key's hash cannot change while it sits in a
    /// dictionary.
    /// </summary>
    public ShopCategoryType CategoryType { get; } = categoryType;
    public long EventContentId { get; } = eventContentId;

    /// <summary>
    /// The one place where equality is decided: !=, both Equals methods and so dictionary lookups
    /// all come down to this comparison. A new field of the key has to be added here and in
    /// GetHashCode.
    /// </summary>
    public static bool operator ==(EventContentShopKeyPair a, EventContentShopKeyPair b) =>
        a.CategoryType == b.CategoryType && a.EventContentId == b.EventContentId;

    public static bool operator !=(EventContentShopKeyPair a, EventContentShopKeyPair b) => !(a == b);

    /// <summary>
    /// Lets generic collections compare keys without boxing them.
    /// </summary>
    public bool Equals(EventContentShopKeyPair other) => this == other;

    public override bool Equals(object? other) => other is EventContentShopKeyPair key && this == key;

    /// <summary>
    /// Multiplying the category first keeps swapped pairs of small numbers from sharing a hash:
    /// category 2 with event 5 gives 794 ^ 5 = 799. The product may overflow, and unchecked lets it
    /// wrap instead of throwing.
    /// </summary>
    public override int GetHashCode() => unchecked((int)CategoryType * 397) ^ EventContentId.GetHashCode();

    public override string ToString() => $"EventContentId[{EventContentId}] Type[{CategoryType}]";
}

/// <summary>A product on sale. Each purchase moves on to its next goods; the last of them stay.</summary>
public class ShopExcelData
{
    public ShopExcelData(ShopExcel row)
    {
        UniqueId = row.Id;
        CategoryType = row.CategoryType;
        IsLegacy = row.IsLegacy;
        GoodsId = row.GetGoodsIdArray();
        DisplayOrder = row.DisplayOrder;
        SalePeriodFrom = RowValues.Date(row.SalePeriodFrom);
        SalePeriodTo = RowValues.Date(row.SalePeriodTo);
        PurchaseCooltimeMin = row.PurchaseCooltimeMin;
        PurchaseCountLimit = row.PurchaseCountLimit;
        PurchaseCountResetType = row.PurchaseCountResetType;
        LocalizeEtcId = row.LocalizeEtcId;
        BuyReportEventName = row.BuyReportEventName;
        RestrictBuyWhenInventoryFull = row.RestrictBuyWhenInventoryFull;
        DisplayTag = row.DisplayTag;
        ShopUpdateGroupId = row.ShopUpdateGroupId;
    }

    /// <summary>
    /// DisplayTag and ShopUpdateGroupId are not set from an event row and stay at their defaults.
    /// </summary>
    public ShopExcelData(EventContentShopExcel row)
    {
        EventContentId = row.EventContentId;
        UniqueId = row.Id;
        CategoryType = row.CategoryType;
        IsLegacy = row.IsLegacy;
        GoodsId = row.GetGoodsIdArray();
        DisplayOrder = row.DisplayOrder;
        SalePeriodFrom = RowValues.Date(row.SalePeriodFrom);
        SalePeriodTo = RowValues.Date(row.SalePeriodTo);
        PurchaseCooltimeMin = row.PurchaseCooltimeMin;
        PurchaseCountLimit = row.PurchaseCountLimit;
        PurchaseCountResetType = row.PurchaseCountResetType;
        LocalizeEtcId = row.LocalizeEtcId;
        BuyReportEventName = row.BuyReportEventName;
        RestrictBuyWhenInventoryFull = row.RestrictBuyWhenInventoryFull;
    }

    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public ShopCategoryType CategoryType { get; set; }
    public bool IsLegacy { get; set; }
    /// <summary>
    /// The order of this array matters, since the goods are taken by the number of purchases made.
    /// </summary>
    public long[] GoodsId { get; set; }
    public long DisplayOrder { get; set; }
    /// <summary>
    /// Unlike the open period of a shop, either end of the sale period can be null, so test it
    /// before comparing dates.
    /// </summary>
    public DateTime? SalePeriodFrom { get; set; }
    public DateTime? SalePeriodTo { get; set; }
    public long PurchaseCooltimeMin { get; set; }
    public long PurchaseCountLimit { get; set; }
    public uint LocalizeEtcId { get; set; }
    public PurchaseCountResetType PurchaseCountResetType { get; set; }
    public string BuyReportEventName { get; set; }
    public bool RestrictBuyWhenInventoryFull { get; set; }
    public ProductDisplayTag DisplayTag { get; set; }
    public int ShopUpdateGroupId { get; set; }
}

/// <summary>What a refreshable shop may offer next. One of each group is drawn.</summary>
public class ShopRefreshExcelData
{
    /// <summary>
    /// Makes an empty product to be filled through the setters; until then BuyReportEventName is
    /// null, which is why it is nullable here.
    /// </summary>
    public ShopRefreshExcelData()
    {
    }

    public ShopRefreshExcelData(ShopRefreshExcel row)
    {
        UniqueId = row.Id;
        CategoryType = row.CategoryType;
        IsLegacy = row.IsLegacy;
        GoodsId = row.GoodsId;
        DisplayOrder = row.DisplayOrder;
        RefreshGroup = row.RefreshGroup;
        Prob = row.Prob;
        LocalizeEtcId = row.LocalizeEtcId;
        BuyReportEventName = row.BuyReportEventName;
        DisplayTag = row.DisplayTag;
    }

    /// <summary>
    /// DisplayTag is not set from an event row and keeps its default.
    /// </summary>
    public ShopRefreshExcelData(EventContentShopRefreshExcel row)
    {
        EventContentId = row.EventContentId;
        UniqueId = row.Id;
        CategoryType = row.CategoryType;
        IsLegacy = row.IsLegacy;
        GoodsId = row.GoodsId;
        DisplayOrder = row.DisplayOrder;
        RefreshGroup = row.RefreshGroup;
        Prob = row.Prob;
        LocalizeEtcId = row.LocalizeEtcId;
        BuyReportEventName = row.BuyReportEventName;
    }

    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public ShopCategoryType CategoryType { get; set; }
    public bool IsLegacy { get; set; }
    /// <summary>
    /// A single id, not a list as in ShopExcelData: a candidate has no next goods to move on to.
    /// </summary>
    public long GoodsId { get; set; }
    public long DisplayOrder { get; set; }
    /// <summary>
    /// Candidates with the same number compete with each other, so changing it alters how many
    /// products a refresh gives.
    /// </summary>
    public int RefreshGroup { get; set; }
    public long Prob { get; set; }
    public uint LocalizeEtcId { get; set; }
    public string? BuyReportEventName { get; set; }
    public ProductDisplayTag DisplayTag { get; set; }
}
