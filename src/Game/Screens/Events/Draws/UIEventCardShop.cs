/*
 * Runs a table of face-down cards bought one at a time at a rising price. Loading asks the server
 * for the cards, and CoDeal lays out cardShopElementList on the places and selects the first
 * unsold one. Buying replaces one entry of that list and turns its card over; shuffling replaces
 * the whole list and empties the reward history. Price and buttons are worked out from the list
 * and the selected index in Refresh, so each change has to end there, mostly by way of Select.
 * UIEventCardShopObject shows a single card and reports clicks.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Cards lie face down. Each that the player turns over costs more than the one before, until they are dealt anew.</summary>
public sealed class UIEventCardShop : UIEventDraw
{
    private const float SecondsBetweenAsking = 2;

    [Bind] public ZorvButton totalRewardButton = null!, rewardHistoryButton = null!;
    [Bind] public Picture bgTexture = null!, cardPanelBgTexture = null!, titleImageTexture = null!;
    [Bind] public Sprite currencyIconSprite = null!;
    [Bind] public Label currencyAmountLabel = null!;
    [Bind] public UIEventCardShopObject[] cardShopObjects = [];
    [Bind] public ButtonActivator shuffleButton = null!, cardSelectButton = null!;
    [Bind] public ClipPlayer shuffleAnimation = null!;
    [Bind] public Sprite[] costIconSprites = [];
    [Bind] public Label[] costAmountLabels = [];

    private List<CardShopElementDB> cardShopElementList = [];
    /// <summary>
    /// The rewards by CardShopElementId, for the present deal only. CoTurnOver adds to it and
    /// CoShuffle starts it anew.
    /// </summary>
    private Dictionary<long, List<ParcelInfo>> rewardHistory = [];

    /// <summary>-1 for none.</summary>
    private int selectedCardShopObjectIndex = -1;

    protected override DialogCategory Category => DialogCategory.UIEventCardShop;

    protected override EventContentType ContentType => EventContentType.CardShop;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    /// <summary>
    /// 0 without a season.
    /// </summary>
    private long GoodsId => seasonInfo == null ? 0 : Events.GetCardShopGoodsId(seasonInfo.EventContentId);

    private ParcelInfo? Price => PriceOf(GoodsId);

    /// <summary>
    /// The number of sold cards is the step: with two turned over, this is the amount for step 2.
    /// The -1 for unknown goods is no price to pay, and Refresh also demands a non-null Price
    /// before it allows a purchase.
    /// </summary>
    private long PriceAmount => DataManager.Need<ShopData>().TryGetValue(GoodsId, out var goods)
        ? ShopData.GetCurrentStepConsumeExtraAmount(goods, cardShopElementList.Count(static card => card.SoldOut)) : -1;

    protected override void OnCreate()
    {
        base.OnCreate();
        shuffleButton.onClick.Add(OnClickShuffleButton);
        cardSelectButton.onClick.Add(OnClickCardSelectButton);
        // The field is read at the click, so the popup gets the present dictionary even after a
        // shuffle has put another in its place.
        rewardHistoryButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIEventCardShopRewardHistoryPopup>(popup => popup.Initialized(rewardHistory)));
        totalRewardButton.onClick.Add(() =>
        {
            if (seasonInfo is { EventContentId: var id })
                UIManager.Instance.OpenAsync<UIEventCardShopRewardListPopup>(popup => popup.Initialized(id));
        });
        // A card knows nothing of its position; its index in the array is looked up when it
        // reports a click.
        foreach (var card in cardShopObjects)
            card.Selected += clicked => Select(Array.IndexOf(cardShopObjects, clicked));
    }

    protected override IEnumerable<(Picture Frame, string Address)> Pictures(EventContentSeasonInfo season) =>
    [
        (bgTexture, season.MainBgImagePath),
        (cardPanelBgTexture, season.CardBgImagePath),
        (titleImageTexture, InLanguage(season.MainIconParcelPath)),
    ];

    /// <summary>The server doesn't say what lies face down. Refused, the cards stay as they were.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (seasonInfo != null)
            yield return CoAskForCards(seasonInfo.EventContentId);
    }

    private IEnumerator CoAskForCards(long id)
    {
        // Without a session nothing is asked, and the list already held is dealt.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            yield return NetworkTaskManager.Request(new EventContentCardShopListNetworkTask { EventContentId = id });
        yield return CoDeal();
    }

    /// <summary>An empty table is of no use: once the player has read why there are no cards, they are asked for again.</summary>
    private IEnumerator CoFillTable(long id)
    {
        while (cardShopElementList.Count == 0)
        {
            // Loading has already asked once, so the wait comes first. It also stands outside the
            // check below, so that the loop still yields while IsWatched is false.
            yield return new WaitSeconds(SecondsBetweenAsking);
            if (IsWatched)
                yield return CoAskForCards(id);
        }
    }

    /// <summary>
    /// Null becomes an empty list, which the counts and searches here rely on. The places change
    /// only with the next CoDeal.
    /// </summary>
    public void SetCardShopElementList(List<CardShopElementDB>? list) => cardShopElementList = list ?? [];

    public void SetRewardHistoryInfo(Dictionary<long, List<ParcelInfo>>? rewardHistory) => this.rewardHistory = rewardHistory ?? [];

    private IEnumerator CoDeal()
    {
        for (var i = 0; i < cardShopObjects.Length; i++)
        {
            // Cards go to places by their position in the list, not by SlotNumber. A place without
            // a card is given null, which clears its Element and keeps SelectFirst from choosing
            // it.
            var card = i < cardShopElementList.Count ? cardShopElementList[i] : null;
            cardShopObjects[i].SceneObject.SetActive(card != null);
            yield return cardShopObjects[i].CoSetData(card);
        }
        SelectFirst();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
        // Without a session no request would be sent, and an empty table would keep the loop
        // waiting for nothing. With cards on the table it ends at once.
        if (seasonInfo != null && ZorvAccount.Instance.AccountInfo.SessionKey != null)
            StartRoutine(CoFillTable(seasonInfo.EventContentId));
    }

    /// <summary>
    /// Shuffling needs at least one sold card. Buying needs a known price, a selected card and
    /// enough in the purse: with 250 held and a price of 300 the button stays grey.
    /// </summary>
    public override void Refresh()
    {
        var (price, amount) = (Price, PriceAmount);
        ShowPurse(currencyIconSprite, currencyAmountLabel, price);
        ShowPrice(costIconSprites, costAmountLabels, price, amount);
        Allow(shuffleButton, cardShopElementList.Exists(static card => card.SoldOut));
        Allow(cardSelectButton, price != null && selectedCardShopObjectIndex >= 0
            && ZorvAccount.Instance.GetCurrentAssetCount(price) >= amount);
    }

    /// <summary>
    /// An index of -1 matches no place and so takes away every mark. Refresh follows because the
    /// buy button depends on the selection.
    /// </summary>
    private void Select(int index)
    {
        selectedCardShopObjectIndex = index;
        for (var i = 0; i < cardShopObjects.Length; i++)
            cardShopObjects[i].selectRoot.SetActive(i == index);
        Refresh();
    }

    /// <summary>
    /// FindIndex gives -1 when each card is sold or missing, which is the same value the field uses
    /// for no selection.
    /// </summary>
    private void SelectFirst() => Select(Array.FindIndex(cardShopObjects, static card => card.Element is { SoldOut: false }));

    // One card.

    private void OnClickCardSelectButton()
    {
        if (selectedCardShopObjectIndex >= 0 && cardShopObjects[selectedCardShopObjectIndex].Element is CardShopElementDB card
            && ZorvAccount.Instance.EventContentInfo.CheckCloseTime(seasonInfo!))
            StartRoutine(CoTurnOver(cardShopObjects[selectedCardShopObjectIndex], card.SlotNumber));
    }

    /// <summary>
    /// Buys the card in the given slot and shows what it was. The selection moves on only after the
    /// flip and the rewards, so the mark doesn't jump ahead while the player is still looking.
    /// </summary>
    private IEnumerator CoTurnOver(UIEventCardShopObject place, int slot)
    {
        var task = new EventContentCardShopPurchaseNetworkTask { EventContentId = seasonInfo!.EventContentId, SlotNumber = slot };
        CardShopElementDB card;
        // Input is held over request and flip, so that no second purchase starts meanwhile. The
        // hold ends before the rewards, which wait for the player, and also when the routine
        // leaves early.
        using (InputProtecter.Hold(InputLayer.Temp2))
        {
            yield return NetworkTaskManager.Request(task);
            // Without a card in the answer, list, history and selection stay as they were.
            if (task.Response?.CardShopElementDB == null)
                yield break;
            card = task.Response.CardShopElementDB;
            // Matched by SlotNumber, with the order kept. PriceAmount counts sold cards in this
            // list, so the next price follows from the new entry.
            cardShopElementList = [.. cardShopElementList.Select(old => old.SlotNumber == card.SlotNumber ? card : old)];
            rewardHistory[card.CardShopElementId] = task.Response.ParcelResultDB?.DisplaySequence ?? [];
            // Only the purse is brought up to date here; price and buttons follow with
            // SelectFirst.
            ShowPurse(currencyIconSprite, currencyAmountLabel, Price);
            yield return place.CoTurnOver(card);
        }
        yield return CoShowRewards(task.Response.ParcelResultDB);
        SelectFirst();
        var rarity = Events.TryGetCardShopExcelByUniqueId(card.CardShopElementId, out var row) ? row.Rarity : Rarity.N;
        // Rarity is added to Prize0 as a number, so the four conditions from there on must stay in
        // the order of the rarities. A rarity of 2 speaks Prize0 + 2, and anything above 3 counts
        // as 3.
        Speak(DialogCondition.Prize0 + Math.Clamp((int)rarity, 0, 3));
        TellOfChances(rarity, task.Response.CardShopPurchaseHistoryDBs);
    }

    /// <summary>After so many of the rare ones, others become likelier.</summary>
    private static void TellOfChances(Rarity rarity, List<CardShopPurchaseHistoryDB>? history)
    {
        // Compared for equality, so the message comes just when the count is reached: with a count
        // of 3, it comes at the third purchase and not at the second or fourth. The card just
        // turned must itself be of that rarity.
        var count = ConstData.EventData.CardShopProbWeightCount;
        if (rarity == ConstData.EventData.CardShopProbWeightRarity
            && history?.Exists(known => known.Rarity == rarity && known.PurchaseCount == count) == true)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(
                ScreenLooks.Localize("Probability_Changed_By_Acquiring_N_Rarity",
                    ScreenLooks.Localize($"Probability_Changed_CardName_{rarity}"), count), null));
    }

    // All anew.

    private void OnClickShuffleButton()
    {
        if (cardShopElementList.Exists(static card => card.SoldOut)
            && ZorvAccount.Instance.EventContentInfo.CheckCloseTime(seasonInfo!))
            StartRoutine(CoShuffle());
    }

    /// <summary>
    /// Input stays held to the very end, through both clips and the deal between them.
    /// </summary>
    private IEnumerator CoShuffle()
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp2);
        var task = new EventContentCardShopShuffleNetworkTask { EventContentId = seasonInfo!.EventContentId };
        yield return NetworkTaskManager.Request(task);
        // Without an answer, the old deal stays on the table together with its history.
        if (task.Response == null)
            yield break;
        rewardHistory = [];
        SetCardShopElementList(task.Response.CardShopElementDBs);
        // The old mark goes before the clip starts, and the Refresh within already reckons the
        // price by the new list.
        Select(-1);
        // The new cards are laid between the two clips, so their order in Clips matters. CoDeal
        // also selects the first card.
        yield return Utility.Play(shuffleAnimation, shuffleAnimation.Clips[0].Name, false, null);
        yield return CoDeal();
        yield return Utility.Play(shuffleAnimation, shuffleAnimation.Clips[1].Name, false, null);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.CardShop, SampleEvent.Shrine) is not EventContentSeasonInfo season
            || !Events.TryGetCardShopExcelListByEventContentId(season.EventContentId, out var rows))
            return;
        SetData(season.EventContentId);
        // One card for each place, with slots counted from 0. Only slot 1 names a row of the
        // table.
        SetCardShopElementList([.. cardShopObjects.Select((_, slot) => new CardShopElementDB
        {
            EventContentId = season.EventContentId,
            SlotNumber = slot,
            CardShopElementId = slot == 1 ? rows[0].UniqueId : 0,
        })]);
    }
}

/// <summary>
/// One place on the table. Element decides what is seen and whether a click counts, and only
/// CoSetData and CoTurnOver change it.
/// </summary>
public sealed class UIEventCardShopObject : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public SceneObject backRoot = null!, selectRoot = null!;
    [Bind] public Picture frontTexture = null!, backTexture = null!;

    /// <summary>The second clip is for the rarest cards.</summary>
    [Bind] public ClipPlayer flipAnimation = null!;

    /// <summary>Null without a card.</summary>
    public CardShopElementDB? Element { get; private set; }

    /// <summary>
    /// Raised only for a card that is there and not yet sold.
    /// </summary>
    public event Action<UIEventCardShopObject>? Selected;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    protected override void OnCreate() => button.onClick.Add(() =>
    {
        if (Element is { SoldOut: false })
            Selected?.Invoke(this);
    });

    public IEnumerator CoSetData(CardShopElementDB? element)
    {
        // Set before the pictures are loaded, because CoLoadFront reads it.
        Element = element;
        if (element == null)
            yield break;
        // The back comes from the event's first row and not from the card itself, so the backs are
        // alike and give nothing away.
        var back = Events.TryGetCardShopExcelListByEventContentId(element.EventContentId, out var rows)
            && Events.TryGetCardExcel(rows[0].CardGroupId, out var card) ? card.BackIconPath : "";
        yield return CoLoad(backTexture, back);
        yield return CoLoadFront();
        // The end of the flip clip is face up and its start face down. A sold card is thus shown
        // turned without playing the clip.
        Utility.SampleAnimation(flipAnimation, flipAnimation.Clips[0].Name, element.SoldOut ? 1 : 0);
        button.isColliderEnabled = !element.SoldOut;
    }

    /// <summary>
    /// The front is loaded before the flip begins, or the card would turn to an empty face. The new
    /// Element must be marked SoldOut, as CoLoadFront gives no picture otherwise.
    /// </summary>
    public IEnumerator CoTurnOver(CardShopElementDB element)
    {
        Element = element;
        selectRoot.SetActive(false);
        button.isColliderEnabled = false;
        yield return CoLoadFront();
        var isRarest = Events.TryGetCardShopExcelByUniqueId(element.CardShopElementId, out var row) && row.Rarity == Rarity.SSR;
        SoundManager.Instance.PlayUISound(isRarest ? "EVENT_PRIZE" : "EVENT_CARD");
        yield return Utility.Play(flipAnimation, flipAnimation.Clips[isRarest ? 1 : 0].Name, false, null);
    }

    /// <summary>
    /// An unsold card, or one whose row isn't found, gets an empty address and with it an empty
    /// front.
    /// </summary>
    private IEnumerator CoLoadFront() => CoLoad(frontTexture, Element is { SoldOut: true } element
        && Events.TryGetCardShopExcelByUniqueId(element.CardShopElementId, out var row) && Events.TryGetCardExcel(row.CardGroupId, out var card)
            ? card.IconPath : "");

    private static IEnumerator CoLoad(Picture frame, string address)
    {
        // Cleared first, so that the picture of an earlier card doesn't stay while the new one
        // loads or when there is none.
        frame.Texture = null;
        if (address == "")
            yield break;
        var load = new Answer<Texture?>(done => ResourceService.LoadAsync(address, done));
        yield return load;
        frame.Texture = load.Value;
    }
}
