/*
 * Fetches past raid rankings into the cafe record for the trophies, without sending a message.
 */
namespace Zorv.Network;

/// <summary>Ranks of past seasons, which earned the trophies.</summary>
public sealed class CafeTrophyHistoryNetworkTask : CafeTask<CafeTrophyHistoryRequest, CafeTrophyHistoryResponse>
{
    protected override CafeTrophyHistoryRequest BuildRequest() => new();

    protected override void Apply(CafeTrophyHistoryResponse answer) =>
        Account.CafeInfo.SyncRaidHistoryForTrophy(answer.RaidSeasonRankingHistoryDBs);
}
