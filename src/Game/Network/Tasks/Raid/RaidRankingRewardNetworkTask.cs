/*
 * Claims the raid ranking reward through the shared task. The message takes Rewards, which the
 * inherited Apply has to fill before Done reads it.
 */
namespace Zorv.Network;

public sealed class RaidRankingRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : AnyRaidRewardMessage(error, rewards);

public sealed class RaidRankingRewardNetworkTask()
    : AnyRaidRankingRewardTask<RaidRankingRewardRequest, RaidRankingRewardResponse>(Account.RaidObject)
{
    protected override BaseMessage Done(RaidRankingRewardResponse answer) =>
        new RaidRankingRewardResponseMessage(WebAPIErrorCode.None, Rewards);
}
