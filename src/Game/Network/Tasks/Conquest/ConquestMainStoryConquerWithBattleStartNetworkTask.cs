/*
 * Begins the battle for a tile of a main story map with the chosen team and, if set, a borrowed
 * student. The shared Start books the cost and registers the saved battle as for event maps.
 */
namespace Zorv.Network;

public sealed class ConquestMainStoryConquerWithBattleStartNetworkTask
    : ConquestBattleStartTask<ConquestMainStoryConquerWithBattleStartRequest, ConquestMainStoryConquerWithBattleStartResponse>
{
    protected override ConquestMainStoryConquerWithBattleStartRequest BuildRequest() =>
        new()
        {
            EventContentId = EventContentId,
            TileUniqueId = TileUniqueId,
            Difficulty = Difficulty,
            EchelonNumber = EchelonNumber,
            ClanAssistUseInfo = ClanAssistUseInfo
        };

    protected override void Apply(ConquestMainStoryConquerWithBattleStartResponse answer) =>
        Start(answer, answer.ParcelResultDB, answer.ConquestStageSaveDB);
}
