/*
 * Gives items, furniture and equipment one read-only shape, so code that consumes them can handle
 * the three alike; each small class hands its row's values to the shared base.
 */
namespace Zorv.Accounts;

/// <summary>What the rows of items, equipment and furniture have in common.</summary>
public interface IConsumableItemBaseExcel
{
    public ParcelType Type { get; }
    public long UniqueId { get; }
    public long CraftQuality { get; }
    public long ShiftingCraftQuality { get; }
    public long StackableMax { get; }
    public Rarity Rarity { get; }
    public IReadOnlyList<Tag> Tags { get; }
}

/// <summary>
/// The parameters behind the plain properties stay with the object, while the tag count and the tag
/// reader serve construction alone.
/// </summary>
public abstract class ConsumableExcelData(ParcelType type, long uniqueId, long craftQuality, long shiftingCraftQuality, long stackableMax,
    Rarity rarity, int tags, Func<int, Tag> tagAt)
    : IConsumableItemBaseExcel
{
    public ParcelType Type => type;
    public long UniqueId => uniqueId;
    public long CraftQuality => craftQuality;
    public long ShiftingCraftQuality => shiftingCraftQuality;
    public long StackableMax => stackableMax;
    public Rarity Rarity => rarity;
    /// <summary>
    /// Copied once at construction by calling the reader for each index: a count of 3 reads tags 0,
    /// 1 and 2, and a count of 0 gives an empty list.
    /// </summary>
    public IReadOnlyList<Tag> Tags { get; } = [.. Enumerable.Range(0, tags).Select(tagAt)];
}

/// <summary>
/// The row's indexed tag accessor is passed as a method, not called here.
/// </summary>
public class ItemExcelData(ItemExcel excel)
    : ConsumableExcelData(ParcelType.Item, excel.Id, excel.CraftQuality, excel.ShiftingCraftQuality, excel.StackableMax, excel.Rarity,
        excel.TagsLength, excel.Tags);

public class FurnitureExcelData(FurnitureExcel excel)
    : ConsumableExcelData(ParcelType.Furniture, excel.Id, excel.CraftQuality, excel.ShiftingCraftQuality, excel.StackableMax, excel.Rarity,
        excel.TagsLength, excel.Tags);

public class EquipmentExcelData(EquipmentExcel excel)
    : ConsumableExcelData(ParcelType.Equipment, excel.Id, excel.CraftQuality, excel.ShiftingCraftQuality, excel.StackableMax, excel.Rarity,
        excel.TagsLength, excel.Tags);
