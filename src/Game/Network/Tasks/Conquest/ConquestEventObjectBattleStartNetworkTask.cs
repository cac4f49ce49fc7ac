/*
 * Begins a battle against a map object, named by its id, so the inherited tile and difficulty stay
 * out of the request. The shared Start books the cost and registers the saved battle for resuming.
 */
namespace Zorv.Network;

/// <summary>Against an enemy that has come to a tile.</summary>
public sealed class ConquestEventObjectBattleStartNetworkTask
    : ConquestBattleStartTask<ConquestEventObjectBattleStartRequest, ConquestEventObjectBattleStartResponse>
{
    protected override ConquestEventObjectBattleStartRequest BuildRequest() =>
        new()
        {
            EventContentId = EventContentId,
            ConquestObjectDBId = ConquestObjectDBId,
            EchelonNumber = EchelonNumber,
            ClanAssistUseInfo = ClanAssistUseInfo
        };

    protected override void Apply(ConquestEventObjectBattleStartResponse answer) =>
        Start(answer, answer.ParcelResultDB, answer.ConquestStageSaveDB);
}
