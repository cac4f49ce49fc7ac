/*
 * Asks for the details of one raid, named by both its server id and its unique id, which the
 * caller sets beforehand. The message passes on the answer, or the error with a null response.
 */
namespace Zorv.Network;

public sealed class RaidDetailResponseMessage(WebAPIErrorCode error, RaidDetailResponse? response)
    : AnswerMessage<RaidDetailResponse>(error, response);

public sealed class RaidDetailNetworkTask : SessionTask<RaidDetailRequest, RaidDetailResponse>
{
    public long RaidServerId { get; set; }

    public long RaidUniqueId { get; set; }

    protected override RaidDetailRequest BuildRequest() => new() { RaidServerId = RaidServerId, RaidUniqueId = RaidUniqueId };

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidDetailResponse? answer) => new RaidDetailResponseMessage(error, answer);
}
