namespace Zorv.LocalServer.Tests;

/// <summary>Reports and materials that are short, invitations and pieces for coins.</summary>
internal sealed class Shops : Habit
{
    private const int GoldForLevels = 60_000, PiecesAtOnce = 20, MostPieces = 200, PriceOfInvitation = 100, CheapestForMedals = 10;
    private const int MostAwaited = 4;

    private static readonly long[] Medals = [9101, 9102];

    /// <summary>What the school's shop sells of the materials.</summary>
    private static readonly (string Material, long Product)[] Materials =
    [
        ("reports", 3), ("parts", 4), ("chips", 5), ("discs", 6), ("tapes", 10), ("books", 11), ("stones", 12), ("weapon parts", 13),
    ];

    public override OpenConditionContent Content => OpenConditionContent.Shop;

    private static long Coins => Account.GetCurrentCurrency(CurrencyTypes.MasterCoin);

    /// <summary>No second evening in vain for what gold can buy, and that before gold has gone elsewhere.</summary>
    public void BuyAwaited()
    {
        foreach (var (material, product) in Materials)
            if (Player.HasMissed(material))
                Player.BuySome(ShopCategoryType.General, MostAwaited, product);
    }

    public override void Buy()
    {
        if (Player.IsShortOf("reports"))
            Player.BuyAll(ShopCategoryType.General, 3, 2, 1);
        foreach (var (material, product) in Materials)
            if (MonthTests.Gold > GoldForLevels && Player.IsShortOf(material))
                Player.BuyAll(ShopCategoryType.General, product);
        if (MonthTests.Gold > 2 * GoldForLevels)
            Player.BuyAll(ShopCategoryType.General, 8);
        BuyForMedals();
        // Reports and books for coins, when there are too few of them.
        foreach (var (lack, product) in new[] { ("reports", 303), ("books", 304) })
            if (Player.IsShortOf(lack))
                Player.BuyAll(ShopCategoryType.MasterCoin, product);
        Player.BuyAll(ShopCategoryType.MasterCoin, 301, 302);
        // A player that can still pay for one has had all of this month's.
        while (Coins >= PriceOfInvitation && BuyPieces())
        {
        }
    }

    /// <summary>The medals' shop has one of each, and others twice a day. The world raid brings medals before the other raids open.</summary>
    private void BuyForMedals()
    {
        if (!Array.Exists(Medals, static medal => Account.ItemInventory.GetCountSum(medal) >= CheapestForMedals))
            return;
        var shops = DataManager.Need<ShopData>();
        var offer = Player.Ask<ShopListRequest, ShopListResponse>(new() { CategoryList = [ShopCategoryType.Raid] })?.ShopInfos?[0]
            .ShopProductList ?? [];
        foreach (var product in offer.Where(static product => product.PurchaseCount == 0))
            if (shops.FindShopRefreshExcel(product.ShopExcelId) is { } row && shops.TryGetValueGoodsCost(row.GoodsId, out var price)
                && price.ParcelInfos.All(static cost => Account.GetCurrentAssetCount(cost) >= cost.Amount))
                Player.Do<ShopBuyRefreshMerchandiseNetworkTask>(task => task.ShopUniqueIdList = [product.ShopExcelId]);
    }

    /// <summary>
    /// For those whose next star is nearest, then for the weapons of those that have all. A student's pieces are sold so many times in a
    /// life.
    /// </summary>
    private bool BuyPieces()
    {
        var bought = Player.Ask<ShopListRequest, ShopListResponse>(new() { CategoryList = [ShopCategoryType.SecretStone] })
            ?.ShopDoviruHistoryDBs?.ToDictionary(static one => one.CharacterUniqueId, static one => one.PurchaseCount) ?? [];
        // Some are sold elsewhere.
        if (Account.CharacterInventory.All
            .Where(static one => DataManager.Need<ShopData>().FindShopExcelData(one.UniqueId - 9600) != null)
            .OrderBy(static one => one.IsMaxGrade).ThenByDescending(static one => one.StarGrade)
            .FirstOrDefault(one => bought.GetValueOrDefault(one.UniqueId) + PiecesAtOnce <= MostPieces) is not CharacterObject student)
            return false;
        Player.Do<ShopBuyDoviruNetworkTask>(task =>
        {
            task.ShopUniqueId = student.UniqueId - 9600;
            task.GoodsUniqueId = student.UniqueId + 14000;
            task.CharacterUniqueId = student.UniqueId;
            task.PurchaseCount = PiecesAtOnce;
        });
        return true;
    }
}
