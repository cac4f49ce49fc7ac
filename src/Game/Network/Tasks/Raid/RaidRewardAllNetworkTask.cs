namespace Zorv.Network;

public sealed class RaidRewardAllResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards) : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public sealed class RaidRewardAllNetworkTask : SessionTask<RaidRewardAllRequest, RaidRewardAllResponse>
{
    private List<ParcelInfo>? rewards;

    public RaidRewardAllRequest Request { get; set; } = new();

    protected override RaidRewardAllRequest BuildRequest() => Request;

    protected override void Apply(RaidRewardAllResponse answer)
    {
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.RaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidRewardAllResponse? answer) =>
        new RaidRewardAllResponseMessage(error, rewards);
}
