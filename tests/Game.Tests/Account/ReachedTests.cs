/*
 * Feeds made-up server answers into the player's progress objects and checks what they report: map
 * summaries, unlocked contents, missions, mails, messages, raid records. The constructor sets up
 * the engine world, constants and an account of level 2 for every test. Much of the state hangs on
 * the single ZorvAccount instance, which outlives a test and is therefore reset in Dispose. Where
 * tables matter, a test writes rows, loads them, initialises the progress object and then syncs,
 * in that order.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

/// <summary>What answers of the server make of the player's progress.</summary>
[Collection(World.Collection)]
public sealed class ReachedTests : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor body, so the engine world exists by the time
    /// Entry.Register is called. It is also disposed last.
    /// </summary>
    private readonly World world = new();
    private readonly TablesInMemory tables = new();

    public ReachedTests()
    {
        Entry.Register();
        tables.WithConstants();
        // Level 2 is the old level in the map summary and lies below the café's demand of 3; the
        // café record synced later carries the same account id 7.
        Account.AccountInfo.SyncAccountInfo(null, new AccountDB { ServerId = 7, Level = 2 });
    }

    private static ZorvAccount Account => ZorvAccount.Instance;

    public void Dispose()
    {
        // The account is a singleton, so whatever a test left in it would otherwise be seen by the
        // next one.
        Account.Initialize();
        Account.AccountInfo.AccountDB = null;
        tables.Dispose();
        world.Dispose();
    }

    /// <summary>
    /// Currency id 1 is gold and 3 is gems, so Told prints 500 gold as "1x500".
    /// </summary>
    private static ParcelInfo Gold(long amount) => new(ParcelType.Currency, 1, amount);

    private static ParcelInfo Gems(long amount) => new(ParcelType.Currency, 3, amount);

    private static string Told(IEnumerable<ParcelInfo> parcels) =>
        string.Join(" ", parcels.Select(parcel => $"{parcel.Key.Id}x{parcel.Amount}"));

    [Fact]
    public void A_won_map_tells_what_was_given_for_which_reason()
    {
        var campaign = new CampaignObject();
        var history = new CampaignStageHistoryDB
        {
            StageUniqueId = 5,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = new DateTime(2024, 1, 1)
        };
        var save = new CampaignMainStageSaveDB
        {
            StageUniqueId = 5,
            DisplayInfos =
            [
                new()
                {
                    // The display sequence holds everything given, special rewards included. The
                    // summary must take those out again: 50 gems less 30 for the first clear leave
                    // 20.
                    Type = HexaDisplayType.EndBattle, Parameter = (long)CampaignEndBattle.Win,
                    StageRewardInfo = new() { CampaignStageHistoryDB = history, FirstClearReward = [Gems(30)],
                        EventContentBonusReward = [Gold(100)],
                        ParcelResultDB = new() { AccountDB = new() { Level = 3 }, DisplaySequence = [Gold(500), Gems(50)] } },
                },
            ],
        };
        campaign.SyncMainStageSaveData(save, null, default, null, null);
        var summary = campaign.MainStageEndSummary!;
        Assert.Equal((true, true, 2, 3), (summary.IsWin, summary.IsFirstClear, summary.OldLevel, summary.NewLevel));
        // A campaign has no event bonus, so its 500 gold stays whole. The event object lists 100
        // as bonus and leaves 400 under Default.
        Assert.Equal(["FirstClear 3x30", "Default 1x500 3x20"], Rewards(campaign));
        var ofEvent = new EventContentObject();
        ofEvent.SyncMainStageSaveData(save, null, default, null, null);
        Assert.Equal(["FirstClear 3x30", "EventBonus 1x100", "Default 1x400 3x20"], Rewards(ofEvent));

        // Whether a clear is the first depends on what the object already knows, so the same save
        // gives another answer once the history is synced.
        campaign.SyncHistory(history, true);
        campaign.SyncMainStageSaveData(save, null, default, null, null);
        Assert.False(campaign.MainStageEndSummary!.IsFirstClear);
        // A save without an end of battle clears the old summary, so a finished map isn't
        // announced again.
        campaign.SyncMainStageSaveData(new() { DisplayInfos = [] }, null, default, null, null);
        Assert.Null(campaign.MainStageEndSummary);

        static IEnumerable<string> Rewards(StageProgress stages) =>
            stages.MainStageEndSummary!.Rewards.Select(static reward => $"{reward.Key} {Told(reward.Value)}");
    }

    [Fact]
    public void A_stage_plays_its_stars_only_when_they_have_changed()
    {
        var campaign = new CampaignObject();
        long After(bool isClear, bool second)
        {
            campaign.SyncHistory(new() { StageUniqueId = 5, Star1Flag = true, Star2Flag = second }, isClear);
            return campaign.LatestClearStageId;
        }

        // The calls build on each other and run from left to right. The first clear reports stage
        // 5, the same stars again report 0, and a new second star reports 5. The last call is no
        // clear and leaves the 5 standing.
        Assert.Equal([5, 0, 5, 5], [After(true, false), After(true, false), After(true, true), After(false, true)]);
    }

    [Fact]
    public void A_content_is_locked_until_its_demand_is_met_and_the_server_has_the_last_word()
    {
        static object Row(string content, long level, string[] screens, long cafeRank = 0) =>
            new
            {
                OpenConditionContentType = content,
                AccountLevel = level,
                CafeRank = cafeRank,
                OpenDayOfWeek = "All",
                CloseDayOfWeek = "All",
                LockUI = screens
            };
        // The account is at level 2, so the café (3) and raid (9) are locked while shop and arena
        // (0) are open. The invitation asks for a café rank instead of a level.
        tables.With("OpenCondition", Row("Cafe", 3, ["UICafe"]), Row("Shop", 0, ["UIShop"]), Row("Raid", 9, ["UILobby"]),
            Row("Arena", 0, ["UILobby"]), Row("Cafe_Invite", 0, ["UICafeInvite"], 2));
        tables.Load<ConstData>();
        tables.Load<OpenConditionData>();
        var conditions = Account.OpenCondition;
        conditions.Initialize();
        Assert.Equal((false, true), (conditions.IsUIOpen("UICafe"), conditions.IsUIOpen("UIShop")));
        Assert.Equal("OPEN_CONDITION_NOTICE_001", conditions.GetLockMessage("UICafe"));
        // Two contents share it: only a caller that says which one he means is kept out.
        Assert.Equal((true, false, true),
            (conditions.IsUIOpen("UILobby"), conditions.IsUIOpen("UILobby", OpenConditionContent.Raid),
                conditions.IsUIOpen("UILobby", OpenConditionContent.Arena)));

        Account.AccountInfo.SyncAccountInfo(null, new AccountDB { ServerId = 7, Level = 3 });
        // IsUIOpen checks the demand at the moment of the call and sees level 3 at once.
        // IsAvailable answers from a stored state that changes only after Refresh, so code relying
        // on it must refresh after a level up.
        Assert.Equal((true, false), (conditions.IsUIOpen("UICafe"), conditions.IsAvailable(OpenConditionContent.Cafe)));
        conditions.Refresh();
        Assert.True(conditions.IsAvailable(OpenConditionContent.Cafe));

        Assert.False(conditions.IsUIOpen("UICafeInvite"));
        // The new café rank opens the screen without a Refresh, again because IsUIOpen looks at
        // the current progress.
        Account.CafeInfo.SyncCafeInfo(new() { AccountId = 7, CafeRank = 2 }, true);
        Assert.True(conditions.IsUIOpen("UICafeInvite"));

        // The shop's own demand is met, yet a lock sent by the server wins over it until
        // Initialize forgets it.
        conditions.Sync(new() { [OpenConditionContent.Shop] = OpenConditionLockReason.Level });
        Assert.False(conditions.IsUIOpen("UIShop"));
        conditions.Initialize();
        Assert.True(conditions.IsUIOpen("UIShop"));
    }

    /// <summary>One kind of record, read in many ways.</summary>
    [Theory]
    [InlineData("Reset_DailyLogin", 1, 0, new long[] { 0, 9 }, 0, "all or nothing")]
    [InlineData("Reset_AccountLevelUp", 10, 0, new long[] { 0, 4, 1, 7 }, 4, "the first number")]
    [InlineData("Reset_GetSpecificItemCount", 10, 0, new long[] { 1, 4, 2, 3 }, 7, "the sum")]
    [InlineData("Reset_GetSpecificItemCount", 5, 0, new long[] { 1, 4, 2, 3 }, 5, "never above the goal")]
    [InlineData("Reset_ClearSpecificScenario", 3, 0, new long[] { 1, 4, 2, 3 }, 2, "how many kinds")]
    [InlineData("Reset_CharacterAtSpecificLevelCount", 3, 4, new long[] { 1, 4, 2, 3 }, 1, "how many have reached the level")]
    [InlineData("Reset_ClearRaidTimeLimitFromSecond", 60, 0, new long[] { 1, 61 }, 0, "too slow")]
    public void A_mission_counts_what_it_asks_for(string type, long goal, long level, long[] values, long count, string why)
    {
        // Values are pairs of key and number, so 1, 4, 2, 3 means 4 under key 1 and 3 under key 2.
        // Their sum is 7, cut to 5 when the goal is 5; their kinds are 2; and with a level of 4
        // just the first has reached it. For a time limit the goal is an upper bound: 61 seconds
        // against 60 count as 0.
        tables.With("Mission", new
        {
            Id = 1L,
            Category = "Achievement",
            CompleteConditionType = type,
            CompleteConditionCount = goal,
            CompleteConditionParameter = new[] { level },
            ViewFlag = true
        });
        tables.Load<ConstData>();
        tables.Load<EventContentData>();
        tables.Load<MiniGameData>();
        tables.Load<MissionData>().DataPreprocessing();
        // Initialize follows the loading and preprocessing of the mission table, and the progress
        // is synced last, onto missions that are already known.
        Account.Mission.Initialize();
        // Attributes can't hold a dictionary, so the pairs arrive as a flat array. It needs an
        // even length and no repeated key, or this line throws.
        Account.Mission.SyncProgressMissions(
            [new() { MissionUniqueId = 1, ProgressParameters = values.Chunk(2).ToDictionary(pair => pair[0], pair => pair[1]) }], false,
            false);
        Assert.True(count == Account.Mission.Find(1)!.CurrentCount, $"{Account.Mission.Find(1)!.CurrentCount}: {why}");
    }

    [Fact]
    public void Mails_are_paged_by_the_last_one_and_leave_when_received()
    {
        var box = new MailBoxObject();
        box.Initialize(false);
        // The 5 is the server's total, which may be larger than the number of mails loaded so far.
        box.HandleMailListResponse([new() { ServerId = 1, SendDate = new(2024, 1, 1) }, new() { ServerId = 2, SendDate = new(2024, 1, 2) }],
            false, 5);
        // The second page repeats mail 2. It must neither appear twice nor push out mail 1, and
        // the newest mail comes first.
        box.HandleMailListResponse([new() { ServerId = 2, SendDate = new(2024, 1, 2) }], false, 5);
        Assert.Equal([2, 1], box.GetMails(false).Select(mail => mail.ServerId));
        // Mail 99 isn't in the box and is passed over, so the total drops by one, from 5 to 4, and
        // not by two.
        box.HandleMailRewardResponse([2, 99]);
        Assert.Equal((1L, 4L), (box.GetMails(false).Single().ServerId, box.Count));
    }

    [Fact]
    public void A_student_writes_on_when_she_was_answered()
    {
        static object Message(long id, long group, long next, string condition = "None", long value = 0) =>
            new
            {
                Id = id,
                CharacterId = 7L,
                MessageGroupId = group,
                NextGroupId = next,
                MessageCondition = condition,
                ConditionValue = value
            };
        // Group 10 leads to 20, where answer 21 goes on to 30 and answer 22 to 40. Group 50
        // follows 40 but waits for a favor rank of 5, which the student with rank 1 hasn't
        // reached.
        tables.With("Character", new { Id = 7L, ProductionStep = "Release" })
            .With("AcademyMessanger", Message(1, 10, 20), Message(2, 10, 20), Message(21, 20, 30, "Answer"), Message(22, 20, 40, "Answer"),
                Message(31, 30, 0), Message(41, 40, 50), Message(51, 50, 0, "FavorRankUp", 5));
        GameTables.LoadAll();
        // The student has to be in the inventory before the sync, as no outlines are sent and her
        // first messages are found through her. ServerId 1 is the id used in later calls, UniqueId
        // 7 the one in the tables.
        Account.CharacterInventory.Add(new CharacterDB { ServerId = 1, UniqueId = 7, FavorRank = 1 });
        var messages = Account.ChirrupInfo;
        messages.SyncChirrupOutlines(null, []);
        Assert.Equal("10:2", Written());
        // Choosing 22 opens group 40 with one new message and leaves out 30. The groups before it
        // count as read, and the chain stops ahead of 50.
        messages.SyncChirrupChoices(1, new() { CharacterDBId = 1, LatestMessageGroupId = 20 },
            [new() { MessageGroupId = 20, ChosenMessageId = 22 }], false);
        Assert.Equal("10:0 20:0 40:1", Written());
        Assert.Equal(1, messages.TotalOutlineCount);

        string Written() => string.Join(' ',
            messages.TryGetHistories(1, out var histories) ? histories.Select(group => $"{group.MessageGroupId}:{group.NewMessageCount}")
                : []);
    }

    [Fact]
    public void A_raid_tells_a_new_record_and_the_rank_from_before()
    {
        var raid = new RaidObject();
        raid.SyncLobby(new RaidLobbyResponse { RaidLobbyInfoDB = new() { BestRankingPoint = 100, Ranking = 9 } });
        // The first number is the best score, the second that of this fight. 150 beats the lobby's
        // 100 by 50, so a record is announced in place of the result popup.
        raid.SyncVictory(150, 150);
        Assert.Equal((true, false, 50, 9),
            (raid.ArrivalNewBestRanking, raid.NeedResultPopup, raid.ResultRankingBreakPoint, raid.OldRanking));
        // No record this time, so the popup is needed and shows the 80 points of the fight itself.
        raid.SyncVictory(100, 80);
        Assert.Equal((false, true, 0, 80),
            (raid.ArrivalNewBestRanking, raid.NeedResultPopup, raid.ResultRankingBreakPoint, raid.ResultPopupRankingPoint));
        // 120 counts as a record because it is measured against the 100 told last, not the earlier
        // 150. The old rank 9 is kept aside before 5 replaces it.
        raid.SyncGiveUp(new RaidGiveUpResponse { RaidGiveUpDB = new() { BestRankingPoint = 120, RankingPoint = 120, Ranking = 5 } });
        Assert.Equal((true, 9, 5), (raid.ArrivalNewBestRanking, raid.OldRanking, raid.RaidLobbyInfo!.Ranking));
    }

    [Fact]
    public void The_same_player_finds_the_campaign_where_it_was()
    {
        Account.Enter(1);
        Account.CampaignInfo.SyncHistory(new() { StageUniqueId = 5 }, true);
        Account.ScenarioHistory.Sync(new ScenarioHistoryDB { ScenarioUniqueId = 8 });
        // Entering again with the same id finds the campaign's stage history intact, while the
        // scenario history is gone and has to be synced anew.
        Account.Initialize();
        Account.Enter(1);
        Assert.Equal((1, false), (Account.CampaignInfo.StageHistoryDBs.Count, Account.ScenarioHistory.Cleared(8)));
    }
}
