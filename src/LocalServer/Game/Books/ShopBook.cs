namespace Zorv.LocalServer;

/// <summary>How often things were bought, and what refreshed shops offer just now.</summary>
public sealed class ShopBook
{
    public List<ProductPurchaseCountDB> Purchases { get; set; } = [];

    public Dictionary<ShopCategoryType, ShopOffer> Offers { get; set; } = [];

    /// <summary>Pieces of students, by student.</summary>
    public Dictionary<long, long> Stones { get; set; } = [];

    public List<ShopFreeRecruitHistoryDB> FreeRecruits { get; set; } = [];

    /// <summary>The tutorial's draw is a present, once an account.</summary>
    public bool HadFirstDraw { get; set; }

    /// <summary>Action points spent since the last coin. Below 0 after a refund of points that had earned some.</summary>
    public long PointsTowardsCoin { get; set; }

    /// <summary>Since the product's counter began anew.</summary>
    public long CountOf(long shopId, DateTime now) =>
        Purchases.Find(known => known.ShopExcelId == shopId) is ProductPurchaseCountDB record
        && !ProductPurchaseCountService.CanReset(record, now) ? record.PurchaseCount : 0;
}

/// <summary>What was drawn for a refreshed shop, until its date.</summary>
public sealed class ShopOffer
{
    /// <summary>Product to what was bought of it.</summary>
    public Dictionary<long, long> Products { get; set; } = [];

    public DateTime Since { get; set; }

    public DateTime Until { get; set; }

    /// <summary>Refreshes by hand, today.</summary>
    public int ByHand { get; set; }

    public DateTime LastByHand { get; set; }
}
