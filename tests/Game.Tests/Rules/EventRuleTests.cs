/*
 * Checks the rules of events: when a stage opens, how payments move an event on, how stories of a
 * rerun are written down and which sorting rules its currencies bring. A test first registers the
 * rows it needs and then calls Load, which adds the seasons and reads the tables into the data
 * classes, so rows that come later would be missed. The calls to EventContentService then work on
 * records built in the test, and some change them in place.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class EventRuleTests : IDisposable
{
    private const long Fair = 801, FirstFair = 701;
    /// <summary>
    /// Lies between the opening on the 10th and the close on the 20th; seven days later it is the
    /// 22nd, past the close but still before the ExtensionTime of the 25th.
    /// </summary>
    private static readonly DateTime Noon = new(2024, 1, 15, 12, 0, 0);
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// The first fair is there in both cases. With isReturn the fair points to it as its original
    /// event; without, the fair is its own original.
    /// </summary>
    private void Load(bool isReturn = false)
    {
        tables.WithConstants().With("EventContentSeason", Season(Fair, isReturn ? FirstFair : Fair, isReturn),
            Season(FirstFair, FirstFair, false));
        tables.Load<ConstData>();
        tables.Load<CurrencyData>();
        tables.Load<ItemData>();
        tables.Load<ShopData>();
        tables.Load<EventContentData>().DataPreprocessing();

        static object Season(long id, long original, bool isReturn) => new
        {
            EventContentId = id,
            OriginalEventContentId = original,
            IsReturn = isReturn,
            EventContentType = "Stage",
            EventContentOpenTime = "2024-01-10 11:00",
            EventContentCloseTime = "2024-01-20",
            ExtensionTime = "2024-01-25",
        };
    }

    /// <summary>
    /// Stage 1 asks for 500 points only; stage 2 asks for the same points, a won stage 1 and story
    /// 44. The last row shows that the extension does not keep a stage open: on the 22nd even a won
    /// one is closed.
    /// </summary>
    [Theory]
    [InlineData(1, 499, false, 0, false, "too few points")]
    [InlineData(1, 500, false, 0, true, "enough")]
    [InlineData(2, 500, false, 0, false, "the stage before is not won")]
    [InlineData(2, 500, true, 0, false, "its story was not read")]
    [InlineData(2, 0, true, 0, false, "points count there too")]
    [InlineData(1, 500, true, 7, false, "a stage that was won is closed after the event")]
    public void A_stage_opens_step_by_step(long stageId, long points, bool isFirstWon, int daysLater, bool isOpen, string why)
    {
        tables.With("EventContentStage", Stage(1, 0, 0), Stage(2, 1, 44)).With("EventContentStageReward", new { GroupId = 1L });
        Load();
        Assert.True(DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage));
        CampaignStageHistoryDB[] won = isFirstWon ? [new() { StageUniqueId = 1, ClearTurnRecord = 1, FirstClearRewardReceive = Noon }] : [];
        Assert.True(isOpen == EventContentService.IsOpenStage(Noon.AddDays(daysLater), stage, null, won, points, null), why);
        // Repeats the one row that failed for its story alone, now with group 44 read, and the
        // stage opens. That proves the missing story was the reason.
        if (stageId == 2 && isFirstWon && points == 500)
            Assert.True(EventContentService.IsOpenStage(Noon, stage, [new() { ScenarioGroupUqniueId = 44 }], won, points, null));

        static object Stage(long id, long before, long story) => new
        {
            Id = id,
            EventContentId = Fair,
            StageNumber = $"{id}",
            ContentType = "EventContentMainStage",
            EventContentStageRewardId = 1L,
            PrevStageId = before,
            OpenEventPoint = 500L,
            OpenConditionScenarioId = story,
        };
    }

    /// <summary>
    /// A change costs 100, so 250 pay for two changes and leave 50 in UseAmount. Two rewards are
    /// due, for the steps 0 and 1.
    /// </summary>
    [Fact]
    public void Payments_move_an_event_on_and_each_day_begins_anew()
    {
        tables.With("EventContentChange", Step(0), Step(1), Step(2, isLast: true));
        Load();
        Assert.True(DataManager.Need<EventContentData>().TryGetSeasonInfo(Fair, EventContentType.Stage, out var season));
        var record = EventContentService.GetOrCreateEventContentChangeDB(Noon, 0, null, season)!;
        // Rewards are asked for before the record is built, because the build moves UseAmount and
        // ChangeCount, from which they are worked out.
        Assert.Equal(2, EventContentService.GetEventContentChangeRewards(Fair, 250, record.UseAmount, record.ChangeCount)!.Count);
        EventContentService.BuildEventContentChange(Noon, Fair, 250, record);
        Assert.Equal((50, 2, 1, true), (record.UseAmount, record.ChangeCount, record.AccumulateChangeCount, record.ChangeFlag));
        // The result is not needed, as the call changes the given record itself. On the next day
        // the rest of 50 is gone, ChangeCount falls from 2 to 1, where AccumulateChangeCount
        // stands, and the flag is cleared. LastUpdateDate stays at the day of the payment.
        EventContentService.GetOrCreateEventContentChangeDB(Noon.AddDays(1), 0, record, season);
        Assert.Equal((0, 1, 1, false, Noon),
            (record.UseAmount, record.ChangeCount, record.AccumulateChangeCount, record.ChangeFlag, record.LastUpdateDate));

        static object Step(long count, bool isLast = false) => new
        {
            EventContentId = Fair,
            ChangeCount = count,
            IsLast = isLast,
            ChangeCostType = "Item",
            ChangeCostId = 5L,
            ChangeCostAmount = 100L,
            RewardParcelType = "Item",
            RewardId = 6L,
            RewardAmount = 1L,
        };
    }

    [Fact]
    public void Stories_of_a_rerun_count_once_for_the_first_run()
    {
        tables.With("EventContentScenario", Story(1, FirstFair, 10, 11), Story(2, Fair, 10, 11));
        Load(isReturn: true);
        List<ScenarioGroupHistoryDB> read = [new() { ScenarioGroupUqniueId = 10, EventContentId = Fair },
            new() { ScenarioGroupUqniueId = 99 }];
        EventContentService.BuildSpecificEventScenario(3, Noon, read);
        // The second call must add nothing, or logging in twice would double the histories.
        EventContentService.BuildSpecificEventScenario(3, Noon, read);
        // Group 10 was read in the rerun and is marked as a return. The groups 10 and 11 are added
        // for the first fair, while 99, which belongs to no event, stays as it was.
        Assert.Equal([(10, Fair, true), (99, null, false), (10, FirstFair, false), (11, FirstFair, false)],
            read.Select(history => (history.ScenarioGroupUqniueId, history.EventContentId, history.IsReturn)));

        static object Story(long id, long eventId, params long[] groups) =>
            new { Id = id, EventContentId = eventId, Order = id, ScenarioGroupId = groups, ScenarioConditionType = "DayAfter" };
    }

    [Fact]
    public void An_events_currencies_become_sorting_rules()
    {
        tables.With("EventContentCurrencyItem", new { EventContentId = Fair, EventContentItemType = "EventPoint", ItemUniqueId = 1L },
            new { EventContentId = Fair, EventContentItemType = "EventToken1", ItemUniqueId = 2L },
            new { EventContentId = Fair, EventContentItemType = "EventMeetUpTicket", ItemUniqueId = 3L });
        Load();
        List<SortingRule> rules = [SortingRule.EventToken3, SortingRule.EventItem];
        EventContentService.AppendEventSortingRule(Fair, false, ref rules);
        // Three currencies bring two more rules. The list is sorted and not only extended:
        // EventToken3 came first and ends last. An EventItem that was there already is not merged
        // with the new one.
        Assert.Equal([SortingRule.EventItem, SortingRule.EventItem, SortingRule.EventToken1, SortingRule.EventToken3], rules);
    }
}
