/*
 * Shows what the player owns, what would remain after a number of runs, and the daily count of
 * hard stages. The public methods differ in where the owned amount and the icon come from, and
 * they all pass the numbers through Show, which applies a reduction and decides between the
 * remainder and the price of one run. Labels that aren't bound are skipped.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What an entry costs: what the player has, and what remains.</summary>
public sealed class UIAdmissionDisplay : Behaviour
{
    [Bind(Optional = true)] public Label? hardStagePlayCountLabel, currentCurrencyLabel, restCurrencyLabel;
    [Bind(Optional = true)] public Sprite? currencyImage;

    /// <summary>Where too little is left to show what remains, it says what one run takes.</summary>
    [Bind(Optional = true)] public SceneObject? priceBack;
    [Bind(Optional = true)] public Label? priceLabel;

    private static string Number(long value) => value.ToString(CultureInfo.InvariantCulture);

    /// <summary>Whether it can be paid at all is asked of a single run.</summary>
    public void SetCost(long currentCost, long count, long costPerRound, ParcelInfo parcelInfo, long reduceAmount)
    {
        if (currencyImage != null)
            UIService.SetParcelInfoCostSprite(currencyImage, parcelInfo);
        Show(currentCost, count, costPerRound, reduceAmount);
    }

    public void SetCost(long currentCost, long count, long costPerRound, CurrencyTypes currencyType)
    {
        // A currency that the table doesn't know leaves the icon as it was.
        if (currencyImage != null && DataManager.Need<CurrencyData>().TryGetValue((long)currencyType, out _))
            UIService.SetCurrencySprite(currencyImage, currencyType);
        Show(currentCost, count, costPerRound, 0);
    }

    private void Show(long currentCost, long count, long costPerRound, long reduceAmount)
    {
        currentCurrencyLabel?.Text = Number(currentCost);
        // The reduction is taken off each run, not off the total, and a negative one counts as 0.
        // A cost of 100 reduced by 20 is 80; reduced by 120 it is 0.
        var cost = Math.Max(0, costPerRound - Math.Max(0, reduceAmount));
        // With 100 owned and 2 runs at 40 it shows 20, with 3 runs -20; the dash appears only when
        // even one run is too dear.
        var rest = currentCost < cost ? "-" : Number(currentCost - count * cost);
        Utility.SetActive(priceBack, currentCost < cost);
        priceLabel?.Text = ScreenLooks.Localize("UI_Admission_Price", cost);
        // A remainder that comes from a reduced cost is coloured; the dash never is.
        restCurrencyLabel?.Text = reduceAmount > 0 && rest != "-" ? $"[c][007EFF]{rest}[/c]" : rest;
    }

    /// <summary>
    /// The plays left don't go below 0, while the total is shown as given.
    /// </summary>
    public void SetHardCount(long totalTicketCount, long restTicketCount) =>
        hardStagePlayCountLabel?.Text = $"{Math.Max(0, restTicketCount)}/{totalTicketCount}";

    public void SetTicket(long count, ParcelInfo parcelInfo, long costPerRound) =>
        SetCost(ZorvAccount.Instance.GetCurrentAssetCount(parcelInfo), count, costPerRound, parcelInfo, 0);

    /// <summary>
    /// One ticket is taken per run, so 6 tickets and 2 runs leave 4.
    /// </summary>
    public void SetTicket(long count, CurrencyTypes currencyType) =>
        SetCost(ZorvAccount.Instance.GetCurrentCurrency(currencyType), count, 1, currencyType);

    public void SetCostWithCampaignHardStageCount(long currentCost, long count, long costPerRound, ParcelInfo parcelInfo,
        long totalTicketCount, long restTicketCount)
    {
        SetCost(currentCost, count, costPerRound, parcelInfo, 0);
        SetHardCount(totalTicketCount, restTicketCount);
    }

    public void SetCostWithCampaignHardStageCount(long currentCost, long count, long costPerRound, CurrencyTypes currencyType,
        long totalTicketCount, long restTicketCount)
    {
        SetCost(currentCost, count, costPerRound, currencyType);
        SetHardCount(totalTicketCount, restTicketCount);
    }
}
