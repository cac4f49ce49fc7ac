/*
 * Defines the request and response pairs for listing, selling, consuming, locking and synthesising
 * items, and for exchanging a selection ticket. Each pair shares one Protocol value, and the
 * classes hold data without any logic. Replies differ in how much they return: some give the
 * changed item, some a parcel result, and selling gives only currency, so a consumer must handle
 * each reply by its own shape.
 */
namespace Zorv.Network;

public class ItemListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_List;
}

public class ItemListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_List;
    public List<ItemDB>? ItemDBs { get; set; }
    public List<ItemDB>? ExpiryItemDBs { get; set; }
}

public class ItemSellRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_Sell;
    public List<long>? TargetServerIds { get; set; }
}

/// <summary>
/// Returns the currency but not the sold items, so the ids to drop from a local inventory have to
/// come from the request's TargetServerIds.
/// </summary>
public class ItemSellResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_Sell;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class ItemConsumeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_Consume;
    public long TargetItemServerId { get; set; }
    public int ConsumeCount { get; set; }
}

public class ItemConsumeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_Consume;
    public ItemDB? UsedItemDB { get; set; }
    public ParcelResultDB? NewParcelResultDB { get; set; }
}

public class ItemLockRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_Lock;
    public long TargetServerId { get; set; }
    /// <summary>
    /// States the wanted lock state instead of asking for a toggle, so sending the same request
    /// twice still asks for the same result.
    /// </summary>
    public bool IsLocked { get; set; }
}

public class ItemLockResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_Lock;
    public ItemDB? ItemDB { get; set; }
}

public class ItemBulkConsumeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_BulkConsume;
    public long TargetItemServerId { get; set; }
    public int ConsumeCount { get; set; }
}

/// <summary>
/// The request has the same fields as ItemConsumeRequest, but the gains come back as a ParcelInfo
/// list for the mailbox rather than as a ParcelResultDB, so the two replies cannot share handling
/// code.
/// </summary>
public class ItemBulkConsumeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_BulkConsume;
    public ItemDB? UsedItemDB { get; set; }
    public List<ParcelInfo>? ParcelInfosInMailBox { get; set; }
}

public class ItemSelectTicketRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_SelectTicket;
    public long TicketItemServerId { get; set; }
    /// <summary>
    /// Identifies the chosen item by unique id, while the ticket above is identified by server id;
    /// both are long, so the compiler will not catch a swap.
    /// </summary>
    public long SelectItemUniqueId { get; set; }
    public int ConsumeCount { get; set; }
}

public class ItemSelectTicketResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_SelectTicket;
    public ItemDB? UsedItemDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class ItemAutoSynthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Item_AutoSynth;
    public List<ParcelKeyPair>? TargetParcels { get; set; }
}

public class ItemAutoSynthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Item_AutoSynth;
    public ParcelResultDB? ParcelResultDB { get; set; }
}
