/*
 * Spends materials on the weapon of a student, who is named by her server id instead of the
 * weapon's.
 */
namespace Zorv.Network;

public sealed class CharacterWeaponExpGrowthResponseMessage : NetworkResponseMessage;

/// <summary>Raises a weapon with materials.</summary>
public sealed class CharacterWeaponExpGrowthNetworkTask : SessionTask<CharacterWeaponExpGrowthRequest, CharacterWeaponExpGrowthResponse>
{
    public long TargetCharacterId { get; set; }

    /// <summary>By table id.</summary>
    public Dictionary<long, long> ConsumeIdAndCounts { get; set; } = [];

    protected override CharacterWeaponExpGrowthRequest BuildRequest() =>
        new() { TargetCharacterServerId = TargetCharacterId, ConsumeUniqueIdAndCounts = ConsumeIdAndCounts };

    /// <summary>
    /// The parcel result is the only part of the answer applied, so both the weapon and the
    /// materials depend on it.
    /// </summary>
    protected override void Apply(CharacterWeaponExpGrowthResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(CharacterWeaponExpGrowthResponse answer) => new CharacterWeaponExpGrowthResponseMessage();
}
