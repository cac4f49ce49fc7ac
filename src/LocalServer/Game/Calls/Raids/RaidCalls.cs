/*
 * Binds the packets of the seasonal and of the eliminate raid to RaidDesk, which holds the rules
 * for both and is told by a content type which one is meant. Most handlers are the same pair by
 * pair and differ in the shape of the answer: the seasonal raid sends a single team or list of
 * teams, the eliminate raid sends them by boss group. RaidCalls also registers the room lists, the
 * reports from a running battle and the trophy history. That history covers both raids, so it
 * depends on RaidCalls.Register even for eliminate results.
 */
namespace Zorv.LocalServer;

/// <summary>The seasonal raid: one boss that comes back with each season in turn.</summary>
internal static class RaidCalls
{
    /// <summary>
    /// The desk is new on each use, so handlers that call this twice share the call but not the
    /// desk.
    /// </summary>
    private static RaidDesk Desk(ServerCall call) => new(call, ContentType.Raid);

    public static void Register(GameServer server)
    {
        server.On<RaidLoginRequest, RaidLoginResponse>(static (call, _) =>
        {
            var (canReceive, ranking, tier) = Desk(call).LogIn();
            return new() { SeasonType = Desk(call).SeasonType, CanReceiveRankingReward = canReceive, Ranking = ranking, Tier = tier };
        });
        server.On<RaidLobbyRequest, RaidLobbyResponse>(static (call, _) =>
        {
            // Visit receives this object to fill, so it has to exist before the response is put
            // together.
            var lobby = new SingleRaidLobbyInfoDB();
            return new() { RaidGiveUpDB = Desk(call).Visit(lobby), RaidLobbyInfoDB = lobby, SeasonType = Desk(call).SeasonType };
        });
        server.On<RaidCreateBattleRequest, RaidCreateBattleResponse>(static (call, request) =>
            Desk(call).Create<RaidCreateBattleResponse>(request));
        server.On<RaidEnterBattleRequest, RaidEnterBattleResponse>(static (call, request) =>
            Desk(call).Enter<RaidEnterBattleResponse>(request));
        server.On<RaidEndBattleRequest, RaidEndBattleResponse>(static (call, request) =>
            Desk(call).End<RaidEndBattleResponse>(request));
        server.On<RaidGiveUpRequest, RaidGiveUpResponse>(static (call, request) =>
            Desk(call).GiveUp<RaidGiveUpResponse>(request));
        server.On<RaidSweepRequest, RaidSweepResponse>(static (call, request) =>
            Desk(call).Sweep<RaidSweepResponse>(request.UniqueId, request.SweepCount));
        server.On<RaidSeasonRewardRequest, RaidSeasonRewardResponse>(static (call, _) =>
            new() { ReceiveRewardIds = Desk(call).TakeSeasonRewards() });
        server.On<RaidRankingRewardRequest, RaidRankingRewardResponse>(static (call, _) =>
            new() { ReceivedRankingRewardId = Desk(call).TakeRankingReward() });
        server.On<RaidOpponentListRequest, RaidOpponentListResponse>(static (call, request) =>
        {
            // One desk is kept here because the callback below needs it again for each opponent
            // shown. The callback takes the first boss group in the player's points and the last
            // of the teams for it, so a player needs at least one of each.
            var desk = Desk(call);
            return new()
            {
                OpponentUserDBs = desk.Opponents<SingleRaidUserDB>(request.Rank, request.Score, request.IsUpper, request.SearchType,
                    (shown, player) => shown.RaidTeamSettingDB = desk.TeamsOf(player, player.Points.Keys.First())[^1]),
            };
        });
        // The desk returns teams by boss group. With one boss to a season, the first entry is
        // taken, and an empty result would make First throw.
        server.On<RaidGetBestTeamRequest, RaidGetBestTeamResponse>(static (call, request) =>
            new() { RaidTeamSettingDBs = Desk(call).BestTeams(request.SearchAccountId).Values.First() });
        RegisterLists(server);
        // The places of both raids are joined into one list, the seasonal ones first.
        server.On<CafeTrophyHistoryRequest, CafeTrophyHistoryResponse>(static (call, _) => new()
        {
            RaidSeasonRankingHistoryDBs = [.. Desk(call).Places(), .. new RaidDesk(call, ContentType.EliminateRaid).Places()],
        });
    }

