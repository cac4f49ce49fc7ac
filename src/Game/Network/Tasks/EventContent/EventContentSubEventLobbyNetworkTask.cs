/*
 * Asks the server about an event's change and passes on only that part of the answer. A null
 * change reaches listeners as null, and the account is left alone, so they decide what follows.
 */
namespace Zorv.Network;

public sealed class EventContentSubEventLobbyResponseMessage(EventContentChangeDB? change) : NetworkResponseMessage
{
    public EventContentChangeDB? EventContentChangeDB { get; } = change;
}

/// <summary>Whether the event has changed into its sub-event.</summary>
public sealed class EventContentSubEventLobbyNetworkTask : SessionTask<EventContentSubEventLobbyRequest, EventContentSubEventLobbyResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentSubEventLobbyRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override BaseMessage Done(EventContentSubEventLobbyResponse answer) =>
        new EventContentSubEventLobbyResponseMessage(answer.EventContentChangeDB);
}
