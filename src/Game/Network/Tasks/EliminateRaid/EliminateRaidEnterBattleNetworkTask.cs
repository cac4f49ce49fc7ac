/*
 * Enters an eliminate raid battle through the shared raid task and gives the outcome its own
 * message type, which carries the echelon number beside the error and the answer.
 */
namespace Zorv.Network;

public sealed class EliminateRaidEnterBattleResponseMessage(WebAPIErrorCode error, AnyRaidRoomResponse? response, int echelonNumber)
    : AnyRaidRoomMessage(error, response, echelonNumber);

public sealed class EliminateRaidEnterBattleNetworkTask
    : AnyRaidEnterBattleTask<EliminateRaidEnterBattleRequest, EliminateRaidEnterBattleResponse>
{
    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidEnterBattleResponse? answer) =>
        new EliminateRaidEnterBattleResponseMessage(error, answer, EchelonNumber);
}
