/*
 * Ends the player's turn and takes over the map, the scenario ids and the currency from the
 * answer.
 */
namespace Zorv.Network;

public sealed class CampaignEndTurnResponseMessage : NetworkResponseMessage;

public sealed class CampaignEndTurnNetworkTask : StrategyMapTask<CampaignEndTurnRequest, CampaignEndTurnResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignEndTurnRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(CampaignEndTurnResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        MapState.CacheScenarioIds(answer.ScenarioIds);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    /// <summary>
    /// The message is empty and comes after the syncs, so listeners read the new turn from the map
    /// state.
    /// </summary>
    protected override BaseMessage Done(CampaignEndTurnResponse answer) => new CampaignEndTurnResponseMessage();
}
