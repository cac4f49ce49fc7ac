namespace Zorv.LocalServer.Tests;

/// <summary>Reports and materials that are short, invitations and pieces for coins.</summary>
internal sealed class Shops : Habit
{
    private const int GoldForLevels = 60_000, PiecesAtOnce = 20, MostPieces = 200, PriceOfInvitation = 100, CheapestForMedals = 10;

    private static readonly long[] Medals = [9101, 9102];

    /// <summary>What the school's shop sells of the materials.</summary>
    private static readonly (string Material, long Product)[] Materials = [("discs", 6), ("parts", 4), ("chips", 5)];

    public override OpenConditionContent Content => OpenConditionContent.Shop;

    private static long Coins => Account.GetCurrentCurrency(CurrencyTypes.MasterCoin);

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
        Player.BuyAll(ShopCategoryType.MasterCoin, 301, 302);
        // Whoever can still pay for one has had all of this month's.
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

    /// <summary>For those whose next star is nearest. A student's pieces are sold so many times in a life.</summary>
    private bool BuyPieces()
    {
        var bought = Player.Ask<ShopListRequest, ShopListResponse>(new() { CategoryList = [ShopCategoryType.SecretStone] })
            ?.ShopDoviruHistoryDBs?.ToDictionary(static one => one.CharacterUniqueId, static one => one.PurchaseCount) ?? [];
        // Some are sold elsewhere.
        if (Account.CharacterInventory.All.Where(static one => one.StarGrade < 5
            && DataManager.Need<ShopData>().FindShopExcelData(one.UniqueId - 9600) != null).OrderByDescending(static one => one.StarGrade)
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
