/*
 * Claims the arena's daily reward: the granted parcels are booked into the account and shown, the
 * arena record is synced, and then listeners get the whole answer in a message.
 */
namespace Zorv.Network;

public sealed class ArenaDailyRewardResponseMessage(ArenaDailyRewardResponse response)
    : AnswerMessage<ArenaDailyRewardResponse>(WebAPIErrorCode.None, response);

public sealed class ArenaDailyRewardNetworkTask : SessionTask<ArenaDailyRewardRequest, ArenaDailyRewardResponse>
{
    protected override ArenaDailyRewardRequest BuildRequest() => new();

    protected override void Apply(ArenaDailyRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResult, showRewards: true);
        Account.ArenaObject.Sync(answer);
    }

    /// <summary>
    /// Reached only with an answer, so a refusal sends no message from here.
    /// </summary>
    protected override BaseMessage Done(ArenaDailyRewardResponse answer) => new ArenaDailyRewardResponseMessage(answer);
}
