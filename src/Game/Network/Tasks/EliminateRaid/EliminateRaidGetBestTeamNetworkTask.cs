/*
 * Looks up the best eliminate raid teams of the account named by SearchAccountId. Nothing is
 * stored in the player's own account here; the answer, null if there is none, goes out in the
 * message.
 */
namespace Zorv.Network;

public sealed class EliminateRaidGetBestTeamResponseMessage(WebAPIErrorCode error, EliminateRaidGetBestTeamResponse? response)
    : AnswerMessage<EliminateRaidGetBestTeamResponse>(error, response);

public sealed class EliminateRaidGetBestTeamNetworkTask : SessionTask<EliminateRaidGetBestTeamRequest, EliminateRaidGetBestTeamResponse>
{
    public long SearchAccountId { get; set; }

    protected override EliminateRaidGetBestTeamRequest BuildRequest() => new() { SearchAccountId = SearchAccountId };

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidGetBestTeamResponse? answer) =>
        new EliminateRaidGetBestTeamResponseMessage(error, answer);
}
