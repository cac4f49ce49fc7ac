namespace Zorv.Accounts;

// What the player can pay and has room for.
public sealed partial class ZorvAccount
{
    /// <summary>What charges by itself is brought forward to the server's time. Null before the first record.</summary>
    public CurrencySnapshot? CurrentCurrencySnapshot => CurrencyService.CurrentCurrencySnapshot(CurrencyInfo.DBCache, AssetHost.ServerTime());

    public long GetCurrentCurrency(CurrencyTypes type) => CurrentCurrencySnapshot?.GetValue(type) ?? 0;

    /// <summary>Whether what the recipe takes can be paid now. Locked things, and pieces that somebody wears, are no material.</summary>
    public bool CanConsumeItem(long ingredientUniqueId)
    {
        if (!DataManager.Need<RecipeData>().TryGetIngredientData(ingredientUniqueId, out var ingredient) || CurrentCurrencySnapshot is not { } currencies)
            return false;
        if (ingredient.ParcelCost is not { } cost)
            return true;
        var stocks = EquipmentInventory.All.Select(static piece => piece.DB).Where(static piece => !piece.IsLocked).Concat<ConsumableItemBaseDB>(ItemInventory.All.Select(static item => item.DB).Where(static item => !item.IsLocked));
        return (!cost.HasCurrency || currencies.CanAffordCost(cost.Currency)) && ParcelService.CanAffordCost(cost, stocks);
    }
}
