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
        Account.MailBox.HandleMailRewardResponse(answer.MailServerIds);
        var result = answer.ParcelResultDB;
        SyncParcels(answer, result);
        UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence, result?.CharacterNewUniqueIds,
            () => TellOfConsumables(result?.DisplaySequence));
    }

    protected override BaseMessage Done(MailReceiveResponse answer) => new MailReceivingResponseMessage(answer);

    /// <summary>Boxes are not opened by themselves.</summary>
    private static void TellOfConsumables(List<ParcelInfo>? received)
    {
        var consumables = received?.FindAll(static parcel => parcel.Key.Type == ParcelType.Item
            && DataManager.Need<ItemData>().IsItemCategory(parcel.Key.Id, ItemCategory.Consumable));
        if (consumables is { Count: > 0 })
            UIService.ShowInventoryFull(consumables, "UI_Popup_ConsumableItemMail_Dialogue");
    }

    /// <summary>What doesn't fit stays in the mailbox.</summary>
    protected override void Refuse(Protocol answered, string packet)
    {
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
        UIService.ShowInventoryFull(parcels, "Popup_CannotRecieveFromMailBox_Inventory_OverLimit");
    }
}
