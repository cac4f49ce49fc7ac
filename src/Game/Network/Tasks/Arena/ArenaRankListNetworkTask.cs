/*
 * Fetches the rank list that Req describes and hands it to listeners in a message; nothing is
 * stored in the account, and a refusal sends no message.
 */
namespace Zorv.Network;

public sealed class ArenaRankListResponseMessage(ArenaRankListResponse response)
    : AnswerMessage<ArenaRankListResponse>(WebAPIErrorCode.None, response);

public sealed class ArenaRankListNetworkTask : SessionTask<ArenaRankListRequest, ArenaRankListResponse>
{
    public ArenaRankListRequest Req { get; set; } = new();

    protected override ArenaRankListRequest BuildRequest() => Req;

    protected override BaseMessage Done(ArenaRankListResponse answer) => new ArenaRankListResponseMessage(answer);
}
