/*
 * Runs an event shop that draws from boxes with a known content. The state lives in the account's
 * progress, not in the screen. A claim button sends the purchase, and OnReceiveResult takes the
 * drawn elements, updates the purse and opens the result panel, but keeps the list and the
 * buttons' counts until CloseResult, so that a retry repeats the same count.
 * EventBoxGachaScrollController turns the round's rows and the remaining counts into lines of up
 * to four for the list.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A box with a known content, from which the player draws without putting back; then comes the next.</summary>
public sealed class UIEventBoxGacha : UIEventDraw
{
    [Bind] public EventBoxGachaScrollController scrollController = null!;
    [Bind] public Picture bgTexture = null!;
    [Bind] public Label boxCountLabel = null!, gachaCountLabel = null!, currencyLabel = null!;
    [Bind] public Sprite currencyImage = null!;
    [Bind] public EventBoxGachaClaimButton claimOnceButton = null!, claimTenTimesButton = null!;
    [Bind] public ButtonActivator refreshButton = null!;
    [Bind] public SceneObject soldOut = null!;
    [Bind] public UIEventBoxGachaResult resultUI = null!;
    [Bind] public ZorvButton optionButton = null!;

    protected override DialogCategory Category => DialogCategory.UIEventBoxGachaShop;

    protected override EventContentType ContentType => EventContentType.BoxGacha;

    /// <summary>
    /// Null before the season is known or while the account has no box for it. It is looked up at
    /// each use, so a method sees what the account holds at that moment.
    /// </summary>
    private EventContentBoxGachaProgress? progress => seasonInfo != null
        && ZorvAccount.Instance.EventContentInfo.TryGetBoxGachaProgress(seasonInfo.EventContentId, out var known) ? known : null;

    /// <summary>Of the larger button.</summary>
    public int multiPickCountMax { get; private set; } = 10;

    protected override void OnCreate()
    {
        base.OnCreate();
        refreshButton.onClick.Add(OnClickRefresh);
        optionButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIEventBoxGachaOptionPopup>());
    }

    protected override IEnumerable<(Picture Frame, string Address)> Pictures(EventContentSeasonInfo season) =>
        [(bgTexture, season.MainBgImagePath)];

    public override IEnumerator Co_Loading()
    {
        // This method is no iterator: its lines run at the call, so the saved count is in place
        // and the old results are hidden before the base's loading takes its first step.
        multiPickCountMax = ClientSaveDataRepository.Instance.Get<EventContentsBoxGachaMultipickCountSaveData>().MultipickCount;
        resultUI.SceneObject.SetActive(false);
        return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh(true);
    }

    /// <summary>Between a draw and the end of its results the list and the buttons' counts stay: the same can be drawn again.</summary>
    public void Refresh(bool refreshList)
    {
        if (progress is not EventContentBoxGachaProgress box)
            return;
        boxCountLabel.Text = ScreenLooks.Localize("UI_Event_BoxGacha_Shop_Round", box.CurrentRound);
        var hasPrice = box.TryGetRoundCostAndCurrentAmount(out var price, out var owned);
        currencyLabel.Text = owned.ToString("N0", CultureInfo.InvariantCulture);
        UIService.SetParcelInfoCostSprite(currencyImage, hasPrice ? price : null);
        gachaCountLabel.Text = ScreenLooks.Localize("UI_Event_BoxGacha_RemainQuantity",
            string.Create(CultureInfo.InvariantCulture, $"{box.GachableCount}/{box.TotalGachaCount}"));
        soldOut.SetActive(!box.IsGachable);
        SetClaimButtons(refreshList);
        Allow(refreshButton, box.CanRefresh);
        if (refreshList)
            scrollController.RefreshList(box);
    }

    public void SetClaimButtons(bool updateCount)
    {
        if (progress is not EventContentBoxGachaProgress box)
            return;
        claimOnceButton.SetData(seasonInfo!.EventContentId, box, 1, updateCount);
        claimTenTimesButton.SetData(seasonInfo!.EventContentId, box, multiPickCountMax, updateCount);
    }

    public void SetMultiPickCount(int count)
    {
        multiPickCountMax = count;
        SetClaimButtons(true);
    }

    private void OnClickRefresh()
    {
        // The id is taken now, so the confirmed request goes to the event for which the question
        // was asked.
        if (seasonInfo is { EventContentId: var id })
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("Popup_Event_BoxGacha_Refresh",
                () => NetworkTaskManager.Send(new EventContentBoxGachaShopRefreshNetworkTask { EventContentId = id }), null));
    }

    // Results.

    /// <summary>What the server has drawn. Again is offered to those that could pay for more than the same.</summary>
    public void OnReceiveResult(List<EventContentBoxGachaElement>? elements)
    {
        if (progress is not EventContentBoxGachaProgress box || elements is not { Count: > 0 })
            return;
        // False keeps AvaliableCount as it was at the draw, and it is read below as the size of a
        // retry.
        Refresh(false);
        // The number of elements tells which button counts as used: a larger draw that came down
        // to one is treated as single.
        var count = (elements.Count < 2 ? claimOnceButton : claimTenTimesButton).AvaliableCount;
        // After a draw of 10, a retry is offered with 10 or more left in the box and money for at
        // least 11.
        resultUI.Show(seasonInfo!, elements, box.GachableCount >= count && EventBoxGachaClaimButton.Affordable(box) > count);
    }

    public void OnClickRetry(bool isSingle)
    {
        if (progress is { IsGachable: true })
            (isSingle ? claimOnceButton : claimTenTimesButton).OnClickClaim();
    }

    /// <summary>
    /// The claim button calls this when it can't send: counts are computed afresh and the retry
    /// goes away.
    /// </summary>
    public void OnClickClaimError()
    {
        SetClaimButtons(true);
        resultUI.SetRetry(false);
    }

    public void CloseResult()
    {
        resultUI.SceneObject.SetActive(false);
        // Catches up on what was held back during the results: counts first, then the list, which
        // keeps its scroll position unless the box is empty.
        SetClaimButtons(true);
        if (progress is EventContentBoxGachaProgress box)
            scrollController.RefreshElements(box);
        Speak(progress is { IsBoxGachaNullOrEmpty: true } ? DialogCondition.SoldOut : DialogCondition.Idle);
    }

    public override void OnAndroidBackButton()
    {
        // Back during the results first skips their playing, then closes them, and only without
        // them does the base handle it.
        if (!resultUI.SceneObject.ActiveSelf)
            base.OnAndroidBackButton();
        else if (resultUI.IsPlaying)
            resultUI.SkipToEnd();
        else
            CloseResult();
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.BoxGacha) is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillBox(season.EventContentId);
        SetData(season.EventContentId);
    }

    public void SampleGifts() => OnReceiveResult([.. Enumerable.Range(0, 8).Select(static at => new EventContentBoxGachaElement
    {
        IsPrize = at == 0,
        Rewards = [new ParcelInfo(ParcelType.Currency, (long)(at == 0 ? CurrencyTypes.Gem : CurrencyTypes.Gold), 100)],
    })]);
}

/// <summary>Draws once or several times, as far as box and purse allow.</summary>
public sealed class EventBoxGachaClaimButton : Behaviour
{
    [Bind] public ButtonActivator button = null!;
    [Bind] public Sprite[] currencyImages = [];
    [Bind] public Label[] costLabels = [], textLabels = [];

    private long eventContentId;

    /// <summary>
    /// How many draws the next click asks for. It changes only in SetData with updateCount, and so
    /// can lag behind the box.
    /// </summary>
    public long AvaliableCount { get; private set; }

    protected override void OnCreate() => button.onClick.Add(OnClickClaim);

    /// <summary>
    /// Whole draws only: 250 owned at a price of 100 gives 2. A missing price or one of 0 gives 0,
    /// which also avoids dividing by zero.
    /// </summary>
    public static long Affordable(EventContentBoxGachaProgress box) =>
        box.TryGetRoundCostAndCurrentAmount(out var price, out var owned) && price.Amount > 0 ? owned / price.Amount : 0;

    /// <summary>The box itself may name an earlier run, whose rows it has.</summary>
    public void SetData(long eventContentId, EventContentBoxGachaProgress progress, int maxCount, bool updateCount)
    {
        this.eventContentId = eventContentId;
        var hasPrice = progress.TryGetRoundCost(out var price);
        // The last box goes on for ever, and is emptied at once.
        var takesAll = progress.IsLoop && maxCount != 1;
        if (updateCount)
        {
            // With money for 12, 7 left in the box and a maximum of 10, the count is 7. In a
            // looping box with 40 left and money for 60, the larger button takes 40, past its
            // maximum.
            var count = Math.Min(Affordable(progress), progress.GachableCount);
            AvaliableCount = takesAll ? count : Math.Min(count, maxCount);
            button.IsActive = hasPrice && AvaliableCount > 0;
        }
        foreach (var image in currencyImages)
            UIService.SetParcelInfoCostSprite(image, price);
        // A count of 0 is shown as the maximum, so an inactive button for 10 at a price of 100
        // still reads 10 and 1,000. The button that takes all shows a cost of 0 instead.
        var shown = AvaliableCount < 1 && !takesAll ? maxCount : AvaliableCount;
        var text = takesAll ? ScreenLooks.Localize("UI_Event_BoxGacha_Button_all_time")
            : ScreenLooks.Localize("UI_Event_BoxGacha_Button_set_time", shown);
        foreach (var label in costLabels)
            label.Text = price == null ? "" : (price.Amount * shown).ToString("N0", CultureInfo.InvariantCulture);
        foreach (var label in textLabels)
            label.Text = text;
    }

    public void OnClickClaim()
    {
        // Checked again at the click, since the box may have changed after the count was made, and
        // a retry gets here without a look at button.IsActive. On failure the screen recounts
        // instead of sending.
        if (ZorvAccount.Instance.EventContentInfo.TryGetBoxGachaProgress(eventContentId, out var box) && box.IsGachable && AvaliableCount > 0)
            NetworkTaskManager.Send(
                new EventContentBoxGachaShopPurchaseNetworkTask { EventContentId = eventContentId, PurchaseCount = AvaliableCount });
        else if (GetComponentInParent<UIEventBoxGacha>() is UIEventBoxGacha screen)
            screen.OnClickClaimError();
    }
}

/// <summary>A group of equal things in the box, and how many are left.</summary>
public sealed record EventBoxGachaInfo(EventContentBoxGachaShopData GachaData, long Count);

public sealed class EventBoxGachaScrollController : ScrollViewController<EventBoxGachaInfo[]>
{
    /// <summary>
    /// Each list item is one row of up to this many groups. A row element must have at least as
    /// many slots, as its SetData passes over what exceeds them.
    /// </summary>
    private const int PerRow = 4;

    public void RefreshList(EventContentBoxGachaProgress progress)
    {
        Fill(progress);
        ResetScroll();
    }

    /// <summary>What is left now, where the player has scrolled to. An empty box is seen from its top.</summary>
    public void RefreshElements(EventContentBoxGachaProgress progress)
    {
        Fill(progress);
        if (!progress.IsGachable)
            ResetScroll();
    }

    private void Fill(EventContentBoxGachaProgress progress)
    {
        // Cleared before the lookup, so an event without rows shows an empty list rather than the
        // last one.
        ClearItems();
        // The rows are those of the event that the progress names and of its RoundForShop. Ten
        // groups become rows of 4, 4 and 2.
        if (DataManager.Need<EventContentData>().TryGetBoxGachaShopData(progress.EventContentId, out var rows))
            AddItems(rows.Where(row => row.Round == progress.RoundForShop).OrderBy(static row => row.DisplayOrder)
                .Select(row => new EventBoxGachaInfo(row, progress.CurrentPoolGroupCount(row.GroupId))).Chunk(PerRow));
    }
}

public sealed class EventBoxGachaScrollElementGroup : ScrollViewElement<EventBoxGachaInfo[]>
{
    [Bind] public EventBoxGachaScrollElement[] elements = [];

    public override void SetData(EventBoxGachaInfo[] row)
    {
        for (var i = 0; i < elements.Length; i++)
        {
            // Switched on as well as off, as the same element can be given a full row after a
            // short one.
            elements[i].SceneObject.SetActive(i < row.Length);
            if (i < row.Length)
                elements[i].SetData(row[i]);
        }
    }
}

public sealed class EventBoxGachaScrollElement : Behaviour
{
    [Bind] public Label leftCount = null!, parcelName = null!;
    [Bind] public SceneObject soldOut = null!, prizeMark = null!;
    [Bind] public EventBoxGachaItemDisplay item = null!;

    public void SetData(EventBoxGachaInfo info)
    {
        leftCount.Text = string.Create(CultureInfo.InvariantCulture, $"{info.Count}/{info.GachaData.GroupElementAmount}");
        soldOut.SetActive(info.Count < 1);
        prizeMark.SetActive(info.GachaData.IsPrize);
        item.SetData(info.GachaData.Rewards);
        parcelName.Text = info.GachaData.Rewards is [var first, ..] ? DataManager.Need<LocalizeEtcData>().GetName(first) : "???";
    }
}

public sealed class EventBoxGachaItemDisplay : Behaviour
{
    [Bind] public Label amountCount = null!;
    [Bind] public Picture parcelTexture = null!;
    [Bind] public Sprite parcelRarity = null!;

    public void SetData(List<ParcelInfo>? parcels)
    {
        SceneObject.SetActive(parcels is { Count: > 0 });
        if (parcels is not [var first, ..])
            return;
        UIService.SetParcelTexture(parcelTexture, parcelRarity, first, out var shown);
        // The amount is that of the parcel SetParcelTexture hands back, not that of the list's own
        // entry.
        amountCount.Text = shown.Amount.ToString(CultureInfo.InvariantCulture);
    }
}
