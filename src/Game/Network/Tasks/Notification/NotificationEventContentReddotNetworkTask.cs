/*
 * Asks for the state of the events' red dots and passes the answer on in a message. The account is
 * not touched here, so a listener has to take the data from the message; the error in it is None,
 * because Done builds it from an answer.
 */
namespace Zorv.Network;

public sealed class NotificationEventContentReddotResponseMessage(WebAPIErrorCode error, NotificationEventContentReddotResponse? response)
    : AnswerMessage<NotificationEventContentReddotResponse>(error, response);

/// <summary>What waits in each event: rewards, missions, pieces of the collection.</summary>
public sealed class NotificationEventContentReddotNetworkTask
    : SessionTask<NotificationEventContentReddotRequest, NotificationEventContentReddotResponse>
{
    protected override NotificationEventContentReddotRequest BuildRequest() => new();

    protected override BaseMessage Done(NotificationEventContentReddotResponse answer) =>
        new NotificationEventContentReddotResponseMessage(WebAPIErrorCode.None, answer);
}
