namespace Zorv.Accounts;

// What the player can pay and has room for.
public sealed partial class ZorvAccount
{
    /// <summary>What charges by itself is brought forward to the server's time. Null before the first record.</summary>
    public CurrencySnapshot? CurrentCurrencySnapshot => CurrencyService.CurrentCurrencySnapshot(CurrencyInfo.DBCache, AssetHost.ServerTime());

    public long GetCurrentCurrency(CurrencyTypes type) => CurrentCurrencySnapshot?.GetValue(type) ?? 0;

    /// <summary>Whether what the recipe takes can be paid now. Locked things, and pieces that somebody wears, are no material.</summary>
    public bool CanConsumeItem(long ingredientUniqueId) => CurrentCurrencySnapshot is { } currencies && RecipeService.CheckRecipeIngredient(ingredientUniqueId, currencies,
        EquipmentInventory.All.Select(static piece => piece.DB), ItemInventory.All.Select(static item => item.DB), FurnitureInventory.All.Select(static piece => piece.DB));

    /// <summary>The player's own stack of what the entry names; none for what isn't kept in stacks. Worn and placed pieces are not found.</summary>
    public AssetObjectBase? FindInventory(ParcelInfo info) => info.Key.Type switch
    {
        ParcelType.Equipment => EquipmentInventory.FindEquipment(info.Key.Id, ignoreBounded: false),
        ParcelType.Item => ItemInventory.FindItem(info.Key.Id),
        ParcelType.Furniture => FurnitureInventory.All.FirstOrDefault(piece => piece.UniqueId == info.Key.Id && piece.DB.CanConsume),
        _ => null,
    };
}
