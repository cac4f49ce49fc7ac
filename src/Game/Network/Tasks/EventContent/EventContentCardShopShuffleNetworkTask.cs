/*
 * Asks for a new layout of an event's cards; with no Apply of its own, the task leaves it to
 * listeners of the message to take up the answer.
 */
namespace Zorv.Network;

public sealed class EventContentCardShopShuffleResponseMessage(EventContentCardShopShuffleResponse response)
    : AnswerMessage<EventContentCardShopShuffleResponse>(WebAPIErrorCode.None, response);

public sealed class EventContentCardShopShuffleNetworkTask
    : SessionTask<EventContentCardShopShuffleRequest, EventContentCardShopShuffleResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentCardShopShuffleRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override BaseMessage Done(EventContentCardShopShuffleResponse answer) =>
        new EventContentCardShopShuffleResponseMessage(answer);
}
