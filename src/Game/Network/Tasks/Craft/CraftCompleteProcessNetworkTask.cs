/*
 * Finishes a slot's work by its id and then brings the currency and the ticket up to date. Apply
 * syncs only these costs; the slot's own state in Account.CraftObject is not written here.
 */
namespace Zorv.Network;

public sealed class CraftCompleteProcessResponseMessage(WebAPIErrorCode error, CraftCompleteProcessResponse? response)
    : AnswerMessage<CraftCompleteProcessResponse>(error, response);

/// <summary>Ends a slot's work at once, for a ticket.</summary>
public sealed class CraftCompleteProcessNetworkTask : CraftTask<CraftCompleteProcessRequest, CraftCompleteProcessResponse>
{
    public long CraftSlotId { get; set; }

    protected override CraftCompleteProcessRequest BuildRequest() => new() { SlotId = CraftSlotId };

    protected override void Apply(CraftCompleteProcessResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        // The ticket may be null, and then the inventory stays as it is; otherwise it goes in as a
        // list of one.
        if (answer.TicketItemDB is ItemDB ticket)
            Account.ItemInventory.Sync([ticket], false);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CraftCompleteProcessResponse? answer) =>
        new CraftCompleteProcessResponseMessage(error, answer);
}
