/*
 * Holds the nodes from which crafting draws and the recipes that turn ingredients into a fixed
 * reward. LoadDataFromTables first gathers the group weights by node, then builds the nodes with
 * them, and builds the recipes separately. Lookups by id return null or false for an unknown id.
 * The recipe objects also work out cost and reward for several crafts at once, while the
 * experience needed per tier comes from the constants and not from these tables.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>A node of a craft slot, with the groups from which its result is drawn.</summary>
public class CraftNodeExcelInfo
{
    public List<Tag> Tags = [];

    public CraftNodeExcelInfo()
    {
    }

    public CraftNodeExcelInfo(GachaCraftNodeExcel row, Dictionary<long, long>? weights)
    {
        Id = row.ID;
        Tier = row.Tier;
        NodeQuality = row.NodeQuality;
        // The weight for appearing is read from the row's Property column. The weights of the
        // groups come separately, through the constructor's second argument.
        AppearProbWeight = row.Property;
        LocalizeKey = row.LocalizeKey;
        Icon = row.Icon;
        Tags = [.. row.GetTagArray()];
        // A node without groups gets an empty table, so readers need no null check.
        CraftGachaGroupProbWeightTable = weights ?? [];
    }

    public long Id { get; set; }
    public long Tier { get; set; }
    public long NodeQuality { get; set; }
    public long AppearProbWeight { get; set; }
    public uint LocalizeKey { get; set; }
    public string? Icon { get; set; }
    public Dictionary<long, long> CraftGachaGroupProbWeightTable { get; set; } = [];
}

/// <summary>Turns ingredients with certain tags, a key item and gold into something else, once or several times.</summary>
public class ShiftingCraftRecipeExcelInfo(ShiftingCraftRecipeExcel row)
{
    public List<Tag> Tags = [.. row.GetIngredientTagArray()];

    public long Id { get; set; } = row.Id;
    public long DisplayOrder { get; set; } = row.DisplayOrder;
    public int NotificationId { get; set; } = row.NotificationId;
    public ParcelInfo CraftReward { get; set; } = new(row.ResultParcel, row.ResultId, row.ResultAmount);
    /// <summary>
    /// The row gives just the id and the amount; the type is fixed to Item, so a key of another
    /// type cannot be set in the table.
    /// </summary>
    public ParcelInfo KeyStoneInfoForCraft { get; set; } = new(ParcelType.Item, row.RequireItemId, row.RequireItemAmount);
    public long RequiredExpForEach { get; set; } = row.IngredientExp;
    public long RequiredCostForEach { get; set; } = row.RequireGold;

    /// <summary>
    /// Scales with the count: at 500 gold each, 3 crafts cost 1500. The count is not checked, so 0
    /// gives an amount of 0 and a negative count a negative amount.
    /// </summary>
    public ParcelInfo GoldCostWithCraftingCount(long count) => new(CurrencyTypes.Gold, count * RequiredCostForEach);

    /// <summary>
    /// Returns a new ParcelInfo and leaves the amount for a single craft as it was, so calls with
    /// different counts do not build on each other.
    /// </summary>
    public ParcelInfo KeyStoneInfoForCraftWithCraftingCount(long count) =>
        new(KeyStoneInfoForCraft.Key, count * KeyStoneInfoForCraft.Amount);

    public ParcelInfo CraftRewardWithCraftingCount(long count) => new(CraftReward.Key, count * CraftReward.Amount);
}

public class CraftData : DataBase
{
    private Dictionary<long, CraftNodeExcelInfo> gachaCraftNodeExcelInfoDic = [];
    private Dictionary<long, ShiftingCraftRecipeExcelInfo> shiftingCraftRecipeExcelInfoDic = [];

    public static long CraftTicketUniqueId => ConstData.CommonData.CraftTicketItemUniqueId;
    public static long CraftTicketConsumeAmount => ConstData.CommonData.CraftTicketConsumeAmount;

    /// <summary>Their order is behaviour: leaf nodes are drawn from it.</summary>
    public IEnumerable<CraftNodeExcelInfo> GachaCraftNodeExcelInfos => gachaCraftNodeExcelInfoDic.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<GachaCraftNodeExcelTable>();
        LoadTableFromAsset<GachaCraftNodeGroupExcelTable>();
        LoadTableFromAsset<ShiftingCraftRecipeExcelTable>();
    }

    /// <summary>Only nodes of the base tier may do without groups.</summary>
    protected override void LoadDataFromTables()
    {
        // Nests the weights as node id, then group id, then weight. This has to come first,
        // because the next statement uses its keys to choose the nodes.
        var weights = DataManager.GetTable<GachaCraftNodeGroupExcelTable>().Rows().ListsBy(row => row.NodeId)
            .ToDictionary(group => group.Key, group => group.Value.LastBy(row => row.GachaGroupId, row => row.ProbWeight));
        // A node above tier 0 without group rows is left out entirely, so GetCraftNodeExcelInfo
        // returns null for it although the table has its row.
        gachaCraftNodeExcelInfoDic = DataManager.GetTable<GachaCraftNodeExcelTable>().Rows()
            .Where(row => row.Tier == 0 || weights.ContainsKey(row.ID))
            .FirstBy(row => row.ID, row => new CraftNodeExcelInfo(row, weights.GetValueOrDefault(row.ID)));
        shiftingCraftRecipeExcelInfoDic = DataManager.GetTable<ShiftingCraftRecipeExcelTable>().Rows()
            .FirstBy(row => row.Id, row => new ShiftingCraftRecipeExcelInfo(row));
    }

    public CraftNodeExcelInfo? GetCraftNodeExcelInfo(long nodeId) => gachaCraftNodeExcelInfoDic.GetValueOrDefault(nodeId);

    public ShiftingCraftRecipeExcelInfo? GetShiftingCraftRecipeExcelInfo(long recipeId) =>
        shiftingCraftRecipeExcelInfoDic.GetValueOrDefault(recipeId);

    public bool TryGetShiftingCraftRecipeExcelInfo(long recipeId, [NotNullWhen(true)] out ShiftingCraftRecipeExcelInfo? excelInfo) =>
        shiftingCraftRecipeExcelInfoDic.TryGetValue(recipeId, out excelInfo);

    public IEnumerable<ShiftingCraftRecipeExcelInfo> GetShiftingCraftRecipeExcelInfoList() => shiftingCraftRecipeExcelInfoDic.Values;

    public List<ParcelInfo> GetShiftingCraftList() => [.. shiftingCraftRecipeExcelInfoDic.Values.Select(recipe => recipe.CraftReward)];

    /// <summary>
    /// Unknown ids are dropped, so the result may be shorter than the input: three ids with an
    /// unknown one in the middle give two tables. Don't match the two by position. A base node
    /// without groups adds an empty table.
    /// </summary>
    public List<Dictionary<long, long>> GetCraftNodeAppearanceProbTable(IEnumerable<long> nodeIds) =>
        [.. nodeIds.Select(GetCraftNodeExcelInfo).OfType<CraftNodeExcelInfo>().Select(node => node.CraftGachaGroupProbWeightTable)];

    public CraftNodeExcelInfo? GetBaseNodeInfo() => GachaCraftNodeExcelInfos.FirstOrDefault(node => node.Tier == (long)CraftNodeTier.Base);

    /// <summary>0 without a base node.</summary>
    public long GetBaseNodeId() => GetBaseNodeInfo()?.Id ?? 0;

    /// <summary>
    /// The argument is the tier already reached, so the constants run one ahead: Base asks for
    /// CraftOpenExpTier1, the cost of opening the next tier. Any tier after Node02 gives 0.
    /// </summary>
    public static long RequiredExp(CraftNodeTier currentTier) => currentTier switch
    {
        CraftNodeTier.Base => ConstData.CommonData.CraftOpenExpTier1,
        CraftNodeTier.Node01 => ConstData.CommonData.CraftOpenExpTier2,
        CraftNodeTier.Node02 => ConstData.CommonData.CraftOpenExpTier3,
        _ => 0,
    };

    public override bool ValidateExcel()
    {
        // Checks the table's rows and not the dictionary, whose keys are unique by nature and
        // could not show a repeated id.
        DataValidator.ValidateUniqueIds(DataManager.GetTable<GachaCraftNodeExcelTable>().Rows().Select(row => row.ID),
            _ => "GachaCraftNodeExcel");
        return true;
    }
}
