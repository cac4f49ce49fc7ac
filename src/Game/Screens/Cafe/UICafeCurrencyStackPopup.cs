/*
 * Shows the stored currency of the cafe, its hourly yield and its limit, and lets the player
 * collect it. Refresh works all of this out from the cached cafe and the server's clock, on
 * opening and again when a receive request is answered. The figures do not move between those
 * calls.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The cafe's till: what lies in it, how fast it fills, and the button that empties it.</summary>
public sealed class UICafeCurrencyStackPopup : UIBase
{
    [Bind] public UICafeCurrencyStackElement[] elements = [];
    [Bind] public ButtonActivator receiveButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        receiveButton.onClick.Add(() => NetworkTaskManager.Send(new CafeReceiveCurrencyNetworkTask(), _ => Refresh()));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
    }

    public override void Refresh()
    {
        // The answer to a receive request can come after this popup is gone, hence the test of
        // this. With no cafe cached, the old figures stay.
        if (this == null || ZorvAccount.Instance.CafeInfo.myCafeCache is not CafeDB cafe)
            return;
        var stored = CafeService.GetActualValues(CafeService.GetMultipliedProductionValues(cafe, ServerClock.Now)) ?? [];
        CafeService.CalcCafeProductionPerHour(cafe, CafeService.CalcComfort(cafe), out var perHour, out var max);
        var (each, most) = (CafeService.GetActualValues(perHour), CafeService.GetActualValues(max));
        // The casts cut fractions off stock and limit, so 12.7 shows as 12, while the hourly yield
        // keeps its decimals. A currency missing from a table counts as 0.
        foreach (var element in elements)
            element.SetData(each?.GetValueOrDefault(element.currency) ?? 0, (long)stored.GetValueOrDefault(element.currency),
                (long)(most?.GetValueOrDefault(element.currency) ?? 0));
        // One currency is enough, but it needs a whole unit in the till and space for one more in
        // the account: 0.8 leaves the button off.
        receiveButton.IsActive = stored.Any(static currency => currency.Value >= 1
            && ZorvAccount.Instance.CanAddCurrencyValue(currency.Key, 1));
    }

    public override void Sample() => SampleCafe.Fill();
}

public sealed class UICafeCurrencyStackElement : Behaviour
{
    public CurrencyTypes currency;

    [Bind] public Label productionPerHour = null!;
    [Bind] public Label currentStack = null!;
    [Bind] public Slider stackBar = null!;

    public void SetData(double autoChargePerHour, long current, long max)
    {
        productionPerHour.Text = autoChargePerHour.ToString("#,0.##", CultureInfo.InvariantCulture);
        currentStack.Text = string.Create(CultureInfo.InvariantCulture, $"{current:N0} / {max:N0}");
        // The cast keeps the division from being one of whole numbers: 50 of 200 gives 0.25. A
        // limit of 0 leaves the bar empty and is not divided by.
        stackBar.Value = max > 0 ? (float)current / max : 0;
    }
}
