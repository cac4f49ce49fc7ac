namespace Zorv.LocalServer.Tests;

/// <summary>Reports and materials for gold that is left over, invitations and pieces for coins.</summary>
internal sealed class Shops : Habit
{
    private const int GoldForLevels = 60_000, PiecesAtOnce = 20, MostPieces = 200, CoinsForInvitations = 200;

    public override OpenConditionContent Content => OpenConditionContent.Shop;

    private static long Coins => Account.GetCurrentCurrency(CurrencyTypes.MasterCoin);

    public override void Buy()
    {
        if (MonthTests.Gold > GoldForLevels || Player.IsShortOf("reports"))
            Player.BuyAll(ShopCategoryType.General, 3, 2, 1);
        if (MonthTests.Gold > 2 * GoldForLevels)
            Player.BuyAll(ShopCategoryType.General, 5, 4, 6, 8);
        Player.BuyAll(ShopCategoryType.MasterCoin, 301, 302);
        while (Coins > CoinsForInvitations && BuyPieces())
        {
        }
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
