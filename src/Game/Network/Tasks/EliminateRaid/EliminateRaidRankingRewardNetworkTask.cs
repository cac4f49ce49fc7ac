/*
 * Claims the eliminate raid ranking reward through the shared task and reports the Rewards list it
 * holds, not the raw answer.
 */
namespace Zorv.Network;

public sealed class EliminateRaidRankingRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : AnyRaidRewardMessage(error, rewards);

public sealed class EliminateRaidRankingRewardNetworkTask()
    : AnyRaidRankingRewardTask<EliminateRaidRankingRewardRequest, EliminateRaidRankingRewardResponse>(Account.EliminateRaidObject)
{
    protected override void Apply(EliminateRaidRankingRewardResponse answer)
    {
        // The shared handling comes first, so the claim is forgotten only after the reward has
        // been processed.
        base.Apply(answer);
        Account.EliminateRaidObject.ForgetReward(answer);
    }

    protected override BaseMessage Done(EliminateRaidRankingRewardResponse answer) =>
        new EliminateRaidRankingRewardResponseMessage(WebAPIErrorCode.None, Rewards);
}
