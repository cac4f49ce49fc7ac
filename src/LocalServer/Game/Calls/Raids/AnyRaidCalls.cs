/*
 * Registers raid handlers that work alike for whichever content type the constructor is given.
 * Each public method binds one request type to one response type, so a raid answers just those
 * requests for which its caller invokes a method here. A handler opens a RaidDesk on the call,
 * lets it apply the rules and copies the outcome into the response.
 */
namespace Zorv.LocalServer;

/// <summary>What the seasonal and the eliminate raid answer alike, each to packets of its own.</summary>
internal sealed class AnyRaidCalls(GameServer server, ContentType content)
{
    /// <summary>
    /// Each use makes a new desk, even twice within one handler, so nothing may be expected to
    /// survive in a desk. What has to last must go through the call.
    /// </summary>
    private RaidDesk Desk(ServerCall call) => new(call, content);

    public void Lobby<TRequest, TResponse, TLobby>()
        where TRequest : RequestPacket, new() where TResponse : AnyRaidLobbyResponse<TLobby>, new() where TLobby : RaidLobbyInfoDB, new() =>
        server.On<TRequest, TResponse>((call, _) =>
        {
            // The lobby is made first because Visit receives it to fill in, and the same object is
            // then sent. Visit's own result is the record of a raid given up.
            var lobby = new TLobby();
            return new() { RaidGiveUpDB = Desk(call).Visit(lobby), RaidLobbyInfoDB = lobby, SeasonType = Desk(call).SeasonType };
        });

    public void CreateBattle<TRequest, TResponse>()
        where TRequest : AnyRaidCreateBattleRequest, new() where TResponse : AnyRaidRoomResponse, new() =>
        server.On<TRequest, TResponse>((call, request) =>
        {
            // A new room is named by the raid's id and may be for practice, whereas entering takes
            // the id of a room that exists.
            var (room, battle, borrowed) = Desk(call).Create(request.RaidUniqueId, request.IsPractice, request.AssistUseInfo);
            return new() { RaidDB = room, RaidBattleDB = battle, AssistCharacterDB = borrowed };
        });

    public void EnterBattle<TRequest, TResponse>()
        where TRequest : AnyRaidEnterBattleRequest, new() where TResponse : AnyRaidRoomResponse, new() =>
        server.On<TRequest, TResponse>((call, request) =>
        {
            var (room, battle, borrowed) = Desk(call).Enter(request.RaidServerId, request.AssistUseInfo);
            return new() { RaidDB = room, RaidBattleDB = battle, AssistCharacterDB = borrowed };
        });

    public void EndBattle<TRequest, TResponse>()
        where TRequest : AnyRaidEndBattleRequest, new() where TResponse : AnyRaidEndBattleResponse, new() =>
        server.On<TRequest, TResponse>((call, request) =>
        {
            // The score is sent both as a sum and as its parts for time, health and clearing. The
            // best score comes separately from the desk.
            var (score, best) = Desk(call).End(request.RaidServerId, request.EchelonId, request.Summary);
            return new()
            {
                RankingPoint = score.Sum,
                BestRankingPoint = best,
                ClearTimePoint = score.Time,
                HPPercentScorePoint = score.Health,
                DefaultClearPoint = score.Clear,
            };
        });

    public void GiveUp<TRequest, TResponse>()
        where TRequest : AnyRaidGiveUpRequest, new() where TResponse : AnyRaidGiveUpResponse, new() =>
        server.On<TRequest, TResponse>((call, request) =>
        {
            var (tier, result) = Desk(call).GiveUp(request.RaidServerId);
            return new() { Tier = tier, RaidGiveUpDB = result };
        });

    /// <summary>The two count their runs in numbers of different size.</summary>
    public void Sweep<TRequest, TResponse>(Func<TRequest, (long Stage, long Count)> wanted)
        where TRequest : RequestPacket, new() where TResponse : AnyRaidSweepResponse, new() =>
        server.On<TRequest, TResponse>((call, request) =>
        {
            // The caller's function picks stage and count out of its request and widens both to
            // long, so one desk method serves either packet.
            var (stage, count) = wanted(request);
            var (total, rewards) = Desk(call).Sweep(stage, count);
            return new() { TotalSeasonPoint = total, Rewards = rewards };
        });

    public void SeasonReward<TRequest, TResponse>()
        where TRequest : RequestPacket, new() where TResponse : AnyRaidSeasonRewardResponse, new() =>
        server.On<TRequest, TResponse>((call, _) => new() { ReceiveRewardIds = Desk(call).TakeSeasonRewards() });

    public void RankingReward<TRequest, TResponse>()
        where TRequest : RequestPacket, new() where TResponse : AnyRaidRankingRewardResponse, new() =>
        server.On<TRequest, TResponse>((call, _) => new() { ReceivedRankingRewardId = Desk(call).TakeRankingReward() });
}
