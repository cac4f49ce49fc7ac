/*
 * Gives the rows of three tables one common face, so that a caller can read type, id, craft
 * quality, stack limit, rarity and tags without knowing the table. Each wrapper keeps its row and
 * reads the plain values from it at every access, while the tags are copied once, when the wrapper
 * is built.
 */
namespace Zorv.Accounts;

/// What the rows of items, equipment and furniture have in common.
public interface IConsumableItemBaseExcel
{
    /// <summary>
    /// Fixed by the wrapper class, not read from the row.
    /// </summary>
    ParcelType Type { get; }
    long UniqueId { get; }
    long CraftQuality { get; }
    long ShiftingCraftQuality { get; }
    long StackableMax { get; }
    Rarity Rarity { get; }
    IReadOnlyList<Tag> Tags { get; }
}

/// <summary>
/// The properties capture the row, so it must stay readable for as long as the wrapper is used.
/// </summary>
public class ItemExcelData(ItemExcel excel) : IConsumableItemBaseExcel
{
    public ParcelType Type => ParcelType.Item;
    public long UniqueId => excel.Id;
    public long CraftQuality => excel.CraftQuality;
    public long ShiftingCraftQuality => excel.ShiftingCraftQuality;
    public long StackableMax => excel.StackableMax;
    public Rarity Rarity => excel.Rarity;
    /// <summary>
    /// The row gives its tags only by index, so they are gathered here; a TagsLength of 0 makes an
    /// empty list.
    /// </summary>
    public IReadOnlyList<Tag> Tags { get; } = [.. Enumerable.Range(0, excel.TagsLength).Select(i => excel.Tags(i))];
}

public class FurnitureExcelData(FurnitureExcel excel) : IConsumableItemBaseExcel
{
    public ParcelType Type => ParcelType.Furniture;
    public long UniqueId => excel.Id;
    public long CraftQuality => excel.CraftQuality;
    public long ShiftingCraftQuality => excel.ShiftingCraftQuality;
    public long StackableMax => excel.StackableMax;
    public Rarity Rarity => excel.Rarity;
    public IReadOnlyList<Tag> Tags { get; } = [.. Enumerable.Range(0, excel.TagsLength).Select(i => excel.Tags(i))];
}

public class EquipmentExcelData(EquipmentExcel excel) : IConsumableItemBaseExcel
{
    public ParcelType Type => ParcelType.Equipment;
    public long UniqueId => excel.Id;
    public long CraftQuality => excel.CraftQuality;
    public long ShiftingCraftQuality => excel.ShiftingCraftQuality;
    public long StackableMax => excel.StackableMax;
    public Rarity Rarity => excel.Rarity;
    public IReadOnlyList<Tag> Tags { get; } = [.. Enumerable.Range(0, excel.TagsLength).Select(i => excel.Tags(i))];
}
