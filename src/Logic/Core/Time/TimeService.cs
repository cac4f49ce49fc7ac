/*
 * Answers calendar questions by moving a date back by the reset bias, cutting it to a multiple of
 * the period in ticks, and moving it forward again. Week and month starts are derived from the
 * last daily reset, and day counts from the distance between next resets, so they change at the
 * reset and not at midnight. It keeps no changing state, and callers pass in the server time. Only
 * GetUtcOffset without an argument reads the device's clock.
 */
using System.Globalization;

namespace Zorv.Core;

/// <summary>
/// The game's calendar: days begin at 04:00, weeks on Monday, months on the 1st, all by the server's own clock.
/// The minimum and maximum dates mean never and forever and pass through untouched.
/// </summary>
public static class TimeService
{
    public const int SecondsInADay = 86400;
    public const int SecondsInAnHour = 3600;
    public const int TicksInASecond = 10_000_000;
    public const int TicksInAMilliSecond = 10_000;
    public const int MilliSecondsInASecond = 1000;
    public static readonly TimeSpan OneDay = TimeSpan.FromDays(1);

    private const int baseTime = 4;
    private const double SecondsPerTick = 1e-7;
    private const string CommonPattern = "yyyy-MM-dd HH:mm:ss";
    private static readonly DateTime UnixEpoch = DateTime.UnixEpoch;
    private static readonly TimeSpan dateResetBias = TimeSpan.FromHours(baseTime);

    // Reset bias and periods. Boundaries are whole multiples of the period since 0001-01-01.

    private static DateTime ApplyTimeBias(DateTime rawDate, TimeSpan bias) => Shifts(rawDate, bias) ? rawDate - bias : rawDate;

    private static DateTime RemoveTimeBias(DateTime biasedTime, TimeSpan bias) => Shifts(biasedTime, bias) ? biasedTime + bias : biasedTime;

    /// <summary>
    /// Dates within one bias of either end of the calendar are not moved, so the arithmetic cannot
    /// leave DateTime's range. A negative bias moves nothing.
    /// </summary>
    private static bool Shifts(DateTime date, TimeSpan bias) =>
        bias >= TimeSpan.Zero && date.Ticks > bias.Ticks && date.Ticks < DateTime.MaxValue.Ticks - bias.Ticks;

    /// <summary>
    /// With a period of one hour, 10:25 gives 10:00. A date no further than one period from the
    /// start comes back unchanged. The period must not be zero, as it is the divisor.
    /// </summary>
    private static DateTime GetLastPeriodDateTime(DateTime now, TimeSpan period) =>
        period < TimeSpan.Zero || period.Ticks >= now.Ticks ? now : now.AddTicks(-(now.Ticks % period.Ticks));

    /// <summary>
    /// On a boundary the remainder is 0, so a full period is added: 10:00 gives 11:00 for one hour.
    /// Less than a period before the maximum, the date is returned as it is.
    /// </summary>
    private static DateTime GetNextPeriodDateTime(DateTime now, TimeSpan period) =>
        period < TimeSpan.Zero || now.Ticks >= DateTime.MaxValue.Ticks - period.Ticks ? now
        : now.AddTicks(period.Ticks - now.Ticks % period.Ticks);

    /// <summary>The boundary at or before `now`.</summary>
    public static DateTime Floor(DateTime now, TimeSpan period) => GetLastPeriodDateTime(now, period);

    /// <summary>The boundary strictly after `now`.</summary>
    public static DateTime Ceiling(DateTime now, TimeSpan period) => GetNextPeriodDateTime(now, period);

    /// <summary>
    /// For a day and a bias of four hours, 10 May 03:00 becomes 9 May 23:00, is cut to 9 May 00:00,
    /// and ends as 9 May 04:00.
    /// </summary>
    public static DateTime Floor(DateTime now, TimeSpan period, TimeSpan bias) =>
        RemoveTimeBias(GetLastPeriodDateTime(ApplyTimeBias(now, bias), period), bias);

    public static DateTime Ceiling(DateTime now, TimeSpan period, TimeSpan bias) =>
        RemoveTimeBias(GetNextPeriodDateTime(ApplyTimeBias(now, bias), period), bias);

    // Game day, week and month.

    public static DateTime GetLastRefreshDate(DateTime dateTime) => GetLastRefreshDate(dateTime, dateResetBias);

    public static DateTime GetLastRefreshDate(DateTime dateTime, TimeSpan bias)
    {
        if (dateTime == DateTime.MinValue || dateTime == DateTime.MaxValue)
            return dateTime;
        // On the very first day less than one period has passed, and Floor would return the time
        // itself instead of a reset.
        return dateTime.Ticks < OneDay.Ticks ? DateTime.MinValue.AddHours(baseTime) : Floor(dateTime, OneDay, bias);
    }

    public static DateTime GetNextRefreshDate(DateTime dateTime) => GetNextRefreshDate(dateTime, dateResetBias);

    /// <summary>
    /// At exactly 04:00 the answer is 04:00 tomorrow; at 03:59 it is 04:00 the same day.
    /// </summary>
    public static DateTime GetNextRefreshDate(DateTime dateTime, TimeSpan bias) =>
        dateTime == DateTime.MinValue || dateTime == DateTime.MaxValue ? dateTime : Ceiling(dateTime, OneDay, bias);

