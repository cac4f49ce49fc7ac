/*
 * Loads an event's collection into the account; the message has no data, so listeners read the
 * pieces from Account.EventContentCollection.
 */
namespace Zorv.Network;

public sealed class EventContentCollectionListResponseMessage : NetworkResponseMessage;

public sealed class EventContentCollectionListNetworkTask
    : SessionTask<EventContentCollectionListRequest, EventContentCollectionListResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentCollectionListRequest BuildRequest() => new() { EventContentId = EventContentId };

    /// <summary>
    /// Both flags are false, unlike in tasks that sync newly gained pieces.
    /// </summary>
    protected override void Apply(EventContentCollectionListResponse answer) =>
        Account.EventContentCollection.Sync(answer.EventContentUnlockCGDBs, false, false);

    protected override BaseMessage Done(EventContentCollectionListResponse answer) => new EventContentCollectionListResponseMessage();
}
