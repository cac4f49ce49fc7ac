/*
 * Fetches the picture of the event named by EventId. Nothing is stored in the account here, so a
 * listener must take the picture from the message.
 */
namespace Zorv.Network;

public sealed class EventImageResponseMessage(WebAPIErrorCode error, EventImageResponse? response)
    : AnswerMessage<EventImageResponse>(error, response);

/// <summary>An event's picture.</summary>
public sealed class EventImageNetworkTask : SessionTask<EventImageRequest, EventImageResponse>
{
    public long EventId { get; set; }

    protected override EventImageRequest BuildRequest() => new() { EventId = EventId };

    protected override BaseMessage Done(EventImageResponse answer) => new EventImageResponseMessage(WebAPIErrorCode.None, answer);
}
