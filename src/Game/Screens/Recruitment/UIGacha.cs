/*
 * Runs the recruitment screen around a list of open rows, gachaDatas, and the index of the chosen
 * one, targetIndex. Init is called before opening and picks the starting banner; OnOpened then
 * goes through RefreshUI, which rebuilds the list and redraws. Whatever changes the choice ends in
 * SetGachaTab, which starts the film, fills the tabs, moves the indicator and hands the row to
 * SetData for texts, buttons and points. The flags isRefreshBanner and isBannerRefreshDir tell the
 * next SetGachaTab whether to move the window of tabs and at which end the chosen banner goes.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// Where the player meets new students: the recruitments that are open as banners, and the one that is chosen with all there is to know of
/// it.
/// </summary>
public sealed partial class UIGacha : UIBase
{
    private const string DateForm = "yyyy/MM/dd HH:mm";

    [Bind] public UIGachaBannerTab[] bannerTabs = [];
    [Bind] public UILobbyBannerIndicator bannerIndicator = null!;
    [Bind] public ZorvButton leftButton = null!, rightButton = null!;
    [Bind] public Picture videoTexture = null!;
    [Bind] public Label periodLabel = null!, titleLabel = null!, subTitleLabel = null!, descriptionLabel = null!;
    [Bind] public SceneObject recruitPointRoot = null!;
    [Bind] public Label recruitPointNameLabel = null!, recruitPointLabel = null!;
    [Bind] public ZorvButton pickUpShopButton = null!;
    [Bind] public ZorvButton noticeRatioButton = null!, noticeStudentButton = null!, noticeSeletablePoolButton = null!;

    private List<ShopRecruitExcel> gachaDatas = [];
    private int targetIndex;
    /// <summary>
    /// With isRefreshBanner false the tabs keep their rows and only the highlight moves. A true
    /// isBannerRefreshDir puts the chosen banner in the first tab, a false one in the last.
    /// </summary>
    private bool isRefreshBanner = true, isBannerRefreshDir = true, isCompleteTutorial;
    private VideoPlayer videoPlayer = null!;
    private int videoLoopCount;
    private SpineChatDialogContainer? spineChatContainer;

    /// <summary>The points of this banner are being spent: the scene that reveals the student reads the exchange's bonuses.</summary>
    public bool IsRecruit { get; set; }

    /// <summary>The player left the exchange to look at a student, and comes back to it.</summary>
    public bool IsOpenRecruitShop { get; set; }

    /// <summary>What an exchange gave, still to be shown.</summary>
    public List<ParcelInfo>? RewardParcelInfos { get; set; }

    /// <summary>The chosen banner; an empty row while none is open.</summary>
    public ShopRecruitExcel SelectedGachaTab => targetIndex < gachaDatas.Count ? gachaDatas[targetIndex] : default;

    private static ShopData Shop => DataManager.Need<ShopData>();

    private static DateTime Now => ClientTimeWatch.Instance.CurrentTime;

    private SpineChatDialogContainer? SpineChatContainer => UIService.GetComponentInChildren(this, ref spineChatContainer);

    protected override void OnCreate()
    {
        base.OnCreate();
        leftButton.onClick.Add(OnClickLeft);
        rightButton.onClick.Add(OnClickRight);
        pickUpShopButton.onClick.Add(OnClickPickUpShopButton);
        noticeRatioButton.onClick.Add(OnClickNoticeRatioButton);
        noticeStudentButton.onClick.Add(OnClickNoticeStudentButton);
        noticeSeletablePoolButton.onClick.Add(OnClickNoticeSeletablePoolButton);
        ConnectPurchaseButtons();
        videoPlayer = GetOrAddComponent<VideoPlayer>();
        videoPlayer.Ended += _ => OnVideoPlayerLoopPointReached();
    }

    public override System.Collections.IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (SpineChatContainer is SpineChatDialogContainer container)
            yield return new Answer(container.InitSpine);
    }

    /// <summary>Called before it opens; 0 when no banner of the lobby led here.</summary>
    public void Init(int linkedLobbyBannerId)
    {
        // Has to be read before InitOpenList, which filters and orders the rows by it.
        isCompleteTutorial = TutorialTask.IsGachaTutorialCompletionCheck();
        InitOpenList();
        // Before the tutorial is done the lobby's banner is ignored and the first row of the
        // tutorial's category is taken. Afterwards an id of 0 matches no row, so FindIndex gives
        // -1 and Max turns it into the first banner.
        targetIndex = Math.Max(0,
            gachaDatas.FindIndex(row => !isCompleteTutorial ? row.CategoryType == ConstData.CommonData.TutorialShopCategoryType
                : linkedLobbyBannerId != 0 && row.LinkedRobbyBannerId == linkedLobbyBannerId));
        // The linked banner may lie outside the tabs shown so far, so the window must move to it.
        // With five banners, three tabs and the linked one at index 3, the tabs hold 3, 4 and 0.
        if (isCompleteTutorial && linkedLobbyBannerId != 0)
        {
            isRefreshBanner = true;
            isBannerRefreshDir = true;
        }
        SetGachaTab();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The last draw's screens hold pictures of ten students.
        UIManager.Instance.RemoveUI(UIManager.Instance.Get<UIGachaResult>(), true);
        UIManager.Instance.RemoveUI(UIManager.Instance.Get<UIRewardPopup>(), true);
        UIManager.Instance.RecordLogEnterUI(Name);
        if (SpineChatContainer is SpineChatDialogContainer recruiter)
            recruiter.OnOpened();
        // Comes after the old UIRewardPopup is removed above, because it may open a new one for
        // rewards that are still to be shown.
        InitGachaCeiling();
        RefreshUI();
        if (gachaDatas.Count == 0)
            TellNothingIsOpen();
    }

    public override void OnClosed()
    {
        videoPlayer.Stop();
        base.OnClosed();
    }

    public void RefreshUI()
    {
        InitOpenList();
        SetGachaTab();
    }

    public override void Refresh() => RefreshUI();

    // The list of banners.

    private void InitOpenList()
    {
        // Both are taken before the list is replaced: the choice is kept by id, since its index
        // may shift, and the old ids show whether the tabs are out of date.
        var (chosen, shown) = (SelectedGachaTab.Id, gachaDatas.ConvertAll(static row => row.Id));
        gachaDatas = FindOpen();
        // Until the tutorial is done an empty list is filled with the TutoGacha rows, so that the
        // player still has something to draw from.
        if (gachaDatas.Count == 0 && !isCompleteTutorial)
            gachaDatas = Shop.GetShopCategoryTypeList(ShopCategoryType.TutoGacha);
        // When the chosen banner has closed, FindIndex gives -1 and the choice falls back to the
        // first banner.
        targetIndex = Math.Max(0, gachaDatas.FindIndex(row => row.Id == chosen));
        // A tab must not go on showing a banner that has closed.
        if (!shown.SequenceEqual(gachaDatas.Select(static row => row.Id)))
        {
            isRefreshBanner = true;
            isBannerRefreshDir = true;
        }
        bannerIndicator.Initialize(gachaDatas.Count);
    }

    /// <summary>
    /// Filters in steps whose order matters, then sorts. OrderBy is stable and puts false before
    /// true, so rows with equal keys keep the order they had.
    /// </summary>
    private List<ShopRecruitExcel> FindOpen()
    {
        var open = UIService.GetActiveGachaList(true);
        // During the tutorial FesGacha rows are dropped and NormalGacha rows come first.
        // Afterwards it is the other way about: one open FesGacha row removes the NormalGacha
        // rows.
        if (!isCompleteTutorial)
            open = [.. open.Where(static row => row.CategoryType != ShopCategoryType.FesGacha)
                .OrderBy(static row => row.CategoryType != ShopCategoryType.NormalGacha)];
        else if (open.Exists(static row => row.CategoryType == ShopCategoryType.FesGacha))
            open.RemoveAll(static row => row.CategoryType == ShopCategoryType.NormalGacha);
        // A TicketGacha row that takes three-star or two-star tickets is listed only while a
        // ticket for it is held. This must precede the removal of duplicates: with no tickets at
        // all, the package banner would otherwise give way to the usual one, which would then be
        // dropped here, and neither would be left.
        open.RemoveAll(row => row.CategoryType == ShopCategoryType.TicketGacha
            && (Shop.CanPurchaseByGachaTicketType(row, GachaTicketType.ThreeStar)
                || Shop.CanPurchaseByGachaTicketType(row, GachaTicketType.TwoStar)) && !HasTicket(row));
        RemoveDuplicateThreeStarTab(open);
        // With the invitation used, a newcomer looks for others first.
        return [.. open.OrderBy(static row => row.IsNewbie && TokenOf(row) == null)];
    }

    private static bool HasTicket(ShopRecruitExcel row) => GachaPayment.Tickets(row.TenGachaGoodsId).Count > 0;

    /// <summary>Two kinds of tickets promise the same: only the banner of the kind that the player holds is listed.</summary>
    private static void RemoveDuplicateThreeStarTab(List<ShopRecruitExcel> open)
    {
        // Nothing is removed unless both kinds are open. A held package ticket keeps the package
        // banners, even if the usual ticket is held as well; without one, the usual banners stay.
        var packages = open.FindAll(static row => Shop.CanPurchaseByGachaTicketType(row, GachaTicketType.PackageThreeStar));
        var usual = open.FindAll(static row => Shop.CanPurchaseByGachaTicketType(row, GachaTicketType.ThreeStar));
        if (packages.Count == 0 || usual.Count == 0)
            return;
        var left = packages.Exists(HasTicket) ? usual : packages;
        open.RemoveAll(row => left.Exists(other => other.Id == row.Id));
    }

    private void TellNothingIsOpen()
    {
        // The popup's button logs the player out, as the screen has nothing to offer; the log
        // below then tells which rows were closed at this moment.
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("POPUP_GACHASHOP_ERROR", static () => TaskManager.Instance.AddTask<LogoutTask>()));
        var rows = Shop.GetGachaCategoryTypeListAll();
        // A sale record, where there is one, overrides the table's own dates. Its start and end
        // both still count as open.
        var closed = rows.Where(static row => GachaService.FindShopRecruitDB(row.Id, out var record) ? Now < record.SalesStartDate
            || record.SalesEndDate < Now : !Shop.IsShopRecruitOpen(row.Id, Now));
        new KibanaLogModel
        {
            Type = "Gacha UI Open Error",
            Message = $"CurrentTime : {Now.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture)}\n"
                + $"Gacha Table List Count : {rows.Count}\n"
                + $" Not Found Active ShopRecruit Id :{string.Concat(closed.Select(static row => $"{row.Id},"))}",
        }.SendLog();
    }

    // The tabs: a window of three that moves when the choice leaves it.

    private void SetGachaTab()
    {
        var isMany = gachaDatas.Count > 1;
        Utility.SetActive(leftButton, isMany);
        Utility.SetActive(rightButton, isMany);
        // SelectedGachaTab is an empty row here, so the method leaves before the film, the
        // indicator and the texts would use it.
        if (gachaDatas.Count == 0)
        {
            foreach (var tab in bannerTabs)
                Utility.SetActive(tab, false);
            return;
        }
        PlayVideo();
        // When all banners fit, they are laid out from the first tab on and no window is needed.
        // FillTabs may run at each redraw, as a tab ignores a row whose id it already shows.
        if (gachaDatas.Count <= bannerTabs.Length)
            FillTabs(0, 1);
        else if (isRefreshBanner)
            MoveWindow();
        isRefreshBanner = false;
        for (var i = 0; i < bannerTabs.Length; i++)
        {
            Utility.SetActive(bannerTabs[i], i < gachaDatas.Count);
            // Compared by id and not by index, because tab 0 needn't hold banner 0 once the window
            // has moved.
            bannerTabs[i].SetActiveTab(bannerTabs[i].Excel.Id == SelectedGachaTab.Id);
        }
        bannerIndicator.SetToggle(targetIndex);
        SetData(SelectedGachaTab);
    }

    private void MoveWindow()
    {
        // The ends of the list override the direction, so that the window doesn't wrap round
        // there. With five banners and three tabs, choosing index 4 gives a first index of 4 - 3 +
        // 1 = 2, and the tabs hold 2, 3 and 4.
        if (targetIndex == 0)
            isBannerRefreshDir = true;
        else if (targetIndex == gachaDatas.Count - 1)
            isBannerRefreshDir = false;
        FillTabs(isBannerRefreshDir ? targetIndex : targetIndex - bannerTabs.Length + 1, 1);
    }

    /// <summary>
    /// Indices wrap round the list. The count is added before the remainder because first can be
    /// negative: with five banners, three tabs, index 1 chosen and the window ending there, first
    /// is -1 and the tabs hold 4, 0 and 1.
    /// </summary>
    private void FillTabs(int first, int step)
    {
        for (var i = 0; i < Math.Min(bannerTabs.Length, gachaDatas.Count); i++)
            bannerTabs[i].SetData(gachaDatas[(first + i * step + gachaDatas.Count) % gachaDatas.Count], OnTabChanged);
    }

    public void OnClickLeft()
    {
        // The choice is about to leave the window on the left, so the new banner becomes the first
        // tab: from 2, 3, 4 with 2 chosen, the tabs go to 1, 2, 3.
        if (gachaDatas.Count >= bannerTabs.Length && bannerTabs[0].Excel.Id == SelectedGachaTab.Id)
        {
            isRefreshBanner = true;
            isBannerRefreshDir = true;
        }
        // Adding the count keeps the step from index 0 from going negative; it lands on the last
        // banner. The remainder needs a list that isn't empty, and SetGachaTab hides both arrows
        // unless there are at least two banners.
        Choose((targetIndex - 1 + gachaDatas.Count) % gachaDatas.Count);
    }

    public void OnClickRight()
    {
        // The mirror of the left arrow: from 0, 1, 2 with 2 chosen, index 3 becomes the last tab
        // and the window holds 1, 2, 3.
        if (gachaDatas.Count > bannerTabs.Length && bannerTabs[^1].Excel.Id == SelectedGachaTab.Id)
        {
            isRefreshBanner = true;
            isBannerRefreshDir = false;
        }
        Choose((targetIndex + 1) % gachaDatas.Count);
    }

    public void OnTabChanged(ShopRecruitExcel row)
    {
        // The tab hands over its own copy of the row, so it is sought by id in the present list. A
        // banner that is gone does nothing, and neither does the chosen one, whose film would
        // otherwise start over.
        var index = gachaDatas.FindIndex(other => other.Id == row.Id);
        if (index >= 0 && index != targetIndex)
            Choose(index);
    }

    private void Choose(int index)
    {
        targetIndex = index;
        SetGachaTab();
    }

    // The chosen banner.

    private void SetData(ShopRecruitExcel row)
    {
        SetGachaInfoData(row);
        // A choice banner offers the list of students to pick from in place of the ratios. Both
        // buttons open the same kind of page and differ only in its title.
        Utility.SetActive(noticeSeletablePoolButton, IsChoice(row));
        Utility.SetActive(noticeRatioButton, !IsChoice(row));
        Utility.SetActive(noticeStudentButton, !IsChoice(row) && row.InfoCharacterIdLength > 0);
        // Must follow the switches above, so that the row of buttons is laid out for those now
        // visible.
        noticeRatioButton.GetComponentInParent<Flow>()?.Arrange();
        SetPurchaseData(row);
        SetGachaCeilingData(row);
    }

    private void SetGachaInfoData(ShopRecruitExcel row)
    {
        // A period text from the operator's data replaces the computed one. Only null falls
        // through to PeriodOf; an empty text is shown as it is.
        var told = ManagementDataRepository.Instance.Data?.GachaPeriodDisplay?.FirstOrDefault(entry => entry.Id == row.LinkedRobbyBannerId);
        periodLabel.Text = told?.Text ?? PeriodOf(row);
        titleLabel.Text = Shop.GetGachaTitleNameString(row.Id);
        subTitleLabel.Text = Shop.GetGachaSubTitleString(row.Id);
        descriptionLabel.Text = Shop.GetGachaDescriptionString(row.Id);
    }

    private static string PeriodOf(ShopRecruitExcel row)
    {
        if (IsForNewcomers(row))
            return NewbiePeriodOf(row);
        // Both table dates must be filled in for a period to be shown, even when a sale record
        // exists. The record's dates then go before the table's.
        if (string.IsNullOrEmpty(row.SalePeriodFrom) || string.IsNullOrEmpty(row.SalePeriodTo))
            return "";
        var (start, end) = GachaService.FindShopRecruitDB(row.Id, out var record) ? (record.SalesStartDate, record.SalesEndDate)
            : (TimeService.Parse(row.SalePeriodFrom), TimeService.Parse(row.SalePeriodTo));
        return Form("UI_Gacha_Period_Start", start) + "～" + Form("UI_Gacha_Period_End", end);
    }

    /// <summary>
    /// The invariant culture matters, as "/" and ":" in a date format otherwise become the
    /// separators of the device's culture.
    /// </summary>
    private static string Form(string key, DateTime date) =>
        ScreenLooks.Localize(key, date.ToString(DateForm, CultureInfo.InvariantCulture));

    private void OnClickNoticeRatioButton() => ShowRatioNoticePopup(ScreenLooks.Localize("POPUP_TITLE_GACHASHOP_NOTICE_PERCENTAGE"));

    private void OnClickNoticeSeletablePoolButton() =>
        ShowRatioNoticePopup(ScreenLooks.Localize("UI_SelectRecruit_Selectable_List_Button"));

    private void ShowRatioNoticePopup(string title)
    {
        // Without an entry for this banner, or with an empty Url, the click does nothing.
        var page = ManagementDataRepository.Instance.Data?.GachaProbabilityDisplay?.FirstOrDefault(entry =>
            entry.LinkedLobbyBannerId == SelectedGachaTab.LinkedRobbyBannerId);
        if (!string.IsNullOrEmpty(page?.Url))
            UIManager.Instance.OpenAsync<UIRatioNoticePopup>(popup => popup.SetData(title, page.Url));
    }

    private void OnClickNoticeStudentButton()
    {
        var students = new List<long>();
        for (var i = 0; i < SelectedGachaTab.InfoCharacterIdLength; i++)
            students.Add(SelectedGachaTab.InfoCharacterId(i));
        if (students.Count > 0)
            UICharacterDetail.Open(students[0], students, null, true);
    }

    // The points that draws leave, and what they buy.

    private void SetGachaCeilingData(ShopRecruitExcel row)
    {
        // Not every banner has an exchange; without one the whole points area is hidden and its
        // labels are left alone.
        var exchange = Shop.FindShopExcelData(row.RecruitSellectionShopId);
        recruitPointRoot.SetActive(exchange != null);
        if (exchange == null)
            return;
        recruitPointLabel.Text = GachaPayment.CountOf(row.RecruitCoinId).ToString("N0", CultureInfo.InvariantCulture);
        recruitPointNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(exchange.LocalizeEtcId);
    }

    private void OnClickPickUpShopButton()
    {
        // Set here and not in OpenRecruitShop, which also serves the way back from a student's
        // page or a reward and leaves the flag as it was.
        IsRecruit = true;
        OpenRecruitShop();
    }

    public void OpenRecruitShop()
    {
        var row = SelectedGachaTab;
        if (Shop.FindShopExcelData(row.RecruitSellectionShopId) is not ShopExcelData exchange)
            return;
        // More than one item on offer opens the list; a single one, or none, opens the popup for
        // one.
        if (exchange.GoodsId.Length > 1)
            UIManager.Instance.OpenAsync<UIPopupGacha_RecruitShop>(popup => popup.Initialized(row));
        else
            UIManager.Instance.OpenAsync<UIPopupGacha_RecruitShop_One>(popup => popup.Initialized(row));
    }

    /// <summary>The way back from a student's page or from an exchange leads to the exchange.</summary>
    private void InitGachaCeiling()
    {
        // With no banner open it leaves before the pending flag and rewards are cleared, so they
        // wait for a later opening.
        if (gachaDatas.Count == 0)
            return;
        if (IsOpenRecruitShop)
        {
            // Cleared before the exchange opens, so that one return leads there once and the next
            // opening is a plain one.
            IsOpenRecruitShop = false;
            OpenRecruitShop();
        }
        if (RewardParcelInfos is not List<ParcelInfo> rewards)
            return;
        // The pending rewards are cleared at once and live on in the local that the popup's
        // callback uses, so they aren't shown twice. The popup gets OpenRecruitShop to lead back
        // to the exchange.
        RewardParcelInfos = null;
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(rewards, OpenRecruitShop));
    }

    // The film.

    /// <summary>The banner's picture stands there until its film runs, and for good without one.</summary>
    private void PlayVideo()
    {
        // Starts again from the first clip. As SetGachaTab comes through here, a mere refresh of
        // the same banner also restarts its film.
        videoLoopCount = 0;
        videoPlayer.Stop();
        UIService.SetUITexture(videoTexture, SelectedGachaTab.GachaBannerPath, "UIs/00_Images/BG/Gacha_BG_SSR");
        PlayClip();
    }

    private void PlayClip()
    {
        var row = SelectedGachaTab;
        // With no clips the length is 0 and this returns at once, which leaves the banner's
        // picture in place.
        if (videoLoopCount >= row.MovieBannerPathLength)
            return;
        var clip = row.MovieBannerPath(videoLoopCount);
        videoPlayer.Path = MediaService.VideoFileURL(clip);
        // A missing file is reported and not played; since no clip then ends, the round of clips
        // stops here until PlayVideo runs again.
        if (!File.Exists(videoPlayer.Path))
        {
            new KibanaLogModel
            {
                Type = "UIGachaFileNotExistReport",
                Message = JsonService.SerializePlainObject(new { FileName = clip, FilePath = videoPlayer.Path })
            }.SendLog();
            return;
        }
        videoPlayer.Play();
    }

    /// <summary>One that can't be shown would end again at once.</summary>
    private void OnVideoPlayerLoopPointReached()
    {
        if (videoPlayer.Error != "")
            return;
        // Goes on to the next clip and back to the first after the last: two clips run 0, 1, 0,
        // and a single one repeats. Max keeps the divisor from being 0 when the row has no clips.
        videoLoopCount = (videoLoopCount + 1) % Math.Max(1, SelectedGachaTab.MovieBannerPathLength);
        PlayClip();
    }

    /// <summary>Until its first picture is there, a film's player still holds the last one's.</summary>
    protected override void Update()
    {
        if (videoPlayer is { IsPlaying: true, IsPrepared: true } && videoPlayer.Texture is Texture picture)
            videoTexture.Texture = picture;
    }

    /// <summary>The banner that a picture of this screen shows; the first while that one isn't open.</summary>
    public static long SampleBanner { get; set; }

    public override void Sample()
    {
        SampleAccount.Fill();
        Init(0);
        // Init looks for a lobby banner's id, while SampleBanner is a row's own id, so the choice
        // is made in a second step. An unknown id gives index 0, which SetGachaTab accepts even
        // when the list is empty.
        Choose(Math.Max(0, gachaDatas.FindIndex(static row => row.Id == SampleBanner)));
    }
}
