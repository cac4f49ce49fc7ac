/*
 * Works out what feeding ingredients to an asset would give and cost, without changing either.
 * GetEstimatedExp sums the experience and prices of the ingredients, while the
 * GetEstimatedLevelExp overloads lead into one another, down to the last, which turns experience
 * into a level. Subclasses supply the level tables and may override what a piece gives and costs.
 */
namespace Zorv.Accounts;

// What feeding things to each other would bring.
public abstract partial class InventoryObjectBase<T>
{
    /// <summary>
    /// GetEstimatedExp lists costs in these currencies alone; the level estimate enters whichever
    /// currency a piece names.
    /// </summary>
    private static readonly CurrencyTypes[] FeedCurrencies = [CurrencyTypes.Gold, CurrencyTypes.GemPaid, CurrencyTypes.GemBonus];

    /// <summary>
    /// As long as this stays false, an estimate with any experience to feed ends at once, at the
    /// asset's present level and with 0 experience. An inventory whose assets gain levels therefore
    /// overrides it together with GetLevelExp.
    /// </summary>
    protected virtual bool HasLevelData(int level, int tier) => false;

    /// <summary>From that level to the next.</summary>
    protected virtual long GetLevelExp(int level, int tier) => 0;

    public virtual bool CanAddLevelUpIngredient(long assetToLevelUp, Dictionary<long, int> prevIngredients, long ingredientToAdd) => false;

    public virtual bool CanAddLevelUpIngredient(long assetToLevelUp, List<long> prevIngredients, long ingredientToAdd) => false;

    public void GetEstimatedExp(long assetToLevelUp, List<long>? ingredients, out long expTotal,
        Dictionary<CurrencyTypes, long> costTable) =>
        GetEstimatedExp(Find(assetToLevelUp), ingredients, out expTotal, costTable);

    public void GetEstimatedExp(AssetObjectBase? asset, List<long>? ingredients, out long expTotal,
        Dictionary<CurrencyTypes, long> costTable)
    {
        expTotal = 0;
        costTable.Clear();
        if (asset == null || ingredients.IsNullOrEmpty())
            return;
        var fed = GetListByIds(ingredients);
        expTotal = fed.Sum(static piece => piece.LevelUpFeedExp);
        // A currency gets an entry only if some ingredient is priced in it.
        foreach (var currency in FeedCurrencies)
            if (fed.FindAll(piece => piece.LevelUpFeedCostCurrency == currency) is { Count: > 0 } priced)
                costTable[currency] = priced.Sum(static piece => piece.LevelUpFeedCostAmount);
    }

    /// <summary>
    /// Each id counts as one unit. An id may appear only once, as ToDictionary throws on a
    /// duplicate key.
    /// </summary>
    public void GetEstimatedLevelExp(long assetToLevelUp, List<long>? ingredients, out int finalLevel, out long finalExp,
        Dictionary<CurrencyTypes, long>? costTable) =>
        GetEstimatedLevelExp(assetToLevelUp, ingredients?.ToDictionary(static id => id, static _ => 1L), out finalLevel, out finalExp,
            costTable);

    /// <summary>Ingredients by server id, with how many of each.</summary>
    public void GetEstimatedLevelExp(long assetToLevelUp, Dictionary<long, long>? ingredients, out int finalLevel, out long finalExp,
        Dictionary<CurrencyTypes, long>? costTable)
    {
        // Cleared before the asset is looked up, so no earlier costs remain when it isn't found.
        // Ingredients that aren't found add neither experience nor cost.
        costTable?.Clear();
        var feedExp = 0L;
        if (Find(assetToLevelUp) is T asset)
            foreach (var (id, count) in ingredients ?? [])
                if (Find(id) is T piece)
                {
                    // Three units of 20 give 60. The product is also handed to FeedCost, so that
                    // an override can price by experience instead of by count.
                    var exp = count * FeedExpFor(asset, piece);
                    feedExp += exp;
                    if (costTable != null)
                        costTable[piece.LevelUpFeedCostCurrency] = costTable.GetValueOrDefault(piece.LevelUpFeedCostCurrency)
                            + FeedCost(piece, count, exp);
                }
        GetEstimatedLevelExp(assetToLevelUp, feedExp, out finalLevel, out finalExp);
    }

    /// <summary>What one unit gives to that asset.</summary>
    protected virtual long FeedExpFor(T asset, T ingredient) => ingredient.LevelUpFeedExp;

    protected virtual long FeedCost(T ingredient, long count, long exp) => count * ingredient.LevelUpFeedCostAmount;

    /// <summary>What is left over at the highest level is lost.</summary>
    public void GetEstimatedLevelExp(long assetToLevelUp, long feedExp, out int finalLevel, out long finalExp)
    {
        finalLevel = 0;
        finalExp = 0;
        if (Find(assetToLevelUp) is not T asset)
            return;
        finalLevel = asset.Level;
        finalExp = asset.Exp;
        // At level 3 with 10 experience, steps of 100 and 120 and 200 to feed: 90 finish level 3,
        // the remaining 110 are short of 120, and the result is level 4 with 110. An exact fit
        // ends the loop on the new level with 0.
        while (feedExp > 0)
        {
            // Reached only with experience left to feed. With nothing to feed, an asset at its
            // highest level keeps the experience it has.
            if (finalLevel >= asset.MaxLevel || !HasLevelData(finalLevel, 0))
            {
                finalExp = 0;
                return;
            }
            var need = GetLevelExp(finalLevel, (int)asset.Tier) - finalExp;
            if (feedExp < need)
            {
                finalExp += feedExp;
                return;
            }
            feedExp -= need;
            finalLevel++;
            finalExp = 0;
        }
    }
}
