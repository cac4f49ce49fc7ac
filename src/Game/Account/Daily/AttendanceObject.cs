namespace Zorv.Accounts;

/// <summary>The books that reward the player for coming each day.</summary>
public sealed class AttendanceObject : IAccountPart
{
    private DateTime? offeredAt;

    /// <summary>Due today.</summary>
    public List<AttendanceBookReward> AttendanceBookRewards { get; private set; } = [];

    /// <summary>One for each book.</summary>
    public List<AttendanceHistoryDB> AttendanceHistoryDBs { get; private set; } = [];

    public bool ShouldAttendToday => AttendanceBookRewards.Count > 0;

    public void Initialize()
    {
        AttendanceBookRewards = [];
        AttendanceHistoryDBs = [];
        offeredAt = null;
    }

    public void Forget() => Initialize();

    public void Sync(IEnumerable<AttendanceBookReward>? attendanceBookRewards, IEnumerable<AttendanceHistoryDB>? attendanceHistoryDBs)
    {
        if (attendanceBookRewards != null)
            AttendanceBookRewards = [.. attendanceBookRewards];
        SyncHistory(attendanceHistoryDBs);
    }

    /// <summary>
    /// Each time that the lobby would offer them. Only a login tells what is due; in a game that stays open over four, the server's own
    /// rules do.
    /// </summary>
    public void RenewOnNewDay(AccountDB? account)
    {
        var (before, now) = (offeredAt, ServerClock.Now);
        offeredAt = now;
        if (account == null || before == null || TimeService.IsSameDay(before.Value, now))
            return;
        AttendanceBookReward[] due = [.. AttendanceService.OpenAndAvailable(now, account, AttendanceHistoryDBs)];
        Sync(due, AttendanceService.HistoriesFor(due, AttendanceHistoryDBs, account.ServerId));
    }

    public void SyncHistory(IEnumerable<AttendanceHistoryDB>? attendanceHistoryDBs)
    {
        if (attendanceHistoryDBs != null)
            AttendanceHistoryDBs = [.. attendanceHistoryDBs];
    }

    public void OnReceiveReward(List<AttendanceBookReward>? attendanceBookRewards, List<AttendanceHistoryDB>? attendanceHistoryDBs)
    {
        foreach (var book in attendanceBookRewards ?? [])
            if (AttendanceBookRewards.FindIndex(due => due.UniqueId == book.UniqueId) is >= 0 and var at)
                AttendanceBookRewards.RemoveAt(at);
        foreach (var history in attendanceHistoryDBs ?? [])
            for (var i = 0; i < AttendanceHistoryDBs.Count; i++)
                if (AttendanceHistoryDBs[i].AttendanceBookUniqueId == history.AttendanceBookUniqueId)
                    AttendanceHistoryDBs[i] = history;
    }
}
