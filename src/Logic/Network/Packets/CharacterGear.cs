/*
 * Defines the message pairs for listing, unlocking and tiering up character gear, with one
 * Protocol member shared by the two halves of a pair.
 */
namespace Zorv.Network;

public class CharacterGearListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.CharacterGear_List;
}

public class CharacterGearListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.CharacterGear_List;
    public List<GearDB>? GearDBs { get; set; }
}

public class CharacterGearUnlockRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.CharacterGear_Unlock;
    /// <summary>
    /// Unlocking is addressed by character and slot, whereas tier-up below uses the gear's own
    /// server id.
    /// </summary>
    public long CharacterServerId { get; set; }
    /// <summary>
    /// Starts at 0, so a slot that was never set looks the same as slot 0.
    /// </summary>
    public int SlotIndex { get; set; }
}

public class CharacterGearUnlockResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.CharacterGear_Unlock;
    public GearDB? GearDB { get; set; }
    public CharacterDB? CharacterDB { get; set; }
}

public class CharacterGearTierUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.CharacterGear_TierUp;
    public long GearServerId { get; set; }
}

public class CharacterGearTierUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.CharacterGear_TierUp;
    public GearDB? GearDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}
