/*
 * Describes crafting slots and the nodes chosen in them. A slot's state is not stored but worked
 * out from its nodes and times, and its rewards are gathered from its nodes. A node gets its
 * reward from MakeRewardParcelInfo, which must run before the slot's reward lists have anything to
 * show for it. Shifting craft is simpler: it has a recipe, an amount and an end time.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum CraftState
{
    None = 0,
    BaseNode = 1,
    NodeSelecting = 2,
    Crafting = 3,
    Complete = 4,
}

/// <summary>Which way of crafting counts a material's quality.</summary>
public enum CraftType
{
    Craft = 0,
    ShiftingCraft = 1,
}

/// <summary>
/// None is 4 and Base is 0, so a node whose tier was not set counts as Base and draws no reward.
/// </summary>
public enum CraftNodeTier
{
    Base = 0,
    Node01 = 1,
    Node02 = 2,
    Node03 = 3,
    None = 4,
}

public enum CraftProcessCompleteType
{
    None = 0,
    ByTimeElapse = 1,
    ByPlayer = 2,
}

public class CraftInfoDB
{
    public long SlotSequence { get; set; }
    public DateTime StartTime { get; set; }
    public DateTime EndTime { get; set; }
    public DateTime CraftSlotOpenDate { get; set; }
    public List<CraftNodeDB> Nodes { get; set; } = [];

    /// <summary>
    /// Built anew at each access; nodes without a result, whose id is 0, are left out.
    /// </summary>
    [JsonIgnore] public List<long>? ResultIds => Nodes?.Select(node => node.ResultId).Where(id => id > 0).ToList();

    [JsonIgnore]
    public List<ParcelInfo>? RewardParcelInfos =>
        Nodes?.Where(node => node.RewardParcelInfo != null).Select(node => node.RewardParcelInfo!).ToList();

    public CraftState GetState(DateTime nowTime)
    {
        // Tested before the times, so a lone node of level 0 gives BaseNode whatever they say.
        if (Nodes is [{ NodeLevel: 0 }])
            return CraftState.BaseNode;
        // DateTime.MaxValue marks a craft that has not been started.
        if (StartTime == DateTime.MaxValue)
            return CraftState.NodeSelecting;
        // The end itself counts as complete: with an end at 12:00, 11:59 is Crafting and 12:00 is
        // Complete.
        return nowTime < EndTime ? CraftState.Crafting : CraftState.Complete;
    }

    public string? SerializeRewardParcelInfos()
    {
        // Nodes without a result are skipped; if none is left the answer is null, not an empty
        // list.
        var results = (Nodes ?? []).Where(node => node.CraftNodeResult != null).Select(node => node.CraftNodeResult).ToList();
        return results.Count > 0 ? JsonService.SerializePlainObject(results) : null;
    }
}

public class CraftNodeDB
{
    public CraftNodeTier NodeTier { get; set; }
    public long SlotSequence { get; set; }
    public long NodeId { get; set; }
    public long NodeQuality { get; set; }
    public long NodeLevel { get; set; }
    public int NodeRandomSeed { get; set; }
    public int NodeRandomSequence { get; set; }
    public List<long> LeafNodeIds { get; set; } = [];
    public long ResultId { get; set; }
    public CraftNodeResult? CraftNodeResult { get; set; }

    [JsonIgnore] public ParcelInfo? RewardParcelInfo => CraftNodeResult?.ParcelInfo;

    /// <summary>Draws the result, then its amount from the same source: the server does the same, so the order counts.</summary>
    public void MakeRewardParcelInfo(IPseudoRandomService random)
    {
        // A base node, a draw of -1 or an unknown element leaves the node's earlier result as it
        // was.
        if (NodeTier == CraftNodeTier.Base || CraftService.GachaCraftResult(this, random) is not (var id and not -1)
            || DataManager.Need<ShopData>().GetGachaElementByUniqueId(id) is not GachaElement element)
            return;
        ResultId = id;
        CraftNodeResult = new()
        {
            NodeTier = NodeTier,
            ParcelInfo = new ParcelInfo(element.ParcelKey, random.NextIncludeMax(element.AmountMin, element.AmountMax))
        };
    }
}

public class CraftNodeResult
{
    public CraftNodeTier NodeTier { get; set; }
    public ParcelInfo? ParcelInfo { get; set; }
}

public class ShiftingCraftInfoDB
{
    public long SlotSequence { get; set; }
    public long CraftRecipeId { get; set; }
    public long CraftAmount { get; set; }
    public DateTime StartTime { get; set; }
    public DateTime EndTime { get; set; }

    /// <summary>
    /// The end time itself counts as complete, as in GetState.
    /// </summary>
    public bool IsComplete(DateTime nowTime) => nowTime >= EndTime;
}
