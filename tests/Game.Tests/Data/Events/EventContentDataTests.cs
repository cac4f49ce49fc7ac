/*
 * Checks the event accessor: the periods of a season, the order of stages and scenarios, the buff
 * groups a stage map needs, and the contents of box draws. All tests share one season, 801, which
 * Load writes into the tables before it loads the accessors and runs their preparation; a test
 * adds its own rows before calling it. Since accessors are static, Dispose clears the tables each
 * time. The map test also writes files and sets the validator's sink, and undoes both itself.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class EventContentDataTests : IDisposable
{
    private const long Fair = 801;
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private EventContentData Load()
    {
        // The opening at 11:00 matters to the tests: stages without a day of their own open at
        // that hour, others at 4:00.
        tables.WithConstants().With("EventContentSeason", new
        {
            EventContentId = Fair,
            EventContentType = "Stage",
            BeforehandExposedTime = "2024-01-01",
            EventContentOpenTime = "2024-01-10 11:00",
            EventContentCloseTime = "2024-01-20",
            ExtensionTime = "2024-01-25",
        });
        tables.Load<ConstData>();
        tables.Load<CurrencyData>();
        tables.Load<ItemData>();
        tables.Load<ShopData>();
        var events = tables.Load<EventContentData>();
        events.DataPreprocessing();
        return events;
    }

    /// <summary>
    /// The rows sit on the boundaries: a period includes its start and excludes its end. The event
    /// is shown from the announcement until the extension ends, announced only until it opens,
    /// playable until it closes, and rewardable from the opening until the extension ends.
    /// </summary>
    [Theory]
    [InlineData("2024-01-05", true, true, false, false)]
    [InlineData("2024-01-10 11:00", false, true, true, true)]
    [InlineData("2024-01-20", false, true, false, true)]
    [InlineData("2024-01-25", false, false, false, false)]
    public void An_event_is_announced_open_and_cleared_away(string now, bool announced, bool shown, bool playable, bool rewardable)
    {
        var time = DateTime.Parse(now);
        Assert.True(Load().TryGetSeasonInfo(Fair, EventContentType.Stage, out var season));
        Assert.Equal((announced, shown, playable, rewardable),
            (EventContentData.IsEventBeforehandExposed(season, time), EventContentData.IsEventActivated(season, time),
            EventContentData.IsEventPlayable(season, time), EventContentData.IsEventRewardable(season, time)));
    }

    [Fact]
    public void Arrows_pass_over_side_stages_that_were_played()
    {
        static object Stage(long id, int display, string kind = "EventContentMainStage", long day = 0) => new
        {
            Id = id,
            EventContentId = Fair,
            StageNumber = $"{id}",
            StageDisplay = display,
            ContentType = kind,
            StageDifficulty = "Normal",
            EventContentStageRewardId = 1L,
            OpenDate = day,
        };
        // The rows are out of order on purpose of the check: display numbers decide what comes
        // next, while StageInfos keeps the order of the table, 3, 1, 2. Stage 4 names a reward
        // group that doesn't exist, so its row can be read but no stage info is built.
        tables.With("EventContentStage", Stage(3, 30, day: 3), Stage(1, 10), Stage(2, 20, "EventContentSubStage", 1),
            new { Id = 4L, EventContentId = Fair, EventContentStageRewardId = 9L })
            .With("EventContentStageReward",
                new
                {
                    GroupId = 1L,
                    RewardParcelType = "Item",
                    RewardId = 5L,
                    RewardAmount = 1,
                    IsDisplayed = true,
                    RewardTag = "ThreeStar"
                });
        var events = Load();
        // Gives the id of the following stage, or 0 when there is none.
        long Next(long id, params long[] played) =>
            events.TryGetNextDisplayStageInfo(id, played.Select(stage => new CampaignStageHistoryDB { StageUniqueId = stage }),
                out var next) ? next.UniqueId : 0;
        // From 1 the next is side stage 2, or 3 once 2 has been played. Stage 3 is the last.
        // Starting from 2 when 2 itself was played finds nothing, although 3 comes after it.
        Assert.Equal((2, 3, 0, 0), (Next(1), Next(1, 2), Next(3), Next(2, 2)));
        Assert.True(events.TryGetPrevDisplayStageInfo(3, [], out var previous) && previous.UniqueId == 2);
        Assert.False(events.TryGetStageInfo(4, out _));
        Assert.True(events.TryGetStageExcel(4, out _));
        Assert.Equal("01", events.StageInfos.Single(stage => stage.UniqueId == 1).GetStageNumber());
        // Day n opens at 4:00 on the n-th day after the season's opening date, so day 3 becomes 13
        // January; day 0 takes the season's own opening time.
        Assert.Equal([new(2024, 1, 13, 4, 0, 0), new(2024, 1, 10, 11, 0, 0), new DateTime(2024, 1, 11, 4, 0, 0)],
            events.StageInfos.Select(stage => stage.OpenDate));
        events.GetParcelTooltipData(out _, out var threeStars, out _);
        // The three stages share reward group 1, so its item leads back to each of them, in table
        // order.
        Assert.Equal([3, 1, 2], threeStars[(ParcelType.Item, 5)]);
    }

    [Fact]
    public void A_recollection_follows_what_unlocked_it()
    {
        // Builds a scenario whose order is also its id; naming a group that unlocks it makes it a
        // recollection.
        static object Story(long order, long group, long unlockedBy = 0) =>
            new
            {
                Id = order,
                EventContentId = Fair,
                Order = order,
                ScenarioGroupId = new[] { group },
                IsRecollection = unlockedBy != 0,
                ClearedScenarioGroupId = unlockedBy
            };
        // Stories 10, 20 and 30 follow by order, 40 hangs on 20 and 50 on 40, while 60 and 70
        // unlock each other.
        tables.With("EventContentScenario", Story(1, 10), Story(2, 20), Story(3, 30), Story(4, 40, 20), Story(5, 50, 40), Story(6, 60, 70),
            Story(7, 70, 60));
        var events = Load();
        // Reads the group of each earlier scenario and gives -1 when the search itself fails, so
        // that failure differs from an empty list.
        long[] Before(long group) =>
            events.TryGetPreviousScenarioInfos(Fair, group, out var list) ? [.. list.Select(scenario => scenario.ScenarioGroupId[0])]
            : [-1];
        Assert.Equal([10, 20], Before(30));
        // A recollection takes the path of what unlocked it and that scenario too, so 40 has 10
        // and 20 before it but not 30, though 30 comes earlier by order.
        Assert.Equal([10, 20], Before(40));
        Assert.Equal([10, 20, 40], Before(50));
        // The circle of 60 and 70 makes the search fail instead of running forever.
        Assert.Equal([-1], Before(60));
    }

    /// <summary>
    /// Five enemies need at least 5 - 1 = 4 buff groups, so 4 pass and 3 are reported. The first
    /// message says that there are more enemy units than buff groups for the buff content, the
    /// second that there is no map.
    /// </summary>
    [Theory]
    [InlineData("map", 4, "")]
    [InlineData("map", 3, "BuffContentId : 9 인 데이터에서 적 유닛의 수가 BuffContentId의 BuffGroup 수보다 많습니다.")]
    [InlineData("none", 4, "HexaTilMap이 없습니다")]
    public void Each_enemy_on_a_stages_map_but_one_has_a_buff_group(string map, int groups, string fault)
    {
        var folder = Directory.CreateTempSubdirectory("maps");
        var enemies = string.Join(',', Enumerable.Range(1, 5)
            .Select(id => $$"""{"$type":"Zorv.Campaign.HexaUnit, ZorvShared","Location":{"x":1,"y":-1,"z":0},"EntityId":{{id}} }"""));
        Directory.CreateDirectory(Path.Combine(folder.FullName, "HexaMap"));
        // The file name is the stage's StrategyMap with .json added, which is why "none" finds no
        // map. The player's unit stands in the same list but is not counted as an enemy.
        File.WriteAllText(Path.Combine(folder.FullName, "HexaMap", "map.json"),
            $$"""{"hexaTileList":[{"$type":"Zorv.Campaign.HexaTile, ZorvShared"}],"hexaUnitList":[{"IsPlayer":true},{{enemies}}]}""");
        var lines = new List<string>();
        try
        {
            tables.With("EventContentStage",
                new
                {
                    Id = 1L,
                    EventContentId = Fair,
                    StageNumber = "1",
                    EventContentStageRewardId = 1L,
                    BuffContentId = 9L,
                    StrategyMap = map
                })
                .With("EventContentStageReward", new { GroupId = 1L })
                .With("EventContentBuff", new { EventContentBuffId = 1L, CharacterTag = 1 })
                .With("EventContentBuffGroup", [.. Enumerable.Range(1, 9).Select(id => new
                {
                    EventContentId = Fair, BuffContentId = id <= groups ? 9L
                    : 8L, BuffGroupId = (long)id, EventContentBuffId1 = 1L, EventContentBuffId2 = 1L, EventContentDebuffId = 1L,
                })]);
            var events = Load();
            events.RawDataPath = folder.FullName;
            // Set after loading and just before the check, so the list holds the lines of
            // ValidateExcel alone. The finally block resets it even when the check throws.
            DataValidator.Sink = (_, line) => lines.Add(line);
            events.ValidateExcel();
        }
        finally
        {
            DataValidator.Sink = null;
            folder.Delete(true);
        }
        Assert.Equal(fault.Length == 0 ? [] : [$"EventContentId :{Fair}, StageUniqueId : 1, {fault}"], lines);
    }

    [Fact]
    public void Boxes_hold_what_their_goods_give()
    {
        static object Goods(long id, string gives) => new
        {
            Id = id,
            ConsumeParcelType = new[] { "Currency" },
            ConsumeParcelId = new[] { 1L },
            ConsumeParcelAmount = new[] { 5L },
            ConsumeCondition = new[] { "And" },
            ParcelType = new[] { gives },
            ParcelId = new[] { id },
            ParcelAmount = new[] { 1L },
        };
        // Group 7 has two goods, each giving one parcel, so its element carries two rewards and
        // the prize mark. Group 8 is legacy, and its element 80 is left out.
        tables.With("Currency", new { ID = 1L, CurrencyType = "Gold" }).With("Goods", Goods(1, "Currency"), Goods(2, "Currency"))
            .With("EventContentBoxGachaManage", new { EventContentId = Fair, Round = 1L, GoodsId = 1L, IsLoop = true },
                new { EventContentId = Fair, Round = 2L, GoodsId = 1L })
            .With("EventContentBoxGachaShop",
                new { EventContentId = Fair, Round = 1L, GroupId = 7L, GoodsId = new[] { 1L, 2L }, IsPrize = true },
                new { EventContentId = Fair, Round = 1L, GroupId = 8L, IsLegacy = true })
            .With("EventContentBoxGachaElement", new { EventContentId = Fair, Id = 70L, Round = 1L, GroupId = 7L },
                new { EventContentId = Fair, Id = 80L, Round = 1L, GroupId = 8L });
        var events = Load();
        Assert.True(events.TryGetBoxGachaElementData(Fair, out var elements));
        Assert.Equal((70, true, 2), (elements.Single().UniqueId, elements[0].IsPrize, elements[0].Rewards.Count));
        // An instance keeps the element's id and differs by its variation number.
        Assert.Equal((70, 3), (elements[0].Instance(3).UniqueId, elements[0].Instance(3).VariationId));
        // The last round is the highest one listed, 2. Round 3 has no row and is not found, even
        // though round 1 is marked as looping.
        Assert.True(events.TryGetBoxGachaManageLastRound(Fair, out var last) && last == 2);
        Assert.False(events.TryGetBoxGachaManageDataByRound(Fair, 3, out _));
    }
}
