/*
 * Collects the cafe's earnings: the cafe record is synced, the parcels are booked and shown as
 * rewards, and listeners are told last, when both are up to date.
 */
namespace Zorv.Network;

/// <summary>Collects what the cafe has earned.</summary>
public sealed class CafeReceiveCurrencyNetworkTask : CafeTask<CafeReceiveCurrencyRequest, CafeReceiveCurrencyResponse>
{
    protected override CafeReceiveCurrencyRequest BuildRequest() => new() { AccountServerId = Account.AccountInfo.AccountServerId };

    protected override void Apply(CafeReceiveCurrencyResponse answer)
    {
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
    }

    protected override BaseMessage Done(CafeReceiveCurrencyResponse answer) => new CafeInfoSyncMessage();
}
