/*
 * Plays a guest's raids against the server by requests alone and checks the answers: rooms,
 * points, tickets, rewards and ranking. Most tests follow one path: Save stores a team, Open
 * starts a room, Result or Fight hands in a made-up battle, and Lobby or another request shows
 * what the server kept. Time passes only when a test sets guest.Now, which is how rooms run out
 * and seasons end. xUnit builds a new instance for each test, so no guest carries rooms or points
 * into another one. Steps within a test build on each other and can't be reordered freely.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Rooms, points, rewards and places of the two raids. The battles themselves are only told here.</summary>
public sealed class RaidTests : IDisposable
{
    /// <summary>The second of the three bosses has his turn on the guest's Wednesday.</summary>
    private const long Boss = 30201, Harder = 30202;

    private readonly Guest guest = new();

    /// <summary>
    /// The level is written straight into the ledger and the ten students are handed over, so no
    /// test has to earn them. Teams uses the first eight.
    /// </summary>
    public RaidTests()
    {
        guest.Do(static call => call.Ledger.Change(call.Ledger.Account).Level = 20);
        for (var id = 10001L; id <= 10010; id++)
            guest.Give(ParcelType.Character, id, 1);
    }

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// The teams share no student. Whoever fought in a room is refused there a second time, so only
    /// the other team can go on with the same room.
    /// </summary>
    private static readonly long[][] Teams = [[10001, 10002, 10003, 10004], [10005, 10006, 10007, 10008]];

    /// <summary>
    /// Ids are turned into the server ids the guest holds, and the first student leads. Short teams
    /// are filled up with zeros to four slots. An empty team fails at students[0], and more than
    /// four would ask for an array of negative length, which throws.
    /// </summary>
    private void Save(int number, params long[] students) => guest.Send(new EchelonSaveRequest
    {
        EchelonDB = new()
        {
            EchelonType = EchelonType.Raid,
            EchelonNumber = number,
            LeaderServerId = guest.Student(students[0]).ServerId,
            MainSlotServerIds = [.. students.Select(id => guest.Student(id).ServerId), .. new long[4 - students.Length]],
            SupportSlotServerIds = [0, 0],
        },
    });

    /// <summary>
    /// Each read sends a new request, and that can change the answer: a room that ran out is told
    /// by the first read and gone from the second. Keep the answer in a variable when several of
    /// its fields belong together.
    /// </summary>
    private RaidLobbyResponse Lobby => guest.Ask<RaidLobbyResponse>(new RaidLobbyRequest());

    /// <summary>
    /// Tests take the SessionHitPoint of the returned room as the full health and reckon their
    /// damage from it.
    /// </summary>
    private RaidDB Open(long stage = Boss, bool isPractice = false) =>
        guest.Ask<RaidCreateBattleResponse>(new RaidCreateBattleRequest { RaidUniqueId = stage, IsPractice = isPractice }).RaidDB!;

    /// <summary>
    /// Builds a result without sending it, so that a test can falsify it first. The team is read
    /// back from the server under its number, and Single throws unless exactly one raid team was
    /// saved there. 3000 frames make a battle of 100 seconds, at 30 frames a second.
    /// </summary>
    private RaidEndBattleRequest Result(RaidDB room, int number, long damage, bool isWon = false)
    {
        var team = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!
            .Single(team => team.EchelonType == EchelonType.Raid && team.EchelonNumber == number);
        var summary = StageTests.Fought(room.UniqueId, team, isWon, frames: 3000);
        summary.RaidSummary = new RaidSummary(room.SeasonId);
        summary.RaidSummary.RaidBossResults.Add(new RaidBossResult(0, damage, 100, -1));
        return new() { EchelonId = number, RaidServerId = room.ServerId, IsPractice = room.IsPractice, Summary = summary };
    }

    /// <summary>
    /// A result uses up the entry into the battle, so each fight enters first. Opening a room
    /// already counts as the first entry, which is why some tests send a Result straight after
    /// Open.
    /// </summary>
    private RaidEndBattleResponse Fight(RaidDB room, int number, long damage, bool isWon = false)
    {
        guest.Send(new RaidEnterBattleRequest { RaidServerId = room.ServerId, RaidUniqueId = room.UniqueId });
        return guest.Ask<RaidEndBattleResponse>(Result(room, number, damage, isWon));
    }

    /// <summary>
    /// Adds up all stacks of the item and gives 0 when the guest has none, so a difference of two
    /// readings is what was earned.
    /// </summary>
    private long Amount(long item) => guest.Items.Where(one => one.UniqueId == item).Sum(static one => one.StackCount);

    /// <summary>Its boss isn't on the list of the season that runs.</summary>
    [Fact]
    public void A_room_of_a_season_to_come_keeps_no_other_out_when_the_clock_is_set_right()
    {
        // The room is opened 28 days ahead, where this boss has his turn. After the clock goes
        // back, the lobby must not show it, and Open must work although a running room would
        // otherwise refuse a second one.
        const long NextMonthsBoss = 30101;
        var right = guest.Now;
        guest.Now = right.AddDays(28);
        guest.LogIn();
        Open(NextMonthsBoss);
        guest.Now = right;
        guest.LogIn();
        Assert.Null(Lobby.RaidLobbyInfoDB!.PlayingRaidDB);
        Open();
    }

    [Fact]
    public void Three_teams_wear_him_down_and_the_win_pays_what_was_shown()
    {
        // Index counts from 0, while teams are numbered from 1.
        foreach (var (i, team) in Teams.Index())
            Save(i + 1, team);
        var tickets = guest.Purse.CurrencyDict[CurrencyTypes.RaidTicket];
        var room = Open();
        var health = room.SessionHitPoint;
        Assert.Equal(tickets - 1, guest.Purse.CurrencyDict[CurrencyTypes.RaidTicket]);
        // A battle that leaves the boss standing brings no points yet; they come when the room is
        // won or runs out.
        Assert.Equal(0, Fight(room, 1, health / 2).RankingPoint);

        // Another login finds the room, his wounds and the tired students.
        guest.LogIn();
        var lobby = Lobby.RaidLobbyInfoDB!;
        // The rest is written as a difference because the halving rounds down: of 101 points 50
        // are dealt and 51 are left.
        Assert.Equal((room.ServerId, health - health / 2), (lobby.PlayingRaidDB!.ServerId, lobby.PlayingRaidDB.SessionHitPoint));
        Assert.Equal(Teams[0].Select(id => guest.Student(id).ServerId), lobby.ParticipateCharacterServerIds);
        // The battle is entered properly, so the refusal can only come from the tired students. It
        // doesn't use up the entry either: the second team's result below is taken without
        // entering again.
        guest.Send(new RaidEnterBattleRequest { RaidServerId = room.ServerId });
        Assert.Equal(WebAPIErrorCode.RaidAlreadyParticipateCharacters, guest.Refusal(Result(room, 1, 10)));

        var medals = Amount(9101);
        // Nine times the health is dealt, yet the share of health pays no more than the 100,000
        // points of a whole bar.
        var won = guest.Ask<RaidEndBattleResponse>(Result(room, 2, health * 9, isWon: true));
        // Two battles of 100 seconds.
        Assert.Equal((200_000, 100_000, 200_000 - 200 * 200), (won.DefaultClearPoint, won.HPPercentScorePoint, won.ClearTimePoint));
        // The three parts add up: 200,000 for the win, 100,000 for the health and 160,000 for the
        // time, which is 200,000 less 200 points for each of the 200 seconds.
        Assert.Equal((won.RankingPoint, 460_000), (won.BestRankingPoint, won.RankingPoint));
        Assert.Equal(medals + 6, Amount(9101));
        lobby = Lobby.RaidLobbyInfoDB!;
        // The win closes the room, opens the next difficulty and counts for both the total and the
        // best result.
        Assert.Equal((null, Difficulty.Hard, 460_000, 460_000),
            (lobby.PlayingRaidDB, lobby.PlayableHighestDifficulty!.Values.Single(), lobby.TotalRankingPoint, lobby.BestRankingPoint));
        // There are 300 others in the ranking, so the guest's place is 301 at worst.
        Assert.InRange(lobby.Ranking, 1, 301);

        // Each sweep repeats the best result without a battle: 460,000 and twice 460,000 make
        // 1,380,000. Medals come three times six, and three tickets are gone, one for the room and
        // two for the sweeps.
        var swept = guest.Ask<RaidSweepResponse>(new RaidSweepRequest { UniqueId = Boss, SweepCount = 2 });
        Assert.Equal((920_000 + 460_000, 2), (swept.TotalSeasonPoint, swept.Rewards!.Count));
        Assert.Equal((medals + 18, tickets - 3), (Amount(9101), guest.Purse.CurrencyDict[CurrencyTypes.RaidTicket]));
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost,
            guest.Refusal(new RaidSweepRequest { UniqueId = Boss, SweepCount = 50 }));
    }

    /// <summary>His lamps heal him: more can be dealt to him than he ever had, and he still stands.</summary>
    [Fact]
    public void A_boss_who_was_healed_is_left_as_he_stood_at_the_end()
    {
        Save(1, Teams[0]);
        var room = Open();
        // Twice his health is dealt, which would kill him if damage alone were counted.
        var result = Result(room, 1, room.SessionHitPoint * 2);
        var told = result.Summary!.RaidSummary!.RaidBossResults;
        // The rate told for the end outweighs the damage: 1250 of 10,000 is an eighth, and that is
        // the health the lobby shows afterwards. The changed copy has to be put back into the
        // collection, since "with" leaves the old entry as it was.
        told.Upsert(told[0] with { EndHpRateRawValue = 1250 });
        Assert.Equal(0, guest.Ask<RaidEndBattleResponse>(result).RankingPoint);
        Assert.Equal(room.SessionHitPoint / 8, Lobby.RaidLobbyInfoDB!.PlayingRaidDB!.SessionHitPoint);
    }

    [Fact]
    public void Only_the_battle_that_was_entered_is_believed()
    {
        Save(1, Teams[0]);
        Save(2, Teams[1]);
        // Refused are the harder boss while the first is unbeaten, a boss of another season, and
        // the id 1. None of these tries may leave a room behind, or Open below would fail.
        foreach (var wrong in new[] { Harder, 30101, 1 })
            Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new RaidCreateBattleRequest { RaidUniqueId = wrong }));
        var room = Open();
        // One room at a time: the guest can't open a second while the first runs.
        Assert.Equal(WebAPIErrorCode.RaidRoomCanNotCreate, guest.Refusal(new RaidCreateBattleRequest { RaidUniqueId = Boss }));
        // The boss is not healed, and a result counts once.
        var result = Result(room, 1, -5000);
        // The damage is negative. It is taken without a refusal but counts as nothing, so the
        // health stays where it was.
        guest.Send(result);
        Assert.Equal(room.SessionHitPoint, Lobby.RaidLobbyInfoDB!.PlayingRaidDB!.SessionHitPoint);
        result.Hash = 0;
        // The first result used up the entry, so the same one finds no battle the second time.
        Assert.Equal(WebAPIErrorCode.RaidBattleNotFound, guest.Refusal(result));
        guest.Send(new RaidEnterBattleRequest { RaidServerId = room.ServerId });
        var aliens = Result(room, 2, 10);
        // The battle is entered again, so what is refused is the line-up: the summary lacks a hero
        // of the team it names.
        aliens.Summary!.Group01Summary!.Heroes.RemoveAt(0);
        Assert.Equal(WebAPIErrorCode.RaidBattleNotFound, guest.Refusal(aliens));
    }

    [Fact]
    public void A_room_that_runs_out_earns_the_share_and_is_told_once()
    {
        Save(1, Teams[0]);
        var room = Open();
        // One more than the halved health, so that rounding down can't bring the share below one
        // half. Half the bar is worth 50,000 points.
        Fight(room, 1, room.SessionHitPoint / 2 + 1);
        // Two hours are longer than a room lasts.
        guest.Now += TimeSpan.FromHours(2);
        Assert.Equal(WebAPIErrorCode.RaidRoomIsAlreadyClose, guest.Refusal(new RaidEnterBattleRequest { RaidServerId = room.ServerId }));
        var lobby = Lobby;
        // The share goes into the season's total but earns no place: without a win the ranking
        // stays 0.
        Assert.Equal((50_000, 0, null), (lobby.RaidGiveUpDB!.RankingPoint, lobby.RaidLobbyInfoDB!.Ranking, lobby.RaidLobbyInfoDB.PlayingRaidDB));
        lobby = Lobby;
        Assert.Equal((null, 50_000), (lobby.RaidGiveUpDB, lobby.RaidLobbyInfoDB!.TotalRankingPoint));

        // Practice costs nothing and brings nothing, but tells what the fight would have been worth.
        var tickets = guest.Purse.CurrencyDict[CurrencyTypes.RaidTicket];
        room = Open(isPractice: true);
        // The same students fight again without a refusal, because they are tired only for the
        // room they fought in.
        var practised = Fight(room, 1, room.SessionHitPoint, isWon: true);
        Assert.Equal((true, null), (practised.RankingPoint > 50_000, practised.MissionProgressDBs));
        Assert.Equal((tickets, 50_000), (guest.Purse.CurrencyDict[CurrencyTypes.RaidTicket], Lobby.RaidLobbyInfoDB!.TotalRankingPoint));
    }

    [Fact]
    public void Lists_show_the_own_room_and_pay_it_once_when_it_is_over()
    {
        Save(1, Teams[0]);
        var room = Open();
        // Asks for the rooms of one boss at one difficulty. The own room must appear under Normal
        // and not under Hard.
        List<RaidDB> Rooms(Difficulty difficulty) => guest.Ask<RaidListResponse>(new RaidListRequest
        {
            RaidBossGroup = "Greatwave_2",
            RaidDifficulty = difficulty,
        }).CreateRaidDBs!;
        Assert.Equal((room.ServerId, 0), (Rooms(Difficulty.Normal).Single().ServerId, Rooms(Difficulty.Hard).Count));

        // What a battle tells on its way is shown, and only its result is settled.
        var told = guest.Ask<RaidBattleUpdateResponse>(new RaidBattleUpdateRequest { RaidServerId = room.ServerId, CumulativeDamage = 1000 });
        Assert.Equal((room.SessionHitPoint - 1000, room.SessionHitPoint),
            (told.RaidBattleDB!.CurrentBossHP, Lobby.RaidLobbyInfoDB!.PlayingRaidDB!.SessionHitPoint));
        guest.Send(Result(room, 1, room.SessionHitPoint / 2 + 1));
        var detail = guest.Ask<RaidDetailResponse>(new RaidDetailRequest { RaidServerId = room.ServerId });
        // The table holds the damage of the result alone; the 1000 told on the way isn't added to
        // it.
        Assert.Equal((room.SessionHitPoint / 2 + 1, 4), (detail.RaidDetailDB!.DamageTable.Single().DamageAmount, detail.ParticipateCharacterServerIds!.Count));

        // The room still runs, so nothing is over that could be paid.
        Assert.Equal(WebAPIErrorCode.RaidCompleteListEmpty, guest.Refusal(new RaidRewardAllRequest()));
        guest.Now += TimeSpan.FromHours(2);
        Assert.Single(guest.Ask<RaidCompleteListResponse>(new RaidCompleteListRequest()).RaidDBs!);
        Assert.Equal(50_000, guest.Ask<RaidRewardResponse>(new RaidRewardRequest { RaidServerId = room.ServerId }).RankingPoint);
        Assert.Equal(WebAPIErrorCode.RaidRewardDataNotFound, guest.Refusal(new RaidRewardRequest { RaidServerId = room.ServerId }));
        var list = guest.Ask<RaidCompleteListResponse>(new RaidCompleteListRequest());
        // Once paid, the room leaves the list, its 50,000 points stay in the sum, and the lobby
        // has no lost room left to tell.
        Assert.Equal((0, 50_000, null), (list.RaidDBs!.Count, list.StackedDamage, Lobby.RaidGiveUpDB));
    }

    [Fact]
    public void Rewards_come_once_and_the_place_pays_between_two_seasons()
    {
        Save(1, Teams[0]);
        var room = Open();
        Fight(room, 1, room.SessionHitPoint, isWon: true);
        Assert.True(guest.Ask<RaidLobbyResponse>(new RaidLobbyRequest()).ServerNotification.HasFlag(ServerNotificationFlag.CanReceiveRaidReward));
        Assert.Equal([1L], guest.Ask<RaidSeasonRewardResponse>(new RaidSeasonRewardRequest()).ReceiveRewardIds!);
        Assert.Equal(WebAPIErrorCode.RaidSeasonRewardNotFound, guest.Refusal(new RaidSeasonRewardRequest()));
        // The place isn't paid while the season runs.
        Assert.Equal(WebAPIErrorCode.RaidRewardDataNotFound, guest.Refusal(new RaidRankingRewardRequest()));

        // Settlement comes between the end of the season and its close: the place can't be claimed
        // yet. Two days later the season is closed and it can.
        guest.Now = new(2026, 3, 6, 12, 0, 0);
        Assert.Equal((RaidSeasonType.Settlement, false), (Lobby.SeasonType, Lobby.RaidLobbyInfoDB!.CanReceiveRankingReward));
        guest.Now = new(2026, 3, 8, 12, 0, 0);
        Assert.Equal((RaidSeasonType.Close, true), (Lobby.SeasonType, Lobby.RaidLobbyInfoDB!.CanReceiveRankingReward));
        var gems = guest.Purse.CurrencyDict[CurrencyTypes.GemBonus];
        Assert.NotEqual(0, guest.Ask<RaidRankingRewardResponse>(new RaidRankingRewardRequest()).ReceivedRankingRewardId);
        Assert.True(guest.Purse.CurrencyDict[CurrencyTypes.GemBonus] > gems);
        Assert.Equal(WebAPIErrorCode.RaidRewardDataNotFound, guest.Refusal(new RaidRankingRewardRequest()));
        Assert.Equal(WebAPIErrorCode.RaidSeasonNotOpen, guest.Refusal(new RaidCreateBattleRequest { RaidUniqueId = Boss }));
        // The ended season stays in the history, where the cafe's trophies are read from.
        Assert.Equal(5, guest.Ask<CafeTrophyHistoryResponse>(new CafeTrophyHistoryRequest()).RaidSeasonRankingHistoryDBs!.Single().SeasonId);
    }

    [Fact]
    public void Points_that_wait_to_be_paid_are_still_told_when_the_place_was_paid()
    {
        Save(1, Teams[0]);
        var room = Open();
        Fight(room, 1, room.SessionHitPoint, isWon: true);
        guest.Now = new(2026, 3, 8, 12, 0, 0);
        var place = guest.Ask<RaidRankingRewardResponse>(new RaidRankingRewardRequest());
        // The flag must still stand after the place was paid, because the reward for points is
        // claimed apart from it and is still waiting.
        Assert.True(place.ServerNotification.HasFlag(ServerNotificationFlag.CanReceiveRaidReward));
        Assert.Equal([1L], guest.Ask<RaidSeasonRewardResponse>(new RaidSeasonRewardRequest()).ReceiveRewardIds!);
    }

    [Fact]
    public void Whoever_scrolls_the_ranking_meets_everybody_once()
    {
        Save(1, Teams[0]);
        var room = Open();
        Fight(room, 1, room.SessionHitPoint, isWon: true);
        guest.Now = new(2026, 3, 6, 3, 59, 0);
        List<SingleRaidUserDB> Page(RaidOpponentListRequest request) =>
            guest.Ask<RaidOpponentListResponse>(request).OpponentUserDBs!;

        var (all, rank) = (new List<SingleRaidUserDB>(), 1L);
        // Pages hold 20 places. The starts run 1, 21, 41 up to 301, where a single row is left;
        // the page from 321 is empty and ends the loop.
        while (Page(new() { Rank = rank, SearchType = RankingSearchType.Rank }) is { Count: > 0 } page)
        {
            all.AddRange(page);
            rank += 20;
        }
        // The 300 others and the guest. The checks below rule out gaps, doubles and, among the
        // others, equal points.
        Assert.Equal(301, all.Count);
        Assert.Equal(Enumerable.Range(1, 301).Select(static place => (long)place), all.Select(static one => one.Rank));
        Assert.Equal(301, all.DistinctBy(static one => one.AccountId).Count());
        Assert.Equal(300, all.Where(one => one.AccountId != guest.Key.AccountServerId).DistinctBy(static one => one.BestRankingPoint).Count());
        // Upwards from the own place: the last page holds what is left.
        var mine = all.Single(one => one.AccountId == guest.Key.AccountServerId).Rank;
        // From place 45, three pages up start at -15 and reach to 4, so 4 rows are left: 44 less
        // the 40 of two full pages. From place 41 the page would end at 0 and is empty.
        Assert.Equal(Math.Max(0, mine - 1 - (mine - 1) / 20 * 20),
            Page(new() { Rank = mine - ((mine - 1) / 20 + 1) * 20, SearchType = RankingSearchType.Rank, IsUpper = true }).Count);
        var below = Page(new() { Score = 500_000, SearchType = RankingSearchType.Score });
        Assert.True(below[0].BestRankingPoint <= 500_000 && below.Count == 20);
        // Searching upwards includes the score asked for and still lists the best first, so the
        // player who led the page below closes this one.
        var above = Page(new() { Score = below[0].BestRankingPoint, SearchType = RankingSearchType.Score, IsUpper = true });
        Assert.Equal(below[0].AccountId, above[^1].AccountId);
        Assert.NotEmpty(guest.Ask<RaidGetBestTeamResponse>(new RaidGetBestTeamRequest { SearchAccountId = all[0].AccountId }).RaidTeamSettingDBs!);
        Assert.Single(guest.Ask<RaidGetBestTeamResponse>(new RaidGetBestTeamRequest { SearchAccountId = guest.Key.AccountServerId })
            .RaidTeamSettingDBs!);
        // Friends and strangers that can be looked up show the same place.
        var neighbour = all.First(static one => one.AccountId is > 900_000_000 and < 900_001_000);
        var shown = guest.Ask<FriendGetFriendDetailedInfoResponse>(
            new FriendGetFriendDetailedInfoRequest { FriendAccountId = neighbour.AccountId });
        Assert.Equal((neighbour.Rank, neighbour.Tier), (shown.RaidRanking, shown.RaidTier));
    }

    [Fact]
    public void The_other_raid_has_three_bosses_with_tickets_and_teams_of_their_own()
    {
        guest.Now = new(2026, 3, 9, 12, 0, 0);
        var lobby = guest.Ask<EliminateRaidLobbyResponse>(new EliminateRaidLobbyRequest()).RaidLobbyInfoDB!;
        Assert.Equal(3, lobby.PlayableHighestDifficulty!.Count);
        // Tickets of two days.
        for (var i = 0; i < 2; i++)
        {
            var room = guest.Ask<EliminateRaidCreateBattleResponse>(new EliminateRaidCreateBattleRequest { RaidUniqueId = 31201 }).RaidDB!;
            // Giving up frees the place for the next room but doesn't bring the ticket back.
            Assert.NotNull(guest.Ask<EliminateRaidGiveUpResponse>(new EliminateRaidGiveUpRequest { RaidServerId = room.ServerId }).RaidGiveUpDB);
        }
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost,
            guest.Refusal(new EliminateRaidCreateBattleRequest { RaidUniqueId = 31201 }));
        // Another boss can still be fought after the first one's tickets are gone, so each purse
        // of tickets is apart.
        guest.Send(new EliminateRaidCreateBattleRequest { RaidUniqueId = 31101 });
    }
}
