/*
 * Confirms a story map's stage, then syncs the map and the parcels from the answer. The map state
 * is the scenario history, which sets it apart from other users of the shared task.
 */
namespace Zorv.Network;

public sealed class ScenarioConfirmMainStageResponseMessage(CampaignStageInfo? stageInfo, bool missionStart)
    : ConfirmMainStageMessage(stageInfo, missionStart);

public sealed class ScenarioConfirmMainStageNetworkTask
    : ConfirmMainStageTask<ScenarioConfirmMainStageRequest, ScenarioConfirmMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    /// <summary>
    /// StageInfo must be set before the task runs; a null one throws here.
    /// </summary>
    protected override ScenarioConfirmMainStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(ScenarioConfirmMainStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(ScenarioConfirmMainStageResponse answer) =>
        new ScenarioConfirmMainStageResponseMessage(StageInfo, MissionStart);
}
