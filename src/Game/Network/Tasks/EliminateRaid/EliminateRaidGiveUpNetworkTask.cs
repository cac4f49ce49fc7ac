namespace Zorv.Network;

public sealed class EliminateRaidGiveUpResponseMessage(WebAPIErrorCode error, EliminateRaidGiveUpResponse? response)
    : AnswerMessage<EliminateRaidGiveUpResponse>(error, response);

public sealed class EliminateRaidGiveUpNetworkTask : SessionTask<EliminateRaidGiveUpRequest, EliminateRaidGiveUpResponse>
{
    public long RaidServerId { get; set; }

    public bool IsPractice { get; set; }

    protected override EliminateRaidGiveUpRequest BuildRequest() => new() { RaidServerId = RaidServerId, IsPractice = IsPractice };

    protected override void Apply(EliminateRaidGiveUpResponse answer)
    {
        if (!IsPractice)
            Account.EliminateRaidObject.SyncGiveUp(answer);
        Account.EliminateRaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(EliminateRaidGiveUpResponse answer) =>
        new EliminateRaidGiveUpResponseMessage(WebAPIErrorCode.None, answer);
}
