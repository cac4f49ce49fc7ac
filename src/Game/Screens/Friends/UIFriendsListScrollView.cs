/*
 * Shows the friends, requests or search results of one tab, with sorting, counts and a mark for an
 * empty list. Setting Tab loads the list through SetList, which takes the saved sorting and passes
 * it to Sort, where the items are replaced. Server messages then keep it current: a search result
 * reloads it, and a friend update removes or redraws a row. Parts bound as optional may be
 * missing, so each use checks for null.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>One list of people, as its tab asks for it.</summary>
public sealed class UIFriendsListScrollView : ScrollViewController<FriendDB>
{
    [Bind(Optional = true)] public SceneObject? NoListDisplay;
    [Bind(Optional = true)] public Label? MyFriendCount;
    [Bind(Optional = true)] public Label? SentReqCount;
    [Bind(Optional = true)] public Label? ReceivedReqCount;
    [Bind(Optional = true)] public SceneObject? ReceivedReqNoti;
    [Bind(Optional = true)] public SceneObject? sortBar;
    [Bind(Optional = true)] public ZorvButton? sortButton;
    [Bind(Optional = true)] public ZorvButton? orderButton;
    [Bind(Optional = true)] public Label? sortLabel;
    [Bind(Optional = true)] public Sprite? orderIcon;

    private FriendTab tab;

    private static FriendInfoObject Friends => ZorvAccount.Instance.FriendInfoObject;

    public FriendSortingRule SortingRule { get; private set; }

    public SortingOrder SortingOrder { get; private set; } = SortingOrder.Descending;

    public FriendTab Tab
    {
        get => tab;
        // Reloads even if the tab is the same as before. The sort bar is hidden for search
        // results, which aren't sorted.
        set
        {
            tab = value;
            if (sortBar != null)
                sortBar.SetActive(tab != FriendTab.Search);
            SetList();
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        sortButton?.onClick.Add(OnClickSort);
        // Flips the order and keeps the rule.
        orderButton?.onClick.Add(() =>
            Sort(SortingRule, SortingOrder == SortingOrder.Ascending ? SortingOrder.Descending : SortingOrder.Ascending));
        this.Hear<FriendDBsSyncNetworkResponseMessage>(HandleFriendDBsSyncNetworkResponseMessage);
        // After a failed search the list stays as it was.
        this.Hear<FriendSearchNetworkResponseMessage>(message =>
        {
            if (message.Error == WebAPIErrorCode.None)
                SetList();
        });
    }

    public void SetList()
    {
        var saved = UILobbyService.Record<FriendSortingSaveData>();
        Sort(saved.SortingRule, saved.SortingOrder);
        ResetScroll();
        SetCounts();
    }

    /// <summary>What the search found keeps the server's order.</summary>
    public void Sort(FriendSortingRule rule, SortingOrder order)
    {
        // Saved on each call, because SetList reads the sorting back from there; a choice that
        // wasn't saved would be lost at the next reload.
        ClientSaveDataRepository.Instance.Save(new FriendSortingSaveData { SortingRule = rule, SortingOrder = order });
        SortingRule = rule;
        SortingOrder = order;
        // Sorts a copy, so the account's own list keeps its order. A tab without a list counts as
        // empty.
        List<FriendDB> list = [.. Friends.GetFriendDBs(tab) ?? []];
        if (tab != FriendTab.Search)
            FriendSortingService.Sort(rule, order, ref list);
        ClearItems();
        AddItems(list);
        ShowEmpty();
        if (sortLabel != null)
            sortLabel.Text = ScreenLooks.Localize($"UI_Sort_{rule}");
        if (orderIcon != null)
            orderIcon.SpriteName = order == SortingOrder.Ascending ? "Glyph_Up" : "Glyph_Down";
    }

    private void ShowEmpty()
    {
        if (NoListDisplay != null)
            NoListDisplay.SetActive(Count == 0);
    }

    public void SetCounts()
    {
        // The limits come from ConstData. Until that is loaded, the counts and the mark for
        // received requests stay as they are.
        if (!DataManager.Has<ConstData>())
            return;
        var most = ConstData.CommonData;
        Show(MyFriendCount, FriendTab.MyFriend, most.MaxFriendsCount);
        Show(SentReqCount, FriendTab.RequestSent, most.MaxFriendsRequest);
        Show(ReceivedReqCount, FriendTab.RequestReceived, most.FriendsMaxApplicant);
        if (ReceivedReqNoti != null)
            ReceivedReqNoti.SetActive(RedDotService.ShowFriendReqReceivedDot());

        // Writes the count against its limit, such as 12/30, in the same format whatever the
        // device's culture.
        static void Show(Label? label, FriendTab tab, long most)
        {
            if (label != null)
                label.Text = string.Create(CultureInfo.InvariantCulture, $"{Friends.GetFriendCount(tab)}/{most}");
        }
    }

    /// <summary>
    /// The popup changes only the rule; the order is the one in force when the player confirms.
    /// </summary>
    private void OnClickSort() =>
        UIManager.Instance.OpenAsync<UIPopup_SortFriend>(popup => popup.Initialize(SortingRule, rule => Sort(rule, SortingOrder)));

    private void HandleFriendDBsSyncNetworkResponseMessage(FriendDBsSyncNetworkResponseMessage message)
    {
        if (message.Error != WebAPIErrorCode.None)
            return;
        // In the search tab the person stays and the row is only redrawn. In the other tabs the
        // row with that account id is removed, if there is one, without a reload, so sorting and
        // scroll position aren't reset.
        if (tab == FriendTab.Search)
            Refresh();
        else if (Items.Find(friend => friend.AccountId == message.TargetAccountId) is FriendDB gone)
            RemoveItem(gone);
        // Removing the last row leaves an empty list, so the mark is checked again.
        ShowEmpty();
        SetCounts();
    }
}
