/*
 * Lets the player choose how often to buy one product, shows the unit price and the total, and
 * sends the purchase. SetData stores the product, picks the layout, works out the price and the
 * highest count, and fills the widgets; it has to run before the buttons mean anything. The
 * controller owns the count, and each ClickMaxMinButtonMessage redraws the total. OnClickOkButton
 * checks payment, room and the purchases left in that order before it calls ShopPurchase. The
 * popup stays open until a response without an error closes it.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Asks how often to buy a product, and tells what that costs.</summary>
public sealed class UIShop_Popup_Input_Count : UIBase
{
    /// <summary>
    /// Heights of noneClickArea and Y positions of itemInfoDisplay, without and with a caution.
    /// SetPopupType swaps each pair together.
    /// </summary>
    private const float PlainHeight = 960, CautionHeight = 1020, PlainPlace = 225, CautionPlace = 265;

    [Bind] public UIShopMaxMinButtonController maxMinbuttonController = null!;
    [Bind] public Picture itemIconTexture = null!;
    [Bind(Optional = true)] public SceneObject? interactionFurniture;
    [Bind] public Sprite itemRarityBg = null!;
    [Bind] public Label itemCountLabel = null!, itemNameLabel = null!, itemHasCountLabel = null!;

    /// <summary>What it is good for.</summary>
    [Bind] public Label itemDescriptionLabel = null!;
    [Bind] public Picture pricePerEachIconTextures = null!;
    [Bind] public Label pricePerEachLabel = null!;
    [Bind] public Picture totalPriceIconTextures = null!;
    [Bind] public Label totalPriceLabel = null!;
    [Bind(Optional = true)] public TooltipTargetParcelDisplay? tooltipTargetParcelDisplay;
    [Bind(Optional = true)] public Widget? noneClickArea;
    [Bind(Optional = true)] public SceneObject? itemInfoDisplay;
    [Bind] public SceneObject displayType01 = null!;
    [Bind] public ButtonActivator okButtonType01 = null!;
    [Bind] public SceneObject displayType02 = null!;
    [Bind(Optional = true)] public Label? cautionLabel;
    [Bind] public ButtonActivator okButtonType02 = null!;
    [Bind] public ZorvButton cancelButton = null!;

    private ShopProductDB product = new();
    private bool isRefreshMerchandise;
    private long goodsUniqueId, pricePerEach;
    /// <summary>
    /// What the product is paid with: the first parcel of the price, or Empty if there is none.
    /// CanPay and TellWhatIsShort rely on it.
    /// </summary>
    private ParcelKeyPair consumeParcel = ParcelKeyPair.Empty;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>What can't be paid leaves nothing to choose; the question is then what one would cost.</summary>
    public long Count => Math.Max(1, maxMinbuttonController.InputCount);

    protected override void OnCreate()
    {
        base.OnCreate();
        okButtonType01.onClick.Add(OnClickOkButton);
        okButtonType02.onClick.Add(OnClickOkButton);
        cancelButton.onClick.Add(OnClickCancelButton);
        this.Hear<ClickMaxMinButtonMessage>(_ => ShowTotal());
        this.Hear<ShopBuyDoviruResponseMessage>(CloseWhenBought);
        this.Hear<ShopBuyMerchandiseResponseMessage>(CloseWhenBought);
        this.Hear<EventContentShopBuyMerchandiseResponseMessage>(CloseWhenBought);
    }

    private void CloseWhenBought(NetworkResponseMessage message)
    {
        // An answer with an error leaves the popup open, so the player's choice isn't lost.
        if (message.Error == WebAPIErrorCode.None)
            UIManager.Instance.Close(this);
    }

    public void OnClickCancelButton() => OnBack();

    // Filling.

    public void SetData(ShopProductDB shopProduct, bool isRefresh, long goodsId, long canBuyCount)
    {
        // These three fields must be set before SetPopupType and ShowGoods, which read them and
        // not the parameters.
        product = shopProduct;
        isRefreshMerchandise = isRefresh;
        goodsUniqueId = goodsId;
        var shop = DataManager.Need<ShopData>();
        SetPopupType();
        // Goods without a row, or without cost and rewards, can't be priced, so this throws and
        // doesn't show a half-filled popup with a wrong price.
        if (!shop.TryGetValue(goodsId, out var goods) || !shop.TryGetValue(goodsId, out var cost, out var rewards))
            throw new DataException($"The product {shopProduct.ShopExcelId} has no goods {goodsId}.");
        // The price depends on how many were bought before, so the purchase count goes in. Only
        // its first parcel is shown and multiplied in this popup.
        var price = ShopListElementData.PriceOf(goods, cost, shopProduct.PurchaseCount);
        (consumeParcel, pricePerEach) = price is [var first, ..] ? (first.Key, first.Amount) : (ParcelKeyPair.Empty, 0);
        // A product without a price isn't bound by what the account holds, so canBuyCount stands
        // in for it.
        var affordable = price.Count == 0 ? canBuyCount : Account.CalcConsumeCount(price);
        // Both layouts have their own button, and only one layout is visible; setting both means
        // that it doesn't matter which one is.
        okButtonType01.IsActive = okButtonType02.IsActive = affordable > 0;
        // The tightest of three bounds: with canBuyCount 10, 5 purchases left and money for 3, the
        // highest count is 3.
        var most = Math.Min(Math.Min(canBuyCount, shopProduct.PurchasesLeft), affordable);
        // A step length of 0 means one price throughout. Otherwise the count also stops where the
        // price changes: with prices 30, 30, 60 and one purchase made, the rest is 30, 60, so only
        // 1 can be chosen, and one unit price holds for the whole total.
        if (goods.ConsumeExtraStepLength == 0)
            maxMinbuttonController.Init(most);
        else
            maxMinbuttonController.Init(ShopData.GetConsumeExtraAmountList(goods, shopProduct.PurchaseCountLimit),
                (int)shopProduct.PurchaseCount, most);
        ShowGoods(shop, goods, rewards);
        ShopIcons.Show(pricePerEachIconTextures, consumeParcel);
        ShopIcons.Show(totalPriceIconTextures, consumeParcel);
        pricePerEachLabel.Text = Number(pricePerEach);
        // Needs both pricePerEach and the controller's count, so it comes after Init.
        ShowTotal();
        if (tooltipTargetParcelDisplay != null && TooltipTargetParcel.TargetCount > 0)
            tooltipTargetParcelDisplay.SetData();
        else if (tooltipTargetParcelDisplay != null)
            tooltipTargetParcelDisplay.SceneObject.SetActive(false);
    }

    private static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    private void ShowTotal() => totalPriceLabel.Text = Number(maxMinbuttonController.InputCount * pricePerEach);

    private void ShowGoods(ShopData shop, GoodsExcel goods, List<ParcelInfo> rewards)
    {
        UIService.SetGoodsIconTexture(itemIconTexture, goodsUniqueId);
        UIService.SetCardRarityBgSprite(itemRarityBg, goods.Rarity);
        UIService.SetGoodsInteractionFurniture(interactionFurniture, goods);
        itemCountLabel.Text = rewards is [var reward, ..] ? $"x{Number(reward.Amount)}" : "";
        // Tells which name table to use. Without a category the error is logged and the name stays
        // empty, but the rest of the popup is still filled.
        var category = shop.GetShopInfoExcelDataByShopType(product.EventContentId, product.Category);
        if (category == null)
            Log.Error($"not found Category Type {product.Category}");
        itemNameLabel.Text = category == null ? ""
            : DataManager.Need<LocalizeEtcData>()
            .GetName(category.IsRefresh ? ParcelType.ShopRefresh : ParcelType.Shop, product.ShopExcelId);
        itemHasCountLabel.Text = rewards.Count == 0 ? ""
            : ScreenLooks.Localize("UI_Shop_Owned", Number(OwnedCount(rewards[0])));
        // Left empty when there are tooltip targets, since SetData then fills
        // tooltipTargetParcelDisplay.
        itemDescriptionLabel.Text = rewards.Count == 0 || TooltipTargetParcel.TargetCount > 0 ? ""
            : DataManager.Need<LocalizeEtcData>().GetDescription(rewards[0].Key.Type, rewards[0].Key.Id);
    }

    /// <summary>Furniture that stands in the cafe isn't in the bag.</summary>
    private static long OwnedCount(ParcelInfo reward) => reward.Key.Type == ParcelType.Furniture
        ? Account.FurnitureInventory.All.Where(piece => piece.UniqueId == reward.Key.Id
            && piece.DB?.Location == FurnitureLocation.Inventory).Sum(static piece => Math.Max(1, piece.StackCount))
        : Account.GetCurrentAssetCount(reward);

    // What should be known before.

    private void SetPopupType()
    {
        // A null text means no caution, and it alone decides on the visible layout, its button,
        // the height and the position.
        var caution = GetCautionText();
        displayType01.SetActive(caution == null);
        displayType02.SetActive(caution != null);
        if (cautionLabel != null)
            cautionLabel.Text = caution ?? "";
        if (noneClickArea != null)
            noneClickArea.Height = caution == null ? PlainHeight : CautionHeight;
        if (itemInfoDisplay != null)
            itemInfoDisplay.Transform.LocalPosition =
                itemInfoDisplay.Transform.LocalPosition with { Y = caution == null ? PlainPlace : CautionPlace };
    }

    private string? GetCautionText()
    {
        if (!DataManager.Need<ShopData>().TryGetGoodsParcelInfos(goodsUniqueId, out var rewards))
            return null;
        // Only item rewards can call for a caution, and the first one that does wins; later
        // rewards aren't looked at.
        foreach (var reward in rewards.Where(static reward => reward.Key.Type == ParcelType.Item))
        {
            if (product.Category == ShopCategoryType.MasterCoin && DataManager.Need<CharacterData>().HasCharacterData(reward.Key.Id))
                return ScreenLooks.Localize("UIShop_Dialog_MasterCoin_LimitedPiece");
            // Both conditions are needed: a gacha ticket without an expiration date, or a dated
            // item that is no ticket, gives no caution.
            if (DataManager.Need<ItemData>().TryGetData(reward.Key.Id, out var item) && item.GachaTicket != GachaTicketType.None
                && item.ExpirationDateTime is { Length: > 0 } until)
            {
                // Month, day, hour and minute are padded to two digits, so 5 March, 4:00 gives 03,
                // 05 and 04:00.
                var end = TimeService.Parse(until);
                return ScreenLooks.Localize("UIShop_Dialog_GachaTicket_LimitedDate_Info",
                    end.Year, $"{end.Month:00}", $"{end.Day:00}", $"{end.Hour:00}:{end.Minute:00}");
            }
        }
        return null;
    }

    // Buying.

    public void OnClickOkButton()
    {
        var amount = Count * pricePerEach;
        // Payment comes first, so a player who lacks both money and room hears of the money only.
        // That case closes the popup, whereas a full inventory leaves it open.
        if (!CanPay(amount))
        {
            UIManager.Instance.Close(this);
            TellWhatIsShort();
        }
        else if (!HasRoom())
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("Popup_Purchase_Not_Allowed_RestrictBuyWhenInventoryFull", null));
        }
        else if (product.PurchasesLeft >= Count)
        {
            ShopPurchase.Send(product, isRefreshMerchandise, goodsUniqueId, Count);
        }
    }

    /// <summary>
    /// Items are summed over the inventory, currencies are asked of the account, and any other type
    /// counts as unpayable.
    /// </summary>
    private bool CanPay(long amount) => consumeParcel.Type switch
    {
        ParcelType.Item => Account.ItemInventory.GetCountSum(consumeParcel.Id) >= amount,
        ParcelType.Currency => Account.HasEnoughCurrency((CurrencyTypes)consumeParcel.Id, amount),
        _ => false,
    };

    private void TellWhatIsShort()
    {
        // Gems have a message of their own; everything else is named in a common text.
        if (consumeParcel == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.Gem))
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("UI_Popup_NotEnoughGem", null));
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(
                ScreenLooks.Localize("POPUP_MESSAGE_NOT_ENOUGH_RESOURCE",
                    DataManager.Need<LocalizeEtcData>().GetName(consumeParcel.Type, consumeParcel.Id)), null));
    }

    private bool HasRoom()
    {
        var shop = DataManager.Need<ShopData>();
        // The test stops at the first reason not to look: no restriction on the row, a refreshed
        // shop, or unknown rewards. Only then are the rewards multiplied by the count, so 5 pieces
        // bought 3 times need room for 15.
        return shop.FindShopExcelData(product.ShopExcelId) is not { RestrictBuyWhenInventoryFull: true } || isRefreshMerchandise
            || !shop.TryGetGoodsParcelInfos(goodsUniqueId, out var rewards)
            || Account.CanReceiveParcels(rewards.Select(reward => new ParcelInfo(reward.Key, reward.Amount * Count)), out _);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var data = new ShopListElementData(SampleShops.Make(ShopCategoryType.General).ShopProductList![0], false);
        SetData(data.ShopProduct, false, data.GoodsId, data.CanBuyCount);
    }
}
