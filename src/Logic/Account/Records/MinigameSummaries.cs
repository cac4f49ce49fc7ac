/*
 * Summaries that describe a finished minigame: a rhythm song with the judgement of its notes, and
 * a run of the section shooter. The rhythm summary is filled in one go by its constructor or
 * through its setters, and can be compared with another by its outcome. The shooting summary is
 * built up during play, with `AddGeas` and `KillEnemy` adding to its collections. Totals such as
 * `MaxCombo` are stored as given and not derived from the judge records.
 */
namespace Zorv.Accounts;

public enum JudgeGrade
{
    /// <summary>
    /// Has the value 0, so a judge record made without arguments starts out as not judged. The
    /// other grades are numbered by their order, up to 3 for `Critical`; inserting one shifts those
    /// after it.
    /// </summary>
    None,
    Miss,
    Attack,
    Critical,
}

/// <summary>What became of one note. A note that was never judged has the grade `None`.</summary>
public class MinigameJudgeRecord
{
    public MinigameJudgeRecord()
    {
    }

    public MinigameJudgeRecord(int noteIndex, float timingError, int currentCombo, JudgeGrade judgeGrade, bool isFeverOn)
    {
        NoteIndex = noteIndex;
        TimingError = timingError;
        CurrentCombo = currentCombo;
        JudgeGradeOfThisNote = judgeGrade;
        IsFeverOn = isFeverOn;
    }

    public int NoteIndex { get; set; }

    /// <summary>In milliseconds; above 0 when the touch came early.</summary>
    public float TimingError { get; set; }
    /// <summary>
    /// Stored as handed in; nothing here counts it up from the earlier notes.
    /// </summary>
    public int CurrentCombo { get; set; }
    public JudgeGrade JudgeGradeOfThisNote { get; set; }
    public bool IsFeverOn { get; set; }
}

/// <summary>A finished song as the rhythm game reports it. Two are equal when combo and score are.</summary>
public sealed class MinigameRhythmSummary : IEquatable<MinigameRhythmSummary>
{
    public MinigameRhythmSummary()
    {
    }

    public MinigameRhythmSummary(string musicTitle, int patternDifficulty, bool isSpecial, int totalNoteCount, int criticalCount,
        int attackCount, int missCount, bool isFullCombo, int maxCombo, long finalScore, long hpBonusScore, DateTime gameStartTime,
        DateTime gameEndTime, float rhythmGamePlayTime, float stdDev, bool isAutoPlay, MinigameJudgeRecord[] minigameJudgeRecords)
    {
        MusicTitle = musicTitle;
        PatternDifficulty = patternDifficulty;
        IsSpecial = isSpecial;
        TotalNoteCount = totalNoteCount;
        CriticalCount = criticalCount;
        AttackCount = attackCount;
        MissCount = missCount;
        IsFullCombo = isFullCombo;
        MaxCombo = maxCombo;
        FinalScore = finalScore;
        HPBonusScore = hpBonusScore;
        GameStartTime = gameStartTime;
        GameEndTime = gameEndTime;
        RhythmGamePlayTime = rhythmGamePlayTime;
        StdDev = stdDev;
        IsAutoPlay = isAutoPlay;
        // Makes a new array, so replacing entries in the caller's array has no effect here. The
        // judge records themselves are shared, and a null array throws.
        MinigameJudgeRecords = [.. minigameJudgeRecords];
    }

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

    /// <summary>
    /// Title, difficulty, times and judge records are not compared: two different songs, both full
    /// combos with `MaxCombo` 300 and `FinalScore` 900000, are equal. A null `other` gives false.
    /// </summary>
    public bool Equals(MinigameRhythmSummary? other) => ReferenceEquals(this, other)
        || other != null && IsFullCombo == other.IsFullCombo && MaxCombo == other.MaxCombo && FinalScore == other.FinalScore;

    /// <summary>
    /// An object of another type becomes null through `as`, and so compares as unequal.
    /// </summary>
    public override bool Equals(object? obj) => Equals(obj as MinigameRhythmSummary);

    /// <summary>
    /// Must use no value that `Equals` leaves out, or equal summaries could get different hashes.
    /// All three values can be set, so don't change them while the summary is in a hash set or is a
    /// dictionary key. The hash differs between processes and is not fit for storing.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(IsFullCombo, MaxCombo, FinalScore);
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

    /// <summary>
    /// Keeps the order of the calls, and an id that is added twice is listed twice.
    /// </summary>
    public void AddGeas(long id) => GeasIds.Add(id);

    /// <summary>
    /// A missing id counts as 0, so the first kill stores 1 and the second 2. An id never passed in
    /// has no entry at all.
    /// </summary>
    public void KillEnemy(long id) => KillEnemies[id] = KillEnemies.GetValueOrDefault(id) + 1;
}
