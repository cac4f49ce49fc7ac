/*
 * Shows what cards gave and what they can give, in two popups that share one kind of list item.
 * The history popup fills a fixed set of items from the rewards it is handed. The list popup
 * builds its items from the event's tables and keeps them until another event is asked for. Both
 * end in the item's Show, which fills the small parcel cards and offers a button for the full list
 * when not everything fits.
 */
namespace Zorv.Screens;

/// <summary>What the cards of this deal have given.</summary>
public sealed class UIEventCardShopRewardHistoryPopup : UIBase
{
    [Bind] public ZorvButton closeBtn = null!;
    [Bind] public SceneObject empty = null!;
    [Bind] public UIEventCardShopRewardListItem[] items = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        closeBtn.onClick.Add(OnBack);
    }

    /// <summary>By the row of the card.</summary>
    public void Initialized(Dictionary<long, List<ParcelInfo>> rewardHistory)
    {
        var events = DataManager.Need<EventContentData>();
        // Cards that gave nothing are left out, and so are ids without a row or card info: those
        // become a default pair, whose null Info the last filter removes.
        var cards = rewardHistory.Where(static card => card.Value.Count > 0).Select(card =>
            events.TryGetCardShopExcelByUniqueId(card.Key, out var row) && events.TryGetCardExcel(row.CardGroupId, out var info)
                ? (Info: info, Rewards: card.Value) : default).Where(static card => card.Info != null).ToList();
        empty.SetActive(cards.Count == 0);
        // The items are fixed in number. Those without a card are hidden, and cards beyond the
        // last item aren't shown.
        for (var i = 0; i < items.Length; i++)
        {
            items[i].SceneObject.SetActive(i < cards.Count);
            if (i < cards.Count)
                items[i].SetHistoryData(cards[i].Info!, cards[i].Rewards);
        }
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.CardShop, SampleEvent.Shrine) is { EventContentId: var id }
            && DataManager.Need<EventContentData>().TryGetCardShopExcelListByEventContentId(id, out var rows))
            Initialized(rows.Take(3).ToDictionary(static row => row.UniqueId, static row => row.RewardParcelInfos));
    }
}

/// <summary>What each card can give.</summary>
public sealed class UIEventCardShopRewardListPopup : UIBase
{
    [Bind] public ZorvButton closeBtn = null!;
    [Bind] public UIEventCardShopRewardListItem rewardListItemTemplate = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Grid grid = null!;

    /// <summary>
    /// The event the items were built for, 0 before the first.
    /// </summary>
    private long eventContentId;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeBtn.onClick.Add(OnBack);
    }

    public void Initialized(long eventContentId)
    {
        // The list depends on nothing but the event, so the items already built serve again.
        if (this.eventContentId == eventContentId)
            return;
        this.eventContentId = eventContentId;
        // The loop ends only because DestroyNow takes the child away at once; a delayed removal
        // would leave ChildCount as it is.
        while (grid.Transform.ChildCount > 0)
            DestroyNow(grid.Transform.GetChild(0).SceneObject);
        foreach (var card in DataManager.Need<EventContentData>().GetCardInfos(eventContentId))
            Utility.InstanceWithTemplate(rewardListItemTemplate, grid.Transform).SetTotalRewardData(card);
        // Only after the last item is in, so that the grid arranges them all in one go.
        grid.Reposition();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The items outlive a closing, so the scroll position is put back each time the popup
        // opens.
        scrollView.ResetPosition();
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.CardShop, SampleEvent.Shrine) is { EventContentId: var id })
            Initialized(id);
    }
}

/// <summary>
/// One card with its rewards, used by both popups. Call one of the two Set methods before the
/// button is of use, since it opens the list they leave in showMoreRewardList.
/// </summary>
public sealed class UIEventCardShopRewardListItem : Behaviour
{
    [Bind] public ZorvButton totalRewardPopupBtn = null!;
    [Bind] public Label cardName = null!;
    [Bind] public Picture cardImage = null!;
    [Bind] public UISmallParcelCard[] smallParcelCard = [];

    private List<ParcelInfo> showMoreRewardList = [];

    protected override void OnCreate() => totalRewardPopupBtn.onClick.Add(() =>
        UIManager.Instance.OpenAsync<UIPopup_Sweep_ResultItemAll>(popup =>
            popup.SetData(ScreenLooks.Localize("UI_Show_Reward_Detail"), showMoreRewardList)));

    public void SetHistoryData(EventContentCardInfo card, List<ParcelInfo> rewardHistory)
    {
        // Sorted by type and then by id, in a new list, so the stored history keeps its order.
        var rewards = rewardHistory.OrderBy(static parcel => parcel.Key.Type).ThenBy(static parcel => parcel.Key.Id).ToList();
        Show(card, rewards, rewards);
    }

    /// <summary>Without amounts: they differ from card to card.</summary>
    public void SetTotalRewardData(EventContentCardInfo card)
    {
        DataManager.Need<EventContentData>().TryGetCardShopExcelByCardGruopId(card.CardId, out var rows);
        // A thing that several rows can give appears once in the full list. The item itself shows
        // the card's main rewards, so the two lists may differ.
        Show(card, card.MainRewardParcelInfos, [.. rows.SelectMany(static row => row.RewardParcelInfos).DistinctBy(static parcel => parcel.Key)
            .Select(static parcel => new ParcelInfo(parcel.Key, 0))]);
    }

    private void Show(EventContentCardInfo card, List<ParcelInfo> shown, List<ParcelInfo> all)
    {
        cardName.Text = card.CardName;
        UIService.SetUITexture(cardImage, card.IconPath, "");
        for (var i = 0; i < smallParcelCard.Length; i++)
        {
            smallParcelCard[i].SceneObject.SetActive(i < shown.Count);
            if (i < shown.Count)
                smallParcelCard[i].Init(shown[i], RewardTag.Default);
        }
        showMoreRewardList = all;
        // Offered when the full list holds more than is on view. With 4 small cards, 5 rewards of
        // which all are meant to be shown give 5 > 4, and 6 rewards with 2 main ones give 6 > 2; 3
        // out of 3 need no button.
        totalRewardPopupBtn.SceneObject.SetActive(all.Count > Math.Min(shown.Count, smallParcelCard.Length));
    }
}
