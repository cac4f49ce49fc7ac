/*
 * Sends the summary of a finished school dungeon battle, updates stage history, parcels and
 * characters from the answer, and passes the rewards on to listeners, grouped by tag.
 */
namespace Zorv.Network;

public sealed class SchoolDungeonBattleResultResponseMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards)
    : NetworkResponseMessage(error)
{
    public Dictionary<RewardTag, List<ParcelInfo>> RewardParcelInfos { get; } = rewards;
}

public sealed class SchoolDungeonBattleResultNetworkTask : SessionTask<SchoolDungeonBattleResultRequest, SchoolDungeonBattleResultResponse>
{
    /// <summary>
    /// Starts empty, because Ended also reports errors and must hand over a dictionary when Apply
    /// has not filled it.
    /// </summary>
    private Dictionary<RewardTag, List<ParcelInfo>> rewards = [];

    public BattleSummary? BattleSummary { get; set; }

    /// <summary>
    /// BattleSummary must be set before the task runs, as the stage id is read from it without a
    /// check.
    /// </summary>
    protected override SchoolDungeonBattleResultRequest BuildRequest() =>
        new() { StageUniqueId = BattleSummary!.StageId, Summary = BattleSummary };

    protected override void Apply(SchoolDungeonBattleResultResponse answer)
    {
        rewards = RewardsByTag.Of(UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB),
            (RewardTag.FirstClear, answer.FirstClearReward), (RewardTag.ThreeStar, answer.ThreeStarReward));
        TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().SyncHistory(answer.SchoolDungeonStageHistoryDB);
        SyncParcels(answer, answer.ParcelResultDB);
        Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, SchoolDungeonBattleResultResponse? answer) =>
        new SchoolDungeonBattleResultResponseMessage(error, rewards);
}
