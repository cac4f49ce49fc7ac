/*
 * Orders synthesis entries by the material they require: by parcel type, then category, then
 * rarity. Find reads category and rarity from the item or equipment table, and Compare sets one of
 * these numbers against another. GetSortedAutoSynthItems rearranges the list it is given and
 * returns that same list.
 */
namespace Zorv.Ui;

public static partial class SortingService
{
    public static int CompareParcelType(ParcelKeyPair a, ParcelKeyPair b, bool bAscending) => Sign(bAscending) * a.Type.CompareTo(b.Type);

    /// <summary>0 for different types, and for what has no row.</summary>
    public static int CompareCategory(ParcelKeyPair a, ParcelKeyPair b, bool bAscending) =>
        Compare(a, b, bAscending, static row => row.Category);

    public static int CompareRarity(ParcelKeyPair a, ParcelKeyPair b, bool bAscending) =>
        Compare(a, b, bAscending, static row => (int)row.Rarity);

    /// <summary>
    /// Categories of items and of equipment are numbers from separate sets, so they are compared
    /// only within one type.
    /// </summary>
    private static int Compare(ParcelKeyPair a, ParcelKeyPair b, bool bAscending, Func<(int Category, Rarity Rarity), int> read) =>
        a.Type == b.Type && Find(a) is { } first && Find(b) is { } second ? Sign(bAscending) * read(first).CompareTo(read(second)) : 0;

    /// <summary>
    /// Null means an unknown id, a table that isn't there, or a parcel type other than these two.
    /// </summary>
    private static (int Category, Rarity Rarity)? Find(ParcelKeyPair key) => key.Type switch
    {
        ParcelType.Item when DataManager.Get<ItemData>()?.TryGetData(key.Id, out var row) == true => ((int)row.ItemCategory, row.Rarity),
        ParcelType.Equipment when DataManager.Get<EquipmentItemData>()?.TryGetEquipmentData(key.Id, out var row) == true =>
            ((int)row.EquipmentCategory, row.Rarity),
        _ => null,
    };

    /// <summary>
    /// What was synthesised by itself, by its material. A material without a row comes last: it compares equal to all, which is no order.
    /// </summary>
    public static List<AutoSynthInfo> GetSortedAutoSynthItems(List<AutoSynthInfo> autoSynthInfos, bool bAscending)
    {
        SortInPlace(autoSynthInfos, (x, y) =>
        {
            var (a, b) = (x.RequireParcel.Key, y.RequireParcel.Key);
            // True.CompareTo(false) is 1, which puts the missing row last. Sign isn't applied, so
            // this holds in both directions.
            if ((Find(a) == null).CompareTo(Find(b) == null) is not 0 and var unknown)
                return unknown;
            // Two materials that both lack a row are still told apart by type; category and rarity
            // then give 0.
            if (CompareParcelType(a, b, bAscending) is not 0 and var type)
                return type;
            return CompareCategory(a, b, bAscending) is not 0 and var category ? category : CompareRarity(a, b, bAscending);
        });
        return autoSynthInfos;
    }
}
