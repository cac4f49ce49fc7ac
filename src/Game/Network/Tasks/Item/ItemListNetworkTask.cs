/*
 * Fetches the items for the inventory, and replaces the account's record of expiring ones.
 */
namespace Zorv.Network;

public sealed class ItemListNetworkTask : SessionTask<ItemListRequest, ItemListResponse>
{
    protected override ItemListRequest BuildRequest() => new();

    protected override void Apply(ItemListResponse answer)
    {
        Account.ItemInventory.Sync(answer.ItemDBs, true);
        Account.ExpiryItems = answer.ExpiryItemDBs;
    }
}
