/*
 * Runs one caller's arena for the length of a call: her entry, her list of opponents, her own
 * attacks, the attacks on her and the rewards of her place. Her state lies in Book, while her
 * place lies in the ladder that all accounts share. CatchUp brings both up to date and belongs
 * before anything that shows them. An own attack goes through ListOpponents, BeginForming, Begin
 * and Settle, each leaving in Book what the next one checks. Own attacks and attacks on her both
 * end in TryFight, Remember and, if places change, Move.
 */
namespace Zorv.LocalServer;

/// <summary>What a fight has brought. Records pay only when one falls.</summary>
internal sealed record ArenaOutcome(ArenaBattleDB Battle, ParcelResultDB? Victory, ParcelResultDB? Season, ParcelResultDB? AllTime);

/// <summary>
/// The caller's season in the arena. Fights are fought here, too, from the stored teams and seed: what the client says of their end isn't
/// asked.
/// </summary>
internal sealed class ArenaDesk
{
    /// <summary>Attacks on the caller's team: so many a day, and so many after however long an absence.</summary>
    private const int AttacksADay = 3;

    /// <summary>
    /// Counted in fights, on top of the limit in days that Remember applies first.
    /// </summary>
    private const int LongestHistory = 50;

    private readonly ServerCall call;

    private ArenaDesk(ServerCall call, ArenaSeasonExcel season)
    {
        this.call = call;
        Ladder = new(call, season);
        Teams = new(call, Ladder);
        Book = call.Read(Books.Arena);
    }

    public ArenaLadder Ladder { get; }

    public ArenaTeams Teams { get; }

    /// <summary>
    /// Public methods that write to it call call.Change(Books.Arena) first; the private helpers
    /// rely on their caller having done so.
    /// </summary>
    public ArenaBook Book { get; }

    /// <summary>
    /// Asked from the ladder at each reading, so it gives the new place right after Enter or Swap.
    /// Whoever needs the old place must use it before the move.
    /// </summary>
    public long Rank => Ladder.PlaceOf(call.Account);

    private static ConstArenaExcel Constants => ConstData.ArenaData;

    private static ArenaData Data => DataManager.Need<ArenaData>();

    /// <summary>Null between seasons, and before the arena opens to the player.</summary>
    public static ArenaDesk? TryOpen(ServerCall call) =>
        Data.TryGetSeasonExcel(call.Now, out var season) && ListCalls.IsOpen(call, OpenConditionContent.Arena) ? new(call, season) : null;

    /// <summary>Only after a first visit of the lobby.</summary>
    public static ArenaDesk Open(ServerCall call)
    {
        // TryOpen gives null for a player to whom the arena isn't open, too, so she gets this same
        // error.
        var desk = TryOpen(call) ?? throw new GameError(WebAPIErrorCode.ArenaNoSeasonAvailable, "The arena is closed.");
        return desk.Book.SeasonId != 0 ? desk : throw new GameError(WebAPIErrorCode.ArenaInfoNotFound, "The player has no place yet.");
    }

    /// <summary>What others are told of an account; null while it has no place.</summary>
    public static long? PlaceOf(ServerCall call, long account) =>
        Data.TryGetSeasonExcel(call.Now, out var season) && new ArenaLadder(call, season).PlaceOf(account) is > 0 and var place ? place : null;

    /// <summary>Days begin at 04:00.</summary>
    public static DateTime DayOf(DateTime time) => time.AddHours(-4).Date;

    /// <summary>The same number for all calls of that day.</summary>
    public static int Luck(DateTime day, long of, int turn = 0) =>
        (int)(XXHashService.CalculateHash($"{day:yyyyMMdd} {of} {turn}") & int.MaxValue);

    // Coming in.

    /// <summary>Settles what has happened since the last visit.</summary>
    public void CatchUp()
    {
        if (Book.SeasonId == 0)
            return;
        call.Change(Books.Arena);
        // The order matters. The open fight may change the place that is then attacked, and the
        // season closes last because attacks from before its end still count for the place it
        // pays.
        if (Book.Begun != null)
            SettleBegun();
        FightAttackers();
        if (IsOfOldSeason)
            CloseSeason();
    }

