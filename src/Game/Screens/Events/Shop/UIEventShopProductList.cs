/*
 * Draws one shop category as a scrolling list and keeps its countdown, coin counters and tick
 * boxes in step. SetData must come before RefreshList: it stores the shop and works out when the
 * list expires, and RefreshList then fills the elements from that. Update counts down, and at zero
 * it waits behind an input lock and raises NextRefreshDateArrived, leaving the fetching to whoever
 * listens. Purchases come back as messages, which redraw the elements concerned, the coins and the
 * bar at the bottom. That bar swaps between refreshing and buying several products at once,
 * depending on the ticks.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>One category of an event's shop: its products, what the player holds of its coins, and the time until new ones come.</summary>
public sealed class UIEventShopProductList : Behaviour
{
    /// <summary>Seconds. What the server couldn't give is asked for again, but not at once.</summary>
    private const float AskAgainAfter = 60, RefreshPause = 0.5f;

    [Bind] public UIShopListElement shopListElementTemplate = null!;
    [Bind] public UIItemResourceDisplay[] itemResoruceDisplay = [];
    [Bind(Optional = true)] public SceneObject? refreshBarRoot, buyAllBarRoot, buyAllConfirmButtonDisabledRoot;
    [Bind(Optional = true)] public Label? remainRefreshTimeLabel, selectedElementCountLabel;
    [Bind(Optional = true)] public ZorvButton? refreshButton, buyAllConfirmButton, buyAllCancelButton;
    [Bind] public SceneObject bonusHint = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Grid grid = null!;

    /// <summary>
    /// The first list owns the elements made so far, the second holds those in use. The second is a
    /// prefix of the first, so an index means the same element in both.
    /// </summary>
    private readonly List<UIShopListElement> cachedShopListElementList = [], shopListElementList = [];
    private ShopInfoDB? shopInfo;
    private DateTime? expiredTo;
    /// <summary>
    /// The time left is clamped to zero or more, so -1 matches no real value and forces the label
    /// to be written.
    /// </summary>
    private long shownSeconds = -1;
    /// <summary>
    /// SetData leaves this alone, so requests stay at least 60 seconds apart even if the list that
    /// arrives has run out already.
    /// </summary>
    private float askAgainAt;

    public event Action<ShopCategoryType>? RefreshButtonClicked, NextRefreshDateArrived;

    private static ShopData Shops => DataManager.Need<ShopData>();

    protected override void OnCreate()
    {
        refreshButton?.onClick.Add(() =>
        {
            if (shopInfo != null)
                RefreshButtonClicked?.Invoke(shopInfo.Category);
        });
        buyAllConfirmButton?.onClick.Add(OnClickBuyAllConfirmButton);
        buyAllCancelButton?.onClick.Add(ReleaseSelectBoxState);
        this.Hear<EventContentShopBuyMerchandiseResponseMessage>(message =>
        {
            var product = message.Response?.ShopProductDB;
            // Asked before RefreshListItem, which gives the element new data and may change its
            // tick. A missing product matches no element.
            var wasTicked = Ticked.Exists(element => element.ShopId == product?.ShopExcelId);
            RefreshListItem(product);
            // OnSelectBoxStateChanged brings up the buy-all bar whatever the count, so a product
            // bought singly without a tick must not reach it.
            if (wasTicked)
                OnSelectBoxStateChanged();
            ShowCoins();
            Thank();
        });
        this.Hear<EventContentShopBuyRefreshMerchandiseResponseMessage>(message =>
        {
            message.Response?.ShopProductDB?.ForEach(RefreshListItem);
            ReleaseSelectBoxState();
            ShowCoins();
            Thank();
        });
    }

    private void Thank()
    {
        if (GetComponentInParent<UIEventShop>() is UIEventShop shop)
            shop.spineChatContainerEvent.PlayDialogOnPurchase(DialogCategory.UIEventShop, DialogCondition.Buy);
    }

    /// <summary>When its products can be bought anew, by the first of them.</summary>
    public static PurchaseCountResetType ResetOf(ShopInfoDB shopInfo) => shopInfo.ShopProductList is [var first, ..]
        && Shops.TryGetShopExcelData(first.ShopExcelId, out var row) ? row.PurchaseCountResetType : PurchaseCountResetType.None;

    public void SetData(ShopInfoDB shopInfo)
    {
        this.shopInfo = shopInfo;
        shownSeconds = -1;
        var now = ServerClock.Now;
        // A refreshable shop brings its own date. For others the date follows from the reset type
        // of the first product, and a shop without a reset gets null, which ShowTimeLeft takes as
        // no end at all.
        expiredTo = shopInfo.IsRefresh ? shopInfo.NextAutoRefreshDate : ResetOf(shopInfo) switch
        {
            PurchaseCountResetType.Month => TimeService.GetNextMonthlyRefreshDate(now, 1),
            PurchaseCountResetType.Week => TimeService.GetNextWeeklyRefreshDate(now, 1),
            PurchaseCountResetType.Day => TimeService.GetNextRefreshDate(now),
            _ => null,
        };
        Utility.SetActive(refreshButton, shopInfo.IsRefresh);
    }

    public void RefreshList()
    {
        ShowCoins();
        ShowTimeLeft();
        foreach (var element in shopListElementList)
            element.SceneObject.SetActive(false);
        shopListElementList.Clear();
        foreach (var product in shopInfo?.ShopProductList ?? [])
        {
            // Elements are made when the cache runs short. With 3 cached and 5 products, the first
            // three are reused and two are made; a later list of 2 uses the first two and leaves
            // the rest hidden.
            if (shopListElementList.Count == cachedShopListElementList.Count)
            {
                var made = Utility.InstanceWithTemplate(shopListElementTemplate, grid.Transform);
                // Subscribed where the element is made, not where it is reused, or one tick would
                // call the handler several times.
                made.SelectBoxStateChanged += OnSelectBoxStateChanged;
                cachedShopListElementList.Add(made);
            }
            var element = cachedShopListElementList[shopListElementList.Count];
            element.SceneObject.SetActive(true);
            element.SetData(product, shopInfo!.IsRefresh);
            shopListElementList.Add(element);
        }
        grid.Reposition();
        scrollView.Panel.UpdateAnchors();
        scrollView.ResetPosition();
        // A reused element may still carry the tick of the product it showed before.
        ReleaseSelectBoxState();
    }

    private void ShowCoins()
    {
        bonusHint.SetActive(shopInfo != null && DataManager.Need<EventContentData>().HasCharacterBonus(shopInfo.EventContentId));
        var shop = shopInfo == null ? null : Shops.GetShopInfoExcelDataByShopType(shopInfo.EventContentId, shopInfo.Category);
        for (var i = 0; i < itemResoruceDisplay.Length; i++)
        {
            // Display i belongs to cost i of the shop. A display past the last cost, or whose cost
            // is not an item, is hidden, so two displays with one item cost show one counter.
            var isItem = shop != null && i < shop.CostParcelType.Length && shop.CostParcelType[i] == ParcelType.Item;
            itemResoruceDisplay[i].SceneObject.SetActive(isItem);
            if (!isItem)
                continue;
            itemResoruceDisplay[i].Id = (int)shop!.CostParcelId[i];
            itemResoruceDisplay[i].ParcelType = ParcelType.Item;
            itemResoruceDisplay[i].Refresh();
        }
    }

    public void RefreshListItem(ShopProductDB? product)
    {
        // The messages may concern another category, whose products are passed over; a product
        // that isn't in the list changes nothing either.
        if (product != null && product.Category == shopInfo?.Category)
            shopListElementList.Find(element => element.ShopId == product.ShopExcelId)?.SetData(product, shopInfo.IsRefresh);
    }

    // Time.

    /// <summary>True when it has run out. Days are told in hours.</summary>
    private bool ShowTimeLeft()
    {
        // Without a label or an end the list doesn't count as run out, so Update asks for nothing.
        if (remainRefreshTimeLabel == null || expiredTo is not DateTime end)
            return false;
        var left = end - ServerClock.Now;
        // The clamp also makes the comparison with zero at the end hold once the end has passed.
        left = left < TimeSpan.Zero ? TimeSpan.Zero : left;
        // Update comes here every frame, but the text changes once a second at most.
        if (shownSeconds != (long)left.TotalSeconds)
        {
            shownSeconds = (long)left.TotalSeconds;
            // With 1 day, 2 hours and 5 minutes left the hours text gets 26 and 5, as TotalHours
            // includes the days. With 5 minutes left the minutes text is used, with 45 seconds the
            // seconds text.
            remainRefreshTimeLabel.Text = ScreenLooks.Localize(
                left.TotalHours >= 1 ? "UIShop_Refresh_RemainTime_Hours" : left.Minutes >= 1 ? "UIShop_Refresh_RemainTime_Min"
                    : "UIShop_Refresh_RemainTime_Sec", (int)left.TotalHours, left.Minutes, left.Seconds);
        }
        return left == TimeSpan.Zero;
    }

    /// <summary>The shown products stay until new ones are there.</summary>
    protected override void Update()
    {
        // ShowTimeLeft stands first because it also writes the label; behind the other conditions
        // the countdown would stop while a request is pending.
        if (!ShowTimeLeft() || shopInfo is not ShopInfoDB shop || Time.UnscaledNow < askAgainAt)
            return;
        askAgainAt = Time.UnscaledNow + AskAgainAfter;
        UIManager.Instance.StartRoutine(WaitAndAutoRefresh(shop.Category));
    }

    private IEnumerator WaitAndAutoRefresh(ShopCategoryType category)
    {
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            var repeater = UIManager.Instance.UIRepeater.SceneObject;
            repeater.SetActive(true);
            // Counts unscaled time, so a paused or slowed game doesn't stretch it. At 0.2 seconds
            // a frame it yields three times.
            for (var waited = 0f; waited < RefreshPause; waited += Time.UnscaledDelta)
                yield return null;
            repeater.SetActive(false);
        }
        NextRefreshDateArrived?.Invoke(category);
    }

    // Several at once.

    /// <summary>What is counted, shown and bought is the same.</summary>
    private List<UIShopListElement> Ticked =>
        shopListElementList.FindAll(static element => element.Data is { IsSelectBoxChecked: true, ConsumeParcelList: not null });

    /// <summary>
    /// Takes elements that come from Ticked, which has checked both Data and its price list for
    /// null.
    /// </summary>
    private static List<ParcelInfo> PriceOf(List<UIShopListElement> ticked) =>
        ParcelService.Summarize(ticked.SelectMany(static element => element.Data!.ConsumeParcelList!), true) ?? [];

    private void OnSelectBoxStateChanged()
    {
        var ticked = Ticked;
        var canBuy = ticked.Count > 0 && ZorvAccount.Instance.HasEnoughObject(PriceOf(ticked));
        // The bar stays when the last tick is taken away; the confirm button then gives way to its
        // disabled look, since a count of zero can't be bought.
        buyAllBarRoot?.SetActive(true);
        refreshBarRoot?.SetActive(false);
        Utility.SetActive(buyAllConfirmButton, canBuy);
        buyAllConfirmButtonDisabledRoot?.SetActive(!canBuy);
        Utility.SetText(selectedElementCountLabel, ScreenLooks.Localize("UI_Shop_Selection_Check", ticked.Count));
    }

    private void OnClickBuyAllConfirmButton()
    {
        // Taken once and captured, so the ids and the price given to the popup come from the same
        // elements.
        var ticked = Ticked;
        if (ticked.Count > 0 && shopInfo is ShopInfoDB shop)
            UIManager.Instance.OpenAsync<UIPopup_UseItem>(popup =>
                popup.SetData(shop.EventContentId, ticked.ConvertAll(static element => element.ShopId), PriceOf(ticked)));
    }

    private void ReleaseSelectBoxState()
    {
        foreach (var element in shopListElementList)
            element.SetSelectBoxState(false);
        // Set after the ticks are cleared: should clearing raise the changed event, its handler
        // would bring up the other bar, and this puts it right.
        refreshBarRoot?.SetActive(true);
        buyAllBarRoot?.SetActive(false);
    }
}
