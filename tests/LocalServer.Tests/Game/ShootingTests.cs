/*
 * Plays the shooter's entry, result, sweep, lobby and mission calls with a guest that is set up
 * anew for each test, at level 12 and with 60 points. A run is Enter followed by End with a
 * summary from Run; the fee is taken and the reward paid only with the result. The lobby's history
 * tells the best section of the current day, and that is what a sweep pays for.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The section shooter by calls alone.</summary>
public sealed class ShootingTests : IDisposable
{
    private const long Event = 82203, Normal = 822001, Hard = 822002;
    private const int Fee = 10;

    private readonly Guest guest = new() { Now = new(2026, 3, 21, 20, 0, 0) };

    public ShootingTests()
    {
        guest.Do(static call =>
        {
            // The level is kept in the account and again in the purse, so both are set alike.
            call.Ledger.Change(call.Ledger.Account).Level = 12;
            call.Change(Books.Purse).AccountLevel = 12;
        });
        Fill(60);
    }

    public void Dispose() => guest.Dispose();

    /// <summary>Since when they grow is noted, too: the guest is older than the season.</summary>
    private void Fill(long points) => guest.Do(call =>
    {
        var purse = call.Change(Books.Purse);
        purse.CurrencyDict[CurrencyTypes.ActionPoint] = points;
        // Points grow from this time on; an older one would add to them and spoil sums such as 60
        // - Fee.
        purse.UpdateTimeDict[CurrencyTypes.ActionPoint] = call.Now;
    });

    private long Points => guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint];

    private long Gold => guest.Purse.CurrencyDict[CurrencyTypes.Gold];

    private void Enter(long stage = Normal) =>
        guest.Ask<MiniGameShootingBattleEnterResponse>(new MiniGameShootingBattleEnterRequest { EventContentId = Event, UniqueId = stage });

    /// <summary>
    /// The defaults make a run that can be accepted: 30 seconds a section, five sections in all,
    /// and a win that holds only at the fifth. Tests that want a refusal spoil one value.
    /// </summary>
    private static MiniGameShootingBattleResultRequest Run(int section, bool isWin = false, long stage = Normal) => new()
    {
        Summary = new()
        {
            EventContentId = Event,
            StageId = stage,
            PlayerCharacterId = 1,
            SectionCount = 5,
            ArriveSection = section,
            ProgressedTimeSec = 30 * section,
            LeftTimeSec = 20,
            KillEnemies = { [11] = 4 },
            IsWin = isWin,
        },
    };

    private List<ParcelInfo> End(MiniGameShootingBattleResultRequest run) =>
        guest.Ask<MiniGameShootingBattleResultResponse>(run).ParcelResultDB!.DisplaySequence!;

    private List<MiniGameShootingHistoryDB> Today => guest.Ask<MiniGameShootingLobbyResponse>(
        new MiniGameShootingLobbyRequest { EventContentId = Event }).HistoryDBs!;

    private MiniGameShootingSweepRequest Again(long count, long stage = Normal) =>
        new() { EventContentId = Event, UniqueId = stage, SweepCount = count };

    [Fact]
    public void The_result_takes_the_fee_and_pays_for_the_section_reached()
    {
        Enter();
        Assert.Equal(60, Points);
        var gold = Gold;
        Assert.Contains(End(Run(3)), static reward => reward.Key.Type == ParcelType.Currency && reward.Amount == 1200);
        Assert.Equal((60 - Fee, gold + 1200), (Points, Gold));
        // The result has closed the entry, so it cannot be handed in again without a new one.
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, guest.Refusal(Run(3)));

        // The best of the day is what can be swept.
        Enter();
        End(Run(1));
        Assert.Equal((3L, false), (Today.Single().ArriveSection, Today.Single().IsClearToday));
        Enter();
        End(Run(5, isWin: true));
        Assert.Equal((5L, true), (Today.Single().ArriveSection, Today.Single().IsClearToday));
        gold = Gold;
        Assert.Equal(2, guest.Ask<MiniGameShootingSweepResponse>(Again(2)).Rewards!.Count);
        // Three runs and two sweeps make five fees, so 10 points are left. Each sweep pays the
        // 2300 of the fifth section.
        Assert.Equal((60 - 5 * Fee, gold + 2 * 2300), (Points, Gold));
    }

    [Fact]
    public void What_nobody_can_have_played_is_refused_and_the_entry_stays_open()
    {
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, guest.Refusal(Run(1)));
        Enter();
        var tooLong = Run(2);
        // Two sections pass with Run's 60 seconds and not with 100, while five pass with 150, so
        // the bound follows the section reached.
        tooLong.Summary!.ProgressedTimeSec = 100;
        var endless = Run(2);
        // NaN is neither smaller nor larger than any number, so a check for too little or too much
        // would not catch it.
        endless.Summary!.LeftTimeSec = float.NaN;
        var stranger = Run(2);
        stranger.Summary!.PlayerCharacterId = 99;
        foreach (var run in new[] { Run(0), Run(6), Run(4, isWin: true), Run(2, stage: Hard), tooLong, endless, stranger, new() })
            Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, guest.Refusal(run));
        // Eight refusals have cost no points, and the next call shows that the entry is still
        // there.
        Assert.Equal(60, Points);
        End(Run(2));
        foreach (var count in new[] { 0, -1, long.MaxValue })
            Assert.Equal(WebAPIErrorCode.MiniGameShootingCannotSweep, guest.Refusal(Again(count)));
        Assert.Equal(WebAPIErrorCode.MiniGameShootingCannotSweep, guest.Refusal(Again(1, Hard)));
        // Six sweeps cost 60 and only 50 points are left after the one run. The count itself is in
        // order, hence the other code.
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost, guest.Refusal(Again(6)));
        Assert.Equal(60 - Fee, Points);
    }

    [Fact]
    public void A_run_that_cannot_be_paid_is_neither_begun_nor_rewarded()
    {
        Enter();
        // The purse could pay at the entry and no longer can at the result, so the price has to be
        // checked at both.
        Fill(Fee - 1);
        var gold = Gold;
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost, guest.Refusal(Run(2)));
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost,
            guest.Refusal(new MiniGameShootingBattleEnterRequest { EventContentId = Event, UniqueId = Normal }));
        Assert.Equal(gold, Gold);
        Assert.Empty(Today);
    }

    [Fact]
    public void A_run_over_four_o_clock_counts_for_the_new_day()
    {
        Enter();
        End(Run(4));
        guest.Now = new(2026, 3, 22, 3, 58, 0);
        Enter();
        guest.Now = new(2026, 3, 22, 4, 1, 0);
        // 03:58 still belongs to the day of Run(4). At four the row starts over at 0, and the run
        // begun before it counts as 2 for the new day.
        Assert.Equal(0, Today.Single().ArriveSection);
        End(Run(2));
        Assert.Equal(2, Today.Single().ArriveSection);
        // The season's last run may end after it.
        guest.Now = new(2026, 4, 1, 3, 58, 0);
        guest.LogIn();
        Enter();
        guest.Now = new(2026, 4, 1, 4, 1, 0);
        // The entry was made while the season ran, and that is enough for its result. A new entry
        // is refused.
        End(Run(1));
        Assert.Equal(WebAPIErrorCode.MiniGameStageIsNotOpen,
            guest.Refusal(new MiniGameShootingBattleEnterRequest { EventContentId = Event, UniqueId = Normal }));
    }

    [Fact]
    public void Missions_count_streets_that_were_left_behind()
    {
        // Keeps the last two digits of each mission's id, so that the lists below stay short.
        List<long> Done() => [.. guest.Ask<MiniGameMissionListResponse>(new MiniGameMissionListRequest { EventContentId = Event }).ProgressDBs!
            .Where(static progress => progress.Complete).Select(static progress => progress.MissionUniqueId % 100).Order()];
        List<NotificationEventReddot> Signs() => guest.Ask<NotificationEventContentReddotResponse>(new NotificationEventContentReddotRequest())
            .Reddots!.GetValueOrDefault(Event) ?? [];
        Assert.Empty(Signs());
        Enter();
        End(Run(3));
        Assert.Equal([1], Done());
        Assert.Equal([NotificationEventReddot.MiniGameMissionComplete], Signs());
        Enter(Hard);
        End(Run(5, isWin: true, Hard));
        // The 1 earned on the other stage stays done while this run adds to it.
        Assert.Equal([1, 3, 4, 12, 16], Done());
        Enter();
        var hidden = Run(5, isWin: true);
        hidden.Summary!.PlayerCharacterId = 3;
        End(hidden);
        Assert.Equal([1, 2, 3, 4, 12, 13, 16], Done());
    }
}
