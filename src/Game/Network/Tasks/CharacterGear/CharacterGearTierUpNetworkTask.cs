/*
 * Raises the tier of one piece of gear, then stores the gear, the consumed equipment and the
 * parcels.
 */
namespace Zorv.Network;

public sealed class CharacterGearTierUpResponseMessage : NetworkResponseMessage;

/// <summary>Raises a piece of gear by a tier.</summary>
public sealed class CharacterGearTierUpNetworkTask : SessionTask<CharacterGearTierUpRequest, CharacterGearTierUpResponse>
{
    /// <summary>
    /// The server id of the gear itself, not of the student who wears it.
    /// </summary>
    public long TargetId { get; set; }

    protected override CharacterGearTierUpRequest BuildRequest() => new() { GearServerId = TargetId };

    protected override void Apply(CharacterGearTierUpResponse answer)
    {
        Account.GearListInfo.Sync(answer.GearDB);
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(CharacterGearTierUpResponse answer) => new CharacterGearTierUpResponseMessage();
}
