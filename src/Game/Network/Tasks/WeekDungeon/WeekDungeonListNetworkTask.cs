namespace Zorv.Network;

public sealed class WeekDungeonListNetworkTask : SessionTask<WeekDungeonListRequest, WeekDungeonListResponse>
{
    protected override WeekDungeonListRequest BuildRequest() => new();

    protected override void Apply(WeekDungeonListResponse answer)
    {
        var dungeons = TaskManager.Instance.GetOrAddTask<WeekDungeonTask>();
        dungeons.SyncHistories(answer.WeekDungeonStageHistoryDBList);
        dungeons.AddAdditionalStages(answer.AdditionalStageIdList);
    }
}
