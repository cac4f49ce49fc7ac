/*
 * Fetches the raid completion list and records the received reward ids from the answer on the
 * account's raid object. The message is built in Ended, so it can also carry an error with a null
 * response.
 */
namespace Zorv.Network;

public sealed class RaidCompleteListResponseMessage(WebAPIErrorCode error, RaidCompleteListResponse? response)
    : AnswerMessage<RaidCompleteListResponse>(error, response);

public sealed class RaidCompleteListNetworkTask : SessionTask<RaidCompleteListRequest, RaidCompleteListResponse>
{
    protected override RaidCompleteListRequest BuildRequest() => new();

    protected override void Apply(RaidCompleteListResponse answer) => Account.RaidObject.SyncReceiveReward(answer.ReceiveRewardId);

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidCompleteListResponse? answer) =>
        new RaidCompleteListResponseMessage(error, answer);
}
