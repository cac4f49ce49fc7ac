/*
 * Shows the account's mailbox in two tabs, waiting letters and received ones, and lets the player
 * take what they bring. The screen holds no letters of its own: a tab click resets the mailbox
 * object and asks it for letters, and the handler of the answering message copies its list into
 * the scroll view. Each scroll element fills one of its two letter layouts. Reaching the last row
 * asks for more, as long as the view holds fewer rows than the mailbox counts. The tab buttons are
 * the record of which tab is open, so they are set before letters are requested.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Letters that wait with what they bring, and those that were received.</summary>
public sealed class UIMailBox : UIBase
{
    [Bind] public ButtonActivator unreadButton = null!;
    [Bind] public ButtonActivator readButton = null!;
    [Bind] public ButtonActivator receiveAllButton = null!;
    [Bind(Optional = true)] public ZorvButton? itemInventoryButton;
    [Bind(Optional = true)] public ZorvButton? sortButton;
    [Bind(Optional = true)] public ZorvButton? backButton;
    [Bind(Optional = true)] public Sprite? itemInventoryReddot;
    [Bind] public Label amountLabel = null!;
    [Bind] public SceneObject empty = null!;
    [Bind] public MailBoxScrollController controller = null!;
    [Bind(Optional = true)] public MailBoxSortDisplay? sortDisplay;

    private static MailBoxObject Box => ZorvAccount.Instance.MailBox;

    /// <summary>
    /// Read from the button itself, so there is no second flag to keep in step. The answer handlers
    /// compare against this to decide what may be drawn.
    /// </summary>
    public bool IsRead => readButton.IsActive;

    protected override void OnCreate()
    {
        base.OnCreate();
        unreadButton.onClick.Add(OnClickUnreadTab);
        readButton.onClick.Add(OnClickReadTab);
        receiveAllButton.onClick.Add(OnClickReceiveAll);
        itemInventoryButton?.onClick.Add(OnClickItemInventory);
        sortButton?.onClick.Add(OnClickSort);
        backButton?.onClick.Add(OnBack);
        this.Hear<MailListResponseMessage>(HandleMailListResponseMessage);
        this.Hear<MailReceivingResponseMessage>(_ => HandleMailReceivingResponseMessage());
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        controller.ClearItems();
        unreadButton.IsActive = true;
        readButton.IsActive = false;
        // The list was just emptied, so this shows the empty sign and hides the scroll view until
        // the first answer arrives.
        RefreshDisplay();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Without a session nothing is requested, which lets the screen open on sample letters
        // alone. With one, it starts on the unread tab even when the player comes back to it.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            OnClickTabs(false, true);
    }

    public override void Refresh()
    {
        base.Refresh();
        Box.Initialize(IsRead);
        Box.RequestMails(true);
    }

    public void OnClickUnreadTab() => OnClickTabs(false, true);

    public void OnClickReadTab() => OnClickTabs(true, true);

    public void OnClickTabs(bool isRead, bool resetScroll)
    {
        // Both buttons change before the request, because an answer is dropped when its tab
        // differs from IsRead.
        unreadButton.IsActive = !isRead;
        readButton.IsActive = isRead;
        Box.Initialize(isRead);
        Box.RequestMails(resetScroll);
    }

    /// <summary>
    /// Only the mailbox is told here. The arrow and its label follow when RefreshDisplay next runs.
    /// </summary>
    public void OnClickSort() => Box.ToggleSortByDate(IsRead);

    public void OnClickItemInventory() => UIManager.Instance.OpenAsync(nameof(UINonEquipmentInventory));

    public void OnClickReceiveAll() => Box.ReceiveAll();

    private void HandleMailListResponseMessage(MailListResponseMessage message)
    {
        // An answer for the other tab comes too late.
        if (message.IsLog == IsRead)
            Show(message.IsLog, message.ResetScroll);
    }

    private void HandleMailReceivingResponseMessage()
    {
        // While waiting letters remain in the mailbox and their tab is open, the list is redrawn
        // from memory with no new request. Otherwise the mailbox is asked again, and the redraw
        // comes with the list message.
        if (Box.GetMailsCount(false) > 0 && !IsRead)
            Show(false, true);
        else
            Box.RequestMails(true);
    }

    private void Show(bool isRead, bool resetScroll)
    {
        // The rows are replaced as a whole, so a further page is drawn together with the earlier
        // ones the mailbox returns. RefreshDisplay must come after AddItems because it reads the
        // number of rows.
        controller.ClearItems();
        controller.AddItems(Box.GetMails(isRead));
        RefreshDisplay();
        if (resetScroll)
            controller.ResetScroll();
    }

    public void RefreshDisplay()
    {
        var hasMails = controller.Count > 0;
        receiveAllButton.IsActive = !IsRead && hasMails;
        empty.SetActive(!hasMails);
        controller.SceneObject.SetActive(hasMails);
        // The first number is the mailbox's count, not the rows loaded so far, and the second is
        // the storage cap. The cap reads 0 while the constants aren't loaded.
        amountLabel.Text = string.Create(CultureInfo.InvariantCulture,
            $"{Box.Count}/{(DataManager.Has<ConstData>() ? ConstData.CommonData.MailStorageSoftCap : 0)}");
        if (sortDisplay != null)
            sortDisplay.Refresh();
        // The red dot is optional in the layout. This return skips all that follows, so anything
        // unrelated to the dot belongs above it.
        if (itemInventoryReddot == null)
            return;
        itemInventoryReddot.SceneObject.SetActive(RedDotService.AnyItemConsumable());
        itemInventoryReddot.SpriteName = RedDotService.GetRedDotSpriteName(false);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var now = ServerClock.Now;
        var isJapanese = GameSetting.Language == Language.Jp;
        string[] texts = isJapanese ? ["ようこそ、先生。ささやかな贈り物です。", "今日も一日お疲れさまでした。", "地図は逆さまでしたか？"]
            : ["어서 오세요, 선생님. 작은 선물이에요.", "오늘 하루도 수고하셨어요.", "지도를 거꾸로 보고 계셨나요?"];
        Box.Initialize(false);
        // Six letters go straight into the mailbox, as an answer for the unread tab with a total
        // of 6. The three texts repeat, so letters 0 and 3 share one. Letter 2 is a product
        // reward, which shows the text for no expiry instead of the time left.
        Box.HandleMailListResponse([.. Enumerable.Range(0, 6).Select(i => new MailDB
        {
            ServerId = 60 - i, Type = i == 2 ? MailType.ProductReward : MailType.System, Sender = isJapanese ? "学園" : "학원",
            Comment = texts[i % 3], SendDate = now.AddHours(-5 * i), ExpireDate = now.AddDays(20 - i),
            ParcelInfos = [new(ParcelType.Currency, 1, 5000 * (i + 1)), new(ParcelType.Currency, 5, 40)],
        })], false, 6);
    }

    /// <summary>
    /// Draws from the mailbox that Sample filled, with no request in between.
    /// </summary>
    public override void SampleOpened() => Show(false, true);
}

public sealed class MailBoxScrollController : ScrollViewController<MailObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        OnLastElementReached += RequestAdditionalMails;
    }

    /// <summary>The next page.</summary>
    public void RequestAdditionalMails()
    {
        // Stops at the mailbox's count: with 20 rows of 45 another page is requested, with 45 of
        // 45 none is. The false asks to leave the scroll position alone, so the reader isn't
        // thrown back to the top.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null && Count < ZorvAccount.Instance.MailBox.Count)
            ZorvAccount.Instance.MailBox.RequestMails(false);
    }
}

public sealed class MailBoxScrollElement : ScrollViewElement<MailObject>
{
    [Bind] public UIMail uiUnreadMail = null!;
    [Bind] public UIMail uiReadMail = null!;

    public override void SetData(MailObject item)
    {
        // Elements are given new letters as needed, so both layouts are switched each time. Only
        // the visible one receives the letter; the hidden one keeps whatever it had before.
        uiUnreadMail.SceneObject.SetActive(!item.isRead);
        uiReadMail.SceneObject.SetActive(item.isRead);
        (item.isRead ? uiReadMail : uiUnreadMail).SetData(item);
    }
}

/// <summary>One letter.</summary>
public sealed class UIMail : Behaviour
{
    private const string Headquarters = "Mail_School";

    [Bind(Optional = true)] public Widget? portrait;
    [Bind(Optional = true)] public Sprite? systemIcon;
    [Bind] public Label systemLabel = null!;
    [Bind] public Label fromLabel = null!;
    [Bind] public Label dateLabel = null!;
    [Bind(Optional = true)] public Label? limitDateLabel;
    [Bind(Optional = true)] public ZorvButton? receiveButton;
    [Bind] public UISmallParcelCard[] parcelCards = [];

    /// <summary>
    /// Null until the first SetData, and the receive button does nothing until then.
    /// </summary>
    public MailObject? mailObject { get; private set; }

    protected override void OnCreate() => receiveButton?.onClick.Add(OnClickReceive);

    public void OnClickReceive() => mailObject?.RequestReceiving();

    public void SetData(MailObject mail)
    {
        mailObject = mail;
        // Whatever people write is no markup.
        systemLabel.HasMarkup = false;
        // The comment is tried as a key of the text table first. If the table doesn't know it, it
        // is shown as written, and a missing comment becomes an empty line.
        systemLabel.Text = Translate(mail.Comment) ?? mail.Comment ?? "";
        RefreshSender(mail.Sender ?? "");
        if (receiveButton != null)
            receiveButton.SceneObject.SetActive(!mail.isRead);
        dateLabel.Text = UIService.DateTimeStringLongDate(mail.isRead ? mail.ReceiptDate : mail.SendDate);
        if (limitDateLabel != null)
            limitDateLabel.Text = mail.isRead ? ""
                : mail.Type == MailType.ProductReward ? ScreenLooks.Localize("UI_MailBox_ExpiredDay_NA")
                    : UIService.GetRemainTimeMessage(mail.ExpiryDate);
        // Cards beyond the letter's parcels are hidden, since they may still show an earlier
        // letter's. With 2 parcels and 4 cards, cards 0 and 1 are filled. Parcels beyond the last
        // card aren't shown.
        for (var i = 0; i < parcelCards.Length; i++)
        {
            parcelCards[i].SceneObject.SetActive(i < mail.Parcelinfos.Count);
            if (i < mail.Parcelinfos.Count)
                parcelCards[i].Init(mail.Parcelinfos[i], RewardTag.Default);
        }
    }

    /// <summary>
    /// Gives null for an empty key, for a table that isn't loaded and for an unknown key, so that
    /// callers can fall back with ?? to the raw text.
    /// </summary>
    private static string? Translate(string? key) =>
        !string.IsNullOrEmpty(key) && DataManager.Get<LocalizeData>() is LocalizeData texts && texts.HasData(key) ? texts.GetText(key)
        : null;

    /// <summary>A known sender other than the headquarters is a person with a face.</summary>
    public void RefreshSender(string sender)
    {
        // A sender missing from the text table counts as a system sender: "Bob" would appear as
        // "From Bob" beside the system icon. A known key shows its translated name, and the
        // portrait too unless it is the headquarters' key.
        var known = Translate(sender);
        var isSystem = known == null || sender == Headquarters;
        fromLabel.HasMarkup = false;
        fromLabel.Text = known ?? "From " + sender;
        if (systemIcon != null)
            systemIcon.SceneObject.SetActive(isSystem);
        if (portrait != null)
            portrait.SceneObject.SetActive(!isSystem);
    }
}

public sealed class MailBoxSortDisplay : Behaviour
{
    [Bind] public Sprite arrowImage = null!;
    [Bind] public Label sortLabel = null!;

    public void Refresh()
    {
        // The order is read from the mailbox each time, so this display keeps no state that could
        // drift from the list.
        var isNewestFirst = ZorvAccount.Instance.MailBox.IsSortByDateDesc;
        sortLabel.Text = ScreenLooks.Localize(isNewestFirst ? "UI_MAILBOX_BUTTON_SORT_NEWEST" : "UI_MAILBOX_BUTTON_SORT_OLDEST");
        arrowImage.SpriteName = isNewestFirst ? "Glyph_Down" : "Glyph_Up";
    }
}
