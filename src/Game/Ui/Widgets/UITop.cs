/*
 * Keeps a top bar's amounts and red dot in step with the account, and does the same for a shop's
 * display of a single item or currency. UITop listens for messages and hands one currency snapshot
 * to each UITopResourceDisplay below it, which formats its own amount. OnEnable works out when
 * action points last ticked, and Update repeats the refresh whenever a charge period has gone by.
 * UIItemResourceDisplay works without UITop: it reads the account when enabled and upon inventory
 * or currency messages. The two message classes carry no data, so a receiver reads the account
 * anew.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>The account's currencies have changed.</summary>
public sealed class CurrencyUpdateMessage : BaseMessage;

/// <summary>The publisher's account was linked, or its reward was given.</summary>
public sealed class AccountLinkRewardStateChangeMessege : BaseMessage;

/// <summary>The strip at a screen's top: ways to menu, options, mail and lobby, and what the player owns.</summary>
public sealed class UITop : Behaviour
{
    public TweenPosition? tween;
    public float openTweenDelay = 1.2f;
    [Bind(Optional = true)] public ZorvButton? menuButton;
    [Bind(Optional = true)] public ZorvButton? optionButton;
    [Bind(Optional = true)] public ZorvButton? mailButton;
    [Bind(Optional = true)] public ZorvButton? lobbyButton;
    [Bind(Optional = true)] public ZorvButton? lobbyCharacterSelectButton;
    [Bind(Optional = true)] public Sprite? menuReddotSprite;

    private List<UITopResourceDisplay>? _displayList;

    public List<UITopResourceDisplay> displayList => _displayList ??= GetComponentsInChildren<UITopResourceDisplay>(includeInactive: true);

    /// <summary>
    /// Length of one charge period. It is zero until the currency table has been read, and Update
    /// does nothing as long as it is.
    /// </summary>
    public TimeSpan AutoChargeTime { get; private set; }

    /// <summary>
    /// The last charge tick, which need not be the last change of the points:
    /// InitCurrencyUpdateTime aligns it with the period and Update moves it on.
    /// </summary>
    public DateTime LastChargeTime { get; private set; }

    protected override void OnCreate()
    {
        tween ??= GetComponentInChildren<TweenPosition>(includeInactive: true);
        // Templates show the bar in its place: at a first opening it stays there.
        tween?.Factor = 1;
        menuButton?.onClick.Add(OnClickMenu);
        optionButton?.onClick.Add(OnClickOption);
        mailButton?.onClick.Add(OnClickMail);
        lobbyButton?.onClick.Add(OnClickLobby);
        lobbyCharacterSelectButton?.onClick.Add(OnClickLobbyCharacterSelectButton);
        // This one is asked for even while the bar is hidden. The messages below need no such
        // thing, since OnEnable refreshes the amounts and the red dot anyway.
        this.Hear<UIOpenStartMessege>(OnOtherUIOpenStart, evenHidden: true);
        this.Hear<CurrencyUpdateMessage>(_ => RefreshCurrency());
        this.Hear<AccountLinkRewardStateChangeMessege>(_ => RefreshReddot());
        this.Hear<FriendCheckNetworkResponseMessage>(_ => RefreshReddot());
    }

    protected override void OnEnable()
    {
        InitCurrencyUpdateTime();
        RefreshCurrency();
        RefreshReddot();
    }

    /// <summary>Ticks fall together with the server's: it counts from its last change of the points.</summary>
    private void InitCurrencyUpdateTime()
    {
        if (DataManager.Get<CurrencyData>() is not CurrencyData currencies
            || !currencies.TryGetValue(CurrencyTypes.ActionPoint, out var row))
            return;
        // The table counts in milliseconds: 360000 becomes six minutes.
        AutoChargeTime = TimeSpan.FromSeconds(row.AutoChargeMsc / 1000);
        // A missing cache or dictionary makes the whole chain null, so comparing with true covers
        // that and a missing entry alike. LastChargeTime then keeps its value.
        if (ZorvAccount.Instance.CurrencyInfo.DBCache?.UpdateTimeDict?.TryGetValue(CurrencyTypes.ActionPoint, out var updated) != true)
            return;
        var now = ServerClock.Now;
        var period = (int)AutoChargeTime.TotalSeconds;
        // Goes back from now by the part of the running period that is already over. With a period
        // of 360 s and a change 800 s ago, 800 % 360 = 80: the last tick was 80 s ago and the next
        // is due in 280 s. A period of 0 can't be divided by, so the time of the change is taken
        // as it is.
        LastChargeTime = period > 0 ? now - TimeSpan.FromSeconds((int)(now - updated).TotalSeconds % period) : updated;
    }

    protected override void Update()
    {
        var now = ServerClock.Now;
        // Without the first test a period of zero would refresh in every frame.
        if (AutoChargeTime <= TimeSpan.Zero || now - LastChargeTime < AutoChargeTime)
            return;
        // Set to now instead of being raised by one period: after a long pause there is one
        // refresh, not one for each period missed.
        LastChargeTime = now;
        RefreshCurrency();
    }

    public void PlayTween(bool bShow)
    {
        if (tween == null)
            return;
        // Only showing waits; hiding starts at once.
        tween.Delay = bShow ? openTweenDelay : 0;
        tween.Play(bShow);
    }

    private void OnOtherUIOpenStart(UIOpenStartMessege message)
    {
        // This only hides the bar. Bringing it back is up to a caller of PlayTween(true).
        if (message.UIBase is { HideTopBarOnOpenStart: true } screen && screen != null)
            PlayTween(false);
    }

    public void OnCurrencyUpdate() => RefreshCurrency();

    public void RefreshCurrency()
    {
        var currencySnapshot = ZorvAccount.Instance.CurrentCurrencySnapshot;
        // All displays get the same snapshot, so their amounts belong to one moment; with a null
        // snapshot they go empty.
        foreach (var display in displayList)
            display.SetValueText(currencySnapshot);
    }

    /// <summary>Red when somebody waits for the player or a reward does; an item that can be used is no hurry.</summary>
    public void RefreshReddot()
    {
        if (menuReddotSprite == null)
            return;
        // && binds before ||: red means either a platform that misses its link while no reward
        // date is set, or a waiting friend request. A usable item alone still shows the dot, but
        // with the sprite for isRed = false.
        var isRed = PlatformServiceManager.Instance.CurrentPlatformService is { MissesLink: true }
            && ZorvAccount.Instance.AccountInfo.LinkRewardDate == null || RedDotService.ShowFriendReqReceivedDot();
        menuReddotSprite.SceneObject.SetActive(isRed || RedDotService.AnyItemConsumable());
        menuReddotSprite.SpriteName = RedDotService.GetRedDotSpriteName(isRed);
    }

    public void OnClickMail() => UIManager.Instance.OpenAsync(nameof(UIMailBox));

    public void OnClickMenu() => UIManager.Instance.OpenAsync(nameof(UIPopup_MenuCollection));

    public void OnClickOption() => UIManager.Instance.OpenAsync(nameof(UIPopup_Option));

    public void OnClickLobby() => UIManager.Instance.ToLobby(null);

    public void OnClickLobbyCharacterSelectButton() => UIManager.Instance.OpenAsync(nameof(UILobbyCharacterSelectPopup));
}

/// <summary>One currency of the top bar, with a way to get more.</summary>
public sealed class UITopResourceDisplay : Behaviour
{
    public CurrencyTypes currencyType;

    private Label? _amountText;

    /// <summary>
    /// Kept once found; as long as there is no label, each use searches again.
    /// </summary>
    private Label? AmountText => _amountText ??= GetComponentInChildren<Label>(includeInactive: true);

    protected override void OnCreate()
    {
        if (GetComponentInChildren<ZorvButton>(includeInactive: true) is not ZorvButton more)
            return;
        more.onClick.Add(OnClickAdd);
        // Decided once, at creation. OnClickAdd has a branch for these two only, so a button on
        // another currency would do nothing.
        more.SceneObject.SetActive(currencyType is CurrencyTypes.Gold or CurrencyTypes.ActionPoint);
    }

    public void SetValueEmpty() => SetValueText(null);

    /// <summary>Empty without one: the player shouldn't see a zero that is none.</summary>
    public void SetValueText(CurrencySnapshot? currencySnapshot)
    {
        if (AmountText is not Label label)
            return;
        // The arms are tried in order. Action points read like "87/120", with the limit of the
        // account's level; amounts other than 0 from Gold to Gem, by enum order, go through the
        // localized pattern. If a table, row or text is missing, a later arm takes over, in the
        // end the plain number.
        label.Text = currencySnapshot?.GetValue(currencyType) is not long amount ? "" : currencyType switch
        {
            CurrencyTypes.ActionPoint when DataManager.Get<AccountExpInfoData>() is AccountExpInfoData levels
                && levels.TryGetValue(ZorvAccount.Instance.AccountInfo.Level, out var row) => $"{amount}/{row.APAutoChargeMax}",
            >= CurrencyTypes.Gold and <= CurrencyTypes.Gem when amount != 0 && DataManager.Get<LocalizeData>() is LocalizeData texts
                && texts.HasData("UI_Top_Resource") =>
                string.Format(CultureInfo.InvariantCulture, texts.GetText("UI_Top_Resource"), amount),
            _ => amount.ToString(CultureInfo.InvariantCulture),
        };
    }

    public void OnClickAdd()
    {
        if (currencyType == CurrencyTypes.Gold)
            UIManager.Instance.OpenAsync<UIShop_Popup_Gold>();
        else if (currencyType == CurrencyTypes.ActionPoint)
            UIShop_Popup_Ap.OpenApPopup();
    }
}

/// <summary>How much the player has of one item or currency, within a shop.</summary>
public sealed class UIItemResourceDisplay : Behaviour
{
    [Bind] public Sprite Image = null!;
    [Bind] public Label Text = null!;
    /// <summary>
    /// Read as an item's id or as a CurrencyTypes value, depending on ParcelType.
    /// </summary>
    public int Id;
    public ParcelType ParcelType;

    protected override void OnCreate()
    {
        this.Hear<SyncItemInventoryMessage>(_ => Refresh());
        this.Hear<CurrencyUpdateMessage>(_ => Refresh());
    }

    /// <summary>
    /// The first fill comes from here, as OnCreate only subscribes. Whoever changes Id or
    /// ParcelType on an enabled display has to call Refresh.
    /// </summary>
    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        // Any other parcel type leaves picture and text as they were.
        if (ParcelType == ParcelType.Item)
        {
            UIService.SetItemSprite(Image, Id);
            Text.Text = $"{ZorvAccount.Instance.ItemInventory.GetCountSum(Id)}";
        }
        else if (ParcelType == ParcelType.Currency)
        {
            UIService.SetCurrencySprite(Image, (CurrencyTypes)Id);
            // Without a snapshot the interpolated null becomes an empty text, not 0.
            Text.Text = $"{ZorvAccount.Instance.CurrentCurrencySnapshot?.GetValue((CurrencyTypes)Id)}";
        }
    }
}
