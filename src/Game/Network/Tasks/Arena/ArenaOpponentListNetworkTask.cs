/*
 * Fetches the list of opponents, syncs it into the arena record and tells listeners.
 */
namespace Zorv.Network;

public sealed class ArenaOpponentListResponseMessage(WebAPIErrorCode error, ArenaOpponentListResponse? response)
    : AnswerMessage<ArenaOpponentListResponse>(error, response);

public sealed class ArenaOpponentListNetworkTask : SessionTask<ArenaOpponentListRequest, ArenaOpponentListResponse>
{
    protected override ArenaOpponentListRequest BuildRequest() => new();

    protected override void Apply(ArenaOpponentListResponse answer) => Account.ArenaObject.Sync(answer);

    /// <summary>
    /// Runs after Apply, so listeners find the record already synced; after a refusal they get the
    /// error and a null answer.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, ArenaOpponentListResponse? answer) =>
        new ArenaOpponentListResponseMessage(error, answer);
}