    /// <summary>The last place, a ground that is open there, and the first mission team for both sides.</summary>
    public void Join()
    {
        // Enter has to run before Rank is read, as the records and the ground are taken from the
        // new place. The times start at now, so nothing is earned and no attack is fought for the
        // time before she came.
        call.Change(Books.Arena);
        Ladder.Enter(call.Account);
        Book.SeasonId = Ladder.Season.UniqueId;
        Book.SeasonRecord = Rank;
        Book.AllTimeRecord = Rank;
        Book.TimeRewardSince = call.Now;
        Book.DailyRewardTaken = call.Now;
        Book.AttackedUntil = call.Now;
        Book.MapId = Data.GetArenaOpenMapUniqueIdByRank(Rank);
        var teams = call.Change(Books.Echelons);
        // Without a filled first team nothing is copied, and Begin refuses to start until she has
        // set up both arena teams herself.
        if (teams.Find(static team => team is { EchelonType: EchelonType.Adventure, EchelonNumber: 1 }) is not EchelonDB first
            || first.MainSlotServerIds.TrueForAll(static id => id == 0))
            return;
        // A team that she already has for a side is kept.
        foreach (var type in new[] { EchelonType.ArenaAttack, EchelonType.ArenaDefence })
            if (!teams.Exists(team => team.EchelonType == type))
                teams.Add(new EchelonDB(first) { AccountServerId = call.Account, EchelonType = type, EchelonNumber = 1 });
    }

    /// <summary>
    /// Season 0 would count as old, too, so this is asked only once she has joined: CatchUp returns
    /// before it, and Begin is reached through Open.
    /// </summary>
    private bool IsOfOldSeason => Book.SeasonId != Ladder.Season.UniqueId;

    /// <summary>
    /// A season that is no longer in the tables has ended at the earliest time there is, so
    /// FightAttackers closes it before the next attack.
    /// </summary>
    private DateTime EndOfItsSeason =>
        Data.TryGetSeasonExcel(Book.SeasonId, out var season) ? TimeService.Parse(season.SeasonEndDate) : DateTime.MinValue;

    /// <summary>
    /// Pays for the place held at this moment, so it must run before any move that belongs to the
    /// new season. The season record starts again from that place; the all-time record stays.
    /// </summary>
    private void CloseSeason()
    {
        if (Data.GetArenaSeasonCloseReward(Book.SeasonId, Rank) is { Count: > 0 } rewards)
            call.Send(MailType.ArenaSeasonClose, rewards);
        Book.SeasonId = Ladder.Season.UniqueId;
        Book.SeasonRecord = Rank;
    }

    public ArenaPlayerInfoDB Show() => new()
    {
        CurrentSeasonId = Ladder.Season.UniqueId,
        PlayerGroupId = ArenaLadder.Group,
        CurrentRank = Rank,
        SeasonRecord = Book.SeasonRecord,
        AllTimeRecord = Book.AllTimeRecord,
        CumulativeTimeReward = Book.TimeReward,
        TimeRewardLastUpdateTime = Book.TimeRewardSince,
        BattleEnterActiveTime = Book.RestsUntil,
        DailyRewardActiveTime = DailyRewardTime,
    };

    /// <summary>
    /// Depends on the place as well as on the last taking, so a move can change it. TakeDailyReward
    /// refuses while it lies ahead of now.
    /// </summary>
    public DateTime DailyRewardTime => ArenaDBService.CalcAllowToReceiveDailyRewardDate(call.Now, Book.DailyRewardTaken, Rank);

    /// <summary>Before the player taps: whatever she taps next may bring fights.</summary>
    public void Rehearse()
    {
        // Without a defence team there is nobody to rehearse with. Place 5 is paired with place 4,
        // but place 1 with place 2, as nobody stands ahead of it.
        if (Teams.OfAccount(call.Account, EchelonType.ArenaDefence, Rank) is not ArenaUserDB own)
            return;
        var other = Teams.At(Rank == 1 ? 2 : Rank - 1);
        call.Server.Tables.Rehearse(() => ArenaBattleSetting.Create(own, other, 0));
    }

    // Opponents.

