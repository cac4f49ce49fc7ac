/*
 * Ends the player's turn on an event's strategy map, then takes over the saved map, the scenario
 * ids and the currency.
 */
namespace Zorv.Network;

public sealed class EventContentEndTurnResponseMessage : NetworkResponseMessage;

public sealed class EventContentEndTurnNetworkTask : StrategyMapTask<EventContentEndTurnRequest, EventContentEndTurnResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentEndTurnRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId };

    protected override void Apply(EventContentEndTurnResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        // Skipped when the event has no map state, while the currency below is still synced.
        MapState?.CacheScenarioIds(answer.ScenarioIds);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    protected override BaseMessage Done(EventContentEndTurnResponse answer) => new EventContentEndTurnResponseMessage();
}
