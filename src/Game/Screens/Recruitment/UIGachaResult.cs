/*
 * Shows the drawn students as a grid of cards, then the rewards of duplicates, and offers the same
 * draw again. Initialize builds the cards before the screen opens; after opening, Co_Directing
 * turns them and brings up either the reward button or the closing buttons. The closing buttons
 * are a single object that is lent to the reward popup while that is open, and rewardPopup is set
 * for as long as the loan lasts. UIGachaPopupRetry asks about the next draw and reports back
 * through SetRewardPopupState; price, banner and request come from the UIGacha screen.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>All that came, side by side; then what duplicates brought, and once more if the player likes.</summary>
public sealed class UIGachaResult : UIBase
{
    [Bind] public Grid gachaItemGrid = null!;
    [Bind] public UIGachaItem gachaItemTemplate = null!;
    [Bind] public SceneObject RewardPhaseButtonRoot = null!, EndPhaseButtonRoot = null!;
    [Bind] public ZorvButton showRewardButton = null!, closeButton = null!, retryButton = null!;
    [Bind] public UIGachaPopupRetry retryPopup = null!;
    [Bind] public SceneObject recruitPointRoot = null!;
    [Bind] public Label recruitPointNameLabel = null!, recruitPointLabel = null!;

    /// <summary>New faces are what one looks for.</summary>
    private const float NewScale = 1.22f, KnownScale = 1.02f;

    private readonly List<UIGachaItem> gachaItemList = [];
    /// <summary>
    /// Where the closing buttons belong when the reward popup does not hold them.
    /// </summary>
    private Transform? defaultEndPhaseButtonRootParent;
    private List<ParcelInfo> rewardList = [];
    private bool hasReward;
    /// <summary>
    /// Not null exactly while the closing buttons are lent; TakeButtonsBack relies on it to know
    /// whether there is anything to fetch.
    /// </summary>
    private UIRewardPopup? rewardPopup;

    private static UIGacha? Recruitment => UIManager.Instance.Get<UIGacha>();

    /// <summary>
    /// Without a recruitment screen or a chosen tab this is the default row, so callers test
    /// IsEmpty where it matters.
    /// </summary>
    private static ShopRecruitExcel Banner => Recruitment?.SelectedGachaTab ?? default;

    private static bool IsTutorial => TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true };

    protected override void OnCreate()
    {
        base.OnCreate();
        defaultEndPhaseButtonRootParent = EndPhaseButtonRoot.Transform.Parent;
        gachaItemTemplate.SceneObject.SetActive(false);
        showRewardButton.onClick.Add(OnClickShowRewardButton);
        closeButton.onClick.Add(OnClickCloseButton);
        retryButton.onClick.Add(OnClickRetryButton);
    }

    /// <summary>
    /// `answered` is called whether they come or not. The draw is done and can't be done once more, so a tutorial goes on without them.
    /// </summary>
    public static void Show(List<long> gachaIdList, List<long> newList, List<ParcelInfo> rewards, Action answered) =>
        UIManager.Instance.OpenAsync<UIGachaResult>(screen => screen.Initialize(gachaIdList, newList, rewards), _ => answered(),
            refused: () =>
        {
            answered();
            TutorialTask.GoOnAfterRecruitment();
        });

    public void Initialize(List<long> gachaIdList, List<long> newList, List<ParcelInfo> rewards)
    {
        // New parcels are made for the merge, so that it does not work on the caller's objects.
        // Several entries of one item become one.
        rewardList = UIService.MergeDuplicateElement(rewards.Select(static parcel => new ParcelInfo(parcel.Key, parcel.Amount)));
        // A tutorial counts as having rewards even when the list is empty, because the button of
        // that phase is the one that leads on.
        hasReward = IsTutorial || rewardList.Count > 0;
        // A tutorial leads on from here.
        showRewardButton.SetButtonLabel(ScreenLooks.Localize(IsTutorial ? "UI_Battle_Next" : "UI_Gacha_Result_Rewards"));
        SetUI();
        RefreshGachaItemList(gachaIdList, newList);
    }

    private void SetUI()
    {
        // Both sets of buttons stay hidden until Co_Directing has turned the cards.
        RewardPhaseButtonRoot.SetActive(false);
        EndPhaseButtonRoot.SetActive(false);
        retryPopup.SceneObject.SetActive(false);
        // The points are shown only for a banner that has an exchange shop.
        var exchange = DataManager.Need<ShopData>().FindShopExcelData(Banner.RecruitSellectionShopId);
        recruitPointRoot.SetActive(exchange != null);
        if (exchange != null)
        {
            recruitPointLabel.Text = GachaPayment.CountOf(Banner.RecruitCoinId)
                .ToString("N0", System.Globalization.CultureInfo.InvariantCulture);
            recruitPointNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(exchange.LocalizeEtcId);
        }
        Utility.SetActive(retryButton, !IsHideRetryButton());
        retryButton.GetComponentInParent<Flow>()?.Arrange();
    }

    private void RefreshGachaItemList(List<long> gachaIdList, List<long> newList)
    {
        Utility.DestroyAllChild(gachaItemGrid.Transform);
        gachaItemList.Clear();
        var pickups = PickupBonuses(Banner);
        // A copy, because each match is removed from it. If a new student was drawn twice, as in
        // [5, 5] with [5] new, the first card is marked new and the second is a duplicate.
        var arrived = newList.ToList();
        foreach (var id in gachaIdList)
        {
            var card = SceneObject.Instantiate(gachaItemTemplate, gachaItemGrid.Transform);
            card.SceneObject.SetActive(true);
            card.Initilize(id, pickups, arrived.Remove(id));
            // Depends on IsNewCard, so it has to come after Initilize.
            card.Transform.LocalScale = new System.Numerics.Vector3(card.IsNewCard ? NewScale : KnownScale);
            gachaItemList.Add(card);
        }
        // Ten cards make two rows of five, and a single one gets a line of its own.
        gachaItemGrid.MostPerLine = gachaIdList.Count > 1 ? 5 : 1;
        gachaItemGrid.Reposition();
    }

    /// <summary>Those of the banner itself, not of its exchange.</summary>
    public static List<PickupDuplicateBounsExcelData> PickupBonuses(ShopRecruitExcel banner) =>
        banner.IsEmpty ? [] : DataManager.Need<ShopData>()
        .GetPickupDuplicateBounsExcelDataList(banner.Id)?.FindAll(bonus => bonus.CategoryType == banner.CategoryType) ?? [];

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        StartRoutine(Co_Directing());
    }

    private IEnumerator Co_Directing()
    {
        // Waits for the opening animation, then lowers the same flag itself, so that the back
        // button stays blocked until the cards have been turned.
        while (!IsAnimationEnd)
            yield return null;
        IsAnimationEnd = false;
        foreach (var card in gachaItemList)
            card.OpenCard();
        // Cards turn at the same time, and the buttons wait for the last of them. An empty list
        // passes at once.
        while (!gachaItemList.TrueForAll(static card => card.IsFinishOneCycleDirecting))
            yield return null;
        (hasReward ? RewardPhaseButtonRoot : EndPhaseButtonRoot).SetActive(true);
        IsAnimationEnd = true;
    }

    // What duplicates brought. The last buttons lie in its popup meanwhile.

    public void OnClickShowRewardButton()
    {
        // In a tutorial this call takes over, and no popup is opened.
        if (TutorialTask.GoOnAfterRecruitment())
            return;
        if (rewardList.Count == 0)
        {
            OnClickCloseButton();
            return;
        }
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup =>
        {
            popup.Initialize(rewardList);
            popup.ActivateContinue(false, closeButton);
            popup.AnotherButton = true;
            popup.SetAndroidBackButtonAction(OnClickCloseButton);
            RewardPhaseButtonRoot.SetActive(false);
            // The popup now shows the closing buttons, so close and retry can be pressed from
            // there. Setting rewardPopup afterwards records the loan.
            Lend(popup.UIChildList.Transform);
            rewardPopup = popup;
        });
    }

    /// <summary>
    /// Serves both directions: the popup's transform on the way out, the default parent on the way
    /// back. Either way the buttons end up visible.
    /// </summary>
    private void Lend(Transform? parent)
    {
        EndPhaseButtonRoot.Transform.SetParent(parent, false);
        EndPhaseButtonRoot.SetActive(true);
    }

    public void SetRewardPopupState(bool active)
    {
        TakeButtonsBack();
        // Must follow TakeButtonsBack, which switches the buttons on when it fetches them and
        // would undo a false.
        EndPhaseButtonRoot.SetActive(active);
    }

    private void TakeButtonsBack()
    {
        if (rewardPopup is not UIRewardPopup lent)
            return;
        // Cleared before anything else, so that another call, such as the one from OnClosed, finds
        // nothing left to do.
        rewardPopup = null;
        // The buttons leave the popup before it closes, so they do not disappear with it. They are
        // fetched even if the popup itself is already gone.
        Lend(defaultEndPhaseButtonRootParent);
        if (lent == null)
            return;
        lent.AnotherButton = false;
        UIManager.Instance.Close(lent);
    }

    public void OnClickCloseButton()
    {
        TakeButtonsBack();
        UIManager.Instance.Close(this);
        // The recruitment screen is opened again only if it is still in the stack.
        if (Recruitment != null && UIManager.Instance.UIStack.Contains(Recruitment))
            UIManager.Instance.OpenAsync<UIGacha>();
    }

    public override void OnClosed()
    {
        // Covers a close that did not come through the close button; after OnClickCloseButton it
        // does nothing.
        TakeButtonsBack();
        base.OnClosed();
    }

    /// <summary>Not while the cards turn. An open question about the next draw goes first.</summary>
    public override void OnAndroidBackButton()
    {
        if (!IsAnimationEnd)
            return;
        if (retryPopup.SceneObject.ActiveSelf)
            retryPopup.Close();
        else if (RewardPhaseButtonRoot.ActiveSelf)
            OnClickShowRewardButton();
        else
            OnClickCloseButton();
    }

    // Once more.

    private static bool IsHideRetryButton()
    {
        // There is nothing to repeat without a recruitment screen or banner, and draws paid for
        // directly or by a three-star package are not offered again.
        if (Recruitment is not UIGacha screen || Banner.IsEmpty || Banner.CategoryType == ShopCategoryType.DirectPayGacha
            || DataManager.Need<ShopData>().CanPurchaseByPackageThreeStarType(Banner))
            return true;
        // A free draw is offered again only if enough remain for the same size: with 5 left and a
        // DrawCount of 10 the button is hidden. A draw that is not free keeps it.
        return screen.FreeRecruitId is long free
            && GachaService.CalcFreeRecruitRemainCount(free, ClientTimeWatch.Instance.CurrentTime) < screen.DrawCount;
    }

    public void OnClickRetryButton()
    {
        if (Recruitment is not UIGacha screen || !screen.IsCanBuyGacha())
            return;
        // Closes the reward popup and hides the closing buttons while the question is open. Both
        // questions call SetRewardPopupState(true) when they are dismissed, which brings the
        // buttons back.
        SetRewardPopupState(false);
        if (screen.FreeRecruitId is long free)
            UIManager.Instance.OpenAsync<UIPopup_1stFreeGacha>(popup =>
                popup.SetData(free, screen.DrawCount, screen.RequestBuyGacha, () => SetRewardPopupState(true)));
        else
            retryPopup.Initialize();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        List<long> all = [10001, 10002, 10003, 10004, 10005, 10006, 10007, 10008, 10009, 10010];
        // Three of the ten are new and there are no rewards, so outside a tutorial the closing
        // buttons come directly after the cards.
        Initialize(all, [10001, 10003, 10004], []);
    }
}

/// <summary>What the same draw costs now.</summary>
public sealed class UIGachaPopupRetry : Behaviour
{
    [Bind] public Label titleLabel = null!, messageLabel = null!, gachaResourceAmountLabel = null!, gachaResourceCostAmountLabel = null!;
    [Bind] public SceneObject gemIcon = null!;
    [Bind] public Picture ticketIcon = null!;
    [Bind] public ZorvButton purchaseButton = null!, cancelButton = null!;

    private UIGachaResult? gachaResult;

    /// <summary>
    /// The screen is taken as present, because OnClickRetryButton has checked for it before it
    /// opens this question.
    /// </summary>
    private static UIGacha Recruitment => UIManager.Instance.Get<UIGacha>()!;

    protected override void OnCreate()
    {
        gachaResult = GetComponentInParent<UIGachaResult>();
        purchaseButton.onClick.Add(OnClickPurchaseButton);
        cancelButton.onClick.Add(Close);
    }

    public void Initialize()
    {
        SceneObject.SetActive(true);
        var prices = GachaPayment.Prices(Recruitment.GoodsId);
        // Only the first price is shown as the cost, while the held amount is counted over the
        // whole list. With an empty list the cost is 0 beside the gem icon.
        var price = prices.FirstOrDefault();
        var isTicket = price?.Key.Type == ParcelType.Item;
        gemIcon.SetActive(!isTicket);
        Utility.SetActive(ticketIcon, isTicket);
        if (isTicket && DataManager.Need<ItemData>().TryGetData(price!.Key.Id, out var item))
            UIService.SetItemParcelTexture(ticketIcon, item.Icon);
        gachaResourceAmountLabel.Text = $"{ScreenLooks.Localize("UI_Gacha_Popup_Info_QUANTITY")} {Number(GachaPayment.Held(prices))}";
        gachaResourceCostAmountLabel.Text = Number(price?.Amount ?? 0);
        titleLabel.Text = Text("UI_Gacha_Popup_Info_TITLE");
        messageLabel.Text = Text("UI_Gacha_Popup_Info_PURCHASE");

        static string Text(string key) =>
            ScreenLooks.Localize(key, Recruitment.DrawCount);

        static string Number(long value) => value.ToString("N0", System.Globalization.CultureInfo.InvariantCulture);
    }

    /// <summary>The same checks and the same request as the first draw. It stays until the answer brings the next show.</summary>
    public void OnClickPurchaseButton()
    {
        // Checked again at the press, since holdings or time may have changed while the question
        // stood open. If it fails, nothing is requested and the question stays.
        if (Recruitment.IsCanBuyGacha())
            Recruitment.RequestBuyGacha();
    }

    public void Close()
    {
        SceneObject.SetActive(false);
        // Brings back the closing buttons that OnClickRetryButton hid; without it the result would
        // be left with none.
        if (gachaResult != null)
            gachaResult.SetRewardPopupState(true);
    }
}
