/*
 * Carries the data of the crafting exchanges, which fall into two families: node-based crafting,
 * described by CraftInfoDB, and shifting crafting, described by ShiftingCraftInfoDB. The list
 * response returns both families together, while the later steps have separate request and
 * response types. After the list, calls address a craft by its SlotId, and both families have
 * their own begin, complete and reward pairs. Both halves of a pair return one Protocol value. The
 * classes hold data and check nothing, so an unset SlotId goes out as 0.
 */
namespace Zorv.Network;

public class CraftInfoListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_List;
}

public class CraftInfoListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_List;
    public List<CraftInfoDB>? CraftInfos { get; set; }
    /// <summary>
    /// Kept apart from CraftInfos because the element types differ; a caller that wants the whole
    /// crafting state has to read both lists.
    /// </summary>
    public List<ShiftingCraftInfoDB>? ShiftingCraftInfos { get; set; }
}

public class CraftSelectNodeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_SelectNode;
    public long SlotId { get; set; }
    public long LeafNodeIndex { get; set; }
}

public class CraftSelectNodeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_SelectNode;
    /// <summary>
    /// Returns the chosen node alone, without the CraftInfoDB of its slot, so a caller holding slot
    /// state has to merge the node in itself.
    /// </summary>
    public CraftNodeDB? SelectedNodeDB { get; set; }
}

public class CraftUpdateNodeLevelRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_UpdateNodeLevel;
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
    public long ConsumeGoldAmount { get; set; }
    public long SlotId { get; set; }
    /// <summary>
    /// Named a type but typed as a tier, so it selects by CraftNodeTier and does not identify one
    /// particular node.
    /// </summary>
    public CraftNodeTier CraftNodeType { get; set; }
}

public class CraftUpdateNodeLevelResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_UpdateNodeLevel;
    /// <summary>
    /// Holds the craft as a whole, while CraftNodeDB beside it holds one node; refresh both so that
    /// cached copies do not disagree.
    /// </summary>
    public CraftInfoDB? CraftInfoDB { get; set; }
    public CraftNodeDB? CraftNodeDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class CraftBeginProcessRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_BeginProcess;
    public long SlotId { get; set; }
}

public class CraftBeginProcessResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_BeginProcess;
    public CraftInfoDB? CraftInfoDB { get; set; }
}

public class CraftCompleteProcessRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_CompleteProcess;
    public long SlotId { get; set; }
}

public class CraftCompleteProcessResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_CompleteProcess;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public CraftInfoDB? CraftInfoDB { get; set; }
    public ItemDB? TicketItemDB { get; set; }
}

public class CraftRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_Reward;
    public long SlotId { get; set; }
}

public class CraftRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_Reward;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// A list although the request names one slot, so readers should loop over it and not assume a
    /// single entry.
    /// </summary>
    public List<CraftInfoDB>? CraftInfos { get; set; }
}

public class CraftShiftingBeginProcessRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingBeginProcess;
    public long SlotId { get; set; }
    public long RecipeId { get; set; }
    /// <summary>
    /// Declared here but not on the node-based begin request, which sends the slot alone.
    /// </summary>
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
}

public class CraftShiftingBeginProcessResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingBeginProcess;
    /// <summary>
    /// Has the same property name as in the node-based responses but a different type, so code
    /// written for one does not compile against the other.
    /// </summary>
    public ShiftingCraftInfoDB? CraftInfoDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CraftShiftingCompleteProcessRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingCompleteProcess;
    public long SlotId { get; set; }
}

public class CraftShiftingCompleteProcessResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingCompleteProcess;
    public ShiftingCraftInfoDB? CraftInfoDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CraftShiftingRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingReward;
    public long SlotId { get; set; }
}

public class CraftShiftingRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Craft_ShiftingReward;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Counterpart of CraftInfos in the node-based reward response, under another property name and
    /// with the shifting element type.
    /// </summary>
    public List<ShiftingCraftInfoDB>? TargetCraftInfos { get; set; }
}
