/*
 * Sells random fortunes within an event. OpenEventFortuneGachaShop looks up the season and the
 * shop's own row and hands both to a screen whose template is named in that row. On the barrel
 * screen Refresh sets purse, price and button; a click starts CoDraw, which asks the server, lets
 * CoPresent play barrel and paper by grade, shows the rewards and ends in Refresh. SetData has to
 * run before pictures or prices are read, since they come from the rows it keeps.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Fortunes for a price. Each event that tells them has a class and a template of its own.</summary>
public abstract class UIEventFortuneGachaShop : UIEventDraw
{
    [Bind] public Picture titleImageTexture = null!, mainBgImageTexture = null!, shopBgImageTexture = null!, bucketImageTexture = null!;

    private EventContentFortuneGachaModifyInfo? fortuneGachModifyInfo;

    protected override DialogCategory Category => DialogCategory.UIEventFortuneGachaShop;

    protected override EventContentType ContentType => EventContentType.FortuneGachaShop;

    /// <summary>Each event has a screen of its own.</summary>
    public static void OpenEventFortuneGachaShop(long eventContentId)
    {
        var events = DataManager.Need<EventContentData>();
        // Both rows are required: if either is missing for this id, nothing opens.
        if (events.TryGetSeasonInfo(eventContentId, EventContentType.FortuneGachaShop, out var season)
            && events.TryGetFortuneGachaModifyInfo(eventContentId, out var shop))
            UIManager.Instance.OpenAsync<UIEventFortuneGachaShop>(beforeLoading: screen => screen.SetData(season, shop),
                name: shop.UsePrefabName);
    }

    public void SetData(EventContentSeasonInfo seasonInfo, EventContentFortuneGachaModifyInfo fortuneGachaModifyInfo) =>
        (this.seasonInfo, fortuneGachModifyInfo) = (seasonInfo, fortuneGachaModifyInfo);

    /// <summary>
    /// Without a shop row the last two frames get an empty address. Of the four, the title alone
    /// goes through InLanguage.
    /// </summary>
    protected override IEnumerable<(Picture Frame, string Address)> Pictures(EventContentSeasonInfo season) =>
    [
        (titleImageTexture, InLanguage(season.MainIconParcelPath)),
        (mainBgImageTexture, season.MainBgImagePath),
        (shopBgImageTexture, fortuneGachModifyInfo?.ShopBgImagePath ?? ""),
        (bucketImageTexture, fortuneGachModifyInfo?.BucketImagePath ?? ""),
    ];
}

/// <summary>A barrel is rolled until a slip of paper falls out of it.</summary>
public sealed class UIEventFortuneGachaShop_809 : UIEventFortuneGachaShop
{
    private const int WorstGrade = 0, BestGrade = 5;

    [Bind] public Sprite currencyIconSprite = null!;
    [Bind] public Label currencyAmountLabel = null!, omikujiDescriptionLabel = null!;
    [Bind] public Sprite[] costIconSprites = [];
    [Bind] public Label[] costAmountLabels = [];
    [Bind] public ButtonActivator rollBarrelButton = null!;

    /// <summary>The barrel; a good slip of paper; a bad one.</summary>
    [Bind] public ClipPlayer omikujiAnimation = null!;
    [Bind] public Picture omikujiPaperTexture = null!;
    [Bind] public SceneObject fxLuck1_4Root = null!, fxLuck5Root = null!;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    /// <summary>
    /// Looked up anew at each use; empty without a season or without rows, so callers need no null
    /// check.
    /// </summary>
    private List<EventContentFortuneGachaShopInfo> Fortunes =>
        seasonInfo != null && Events.TryGetFortuneGachaShopInfo(seasonInfo.EventContentId, out var rows) ? rows : [];

    /// <summary>
    /// Read from the first row alone, so the rows of one event have to share a price. Null when
    /// there are no rows.
    /// </summary>
    private ParcelInfo? Price => Fortunes is [var first, ..] ? PriceOf(first.CostGoodsId) : null;

    protected override void OnCreate()
    {
        base.OnCreate();
        rollBarrelButton.onClick.Add(OnClickRollBarrelButton);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
    }

    /// <summary>
    /// Otherwise the effect of the last draw would still be on when the screen is shown again.
    /// </summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        HideLuck();
    }

    private void HideLuck()
    {
        fxLuck1_4Root.SetActive(false);
        fxLuck5Root.SetActive(false);
    }

    public override void Refresh()
    {
        var price = Price;
        ShowPurse(currencyIconSprite, currencyAmountLabel, price);
        ShowPrice(costIconSprites, costAmountLabels, price, price?.Amount ?? 0);
        // Owning exactly the price is enough: at a price of 10, 10 allows a roll and 9 doesn't. An
        // unknown price blocks the button.
        Allow(rollBarrelButton, price != null && ZorvAccount.Instance.GetCurrentAssetCount(price) >= price.Amount);
    }

    private void OnClickRollBarrelButton()
    {
        // Checked at the click, because the event can close while the screen stands open.
        if (seasonInfo != null && ZorvAccount.Instance.EventContentInfo.CheckCloseTime(seasonInfo))
            StartRoutine(CoDraw(seasonInfo.EventContentId));
    }

    private IEnumerator CoDraw(long id)
    {
        HideLuck();
        // Stays off through request, animation and rewards; the Refresh on either way out decides
        // anew from what is left.
        rollBarrelButton.IsActive = false;
        spineChatContainerEvent.ChatDialog?.Clear(true);
        var task = new EventContentFortuneGachaPurchaseNetworkTask { EventContentId = id };
        // Input is held until the paper has been shown. Leaving the block releases it, also by the
        // yield break, so the rewards come up with input free.
        using (InputProtecter.Hold(InputLayer.Temp2))
        {
            yield return NetworkTaskManager.Request(task);
            // No response means no draw to show: the button is restored and no rewards follow.
            if (task.Response == null)
            {
                Refresh();
                yield break;
            }
            ShowPurse(currencyIconSprite, currencyAmountLabel, Price);
            // What was drawn is paid, even if what is written on it is unknown.
            if (Fortunes.Find(row => row.UniqueId == task.Response.FortuneGachaShopUniqueId) is EventContentFortuneGachaShopInfo fortune
                && Events.TryGetFortuneGachaInfo(fortune.FortuneGachaGroupId, out var paper))
                yield return CoPresent(fortune.Grade, paper);
        }
        MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
        yield return CoShowRewards(task.Response.ParcelResultDB);
        Refresh();
    }

    /// <summary>
    /// Grade 0 plays clip 2 without an effect and speaks Luck0; grade 3 plays clip 1 with the 1 to
    /// 4 effect and speaks Luck1 + 2; grade 5 plays clip 1 with its own effect and speaks Luck1 +
    /// 4.
    /// </summary>
    private IEnumerator CoPresent(int grade, EventContentFortuneGachaInfo paper)
    {
        var load = new Answer<Texture?>(done => ResourceService.LoadAsync(InLanguage(paper.IconPath), done));
        SoundManager.Instance.PlayUISound("EVENT_BARREL");
        yield return CoPlay(0);
        // Waited for before the paper's clip starts, so that the slip doesn't appear with the
        // picture of an earlier draw.
        yield return load;
        omikujiPaperTexture.Texture = load.Value;
        omikujiDescriptionLabel.Text = DataManager.Need<LocalizeEtcData>().GetDescription(paper.LocalizeEtcId);
        fxLuck1_4Root.SetActive(grade is not (WorstGrade or BestGrade));
        fxLuck5Root.SetActive(grade == BestGrade);
        yield return CoPlay(grade == WorstGrade ? 2 : 1);
        // Needs Luck1 and the four values after it to be consecutive and in order of grade.
        Speak(grade is > WorstGrade and <= BestGrade ? DialogCondition.Luck1 + (grade - 1) : DialogCondition.Luck0);
    }

    /// <summary>
    /// Clips are chosen by position, so their order in the template matters: barrel, good paper,
    /// bad paper.
    /// </summary>
    private IEnumerator CoPlay(int clip) => Utility.Play(omikujiAnimation, omikujiAnimation.Clips[clip].Name, false, null);

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.FortuneGachaShop, SampleEvent.Shrine) is EventContentSeasonInfo season
            && Events.TryGetFortuneGachaModifyInfo(season.EventContentId, out var shop))
            SetData(season, shop);
    }
}
