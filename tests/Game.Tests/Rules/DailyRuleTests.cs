/*
 * Checks the rules that depend on the clock or on an account's progress: daily resets, opening
 * conditions, attendance books, the days of new players and account levels. Each call is handed
 * its own "now", so no test waits or reads the real time. Rules that need game data read static
 * tables, which a test fills in memory and loads before the call and which are disposed
 * afterwards. Tests that share those tables belong to one collection, which keeps them from
 * running side by side.
 */
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class DailyRuleTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// A date without an hour is midnight and so, with days beginning at 04:00, still belongs to
    /// the game day before.
    /// </summary>
    private static DateTime At(string time) => DateTime.Parse(time);

    /// <summary>The game's day begins at 04:00; the cafe's visitors also change at 16:00.</summary>
    [Theory]
    [InlineData("2024-03-12 03:58", "2024-03-12 03:59", false, false, 1, "2024-03-12 04:00")]
    [InlineData("2024-03-12 03:59", "2024-03-12 04:00", true, true, 2, "2024-03-12 16:00")]
    [InlineData("2024-03-12 04:00", "2024-03-12 15:59", false, false, 2, "2024-03-12 16:00")]
    [InlineData("2024-03-12 15:59", "2024-03-12 16:00", true, false, 2, "2024-03-13 04:00")]
    [InlineData("2024-03-12 17:00", "2024-03-13 03:59", false, false, 2, "2024-03-13 04:00")]
    public void Everything_daily_changes_at_its_hour(string before, string now, bool visitorsChange, bool newDay, int newbieDays,
        string nextVisitors)
    {
        var book = new AttendanceBookReward { UniqueId = 1, BookSize = 9 };
        var history = new AttendanceHistoryDB { AttendanceBookUniqueId = 1, AttendedDay = { [1] = At(before) } };
        var mission = new MissionInfo { ResetType = MissionResetType.Daily };
        // Attendance and daily missions have to agree on the new day, so newDay is expected twice.
        // The account dates from March 10, 10:00: at 03:59 on the 12th one day has passed, a
        // minute later two.
        Assert.Equal((visitorsChange, newDay, newDay, newbieDays), (
            CafeService.IsCafeResetTime(At(now), At(before)),
            AttendanceService.CalcAttendDay(book, At(now), history) == 2
                && AttendanceService.AvailableAndNotYetAttendedToday(book, At(now), [history], new AccountDB()),
            CommonMissionService.IsOutOfDate(mission, At(before), At(now), false),
            NewbieContentService.CalcElapsedNewbieDays(At(now), At("2024-03-10 10:00"), At("2024-01-01"))));
        // On the hour itself the next change is meant: 04:00 gives 16:00, and 16:00 gives 04:00 of
        // the following day.
        Assert.Equal(At(nextVisitors), CafeService.GetNextRefreshTime(At(now)));
    }

    /// <summary>
    /// CloseHour counts to its end, so 22 is open until 22:59. Equal hours, 4 to 4 or 0 to 0, set
    /// no limit: neither 23:00 nor 03:00 brings the Time reason. With Or, one condition met opens
    /// the content, but the reason still names the other.
    /// </summary>
    [Theory]
    [InlineData(5, true, true, 10, 22, "2024-03-12 22:59", OpenCondition.Open, OpenConditionLockReason.None, "the closing hour is open")]
    [InlineData(5, true, true, 10, 22, "2024-03-12 23:00", OpenCondition.Lock, OpenConditionLockReason.Time, "after it nothing is")]
    [InlineData(5, true, true, 4, 4, "2024-03-16 23:00", OpenCondition.Lock, OpenConditionLockReason.Day,
        "Saturday lies outside Monday to Friday")]
    [InlineData(4, true, false, 0, 0, "2024-03-17 03:00", OpenCondition.Lock, OpenConditionLockReason.Level | OpenConditionLockReason.Day,
        "all that is missing is told")]
    [InlineData(4, true, true, 0, 0, "2024-03-12 03:00", OpenCondition.Open, OpenConditionLockReason.Level,
        "one of two is enough, and the other is told")]
    [InlineData(4, false, false, 0, 0, "2024-03-12 03:00", OpenCondition.Lock,
        OpenConditionLockReason.Level | OpenConditionLockReason.StageClear, "none of two isn't")]
    public void A_content_opens_with_level_stage_and_hour(int level, bool cleared, bool isEither, int from, int to, string now,
        OpenCondition expected, OpenConditionLockReason missing, string why)
    {
        var condition = new OpenConditionDB
        {
            AccountLevel = 5,
            CampaignStageUniqueId = 7,
            MultipleConditionCheckType = isEither ? MultipleConditionCheckType.Or : MultipleConditionCheckType.And,
            OpenHour = from,
            CloseHour = to,
            OpenDayOfWeek = WeekDay.Monday,
            CloseDayOfWeek = WeekDay.Friday,
        };
        // What tells a cleared stage is that FirstClearRewardReceive has a value, even
        // DateTime.MinValue. The turn record is 1 in both cases and decides nothing.
        CampaignStageHistoryDB[] stages = [new() { StageUniqueId = 7, ClearTurnRecord = 1,
            FirstClearRewardReceive = cleared ? DateTime.MinValue : null }];
        Assert.True(expected == OpenConditionService.Check(condition, new AccountDB { Level = level }, null, stages, null, At(now),
            out var reason), why);
        Assert.Equal(missing, reason);
    }

    /// <summary>
    /// HideWhenLocked turns Lock into Hide, whether the reason comes from the server's dictionary
    /// or from the account's own data.
    /// </summary>
    [Fact]
    public void The_servers_reasons_lock_a_content_and_an_account_without_a_cafe_has_rank_0()
    {
        var condition = new OpenConditionDB
        {
            ContentType = OpenConditionContent.Cafe,
            HideWhenLocked = true,
            CafeRank = 1,
            OpenDayOfWeek = WeekDay.All
        };
        Dictionary<OpenConditionContent, OpenConditionLockReason> said =
            new() { [OpenConditionContent.Cafe] = OpenConditionLockReason.StageClear };
        Assert.Equal((OpenCondition.Hide, OpenConditionLockReason.StageClear),
            (OpenConditionService.Check(condition, said, default, out var reason), reason));
        // The missing cafe counts as rank 0, below the required 1, and doesn't throw.
        Assert.Equal((OpenCondition.Hide, OpenConditionLockReason.CafeRank),
            (OpenConditionService.Check(condition, new AccountDB(), null, null, null, default, out reason), reason));
        // Where no condition exists the content is open, even though the server gave a reason for
        // it.
        Assert.Equal(OpenCondition.Open, OpenConditionService.Check(null, said, default, out _));
    }

    /// <summary>
    /// The book has two days, and Attend answers null whenever a stamp is refused.
    /// </summary>
    [Fact]
    public void A_book_is_stamped_once_a_day_in_order_and_closes_with_its_last_day()
    {
        tables.With("Attendance",
            new
            {
                Id = 1L,
                Type = "Basic",
                CountRule = "Accumulation",
                CountReset = "User",
                BookSize = 2L,
                StartDate = "2024-03-01",
                EndDate = "2025-01-01"
            }).Load<AttendanceData>();
        var account = new AccountDB { ServerId = 9 };
        var day = At("2024-03-12 05:00");
        // The second day can't be stamped before the first.
        Assert.Null(AttendanceService.Attend(account, 1, 2, day, null));
        var history = AttendanceService.Attend(account, 1, 1, day, null)!;
        // 22 hours later it is 03:00 on the 13th, still the same game day.
        Assert.Null(AttendanceService.Attend(account, 1, 2, day.AddHours(22), [history]));
        Assert.Null(AttendanceService.Attend(account, 1, 1, day.AddDays(1), [history]));
        // The stamp goes into the history passed in, which is returned itself and not a copy. With
        // two of two days stamped it is expired.
        Assert.Same(history, AttendanceService.Attend(account, 1, 2, day.AddDays(1), [history]));
        Assert.True(history.Expired);
        // An expired book doesn't free the day: a new round begins a game day later, with a
        // history of its own.
        Assert.Null(AttendanceService.Attend(account, 1, 1, day.AddDays(1), [history]));
        Assert.NotSame(history, AttendanceService.Attend(account, 1, 1, day.AddDays(2), [history])!);
    }

    /// <summary>
    /// The day follows from the start date alone, so March 3 is day 3 even with an empty history.
    /// March 11 is day 11 of a book of 7 and throws.
    /// </summary>
    [Fact]
    public void A_book_that_counts_by_dates_goes_on_without_the_player()
    {
        var book = new AttendanceBookReward { BookSize = 7, CountRule = AttendanceCountRule.Date, StartDate = At("2024-03-01 04:00") };
        Assert.Equal(3, AttendanceService.CalcAttendDay(book, At("2024-03-03 16:00"), new()));
        Assert.Equal("11 is greater than 7",
            Assert.Throws<InvalidOperationException>(() => AttendanceService.CalcAttendDay(book, At("2024-03-11 05:00"), new())).Message);
    }

    [Fact]
    public void New_players_have_some_days_to_begin_their_book()
    {
        tables.WithConstants().With("ConstNewbieContent", new
        {
            NewbieGachaReleaseDate = "2024-01-01 00:00:00",
            NewbieGachaCheckDays = 14,
            NewbieGachaTokenGraceTime = 24,
            NewbieAttendanceReleaseDate = "2024-01-01 00:00:00",
            NewbieAttendanceStartableEndDay = 7,
            NewbieAttendanceEndDay = 14,
        }).With("Attendance", new { Id = 1L, AccountType = "Newbie", StartDate = "2024-01-01", EndDate = "2030-01-01" });
        tables.Load<ConstData>();
        tables.Load<AttendanceData>();
        var account = new AccountDB { CreateDate = At("2024-03-10 10:00") };
        // Two game days have passed since March 10, and 14 - 2 = 12.
        Assert.Equal(12, NewbieContentService.CalcNewbieGachaRemainingDays(At("2024-03-12 05:00"), account));
        // Days count from 04:00 on March 10. Fourteen of them and the 24 hours of grace end on
        // March 25 at 04:00, which is already too late.
        Assert.Equal((true, false),
            (NewbieContentService.CanUseNewbieGachaToken(At("2024-03-25 03:59"), account),
                NewbieContentService.CanUseNewbieGachaToken(At("2024-03-25 04:00"), account)));
        // Where a server has no date, it may tell the last one. The lobby asks for this, too.
        Assert.True(NewbieContentService.CanUseNewbieGachaToken(At("2024-03-25 04:00"), new() { CreateDate = DateTime.MaxValue }));
        var begun = new AttendanceHistoryDB { AttendanceBookUniqueId = 1, AttendedDay = { [1] = At("2024-03-11") } };
        // The book may be begun within 7 days and then runs for 14, together 21 from creation. On
        // the 13th 21 - 3 = 18 are left. On the 17th the time to begin is over, which gives 0, but
        // a book already begun has 21 - 7 = 14.
        Assert.Equal((18, 0, 14), (Left("2024-03-13 05:00", null), Left("2024-03-17 05:00", null), Left("2024-03-17 05:00", begun)));
        // The end is March 31 at 04:00. At 10:00 on the 13th, six hours of that game day are
        // already gone.
        Assert.Equal(TimeSpan.FromDays(18) - TimeSpan.FromHours(6),
            NewbieContentService.CalcNewbieAttendanceRemainingTimeFromDate(At("2024-03-13 10:00"), account, 1, null));

        int Left(string now, AttendanceHistoryDB? history) =>
            NewbieContentService.CalcNewbieAttendanceRemainingDays(At(now), account, 1, history);
    }

    /// <summary>
    /// Level 10 needs 100: 50 + 200 leaves 150 at level 11, and exactly 100 rises with 0 left. A
    /// loss stops at 0 and takes no level. At the last level 900 + 600 = 1500 stops at 999, one
    /// below the 1000 needed, and 501 are overflow.
    /// </summary>
    [Theory]
    [InlineData(10, 50, 200, 11, 150, 0)]
    [InlineData(10, 50, 50, 11, 0, 0)]
    [InlineData(10, 50, -90, 10, 0, 0)]
    [InlineData(12, 900, 600, 12, 999, 501)]
    [InlineData(11, 199, 5, 12, 4, 0)]
    public void The_account_rises_up_to_its_last_level(int level, long exp, long gained, int newLevel, long newExp, long overflow)
    {
        tables.LoadConstants(new { AccountMaxLevel = 12 });
        tables.With("AccountLevel", new { Id = 10L, Level = 10L, Exp = 100L, APAutoChargeMax = 60L },
            new { Id = 11L, Level = 11L, Exp = 200L, APAutoChargeMax = 62L },
            new { Id = 12L, Level = 12L, Exp = 1000L, APAutoChargeMax = 64L }).Load<AccountExpInfoData>();
        Assert.Equal((newLevel, newExp, overflow), AccountDBService.CalcLevelAndExpAfterFeedExp(level, exp, gained));
        Assert.Equal(newLevel > level, AccountDBService.TryGetLevelUpAPRewards(level, newLevel, out var points));
        // The reward is the APAutoChargeMax of the level reached, 62 or 64, and 0 without a rise.
        Assert.Equal(newLevel == 11 ? 62 : newLevel > level ? 64 : 0, points.ActionPoint);
    }
}
