namespace Zorv.Rules;

/// <summary>The nodes of a craft: what each of them gives.</summary>
public static partial class CraftService
{
    private const int MaximumGroupDraws = 6;

    /// <summary>
    /// The drawn gacha element; -1 when the tables allow none. A node's seed and count of draws decide alone, on both sides of the wire.
    /// </summary>
    public static long GachaCraftResult(CraftNodeDB nodeDB, IPseudoRandomService random)
    {
        var shop = DataManager.Need<ShopData>();
        if (shop.GetGachaGroupByGroupType(GachaGroupType.System_Craft) is not [var craft])
            return -1;
        var weights = (shop.GetGachaElementsByGroup(craft.ID) ?? [])
            .ToDictionary(group => group.ParcelId, group => (long)group.Probability);
        foreach (var (group, extra) in DataManager.Need<CraftData>().GetCraftNodeExcelInfo(nodeDB.NodeId)?.CraftGachaGroupProbWeightTable
            ?? [])
            if (weights.ContainsKey(group))
                weights[group] += extra;

        random.Reset(nodeDB.NodeRandomSeed, nodeDB.NodeRandomSequence);
        for (var draw = 0; draw < MaximumGroupDraws; draw++)
            if (shop.GetGachaElementsByGroup(GachaService.PickOne(weights, random)) is List<GachaElement> elements)
                return GachaService.PickOne([.. elements.Select(element => KeyValuePair.Create(element.Id, (long)element.Probability))],
                    random);
        GachaService.PickOne(weights, random); // The server gives up one draw later.
        return -1;
    }
}
