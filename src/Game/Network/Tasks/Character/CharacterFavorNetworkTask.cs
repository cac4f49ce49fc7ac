/*
 * Gives gifts to a student and stores her new state, the gift stacks left and the parcels.
 */
namespace Zorv.Network;

/// <summary>Gives gifts.</summary>
public sealed class CharacterFavorNetworkTask : SessionTask<CharacterFavorGrowthRequest, CharacterFavorGrowthResponse>
{
    public long TargetCharacterId { get; set; }

    public Dictionary<long, int> ConsumedItemDBIdAndCount { get; set; } = [];

    protected override CharacterFavorGrowthRequest BuildRequest() =>
        new() { TargetCharacterDBId = TargetCharacterId, ConsumeItemDBIdsAndCounts = ConsumedItemDBIdAndCount };

    protected override void Apply(CharacterFavorGrowthResponse answer)
    {
        Account.CharacterInventory.Sync(answer.CharacterDB);
        // The answer names the stacks of which something is left.
        Account.ItemInventory.Remove([.. ConsumedItemDBIdAndCount.Keys]);
        // Must follow the removal. If stacks 11 and 12 were used and only 12 has some left, both
        // are removed and 12 is put back.
        Account.ItemInventory.Sync(answer.ConsumeStackableItemDBResult, false);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
    }
}
