/*
 * Claims time rewards with a request that the caller fills in through the Request property. Apply
 * records the claim and its history, then syncs the parcels with the rewards shown.
 */
namespace Zorv.Network;

public sealed class CumulativeTimeRewardReceiptResponseMessage(WebAPIErrorCode error, CumulativeTimeRewardReceiptResponse? response)
    : AnswerMessage<CumulativeTimeRewardReceiptResponse>(error, response);

/// <summary>Claims rewards for time played.</summary>
public sealed class CumulativeTimeRewardReceiptNetworkTask
    : SessionTask<CumulativeTimeRewardReceiptRequest, CumulativeTimeRewardReceiptResponse>
{
    public CumulativeTimeRewardReceiptRequest Request { get; } = new();

    /// <summary>
    /// Hands out the same object every time, so it must be filled before the task runs, and changes
    /// made to it later show up in the request.
    /// </summary>
    protected override CumulativeTimeRewardReceiptRequest BuildRequest() => Request;

    protected override void Apply(CumulativeTimeRewardReceiptResponse answer)
    {
        Account.CumulativeTimeRewardInfo.SyncReceiveReward(answer.RewardInfo, answer.RewardHistoryDBs);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
    }

    protected override BaseMessage Done(CumulativeTimeRewardReceiptResponse answer) =>
        new CumulativeTimeRewardReceiptResponseMessage(WebAPIErrorCode.None, answer);
}
