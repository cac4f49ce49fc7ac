/*
 * Buys action points, syncs the parcels, any mail and the consumed items, and reports the cost in
 * gems.
 */
namespace Zorv.Network;

public sealed class ShopBuyAPResponseMessage(ShopBuyAPResponse response) : NetworkResponseMessage
{
    public ShopBuyAPResponse response { get; } = response;
}

/// <summary>Action points.</summary>
public sealed class ShopBuyAPNetworkTask : SessionTask<ShopBuyAPRequest, ShopBuyAPResponse>
{
    public long ShopUniqueId { get; set; }

    public long PurchaseCount { get; set; }

    public bool ShowRewardUI { get; set; } = true;

    protected override ShopBuyAPRequest BuildRequest() => new() { ShopUniqueId = ShopUniqueId, PurchaseCount = PurchaseCount };

    protected override void Apply(ShopBuyAPResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, ShowRewardUI, answer.MailDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        // The answer's product already counts this purchase: with a PurchaseCount of 5 after
        // buying 2, the price is taken at step 3. Without a product nothing is reported.
        PurchaseReport.OfShop(ShopUniqueId, answer.ShopProductDB, PurchaseCount);
    }

    protected override BaseMessage Done(ShopBuyAPResponse answer) => new ShopBuyAPResponseMessage(answer);
}
