/*
 * Asks for the state of an event's box and stores the box with its group counts under the event
 * id; it defines no message of its own.
 */
namespace Zorv.Network;

/// <summary>What is left in an event's box.</summary>
public sealed class EventContentBoxGachaShopListNetworkTask
    : SessionTask<EventContentBoxGachaShopListRequest, EventContentBoxGachaShopListResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentBoxGachaShopListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentBoxGachaShopListResponse answer) =>
        Account.EventContentInfo.SyncBoxGachaDB(EventContentId, answer.BoxGachaDB, answer.BoxGachaGroupIdByCount);
}
