/*
 * Ends the turn on a story map, syncing the saved map and then the currency from the answer. Its
 * message carries no data, so receivers read the new state from the account.
 */
namespace Zorv.Network;

public sealed class ScenarioEndTurnResponseMessage : NetworkResponseMessage;

public sealed class ScenarioEndTurnNetworkTask : StrategyMapTask<ScenarioEndTurnRequest, ScenarioEndTurnResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioEndTurnRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(ScenarioEndTurnResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    protected override BaseMessage Done(ScenarioEndTurnResponse answer) => new ScenarioEndTurnResponseMessage();
}
