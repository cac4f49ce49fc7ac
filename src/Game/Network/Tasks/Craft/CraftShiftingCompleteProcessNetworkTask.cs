/*
 * Finishes the running recipe of one shifting slot. Only the parcels of the answer are synced
 * here; the slot's state in Account.CraftObject is not written, so a screen that shows the slot
 * must get it from the message or another sync.
 */
namespace Zorv.Network;

public sealed class CraftShiftingCompleteProcessResponseMessage(WebAPIErrorCode error, CraftShiftingCompleteProcessResponse? response)
    : AnswerMessage<CraftShiftingCompleteProcessResponse>(error, response);

/// <summary>Ends a recipe's time at once.</summary>
public sealed class CraftShiftingCompleteProcessNetworkTask
    : CraftTask<CraftShiftingCompleteProcessRequest, CraftShiftingCompleteProcessResponse>
{
    public long CraftShiftingSlotId { get; set; }

    protected override CraftShiftingCompleteProcessRequest BuildRequest() => new() { SlotId = CraftShiftingSlotId };

    protected override void Apply(CraftShiftingCompleteProcessResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(CraftShiftingCompleteProcessResponse answer) =>
        new CraftShiftingCompleteProcessResponseMessage(WebAPIErrorCode.None, answer);
}
