namespace Zorv.Network;

public sealed class EliminateRaidSeasonRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public sealed class EliminateRaidSeasonRewardNetworkTask : SessionTask<EliminateRaidSeasonRewardRequest, EliminateRaidSeasonRewardResponse>
{
    private List<ParcelInfo>? rewards;

    public EliminateRaidSeasonRewardRequest Request { get; set; } = new();

    protected override EliminateRaidSeasonRewardRequest BuildRequest() => Request;

    protected override void Apply(EliminateRaidSeasonRewardResponse answer)
    {
        Account.EliminateRaidObject.SyncReceiveReward(answer.ReceiveRewardIds);
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.EliminateRaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(EliminateRaidSeasonRewardResponse answer) =>
        new EliminateRaidSeasonRewardResponseMessage(WebAPIErrorCode.None, rewards);
}
