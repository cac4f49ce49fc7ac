namespace Zorv.Minigames;

/// <summary>Combo, points, life and the fever's gauge, from one judgement to the next. The server counts by the same rules.</summary>
public sealed class MinigameRhythmScore
{
    private const int CriticalPoints = 10;
    private const float FeverDuration = 10, MissRate = -1;

    private MinigameRhythmSetting setting = new();
    private MinigameJudgeRecord?[] records = [];
    private long noteScore, comboScore;
    private int maxCombo, criticalCount, attackCount, missCount;

    /// <summary>Of all hits, in milliseconds; early ones count above 0.</summary>
    private float accumulatedHitTiming;
    private float feverActivatedTime;

    public long CurrentScore { get; private set; }
    public int CurrentCombo { get; private set; }
    public long HPValue { get; private set; }

    /// <summary>0 to 1: how full the gauge is, and in fever how much of it is left.</summary>
    public float FeverValue { get; private set; }

    public bool IsFever { get; private set; }

    public bool IsLost => HPValue < 1;

    public void Reset(MinigameRhythmSetting song, int notes)
    {
        setting = song;
        records = new MinigameJudgeRecord?[notes];
        noteScore = 0;
        comboScore = 0;
        maxCombo = 0;
        criticalCount = 0;
        attackCount = 0;
        missCount = 0;
        accumulatedHitTiming = 0;
        CurrentScore = 0;
        CurrentCombo = 0;
        HPValue = song.MaxHPValue;
        FeverValue = 0;
        IsFever = false;
    }

    public void CountMiss()
    {
        CurrentCombo = 0;
        missCount++;
        HPValue -= setting.HPDeductValue;
    }

    public void CountHit(JudgeGrade grade, float remainTime)
    {
        if (grade == JudgeGrade.Critical)
        {
            criticalCount++;
            HPValue = Math.Min(setting.MaxHPValue, HPValue + setting.HPRestoreValue);
        }
        else
            attackCount++;
        CurrentCombo++;
        maxCombo = Math.Max(maxCombo, CurrentCombo);
        accumulatedHitTiming += remainTime * 1000;
        MiniGameService.UpdateNoteScore(ref noteScore, IsFever ? setting.FeverScoreRate : 1,
            grade == JudgeGrade.Critical ? CriticalPoints : setting.AttackScoreValue);
        MiniGameService.UpdateComboScore(ref comboScore, CurrentCombo);
        CurrentScore = MiniGameService.GetCurrentScore(noteScore, setting.NoteMaxScore, MiniGameService.GetRawNoteMaxScore(records.Length),
            comboScore, setting.ComboMaxScore, MiniGameService.GetRawComboMaxScore(records.Length));
    }

    public void Record(int place, JudgeGrade grade, float remainTime) =>
        records[place] = new MinigameJudgeRecord(place, remainTime * 1000, CurrentCombo, grade, IsFever);

    // Fever.

    /// <summary>True when the gauge is full. In fever it only burns down.</summary>
    public bool FillGauge(JudgeGrade grade)
    {
        var rate = grade switch
        {
            JudgeGrade.Critical => setting.FeverCriticalRate,
            JudgeGrade.Attack => setting.FeverAttackRate,
            _ => MissRate,
        };
        if (!IsFever)
            FeverValue = Math.Clamp(FeverValue + rate / records.Length, 0, 1);
        return FeverValue == 1;
    }

    public void BeginFever(float time)
    {
        IsFever = true;
        feverActivatedTime = time;
    }

    public void EndFever(bool emptiesGauge)
    {
        IsFever = false;
        if (emptiesGauge)
            FeverValue = 0;
    }

    /// <summary>Answers the seconds of fever that are left, below 0 when it is over.</summary>
    public float BurnFever(float time)
    {
        var left = FeverDuration - (time - feverActivatedTime);
        FeverValue = left / FeverDuration;
        return left;
    }

    // The end.

    /// <summary>What is left of the life pays. Answers how much.</summary>
    public long AddHpBonus()
    {
        var bonus = MiniGameService.GetHpBonus(HPValue, setting.MaxHPValue, setting.MaxHPScore);
        CurrentScore += bonus;
        return bonus;
    }

    public MinigameRhythmSummary Summarize(long hpBonus, DateTime start, DateTime end, float playTime)
    {
        for (var i = 0; i < records.Length; i++)
            records[i] ??= new MinigameJudgeRecord(i, 0, 0, JudgeGrade.None, false);
        return new MinigameRhythmSummary(setting.MusicTitle, (int)setting.GameDifficulty, setting.IsSpecial, records.Length, criticalCount,
            attackCount, missCount, maxCombo == records.Length, maxCombo, CurrentScore, hpBonus, start, end, playTime, StdDev(),
            setting.AutoPlay, records!);
    }

    /// <summary>By the hits alone, in milliseconds: what was missed or never judged has no timing.</summary>
    private float StdDev()
    {
        var hits = criticalCount + attackCount;
        if (hits == 0)
            return 0;
        var average = accumulatedHitTiming / hits;
        var sum = 0f;
        foreach (var record in records)
            if (record is { JudgeGradeOfThisNote: > JudgeGrade.Miss })
                sum += (record.TimingError - average) * (record.TimingError - average);
        return MathF.Sqrt(sum / hits);
    }
}
