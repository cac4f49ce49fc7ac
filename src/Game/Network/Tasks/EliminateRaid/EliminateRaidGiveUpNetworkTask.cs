/*
 * Gives up an eliminate raid battle through the shared task, working on
 * Account.EliminateRaidObject. Done only wraps the answer in a message with the error code None.
 */
namespace Zorv.Network;

public sealed class EliminateRaidGiveUpResponseMessage(WebAPIErrorCode error, EliminateRaidGiveUpResponse? response)
    : AnswerMessage<EliminateRaidGiveUpResponse>(error, response);

public sealed class EliminateRaidGiveUpNetworkTask()
    : AnyRaidGiveUpTask<EliminateRaidGiveUpRequest, EliminateRaidGiveUpResponse>(Account.EliminateRaidObject)
{
    protected override BaseMessage Done(EliminateRaidGiveUpResponse answer) =>
        new EliminateRaidGiveUpResponseMessage(WebAPIErrorCode.None, answer);
}
