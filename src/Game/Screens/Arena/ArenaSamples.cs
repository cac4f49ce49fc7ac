/*
 * Fills the shared account with made-up arena data, so that the screens can be drawn without a
 * server. Fill sets up the lobby and returns the response it has synced, and FillResult builds on
 * it with the answer to a won fight, for the popups that show results. History only returns
 * reports and reads the player's side from the account, so Fill has to run before it. Rewards and
 * battles left from an earlier sample are taken out before new data is synced.
 */
namespace Zorv.Screens;

/// <summary>A season under way, for pictures of the arena's screens.</summary>
internal static class ArenaSamples
{
    private const long Rank = 264;

    /// <summary>
    /// The order counts: the student team has to be there before its first adventure echelon can be
    /// copied for the arena below.
    /// </summary>
    public static ArenaEnterLobbyResponse Fill()
    {
        SampleAccount.FillTeam();
        // Countdowns ask it.
        _ = ClientTimeWatch.Instance;
        var account = ZorvAccount.Instance;
        account.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.ArenaTicket] = 3;
        account.AccountInfo.Nickname = GameSetting.Language == Language.Jp ? "灯台の先生" : "등대 선생님";
        account.AccountInfo.RepresentCharacterServerId = (int)SampleAccount.FirstStudent;
        DataManager.Need<ArenaData>().TryGetSeasonExcel(ServerClock.Now, out var season);
        var answer = new ArenaEnterLobbyResponse
        {
            ArenaPlayerInfoDB = new()
            {
                CurrentSeasonId = season.UniqueId,
                PlayerGroupId = 1,
                CurrentRank = Rank,
                SeasonRecord = 251,
                AllTimeRecord = 188,
                CumulativeTimeReward = 1840,
                TimeRewardLastUpdateTime = ServerClock.Now,
                BattleEnterActiveTime = ServerClock.Now.AddSeconds(24),
                DailyRewardActiveTime = ServerClock.Now.AddHours(5).AddMinutes(12),
            },
            OpponentUserDBs = [Opponent(219), Opponent(240), Opponent(257)],
            MapId = 1,
        };
        var arena = account.ArenaObject;
        // The three Take calls throw their results away. They only empty what an earlier
        // FillResult left, which would otherwise queue popups over a plain lobby.
        arena.TakeBattle();
        arena.TakeSeasonRewards();
        arena.TakeAllTimeRewards();
        arena.Sync(answer);
        // Attack and defence each get a copy of their own, so setting the type changes neither the
        // adventure team nor the other copy. Without such a team this step is skipped.
        if (account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1).DB is EchelonDB team)
            foreach (var type in new[] { EchelonType.ArenaAttack, EchelonType.ArenaDefence })
                account.EchelonInfo.Sync(new EchelonDB(team) { EchelonType = type });
        arena.DefenseUserDB.TeamSettingDB.MapId = 1;
        return answer;
    }

    /// <summary>
    /// Each call starts a new generator from the same seed, so the teams don't depend on how many
    /// were made before. The rank is what the callers vary.
    /// </summary>
    private static ArenaUserDB Opponent(long rank)
    {
        var team = ArenaDBService.MakeNPCArenaUserDB(ServerClock.Now, new PseudoRandom(0), 1, 1, rank)!;
        // The sample's own account has no number.
        team.AccountServerId = -1;
        return team;
    }

    /// <summary>A fight that was won, with a new record.</summary>
    public static void FillResult()
    {
        var lobby = Fill();
        var before = lobby.ArenaPlayerInfoDB!;
        // The player climbs from place 264 to 219, the first opponent's place in Fill. That beats
        // the season's 251 but not the all-time 188, which is carried over.
        var now = new ArenaPlayerInfoDB { CurrentRank = 219, SeasonRecord = 219, AllTimeRecord = before.AllTimeRecord };
        var record = new ParcelResultDB
        {
            DisplaySequence = [new(CurrencyTypes.Gold, 1200)],
            AccountCurrencyDB = ZorvAccount.Instance.CurrencyInfo.DBCache,
        };
        // One reward object serves for victory, season and all-time, so each result popup finds
        // something to show.
        ZorvAccount.Instance.ArenaObject.Sync(new ArenaEnterBattlePart2Response
        {
            ArenaPlayerInfoDB = now,
            AccountCurrencyDB = ZorvAccount.Instance.CurrencyInfo.DBCache,
            ArenaBattleDB = new() { BattleSummary = new() { Winner = GroupTag.Group01, ArenaSummary = new() { ArenaMapId = 1 } } },
            VictoryRewards = record,
            SeasonRewards = record,
            AllTimeRewards = record,
        });
    }

    public static List<ArenaDamageReportDB> History()
    {
        var me = ZorvAccount.Instance.ArenaObject.OffenseUserDB;
        // Runs six fights with opponents at places 210, 223, 236, 249, 262 and 275. The player
        // wins those with an even index and defends in fights 1 and 4. The ages grow fivefold,
        // from 8 minutes to 25,000, or about 17 days, so the list shows minutes, hours and days.
        return [.. Enumerable.Range(0, 6).Select(i =>
        {
            var (opponent, isAttacker) = (Opponent(210 + i * 13), i % 3 != 1);
            return new ArenaDamageReportDB
            {
                WinnerAccountServerId = i % 2 == 0 ? me.AccountServerId : -1,
                AttackerUserDB = isAttacker ? me : opponent,
                DefenderUserDB = isAttacker ? opponent : me,
                BattleEndTime = ServerClock.Now.AddMinutes(-8 * Math.Pow(5, i)),
                AttackerDamageReport = Damage(i),
                DefenderDamageReport = Damage(i + 3),
            };
        })];

        // Six students in order of id, after skipping up to three by the seed, deal 31000, 26300
        // and so on down to 7500. The two sides' seeds differ by 3, so they never start at the
        // same student.
        static Dictionary<long, long> Damage(int seed) =>
            DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Order().Skip(seed % 4).Take(6)
            .Select(static (student, place) => (student, place)).ToDictionary(static one => one.student, one => 31000L - one.place * 4700);
    }
}
