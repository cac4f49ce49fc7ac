namespace Zorv.Network;

/// <summary>The server lets only clients in that have worked for it: first its question.</summary>
public sealed class ProofTokenRequestQuestionNetworkTask : SessionTask<ProofTokenRequestQuestionRequest, ProofTokenRequestQuestionResponse>
{
    public string Question { get; private set; } = "";

    public long Hint { get; private set; }

    protected override ProofTokenRequestQuestionRequest BuildRequest() => new();

    protected override void Apply(ProofTokenRequestQuestionResponse answer)
    {
        Question = answer.Question ?? "";
        Hint = answer.Hint;
        Account.AccountInfo.SessionKey = answer.SessionKey ?? Account.AccountInfo.SessionKey;
    }
}