    public static DateTime GetLastWeeklyRefreshDate(DateTime now)
    {
        var reset = GetLastRefreshDate(now);
        // DayOfWeek starts at Sunday 0, so adding 6 modulo 7 gives the days since Monday: Monday
        // 0, Wednesday 2, Sunday 6. Monday 03:00 still belongs to Sunday's reset and so to the
        // week before.
        return reset.AddDays(-(((int)reset.DayOfWeek + 6) % 7));
    }

    /// <summary>
    /// A `weekCount` of 0 gives the start of the current week, 1 the coming Monday.
    /// </summary>
    public static DateTime GetNextWeeklyRefreshDate(DateTime serverTime, int weekCount) =>
        GetLastWeeklyRefreshDate(serverTime).AddDays(7 * weekCount);

    public static DateTime GetLastMonthlyRefreshDate(DateTime now)
    {
        var reset = GetLastRefreshDate(now);
        // On 1 May at 03:00 the last reset is 30 April, so the month found is April.
        return reset.AddDays(1 - reset.Day);
    }

    /// <summary>
    /// Starting from the 1st, AddMonths never has to shorten the day to fit a shorter month.
    /// </summary>
    public static DateTime GetNextMonthlyRefreshDate(DateTime serverTime, int monthCount) =>
        GetLastMonthlyRefreshDate(serverTime).AddMonths(monthCount);

    public static bool IsSameDay(DateTime date1, DateTime date2) => IsSameDay(date1, date2, dateResetBias);

    /// <summary>
    /// Compares the shifted calendar dates: 9 May 04:00 and 10 May 03:59 are the same day.
    /// </summary>
    public static bool IsSameDay(DateTime date1, DateTime date2, TimeSpan bias) =>
        ApplyTimeBias(date1, bias).Date == ApplyTimeBias(date2, bias).Date;

    public static bool DatesAreInTheSameWeek(DateTime date1, DateTime date2) =>
        GetLastWeeklyRefreshDate(date1) == GetLastWeeklyRefreshDate(date2);

    public static bool DatesAreInTheSameMonth(DateTime date1, DateTime date2) =>
        GetLastMonthlyRefreshDate(date1) == GetLastMonthlyRefreshDate(date2);

    /// <summary>
    /// The cast carries the number over unchanged, Sunday being 0.
    /// </summary>
    public static WeekDay GetWeekDay(DateTime rawDate) => (WeekDay)ApplyTimeBias(rawDate, dateResetBias).DayOfWeek;

    /// <summary>`baseOf` 1 makes the day of `since` the first; before it there are none.</summary>
    public static int GetNumberOfDaysSince(DateTime currentTime, DateTime since, int baseOf) =>
        currentTime < since ? 0 : baseOf + (GetNextRefreshDate(currentTime) - GetNextRefreshDate(since)).Days;

    /// <summary>
    /// Opened 1 May 10:00 for 7 days, it ends 8 May 10:00. The next resets are 2 May and 9 May, so
    /// 7 days are left at the opening, and 0 from 8 May 04:00 on.
    /// </summary>
    public static int GetNumberOfDaysLeft(DateTime currentTime, DateTime openTime, long openingDays) =>
        currentTime < openTime ? 0 : DaysBetweenResets(currentTime, openTime.AddDays(openingDays));

    /// <summary>
    /// Also 0 during the last game day, while the end is still hours away.
    /// </summary>
    public static int GetNumberOfDaysLeftTo(DateTime currentTime, DateTime endDate) =>
        currentTime >= endDate ? 0 : DaysBetweenResets(currentTime, endDate);

    private static int DaysBetweenResets(DateTime from, DateTime to) =>
        Math.Max(0, (GetNextRefreshDate(to) - GetNextRefreshDate(from)).Days);

    // Windows and comparisons.

    /// <summary>A window in offsets from midnight; `end` may lie on the next day.</summary>
    public static bool WithinDuration(TimeSpan begin, TimeSpan end, DateTime serverTime)
    {
        if (begin >= end)
            throw new ArgumentException("The window ends before it begins.");
        var time = serverTime.TimeOfDay;
        if (end > OneDay)
        {
            // The window runs past midnight, so the closed part is tested instead. For 22:00 to
            // 26:00 that is 02:00 to 22:00: 23:00 and 01:00 are inside, 12:00 is not.
            if (begin <= OneDay)
                return !(end - OneDay <= time && time < begin);
            // Both ends lie on the next day, so both move back: 25:00 to 27:00 is tested as 01:00
            // to 03:00.
            begin = begin - OneDay;
            end = end - OneDay;
        }
        return begin <= time && time < end;
    }

    /// <summary>
    /// The start belongs to the window and the end does not, so adjoining windows share no moment.
    /// </summary>
    public static bool Between(DateTime time, DateTime start, DateTime end) => start <= time && time < end;

    /// <summary>
    /// True before the start as well as from the end on.
    /// </summary>
    public static bool OutOfDate(DateTime time, DateTime start, DateTime end) => !Between(time, start, end);

