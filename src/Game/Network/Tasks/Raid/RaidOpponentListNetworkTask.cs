namespace Zorv.Network;

public sealed class RaidOpponentListResponseMessage(RaidOpponentListResponse response, RaidOpponentListNetworkTask task)
    : RankingPageMessage<RaidOpponentListRequest, RaidOpponentListResponse>(response, task);

public sealed class RaidOpponentListNetworkTask : RankingPageTask<RaidOpponentListRequest, RaidOpponentListResponse>
{
    protected override RaidOpponentListRequest BuildRequest() =>
        new() { Rank = FirstRank, Score = Score, SearchType = SearchType, IsUpper = !IsNextReq };

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket)
    {
        if (errorPacket.ErrorCode != WebAPIErrorCode.RaidSeasonNotOpen)
            return false;
        Account.RaidObject.SyncLobby(null);
        return true;
    }

    protected override BaseMessage Done(RaidOpponentListResponse answer) => new RaidOpponentListResponseMessage(answer, this);
}
