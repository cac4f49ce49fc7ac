/*
 * Sorts and filters the materials and the recipes of the workshop. Both kinds of list are sorted
 * by a single key, and the material list is then rebuilt group by group, so that the groups
 * outrank the chosen rule. The filters are bit masks in which a set bit hides a category.
 * ApplyFilter keeps what ContainsFilter accepts, which goes by object type and category for
 * materials and by the tags of the reward for recipes.
 */
namespace Zorv.Ui;

/// <summary>The two lists of the workshop: what can be put in, and the recipes. A filter names the categories that are hidden.</summary>
public static class CraftSortingService
{
    public static readonly IReadOnlyList<SortingRule> CraftInventorySortingList = [SortingRule.UniqueId, SortingRule.Name,
        SortingRule.Count];

    public static readonly IReadOnlyList<SortingRule> ShiftingRecipeSortingList = [SortingRule.DisplayOrder, SortingRule.Name];

    /// <summary>
    /// Pairs each filter bit with the item tag that it hides. A recipe whose reward has none of
    /// these tags is not shown under any filter, so a new category needs an entry here.
    /// </summary>
    private static readonly (ShiftingCraftRecipeFilter Bit, Tag Tag)[] RecipeCategories =
    [
        (ShiftingCraftRecipeFilter.ShiftingCraftCategory_CommonMaterial, Tag.ShiftingCraftCategory_CommonMaterial),
        (ShiftingCraftRecipeFilter.ShiftingCraftCategory_CDItem, Tag.ShiftingCraftCategory_CDItem),
        (ShiftingCraftRecipeFilter.ShiftingCraftCategory_BookItem, Tag.ShiftingCraftCategory_BookItem),
        (ShiftingCraftRecipeFilter.ShiftingCraftCategory_Furniture, Tag.ShiftingCraftCategory_Furniture),
        (ShiftingCraftRecipeFilter.ShiftingCraftCategory_FavorItem, Tag.ShiftingCraftCategory_FavorItem),
    ];

    /// <summary>
    /// Ascending for each rule, which is why the private Sort can treat Descending as the turned
    /// case.
    /// </summary>
    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        SortingService.Turned(SortingOrder.Ascending, reverse);

    public static Queue<SortingRule> GetSortingRule(SortingRule rule) => new([rule]);

    private static void Sort<T>(List<T> list, SortingRule rule, SortingOrder order, Func<SortingRule, T, T, int> compare) =>
        SortingService.Sort(list, GetSortingRule(rule), static key => GetDefaultSortingOrder(key, false), order == SortingOrder.Descending,
            compare);

    /// <summary>Gives a new list: what only the workshop uses leads it, whatever the order.</summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<AssetObjectBase> list)
    {
        // Has to precede the grouping: a lookup keeps the sequence of its source within each
        // group, so this order survives below.
        Sort(list, sortingRule, sortingOrder, EquipmentSortingService.CompareStacks);
        var groups = list.ToLookup(asset => GroupOf(asset, sortingRule));
        // Only UniqueId splits the rest by kind. Descending reverses furniture, equipment and
        // items, but craft items stay ahead of them.
        Group[] tail = sortingRule != SortingRule.UniqueId ? [Group.Others]
            : sortingOrder == SortingOrder.Descending ? [Group.CraftItems, Group.Items, Group.Equipment, Group.Furniture]
            : [Group.CraftItems, Group.Furniture, Group.Equipment, Group.Items];
        // A group without assets yields nothing. Equipment loses repeated entries, and its
        // experience pieces move to the front, because false sorts before true; OrderBy is stable,
        // so the earlier order holds within both halves. The cast relies on GroupOf putting only
        // EquipmentObject there.
        list = [.. ((Group[])[Group.SecretStones, Group.Commitments, .. tail]).SelectMany(group => group != Group.Equipment ? groups[group]
            : groups[group].Distinct().OrderBy(static piece => !EquipmentSortingService.IsExperience((EquipmentObject)piece)))];
    }

    /// <summary>
    /// The sequence of these names has no effect; the arrays in Sort decide which group comes
    /// first.
    /// </summary>
    private enum Group
    {
        SecretStones,
        Commitments,
        CraftItems,
        Items,
        Equipment,
        Furniture,
        Others,
    }

