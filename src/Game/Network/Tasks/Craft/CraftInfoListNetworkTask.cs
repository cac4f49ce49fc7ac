/*
 * Loads the state of both kinds of crafting with one request that needs no parameters. Normal and
 * shifting slots arrive as separate lists and go to separate sync methods of Account.CraftObject,
 * so neither call replaces the other.
 */
namespace Zorv.Network;

public sealed class CraftInfoListResponseMessage(WebAPIErrorCode error, CraftInfoListResponse? response)
    : AnswerMessage<CraftInfoListResponse>(error, response);

/// <summary>What is being crafted.</summary>
public sealed class CraftInfoListNetworkTask : CraftTask<CraftInfoListRequest, CraftInfoListResponse>
{
    protected override CraftInfoListRequest BuildRequest() => new();

    protected override void Apply(CraftInfoListResponse answer)
    {
        Account.CraftObject.SyncNormal(answer.CraftInfos);
        Account.CraftObject.SyncShifting(answer.ShiftingCraftInfos);
    }

    protected override BaseMessage Done(CraftInfoListResponse answer) => new CraftInfoListResponseMessage(WebAPIErrorCode.None, answer);
}
