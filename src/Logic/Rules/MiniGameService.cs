namespace Zorv.Rules;

/// <summary>
/// Scores of the rhythm game, and whether a finished run can have happened. Products are formed first and each quotient is cut by itself,
/// so that the running score on screen ends at the very number that the server finds.
/// </summary>
public static partial class MiniGameService
{
    private const int PointsOfANote = 10;

    public static int GetRawNoteMaxScore(int totalNoteCount) => totalNoteCount == 0 ? 1 : PointsOfANote * totalNoteCount;

    /// <summary>0 for a single note, which can't make a combo.</summary>
    public static int GetRawComboMaxScore(int totalNoteCount) => totalNoteCount == 0 ? 1 : totalNoteCount * (totalNoteCount - 1) / 2;

    public static void UpdateNoteScore(ref long noteScore, long feverScoreMultiplier, long judgeScoreMultiplier) =>
        noteScore += feverScoreMultiplier * judgeScoreMultiplier;

    public static void UpdateComboScore(ref long comboScore, int currentCombo) => comboScore += currentCombo - 1;

    public static long GetCurrentScore(long noteScore, long noteMaxScore, long rawNoteMaxScore, long comboScore, long comboMaxScore,
        long rawComboMaxScore) =>
        Share(noteScore, noteMaxScore, rawNoteMaxScore) + Share(comboScore, comboMaxScore, rawComboMaxScore);

    private static long Share(long score, long maximum, long rawMaximum) => rawMaximum == 0 ? 0 : score * maximum / rawMaximum;

    /// <summary>What is left of the life pays at the end.</summary>
    public static long GetHpBonus(long hp, long maxHp, long maxHpScore) => maxHp == 0 ? 0 : maxHpScore * hp / maxHp;

    /// <summary>What the run was worth by its own notes. Whether it can have happened is asked apart.</summary>
    public static MiniGameResult? CreateMiniGameResult(long eventContentId, long uniqueId, MinigameRhythmSummary? summary)
    {
        if (summary?.MinigameJudgeRecords is not { Length: > 0 } notes
            || DataManager.Get<MiniGameData>()?.TryGetMiniGame(uniqueId, out var stage) != true)
            return null;
        var noteScore = 0L;
        var comboScore = 0L;
        foreach (var note in notes.Where(static note => note.JudgeGradeOfThisNote > JudgeGrade.Miss))
        {
            UpdateNoteScore(ref noteScore, note.IsFeverOn ? stage!.FeverScoreRate : 1,
                note.JudgeGradeOfThisNote == JudgeGrade.Critical ? PointsOfANote : stage!.AttackScoreRate / 1000);
            UpdateComboScore(ref comboScore, note.CurrentCombo);
        }
        var score = GetCurrentScore(noteScore, stage!.NoteScoreRate * stage.MaxScore / BasisPoint.Multiplier,
            GetRawNoteMaxScore(summary.TotalNoteCount), comboScore, stage.ComboScoreRate * stage.MaxScore / BasisPoint.Multiplier,
            GetRawComboMaxScore(summary.TotalNoteCount));
        var combo = notes.Max(static note => note.CurrentCombo);
        // One that was on from the first note has no start.
        var fevers = notes.Skip(1).Zip(notes, static (note, before) => note.IsFeverOn && !before.IsFeverOn)
            .Count(static started => started);
        return new MiniGameResult(eventContentId, uniqueId, score + summary.HPBonusScore, combo, fevers, combo == summary.TotalNoteCount,
            summary.HPBonusScore, notes.Length, summary.CriticalCount);
    }

    /// <summary>Whether combos, counts and the life that is left follow from the grades.</summary>
    public static bool IsPossibleRhythmRun(MinigameRhythmSummary run, MiniGameStageData stage)
    {
        var combo = 0;
        foreach (var note in run.MinigameJudgeRecords)
        {
            if (note.JudgeGradeOfThisNote != JudgeGrade.None)
                combo = note.JudgeGradeOfThisNote == JudgeGrade.Miss ? 0 : combo + 1;
            if (note.CurrentCombo != (note.JudgeGradeOfThisNote == JudgeGrade.None ? 0 : combo))
                return false;
        }
        return run.CriticalCount == run.MinigameJudgeRecords.Count(static note => note.JudgeGradeOfThisNote == JudgeGrade.Critical)
            && run.HPBonusScore == CountHpBonus(run.MinigameJudgeRecords, stage);
    }

