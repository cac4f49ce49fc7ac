/*
 * Sells the first product of a shop category for gems, in a count that the player picks. OpenPopup
 * checks the shop's lock and asks ShopPurchase for the category's list; Open then shows the popup
 * or tells that the product is sold out. OnOpened prepares the price calculator and the count
 * buttons, and RefreshWidgets redraws after each ClickMaxMinButtonMessage. OnClickPurchase sends a
 * single purchase at once, but hands several to UIShop_Popup_Ap_Confirm together with the action
 * that sends them. Both popups close on a purchase response and take their texts and icons from
 * ApTexts.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Sells action points, or tickets for dungeons and lessons, for gems.</summary>
public sealed class UIShop_Popup_Ap : UIBase
{
    /// <summary>A purchase that waits for its confirmation.</summary>
    public sealed class RequestInfo
    {
        public bool IsRefreshGoods { get; set; }
        public long ShopUniqueId { get; set; }
        /// <summary>
        /// Stays 0 for action points, whose request carries only the shop id and the count.
        /// </summary>
        public long GoodsUniqueId { get; set; }
        public long PurchaseCount { get; set; }
    }

    [Bind] public Label Title = null!;
    [Bind] public Sprite ParcelSprite = null!, SkewParcelSprite = null!;
    [Bind]
    public Label ApBeforePurchaseLabel = null!, ApAfterPurchaseLabel = null!, Message = null!, purchaseCountLabel = null!,
        pricePerLabel = null!, priceTotalLabel = null!;
    [Bind] public ZorvButton ButtonOk = null!, ButtonClose = null!;
    [Bind(Optional = true)] public ZorvButton? ButtonX;
    [Bind] public UIShopMaxMinButtonController maxMinButtonController = null!;

    private readonly PurchasableApCalculator purchasableApCalculator = new();
    private ShopCategoryType _categoryType;
    /// <summary>
    /// What the current Count would bring in. RefreshWidgets sets it, and OnClickPurchase passes it
    /// on to the confirmation, so it must be refreshed whenever the count changes.
    /// </summary>
    private long currencyCharge;

    /// <summary>
    /// Has to be set before OnOpened, which closes the popup when there is no product to sell.
    /// OnClosed clears it, so each opening needs it anew.
    /// </summary>
    public ShopInfoDB? ShopInfo { get; set; }

    public CurrencyTypes CurrencyType { get; private set; }

    public RequestInfo? Info { get; private set; }

    /// <summary>
    /// The setter derives CurrencyType from the category, so the two can't drift apart. Set it
    /// before OnOpened, because the texts, the icon and the amounts depend on the currency.
    /// </summary>
    public ShopCategoryType CategoryType
    {
        get => _categoryType;
        set => (_categoryType, CurrencyType) = (value, UIService.GetCurrencyTypesByShopCategory(value));
    }

    /// <summary>
    /// Only the first product of the list is sold here; a null or empty list gives null, and the
    /// methods that need a product then stop.
    /// </summary>
    private ShopProductDB? Product => ShopInfo?.ShopProductList?.FirstOrDefault();

    /// <summary>What can't be paid leaves nothing to choose; one is then asked for, and refused with its reason.</summary>
    private long Count => Math.Max(1, maxMinButtonController.InputCount);

    // Ways in.

    public static void OpenApPopup() => OpenPopup(ShopCategoryType.Ap);

    public static void OpenPopup(ShopCategoryType type)
    {
        var conditions = ZorvAccount.Instance.OpenCondition;
        // A locked shop ends here with its reason, and no list is asked for.
        if (conditions.Check(OpenConditionContent.Shop) is { Condition: OpenCondition.Lock } locked)
            conditions.ShowOpenConditionLockPopup(OpenConditionContent.Shop, locked.Reason);
        else
            ShopPurchase.AskList([type], answer => Open(type, answer?.ShopInfos?.Find(shop => shop.Category == type)));
    }

    private static void Open(ShopCategoryType type, ShopInfoDB? shopInfo)
    {
        // Without an answer, a matching category or any product, nothing opens and nothing is
        // told.
        if (shopInfo?.ShopProductList is not [var product, ..])
            return;
        // The sold-out check comes before the popup is made, so that the player gets a message
        // instead. Tickets name their currency in it, while action points have a fixed text.
        if (!product.SoldOut)
            UIManager.Instance.OpenAsync<UIShop_Popup_Ap>(popup => (popup.ShopInfo, popup.CategoryType) = (shopInfo, type));
        else if (type == ShopCategoryType.Ap)
            UIManager.Instance.OpenMessagePopup("Alert_AP_PurchaseCount_Max");
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(ScreenLooks.Localize("Popup_EnterTicket_PurchaseCount_Max",
                    ApTexts.NameOf(UIService.GetCurrencyTypesByShopCategory(type))), null));
    }

    // The popup.

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonOk.onClick.Add(OnClickPurchase);
        ButtonClose.onClick.Add(Close);
        ButtonX?.onClick.Set(Close);
        this.Hear<ShopBuyAPResponseMessage>(_ => Close());
        this.Hear<ShopBuyMerchandiseResponseMessage>(_ => Close());
        // The count buttons keep the new count in their controller; this redraw brings the total,
        // the charge and the amount afterwards in line with it.
        this.Hear<ClickMaxMinButtonMessage>(_ => RefreshWidgets());
    }

    private void Close() => UIManager.Instance.Close(this);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Checked again at opening, because Sample and other callers can set ShopInfo without
        // passing through Open.
        if (Product is not { SoldOut: false } product)
        {
            Close();
            return;
        }
        // The calculator must know the product and what was bought so far before CurrentCost,
        // GetPurchasableCount or GetRewards is read.
        purchasableApCalculator.Initialize(product.ShopExcelId, (int)product.PurchaseCount, product.PurchaseCountLimit);
        var cost = purchasableApCalculator.CurrentCost;
        // The smaller of what the gems pay for and what may be bought. With 100 gems, a cost of 30
        // and 5 purchasable, the division drops the rest and gives 3, so the controller starts at
        // 1 and goes up to 3. A cost of 0 gives a count of 0 and avoids dividing by zero.
        maxMinButtonController.Init(Math.Min(cost == 0 ? 0 : ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem) / cost,
            purchasableApCalculator.GetPurchasableCount()));
        RefreshWidgets();
    }

    public void RefreshWidgets()
    {
        if (Product is not ShopProductDB product)
            return;
        Title.Text = ApTexts.Title(CurrencyType);
        ApTexts.ShowIcon(ParcelSprite, SkewParcelSprite, CurrencyType);
        // The first number is what is left: after 3 of 20 purchases it reads 17 and 20. Math.Max
        // keeps it at 0 if more were bought than the limit allows.
        purchaseCountLabel.Text =
            ScreenLooks.Localize(CurrencyType == CurrencyTypes.ActionPoint ? "UI_PurchaseCountLimit_Ap" : "UI_PurchaseCountLimit_EnterTicket",
                Math.Max(0, product.PurchaseCountLimit - product.PurchaseCount), product.PurchaseCountLimit);
        pricePerLabel.Text = ApTexts.Number(purchasableApCalculator.CurrentCost);
        // One price holds for the whole count: 3 at a cost of 30 make 90. Since Count is at least
        // 1, the total shows the price of one even when nothing can be paid.
        priceTotalLabel.Text = ApTexts.Number(Count * purchasableApCalculator.CurrentCost);
        // Must be set before the two lines below, which show it.
        currencyCharge = purchasableApCalculator.GetRewards(Count);
        Message.Text = ApTexts.Message(CurrencyType, currencyCharge);
        ApTexts.ShowAmounts(ApBeforePurchaseLabel, ApAfterPurchaseLabel, CurrencyType, currencyCharge);
    }

    public void OnClickPurchase()
    {
        if (Product is not ShopProductDB product)
            return;
        var cost = Count * purchasableApCalculator.CurrentCost;
        // Count is 1 even if the controller holds 0, so a player with too few gems gets this
        // message and not a request for nothing.
        if (ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem) < cost)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountCurrencyCannotAffordCost", null));
            return;
        }
        // The request is kept in a local as well as in Info, so that the confirmation sends
        // exactly what was built at this click.
        var info = Info = MakeInfo(product);
        if (Count < 2)
            Send(CategoryType, info);
        else
        {
            // Copied so that the lambdas, which run later, don't depend on fields that may have
            // changed meanwhile.
            var (currency, charge, category) = (CurrencyType, currencyCharge, CategoryType);
            UIManager.Instance.OpenAsync<UIShop_Popup_Ap_Confirm>(popup =>
                popup.SetData(currency, charge, cost, () => Send(category, info)), _ => Close());
        }
    }

    /// <summary>A ticket's request names the first goods of its shop, whatever the step.</summary>
    private RequestInfo MakeInfo(ShopProductDB product)
    {
        var shop = DataManager.Need<ShopData>();
        if (CategoryType == ShopCategoryType.Ap)
            return new() { ShopUniqueId = product.ShopExcelId, PurchaseCount = Count };
        // The rows are looked up with an event content id of 0. A missing row or an empty goods
        // list leaves the ids at 0.
        var row = shop.GetShopExcelByShopCategory(0, CategoryType)?.FirstOrDefault();
        return new()
        {
            IsRefreshGoods = shop.GetShopInfoExcelDataByShopType(0, CategoryType)?.IsRefresh == true,
            ShopUniqueId = row?.UniqueId ?? 0,
            GoodsUniqueId = row?.GoodsId.FirstOrDefault() ?? 0,
            PurchaseCount = Count,
        };
    }

    /// <summary>
    /// Static, with the category passed in, so that the confirmation can run it without reading
    /// this popup's state. Action points have a request of their own; every other category is
    /// bought as merchandise.
    /// </summary>
    private static void Send(ShopCategoryType category, RequestInfo info)
    {
        if (category == ShopCategoryType.Ap)
        {
            NetworkTaskManager.Send(new ShopBuyAPNetworkTask { ShopUniqueId = info.ShopUniqueId, PurchaseCount = info.PurchaseCount });
            return;
        }
        NetworkTaskManager.Send(new ShopBuyMerchandiseNetworkTask
        {
            IsRefreshGoods = info.IsRefreshGoods,
            ShopUniqueId = info.ShopUniqueId,
            GoodsUniqueId = info.GoodsUniqueId,
            PurchaseCount = info.PurchaseCount,
        });
    }

    public override void OnClosed()
    {
        base.OnClosed();
        ShopInfo = null;
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        ShopInfo = SampleShops.Make(ShopCategoryType.Ap);
        CategoryType = ShopCategoryType.Ap;
    }
}

/// <summary>Asks once more before several are bought.</summary>
public sealed class UIShop_Popup_Ap_Confirm : UIBase
{
    [Bind] public Label title = null!;
    [Bind] public Sprite parcelSprite = null!, skewParcelSprite = null!;
    [Bind]
    public Label currencyLabel = null!, apBeforePurchaseLabel = null!, apAfterPurchaseLabel = null!, gemAmountLabel = null!,
        messageLabel = null!;
    [Bind] public ZorvButton confirmButton = null!, cancelButton = null!;
    [Bind(Optional = true)] public ZorvButton? xButton;

    /// <summary>
    /// Given by SetData. Until then it is null and a click on the confirm button does nothing.
    /// </summary>
    private Action? confirmAction;

    public CurrencyTypes CurrencyType { get; private set; } = CurrencyTypes.ActionPoint;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnClickConfirm);
        cancelButton.onClick.Add(OnClickCancel);
        xButton?.onClick.Set(OnClickCancel);
        this.Hear<ShopBuyAPResponseMessage>(_ => OnClickCancel());
        this.Hear<ShopBuyMerchandiseResponseMessage>(_ => OnClickCancel());
    }

    /// <summary>
    /// The values come from the opener and aren't worked out again, so the cost shown is the one
    /// that OnClickPurchase checked against the gems.
    /// </summary>
    public void SetData(CurrencyTypes currencyType, long chargeValue, long cost, Action purchaseAction)
    {
        CurrencyType = currencyType;
        confirmAction = purchaseAction;
        title.Text = ApTexts.Title(currencyType);
        currencyLabel.Text = ApTexts.NameOf(currencyType);
        gemAmountLabel.Text = ApTexts.Number(cost);
        messageLabel.Text = ApTexts.Message(currencyType, chargeValue);
        ApTexts.ShowIcon(parcelSprite, skewParcelSprite, currencyType);
        ApTexts.ShowAmounts(apBeforePurchaseLabel, apAfterPurchaseLabel, currencyType, chargeValue);
    }

    /// <summary>The popup closes when the purchase is there.</summary>
    public void OnClickConfirm() => confirmAction?.Invoke();

    public void OnClickCancel() => UIManager.Instance.Close(this);

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(CurrencyTypes.ActionPoint, 360, 90, static () => { });
    }
}

/// <summary>What both popups say of a currency.</summary>
internal static class ApTexts
{
    public static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    public static string NameOf(CurrencyTypes currency) => DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Currency, (long)currency);

    public static string Title(CurrencyTypes currency) =>
        currency == CurrencyTypes.ActionPoint ? ScreenLooks.Localize("UIShop_Popup_Ap_Title")
        : ScreenLooks.Localize("UIShop_Popup_EnterTicket_Title", NameOf(currency));

    public static string Message(CurrencyTypes currency, long amount) =>
        currency == CurrencyTypes.ActionPoint ? ScreenLooks.Localize("UIShop_Buy_Ap", Number(amount))
        : ScreenLooks.Localize("UIShop_Popup_EnterTicket_Description", NameOf(currency), Number(amount));

    public static void ShowIcon(Sprite upright, Sprite leaning, CurrencyTypes currency)
    {
        // A currency without a row shows neither icon. Otherwise exactly one of the two sprites is
        // active, and only that one gets the new sprite name.
        var isKnown = DataManager.Need<CurrencyData>().TryGetValue(currency, out var row);
        var isLeaning = UIService.IsSkewingParcelIconUsed(currency);
        upright.SceneObject.SetActive(isKnown && !isLeaning);
        leaning.SceneObject.SetActive(isKnown && isLeaning);
        if (isKnown)
            (isLeaning ? leaning : upright).SpriteName = row.SpriteName;
    }

    /// <summary>More than the limit can't be kept.</summary>
    public static void ShowAmounts(Label before, Label after, CurrencyTypes currency, long charge)
    {
        var now = ZorvAccount.Instance.GetCurrentCurrency(currency);
        // With 900 now, a charge of 360 and an OverChargeLimit of 999, the label shows 999 and not
        // 1,260. A currency without a row has no cap, so the plain sum is shown.
        var then = DataManager.Need<CurrencyData>().TryGetValue(currency, out var row) ? Math.Min(row.OverChargeLimit, now + charge)
            : now + charge;
        before.Text = Number(now);
        after.Text = Number(then);
    }
}
