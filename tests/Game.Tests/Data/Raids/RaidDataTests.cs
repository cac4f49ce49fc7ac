/*
 * Checks the calendars, rewards and boss health of raids, time attack dungeons and world raids.
 * Tests of ordinary raids add their own tables first and then call Load, which adds the same three
 * seasons each time. The dungeon and world raid tests load their classes directly. Where a result
 * draws on other data, such as characters, currencies or events, that data is loaded before the
 * raids.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class RaidDataTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private static object Season(long id, string start, string end, string settled) => new
    {
        SeasonId = id,
        SeasonStartData = start,
        SeasonEndData = end,
        SettlementEndDate = settled,
        RankingRewardGroupId = 1L,
        SeasonRewardId = new[] { 5L },
        StackedSeasonRewardGauge = new[] { 100L },
    };

    /// <summary>
    /// Each season ends on the 8th and settles by the 9th, which leaves a gap until the next month.
    /// The single eliminate season names the boss groups A, B and C that the echelon lookup
    /// searches.
    /// </summary>
    private RaidData Load()
    {
        tables.With("RaidSeasonManage", Season(1, "2024-01-01", "2024-01-08", "2024-01-09"),
            Season(2, "2024-02-01", "2024-02-08", "2024-02-09"), Season(3, "2024-03-01", "2024-03-08", "2024-03-09"))
            .With("EliminateRaidSeasonManage",
                new { SeasonId = 1L, OpenRaidBossGroup01 = "A", OpenRaidBossGroup02 = "B", OpenRaidBossGroup03 = "C" });
        return tables.Load<RaidData>();
    }

    /// <summary>
    /// The start belongs to a season and the end doesn't. In a gap the season that began last is
    /// given as closed, so 20 January gives season 1. Before the first season there is none to go
    /// back to, and the answer is the last of the list, season 3.
    /// </summary>
    [Theory]
    [InlineData("2024-02-01", true, 2, "the start is inside")]
    [InlineData("2024-02-08", false, 2, "the end is not")]
    [InlineData("2024-01-20", false, 1, "the season before the gap")]
    [InlineData("2024-05-01", false, 3, "the last one")]
    [InlineData("2023-05-01", false, 3, "also before the first")]
    public void One_season_follows_another(string now, bool open, long id, string why)
    {
        var current = Load().GetCurrentSeasonInfo(ContentType.Raid, DateTime.Parse(now));
        // The tuples are compared inside Assert.True because Assert.Equal takes no message, and
        // the reason should show when a row fails.
        Assert.True((open, id) == (current.IsOpen, current.Season!.Id), why);
    }

    [Fact]
    public void The_servers_dates_go_as_they_came()
    {
        var raids = Load();
        // This comes after loading, so the lookups below have to work from what raids already
        // holds.
        DataManager.ClearFlatTableObject();
        var may = new DateTime(2024, 5, 1);
        // The server moves season 2 from February to May, which makes it the open one.
        var changed = raids.GetCurrentSeasonInfo(ContentType.Raid, may,
            [new RaidSeasonManageDB { SeasonId = 2, SeasonStartDate = may, SeasonEndDate = may.AddDays(7),
                SeasonSettlementEndDate = may.AddDays(8) }]);
        Assert.Equal((true, 2), (changed.IsOpen, changed.Season!.Id));
        // No list is passed here, so the dates from the call before must have been kept.
        Assert.Equal(2, raids.GetOpenSeasonInfo(ContentType.Raid, may)!.Id);
        // Null brings back the dates of the table, and nothing is open in May. The settlement
        // check in the next line relies on this, as season 2 has to end on 8 February again.
        Assert.False(raids.GetCurrentSeasonInfo(ContentType.Raid, may, null).IsOpen);
        Assert.Equal(RaidSeasonType.Settlement, raids.GetRaidSeasonInfo(ContentType.Raid, 2)!.GetSeasonType(new(2024, 2, 8)));
        // Nothing comes after season 3, so it is its own next season.
        Assert.Equal(3, raids.GetNextSeasonInfo(raids.GetRaidSeasonInfo(ContentType.Raid, 3)!).Id);
        // An ordinary raid has one echelon whatever the boss. In an eliminate raid the place of
        // the boss group decides: B is second, and D, which is in no group, gets the third.
        Assert.Equal([EchelonType.Raid, EchelonType.EliminateRaid02, EchelonType.EliminateRaid03],
            [raids.GetEchelonType(ContentType.Raid, 1, "B"), raids.GetEchelonType(ContentType.EliminateRaid, 1, "B"),
                raids.GetEchelonType(ContentType.EliminateRaid, 1, "D")]);
    }

    /// <summary>
    /// Rewards are tried by rank first: rank 5 passes the ends 1 and 3 and stops at 10. Rank 11 is
    /// beyond them all, so the percentage counts: 4000 is within 5000 and earns reward 50, while
    /// 9000 earns nothing, shown here as 0.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(5, 0, 10)]
    [InlineData(11, 4000, 50)]
    [InlineData(11, 9000, 0)]
    public void A_rank_earns_the_first_reward_that_reaches_it(long rank, long percent, long expected)
    {
        // A static local function may reuse the names rank and percent, and here they mean the
        // row's limits and not the player's standing. Each reward gives the furniture 700 + id, so
        // 703 leads back to tier 3.
        static object Reward(long id, long rank, long percent) => new
        {
            Id = id,
            RankingRewardGroupId = 1L,
            Tier = (int)id,
            RankEnd = rank,
            PercentRankEnd = percent,
            RewardParcelType = new[] { "Furniture" },
            RewardParcelUniqueId = new[] { 700L + id },
            RewardParcelAmount = new[] { 1L },
        };
        tables.With("RaidRankingReward", Reward(1, 1, 0), Reward(3, 3, 0), Reward(10, 10, 0), Reward(50, 0, 5000));
        var raids = Load();
        // A percent of 0 in the data means that none is given. It is sent as the largest long,
        // because a real 0 would fall within the 5000 of reward 50.
        Assert.Equal(expected, raids.GetRankingRewardInfo(ContentType.Raid, rank, percent == 0 ? long.MaxValue : percent, 1)?.Id ?? 0);
        // Season 2 has the wrong tier for furniture 703, and season 9 has the right tier but isn't
        // in the table, so only season 1 remains.
        RaidSeasonRankingHistoryDB[] histories = [new() { SeasonId = 1, Tier = 3 }, new() { SeasonId = 2, Tier = 10 },
            new() { SeasonId = 9, Tier = 3 }];
        Assert.Equal(1, raids.FilterSeasonRankingHistoryDBByTrophyFurnitureId(ContentType.Raid, 703, histories).Single().SeasonId);
    }

    [Fact]
    public void A_boss_has_the_health_of_its_ground()
    {
        // Level 50 stands at 5000 of 10000, halfway from 1000 to 3000, which is 2000 health. Grade
        // 2 adds the rate 1000, a tenth, and makes it 2200. Stage 1 has this boss twice, so the
        // whole stage has 4400.
        tables.WithConstants().With("Ground", new { Id = 4L, LevelBoss = 50L, GradeBoss = 2L })
            .With("Character", new { Id = 90L, StatLevelUpType = "Standard" })
            .With("CharacterStat", new { CharacterId = 90L, MaxHP1 = 1000L, MaxHP100 = 3000L })
            .With("CharacterTranscendence", new { CharacterId = 90L, StatBonusRateHP = new[] { 0L, 1000L, 2000L } })
            .With("StatLevelInterpolation", new { Level = 50L, StatTypeIndex = new[] { 5000L, 5000L } },
                new { Level = 100L, StatTypeIndex = new[] { 10000L, 10000L } })
            .With("RaidStage", new { Id = 1L, GroundId = 4L, BossCharacterId = new[] { 90L, 90L }, RaidRewardGroupId = 1L },
                new { Id = 2L, GroundId = 4L, BossCharacterId = new[] { 91L }, RaidRewardGroupId = 1L })
            .With("RaidStageReward", new { GroupId = 1L });
        // The health is worked out from ground, character and level data, so these three are
        // loaded before the raids.
        tables.Load<GroundData>();
        tables.Load<CharacterData>();
        tables.Load<StatLevelInterpolationData>();
        var raids = Load();
        Assert.Equal((2200, 4400, -1),
            (raids.GetRaidBossMaxHP(ContentType.Raid, 1, 1), raids.GetRaidStageMaxHitPoint(ContentType.Raid, 1),
                raids.GetRaidBossMaxHP(ContentType.Raid, 1, 2)));
        // Stage 2 exists but its boss 91 has no character, which gives -1 as an index past the
        // last boss does. The total of a stage that doesn't exist is 0.
        Assert.Equal((-1, 0), (raids.GetRaidBossMaxHP(ContentType.Raid, 2, 0), raids.GetRaidStageMaxHitPoint(ContentType.Raid, 3)));
    }

    /// <summary>
    /// Both rewards need 1000 points, so 999 gives none. The fixed one stays at 7. The numbers of
    /// the other fit 10 plus one for every 100 points beyond 1000, and at least one: 3000 gives 10
    /// + 20 = 30, and exactly 1000 gives 11.
    /// </summary>
    [Theory]
    [InlineData(999, 0, 0)]
    [InlineData(1000, 7, 11)]
    [InlineData(3000, 7, 30)]
    [InlineData(9000, 7, 90)]
    public void Points_beyond_the_least_add_to_a_reward(long points, long certain, long growing)
    {
        tables.With("TimeAttackDungeonSeasonManage",
            new { Id = 1L, TimeAttackDungeonRewardId = 5L, StartDate = "2024-01-01", EndDate = "2024-02-01" },
            new { Id = 2L, StartDate = "2024-02-01", EndDate = "2024-03-01" })
            .With("TimeAttackDungeonReward", new
            {
                Id = 5L,
                RewardMaxPoint = 5000L,
                RewardType = new[] { "TimeWeight", "Fixed" },
                RewardMinPoint = new[] { 1000L, 1000L },
                RewardParcelType = new[] { "Item", "Item" },
                RewardParcelId = new[] { 1L, 1L },
                RewardParcelDefaultAmount = new[] { 10L, 7L },
                RewardParcelMaxAmount = new[] { 40L, 0L },
            });
        var dungeons = tables.Load<TimeAttackDungeonData>();
        var rewards = dungeons.GetRewardsFromTotalPointSum(1, points).ConvertAll(parcel => parcel.Amount);
        // The fixed reward comes first in the result, although the table lists it second.
        Assert.Equal(certain == 0 ? [] : [certain, growing], rewards);
        // The first day of a season counts as open, and in April, when both are over, the last one
        // is still found.
        Assert.Equal((1, 2, 2), (dungeons.GetCurrentSeasonInfo(new(2024, 1, 1))!.Id,
            dungeons.GetNextSeasonInfo(new DateTime(2024, 1, 5))!.Id, dungeons.GetCurrentOrLastSeasonInfo(new(2024, 4, 1))!.Id));
        // Both rewards are item 1, so they count as one distinct parcel.
        Assert.True(dungeons.TryGetSeasonRewardInfo(5, out var info) && info.DistinctRewardParcels.Count == 1);
    }

    [Fact]
    public void The_world_raid_takes_its_times_from_its_event()
    {
        static object Stage(long id, string difficulty, bool story = false) =>
            new
            {
                Id = id,
                WorldRaidBossGroupId = 7L,
                WorldRaidDifficulty = difficulty,
                RaidEnterAmount = 2L,
                IsRaidScenarioBattle = story,
                RaidRewardGroupId = 1L
            };
        // The season row has no opening times of its own; it only points to event 801. Events and
        // currencies are therefore loaded before the raid.
        tables.WithConstants().With("Currency", new { ID = 1L, CurrencyType = "Gold" })
            .With("EventContentSeason",
                new
                {
                    EventContentId = 801L,
                    EventContentType = "WorldRaid",
                    EventContentOpenTime = "2024-01-10",
                    EventContentCloseTime = "2024-01-20",
                    ExtensionTime = "2024-01-25"
                })
            .With("WorldRaidSeasonManage",
                new
                {
                    SeasonId = 1L,
                    EventContentId = 801L,
                    EnterTicket = "Gold",
                    OpenRaidBossGroupId = new[] { 7L },
                    BossSpawnTime = new[] { "2024-01-12" },
                    EliminateTime = new[] { "2024-01-18" }
                })
            .With("WorldRaidStage", Stage(1, "A"), Stage(2, "B"), Stage(4, "D"), Stage(5, "A", true))
            .With("WorldRaidStageReward", new { GroupId = 1L, ClearStageRewardParcelType = "Item" },
                new { GroupId = 1L, IsClearStageRewardHideInfo = true });
        tables.Load<CurrencyData>();
        tables.Load<EventContentData>();
        var raid = tables.Load<WorldRaidData>();
        raid.DataPreprocessing();
        // The event is open on its first day and no longer at its closing time on the 20th; the
        // extension to the 25th doesn't count.
        Assert.Equal((true, false),
            (raid.AnySeasonOpen(CurrencyTypes.Gold, new(2024, 1, 10)), raid.AnySeasonOpen(CurrencyTypes.Gold, new(2024, 1, 20))));
        Assert.True(raid.TryGetSeasonInfoByEventContentId(801, out var season));
        // The boss appears on the 12th and is gone on the 18th: the 11th is before it, the 12th
        // belongs to it, and the 18th is neither.
        Assert.Equal([(false, true), (true, false), (false, false)],
            new[] { 11, 12, 18 }.Select(day => (season.IsBossSpawn(new(2024, 1, day), 7), season.IsBossBeforeSpawn(new(2024, 1, day), 7))));
        // The easier stage of B is the ordinary A stage, not story stage 5, which is also A.
        Assert.True(raid.TryGetPreviousStageInfo(2, out var easier) && easier.Id == 1);
        // D would follow C, which has no row, and A has nothing below it.
        Assert.False(raid.TryGetPreviousStageInfo(4, out _) || raid.TryGetPreviousStageInfo(1, out _));
        Assert.True(raid.TryGetStageCost(1, 2, false, out var cost) && cost.Currency.CurrencyValues[CurrencyTypes.Gold] == 2);
        // A story stage costs nothing, although its row says 2. Of the two reward rows in its
        // group, the one with the hide flag goes to the invisible rewards.
        Assert.True(raid.TryGetStageInfo(5, out var story)
            && story is { EnterAmount: 0, VisibleBattleEndRewards: null, VisibleClearRewards.Count: 1, InvisibleClearRewards.Count: 1 });
        Assert.Equal([5], raid.GetScenarioBossIds([7])!);
    }
}
