using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

// What is done, what comes next, and when.
public sealed partial class UIConquest
{
    /// <summary>The last piece of land was taken in this refresh; what is left to do is told behind its shows.</summary>
    private bool hasEnding;

    private static string Moment(DateTime time) => time.ToString("M/d HH:mm", CultureInfo.InvariantCulture);

    private bool IsBossBeaten(int step) => Conquest.MapDataContainer?.GetConquestTileMap(CurrentStageDifficulty, step) is ConquestTileMap land
        && ConquestService.IsBossCleared(step, CurrentStageDifficulty, land, Conquest.ConquestedTileDBs);

    /// <summary>Empty where no step comes behind it, or none that waits for a day.</summary>
    private string OpeningAfter(int step)
    {
        var opens = OpeningOf(StepRow(step + 1));
        return step < MaxOpenedStep || opens <= ServerClock.Now ? "" : ScreenLooks.Localize("UI_Conquest_Next_Step", LocalizeStep, Moment(opens));
    }

    /// <summary>A boss that has fallen makes way for the next goal, and for the day on which the way goes on.</summary>
    private string GoalOf(int step, int landLeft, int boxesLeft)
    {
        var isChallenge = CurrentStageDifficulty == StageDifficulty.VeryHard;
        if (step > MaxOpenedStep || !IsBossBeaten(step) || isChallenge && landLeft > 0)
            return ScreenLooks.Localize(StepRow(step)?.StepGoalLocalize ?? "", LocalizeStep);
        var withoutStars = Map!.Data.conquestTileList.Count(tile => tile.Step == step && tile.ConquestState == TileState.PartiallyConquested);
        var next = (landLeft, withoutStars, boxesLeft) switch
        {
            ( > 0, _, _) => ScreenLooks.Localize("UI_Conquest_Goal_Land", LocalizeTile, landLeft),
            (_, > 0, _) => ScreenLooks.Localize("UI_Conquest_Goal_Stars", LocalizeTile, withoutStars),
            (_, _, > 0) => ScreenLooks.Localize("UI_Conquest_Goal_Boxes", LocalizeTreasureBox, boxesLeft),
            _ when isChallenge || IsMainStory => Word("UI_Conquest_Step_Complete"),
            _ => ScreenLooks.Localize("UI_Conquest_Goal_Work", LocalizeManage, Moment(seasonInfo.CloseTime)),
        };
        var opening = OpeningAfter(step);
        return opening == "" ? next : $"{opening} · {next}";
    }

    /// <summary>The fog may stay for days, so the win itself is told.</summary>
    public IEnumerator CoBossBeaten(int step)
    {
        var opening = OpeningAfter(step);
        yield return CoBanner(Word("UI_Conquest_Boss_Beaten"), opening == "" ? NameOfStep(step) : opening, "UIAni_Conquest_News", NewsSeconds);
    }

    public void NoteStepComplete()
    {
        Conquest.RefreshConquestSummaryByConquestInfoDB(ConquestEventContentId);
        hasEnding = CurrentStageDifficulty == StageDifficulty.Normal && Conquest.GetConquestSummary(ConquestEventContentId)?.ConquestStepSummaryDict?
            .Values.All(static step => step.ConqueredTileCount == step.AllTileCount) == true;
    }

    internal void TellEnding()
    {
        if (!hasEnding)
            return;
        hasEnding = false;
        var text = Word("UI_Conquest_Ending");
        if (!IsMainStory)
            text += "\n\n" + ScreenLooks.Localize("UI_Conquest_Ending_Work", LocalizeManage, Moment(seasonInfo.CloseTime));
        if (StepRow(StageDifficulty.VeryHard, 0) is ConquestMapExcelData challenge)
            text += "\n" + (OpeningOf(challenge) is var opens && opens > ServerClock.Now
                ? ScreenLooks.Localize("UI_Conquest_Ending_Challenge_Date", Moment(opens)) : Word("UI_Conquest_Ending_Challenge"));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(Word(eventExcel.EvnetMapNameLocalize), text, Word("BUTTON_OK"), null));
    }
}
