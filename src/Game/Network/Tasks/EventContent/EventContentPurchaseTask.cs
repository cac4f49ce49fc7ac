/*
 * Shares the aftermath of event purchases. Settle syncs parcels and paid items at once, while the
 * notices run as a chain: rewards, then mailbox, then collection.
 */
namespace Zorv.Network;

/// <summary>Goods of an event may bring pieces of its collection.</summary>
public abstract class EventContentPurchaseTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EventContentId { get; set; }

    public bool ShowRewardUI { get; set; }

    protected void Settle(TResponse answer, ParcelResultDB? result, MailDB? mail, ConsumeResultDB? paid,
        List<EventContentCollectionDB>? collection)
    {
        // Read before the flag is cleared below. Without a mail but with the flag set, the mailbox
        // notice still appears.
        var wentToMailBox = mail != null || NotificationFlag.HasFlag(ServerNotificationFlag.InventoryFullRewardMail);
        // Cleared so that the next purchase does not announce the same mail again.
        NotificationFlag &= ~ServerNotificationFlag.InventoryFullRewardMail;
        if (ShowRewardUI)
            UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence, result?.CharacterNewUniqueIds,
                Announce);
        else
            Announce();
        SyncParcels(answer, result);
        Account.ItemInventory.Sync(paid);

        // One notice after the other.
        void Announce()
        {
            if (wentToMailBox)
                UIManager.Instance.OpenMessagePopup("Alert_SendToMailBox", [], SyncCollection);
            else
                SyncCollection();
        }

        // Called at the end of the chain, so with a popup open the pieces are synced only through
        // its callback.
        void SyncCollection() => Account.EventContentCollection.Sync(collection, true, true);
    }
}
