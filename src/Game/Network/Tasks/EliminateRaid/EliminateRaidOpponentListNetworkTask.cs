/*
 * Fetches a page of eliminate raid opponents through the shared list task. The message is given
 * the task itself besides the answer, so that the page can be matched to its request.
 */
namespace Zorv.Network;

public sealed class EliminateRaidOpponentListResponseMessage(EliminateRaidOpponentListResponse response,
    EliminateRaidOpponentListNetworkTask task)
    : RankingPageMessage<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>(response, task);

public sealed class EliminateRaidOpponentListNetworkTask()
    : AnyRaidOpponentListTask<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>(Account.EliminateRaidObject)
{
    protected override BaseMessage Done(EliminateRaidOpponentListResponse answer) =>
        new EliminateRaidOpponentListResponseMessage(answer, this);
}
