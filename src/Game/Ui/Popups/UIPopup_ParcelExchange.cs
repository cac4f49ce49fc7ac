/*
 * Shows pairs of what was given and what it became, one row for each exchange. `Initialize` stores
 * the pairs and the callback, and `OnOpened` hands the pairs to the scroll view, whose
 * `UIParcelExchangeListItem` rows draw both sides. The confirm button and the back key both end in
 * `OnBack`, which closes the popup and then calls back.
 */
namespace Zorv.Ui;

/// <summary>What was given up, and what it became. `Original` is what was held before; it isn't shown.</summary>
public sealed record ParcelExchangeData(ParcelInfo ToExchange, ParcelInfo Result, ParcelInfo? Original = null);

/// <summary>Things that become others.</summary>
public sealed class UIPopup_ParcelExchange : UIBase
{
    [Bind] public UIExchangeItemController items = null!;
    [Bind] public Label title = null!, message = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private List<ParcelExchangeData> exchanges = [];
    private Action? closeCallback;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public void Initialize(List<ParcelExchangeData> exchanges, string title, string message, Action? closeCallback)
    {
        // Keeps the caller's list itself, not a copy, so changes made to it before opening will
        // show.
        this.exchanges = exchanges;
        this.closeCallback = closeCallback;
        this.title.Text = title;
        this.message.Text = message;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        items.ClearItems();
        items.AddItems(exchanges);
        items.ResetScroll();
        // With nothing to show the popup closes at once, but by way of `OnBack`, so a caller that
        // waits for the callback still gets it.
        if (exchanges.Count == 0)
            OnBack();
    }

    public override void OnBack()
    {
        UIManager.Instance.Close(this);
        var action = closeCallback;
        // Emptied before the call, so the callback runs once for each `Initialize`, and one that
        // sets the popup up again doesn't lose its new callback. The popup is told to close first,
        // which lets the callback open something else.
        closeCallback = null;
        action?.Invoke();
    }

    public override void Sample() => Initialize(
        [new(new(ParcelType.Item, 10, 50), new(ParcelType.Item, 11, 5)), new(new(ParcelType.Item, 11, 8), new(ParcelType.Item, 12, 2))],
        ScreenLooks.Localize("POPUP_TITLE_NOTICE"), ScreenLooks.Localize("UI_AUTOSYNTH_START_POPUP_DESCRIPTION"), null);
}

public sealed class UIExchangeItemController : ScrollViewController<ParcelExchangeData>;

public sealed class UIParcelExchangeListItem : ScrollViewElement<ParcelExchangeData>
{
    [Bind] public UISmallParcelCard exchangeCard = null!, resultCard = null!;
    [Bind(Optional = true)] public Label? exchangeName, resultName;

    public override void SetData(ParcelExchangeData item)
    {
        Show(exchangeCard, exchangeName, item.ToExchange);
        Show(resultCard, resultName, item.Result);
    }

    private static void Show(UISmallParcelCard card, Label? name, ParcelInfo parcel)
    {
        card.Init(parcel, RewardTag.Default);
        // Without the localization table the name is empty, and the card still shows the parcel.
        Utility.SetText(name, DataManager.Get<LocalizeEtcData>()?.GetName(parcel.Key.Type, parcel.Key.Id) ?? "");
    }
}
