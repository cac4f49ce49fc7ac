/*
 * Fetches the cafe of the signed-in account, stores it as the current record, and tells listeners
 * once it is in place; a refusal sends no message.
 */
namespace Zorv.Network;

/// <summary>Fetches the player's own cafe.</summary>
public sealed class CafeGetInfoNetworkTask : SessionTask<CafeGetInfoRequest, CafeGetInfoResponse>
{
    protected override CafeGetInfoRequest BuildRequest() => new() { AccountServerId = Account.AccountInfo.AccountServerId };

    protected override void Apply(CafeGetInfoResponse answer) => Account.CafeInfo.SyncCafeInfo(answer.CafeDB, true);

    protected override BaseMessage Done(CafeGetInfoResponse answer) => new CafeInfoSyncMessage();
}
