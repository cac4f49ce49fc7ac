/*
 * Checks on which hours week dungeons open and what a climb in the arena pays. Each test gives its
 * rows to TablesInMemory, loads the data class over them and asks it questions, so the answers
 * rest on the rows written in the test. Tables that a test doesn't name load empty.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class DungeonTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void A_dungeon_opens_on_its_days_and_within_its_season()
    {
        tables.With("WeekDungeonOpenSchedule", new { WeekDay = "Monday", Open = new[] { "Blood", "FindGift" } })
            .With("FarmingDungeonLocationManage",
                new
                {
                    ContentType = "WeekDungeon",
                    WeekDungeonType = "Blood",
                    SchoolDungeonType = "None",
                    OpenStartDateTime = "2024-05-06 12:00:00",
                    OpenEndDateTime = "soon"
                });
        tables.Load<FarmingDungeonData>();
        // FindGift has no season row, so the weekday alone decides for it.
        var dungeons = tables.Load<WeekDungeonData>();
        // The 6th of May 2024 is a Monday; a game day begins at four.
        Assert.Equal([false, true, true, false],
            new[] { "2024-05-06 03:59", "2024-05-06 04:00", "2024-05-07 03:59",
                "2024-05-07 04:00" }.Select(time => dungeons.IsOpen(DateTime.Parse(time), WeekDungeonType.FindGift)));
        // Blood has a season too: at 04:00 the weekday is right, but the season starts at noon.
        // The end "soon" is no date and closes nothing, so the next Monday is open as well.
        Assert.Equal([false, true, true],
            new[] { "2024-05-06 04:00", "2024-05-06 12:00",
                "2024-05-13 12:00" }.Select(time => dungeons.IsOpen(DateTime.Parse(time), WeekDungeonType.Blood)));
    }

    [Fact]
    public void Every_rank_climbed_in_the_arena_pays_once()
    {
        static object Bracket(long id, long top, long bottom, long amount) => new
        {
            UniqueId = id,
            ArenaRewardType = "SeasonRecord",
            RankStart = top,
            RankEnd = bottom,
            RewardParcelType = new[] { "Item" },
            RewardParcelUniqueId = new[] { 1L },
            RewardParcelAmount = new[] { amount },
        };
        tables.With("ArenaReward", Bracket(1, 11, 100, 1), Bracket(2, 1, 10, 1000));
        var arena = tables.Load<ArenaData>();
        // From 50 up to 8, ranks 8 to 10 pay 1000 each and ranks 11 to 49 pay 1 each. The rank the
        // climb starts from pays nothing. Both brackets give the same item, so they are added up
        // into one parcel.
        Assert.Equal(3 * 1000 + 39, arena.GetSeasonRecordRewardParcelInfoList(8, 50).Single().Amount);
        Assert.Equal(5, arena.GetSeasonRecordRewardParcelInfoList(20, 25).Single().Amount);
    }
}
