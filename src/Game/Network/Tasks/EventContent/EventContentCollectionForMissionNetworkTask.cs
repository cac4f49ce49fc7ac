/*
 * Fetches the collection pieces of an event that missions have opened and merges them into the
 * account, then sends a message without data.
 */
namespace Zorv.Network;

public sealed class EventContentCollectionForMissionResponseMessage : NetworkResponseMessage;

/// <summary>Pieces that missions have unlocked.</summary>
public sealed class EventContentCollectionForMissionNetworkTask
    : SessionTask<EventContentCollectionForMissionRequest, EventContentCollectionForMissionResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentCollectionForMissionRequest BuildRequest() => new() { EventContentId = EventContentId };

    /// <summary>
    /// Both flags are true here, while the full list task passes false for both.
    /// </summary>
    protected override void Apply(EventContentCollectionForMissionResponse answer) =>
        Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, true);

    protected override BaseMessage Done(EventContentCollectionForMissionResponse answer) =>
        new EventContentCollectionForMissionResponseMessage();
}
