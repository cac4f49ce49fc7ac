/*
 * Sends the chosen buff id and hands the whole answer to listeners. The task itself writes nothing
 * to the account, so the message is the way to learn the result.
 */
namespace Zorv.Network;

public sealed class EventContentSelectBuffResponseMessage(EventContentSelectBuffResponse response) : NetworkResponseMessage
{
    public EventContentSelectBuffResponse response { get; } = response;
}

public sealed class EventContentSelectBuffNetworkTask : SessionTask<EventContentSelectBuffRequest, EventContentSelectBuffResponse>
{
    public long SelectedBuffId { get; set; }

    protected override EventContentSelectBuffRequest BuildRequest() => new() { SelectedBuffId = SelectedBuffId };

    protected override BaseMessage Done(EventContentSelectBuffResponse answer) => new EventContentSelectBuffResponseMessage(answer);
}
