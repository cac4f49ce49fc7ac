/*
 * Sorts and filters the item inventory by data from each item's table row. Sort supplies the
 * comparisons and each rule's default direction, while SortingService does the ordering. Filtering
 * turns an item's category into one bit and hides the item when the filter holds that bit.
 * GetFilter and ContainsFilter both build on Bit but treat its None differently: the first answers
 * All, the second hides the item.
 */
namespace Zorv.Rules;

/// <summary>The item inventory. A filter names the categories that are hidden.</summary>
public static class ItemSortingService
{
    public static readonly IReadOnlyList<SortingRule> ItemInventorySortingList = [SortingRule.UniqueId, SortingRule.Name, SortingRule.Count, SortingRule.ExpirationTime];

    /// <summary>
    /// Numbers and names start low; counts and expiry times start with the largest and the latest.
    /// </summary>
    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        SortingService.Turned(rule is SortingRule.UniqueId or SortingRule.Name ? SortingOrder.Ascending : SortingOrder.Descending, reverse);

    public static Queue<SortingRule> GetSortingRule(SortingRule rule) => SortingService.Keys(rule, SortingRule.Name);

    /// <summary>
    /// The comparisons are all written ascending, and direction is passed separately. The flag says
    /// whether the wanted order differs from the rule's default: Count ascending gives true, Name
    /// ascending false. For UniqueId, false sorts before true, so a consumable 900 precedes a
    /// material 5.
    /// </summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<ItemObject> list) =>
        SortingService.Sort(list, GetSortingRule(sortingRule), static key => GetDefaultSortingOrder(key, false), sortingOrder != GetDefaultSortingOrder(sortingRule, false), static (key, x, y) => key switch
        {
            SortingRule.UniqueId => (!IsConsumable(x), x.UniqueId).CompareTo((!IsConsumable(y), y.UniqueId)),
            SortingRule.Name => x.UniqueId == y.UniqueId ? 0 : SortingService.CompareNames(x.Name, y.Name),
            SortingRule.Count => x.StackCount.CompareTo(y.StackCount),
            SortingRule.ExpirationTime => x.ExpirationDateTime.CompareTo(y.ExpirationDateTime),
            _ => 0,
        });

    private static bool IsConsumable(ItemObject item) => CategoryOf(item) == ItemCategory.Consumable;

    /// <summary>
    /// Null when the item has no row or an empty one; such an item is never a consumable.
    /// </summary>
    private static ItemCategory? CategoryOf(ItemObject item) => item.ItemExcel is { IsEmpty: false } row ? row.ItemCategory : null;

    /// <summary>
    /// A category without a case, and null, become None. CharacterExpGrowth has no case either;
    /// ContainsFilter maps it by itself.
    /// </summary>
    private static ItemFilter Bit(ItemCategory? category) => category switch
    {
        ItemCategory.SecretStone => ItemFilter.SecretStone,
        ItemCategory.Coin => ItemFilter.Coin,
        ItemCategory.Material => ItemFilter.Material,
        ItemCategory.Consumable => ItemFilter.Consumable,
        ItemCategory.Favor => ItemFilter.Favor,
        ItemCategory.Collectible => ItemFilter.Collectible,
        _ => ItemFilter.None,
    };

    /// <summary>An item without a category of its own belongs to all of them.</summary>
    public static ItemFilter GetFilter(ItemObject item) => Bit(CategoryOf(item)) is not ItemFilter.None and var bit ? bit : ItemFilter.All;

    /// <summary>
    /// Gives a new list in the same order and leaves `items` as it was.
    /// </summary>
    public static List<ItemObject> ApplyFilter(ItemFilter filter, List<ItemObject> items) => items.FindAll(item => ContainsFilter(filter, item));

    /// <summary>Experience items show with the materials; what has no category never shows.</summary>
    public static bool ContainsFilter(ItemFilter filter, ItemObject item)
    {
        // A filter of Material thus hides experience items too, while a filter of None shows
        // whatever has a bit.
        var bit = CategoryOf(item) == ItemCategory.CharacterExpGrowth ? ItemFilter.Material : Bit(CategoryOf(item));
        return bit != ItemFilter.None && (filter & bit) == 0;
    }
}
