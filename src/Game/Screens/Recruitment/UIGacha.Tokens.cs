/*
 * Serves the two kinds of DirectPayGacha banner, which IsNewbie tells apart, and ties both to the
 * item named by the row's DirectPayInvisibleTokenId. TokenOf looks that item up afresh at each
 * use, and whether it finds one decides the period text, the state of the newcomer's button and
 * what a click leads to. ConnectTokenButtons wires the clicks and redraws the screen when an
 * ItemSelectTicketResponseMessage arrives. The banner list itself, the selected row and RefreshUI
 * are shared with the rest of the class.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Recruitments that take an item of their own: the newcomer's, and the one where the player names a student.</summary>
public sealed partial class UIGacha
{
    /// <summary>Told once while the game runs, not at each look at the banner.</summary>
    private static readonly HashSet<long> graceTimeAlertAlreadyShowed = [];

    [Bind] public UIGachaCost newGacha = null!, threeStarSelect = null!;

    private static AccountDB? Owner => ZorvAccount.Instance.AccountInfo.AccountDB;

    /// <summary>
    /// Together with IsChoice this splits the DirectPayGacha rows in two; a row of another category
    /// is neither.
    /// </summary>
    private static bool IsForNewcomers(ShopRecruitExcel row) => row is { CategoryType: ShopCategoryType.DirectPayGacha, IsNewbie: true };

    private static bool IsChoice(ShopRecruitExcel row) => row is { CategoryType: ShopCategoryType.DirectPayGacha, IsNewbie: false };

    private static ItemObject? TokenOf(ShopRecruitExcel row) => ZorvAccount.Instance.ItemInventory.FindItem(row.DirectPayInvisibleTokenId);

    private void ConnectTokenButtons()
    {
        newGacha.button.onClick.Add(OnClickNewGachaButton);
        threeStarSelect.button.onClick.Add(OnClickThreeStarSelectTicketUseButton);
        this.Hear<ItemSelectTicketResponseMessage>(_ => RefreshUI());
    }

    // The newcomer's.

    /// <summary>It begins with the account, or with its own release if that came later. An invitation serves a little longer.</summary>
    private static string NewbiePeriodOf(ShopRecruitExcel row)
    {
        if (Owner is not AccountDB account)
            return "";
        // A release date that can't be parsed counts as not later, so the text then says that the
        // period starts with the account. The comparison is strict: a release at the very moment
        // of creation also gives the account's text.
        var isLater = NewbieContentService.TryParseReleaseDateString(ConstData.NewbieContentData.NewbieGachaReleaseDate, out var release)
            && release > account.CreateDate;
        var start = isLater ? Form("UI_Gacha_Period_Start", release) : ScreenLooks.Localize("UI_NewbieGacha_Period_Start");
        // Holding the token switches the end shown from the newcomer's period to the longer date
        // until which the token may be used. Without it the plain end date is shown, with no time
        // of day.
        if (TokenOf(row) != null)
            return $"{start}～{Form("UI_NewbieGacha_Period_GraceTime", NewbieContentService.GetUseNewbieGachaTokenEndDate(account))}";
        var end = NewbieContentService.GetNewbiePeriodEndDate(account).ToString("yyyy/MM/dd", CultureInfo.InvariantCulture);
        return $"{start}～{end} {ScreenLooks.Localize("UI_NewbieGacha_Period_End")}";
    }

    private void SetNewGachaButton(ShopRecruitExcel row)
    {
        var isHeld = TokenOf(row) != null;
        newGacha.ShowToken(row.DirectPayInvisibleTokenId,
            ScreenLooks.Localize(isHeld ? "UI_NewbieRecruit_GraceTime_Button" : "UI_NewbieRecruit_Used_Button"), null);
        // Only the collider is switched, so without the token the button stays in view with its
        // "used" text but takes no taps.
        newGacha.button.isColliderEnabled = isHeld;
    }

    private void OnClickNewGachaButton()
    {
        GoodsId = SelectedGachaTab.TenGachaGoodsId;
        FreeRecruitId = null;
        if (TokenOf(SelectedGachaTab) != null)
            AskBuyGachaUseInvisibleToken();
    }

    private void AskBuyGachaUseInvisibleToken()
    {
        // The right to use the token is checked against the clock again here, since the button was
        // drawn earlier and may be out of date.
        if (Owner is not AccountDB account || !NewbieContentService.CanUseNewbieGachaToken(Now, account))
        {
            // Its time ended while it was looked at.
            RefreshUI();
            return;
        }
        // The property outlives a visit to the points exchange, where it is set to true; it must
        // be false before this draw, or the reveal would read the exchange's bonuses.
        IsRecruit = false;
        var end = NewbieContentService.GetUseNewbieGachaTokenEndDate(account).ToString(DateForm, CultureInfo.InvariantCulture);
        UIManager.Instance.OpenMessagePopup("UI_NewbieGacha_GraceTime_Confirm", [end], RequestBuyGacha, static () => { });
    }

    // The student of choice.

    private void SetThreeStartSelectButtons(ShopRecruitExcel row)
    {
        // Stays null when no item is held or the item has no expiry. A null compared with
        // TimeSpan.Zero gives false, so the alert below is then skipped and left.Value is never
        // read as null.
        var left = TokenOf(row) is { HasExpirationDateTime: true } token ? token.ExpirationDateTime - Now : (TimeSpan?)null;
        threeStarSelect.ShowToken(row.DirectPayInvisibleTokenId, "1", left);
        threeStarSelect.ShowHeld(GachaPayment.CountOf(row.DirectPayInvisibleTokenId));
        // Add stands last on purpose: it records the row's id only when time is left and the
        // screen is open, so a refresh before opening doesn't use up the one alert. With two hours
        // left, the first refresh adds the id and shows the popup; the next gets false from Add.
        if (left > TimeSpan.Zero && UIManager.Instance.IsOpened<UIGacha>() && graceTimeAlertAlreadyShowed.Add(row.Id))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(
                $"{ScreenLooks.Localize("UI_Popup_SelectRecruit_Proceed_Alert")}\n"
                + ScreenLooks.Localize("UI_Popup_SelectRecruit_RemainTime", UIService.GetRemainTimeText(left.Value)), null));
    }

    private void OnClickThreeStarSelectTicketUseButton()
    {
        // The row is kept in a local because the popup's callback may run later, when another
        // banner could be selected.
        var row = SelectedGachaTab;
        if (TokenOf(row) == null)
            UIManager.Instance.OpenMessagePopup("UI_Popup_SelectRecruit_NotHave_Ticket");
        else
            UIManager.Instance.OpenAsync<UIPopup_GachaCharList>(popup =>
                popup.SetData(row.DirectPayInvisibleTokenId, UIGachaResult.PickupBonuses(row)));
    }

    /// <summary>Such a banner, for a player that has its item or has used it.</summary>
    public void SampleToken(int banner, bool isHeld)
    {
        var account = SampleAccount.Fill();
        account.AccountInfo.AccountDB ??= new AccountDB { CreateDate = ServerClock.Now.AddDays(-2) };
        // The entry sent to Sync has the token's ids but no count. This must come before Init,
        // which sorts the banners and draws the buttons by what is held.
        if (!isHeld && TokenOf(Shop.FindShopRecruitExcel(banner)) is ItemObject token)
            account.ItemInventory.Sync([new ItemDB { ServerId = token.ServerId, UniqueId = token.UniqueId }], false);
        Init(banner);
    }

    /// <summary>As if the item would expire, which none does by now.</summary>
    public void SampleExpiry() =>
        threeStarSelect.ShowToken(SelectedGachaTab.DirectPayInvisibleTokenId, "1", TimeSpan.FromDays(3.5));
}
