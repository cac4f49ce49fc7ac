/*
 * Sends an echelon through a portal on an event's strategy map, then takes over the saved map and
 * the scenario ids.
 */
namespace Zorv.Network;

public sealed class EventContentPortalResponseMessage : NetworkResponseMessage;

public sealed class EventContentPortalNetworkTask : PortalTask<EventContentPortalRequest, EventContentPortalResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentPortalRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId, EchelonEntityId = EchelonEntityId };

    protected override void Apply(EventContentPortalResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        MapState?.CacheScenarioIds(answer.ScenarioIds);
    }

    /// <summary>
    /// Carries no data, so listeners must read the new position from the map state.
    /// </summary>
    protected override BaseMessage Done(EventContentPortalResponse answer) => new EventContentPortalResponseMessage();
}