    /// <summary>Null when the life ran out, which ends a song before it is over.</summary>
    public static long? CountHpBonus(IEnumerable<MinigameJudgeRecord> notes, MiniGameStageData stage)
    {
        var hp = stage.MaxHp;
        foreach (var note in notes)
        {
            if (note.JudgeGradeOfThisNote == JudgeGrade.Critical)
                hp = Math.Min(stage.MaxHp, hp + stage.CriticalHPRestoreValue);
            else if (note.JudgeGradeOfThisNote == JudgeGrade.Miss)
                hp -= stage.MissDamage;
            if (hp < 1 && stage.MaxHp > 0)
                return null;
        }
        return GetHpBonus(hp, stage.MaxHp, stage.MaxHpScore);
    }

    /// <summary>Stages open by the points that were gathered on all stages of the event.</summary>
    public static bool IsOpenRhythmStage(long eventContentId, long uniqueId, IEnumerable<MiniGameHistoryDB>? historyDBs) =>
        DataManager.Get<MiniGameData>()?.TryGetMiniGame(uniqueId, out var stage) == true && (stage.OpenStageScoreAmount < 1
            || historyDBs?.Where(history => history.EventContentId == eventContentId)
            .Sum(static history => history.AccumulatedScore) >= stage.OpenStageScoreAmount);

    public static bool IsValidRhythmStage(long eventContentId, long uniqueId, DateTime serverTime,
        IEnumerable<MiniGameHistoryDB>? historyDBs, MiniGameResult miniGameResult, MinigameRhythmSummary? summary)
    {
        if (DataManager.Get<MiniGameData>() is not MiniGameData games || !games.TryGetMiniGame(uniqueId, out var stage)
            || !games.TryGetBgmInfo(eventContentId, stage.RhythmBgmId, out var song)
            || !SameNoteCount(miniGameResult, summary) || !IsSummaryVaild(miniGameResult, summary!, stage))
            return false;
        return Find(historyDBs, eventContentId, uniqueId) is not MiniGameHistoryDB last || LessThanLastPlayTime(serverTime, last, song);
    }

    private static MiniGameHistoryDB? Find(IEnumerable<MiniGameHistoryDB>? histories, long eventContentId, long uniqueId) =>
        histories?.FirstOrDefault(history => history.EventContentId == eventContentId && history.UniqueId == uniqueId);

    /// <summary>Notes that were never judged, as after a long note that was let go, stand in no count.</summary>
    public static bool SameNoteCount(MiniGameResult miniGameResult, MinigameRhythmSummary? summary) =>
        summary?.MinigameJudgeRecords is MinigameJudgeRecord[] notes && notes.Length == summary.TotalNoteCount
        && notes.Length == miniGameResult.NoteCount
            && summary.CriticalCount + summary.AttackCount
            + summary.MissCount == notes.Count(static note => note.JudgeGradeOfThisNote != JudgeGrade.None);

    public static bool IsSummaryVaild(MiniGameResult miniGameResult, MinigameRhythmSummary summary, MiniGameStageData rhythmData) =>
        summary.FinalScore == miniGameResult.TotalScore && summary.TotalNoteCount >= miniGameResult.ComboCount
        && summary.IsFullCombo == miniGameResult.AllCombo
            && summary.MinigameJudgeRecords.Any(static note => !note.IsFeverOn)
            && summary.HPBonusScore <= rhythmData.MaxHpScore;

    /// <summary>No song ends sooner after the last one than it lasts.</summary>
    public static bool LessThanLastPlayTime(DateTime serverTime, MiniGameHistoryDB historyDB, MiniGameRhythmBgmInfo bgmInfo) =>
        historyDB.ClearDate.AddSeconds(bgmInfo.Excel.BgmLength) < serverTime;

    /// <summary>The stage's history, or a new one.</summary>
    public static MiniGameHistoryDB CreateMiniGameHistoryDB(DateTime serverTime, MiniGameResult miniGameResult,
        IEnumerable<MiniGameHistoryDB>? miniGameHistoryDBs)
    {
        var history = Find(miniGameHistoryDBs, miniGameResult.EventContentId, miniGameResult.UniqueId)
            ?? new()
            {
                EventContentId = miniGameResult.EventContentId,
                UniqueId = miniGameResult.UniqueId,
                HighScore = miniGameResult.TotalScore
            };
        history.AccumulatedScore += miniGameResult.TotalScore;
        history.HighScore = Math.Max(history.HighScore, miniGameResult.TotalScore);
        history.ClearDate = serverTime;
        history.IsFullCombo |= miniGameResult.AllCombo;
        return history;
    }
}
