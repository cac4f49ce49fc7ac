/*
 * Binds the world raid requests to a desk that is built anew for the call and the season it names.
 * An unknown season is refused in the desk's constructor, before the handler's own work. What must
 * last from the entry of a battle to its result lies in the WorldRaid book, not in the desk.
 */
namespace Zorv.LocalServer;

/// <summary>The raid of the whole city: each boss has one health for all players.</summary>
internal static class WorldRaidCalls
{
    public static void Register(GameServer server)
    {
        server.On<WorldRaidLobbyRequest, WorldRaidLobbyResponse>(static (call, request) => new WorldRaidDesk(call, request.SeasonId).Visit());
        server.On<WorldRaidBossListRequest, WorldRaidBossListResponse>(static (call, request) =>
            new() { BossListInfoDBs = new WorldRaidDesk(call, request.SeasonId).Bosses(request.RequestOnlyWorldBossData) });
        server.On<WorldRaidEnterBattleRequest, WorldRaidEnterBattleResponse>(static (call, request) =>
            new WorldRaidDesk(call, request.SeasonId).Enter(request));
        // A refused result leaves End as a GameError, so the empty answer means that it was
        // accepted.
        server.On<WorldRaidBattleResultRequest, WorldRaidBattleResultResponse>(static (call, request) =>
        {
            new WorldRaidDesk(call, request.SeasonId).End(request);
            return new();
        });
        server.On<WorldRaidReceiveRewardRequest, WorldRaidReceiveRewardResponse>(static (call, request) =>
        {
            new WorldRaidDesk(call, request.SeasonId).TakeRewards();
            return new();
        });
    }
}