    public static bool Passed(DateTime time, DateTime targetTime) => targetTime <= time;

    /// <summary>
    /// At least one date is needed; an empty list throws, here and in Max.
    /// </summary>
    public static DateTime Min(params DateTime[] times) => times.Min();

    public static DateTime Max(params DateTime[] times) => times.Max();

    // Conversions.

    public static int DateTimeToUnixTimestamp(DateTime dateTime) =>
        dateTime < UnixEpoch ? 0 : checked((int)Math.Round((dateTime - UnixEpoch).Ticks * SecondsPerTick));

    /// <summary>
    /// Null gives 0, as do dates before 1970. Dates too late for a 32-bit count of seconds, from 19
    /// January 2038, throw an OverflowException.
    /// </summary>
    public static int DateTimeToUnixTimestamp(DateTime? dateTime) => dateTime is DateTime date ? DateTimeToUnixTimestamp(date) : 0;

    /// <summary>1230 is twelve hours and thirty minutes.</summary>
    public static TimeSpan ParseTimeSpan(long timeFormat) =>
        timeFormat <= 0 ? TimeSpan.Zero : new TimeSpan((int)(timeFormat / 100), (int)(timeFormat % 100), 0);

    public static long MillisecondToSecondByFloor(long milliseconds) => milliseconds / MilliSecondsInASecond;

    /// <summary>
    /// A remainder adds one: 1001 gives 2, while 2000 stays 2.
    /// </summary>
    public static long MillisecondToSecondByCeiling(long milliseconds) =>
        milliseconds / MilliSecondsInASecond + (milliseconds % MilliSecondsInASecond > 0 ? 1 : 0);

    /// <summary>
    /// The rebuilt date also loses its Kind, which becomes Unspecified.
    /// </summary>
    public static DateTime FloorMilliSeconds(DateTime time) => new(time.Year, time.Month, time.Day, time.Hour, time.Minute, time.Second);

    public static TimeSpan GetUtcOffset() => GetUtcOffset(DateTime.Now);

    /// <summary>
    /// Uses the device's zone as it stands on that date, daylight saving included.
    /// </summary>
    public static TimeSpan GetUtcOffset(DateTime dateTime) => TimeZoneInfo.Local.GetUtcOffset(dateTime);

    public static TimeSpan LogicFrameToTimeSpan(long frame) => LogicFrameToTimeSpan(frame, LogicGameTime.TicksPerFrame);

    /// <summary>
    /// 60 frames of 500,000 ticks make 30,000,000 ticks, which is three seconds.
    /// </summary>
    public static TimeSpan LogicFrameToTimeSpan(long frame, long ticksPerFrame) => new(frame * ticksPerFrame);

    /// <summary>
    /// The product is formed in float and only then widened, so long times are not exact to the
    /// tick. NaN or a value too large for long throws.
    /// </summary>
    public static TimeSpan EngineTimeToTimeSpan(float second) => new(checked((long)Math.Round((double)(second * TicksInASecond))));

    public static float LogicFrameToEngineTime(long frame, long ticksPerFrame) => (float)(frame * ticksPerFrame * SecondsPerTick);

    // Texts.

    public static string SecondsToString(int timeInSeconds) =>
        $"{timeInSeconds / 60}:{(timeInSeconds % 60 <= 9 ? "0" : "")}{timeInSeconds % 60}";

    public static string SecondsToString(float timeInSeconds) => SecondsToString(Truncate.ToInt32(timeInSeconds));

    /// <summary>
    /// Takes only the minutes and seconds parts, so 1:05:07 gives "05:07".
    /// </summary>
    public static string GetMatchFormatTimeString(TimeSpan timeSpan) =>
        string.Format(CultureInfo.InvariantCulture, "{0:D2}:{1:D2}", timeSpan.Minutes, timeSpan.Seconds);

    /// <summary>
    /// The text begins with a colon and leaves out hours: 65.25 seconds give ":01:05.25".
    /// </summary>
    public static string LogicFrameToSecondText(int frame) =>
        LogicFrameToTimeSpan(frame).ToString(@"\:mm\:ss\.ff", CultureInfo.InvariantCulture);

    public static string CommonString(DateTime time) => time.ToString(CommonPattern, CultureInfo.InvariantCulture);

    /// <summary>
    /// Reads back what CommonString writes, to the second; another layout throws a FormatException.
    /// </summary>
    public static DateTime ToCommonDateTime(string timeString) =>
        DateTime.ParseExact(timeString, CommonPattern, CultureInfo.InvariantCulture);

    public static string DateTimeToLogTimestamp(DateTime time) => time.ToString("o", CultureInfo.InvariantCulture);

    public static DateTime Parse(string s) => DateTime.Parse(s, CultureInfo.InvariantCulture);

    /// <summary>
    /// On failure, null included, `result` is the minimum date, which elsewhere here means never,
    /// so check the return value first.
    /// </summary>
    public static bool TryParse(string? s, out DateTime result) => DateTime.TryParse(s, CultureInfo.InvariantCulture, out result);
}
