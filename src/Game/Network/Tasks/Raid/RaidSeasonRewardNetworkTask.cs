/*
 * Claims the raid season reward through the shared task, which records the received ids and fills
 * Rewards; Done then passes that list on without an error.
 */
namespace Zorv.Network;

public sealed class RaidSeasonRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : AnyRaidRewardMessage(error, rewards);

public sealed class RaidSeasonRewardNetworkTask()
    : AnyRaidSeasonRewardTask<RaidSeasonRewardRequest, RaidSeasonRewardResponse>(Account.RaidObject)
{
    protected override BaseMessage Done(RaidSeasonRewardResponse answer) =>
        new RaidSeasonRewardResponseMessage(WebAPIErrorCode.None, Rewards);
}
