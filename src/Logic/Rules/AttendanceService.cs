namespace Zorv.Rules;

/// <summary>
/// Books of daily stamps: which are open, which day the next stamp claims, and how it is given. A day ends with the game's day.
/// </summary>
public static class AttendanceService
{
    public static IEnumerable<AttendanceBookReward> OpenAttendanceBook(DateTime serverTime, AccountDB? accountDB,
        IReadOnlyCollection<AttendanceHistoryDB>? histories) =>
        (DataManager.Get<AttendanceData>()?.All ?? []).Where(book => book.IsOpen(serverTime, accountDB, histories));

    public static IEnumerable<AttendanceBookReward> OpenAndAvailable(DateTime serverTime, AccountDB accountDB,
        IReadOnlyCollection<AttendanceHistoryDB>? histories) =>
        OpenAttendanceBook(serverTime, accountDB, histories)
        .Where(book => AvailableAndNotYetAttendedToday(book, serverTime, histories, accountDB));

    /// <summary>
    /// The client replaces histories and adds none, so a book that has never been stamped, or begins again, needs an empty one.
    /// </summary>
    public static List<AttendanceHistoryDB> HistoriesFor(IEnumerable<AttendanceBookReward> due,
        IReadOnlyCollection<AttendanceHistoryDB> histories, long account)
    {
        var beginning = due.Where(book => !HistoriesOf(book, histories).Exists(static history => !history.Expired))
            .ToDictionary(static book => book.UniqueId,
                book => new AttendanceHistoryDB { AccountServerId = account, AttendanceBookUniqueId = book.UniqueId });
        return [.. histories.Where(history => !beginning.ContainsKey(history.AttendanceBookUniqueId)), .. beginning.Values];
    }

    public static bool AvailableAndNotYetAttendedToday(AttendanceBookReward bookReward, DateTime serverTime,
        IReadOnlyCollection<AttendanceHistoryDB>? histories, AccountDB accountDB)
    {
        var own = HistoriesOf(bookReward, histories);
        if (bookReward.AccountType == AccountState.Newbie
            && !NewbieContentService.CanReceiveNewbieAttendanceReward(serverTime, accountDB, own.FirstOrDefault()))
            return false;
        if (own.Count == 0)
            return true;
        var isUsedUp = bookReward.CountReset switch
        {
            AttendanceResetType.Server => own.Exists(static history => history.Expired),
            // A new run begins on another day than the last one ended.
            AttendanceResetType.User =>
                own.Exists(history => history.Expired && TimeService.IsSameDay(history.LastAttendedDate, serverTime)),
            var reset => throw new NotSupportedException($"Attendance books that reset by {reset} are unknown."),
        };
        if (isUsedUp || IsOutOfEventLastDay(bookReward, own))
            return false;
        var running = own.Find(static history => !history.Expired);
        return running == null || running.LastAttendedDay == 0 || !TimeService.IsSameDay(running.LastAttendedDate, serverTime);
    }

    private static List<AttendanceHistoryDB> HistoriesOf(AttendanceBookReward book, IEnumerable<AttendanceHistoryDB>? histories) =>
        [.. (histories ?? []).Where(history => history.AttendanceBookUniqueId == book.UniqueId)];

    public static bool IsOutOfEventLastDay(AttendanceBookReward? bookReward, IEnumerable<AttendanceHistoryDB>? histories) =>
        bookReward?.Type is AttendanceType.Event or AttendanceType.Event20Days
            && histories?.FirstOrDefault(history =>
                history.AttendanceBookUniqueId == bookReward.UniqueId)?.LastAttendedDay >= bookReward.BookSize;

    /// <summary>
    /// 0 when no stamp is due. A book that counts by dates goes on while the player stays away: what was missed is lost, and beyond its
    /// last day this throws.
    /// </summary>
    public static long CalcAttendDay(AttendanceBookReward bookReward, DateTime serverTime, AttendanceHistoryDB historyDB)
    {
        ArgumentNullException.ThrowIfNull(historyDB);
        // After a clock was set back the last stamp lies in the future.
        if (historyDB.Expired || (historyDB.AttendedDay.Count > 0
            && (TimeService.IsSameDay(historyDB.LastAttendedDate, serverTime) || historyDB.LastAttendedDate > serverTime)))
            return 0;
        var day = bookReward.CountRule switch
        {
            AttendanceCountRule.Date => (serverTime - bookReward.StartDate).Days + 1,
            AttendanceCountRule.Accumulation => historyDB.LastAttendedDay + 1,
            var rule => throw new NotSupportedException($"Attendance books that count by {rule} are unknown."),
        };
        return day <= bookReward.BookSize ? day : throw new InvalidOperationException($"{day} is greater than {bookReward.BookSize}");
    }

    /// <summary>The history with its new stamp, which may be a new history; null when the stamp is refused.</summary>
    public static AttendanceHistoryDB? Attend(AccountDB accountDB, long attendanceBookUniqueId, long attendClaimDay, DateTime serverTime,
        IReadOnlyCollection<AttendanceHistoryDB>? histories)
    {
        if (DataManager.Get<AttendanceData>()?.Get(attendanceBookUniqueId) is not AttendanceBookReward book
            || attendClaimDay < 1 || attendClaimDay > book.BookSize || serverTime < book.StartDate || book.EndDate <= serverTime
            || !AvailableAndNotYetAttendedToday(book, serverTime, histories, accountDB))
            return null;
        var running = HistoriesOf(book, histories).Find(static history => !history.Expired);
        if (running?.AttendedDay.Count == 0)
            return null;
        running ??= new() { AccountServerId = accountDB.ServerId, AttendanceBookUniqueId = attendanceBookUniqueId };
        if (attendClaimDay != CalcAttendDay(book, serverTime, running))
            return null;
        running.AttendedDay[attendClaimDay] = serverTime;
        running.Expired = attendClaimDay == book.BookSize;
        return running;
    }

    /// <summary>Stamps that were never closed though their book is over, and that nothing can be added to.</summary>
    public static IEnumerable<AttendanceHistoryDB>? FilterOutOfDateButNotYetExpired(DateTime serverTime,
        IReadOnlyCollection<AttendanceHistoryDB>? history) =>
        history.IsNullOrEmpty() ? null
        : history.Where(record => !record.Expired && IsOutOfDate(record, serverTime) && IsExpiryDate(record, serverTime));

    public static bool IsOutOfDate(AttendanceHistoryDB historyDB, DateTime serverTime) =>
        BookOf(historyDB) is AttendanceBookReward book && !TimeService.IsSameDay(book.EndDate, serverTime) && book.EndDate < serverTime;

    /// <summary>A book may want a number of stamps before it expires.</summary>
    public static bool IsExpiryDate(AttendanceHistoryDB historyDB, DateTime serverTime) =>
        BookOf(historyDB) is AttendanceBookReward book && (book.ExpiryDate == 0 || historyDB.LastAttendedDay >= book.ExpiryDate);

    private static AttendanceBookReward? BookOf(AttendanceHistoryDB historyDB) =>
        DataManager.Get<AttendanceData>()?.Get(historyDB.AttendanceBookUniqueId);
}
