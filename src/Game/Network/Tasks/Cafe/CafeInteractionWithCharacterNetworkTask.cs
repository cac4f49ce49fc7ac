/*
 * Greets a visitor, then syncs the student, the cafe and any parcels, and shows the growth in
 * favor.
 */
namespace Zorv.Network;

/// <summary>The player greets a visitor.</summary>
public sealed class CafeInteractionWithCharacterNetworkTask : CafeTask<CafeInteractWithCharacterRequest, CafeInteractWithCharacterResponse>
{
    public long UniqueId { get; set; }

    protected override CafeInteractWithCharacterRequest BuildRequest() => new() { CharacterId = UniqueId };

    protected override void Apply(CafeInteractWithCharacterResponse answer)
    {
        // The old rank has to be read before the sync overwrites it. A student not found here
        // gives null, which differs from any rank and so counts as a change.
        var rank = Account.CharacterInventory.Find(answer.CharacterDB?.ServerId ?? 0)?.FavorRank;
        Account.CharacterInventory.Sync(answer.CharacterDB);
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
        if (answer.ParcelResultDB != null)
            SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        if (answer.CharacterDB is CharacterDB student)
            FavorGrowth.Show(student.ServerId, student.FavorRank != rank);
    }
}
