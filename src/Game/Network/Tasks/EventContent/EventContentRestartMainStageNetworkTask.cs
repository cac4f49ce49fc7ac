/*
 * Restarts a main stage of an event. The answer's save data goes into the map before its parcels
 * are booked.
 */
namespace Zorv.Network;

/// <summary>The screen that restarts a map waits for the call itself.</summary>
public sealed class EventContentRestartMainStageNetworkTask
    : RestartMainStageTask<EventContentRestartMainStageRequest, EventContentRestartMainStageResponse>
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Looks the event up again on each read, so EventContentId must be set before the map is used.
    /// </summary>
    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentRestartMainStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId };

    protected override void Apply(EventContentRestartMainStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }
}
