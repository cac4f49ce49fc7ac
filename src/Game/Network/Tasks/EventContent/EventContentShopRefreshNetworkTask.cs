/*
 * Has an event shop of one category restocked, books the parcels of the answer and reports the
 * gems spent.
 */
namespace Zorv.Network;

public sealed class EventContentShopRefreshResponseMessage(EventContentShopRefreshResponse response)
    : AnswerMessage<EventContentShopRefreshResponse>(WebAPIErrorCode.None, response);

public sealed class EventContentShopRefreshNetworkTask : SessionTask<EventContentShopRefreshRequest, EventContentShopRefreshResponse>
{
    public long EventContentId { get; set; }

    public ShopCategoryType Type { get; set; }

    /// <summary>As the player saw it.</summary>
    public ParcelCost? RefreshCost { get; set; }

    protected override EventContentShopRefreshRequest BuildRequest() => new() { EventContentId = EventContentId, ShopCategoryType = Type };

    protected override void Apply(EventContentShopRefreshResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        // The price comes from the caller, not the answer. A cost of 30 gems is reported as 30; a
        // null cost, or one without gems, reports nothing.
        GemReport.Send("gem_shop_reset", RefreshCost);
    }

    protected override BaseMessage Done(EventContentShopRefreshResponse answer) => new EventContentShopRefreshResponseMessage(answer);
}
