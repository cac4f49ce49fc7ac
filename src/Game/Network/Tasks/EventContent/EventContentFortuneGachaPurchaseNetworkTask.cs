/*
 * Draws once from an event's fortune gacha, books the parcels and publishes the answer together
 * with the event id.
 */
namespace Zorv.Network;

public sealed class EventContentFortuneGachaPurchaseResponseMessage(long eventContentId, EventContentFortuneGachaPurchaseResponse response)
    : AnswerMessage<EventContentFortuneGachaPurchaseResponse>(WebAPIErrorCode.None, response)
{
    public long EventContentId { get; } = eventContentId;
}

public sealed class EventContentFortuneGachaPurchaseNetworkTask
    : SessionTask<EventContentFortuneGachaPurchaseRequest, EventContentFortuneGachaPurchaseResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentFortuneGachaPurchaseRequest BuildRequest() => new() { EventContentId = EventContentId };

    /// <summary>The screen shows the purse anew when the draw has been presented.</summary>
    protected override void Apply(EventContentFortuneGachaPurchaseResponse answer) =>
        SyncParcels(answer, answer.ParcelResultDB, tellCurrency: false);

    protected override BaseMessage Done(EventContentFortuneGachaPurchaseResponse answer) =>
        new EventContentFortuneGachaPurchaseResponseMessage(EventContentId, answer);
}