    /// <summary>One from each stretch ahead; at the top the nearest others.</summary>
    public List<ArenaUserDB> ListOpponents()
    {
        call.Change(Books.Arena);
        // Keeps the places distinct and in order, the best first.
        var places = new SortedSet<long>();
        for (var i = 0; i < Constants.RelativeOpponentRankStartLength; i++)
        {
            var ahead = call.Random.NextIncludeMax((int)Constants.RelativeOpponentRankStart(i), (int)Constants.RelativeOpponentRankEnd(i));
            // Never her own place or one behind it. At place 1 this gives 0 or less, which sends
            // the search to the places behind her.
            var place = Math.Min(Rank - 1, ArenaDBService.CalcRelativeRank(ahead, Rank, Ladder.Last));
            // A place that is taken gives way to the next better one; reaching 0 means that none
            // is free ahead.
            while (place > 0 && places.Contains(place))
                place--;
            // Takes the first free place behind her. At place 1 with three stretches the list
            // becomes 2, 3 and 4, because each round finds the earlier ones taken.
            for (var other = Rank + 1; place < 1; other++)
                place = places.Contains(other) ? 0 : other;
            places.Add(place);
        }
        // The holder is kept with the place, so that Begin can tell when somebody else has taken
        // it since.
        Book.Opponents = [.. places.Select(place => new ListedOpponent(place, Ladder.HolderOf(place)))];
        Book.ListedAt = call.Now;
        return [.. places.Select(Teams.At)];
    }

    public DateTime ListedUntil => Book.ListedAt.AddMilliseconds(Constants.AutoRefreshIntervalMilliSeconds);

    public void BeginForming()
    {
        // Forming may begin only while the list is fresh. The time set below starts a second
        // limit, which Begin checks.
        if (ListedUntil < call.Now)
            throw new GameError(WebAPIErrorCode.ArenaRefreshTimeOver, "The list of opponents is too old.");
        call.Change(Books.Arena).FormingSince = call.Now;
    }

    // Fights.

    /// <summary>Hands out both teams and the seed. Asking again for a fight that isn't settled brings the same one.</summary>
    public ArenaBattleDB Begin(long place, long account)
    {
        call.Change(Books.Arena);
        // A fight against somebody else is fought out first, so the checks below already see the
        // place and the rest that it leaves.
        if (Book.Begun is ArenaBattleDB begun)
        {
            if (begun.DefendingUserDB!.Rank == place && begun.DefendingUserDB.AccountServerId == account)
                return begun;
            SettleBegun();
        }
        if (Book.FormingSince.AddMilliseconds(Constants.EchelonSettingIntervalMilliSeconds) < call.Now)
            throw new GameError(WebAPIErrorCode.ArenaEchelonSettingTimeOver, "The time to set up a team is over.");
        if (Book.Opponents.Find(listed => listed.Place == place) is not ListedOpponent opponent)
            throw new GameError(WebAPIErrorCode.ArenaOpponentRankInvalid, $"Place {place} is not on the list.");
        // Refuses when she has come to hold that place herself, when its holder has changed since
        // the list was made, or when the client names another account than the list. Made-up teams
        // pass with account 0.
        if (place == Rank || Ladder.HolderOf(place) != opponent.Account || opponent.Account != account)
            throw new GameError(WebAPIErrorCode.ArenaDefenderRankChange, $"Somebody else holds place {place} now.");
        if (Book.RestsUntil > call.Now)
            throw new GameError(WebAPIErrorCode.ArenaAttackCoolTime, "The team rests.");
        // Only the attack team fights here, but the defence team must exist as well, since
        // DefendAgainst skips a player without one.
        if (Teams.OfAccount(call.Account, EchelonType.ArenaAttack, Rank) is not ArenaUserDB own
            || Teams.OfAccount(call.Account, EchelonType.ArenaDefence, Rank) == null)
            throw new GameError(WebAPIErrorCode.ArenaNeedFormationSetting, "Two teams are needed, one for each side.");
        // Only checked here; the ticket is paid when the fight is settled.
        if (!call.Ledger.CanPay(EntryFee))
            throw new GameError(WebAPIErrorCode.AccountCurrencyCannotAffordCost, "There is no ticket left.");
        // It has ended while she looked at her opponents.
        if (IsOfOldSeason)
            CloseSeason();
        // The teams and the seed are fixed now, but the fight is calculated only when it is
        // settled.
        return Book.Begun = Record(own, Teams.At(place), call.Now, call.Random.Next(int.MaxValue));
    }

