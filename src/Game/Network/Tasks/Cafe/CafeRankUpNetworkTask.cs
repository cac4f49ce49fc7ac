/*
 * Raises the cafe's rank with the materials in ConsumeDB, books the cost and the gains, and opens
 * the result screen.
 */
namespace Zorv.Network;

/// <summary>Raises the cafe by a rank.</summary>
public sealed class CafeRankUpNetworkTask : CafeTask<CafeRankUpRequest, CafeRankUpResponse>
{
    public ConsumeRequestDB? ConsumeDB { get; set; }

    protected override CafeRankUpRequest BuildRequest() =>
        new() { AccountServerId = Account.AccountInfo.AccountServerId, ConsumeRequestDB = ConsumeDB };

    protected override void Apply(CafeRankUpResponse answer)
    {
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
        SyncParcels(answer, answer.ParcelResultDB);
        // Server ids are unique over all kinds of things.
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
        Account.FurnitureInventory.Sync(answer.ConsumeResultDB);
        // Sent after the syncs, so listeners see the new rank and stocks; true marks this as a
        // rank-up, unlike the plain message of other calls.
        Tell(new CafeInfoSyncMessage(true));
        UIManager.Instance.OpenAsync<UICafeRankUpResult>();
    }
}
