namespace Zorv.Network;

public sealed class RaidGiveUpResponseMessage(WebAPIErrorCode error, RaidGiveUpResponse? response)
    : AnswerMessage<RaidGiveUpResponse>(error, response);

public sealed class RaidGiveUpNetworkTask : SessionTask<RaidGiveUpRequest, RaidGiveUpResponse>
{
    public long RaidServerId { get; set; }

    public bool IsPractice { get; set; }

    protected override RaidGiveUpRequest BuildRequest() => new() { RaidServerId = RaidServerId, IsPractice = IsPractice };

    protected override void Apply(RaidGiveUpResponse answer)
    {
        if (!IsPractice)
            Account.RaidObject.SyncGiveUp(answer);
        Account.RaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(RaidGiveUpResponse answer) => new RaidGiveUpResponseMessage(WebAPIErrorCode.None, answer);
}
