/*
 * Sorts and filters the item inventory. Sort turns the chosen rule into a chain of keys and adds
 * each as a ThenBy step, reading names or the numbers of NumberFor. The filter half maps an item's
 * category to one bit through CategoryOf and Bit, and ContainsFilter tests that bit against the
 * hidden ones.
 */
namespace Zorv.Ui;

/// <summary>The item inventory. A filter names the categories that are hidden.</summary>
public static class ItemSortingService
{
    public static readonly IReadOnlyList<SortingRule> ItemInventorySortingList = [SortingRule.UniqueId, SortingRule.Name, SortingRule.Count,
        SortingRule.ExpirationTime];

    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        SortingService.Turned(rule is SortingRule.UniqueId or SortingRule.Name ? SortingOrder.Ascending : SortingOrder.Descending, reverse);

    /// <summary>Stacks of one id have one name.</summary>
    public static Queue<SortingRule> GetSortingRule(SortingRule rule) =>
        rule == SortingRule.UniqueId ? new([rule]) : SortingService.Keys(rule, SortingRule.Name);

    /// <summary>Each key is read once an item, not once a comparison: a bag may hold thousands.</summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<ItemObject> list)
    {
        // Count is descending by default, so a request for ascending counts makes this true, and
        // the names that break ties then run descending, too.
        var isReversed = sortingOrder != GetDefaultSortingOrder(sortingRule, false);
        // The constant key changes no order. It only yields an ordered sequence to which ThenBy
        // can be added in a loop, and as LINQ's ordering is stable, full ties stay as they were.
        var sorted = list.OrderBy(static _ => 0);
        foreach (var key in GetSortingRule(sortingRule))
        {
            var isAscending = SortingService.Turned(GetDefaultSortingOrder(key, false), isReversed) == SortingOrder.Ascending;
            if (key == SortingRule.Name)
                sorted = isAscending ? sorted.ThenBy(static item => item.Name, SortingService.Names)
                    : sorted.ThenByDescending(static item => item.Name, SortingService.Names);
            else
                sorted = isAscending ? sorted.ThenBy(NumberFor(key)) : sorted.ThenByDescending(NumberFor(key));
        }
        // The caller's variable gets a new list; the old one keeps its order for whoever else
        // holds it.
        list = [.. sorted];
    }

    /// <summary>By id, consumables come first.</summary>
    private static Func<ItemObject, long> NumberFor(SortingRule rule) => rule switch
    {
        SortingRule.UniqueId => static item => IsConsumable(item) ? item.UniqueId : item.UniqueId | 1L << 62,
        SortingRule.Count => static item => item.StackCount,
        SortingRule.ExpirationTime => static item => item.ExpirationDateTime.Ticks,
        _ => static _ => 0,
    };

    /// <summary>
    /// An item without a row is no consumable, so by id it goes with the others behind the 1L
    /// &lt;&lt; 62 bit.
    /// </summary>
    private static bool IsConsumable(ItemObject item) => CategoryOf(item) == ItemCategory.Consumable;

    /// <summary>
    /// Null stands for a missing row, so Category is read only when there is one.
    /// </summary>
    private static ItemCategory? CategoryOf(ItemObject item) => item.HasRow ? item.Category : null;

    /// <summary>
    /// None covers both a missing row and a category without a bit. The callers differ here:
    /// GetFilter turns None into All, ContainsFilter hides the item.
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

    public static List<ItemObject> ApplyFilter(ItemFilter filter, List<ItemObject> items) =>
        items.FindAll(item => ContainsFilter(filter, item));

    /// <summary>Experience items show with the materials; what has no category never shows.</summary>
    public static bool ContainsFilter(ItemFilter filter, ItemObject item)
    {
        // Without this step experience items would get None from Bit and stay hidden under any
        // filter.
        var bit = CategoryOf(item) == ItemCategory.CharacterExpGrowth ? ItemFilter.Material : Bit(CategoryOf(item));
        // With Coin and Material set in the filter, coins, materials and experience items are
        // hidden, and a consumable shows.
        return bit != ItemFilter.None && (filter & bit) == 0;
    }
}
