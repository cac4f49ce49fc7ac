/*
 * Lets a player without a club look through clubs, search by name or number, join one or found her
 * own. UIClanSearchList holds the search text, search option and join option, and the three popups
 * hand their results back to it: search and filter through a callback given on opening, creation
 * through a response message. Each search goes out as a ClanSearchNetworkTask, and its answer
 * returns as a ClanSearchListResponseMessage that refills the scroll list. ClanScrollElement draws
 * one club per row and asks for its member list when visited.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// The numbers are the tab indexes of ClanSearchPopup, which casts its current tab straight to this
/// type, so tab 0 must be the name and tab 1 the number.
/// </summary>
public enum ClanSearchOption
{
    Name = 0,
    Id = 1,
}

/// <summary>
/// The values are bits, so the ticks of the filter popup can be joined with OR: Free 1 and
/// Permission 2 together give 3, which is All, and no tick gives None.
/// </summary>
[Flags]
public enum ClanJoinFilter
{
    None = 0,
    Free = 1,
    Permission = 2,
    All = 3,
}

/// <summary>Clubs for a player that has none: to look at, to join, or to found one of her own.</summary>
public sealed class UIClanSearchList : UIBase
{
    [Bind]
    public ZorvButton clanCreateButton = null!, autoJoinButton = null!, clanSearchButton = null!, clanSearchResultButton = null!,
        clanCancelButton = null!, clanSearchFilterButton = null!, clanListRefreshButton = null!;
    [Bind] public Label clanSearchResultText = null!;
    [Bind] public SceneObject filterOn = null!, filterOff = null!, nothingFound = null!;
    [Bind] public ClanSearchPopup clanSearchPopup = null!;
    [Bind] public ClanFilterPopup clanFilterPopup = null!;
    [Bind] public ClanCreatePopup clanCreatePopup = null!;
    [Bind] public ClanScrollController controller = null!;

    /// <summary>
    /// Text of the last search, kept so that a refresh can send it again and the popup can open
    /// with it filled in.
    /// </summary>
    private string searchStr = "";
    private ClanSearchOption searchOption;
    /// <summary>
    /// What the next request sends. It is kept apart from JoinFilter because JoinFilter can be
    /// None, which has no counterpart here.
    /// </summary>
    private ClanJoinOption joinOption = ClanJoinOption.All;

    public ClanJoinFilter JoinFilter { get; private set; } = ClanJoinFilter.All;

    protected override void OnCreate()
    {
        base.OnCreate();
        clanCreateButton.onClick.Add(clanCreatePopup.ClanCreatePopupOpen);
        autoJoinButton.onClick.Add(static () =>
        {
            if (!ClanPopups.IsCoolingOff())
                ClanPopups.Clan.RequestClanAutoJoin();
        });
        // Only one of these two buttons shows at a time, as ShowSearch decides: this one opens an
        // empty popup, the next one opens it with the text of the running search.
        clanSearchButton.onClick.Add(() => clanSearchPopup.OpenClanSearchPopup(OnSerach, ""));
        clanSearchResultButton.onClick.Add(() => clanSearchPopup.OpenClanSearchPopup(OnSerach, searchStr));
        // Clears the shown text only. The clubs on screen stay until another request is answered.
        clanCancelButton.onClick.Add(() => ShowSearch(""));
        clanSearchFilterButton.onClick.Add(() =>
        {
            // The popup starts with everything ticked each time. The join option for the next
            // request changes only once the popup calls back.
            JoinFilter = ClanJoinFilter.All;
            clanFilterPopup.OpenClanFilterPopup(JoinFilter, OnFilterChanged);
        });
        clanListRefreshButton.onClick.Add(RequestClanSearch);
        ShowSearch("");
        this.Hear<ClanSearchListResponseMessage>(message => SetSearchClanList(message.ClanDBs));
    }

    /// <summary>
    /// Closes the lobby, since this list takes its place, and puts the filter back to All before
    /// showing the given clubs. A null list counts as no clubs.
    /// </summary>
    public void Initialize(List<ClanDB>? clans)
    {
        UIManager.Instance.Close<UIClanLobby>();
        OnFilterChanged(ClanJoinFilter.All);
        SetSearchClanList(clans);
    }

    private void SetSearchClanList(List<ClanDB>? clans)
    {
        // Without clearing first, the clubs of each new answer would pile up below the old ones.
        controller.ClearItems();
        controller.AddItems((clans ?? []).Select(static clan => new ClanObject(clan)));
        controller.ResetScroll();
        // The pattern fails for null as well as for an empty list, so both show the notice.
        nothingFound.SetActive(clans is not { Count: > 0 });
    }

    /// <summary>
    /// Fills either the code or the name and leaves the other null, so the search option decides
    /// how the same text is read.
    /// </summary>
    private void RequestClanSearch() => NetworkTaskManager.Send(new ClanSearchNetworkTask
    {
        ClanSearchUniqueCode = searchOption == ClanSearchOption.Id ? searchStr : null,
        ClanSearchName = searchOption == ClanSearchOption.Id ? null : searchStr,
        ClanSearchJoinOption = joinOption,
    });

    private void ShowSearch(string text)
    {
        searchStr = text;
        ClanPopups.ShowWritten(clanSearchResultText, text);
        clanSearchButton.SceneObject.SetActive(text.Length == 0);
        clanSearchResultButton.SceneObject.SetActive(text.Length > 0);
    }

    /// <summary>The filter holds for one search.</summary>
    public void OnSerach(string text, ClanSearchOption option)
    {
        ShowSearch(text);
        searchOption = option;
        // The request must go out before the filter is reset. The task takes its join option here,
        // so resetting first would send every search with All.
        RequestClanSearch();
        OnFilterChanged(ClanJoinFilter.All);
    }

    /// <summary>For the next search. Nothing ticked leaves that as it was.</summary>
    public void OnFilterChanged(ClanJoinFilter filter)
    {
        JoinFilter = filter;
        // Free 1 becomes 0, Permission 2 becomes 1 and All 3 becomes 2, so ClanJoinOption has to
        // keep the same order, starting at 0. None would become -1 and is therefore skipped.
        if (filter != ClanJoinFilter.None)
            joinOption = (ClanJoinOption)((int)filter - 1);
        // The filter counts as on only when it leaves one kind of club out; All and None both show
        // it as off.
        var isNarrow = filter is ClanJoinFilter.Free or ClanJoinFilter.Permission;
        filterOn.SetActive(isNarrow);
        filterOff.SetActive(!isNarrow);
    }

    /// <summary>
    /// One press closes one popup. The screen itself handles the press only when none of the three
    /// is open.
    /// </summary>
    public override void OnAndroidBackButton()
    {
        if (clanCreatePopup.ActiveAndEnabled)
            clanCreatePopup.OnClickCancel();
        else if (clanFilterPopup.ActiveAndEnabled)
            clanFilterPopup.OnClickClose();
        else if (clanSearchPopup.ActiveAndEnabled)
            clanSearchPopup.OnClickClose();
        else
            base.OnAndroidBackButton();
    }

    public override void Sample()
    {
        var students = SampleAccount.Fill().CharacterInventory.All.ToList();
        var isJp = GameSetting.Language == Language.Jp;
        var names = isJp ? new[] { "波の散歩", "灯台の下", "Tidewalkers", "夜ふかし会" } : ["물결 산책", "등대 아래", "Tidewalkers", "밤샘 모임"];
        // Gives clubs of 8, 11, 14 and 17 members, the second of them joined by permission. The
        // remainder lets fewer than four students serve as presidents, but there must be at least
        // one.
        Initialize([.. names.Select((name, i) => new ClanDB
        {
            ClanDBId = 1 + i,
            ClanName = name,
            ClanMemberCount = 8 + i * 3,
            ClanJoinOption = i == 1 ? ClanJoinOption.Permission : ClanJoinOption.Free,
            ClanNotice = isJp ? "だれでも歓迎です。" : "누구나 환영해요.",
            ClanPresidentRepresentCharacterUniqueId = students[i % students.Count].UniqueId,
        })]);
    }
}

public sealed class ClanScrollController : ScrollViewController<ClanObject>;

public sealed class ClanScrollElement : ScrollViewElement<ClanObject>
{
    [Bind] public Picture clanThumbnail = null!;
    [Bind] public Label clanName = null!, clanMemberCount = null!, clanDBId = null!, clanJoinOption = null!, clanNotice = null!;
    [Bind] public ZorvButton clanVisitButton = null!;

    /// <summary>
    /// The visit handler is added once and reads this field at the click, so it follows whichever
    /// club SetData put into the row last.
    /// </summary>
    private ClanObject? clanObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        clanVisitButton.onClick.Add(() =>
        {
            if (clanObject != null)
                ClanInfoObject.RequestClanMemberList(clanObject.ClanDBId);
        });
    }

    public override void SetData(ClanObject item)
    {
        clanObject = item;
        ClanPopups.ShowPortrait(clanThumbnail, item.ClanPresidentRepresentCharacterUniqueId);
        ClanPopups.ShowWritten(clanName, item.ClanName);
        ClanPopups.ShowWritten(clanNotice, item.ClanNotice);
        clanDBId.Text = $"{ScreenLooks.Localize("UI_Clan_Number")} {item.ClanDBId.ToString(CultureInfo.InvariantCulture)}";
        clanMemberCount.Text = ClanPopups.MemberCount(item.ClanMemberCount);
        ClanPopups.ShowJoinOption(clanJoinOption, item.ClanJoinOption);
    }
}

/// <summary>A club's name or number to look for.</summary>
public sealed class ClanSearchPopup : Behaviour
{
    [Bind] public ZorvButton closeButton = null!, okButton = null!;
    [Bind] public TextInput searchInput = null!;
    [Bind] public IntTabController searchOptionToggle = null!;

    /// <summary>
    /// Set while the popup is open and dropped on closing, so each opening has to bring its own.
    /// </summary>
    private Action<string, ClanSearchOption>? callbackClanSearch;

    protected override void OnCreate()
    {
        closeButton.onClick.Add(OnClickClose);
        okButton.onClick.Add(OnClickOk);
        searchInput.OnSubmit.Add(OnClickOk);
    }

    public void OpenClanSearchPopup(Action<string, ClanSearchOption> callback, string text)
    {
        SceneObject.SetActive(true);
        callbackClanSearch = callback;
        searchInput.Value = text;
        // The tab chosen last time is kept between openings, unlike the text, which the caller
        // supplies.
        searchOptionToggle.SetTab(searchOptionToggle.Current);
    }

    private void OnClickOk()
    {
        // Closing drops the callback and empties the input, so both are copied first. The callback
        // then runs with the popup already closed.
        var (callback, text) = (callbackClanSearch, searchInput.Value);
        OnClickClose();
        callback?.Invoke(text, (ClanSearchOption)searchOptionToggle.Current);
    }

    public void OnClickClose()
    {
        callbackClanSearch = null;
        searchInput.Value = "";
        SceneObject.SetActive(false);
    }

    /// <summary>
    /// Switches the popup's own object off when it is disabled, so that it doesn't reappear by
    /// itself along with the screen.
    /// </summary>
    protected override void OnDisable() => SceneObject.SetActive(false);
}

public sealed class ClanJoinFilterTabController : TabController<ClanJoinFilter>
{
    /// <summary>
    /// Several ticks must be possible, because All is expressed as Free and Permission ticked
    /// together.
    /// </summary>
    public override bool IsMultiSelect => true;
}

/// <summary>Clubs that take everybody, clubs that think about it first, or both.</summary>
public sealed class ClanFilterPopup : Behaviour
{
    [Bind] public ZorvButton filterOkButton = null!, filterCancelButton = null!;
    [Bind] public ClanJoinFilterTabController joinFilterTab = null!;

    private Action<ClanJoinFilter>? onClanJoinFilter;

    protected override void OnCreate()
    {
        filterOkButton.onClick.Add(() =>
        {
            // Joins the ticked flags starting from None, so nothing ticked still calls back, with
            // None. Cancel closes without calling back.
            onClanJoinFilter?.Invoke(joinFilterTab.CurrentSelectList.Aggregate(ClanJoinFilter.None, static (all, one) => all | one));
            OnClickClose();
        });
        filterCancelButton.onClick.Add(OnClickClose);
    }

    public void OpenClanFilterPopup(ClanJoinFilter startFilter, Action<ClanJoinFilter> callback)
    {
        SceneObject.SetActive(true);
        onClanJoinFilter = callback;
        // Each tick is set from its flag: All ticks both Free and Permission, while Free alone
        // leaves Permission unticked.
        foreach (var key in joinFilterTab.Keys)
            joinFilterTab[key].Value = startFilter.HasFlag(key);
    }

    public void OnClickClose() => SceneObject.SetActive(false);

    protected override void OnDisable() => SceneObject.SetActive(false);
}

/// <summary>A club of the player's own, for gems.</summary>
public sealed class ClanCreatePopup : Behaviour
{
    [Bind] public TextInput createClanNameInput = null!;
    [Bind] public Label createClanGem = null!;
    [Bind] public ZorvButton createCancelButton = null!, createButton = null!;

    /// <summary>
    /// Price read at the last opening. The gem check uses this same number, so it agrees with the
    /// one on the label.
    /// </summary>
    private long cost;

    protected override void OnCreate()
    {
        createCancelButton.onClick.Add(OnClickCancel);
        createButton.onClick.Add(OnClickCreate);
        this.Hear<ClanCreateResponseMessage>(_ => HandleCreated());
    }

    public void ClanCreatePopupOpen()
    {
        SceneObject.SetActive(true);
        // Takes the first parcel of the price only. If the price, its parcels or the first of them
        // is missing, the cost becomes 0.
        cost = DataManager.Need<ServiceActionData>().GetParcelCost(ServiceActionType.ClanCreate)?.ParcelInfos.FirstOrDefault()?.Amount ?? 0;
        createClanGem.Text = cost.ToString(CultureInfo.InvariantCulture);
    }

    private void OnClickCreate()
    {
        // Too few gems ends the attempt with a message before the cooling-off check is reached.
        // Having exactly the cost is enough.
        if (ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem) < cost)
        {
            ClanPopups.Tell("UI_Popup_NotEnoughGem");
            return;
        }
        if (ClanPopups.IsCoolingOff())
            return;
        var task = new ClanCreateNetworkTask { ClanCreateNickName = createClanNameInput.Value, ClanCreateJoinOption = ClanJoinOption.Free };
        // On an error the popup stays open with the name emptied. Success doesn't come through
        // here but through the message heard in OnCreate.
        task.CustomWebAPIErrorAction.Add(_ =>
        {
            createClanNameInput.Value = "";
            return false;
        });
        NetworkTaskManager.Request(task);
    }

    private void HandleCreated()
    {
        // Cancelling keeps the typed name, so it has to be emptied here once the club exists.
        createClanNameInput.Value = "";
        OnClickCancel();
        ClanInfoObject.RequestClanLobby();
    }

    /// <summary>The typed name stays.</summary>
    public void OnClickCancel() => SceneObject.SetActive(false);

    protected override void OnDisable() => SceneObject.SetActive(false);
}
