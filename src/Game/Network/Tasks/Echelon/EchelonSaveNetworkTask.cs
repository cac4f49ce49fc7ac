/*
 * Saves the team in Request and stores the team that the answer returns. The caller's callback is
 * not invoked here; it travels in the message, also when there is an error, so the receiver must
 * check the error before calling it.
 */
namespace Zorv.Network;

public sealed class EchelonSaveResponseMessage(WebAPIErrorCode error, EchelonSaveResponse? response, Action? successCallback)
    : AnswerMessage<EchelonSaveResponse>(error, response)
{
    public Action? SuccessCallback { get; } = successCallback;
}

/// <summary>Saves a team.</summary>
public sealed class EchelonSaveNetworkTask : SessionTask<EchelonSaveRequest, EchelonSaveResponse>
{
    public EchelonSaveRequest Request { get; set; } = new();

    public Action? SuccessCallback { get; set; }

    protected override EchelonSaveRequest BuildRequest()
    {
        // The arena deals its own first cards.
        if (Request.EchelonDB is { EchelonType: EchelonType.ArenaAttack or EchelonType.ArenaDefence } team)
            team.SkillCardMulliganCharacterIds.Clear();
        return Request;
    }

    protected override void Apply(EchelonSaveResponse answer) => Account.EchelonInfo.Sync(answer.EchelonDB);

    protected override BaseMessage Ended(WebAPIErrorCode error, EchelonSaveResponse? answer) =>
        new EchelonSaveResponseMessage(error, answer, SuccessCallback);
}
