/*
 * Sells an event's goods by category and keeps the server's latest answer for each in
 * shopInfoDict. Co_Loading enters the event's categories without a shop and CoAskFor then fills
 * them; a new day, a refresh date, a purchase or a manual refresh brings newer data through the
 * two TakeOver methods. Choosing a tab leads to Show, which fills one of two product lists and
 * hides the other. The tab controller shows a tab only for categories that the event has, and each
 * tab element draws its coin and name.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The stalls of an event, which take its own coins.</summary>
public sealed class UIEventShop : UIBase
{
    [Bind] public Picture bgTexture = null!;
    [Bind] public EventShopTabController eventShopTab = null!;
    [Bind] public UIEventShopProductList refreshableShopProductList = null!, nonRefreshableShopProductList = null!;
    [Authored] public string defaultBgImagePath = "UI/Backdrop_Shop";
    [Bind] public Transform spineOffsetTransform = null!, dialogOffsetTransform = null!;
    [Bind] public SpineChatDialogContainerEvent spineChatContainerEvent = null!;

    /// <summary>
    /// A missing key means that the event has no such category, a null that its answer hasn't come
    /// yet. Show and SelectCategory rely on the difference.
    /// </summary>
    private readonly Dictionary<ShopCategoryType, ShopInfoDB?> shopInfoDict = [];
    private EventContentSeasonInfo seasonInfo = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        eventShopTab.OnChanged += (activated, category) =>
        {
            // The tab that is left reports too, so only the one that was activated is shown.
            if (activated)
                Show(category);
        };
        // Both lists can share the handlers, since each event names its category.
        foreach (var list in new[] { refreshableShopProductList, nonRefreshableShopProductList })
        {
            list.RefreshButtonClicked += OnRefreshButtonClicked;
            list.NextRefreshDateArrived += category => StartRoutine(CoAskFor([category]));
        }
        // Answers are heard as messages, so it doesn't matter which popup sent the request.
        // TakeOver ignores a null, so an answer without data changes nothing.
        this.Hear<EventContentShopRefreshResponseMessage>(message => TakeOver(message.Response?.ShopInfoDB));
        this.Hear<EventContentShopBuyMerchandiseResponseMessage>(message => TakeOver(message.Response?.ShopProductDB));
        this.Hear<EventContentShopBuyRefreshMerchandiseResponseMessage>(message => message.Response?.ShopProductDB?.ForEach(TakeOver));
    }

    /// <summary>Products can be bought so many times a week, also those of the stalls that aren't seen just then.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        // The keys are read when the day changes, not when the routine starts, so categories that
        // are loaded later are asked for too.
        StartRoutine(DayWatch.CoTell(() => StartRoutine(CoAskFor([.. shopInfoDict.Keys]))));
    }

    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override IEnumerator Co_Loading()
    {
        if (seasonInfo == null)
        {
            yield return base.Co_Loading();
            yield break;
        }
        var ground = new Answer<Texture?>(done =>
            ResourceService.LoadAsync(seasonInfo.MainBgImagePath == "" ? defaultBgImagePath : seasonInfo.MainBgImagePath, done));
        yield return base.Co_Loading();
        yield return EventStudent.CoFetch(spineChatContainerEvent,
            () => spineChatContainerEvent.SetRandomCharacter(seasonInfo, DialogCategory.UIEventShop));
        var events = DataManager.Need<EventContentData>();
        // Has to follow the fetch, because the offset depends on the student that was chosen.
        events.TryGetSpineDialogOffsetExcel(seasonInfo.EventContentId, EventContentType.Shop, spineChatContainerEvent.CharacterId, out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
        yield return ground;
        bgTexture.Texture = ground.Value;
        var rows = events.ShopInfoExcels.Where(row => row.EventContentId == seasonInfo.EventContentId).ToList();
        eventShopTab.RefreshTab(rows);
        // Removes the categories of an earlier loading, so that none without a row in this event
        // lingers.
        shopInfoDict.Clear();
        // The entries have to be there before the request, as their keys are what it asks for.
        foreach (var row in rows)
            shopInfoDict[row.CategoryType] = null;
        // Waited for, so that OnOpened has products to show and can tell whether they are sold
        // out.
        yield return CoAskFor([.. shopInfoDict.Keys]);
    }

    /// <summary>One that fails leaves what was known, and is asked for again in a while.</summary>
    private IEnumerator CoAskFor(List<ShopCategoryType> categories)
    {
        var task = NetworkTaskManager.Send(new EventContentShopListNetworkTask
        {
            EventContentId = seasonInfo.EventContentId,
            CategoryList = categories,
        });
        yield return task;
        // An answer that is missing or of another type becomes an empty list, so no entry is
        // overwritten.
        foreach (var shop in (task.Response as EventContentShopListResponse)?.ShopInfos ?? [])
            TakeOver(shop);
    }

    private void TakeOver(ShopInfoDB? shop)
    {
        if (shop == null)
            return;
        // Read before the new shop is stored, or it would always be true. A first answer is only
        // kept, and the tab set in OnOpened draws it; a later one redraws the list if its tab is
        // the current one.
        var wasKnown = shopInfoDict.GetValueOrDefault(shop.Category) != null;
        shopInfoDict[shop.Category] = shop;
        if (wasKnown && shop.Category == eventShopTab.Current)
            Show(shop.Category);
    }

    private void TakeOver(ShopProductDB? product)
    {
        // Replaces the product at its place, so the order stays. The range pattern turns away the
        // -1 of an unknown product, and a category without a shop is passed over.
        if (product != null && shopInfoDict.GetValueOrDefault(product.Category)?.ShopProductList is List<ShopProductDB> products
            && products.FindIndex(known => known.ShopExcelId == product.ShopExcelId) is >= 0 and var at)
            products[at] = product;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        // FirstOrDefault gives the enum's default value when nothing matches, so the key is
        // checked once more before the tab is set. The var pattern always matches and only names
        // the result, which is needed again below.
        if (eventShopTab.Keys.FirstOrDefault(shopInfoDict.ContainsKey) is var first && shopInfoDict.ContainsKey(first))
            eventShopTab.SetTab(first);
        // The student judges by the first category alone. With limits of 0, 5 and 1, only the last
        // two products count, and both must be sold out. A shop without limited products, or
        // without an answer, gets the plain greeting.
        spineChatContainerEvent.OnOpened(DialogCategory.UIEventShop, seasonInfo,
            IsBoughtOut(shopInfoDict.GetValueOrDefault(first)) ? DialogCondition.SoldOut : DialogCondition.Enter);
    }

    /// <summary>What is never sold out, such as change, is no choice.</summary>
    private static bool IsBoughtOut(ShopInfoDB? shop) =>
        shop?.ShopProductList?.FindAll(static product => product.PurchaseCountLimit > 0) is { Count: > 0 } limited
        && limited.TrueForAll(static product => product.SoldOut);

    public override void PlayBGM()
    {
        if (seasonInfo != null)
            PlayBGMByEventId(seasonInfo.OriginalEventContentId);
    }

    /// <summary>For those that come for something.</summary>
    public void SelectCategory(ShopCategoryType shopCategory)
    {
        // When the event lacks the wanted category, the parcel that was looked for is dropped. A
        // category that is known but has no tab changes nothing.
        if (!shopInfoDict.ContainsKey(shopCategory))
            TooltipTargetParcel.Clear();
        else if (eventShopTab.Keys.Contains(shopCategory))
            eventShopTab.SetTab(shopCategory);
    }

    private void Show(ShopCategoryType category)
    {
        if (!shopInfoDict.TryGetValue(category, out var shop))
            return;
        // A category still without an answer gives no list, so the loop below hides both and old
        // goods don't stay in view.
        var list = shop == null ? null : GetActiveShopProductList(shop);
        foreach (var other in new[] { refreshableShopProductList, nonRefreshableShopProductList })
            other.SceneObject.SetActive(other == list);
        if (list == null)
            return;
        list.SetData(shop!);
        list.RefreshList();
    }

    /// <summary>One has a bar for its time.</summary>
    private UIEventShopProductList GetActiveShopProductList(ShopInfoDB shopInfo) =>
        shopInfo.IsRefresh || UIEventShopProductList.ResetOf(shopInfo) != PurchaseCountResetType.None
        ? refreshableShopProductList : nonRefreshableShopProductList;

    private void OnRefreshButtonClicked(ShopCategoryType category)
    {
        // Goes on only for a shop that is known and can be refreshed.
        if (shopInfoDict.GetValueOrDefault(category) is not { IsRefresh: true } shop)
            return;
        var used = shop.ManualRefreshCount ?? 0;
        // A missing row gives a limit of 0, which no count stays below, so such a shop can't be
        // refreshed by hand.
        var limit = DataManager.Need<ShopData>().GetShopInfoExcelDataByShopType(shop.EventContentId, category)?.RefreshableCount ?? 0;
        // Refused shortly before the automatic refresh. A date that has passed gives a negative
        // span and is refused as well.
        if (shop.NextAutoRefreshDate - ServerClock.Now <= TimeSpan.FromSeconds(ShopData.BlockRefreshSecond))
            UIManager.Instance.OpenMessagePopup("UIShop_Refresh_Remain_Time_Not_Enough");
        else if (used >= limit
            || ProductPurchaseCountService.FindExcelAndCostForRefreshProductList(shop.EventContentId, category, (int)used).Cost is not ParcelCost cost)
            UIManager.Instance.OpenMessagePopup("UIShop_Shop_Cannot_Refresh");
        else
            UIManager.Instance.OpenAsync<UIShop_Popup_Refresh>(popup => popup.Initialize(cost, used, limit, () =>
            {
                // Sent without waiting, with the cost that the popup was given. The popup closes
                // at once, and the new goods arrive through the message heard in OnCreate.
                NetworkTaskManager.Send(new EventContentShopRefreshNetworkTask
                {
                    EventContentId = seasonInfo.EventContentId,
                    Type = category,
                    RefreshCost = cost,
                });
                UIManager.Instance.Close<UIShop_Popup_Refresh>();
            }));
    }

    public override void SampleLoading() => SampleLoading(SampleEvent.Fair);

    internal void SampleLoading(long originalEventContentId)
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Shop, originalEventContentId) is EventContentSeasonInfo season)
            SetData(season);
    }

    public override void SampleOpened()
    {
        // FillShops only fills keys that exist, so Co_Loading must have entered the categories
        // before.
        SampleEvent.FillShops(seasonInfo.EventContentId, shopInfoDict);
        Show(eventShopTab.Current);
    }

    internal void SampleSecondTab()
    {
        SampleOpened();
        // Switches the toggle itself, so the second goods appear by way of OnChanged. The shop
        // needs at least two tabs.
        eventShopTab.Tabs[1].Value = true;
    }
}

/// <summary>The event's categories, each with the coin that it takes.</summary>
public sealed class EventShopTabController : TabController<ShopCategoryType>
{
    public override void Initialize()
    {
        // Toggles and keys are built from the same list, so that a tab and its category share an
        // index. Both must be there before the base sets up.
        if (!Init)
        {
            var elements = GetComponentsInChildren<UIEventShopTabElement>(includeInactive: true);
            Tabs = [.. elements.Select(static element => element.GetComponent<ZorvToggle>()!)];
            Keys = [.. elements.Select(static element => element.category)];
        }
        base.Initialize();
    }

    public void RefreshTab(List<EventContentShopInfoExcel> rows)
    {
        foreach (var element in GetComponentsInChildren<UIEventShopTabElement>(includeInactive: true))
        {
            // An index of -1 means that the event has no such category. Its tab is hidden and not
            // filled, but stays for another event.
            var at = rows.FindIndex(row => row.CategoryType == element.category);
            element.SceneObject.SetActive(at >= 0);
            if (at >= 0)
                element.Initalize(rows[at]);
        }
        GetComponent<Flow>()?.Arrange();
    }
}

public sealed class UIEventShopTabElement : Behaviour
{
    public ShopCategoryType category;
    [Bind] public Sprite costIconSprite = null!, costTicketIconSprite = null!;

    public void Initalize(EventContentShopInfoExcel row)
    {
        // Both lengths are checked before the first entries are read below.
        var hasCost = row.CostParcelTypeLength > 0 && row.CostParcelIdLength > 0;
        var isLeaning = hasCost && row.CostParcelType(0) == ParcelType.Currency
            && UIService.IsSkewingParcelIconUsed((CurrencyTypes)row.CostParcelId(0));
        // At most one of the two icons shows: the second for currencies that use the skewed
        // picture, the first for any other cost, neither when there is no cost.
        costIconSprite.SceneObject.SetActive(hasCost && !isLeaning);
        costTicketIconSprite.SceneObject.SetActive(isLeaning);
        if (hasCost)
            UIService.SetParcelInfoCostSprite(isLeaning ? costTicketIconSprite : costIconSprite,
                new ParcelInfo(row.CostParcelType(0), row.CostParcelId(0), 1));
        // Each label beneath the tab gets the same name, inactive ones too, so the text is right
        // whichever is shown later. Only the left edge is replaced, the others stay.
        foreach (var label in GetComponentsInChildren<Label>(includeInactive: true))
        {
            label.Edges = label.Edges with { Left = 104 };
            label.Text = DataManager.Need<LocalizeData>().GetText(row.LocalizeCode);
        }
    }
}
