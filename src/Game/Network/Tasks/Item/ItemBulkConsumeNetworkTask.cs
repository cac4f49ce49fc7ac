/*
 * Uses up many of an item at once. The parcels sent to the mailbox are only shown, not booked,
 * while the used item is brought up to date.
 */
namespace Zorv.Network;

public sealed class ItemBulkConsumeResponseMessage(WebAPIErrorCode error, ItemBulkConsumeResponse? response)
    : AnswerMessage<ItemBulkConsumeResponse>(error, response);

/// <summary>What comes out goes to the mailbox.</summary>
public sealed class ItemBulkConsumeNetworkTask : ItemUseTask<ItemBulkConsumeRequest, ItemBulkConsumeResponse>
{
    /// <summary>
    /// Filled by the caller and sent as it is. Apply reads the target id from it again, so leave it
    /// unchanged until the answer.
    /// </summary>
    public ItemBulkConsumeRequest Request { get; set; } = new();

    protected override ItemBulkConsumeRequest BuildRequest() => Request;

    protected override void Apply(ItemBulkConsumeResponse answer)
    {
        UIService.ShowRewardUI(answer.ParcelInfosInMailBox, null, null);
        SyncUsed(Request.TargetItemServerId, answer.UsedItemDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, ItemBulkConsumeResponse? answer) =>
        new ItemBulkConsumeResponseMessage(error, answer);
}