    private static ParcelCost EntryFee => new([ArenaData.ArenaConstEnterParcelInfo]);

    /// <summary>
    /// Both times are the same at first. An own attack gets its real end in SettleBegun, while an
    /// attack on the caller keeps the time that was drawn for it.
    /// </summary>
    private ArenaBattleDB Record(ArenaUserDB attacker, ArenaUserDB defender, DateTime at, long seed) => new()
    {
        ArenaBattleServerId = call.NextNumber(),
        Season = Ladder.Season.UniqueId,
        Group = ArenaLadder.Group,
        BattleStartTime = at,
        BattleEndTime = at,
        Seed = seed,
        AttackingUserDB = attacker,
        DefendingUserDB = defender,
    };

    /// <summary>The fight that was handed out, once.</summary>
    public ArenaOutcome Settle(long battleId)
    {
        // With no open fight the left side is null, which differs from every number, so settling
        // twice ends here.
        if (Book.Begun?.ArenaBattleServerId != battleId)
            throw new GameError(WebAPIErrorCode.ArenaNotFoundBattle, $"There is no open fight {battleId}.");
        return SettleBegun() ?? throw new GameError(WebAPIErrorCode.ArenaBattleFail, "That fight has no end.");
    }

    /// <summary>
    /// Callers make sure that a fight is open. Null means that it broke off; then there is no fee,
    /// no rest and no entry in the history.
    /// </summary>
    private ArenaOutcome? SettleBegun()
    {
        call.Change(Books.Arena);
        var battle = Book.Begun!;
        // Cleared before the fight is run, so one that breaks off isn't met again at the next
        // visit.
        Book.Begun = null;
        if (!TryFight(battle))
            return null;
        // A night may lie between its beginning and now; what then isn't there can't be taken.
        if (call.Ledger.CanPay(EntryFee))
            call.Ledger.Pay(EntryFee);
        battle.BattleEndTime = call.Now;
        // The rest counts from the settling, not from the beginning, and follows a defeat as well
        // as a victory.
        Book.RestsUntil = call.Now.AddMilliseconds(Constants.AttackCoolTime);
        Remember(battle);
        call.Did(MissionCompleteConditionType.Achieve_JoinArenaCount);
        if (!battle.BattleSummary!.IsPlayerWin)
            return new(battle, null, null, null);
        call.Did(MissionCompleteConditionType.Reset_ArenaVictoryCount);
        call.Ledger.Give(Data.GetAttackVictoryRewards());
        // Only a better place is taken over: from 20, a victory over 15 moves her to 15, while one
        // over 25 brings just the victory reward.
        if (battle.DefendingUserDB!.Rank < Rank)
            Move(battle.DefendingUserDB.Rank);
        // Rank is the new place here and the record still the old one. With a record of 20 and a
        // new place of 15, the rewards are asked for 15 against 20; the records may be lowered
        // only after both have been paid.
        var ofSeason = Rank < Book.SeasonRecord
            ? GiveRecord(Data.GetSeasonRecordRewardParcelInfoList(Rank, Book.SeasonRecord)) : null;
        var ofAllTime = Rank < Book.AllTimeRecord
            ? GiveRecord(Data.GetOverallRecordRewardParcelInfoList(Rank, Book.AllTimeRecord)) : null;
        Book.SeasonRecord = Math.Min(Rank, Book.SeasonRecord);
        Book.AllTimeRecord = Math.Min(Rank, Book.AllTimeRecord);
        return new(battle, call.Ledger.Result, ofSeason, ofAllTime);
    }

    /// <summary>The client shows it in a popup of its own and takes over the purse alone.</summary>
    private ParcelResultDB GiveRecord(List<ParcelInfo> rewards)
    {
        // The same totals are given and shown, so the popup matches what she gets.
        rewards = ParcelService.Total(rewards);
        foreach (var reward in rewards)
            call.Ledger.GiveUnseen(reward);
        return new() { DisplaySequence = rewards };
    }

