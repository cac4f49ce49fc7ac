/*
 * Shows the announcements that are valid now in two main tabs, with a caption for each and its
 * page in a web view. Initialized stores the tab and the callback, CoOpenAnimation downloads the
 * data, and SelectMainTab leads to OnChandedTab, which filters and sorts the list and has
 * CoShowTabs fill the captions. SelectSubTab then loads a page, for the first caption as for a
 * clicked one. The toggle writes the lobby's once-a-day notice record.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What the operator announces: a list of notices and one of events, each with its page.</summary>
public sealed class UINotice : UIBase
{
    private const int Notices = 0;

    [Bind] public ZorvButton closebutton = null!;
    [Bind(Optional = true)] public UIPopupWebView? webViewPopup;
    [Bind(Optional = true)] public SceneObject? emptyMarkerObject;
    [Bind(Optional = true)] public Label? emptyMarkerLabel;
    [Bind(Optional = true)] public IntTabController? mainTabController;
    [Bind] public ScrollView scrollView = null!;
    [Bind(Optional = true)] public Grid? subTabGrid;
    [Bind(Optional = true)] public ZorvToggle? NotSeeingTodayToggle;

    /// <summary>
    /// Captions are kept and used again: a change of tab hides them, and new ones are made only
    /// when there are too few. After 5 notices, a list of 3 fills the first three and leaves two
    /// hidden.
    /// </summary>
    private readonly List<UINoticeTab> subTabList = [];
    private int tabIndex;
    private Action? onClosedAction;
    private Routine? filling;
    private ManagementData? sample;

    /// <summary>What the screen writes into its toggle is no wish of the player's.</summary>
    private bool isFilled;

    /// <summary>
    /// Sample data goes before downloaded data, and while it is set the download and the saved
    /// toggle state are skipped.
    /// </summary>
    private ManagementData? Document => sample ?? ManagementDataRepository.Instance.Data;

    protected override void OnCreate()
    {
        base.OnCreate();
        closebutton.onClick.Add(OnClickClose);
        if (mainTabController != null)
            mainTabController.OnChanged += OnChandedTab;
        if (NotSeeingTodayToggle != null)
            NotSeeingTodayToggle.OnChanged += (_, on) => OnChanged(on);
    }

    /// <summary>Only notices that come by themselves can be switched off for the day.</summary>
    public void Initialized(bool isAutoShowPopup, int selectedTab, Action? endAction)
    {
        tabIndex = selectedTab;
        onClosedAction = endAction;
        if (NotSeeingTodayToggle != null)
            NotSeeingTodayToggle.SceneObject.SetActive(isAutoShowPopup);
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        // Has to finish before a tab is selected, because OnChandedTab reads Document at once.
        if (!close && sample == null)
            yield return ManagementDataRepository.Instance.DownloadManagementData(null);
        // On the way back from another screen the tab and page that were open stay as they are.
        if (!close && !isBack)
            SelectMainTab();
        yield return base.CoOpenAnimation(close, endAction, isBack);
    }

    private void SelectMainTab()
    {
        isFilled = false;
        // Ticked when the notice has already been switched off today. isFilled is false around
        // this line, so that OnChanged doesn't take it for a click and save it.
        if (NotSeeingTodayToggle != null && sample == null)
            NotSeeingTodayToggle.Value = !UILobbyService.CanOpenNotice();
        isFilled = true;
        // With a tab controller the list is filled through its OnChanged event; without one the
        // handler is called directly.
        if (mainTabController != null)
            mainTabController.SetTab(tabIndex);
        else
            OnChandedTab(true, tabIndex);
    }

    public void OnChandedTab(bool on, int key)
    {
        // The handler also hears of tabs being switched off, and those need no work.
        if (!on)
            return;
        // An earlier fill may still wait for its template; if it went on, it would write its
        // notices into the same captions.
        StopRoutine(filling);
        foreach (var tab in subTabList)
            tab.SceneObject.SetActive(false);
        // Any key but 0 means events. A missing document or list counts as empty.
        var list = ((key == Notices ? Document?.Notices : Document?.Events) ?? [])
            .Where(static notice => UIService.IsRemainExpirationTime(notice.StartDate, notice.EndDate)).ToList();
        NoticeSortingService.Sort(SortingOrder.Descending, ref list);
        if (emptyMarkerObject != null)
            emptyMarkerObject.SetActive(list.Count == 0);
        // CoShowTabs selects the first caption, so it may only start with a list that isn't empty.
        if (list.Count > 0)
        {
            filling = StartRoutine(CoShowTabs(list));
            return;
        }
        if (webViewPopup != null)
            webViewPopup.Hide();
        if (emptyMarkerLabel != null)
            emptyMarkerLabel.Text = ScreenLooks.Localize(key == Notices ? "Empty_Notice" : "Empty_Event");
    }

    private IEnumerator CoShowTabs(List<ManagementNoticeData> list)
    {
        if (subTabGrid == null)
            yield break;
        var load = new Answer<UINoticeTab?>(static done => ResourceService.LoadAsync("ui/uinoticetab", done));
        yield return load;
        var template = load.Value;
        for (var i = 0; i < list.Count; i++)
        {
            // The template is needed only when the kept captions run out, so its absence matters
            // only here. The index can equal the count but not pass it, since each round adds the
            // caption it lacks.
            if (i == subTabList.Count && template == null)
            {
                Log.Error("Can Not Found UINoticeTab Prefab");
                yield break;
            }
            if (i == subTabList.Count)
                subTabList.Add(SceneObject.Instantiate(template!, subTabGrid.Transform));
            subTabList[i].SetData(this, list[i].Url ?? "", list[i].Title ?? "");
            subTabList[i].SceneObject.SetActive(true);
        }
        subTabGrid.Reposition();
        SelectSubTab(subTabList[0]);
        scrollView.ResetPosition();
    }

    public void SelectSubTab(UINoticeTab tab)
    {
        foreach (var other in subTabList)
            other.SetSelectTab(other == tab);
        if (webViewPopup != null)
            webViewPopup.OnLoadWebview(tab.Url, false);
    }

    private void OnChanged(bool on)
    {
        // Drops changes that the screen makes itself; only those made after SelectMainTab has set
        // the toggle are saved.
        if (!isFilled)
            return;
        var record = UILobbyService.NoticeRecord;
        if (on)
            record.Set();
        else
            record.Remove();
        record.Save();
    }

    /// <summary>
    /// The callback is emptied before it is called, so a second press can't run it again. OnClosed
    /// doesn't call it, so it runs only when the screen is left by this button or by back.
    /// </summary>
    public void OnClickClose()
    {
        UIManager.Instance.Close(this);
        var action = onClosedAction;
        onClosedAction = null;
        action?.Invoke();
    }

    public override void OnBack() => OnClickClose();

    public override void OnClosed()
    {
        // Hiding also stops a page that is still loading and frees its pictures.
        if (webViewPopup != null)
            webViewPopup.Hide();
        base.OnClosed();
    }

    public override void Sample()
    {
        var now = ServerClock.Now;
        var titles = GameSetting.Language == Language.Jp ? new[] { "ようこそ、先生", "記念クーポンのお知らせ", "ショップの新しい品物" }
            : ["어서 오세요, 선생님", "축하 쿠폰이 도착했어요", "상점에 새 물건이 들어왔어요"];
        // The dates run from yesterday to tomorrow, so the samples pass the filter on expiry, and
        // DisplayOrder falls 9, 8, 7 in the order of the titles.
        sample = new ManagementData
        {
            Notices = [.. titles.Select((title, i) =>
            new ManagementNoticeData { Id = i, Title = title, Url = "welcome.html", StartDate = now.AddDays(-1), EndDate = now.AddDays(1),
                DisplayOrder = 9u - (uint)i })]
        };
        Initialized(true, 0, null);
    }
}

/// <summary>The caption of one page.</summary>
public sealed class UINoticeTab : Behaviour
{
    [Bind] public ZorvButton TabButton = null!;
    [Bind] public SceneObject Select = null!;
    [Bind] public Label NoticeLabel = null!;

    private UINotice? notice;

    public string Url { get; private set; } = "";

    protected override void OnCreate() => TabButton.onClick.Add(OnClickTab);

    public void SetData(UINotice owner, string url, string name)
    {
        notice = owner;
        Url = url;
        // Set before the text, so that signs in a title are shown as written and not read as
        // markup.
        NoticeLabel.HasMarkup = false;
        NoticeLabel.Text = name;
    }

    public void SetSelectTab(bool selected)
    {
        Select.SetActive(selected);
        NoticeLabel.Color = Styles.ParseColor(selected ? "white" : "navy");
    }

    public void OnClickTab()
    {
        // The owner marks the captions, since one can only be selected by deselecting the others.
        if (notice != null)
            notice.SelectSubTab(this);
    }
}
