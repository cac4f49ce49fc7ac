/*
 * Pages mails in from the server and keeps them in two boxes. Initialize empties both and puts the
 * pivots at the start for the current order, RequestMails asks from the pivots on, and
 * HandleMailListResponse stores the page and moves them to its last mail. ReceiveAll asks for the
 * unread mails, and HandleMailRewardResponse takes out those that were received.
 */
namespace Zorv.Accounts;

/// <summary>The mails that the screen has paged in so far: those that wait, and those that were received.</summary>
public sealed class MailBoxObject : IAccountPart
{
    private long lastUnreadMailId = -1, lastReadMailId = -1;
    private DateTime lastPivotTime = DateTime.MaxValue;

    public bool IsSortByDateDesc { get; private set; } = true;

    /// <summary>Of all mails that the server keeps.</summary>
    public long Count { get; private set; }

    public List<MailObject> UnreadMails { get; } = [];

    public List<MailObject> ReadMails { get; } = [];

    public bool IsReadBox { get; private set; }

    private List<MailObject> BoxOf(bool isReadMail) => isReadMail ? ReadMails : UnreadMails;

    public void Initialize(bool isReadMail)
    {
        // RequestMails takes the box to page from here.
        IsReadBox = isReadMail;
        UnreadMails.Clear();
        ReadMails.Clear();
        // The starting pivots depend on the order, so IsSortByDateDesc must be set before this
        // runs. Descending starts a day ahead of the server's time, past the newest mail, and
        // ascending starts at the Unix epoch.
        lastUnreadMailId = IsSortByDateDesc ? -1 : 0;
        lastReadMailId = lastUnreadMailId;
        lastPivotTime = IsSortByDateDesc ? ServerClock.Now.AddDays(1) : ClientTimeWatch.UnixEpoch;
    }

    /// <summary>The order of sorting stays.</summary>
    public void Forget()
    {
        Initialize(false);
        Count = 0;
    }

    public void ToggleSortByDate(bool isRead)
    {
        // Turned before Initialize, which picks the pivots by it. The boxes are emptied because
        // pages fetched in the other order can't be continued.
        IsSortByDateDesc = !IsSortByDateDesc;
        Initialize(isRead);
        RequestMails(true);
    }

    public List<MailObject> GetMails(bool isReadMail)
    {
        var mails = BoxOf(isReadMail);
        // A sorted copy: removing from it leaves the box as it is. Received mails go by receipt,
        // waiting ones by sending.
        return [.. IsSortByDateDesc ? mails.OrderByDescending(DateOf) : mails.OrderBy(DateOf)];

        DateTime DateOf(MailObject mail) => isReadMail ? mail.ReceiptDate : mail.SendDate;
    }

    public int GetMailsCount(bool isReadMail) => BoxOf(isReadMail).Count;

    /// <summary>The next page.</summary>
    public void RequestMails(bool resetScroll) => NetworkTaskManager.Send(new MailListNetworkTask
    {
        ResetScroll = resetScroll,
        Request =
        {
            IsReadMail = IsReadBox,
            IsDescending = IsSortByDateDesc,
            PivotTime = lastPivotTime,
            PivotIndex = IsReadBox ? lastReadMailId : lastUnreadMailId,
        },
    });

    public void HandleMailCheckResponse(MailCheckResponse? response) => Count = response?.Count ?? Count;

    public void HandleMailListResponse(List<MailDB>? mails, bool isReadMail, long count)
    {
        // Taken even if the page is empty; the pivots then stay where they are.
        Count = count;
        if (mails is not { Count: > 0 })
            return;
        var box = BoxOf(isReadMail);
        foreach (var mail in mails)
        {
            // A mail that comes again replaces the known one: a box with 5 and 4 that gets 4 and 3
            // ends with 5, 4 and 3, the 4 being the new copy.
            box.RemoveAll(known => known.ServerId == mail.ServerId);
            box.Add(new(mail, isReadMail));
        }
        if (!isReadMail)
        {
            // Waiting mails move only the id; the time pivot moves with received ones alone.
            lastUnreadMailId = mails[^1].ServerId;
            return;
        }
        lastReadMailId = mails[^1].ServerId;
        lastPivotTime = mails[^1].ReceiptDate ?? default;
    }

    public void HandleMailRewardResponse(List<long>? serverIds)
    {
        foreach (var id in serverIds ?? [])
        {
            // Only mails found here lower the count: if 7 and 8 are reported and just 7 is loaded,
            // it falls by one.
            if (UnreadMails.Find(mail => mail.ServerId == id) is not MailObject received)
                continue;
            Count--;
            received.Receive();
            UnreadMails.Remove(received);
        }
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    public void RefreshParcels(Dictionary<long, List<ParcelInfo>>? mails)
    {
        foreach (var (id, parcels) in mails ?? [])
            if (UnreadMails.Find(mail => mail.ServerId == id) is MailObject mail)
                mail.Parcelinfos = parcels;
    }

    /// <summary>Each mail is asked alone: what several take together the server will tell.</summary>
    public void ReceiveAll()
    {
        if (UnreadMails.Count == 0)
            return;
        var overLimits = new List<ParcelInfo>();
        var fitting = UnreadMails.FindAll(mail =>
        {
            var fits = ZorvAccount.Instance.CanReceiveParcels(mail.Parcelinfos, out var overLimit);
            if (!fits)
                overLimits.AddRange(overLimit ?? []);
            return fits;
        });
        // Mails that fit are requested even if others don't; the notice of a full inventory comes
        // only when none fits.
        if (fitting.Count > 0)
            Request(fitting.ConvertAll(static mail => mail.ServerId));
        else
            UIService.ShowInventoryFull(overLimits);
    }

    internal static void Request(List<long> serverIds) =>
        NetworkTaskManager.Send(new MailReceivingNetworkTask { Request = new() { MailServerIds = serverIds } });

    /// <summary>
    /// Before whatever may send rewards to the mailbox. Neither action runs when the count can't be asked, so the waiting screen must stay
    /// usable.
    /// </summary>
    public void CheckMailCountComesToSoftcap(Action? onPassed, Action? onFailed)
    {
        UIManager.CanInputLayer[InputLayer.MailCheck] = false;
        NetworkTaskManager.Request(new MailCheckNetworkTask(), state =>
        {
            // Input is given back first and whatever the outcome, so the popup or action that
            // follows can be used.
            UIManager.CanInputLayer[InputLayer.MailCheck] = true;
            // Reaching the cap already counts as full. This is tested before the state, so a count
            // known to be too high is told even if the request failed.
            if (Count >= ConstData.CommonData.MailStorageSoftCap)
                TellFull(onFailed);
            else if (state == TaskState.Success)
                onPassed?.Invoke();
        });
    }

    private static void TellFull(Action? onFailed)
    {
        // Without an action to run, a plain message is enough. Otherwise the player chooses, and
        // only OK runs onFailed and then opens the mailbox.
        if (onFailed == null)
        {
            UIManager.Instance.OpenMessagePopup("Alert_MailBox_Full");
            return;
        }
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("Popup_MailBox_Full", () =>
        {
            onFailed();
            UIManager.Instance.OpenAsync(nameof(UIMailBox));
        }, null));
    }
}
