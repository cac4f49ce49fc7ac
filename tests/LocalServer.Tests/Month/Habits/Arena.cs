namespace Zorv.LocalServer.Tests;

/// <summary>Lets all fights of the day pass unseen, and takes what her place has earned.</summary>
internal sealed class Arena : Habit
{
    /// <summary>Longer than the team rests after a fight.</summary>
    private const int SecondsForFight = 35;

    /// <summary>The weakest of three opponents may be so many levels above her team.</summary>
    private const int MostLevelsAhead = 8;

    /// <summary>A team here has arrived: there the best may be as strong as they like.</summary>
    private const int Summit = 10;

    public override OpenConditionContent Content => OpenConditionContent.Arena;

    public override void TakeFree()
    {
        if (Player.Ask<ArenaEnterLobbyRequest, ArenaEnterLobbyResponse>(new())?.ArenaPlayerInfoDB is not ArenaPlayerInfoDB place)
            return;
        if (place.DailyRewardActiveTime <= Player.Clock)
            Player.Ask<ArenaDailyRewardRequest, ArenaDailyRewardResponse>(new());
        if (place.CumulativeTimeReward > 0 || (Player.Clock - place.TimeRewardLastUpdateTime).TotalMinutes >= 1)
            Player.Ask<ArenaCumulativeTimeRewardRequest, ArenaCumulativeTimeRewardResponse>(new());
    }

    public override void UseTickets()
    {
        if (Account.GetCurrentCurrency(CurrencyTypes.ArenaTicket) == 0)
            return;
        Player.SaveTeam(EchelonType.ArenaAttack);
        Player.SaveTeam(EchelonType.ArenaDefence);
        while (Account.GetCurrentCurrency(CurrencyTypes.ArenaTicket) > 0)
        {
            var opponents = Player.Ask<ArenaOpponentListRequest, ArenaOpponentListResponse>(new())!.OpponentUserDBs!;
            var weakest = opponents.MinBy(LevelOf)!;
            if (weakest.Rank > Summit && LevelOf(weakest) > MonthTests.Strength + MostLevelsAhead)
                Player.Complain($"at place {weakest.Rank} the arena's weakest opponent has level {LevelOf(weakest):0}");
            Player.Ask<ArenaSyncEchelonSettingTimeRequest, ArenaSyncEchelonSettingTimeResponse>(new());
            var entry = Player.Ask<ArenaEnterBattlePart1Request, ArenaEnterBattlePart1Response>(new()
            {
                OpponentAccountServerId = weakest.AccountServerId,
                OpponentRank = weakest.Rank,
            });
            // The diary tells of the refusal.
            if (entry == null || Player.Ask<ArenaEnterBattlePart2Request, ArenaEnterBattlePart2Response>(new()
            {
                ArenaBattleDB = entry.ArenaBattleDB,
            }) is not ArenaEnterBattlePart2Response end)
                return;
            Player.CountArena(end.ArenaBattleDB!.BattleSummary!.IsPlayerWin);
            Player.Pass(SecondsForFight);
        }
    }

    private static double LevelOf(ArenaUserDB user) => user.TeamSettingDB.MainCharacters.Average(static student => student.Level);

    /// <summary>The pieces that only this shop has come first.</summary>
    public override void Buy() => Player.BuyAll(ShopCategoryType.Arena, 811, 813, 812, 814);
}
