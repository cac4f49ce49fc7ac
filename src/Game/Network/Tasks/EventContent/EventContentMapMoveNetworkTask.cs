/*
 * Moves a unit on an event's strategy map and takes over the resulting map. The message joins the
 * answer with the unit and both positions held by the task.
 */
namespace Zorv.Network;

public sealed class EventContentMapMoveResponseMessage(EventContentMapMoveResponse response, HexaUnit? unit, HexLocation destPosition,
    HexLocation inputPosition)
    : MapMoveMessage<EventContentMapMoveResponse>(response, unit, destPosition, inputPosition);

public sealed class EventContentMapMoveNetworkTask : MapMoveTask<EventContentMapMoveRequest, EventContentMapMoveResponse>
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Null when the event has no state; the scenario ids are then dropped.
    /// </summary>
    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    /// <summary>
    /// Unit must be set. Only DestPosition is sent; InputPosition stays on the client and reaches
    /// listeners through the message.
    /// </summary>
    protected override EventContentMapMoveRequest BuildRequest() =>
        new()
        {
            EventContentId = EventContentId,
            StageUniqueId = StageUniqueId,
            EchelonEntityId = Unit!.EntityId,
            DestPosition = DestPosition
        };

    protected override void Apply(EventContentMapMoveResponse answer)
    {
        // Also passes the strategy object met on the way and its parcels.
        SyncMap(answer, answer.SaveDataDB, answer.StrategyObject, answer.StrategyObjectParcelInfos);
        MapState?.CacheScenarioIds(answer.ScenarioIds);
    }

    protected override BaseMessage Done(EventContentMapMoveResponse answer) =>
        new EventContentMapMoveResponseMessage(answer, Unit, DestPosition, InputPosition);
}
