namespace Zorv.LocalServer;

/// <summary>The seasonal raid: one boss that comes back with each season in turn.</summary>
internal static class RaidCalls
{
    private static RaidDesk Desk(ServerCall call) => new(call, ContentType.Raid);

    public static void Register(GameServer server)
    {
        server.On<RaidLoginRequest, RaidLoginResponse>(static (call, _) =>
        {
            var (canReceive, ranking, tier) = Desk(call).LogIn();
            return new() { SeasonType = Desk(call).SeasonType, CanReceiveRankingReward = canReceive, Ranking = ranking, Tier = tier };
        });
        var shared = new AnyRaidCalls(server, ContentType.Raid);
        shared.Lobby<RaidLobbyRequest, RaidLobbyResponse, SingleRaidLobbyInfoDB>();
        shared.CreateBattle<RaidCreateBattleRequest, RaidCreateBattleResponse>();
        shared.EnterBattle<RaidEnterBattleRequest, RaidEnterBattleResponse>();
        shared.EndBattle<RaidEndBattleRequest, RaidEndBattleResponse>();
        shared.GiveUp<RaidGiveUpRequest, RaidGiveUpResponse>();
        shared.Sweep<RaidSweepRequest, RaidSweepResponse>(static request => (request.UniqueId, request.SweepCount));
        shared.SeasonReward<RaidSeasonRewardRequest, RaidSeasonRewardResponse>();
        shared.RankingReward<RaidRankingRewardRequest, RaidRankingRewardResponse>();
        server.On<RaidOpponentListRequest, RaidOpponentListResponse>(static (call, request) =>
        {
            var desk = Desk(call);
            return new()
            {
                OpponentUserDBs = desk.Opponents<SingleRaidUserDB>(request.Rank, request.Score, request.IsUpper, request.SearchType,
                    (shown, player) => shown.RaidTeamSettingDB = desk.TeamsOf(player, player.Points.Keys.First())[^1]),
            };
        });
        server.On<RaidGetBestTeamRequest, RaidGetBestTeamResponse>(static (call, request) =>
            new() { RaidTeamSettingDBs = Desk(call).BestTeams(request.SearchAccountId).Values.First() });
        RegisterLists(server);
        server.On<CafeTrophyHistoryRequest, CafeTrophyHistoryResponse>(static (call, _) => new()
        {
            RaidSeasonRankingHistoryDBs = [.. Desk(call).Places(), .. new RaidDesk(call, ContentType.EliminateRaid).Places()],
        });
    }

    private static void RegisterLists(GameServer server)
    {
        server.On<RaidListRequest, RaidListResponse>(static (call, request) => new()
        {
            CreateRaidDBs = Desk(call).Rooms(request.RaidBossGroup, request.RaidDifficulty),
            EnterRaidDBs = [],
            ListRaidDBs = [],
        });
        server.On<RaidSearchRequest, RaidSearchResponse>(static (call, request) => new() { RaidDBs = Desk(call).Search(request.SecretCode) });
        server.On<RaidDetailRequest, RaidDetailResponse>(static (call, request) =>
        {
            var (detail, used) = Desk(call).Detail(request.RaidServerId);
            return new() { RaidDetailDB = detail, ParticipateCharacterServerIds = used };
        });
        server.On<RaidCompleteListRequest, RaidCompleteListResponse>(static (call, _) => Desk(call).Finished());
        server.On<RaidRewardRequest, RaidRewardResponse>(static (call, request) =>
        {
            var (points, best) = Desk(call).TakeFinished(request.RaidServerId, WebAPIErrorCode.RaidRewardDataNotFound);
            return new() { RankingPoint = points, BestRankingPoint = best };
        });
        server.On<RaidRewardAllRequest, RaidRewardAllResponse>(static (call, _) =>
        {
            Desk(call).TakeFinished(null, WebAPIErrorCode.RaidCompleteListEmpty);
            return new();
        });
        server.On<RaidBattleUpdateRequest, RaidBattleUpdateResponse>(static (call, request) => new()
        {
            RaidBattleDB = Desk(call).Report(request.RaidServerId, request.RaidBossIndex, request.CumulativeDamage, request.CumulativeGroggyPoint),
        });
    }
}

/// <summary>The eliminate raid: three bosses at once, each with tickets and teams of its own.</summary>
internal static class EliminateRaidCalls
{
    private static RaidDesk Desk(ServerCall call) => new(call, ContentType.EliminateRaid);

    public static void Register(GameServer server)
    {
        server.On<EliminateRaidLoginRequest, EliminateRaidLoginResponse>(static (call, _) =>
            new() { SeasonType = Desk(call).SeasonType, CanReceiveRankingReward = Desk(call).LogIn().CanReceive });
        var shared = new AnyRaidCalls(server, ContentType.EliminateRaid);
        shared.Lobby<EliminateRaidLobbyRequest, EliminateRaidLobbyResponse, EliminateRaidLobbyInfoDB>();
        shared.CreateBattle<EliminateRaidCreateBattleRequest, EliminateRaidCreateBattleResponse>();
        shared.EnterBattle<EliminateRaidEnterBattleRequest, EliminateRaidEnterBattleResponse>();
        shared.EndBattle<EliminateRaidEndBattleRequest, EliminateRaidEndBattleResponse>();
        shared.GiveUp<EliminateRaidGiveUpRequest, EliminateRaidGiveUpResponse>();
        shared.Sweep<EliminateRaidSweepRequest, EliminateRaidSweepResponse>(static request => (request.UniqueId, request.SweepCount));
        shared.SeasonReward<EliminateRaidSeasonRewardRequest, EliminateRaidSeasonRewardResponse>();
        shared.RankingReward<EliminateRaidRankingRewardRequest, EliminateRaidRankingRewardResponse>();
        server.On<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>(static (call, request) => new()
        {
            OpponentUserDBs = Desk(call).Opponents<EliminateRaidUserDB>(request.Rank, request.Score, request.IsUpper, request.SearchType,
                static (shown, player) => shown.BossGroupToRankingPoint = new(player.Points)),
        });
        server.On<EliminateRaidGetBestTeamRequest, EliminateRaidGetBestTeamResponse>(static (call, request) =>
            new() { RaidTeamSettingDBsDict = Desk(call).BestTeams(request.SearchAccountId) });
    }
}
