/*
 * Buys one card of an event's card shop. The request names the event and the slot, Apply books the
 * parcels won, and Done publishes the answer.
 */
namespace Zorv.Network;

public sealed class EventContentCardShopPurchaseResponseMessage(EventContentCardShopPurchaseResponse response)
    : AnswerMessage<EventContentCardShopPurchaseResponse>(WebAPIErrorCode.None, response);

public sealed class EventContentCardShopPurchaseNetworkTask
    : SessionTask<EventContentCardShopPurchaseRequest, EventContentCardShopPurchaseResponse>
{
    public long EventContentId { get; set; }

    /// <summary>The card to turn over.</summary>
    public int SlotNumber { get; set; }

    protected override EventContentCardShopPurchaseRequest BuildRequest() =>
        new() { EventContentId = EventContentId, SlotNumber = SlotNumber };

    /// <summary>
    /// Only the parcels are handled here; the card screen is not touched, so it has to follow the
    /// message.
    /// </summary>
    protected override void Apply(EventContentCardShopPurchaseResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(EventContentCardShopPurchaseResponse answer) =>
        new EventContentCardShopPurchaseResponseMessage(answer);
}
