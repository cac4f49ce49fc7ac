/*
 * Loads the player's progress in one event, stores it in the account under the event id and
 * publishes it with that id.
 */
namespace Zorv.Network;

public sealed class EventContentAdventureListResponseMessage(WebAPIErrorCode error, long eventContentId,
    EventContentAdventureListResponse? response)
    : AnswerMessage<EventContentAdventureListResponse>(error, response)
{
    /// <summary>
    /// Comes from the task's own property, so listeners can tell which event the answer belongs to.
    /// </summary>
    public long EventContentId { get; } = eventContentId;
}

/// <summary>How far the player has come in an event.</summary>
public sealed class EventContentAdventureListNetworkTask : SessionTask<EventContentAdventureListRequest, EventContentAdventureListResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentAdventureListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentAdventureListResponse answer)
    {
        Account.EventContentInfo.Sync(EventContentId, answer);
        // Runs after the sync so that the conditions are worked out from the new progress.
        Account.OpenCondition.Refresh();
    }

    protected override BaseMessage Done(EventContentAdventureListResponse answer) =>
        new EventContentAdventureListResponseMessage(WebAPIErrorCode.None, EventContentId, answer);
}
