/*
 * Retreats from an event's map. The request names event and stage, SyncRetreat takes the answer
 * with its parcels, and an empty message tells listeners that it is done. MapState depends on
 * EventContentId, which the caller sets first.
 */
namespace Zorv.Network;

public sealed class EventContentRetreatResponseMessage : NetworkResponseMessage;

public sealed class EventContentRetreatNetworkTask : StrategyMapTask<EventContentRetreatRequest, EventContentRetreatResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentRetreatRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId };

    protected override void Apply(EventContentRetreatResponse answer) => SyncRetreat(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(EventContentRetreatResponse answer) => new EventContentRetreatResponseMessage();
}
