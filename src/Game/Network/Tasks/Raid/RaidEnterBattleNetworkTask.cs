/*
 * Enters a raid battle through the shared entering task, and returns the echelon number in the
 * message beside the answer or the error, so the receiver needn't look it up.
 */
namespace Zorv.Network;

public sealed class RaidEnterBattleResponseMessage(WebAPIErrorCode error, AnyRaidRoomResponse? response, int echelonNumber)
    : AnyRaidRoomMessage(error, response, echelonNumber);

public sealed class RaidEnterBattleNetworkTask : AnyRaidEnterBattleTask<RaidEnterBattleRequest, RaidEnterBattleResponse>
{
    protected override BaseMessage Ended(WebAPIErrorCode error, RaidEnterBattleResponse? answer) =>
        new RaidEnterBattleResponseMessage(error, answer, EchelonNumber);
}
