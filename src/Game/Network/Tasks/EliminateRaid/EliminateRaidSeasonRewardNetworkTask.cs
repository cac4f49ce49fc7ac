/*
 * Claims an eliminate raid season reward through the shared task. The message carries the Rewards
 * list kept by that task instead of the raw answer.
 */
namespace Zorv.Network;

public sealed class EliminateRaidSeasonRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards)
    : AnyRaidRewardMessage(error, rewards);

public sealed class EliminateRaidSeasonRewardNetworkTask()
    : AnyRaidSeasonRewardTask<EliminateRaidSeasonRewardRequest, EliminateRaidSeasonRewardResponse>(Account.EliminateRaidObject)
{
    protected override BaseMessage Done(EliminateRaidSeasonRewardResponse answer) =>
        new EliminateRaidSeasonRewardResponseMessage(WebAPIErrorCode.None, Rewards);
}
