/*
 * Looks up the best raid team of the account given in SearchAccountId. The message is built in
 * Ended, so the receiver must check the error before it reads the response, which may be null.
 */
namespace Zorv.Network;

public sealed class RaidGetBestTeamResponseMessage(WebAPIErrorCode error, RaidGetBestTeamResponse? response)
    : AnswerMessage<RaidGetBestTeamResponse>(error, response);

public sealed class RaidGetBestTeamNetworkTask : SessionTask<RaidGetBestTeamRequest, RaidGetBestTeamResponse>
{
    public long SearchAccountId { get; set; }

    protected override RaidGetBestTeamRequest BuildRequest() => new() { SearchAccountId = SearchAccountId };

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidGetBestTeamResponse? answer) =>
        new RaidGetBestTeamResponseMessage(error, answer);
}
