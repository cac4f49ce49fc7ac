/*
 * Asks for consent before tickets are spent, or says that there are too few. The opener calls
 * InitType01 when one of several tickets may pay, or InitType02 for a fixed one; both work out
 * what the player owns and let Fill choose the layout, buttons and picture. The popup spends
 * nothing itself: the use button closes it and runs the callback kept by Fill.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>Asks before tickets are used, and tells how many there are.</summary>
public sealed class UIPopup_TicketUse : UIBase
{
    [Bind] public SceneObject type01 = null!, type02 = null!;
    [Bind] public Label messageLabel = null!;
    [Bind] public Label[] hasTicketLabel = [];
    [Bind] public Label afterHasCountLabel = null!, consumeCountLabel = null!;
    [Bind] public Picture[] images = [];
    [Bind] public ZorvButton useBtn = null!, cancelBtn = null!, notEnoughConfirmBtn = null!;

    private Action? confirmAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelBtn.onClick.Add(Close);
        notEnoughConfirmBtn.onClick.Add(Close);
        useBtn.onClick.Add(() =>
        {
            Close();
            confirmAction?.Invoke();
        });
    }

    private void Close() => UIManager.Instance.Close(this);

    /// <summary>
    /// An item that the inventory does not hold counts as 0.
    /// </summary>
    private static long CountOf(long itemId) => ZorvAccount.Instance.ItemInventory.FindItem(itemId)?.StackCount ?? 0;

    /// <summary>Any of these parcels can pay; the first that covers the price does.</summary>
    public void InitType01(string messageKey, List<ParcelInfo> availableParcels, Action? confirm)
    {
        // Only tickets whose own stack covers their price count. With 3 owned of a ticket priced 1
        // and 4 of one priced 10, total is 3 and the label for what remains shows 3 - 1 = 2. If
        // none covers its price, both read 0 and the use button is hidden.
        var usable = availableParcels.FindAll(static parcel => CountOf(parcel.Key.Id) >= parcel.Amount);
        var total = usable.Sum(static parcel => CountOf(parcel.Key.Id));
        Fill(true, messageKey, total > 0, usable.FirstOrDefault(), confirm);
        foreach (var label in hasTicketLabel)
            label.Text = total.ToString(CultureInfo.InvariantCulture);
        afterHasCountLabel.Text = Math.Clamp(total - (usable.FirstOrDefault()?.Amount ?? 0), 0, total)
            .ToString(CultureInfo.InvariantCulture);
    }

    public void InitType02(string messageKey, ParcelInfo costParcelInfo, Action? confirm)
    {
        var owned = CountOf(costParcelInfo.Key.Id);
        // The ticket is passed on even when too few are owned, so its picture still shows.
        Fill(false, messageKey, owned >= costParcelInfo.Amount, costParcelInfo, confirm);
        foreach (var label in hasTicketLabel)
            label.Text = $"{ScreenLooks.Localize("UI_GACHABOXUSE_ITEM_AMOUNT")} : {owned}";
        consumeCountLabel.Text = costParcelInfo.Amount.ToString(CultureInfo.InvariantCulture);
    }

    private void Fill(bool isFirst, string messageKey, bool isEnough, ParcelInfo? ticket, Action? confirm)
    {
        confirmAction = confirm;
        type01.SetActive(isFirst);
        type02.SetActive(!isFirst);
        Utility.SetActive(useBtn, isEnough);
        Utility.SetActive(cancelBtn, isEnough);
        Utility.SetActive(notEnoughConfirmBtn, !isEnough);
        // Comes after the buttons are switched, so that the row is laid out for those now showing.
        useBtn.GetComponentInParent<Flow>()?.Arrange();
        messageLabel.Text = ScreenLooks.Localize(messageKey);
        if (ticket != null && DataManager.Need<ItemData>().TryGetData(ticket.Key.Id, out var row))
            foreach (var image in images)
                UIService.SetItemParcelTexture(image, row.Icon);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        InitType01("UIGachaShop_RequiredAmount_NormalTicket", [new(ParcelType.Item, 10, 1)], null);
    }
}
