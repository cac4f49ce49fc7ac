/*
 * Sends the ticket request through the gateway and hands a granted answer straight to the Answered
 * callback instead of applying it to the account. Both Request and Answered should therefore be
 * set before the task starts.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>Asks for the ticket that opens one login, or for a place in the queue before it.</summary>
public sealed class QueuingGetTicketNetworkTask : SessionTask
{
    public QueuingGetTicketRequest Request { get; set; } = new();

    public Action<QueuingGetTicketResponse>? Answered { get; set; }

    protected override IEnumerator ProcessSession()
    {
        // Overriding ProcessSession means that the state and the session id are set here, before
        // the wait begins.
        State = TaskState.Started;
        SessionId = NetworkSender.SendRequestGateway(Request, HandleMessage, ErrorHandler, null);
        return WaitForEnd();
    }

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        // With no callback set, the packet isn't even deserialized, since the null check skips the
        // argument too.
        if (answered == Protocol.Queuing_GetTicket)
            Answered?.Invoke(Deserialize<QueuingGetTicketResponse>(packet));
        else
            HandleWebAPIError(answered, packet, true);
        return true;
    }
}
