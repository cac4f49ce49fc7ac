/*
 * Begins the battle for a tile with the chosen team and, if set, a borrowed student. The shared
 * Start then books the cost and registers the saved battle. ConquestObjectDBId is inherited but
 * not sent.
 */
namespace Zorv.Network;

public sealed class ConquestConquerWithBattleStartNetworkTask
    : ConquestBattleStartTask<ConquestConquerWithBattleStartRequest, ConquestConquerWithBattleStartResponse>
{
    protected override ConquestConquerWithBattleStartRequest BuildRequest() =>
        new()
        {
            EventContentId = EventContentId,
            TileUniqueId = TileUniqueId,
            Difficulty = Difficulty,
            EchelonNumber = EchelonNumber,
            ClanAssistUseInfo = ClanAssistUseInfo
        };

    protected override void Apply(ConquestConquerWithBattleStartResponse answer) =>
        Start(answer, answer.ParcelResultDB, answer.ConquestStageSaveDB);
}
