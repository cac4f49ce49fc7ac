/*
 * Draws the products of one shop and tells its owner when they must be renewed. The owner calls
 * SetData and then RefreshList, which filters the products and fills the scroll view; purchases
 * heard as messages update single rows without a rebuild. Update follows the refresh bar's time
 * and, after a short pause with input held, raises NextRefreshDateArrived, on which the owner asks
 * the server and hands in a new state. Ticking products swaps the refresh bar for the one that
 * buys them together.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What one shop offers. Its owner hands it the shop's state, and asks the server for a new one when this says so.</summary>
public sealed partial class UIShopContent : Behaviour
{
    /// <summary>Seconds. A refresh that the server couldn't give is asked for again, but not in every frame.</summary>
    private const float AskAgainAfter = 5;

    /// <summary>
    /// Seconds during which the repeater is shown and input is held before the owner is told to
    /// ask.
    /// </summary>
    private const float RefreshPause = 0.5f;

    [Bind(Optional = true)] public UIShopResource? shopResource;
    [Bind(Optional = true)] public SceneObject? filterGroup;
    [Bind(Optional = true)] public ZorvButton? filterButton;
    [Bind(Optional = true)] public SceneObject? filterOn;
    [Bind(Optional = true)] public SceneObject? filterOff;
    [Bind(Optional = true)] public SceneObject? bottomBarRoot;

    /// <summary>Where the list ends when nothing stands below it: on a whole screen, at the window's edge.</summary>
    public float EdgeWithoutBar;

    [Bind(Optional = true)] public UIShopContent_RefreshBar? refreshBar;
    [Bind(Optional = true)] public UIShopContent_BuyAllBar? buyAllBar;
    [Bind] public UIShopListElementGroupScrollViewController scrollViewController = null!;
    [Bind(Optional = true)] public SceneObject? shopEmptyLabel;

    /// <summary>
    /// The owner's own object, not a copy: products that the owner replaces in its list appear here
    /// at the next RefreshList.
    /// </summary>
    private ShopInfoDB? shopInfo;
    private ShopFilter currentFilter = ShopFilter.All;
    /// <summary>
    /// Measured in Time.UnscaledNow. It starts at 0, so the first refresh that falls due isn't held
    /// up by it.
    /// </summary>
    private float askAgainAt;
    private float? barRoom;

    /// <summary>The next list offers the parcel that the player came for.</summary>
    public bool HasToTraceTooltip { get; set; }

    public event Action<ShopCategoryType>? RefreshButtonClicked;
    public event Action<ShopCategoryType>? NextRefreshDateArrived;

    private static ShopData Shops => DataManager.Need<ShopData>();

    protected override void OnCreate()
    {
        // Read once, before SetData first changes the edge. Read later, it could be
        // EdgeWithoutBar, and the room for the bar would be lost.
        barRoom = scrollViewController.GetComponent<Panel>()!.Edges.Bottom;
        filterButton?.onClick.Add(OnClickFilterButton);
        if (refreshBar != null)
        {
            refreshBar.RefreshButtonClicked += OnRefreshBarRefreshButtonClicked;
            refreshBar.MasterCoinStatePopupButtonClicked += OnMasterCoinStatePopupButtonClicked;
        }
        if (buyAllBar != null)
        {
            buyAllBar.BuyAllButtonClicked += OnBuyAllBarBuyAllButtonClicked;
            buyAllBar.CancelButtonClicked += OnBuyAllBarCancelButtonClicked;
        }
        scrollViewController.SelectBoxStateChanged += OnSelectBoxStateChanged;
        // Goes through OnBought, because a ticked product may be bought by itself and the sum must
        // then be counted again.
        this.Hear<ShopBuyMerchandiseResponseMessage>(message => OnBought(message.Response?.ShopProductDB));
        this.Hear<ShopBuyDoviruResponseMessage>(message => RefreshListItem(message.Response?.ShopProductDB));
        this.Hear<ShopBuyRefreshMerchandiseResponseMessage>(message =>
        {
            message.Response?.ShopProductDB?.ForEach(RefreshListItem);
            // The ticked products are bought now, so the ticks go and the refresh bar comes back.
            ReleaseSelectBoxState();
        });
        this.Hear<ResetableContentResponseMessage>(ShowMasterCoinState);
    }

    // The list.

    public void SetData(ShopInfoDB shopInfo)
    {
        this.shopInfo = shopInfo;
        // Each shop keeps its own filter in the saved data. One without an entry shows everything.
        currentFilter = Filters.GetValueOrDefault(shopInfo.Category, ShopFilter.All);
        if (shopResource != null)
            shopResource.SetData(shopInfo.Category);
        // False without a bar or when the bar reports no time. It decides both the room below the
        // list and whether the bar's root is visible.
        var hasTime = refreshBar != null && refreshBar.SetData(shopInfo);
        // Without the bar the list goes on to the lower edge.
        var list = scrollViewController.GetComponent<Panel>()!;
        list.Edges = list.Edges with { Bottom = hasTime ? barRoom : EdgeWithoutBar };
        if (bottomBarRoot != null)
            bottomBarRoot.Transform.LocalScale = bottomBarRoot.Transform.LocalScale with { Y = hasTime ? 1 : 0 };
    }

    public void RefreshList()
    {
        if (shopResource != null)
            shopResource.Refresh();
        // A saved filter could hide the sought product. SetFilter also saves the change, so the
        // shop stays unfiltered afterwards.
        if (HasToTraceTooltip)
            SetFilter(ShopFilter.All);
        filterGroup?.SetActive(shopInfo?.Category == ShopCategoryType.Raid);
        filterOn?.SetActive(currentFilter != ShopFilter.All);
        filterOff?.SetActive(currentFilter == ShopFilter.All);
        // Only brings the bar up to date; a time that has run out is left to Update.
        if (refreshBar != null)
            refreshBar.UpdateAndCheck();
        scrollViewController.ClearItems();
        scrollViewController.AddItems(ShopListElementGroupData.Arrange(Products()));
        scrollViewController.ResetScroll();
        // The ticks are cleared after the new rows are in, which also redraws the view and shows
        // the refresh bar.
        ReleaseSelectBoxState();
        shopEmptyLabel?.SetActive(scrollViewController.Count == 0);
        // Must come after the list is filled, since FindSeller searches the products in the scroll
        // view.
        if (HasToTraceTooltip)
            OpenPurchaseGoodsPopup(TooltipTargetParcel.Parcel);
    }

    /// <summary>In the server's order.</summary>
    private IEnumerable<ShopListElementData> Products()
    {
        if (shopInfo is not { ShopProductList: List<ShopProductDB> products } shown)
            return [];
        var shop = Shops.GetShopInfoExcelDataByShopType(shown.EventContentId, shown.Category);
        // Sold-out products stay in a shop that refreshes or whose row asks for them to be dimmed.
        // Elsewhere they are left out.
        var isEverythingShown = shown.IsRefresh || shop?.IsSoldOutDimmed == true;
        return products.Where(product => PassesFilter(product, shop) && (isEverythingShown || !product.SoldOut))
            .Select(product => new ShopListElementData(product, shown.IsRefresh));
    }

    private void RefreshListItem(ShopProductDB? product)
    {
        // The message reaches each listener, whichever shop the purchase was made in, so products
        // of other shops are ignored.
        if (product == null || product.Category != shopInfo?.Category)
            return;
        scrollViewController.RefreshShopListElement(product, shopInfo.IsRefresh);
        shopEmptyLabel?.SetActive(scrollViewController.Count == 0);
    }

    // The filter: by what is paid with.

    private static Dictionary<ShopCategoryType, ShopFilter> Filters =>
        ClientSaveDataRepository.Instance.Get<ShopFilterSaveData>().Filter ??= [];

    /// <summary>
    /// A product is hidden only when its first price is known to differ from the chosen one; goods
    /// that aren't found, an empty price or a missing shop row let it through. If CostParcelId is 7
    /// and 9, Resource1 wants 7 and Resource2 wants 9, so a price with id 7 passes only the first.
    /// Just the ids are compared.
    /// </summary>
    private bool PassesFilter(ShopProductDB product, ShopInfoExcelData? shop) => currentFilter == ShopFilter.All
        || !Shops.TryGetValue(product.GetGoodsId(shopInfo!.IsRefresh), out var cost, out _) || cost.ParcelInfos is not [var price, ..]
        || shop?.CostParcelId.ElementAtOrDefault(currentFilter == ShopFilter.Resource1 ? 0 : 1) is not long wanted
        || price.Key.Id == wanted;

    public void OnClickFilterButton()
    {
        // With fewer than two kinds of payment there is nothing to choose between, and both are
        // read by index below.
        if (shopInfo == null || Shops.GetShopInfoExcelDataByShopType(0, shopInfo.Category) is not { CostParcelId.Length: > 1 } shop)
            return;
        var parcels = new Dictionary<ShopFilter, (long, ParcelType)>
        {
            [ShopFilter.Resource1] = (shop.CostParcelId[0], shop.CostParcelType[0]),
            [ShopFilter.Resource2] = (shop.CostParcelId[1], shop.CostParcelType[1]),
        };
        UIManager.Instance.OpenAsync<UIPopup_Filter>(popup => popup.InitializeForShop(currentFilter, OnFilterChanged, parcels));
    }

    /// <summary>With nothing chosen there is nothing to filter by.</summary>
    private void OnFilterChanged(ShopFilter filter)
    {
        filter = filter == 0 ? ShopFilter.All : filter;
        if (filter == currentFilter)
            return;
        SetFilter(filter);
        RefreshList();
    }

    /// <summary>
    /// Stores and saves the choice but doesn't redraw. OnFilterChanged calls RefreshList
    /// afterwards, and RefreshList calls this before it builds the rows.
    /// </summary>
    private void SetFilter(ShopFilter filter)
    {
        if (filter == currentFilter || shopInfo == null)
            return;
        currentFilter = filter;
        // Filters returns the dictionary inside the save data, creating it if it is null, so this
        // write is what Save stores.
        Filters[shopInfo.Category] = filter;
        ClientSaveDataRepository.Instance.Get<ShopFilterSaveData>().Save();
    }

    // Time.

    /// <summary>The shown products stay until new ones are there.</summary>
    protected override void Update()
    {
        if (refreshBar == null || !refreshBar.UpdateAndCheck())
            return;
        // In a shop that doesn't refresh, a time that has run out only clears the bar, and nobody
        // is asked.
        if (shopInfo is not { IsRefresh: true } shown)
        {
            refreshBar.ClearData();
            return;
        }
        // Returning here leaves askAgainAt as it is, so the refresh is only put off until input is
        // free and the message popup is closed.
        if (Time.UnscaledNow < askAgainAt || !UIManager.CanInputLayer.CanInput || UIManager.Instance.IsOpened<UIPopup_System>())
            return;
        // The pause is added because the request goes out only after it. Due at 100, it is sent at
        // about 100.5, and the next try can start at 105.5, which is 5 seconds after the request.
        askAgainAt = Time.UnscaledNow + RefreshPause + AskAgainAfter;
        // Run by UIManager, so that the repeater and the input hold don't depend on this content
        // staying active.
        UIManager.Instance.StartRoutine(WaitAndAutoRefresh(shown.Category));
    }

    private IEnumerator WaitAndAutoRefresh(ShopCategoryType category)
    {
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            var repeater = UIManager.Instance.UIRepeater.SceneObject;
            repeater.SetActive(true);
            // Counted in unscaled time, like askAgainAt, so that a changed time scale doesn't
            // stretch the pause.
            for (var waited = 0f; waited < RefreshPause; waited += Time.UnscaledDelta)
                yield return null;
            repeater.SetActive(false);
        }
        // Raised after the hold on input has ended. The category is the one whose time ran out,
        // even if another shop is shown by now.
        NextRefreshDateArrived?.Invoke(category);
    }

    private void OnRefreshBarRefreshButtonClicked()
    {
        if (shopInfo != null)
            RefreshButtonClicked?.Invoke(shopInfo.Category);
    }

    // Coins that are earned by the week.

    private static void OnMasterCoinStatePopupButtonClicked() =>
        NetworkTaskManager.Send<ResetableContentNetworkTask>();

    private static void ShowMasterCoinState(ResetableContentResponseMessage message)
    {
        // A missing list or entry counts as a gain of 0.
        var gain = message.response.ResetableContentValueDBs?.Find(static value =>
            value.ResetableContentId.Type == ResetContentType.WeeklyMasterCoin)?.ContentValue ?? 0;
        UIManager.Instance.OpenAsync<UIPopup_MasterCoinState>(popup => popup.SetData(gain));
    }

    // A player that looked for something finds it at once.

    private void OpenPurchaseGoodsPopup(ParcelKeyPair parcelKey)
    {
        // Cleared first, so that later redraws of the list don't open the purchase again.
        HasToTraceTooltip = false;
        if (parcelKey.Type == ParcelType.None || FindSeller(parcelKey) is not var (place, product))
        {
            TooltipTargetParcel.Clear();
            return;
        }
        // Whole division turns the place among the products into a row: with 2 columns, place 5
        // would be in row 2.
        StartRoutine(ShowAndAsk(place / ShopListElementGroupData.GROUP_COLUMN_COUNT, product.ShopId));
    }

    /// <summary>The first that can be paid, else the first.</summary>
    private (int Place, ShopListElementData Product)? FindSeller(ParcelKeyPair parcelKey)
    {
        // Places are numbered before filtering and sorting, so each still tells where the product
        // stands in the list.
        var sellers = scrollViewController.Products.Select(static (product, place) => (Place: place, Product: product))
            .Where(offer => offer.Product.TryGetFirstRewardParcelKey(out var key) && key == parcelKey)
            .OrderBy(static offer => offer.Product.ShopProduct.DisplayOrder).ToList();
        if (sellers.Count == 0)
            return null;
        // An empty or missing price doesn't count as payable. If none can be paid, FindIndex gives
        // -1 and Math.Max turns it into 0, the first by display order.
        var payable = sellers.FindIndex(static offer => offer.Product.ConsumeParcelList is { Count: > 0 } price
            && ZorvAccount.Instance.HasEnoughObject(price));
        return sellers[Math.Max(0, payable)];
    }

    /// <summary>A row is drawn only once the list has moved there.</summary>
    private IEnumerator ShowAndAsk(int row, long shopId)
    {
        // Row 0 is already in view, because RefreshList has reset the scroll.
        if (row > 0)
        {
            scrollViewController.MoveToIndex(row, false, 0);
            yield return null;
        }
        // If the row still has no element for this product, no purchase is opened.
        if (scrollViewController.GetShopListElement(shopId) is UIShopListElement element)
            element.PurchaseWithInputCount();
    }
}
