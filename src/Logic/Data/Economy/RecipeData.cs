/*
 * Holds recipes, what they yield and what they cost, each found by id. LoadDataFromTables first
 * collects the selectable results, then builds the recipes, which copy in their choices or read
 * results from their own row, and last turns the ingredient rows into parcel costs. A recipe keeps
 * just the id of its ingredient entry, so a caller makes a second lookup to learn the price.
 * ValidateExcel works on these dictionaries and therefore needs loading to be done.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>
/// One possible yield with its range of amounts, used both for a recipe's own results and for the
/// choices of a selection group.
/// </summary>
public class RecipeResultInfo(ParcelType parcelType, long parcelId, long min, long max)
{
    public ParcelKeyPair Key { get; set; } = new(parcelType, parcelId);
    public long ResultAmountMin { get; set; } = min;
    public long ResultAmountMax { get; set; } = max;
}

/// <summary>An exchange of parcels for others; its cost stands in the ingredient entry.</summary>
public class RecipeInfo
{
    public long UniqueId { get; set; }
    public RecipeType RecipeType { get; set; }
    /// <summary>
    /// Key for GetIngredientData and TryGetIngredientData.
    /// </summary>
    public long RecipeIngredientId { get; set; }
    /// <summary>
    /// For SelectionItem and SelectRecruit these are the choices of the selection group; for other
    /// types they are the results written in the recipe's row.
    /// </summary>
    public List<RecipeResultInfo> ResultInfos = [];
}

public class RecipeIngredientInfo
{
    public long UniqueId { get; set; }
    public RecipeType RecipeType { get; set; }
    public long CostTimeInSecond { get; set; }
    /// <summary>
    /// Null until CreateParcelCost has run.
    /// </summary>
    public ParcelCost? ParcelCost { get; set; }

    /// <summary>Costs first, then the ingredients proper.</summary>
    public List<ParcelInfo> IngredientParcelInfos = [];

    /// <summary>
    /// Call it once IngredientParcelInfos is complete, because the cost is made from the list as it
    /// is at that moment.
    /// </summary>
    public void CreateParcelCost() => ParcelCost = new ParcelCost(IngredientParcelInfos);
}

public class RecipeData : DataBase
{
    private Dictionary<long, RecipeInfo> recipeCraftDataDictionary = [];
    private Dictionary<long, RecipeIngredientInfo> recipeIngredientInfoDictionary = [];
    private Dictionary<long, RecipeIngredientExcel> recipeIngredientExcelDictionary = [];
    private List<RecipeSelectionGroupExcel> recipeSelectionGroupExcelList = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<RecipeExcelTable>();
        LoadTableFromAsset<RecipeIngredientExcelTable>();
        LoadTableFromAsset<RecipeSelectionGroupExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        recipeSelectionGroupExcelList = [.. DataManager.GetTable<RecipeSelectionGroupExcelTable>().Rows()];
        // Each choice is made once here, so recipes that name the same selection group have lists
        // of their own but share the RecipeResultInfo objects in them. Changing an amount in one
        // recipe changes it in the others too.
        var choices = recipeSelectionGroupExcelList.ToLookup(row => row.RecipeSelectionGroupId,
            row => new RecipeResultInfo(row.ParcelType, row.ParcelId, row.ResultAmountMin, row.ResultAmountMax));
        // A selection recipe whose group has no rows gets an empty list, as the lookup doesn't
        // throw for an unknown key.
        recipeCraftDataDictionary = DataManager.GetTable<RecipeExcelTable>().Rows().LastBy(row => row.Id, row => new RecipeInfo
        {
            UniqueId = row.Id,
            RecipeType = row.RecipeType,
            RecipeIngredientId = row.RecipeIngredientId,
            ResultInfos = row.RecipeType is RecipeType.SelectionItem or RecipeType.SelectRecruit ? [.. choices[row.RecipeSelectionGroupId]]
                : [.. Results(row)],
        });
        // ToDictionary throws on a repeated id, so a duplicate ingredient row stops the loading.
        recipeIngredientExcelDictionary = DataManager.GetTable<RecipeIngredientExcelTable>().Rows().ToDictionary(row => row.Id);
        // Built from the dictionary above, so the raw row and the finished entry exist for the
        // same ids.
        recipeIngredientInfoDictionary = recipeIngredientExcelDictionary.ToDictionary(pair => pair.Key, pair => Ingredients(pair.Value));
    }

    private static IEnumerable<RecipeResultInfo> Results(RecipeExcel row)
    {
        // Type, id and amounts are parallel columns joined by index. An empty slot is skipped
        // without moving the others: with slots 0 and 2 filled and slot 1 None, two results come
        // out, read at indexes 0 and 2.
        for (var i = 0; i < row.ParcelTypeLength; i++)
            if (row.ParcelType(i) is var type and not ParcelType.None)
                yield return new RecipeResultInfo(type, row.ParcelId(i), row.ResultAmountMin(i), row.ResultAmountMax(i));
    }

    private static RecipeIngredientInfo Ingredients(RecipeIngredientExcel row)
    {
        // Both column sets go into one list, so the cost made from it covers the ingredients as
        // well as the costs proper.
        var info = new RecipeIngredientInfo
        {
            UniqueId = row.Id,
            RecipeType = row.RecipeType,
            CostTimeInSecond = row.CostTimeInSecond,
            IngredientParcelInfos =
            [
                .. RowValues.Parcels(row.CostParcelTypeLength, row.CostParcelType, row.CostId, row.CostAmount),
                .. RowValues.Parcels(row.IngredientParcelTypeLength, row.IngredientParcelType, row.IngredientId, row.IngredientAmount),
            ],
        };
        // Has to follow the initializer, which fills the list that the cost is made from.
        info.CreateParcelCost();
        return info;
    }

    public bool HasCraftData(long uniqueId) => recipeCraftDataDictionary.ContainsKey(uniqueId);

    /// <summary>
    /// Throws KeyNotFoundException for an unknown id; use TryGetCraftData when the id may be
    /// missing.
    /// </summary>
    public RecipeInfo GetCraftData(long uniqueId) => recipeCraftDataDictionary[uniqueId];

    public bool TryGetCraftData(long uniqueId, [NotNullWhen(true)] out RecipeInfo? data) =>
        recipeCraftDataDictionary.TryGetValue(uniqueId, out data);

    public bool HasIngredientData(long uniqueId) => recipeIngredientInfoDictionary.ContainsKey(uniqueId);

    /// <summary>
    /// Throws KeyNotFoundException for an unknown id, as GetCraftData does.
    /// </summary>
    public RecipeIngredientInfo GetIngredientData(long uniqueId) => recipeIngredientInfoDictionary[uniqueId];

    public bool TryGetIngredientData(long uniqueId, [NotNullWhen(true)] out RecipeIngredientInfo? data) =>
        recipeIngredientInfoDictionary.TryGetValue(uniqueId, out data);

    public bool TryGetRecipeIngredientExcel(long uniqueId, out RecipeIngredientExcel excel) =>
        recipeIngredientExcelDictionary.TryGetValue(uniqueId, out excel);

    /// <summary>
    /// Returns true whatever the checks find; the findings go to DataValidator.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var id in recipeCraftDataDictionary.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        // Within a selection group a component id may stand on one row. Two rows with group 7 and
        // component 2 form a group of two and are logged once.
        foreach (var group in recipeSelectionGroupExcelList.GroupBy(row =>
            (row.RecipeSelectionGroupId, row.RecipeSelectionGroupComponentId)).Where(group => group.Count() > 1))
            DataValidator.WriteErrorLog(
                $"RecipeSelectionGroup {group.Key.RecipeSelectionGroupId} has multiple Component {group.Key.RecipeSelectionGroupComponentId}.");
        // A CombineRecipeId of 0 means that the character has none. Repeated ids stay in the list,
        // because the uniqueness check needs to see them. The relation is checked against the
        // ingredient rows, not against the recipes.
        var combined = DataManager.GetTable<CharacterExcelTable>().Rows().Select(row => row.CombineRecipeId).Where(id => id != 0).ToList();
        DataValidator.ValidateUniqueIds(combined, _ => "CharacterExcel.CombineRecipeId");
        foreach (var id in combined)
            DataValidator.ValidateCheckRelation(recipeIngredientExcelDictionary, id,
                "not found RecipeIngredientExcel UniqueId when check CharacterExcel.CombineRecipeId");
        return true;
    }
}