    private static void RegisterLists(GameServer server)
    {
        // Rooms returns the player's own room or nothing: it must still be running and match both
        // boss group and difficulty. The other two lists stay empty because nobody enters
        // another's room.
        server.On<RaidListRequest, RaidListResponse>(static (call, request) => new()
        {
            CreateRaidDBs = Desk(call).Rooms(request.RaidBossGroup, request.RaidDifficulty),
            EnterRaidDBs = [],
            ListRaidDBs = [],
        });
        // A code that doesn't match the player's running room raises an error instead of returning
        // an empty list.
        server.On<RaidSearchRequest, RaidSearchResponse>(static (call, request) => new() { RaidDBs = Desk(call).Search(request.SecretCode) });
        server.On<RaidDetailRequest, RaidDetailResponse>(static (call, request) =>
        {
            // Damage is worked out as the stage's full hit points less what the room has left:
            // 1000 with 400 left gives 600. A room id other than the player's own is refused.
            var (detail, used) = Desk(call).Detail(request.RaidServerId);
            return new() { RaidDetailDB = detail, ParticipateCharacterServerIds = used };
        });
        // A room whose end equals the current time already counts as finished here, while Rooms
        // and Search want an end still ahead, so it appears on one side or the other. Listing
        // doesn't settle it. TakeFinished does.
        server.On<RaidCompleteListRequest, RaidCompleteListResponse>(static (call, _) => Desk(call).Finished());
        server.On<RaidRewardRequest, RaidRewardResponse>(static (call, request) =>
        {
            // The error code is handed in because two requests share this method and report an
            // empty result differently. Here the room's number must match as well.
            var (points, best) = Desk(call).TakeFinished(request.RaidServerId, WebAPIErrorCode.RaidRewardDataNotFound);
            return new() { RankingPoint = points, BestRankingPoint = best };
        });
        server.On<RaidRewardAllRequest, RaidRewardAllResponse>(static (call, _) =>
        {
            // Null accepts whichever room is over. The points are settled all the same, but this
            // response doesn't carry them.
            Desk(call).TakeFinished(null, WebAPIErrorCode.RaidCompleteListEmpty);
            return new();
        });
        // The report is applied to a clone of the battle and sent back, so the stored battle keeps
        // its state until the real result arrives. It is refused unless a battle is running
        // against that same boss.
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
        // Only the flag from LogIn is sent. The ranking and tier that the seasonal login also
        // returns are left out of this answer.
        server.On<EliminateRaidLoginRequest, EliminateRaidLoginResponse>(static (call, _) =>
            new() { SeasonType = Desk(call).SeasonType, CanReceiveRankingReward = Desk(call).LogIn().CanReceive });
        server.On<EliminateRaidLobbyRequest, EliminateRaidLobbyResponse>(static (call, _) =>
        {
            // As in the seasonal raid, Visit fills this object before it is sent, only the lobby
            // type differs.
            var lobby = new EliminateRaidLobbyInfoDB();
            return new() { RaidGiveUpDB = Desk(call).Visit(lobby), RaidLobbyInfoDB = lobby, SeasonType = Desk(call).SeasonType };
        });
        server.On<EliminateRaidCreateBattleRequest, EliminateRaidCreateBattleResponse>(static (call, request) =>
            Desk(call).Create<EliminateRaidCreateBattleResponse>(request));
        server.On<EliminateRaidEnterBattleRequest, EliminateRaidEnterBattleResponse>(static (call, request) =>
            Desk(call).Enter<EliminateRaidEnterBattleResponse>(request));
        server.On<EliminateRaidEndBattleRequest, EliminateRaidEndBattleResponse>(static (call, request) =>
            Desk(call).End<EliminateRaidEndBattleResponse>(request));
        server.On<EliminateRaidGiveUpRequest, EliminateRaidGiveUpResponse>(static (call, request) =>
            Desk(call).GiveUp<EliminateRaidGiveUpResponse>(request));
        server.On<EliminateRaidSweepRequest, EliminateRaidSweepResponse>(static (call, request) =>
            Desk(call).Sweep<EliminateRaidSweepResponse>(request.UniqueId, request.SweepCount));
        server.On<EliminateRaidSeasonRewardRequest, EliminateRaidSeasonRewardResponse>(static (call, _) =>
            new() { ReceiveRewardIds = Desk(call).TakeSeasonRewards() });
        server.On<EliminateRaidRankingRewardRequest, EliminateRaidRankingRewardResponse>(static (call, _) =>
            new() { ReceivedRankingRewardId = Desk(call).TakeRankingReward() });
        // The callback can be static because it needs no desk: it builds a new collection from the
        // player's points for each boss group instead of looking up a team.
        server.On<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>(static (call, request) => new()
        {
            OpponentUserDBs = Desk(call).Opponents<EliminateRaidUserDB>(request.Rank, request.Score, request.IsUpper, request.SearchType,
                static (shown, player) => shown.BossGroupToRankingPoint = new(player.Points)),
        });
        // The teams of all boss groups are sent as the desk returns them, where the seasonal raid
        // picks out the first.
        server.On<EliminateRaidGetBestTeamRequest, EliminateRaidGetBestTeamResponse>(static (call, request) =>
            new() { RaidTeamSettingDBsDict = Desk(call).BestTeams(request.SearchAccountId) });
    }
}
