/*
 * Fetches the event list without parameters. The list is not stored in the account here and
 * reaches listeners only inside the message.
 */
namespace Zorv.Network;

public sealed class EventListResponseMessage(WebAPIErrorCode error, EventListResponse? response)
    : AnswerMessage<EventListResponse>(error, response);

/// <summary>The events.</summary>
public sealed class EventListNetworkTask : SessionTask<EventListRequest, EventListResponse>
{
    protected override EventListRequest BuildRequest() => new();

    protected override BaseMessage Done(EventListResponse answer) => new EventListResponseMessage(WebAPIErrorCode.None, answer);
}
