/*
 * Carries what screens for drawing with event coins have in common: the season, the student, the
 * pictures and the display of prices and rewards. A derived screen names its dialog category,
 * content type and pictures. SetData has to come before Co_Loading, which reads seasonInfo to load
 * the pictures and place the student; OnOpened then lets her begin. Without a season these steps
 * are passed over. The static helpers keep no state of their own, but CoShowRewards clears a flag
 * shared by the session.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Where chance decides what an event's coins bring, with a student that has an opinion on it.</summary>
public abstract class UIEventDraw : UIBase
{
    [Bind] public SpineChatDialogContainerEvent spineChatContainerEvent = null!;
    [Bind] public Transform spineOffsetTransform = null!, dialogOffsetTransform = null!;

    /// <summary>Null for an event that has no such thing.</summary>
    protected EventContentSeasonInfo? seasonInfo;

    protected abstract DialogCategory Category { get; }

    /// <summary>
    /// Chooses both the season in SetData and the student's offsets in Co_Loading.
    /// </summary>
    protected abstract EventContentType ContentType { get; }

    /// <summary>
    /// The frames to fill and where their textures come from. An empty address is allowed and
    /// leaves its frame untouched.
    /// </summary>
    protected abstract IEnumerable<(Picture Frame, string Address)> Pictures(EventContentSeasonInfo season);

    public void SetData(long eventContentId) =>
        DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, ContentType, out seasonInfo);

    /// <summary>All at once; what is missing holds nothing up.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (seasonInfo is not EventContentSeasonInfo season)
            yield break;
        // ToList creates all the answers here, before the student is fetched. Left lazy, each
        // would be created only when the loop below reaches it, one after another.
        var pictures = Pictures(season).Where(static picture => picture.Address != "").Select(static picture =>
            (picture.Frame, Load: new Answer<Texture?>(done => ResourceService.LoadAsync(picture.Address, done)))).ToList();
        yield return EventStudent.CoFetch(spineChatContainerEvent, () => spineChatContainerEvent.SetRandomCharacter(season, Category));
        // Her offsets are looked up by CharacterId, which is chosen during the fetch, so this
        // can't come earlier.
        DataManager.Need<EventContentData>().TryGetSpineDialogOffsetExcel(season.EventContentId, ContentType,
            spineChatContainerEvent.CharacterId, out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
        foreach (var (frame, load) in pictures)
        {
            yield return load;
            frame.Texture = load.Value;
        }
    }

    /// <summary>
    /// An address "Title" becomes "Title_" and the language. An empty one stays empty, so that
    /// Co_Loading still recognises it as no picture.
    /// </summary>
    protected static string InLanguage(string address) => address == "" ? "" : $"{address}_{GameSetting.Language}";

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo != null)
            spineChatContainerEvent.OnOpened(Category, seasonInfo);
    }

    /// <summary>
    /// Goes by OriginalEventContentId and not by the EventContentId used for the tables; 0 without
    /// a season.
    /// </summary>
    public override void PlayBGM() => PlayBGMByEventId(seasonInfo?.OriginalEventContentId ?? 0);

    protected void Speak(DialogCondition condition) => spineChatContainerEvent.PlayDialogOnPurchase(Category, condition);

    // Prices: only their first thing is asked for.

    protected static ParcelInfo? PriceOf(long goodsId) =>
        DataManager.Need<ShopData>().TryGetValueGoodsCost(goodsId, out var cost) ? cost.ParcelInfos.FirstOrDefault() : null;

    /// <summary>
    /// What the player holds of the thing the price asks for, as in 12,345 whatever the system's
    /// culture. Without a price the label is emptied.
    /// </summary>
    protected static void ShowPurse(Sprite icon, Label amount, ParcelInfo? price)
    {
        UIService.SetParcelInfoCostSprite(icon, price);
        amount.Text = price == null ? "" : ZorvAccount.Instance.GetCurrentAssetCount(price).ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// The amount is passed apart from the price, because a screen may reckon it by itself, as the
    /// card shop does with its rising steps.
    /// </summary>
    protected static void ShowPrice(Sprite[] icons, Label[] amounts, ParcelInfo? price, long amount)
    {
        foreach (var icon in icons)
            UIService.SetParcelInfoCostSprite(icon, price);
        foreach (var label in amounts)
            label.Text = price == null ? "" : amount.ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>A grey button takes no touches: the server would only refuse.</summary>
    protected static void Allow(ButtonActivator button, bool isActive)
    {
        button.IsActive = isActive;
        button.SetButtonColliderActive(isActive);
    }

    /// <summary>Ends when the player has seen them, and has read that some went to the mailbox.</summary>
    internal static IEnumerator CoShowRewards(ParcelResultDB? result)
    {
        // Waits until the reward display calls done. Without a result it is still called, with
        // null for sequence and new characters.
        yield return new Answer(done => UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence,
            result?.CharacterNewUniqueIds, done));
        if (!SessionTask.NotificationFlag.HasFlag(ServerNotificationFlag.InventoryFullRewardMail))
            yield break;
        // Cleared so that the next rewards don't bring the same message again. The other flags
        // stay as they are.
        SessionTask.NotificationFlag &= ~ServerNotificationFlag.InventoryFullRewardMail;
        UIManager.Instance.OpenMessagePopup("Alert_SendToMailBox", []);
    }
}
