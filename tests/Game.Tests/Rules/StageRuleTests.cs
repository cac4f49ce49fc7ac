/*
 * Checks the rules around playing a stage: what is open, how often it may be played in a day,
 * ranks and stars, refunds and reduced fees, and the history of week dungeons. The constructor
 * writes a small set of rows and constants and loads the data classes before each case. The static
 * services then work on that loaded data and on histories which the tests build and pass in. Where
 * daily plays or the age of a save matter, the time is passed as an offset from Noon, so those
 * results don't depend on the clock.
 */
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

/// <summary>
/// The loaded data is reached through the static DataManager, so this class shares its collection
/// with the other tests that load tables and never runs beside them.
/// </summary>
[Collection("Static game data")]
public sealed class StageRuleTests : IDisposable
{
    /// <summary>
    /// Midday keeps a shift of some seconds on the same date, while a whole day added leads to the
    /// next.
    /// </summary>
    private static readonly DateTime Noon = new(2024, 5, 8, 12, 0, 0);

    private readonly TablesInMemory tables = new();

    public StageRuleTests()
    {
        // Many expected numbers below come from these: three hard plays a day, 90 percent of a fee
        // returned, 120 seconds (given in milliseconds) for a fast win and 60 seconds for a stage
        // in progress. Change one and the cases have to be worked out anew.
        tables.LoadConstants(new
        {
            HardStageCount = 3,
            StageFailedCurrencyRefundRate = 90,
            TacticRankClearTime = 120000,
            AdventureStrategyPlayTimeLimitInSeconds = 60
        });
        // The rows refer to each other by id: chapter 1 lists stages 11, 12 and 21 and needs 3
        // stars for its reward, and dungeon 301 is paid with currency 11. The reduction of 30
        // applies to currency 5 at stage 401, whose own row is added only by the test that needs
        // it.
        tables.With("Currency", new { ID = 1L, CurrencyType = CurrencyTypes.Gold },
            new { ID = 5L, CurrencyType = CurrencyTypes.ActionPoint },
            new { ID = 11L, CurrencyType = CurrencyTypes.WeekDungeonBloodTicket })
            .With("ContentEnterCostReduce",
                new
                {
                    EnterCostReduceGroupId = 1L,
                    StageId = 401L,
                    ContentType = ContentType.SchoolDungeon,
                    ReduceEnterCostType = ParcelType.Currency,
                    ReduceEnterCostId = 5L,
                    ReduceAmount = 30L
                })
            .With("CampaignChapter", new
            {
                Id = 1L,
                Order = 1L,
                NormalCampaignStageId = new[] { 11L, 12L },
                HardCampaignStageId = new[] { 21L },
                ChapterRewardId = 1L
            })
            .With("CampaignChapterReward", new { Id = 1L, CampaignChapterStar = 3L })
            .With("CampaignStage", Stage(11), Stage(12), Stage(21)).With("CampaignStageReward", new { GroupId = 1L })
            .With("WeekDungeon", new
            {
                StageId = 301L,
                WeekDungeonType = WeekDungeonType.Blood,
                StageEnterCostType = new[] { ParcelType.Currency },
                StageEnterCostId = new[] { 11L },
                StageEnterCostAmount = new[] { 1 },
                StarGoal = new[] { StarGoalType.Clear, StarGoalType.AllAlive, StarGoalType.ClearTimeInSec },
                StarGoalAmount = new[] { 1, 1, 120 }
            });
        // The loads come after the rows above, since a data class reads what is in the tables at
        // that moment.
        tables.Load<CurrencyData>();
        // Campaign data takes a second step after its load, before the tests ask it for chapters
        // and stages.
        tables.Load<CampaignData>().DataPreprocessing();
        tables.Load<WeekDungeonData>();
        tables.Load<EventContentData>();
    }

    public void Dispose() => tables.Dispose();

    private static object Stage(long id) =>
        new { Id = id, StageNumber = "1", ContentType = ContentType.CampaignExtraStage, CampaignStageRewardId = 1L };

    /// <summary>
    /// A win with two star flags set. One such win stays below the 3 stars of the chapter's reward,
    /// and two, with 4 stars, pass it.
    /// </summary>
    private static CampaignStageHistoryDB Won(long stage) =>
        new()
        {
            StageUniqueId = stage,
            ChapterUniqueId = 1,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = Noon,
            LastPlay = Noon,
            Star1Flag = true,
            Star2Flag = true
        };