    /// <summary>One that breaks off doesn't count.</summary>
    private bool TryFight(ArenaBattleDB battle)
    {
        // Only a BattleException counts as a fight that breaks off; other errors go on to the
        // caller. After false the summary must not be read, as it may be missing.
        try
        {
            battle.BattleSummary = call.Server.Tables.Fight(ArenaBattleSetting.Create(battle));
            return true;
        }
        catch (BattleException error)
        {
            Log.Error($"The arena fight {battle.ArenaBattleServerId}", error);
            return false;
        }
    }

    /// <summary>What the old place has earned stays.</summary>
    private void Move(long place)
    {
        // Gathered before the swap because the reward is calculated from Rank: minutes spent at
        // place 20 must not be paid as minutes at 15. The ground is chosen after it, for the new
        // place.
        GatherTimeReward();
        Ladder.Swap(Rank, place);
        Book.MapId = ArenaTeams.MapFor(Book.MapId, Rank);
    }

    /// <summary>
    /// Needs a fight with a summary, so it is called only after TryFight has succeeded. A winner
    /// with account 0 is a made-up team.
    /// </summary>
    private void Remember(ArenaBattleDB battle)
    {
        Book.History.Add(new()
        {
            ArenaBattleServerId = battle.ArenaBattleServerId,
            WinnerAccountServerId = (battle.BattleSummary!.IsPlayerWin ? battle.AttackingUserDB : battle.DefendingUserDB)!.AccountServerId,
            AttackerUserDB = WithoutTeam(battle.AttackingUserDB!),
            DefenderUserDB = WithoutTeam(battle.DefendingUserDB!),
            BattleEndTime = battle.BattleEndTime,
            AttackerDamageReport = Damage(battle.BattleSummary.Group01Summary),
            DefenderDamageReport = Damage(battle.BattleSummary.Group02Summary),
        });
        Book.History.RemoveAll(report => report.BattleEndTime.AddDays(Constants.TimeSpanInDaysForBattleHistory) < call.Now);
        // Drops from the front, where the entries added first are: with 51 one goes, with 50 or
        // fewer none.
        Book.History.RemoveRange(0, Math.Max(0, Book.History.Count - LongestHistory));
    }

    /// <summary>
    /// Leaves out the characters; the place is the one held when the fight was recorded, not the
    /// one after it.
    /// </summary>
    private static ArenaUserDB WithoutTeam(ArenaUserDB user) => new()
    {
        AccountServerId = user.AccountServerId,
        RepresentCharacterUniqueId = user.RepresentCharacterUniqueId,
        NickName = user.NickName,
        Rank = user.Rank,
        Level = user.Level,
    };

    /// <summary>
    /// Heroes and supporters are added up by id, as a dictionary can't take the same key twice: 300
    /// and 200 from one id become 500. A missing side gives an empty table.
    /// </summary>
    private static Dictionary<long, long> Damage(GroupSummary? side) => (side?.Heroes.Concat(side.Supporters) ?? [])
        .GroupBy(static hero => hero.HeroId)
        .ToDictionary(static hero => hero.Key, static hero => hero.Sum(one => one.SumAllDamageGiven(BattleEntityType.Character, true)));

    // Attacks on the caller's team, while she is away.

