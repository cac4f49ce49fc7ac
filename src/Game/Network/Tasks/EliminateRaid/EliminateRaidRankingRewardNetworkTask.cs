namespace Zorv.Network;

public sealed class EliminateRaidRankingRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public sealed class EliminateRaidRankingRewardNetworkTask
    : SessionTask<EliminateRaidRankingRewardRequest, EliminateRaidRankingRewardResponse>
{
    private List<ParcelInfo>? rewards;

    public EliminateRaidRankingRewardRequest Request { get; set; } = new();

    protected override EliminateRaidRankingRewardRequest BuildRequest() => Request;

    protected override void Apply(EliminateRaidRankingRewardResponse answer)
    {
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.EliminateRaidObject.TakeRankingReward(answer.ReceivedRankingRewardId);
        Account.EliminateRaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(EliminateRaidRankingRewardResponse answer) =>
        new EliminateRaidRankingRewardResponseMessage(WebAPIErrorCode.None, rewards);
}
