/*
 * Lists the permanent events in rows, with a second tab for archived guide missions. Opening sets
 * the sorting and then the tab, whose change leads through ShowTab to ShowEvents; a new choice in
 * ArchiveSorting raises Changed and leads there too. ShowEvents filters, sorts and cuts the
 * seasons into rows for the scroll view, whose UIEventArchiveItemGroup elements pass them on to
 * their items. Dots, sorting and stamps share one test, UIEventArchiveItem.IsCleared, so they
 * agree on what is finished.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Events that have stayed: a player that missed them can play them now. Guide missions that stay have a tab of their own.</summary>
public sealed class UIEventArchive : UIBase
{
    /// <summary>
    /// The numbers count: they are the keys of tabController and the indexes into tabReddotSprites.
    /// </summary>
    private enum TabCategory { EventArchive, GuideMissionArchive }

    /// <summary>
    /// A row needs at least this many items, since seasons beyond its items aren't drawn.
    /// </summary>
    private const int PerRow = 3;

    private static readonly List<SortingRule> sortingRuleList =
        [SortingRule.EventArchive_Default, SortingRule.EventArchive_Name, SortingRule.EventArchive_Incomplete];

    [Bind] public SpineChatDialogContainer spineChatDialogContainer = null!;
    [Bind] public IntTabController tabController = null!;
    [Bind] public Sprite[] tabReddotSprites = [];
    [Bind] public ArchiveSorting sorting = null!;
    [Bind] public EventArchiveItemGroupScrollViewController eventArchiveItemGroupScrollviewController = null!;
    [Bind] public SceneObject emptyTagRoot = null!, eventArchiveRoot = null!;
    [Bind] public UIGuideMissionArchive guideMissionArchive = null!;

    /// <summary>
    /// Not reset on opening, so the player comes back to the tab last chosen.
    /// </summary>
    private TabCategory currentTab;

    private static IEnumerable<EventContentSeasonInfo> Seasons => DataManager.Need<EventContentData>().SeasonInfos
        .Where(static season => season is { EventDisplay: true, EventContentReleaseType: EventContentReleaseType.Permanent });

    protected override void OnCreate()
    {
        base.OnCreate();
        tabController.OnChanged += (activated, tab) =>
        {
            if (activated)
                ShowTab((TabCategory)tab);
        };
        sorting.Changed += ShowEvents;
        // One handler for each item is enough: SeasonInfo is read at the click, so it is the
        // season shown then, even after SetData has given the item another one.
        foreach (var item in eventArchiveItemGroupScrollviewController.UIElements.OfType<UIEventArchiveItemGroup>()
            .SelectMany(static row => row.items))
            item.button.onClick.Add(() => Enter(item.SeasonInfo));
    }

    public override IEnumerator Co_Loading()
    {
        guideMissionArchive.Initialize();
        yield return new Answer(spineChatDialogContainer.InitSpine);
        yield return base.Co_Loading();
        yield return NetworkTaskManager.CoAsk<EventContentPermanentListNetworkTask>();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        spineChatDialogContainer.OnOpened();
        // Has to come before SetTab, since the tab handler leads to ShowEvents, which reads Rule
        // and Order. Each opening, also by going back, returns to the default sorting.
        sorting.Initialize(sortingRuleList, SortingRule.EventArchive_Default, SortingOrder.Ascending);
        tabController.SetTab((int)currentTab);
        var now = ServerClock.Now;
        // Only events that are open count here; one that is listed ahead of its opening lights no
        // dot.
        ShowReddot(TabCategory.EventArchive, false,
            Seasons.Any(season => season.OpenTime <= now && now < season.CloseTime && !UIEventArchiveItem.IsCleared(season)));
        ShowReddot(TabCategory.GuideMissionArchive, true, ZorvAccount.Instance.Mission.ShowGuideMissionArchiveRedDot());
    }

    private void ShowReddot(TabCategory tab, bool isReward, bool shown)
    {
        var dot = tabReddotSprites[(int)tab];
        UIService.SetUISprite(dot, RedDotService.GetRedDotSpriteName(isReward));
        dot.SceneObject.SetActive(shown);
    }

    private void ShowTab(TabCategory tab)
    {
        currentTab = tab;
        guideMissionArchive.SceneObject.SetActive(tab == TabCategory.GuideMissionArchive);
        eventArchiveRoot.SetActive(tab == TabCategory.EventArchive);
        if (tab == TabCategory.EventArchive)
            ShowEvents();
    }

    private void ShowEvents()
    {
        var now = ServerClock.Now;
        // Listing starts at BeforehandExposedTime, which may lie before OpenTime: exposed on the
        // 1st and opened on the 5th, an event is listed as locked on the 3rd. It is gone as soon
        // as CloseTime comes. The order by id is the base for the rules below.
        var seasons = Seasons.Where(season => season.BeforehandExposedTime <= now && now < season.CloseTime)
            .OrderBy(static season => season.EventContentId).ToList();
        // OrderBy is stable, so equal seasons stay in id order, and false comes before true: with
        // event 1 cleared and 2 and 3 not, Incomplete gives 2, 3, 1.
        seasons = sorting.Rule switch
        {
            SortingRule.EventArchive_Name => [.. seasons.OrderBy(SortName, SortingService.Names)],
            SortingRule.EventArchive_Incomplete => [.. seasons.OrderBy(UIEventArchiveItem.IsCleared)],
            _ => seasons,
        };
        // Turns the whole list, ties included: 2, 3, 1 becomes 1, 3, 2.
        if (sorting.Order == SortingOrder.Descending)
            seasons.Reverse();
        emptyTagRoot.SetActive(seasons.Count == 0);
        eventArchiveItemGroupScrollviewController.ClearItems();
        // Seven seasons make rows of 3, 3 and 1.
        eventArchiveItemGroupScrollviewController.AddItems(seasons.Chunk(PerRow));
        eventArchiveItemGroupScrollviewController.ResetScroll();
    }

    /// <summary>Where a name isn't read as it is written, it has a text to sort by.</summary>
    private static string SortName(EventContentSeasonInfo season) =>
        ScreenLooks.Localize(DataManager.Need<LocalizeData>().HasData(season.Name + "_Order") ? season.Name + "_Order" : season.Name);

    private static void Enter(EventContentSeasonInfo season) => BannerWays.AfterSpoilerWarning(season.EventContentId,
        () => new EventLobbyUIOpener(season, comeInBanner: true).OpenUI());

    public override void SampleLoading() => SampleAccount.Fill();
}

/// <summary>By what an archive is sorted, and which way.</summary>
public sealed class ArchiveSorting : Behaviour
{
    [Bind] public ZorvButton sortButton = null!, orderButton = null!;
    [Bind] public Label sortLabel = null!;
    [Bind] public SceneObject ascendingIconRoot = null!, descendingIconRoot = null!;

    private List<SortingRule> rules = [];
    private long? eventContentId;

    public SortingRule Rule { get; private set; }

    public SortingOrder Order { get; private set; }

    public event Action? Changed;

    protected override void OnCreate()
    {
        // Each button changes one half of the sorting and passes the other on as it is.
        orderButton.onClick.Add(() => Choose(Rule, SortingService.Opposite(Order)));
        sortButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_Sort>(popup => popup.Initialize(rules, Rule, rule => Choose(rule, Order), eventContentId)));
    }

    /// <summary>An event names some rules in its own words.</summary>
    public void Initialize(List<SortingRule> rules, SortingRule rule, SortingOrder order, long? eventContentId = null)
    {
        // Sets the start without raising Changed, so the owner has to draw its list itself.
        this.rules = rules;
        this.eventContentId = eventContentId;
        Show(rule, order);
    }

    private void Choose(SortingRule rule, SortingOrder order)
    {
        // Rule and Order are set before the event, because listeners read them back from here.
        Show(rule, order);
        Changed?.Invoke();
    }

    private void Show(SortingRule rule, SortingOrder order)
    {
        Rule = rule;
        Order = order;
        sortLabel.Text = UIPopup_Sort.NameOf(rule, eventContentId);
        ascendingIconRoot.SetActive(order == SortingOrder.Ascending);
        descendingIconRoot.SetActive(order == SortingOrder.Descending);
    }
}

public sealed class EventArchiveItemGroupScrollViewController : ScrollViewController<EventContentSeasonInfo[]>;

public sealed class UIEventArchiveItemGroup : ScrollViewElement<EventContentSeasonInfo[]>
{
    [Bind] public UIEventArchiveItem[] items = [];

    public override void SetData(EventContentSeasonInfo[] row)
    {
        for (var i = 0; i < items.Length; i++)
        {
            items[i].SceneObject.SetActive(i < row.Length);
            if (i < row.Length)
                items[i].SetData(row[i]);
        }
    }
}

public sealed class UIEventArchiveItem : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Picture bannerTexture = null!, characterPortraitTexture = null!;
    [Bind]
    public SceneObject clearStampRoot = null!, yellowDotRoot = null!, characterRewardRoot = null!, characterRewardCheckRoot = null!,
        lockRoot = null!;
    [Bind] public Label characterNameLabel = null!, lockDescriptionLabel = null!;

    public EventContentSeasonInfo SeasonInfo { get; private set; } = null!;

    /// <summary>
    /// An event without a permanent record counts as not cleared.
    /// </summary>
    public static bool IsCleared(EventContentSeasonInfo season) =>
        ZorvAccount.Instance.EventContentInfo.GetPermanent(season.EventContentId) is { IsStageAllClear: true };

    public void SetData(EventContentSeasonInfo season)
    {
        SeasonInfo = season;
        var events = DataManager.Need<EventContentData>();
        var hasPlace = events.TryGetArchiveBannerOffsetExcel(season.EventContentId, out var place);
        // Position and scale are set in both cases, because an item used again would otherwise
        // keep the placing of the banner before.
        bannerTexture.Transform.LocalPosition = hasPlace ? new(place.OffsetX, place.OffsetY, 0) : default;
        bannerTexture.Transform.LocalScale = hasPlace ? new(place.ScaleX, place.ScaleY, 1) : new(1, 1, 1);
        UIService.SetUITexture(bannerTexture, $"{season.MainBannerImagePath}_{GameSetting.Language}", "");
        var now = ServerClock.Now;
        // The states exclude each other: locked shows the lock and takes no clicks, open shows the
        // yellow dot, cleared shows the stamp and the reward check. Locked goes first, so a
        // cleared event that is locked shows only the lock.
        var (isLocked, isCleared) = (now < season.OpenTime, IsCleared(season));
        lockRoot.SetActive(isLocked);
        if (isLocked)
            lockDescriptionLabel.Text = ScreenLooks.Localize("UI_EventPermanent_Lock_Remain_Time",
                UIService.GetRemainTimeText(season.OpenTime - now));
        button.isColliderEnabled = !isLocked;
        yellowDotRoot.SetActive(!isCleared && !isLocked);
        clearStampRoot.SetActive(isCleared && !isLocked);
        characterRewardCheckRoot.SetActive(isCleared && !isLocked);
        ShowStudent(season);
    }

    /// <summary>The students that join those that play it to its end.</summary>
    private void ShowStudent(EventContentSeasonInfo season)
    {
        // An id of 0 skips the lookup. Otherwise the first character row with the season's tag
        // counts; without one the reward is empty and the student's part is hidden.
        var reward = season.EventContentStageRewardIdPermanent != 0
            && DataManager.Need<EventContentData>().TryGetStageReward(season.EventContentStageRewardIdPermanent, out var rewards)
            ? rewards.Find(row => row.RewardTag == season.RewardTagPermanent && row.RewardParcelType == ParcelType.Character) : default;
        // Given a value beforehand, since an empty reward skips the lookup that would set it.
        var character = default(CharacterExcel);
        var isKnown = !reward.IsEmpty && DataManager.Need<CharacterData>().TryGetCharacterExcel(reward.RewardId, out character);
        characterRewardRoot.SetActive(isKnown);
        if (!isKnown)
            return;
        UIService.SetCharacterParcelTexture(characterPortraitTexture, character.TextureDir, true);
        characterNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(character.LocalizeEtcId);
    }
}
