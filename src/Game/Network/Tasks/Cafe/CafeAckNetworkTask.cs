namespace Zorv.Network;

/// <summary>The player has seen the new visitors.</summary>
public sealed class CafeAckNetworkTask : CafeTask<CafeAckRequest, CafeAckResponse>
{
    protected override CafeAckRequest BuildRequest() => new();

    protected override void Apply(CafeAckResponse answer) => Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
}
