/*
 * Fetches the history of the school dungeon stages and hands the whole list to SchoolDungeonTask,
 * which keeps it.
 */
namespace Zorv.Network;

public sealed class SchoolDungeonListNetworkTask : SessionTask<SchoolDungeonListRequest, SchoolDungeonListResponse>
{
    protected override SchoolDungeonListRequest BuildRequest() => new();

    protected override void Apply(SchoolDungeonListResponse answer) =>
        TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().SyncHistories(answer.SchoolDungeonStageHistoryDBList);
}
