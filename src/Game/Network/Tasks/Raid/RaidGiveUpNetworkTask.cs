/*
 * Gives up a raid through the shared task on the account's raid object; its message is made only
 * from an answer, with no error.
 */
namespace Zorv.Network;

public sealed class RaidGiveUpResponseMessage(WebAPIErrorCode error, RaidGiveUpResponse? response)
    : AnswerMessage<RaidGiveUpResponse>(error, response);

public sealed class RaidGiveUpNetworkTask() : AnyRaidGiveUpTask<RaidGiveUpRequest, RaidGiveUpResponse>(Account.RaidObject)
{
    protected override BaseMessage Done(RaidGiveUpResponse answer) => new RaidGiveUpResponseMessage(WebAPIErrorCode.None, answer);
}
