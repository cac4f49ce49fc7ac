/*
 * Sorts the furniture list by a chosen rule, with comfort bonus and name to break ties. Sort
 * compares the requested direction with the rule's default and, if they differ, turns the whole
 * chain of keys. Names are compared in the game's language, the other keys by the numbers that
 * Value reads.
 */
namespace Zorv.Ui;

public static class FurnitureSortingService
{
    public static readonly IReadOnlyList<SortingRule> FurnitureListSortingList =
        [SortingRule.Interaction, SortingRule.ComfortBonus, SortingRule.Name, SortingRule.SetGroudpId, SortingRule.Count];

    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        SortingService.Turned(rule is SortingRule.Name or SortingRule.UniqueId or SortingRule.SetGroudpId ? SortingOrder.Ascending
            : SortingOrder.Descending, reverse);

    public static Queue<SortingRule> GetSortingRule(SortingRule rule) =>
        SortingService.Keys(rule, SortingRule.ComfortBonus, SortingRule.Name);

    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<FurnitureObject> list) =>
        SortingService.Sort(list, GetSortingRule(sortingRule), static key => GetDefaultSortingOrder(key, false),
            sortingOrder != GetDefaultSortingOrder(sortingRule, false), static (key, x, y) => key == SortingRule.Name
            ? SortingService.CompareNames(x.Name, y.Name)
            : Value(key, x).CompareTo(Value(key, y)));

    /// <summary>
    /// The count is matched before the row check, so a piece without a row still sorts by its
    /// stack. A rule without an arm, such as UniqueId, gives 0 for both pieces and leaves the
    /// decision to the next key.
    /// </summary>
    private static long Value(SortingRule key, FurnitureObject piece) => key switch
    {
        SortingRule.Count => piece.StackCount,
        _ when piece.FurnitureExcel.IsEmpty => 0,
        SortingRule.Interaction => piece.CanInteractFurniture ? 1 : 0,
        SortingRule.ComfortBonus => piece.FurnitureExcel.ComfortBonus,
        SortingRule.SetGroudpId => piece.FurnitureExcel.SetGroudpId,
        SortingRule.Rarity => (long)piece.FurnitureExcel.Rarity,
        _ => 0,
    };
}
