/*
 * Plays stages of several kinds (campaign, daily and school dungeons, and rooms against the clock)
 * against the server through a Guest. The common path is to enter a stage, build a battle summary
 * by hand with Fought, tell it to the server, and then check the answer, the purse or the error
 * code. Enter, Tell and Win wrap that path for the campaign, while the dungeon tests send their
 * own requests. An entry has to come before its result, because a result without one is refused.
 * Tests also move guest.Now to grow points back, turn the day or let an entry lapse.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Stages that are a single battle: entered, told, swept. The battles themselves are only told here.</summary>
public sealed class StageTests : IDisposable
{
    /// <summary>
    /// WinChapter counts upwards from First, so the six stages of the chapter have to be First to
    /// First + 5.
    /// </summary>
    private const long First = 1011101, Second = 1011102, Hard = 1011201, Chase = 33001;

    /// <summary>
    /// The test framework makes a new instance for each test, so tests share no guest and can run
    /// in whatever order.
    /// </summary>
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Read anew from the purse at each use, so a test that wants a difference has to copy the
    /// value to a local before it acts.
    /// </summary>
    private long Points => guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint];

    private long Gems => guest.Purse.CurrencyDict[CurrencyTypes.GemBonus];

    /// <summary>
    /// Asks the server for the list on each call. First throws when the guest has no team of that
    /// type, so a dungeon team has to be saved before it can be found here.
    /// </summary>
    private EchelonDB Team(EchelonType type = EchelonType.Adventure) =>
        guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!.First(team => team.EchelonType == type);

    /// <summary>
    /// Builds the report a client would send after a battle. Server ids come from the team, while
    /// the unique ids are just counted up from 10001 by place. The defaults describe a clean win:
    /// 1500 frames and nobody fallen. The raid tests use it too and add their boss results to it.
    /// </summary>
    internal static BattleSummary Fought(long stage, EchelonDB team, bool isWon = true, int frames = 1500, int fallen = 0)
    {
        var heroes = team.BattleCharacterServerIds;
        var summary = new BattleSummary
        {
            StageId = stage,
            Winner = isWon ? GroupTag.Group01 : GroupTag.Group02,
            EndFrame = frames,
            Group01Summary = new GroupSummary(1),
            Group02Summary = new GroupSummary(2)
        };
        // The first fallen heroes die at frame 10 and the rest keep -1, which stands for still
        // alive. With four heroes and fallen: 1, the dead frames are 10, -1, -1, -1.
        for (var i = 0; i < heroes.Count; i++)
            summary.Group01Summary.Heroes.Add(new HeroSummary(new EntityId(BattleEntityType.Character, i + 1), 10001 + i, heroes[i],
                HeroSummaryDetailFlag.Default)
            { DeadFrame = i < fallen ? 10 : -1 });
        return summary;
    }

    private CampaignEnterSubStageResponse Enter(long stage) =>
        guest.Ask<CampaignEnterSubStageResponse>(new CampaignEnterSubStageRequest
        {
            StageUniqueId = stage,
            LastEnterStageEchelonNumber = 1
        });

    /// <summary>
    /// The request names no stage of its own; the server learns it from the summary's StageId and
    /// has to match it with the entry.
    /// </summary>
    private CampaignSubStageResultResponse Tell(BattleSummary summary) =>
        guest.Ask<CampaignSubStageResultResponse>(new CampaignSubStageResultRequest { Summary = summary });

    /// <summary>
    /// Enters first because the server takes a result just for the battle that was entered. A value
    /// above zero for fallen still wins but costs the third star, which is how tests get an
    /// imperfect clear.
    /// </summary>
    private CampaignSubStageResultResponse Win(long stage, int fallen = 0)
    {
        Enter(stage);
        return Tell(Fought(stage, Team(), fallen: fallen));
    }

    [Fact]
    public void A_victory_gives_stars_rewards_and_experience_and_counts_once()
    {
        var points = Points;
        // Exp starts over when a student gains a level, so the level is weighed with 1000 to keep
        // the sum rising. A student going from level 1 with 900 to level 2 with 0 moves from 1900
        // to 2000.
        var experience = guest.Students.Sum(student => student.Exp + student.Level * 1000);
        Enter(First);
        // Entering takes the whole fee of 10 at once, before the battle is told.
        Assert.Equal(points - 10, Points);
        var battle = Fought(First, Team(), fallen: 1);
        var answer = Tell(battle);
        // One of the four has fallen, so the win and the second star hold and the third is missed.
        Assert.Equal((true, true, false),
            (answer.CampaignStageHistoryDB!.Star1Flag, answer.CampaignStageHistoryDB.Star2Flag, answer.CampaignStageHistoryDB.Star3Flag));
        Assert.Equal(30, Assert.Single(answer.FirstClearReward!).Amount);
        Assert.Equal(10, answer.ParcelResultDB!.BaseAccountExp);
        Assert.Equal(4, answer.LevelUpCharacterDBs!.Count);
        // The first telling used up the entry, so the very same summary is refused and can't pay
        // twice.
        Assert.Equal(WebAPIErrorCode.CampaignStageInvalidSaveData, guest.Refusal(new CampaignSubStageResultRequest { Summary = battle }));

        // The third star comes with its reward, the first clear doesn't come again.
        var gems = Gems;
        answer = Win(First);
        Assert.Equal(3, answer.CampaignStageHistoryDB!.BestStarRecord);
        // The 20 gems belong to the newly won third star alone, as FirstClearReward is null this
        // time.
        Assert.Equal((null, gems + 20), (answer.FirstClearReward, Gems));
        // Stars add up over the stages.
        var told = Win(Second).MissionProgressDBs!.Single(static mission => mission.MissionUniqueId == 3031);
        // The best record of each stage counts, not each victory: 3 for First and 3 for Second
        // make 6. Adding up all three victories would have given 2 + 3 + 3 = 8.
        Assert.Equal(6, told.ProgressParameters[0]);
        // No student rises above the account, which is at level 2 now.
        Assert.True(guest.Students.Sum(student => student.Exp + student.Level * 1000) > experience);
    }

    [Fact]
    public void A_lost_battle_returns_most_of_the_fee_and_leaves_no_trace()
    {
        var points = Points;
        Enter(First);
        var answer = Tell(Fought(First, Team(), isWon: false, fallen: 4));
        // Of the fee of 10, a defeat gives 9 back, so the purse ends 1 below where it began. The
        // history is null because a defeat writes none, and the stage list stays empty for the
        // same reason.
        Assert.Equal((null, points - 1), (answer.CampaignStageHistoryDB, Points));
        Assert.Empty(guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!);
        // The day's mission counts what was spent, not what came back.
        Assert.Equal(1, guest.Ask<MissionListResponse>(new MissionListRequest()).ProgressDBs!.Single(static one => one.MissionUniqueId == 1004)
            .ProgressParameters[0]);
    }

    [Fact]
    public void Only_the_battle_that_was_entered_is_believed()
    {
        var team = Team();
        Assert.Equal(WebAPIErrorCode.CampaignStageInvalidSaveData,
            guest.Refusal(new CampaignSubStageResultRequest { Summary = Fought(First, team) }));
        // Second opens after First has been won, and this guest hasn't won anything yet.
        Assert.Equal(WebAPIErrorCode.CampaignStageNotOpen,
            guest.Refusal(new CampaignEnterSubStageRequest { StageUniqueId = Second, LastEnterStageEchelonNumber = 1 }));
        // One entry serves for all the lies below. None of them may use it up, since the honest
        // battle further down is told on the same entry and has to be accepted.
        Enter(First);
        // One team with its first slot emptied and one with a foreign server id in it, so that
        // neither matches the team that went in.
        var three = new EchelonDB(team);
        three.MainSlotServerIds[0] = 0;
        var aliens = new EchelonDB(team);
        aliens.MainSlotServerIds[0] = 9999;
        // In turn: another stage, a missing fighter, a foreign one, a battle of no length, one far
        // too long, a win with all four dead since frame 10 of 1500, and no summary at all. The
        // check asks for some refusal and doesn't pin the code.
        foreach (var lie in new[] { Fought(Second, team), Fought(First, three), Fought(First, aliens), Fought(First, team, frames: 0),
            Fought(First, team, frames: 100_000), Fought(First, team, fallen: 4), null })
            Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new CampaignSubStageResultRequest { Summary = lie }));
        // A student that stayed at home learns nothing there.
        guest.Give(ParcelType.Character, 10010, 1);
        // Students can't rise above the account, so its level is lifted well out of the way.
        // Otherwise a student without experience might merely have been held back by that limit.
        guest.Do(static call => call.Ledger.Change(call.Ledger.Account).Level = 20);
        var (battle, idle) = (Fought(First, team), guest.Student(10010));
        // Slips a student the guest owns, but who isn't in the team, among the supporters. The
        // summary is still accepted; what matters is that 10010 stays at level 1 with no
        // experience.
        battle.Group01Summary!.Supporters.Add(new HeroSummary(new EntityId(BattleEntityType.Character, 9), idle.UniqueId, idle.ServerId,
            HeroSummaryDetailFlag.Default));
        Assert.NotNull(Tell(battle).CampaignStageHistoryDB);
        Assert.Equal((1, 0L), (guest.Student(10010).Level, guest.Student(10010).Exp));
        // Shows that the battle did give experience, without which the check on the idle student
        // would prove nothing.
        Assert.True(guest.Student(10001) is { Level: > 1 } or { Exp: > 0 });
    }

    [Fact]
    public void The_last_fighter_may_fall_with_the_last_enemy()
    {
        Enter(First);
        // All four die at frame 10 and the battle ends at frame 11, so the win is believed. The
        // same four deaths with an end at frame 1500 are refused as a lie in the test above.
        Assert.True(Tell(Fought(First, Team(), frames: 11, fallen: 4)).CampaignStageHistoryDB!.Star1Flag);
    }

    [Fact]
    public void An_entry_goes_on_after_a_new_login_or_is_given_up()
    {
        var points = Points;
        Enter(First);
        guest.LogIn();
        var save = guest.Ask<ContentSaveGetResponse>(new ContentSaveGetRequest());
        // A single-battle campaign stage is kept as CampaignExtraStage. The sweeps below have to
        // name the same content type.
        Assert.Equal((true, First, ContentType.CampaignExtraStage),
            (save.HasValidData, save.ContentSaveDB!.StageUniqueId, save.ContentSaveDB.ContentType));
        Enter(First);
        // Entering the stage that is already open goes on with the old entry, so the fee of 10 is
        // taken once and not twice.
        Assert.Equal(points - 10, Points);
        guest.Ask<ContentSaveDiscardResponse>(new ContentSaveDiscardRequest
        {
            ContentType = save.ContentSaveDB.ContentType,
            StageUniqueId = First
        });
        // Giving up is settled like a defeat: 9 of the 10 points come back and the save is gone.
        Assert.Equal((false, points - 1), (guest.Ask<ContentSaveGetResponse>(new ContentSaveGetRequest()).HasValidData, Points));

        Enter(First);
        // The new entry leaves the guest at points - 11. Eight hours are enough for it to lapse,
        // after which neither the save nor a result for it is valid.
        guest.Now += TimeSpan.FromHours(8);
        Assert.False(guest.Ask<ContentSaveGetResponse>(new ContentSaveGetRequest()).HasValidData);
        Assert.Equal(WebAPIErrorCode.CampaignStageInvalidSaveData,
            guest.Refusal(new CampaignSubStageResultRequest { Summary = Fought(First, Team()) }));
        // By now the points have grown back, and the fee comes on top.
        guest.LogIn();
        // Growth has brought the purse from points - 11 back to points, and the 9 returned for the
        // lapsed entry are added after that. Had they been added first, growth would have
        // swallowed them and the sum would be points.
        Assert.Equal(points + 9, Points);
    }

    [Fact]
    public void A_sweep_asks_for_all_stars_and_pays_for_each_run()
    {
        var request = new ContentSweepRequest { Content = ContentType.CampaignExtraStage, StageId = First, Count = 2 };
        // Two stars are not enough for a sweep, so the same request is refused here and accepted
        // after the clean win that follows.
        Win(First, fallen: 1);
        Assert.Equal(WebAPIErrorCode.ContentSweepNotOpened, guest.Refusal(request));
        Win(First);
        // The next level, which would fill up her points, must not come with the sweep.
        guest.Give(ParcelType.AccountExp, 1, 15);
        // Taken after the experience is given, because a level gained there fills up the points.
        // The two wins above are the 2 plays already counted today.
        var (points, gold, played) = (Points, guest.Purse.CurrencyDict[CurrencyTypes.Gold], 2);
        var answer = guest.Ask<ContentSweepResponse>(request);
        // Each run counts as a play and gives 10 account experience, so two runs make 20 and bring
        // today's plays from 2 to 4.
        Assert.Equal((2, 20, played + 2),
            (answer.ClearParcels!.Count, answer.ParcelResult!.BaseAccountExp, answer.CampaignStageHistoryDB!.TodayPlayCount));
        Assert.All(answer.ClearParcels,
            run => Assert.Contains(run, parcel => parcel.Key == new ParcelKeyPair(ParcelType.Currency, 1) && parcel.Amount == 500));
        // Two runs cost 2 x 10 points and bring 2 x 500 gold.
        Assert.Equal((points - 20, gold + 1000), (Points, guest.Purse.CurrencyDict[CurrencyTypes.Gold]));
        // Nothing, less than nothing, more than the purse can pay, and a count whose price
        // overflows: 10 times long.MaxValue wraps round to -10 in unchecked arithmetic, which
        // would look affordable.
        foreach (var count in new[] { 0, -1, 1000, long.MaxValue })
            Assert.NotEqual(WebAPIErrorCode.None,
                guest.Refusal(new ContentSweepRequest { Content = ContentType.CampaignExtraStage, StageId = First, Count = count }));
        Assert.Equal(points - 20, Points);
    }

    /// <summary>
    /// Wins all six stages of the chapter with full stars where Win is used. The order matters,
    /// since a stage opens after the one before it.
    /// </summary>
    private void WinChapter()
    {
        foreach (var stage in Enumerable.Range(0, 6).Select(i => First + i))
        {
            // Gives the action points time to grow back between the fees.
            guest.Now += TimeSpan.FromHours(2);
            // The fifth is a map.
            if (stage == First + 4)
                new GuestWalk(guest, stage).Enter().Deploy(1).Confirm().Play();
            else
                Win(stage);
        }
    }

    /// <summary>Two players with the same luck: one fights ten times and the other sweeps.</summary>
    [Fact]
    public void Ten_runs_bring_what_ten_victories_would_have_brought()
    {
        // Both bags start from the same seed, so they match just when a sweep draws its random
        // numbers in the same order as single victories do.
        var (fought, swept) = (Bag(static player => { for (var i = 0; i < 10; i++) player.Win(First); }),
            Bag(static player => player.guest.Ask<ContentSweepResponse>(new ContentSweepRequest
            {
                Content = ContentType.CampaignExtraStage,
                StageId = First,
                Count = 10
            })));
        Assert.Equal(fought, swept);

        // Plays on a guest of its own and writes out what that guest owns at the end. Currencies,
        // items and equipment are compared in the order they are listed; levels and experience are
        // left out.
        static string Bag(Action<StageTests> play)
        {
            using var player = new StageTests();
            // Eleven battles at 10 points each cost 110, so 200 more points keep the fee from
            // stopping either player.
            player.guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 200);
            // Won before the seed is set: it earns the three stars a sweep needs and takes the
            // rewards that come once, so the seeded part holds ten plain runs.
            player.Win(First);
            player.guest.Server.Random = new PseudoRandom(5);
            play(player);
            return string.Join(' ', player.guest.Purse.CurrencyDict.Select(static money => $"{money.Key}:{money.Value}")) + " | "
                + string.Join(' ', player.guest.Items.Select(static item => $"{item.UniqueId}:{item.StackCount}"))
                + " | " + string.Join(' ', player.guest.Equipment.Select(static piece => $"{piece.UniqueId}:{piece.StackCount}"));
        }
    }

    [Fact]
    public void A_chapter_opens_its_hard_stages_and_gives_once_for_its_stars()
    {
        var request = new CampaignChapterClearRewardRequest { CampaignChapterUniqueId = 101, StageDifficulty = StageDifficulty.Normal };
        Assert.Equal(WebAPIErrorCode.CampaignChapterRewardConditionNotSatisfied, guest.Refusal(request));
        WinChapter();
        // The fifth in few turns, which is asked of players that have gathered stars.
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 3031 }));
        // Refusal really sends the request, so None means that the reward has been taken and not
        // merely that it could be.
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 4001 }));
        // What is played once can't be entered again.
        Assert.Equal(WebAPIErrorCode.CampaignStagePlayLimit,
            guest.Refusal(new CampaignEnterSubStageRequest { StageUniqueId = First + 5, LastEnterStageEchelonNumber = 1 }));
        // Read after the mission rewards, so that the difference below holds the chapter's 100
        // gems and nothing else.
        var gems = Gems;
        Assert.Equal(101, guest.Ask<CampaignChapterClearRewardResponse>(request).CampaignChapterClearRewardHistoryDB!.ChapterUniqueId);
        Assert.Equal(gems + 100, Gems);
        Assert.Equal(WebAPIErrorCode.CampaignStageChapterRewardAlreadyReceived,
            guest.Refusal(new CampaignChapterClearRewardRequest
            {
                CampaignChapterUniqueId = 101,
                StageDifficulty = StageDifficulty.Normal
            }));

        // Three hard plays a day; three more are sold, once.
        guest.Now += TimeSpan.FromDays(1);
        var buy = new CampaignPurchasePlayCountHardStageRequest { StageUniqueId = Hard };
        // Uses up the day's three plays, so that the next entry is refused for its count and a
        // purchase has a reason.
        for (var i = 0; i < 3; i++)
            Win(Hard);
        var enter = new CampaignEnterSubStageRequest { StageUniqueId = Hard, LastEnterStageEchelonNumber = 1 };
        Assert.Equal(WebAPIErrorCode.CampaignStagePlayLimit, guest.Refusal(enter));
        Assert.Equal(1, guest.Ask<CampaignPurchasePlayCountHardStageResponse>(buy).CampaignStageHistoryDB!.TodayPurchasePlayCountHardStage);
        Assert.Equal(WebAPIErrorCode.CampaignStagePlayLimit,
            guest.Refusal(new CampaignPurchasePlayCountHardStageRequest { StageUniqueId = Hard }));
        guest.Now += TimeSpan.FromHours(10);
        for (var i = 0; i < 3; i++)
            Win(Hard);
        Assert.Equal(WebAPIErrorCode.CampaignStagePlayLimit,
            guest.Refusal(new CampaignEnterSubStageRequest { StageUniqueId = Hard, LastEnterStageEchelonNumber = 1 }));
        // Date drops the time of day, so this is 04:00 on the next calendar date, the hour at
        // which the game's day turns. The plays are counted afresh from there.
        guest.Now = guest.Now.Date.AddDays(1).AddHours(4);
        Win(Hard);
    }

    /// <summary>
    /// Saves a team through the server and returns the server's version of it, which can hold more
    /// than was sent. Empty places are given as 0.
    /// </summary>
    private EchelonDB Save(EchelonType type, int number, params long[] students)
    {
        var team = new EchelonDB { EchelonType = type, EchelonNumber = number };
        team.MainSlotServerIds.AddRange(students);
        return guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = team }).EchelonDB!;
    }

    [Fact]
    public void Teams_hold_each_student_once()
    {
        var team = Team();
        var first = team.BattleCharacterServerIds[0];
        var second = new EchelonDB { EchelonType = EchelonType.Adventure, EchelonNumber = 2 };
        second.MainSlotServerIds.AddRange([first, 0, 0, 0]);
        // The student already stands in the first adventure team. The rule holds within one type,
        // as the chaser team saved below takes the same student without complaint.
        Assert.Equal(WebAPIErrorCode.EchelonAssignCharacterOnOtherEchelon, guest.Refusal(new EchelonSaveRequest { EchelonDB = second }));
        second.MainSlotServerIds[0] = 123456;
        Assert.Equal(WebAPIErrorCode.EchelonTypeNotAcceptable, guest.Refusal(new EchelonSaveRequest { EchelonDB = second }));

        // Of these there is one.
        foreach (var type in new[] { EchelonType.ArenaAttack, EchelonType.WeekDungeonChaserA, EchelonType.SchoolDungeonA })
        {
            var hidden = new EchelonDB { EchelonType = type, EchelonNumber = 2 };
            hidden.MainSlotServerIds.AddRange([first, 0, 0, 0]);
            // These types have a single team, so number 2 is refused although the student in it
            // could be used.
            Assert.Equal(WebAPIErrorCode.EchelonNotFound, guest.Refusal(new EchelonSaveRequest { EchelonDB = hidden }));
        }

        var saved = Save(EchelonType.WeekDungeonChaserA, 1, first, 0, 0, 0);
        // Save set neither a leader nor support slots. The server made the first student the
        // leader and added two empty support slots.
        Assert.Equal((first, 4, 2), (saved.LeaderServerId, saved.MainSlotServerIds.Count, saved.SupportSlotServerIds.Count));
        // Beside the first teams of missions and of stories.
        Assert.Equal(3, guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!.Count);

        var groups = guest.Ask<EchelonPresetListResponse>(new EchelonPresetListRequest()).PresetGroupDBs!;
        Assert.Equal((4, 10), (groups.Length, groups[3].PresetDBs!.Count));
        // Group 1 and place 2, both counted from 0, so it is read back at [1][2]. There are four
        // groups, which is why group 9 is refused below.
        var preset = new EchelonPresetDB(1, 2, [10001, 0, 0, 0], [0, 0], 10001, null) { Label = "Rain" };
        guest.Ask<EchelonPresetSaveResponse>(new EchelonPresetSaveRequest { PresetDB = preset });
        Assert.Equal("Rain", guest.Ask<EchelonPresetListResponse>(new EchelonPresetListRequest()).PresetGroupDBs![1][2]!.Label);
        Assert.Equal(WebAPIErrorCode.EchelonPresetInvalidSave,
            guest.Refusal(new EchelonPresetSaveRequest { PresetDB = new EchelonPresetDB(9, 2) }));
    }

    [Fact]
    public void A_daily_dungeon_opens_on_its_days_and_is_swept_when_mastered()
    {
        var team = Save(EchelonType.WeekDungeonChaserA, 1, [.. Team().MainSlotServerIds]);
        var enter = new WeekDungeonEnterBattleRequest { StageUniqueId = Chase, EchelonIndex = 1 };
        // A Wednesday; the day ends at 04:00.
        Assert.Equal(WebAPIErrorCode.WeekDungeonNotOpenToday, guest.Refusal(enter));
        // By the calendar it is Thursday, but one minute before 04:00 the game's day is still
        // Wednesday and the dungeon stays shut.
        guest.Now = new DateTime(2026, 3, 5, 3, 59, 0);
        Assert.Equal(WebAPIErrorCode.WeekDungeonNotOpenToday,
            guest.Refusal(new WeekDungeonEnterBattleRequest { StageUniqueId = Chase, EchelonIndex = 1 }));
        guest.Now = new DateTime(2026, 3, 5, 4, 0, 0);
        Assert.NotEqual(0, guest.Ask<WeekDungeonEnterBattleResponse>(new WeekDungeonEnterBattleRequest
        {
            StageUniqueId = Chase,
            EchelonIndex = 1
        }).Seed);
        var answer = guest.Ask<WeekDungeonBattleResultResponse>(new WeekDungeonBattleResultRequest
        {
            StageUniqueId = Chase,
            Summary = Fought(Chase, team)
        });
        // Fought tells a clean win, so all three goals are met at once, and that is what lets the
        // sweep below go through.
        Assert.Equal(3, answer.WeekDungeonStageHistoryDB!.StarGoalRecord!.Count);
        Assert.NotEmpty(answer.ParcelResultDB!.DisplaySequence!);
        var sweep = guest.Ask<ContentSweepResponse>(new ContentSweepRequest
        {
            Content = ContentType.WeekDungeon,
            StageId = Chase,
            Count = 1
        });
        Assert.Single(sweep.ClearParcels!);
    }

    [Fact]
    public void A_schools_battle_may_be_paused_for_half_an_hour()
    {
        const long School = 35101;
        var team = Save(EchelonType.SchoolDungeonB, 1, [.. Team().MainSlotServerIds]);
        guest.Ask<SchoolDungeonEnterBattleResponse>(new SchoolDungeonEnterBattleRequest { StageUniqueId = School });
        // Far more time passes on the clock than the 1500 frames of the summary, and the result
        // still has to be taken.
        guest.Now += TimeSpan.FromMinutes(30);
        Assert.NotNull(guest.Ask<SchoolDungeonBattleResultResponse>(new SchoolDungeonBattleResultRequest
        {
            StageUniqueId = School,
            Summary = Fought(School, team)
        }).SchoolDungeonStageHistoryDB);
    }

    [Fact]
    public void A_sweep_finds_all_gifts_that_are_hidden()
    {
        const long Hunt = 34101;
        guest.Now = new DateTime(2026, 3, 7, 12, 0, 0);
        // Writes the history straight into the server's books instead of fighting for it. Each
        // star goal is set to 1, because a sweep is refused without them, and the points and two
        // tickets for the two runs are added.
        guest.Do(static call =>
        {
            Assert.True(DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(Hunt, out var row));
            var history = WeekDungeonService.CreateWeekDungeonStageHistoryDB(call.Account, row);
            for (var i = 0; i < row.StarGoalLength; i++)
                history.StarGoalRecord![row.StarGoal(i)] = 1;
            call.Change(Books.Stages).WeekDungeons.Add(history);
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.ActionPoint, 100), new ParcelInfo(CurrencyTypes.WeekDungeonFindGiftTicket, 2)]);
        });
        var sweep = guest.Ask<ContentSweepResponse>(new ContentSweepRequest { Content = ContentType.WeekDungeon, StageId = Hunt, Count = 2 });
        // One list for each run, and each must hold three parcels.
        Assert.Equal([3, 3], sweep.ClearParcels!.Select(static run => run.Count));
    }

    [Fact]
    public void A_room_against_the_clock_pays_once_for_all_its_battles()
    {
        // Of the season that runs on the guest's day.
        const long Easy = 32301;
        // The students of the adventure team, of whom three are used, one to each battle, so that
        // no one fights twice in the room.
        var students = guest.Students.Select(student => student.ServerId).Where(Team().BattleCharacterServerIds.Contains).ToArray();
        var room = guest.Ask<TimeAttackDungeonCreateBattleResponse>(new TimeAttackDungeonCreateBattleRequest()).RoomDB!;
        // One room at a time: while it is open, even a practice room is refused.
        Assert.Equal(WebAPIErrorCode.TimeAttackDungeonRoomAlreadyExists,
            guest.Refusal(new TimeAttackDungeonCreateBattleRequest { IsPractice = true }));
        TimeAttackDungeonEndBattleResponse last = null!;
        for (var i = 0; i < 3; i++)
        {
            var team = Save(EchelonType.TimeAttack, i + 1, students[i], 0, 0, 0);
            guest.Ask<TimeAttackDungeonEnterBattleResponse>(new TimeAttackDungeonEnterBattleRequest { RoomId = room.RoomId });
            var end = new TimeAttackDungeonEndBattleRequest { RoomId = room.RoomId, EchelonId = i + 1, Summary = Fought(Easy, team) };
            last = guest.Ask<TimeAttackDungeonEndBattleResponse>(end);
            Assert.True(last.TimePoint > 0 && last.TotalPoint == last.DefaultPoint + last.TimePoint);
            // The battle was settled by the first telling, so a second one for the same team is
            // refused.
            Assert.NotEqual(WebAPIErrorCode.None,
                guest.Refusal(new TimeAttackDungeonEndBattleRequest
                {
                    RoomId = room.RoomId,
                    EchelonId = i + 1,
                    Summary = Fought(Easy, team)
                }));
        }
        // The loop keeps the last answer, and it is the third battle, the one that closes the
        // room, whose answer is checked for the reward.
        Assert.NotEmpty(last.ParcelResultDB!.DisplaySequence!);
        var lobby = guest.Ask<TimeAttackDungeonLobbyResponse>(new TimeAttackDungeonLobbyRequest());
        // There is no previous room to settle, since this one was paid when its last battle ended.
        Assert.Equal((null, last.RoomDB!.TotalPointSum), (lobby.PreviousRoomDB, lobby.SeasonBestRecord));

        // One that is forgotten is paid at the next visit.
        guest.Now += TimeSpan.FromDays(1);
        guest.Ask<TimeAttackDungeonCreateBattleResponse>(new TimeAttackDungeonCreateBattleRequest());
        guest.Now += TimeSpan.FromDays(1);
        // The first visit pays the abandoned room and reports it. The second finds nothing, so the
        // room can't be paid twice.
        Assert.NotNull(guest.Ask<TimeAttackDungeonLobbyResponse>(new TimeAttackDungeonLobbyRequest()).PreviousRoomDB);
        Assert.Null(guest.Ask<TimeAttackDungeonLobbyResponse>(new TimeAttackDungeonLobbyRequest()).PreviousRoomDB);
    }
}