    [Fact]
    public void Stages_open_one_after_the_other()
    {
        var chapter = DataManager.Need<CampaignData>().GetChapterInfo(1)!;
        // Without any history the first stage is open, and a win opens the next one. The hard
        // stages are still closed when only 11 of the two normal stages is won.
        Assert.Equal([11], CampaignService.GetOpenNormalStages(chapter, null).Select(stage => stage.UniqueId));
        Assert.Equal([11, 12], CampaignService.GetOpenNormalStages(chapter, [Won(11)]).Select(stage => stage.UniqueId));
        Assert.Empty(CampaignService.GetOpenHardStages(chapter, [Won(11)]));
        Assert.True(CampaignService.IsClearedChapter(chapter, [Won(11), Won(12)], StageDifficulty.Normal));
        Assert.False(CampaignService.IsClearedChapter(chapter, [Won(11)], StageDifficulty.Normal));
    }

    /// <summary>
    /// The limit is 3 plays plus 3 for each purchase, and the plays wanted must fit in whole. With
    /// one purchase, 5 + 1 = 6 is allowed but 3 + 4 = 7 is not. A day later the 6 plays of the day
    /// before no longer count.
    /// </summary>
    [Theory]
    [InlineData(3, 0, 1, 0, false, "three a day")]
    [InlineData(5, 1, 1, 0, true, "three more were bought")]
    [InlineData(6, 1, 1, 0, false, "all six played")]
    [InlineData(3, 1, 4, 0, false, "a sweep of four after three")]
    [InlineData(6, 1, 3, 1, true, "a new day")]
    public void Hard_stages_are_counted_by_the_day(long played, long bought, long wanted, int daysLater, bool available, string why)
    {
        // The history carries Noon as its last play, so the plays and purchases set here belong to
        // that day.
        var history = Won(21);
        history.TodayPlayCount = played;
        history.TodayPurchasePlayCountHardStage = bought;
        var stage = DataManager.Need<CampaignData>().GetStageInfo(21);
        Assert.True(available == CampaignService.IsAvailableStageToday(stage, history, wanted, Noon.AddDays(daysLater)), why);
    }

    /// <summary>
    /// A win, a win within the time and a full team give one point each. The limit itself still
    /// counts as fast: 120.0 gives 3 and 120.5 gives 2. Speed counts only for a win, but a team
    /// that lost with all four alive keeps its one point.
    /// </summary>
    [Theory]
    [InlineData(true, 120.0, 4, 3, "fast and all alive")]
    [InlineData(true, 120.5, 4, 2, "slow")]
    [InlineData(true, 60, 3, 2, "one fell")]
    [InlineData(false, 60, 4, 1, "lost with everybody alive")]
    [InlineData(false, 60, 0, 0, "lost")]
    public void A_battle_has_a_rank(bool won, double seconds, int alive, long rank, string why) =>
        Assert.True(rank == CampaignService.CalcTacticRank(ContentType.CampaignExtraStage, 11, won, TimeSpan.FromSeconds(seconds), 4,
            alive), why);

    [Fact]
    public void Stars_stay_and_a_chapters_reward_waits_for_enough_of_them()
    {
        var history = new CampaignStageHistoryDB { StageUniqueId = 11, ChapterUniqueId = 1 };
        // A win in 60 seconds with 3 of 4 alive earns two stars. The call also sets the flags in
        // the history, so the same battle a second time adds 0: the result is the number of new
        // stars, not the total.
        Assert.Equal(2, CampaignService.IncreaseStarCountWithHistoryStarFlag(ContentType.CampaignExtraStage, history, true,
            TimeSpan.FromSeconds(60), 4, 3));
        Assert.Equal(0, CampaignService.IncreaseStarCountWithHistoryStarFlag(ContentType.CampaignExtraStage, history, true,
            TimeSpan.FromSeconds(60), 4, 3));
        Assert.False(CampaignService.ShowRedDot([Won(11)], null));
        Assert.True(CampaignService.ShowRedDot([Won(11), Won(12)], null));
        // There are stars enough, but the reward is already in the list of those received, so the
        // dot goes out.
        Assert.False(CampaignService.ShowRedDot([Won(11), Won(12)], [new() { ChapterUniqueId = 1, RewardType = StageDifficulty.Normal }]));
        // The chapter is gone from the tables.
        Assert.False(CampaignService.ShowRedDot([new() { ChapterUniqueId = 9, ClearTurnRecord = 1, FirstClearRewardReceive = Noon }],
            null));
    }

    [Fact]
    public void Every_part_of_a_fee_comes_back_by_its_own_rule()
    {
        // Action points and items come back at 90 percent, 10 as 9 and 20 as 18, while gold comes
        // back whole.
        var save = new CampaignExtraStageSaveDB
        {
            StageEntranceFee = [new(CurrencyTypes.ActionPoint, 10), new(ParcelType.Item, 7, 20),
            new(CurrencyTypes.Gold, 100)]
        };
        // The order is part of the check: both currencies stand before the item, though the item
        // was paid between them.
        Assert.Equal([new(CurrencyTypes.ActionPoint, 9), new(CurrencyTypes.Gold, 100), new ParcelInfo(ParcelType.Item, 7, 18)],
            ContentSaveDBService.CalcEntranceFeeRefundAmount(save)!);
    }

