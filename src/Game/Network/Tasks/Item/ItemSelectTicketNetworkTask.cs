/*
 * Exchanges a ticket for the player's choice. Apply shows the rewards, books them and then updates
 * the ticket, while FindBonuses supplies the duplicate bonuses for the display.
 */
namespace Zorv.Network;

public sealed class ItemSelectTicketResponseMessage(ItemSelectTicketResponse response)
    : AnswerMessage<ItemSelectTicketResponse>(WebAPIErrorCode.None, response);

/// <summary>Turns a ticket into the item or student that the player has chosen.</summary>
public sealed class ItemSelectTicketNetworkTask : ItemUseTask<ItemSelectTicketRequest, ItemSelectTicketResponse>
{
    /// <summary>
    /// Must be set before the task runs and kept until the answer, since both the request and Apply
    /// read it.
    /// </summary>
    public ItemObject? ticketItem { get; set; }

    public long SelectItemUniqueId { get; set; }

    public int ConsumeCount { get; set; }

    protected override ItemSelectTicketRequest BuildRequest() =>
        new() { TicketItemServerId = ticketItem!.ServerId, SelectItemUniqueId = SelectItemUniqueId, ConsumeCount = ConsumeCount };

    protected override void Apply(ItemSelectTicketResponse answer)
    {
        var result = answer.ParcelResultDB;
        // FindBonuses matches the ticket's unique id with a banner's DirectPayInvisibleTokenId, so
        // ticket 500 finds the banner with 500, and keeps only that banner's DirectPayGacha
        // bonuses. Without shop data or a matching banner it gives null.
        UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence, result?.CharacterNewUniqueIds, null,
            FindBonuses(ticketItem!.UniqueId));
        // Does not ask for the reward display, because the rewards were shown just above.
        SyncParcels(answer, result);
        SyncUsed(ticketItem.ServerId, answer.UsedItemDB);
    }

    /// <summary>A ticket that was bought stands for a banner, which may give something for students that the player has already.</summary>
    public static List<PickupDuplicateBounsExcelData>? FindBonuses(long ticketId) =>
        DataManager.Get<ShopData>() is ShopData shop
        && shop.GetShopCategoryTypeList(ShopCategoryType.DirectPayGacha)
        .Find(row => row.DirectPayInvisibleTokenId == ticketId) is { IsEmpty: false } banner
            ? shop.GetPickupDuplicateBounsExcelDataList(banner.Id)?.FindAll(static bonus =>
                bonus.CategoryType == ShopCategoryType.DirectPayGacha) : null;

    protected override BaseMessage Done(ItemSelectTicketResponse answer) => new ItemSelectTicketResponseMessage(answer);
}
