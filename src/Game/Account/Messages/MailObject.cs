/*
 * Turns a mail record from the server into what the mail screen shows, replacing missing values
 * and merging gem parcels into one as it is built. RequestReceiving checks that the account has
 * room for the parcels, then asks the mailbox to claim this one mail. Receive sets the receipt
 * date and sends nothing.
 */
namespace Zorv.Accounts;

public sealed class MailObject
{
    /// <summary>The mail comes from the box of what was received.</summary>
    public bool isRead { get; }

    public MailObject(MailDB db, bool isRead)
    {
        this.isRead = isRead;
        ServerId = db.ServerId;
        SendDate = db.SendDate;
        // A missing date becomes DateTime.MinValue, so a mail not yet received carries year 1
        // here, not null.
        ReceiptDate = db.ReceiptDate ?? default;
        ExpiryDate = db.ExpireDate ?? default;
        Type = db.Type;
        Sender = db.Sender ?? "";
        Comment = db.Comment ?? "";
        Parcelinfos = MergeGems(db.ParcelInfos ?? []);
    }

    public long ServerId { get; }

    public DateTime SendDate { get; }

    public DateTime ReceiptDate { get; private set; }

    public DateTime ExpiryDate { get; }

    public MailType Type { get; }

    public string Sender { get; }

    public string Comment { get; }

    public List<ParcelInfo> Parcelinfos { get; set; }

    /// <summary>Bought and given gems are one to the player: their sum stands where the first of them was.</summary>
    private static List<ParcelInfo> MergeGems(List<ParcelInfo> parcels)
    {
        // The merged parcel needs the gem row's ID; without the table or the row the list is
        // handed back unmerged.
        if (DataManager.Get<CurrencyData>()?.TryGetValue(CurrencyTypes.Gem, out var row) != true)
            return parcels;
        var merged = new List<ParcelInfo>();
        ParcelInfo? gems = null;
        foreach (var parcel in parcels)
        {
            // Some kinds, such as draws, are no change of the account by themselves.
            var amount = parcel.Key.Type is ParcelType.Currency or ParcelType.Item
                && ParcelService.CreateParcel(parcel) is CurrencyTransaction change ? change.Gem : 0;
            // For example, an item, 100 gems and 50 gems become the item and 150 gems. The sum
            // goes into a new ParcelInfo, so the parcels of the record keep their amounts.
            if (amount <= 0)
                merged.Add(parcel);
            else if (gems != null)
                gems.Amount += amount;
            else
                merged.Add(gems = new(ParcelType.Currency, row.ID, amount));
        }
        return merged;
    }

    public void Receive() => ReceiptDate = ServerClock.Now;

    public void RequestReceiving()
    {
        if (ZorvAccount.Instance.CanReceiveParcels(Parcelinfos, out var overLimit))
            MailBoxObject.Request([ServerId]);
        else
            UIService.ShowInventoryFull(overLimit);
    }

    public override string ToString() => $"ServerId{ServerId} SendDate{SendDate} ReceiptDate{ReceiptDate}";
}
