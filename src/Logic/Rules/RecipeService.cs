/*
 * Answers whether an account can pay for a recipe, what the recipe costs and what it yields. The
 * check comes in two layers: the outer one drops stock that is in use, and the inner one looks up
 * the cost through CraftCost and leaves the sum to ParcelService. Nothing is spent here, and
 * results are drawn separately without checking the cost again.
 */
namespace Zorv.Rules;

/// <summary>What recipes cost and yield.</summary>
public static class RecipeService
{
    /// <summary>
    /// Filters each list by StockRules.IsFree, so a locked item cannot count towards the cost; a
    /// null list stays null.
    /// </summary>
    public static bool CheckRecipeIngredient(long ingredientUniqueId, CurrencySnapshot currencySnapshot,
        IEnumerable<EquipmentDB>? equipmentDBs, IEnumerable<ItemDB>? itemDBs, IEnumerable<FurnitureDB>? furnitureDBs) =>
        CheckRecipeIngredientWithFilteredDBs(ingredientUniqueId, currencySnapshot, equipmentDBs?.Where(StockRules.IsFree),
            itemDBs?.Where(StockRules.IsFree), furnitureDBs?.Where(StockRules.IsFree));

    /// <summary>
    /// Expects lists already filtered by the caller. An id without ingredient data gives false
    /// before CraftCost is asked, because its null would not tell an unknown recipe from a cost.
    /// </summary>
    public static bool CheckRecipeIngredientWithFilteredDBs(long ingredientUniqueId, CurrencySnapshot currencySnapshot,
        IEnumerable<EquipmentDB>? equipmentDBs, IEnumerable<ItemDB>? itemDBs, IEnumerable<FurnitureDB>? furnitureDBs) =>
        DataManager.Get<RecipeData>()?.HasIngredientData(ingredientUniqueId) == true
        && ParcelService.CanAffordCost(currencySnapshot, equipmentDBs, itemDBs, furnitureDBs, CraftCost(ingredientUniqueId), null, out _);

    /// <summary>
    /// Null when the recipe table is not there or does not hold the id.
    /// </summary>
    public static ParcelCost? CraftCost(long ingredientUniqueId) =>
        DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetIngredientData(ingredientUniqueId, out var ingredient)
        ? ingredient.ParcelCost : null;

    /// <summary>One draw for each result, in their order; equal things are added up.</summary>
    public static List<ParcelInfo>? CreateCraftResultParcel(IRandomService random,
        IReadOnlyCollection<RecipeResultInfo>? craftResultInfos) =>
        craftResultInfos.IsNullOrEmpty() ? null : ParcelService.Total(craftResultInfos.Select(result =>
            new ParcelInfo(result.Key, random.NextIncludeMax(checked((int)result.ResultAmountMin), checked((int)result.ResultAmountMax)))));
}
