using System.Globalization;

namespace Zorv.Screens;

/// <summary>A step is told to be flooded: when that will be, and what the player can still do against it.</summary>
public sealed class ConquestFloodAlarm : Behaviour
{
    [Bind] public Label erosionWarning = null!, erosionRemainTime = null!, erosionRemainApToUse = null!;
    [Bind] public Slider erosionRemainApToUseGauge = null!;

    private DateTime comes;
    private string floodWord = "";
    private int shownSecond;

    /// <summary>`spent` counts against what the flood can be kept away with.</summary>
    public void Show(EventContentSeasonInfo season, int step, ConquestErosionExcelData flood, long spent, string stepWord, string word)
    {
        var days = flood.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault()?.DateOffset ?? 0;
        var amount = flood.OpenConditions.OfType<ConquestParcelUseCondition>().FirstOrDefault()?.ConditionParcel.Amount ?? 0;
        comes = TimeService.GetLastRefreshDate(season.OpenTime).AddDays(days);
        floodWord = word;
        SceneObject.SetActive(true);
        erosionWarning.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_TITLE", step + 1, word, stepWord);
        erosionRemainApToUse.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_ITEMUSE_TEXT", spent, amount);
        erosionRemainApToUseGauge.Value = amount == 0 ? 1 : Math.Min(1, (float)spent / amount);
        shownSecond = -1;
        Update();
    }

    /// <summary>The label is written when its second changes.</summary>
    protected override void Update()
    {
        var remaining = comes - ServerClock.Now;
        if (remaining < TimeSpan.Zero)
            remaining = TimeSpan.Zero;
        if ((int)remaining.TotalSeconds == shownSecond)
            return;
        shownSecond = (int)remaining.TotalSeconds;
        erosionRemainTime.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_INFO_TEXT", floodWord, Digits((int)remaining.TotalHours),
            Digits(remaining.Minutes), Digits(remaining.Seconds));
    }

    private static string Digits(int number) => number.ToString("00", CultureInfo.InvariantCulture);
}
