/*
 * Gives the items in ConsumeDB to a student, books what was gained and used up, and shows the
 * growth in favor. Listeners get just the error code, None when granted.
 */
namespace Zorv.Network;

public sealed class GiveGiftResultMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>Gives gifts to a visitor.</summary>
public sealed class CafeGiveGiftNetworkTask : CafeTask<CafeGiveGiftRequest, CafeGiveGiftResponse>
{
    public long CharacterUniqueId { get; set; }

    public ConsumeRequestDB? ConsumeDB { get; set; }

    protected override CafeGiveGiftRequest BuildRequest() => new() { CharacterUniqueId = CharacterUniqueId, ConsumeRequestDB = ConsumeDB };

    /// <summary>
    /// Looked up anew at each read, so it shows the state after a sync; null when the lookup finds
    /// no list.
    /// </summary>
    private CharacterObject? Student => Account.CharacterInventory.FindObjectsSameUniqueId(CharacterUniqueId)?[0];

    protected override void Apply(CafeGiveGiftResponse answer)
    {
        // Read before the sync: afterwards the old rank is gone and a rise couldn't be told. Rank
        // 4 before and 5 after passes true.
        var rank = Student?.FavorRank;
        SyncParcels(answer, answer.ParcelResultDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        if (Student is CharacterObject student)
            FavorGrowth.Show(student.ServerId, student.FavorRank != rank);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CafeGiveGiftResponse? answer) => new GiveGiftResultMessage(error);
}
