namespace Zorv.Accounts;

public enum JudgeGrade
{
    None,
    Miss,
    Attack,
    Critical,
}

/// <summary>What became of one note. A note that was never judged has the grade `None`.</summary>
public class MinigameJudgeRecord
{
    public int NoteIndex { get; set; }

    /// <summary>In milliseconds; above 0 when the touch came early.</summary>
    public float TimingError { get; set; }
    public int CurrentCombo { get; set; }
    public JudgeGrade JudgeGradeOfThisNote { get; set; }
    public bool IsFeverOn { get; set; }
}

/// <summary>A finished song as the rhythm game reports it.</summary>
public class MinigameRhythmSummary
{
    public string? MusicTitle { get; set; }
    public int PatternDifficulty { get; set; }
    public bool IsSpecial { get; set; }
    public int TotalNoteCount { get; set; }
    public int CriticalCount { get; set; }
    public int AttackCount { get; set; }
    public int MissCount { get; set; }
    public bool IsFullCombo { get; set; }
    public int MaxCombo { get; set; }
    public long FinalScore { get; set; }
    public long HPBonusScore { get; set; }
    public DateTime GameStartTime { get; set; }
    public DateTime GameEndTime { get; set; }
    public float RhythmGamePlayTime { get; set; }
    public float StdDev { get; set; }
    public MinigameJudgeRecord[] MinigameJudgeRecords { get; set; } = [];
    public bool IsAutoPlay { get; set; }
}

/// <summary>A finished run of the section shooter.</summary>
public class MiniGameShootingSummary
{
    public long EventContentId { get; set; }
    public long StageId { get; set; }
    public long PlayerCharacterId { get; set; }
    public List<long> GeasIds { get; set; } = [];
    public long SectionCount { get; set; }
    public long ArriveSection { get; set; }
    public float LeftTimeSec { get; set; }
    public float ProgressedTimeSec { get; set; }
    public Dictionary<long, int> KillEnemies { get; set; } = [];
    public bool IsWin { get; set; }

    public void AddGeas(long id) => GeasIds.Add(id);

    public void KillEnemy(long id) => KillEnemies[id] = KillEnemies.GetValueOrDefault(id) + 1;
}
