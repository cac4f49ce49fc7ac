/*
 * Runs the shop screen: a tab for each visible shop, one content area shared by them, and a
 * dictionary with the last known state of each shop. Co_Loading builds the tabs and asks for the
 * lists; SelectCategory may then pick a shop, and OnOpened sets its tab, which leads to
 * OnChangedShopTab and the first drawing. Answers from the server are stored in the dictionary
 * first, and a new state is drawn at once only if its tab is the current one. The content only
 * raises events when products should be renewed; the requests are sent from here.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The school's shops: a tab for each, and what it offers.</summary>
public sealed class UIShop : UIBase
{
    [Bind] public ShopTabController shopTabController = null!;
    [Bind] public ScrollView tabScrollView = null!;
    [Bind] public Grid tabGrid = null!;
    [Bind] public ZorvToggle shopTabTemplate = null!;
    [Bind(Optional = true)] public SpineChatDialogContainer? spineChatDialogContainer;
    [Bind] public UIShopContent shopContent = null!;

    /// <summary>A state is missing until the server has told it.</summary>
    private readonly Dictionary<ShopCategoryType, ShopInfoDB?> shopInfoDict = [];
    /// <summary>
    /// The tab that OnOpened will set. Loading, SelectCategory and each tab change write it.
    /// </summary>
    private ShopCategoryType currentShopCategory;

    private static ShopData Shops => DataManager.Need<ShopData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        shopTabController.OnChanged += OnChangedShopTab;
        shopContent.RefreshButtonClicked += OnRefreshButtonClicked;
        shopContent.NextRefreshDateArrived += OnNextRefreshDateArrived;
        // A single purchase also starts the chat dialog, while the answer to buying several
        // together only replaces the products. The content hears the same messages and updates its
        // own rows.
        this.Hear<ShopBuyMerchandiseResponseMessage>(message => TakePurchase(message.Response?.ShopProductDB));
        this.Hear<ShopBuyDoviruResponseMessage>(message => TakePurchase(message.Response?.ShopProductDB));
        this.Hear<ShopBuyRefreshMerchandiseResponseMessage>(message => message.Response?.ShopProductDB?.ForEach(Replace));
        this.Hear<ShopRefreshResponseMessage>(message => Take(message.Response?.ShopInfoDB));
    }

    // Opening.

    /// <summary>Most products can be bought so many times a day.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        // The keys are read when the day changes, so tabs that Co_Loading makes after enabling are
        // asked for too.
        StartRoutine(DayWatch.CoTell(() => ShopPurchase.AskList([.. shopTabController.Keys], TakeAll)));
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Event content 0 stands for no event, just as ShopPurchase treats numbers below 1 as an
        // ordinary shop.
        var categories = (Shops.TryGetShopInfoExcelDataByEventContentId(0, out var shops) ? shops : [])
            .Where(static shop => shop.IsShopVisible).OrderBy(static shop => shop.DisplayOrder).Select(static shop => shop.CategoryType)
            .ToList();
        currentShopCategory = categories.Count > 0 ? categories[0] : ShopCategoryType.General;
        MakeTabs(categories);
        shopInfoDict.Clear();
        // Each shop needs an entry, even a null one: OnChangedShopTab ignores a category without
        // an entry, but asks the server for one whose state is null.
        foreach (var category in categories)
            shopInfoDict[category] = null;
        var list = new Answer<ShopListResponse?>(done => ShopPurchase.AskList(categories, done));
        if (spineChatDialogContainer != null)
            yield return new Answer(spineChatDialogContainer.InitSpine);
        yield return list;
        TakeAll(list.Value);
    }

    private void MakeTabs(List<ShopCategoryType> categories)
    {
        // Tabs from an earlier loading are used again, and only the shortfall is made. The
        // template is left out because it is what new tabs are copied from.
        var tabs = tabGrid.GetComponentsInChildren<ZorvToggle>(includeInactive: true).Where(tab => tab != shopTabTemplate).ToList();
        while (tabs.Count < categories.Count)
        {
            var tab = SceneObject.Instantiate(shopTabTemplate, tabGrid.Transform);
            tab.Initialize();
            tabs.Add(tab);
        }
        for (var i = 0; i < tabs.Count; i++)
        {
            // Surplus tabs are switched off, not destroyed. With 6 tabs and 4 categories, tabs 0
            // to 3 are on, and 4 and 5 wait for a longer list.
            tabs[i].SceneObject.SetActive(i < categories.Count);
            if (i < categories.Count && tabs[i].GetComponent<UIShopTabDisplay>() is UIShopTabDisplay face)
                face.Initialize(categories[i]);
        }
        shopTabController.Initialize();
        // The bar takes new keys only for exactly as many tabs.
        shopTabController.Tabs = [.. tabs.Take(categories.Count)];
        shopTabController.ChangeKeys(categories);
        // Laid out last, when it is settled which tabs are on.
        tabGrid.Reposition();
    }

    /// <summary>Between loading and opening. A player that looked for something finds it offered at once.</summary>
    public void SelectCategory(ShopCategoryType category)
    {
        // A shop without a tab can't be chosen. The sought parcel is forgotten then, and the
        // selection stays as it was.
        if (!shopTabController.Keys.Contains(category))
        {
            TooltipTargetParcel.Clear();
            return;
        }
        // Taken up by the next RefreshList of the content, which comes when OnOpened sets the tab.
        shopContent.HasToTraceTooltip = TooltipTargetParcel.Parcel.Type != ParcelType.None;
        currentShopCategory = category;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        tabScrollView.Panel.UpdateAnchors();
        tabScrollView.ResetPosition();
        // The first tab stands in when the current category has none. Without tabs nothing is set.
        if (shopTabController.Keys is [var first, ..])
            shopTabController.SetTab(shopTabController.Keys.Contains(currentShopCategory) ? currentShopCategory : first);
        ShowContentScenarioOnOpen("Shop_Enter", spineChatDialogContainer, null, null);
    }

    // Tabs.

    private void OnChangedShopTab(bool activated, ShopCategoryType category)
    {
        // The tab that is switched off needs no work; the one switched on does the drawing.
        if (!activated || !shopInfoDict.TryGetValue(category, out var shopInfo))
            return;
        // Hidden while the state is missing, so that the previous shop's products don't stand
        // under the new tab. Show switches it on again when the answer arrives.
        shopContent.SceneObject.SetActive(shopInfo != null);
        currentShopCategory = category;
        if (shopInfo == null)
        {
            // The server said no, or nothing, when the shop opened.
            ShopPurchase.AskList([category], TakeAll);
            return;
        }
        Show(shopInfo);
        SetTabScrollPosition(category);
    }

    /// <summary>
    /// SetData must come before RefreshList, because the list is built from the state and the
    /// filter that SetData stores.
    /// </summary>
    private void Show(ShopInfoDB shopInfo)
    {
        shopContent.SceneObject.SetActive(true);
        shopContent.SetData(shopInfo);
        shopContent.RefreshList();
    }

    /// <summary>Moves the bar only as far as the chosen tab needs to be seen whole.</summary>
    private void SetTabScrollPosition(ShopCategoryType category)
    {
        if (!tabScrollView.ShouldMoveVertically)
            return;
        var panel = tabScrollView.Panel;
        // The soft edge counts only with soft clipping. It widens the region at both ends, so a
        // tab may not reach into the faded strip.
        var (region, soft) = (panel.FinalRegion, panel.Clipping == Clipping.Soft ? panel.ClipSoftness.Y : 0);
        var tab = Widget.BoxOf(shopTabController[category].Transform, tabScrollView.Transform);
        // Y grows upwards. With a region from 200 to -200 and soft at 0, a tab whose top is at 230
        // gives -30 and the bar moves down. A tab whose bottom is at -220 gives 20 and it moves
        // up. A tab inside the region gives 0. The top is checked first.
        var way = tab.Top > region.Top - soft ? region.Top - soft - tab.Top : Math.Max(0, region.Bottom + soft - tab.Bottom);
        // The square drops the sign: ways shorter than about 0.32 either way are not worth a move.
        if (way * way < 0.1f)
            return;
        tabScrollView.MoveRelative(new Vector3(0, MathF.Round(way), 0));
        tabScrollView.RestrictWithinBounds(true);
    }

    // What the server tells.

    private void TakeAll(ShopListResponse? answer)
    {
        // A null answer or list counts as empty, so the known states stay.
        foreach (var shopInfo in answer?.ShopInfos ?? [])
        {
            // This shop's state is completed from the purchase history in the same answer, and
            // that must happen before Take stores and perhaps draws it.
            if (shopInfo.Category == ShopCategoryType.SecretStone)
                SecretStoneShop.Fill(shopInfo, answer!.ShopDoviruHistoryDBs);
            Take(shopInfo);
        }
    }

    /// <summary>While the screen still loads, the first tab fills the list.</summary>
    private void Take(ShopInfoDB? shopInfo)
    {
        if (shopInfo == null)
            return;
        // During loading the screen isn't opened yet, so the state is only stored and OnOpened
        // draws it. Current is read only when there are tabs.
        var isShown = UIManager.Instance.IsOpened(Name) && shopTabController.Keys.Length > 0
            && shopTabController.Current == shopInfo.Category;
        // Stored for hidden tabs too, so that changing to them needs no new question.
        shopInfoDict[shopInfo.Category] = shopInfo;
        if (isShown)
            Show(shopInfo);
    }

    private void TakePurchase(ShopProductDB? product)
    {
        Replace(product);
        if (spineChatDialogContainer != null && spineChatDialogContainer.ChatDialog is ChatDialog chat)
            chat.StartDialog(DialogCondition.Buy, true);
    }

    private void Replace(ShopProductDB? product)
    {
        // This changes the stored list itself, which the content also holds through the state
        // given to SetData. When the content rebuilds its rows, after a change of filter for
        // instance, it therefore finds the bought product's new state.
        if (product == null || shopInfoDict.GetValueOrDefault(product.Category)?.ShopProductList is not List<ShopProductDB> products)
            return;
        // Replaced in place to keep the server's order. A product that isn't in the list is not
        // added.
        var place = products.FindIndex(known => known.ShopExcelId == product.ShopExcelId);
        if (place >= 0)
            products[place] = product;
    }

    // New products.

    private void OnNextRefreshDateArrived(ShopCategoryType category) => ShopPurchase.AskList([category], TakeAll);

    private void OnRefreshButtonClicked(ShopCategoryType category)
    {
        // Only a shop whose state allows refreshing and which has a table row goes further.
        if (shopInfoDict.GetValueOrDefault(category) is not { IsRefresh: true } shopInfo
            || Shops.GetShopInfoExcelDataByShopType(0, category) is not ShopInfoExcelData shop)
            return;
        var used = shopInfo.ManualRefreshCount ?? 0;
        // Too close to the automatic refresh, the manual one is refused; a date already past gives
        // a negative rest and is refused as well. Then the count decides: with 3 allowed, 3 used
        // is refused, while 2 used looks up the price for 2. A missing price is refused like a
        // used-up count.
        if (shopInfo.NextAutoRefreshDate is DateTime next && (next - ServerClock.Now).TotalSeconds <= ShopData.BlockRefreshSecond)
            Tell("UIShop_Refresh_Remain_Time_Not_Enough");
        else if (used >= shop.RefreshableCount
            || ProductPurchaseCountService.FindExcelAndCostForRefreshProductList(0, category, (int)used).Cost is not ParcelCost cost)
            Tell("UIShop_Shop_Cannot_Refresh");
        else
            UIManager.Instance.OpenAsync<UIShop_Popup_Refresh>(popup =>
                popup.Initialize(cost, used, shop.RefreshableCount, () => Refresh(category, cost)));
    }

    /// <summary>
    /// Runs when the player confirms, with the cost that the popup showed. The popup closes without
    /// waiting; the new state arrives as ShopRefreshResponseMessage and goes to Take.
    /// </summary>
    private static void Refresh(ShopCategoryType category, ParcelCost cost)
    {
        NetworkTaskManager.Send(new ShopRefreshNetworkTask { Type = category, RefreshCost = cost });
        UIManager.Instance.Close<UIShop_Popup_Refresh>();
    }

    private static void Tell(string key) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));

    public override void Sample()
    {
        SampleAccount.Fill();
        foreach (var category in shopTabController.Keys)
            shopInfoDict[category] = SampleShops.Make(category);
    }
}

public sealed class ShopTabController : TabController<ShopCategoryType>;

/// <summary>A shop's sign: what it takes or gives, and its name.</summary>
public sealed class UIShopTabDisplay : Behaviour
{
    [Bind(Optional = true)] public List<SceneObject> spriteRoots = [];
    [Bind(Optional = true)] public List<Sprite> iconSprites = [];
    [Bind(Optional = true)] public List<Sprite> skewingIconSprites = [];

    public void Initialize(ShopCategoryType category)
    {
        SetParcelIcon(category);
        SetName(category);
    }

    public void SetParcelIcon(ShopCategoryType category)
    {
        // A shop without a row is treated like one without a parcel to display.
        var shop = DataManager.Need<ShopData>().TryGetShopInfoExcelDataForCommonShop(category, out var found) ? found : null;
        var hasParcel = shop is { DisplayParcelType: not ParcelType.None };
        // The roots are squeezed to no width instead of being switched off, so their active state
        // isn't touched.
        foreach (var root in spriteRoots)
            root.Transform.LocalScale = new Vector3(hasParcel ? 1 : 0, 1, 1);
        if (!hasParcel)
            return;
        var parcel = new ParcelInfo(shop!.DisplayParcelType, shop.DisplayParcelId, 1);
        // The id is a currency number only for this parcel type, so the type is checked before the
        // cast.
        var isLeaning = parcel.Key.Type == ParcelType.Currency && UIService.IsSkewingParcelIconUsed((CurrencyTypes)parcel.Key.Id);
        // Just one of the two sets is on, and only that one is given the icon.
        Show(iconSprites, !isLeaning, parcel);
        Show(skewingIconSprites, isLeaning, parcel);
    }

    private static void Show(List<Sprite> sprites, bool isUsed, ParcelInfo parcel)
    {
        foreach (var sprite in sprites)
        {
            sprite.SceneObject.SetActive(isUsed);
            if (isUsed)
                UIService.SetParcelInfoCostSprite(sprite, parcel);
        }
    }

    /// <summary>On both looks of the tab.</summary>
    public void SetName(ShopCategoryType category)
    {
        // Inactive labels are included because one look of the tab may be off. The search takes in
        // all labels below the tab, so one added for another purpose would get the shop's name
        // too.
        foreach (var label in GetComponentsInChildren<Label>(includeInactive: true))
            label.Text = ScreenLooks.Localize($"UIShop_Tab_{category}");
    }
}
