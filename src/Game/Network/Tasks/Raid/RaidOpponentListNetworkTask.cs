/*
 * Fetches a page of raid opponents. The message takes the task itself, because it copies the rank,
 * pivot and flags of the question for the list that shows the page.
 */
namespace Zorv.Network;

public sealed class RaidOpponentListResponseMessage(RaidOpponentListResponse response, RaidOpponentListNetworkTask task)
    : RankingPageMessage<RaidOpponentListRequest, RaidOpponentListResponse>(response, task);

public sealed class RaidOpponentListNetworkTask()
    : AnyRaidOpponentListTask<RaidOpponentListRequest, RaidOpponentListResponse>(Account.RaidObject)
{
    protected override BaseMessage Done(RaidOpponentListResponse answer) => new RaidOpponentListResponseMessage(answer, this);
}
