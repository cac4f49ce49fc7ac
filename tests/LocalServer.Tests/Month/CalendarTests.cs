/*
 * Turns the season tables for event content, raids and the arena into one list of runs, and checks
 * five years of it: once by the month that a run's number stands for, once by looking at both ends
 * of each game day. Two more tests walk the winters and ask the shop data itself for the free draw
 * and the open recruitment. Each test puts the sample tables in use for itself, directly or
 * through Runs, and they share no changing state here. The two tests over runs gather their faults
 * and fail once at the end with a list; the winter tests stop at the first wrong day.
 */
using System.Globalization;
using System.Text;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// Five years, day by day, as content/NUMBERS.md plans them. What always runs, such as music or the archive, is no part of it.
/// </summary>
public sealed class CalendarTests
{
    /// <summary>
    /// Months must fit FirstDay and LastDay below: January 2026 to December 2030 are 60.
    /// </summary>
    private const int Months = 60, PlacesOfAMonth = 3, MostRaids = 2;

    /// <summary>
    /// A game day begins at four in the morning. LastDay is the first moment no longer looked at,
    /// so the last day walked is 31 December 2030.
    /// </summary>
    private static readonly DateTime FirstDay = new(2026, 1, 1, 4, 0, 0), LastDay = new(2031, 1, 1, 4, 0, 0);

    /// <summary>One season of a mode. Its number says which month it belongs to.</summary>
    private sealed record Run(string Mode, long Id, long Month, DateTime Start, DateTime End)
    {
        public bool IsAlways => Start < FirstDay && End > LastDay;

        /// <summary>
        /// The space before the type matters: a type whose name merely ends in the same word does
        /// not count.
        /// </summary>
        public bool TakesPoints => Mode.EndsWith($" {EventContentType.Stage}", StringComparison.Ordinal)
            || Mode.EndsWith($" {EventContentType.Conquest}", StringComparison.Ordinal);

        public bool IsRaid => Mode.Contains("Raid", StringComparison.Ordinal);
    }

    /// <summary>
    /// An unreadable date becomes the year 1, so a run that lost its end shows up as one that
    /// starts after it ends.
    /// </summary>
    private static DateTime Date(string? text) => TimeService.TryParse(text, out var date) ? date : default;

    /// <summary>
    /// The month comes from the number alone: event 812 belongs to month 12, raid seasons 3 and 4
    /// both to month 2, and an arena season to the month of its own number.
    /// </summary>
    private static List<Run> Runs()
    {
        // The tables are in use only until this method returns; the list below is filled before
        // that, so no query runs late.
        using var _ = SampleWorld.Tables.Use();
        return
        [
            .. DataManager.GetTable<EventContentSeasonExcelTable>().Rows().Select(static row =>
                new Run($"{row.OriginalEventContentId} {row.EventContentType}", row.EventContentId, row.EventContentId % 100,
                    Date(row.EventContentOpenTime), Date(row.EventContentCloseTime))),
            .. DataManager.GetTable<RaidSeasonManageExcelTable>().Rows().Select(static row =>
                new Run("Raid", row.SeasonId, (row.SeasonId + 1) / 2, Date(row.SeasonStartData), Date(row.SeasonEndData))),
            .. DataManager.GetTable<EliminateRaidSeasonManageExcelTable>().Rows().Select(static row =>
                new Run("EliminateRaid", row.SeasonId, (row.SeasonId + 1) / 2, Date(row.SeasonStartData), Date(row.SeasonEndData))),
            .. DataManager.GetTable<ArenaSeasonExcelTable>().Rows().Select(static row =>
                new Run("Arena", row.UniqueId, row.UniqueId, Date(row.SeasonStartDate), Date(row.SeasonEndDate))),
        ];
    }

    /// <summary>
    /// Counts from 1: January 2026 is 1, December 2030 is 4 * 12 + 12 = 60.
    /// </summary>
    private static int MonthOf(DateTime date) => (date.Year - FirstDay.Year) * 12 + date.Month;

