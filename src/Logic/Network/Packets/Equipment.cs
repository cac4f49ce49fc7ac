/*
 * Carries the data for listing, selling, equipping, levelling, tiering up, locking and
 * batch-growing equipment. Requests refer to existing items by server id, and most replies return
 * the changed EquipmentDB records so that the caller can replace its copies. Costs and gains come
 * back beside them as currency, consume or parcel results, and which of these is present differs
 * from one operation to the next. Request and response of a pair share one Protocol value.
 */
namespace Zorv.Network;

public class EquipmentItemListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_List;
}

public class EquipmentItemListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_List;
    public List<EquipmentDB>? EquipmentDBs { get; set; }
}

public class EquipmentItemSellRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_Sell;
    /// <summary>
    /// A null list and an empty list are different states here, and nothing in this class turns one
    /// into the other.
    /// </summary>
    public List<long>? TargetServerIds { get; set; }
}

public class EquipmentItemSellResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_Sell;
    /// <summary>
    /// Returns the currency but not the sold ids, so the caller has to keep its request to know
    /// which items to drop.
    /// </summary>
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class EquipmentItemEquipRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_Equip;
    public long CharacterServerId { get; set; }
    /// <summary>
    /// Sits beside the single EquipmentServerId. Nothing here ties the two together, so a reader
    /// can meet either, both or neither (null and 0).
    /// </summary>
    public List<long>? EquipmentServerIds { get; set; }
    public long EquipmentServerId { get; set; }
    public int SlotIndex { get; set; }
}

public class EquipmentItemEquipResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_Equip;
    public CharacterDB? CharacterDB { get; set; }
    /// <summary>
    /// A list, because equipping can touch more than one equipment record; the character comes back
    /// separately in CharacterDB.
    /// </summary>
    public List<EquipmentDB>? EquipmentDBs { get; set; }
}

public class EquipmentItemLevelUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_LevelUp;
    public long TargetServerId { get; set; }
    /// <summary>
    /// Names consumed items by server id, while ConsumeRequestDB beside it is a separate record; a
    /// handler has to take both properties into account.
    /// </summary>
    public List<long>? ConsumeServerIds { get; set; }
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
}

public class EquipmentItemLevelUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_LevelUp;
    public EquipmentDB? EquipmentDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class EquipmentItemTierUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_TierUp;
    public long TargetEquipmentServerId { get; set; }
}

public class EquipmentItemTierUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_TierUp;
    public EquipmentDB? EquipmentDB { get; set; }
    /// <summary>
    /// Tier-up reports through a parcel result, where level-up returns AccountCurrencyDB, so the
    /// two replies need different update code.
    /// </summary>
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class EquipmentItemLockRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_Lock;
    public long TargetServerId { get; set; }
    /// <summary>
    /// Carries the wanted state and not a toggle, so sending the same request twice asks for the
    /// same result. Left unset, it asks for unlocked.
    /// </summary>
    public bool IsLocked { get; set; }
}

public class EquipmentItemLockResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_Lock;
    public EquipmentDB? EquipmentDB { get; set; }
}

public class EquipmentBatchGrowthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Equipment_BatchGrowth;
    public List<EquipmentBatchGrowthRequestDB>? EquipmentBatchGrowthRequestDBs { get; set; }
}

public class EquipmentBatchGrowthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Equipment_BatchGrowth;
    /// <summary>
    /// A flat list with no link back to the request entries, so match the records by their own
    /// identity and not by position.
    /// </summary>
    public List<EquipmentDB>? EquipmentDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}
