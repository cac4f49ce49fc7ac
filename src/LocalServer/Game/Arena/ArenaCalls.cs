/*
 * Connects the arena's requests to handlers that open an ArenaDesk for the call, let it do the
 * work and pack its state into the answer. Login and lobby bear a missing season and answer empty,
 * while the others go through ArenaDesk.Open, which throws. A player gets her place only in Enter,
 * so the lobby has to come first. A fight then runs from the opponent list through the forming
 * time to part 1, which hands it out, and part 2, which settles it.
 */
namespace Zorv.LocalServer;

/// <summary>The arena: opponents, fights in two steps, and what a place brings.</summary>
internal static class ArenaCalls
{
    public static void Register(GameServer server)
    {
        server.On<ArenaLoginRequest, ArenaLoginResponse>(static (call, _) =>
        {
            // Empty between seasons and also for a player who has never entered the lobby: login
            // doesn't join her.
            if (ArenaDesk.TryOpen(call) is not { Book.SeasonId: > 0 } desk)
                return new();
            desk.CatchUp();
            desk.Rehearse();
            return new() { ArenaPlayerInfoDB = desk.Show() };
        });
        server.On<ArenaEnterLobbyRequest, ArenaEnterLobbyResponse>(Enter);
        server.On<ArenaOpponentListRequest, ArenaOpponentListResponse>(static (call, _) =>
        {
            var desk = ArenaDesk.Open(call);
            desk.CatchUp();
            // ListOpponents has to stay first. It sets the time from which ListedUntil counts, and
            // initializers run in the order in which they are written.
            return new() { OpponentUserDBs = desk.ListOpponents(), PlayerRank = desk.Rank, AutoRefreshTime = desk.ListedUntil };
        });
        server.On<ArenaSyncEchelonSettingTimeRequest, ArenaSyncEchelonSettingTimeResponse>(static (call, _) =>
        {
            ArenaDesk.Open(call).BeginForming();
            return new() { EchelonSettingTime = call.Now };
        });
        server.On<ArenaSettingChangeRequest, ArenaSettingChangeResponse>(static (call, request) =>
        {
            var desk = ArenaDesk.Open(call);
            // The ground must fit the place held now. When the place changes later, the desk puts
            // the ground through MapFor again.
            if (!ArenaTeams.IsOpen(request.MapId, desk.Rank))
                throw new GameError(WebAPIErrorCode.ArenaCannotSetMap, $"The ground {request.MapId} is not open at place {desk.Rank}.");
            call.Change(Books.Arena).MapId = request.MapId;
            return new();
        });
        server.On<ArenaEnterBattlePart1Request, ArenaEnterBattlePart1Response>(static (call, request) =>
            new() { ArenaBattleDB = ArenaDesk.Open(call).Begin(request.OpponentRank, request.OpponentAccountServerId) });
        server.On<ArenaEnterBattlePart2Request, ArenaEnterBattlePart2Response>(static (call, request) =>
        {
            var desk = ArenaDesk.Open(call);
            // Only the number of the fight is read from the request, 0 if it names none. Settling
            // comes before the answer is built, since the player info and the purse must show what
            // it has changed.
            var outcome = desk.Settle(request.ArenaBattleDB?.ArenaBattleServerId ?? 0);
            return new()
            {
                ArenaBattleDB = outcome.Battle,
                ArenaPlayerInfoDB = desk.Show(),
                AccountCurrencyDB = call.Read(Books.Purse),
                VictoryRewards = outcome.Victory,
                SeasonRewards = outcome.Season,
                AllTimeRewards = outcome.AllTime,
            };
        });
        server.On<ArenaCumulativeTimeRewardRequest, ArenaCumulativeTimeRewardResponse>(static (call, _) =>
        {
            var desk = ArenaDesk.Open(call);
            desk.TakeTimeReward();
            // The amount is 0 by now, and the time is the end of the last whole minute that was
            // counted.
            return new() { TimeRewardAmount = desk.Book.TimeReward, TimeRewardLastUpdateTime = desk.Book.TimeRewardSince };
        });
        server.On<ArenaDailyRewardRequest, ArenaDailyRewardResponse>(static (call, _) =>
        {
            var desk = ArenaDesk.Open(call);
            desk.TakeDailyReward();
            return new() { DailyRewardActiveTime = desk.DailyRewardTime };
        });
        server.On<ArenaRankListRequest, ArenaRankListResponse>(static (call, request) =>
        {
            var desk = ArenaDesk.Open(call);
            // StartIndex counts from 0 and places from 1: index 0 with a count of 10 asks for
            // places 1 to 10.
            return new() { TopRankedUserDBs = [.. People(desk, request.StartIndex + 1L, request.Count)] };
        });
        server.On<ArenaHistoryRequest, ArenaHistoryResponse>(static (call, request) => new()
        {
            ArenaHistoryDBs = [],
            ArenaDamageReportDB = [.. ArenaDesk.Open(call).Book.History.Where(report => report.BattleEndTime < request.SearchStartDate)
                .OrderByDescending(static report => report.BattleEndTime).Take(request.Count)],
        });
    }

    /// <summary>Without a season the lobby shows that it is closed.</summary>
    private static ArenaEnterLobbyResponse Enter(ServerCall call, ArenaEnterLobbyRequest request)
    {
        // Asked separately because TryOpen gives null for a locked arena and for a missing season
        // alike, and only the first is an error here.
        if (!ListCalls.IsOpen(call, OpenConditionContent.Arena))
            throw new GameError(WebAPIErrorCode.OpenConditionClosed, "The arena isn't open to the player yet.");
        if (ArenaDesk.TryOpen(call) is not ArenaDesk desk)
            return new();
        // Does nothing for a newcomer, whose season is still 0; Join then gives her a place before
        // anything below reads it.
        desk.CatchUp();
        if (desk.Book.SeasonId == 0)
            desk.Join();
        desk.Rehearse();
        return new()
        {
            OpponentUserDBs = desk.ListOpponents(),
            ArenaPlayerInfoDB = desk.Show(),
            MapId = desk.Book.MapId,
            AutoRefreshTime = desk.ListedUntil,
        };
    }

    /// <summary>Places without anybody are left out: the client makes their teams up as the server does.</summary>
    private static IEnumerable<ArenaUserDB> People(ArenaDesk desk, long from, int count)
    {
        // At most 100 places are looked at, however many are asked for: from 51 with a count of
        // 200 it ends at 150, or at the last place of the ladder if that comes earlier.
        for (var place = Math.Max(1, from); place < from + Math.Min(count, 100) && place <= desk.Ladder.Last; place++)
            if (desk.Ladder.HolderOf(place) != 0)
                yield return desk.Teams.At(place);
    }
}
