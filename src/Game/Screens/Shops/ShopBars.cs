/*
 * Holds the strips around a shop's product list: the countdown with its refresh button, the bar
 * for buying ticked products, the row of resources, and a popup for master coins. The bars only
 * pass clicks on as events and leave the action to whoever listens. For the countdown, SetData
 * picks the end time and the wording, then UpdateAndCheck is to be called repeatedly to keep the
 * text current and to learn when the time is up.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Time until a shop offers something new, and a way to have it at once.</summary>
public sealed class UIShopContent_RefreshBar : Behaviour
{
    public enum TimeFormat
    {
        None = 0,
        Refresh = 1,
        Reset = 2,
    }

    [Bind] public Label remainRefreshTitleLabel = null!;
    [Bind] public Label remainRefreshTimeLabel = null!;
    [Bind] public ZorvButton refreshButton = null!;
    [Bind(Optional = true)] public ZorvButton? masterCoinStatePopupButton;

    /// <summary>
    /// expiredTo is the end of the countdown, and lastUpdateTime is when the text was last written;
    /// null means not yet, so the next check writes at once.
    /// </summary>
    private DateTime? expiredTo, lastUpdateTime;
    private TimeFormat timeFormat;

    public event Action? RefreshButtonClicked;
    public event Action? MasterCoinStatePopupButtonClicked;

    protected override void OnCreate()
    {
        // The event is read at the click, so listeners that join after OnCreate are called too.
        refreshButton.onClick.Add(() => RefreshButtonClicked?.Invoke());
        masterCoinStatePopupButton?.onClick.Add(() => MasterCoinStatePopupButtonClicked?.Invoke());
    }

    /// <summary>Whether there is a time to show.</summary>
    public bool SetData(ShopInfoDB? shopInfo)
    {
        // Clearing first keeps the end time of an earlier shop from surviving when the new one has
        // none.
        ClearData();
        if (shopInfo == null)
            return false;
        if (shopInfo.IsRefresh)
        {
            expiredTo = shopInfo.NextAutoRefreshDate;
            // A refreshing shop brings its own date from shopInfo; for others the end is worked
            // out from the shop table, and only if ShopUpdateDate is set.
            timeFormat = TimeFormat.Refresh;
        }
        else if (DataManager.Need<ShopData>().GetShopInfoExcelDataByShopType(0, shopInfo.Category) is { ShopUpdateDate: not 0 } shop)
        {
            expiredTo = shop.CalcNextRefreshTime(ServerClock.Now);
            timeFormat = TimeFormat.Reset;
        }
        if (timeFormat != TimeFormat.None)
            remainRefreshTitleLabel.Text =
                ScreenLooks.Localize(timeFormat == TimeFormat.Reset ? "Shop_Reset_RemainTime" : "Text_Refresh_RemainTime");
        var hasCoins = shopInfo.Category == ShopCategoryType.MasterCoin;
        // The master coin shop shows its popup button in place of the refresh button, even when it
        // refreshes.
        refreshButton.SceneObject.SetActive(shopInfo.IsRefresh && !hasCoins);
        if (masterCoinStatePopupButton != null)
            masterCoinStatePopupButton.SceneObject.SetActive(hasCoins);
        // A refreshing shop may come without a date, so the format alone doesn't prove that there
        // is a time.
        return expiredTo != null && timeFormat != TimeFormat.None;
    }

    public void ClearData()
    {
        expiredTo = null;
        lastUpdateTime = null;
        timeFormat = TimeFormat.None;
    }

    /// <summary>True once the time has run out. The text changes once a second.</summary>
    public bool UpdateAndCheck()
    {
        if (expiredTo is not DateTime end || timeFormat == TimeFormat.None)
            return false;
        var now = ServerClock.Now;
        // Past the end the rest is held at zero, so the text never shows negative time.
        var left = end > now ? end - now : TimeSpan.Zero;
        // Within the same second the text is left alone, but the end is still reported. Duration
        // drops the sign, so a clock set back by a second or more also rewrites the text.
        if (lastUpdateTime is DateTime last && (now - last).Duration() < TimeSpan.FromSeconds(1))
            return left == TimeSpan.Zero;
        lastUpdateTime = now;
        SetRemainTime(left);
        return left == TimeSpan.Zero;
    }

    /// <summary>
    /// The order of the cases matters: the largest unit that isn't zero picks the text. For a
    /// reset, 2 days 3 hours gives the day and hour texts, 2 days 0 hours 30 minutes only the day
    /// text. For a refresh, 4 minutes 10 seconds picks the minute text, which still receives all
    /// three numbers.
    /// </summary>
    public void SetRemainTime(TimeSpan left) => remainRefreshTimeLabel.Text = timeFormat switch
    {
        TimeFormat.Refresh => ScreenLooks.Localize(left.Hours > 0 ? "UIShop_Refresh_RemainTime_Hours"
            : left.Minutes > 0 ? "UIShop_Refresh_RemainTime_Min" : "UIShop_Refresh_RemainTime_Sec", left.Hours, left.Minutes, left.Seconds),
        TimeFormat.Reset when left.Days > 0 =>
            ScreenLooks.Localize("UIShop_Reset_RemainTime_Day", left.Days)
                + (left.Hours > 0 ? ScreenLooks.Localize("UIShop_Reset_RemainTime_Hours", left.Hours) : ""),
        TimeFormat.Reset when left.Hours > 0 => ScreenLooks.Localize("UIShop_Reset_RemainTime_Hours", left.Hours),
        TimeFormat.Reset when left.Minutes > 0 => ScreenLooks.Localize("UIShop_Reset_RemainTime_Min", left.Minutes),
        TimeFormat.Reset => ScreenLooks.Localize("UIShop_Reset_RemainTime_Sec", left.Seconds),
        _ => "",
    };
}

/// <summary>How many products are ticked, and a button that buys them.</summary>
public sealed class UIShopContent_BuyAllBar : Behaviour
{
    [Bind] public Label selectedElementCountLabel = null!;
    [Bind] public ZorvButton buyAllButton = null!;
    [Bind] public SceneObject buyAllButtonDisableRoot = null!;
    [Bind] public ZorvButton cancelButton = null!;

    public event Action? BuyAllButtonClicked;
    public event Action? CancelButtonClicked;

    protected override void OnCreate()
    {
        buyAllButton.onClick.Add(() => BuyAllButtonClicked?.Invoke());
        cancelButton.onClick.Add(() => CancelButtonClicked?.Invoke());
    }

    /// <summary>
    /// Exactly one of the two is visible: the button, or the look that stands in for it when
    /// disabled.
    /// </summary>
    public void SetBuyAllButtonState(bool enabled)
    {
        buyAllButton.SceneObject.SetActive(enabled);
        buyAllButtonDisableRoot.SetActive(!enabled);
    }

    public void SetSelectedElementCountLabel(int count) =>
        selectedElementCountLabel.Text = ScreenLooks.Localize("UI_Shop_Selection_Check", count);
}

/// <summary>What the player has to spend here. Gold and gems stand in the bar above.</summary>
public sealed class UIShopResource : Behaviour
{
    [Bind] public List<UIItemResourceDisplay> resourceDisplay = [];

    public void SetData(ShopCategoryType category)
    {
        var shop = DataManager.Need<ShopData>().GetShopInfoExcelDataByShopType(0, category);
        // Types and ids are paired by position. Only currencies with ids from Gold to Gem are
        // dropped; an item whose id falls in that range stays.
        var parcels = shop == null ? [] : shop.CostParcelType.Zip(shop.CostParcelId)
            .Where(static parcel => parcel is not (ParcelType.Currency, >= (long)CurrencyTypes.Gold and <= (long)CurrencyTypes.Gem))
            .ToArray();
        for (var i = 0; i < resourceDisplay.Count; i++)
        {
            // Displays beyond the number of resources are hidden, and resources beyond the number
            // of displays are not shown.
            var isUsed = i < parcels.Length;
            if (isUsed)
            {
                resourceDisplay[i].ParcelType = parcels[i].First;
                resourceDisplay[i].Id = (int)parcels[i].Second;
            }
            resourceDisplay[i].SceneObject.SetActive(isUsed);
        }
        // With nothing to show the row is squeezed to zero height, while its object stays active.
        Transform.LocalScale = new Vector3(1, parcels.Length > 0 ? 1 : 0, 1);
    }

    public void Refresh()
    {
        // Hidden displays are passed over, since they may still carry the type and id of an
        // earlier shop.
        foreach (var display in resourceDisplay)
            if (display.SceneObject.ActiveInHierarchy)
                display.Refresh();
    }
}

/// <summary>How many coins there are, and how many of this week's were earned.</summary>
public sealed class UIPopup_MasterCoinState : UIBase
{
    [Bind] public Label description = null!;
    [Bind] public Label masterCoinAmountLabel = null!;
    [Bind] public Label masterCoinWeeklyGainLabel = null!;
    [Bind] public ZorvButton okButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnBack);
    }

    public void SetData(long weeklyGain)
    {
        // The same weekly limit goes into the description and behind the slash, so a gain of 120
        // reads as 120/limit.
        var most = ConstData.CommonData.MaxApMasterCoinPerWeek;
        description.Text = ScreenLooks.Localize("UIShop_Popup_MasterCoin_Dialog", most);
        masterCoinAmountLabel.Text = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.MasterCoin)
            .ToString(CultureInfo.InvariantCulture);
        masterCoinWeeklyGainLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{weeklyGain}/{most}");
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(120);
    }
}
