/*
 * Handles the erosion on the conquest screen: the warning bar with its countdown and gauge, the
 * dot for news, and the saved notes on what the player has seen. RefreshErosion decides whether
 * the bar appears for the viewed step and stores the moment in erosionDateTime, from which Update
 * keeps the countdown current. HasNews compares the present state of a step with the one that
 * SaveCurrentStepState noted. The waves still to be played lie in the same saved data, and the
 * methods that change it store it with Seasons.Save.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

// The flood: announced for a whole step, and a tile each day.
public sealed partial class UIConquest
{
    [Bind] public SceneObject erosionAlarmDisplayBar = null!, ErosionInfoButtonYellowDot = null!;
    [Bind] public Label erosionWarning = null!, erosionRemainTime = null!, erosionRemainApToUse = null!;
    [Bind] public Slider erosionRemainApToUseGauge = null!;

    /// <summary>When the flood comes over the step that is looked at.</summary>
    private DateTime erosionDateTime;
    /// <summary>
    /// The second last written to the label; -1 forces a new text.
    /// </summary>
    private int shownSecond;

    public EventContentSeasonInfo SeasonInfo => seasonInfo;

    /// <summary>Waves that the player hasn't seen yet, by step.</summary>
    public List<ConquestSaveData.ErosionToPlay> ErosionToPlayList => Seen.ErosionToPlayList ??= [];

    /// <summary>
    /// Replaces the whole saved list; waves that aren't passed in are dropped.
    /// </summary>
    public void SaveErosionToPlayList(List<(int Step, DateTime CreateDate)> waves)
    {
        Seen.ErosionToPlayList = waves.ConvertAll(static wave =>
            new ConquestSaveData.ErosionToPlay { Step = wave.Step, CreateDate = wave.CreateDate });
        Seasons.Save();
    }

    public void RemoveErosionToPlay(ConquestSaveData.ErosionToPlay wave)
    {
        Seen.ErosionToPlayList?.Remove(wave);
        Seasons.Save();
    }

    /// <summary>As the map shows it.</summary>
    public StepState StateOf(int step) => ConquestService.GetStepState(seasonInfo, step,
        Conquest.GetConquestSummary(seasonInfo.EventContentId)?.ConquestStepSummaryDict?.GetValueOrDefault(step),
        Conquest.ConquestInfoDB?.CumulatedConditionValue ?? 0);

    /// <summary>Single tiles of a step that the flood has.</summary>
    public bool IsErodedInPart(int step) => Conquest.ConquestObjectDBs?.Exists(thing => thing is ConquestErosionDB { IsAlive: true }
        && Conquest.MapDataContainer?.GetStep(StageDifficulty.Normal, thing.TileUniqueId) == step) == true;

    public bool HasMassErosion(int step) => Data.TryGetMassErosionExcelByEventContentId(seasonInfo.EventContentId, out var erosions)
        && erosions.MassErosionDataByPhase.ContainsKey(step);

    public int NormalStepCount => StepsOf(StageDifficulty.Normal);

    private void RefreshErosion()
    {
        var hasErosion = eventExcel.UseErosion && !IsMainStory;
        ErosionInfoButton.SceneObject.SetActive(hasErosion);
        // Hidden up front, so that each early return below leaves no bar from another step.
        erosionAlarmDisplayBar.SetActive(false);
        if (!hasErosion)
            return;
        // Has to come before StateOf, which reads this summary, both for the dot and for the bar.
        Conquest.RefreshConquestSummaryByConquestInfoDB(seasonInfo.EventContentId);
        // The dot covers all normal steps, whichever step or difficulty is being viewed.
        ErosionInfoButtonYellowDot.SetActive(Enumerable.Range(0, NormalStepCount).Any(HasNews));
        // The bar is only for a normal step that is on StandBy and has a mass erosion in the data.
        if (CurrentStageDifficulty != StageDifficulty.Normal || StateOf(CurrentViewingStep) != StepState.StandBy
            || !Data.TryGetMassErosionExcelByEventContentId(seasonInfo.EventContentId, out var erosions)
            || !erosions.MassErosionDataByPhase.TryGetValue(CurrentViewingStep, out var erosion))
            return;
        // A condition that is missing counts as 0, both for the days and for the amount to spend.
        var days = erosion.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault()?.DateOffset ?? 0;
        var amount = erosion.OpenConditions.OfType<ConquestParcelUseCondition>().FirstOrDefault()?.ConditionParcel.Amount ?? 0;
        var spent = Conquest.ConquestInfoDB?.CumulatedConditionValue ?? 0;
        erosionDateTime = TimeService.GetLastRefreshDate(seasonInfo.OpenTime).AddDays(days);
        erosionAlarmDisplayBar.SetActive(true);
        erosionWarning.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_TITLE", CurrentViewingStep + 1, LocalizeSudden, LocalizeStep);
        erosionRemainApToUse.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_ITEMUSE_TEXT", spent, amount);
        // The cast keeps the fraction: 30 of 120 fills a quarter, and 150 of 120 is held at 1. An
        // amount of 0 shows a full gauge instead of dividing by it.
        erosionRemainApToUseGauge.Value = amount == 0 ? 1 : Math.Min(1, (float)spent / amount);
        // The remaining time is never below 0, so -1 can't match and the label is written on the
        // next check, even if its second is the same as before.
        shownSecond = -1;
        UpdateErosionTimeCheck();
    }

    /// <summary>Something that the player hasn't looked up since.</summary>
    private bool HasNews(int step)
    {
        var (state, seen) = (StateOf(step), Seen);
        // A completed step is no news by its state, and an eroding one is none by its single
        // tiles. A step without a saved note is compared with the default values, so its first
        // single eroded tile counts as news.
        return (state != StepState.Complete && state != seen.StepToStateDict!.GetValueOrDefault(step))
            || (state != StepState.Eroding && IsErodedInPart(step) != seen.StepToIndividualErosion!.GetValueOrDefault(step));
    }

    public void SaveCurrentStepState(int step, StepState state, bool hasIndividualErosion)
    {
        // Both dictionaries must exist by now; unlike the list of waves, they aren't created on
        // demand here.
        Seen.StepToStateDict![step] = state;
        Seen.StepToIndividualErosion![step] = hasIndividualErosion;
        Seasons.Save();
    }

    /// <summary>Each frame; the label is written when its second changes.</summary>
    private void UpdateErosionTimeCheck()
    {
        if (!erosionAlarmDisplayBar.ActiveInHierarchy)
            return;
        var remaining = erosionDateTime - ServerClock.Now;
        // After the moment has passed, the countdown rests at zero.
        if (remaining < TimeSpan.Zero)
            remaining = TimeSpan.Zero;
        if ((int)remaining.TotalSeconds == shownSecond)
            return;
        shownSecond = (int)remaining.TotalSeconds;
        // Whole days go into the hours, so two days and three hours read as 51. Minutes and
        // seconds are only the rest below an hour.
        erosionRemainTime.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_INFO_TEXT", LocalizeSudden, Digits((int)remaining.TotalHours),
            Digits(remaining.Minutes), Digits(remaining.Seconds));
    }

    /// <summary>
    /// At least two digits: 7 becomes 07, and 123 stays as it is.
    /// </summary>
    private static string Digits(int number) => number.ToString("00", CultureInfo.InvariantCulture);

    /// <summary>
    /// A class can override Update only once, so the size check of the screen runs from here as
    /// well.
    /// </summary>
    protected override void Update()
    {
        UpdateErosionTimeCheck();
        FollowSize();
    }

    /// <summary>
    /// There is no yield in here, so the sound starts with the call itself, and only the banner
    /// waits for the returned routine to be run.
    /// </summary>
    public IEnumerator CoPlayErosionAlarm(int step)
    {
        SoundManager.Instance.PlayUISound("CONQUEST_ALARM");
        return CoBanner(ScreenLooks.Localize("UI_CONQUEST_EROSION_NOTICE_AREA_TITLE", LocalizeSudden, LocalizeStep),
            ScreenLooks.Localize("UI_CONQUEST_EROSION_NOTICE_AREA_TEXT", step + 1, LocalizeStep));
    }
}