    private void FightAttackers()
    {
        // Luck gives the same draws for a day at each visit, so the attacks don't depend on how
        // often she looks in. A draw of 30005 isn't divisible by 4, so there is an attack; 30005 /
        // 4 % 1440 is 301 minutes, which puts it at 09:01. A draw that is divisible by 4 brings
        // none.
        var times = new List<(DateTime Time, int Luck)>();
        // Looks back two days at most, however long she was away.
        var earliest = Book.AttackedUntil < call.Now.AddDays(-2) ? call.Now.AddDays(-2) : Book.AttackedUntil;
        for (var day = DayOf(earliest); day <= DayOf(call.Now); day = day.AddDays(1))
            for (var turn = 0; turn < AttacksADay; turn++)
                if (Luck(day, call.Account, turn) is var luck && luck % 4 != 0)
                    times.Add((day.AddHours(4).AddMinutes(luck / 4 % 1440), luck));
        // The first day may hold attacks from before the start, which are dropped here. The start
        // is excluded and now is included, so an attack isn't fought again at the next visit. Of
        // the rest only the latest three are fought, in the order of their times.
        foreach (var (time, luck) in times.Where(one => one.Time > earliest && one.Time <= call.Now)
            .OrderBy(static one => one.Time).TakeLast(AttacksADay))
        {
            // The season pays for the place at its end.
            if (IsOfOldSeason && time >= EndOfItsSeason)
                CloseSeason();
            // The attacker comes from just behind her, and Rank is read anew because the attack
            // before may have moved her. At place 40 a draw of 30005 gives 5 % 3 = 2, so place 43
            // attacks. Below place 12 the divisor is held at 1, and the next place attacks.
            DefendAgainst(Rank + 1 + luck / 6000 % Math.Max(1, Rank / 12), time, luck);
        }
        Book.AttackedUntil = call.Now;
    }

    /// <summary>
    /// Goes on only if the place exists, is empty or held by an account that Neighbour knows, and
    /// the caller has a defence team.
    /// </summary>
    private void DefendAgainst(long place, DateTime time, int luck)
    {
        // Other players attack for themselves.
        if (place > Ladder.Last || Ladder.HolderOf(place) is > 0 and var holder && Neighbour.Find(holder) == null
            || Teams.OfAccount(call.Account, EchelonType.ArenaDefence, Rank) is not ArenaUserDB own)
            return;
        // The caller is the defender here, and the draw serves as the seed, too.
        var battle = Record(Teams.At(place), own, time, luck);
        if (!TryFight(battle))
            return;
        Remember(battle);
        // The player of the summary is the attacker, so a win here is the caller's defeat: she
        // falls back to the attacker's place, and Move swaps the two.
        if (battle.BattleSummary!.IsPlayerWin)
            Move(place);
        else
            call.Send(MailType.ArenaDefenseVictory, Data.GetDefenseVictoryRewards());
    }

    // Rewards of a place.

    /// <summary>Whole minutes are counted; the rest of one goes on counting.</summary>
    private void GatherTimeReward()
    {
        Book.TimeReward = ArenaDBService.CalculateCumulativeTimeReward(Rank, Book.TimeReward, call.Now, Book.TimeRewardSince)?.Amount ?? 0;
        // Must follow the calculation, which needs the old start. From 10:00:00 to 10:07:40 the
        // start moves to 10:07:00, and 40 seconds are left for the next time.
        Book.TimeRewardSince = Book.TimeRewardSince.AddMinutes((long)(call.Now - Book.TimeRewardSince).TotalMinutes);
    }

    public void TakeTimeReward()
    {
        call.Change(Books.Arena);
        GatherTimeReward();
        // The second calculation covers no time at all; it only turns the gathered amount into a
        // parcel that can be given.
        if (Book.TimeReward <= 0
            || ArenaDBService.CalculateCumulativeTimeReward(Rank, Book.TimeReward, call.Now, call.Now) is not ParcelInfo reward)
            throw new GameError(WebAPIErrorCode.ArenaRewardNotExist, "Nothing has gathered yet.");
        // The start of counting stays where GatherTimeReward has put it, so the begun minute isn't
        // lost.
        Book.TimeReward = 0;
        call.Ledger.Give([reward]);
    }

    public void TakeDailyReward()
    {
        if (DailyRewardTime > call.Now)
            throw new GameError(WebAPIErrorCode.ArenaDailyRewardAlreadyBeenReceived, "The next one comes later.");
        // Checked before the time is written, so a place that earns nothing doesn't use up the
        // day's reward.
        if (Data.GetDailyRewardParcelInfoList(Rank) is not { Count: > 0 } rewards)
            throw new GameError(WebAPIErrorCode.ArenaRewardNotExist, $"Place {Rank} earns nothing.");
        call.Change(Books.Arena).DailyRewardTaken = call.Now;
        call.Ledger.Give(rewards);
    }
}