    /// <summary>
    /// The age must stay below 60 seconds; exactly 60 is too old. A save that seems half a second
    /// younger than zero still passes, one of two seconds doesn't.
    /// </summary>
    [Theory]
    [InlineData(-0.5, true)]
    [InlineData(-2, false)]
    [InlineData(59.9, true)]
    [InlineData(60, false)]
    public void A_stage_in_progress_ends_with_its_time(double age, bool valid) =>
        Assert.Equal(valid, ContentSaveDBService.IsValidContentSaveDB(new CampaignExtraStageSaveDB { CreateTime = Noon }, 11,
            Noon.AddSeconds(age)));

    [Fact]
    public void A_cost_is_reduced_to_its_minimum_and_the_tables_stay_whole()
    {
        tables.With("SchoolDungeonStage",
            new
            {
                StageId = 401L,
                StageEnterCostType = new[] { ParcelType.Currency },
                StageEnterCostId = new[] { 5L },
                StageEnterCostAmount = new[] { 100L },
                StageEnterCostMinimumAmount = new[] { 80L }
            });
        tables.Load<SchoolDungeonData>().TryGetEnterCost(401, out var cost);
        Assert.True(DataManager.Need<CurrencyData>().TryGetContentEnterCostReduceInfos(1, out var reductions));
        // 100 less 30 would be 70, which is under the stage's minimum of 80, so 80 is charged.
        Assert.Equal(80, ContentSaveDBService.ReduceEnterCost(401, ContentType.SchoolDungeon, cost!, reductions!).Single().Amount);
        // The cost list came from the loaded data, so the reduction has to build new parcels. If
        // it wrote into this list, each later entry would start from the lowered price.
        Assert.Equal(100, cost!.Single().Amount);
        // A cost already under the minimum is left at 70; it is neither reduced further nor raised
        // to 80.
        Assert.Equal(70, ContentSaveDBService.ReduceEnterCost(401, ContentType.SchoolDungeon, [new(CurrencyTypes.ActionPoint, 70)],
            reductions!).Single().Amount);
    }

    [Fact]
    public void Only_won_battles_enter_a_dungeons_history()
    {
        Assert.True(DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(301, out var row));
        var history = WeekDungeonService.CreateWeekDungeonStageHistoryDB(7, row);
        // The same summary serves both calls and names Group02 as the winner each time, so the
        // clearStage argument alone decides whether stars are written. With an empty group and no
        // time passed, the goals for survival and for 120 seconds are met as well, which makes 3.
        var battle = new BattleSummary { Winner = GroupTag.Group02, Group01Summary = new GroupSummary() };
        WeekDungeonService.CalcStarGoals(row, history, battle, clearStage: false);
        Assert.Equal((0, false), (WeekDungeonService.GetStarCount(history), history.IsCleardEver));
        WeekDungeonService.CalcStarGoals(row, history, battle, clearStage: true);
        Assert.Equal((3, true), (WeekDungeonService.GetStarCount(history), WeekDungeonService.IsAllStarGoalAchieved(history)));
        Assert.True(WeekDungeonService.IsConsumeTicket(WeekDungeonType.Blood, 301));
    }

    [Fact]
    public void A_row_stands_for_its_stage()
    {
        // A chaser stage is looked up by its id and takes its content type and echelon from the
        // WeekDungeon row found there, here one of type Blood.
        var chaser = StageUnionType.FromStageUniqueId(ContentType.Chaser, 301);
        Assert.Equal((ContentType.WeekDungeon, true, EchelonType.WeekDungeonBlood),
            (chaser.ContentType, StageService.HasStar(chaser), StageService.GetEchelonType(chaser)));
        Assert.True(StageService.IsSweepableStage(DataManager.Need<CampaignData>().GetStageInfo(11)!));
        // The bare content type brings no stage id and so no row to take an echelon from; the call
        // throws instead of choosing one.
        Assert.Throws<InvalidOperationException>(() => StageService.GetEchelonType(ContentType.Chaser));
        Assert.Throws<NotSupportedException>(() => StageUnionType.FromStageUniqueId(ContentType.WeekDungeon, 1));
        Assert.Throws<NotSupportedException>(() => StageService.GetLockTypeAndOpenCondition(ContentType.CampaignSubStage));
    }
}
