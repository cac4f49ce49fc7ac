/*
 * Spends whatever can be turned into draws, in a fixed order, through one shared Draw request. The
 * loops read the account or the shop again before each draw, so they rely on the draw having
 * updated what they test.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Ten students at a time: what is free first, then invitations, then gems.</summary>
internal sealed class Draws : Habit
{
    private const long Banner = 1, Ten = 10010, One = 10001;
    private const int Price = 1200;

    /// <summary>Each with the banner and the draw that takes it.</summary>
    private static readonly (long Ticket, long Banner, long Goods)[] Invitations =
        [(9202, Banner, Ten), (9201, Banner, One), (9203, 4, 10301), (9205, 6, 10610)];

    /// <summary>
    /// Keeps the tutorial draw, which is sent without a cost, to one try for this object.
    /// </summary>
    private bool hadFirst;

    private static ShopData Shop => DataManager.Need<ShopData>();

    public override void Buy()
    {
        if (!hadFirst)
            Draw(ConstData.CommonData.TutorialGachaShopId, ConstData.CommonData.TutorialGachaGoodsId, null);
        hadFirst = true;
        // The request takes ten, so a free offer with 9 left is passed over.
        while (Shop.GetFreeRecruitDatas().FirstOrDefault(free => free.IsActive(Player.Clock)
            && GachaService.CalcFreeRecruitRemainCount(free.Id, Player.Clock) >= 10) is ShopFreeRecruitExcelData free)
            Player.Do<ShopBuyGacha3NetworkTask>(task =>
            {
                task.ShopUniqueId = Banner;
                task.MerchandiseUniqueId = Ten;
                task.FreeRecruitId = free.Id;
            });
        // 3,000 gems make two draws and leave 600.
        while (Account.GetCurrentCurrency(CurrencyTypes.Gem) >= Price)
            Draw(Banner, Ten, new ParcelInfo(CurrencyTypes.Gem, Price));
        // Tickets go one at a time, and a kind is used up before the next is tried.
        foreach (var (ticket, banner, goods) in Invitations)
            while (Account.ItemInventory.FindItem(ticket) != null)
                Draw(banner, goods, new ParcelInfo(ParcelType.Item, ticket, 1));
    }

    private void Draw(long banner, long goods, ParcelInfo? price) => Player.Do<ShopBuyGacha3NetworkTask>(task =>
    {
        task.ShopUniqueId = banner;
        task.MerchandiseUniqueId = goods;
        task.Cost = price == null ? null : new ParcelCost(price);
    });
}
