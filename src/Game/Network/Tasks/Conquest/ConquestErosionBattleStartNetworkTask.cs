/*
 * Begins a battle against erosion, named by the map object's id; the inherited tile and difficulty
 * are not sent. The caller chooses between the team stationed there and the numbered one, and the
 * shared Start handles the answer.
 */
namespace Zorv.Network;

/// <summary>Against what eats into the taken land.</summary>
public sealed class ConquestErosionBattleStartNetworkTask
    : ConquestBattleStartTask<ConquestErosionBattleStartRequest, ConquestErosionBattleStartResponse>
{
    /// <summary>The team that works on the tile fights.</summary>
    public bool UseManageEchelon { get; set; }

    protected override ConquestErosionBattleStartRequest BuildRequest() => new()
    {
        EventContentId = EventContentId,
        ConquestObjectDBId = ConquestObjectDBId,
        UseManageEchelon = UseManageEchelon,
        EchelonNumber = EchelonNumber,
        ClanAssistUseInfo = ClanAssistUseInfo,
    };

    protected override void Apply(ConquestErosionBattleStartResponse answer) =>
        Start(answer, answer.ParcelResultDB, answer.ConquestStageSaveDB);
}
