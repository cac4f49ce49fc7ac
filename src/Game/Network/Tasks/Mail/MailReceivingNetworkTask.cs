/*
 * Claims the mails named in the request and books what came back. Apply updates the mailbox, syncs
 * the parcels and opens the reward screen, whose callback then tells either of parcels without
 * room or of consumables. Refuse takes the case in which the server found the inventory already
 * full. Both ways share TellOfRest, so a partial and a full refusal show the same popup.
 */
namespace Zorv.Network;

public sealed class MailReceivingResponseMessage(MailReceiveResponse response)
    : AnswerMessage<MailReceiveResponse>(WebAPIErrorCode.None, response);

/// <summary>Takes what lies in mails.</summary>
public sealed class MailReceivingNetworkTask : SessionTask<MailReceiveRequest, MailReceiveResponse>
{
    public MailReceiveRequest Request { get; set; } = new();

    protected override MailReceiveRequest BuildRequest() => Request;

    protected override void Apply(MailReceiveResponse answer)
    {
        // The mailbox must be updated before UnreadMails is read below. If mails 1, 2 and 3 were
        // asked for and 3 is still unread afterwards, just the parcels of mail 3 are checked for
        // room.
        Account.MailBox.HandleMailRewardResponse(answer.MailServerIds);
        var result = answer.ParcelResultDB;
        SyncParcels(answer, result);
        // Some fit one by one and not together: the server has left the last ones where they were.
        var left = Account.MailBox.UnreadMails.FindAll(mail => Request.MailServerIds?.Contains(mail.ServerId) == true);
        Account.CanReceiveParcels(left.SelectMany(static mail => mail.Parcelinfos), out var tooMuch);
        UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence, result?.CharacterNewUniqueIds,
            () =>
            {
                if (tooMuch.Count > 0)
                    TellOfRest(tooMuch);
                else
                    TellOfConsumables(result?.DisplaySequence);
            });
    }

    protected override BaseMessage Done(MailReceiveResponse answer) => new MailReceivingResponseMessage(answer);

    /// <summary>Boxes are not opened by themselves.</summary>
    private static void TellOfConsumables(List<ParcelInfo>? received)
    {
        // Stays null when no sequence came, and the pattern below then shows no popup, as for an
        // empty list.
        var consumables = received?.FindAll(static parcel => parcel.Key.Type == ParcelType.Item
            && DataManager.Need<ItemData>().IsItemCategory(parcel.Key.Id, ItemCategory.Consumable));
        if (consumables is { Count: > 0 })
            UIService.ShowInventoryFull(consumables, "UI_Popup_ConsumableItemMail_Dialogue");
    }

    /// <summary>What doesn't fit stays in the mailbox.</summary>
    protected override void Refuse(Protocol answered, string packet)
    {
        // An inventory error has to name at least one parcel to be handled here; the same code
        // with an empty list goes to the base class like other refusals.
        if (answered != Protocol.Error
            || JsonService.DeserializeClass<InventoryFullErrorPacket>(packet) is not
            {
                ErrorCode: WebAPIErrorCode.InventoryAlreadyFull,
                ParcelInfos: { Count: > 0 } parcels
            })
        {
            base.Refuse(answered, packet);
            return;
        }
        AssetHost.ForceTouchOn();
        TellOfRest(parcels);
    }

    private static void TellOfRest(List<ParcelInfo> parcels) =>
        UIService.ShowInventoryFull(parcels, "Popup_CannotRecieveFromMailBox_Inventory_OverLimit");
}
