/*
 * Buys goods from a normal or a refreshed shop. The answer updates parcels, mail and consumed
 * items, after which the cost is reported in the way that suits the shop.
 */
namespace Zorv.Network;

public sealed class ShopBuyMerchandiseResponseMessage(ShopBuyMerchandiseResponse response)
    : AnswerMessage<ShopBuyMerchandiseResponse>(WebAPIErrorCode.None, response);

public sealed class ShopBuyMerchandiseNetworkTask : SessionTask<ShopBuyMerchandiseRequest, ShopBuyMerchandiseResponse>
{
    /// <summary>
    /// Sent to the server and also used after the answer, to choose where the price is looked up.
    /// </summary>
    public bool IsRefreshGoods { get; set; }

    public long ShopUniqueId { get; set; }

    public long GoodsUniqueId { get; set; }

    public long PurchaseCount { get; set; }

    public bool ShowRewardUI { get; set; } = true;

    protected override ShopBuyMerchandiseRequest BuildRequest() =>
        new() { IsRefreshGoods = IsRefreshGoods, ShopUniqueId = ShopUniqueId, GoodsId = GoodsUniqueId, PurchaseCount = PurchaseCount };

    protected override void Apply(ShopBuyMerchandiseResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, ShowRewardUI, answer.MailDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        // Refreshed goods have one fixed goods id in their row. Normal goods may change price with
        // each purchase, so their report needs the product's count from the answer.
        if (IsRefreshGoods)
            PurchaseReport.OfRefreshedShop(ShopUniqueId, PurchaseCount);
        else
            PurchaseReport.OfShop(ShopUniqueId, answer.ShopProductDB, PurchaseCount);
    }

    protected override BaseMessage Done(ShopBuyMerchandiseResponse answer) => new ShopBuyMerchandiseResponseMessage(answer);
}
