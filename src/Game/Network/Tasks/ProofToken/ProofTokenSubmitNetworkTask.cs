/*
 * Submits the computed answer to the server's question and takes over a new session key; without
 * one the present key stays.
 */
namespace Zorv.Network;

public sealed class ProofTokenSubmitNetworkTask : SessionTask<ProofTokenSubmitRequest, ProofTokenSubmitResponse>
{
    public long Answer { get; set; }

    protected override ProofTokenSubmitRequest BuildRequest() => new() { Answer = Answer };

    protected override void Apply(ProofTokenSubmitResponse answer) =>
        Account.AccountInfo.SessionKey = answer.SessionKey ?? Account.AccountInfo.SessionKey;
}
