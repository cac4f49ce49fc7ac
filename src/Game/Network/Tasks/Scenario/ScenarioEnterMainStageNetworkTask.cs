/*
 * Enters a story map's stage and syncs its saved state into the scenario history. StageInfo must
 * be set beforehand, since the request reads its id.
 */
namespace Zorv.Network;

public sealed class ScenarioEnterMainStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    bool isPlaying) : EnterMainStageMessage(stageInfo, stageHistory, isPlaying);

public sealed class ScenarioEnterMainStageNetworkTask : EnterMainStageTask<ScenarioEnterMainStageRequest, ScenarioEnterMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioEnterMainStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(ScenarioEnterMainStageResponse answer)
    {
        // Cleared before the map is synced, so a skip left from an earlier map doesn't carry over
        // to this one.
        Account.ScenarioHistory.IsSkippedStoryStrategy = false;
        SyncMap(answer, answer.SaveDataDB);
    }

    protected override BaseMessage Done(ScenarioEnterMainStageResponse answer) =>
        new ScenarioEnterMainStageResponseMessage(StageInfo, StageHistory, IsPlaying);
}
