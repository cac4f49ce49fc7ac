/*
 * Pins the game calendar, whose days, weeks and months turn at four in the morning instead of
 * midnight, along with time windows, day counts, time texts and the frame clock. Times are passed
 * in, so no test of the calendar depends on the real date.
 */
namespace Zorv.Game.Tests.Core;

public class TimeServiceTests
{
    private static DateTime At(string text) => DateTime.Parse("2024-" + text);

    /// <summary>
    /// Four o'clock itself belongs to the new day, and one second earlier is still Sunday. At three
    /// on March 1 it is still February 29, so the month began on February 1.
    /// </summary>
    [Theory]
    [InlineData("03-11 04:00", "03-11 04:00", "03-12 04:00", "03-11 04:00", "03-01 04:00", WeekDay.Monday)]
    [InlineData("03-11 03:59:59", "03-10 04:00", "03-11 04:00", "03-04 04:00", "03-01 04:00", WeekDay.Sunday)]
    [InlineData("03-01 03:00", "02-29 04:00", "03-01 04:00", "02-26 04:00", "02-01 04:00", WeekDay.Thursday)]
    public void Days_weeks_and_months_begin_at_four(string now, string lastDay, string nextDay, string week, string month, WeekDay day)
    {
        Assert.Equal(At(lastDay), TimeService.GetLastRefreshDate(At(now)));
        Assert.Equal(At(nextDay), TimeService.GetNextRefreshDate(At(now)));
        Assert.Equal(At(week), TimeService.GetLastWeeklyRefreshDate(At(now)));
        Assert.Equal(At(month), TimeService.GetLastMonthlyRefreshDate(At(now)));
        Assert.Equal(day, TimeService.GetWeekDay(At(now)));
    }

    /// <summary>
    /// Shifting either limit by the four hours would leave the range of DateTime, so both come back
    /// unchanged.
    /// </summary>
    [Fact]
    public void Never_and_forever_stay()
    {
        foreach (var date in new[] { DateTime.MinValue, DateTime.MaxValue })
            Assert.Equal((date, date), (TimeService.GetLastRefreshDate(date), TimeService.GetNextRefreshDate(date)));
    }

    /// <summary>
    /// Hours above 24 reach into the next day: 22 to 26 means ten in the evening until two, with
    /// the end excluded, and 25 to 27 lies wholly after midnight.
    /// </summary>
    [Theory]
    [InlineData(22, 26, 23, true)]
    [InlineData(22, 26, 1, true)]
    [InlineData(22, 26, 2, false)]
    [InlineData(25, 27, 1.5, true)]
    public void Windows_pass_midnight(double begin, double end, double hour, bool within) =>
        Assert.Equal(within, TimeService.WithinDuration(TimeSpan.FromHours(begin), TimeSpan.FromHours(end), At("03-11 00:00")
            .AddHours(hour)));

    [Fact]
    public void Day_counts()
    {
        Assert.Equal((1, 2, 0), (TimeService.GetNumberOfDaysSince(At("03-11 12:00"), At("03-11 10:00"), 1),
            TimeService.GetNumberOfDaysSince(At("03-12 05:00"), At("03-11 10:00"), 1),
            TimeService.GetNumberOfDaysSince(At("03-10 05:00"), At("03-11 10:00"), 1)));
        // Only 64 hours remain, but three turns at four o'clock, and those are counted.
        Assert.Equal(3, TimeService.GetNumberOfDaysLeftTo(At("03-11 12:00"), At("03-14 04:00")));
    }

    [Fact]
    public void Texts_and_frames()
    {
        Assert.Equal(("1:05", "0:09", "0:59", ":01:00.00"),
            (TimeService.SecondsToString(65), TimeService.SecondsToString(9), TimeService.SecondsToString(59.9f),
                TimeService.LogicFrameToSecondText(1800)));
        // A second has 30 frames of 333334 ticks, slightly more than a third of a hundredth, so
        // thirty exceed a second by 20 ticks.
        Assert.Equal(10_000_020, TimeService.LogicFrameToTimeSpan(30).Ticks);
        // The last two digits are minutes, even above 59: one hour and 99 minutes make 2:39.
        Assert.Equal(new TimeSpan(2, 39, 0), TimeService.ParseTimeSpan(199));
        var clock = new LogicGameTime { Timeout = true };
        for (var i = 0; i < 30; i++)
        {
            clock.Timeout = i < 10;
            clock.Tick();
        }
        // Frames under timeout count as frames but add no game time: 20 times 333334 ticks.
        Assert.Equal((30, 10, 0f, 6_666_680L),
            (clock.CurrentFrame, clock.TimeoutFrame, clock.TotalGameTimeSecond, clock.TotalGameTime.Ticks));
    }
}