    private static Group GroupOf(AssetObjectBase asset, SortingRule rule)
    {
        // Stays null for anything but an item, so the tag tests below fail and the object type
        // decides.
        var items = asset is ItemObject ? DataManager.Get<ItemData>() : null;
        // Tested before the commitment tag, so an item with both counts as a secret stone. These
        // two groups apply under each rule.
        if (items?.HasTag(asset.UniqueId, Tag.CraftMaterial_SecretStone) == true)
            return Group.SecretStones;
        if (items?.HasTag(asset.UniqueId, Tag.CraftCommitment) == true)
            return Group.Commitments;
        return rule != SortingRule.UniqueId ? Group.Others : asset switch
        {
            ItemObject => items?.HasTag(asset.UniqueId, Tag.CraftItem) == true ? Group.CraftItems : Group.Items,
            EquipmentObject => Group.Equipment,
            FurnitureObject => Group.Furniture,
            _ => Group.Others,
        };
    }

    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<ShiftingCraftRecipeExcelInfo> list) =>
        Sort(list, sortingRule, sortingOrder, static (key, x, y) => key switch
        {
            SortingRule.Name => SortingService.CompareNames(NameOf(x), NameOf(y)),
            SortingRule.DisplayOrder => x.DisplayOrder.CompareTo(y.DisplayOrder),
            _ => 0,
        });

    /// <summary>
    /// Without the text table or a name, the recipe is compared as an empty string.
    /// </summary>
    private static string NameOf(ShiftingCraftRecipeExcelInfo recipe) =>
        DataManager.Get<LocalizeEtcData>()?.GetName(recipe.CraftReward) ?? "";

    /// <summary>
    /// FindAll gives a new list in the same order and leaves the one passed in unchanged.
    /// </summary>
    public static List<AssetObjectBase> ApplyFilter(CraftFilter filter, List<AssetObjectBase> items) =>
        items.FindAll(item => ContainsFilter(filter, item));

    public static List<ShiftingCraftRecipeExcelInfo> ApplyFilter(ShiftingCraftRecipeFilter filter,
        List<ShiftingCraftRecipeExcelInfo> items) => items.FindAll(item => ContainsFilter(filter, item));

    /// <summary>Decorations and interiors show with the furniture too.</summary>
    public static bool ContainsFilter(CraftFilter filter, AssetObjectBase item)
    {
        // A decoration is hidden only when both Furniture and Decoration are set; with Furniture
        // alone it still shows. Item and furniture categories without a case add no way to be
        // shown, so such an item is left out even when the filter is 0.
        return item switch
        {
            EquipmentObject => IsShown(CraftFilter.Equipment),
            FurnitureObject piece => IsShown(CraftFilter.Furniture) || piece.FurnitureExcel is { IsEmpty: false } row && row.Category switch
            {
                FurnitureCategory.Decorations => IsShown(CraftFilter.Decoration),
                FurnitureCategory.Interiors => IsShown(CraftFilter.Interior),
                _ => false,
            },
            ItemObject { ItemExcel: { IsEmpty: false } row } => row.ItemCategory switch
            {
                ItemCategory.SecretStone => IsShown(CraftFilter.SecretStone),
                ItemCategory.Coin => IsShown(CraftFilter.Coin),
                ItemCategory.CharacterExpGrowth or ItemCategory.Material or ItemCategory.Collectible => IsShown(CraftFilter.Material),
                ItemCategory.Favor => IsShown(CraftFilter.Favor),
                _ => false,
            },
            _ => false,
        };

        bool IsShown(CraftFilter category) => (filter & category) == 0;
    }

    public static bool ContainsFilter(ShiftingCraftRecipeFilter filter, ShiftingCraftRecipeExcelInfo item)
    {
        // A reward without a row in the item table has no tags, so its recipe is left out.
        var tags = DataManager.Need<ItemData>().TryGetConsumableItemBaseExcel(item.CraftReward.Key, out var row) ? row.Tags : [];
        // One visible category is enough: a recipe with two of the tags disappears only when both
        // bits are set.
        return Array.Exists(RecipeCategories, category => (filter & category.Bit) == 0 && tags.Contains(category.Tag));
    }
}
