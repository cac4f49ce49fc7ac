/*
 * Reports the battle for a tile of a main story map, then updates the map and grants the rewards.
 */
namespace Zorv.Network;

public sealed class ConquestMainStoryConquerWithBattleResultNetworkTask
    : ConquestBattleResultTask<ConquestMainStoryConquerWithBattleResultRequest, ConquestMainStoryConquerWithBattleResultResponse>
{
    protected override ConquestMainStoryConquerWithBattleResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId, BattleSummary = BattleSummary };

    protected override void Apply(ConquestMainStoryConquerWithBattleResultResponse answer)
    {
        // The level is overwritten before the sync, so that a newly taken tile matches those
        // loaded by ConquestMainStoryGetInfoNetworkTask.
        if (answer.ConquestTileDB is ConquestTileDB tile)
            tile.Level = ConquestMainStoryGetInfoNetworkTask.TileLevel;
        Conquest.SyncConquestDB(answer.ConquestInfoDB, answer.ConquestTileDB, null, null, answer.DisplayInfos);
        Grant(answer, answer.ParcelResultDB);
    }
}
