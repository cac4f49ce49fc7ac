/*
 * Buys further plays of a hard campaign stage. The answer gives the new currency and the stage's
 * history, and the purchase is then reported through GemReport.
 */
namespace Zorv.Network;

public sealed class CampaignPurchasePlayCountHardStageResponseMessage : NetworkResponseMessage;

public sealed class CampaignPurchasePlayCountHardStageNetworkTask
    : SessionTask<CampaignPurchasePlayCountHardStageRequest, CampaignPurchasePlayCountHardStageResponse>
{
    public long StageId { get; set; }

    protected override CampaignPurchasePlayCountHardStageRequest BuildRequest() => new() { StageUniqueId = StageId };

    protected override void Apply(CampaignPurchasePlayCountHardStageResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        Account.CampaignInfo.SyncHistory(answer.CampaignStageHistoryDB, false);
        // The cost comes from the client's own table, not from the answer. It is null when
        // ServiceActionData is not there, and the report is sent all the same.
        GemReport.Send("gem_hard_reset",
            DataManager.Get<ServiceActionData>()?.GetParcelCost(ServiceActionType.HardAdventurePlayCountRecover));
    }

    protected override BaseMessage Done(CampaignPurchasePlayCountHardStageResponse answer) =>
        new CampaignPurchasePlayCountHardStageResponseMessage();
}
