/*
 * Opens the seasonal raid's lobby: the shared task syncs the account's raid object, and Done then
 * announces the answer without an error.
 */
namespace Zorv.Network;

public sealed class RaidLobbyResponseMessage(WebAPIErrorCode error, RaidLobbyResponse? response)
    : AnswerMessage<RaidLobbyResponse>(error, response);

public sealed class RaidLobbyNetworkTask()
    : AnyRaidLobbyTask<RaidLobbyRequest, RaidLobbyResponse, SingleRaidLobbyInfoDB>(Account.RaidObject)
{
    protected override BaseMessage Done(RaidLobbyResponse answer) => new RaidLobbyResponseMessage(WebAPIErrorCode.None, answer);
}
