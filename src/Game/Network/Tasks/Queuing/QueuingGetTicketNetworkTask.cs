using System.Collections;

namespace Zorv.Network;

public sealed class QueuingGetTicketResponseMessage(WebAPIErrorCode error, QueuingGetTicketResponse? response)
    : AnswerMessage<QueuingGetTicketResponse>(error, response);

/// <summary>
/// Asks for the ticket that opens one login, or for a place in the queue before it. Without an account's token it asks again with the place
/// that the player has.
/// </summary>
public sealed class QueuingGetTicketNetworkTask : SessionTask<QueuingGetTicketRequest, QueuingGetTicketResponse>
{
    public long PellamUid { get; set; }

    public string? PellamToken { get; set; }

    public string? WaitingTicket { get; set; }

    protected override IEnumerator ProcessSession()
    {
        State = TaskState.Started;
        SessionId = NetworkSender.SendRequestGateway(BuildRequest(), HandleMessage, ErrorHandler, null);
        return WaitForEnd();
    }

    protected override QueuingGetTicketRequest BuildRequest()
    {
        var request = new QueuingGetTicketRequest { PellamUID = PellamUid, PellamToken = PellamToken, ClientVersion = Entry.Version };
        if (!string.IsNullOrEmpty(WaitingTicket))
            request.WaitingTicket = WaitingTicket;
        return request;
    }

    protected override void Apply(QueuingGetTicketResponse answer) => Account.AccountBillingInfo.Birth = answer.Birth ?? "";

    protected override BaseMessage Done(QueuingGetTicketResponse answer) =>
        new QueuingGetTicketResponseMessage(WebAPIErrorCode.None, answer);
}
