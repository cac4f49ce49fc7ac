namespace Zorv.Network;

public sealed class RaidSeasonRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards) : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public sealed class RaidSeasonRewardNetworkTask : SessionTask<RaidSeasonRewardRequest, RaidSeasonRewardResponse>
{
    private List<ParcelInfo>? rewards;

    public RaidSeasonRewardRequest Request { get; set; } = new();

    protected override RaidSeasonRewardRequest BuildRequest() => Request;

    protected override void Apply(RaidSeasonRewardResponse answer)
    {
        Account.RaidObject.SyncReceiveReward(answer.ReceiveRewardIds);
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.RaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(RaidSeasonRewardResponse answer) =>
        new RaidSeasonRewardResponseMessage(WebAPIErrorCode.None, rewards);
}
