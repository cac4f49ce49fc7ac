/*
 * Reports the battle for a tile, named by event, difficulty and tile id. The answer updates the
 * map first and then grants the rewards, which the base class puts into the closing message.
 */
namespace Zorv.Network;

public sealed class ConquestConquerWithBattleResultNetworkTask
    : ConquestBattleResultTask<ConquestConquerWithBattleResultRequest, ConquestConquerWithBattleResultResponse>
{
    protected override ConquestConquerWithBattleResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId, BattleSummary = BattleSummary };

    protected override void Apply(ConquestConquerWithBattleResultResponse answer)
    {
        Conquest.SyncConquestDB(answer.ConquestInfoDB, answer.ConquestTileDB, answer.ConquestEventObjectDBWrapper?.Instance, null,
            answer.DisplayInfos);
        Grant(answer, answer.ParcelResultDB);
    }
}
