namespace Zorv.Network;

public sealed class RaidRankingRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards) : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public sealed class RaidRankingRewardNetworkTask : SessionTask<RaidRankingRewardRequest, RaidRankingRewardResponse>
{
    private List<ParcelInfo>? rewards;

    public RaidRankingRewardRequest Request { get; set; } = new();

    protected override RaidRankingRewardRequest BuildRequest() => Request;

    protected override void Apply(RaidRankingRewardResponse answer)
    {
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.RaidObject.TakeRankingReward(answer.ReceivedRankingRewardId);
    }

    protected override BaseMessage Done(RaidRankingRewardResponse answer) =>
        new RaidRankingRewardResponseMessage(WebAPIErrorCode.None, rewards);
}
