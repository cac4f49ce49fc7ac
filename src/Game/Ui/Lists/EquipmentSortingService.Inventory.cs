/*
 * Sorts the equipment inventory by one rule, then splits it so that experience pieces lead
 * whatever the direction. CompareStacks and IsExperience also serve the workshop's list of
 * materials, so changing them alters both screens.
 */
namespace Zorv.Ui;

/// <summary>The equipment inventory: pieces, and before them what gives pieces experience.</summary>
public static partial class EquipmentSortingService
{
    public static readonly IReadOnlyList<SortingRule> EquipmentInventorySortingList = [SortingRule.UniqueId, SortingRule.Name,
        SortingRule.Count];

    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        ItemSortingService.GetDefaultSortingOrder(rule, reverse);

    public static Queue<SortingRule> GetSortingRule(SortingRule rule) => new([rule]);

    /// <summary>Gives a new list.</summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<EquipmentObject> list)
    {
        SortingService.Sort(list, GetSortingRule(sortingRule), static key => GetDefaultSortingOrder(key, false),
            sortingOrder != GetDefaultSortingOrder(sortingRule, false), static (key, x, y) => CompareStacks(key, x, y));
        // Both passes read the sorted list in sequence, so the order holds inside each half;
        // testing the same condition twice puts each piece in exactly one.
        list = [.. list.Where(IsExperience), .. list.Where(static piece => !IsExperience(piece))];
    }

    internal static bool IsExperience(EquipmentObject piece) =>
        piece.EquipmentExcel is { IsEmpty: false, EquipmentCategory: EquipmentCategory.Exp };

    /// <summary>
    /// Rising order by name, count or id; another rule makes all pieces equal.
    /// </summary>
    internal static int CompareStacks(SortingRule key, AssetObjectBase x, AssetObjectBase y) => key switch
    {
        SortingRule.Name => SortingService.CompareNames(x.Name, y.Name),
        SortingRule.Count => x.StackCount.CompareTo(y.StackCount),
        SortingRule.UniqueId => x.UniqueId.CompareTo(y.UniqueId),
        _ => 0,
    };
}
