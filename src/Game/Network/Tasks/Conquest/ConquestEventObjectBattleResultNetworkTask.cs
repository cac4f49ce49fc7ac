/*
 * Reports a battle against an enemy on the map, named by its object id. The answer updates the map
 * info and that object, then grants the rewards for the closing message.
 */
namespace Zorv.Network;

public sealed class ConquestEventObjectBattleResultNetworkTask
    : ConquestBattleResultTask<ConquestEventObjectBattleResultRequest, ConquestEventObjectBattleResultResponse>
{
    protected override ConquestEventObjectBattleResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, ConquestObjectDBId = ConquestObjectDBId, BattleSummary = BattleSummary };

    protected override void Apply(ConquestEventObjectBattleResultResponse answer)
    {
        Conquest.SyncConquestDB(answer.ConquestInfoDB, null, answer.ConquestEventObjectDBWrapper?.Instance, null, answer.DisplayInfos);
        Grant(answer, answer.ParcelResultDB);
    }
}
