/*
 * Restarts a story map: the skip flag is cleared first, then the fresh map and the parcels are
 * synced. No message is made here, so the outcome is read from the call.
 */
namespace Zorv.Network;

/// <summary>The screen that restarts a map waits for the call itself.</summary>
public sealed class ScenarioRestartMainStageNetworkTask
    : RestartMainStageTask<ScenarioRestartMainStageRequest, ScenarioRestartMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioRestartMainStageRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(ScenarioRestartMainStageResponse answer)
    {
        Account.ScenarioHistory.IsSkippedStoryStrategy = false;
        SyncMap(answer, answer.SaveDataDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }
}
