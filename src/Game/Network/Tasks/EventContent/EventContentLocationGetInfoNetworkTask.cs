/*
 * Loads an event's location into the account and publishes the answer.
 */
namespace Zorv.Network;

public sealed class EventContentLocationGetInfoResponseMessage(long eventContentId, EventContentLocationGetInfoResponse response)
    : AnswerMessage<EventContentLocationGetInfoResponse>(WebAPIErrorCode.None, response)
{
    public long EventContentId { get; } = eventContentId;
}

public sealed class EventContentLocationGetInfoNetworkTask
    : SessionTask<EventContentLocationGetInfoRequest, EventContentLocationGetInfoResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentLocationGetInfoRequest BuildRequest() => new() { EventContentId = EventContentId };

    /// <summary>
    /// The schedule task later reads its earlier rank and zone visits from the location stored
    /// here.
    /// </summary>
    protected override void Apply(EventContentLocationGetInfoResponse answer) =>
        Account.EventContentLocation.Sync(answer.EventContentLocationDB);

    /// <summary>
    /// Adds the requested event id, so that listeners need not derive it from the answer.
    /// </summary>
    protected override BaseMessage Done(EventContentLocationGetInfoResponse answer) =>
        new EventContentLocationGetInfoResponseMessage(EventContentId, answer);
}
