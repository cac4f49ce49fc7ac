/*
 * Asks to enter a school dungeon stage and, when granted, syncs the parcels before
 * SchoolDungeonTask starts the battle.
 */
namespace Zorv.Network;

public sealed class SchoolDungeonEnterBattleNetworkTask : SessionTask<SchoolDungeonEnterBattleRequest, SchoolDungeonEnterBattleResponse>
{
    public long SelectedStageId { get; set; }

    /// <summary>
    /// Not part of the request; it is only needed locally, to start the battle.
    /// </summary>
    public int SelectedEchelon { get; set; }

    protected override SchoolDungeonEnterBattleRequest BuildRequest() => new() { StageUniqueId = SelectedStageId };

    protected override void Apply(SchoolDungeonEnterBattleResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().StartBattle(SelectedStageId, SelectedEchelon);
    }
}
