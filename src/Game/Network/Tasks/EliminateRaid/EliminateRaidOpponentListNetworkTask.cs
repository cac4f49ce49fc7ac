namespace Zorv.Network;

public sealed class EliminateRaidOpponentListResponseMessage(EliminateRaidOpponentListResponse response,
    EliminateRaidOpponentListNetworkTask task)
    : RankingPageMessage<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>(response, task);

public sealed class EliminateRaidOpponentListNetworkTask
    : RankingPageTask<EliminateRaidOpponentListRequest, EliminateRaidOpponentListResponse>
{
    protected override EliminateRaidOpponentListRequest BuildRequest() =>
        new() { Rank = FirstRank, Score = Score, SearchType = SearchType, IsUpper = !IsNextReq };

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket)
    {
        if (errorPacket.ErrorCode != WebAPIErrorCode.RaidSeasonNotOpen)
            return false;
        Account.EliminateRaidObject.SyncLobby(null);
        return true;
    }

    protected override BaseMessage Done(EliminateRaidOpponentListResponse answer) =>
        new EliminateRaidOpponentListResponseMessage(answer, this);
}