    [Fact]
    public void Each_month_has_its_runs_under_their_own_numbers()
    {
        var runs = Runs();
        // Mode and number together must be unique, so a Raid 3 and an EliminateRaid 3 do not
        // clash. Runs that are always there are checked here too.
        var faults = runs.GroupBy(static run => (run.Mode, run.Id)).Where(static same => same.Count() > 1)
            .Select(static same => $"{same.Key} is there {same.Count()} times").ToList();
        foreach (var mode in runs.Where(static run => !run.IsAlways).GroupBy(static run => run.Mode))
        {
            // Only the start is tied to the month; a run may end in a later one.
            faults.AddRange(mode.Where(static run => run.Start >= run.End || MonthOf(run.Start) != run.Month
                || run.Start.TimeOfDay != FirstDay.TimeOfDay || run.End.TimeOfDay != FirstDay.TimeOfDay)
                .Select(static run => $"{run.Mode} {run.Id} from {run.Start:s} to {run.End:s}"));
            // A set keeps each count once, so an even plan leaves a single number. A mode that
            // skips one month leaves 1 and 0, and is reported.
            var counts = Enumerable.Range(1, Months).Select(month => mode.Count(run => run.Month == month)).ToHashSet();
            if (counts.Count > 1)
                faults.Add($"{mode.Key} runs {string.Join(" or ", counts)} times a month");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Fact]
    public void Each_winter_has_its_free_draw_a_day()
    {
        const long Harbour = 3, OneDraw = 10201;
        using var _ = SampleWorld.Tables.Use();
        var recruits = DataManager.Need<ShopData>();
        // The last winter has only its December, as LastDay ends the walk.
        for (var day = new DateTime(2026, 12, 1, 4, 0, 0); day < LastDay; day = day.AddDays(1))
            if (day.Month is 12 or 1)
            {
                var free = recruits.GetFreeRecruitDataFromShopRecruitGoodId(day, Harbour, OneDraw);
                // A draw one second before four belongs to the day before, so today's must still
                // be unused. Where no free draw is found, the nulls fail against 1 and 0.
                var used = new ShopFreeRecruitHistoryDB { RecruitCount = 1, LastUpdateDate = day.AddSeconds(-1) };
                Assert.Equal((day, 1, 0), (day, free?.CalcFreeRecruitTotalCount(day), free?.CalcFreeRecruitUsedCount(day, used)));
            }
    }

    [Fact]
    public void Each_winter_has_its_recruitment()
    {
        using var _ = SampleWorld.Tables.Use();
        var recruits = DataManager.Need<ShopData>();
        var rows = recruits.GetShopCategoryTypeList(ShopCategoryType.LimitedGacha);
        // A row without a bonus list gives null, which equals no length, not even 0.
        Assert.All(rows, row => Assert.Equal((recruits.GetGachaTitleNameString(5), row.InfoCharacterIdLength),
            (recruits.GetGachaTitleNameString(row.Id), recruits.GetPickupDuplicateBounsExcelDataList(row.Id)?.Count)));
        for (var day = new DateTime(2026, 12, 1, 4, 0, 0); day < LastDay; day = day.AddDays(1))
            Assert.Equal((day, day.Month is 12 or 1 or 2 ? 1 : 0), (day, rows.Count(row => recruits.IsShopRecruitOpen(row.Id, day))));
    }

    [Fact]
    public void Each_day_has_one_place_for_points_and_at_most_two_kinds_of_raid()
    {
        var runs = Runs().Where(static run => !run.IsAlways).ToList();
        // Before all of a month's places are built, some of its days have none.
        var isWhole = runs.Where(static run => run.TakesPoints).Select(static run => run.Mode.Split(' ')[0]).Distinct().Count() == PlacesOfAMonth;
        // The arena is demanded only once the tables hold a season of it.
        var hasArena = runs.Exists(static run => run.Mode == "Arena");
        var (faults, list, before) = (new List<string>(), new StringBuilder(), "");
        // Looking at 04:00:00 and at 03:59:59 of the next morning shows a gap or an overlap at
        // either edge of the day.
        for (var day = FirstDay; day < LastDay; day = day.AddDays(1))
            foreach (var time in new[] { day, day.AddDays(1).AddSeconds(-1) })
            {
                var open = runs.Where(run => TimeService.Between(time, run.Start, run.End)).ToList();
                var today = string.Join("; ", open.GroupBy(static run => run.Id)
                    .Select(static same => $"{string.Join(", ", same.Select(static run => run.Mode))} ({same.Key})"));
                // A line is written only when something changes, so the list reads as a timeline.
                if (today != before)
                    list.AppendLine(CultureInfo.InvariantCulture, $"{time:yyyy-MM-dd HH:mm:ss}  {today}");
                before = today;
                // Two modes under one number, such as the stages and the conquest of one event,
                // are one place.
                var places = open.Where(static run => run.TakesPoints).DistinctBy(static run => run.Id).Count();
                if (places > 1 || (isWhole && places == 0) || (hasArena && open.Count(static run => run.Mode == "Arena") != 1)
                    || open.Where(static run => run.IsRaid).DistinctBy(static run => run.Mode).Count() > MostRaids)
                    faults.Add($"{time:s}: {today}");
            }
        // Printed before the assertion, so that the timeline is there when it fails.
        Console.WriteLine(list);
        // Moments are counted, not days: a day that is wrong at both ends counts twice.
        Assert.True(faults.Count == 0, $"{faults.Count} times too much or nothing:\n{string.Join("\n", faults.Take(40))}");
    }
}
