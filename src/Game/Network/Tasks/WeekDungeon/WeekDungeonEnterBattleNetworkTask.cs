namespace Zorv.Network;

public sealed class WeekDungeonEnterBattleNetworkTask : SessionTask<WeekDungeonEnterBattleRequest, WeekDungeonEnterBattleResponse>
{
    public long SelectedStageId { get; set; }

    public int SelectedEchelon { get; set; }

    protected override WeekDungeonEnterBattleRequest BuildRequest() =>
        new() { StageUniqueId = SelectedStageId, EchelonIndex = SelectedEchelon };

    protected override void Apply(WeekDungeonEnterBattleResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().StartBattle(SelectedStageId, SelectedEchelon, answer.Seed, answer.Sequence);
    }
}
