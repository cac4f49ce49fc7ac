/*
 * Lists friends and requests, searches for other players, and sends the tasks that add, accept or
 * remove them. Choosing a tab switches the search panel and hands the tab to the list, whose rows
 * pick their buttons by that tab and by the shared FriendInfoObject. The search panel sends its
 * own requests and reports each one to the parent screen, which then disables the search buttons
 * for a second. Rows and panel only send tasks and do not change the friend lists themselves.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

public sealed class UIFriendsTabContoller : TabController<FriendTab>;

public sealed class UIFriendsSearchLevelTabController : TabController<FriendSearchLevelOption>;

/// <summary>Friends, requests in both directions, and the search for others.</summary>
public sealed class UIFriendsManagement : UIBase
{
    [Bind] public UIFriendsTabContoller FriendTabController = null!;
    [Bind] public UIFriendsListScrollView FriendList = null!;
    [Bind(Optional = true)] public ZorvToggle? AutoAcceptFriendReq;
    [Bind] public UIFriendsListSearchTab searchTab = null!;

    private Routine? searchPause;

    private static FriendInfoObject Friends => ZorvAccount.Instance.FriendInfoObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        FriendTabController.OnChanged += OnTabChanged;
        if (AutoAcceptFriendReq != null)
        {
            AutoAcceptFriendReq.Initialize();
            AutoAcceptFriendReq.OnChanged += OnAutoChanged;
        }
        this.Hear<FriendGetIdCardResponseMessage>(_ => ShowAutoAccept());
    }

    /// <summary>Without an answer the lists show what is known.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return NetworkTaskManager.CoAsk<FriendListNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // isBack is not looked at, so coming back from another screen also lands on the friends
        // tab.
        FriendTabController.SetTab(FriendTab.MyFriend);
        ShowAutoAccept();
        // An earlier visit may have left the buttons disabled in the middle of a pause, so they
        // are enabled here.
        searchTab.SetRefreshable(true);
    }

    public override void OnAndroidBackButton()
    {
        // With the filter open, the key closes only the filter and the screen stays.
        if (searchTab.filterPopup.ActiveInHierarchy)
            searchTab.filterPopup.SetActive(false);
        else
            base.OnAndroidBackButton();
    }

    private void ShowAutoAccept()
    {
        if (AutoAcceptFriendReq != null)
            AutoAcceptFriendReq.Value = Friends.IsAutoAcceptOn;
    }

    private void OnAutoChanged(ZorvToggle toggle, bool on)
    {
        // ShowAutoAccept also writes to this toggle. A change that only repeats the stored value
        // sends nothing, so showing the state cannot turn into a request. Nothing is sent either
        // while the card is marked as needing a sync.
        if (on == Friends.IsAutoAcceptOn || Friends.NeedToSyncMyCard)
            return;
        // The task carries the whole card and not just this flag, so the edit is made on a clone
        // that keeps the other fields as they are.
        var card = Friends.MyIdCardClone;
        card.AutoAcceptFriendRequest = on;
        NetworkTaskManager.Send(new FriendSetIdCardNetworkTask { CardDB = card });
    }

    public void OnTabChanged(bool on, FriendTab tab)
    {
        // The tab being left reports with on set to false, and only the tab being entered may
        // change the view.
        if (!on)
            return;
        // Activating the panel runs its OnEnable, which sends a search when no results are held.
        searchTab.SceneObject.SetActive(tab == FriendTab.Search);
        FriendList.Tab = tab;
    }

    /// <summary>At most one search a second.</summary>
    public void OnSendSearchRequest()
    {
        // An earlier pause has to be stopped, or it would enable the buttons too soon. After a
        // search at 0 s and one by a new filter at 0.6 s, they come back at 1.6 s and not at 1.0
        // s.
        StopRoutine(searchPause);
        searchPause = StartRoutine(CoPause());
    }

    private IEnumerator CoPause()
    {
        searchTab.SetRefreshable(false);
        yield return new WaitRealSeconds(1);
        searchTab.SetRefreshable(true);
    }

    public override void OnBack()
    {
        // ClosePopup closes the filter as part of the test, so one step back closes either the
        // filter or the screen, not both.
        if (!searchTab.ClosePopup())
            base.OnBack();
    }

    public override void OnClosed()
    {
        // With the results emptied, the next visit to the search tab counts 0 and searches anew.
        Friends.ClearSearchList();
        searchTab.OnClickCancelSearch();
        base.OnClosed();
    }

    public override void Sample()
    {
        var account = SampleAccount.Fill();
        var names = GameSetting.Language == Language.Jp ? new[] { "海辺の先生", "みなと", "朝寝坊", "紅茶派", "灯台守" }
            : ["바닷가 선생", "미나토", "늦잠꾸러기", "홍차파", "등대지기"];
        // Needs at least five students, since friends[4] is read below, and no more than five,
        // since there are five names. Levels run 42, 36, 30, 24, 18, and last visits go from today
        // to four days ago, so both forms of the date label appear.
        FriendDB[] friends = [.. account.CharacterInventory.All.Take(5).Select((student, i) => new FriendDB
        {
            AccountId = 900 + i, Nickname = names[i], Level = 42 - i * 6, FriendCount = 12 + i,
            RepresentCharacterUniqueId = student.UniqueId, LastConnectTime = ServerClock.Now.AddDays(-i),
        })];
        account.FriendInfoObject.SyncDBs(new FriendListResponse
        {
            FriendDBs = friends,
            SentRequestFriendDBs = [],
            ReceivedRequestFriendDBs = [friends[4]]
        });
    }
}

/// <summary>One person, and what can be done about her.</summary>
public sealed class UIFriendsList_Item : ScrollViewElement<FriendDB>
{
    [Bind] public Picture representativeThumbnail = null!;
    [Bind] public Label userName = null!;
    [Bind] public Label userRank = null!;
    [Bind] public Label friendCount = null!;
    [Bind] public Label lastConnect = null!;
    [Bind] public ZorvButton deleteButton = null!;
    [Bind] public ZorvButton withdrawRequestButton = null!;
    [Bind] public ZorvButton acceptRequestButton = null!;
    [Bind] public ZorvButton declineRequestButton = null!;
    [Bind] public ZorvButton sendRequestButton = null!;
    [Bind(Optional = true)] public ZorvButton? infoButton;

    private static FriendInfoObject Friends => ZorvAccount.Instance.FriendInfoObject;

    public long UserAccountId { get; private set; }

    /// <summary>
    /// Read from the list at each use, so a row follows the tab without a copy of its own. A row
    /// outside such a list counts as one of the friends tab.
    /// </summary>
    public FriendTab CurrentTab => (controller as UIFriendsListScrollView)?.Tab ?? FriendTab.MyFriend;

    protected override void OnCreate()
    {
        base.OnCreate();
        deleteButton.onClick.Add(() =>
            Ask("Popup_Friends_Check_RemoveFriend", static id => new FriendRemoveNetworkTask { TargetId = id }));
        withdrawRequestButton.onClick.Add(() =>
            Ask("Popup_Friends_Check_CancelApply", static id => new FriendWithdrawRequestNetworkTask { TargetId = id }));
        declineRequestButton.onClick.Add(() =>
            Ask("Popup_Friends_Check_RejectApply", static id => new FriendDeclineNetworkTask { TargetId = id }));
        acceptRequestButton.onClick.Add(OnClickAcceptReq);
        sendRequestButton.onClick.Add(OnClickSendReq);
        infoButton?.onClick.Add(() => NetworkTaskManager.Send(new FriendGetFriendDetailedNetworkTask { TargetId = UserAccountId }));
    }

    /// <summary>The row may show somebody else by the time that the player agrees.</summary>
    private void Ask(string key, Func<long, AbstractNetworkTask> call)
    {
        var id = UserAccountId;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", key, "BUTTON_OK", "BUTTON_CANCEL",
                () => NetworkTaskManager.Send(call(id)), null));
    }

    /// <summary>Names are written by other people.</summary>
    public override void SetData(FriendDB item)
    {
        UserAccountId = item.AccountId;
        // The path stays empty when the character table is not loaded or does not know the
        // student.
        var texture = DataManager.Get<CharacterData>() is CharacterData characters
            && characters.TryGetCharacterData(item.RepresentCharacterUniqueId, out var row) ? row.TextureDir : "";
        UIService.SetCharacterParcelTexture(representativeThumbnail, texture, false);
        // Turned off before the text is set, so tags in a nickname are shown as plain characters.
        userName.HasMarkup = false;
        userName.Text = item.Nickname ?? "";
        userRank.Text = item.Level.ToString(CultureInfo.InvariantCulture);
        friendCount.Text = item.FriendCount.ToString(CultureInfo.InvariantCulture);
        // Counts whole periods of 24 hours, not calendar days: 23 hours give 0 and read as today,
        // 36 hours give 1. A time slightly ahead of the server clock also gives less than 1 and
        // reads as today.
        var days = (int)(ServerClock.Now - item.LastConnectTime).TotalDays;
        lastConnect.Text = days < 1 ? ScreenLooks.Localize("UI_Clan_Common_ClanAccessRecord_Today")
            : ScreenLooks.Localize("UI_Clan_Common_ClanAccessRecord_Ago", days);
        SetButtons();
    }

    /// <summary>
    /// In the search tab a stranger gets only the send button, while somebody whose request is
    /// waiting gets accept and decline. In the other tabs the tab alone decides.
    /// </summary>
    public void SetButtons()
    {
        var (isFriend, isSent, isReceived) = (IsIn(FriendTab.MyFriend), IsIn(FriendTab.RequestSent), IsIn(FriendTab.RequestReceived));
        deleteButton.SceneObject.SetActive(isFriend);
        withdrawRequestButton.SceneObject.SetActive(isSent);
        acceptRequestButton.SceneObject.SetActive(isReceived);
        declineRequestButton.SceneObject.SetActive(isReceived);
        sendRequestButton.SceneObject.SetActive(CurrentTab == FriendTab.Search && !isFriend && !isSent && !isReceived);
    }

    /// <summary>
    /// &amp;&amp; binds tighter than ||: the row's own tab answers at once, and the stored lists
    /// are asked only in the search tab, where a result may already be a friend or have a request
    /// open.
    /// </summary>
    private bool IsIn(FriendTab tab) => CurrentTab == tab || CurrentTab == FriendTab.Search && Friends.IsUserInTab(tab, UserAccountId);

    public void OnClickAcceptReq()
    {
        // Checked here as well as in OnClickSendReq, because this method is also the OK action of
        // that method's popup and the count may have changed while the popup was open.
        if (Friends.IsMyFriendCountUnderMax())
            NetworkTaskManager.Send(new FriendAcceptNetworkTask { TargetId = UserAccountId });
        else
            Tell("Popup_Friends_Alert_FriendsMax_CannotAccept");
    }

    public void OnClickSendReq()
    {
        // The order decides which message is seen: a full friend list comes first, then too many
        // requests sent. When the other person has already asked, the player is offered to accept
        // that request instead of sending a second one.
        if (!Friends.IsMyFriendCountUnderMax())
            Tell("Popup_Friends_Alert_FriendsMax_CannotApply");
        else if (!Friends.IsMyFriendRequestUnderMax())
            Tell("Popup_Friends_Alert_ApplyMax");
        else if (Friends.IsUserInTab(FriendTab.RequestReceived, UserAccountId))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("Popup_Friends_Check_WaitingAccept", OnClickAcceptReq, null));
        else
            NetworkTaskManager.Send(new FriendSendRequestNetworkTask { TargetId = UserAccountId });
    }

    private static void Tell(string key) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));
}

/// <summary>Looks for others by their code or by their level.</summary>
public sealed class UIFriendsListSearchTab : Behaviour
{
    [Bind] public TextInput codeInput = null!;
    [Bind] public ZorvButton searchButton = null!;
    [Bind] public ZorvButton refreshButton = null!;
    [Bind] public ZorvButton filterButton = null!;
    [Bind] public Label filterLabel = null!;
    [Bind] public SceneObject filterPopup = null!;
    [Bind] public UIFriendsSearchLevelTabController levelTabs = null!;
    [Bind] public ZorvButton filterConfirmButton = null!;

    /// <summary>
    /// The filter last confirmed. The tabs in the popup can differ from it until the confirm button
    /// is pressed, and opening the popup sets them back to it.
    /// </summary>
    private FriendSearchLevelOption filterOption = FriendSearchLevelOption.Recommend;
    private UIFriendsManagement? managementUI;

    protected override void OnCreate()
    {
        managementUI = GetComponentInParent<UIFriendsManagement>();
        searchButton.onClick.Add(OnClickRefresh);
        refreshButton.onClick.Add(() =>
        {
            // The code has to be cleared first, since OnClickRefresh would otherwise search for it
            // again. The search button skips this step and so uses what was typed.
            OnClickCancelSearch();
            OnClickRefresh();
        });
        filterButton.onClick.Add(() =>
        {
            filterPopup.SetActive(true);
            // Done at each opening because the ranges are worked out from the player's level,
            // which can have risen since the last time.
            HideUnreachable();
            levelTabs.SetTab(filterOption);
        });
        filterConfirmButton.onClick.Add(() =>
        {
            filterPopup.SetActive(false);
            OnChangeFilter(levelTabs.Current);
        });
        filterPopup.SetActive(false);
    }

    /// <summary>No friend has a level above the highest.</summary>
    private void HideUnreachable()
    {
        foreach (var option in levelTabs.Keys)
        {
            FriendSearchService.ConvertSearchLevelOption(option, ZorvAccount.Instance.AccountInfo.Level, out var from, out _);
            // Recommend stays visible whatever its range. The other options go by the lower end of
            // theirs.
            levelTabs[option].SceneObject.SetActive(option == FriendSearchLevelOption.Recommend
                || from < ConstData.CommonData.AccountMaxLevel);
        }
    }

    protected override void OnEnable()
    {
        SetFilterLabel();
        // Nothing is sent without a session. Results already held are kept when the player
        // switches tabs, while a search that found nobody is repeated on the next enable.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null
            && ZorvAccount.Instance.FriendInfoObject.GetFriendCount(FriendTab.Search) == 0)
            OnClickRefresh();
    }

    public void SetRefreshable(bool on)
    {
        refreshButton.isColliderEnabled = on;
        searchButton.isColliderEnabled = on;
    }

    private void SetFilterLabel() => filterLabel.Text = ScreenLooks.Localize($"UI_FriendSearchLevelOption_{filterOption}");

    public void OnChangeFilter(FriendSearchLevelOption option)
    {
        filterOption = option;
        SetFilterLabel();
        // A search by code ignores the filter, so the code is dropped to let the new filter take
        // effect.
        OnClickCancelSearch();
        OnClickRefresh();
    }

    public void OnClickCancelSearch() => codeInput.Value = "";

    /// <summary>True when there was one to close.</summary>
    public bool ClosePopup()
    {
        // Read before the popup is switched off, as it would be false afterwards. Inside a hidden
        // search tab the popup counts as not open, though it is still switched off.
        var wasOpen = filterPopup.ActiveInHierarchy;
        filterPopup.SetActive(false);
        return wasOpen;
    }

    public void OnClickRefresh()
    {
        // Spaces around the code are cut, so " AB12 " searches for "AB12" and an input of only
        // spaces searches by the filter. With a code the option sent is Recommend, whatever filter
        // is chosen.
        var code = codeInput.Value.Trim();
        NetworkTaskManager.Send(code == "" ? new FriendSearchNetworkTask { TargetOption = filterOption }
            : new FriendSearchNetworkTask { TargetCode = code, TargetOption = FriendSearchLevelOption.Recommend });
        if (managementUI != null)
            managementUI.OnSendSearchRequest();
    }
}
