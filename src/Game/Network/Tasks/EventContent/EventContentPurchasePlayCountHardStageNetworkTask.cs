/*
 * Buys back plays of a hard stage in an event. Apply syncs the currency and the stage's history,
 * then reports the gems spent; the message names only the event.
 */
namespace Zorv.Network;

public sealed class EventContentPurchasePlayCountHardStageResponseMessage(long eventContentId) : NetworkResponseMessage
{
    public long EventContentId { get; } = eventContentId;
}

public sealed class EventContentPurchasePlayCountHardStageNetworkTask
    : SessionTask<EventContentPurchasePlayCountHardStageRequest, EventContentPurchasePlayCountHardStageResponse>
{
    public long EventContentId { get; set; }

    public long StageUniqueId { get; set; }

    protected override EventContentPurchasePlayCountHardStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId };

    protected override void Apply(EventContentPurchasePlayCountHardStageResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        // The last flag is false here, while a battle result passes true.
        Account.EventContentInfo.SyncHistory(EventContentId, answer.CampaignStageHistoryDB, false);
        // The cost comes from the client's own table, not from the answer, and is null if that
        // table is missing.
        GemReport.Send("gem_hard_reset",
            DataManager.Get<ServiceActionData>()?.GetParcelCost(ServiceActionType.HardAdventurePlayCountRecover));
    }

    protected override BaseMessage Done(EventContentPurchasePlayCountHardStageResponse answer) =>
        new EventContentPurchasePlayCountHardStageResponseMessage(EventContentId);
}
