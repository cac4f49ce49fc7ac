/*
 * Uses an item and books what comes out with the reward display on, then updates the used item
 * itself.
 */
namespace Zorv.Network;

public sealed class ItemConsumeResponseMessage(ItemConsumeResponse response)
    : AnswerMessage<ItemConsumeResponse>(WebAPIErrorCode.None, response);

public sealed class ItemConsumeNetworkTask : ItemUseTask<ItemConsumeRequest, ItemConsumeResponse>
{
    /// <summary>
    /// Sent as it is and read again in Apply for the item's id, so it must not change in between.
    /// </summary>
    public ItemConsumeRequest Request { get; set; } = new();

    protected override ItemConsumeRequest BuildRequest() => Request;

    protected override void Apply(ItemConsumeResponse answer)
    {
        SyncParcels(answer, answer.NewParcelResultDB, showRewards: true);
        SyncUsed(Request.TargetItemServerId, answer.UsedItemDB);
    }

    protected override BaseMessage Done(ItemConsumeResponse answer) => new ItemConsumeResponseMessage(answer);
}
