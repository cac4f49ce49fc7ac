/*
 * Plays the arena through requests to a server in the same process, with a guest whose clock and
 * books the tests set by hand. The constructor prepares a level 30 account with a first team, and
 * most tests then enter the lobby, since the server knows no arena player before that. A fight is
 * two requests: Begin fixes the time for setting up the team and opens the battle, End has it
 * settled. Refusals are checked by their error code, and the order of requests within a test
 * matters, because each step changes what the server allows next.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The arena by calls alone.</summary>
public sealed class ArenaTests : IDisposable
{
    private readonly Guest guest = new();

    public ArenaTests() => guest.Do(static call =>
    {
        call.Change(Books.Account).Level = 30;
        foreach (var student in call.Change(Books.Characters))
            student.Level = 30;
        // A first team, as the mission's formation saves it.
        var students = call.Read(Books.Characters);
        // This team must exist already, as First throws without it.
        var team = call.Change(Books.Echelons).First(static team => team is { EchelonType: EchelonType.Adventure, EchelonNumber: 1 });
        team.MainSlotServerIds = [.. Fill(students, SquadType.Main, 4)];
        team.SupportSlotServerIds = [.. Fill(students, SquadType.Support, 2)];
        team.LeaderServerId = team.MainSlotServerIds[0];
    });

    /// <summary>
    /// Pads with 0, an empty slot, so the result has exactly the wanted length even when too few
    /// students fit the squad. With three of four found it ends in one 0.
    /// </summary>
    private static IEnumerable<long> Fill(List<CharacterDB> students, SquadType squad, int count) => students
        .Where(student => DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) && row.SquadType == squad)
        .Select(static student => student.ServerId).Concat(Enumerable.Repeat(0L, count)).Take(count);

    public void Dispose() => guest.Dispose();

    private ArenaEnterLobbyResponse Enter() => guest.Ask<ArenaEnterLobbyResponse>(new ArenaEnterLobbyRequest());

    /// <summary>
    /// Asks the server anew at each reading. The search starts a second after now, so that a report
    /// from this very moment is included, and brings at most ten.
    /// </summary>
    private List<ArenaDamageReportDB> History =>
        guest.Ask<ArenaHistoryResponse>(new ArenaHistoryRequest { SearchStartDate = guest.Now.AddSeconds(1), Count = 10 }).ArenaDamageReportDB!;

    /// <summary>
    /// Leaves the battle open: neither the ticket nor the place changes until End, or the next
    /// login, settles it.
    /// </summary>
    private ArenaBattleDB Begin(ArenaUserDB opponent)
    {
        guest.Send(new ArenaSyncEchelonSettingTimeRequest());
        return guest.Ask<ArenaEnterBattlePart1Response>(Attack(opponent)).ArenaBattleDB!;
    }

    /// <summary>
    /// Kept apart from Begin so that the tests for refusals can attack without the request that
    /// must come before.
    /// </summary>
    private static ArenaEnterBattlePart1Request Attack(ArenaUserDB opponent) =>
        new() { OpponentAccountServerId = opponent.AccountServerId, OpponentRank = opponent.Rank };

    private ArenaEnterBattlePart2Response End(ArenaBattleDB battle) =>
        guest.Ask<ArenaEnterBattlePart2Response>(new ArenaEnterBattlePart2Request { ArenaBattleDB = battle });

    private long Tickets => guest.Purse.CurrencyDict[CurrencyTypes.ArenaTicket];

    [Fact]
    public void A_newcomer_climbs_from_the_last_place_and_the_server_decides_who_won()
    {
        var lobby = Enter();
        var me = lobby.ArenaPlayerInfoDB!;
        // Someone new has the last place, 1000, as current and as best rank.
        Assert.Equal((1000, 1000, 1000), (me.CurrentRank, me.SeasonRecord, me.AllTimeRecord));
        Assert.Equal(3, lobby.OpponentUserDBs!.Count);
        Assert.All(lobby.OpponentUserDBs, opponent => Assert.InRange(opponent.Rank, 820, 980));
        Assert.All(lobby.OpponentUserDBs, static opponent => Assert.Equal(4, opponent.TeamSettingDB.MainCharacters.Count));

        var gold = guest.Gold;
        var battle = Begin(lobby.OpponentUserDBs[0]);
        // What the client claims isn't asked.
        battle.BattleSummary = new() { Winner = GroupTag.Group02 };
        var end = End(battle);
        Assert.True(end.ArenaBattleDB!.BattleSummary!.IsPlayerWin);
        // The winner takes the place of the beaten opponent, which is at once the best of the
        // season.
        Assert.Equal(lobby.OpponentUserDBs[0].Rank, end.ArenaPlayerInfoDB!.CurrentRank);
        Assert.Equal(end.ArenaPlayerInfoDB.CurrentRank, end.ArenaPlayerInfoDB.SeasonRecord);
        Assert.Equal(4, Tickets);
        Assert.Equal(guest.Gold, end.AccountCurrencyDB!.CurrencyDict[CurrencyTypes.Gold]);
        // What was gained in gold must equal the three kinds of reward together, so none is shown
        // but not paid, or paid but not shown.
        Assert.Equal(guest.Gold - gold, new[] { end.VictoryRewards, end.SeasonRewards, end.AllTimeRewards }
            .Sum(static result => result!.DisplaySequence!.Sum(static reward => reward.Amount)));
        // A settled battle is gone, so it can't be sent again for a second reward.
        Assert.Equal(WebAPIErrorCode.ArenaNotFoundBattle, guest.Refusal(new ArenaEnterBattlePart2Request { ArenaBattleDB = battle }));
        var told = Assert.Single(History);
        Assert.True(told.IsWinner(guest.Key.AccountServerId) && told.IsAttacker(guest.Key.AccountServerId));
        Assert.Contains(told.AttackerDamageReport!.Values, static damage => damage > 0);
    }

    [Fact]
    public void A_fight_that_was_begun_and_never_sent_is_settled_at_the_next_login_once()
    {
        var opponent = Enter().OpponentUserDBs![0];
        var battle = Begin(opponent);
        // Beginning again returns the open battle with its seed. A player can't draw a better one
        // by starting over, and pays nothing yet.
        Assert.Equal(battle.Seed, Begin(opponent).Seed);
        Assert.Equal(5, Tickets);
        // The first login settles the fight for one ticket. The second must find nothing left to
        // settle, so tickets and history stay as they are.
        for (var i = 0; i < 2; i++)
        {
            guest.LogIn();
            guest.Send(new ArenaLoginRequest());
            Assert.Equal(4, Tickets);
            Assert.Single(History);
        }
    }

    [Fact]
    public void What_the_rules_forbid_is_refused()
    {
        // Must come first, because entering the lobby creates the player's arena entry.
        Assert.Equal(WebAPIErrorCode.ArenaInfoNotFound, guest.Refusal(new ArenaOpponentListRequest()));
        var opponents = Enter().OpponentUserDBs!;
        Assert.Equal(WebAPIErrorCode.ArenaEchelonSettingTimeOver, guest.Refusal(Attack(opponents[0])));
        guest.Send(new ArenaSyncEchelonSettingTimeRequest());
        // Place 1 isn't among the opponents offered. The next request names an offered place but
        // another account, which counts as a change of defender.
        Assert.Equal(WebAPIErrorCode.ArenaOpponentRankInvalid, guest.Refusal(new ArenaEnterBattlePart1Request { OpponentRank = 1 }));
        Assert.Equal(WebAPIErrorCode.ArenaDefenderRankChange, guest.Refusal(new ArenaEnterBattlePart1Request
        {
            OpponentRank = opponents[0].Rank,
            OpponentAccountServerId = 77,
        }));
        Assert.Equal(WebAPIErrorCode.ArenaCannotSetMap, guest.Refusal(new ArenaSettingChangeRequest { MapId = 4 }));
        guest.Send(new ArenaSettingChangeRequest { MapId = 3 });
        Assert.Equal(WebAPIErrorCode.ArenaDailyRewardAlreadyBeenReceived, guest.Refusal(new ArenaDailyRewardRequest()));
        Assert.Equal(WebAPIErrorCode.ArenaRewardNotExist, guest.Refusal(new ArenaCumulativeTimeRewardRequest()));
        // A fight must have been settled before the cool time can refuse the next one.
        End(Begin(opponents[0]));
        guest.Send(new ArenaOpponentListRequest());
        var next = guest.Ask<ArenaOpponentListResponse>(new ArenaOpponentListRequest()).OpponentUserDBs![0];
        guest.Send(new ArenaSyncEchelonSettingTimeRequest());
        Assert.Equal(WebAPIErrorCode.ArenaAttackCoolTime, guest.Refusal(Attack(next)));
        // Six minutes end both the time for setting up the team and the life of the opponent list,
        // so even asking for new time is refused.
        guest.Now = guest.Now.AddMinutes(6);
        Assert.Equal(WebAPIErrorCode.ArenaRefreshTimeOver, guest.Refusal(new ArenaSyncEchelonSettingTimeRequest()));
        Assert.Equal(WebAPIErrorCode.ArenaEchelonSettingTimeOver, guest.Refusal(Attack(next)));
    }

    [Fact]
    public void A_place_pays_by_the_minute_and_at_two_o_clock()
    {
        var before = Enter().ArenaPlayerInfoDB!;
        guest.Now = guest.Now.AddMinutes(121.5);
        // The expected sum is worked out before anything is taken, from the place and the last
        // update as the lobby gave them. The calculation reads the game's tables, hence the scope
        // around it.
        var gold = guest.Gold;
        using (guest.Server.Tables.Use())
            gold += ArenaDBService.CalculateCumulativeTimeReward(before.CurrentRank, before.CumulativeTimeReward, guest.Now,
                before.TimeRewardLastUpdateTime)!.Amount;
        var taken = guest.Ask<ArenaCumulativeTimeRewardResponse>(new ArenaCumulativeTimeRewardRequest());
        Assert.Equal((0, gold), (taken.TimeRewardAmount, guest.Gold));
        // The clock has just passed this time, so the daily reward, refused at first, is now due.
        // Taking it moves the next one on by a day.
        Assert.Equal(new DateTime(2026, 3, 4, 14, 0, 0), before.DailyRewardActiveTime);
        var daily = guest.Ask<ArenaDailyRewardResponse>(new ArenaDailyRewardRequest());
        Assert.Equal(before.DailyRewardActiveTime.AddDays(1), daily.DailyRewardActiveTime);
        Assert.Contains(guest.Items, static item => item is { UniqueId: 9104, StackCount: > 0 });
        Assert.Equal(WebAPIErrorCode.ArenaDailyRewardAlreadyBeenReceived, guest.Refusal(new ArenaDailyRewardRequest()));
    }

    [Fact]
    public void A_night_away_brings_attacks_and_a_month_a_new_season()
    {
        Enter();
        guest.Do(static call => call.Change(Books.Ladder).Places[call.Account] = 300);
        var rank = 300L;
        for (var day = 0; day < 6; day++)
        {
            // Attacks on the player are made up for the time that has passed when the lobby is
            // entered, so each day needs a visit.
            guest.Now = guest.Now.AddDays(1);
            Enter();
        }
        var history = History;
        Assert.NotEmpty(history);
        Assert.All(history, report => Assert.False(report.IsAttacker(guest.Key.AccountServerId)));
        Assert.Equal(history.OrderByDescending(static report => report.BattleEndTime), history);
        // History has the newest first, so it is walked backwards. A lost defence hands over the
        // place and leaves the player on the attacker's; a won one changes nothing. The last loss
        // therefore decides the rank.
        foreach (var report in Enumerable.Reverse(history).Where(report => !report.IsWinner(guest.Key.AccountServerId)))
            rank = report.AttackerUserDB!.Rank;
        Assert.Equal(rank, Enter().ArenaPlayerInfoDB!.CurrentRank);

        guest.Now = new DateTime(2026, 4, 1, 4, 0, 0);
        var next = Enter().ArenaPlayerInfoDB!;
        // In a new season the best place starts over from the current one.
        Assert.Equal((4, next.CurrentRank), (next.CurrentSeasonId, next.SeasonRecord));
        guest.Do(static call => Assert.Single(call.Read(Books.Mails), static mail => mail.Type == MailType.ArenaSeasonClose));
    }

    [Fact]
    public void A_season_pays_for_the_place_at_its_end_whatever_comes_after_it()
    {
        const int Lowest = 300;
        // One minute before the season changes at four o'clock.
        guest.Now = new(2026, 4, 1, 3, 59, 0);
        Enter();
        guest.Do(static call => call.Change(Books.Ladder).Places[call.Account] = Lowest);
        // Looks for the case where an attack comes after the season has closed. Each round sets
        // the season back to 3 and goes on a day, so the next visit closes it again, until that
        // visit also costs the player the place. The limit of 30 days keeps the loop from running
        // on if no attack succeeds.
        for (var days = 0; Enter().ArenaPlayerInfoDB!.CurrentRank == Lowest; days++)
        {
            Assert.True(days < 30);
            guest.Do(static call => call.Change(Books.Arena).SeasonId = 3);
            guest.Now = guest.Now.AddDays(1);
        }
        // Each closing leaves a mail, so the last belongs to the round that lost the place. It
        // must still pay the amount for place 300.
        guest.Do(static call => Assert.Equal(100, call.Read(Books.Mails).Last(static mail => mail.Type == MailType.ArenaSeasonClose)
            .ParcelInfos!.First().Amount));
    }

    [Fact]
    public void The_ranking_names_people_and_the_neighbours_move_a_little_each_day()
    {
        Enter();
        var first = guest.Ask<ArenaRankListResponse>(new ArenaRankListRequest { Count = 100 }).TopRankedUserDBs!;
        // A hundred are asked for, but the server names between 8 and 20.
        Assert.InRange(first.Count, 8, 20);
        Assert.Equal(first.Select(static who => who.Rank).Order(), first.Select(static who => who.Rank));
        guest.Now = guest.Now.AddDays(1);
        var next = guest.Ask<ArenaRankListResponse>(new ArenaRankListRequest { Count = 100 }).TopRankedUserDBs!;
        // Compares account and place together, so it is enough that two neighbours have changed
        // places.
        Assert.NotEqual(first.Select(static who => (who.AccountServerId, who.Rank)), next.Select(static who => (who.AccountServerId, who.Rank)));
    }
}
