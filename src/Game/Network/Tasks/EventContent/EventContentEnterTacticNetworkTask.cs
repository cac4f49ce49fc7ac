/*
 * Enters a battle from an event's strategy map. The base task runs the exchange; this one supplies
 * the map state, the request and, through Entered, the message.
 */
namespace Zorv.Network;

public sealed class EventContentEnterTacticResponseMessage : NetworkResponseMessage;

public sealed class EventContentEnterTacticNetworkTask : EnterTacticTask<EventContentEnterTacticRequest, EventContentEnterTacticResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override BaseMessage Entered => new EventContentEnterTacticResponseMessage();

    protected override EventContentEnterTacticRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId, EchelonIndex = EchelonIndex, EnemyIndex = EnemyIndex };
}
