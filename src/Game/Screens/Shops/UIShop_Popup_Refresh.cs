/*
 * Shows the price of a shop refresh and how many are left, and runs the caller's action on Ok.
 * Initialize has to be called first, since it supplies both the texts and the action. ShopIcons
 * finds the picture of a currency or an item and serves the count popup too.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Asks before new products are paid for.</summary>
public sealed class UIShop_Popup_Refresh : UIBase
{
    [Bind] public Label Count = null!;
    [Bind] public Label Cost = null!;
    [Bind] public ZorvButton ButtonCancel = null!;
    [Bind] public ZorvButton ButtonOk = null!;
    [Bind(Optional = true)] public ZorvButton? ButtonX;
    [Bind] public Picture Icon = null!;

    private Action? okAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonOk.onClick.Add(OnClickOk);
        ButtonCancel.onClick.Add(OnBack);
        ButtonX?.onClick.Set(OnBack);
    }

    /// <summary>`count` were used of `countLimit`.</summary>
    public void Initialize(ParcelCost cost, long count, long countLimit, Action action)
    {
        okAction = action;
        // With 1 of 4 used it reads 3/4; it stops at 0 if more were used than allowed.
        Count.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Max(0, countLimit - count)}/{countLimit}");
        // Only the first parcel is shown. An empty cost hides the icon and leaves the price blank.
        var price = cost.ParcelInfos.FirstOrDefault();
        ShopIcons.Show(Icon, price?.Key ?? ParcelKeyPair.Empty);
        Cost.Text = price?.Amount.ToString("N0", CultureInfo.InvariantCulture) ?? "";
    }

    /// <summary>
    /// Doesn't close the popup itself; that is left to the action.
    /// </summary>
    public void OnClickOk() => okAction?.Invoke();

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialize(new ParcelCost(new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.Gem, 20)), 1, 4, static () => { });
    }
}

/// <summary>Pictures of what is paid with.</summary>
internal static class ShopIcons
{
    public static void Show(Picture picture, ParcelKeyPair parcel)
    {
        // Switched on first, because an earlier call may have hidden it for a parcel without a
        // picture.
        picture.Enabled = true;
        if (parcel.Type == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(parcel.Id, out var item))
            UIService.SetItemParcelTexture(picture, item.Icon);
        else if (parcel.Type == ParcelType.Currency && DataManager.Need<CurrencyData>().TryGetValue(parcel.Id, out var currency))
            UIService.SetCurrencyParcelTexture(picture, currency.Icon);
        else
            picture.Enabled = false;
    }
}
