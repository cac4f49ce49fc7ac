/*
 * Works out how many times a shifting recipe can run on the materials that a request names, and
 * how rare its reward is. The overload for separate lists joins items, furniture and equipment and
 * hands them to the general one, which finds the requested stocks, tests each against the recipe
 * and turns their summed quality into a count.
 */
namespace Zorv.Rules;

/// <summary>Shifting craft: materials that share a tag with a recipe become copies of its reward.</summary>
public static partial class CraftService
{
    public static bool ValidateAndCalcShiftingCraftCount(long recipeId, ConsumeRequestDB consumeRequestDB, IEnumerable<ItemDB>? itemDBs,
        IEnumerable<FurnitureDB>? furnitureDBs, IEnumerable<EquipmentDB>? equipmentDBs, out long shiftingCraftCount) =>
        ValidateAndCalcShiftingCraftCount(recipeId, consumeRequestDB,
            (itemDBs ?? []).Concat<ConsumableItemBaseDB>(furnitureDBs ?? []).Concat(equipmentDBs ?? []), out shiftingCraftCount);

    public static bool ValidateAndCalcShiftingCraftCount(long recipeId, ConsumeRequestDB consumeRequestDB,
        IEnumerable<ConsumableItemBaseDB> consumableItemBaseDBs, out long shiftingCraftCount)
    {
        shiftingCraftCount = 0;
        if (!DataManager.Need<CraftData>().TryGetShiftingCraftRecipeExcelInfo(recipeId, out var recipe) || recipe.RequiredExpForEach < 1
            || !StockRules.TryFindRequested(consumeRequestDB.ConsumeServerIdAndCounts, consumableItemBaseDBs, out var materials))
            return false;
        var exp = 0L;
        foreach (var (stock, count) in materials)
        {
            // One unfit material rejects the whole request, and the reward itself is never a
            // material for its own recipe.
            if (stock.GetParcelItemExcel() is not IConsumableItemBaseExcel row || stock.Key == recipe.CraftReward.Key
                || !row.Tags.Any(recipe.Tags.Contains))
                return false;
            // Quality is summed before the division, so remainders of different stacks add up: at
            // 100 for each copy, stacks worth 150 and 70 give 220 / 100 = 2.
            exp += row.ShiftingCraftQuality * count;
        }
        shiftingCraftCount = Math.Clamp(exp / recipe.RequiredExpForEach, 0, ConstData.CommonData.ShiftingCraftSlotMaxCapacity);
        return shiftingCraftCount > 0;
    }

    /// <summary>False for a reward that has none, such as a currency.</summary>
    public static bool TryGetShiftingCraftRewardRarity(long recipeId, out Rarity rarity)
    {
        var row = DataManager.Need<CraftData>().TryGetShiftingCraftRecipeExcelInfo(recipeId, out var recipe)
            && DataManager.Need<ItemData>().TryGetConsumableItemBaseExcel(recipe.CraftReward.Key, out var found) ? found : null;
        rarity = row?.Rarity ?? Rarity.N;
        return row != null;
    }
}
