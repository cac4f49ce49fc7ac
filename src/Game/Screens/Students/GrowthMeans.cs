using System.Runtime.InteropServices;

namespace Zorv.Screens;

/// <summary>
/// What the player can spend on growth, gathered once for a question over many characters: asking the inventories anew for every recipe
/// takes the lobby a second with 200 characters and 2,000 stacks.
/// </summary>
public sealed class GrowthMeans
{
    private readonly CurrencySnapshot? currencies = ZorvAccount.Instance.CurrentCurrencySnapshot;
    private readonly Dictionary<ParcelKeyPair, long> free = [];
    private readonly HashSet<EquipmentCategory> unworn = [];

    /// <summary>Many students ask for the same price.</summary>
    private readonly Dictionary<long, bool> answers = [];
    private readonly int feeds;

    public GrowthMeans()
    {
        var account = ZorvAccount.Instance;
        Gather(account.EquipmentInventory.All, ParcelType.Equipment);
        Gather(account.ItemInventory.All, ParcelType.Item);
        Gather(account.FurnitureInventory.All, ParcelType.Furniture);
        foreach (var piece in account.EquipmentInventory.All)
        {
            if (piece.IsBounded)
                continue;
            if (piece is { IsLocked: false, StackCount: > 0 } && !WeaponDBService.IsUsableItemForWeaponExpGrowth(piece.UniqueId))
                feeds++;
            if (piece.Tier == 1)
                unworn.Add(piece.Category);
        }
        HasWeaponExp = account.EquipmentInventory.HasAnyExpGrowth();
        HasCharacterExp = account.ItemInventory.HasAny(ItemCategory.CharacterExpGrowth);
    }

    public bool HasWeaponExp { get; }

    public bool HasCharacterExp { get; }

    /// <summary>Whether pieces lie in storage that another piece can be fed with.</summary>
    public bool HasEquipmentExp => feeds > 0;

    private void Gather(IEnumerable<AssetObjectBase> assets, ParcelType type)
    {
        foreach (var asset in assets)
            if (asset.IsFreeMaterial)
                CollectionsMarshal.GetValueRefOrAddDefault(free, new(type, asset.UniqueId), out _) += asset.StackCount;
    }

    /// <summary>Whether a piece that no student wears fits the slot.</summary>
    public bool HasUnworn(EquipmentCategory category) => unworn.Contains(category);

    public bool CanPay(long recipeIngredientId)
    {
        if (!answers.TryGetValue(recipeIngredientId, out var answer))
            answers[recipeIngredientId] = answer = Covers(recipeIngredientId);
        return answer;
    }

    private bool Covers(long recipeIngredientId)
    {
        if (currencies == null || DataManager.Get<RecipeData>()?.HasIngredientData(recipeIngredientId) != true)
            return false;
        if (RecipeService.CraftCost(recipeIngredientId) is not ParcelCost cost)
            return true;
        return (!cost.HasCurrency || currencies.CanAffordCost(cost.Currency))
            && cost.ConsumableItemBaseDBs.GroupBy(static due => due.Key)
            .All(due => free.GetValueOrDefault(due.Key) >= due.Sum(static stack => stack.StackCount));
    }
}
