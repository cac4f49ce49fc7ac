/*
 * Shows the steps of the conquest land as tabs, with the chosen step's share of taken land, its
 * way in and the state of its flood. Initialize lets the base class set itself up, finds the
 * season, paints each tab and then sets one; the tab's change event leads to ShowStep, which saves
 * the choice and hands over to ShowState. ShowState picks the box for the state and, for a step on
 * standby, sets openDate. From then on Update writes the time left, until ShowState resets that
 * date.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A land that the flood takes back: how far each of its steps is, and what brings the flood over it.</summary>
public sealed class UIEventLobbyContentController_Conquest_822 : UIEventLobbyContentController_Conquest
{
    /// <summary>Open or met, and closed.</summary>
    private static readonly Color purple = new(194 / 255f, 213 / 255f, 1), grey = new(191 / 255f, 191 / 255f, 191 / 255f);

    [Bind] public IntTabController stepTabController = null!;
    [Bind] public SceneObject[] stepTabCover = [], stepTabErosionBg1 = [], stepTabErosionBg2 = [];

    /// <summary>One for each state of a step.</summary>
    [Bind] public SceneObject[] rightBoxTransforms = [];

    /// <summary>The day first, then what is spent.</summary>
    [Bind] public SceneObject[] conditionCheckBoxes = [];
    [Bind] public Label[] conditionLabels = [];
    [Bind] public Label stepNameLabel = null!, conquerAchievementRate = null!, waiting = null!, engineStateLabel = null!, removeCompleteLabel = null!;
    [Bind] public Slider conquerAchievementRateGauge = null!;
    [Bind] public SceneObject completeSprite = null!;

    /// <summary>
    /// Null until Initialize finds a season. Word, Find and StateOf read it without a check, so
    /// whoever calls them must have made sure of it first.
    /// </summary>
    private EventContentSeasonInfo? seasonInfo;
    private int currentSelectedTabIndex, shownSecond;
    private DateTime openDate;

    private static ConquestData Data => DataManager.Need<ConquestData>();

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private static ConquestSaveDataDict Seasons => ClientSaveDataRepository.Instance.Get<ConquestSaveDataDict>();

    private string LocalizeErosion => Word(static row => row.LocalizeErosions);

    private string LocalizeStep => Word(static row => row.LocalizeStep);

    private string Word(Func<ConquestEventExcel, string> key) =>
        Data.TryGetConquestEventExcel(seasonInfo!.EventContentId, out var row) ? ScreenLooks.Localize(key(row)) : "";

    private ConquestStepSummary? Find(int step) =>
        Conquest.GetConquestSummary(seasonInfo!.EventContentId)?.ConquestStepSummaryDict?.GetValueOrDefault(step);

    /// <summary>The first opens with the first visit to the map.</summary>
    private bool IsOpen(int step) => step == 0 || Find(step)?.IsStepOpen == true;

    private StepState StateOf(int step) => ConquestService.GetStepState(seasonInfo!, step, Find(step), Spent);

    private static long Spent => Conquest.ConquestInfoDB?.CumulatedConditionValue ?? 0;

    protected override void OnCreate()
    {
        base.OnCreate();
        stepTabController.OnChanged += (on, step) =>
        {
            if (on && seasonInfo != null)
                ShowStep(step);
        };
    }

    public override void Initialize(long eventContentId)
    {
        base.Initialize(eventContentId);
        if (!DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Stage, out seasonInfo))
            return;
        // The step number is the index into the covers, both backgrounds and the tabs, so these
        // lists need the same order, and none may be shorter than the covers.
        for (var step = 0; step < stepTabCover.Length; step++)
        {
            var state = StateOf(step);
            stepTabCover[step].SetActive(!IsOpen(step));
            stepTabErosionBg1[step].SetActive(state is StepState.StandBy or StepState.Eroding);
            stepTabErosionBg2[step].SetActive(state == StepState.Eroding);
            foreach (var label in stepTabController.Tabs[step].GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_STEP", step + 1, LocalizeStep);
        }
        var seen = Seasons.GetConquestMainstorySaveDataByEventContentId(eventContentId).CurrentViewingStepDict?
            .GetValueOrDefault(StageDifficulty.Normal) ?? 0;
        // A saved step past the last tab falls back to the first: with 4 tabs, 3 is kept and 4
        // becomes 0. ShowStep isn't called here, as the tab's change event does that.
        stepTabController.SetTab(seen < stepTabCover.Length ? seen : 0);
    }

    /// <summary>The map opens with the step that was looked at here.</summary>
    private void ShowStep(int step)
    {
        // Set before ShowState runs, which reads the step from this field and not from a
        // parameter.
        currentSelectedTabIndex = step;
        var seen = Seasons.GetConquestMainstorySaveDataByEventContentId(seasonInfo!.EventContentId);
        seen.StageDifficulty = StageDifficulty.Normal;
        (seen.CurrentViewingStepDict ??= [])[StageDifficulty.Normal] = step;
        Seasons.Save();
        var summary = Find(step);
        // A missing summary counts as nothing conquered, and Math.Max keeps a step of no tiles
        // from dividing by zero.
        var share = summary == null ? 0 : (float)summary.ConqueredTileCount / Math.Max(1, summary.AllTileCount);
        // The cast cuts off instead of rounding: 199 of 200 tiles are a share of 0.995 and read
        // 99%, so 100% isn't shown too early.
        conquerAchievementRate.Text = string.Create(CultureInfo.InvariantCulture, $"{(int)(share * 100)}%");
        conquerAchievementRate.Color = waiting.Color = IsOpen(step) ? purple : grey;
        conquerAchievementRateGauge.Value = share;
        stepNameLabel.Text = Data.TryGetConquestMapExcel(seasonInfo.EventContentId, StageDifficulty.Normal, step, out var map)
            ? ScreenLooks.Localize(map.StepNameLocalize) : "";
        // Where all land is the player's, so is the boss's.
        waiting.Text = IsOpen(step)
            ? ScreenLooks.Localize(share < 1 ? "UI_Event_Conquest_Goal" : "UI_CONQUESTEROSION_AREA_DETAIL_IDLE_TEXT")
            : ConquestStepLock.WayInto(seasonInfo, step, map, LocalizeStep,
                Find(step - 1) is ConquestStepSummary before && before.ConqueredTileCount == before.AllTileCount);
        ShowState(StateOf(step), summary);
    }

    private void ShowState(StepState state, ConquestStepSummary? summary)
    {
        // The number of the state is the index of its box, so the order of rightBoxTransforms has
        // to follow StepState; a state without a box hides them all.
        for (var i = 0; i < rightBoxTransforms.Length; i++)
            rightBoxTransforms[i].SetActive(i == (int)state);
        engineStateLabel.Text = ScreenLooks.Localize("UI_CONQUEST_PANNEL_EROSION_STATE_ONGOING_TEXT", LocalizeErosion);
        // A step that is never flooded as a whole was taken back, not defended.
        removeCompleteLabel.Text = new ConquestFlood(seasonInfo!).WholeFloodOf(currentSelectedTabIndex) != null
            ? ScreenLooks.Localize("UI_CONQUEST_PANNEL_EROSION_STATE_CLEAR_TEXT", LocalizeErosion)
            : ScreenLooks.Localize("UI_MAINSTORYCONQUEST_PANNEL_EROSION_STATE_CLEAR_TEXT", LocalizeStep);
        completeSprite.SetActive(state == StepState.Complete && summary?.ConqueredTileCount == summary?.AllTileCount);
        // The default value means that no countdown runs. It is set first, so that the one of the
        // step seen before stops, whichever way this method returns.
        openDate = default;
        if (state != StepState.StandBy || !Data.TryGetMassErosionExcelByEventContentId(seasonInfo!.EventContentId, out var erosions)
            || !erosions.MassErosionDataByPhase.TryGetValue(currentSelectedTabIndex, out var erosion))
            return;
        // A day offset of 3 gives the third day after the refresh date that belongs to the
        // season's opening; without such a condition it is that date itself.
        openDate = TimeService.GetLastRefreshDate(seasonInfo.OpenTime)
            .AddDays(erosion.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault()?.DateOffset ?? 0);
        var cost = erosion.OpenConditions.OfType<ConquestParcelUseCondition>().FirstOrDefault()?.ConditionParcel;
        conditionLabels[1].Text = cost == null ? "" : ScreenLooks.Localize("UI_CONQUEST_PANNEL_EROSION_STARTCONDITION_ITEMUSE",
            DataManager.Need<LocalizeEtcData>().GetName(cost), Spent, cost.Amount);
        // Without a cost the amount needed is 0, so the condition counts as met next to its empty
        // text.
        Check(1, Spent >= (cost?.Amount ?? 0));
        // The time left is cut at zero and can't be -1 seconds, so the next call surely writes the
        // labels for the new step.
        shownSecond = -1;
        ShowTimeLeft();
    }

    private void Check(int condition, bool isMet)
    {
        conditionCheckBoxes[condition].SetActive(isMet);
        conditionLabels[condition].Color = isMet ? purple : Color.White;
    }

    protected override void Update() => ShowTimeLeft();

    /// <summary>Written when its second changes.</summary>
    private void ShowTimeLeft()
    {
        if (openDate == default)
            return;
        var left = openDate - ServerClock.Now;
        left = left < TimeSpan.Zero ? TimeSpan.Zero : left;
        if ((int)left.TotalSeconds == shownSecond)
            return;
        shownSecond = (int)left.TotalSeconds;
        // TotalHours takes the days in, as they aren't passed on their own: 2 days and 3 hours
        // left read 51 hours.
        conditionLabels[0].Text = ScreenLooks.Localize("UI_CONQUESTEROSIONWARNING_INFO_TEXT", LocalizeErosion,
            Digits((int)left.TotalHours), Digits(left.Minutes), Digits(left.Seconds));
        Check(0, left == TimeSpan.Zero);
    }

    private static string Digits(int number) => number.ToString("00", CultureInfo.InvariantCulture);
}
