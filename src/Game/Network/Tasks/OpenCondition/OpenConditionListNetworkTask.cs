/*
 * Requests the open conditions and announces the answer with an empty message; the response itself
 * is not passed on.
 */
namespace Zorv.Network;

public sealed class OpenConditionListResponseMessage : NetworkResponseMessage;

public sealed class OpenConditionListNetworkTask : SessionTask<OpenConditionListRequest, OpenConditionListResponse>
{
    protected override OpenConditionListRequest BuildRequest() => new();

    protected override BaseMessage Done(OpenConditionListResponse answer) => new OpenConditionListResponseMessage();
}
