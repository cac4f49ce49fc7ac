/*
 * Shows a group of pages, each with a template, a text and a mark for new ones. Initialize takes
 * the list and starts loading the templates without waiting, OnOpened sets up the buttons and
 * indicator and shows the current page, and Turn moves on from there. Pages may arrive before or
 * after that, so Take shows a page itself if it is the current one. The array of pages also marks
 * which loading is valid: Clear and Initialize replace it, and a page that arrives for an older
 * array is destroyed.
 */
namespace Zorv.Ui;

/// <summary>Explains something in a few pages to leaf through.</summary>
public sealed class UIInformationPopup : UIBase
{
    private const string PageFolder = "UI/UIInformation/";

    [Bind] public ZorvButton prevButton = null!, nextButton = null!;
    [Bind] public SceneObject newMark = null!;
    [Bind] public SceneObject pageParent = null!;
    [Bind] public Label labelInfo = null!;
    [Bind] public UILobbyBannerIndicator bannerIndicator = null!;

    private List<(string PageName, string TextKey, bool IsNew)> pageInfos = [];
    /// <summary>
    /// Initialize gives it one place for each entry of pageInfos, at the same index. A place is
    /// null until its page arrives, and stays so if loading fails.
    /// </summary>
    private InformationPage?[] informationPages = [];
    private int currentPageIndex;

    protected override void OnCreate()
    {
        base.OnCreate();
        prevButton.onClick.Add(OnClickPrev);
        nextButton.onClick.Add(OnClickNext);
    }

    /// <summary>All pages of a group of the table.</summary>
    public void Initialize(long groupId) =>
        Initialize(DataManager.Get<InformationData>()?.GetPageExcel(groupId)
            .ConvertAll(static row => (row.PageName, row.LocalizeCodeId, false)) ?? [], 0);

    public void Initialize(List<(string PageName, string TextKey, bool IsNew)> pageInfos, int startIndex)
    {
        Clear();
        this.pageInfos = pageInfos;
        // Brings the start within the list: with 3 pages a start of 5 becomes 2, and an empty list
        // gives 0.
        currentPageIndex = Math.Clamp(startIndex, 0, Math.Max(0, pageInfos.Count - 1));
        // The callbacks below hold on to this local array, so Take can tell whether it is still
        // the current one.
        var pages = informationPages = new InformationPage?[pageInfos.Count];
        for (var i = 0; i < pages.Length; i++)
        {
            // A copy for the callback: the loop's own variable is shared and would have run on by
            // the time a page arrives.
            var place = i;
            // Pages aren't waited for: one that can't be loaded leaves its text.
            Utility.InstanceWithLoadAsync<InformationPage>(PageFolder + pageInfos[i].PageName, pageParent.Transform,
                page => Take(pages, place, page));
        }
    }

    private void Take(InformationPage?[] pages, int place, InformationPage? page)
    {
        if (page == null)
            return;
        // Compares the arrays themselves, not what they hold. The popup was closed or filled anew
        // meanwhile, so no one else would destroy this page.
        if (pages != informationPages)
        {
            Destroy(page.SceneObject);
            return;
        }
        pages[place] = page;
        page.Initialize();
        page.SceneObject.SetActive(place == currentPageIndex);
    }

    /// <summary>
    /// The indicator must know the number of pages before SetPage sets its toggle.
    /// </summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Utility.SetActive(prevButton, pageInfos.Count > 1);
        Utility.SetActive(nextButton, pageInfos.Count > 1);
        bannerIndicator.Initialize(pageInfos.Count);
        SetPage(currentPageIndex);
    }

    /// <summary>
    /// All pages go off first, so at most one shows. With an empty list, index 0 isn't there: text
    /// and mark are cleared and nothing is shown. A page still loading shows its text alone until
    /// Take turns it on.
    /// </summary>
    private void SetPage(int index)
    {
        currentPageIndex = index;
        foreach (var page in informationPages)
            Utility.SetActive(page, false);
        var isThere = index < pageInfos.Count;
        newMark.SetActive(isThere && pageInfos[index].IsNew);
        labelInfo.Text = isThere ? ScreenLooks.Localize(pageInfos[index].TextKey) : "";
        bannerIndicator.SetToggle(index);
        if (isThere && informationPages[index] is InformationPage shown && shown != null)
        {
            shown.SceneObject.SetActive(true);
            shown.ScrollResetPosition();
        }
    }

    public void OnClickNext() => Turn(1);

    public void OnClickPrev() => Turn(-1);

    private void Turn(int way)
    {
        // Goes round at both ends. Adding the count keeps the sum from going below zero: from page
        // 0 of 3 a step back gives (0 - 1 + 3) % 3 = 2, and from 2 a step on gives 0.
        if (pageInfos.Count > 0)
            SetPage((currentPageIndex + way + pageInfos.Count) % pageInfos.Count);
    }

    public override void Swipe(SwipeDir swipe)
    {
        if (swipe == SwipeDir.Left)
            OnClickNext();
        else if (swipe == SwipeDir.Right)
            OnClickPrev();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        Clear();
    }

    /// <summary>
    /// Pages still loading aren't in the array yet; putting a new array in its place is what makes
    /// Take destroy them later.
    /// </summary>
    private void Clear()
    {
        foreach (var page in informationPages)
            if (page != null)
                Destroy(page.SceneObject);
        informationPages = [];
    }

    public override void Sample() => Initialize(1);
}

/// <summary>A page is drawn by its own template. One whose picture holds text has a picture for each language.</summary>
public sealed class InformationPage : Behaviour
{
    [Bind(Optional = true)] public Picture? imageTexture;
    [Bind(Optional = true)] public ScrollView? scrollView;
    public string imageTexturePath = "";

    /// <summary>
    /// Does nothing without a picture or a path, so the template keeps what it was drawn with. The
    /// path gets the language's name in lower case behind it.
    /// </summary>
    public void Initialize()
    {
        if (imageTexture != null && imageTexturePath != "")
            UIService.SetUITexture(imageTexture, $"{imageTexturePath}_{GameSetting.Language.ToString().ToLowerInvariant()}",
                imageTexturePath + "_ERROR");
    }

    public void ScrollResetPosition()
    {
        if (scrollView != null)
            scrollView.ResetPosition();
    }
}

/// <summary>On a button that explains its screen.</summary>
public sealed class InformationGroupOpen : Behaviour, ITouchHandler
{
    public long groupID;

    public long GroupId => groupID;

    public void SetGroupId(long id) => groupID = id;

    /// <summary>
    /// The id is read when the callback runs, so a SetGroupId before then still counts.
    /// </summary>
    public void OnClick() => UIManager.Instance.OpenAsync<UIInformationPopup>(popup => popup.Initialize(groupID));
}
