/*
 * Fills one entry of a shop list and starts purchases from it. SetData keeps the
 * ShopListElementData in Data, and ShowGoods, ShowCount, IsCovered and ShowTag then read it from
 * there to fill the widgets. A click on Button passes CheckPurchasable and opens the count popup,
 * while PurchaseWithOutInputCount buys exactly one, with or without a confirmation. The tick of
 * the select box is stored in the data object and not in the element. Each price slot is a
 * UIShopElementPriceDisplay, which goes blank when it gets no parcel.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A product of a shop's list. A touch asks how many, or buys at once.</summary>
public sealed class UIShopListElement : Behaviour
{
    [Bind(Optional = true)] public Label? DisplayName;
    [Bind] public Picture DisplayIcon = null!;
    [Bind(Optional = true)] public SceneObject? InteractionFurniture;
    [Bind] public Sprite RarityBg = null!;
    [Bind(Optional = true)] public Label? PurchaseCountInfo;
    [Bind(Optional = true)] public Label? GoodsAmount;
    [Bind(Optional = true)] public SceneObject? CooltimeTypeBg;
    [Bind(Optional = true)] public SceneObject? CountResetTypeBg;
    [Bind(Optional = true)] public SceneObject? Cover;
    [Bind] public List<UIShopElementPriceDisplay> PriceDisplays = [];
    [Bind(Optional = true)] public ZorvButton? Button;
    [Bind(Optional = true)] public ZorvButton? SelectBoxButton;
    [Bind(Optional = true)] public SceneObject? SelectBoxCheckRoot;
    [Bind(Optional = true)] public Picture? displayTagTexture;

    public ShopListElementData? Data { get; private set; }

    public long ShopId => Data?.ShopId ?? 0;

    /// <summary>
    /// Raised by a click on the select box only. SetSelectBoxState changes the tick without it, so
    /// a listener can call that method and isn't called back.
    /// </summary>
    public event Action? SelectBoxStateChanged;

    protected override void OnCreate()
    {
        Button?.onClick.Add(OnClickButton);
        SelectBoxButton?.onClick.Add(OnClickSelectBoxButton);
    }

    public void SetData(ShopProductDB shopProduct, bool isRefresh) => SetData(new ShopListElementData(shopProduct, isRefresh));

    public void SetData(ShopListElementData data)
    {
        // Must come first: the methods below read Data with no null check of their own.
        Data = data;
        var shop = DataManager.Need<ShopData>();
        ShowGoods(shop);
        if (DisplayName != null)
            DisplayName.Text = DataManager.Need<LocalizeEtcData>()
                .GetName(data.IsRefresh ? ParcelType.ShopRefresh : ParcelType.Shop, data.ShopId);
        ShowCount();
        CooltimeTypeBg?.SetActive(false);
        // Slots and prices are matched by index: with two slots and one price, the second slot
        // gets null and clears itself. Prices beyond the last slot aren't drawn.
        for (var i = 0; i < PriceDisplays.Count; i++)
            PriceDisplays[i].SetData(data.ConsumeParcelList?.ElementAtOrDefault(i));
        Cover?.SetActive(IsCovered(shop));
        ShowTag(shop);
        if (SelectBoxButton != null)
            SelectBoxButton.SceneObject.SetActive(data.IsRefresh);
        // Writes the data's own tick back, which only brings the check mark in line with it.
        SetSelectBoxState(data.IsSelectBoxChecked);
    }

    private void ShowGoods(ShopData shop)
    {
        // Both lists must exist, though they may be empty. If one is null, the icon and its
        // background are switched off and FindGoods is never reached.
        var isKnown = Data is { ConsumeParcelList: not null, RewardParcelList: not null };
        DisplayIcon.Enabled = isKnown;
        RarityBg.Enabled = isKnown;
        // Hidden before anything else, so that an element filled a second time doesn't keep the
        // furniture of its last product when the goods are unknown or a secret stone.
        InteractionFurniture?.SetActive(false);
        if (GoodsAmount != null)
            GoodsAmount.Text = Data!.RewardParcelList is [var first, ..] ? string.Create(CultureInfo.InvariantCulture, $"x{first.Amount}")
                : "";
        if (!isKnown)
            return;
        var goods = shop.FindGoods(Data!.GoodsId);
        UIService.SetGoodsIconTexture(DisplayIcon, Data.GoodsId);
        UIService.SetCardRarityBgSprite(RarityBg, goods.Rarity);
        if (!Data.IsSecretStone)
            UIService.SetGoodsInteractionFurniture(InteractionFurniture, goods);
    }

    /// <summary>How many purchases are left, where there is a limit worth telling.</summary>
    private void ShowCount()
    {
        var (product, left) = (Data!.ShopProduct, Data.CanBuyCount);
        // The && binds tighter than the ||: with a limit of 0, only a secret stone with an
        // EventContentId below 1 is told. A product of a refreshed shop never is, even with a
        // limit of 5.
        var isTold = !Data.IsRefresh && (product.PurchaseCountLimit > 0 || Data.IsSecretStone && product.EventContentId < 1);
        CountResetTypeBg?.SetActive(isTold);
        if (PurchaseCountInfo != null)
            PurchaseCountInfo.Text = !isTold ? ""
                : product.Category == ShopCategoryType.Ap
                    ? ScreenLooks.Localize("UI_PurchaseCountLimit_Ap", left, product.PurchaseCountLimit)
                : ScreenLooks.Localize("UI_Shop_PurchaseCountLimit", left);
    }

    /// <summary>Where sold-out products aren't hidden, they are covered. Pieces that she can't use are always.</summary>
    private bool IsCovered(ShopData shop)
    {
        var product = Data!.ShopProduct;
        // For secret stones CheckPurchasable alone decides; neither SoldOut nor the shop's dimming
        // setting is looked at here.
        if (Data.IsSecretStone)
            return !Data.CheckPurchasable();
        // Those of a refreshed shop can be ticked, and nothing hides them.
        var isDimmed = Data.IsRefresh
            || shop.GetShopInfoExcelDataByShopType(product.EventContentId, product.Category)?.IsSoldOutDimmed == true;
        return isDimmed && product.SoldOut;
    }

    private void ShowTag(ShopData shop)
    {
        if (displayTagTexture == null)
            return;
        // The two kinds of shop keep their rows apart, so IsRefresh picks the lookup. A missing
        // row counts as None, which hides the picture.
        var tag = (Data!.IsRefresh ? shop.FindShopRefreshExcel(Data.ShopId)?.DisplayTag : shop.FindShopExcelData(Data.ShopId)?.DisplayTag)
            ?? ProductDisplayTag.None;
        var isTagged = tag is ProductDisplayTag.New or ProductDisplayTag.Hot or ProductDisplayTag.Sale;
        displayTagTexture.SceneObject.SetActive(isTagged);
        if (isTagged)
            UIService.SetUITexture(displayTagTexture, UIService.GetProductDisplayTagTexturePath(tag), "");
    }

    public void SetSelectBoxState(bool state)
    {
        Data?.IsSelectBoxChecked = state;
        SelectBoxCheckRoot?.SetActive(state);
    }

    public void OnClickSelectBoxButton()
    {
        // While the cover is shown, a click can neither set nor clear the tick. An element without
        // a Cover isn't held back.
        if (Data == null || Cover is { ActiveSelf: true })
            return;
        SetSelectBoxState(!Data.IsSelectBoxChecked);
        SelectBoxStateChanged?.Invoke();
    }

    public void OnClickButton() => PurchaseWithInputCount();

    public void PurchaseWithInputCount()
    {
        if (Data is ShopListElementData data && data.CheckPurchasable())
            UIManager.Instance.OpenAsync<UIShop_Popup_Input_Count>(popup =>
                popup.SetData(data.ShopProduct, data.IsRefresh, data.GoodsId, data.CanBuyCount));
    }

    /// <summary>One, without asking how many.</summary>
    public void PurchaseWithOutInputCount(bool skipConfirm)
    {
        // The local keeps the product of this click. Buy may run only after the confirmation, and
        // by then SetData may have put another product into Data.
        if (Data is not ShopListElementData data || !data.CheckPurchasable())
            return;
        if (skipConfirm)
            Buy();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("Popup_Purchase_Proceed", Buy, null));

        void Buy() => ShopPurchase.Send(data.ShopProduct, data.IsRefresh, data.GoodsId, 1);
    }
}

/// <summary>One price of a product. Only currencies and items can be one.</summary>
public sealed class UIShopElementPriceDisplay : Behaviour
{
    [Bind] public Sprite priceIconSprite = null!;
    [Bind] public Sprite priceTicketIconSprite = null!;
    [Bind] public Label priceAmountLabel = null!;

    public void SetData(ParcelInfo? parcel)
    {
        // A leaning currency is a price too, so at most one of the two icons is shown. For null or
        // another parcel type both are hidden and the amount is empty.
        var isLeaning = parcel is { Key.Type: ParcelType.Currency } && UIService.IsSkewingParcelIconUsed((CurrencyTypes)parcel.Key.Id);
        var isPrice = parcel is { Key.Type: ParcelType.Currency or ParcelType.Item };
        priceIconSprite.SceneObject.SetActive(isPrice && !isLeaning);
        priceTicketIconSprite.SceneObject.SetActive(isLeaning);
        if (isPrice)
            UIService.SetParcelInfoCostSprite(isLeaning ? priceTicketIconSprite : priceIconSprite, parcel);
        priceAmountLabel.Text = isPrice ? parcel!.Amount.ToString("N0", CultureInfo.InvariantCulture) : "";
    }
}
