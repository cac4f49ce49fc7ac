/*
 * Ties the lobby, opponent list and sweep calls to the raid object passed in. The lobby and the
 * sweep write their answers into it, while the lobby and the opponent list let its HandleNoSeason
 * decide about a server error.
 */
namespace Zorv.Network;

// What the seasonal and the eliminate raid ask alike. Each of them names its packets, its messages, and what the answer changes: `raid`.

public abstract class AnyRaidLobbyTask<TRequest, TResponse, TLobby>(RaidObjectBase raid) : SessionTask<TRequest, TResponse>
    where TRequest : RequestPacket, new() where TResponse : AnyRaidLobbyResponse<TLobby>, new() where TLobby : RaidLobbyInfoDB
{
    protected override TRequest BuildRequest() => new();

    protected override void Apply(TResponse answer)
    {
        raid.SyncLobby(answer);
        raid.ForgetReward(answer);
    }

    /// <summary>
    /// Apply doesn't touch the Login layer, so without this override its input would keep whatever
    /// state it had.
    /// </summary>
    protected override void Release() => UIManager.CanInputLayer[InputLayer.Login] = true;

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) => raid.HandleNoSeason(errorPacket);
}

public abstract class AnyRaidOpponentListTask<TRequest, TResponse>(RaidObjectBase raid) : RankingPageTask<TRequest, TResponse>
    where TRequest : AnyRaidOpponentListRequest, new() where TResponse : ResponsePacket, new()
{
    /// <summary>
    /// IsUpper is the reverse of IsNextReq. FirstRank moves by whole pages with Pivot and is null
    /// without a Rank; a null Score makes it a search by rank.
    /// </summary>
    protected override TRequest BuildRequest() => new() { Rank = FirstRank, Score = Score, SearchType = SearchType, IsUpper = !IsNextReq };

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) => raid.HandleNoSeason(errorPacket);
}

public abstract class AnyRaidSweepTask<TRequest, TResponse>(RaidObjectBase raid) : SweepTask<TRequest, TResponse>
    where TRequest : RequestPacket where TResponse : AnyRaidSweepResponse, new()
{
    protected override void Apply(TResponse answer)
    {
        raid.SyncTotalRankingPoint(answer.TotalSeasonPoint);
        SyncParcels(answer, answer.ParcelResultDB);
    }
}
