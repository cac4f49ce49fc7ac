/*
 * Claims the outstanding raid rewards in one call and tells the raid object to forget them after
 * their parcels are synced. When the call fails, the message carries the error and null Rewards.
 */
namespace Zorv.Network;

public sealed class RaidRewardAllResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards) : AnyRaidRewardMessage(error, rewards);

public sealed class RaidRewardAllNetworkTask : AnyRaidRewardTask<RaidRewardAllRequest, RaidRewardAllResponse>
{
    protected override void Apply(RaidRewardAllResponse answer)
    {
        Take(answer, answer.ParcelResultDB);
        Account.RaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidRewardAllResponse? answer) =>
        new RaidRewardAllResponseMessage(error, Rewards);
}
