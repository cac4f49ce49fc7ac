/*
 * Holds what is kept about minigames: best scores, the figures of one rhythm game result, progress
 * in the shooting game and rewards for accumulated time. The records are independent of each other
 * and leave it to their callers to keep the values consistent.
 */
namespace Zorv.Accounts;

public class MiniGameHistoryDB
{
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public long HighScore { get; set; }
    public long AccumulatedScore { get; set; }
    public DateTime ClearDate { get; set; }
    public bool IsFullCombo { get; set; }
}

public class MiniGameResult
{
    /// <summary>
    /// The figures without a setter can only be given here. Newtonsoft.Json would match these
    /// parameters to properties by name, ignoring case, so renaming one can leave its value at 0 or
    /// false after reading.
    /// </summary>
    public MiniGameResult(long eventContentId, long uniqueId, long totalScore, long comboCount, long feverCount, bool allCombo,
        long hpBonusScore, long noteCount, long criticalCount)
    {
        EventContentId = eventContentId;
        UniqueId = uniqueId;
        TotalScore = totalScore;
        ComboCount = comboCount;
        FeverCount = feverCount;
        AllCombo = allCombo;
        HPBonusScore = hpBonusScore;
        NoteCount = noteCount;
        CriticalCount = criticalCount;
    }

    /// <summary>
    /// Fixed, because this result only describes the rhythm game.
    /// </summary>
    public EventContentType ContentType => EventContentType.MiniGameRhythm;
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public long TotalScore { get; }
    public long ComboCount { get; }
    public long FeverCount { get; }
    public bool AllCombo { get; }
    public long HPBonusScore { get; }
    public long NoteCount { get; }
    public long CriticalCount { get; }
}

public class MiniGameShootingHistoryDB
{
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public long ArriveSection { get; set; }
    public DateTime LastUpdateDate { get; set; }
    public bool IsClearToday { get; set; }

    /// <summary>
    /// A new record has `ArriveSection` 0 and is not valid; reaching section 1 is enough.
    /// </summary>
    public bool IsValid() => ArriveSection > 0;
}

public class CumulativeTimeRewardDB
{
    public long ServerId { get; set; }
    public long AccountServerId { get; set; }
    public long RewardUniqueId { get; set; }
    public long TimeCondition { get; set; }
    public DateTime RewardDate { get; set; }
}
