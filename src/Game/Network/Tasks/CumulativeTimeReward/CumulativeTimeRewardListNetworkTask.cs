namespace Zorv.Network;

/// <summary>What coming back gives, and what the player has of it.</summary>
public sealed class CumulativeTimeRewardListNetworkTask : SessionTask<CumulativeTimeRewardListRequest, CumulativeTimeRewardListResponse>
{
    protected override CumulativeTimeRewardListRequest BuildRequest() => new();

    protected override void Apply(CumulativeTimeRewardListResponse answer) =>
        Account.CumulativeTimeRewardInfo.SyncList(answer.RewardInfo, answer.RewardHistoryDBs);
}
