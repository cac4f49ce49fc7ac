/*
 * Tests the raid bosses of one season through a Guest whose clock is moved by hand. The
 * constructor prepares a guest who can fight: account level, four students, tickets and a saved
 * raid team. Fight then enters a stage and tells the result, with the summary built by
 * StageTests.Fought and the boss damage added in Result. Two healths are followed throughout: the
 * player's own boss, which keeps its wounds between battles, and the world boss behind Bosses,
 * which is shared by all players.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Bosses with one health for all players. The battles themselves are only told here.</summary>
public sealed class WorldRaidTests : IDisposable
{
    /// <summary>
    /// The hundreds digit of a stage is its boss group, which GroupOf relies on: First, Harder and
    /// Last belong to group 1 and Second to group 2.
    /// </summary>
    private const long Season = 81403, First = 36101, Harder = 36102, Last = 36109, Second = 36201;

    /// <summary>A hundredth, and as many hundredths of that as the four have bonds.</summary>
    private const long Share = 8_000_000 * 104 / 100;

    /// <summary>
    /// Field initializers run before the constructor's body, so the clock already stands within the
    /// season when the first request is sent.
    /// </summary>
    private readonly Guest guest = new() { Now = new(2026, 3, 11, 12, 0, 0) };

    public WorldRaidTests()
    {
        guest.Do(static call => call.Ledger.Change(call.Ledger.Account).Level = 15);
        for (var id = 10001L; id <= 10004; id++)
            guest.Give(ParcelType.Character, id, 1);
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.WorldRaidTicketA, 3);
        // Has to follow the gifts above, because the slots take the server ids the students were
        // given on arrival.
        guest.Send(new EchelonSaveRequest
        {
            EchelonDB = new()
            {
                EchelonType = EchelonType.WorldRaid,
                EchelonNumber = 1,
                LeaderServerId = guest.Student(10001).ServerId,
                MainSlotServerIds = [.. Enumerable.Range(10001, 4).Select(id => guest.Student(id).ServerId)],
                SupportSlotServerIds = [0, 0],
            },
        });
    }

    public void Dispose() => guest.Dispose();

    /// <summary>With those that have come since the purse was last written.</summary>
    private long Tickets
    {
        get
        {
            var count = 0L;
            guest.Do(call => count = call.Ledger.Snapshot.GetValue(CurrencyTypes.WorldRaidTicketA));
            return count;
        }
    }

    /// <summary>
    /// Asks the server on each use, so reading it before and after a fight shows the change in the
    /// shared health.
    /// </summary>
    private List<WorldRaidBossListInfoDB> Bosses =>
        guest.Ask<WorldRaidBossListResponse>(new WorldRaidBossListRequest { SeasonId = Season }).BossListInfoDBs!;

    private WorldRaidLobbyResponse Lobby => guest.Ask<WorldRaidLobbyResponse>(new WorldRaidLobbyRequest { SeasonId = Season });

    /// <summary>
    /// For 36201, 36201 / 100 is 362 and 362 % 10 is 2.
    /// </summary>
    private static long GroupOf(long stage) => stage / 100 % 10;

    /// <summary>
    /// Team 1 is the one the constructor saves. With isTicket false the entry is paid in gems.
    /// </summary>
    private static WorldRaidEnterBattleRequest Entry(long stage, bool isPractice = false, bool isTicket = true) => new()
    {
        SeasonId = Season,
        GroupId = GroupOf(stage),
        UniqueId = stage,
        EchelonId = 1,
        IsPractice = isPractice,
        IsTicket = isTicket,
    };

    /// <summary>
    /// Damage and outcome are told separately, so a test can claim a win together with more damage
    /// than the boss has health.
    /// </summary>
    private WorldRaidBattleResultRequest Result(long stage, long damage, bool isWon)
    {
        var team = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!.Single(static team => team.EchelonType == EchelonType.WorldRaid
            && team.EchelonNumber == 1);
        var summary = StageTests.Fought(stage, team, isWon, frames: 3000);
        summary.RaidSummary = new RaidSummary(Season);
        summary.RaidSummary.RaidBossResults.Add(new RaidBossResult(0, damage, 0, -1));
        return new() { SeasonId = Season, GroupId = GroupOf(stage), UniqueId = stage, EchelonId = 1, Summary = summary };
    }

    /// <summary>
    /// Returns the boss as he was on entry, before this damage, so the effect of one fight shows in
    /// the health that the next one returns. The answer to the result isn't looked at here; callers
    /// check what changed.
    /// </summary>
    private RaidBattleDB Fight(long stage, long damage, bool isWon = false, bool isPractice = false, bool isTicket = true)
    {
        var boss = guest.Ask<WorldRaidEnterBattleResponse>(Entry(stage, isPractice, isTicket)).RaidBattleDB!;
        guest.Send(Result(stage, damage, isWon));
        return boss;
    }

    [Fact]
    public void A_boss_keeps_his_wounds_and_his_fall_takes_a_share_of_the_one_whom_all_fight()
    {
        var (tickets, shared) = (Tickets, Bosses[0].WorldBossDB!.HP);
        Assert.Equal([5, 5, 4], Bosses.Select(static boss => boss.LocalBossDBs!.Count));
        var health = Fight(First, 1000).CurrentBossHP;
        Assert.Equal(tickets - 1, Tickets);
        // Practice meets a fresh one, and brings nothing.
        Assert.Equal(health, Fight(First, health, isWon: true, isPractice: true).CurrentBossHP);
        Assert.Equal((tickets - 1, shared), (Tickets, Bosses[0].WorldBossDB!.HP));

        // The win in practice doesn't open the next difficulty; the real win further down does.
        Assert.Equal(WebAPIErrorCode.WorldRaidDifficultyNotOpen, guest.Refusal(Entry(Harder)));
        guest.LogIn();
        // The wound of 1000 outlasts the login. The told damage is three times the full health,
        // far more than is left.
        Assert.Equal(health - 1000, Fight(First, health * 3, isWon: true).CurrentBossHP);
        // The shared health falls by Share, 8,000,000 x 104 / 100 = 8,320,000, and not by the
        // damage that was told.
        Assert.Equal((tickets - 2, shared - Share), (Tickets, Bosses[0].WorldBossDB!.HP));
        Assert.Equal((true, First), (Lobby.LocalBossDBs!.Single().IsCleardEver, Lobby.LocalBossDBs!.Single().UniqueId));
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(Entry(Harder)));

        // Another player sees the same health.
        guest.LogIn(isNew: true, publisherAccount: 2);
        Assert.Equal(shared - Share, Bosses[0].WorldBossDB!.HP);
    }

    [Fact]
    public void Only_the_battle_that_was_entered_counts_and_each_boss_has_his_time()
    {
        Assert.Equal(WebAPIErrorCode.WorldRaidBattleResultUpdateFailed, guest.Refusal(Result(First, 10, false)));
        // Four ways to be shut out: a group whose time hasn't come, a stage that waits for the
        // world boss to fall, one that waits for another boss, and a stage that doesn't exist.
        foreach (var (stage, code) in new[]
        {
            (Second, WebAPIErrorCode.WorldRaidBossGroupNotOpen), (Last, WebAPIErrorCode.WorldRaidBossIsAlive),
            (36301L, WebAPIErrorCode.WorldRaidNotAnotherBossKilled), (1L, WebAPIErrorCode.WorldRaidDataNotFound),
        })
            Assert.Equal(code, guest.Refusal(Entry(stage)));
        // The boss goes while one fights him: nothing is paid.
        guest.Send(Entry(First));
        var tickets = Tickets;
        guest.Now = new(2026, 3, 17, 3, 59, 0);
        // The guest has told no damage, so the shared health has sunk with the clock alone. A
        // minute before the end a little must still be left.
        Assert.InRange(Bosses[0].WorldBossDB!.HP, 1, 200_000);
        guest.Now = new(2026, 3, 17, 4, 1, 0);
        Assert.Equal(WebAPIErrorCode.WorldRaidBossAlreadyDead, guest.Refusal(Result(First, 10, false)));
        Assert.Equal(WebAPIErrorCode.WorldRaidBossAlreadyDead, guest.Refusal(Entry(First)));
        // Tickets may have grown over the days between, so this just rules out a loss.
        Assert.True(Tickets >= tickets);
        guest.Now = new(2026, 3, 20, 4, 0, 1);
        Assert.Equal(WebAPIErrorCode.WorldRaidSeasonNotOpen, guest.Refusal(Entry(First)));
    }

    [Fact]
    public void What_is_left_of_him_is_free_and_the_reward_of_all_comes_once()
    {
        Fight(First, 100);
        guest.Now = new(2026, 3, 17, 12, 0, 0);
        // Read after the clock has moved, or the tickets grown in the meantime would look like a
        // gain from the fights.
        var (tickets, gems) = (Tickets, guest.Purse.CurrencyDict[CurrencyTypes.GemBonus]);
        Assert.Equal(WebAPIErrorCode.WorldRaidCannotReceiveReward, guest.Refusal(new WorldRaidReceiveRewardRequest { SeasonId = Season }));
        // This stage is refused while the world boss lives; now that he is dead it opens.
        var health = Fight(Last, 10).CurrentBossHP;
        Assert.Equal(health - 10, Fight(Last, health, isWon: true).CurrentBossHP);
        Fight(Last, health, isWon: true);
        // Three fights have cost no ticket, and the two wins among them have brought ten gems in
        // all.
        Assert.Equal((tickets, gems + 10), (Tickets, guest.Purse.CurrencyDict[CurrencyTypes.GemBonus]));
        Assert.Contains(NotificationEventReddot.WorldRaidReward,
            guest.Ask<NotificationEventContentReddotResponse>(new NotificationEventContentReddotRequest()).Reddots![Season]);
        // The same request was refused before Last was beaten, and is refused again once the
        // reward is taken.
        Assert.Equal(2, guest.Ask<WorldRaidReceiveRewardResponse>(new WorldRaidReceiveRewardRequest { SeasonId = Season })
            .ParcelResultDB!.DisplaySequence!.Count);
        Assert.Equal(WebAPIErrorCode.WorldRaidCannotReceiveReward, guest.Refusal(new WorldRaidReceiveRewardRequest { SeasonId = Season }));
        Assert.Equal(1, Lobby.ClearHistoryDBs!.Single().GroupId);
    }

    [Fact]
    public void Gems_open_two_battles_a_day()
    {
        // Pays the amount from the snapshot, which counts grown tickets too, so that none is left
        // for the entry below.
        guest.Do(static call => call.Ledger.Pay(CurrencyTypes.WorldRaidTicketA, call.Ledger.Snapshot.GetValue(CurrencyTypes.WorldRaidTicketA)));
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.GemBonus, 500);
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost, guest.Refusal(Entry(First)));
        Fight(First, 10, isTicket: false);
        Fight(First, 10, isTicket: false);
        // The third entry is refused for its count and not for want of gems, which would give
        // another code.
        Assert.Equal(WebAPIErrorCode.WorldRaidGemEnterCountLimitOver, guest.Refusal(Entry(First, isTicket: false)));
        Assert.Equal(2, guest.Ask<ResetableContentGetResponse>(new ResetableContentGetRequest()).ResetableContentValueDBs!
            .Single(static counter => counter.ResetableContentId.Type == ResetContentType.WorldRaidGemEnterCount).ContentValue);
        // The counter belongs to the day, so a day later gems open the door again.
        guest.Now = guest.Now.AddDays(1);
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(Entry(First, isTicket: false)));
    }
}
