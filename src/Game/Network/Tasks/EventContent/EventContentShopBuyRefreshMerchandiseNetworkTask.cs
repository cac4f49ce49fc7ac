/*
 * Buys from several refreshed event shops with one request. The answer is settled once for all of
 * them, then the purchase is reported and the answer goes to listeners.
 */
namespace Zorv.Network;

public sealed class EventContentShopBuyRefreshMerchandiseResponseMessage(EventContentShopBuyRefreshMerchandiseResponse response)
    : AnswerMessage<EventContentShopBuyRefreshMerchandiseResponse>(WebAPIErrorCode.None, response);

/// <summary>One of each.</summary>
public sealed class EventContentShopBuyRefreshMerchandiseNetworkTask
    : EventContentPurchaseTask<EventContentShopBuyRefreshMerchandiseRequest, EventContentShopBuyRefreshMerchandiseResponse>
{
    public List<long>? ShopUniqueIdList { get; set; }

    protected override EventContentShopBuyRefreshMerchandiseRequest BuildRequest() =>
        new() { EventContentId = EventContentId, ShopUniqueIds = ShopUniqueIdList };

    protected override void Apply(EventContentShopBuyRefreshMerchandiseResponse answer)
    {
        Settle(answer, answer.ParcelResultDB, answer.MailDB, answer.ConsumeResultDB, answer.EventContentCollectionDBs);
        // The report is made from the ids that were asked for, not from the answer, so the list
        // must stay unchanged between request and answer.
        PurchaseReport.OfRefreshedShops(ShopUniqueIdList);
    }

    protected override BaseMessage Done(EventContentShopBuyRefreshMerchandiseResponse answer) =>
        new EventContentShopBuyRefreshMerchandiseResponseMessage(answer);
}
