/*
 * Reports a battle against erosion, named by the map object and not by a tile. The map is synced
 * before the rewards are granted.
 */
namespace Zorv.Network;

public sealed class ConquestErosionBattleResultNetworkTask
    : ConquestBattleResultTask<ConquestErosionBattleResultRequest, ConquestErosionBattleResultResponse>
{
    protected override ConquestErosionBattleResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, ConquestObjectDBId = ConquestObjectDBId, BattleSummary = BattleSummary };

    protected override void Apply(ConquestErosionBattleResultResponse answer)
    {
        Conquest.SyncConquestDB(answer.ConquestInfoDB, null, answer.ConquestEventObjectDBWrapper?.Instance, null, answer.DisplayInfos);
        // The refresh gets an event id and not the new data, so it follows the sync.
        if (answer.ConquestInfoDB is ConquestInfoDB info)
            Conquest.RefreshConquestSummaryByConquestInfoDB(info.EventContentId);
        Grant(answer, answer.ParcelResultDB);
    }
}
