/*
 * Opens an eliminate raid battle through the shared raid task, which gets
 * Account.EliminateRaidObject when the task is constructed. This class adds only its own message
 * type with the echelon number.
 */
namespace Zorv.Network;

public sealed class EliminateRaidCreateBattleResponseMessage(WebAPIErrorCode error, AnyRaidRoomResponse? response, int echelonNumber)
    : AnyRaidRoomMessage(error, response, echelonNumber);

public sealed class EliminateRaidCreateBattleNetworkTask()
    : AnyRaidCreateBattleTask<EliminateRaidCreateBattleRequest, EliminateRaidCreateBattleResponse>(Account.EliminateRaidObject)
{
    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidCreateBattleResponse? answer) =>
        new EliminateRaidCreateBattleResponseMessage(error, answer, EchelonNumber);
}
