/*
 * Buys pieces for the student named by CharacterUniqueId, syncs what was gained and what was
 * consumed, and passes the whole answer to listeners.
 */
namespace Zorv.Network;

public sealed class ShopBuyDoviruResponseMessage(ShopBuyDoviruResponse response)
    : AnswerMessage<ShopBuyDoviruResponse>(WebAPIErrorCode.None, response);

/// <summary>Pieces of a student.</summary>
public sealed class ShopBuyDoviruNetworkTask : SessionTask<ShopBuyDoviruRequest, ShopBuyDoviruResponse>
{
    public long GoodsUniqueId { get; set; }

    public long ShopUniqueId { get; set; }

    public long CharacterUniqueId { get; set; }

    public long PurchaseCount { get; set; }

    protected override ShopBuyDoviruRequest BuildRequest() =>
        new()
        {
            GoodsUniqueId = GoodsUniqueId,
            ShopUniqueId = ShopUniqueId,
            CharacterUniqueId = CharacterUniqueId,
            PurchaseCount = PurchaseCount
        };

    protected override void Apply(ShopBuyDoviruResponse answer)
    {
        // The rewards are shown on every purchase, as this task has no switch for it. The consumed
        // items come in a separate part of the answer and are synced on their own.
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
    }

    protected override BaseMessage Done(ShopBuyDoviruResponse answer) => new ShopBuyDoviruResponseMessage(answer);
}
