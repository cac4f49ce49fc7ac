/*
 * Confirms the start of a strategy map stage in an event. Apply takes over the saved map, the
 * scenario ids and the parcels, and Done reports the stage with the MissionStart value of the base
 * task.
 */
namespace Zorv.Network;

public sealed class EventContentConfirmMainStageResponseMessage(CampaignStageInfo? stageInfo, bool missionStart)
    : ConfirmMainStageMessage(stageInfo, missionStart);

public sealed class EventContentConfirmMainStageNetworkTask
    : ConfirmMainStageTask<EventContentConfirmMainStageRequest, EventContentConfirmMainStageResponse>
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Looked up by event id on each read, so EventContentId must be set before the answer is
    /// applied.
    /// </summary>
    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    /// <summary>
    /// StageInfo must be set before sending.
    /// </summary>
    protected override EventContentConfirmMainStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(EventContentConfirmMainStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        MapState?.CacheScenarioIds(answer.ScenarioIds);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(EventContentConfirmMainStageResponse answer) =>
        new EventContentConfirmMainStageResponseMessage(StageInfo, MissionStart);
}
