/*
 * Works out how long an account may use the recruitment and the attendance book for newcomers.
 * Both start from the later of account creation and release, then are measured in two ways: as
 * elapsed days for the remaining-days counters, and as an end date for the yes-or-no checks. The
 * day counts and release dates come from ConstData, and refresh times from TimeService. No state
 * is kept, so each answer depends on the time and records passed in.
 */
using System.Globalization;

namespace Zorv.Rules;

/// <summary>
/// The time in which an account counts as new. It begins with the account, or with the release of what is offered if that came later.
/// The first day is day 0; each refresh of the game's day adds one.
/// </summary>
public static class NewbieContentService
{
    private const string ReleaseDateFormat = "yyyy-MM-dd HH:mm:ss";

    /// <summary>
    /// Only this exact format is taken, whatever the culture of the machine; null gives false.
    /// </summary>
    public static bool TryParseReleaseDateString(string? str, out DateTime releaseDate) =>
        DateTime.TryParseExact(str, ReleaseDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out releaseDate);

    /// <summary>
    /// A malformed constant throws at the first use of a period, not at startup, as the text is
    /// parsed on each access.
    /// </summary>
    private static DateTime Release(string text) =>
        TryParseReleaseDateString(text, out var date) ? date : throw new FormatException($"'{text}' is no release date.");

    private static DateTime GachaRelease => Release(ConstData.NewbieContentData.NewbieGachaReleaseDate);

    private static DateTime AttendanceRelease => Release(ConstData.NewbieContentData.NewbieAttendanceReleaseDate);

    /// <summary>
    /// The end is cut back to a refresh, so the first, partial day counts as a whole one. If days
    /// began at 04:00, an account made on the 1st at 10:00 with 7 days would end on the 8th at
    /// 04:00.
    /// </summary>
    public static DateTime CalcNewbiePeriodEndDate(DateTime accountCreateDate, DateTime contentReleaseDate, int checkDays) =>
        TimeService.GetLastRefreshDate(After(TimeService.Max(accountCreateDate, contentReleaseDate), TimeSpan.FromDays(checkDays)));

    /// <summary>Nothing comes after the end of time.</summary>
    private static DateTime After(DateTime date, TimeSpan time) => date > DateTime.MaxValue - time ? DateTime.MaxValue : date + time;

    public static int CalcElapsedNewbieDays(DateTime currentTime, DateTime accountCreateDate, DateTime contentReleaseDate) =>
        TimeService.GetNumberOfDaysSince(currentTime, TimeService.Max(accountCreateDate, contentReleaseDate), 0);

    public static int CalcElapsedNewbieDays(DateTime currentTime, AccountDB accountDB, DateTime contentReleaseDate) =>
        CalcElapsedNewbieDays(currentTime, accountDB.CreateDate, contentReleaseDate);

    // Recruitment.

    public static int CalcNewbieGachaRemainingDays(DateTime currentTime, AccountDB accountDB) =>
        Math.Max(0, ConstData.NewbieContentData.NewbieGachaCheckDays - CalcElapsedNewbieDays(currentTime, accountDB, GachaRelease));

    public static DateTime GetNewbiePeriodEndDate(AccountDB accountDB) =>
        CalcNewbiePeriodEndDate(accountDB.CreateDate, GachaRelease, ConstData.NewbieContentData.NewbieGachaCheckDays);

    /// <summary>Tickets outlast the period, so that players don't lose them overnight.</summary>
    public static DateTime GetUseNewbieGachaTokenEndDate(AccountDB accountDB) =>
        After(GetNewbiePeriodEndDate(accountDB), TimeSpan.FromHours(ConstData.NewbieContentData.NewbieGachaTokenGraceTime));

    /// <summary>
    /// The end itself is already too late.
    /// </summary>
    public static bool CanUseNewbieGachaToken(DateTime currentTime, AccountDB accountDB) =>
        currentTime < GetUseNewbieGachaTokenEndDate(accountDB);

    // The attendance book: it must be begun within some days, and then runs on for more.

    public static int CalcNewbieAttendanceRemainingDays(DateTime currentTime, AccountDB accountDB, long attendanceId,
        AttendanceHistoryDB? historyDB)
    {
        // Missing data, an unknown id and a book for other accounts all leave 0 days.
        if (DataManager.Get<AttendanceData>()?.Get(attendanceId)?.AccountType != AccountState.Newbie)
            return 0;
        var constants = ConstData.NewbieContentData;
        var elapsed = CalcElapsedNewbieDays(currentTime, accountDB, AttendanceRelease);
        // With 7 days to begin and 7 more to run, day 3 leaves 11 days. On day 7 a book that was
        // begun has 7 left, one that wasn't has 0.
        return elapsed >= constants.NewbieAttendanceStartableEndDay && !HasBegun(historyDB) ? 0
            : Math.Max(0, constants.NewbieAttendanceStartableEndDay + constants.NewbieAttendanceEndDay - elapsed);
    }

    public static TimeSpan CalcNewbieAttendanceRemainingTimeFromDate(DateTime currentTime, AccountDB accountDB, long attendanceId,
        AttendanceHistoryDB? historyDB)
    {
        var days = TimeSpan.FromDays(CalcNewbieAttendanceRemainingDays(currentTime, accountDB, attendanceId, historyDB));
        // The remaining days include today, so the part of today that has passed is taken off: 2
        // days, 5 hours after the refresh, leave 43 hours. With 0 days the difference falls below
        // zero and is raised to zero.
        var left = days - (currentTime - TimeService.GetLastRefreshDate(currentTime));
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    public static bool CanReceiveNewbieAttendanceReward(DateTime currentTime, AccountDB accountDB, AttendanceHistoryDB? historyDB)
    {
        var constants = ConstData.NewbieContentData;
        // Before the first attendance only the days for beginning count; the first one adds the
        // rest. The book's account type isn't asked here, as no attendance id is passed.
        var days = constants.NewbieAttendanceStartableEndDay + (HasBegun(historyDB) ? constants.NewbieAttendanceEndDay : 0);
        return currentTime < CalcNewbiePeriodEndDate(accountDB.CreateDate, AttendanceRelease, days);
    }

    /// <summary>
    /// A missing history compares as false, so it counts as not begun.
    /// </summary>
    private static bool HasBegun(AttendanceHistoryDB? historyDB) => historyDB?.LastAttendedDay >= 1;
}
