/*
 * Fetches the arena history that the caller's Req asks for and passes it on in a message, without
 * changing the account.
 */
namespace Zorv.Network;

public sealed class ArenaHistoryResponseMessage(WebAPIErrorCode error, ArenaHistoryResponse? response)
    : AnswerMessage<ArenaHistoryResponse>(error, response);

public sealed class ArenaHistoryNetworkTask : SessionTask<ArenaHistoryRequest, ArenaHistoryResponse>
{
    public ArenaHistoryRequest Req { get; set; } = new();

    protected override ArenaHistoryRequest BuildRequest() => Req;

    /// <summary>
    /// Ended rather than Done, so listeners also hear of a refusal, with a null answer.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, ArenaHistoryResponse? answer) =>
        new ArenaHistoryResponseMessage(error, answer);
}
