/*
 * Searches for a raid by the secret code the caller sets, which is sent as null if left unset. A
 * message is made only from an answer, never from an error here.
 */
namespace Zorv.Network;

public sealed class RaidSearchResponseMessage(WebAPIErrorCode error, RaidSearchResponse? response)
    : AnswerMessage<RaidSearchResponse>(error, response);

public sealed class RaidSearchNetworkTask : SessionTask<RaidSearchRequest, RaidSearchResponse>
{
    public string? SecretCode { get; set; }

    protected override RaidSearchRequest BuildRequest() => new() { SecretCode = SecretCode };

    protected override BaseMessage Done(RaidSearchResponse answer) => new RaidSearchResponseMessage(WebAPIErrorCode.None, answer);
}
