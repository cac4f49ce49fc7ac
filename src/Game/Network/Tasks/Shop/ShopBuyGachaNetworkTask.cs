/*
 * Draws through the request whose answer already holds a finished parcel result, so payment and
 * grant are synced directly instead of through GrantDraw.
 */
namespace Zorv.Network;

public sealed class ShopBuyGachaNetworkTask : DrawTask<ShopBuyGachaRequest, ShopBuyGachaResponse>
{
    protected override ShopBuyGachaRequest BuildRequest() => new() { GoodsId = MerchandiseUniqueId, ShopUniqueId = ShopUniqueId };

    protected override void Apply(ShopBuyGachaResponse answer)
    {
        if (answer.ParcelResultDB is not { DisplaySequence: [.., var last] } result)
            throw new FormatException("Nobody was drawn.");
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        // Students already owned are dropped, which must happen before Grant syncs the new ones
        // into the inventory.
        result.CharacterDBs?.RemoveAll(static character => Account.CharacterInventory.HasObjectWithSameUniqueId(character.UniqueId));
        Grant(answer, result);
        Present(result, last.Key.Id);
    }
}
