/*
 * Buys goods in an event shop. Settle books everything the answer brings, namely parcels, mail,
 * consumed items and collection pieces, and then the purchase is reported. Listeners get the whole
 * answer with no error.
 */
namespace Zorv.Network;

public sealed class EventContentShopBuyMerchandiseResponseMessage(EventContentShopBuyMerchandiseResponse response)
    : AnswerMessage<EventContentShopBuyMerchandiseResponse>(WebAPIErrorCode.None, response);

public sealed class EventContentShopBuyMerchandiseNetworkTask
    : EventContentPurchaseTask<EventContentShopBuyMerchandiseRequest, EventContentShopBuyMerchandiseResponse>
{
    public bool IsRefreshMerchandise { get; set; }

    public long ShopUniqueId { get; set; }

    public long GoodsUniqueId { get; set; }

    public long PurchaseCount { get; set; }

    protected override EventContentShopBuyMerchandiseRequest BuildRequest() => new()
    {
        EventContentId = EventContentId,
        IsRefreshMerchandise = IsRefreshMerchandise,
        ShopUniqueId = ShopUniqueId,
        GoodsUniqueId = GoodsUniqueId,
        PurchaseCount = PurchaseCount,
    };

    protected override void Apply(EventContentShopBuyMerchandiseResponse answer)
    {
        Settle(answer, answer.ParcelResultDB, answer.MailDB, answer.ConsumeResultDB, answer.EventContentCollectionDBs);
        // The flag goes to the server and also picks the report. A refreshed shop is reported by
        // shop id and count alone, while an ordinary one adds the product from the answer. A count
        // of 3 is reported as 3 either way.
        if (IsRefreshMerchandise)
            PurchaseReport.OfRefreshedShop(ShopUniqueId, PurchaseCount);
        else
            PurchaseReport.OfShop(ShopUniqueId, answer.ShopProductDB, PurchaseCount);
    }

    protected override BaseMessage Done(EventContentShopBuyMerchandiseResponse answer) =>
        new EventContentShopBuyMerchandiseResponseMessage(answer);
}
