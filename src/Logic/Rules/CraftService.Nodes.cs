namespace Zorv.Rules;

/// <summary>Materials give a node experience, and a node that has a level shows the next ones.</summary>
public static partial class CraftService
{
    /// <summary>-1 when the request names anything but free pieces that the account owns; nothing chosen gives nothing.</summary>
    public static long CalcCraftNodeExp(CraftType craftType, ConsumeRequestDB consumeRequestDB, IEnumerable<ItemDB>? itemDBs,
        IEnumerable<FurnitureDB>? furnitureDBs, IEnumerable<EquipmentDB>? equipmentDBs) =>
        CalcCraftNodeExp(craftType, consumeRequestDB, (itemDBs ?? []).Concat<ConsumableItemBaseDB>(furnitureDBs ?? [])
            .Concat(equipmentDBs ?? []));

    public static long CalcCraftNodeExp(CraftType craftType, ConsumeRequestDB consumeRequestDB,
        IEnumerable<ConsumableItemBaseDB> consumableItemBaseDBs)
    {
        if (consumeRequestDB.ConsumeServerIdAndCounts is not { Count: > 0 } request)
            return 0;
        if (!StockRules.TryFindRequested(request, consumableItemBaseDBs, out var materials))
            return -1;
        return materials.Sum(material => material.Count * GetCraftQuality(RowOf(material.Stock.Key), craftType));
    }

    /// <summary>By the ids of the tables; all three lists or none.</summary>
    public static long CalcCraftNodeExp(CraftType craftType, Dictionary<long, long>? consumeItemExcelIdAndAmount,
        Dictionary<long, long>? consumeFurnitureExcelIdAndAmount, Dictionary<long, long>? consumeEquipmnetExcelIdAndAmount)
    {
        if (consumeItemExcelIdAndAmount is null || consumeFurnitureExcelIdAndAmount is null || consumeEquipmnetExcelIdAndAmount is null)
            return -1;
        return Sum(ParcelType.Item, consumeItemExcelIdAndAmount) + Sum(ParcelType.Furniture, consumeFurnitureExcelIdAndAmount)
            + Sum(ParcelType.Equipment, consumeEquipmnetExcelIdAndAmount);

        long Sum(ParcelType type, Dictionary<long, long> amounts) =>
            amounts.Sum(pair => pair.Value * GetCraftQuality(RowOf(new ParcelKeyPair(type, pair.Key)), craftType));
    }

    /// <summary>What one of it adds to a node. Things without any worth would be lost.</summary>
    public static long WorthOf(CraftType craftType, ParcelKeyPair key) => GetCraftQuality(RowOf(key), craftType);

    private static IConsumableItemBaseExcel RowOf(ParcelKeyPair key) =>
        DataManager.Need<ItemData>().TryGetConsumableItemBaseExcel(key, out var row) ? row
        : throw new DataException($"No table has {key}.");

    /// <summary>Null when one of the ids is nowhere.</summary>
    public static (Dictionary<long, long>? Items, Dictionary<long, long>? Furniture, Dictionary<long, long>? Equipment) ConvertServerIdsToExcelIdsDic(
        Dictionary<long, long> serverIdAndCount, IEnumerable<ItemDB>? itemDBs, IEnumerable<FurnitureDB>? furnitureDBs,
        IEnumerable<EquipmentDB>? equipmentDBs)
    {
        var stocks = (itemDBs ?? []).Concat<ConsumableItemBaseDB>(furnitureDBs ?? []).Concat(equipmentDBs ?? [])
            .FirstBy(static stock => stock.ServerId);
        var amounts = new Dictionary<ParcelType, Dictionary<long, long>>
        {
            [ParcelType.Item] = [],
            [ParcelType.Furniture] = [],
            [ParcelType.Equipment] = []
        };
        foreach (var (serverId, count) in serverIdAndCount)
        {
            if (!stocks.TryGetValue(serverId, out var stock))
                return (null, null, null);
            var kind = amounts[stock.Type];
            kind[stock.UniqueId] = kind.GetValueOrDefault(stock.UniqueId) + count;
        }
        return (amounts[ParcelType.Item], amounts[ParcelType.Furniture], amounts[ParcelType.Equipment]);
    }

    public static long GetCraftQuality(IConsumableItemBaseExcel row, CraftType type) => type switch
    {
        CraftType.Craft => row.CraftQuality,
        CraftType.ShiftingCraft => row.ShiftingCraftQuality,
        _ => throw new NotSupportedException($"CraftType : {type}, Invalid"),
    };

    /// <summary>Drawn from the nodes of the next tier; none for a node without a level.</summary>
    public static List<long>? GenerateLeafNodeId(CraftNodeTier nodeTier, IEnumerable<CraftNodeExcelInfo> excelInfos, long nodeLevel,
        IEnumerable<long>? existingIds, IPseudoRandomService random) =>
        nodeLevel == 0 ? null : GachaService.PickWithoutDuplication(
            [.. excelInfos.Where(info => info.Tier == (long)nodeTier + 1)
                .Select(static info => KeyValuePair.Create(info.Id, info.AppearProbWeight))], existingIds,
                ConstData.CommonData.CraftLeafNodeGenerateLv1Count, random);

    /// <summary>No leaf stands under two nodes. The first node without a level ends it: those behind it keep their leaves.</summary>
    public static List<CraftNodeDB> GenerateLeafNodeIds(IEnumerable<CraftNodeDB> nodes, IPseudoRandomService random)
    {
        var infos = DataManager.Need<CraftData>().GachaCraftNodeExcelInfos.ToList();
        var done = new List<CraftNodeDB>();
        var used = new List<long>();
        foreach (var node in nodes)
        {
            random.Reset(node.NodeRandomSeed, node.NodeRandomSequence);
            var leaves = GenerateLeafNodeId(node.NodeTier, infos, node.NodeLevel, used, random);
            node.LeafNodeIds = leaves ?? [];
            done.Add(node);
            if (leaves is null)
                break;
            used.AddRange(leaves);
        }
        return done;
    }

    /// <summary>Tiers beyond the list cost as much as its last.</summary>
    public static ParcelInfo GetGoldCostParcelInfoByNodeTier(CraftNodeTier nodeTier)
    {
        var constants = ConstData.CommonData;
        return new ParcelInfo(CurrencyTypes.Gold,
            constants.CraftBaseGoldRequired(Math.Clamp((int)nodeTier, 0, constants.CraftBaseGoldRequiredLength - 1)));
    }

    /// <summary>Milliseconds that are left, and their text in hours, minutes and seconds.</summary>
    public static double CraftTimer(DateTime currentTime, DateTime endTime, out string time)
    {
        var left = endTime - currentTime;
        var shown = left > TimeSpan.Zero ? left : TimeSpan.Zero;
        time = $"{shown.Days * 24 + shown.Hours:00}:{shown.Minutes:00}:{shown.Seconds:00}";
        return left.TotalMilliseconds;
    }
}
