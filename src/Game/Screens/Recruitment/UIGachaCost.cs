/*
 * Fills the price part of a draw button: the cost, the icon of the currency or ticket, the number
 * held, and a line that tells how long the offer lasts. Callers choose an entry point by the kind
 * of banner: Show, ShowTickets or ShowToken. These three pass a list of parcels to ShowPrice,
 * which looks at the first entry alone, and then settle remainRoot, which free offers, tickets and
 * tokens share.
 */
using System.Globalization;

namespace Zorv.Screens;

public enum GachaOffer
{
    Paid,
    Free,
    Tutorial,
}

/// <summary>A button that draws, with its price.</summary>
public sealed class UIGachaCost : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Label costLabel = null!;
    [Bind] public SceneObject currencyIcon = null!;
    [Bind] public Picture ticketIcon = null!;
    [Bind(Optional = true)] public SceneObject? price, free;
    [Bind(Optional = true)] public Label? heldLabel;
    [Bind] public SceneObject remainRoot = null!;
    [Bind] public Label remainLabel = null!;

    /// <summary>What is free until then tells how long; an end that is years away tells nothing.</summary>
    private static readonly TimeSpan LongestTold = TimeSpan.FromDays(366);

    public void Show(long goodsId, GachaOffer offer, DateTime? freeUntil)
    {
        var prices = GachaPayment.Prices(goodsId);
        Utility.SetActive(price, offer == GachaOffer.Paid);
        Utility.SetActive(free, offer != GachaOffer.Paid);
        // Runs for a free or tutorial offer as well, so that label and icon do not keep the values
        // of the banner shown before.
        ShowPrice(prices);
        if (offer == GachaOffer.Paid)
            SetTicketRemainDate(prices);
        else
            SetFreeRemainDate(offer == GachaOffer.Free ? freeUntil - ClientTimeWatch.Instance.CurrentTime : null);
    }

    private void SetFreeRemainDate(TimeSpan? left)
    {
        // A comparison with null is false, so a tutorial, or a free offer without an end, hides
        // the line. The same test is what makes left!.Value valid below.
        remainRoot.SetActive(left > TimeSpan.Zero && left < LongestTold);
        if (remainRoot.ActiveSelf)
            remainLabel.Text = ScreenLooks.Localize("UI_RecruitShop_FreeRecruit_RemainTime", UIService.GetRemainTimeText(left!.Value));
    }

    /// <summary>A banner that takes nothing but tickets also tells how many there are.</summary>
    public void ShowTickets(long goodsId)
    {
        var prices = GachaPayment.Tickets(goodsId);
        // With no priced ticket in the list, the button still names one: the first id that the
        // banner accepts, at an amount of at least 1. That stand-by goes to ShowPrice only; the
        // held count and the expiry below still come from the empty list.
        if (prices.Count == 0 && GachaService.TryGetAvailableGachaTicketIds(ClientTimeWatch.Instance.CurrentTime, goodsId, out var ids)
            && DataManager.Need<ShopData>().TryGetGachaTicketAmount(goodsId, out var amount))
            ShowPrice([new ParcelInfo(ParcelType.Item, ids[0], Math.Max(1, amount))]);
        else
            ShowPrice(prices);
        ShowHeld(GachaPayment.Held(prices));
        SetTicketRemainDate(prices);
    }

    public void ShowHeld(long count) => Utility.SetText(heldLabel, string.Create(CultureInfo.InvariantCulture,
        $"{ScreenLooks.Localize("UI_Gacha_Popup_Info_QUANTITY")} {count}"));

    /// <summary>One of the banner's own item. `told` stands for its number, `left` is how long it can still be used.</summary>
    public void ShowToken(long tokenId, string told, TimeSpan? left)
    {
        ShowPrice([new ParcelInfo(ParcelType.Item, tokenId, 1)]);
        // Has to follow ShowPrice, which has just written "1" here.
        costLabel.Text = told;
        remainRoot.SetActive(left > TimeSpan.Zero);
        if (left is TimeSpan time)
            remainLabel.Text = ScreenLooks.Localize("UI_Gacha_SelectRecruit_RemainTime_UseTicket", UIService.GetRemainTimeText(time));
    }

    private void ShowPrice(List<ParcelInfo> prices)
    {
        // An empty list gives the amount 0 and the currency icon, since a null type is not Item.
        var first = prices.FirstOrDefault();
        var isTicket = first?.Key.Type == ParcelType.Item;
        costLabel.Text = (first?.Amount ?? 0).ToString("N0", CultureInfo.InvariantCulture);
        currencyIcon.SetActive(!isTicket);
        Utility.SetActive(ticketIcon, isTicket);
        if (isTicket && DataManager.Need<ItemData>().TryGetData(first!.Key.Id, out var item))
            UIService.SetItemParcelTexture(ticketIcon, item.Icon);
    }

    /// <summary>Of the ticket that expires first.</summary>
    private void SetTicketRemainDate(List<ParcelInfo> parcels)
    {
        var now = ClientTimeWatch.Instance.CurrentTime;
        // Tickets without item data or an end date count as DateTime.MaxValue, and so does an
        // empty list; if the minimum is still MaxValue, nothing expires and the line is hidden.
        var ends = parcels.Where(static parcel => parcel.Key.Type == ParcelType.Item)
            .Select(static parcel => DataManager.Need<ItemData>().TryGetData(parcel.Key.Id, out var item)
                && !string.IsNullOrEmpty(item.ExpirationDateTime) ? TimeService.Parse(item.ExpirationDateTime) : DateTime.MaxValue)
            .DefaultIfEmpty(DateTime.MaxValue).Min();
        remainRoot.SetActive(ends > now && ends != DateTime.MaxValue);
        if (!remainRoot.ActiveSelf)
            return;
        var left = ends - now;
        // Only the largest unit is told: 2 days 5 hours gives 2 days, 5 hours 40 minutes gives 5
        // hours, and less than an hour gives a text without a number.
        remainLabel.Text = left.Days > 0
            ? ScreenLooks.Localize("UI_Gacha_RemainTime_UseTicketLimit_Info", left.Days)
            : left.Hours > 0 ? ScreenLooks.Localize("UI_Gacha_RemainTime_UseTicketLimit_Hours_Info", left.Hours)
            : ScreenLooks.Localize("UI_Gacha_RemainTime_UseTicketLimit_Min_info");
    }
}
