/*
 * Tracks the progress and completion of missions, and the counters that are reset by day or week.
 * `MissionSnapshot` gathers an account's records in lists of its own. To drop outdated progress,
 * first set the daily and weekly pivots and then call `RemoveExpiredMissionProgressDBs`, which
 * asks `CommonMissionService` about each progress record. Only the progress list is pruned;
 * history and guide seasons stay as they are.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

[WireNamespace("Zorv.GameLogic.DBModel")]
public class MissionProgressDB
{
    /// <summary>
    /// Neither this id nor the account's is in the JSON, so a record read back has 0 in both until
    /// someone sets them.
    /// </summary>
    [JsonIgnore] public long ServerId { get; set; }
    [JsonIgnore] public long AccountServerId { get; set; }
    public long MissionUniqueId { get; set; }
    public bool Complete { get; set; }
    public DateTime StartTime { get; set; }
    [OmitEmpty] public Dictionary<long, long> ProgressParameters { get; set; } = [];

    public MissionProgressDB()
    {
    }

    /// <summary>
    /// Starts an open mission: `Complete` is false, the parameters are empty, and `ServerId` stays
    /// 0.
    /// </summary>
    public MissionProgressDB(long accountServerId, long missionUniqueId, DateTime startTime)
    {
        AccountServerId = accountServerId;
        MissionUniqueId = missionUniqueId;
        StartTime = startTime;
    }
}

public class MissionHistoryDB
{
    [JsonIgnore] public long ServerId { get; set; }
    [JsonIgnore] public long AccountServerId { get; set; }
    public long MissionUniqueId { get; set; }
    public DateTime CompleteTime { get; set; }
    public bool Expired { get; set; }
}

public class GuideMissionSeasonDB
{
    public long SeasonId { get; set; }
    public long LoginCount { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime LoginDate { get; set; }
    public bool IsComplete { get; set; }
    public bool IsFinalMissionComplete { get; set; }
    public DateTime? CollectionItemReceiveDate { get; set; }
}

public class DailyResetCount
{
    public long AccountId { get; set; }
    public DateTime UpdateDate { get; set; }
    /// <summary>
    /// The kind of reset as a number; `ResetContentType` gives the same value as an enum.
    /// </summary>
    public long ResetContentCode { get; set; }
    public long ResetCount { get; set; }

    public DailyResetCount()
    {
    }

    /// <summary>
    /// Leaves account, kind and count at 0, for a counter where only the date matters or the rest
    /// is set later.
    /// </summary>
    public DailyResetCount(DateTime dbTime) => UpdateDate = dbTime;

    /// <summary>
    /// The date is set by the constructor above before the account and kind are filled in. The
    /// count starts at 0.
    /// </summary>
    public DailyResetCount(long accountServerId, ResetContentType contentType, DateTime dbTime) : this(dbTime) =>
        (AccountId, ResetContentCode) = (accountServerId, (long)contentType);

    /// <summary>
    /// A plain cast without a check: a code that the enum doesn't define yields an unnamed value,
    /// not an exception.
    /// </summary>
    public ResetContentType ResetContentType => (ResetContentType)ResetContentCode;

    /// <summary>
    /// Date and count change together, so that the zero belongs to the new period. Account and kind
    /// are kept.
    /// </summary>
    public void ResetValue(DateTime dbTime) => (UpdateDate, ResetCount) = (dbTime, 0);
}

public class DailyResetCountDB
{
    public long AccountServerId { get; set; }
    public Dictionary<ResetContentType, long> ResetCount { get; set; } = [];

    public DailyResetCountDB()
    {
    }

    public DailyResetCountDB(long accountId) => AccountServerId = accountId;
}

public class MissionSnapshot
{
    public List<MissionHistoryDB>? MissionHistoryDBs { get; set; }
    public List<MissionProgressDB>? MissionProgressDBs { get; set; }
    public List<GuideMissionSeasonDB>? GuideMissionSeasonDBs { get; set; }
    public DailyResetCount? DailyResetMissionPivotDate { get; set; }
    public DailyResetCount? WeeklyResetMissionPivotDate { get; set; }

    public MissionSnapshot()
    {
    }

    /// <summary>
    /// The lists are copied but the records in them are shared. A null sequence stays null and does
    /// not become an empty list. The pivots are not set here.
    /// </summary>
    public MissionSnapshot(long accountId, IEnumerable<MissionHistoryDB>? missionHistoryDBs,
        IEnumerable<MissionProgressDB>? missionProgressDBs, IEnumerable<GuideMissionSeasonDB>? guideMissionSeasonDBs)
    {
        AccountId = accountId;
        SetMissionHistoryDBs(missionHistoryDBs);
        SetMissionProgressDBs(missionProgressDBs);
        GuideMissionSeasonDBs = guideMissionSeasonDBs?.ToList();
    }

    /// <summary>
    /// Only the constructor with arguments sets it; after the parameterless one it stays 0 for
    /// good.
    /// </summary>
    public long AccountId { get; }

    /// <summary>
    /// Copies into a new list, so that adding to or removing from the snapshot's list leaves the
    /// source alone. Assigning the property directly makes no such copy.
    /// </summary>
    public void SetMissionHistoryDBs(IEnumerable<MissionHistoryDB>? records) => MissionHistoryDBs = records?.ToList();

    public void SetMissionProgressDBs(IEnumerable<MissionProgressDB>? records) => MissionProgressDBs = records?.ToList();

    /// <summary>
    /// Has no effect on the progress list by itself; the pivot is read when expired progress is
    /// removed.
    /// </summary>
    public void SetDailyMissionResetPivotDate(DailyResetCount? pivotDate) => DailyResetMissionPivotDate = pivotDate;

    public void SetWeeklyMissionResetPivotDate(DailyResetCount? pivotDate) => WeeklyResetMissionPivotDate = pivotDate;

    /// <summary>Every mission is judged by both pivots, whatever its own reset is.</summary>
    public void RemoveExpiredMissionProgressDBs() => MissionProgressDBs?.RemoveAll(progress =>
        CommonMissionService.IsOutOfDate(progress, DailyResetMissionPivotDate, false)
        || CommonMissionService.IsOutOfDate(progress, WeeklyResetMissionPivotDate, false));
}

/// <summary>
/// Behaves just like its base and differs only in type. It has no parameterless constructor, so the
/// account id must be given.
/// </summary>
public class MiniGameMissionSnapshot : MissionSnapshot
{
    public MiniGameMissionSnapshot(long accountId, IEnumerable<MissionHistoryDB>? missionHistoryDBs,
        IEnumerable<MissionProgressDB>? missionProgressDBs, IEnumerable<GuideMissionSeasonDB>? guideMissionSeasonDBs)
        : base(accountId, missionHistoryDBs, missionProgressDBs, guideMissionSeasonDBs)
    {
    }
}
