/*
 * Plays one rhythm song per visit while an event goal is unfinished. UseTickets fetches the stage
 * list, picks a chart, enters it, lets the song's time pass and sends a summary. No song is really
 * played: Played makes up the summary from the chart's note count, with Judge supplying a verdict
 * for each note.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>A song each visit, until the week's goals are reached; now and then a note is lost.</summary>
internal sealed class Music : Habit
{
    private const long Event = 801;
    private const int SecondsASong = 100;

    public override OpenConditionContent Content => OpenConditionContent.EventMiniGame_1;

    public override void TakeFree() => ClaimGoals(Event);

    public override void UseTickets()
    {
        // Only goals of the MiniGameEvent category count here; once they are all complete, no more
        // songs are played.
        if (!Player.HasTime || !GoalsOf(Event).Exists(static goal => goal is { Category: MissionCategory.MiniGameEvent, Complete: false }))
            return;
        Player.Do<MiniGameStageListNetworkTask>(static task => task.EventContentId = Event);
        var histories = Account.MinigameRhythmObject.MiniGameHistoryDBs ?? [];
        // The hardest that is open, on the song that was played least.
        var chart = DataManager.GetTable<MiniGameRhythmExcelTable>().Rows()
            .Where(chart => !chart.IsSpecial && MiniGameService.IsOpenRhythmStage(Event, chart.UniqueId, histories))
            .OrderByDescending(static chart => chart.StageDifficulty)
            .ThenBy(chart => histories.Find(history => history.UniqueId == chart.UniqueId)?.AccumulatedScore ?? 0).First().UniqueId;
        Player.Do<MiniGameEnterStageNetworkTask>(task => (task.EventContentId, task.UniqueId) = (Event, chart));
        Player.Pass(SecondsASong);
        Player.Do<MiniGameRhythmSummaryNetworkTask>(task =>
            (task.EventContentId, task.UniqueId, task.rhythmSummary) = (Event, chart, Played(chart)));
    }

    /// <summary>One note in nineteen is missed, or fewer where so many would end the song.</summary>
    private static MinigameRhythmSummary Played(long chart)
    {
        Assert.True(DataManager.Need<MiniGameData>().TryGetMiniGameRhythm(chart, out var stage));
        var notes = MinigameBeatmapData.Load(stage.RhythmFileName).NoteList.Count;
        // CountHpBonus gives null for records it doesn't accept. The distance between misses then
        // doubles, 19, 38, 76, and once it is larger than the number of notes, none is missed.
        var (lost, records) = (19, Judge(notes, 19));
        while (MiniGameService.CountHpBonus(records, stage) == null)
            records = Judge(notes, lost *= 2);
        var summary = new MinigameRhythmSummary
        {
            TotalNoteCount = notes,
            MinigameJudgeRecords = records,
            HPBonusScore = MiniGameService.CountHpBonus(records, stage)!.Value,
        };
        // Combo and score come from the game's own service, which is handed the records and the
        // bonus, so those must be filled in first.
        var counted = MiniGameService.CreateMiniGameResult(Event, chart, summary)!;
        int Count(JudgeGrade grade) => summary.MinigameJudgeRecords.Count(note => note.JudgeGradeOfThisNote == grade);
        summary.CriticalCount = Count(JudgeGrade.Critical);
        summary.AttackCount = Count(JudgeGrade.Attack);
        summary.MissCount = Count(JudgeGrade.Miss);
        summary.MaxCombo = (int)counted.ComboCount;
        summary.FinalScore = counted.TotalScore;
        return summary;
    }

    private static MinigameJudgeRecord[] Judge(int notes, int lost)
    {
        // Carried from note to note inside the lambda, so the notes must be run through once and
        // in order, as building the array does.
        var combo = 0;
        return [.. Enumerable.Range(0, notes).Select(i =>
        {
            // With 19, notes 18 and 37 are missed. Note 18 also divides by 3, but the miss is
            // tested first; notes 0, 3 and 6 are Attack, 1 and 2 Critical.
            var grade = i % lost == lost - 1 ? JudgeGrade.Miss : i % 3 == 0 ? JudgeGrade.Attack : JudgeGrade.Critical;
            combo = grade == JudgeGrade.Miss ? 0 : combo + 1;
            return new MinigameJudgeRecord(i, 20, combo, grade, false);
        })];
    }
}
