/*
 * Orders the material for strengthening weapons and equipment. SortWeaponExpItem ranks by category
 * against a bonus category, then by experience or id; SortBatchModeItem ranks parcels by a group
 * and an amount looked up in the equipment tables.
 */
namespace Zorv.Ui;

/// <summary>What is fed to weapons and equipment, the fitting and the richest first.</summary>
public static partial class EquipmentSortingService
{
    /// <summary>
    /// An empty row must not be asked for its category, so the default value stands in for it.
    /// </summary>
    private static EquipmentCategory CategoryOf(EquipmentObject piece) =>
        piece.EquipmentExcel.IsEmpty ? default : piece.EquipmentExcel.EquipmentCategory;

    public static int CompareCategory(EquipmentObject a, EquipmentObject b, EquipmentCategory bonusCategory) =>
        CompareCategory(CategoryOf(a), CategoryOf(b), bonusCategory);

    /// <summary>The higher id first.</summary>
    public static int CompareUniqueId(EquipmentObject a, EquipmentObject b) => b.UniqueId.CompareTo(a.UniqueId);

    public static int CompareFeedExp(EquipmentObject a, EquipmentObject b, SortingOrder order) =>
        SortingService.Sign(order == SortingOrder.Ascending) * a.LevelUpFeedExp.CompareTo(b.LevelUpFeedExp);

    public static void SortWeaponExpItem(EquipmentCategory category, ref List<EquipmentObject> list) =>
        SortingService.SortInPlace(list, (x, y) =>
    {
        if (CompareCategory(x, y, category) is not 0 and var byCategory)
            return byCategory;
        // Once the categories tie, both pieces are in the bonus category or neither is, so the two
        // criteria never mix within one group.
        return CategoryOf(x) == category && CategoryOf(y) == category ? CompareFeedExp(x, y, SortingOrder.Descending)
            : CompareUniqueId(x, y);
    });

    /// <summary>Pure experience leads. What has no row comes last.</summary>
    public static void SortBatchModeItem(ref List<ParcelInfo> list)
    {
        var pieces = DataManager.Need<EquipmentItemData>();
        SortingService.SortInPlace(list, (x, y) => Rank(x).CompareTo(Rank(y)));

        (int Group, long Exp) Rank(ParcelInfo parcel)
        {
            if (!pieces.TryGetEquipmentData(parcel.Key.Id, out var row))
                return (2, 0);
            // The amount is negated because ranks rise: -500 comes before -100, so 500 experience
            // leads. A piece without stats counts as 0.
            return (row.EquipmentCategory == EquipmentCategory.Exp ? 0 : 1,
                pieces.TryGetEquipmentStatExcel(parcel.Key.Id, out var stats) ? -stats.LevelUpFeedExp : 0);
        }
    }
}
