/*
 * Plays a seasonal event through the server's calls: its stages, shops, boxes, dice, missions,
 * scenes and its turn-based map, and also archived and smaller events. Each test starts with a
 * guest of its own at noon on 11 March 2026, five cleared campaign stages and a saved event team.
 * Tests move guest.Now to open or close things, and write to the books with guest.Do where playing
 * up to a state would take long. Ask expects an answer, while Refusal gives back the error code,
 * with None for a call that went through. FairWalk lets the general map walker play an event map
 * by translating its campaign calls.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The lantern fair of March 2026, by calls alone.</summary>
public sealed class EventTests : IDisposable
{
    /// <summary>
    /// Fair is the id of one run. First and Second are stages of it, and the last three are item
    /// ids, counted with Has.
    /// </summary>
    private const long Fair = 81803, First = 8180103, Second = 8180203, Sparks = 8180, Lanterns = 8181, Dice = 8182;

    /// <summary>
    /// A day on which both stages and shops are open; the calendar test shows the days around it.
    /// </summary>
    private readonly Guest guest = new() { Now = new(2026, 3, 11, 12, 0, 0) };
    /// <summary>
    /// Not readonly, because the test of the bonus changes a member and saves the team again.
    /// </summary>
    private EchelonDB team;

    public EventTests()
    {
        // As far as the fair asks for.
        guest.Do(static call => call.Change(Books.Stages).Histories.AddRange(Enumerable.Range(1, 5).Select(stage => new CampaignStageHistoryDB
        {
            StageUniqueId = 1011100 + stage,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = call.Now,
        })));
        team = new EchelonDB { EchelonType = EchelonType.EventContent, EchelonNumber = 1 };
        team.MainSlotServerIds.AddRange(guest.Students.Where(IsFighter).Take(4).Select(static student => student.ServerId));
        // The saved team takes the draft's place, so Fought builds its summaries from what the
        // server holds.
        team = guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = team }).EchelonDB!;
    }

    /// <summary>
    /// The tables are held only for this one lookup. A student missing from the data counts as no
    /// fighter.
    /// </summary>
    private static bool IsFighter(CharacterDB student)
    {
        using var tables = SampleWorld.Tables.Use();
        return DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) && row.SquadType == SquadType.Main;
    }

    /// <summary>
    /// The test runner calls this after each test, so no guest outlives its own.
    /// </summary>
    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Adds up all stacks of the item, and gives 0 when the guest has none.
    /// </summary>
    private long Has(long item) => guest.Items.Where(stack => stack.UniqueId == item).Sum(static stack => stack.StackCount);

    private void Enter(long stage) => guest.Ask<EventContentEnterMainGroundStageResponse>(new EventContentEnterMainGroundStageRequest
    {
        EventContentId = Fair,
        StageUniqueId = stage,
        LastEnterStageEchelonNumber = 1,
    });

    /// <summary>
    /// The entry must come first, and the result names the stage only through its summary. Calling
    /// this again plays the stage again, so a later win brings no first clear.
    /// </summary>
    private EventContentMainGroundStageResultResponse Win(long stage)
    {
        Enter(stage);
        return guest.Ask<EventContentMainGroundStageResultResponse>(new EventContentMainGroundStageResultRequest
        {
            EventContentId = Fair,
            Summary = StageTests.Fought(stage, team),
        });
    }

    /// <summary>
    /// Each read is a new call, so it shows the points as they stand at that moment.
    /// </summary>
    private EventContentAdventureListResponse Progress =>
        guest.Ask<EventContentAdventureListResponse>(new EventContentAdventureListRequest { EventContentId = Fair });

    /// <summary>
    /// When nothing speaks against it the stage is really entered, so None is more than a question
    /// answered.
    /// </summary>
    private WebAPIErrorCode EnterRefusal(long stage, long id = Fair) => guest.Refusal(new EventContentEnterMainGroundStageRequest
    {
        EventContentId = id,
        StageUniqueId = stage,
        LastEnterStageEchelonNumber = 1,
    });

    [Fact]
    public void A_stage_pays_coins_more_of_them_for_students_of_the_fair_and_opens_the_next()
    {
        // Asked before any win, so that the success of Win(Second) below shows that the first
        // stage opened it.
        Assert.Equal(WebAPIErrorCode.CampaignStageNotOpen, EnterRefusal(Second));
        var answer = Win(First);
        // The bonus depends on which students the guest happened to have, so it is taken off
        // first, and what remains is the stage's fixed pay of 14 and 4.
        Assert.Equal((14L, 4L), (Has(Sparks) - Sum(answer.BonusReward, Sparks), Has(Lanterns) - Sum(answer.BonusReward, Lanterns)));
        Assert.Equal(20, Assert.Single(answer.FirstClearReward!).Amount);
        Assert.True(answer.CampaignStageHistoryDB!.BestStarRecord == 3);

        // This student brings a fifth more of both.
        guest.Give(ParcelType.Character, 10008, 1);
        // Takes the fourth place. The student must be given before this, since the place needs her
        // server id, and the team is saved again so that the server counts her.
        team.MainSlotServerIds[3] = guest.Student(10008).ServerId;
        team = guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = team }).EchelonDB!;
        // Counted after the first win, so only the second stage's pay lies between this and the
        // check below.
        var before = Has(Sparks);
        answer = Win(Second);
        using (SampleWorld.Tables.Use())
        {
            var stage = DataManager.Need<EventContentData>().StageInfos.Single(static stage => stage.UniqueId == Second);
            // Asks the rule itself for the students of this team and compares kind, amount and
            // order with the answer, so the test needs no numbers for students it did not choose.
            Assert.Equal(Rules.EventContentService.GetBonusRewards(stage, guest.Students
                .Where(student => team.ContainsCharacter(student.ServerId)).Select(static student => student.UniqueId))
                .Select(static coin => (coin.Key, coin.Amount)), answer.BonusReward!.Select(static coin => (coin.Key, coin.Amount)));
        }
        // A fifth of the stage's 10 sparks is 2; other members may bring more, hence no exact sum.
        Assert.True(Sum(answer.BonusReward, Sparks) >= 2);
        Assert.Equal(before + 10 + Sum(answer.BonusReward, Sparks), Has(Sparks));
        // Nothing has been spent so far, so points gathered and sparks held are still the same
        // number.
        Assert.Equal(Has(Sparks), Progress.StagePoint);

        // Without a battle each run brings the best that a team has brought.
        var sweep = guest.Ask<ContentSweepResponse>(new ContentSweepRequest
        {
            Content = ContentType.EventContentMainGroundStage,
            EventContentId = Fair,
            StageId = Second,
            Count = 2
        });
        // One list for each of the two runs, not one sum for both.
        Assert.Equal(2, sweep.EventContentBonusParcels!.Count);
        // The team that has just won is the best so far, so each run must bring the bonus of that
        // battle.
        Assert.All(sweep.EventContentBonusParcels, run => Assert.Equal(Sum(answer.BonusReward, Sparks), Sum(run, Sparks)));
    }

    /// <summary>
    /// A missing list counts as empty, so an answer without a bonus adds 0.
    /// </summary>
    private static long Sum(List<ParcelInfo>? parcels, long item) =>
        (parcels ?? []).Where(parcel => parcel.Key == new ParcelKeyPair(ParcelType.Item, item)).Sum(static parcel => parcel.Amount);

    [Fact]
    public void The_fair_opens_and_closes_by_the_calendar_and_for_those_who_have_come_far_enough()
    {
        // On the 9th nothing is open, on the 11th both are, on the 21st the stages have closed
        // while the shop still sells, and on the 24th all is over.
        foreach (var (day, stage, shop) in new[] { (9, false, false), (11, true, true), (21, false, true), (24, false, false) })
        {
            guest.Now = new(2026, 3, day, 12, 0, 0);
            Assert.Equal(stage, EnterRefusal(First) == WebAPIErrorCode.None);
            Assert.Equal(shop, guest.Refusal(new EventContentShopListRequest { EventContentId = Fair, CategoryList = [] })
                == WebAPIErrorCode.None);
        }
        // Back to an open day, so that the refusals below cannot come from the date.
        guest.Now = new(2026, 3, 11, 12, 0, 0);
        // Another month's run is another event, and nothing is owned there.
        Assert.NotEqual(WebAPIErrorCode.None, EnterRefusal(First, 81804));
        // The constructor's five cleared stages are what the fair asks for; without them the same
        // entry on the same day is refused.
        guest.Do(static call => call.Change(Books.Stages).Histories.Clear());
        Assert.Equal(WebAPIErrorCode.OpenConditionClosed, EnterRefusal(First));
    }

    [Fact]
    public void Points_pay_at_certain_sums_once_and_spending_them_takes_nothing_away()
    {
        // Given directly, and they count as points all the same, as the last check shows.
        guest.Give(ParcelType.Item, Sparks, 210);
        var request = new EventContentReceiveStageTotalRewardRequest { EventContentId = Fair };
        // 210 points reach three of the sums, and one call pays all three; the next finds nothing
        // left to pay.
        Assert.Equal(3, guest.Ask<EventContentReceiveStageTotalRewardResponse>(request).AlreadyReceiveRewardId!.Count);
        Assert.Equal(WebAPIErrorCode.EventContentNoTotalRewardAvailable,
            guest.Refusal(new EventContentReceiveStageTotalRewardRequest { EventContentId = Fair }));
        Assert.Equal(WebAPIErrorCode.None, Buy(8180803, 818008, 10));
        // Ten pieces cost 150, so 60 of the 210 sparks remain, while the points stay at 210.
        Assert.Equal((60L, 210L), (Has(Sparks), Progress.StagePoint));
    }

    /// <summary>
    /// Really buys when it is allowed to. Product and goods are given apart, so that a test can
    /// name a pair that does not belong together.
    /// </summary>
    private WebAPIErrorCode Buy(long product, long goods, long count) => guest.Refusal(new EventContentShopBuyMerchandiseRequest
    {
        EventContentId = Fair,
        ShopUniqueId = product,
        GoodsUniqueId = goods,
        PurchaseCount = count,
    });

    [Fact]
    public void Its_shops_take_their_price_and_keep_their_limits()
    {
        guest.Give(ParcelType.Item, Sparks, 5000);
        Assert.Equal(WebAPIErrorCode.None, Buy(8180103, 818001, 1));
        // One piece costs 1200 of the 5000 sparks and brings one of item 9204.
        Assert.Equal((3800L, 1L), (Has(Sparks), Has(9204)));
        // The sparks would pay for another, so it is the limit of one that refuses.
        Assert.NotEqual(WebAPIErrorCode.None, Buy(8180103, 818001, 1));
        // Around product 8180203 and goods 818002 one number is changed at a time: other goods, a
        // count of -1, a count of 21, another product. The last pair is product 1 with goods
        // 20001. All five are sent while the array is built, before the first is checked.
        foreach (var lie in new[] { Buy(8180203, 818009, 1), Buy(8180203, 818002, -1), Buy(8180203, 818002, 21), Buy(8180204, 818002, 1),
            Buy(1, 20001, 1) })
            Assert.NotEqual(WebAPIErrorCode.None, lie);
        // Still the sum left by the first purchase, so none of the refused ones took anything.
        Assert.Equal(3800, Has(Sparks));
        // A week later the weekly stall sells again.
        Assert.Equal(WebAPIErrorCode.None, Buy(8181103, 818011, 1));
        Assert.NotEqual(WebAPIErrorCode.None, Buy(8181103, 818011, 1));
        // From the 11th to the 18th, when the shop is still open, so only the weekly limit can
        // have changed.
        guest.Now += TimeSpan.FromDays(7);
        Assert.Equal(WebAPIErrorCode.None, Buy(8181103, 818011, 1));
    }

    [Fact]
    public void A_box_drawn_to_its_end_gives_exactly_what_its_list_showed()
    {
        // Enough for all five rounds at 10 a draw, so no draw fails for want of lanterns.
        guest.Give(ParcelType.Item, Lanterns, 10_000);
        for (var round = 1; round <= 5; round++)
        {
            // The list is read once a round, before the first draw, and serves as the promise that
            // the draws are held to.
            var shown = guest.Ask<EventContentBoxGachaShopListResponse>(new EventContentBoxGachaShopListRequest { EventContentId = Fair });
            Assert.Equal(round, shown.BoxGachaDB!.Round);
            // Counts the draws of this round by group, in the same shape as the list that was
            // shown.
            var drawn = new Dictionary<long, long>();
            var before = Has(Lanterns);
            while (drawn.Values.Sum() < shown.BoxGachaGroupIdByCount!.Values.Sum())
            {
                // Seven are drawn at a time, and the last call takes just the rest: a box of 20
                // would go 7, 7, 6. Asking for more than is left would spoil the exact count.
                var left = shown.BoxGachaGroupIdByCount.Values.Sum() - drawn.Values.Sum();
                var answer = guest.Ask<EventContentBoxGachaShopPurchaseResponse>(new EventContentBoxGachaShopPurchaseRequest
                {
                    EventContentId = Fair,
                    PurchaseCount = Math.Min(7, left)
                });
                foreach (var thing in answer.BoxGachaElements!)
                    drawn[thing.GroupId] = drawn.GetValueOrDefault(thing.GroupId) + 1;
                // A group that is used up leaves the counts altogether and does not stay there
                // with 0.
                Assert.DoesNotContain(0, answer.BoxGachaGroupIdByCount!.Values);
            }
            // Sorted by group, because the order in which things are drawn is chance and only the
            // counts must agree.
            Assert.Equal(shown.BoxGachaGroupIdByCount.OrderBy(static group => group.Key), drawn.OrderBy(static group => group.Key));
            Assert.Equal(before - drawn.Values.Sum() * 10, Has(Lanterns));
            // The box is empty, so even one more is refused until it is refreshed.
            Assert.Equal(WebAPIErrorCode.EventContentBoxGachaPurchaseFailed,
                guest.Refusal(new EventContentBoxGachaShopPurchaseRequest { EventContentId = Fair, PurchaseCount = 1 }));
            // Opens the next round, which is why the list at the top of the loop shows a number
            // one higher. This still succeeds after the fifth.
            guest.Ask<EventContentBoxGachaShopRefreshResponse>(new EventContentBoxGachaShopRefreshRequest { EventContentId = Fair });
        }
        // Asked straight after the fifth refresh, with nothing drawn since.
        Assert.Equal(WebAPIErrorCode.EventContentBoxGachaCannotRefresh,
            guest.Refusal(new EventContentBoxGachaShopRefreshRequest { EventContentId = Fair }));
    }

    [Fact]
    public void Dice_move_on_pay_where_they_stop_and_laps_pay_once()
    {
        // One for each roll of the loop, so the 61st roll below is refused for want of dice.
        guest.Give(ParcelType.Item, Dice, 60);
        for (var i = 0; i < 60; i++)
        {
            // The place before the roll is asked anew each time, and the check below needs it as
            // the starting point.
            var before = guest.Ask<EventContentDiceRaceLobbyResponse>(new EventContentDiceRaceLobbyRequest { EventContentId = Fair })
                .DiceRaceDB!;
            var answer = guest.Ask<EventContentDiceRaceRollResponse>(new EventContentDiceRaceRollRequest { EventContentId = Fair });
            // A lap has 16 nodes, so lap and node make one running number. From lap 0, node 14 is
            // 14, and a move of 5 gives 19, which is lap 1, node 3.
            Assert.Equal(before.LapCount * 16 + before.Node + answer.DiceResults!.Sum(static result => result.MoveAmount),
                answer.DiceRaceDB!.LapCount * 16 + answer.DiceRaceDB.Node);
            // One roll can give several results, and only the one where the move ends pays.
            Assert.NotEmpty(answer.DiceResults![^1].Rewards!);
            Assert.All(answer.DiceResults.SkipLast(1), static result => Assert.Empty(result.Rewards!));
        }
        Assert.Equal(WebAPIErrorCode.AccountItemCannotAffordCost,
            guest.Refusal(new EventContentDiceRaceRollRequest { EventContentId = Fair }));
        var rewarded = guest.Ask<EventContentDiceRaceLapRewardResponse>(new EventContentDiceRaceLapRewardRequest { EventContentId = Fair });
        // The throws are chance, so the laps differ from run to run. Rewards lie at certain laps,
        // and the last one reached is 10, 14 or 18.
        Assert.True(rewarded.DiceRaceDB!.LapCount > 10 && rewarded.DiceRaceDB.ReceiveRewardLapCount is 10 or 14 or 18);
        Assert.Equal(WebAPIErrorCode.EventContentDiceRaceAlreadyReceiveLapRewardAll,
            guest.Refusal(new EventContentDiceRaceLapRewardRequest { EventContentId = Fair }));
        // Each throw and each lap counts for the fair's missions.
        var missions = guest.Ask<MissionListResponse>(new MissionListRequest { EventContentId = Fair }).ProgressDBs!;
        Assert.All([8185903L, 8186003], id => Assert.True(missions.Single(progress => progress.MissionUniqueId == id).Complete));
    }

    [Fact]
    public void A_fair_that_comes_again_pays_something_else()
    {
        // The first run pays the furniture, the second the items in its place.
        var (album, pieces) = (new ParcelKeyPair(ParcelType.Furniture, 51), new ParcelKeyPair(ParcelType.Item, 10008));
        // March must be finished first, since the April check is about what was done before.
        var march = Finish(Fair, 8185403);
        Assert.Empty(march.Known);
        Assert.Contains(march.Given, reward => reward.Key == album);
        // A day in the next run, whose id is one higher. The guest logs in again after the jump.
        guest.Now = new(2026, 4, 12, 12, 0, 0);
        guest.LogIn();
        var april = Finish(Fair + 1, 8185404);
        // The list of the second run names its own mission, as a sign that its counterpart was
        // rewarded in March.
        Assert.Equal([8185404], april.Known);
        Assert.DoesNotContain(april.Given, reward => reward.Key == album);
        Assert.Contains(april.Given, reward => reward.Key == pieces);

        // What the list says that the player had before, and what she gets.
        (List<long> Known, List<ParcelInfo> Given) Finish(long run, long mission)
        {
            // Notes 30 stage clears at once, so the mission is complete without a battle.
            guest.Do(static call => call.Did(MissionCompleteConditionType.Reset_EventClearCampaignStageCount, 30));
            // Must be asked before the reward, or it would not show what the player had from
            // earlier runs.
            var known = guest.Ask<MissionListResponse>(new MissionListRequest { EventContentId = run }).ClearedOrignalMissionIds!;
            return (known, guest.Ask<MissionRewardResponse>(new MissionRewardRequest { MissionUniqueId = mission, EventContentId = run })
                .ParcelResultDB!.DisplaySequence!);
        }
    }

    /// <summary>As the client asks: lands by their original, the fog and the stage of songs by themselves.</summary>
    [Theory]
    [InlineData(815, 81501)]
    [InlineData(815, 81503)]
    [InlineData(822, 82201)]
    [InlineData(822, 82205)]
    [InlineData(801, 80100)]
    [InlineData(828, 82801)]
    public void A_scene_on_the_way_is_noted(long eventContentId, long scene) =>
        Assert.Contains(guest.Ask<EventContentScenarioGroupHistoryUpdateResponse>(new EventContentScenarioGroupHistoryUpdateRequest
        {
            EventContentId = eventContentId,
            ScenarioGroupUniqueId = scene,
            ScenarioType = (long)ScenarioContentType.EventContent,
        }).ScenarioGroupHistoryDBs!, history => history.ScenarioGroupUqniueId == scene && history.EventContentId == eventContentId);

    /// <summary>The list of memories knows each by its row, which all runs share and which names none of them.</summary>
    [Fact]
    public void A_memory_of_the_fair_is_noted_and_pays_once()
    {
        // The memory is asked for under the event's origin, 818, while the scene is seen under the
        // run, 81803.
        const long Origin = 818, Scene = 81811, Memory = 81821;
        // The scene has not been seen yet, so its memory is not to be had.
        Assert.Equal(WebAPIErrorCode.ScenarioGroup_DataNotFound, guest.Refusal(Seen(Origin, Memory)));
        guest.Send(Seen(Fair, Scene));
        var before = guest.Gold;
        // Sent twice: both answers must list the memory, but the gold below may rise by 10,000
        // only once.
        for (var times = 0; times < 2; times++)
            Assert.Contains(guest.Ask<EventContentScenarioGroupHistoryUpdateResponse>(Seen(Origin, Memory)).ScenarioGroupHistoryDBs!,
                static history => history is { EventContentId: Origin, ScenarioGroupUqniueId: Memory });
        Assert.Equal(before + 10_000, guest.Gold);

        // Scene and memory use the same kind of request and differ only in the two ids.
        static EventContentScenarioGroupHistoryUpdateRequest Seen(long id, long group) => new()
        {
            EventContentId = id,
            ScenarioGroupUniqueId = group,
            ScenarioType = (long)ScenarioContentType.EventContent,
        };
    }

    [Fact]
    public void Missions_of_the_fair_count_its_stages_and_pay_once()
    {
        var stages = 8185103L;
        // The same stage each time: repeated wins count for this mission, not just different
        // stages.
        for (var i = 0; i < 3; i++)
            Win(First);
        var list = guest.Ask<MissionListResponse>(new MissionListRequest { EventContentId = Fair });
        Assert.True(list.ProgressDBs!.Single(progress => progress.MissionUniqueId == stages).Complete);
        // Counted after the wins, which pay lanterns too, so the 20 below are the mission's alone.
        var lanterns = Has(Lanterns);
        guest.Ask<MissionRewardResponse>(new MissionRewardRequest { MissionUniqueId = stages, EventContentId = Fair });
        Assert.Equal(lanterns + 20, Has(Lanterns));
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new MissionRewardRequest { MissionUniqueId = stages, EventContentId = Fair }));
        // The one that stands there each day is taken by itself. It counts the visit, which the common list does.
        guest.Ask<MissionListResponse>(new MissionListRequest());
        var all = guest.Ask<MissionMultipleRewardResponse>(new MissionMultipleRewardRequest
        {
            MissionCategory = MissionCategory.All,
            EventContentId = Fair
        });
        // Taking all at once passes this mission by, though it can be had, as the next call shows.
        Assert.DoesNotContain(all.AddedHistoryDBs!, static history => history.MissionUniqueId == 8185003);
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 8185003, EventContentId = Fair }));
        // A day later the reward taken above is no longer in the list's history.
        guest.Now += TimeSpan.FromDays(1);
        Assert.DoesNotContain(guest.Ask<MissionListResponse>(new MissionListRequest { EventContentId = Fair }).MissionHistoryUniqueIds!,
            id => id == stages);
    }

    [Fact]
    public void On_its_map_each_turn_offers_one_of_three_and_trials_raise_the_sparks()
    {
        const long Map = 8181703;
        // Writes stages 8180103 to 8180803 as cleared, 100 apart, so that the map is open without
        // eight battles.
        guest.Do(static call => call.Change(Books.Event(Fair)).Histories.AddRange(Enumerable.Range(1, 8).Select(stage =>
            new CampaignStageHistoryDB { StageUniqueId = 8180003 + stage * 100, ClearTurnRecord = 1, FirstClearRewardReceive = call.Now })));
        guest.Do(static call => call.Ledger.Change(call.Ledger.Account).Level = 30);
        var walk = new FairWalk(guest, Fair, Map, team);
        walk.Enter().Deploy(1).Confirm();
        // Confirming the team already opens the first choice, so one trial is taken before the
        // first move.
        Assert.Equal(1, walk.Trials);
        // Counted before the map is played to its end, so the difference is what this win pays.
        var sparks = Has(Sparks);
        Assert.Equal((long)CampaignEndBattle.Win, walk.Play().Parameter);
        // Twenty percent of forty for each.
        Assert.InRange(walk.Trials, 1, 4);
        // Twenty percent of 40 is 8, so three trials make at least 64. The team's own bonus can
        // add to that.
        Assert.True(Has(Sparks) - sparks >= 40 + 8 * walk.Trials, $"{Has(Sparks) - sparks} sparks for {walk.Trials} trials");
        // The map is over and no choice is open, so a buff can no longer be picked.
        Assert.Equal(WebAPIErrorCode.CampaignStageDataInvalid, guest.Refusal(new EventContentSelectBuffRequest { SelectedBuffId = 81805 }));
    }

    /// <summary>Plays by the event's calls, and takes every trial.</summary>
    private sealed class FairWalk : MapWalk
    {
        private readonly Guest guest;
        private readonly long id;
        private readonly EchelonDB team;

        public FairWalk(Guest guest, long id, long stage, EchelonDB team)
        {
            (this.guest, this.id, this.team) = (guest, id, team);
            // Keeps the stage for the walker and for every request below, and is null when the
            // event data does not know the id.
            Stage = Look(() => DataManager.Need<EventContentData>().TryGetStageInfo(stage, out var found) ? found : null!);
        }

        /// <summary>
        /// Counted by Choose, once for each choice it makes.
        /// </summary>
        public int Trials { get; private set; }

        /// <summary>
        /// Holds the tables of the guest's own server for the length of one question.
        /// </summary>
        protected override T Look<T>(Func<T> ask)
        {
            using var tables = guest.Server.Tables.Use();
            return ask();
        }

        /// <summary>
        /// Every meeting is won by the same team in the same way, whichever units met. The heroes'
        /// HPRateAfter is set here, over whatever Fought wrote.
        /// </summary>
        protected override BattleSummary Meet(HexaUnit unit, HexaUnit enemy)
        {
            var summary = StageTests.Fought(Stage.UniqueId, team);
            foreach (var hero in summary.Group01Summary!.Heroes)
                hero.HPRateAfter = 9000;
            return summary;
        }

        /// <summary>
        /// The walker speaks in campaign requests. Each is sent as its event counterpart with this
        /// event and stage filled in, and the answer is put back into the campaign's shape. The
        /// answers to confirming, ending a turn and settling a battle go through Choose first,
        /// because a choice of buffs may be open in them. A request without a counterpart here
        /// throws.
        /// </summary>
        protected override T Ask<T>(RequestPacket request)
        {
            var stage = Stage.UniqueId;
            ResponsePacket answer = request switch
            {
                CampaignEnterMainStageRequest => new CampaignEnterMainStageResponse
                {
                    SaveDataDB = guest.Ask<EventContentEnterMainStageResponse>(new EventContentEnterMainStageRequest
                    {
                        EventContentId = id,
                        StageUniqueId = stage,
                    }).SaveDataDB,
                },
                CampaignDeployEchelonRequest deploy => new CampaignDeployEchelonResponse
                {
                    SaveDataDB = guest.Ask<EventContentDeployEchelonResponse>(new EventContentDeployEchelonRequest
                    {
                        EventContentId = id,
                        StageUniqueId = stage,
                        DeployedEchelons = deploy.DeployedEchelons,
                    }).SaveDataDB,
                },
                CampaignConfirmMainStageRequest => new CampaignConfirmMainStageResponse
                {
                    SaveDataDB = Choose(guest.Ask<EventContentConfirmMainStageResponse>(new EventContentConfirmMainStageRequest
                    {
                        EventContentId = id,
                        StageUniqueId = stage,
                    }).SaveDataDB),
                },
                CampaignMapMoveRequest move => Moved(guest.Ask<EventContentMapMoveResponse>(new EventContentMapMoveRequest
                {
                    EventContentId = id,
                    StageUniqueId = stage,
                    EchelonEntityId = move.EchelonEntityId,
                    DestPosition = move.DestPosition,
                })),
                CampaignEndTurnRequest => new CampaignEndTurnResponse
                {
                    SaveDataDB = Choose(guest.Ask<EventContentEndTurnResponse>(new EventContentEndTurnRequest
                    {
                        EventContentId = id,
                        StageUniqueId = stage,
                    }).SaveDataDB),
                },
                CampaignEnterTacticRequest enter => Entered(guest.Ask<EventContentEnterTacticResponse>(new EventContentEnterTacticRequest
                {
                    EventContentId = id,
                    StageUniqueId = stage,
                    EchelonIndex = enter.EchelonIndex,
                    EnemyIndex = enter.EnemyIndex,
                })),
                CampaignTacticResultRequest result => Settled(guest.Ask<EventContentTacticResultResponse>(new EventContentTacticResultRequest
                {
                    EventContentId = id,
                    Summary = result.Summary,
                })),
                _ => throw new NotSupportedException(request.GetType().Name),
            };
            // Holds as long as the caller asks for the answer that belongs to its request; another
            // type would fail in this cast.
            return (T)answer;
        }

        private static CampaignMapMoveResponse Moved(EventContentMapMoveResponse answer) =>
            new() { SaveDataDB = answer.SaveDataDB, StrategyObject = answer.StrategyObject };

        /// <summary>
        /// Only the success of the call matters here, so its content is dropped.
        /// </summary>
        private static CampaignEnterTacticResponse Entered(EventContentEnterTacticResponse _) => new();

        /// <summary>
        /// A battle can also leave a choice open, which has to be made before the walker goes on.
        /// </summary>
        private CampaignTacticResultResponse Settled(EventContentTacticResultResponse answer) =>
            new() { SaveDataDB = Choose(answer.SaveDataDB), StrategyObject = answer.StrategyObject };

        /// <summary>
        /// Answers an open choice before the walker sees the save, as the walker itself has no call
        /// for it.
        /// </summary>
        private EventContentMainStageSaveDB? Choose(EventContentMainStageSaveDB? save)
        {
            // No save, or one without an open choice, goes back as it came.
            if (save is not { IsBuffSelectPopupOpen: true })
                return save;
            // Takes the first entry of the offered group that is not a buff. The group comes from
            // the save, since each turn may offer another. An unknown group gives 0.
            var trial = Look(() => DataManager.Need<EventContentData>().TryGetBuffGroupData(id, Stage.UniqueId, save.CurrentAppearedBuffGroupId,
                out var group) ? group.BuffDatas.Find(static buff => !buff.IsBuff)!.BuffId : 0);
            guest.Ask<EventContentSelectBuffResponse>(new EventContentSelectBuffRequest { SelectedBuffId = trial });
            Trials++;
            // This is the save from before the choice, since the answer to the choice is not used.
            return save;
        }
    }

    [Fact]
    public void What_has_stayed_in_the_archive_can_be_drawn_turned_over_and_met_at_any_time()
    {
        const long Shrine = 809, Coins = 8091, Tea = 8092;
        // More than a year after the fair's run, to show that the archive does not follow the
        // calendar.
        guest.Now = new(2027, 6, 2, 12, 0, 0);
        // Exactly enough for one fortune draw and all four cards, as the empty purse further down
        // proves.
        guest.Give(ParcelType.Item, Coins, 110);
        var drawn = guest.Ask<EventContentFortuneGachaPurchaseResponse>(new EventContentFortuneGachaPurchaseRequest { EventContentId = Shrine });
        Assert.InRange(drawn.FortuneGachaShopUniqueId, 1, 6);
        var cards = guest.Ask<EventContentCardShopListResponse>(new EventContentCardShopListRequest { EventContentId = Shrine }).CardShopElementDBs!;
        // A card that has not been bought shows 0, so the list does not tell what lies under it.
        Assert.Equal([0L, 0, 0, 0], cards.Select(static card => card.CardShopElementId));
        // Refused while all four cards still lie unturned.
        Assert.Equal(WebAPIErrorCode.EventContentCardShopCannotShuffle,
            guest.Refusal(new EventContentCardShopShuffleRequest { EventContentId = Shrine }));
        // Each costs ten more than the one before it.
        for (var slot = 0; slot < 4; slot++)
            Assert.NotEqual(0, guest.Ask<EventContentCardShopPurchaseResponse>(new EventContentCardShopPurchaseRequest
            {
                EventContentId = Shrine,
                SlotNumber = slot,
            }).CardShopElementDB!.CardShopElementId);
        // Together with the draw the four rising prices have used up all 110 coins.
        Assert.Equal(0, Has(Coins));
        var meet = new EventContentScenarioGroupHistoryUpdateRequest
        {
            EventContentId = Shrine,
            ScenarioGroupUniqueId = 80921,
            ScenarioType = (long)ScenarioContentType.EventContentMeetup,
        };
        // The same request is refused without tea and accepted with it.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(meet));
        guest.Give(ParcelType.Item, Tea, 2);
        guest.Ask<EventContentScenarioGroupHistoryUpdateResponse>(meet);
        // The second meeting costs nothing: of two teas one is left.
        guest.Ask<EventContentScenarioGroupHistoryUpdateResponse>(meet);
        Assert.Equal(1, Has(Tea));
    }

    [Fact]
    public void Small_events_pay_for_wins_anywhere_up_to_their_limit()
    {
        // Another event runs on this day; the wins themselves are made in an ordinary campaign
        // stage.
        guest.Now = new(2026, 3, 25, 12, 0, 0);
        guest.Do(static call =>
        {
            // The constructor's history has no stars, so all three are set before the stage is
            // swept.
            var first = call.Change(Books.Stages).Histories.Find(static history => history.StageUniqueId == 1011101)!;
            first.Star1Flag = first.Star2Flag = first.Star3Flag = true;
        });
        var before = Has(8400);
        // The second number is the total so far: 30 runs bring 30, and 90 more would make 120 but
        // stop at the limit of 100.
        foreach (var (runs, umbrellas) in new[] { (30, 30), (90, 100) })
        {
            // Ten points for each run are given beforehand, 300 and then 900.
            guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, runs * 10);
            guest.Ask<ContentSweepResponse>(new ContentSweepRequest { Content = ContentType.CampaignExtraStage, StageId = 1011101, Count = runs });
            Assert.Equal(before + umbrellas, Has(8400));
        }
    }
    [Fact]
    public void The_fog_is_swept_on_days_on_which_it_was_fought()
    {
        const long Regatta = 827, Fog = 828, Stage = 82801, Whistles = 8273;
        guest.Now = new(2026, 3, 14, 12, 0, 0);
        guest.Give(ParcelType.Item, Whistles, 3);
        guest.Do(static call =>
        {
            // The fog is reached through the regatta: its book holds the change that names the fog
            // as the event now standing.
            call.Change(Books.Event(Regatta)).Change = new()
            {
                EventContentId = Fog,
                ChangeFlag = true,
                ChangeCount = 2,
                AccumulateChangeCount = 1,
                LastUpdateDate = call.Now,
            };
            // Cleared with three stars, but last played the day before, which is the one thing
            // that stands against the sweep.
            call.Change(Books.Event(Fog)).Histories.Add(new()
            {
                StageUniqueId = Stage,
                Star1Flag = true,
                Star2Flag = true,
                Star3Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = call.Now,
                LastPlay = call.Now.AddDays(-1),
            });
        });
        var sweep = new ContentSweepRequest
        {
            Content = ContentType.EventContentMainGroundStage,
            EventContentId = Fog,
            StageId = Stage,
            Count = 1
        };
        Assert.Equal(WebAPIErrorCode.ContentSweepNotOpened, guest.Refusal(sweep));
        // Only the day of the last battle changes, and the same request now goes through, so that
        // day decides.
        guest.Do(static call => call.Change(Books.Event(Fog)).Histories[0].LastPlay = call.Now);
        Assert.NotEmpty(guest.Ask<ContentSweepResponse>(sweep).ClearParcels!);
    }
}
