/*
 * Wraps the server's records of items, equipment and furniture in objects that add the matching
 * table row. Ids and counts are read through the record, while rows are looked up once in the
 * constructor, so the tables must be loaded before the objects are made. The inventories file each
 * object under its server id through Put and search All by table id.
 */
namespace Zorv.Accounts;

public abstract partial class AssetObjectBase
{
    /// <summary>The key among the things of its kind.</summary>
    public abstract long ServerId { get; }

    /// <summary>The row of its table.</summary>
    public abstract long UniqueId { get; }

    /// <summary>
    /// A thing that doesn't stack counts as one, so sums over mixed kinds need no special case.
    /// </summary>
    public virtual long StackCount => 1;

    /// <summary>What one unit gives when it is fed to something else.</summary>
    public virtual long LevelUpFeedExp => 0;

    public virtual long GetTotalExpBaseToCurExp() => 0;

    public virtual long GetTotalExpBaseLevelToMaxLevel() => 0;

    public virtual long GetLevelUpCurrencyRequiredCost(long feedExp) => 0;
}

/// <summary>Things that lie in stacks.</summary>
public abstract class StackObject(ConsumableItemBaseDB db) : AssetObjectBase
{
    public override long ServerId => db.ServerId;

    public override long UniqueId => db.UniqueId;

    /// <summary>
    /// Read from the record at each call, so a new count written into that same record shows at
    /// once.
    /// </summary>
    public override long StackCount => db.StackCount;

    public override string Name => Localized(db.Type);
}

public class ItemObject(ItemDB db) : StackObject(db)
{
    /// <summary>
    /// Null until ExpirationDateTime is first read; after that the parsed time, or
    /// DateTime.MaxValue, is kept and the text isn't parsed again.
    /// </summary>
    private DateTime? expiration;

    public ItemDB DB { get; } = db;

    /// <summary>
    /// If the table isn't loaded or has no such id, the row stays default for the life of the
    /// object. Readers therefore test IsEmpty before they touch a column.
    /// </summary>
    public ItemExcel ItemExcel { get; } = DataManager.Get<ItemData>() is { } items && items.TryGetData(db.UniqueId, out var row) ? row : default;

    /// <summary>The end of time for an item that doesn't expire.</summary>
    public DateTime ExpirationDateTime => expiration ??= !ItemExcel.IsEmpty && TimeService.TryParse(ItemExcel.ExpirationDateTime, out var time) ? time : DateTime.MaxValue;

    public override long LevelUpFeedExp => ItemExcel.IsEmpty ? 0 : ItemExcel.StackableFunction;
}

public class EquipmentObject(EquipmentDB db) : StackObject(db)
{
    public EquipmentDB DB { get; } = db;

    public EquipmentExcel EquipmentExcel { get; } = DataManager.Get<EquipmentItemData>() is { } pieces && pieces.TryGetEquipmentData(db.UniqueId, out var row) ? row : default;

    /// <summary>
    /// Looked up apart from EquipmentExcel, though by the same id: one row may be missing while the
    /// other is there, so each needs its own IsEmpty test.
    /// </summary>
    public EquipmentStatExcel EquipmentStatExcel { get; } = DataManager.Get<EquipmentItemData>() is { } pieces && pieces.TryGetEquipmentStatExcel(db.UniqueId, out var row) ? row : default;

    public override long LevelUpFeedExp => EquipmentStatExcel.IsEmpty ? 0 : EquipmentStatExcel.LevelUpFeedExp;
}

public class FurnitureObject(FurnitureDB db) : StackObject(db)
{
    public FurnitureDB DB { get; } = db;

    /// <summary>
    /// Interaction rests on the lengths of four lists in this row: 0, 0, 1 and 0 add up to 1 and
    /// allow it, four zeros don't, and neither does an empty row.
    /// </summary>
    public FurnitureExcel FurnitureExcel { get; } = DataManager.Get<CafeData>() is { } cafe && cafe.TryGetFurniture(db.UniqueId, out var row) ? row : default;

    /// <summary>Whether visitors have something to do with it.</summary>
    public bool CanInteractFurniture => FurnitureExcel is { IsEmpty: false } row
        && row.CafeCharacterStateReqLength + row.CafeCharacterStateAddLength + row.CafeCharacterStateMakeLength + row.CafeCharacterStateOnlyLength > 0;
}

/// <summary>The items that the player owns have changed.</summary>
public sealed class SyncItemInventoryMessage : BaseMessage;

public class ItemInventoryObject : InventoryObjectBase<ItemObject>
{
    public void Add(ItemDB db) => Put(db.ServerId, new(db));

    /// <summary>One stack, not a total.</summary>
    public ItemObject? FindItem(long id) => All.FirstOrDefault(item => item.UniqueId == id && item.StackCount != 0);
}

public class EquipmentInventoryObject : InventoryObjectBase<EquipmentObject>
{
    public void Add(EquipmentDB db) => Put(db.ServerId, new(db));

    /// <summary>
    /// Gives the first match in the order of All, or null. With ignoreBounded false a piece counts
    /// only if its BoundCharacterServerId is 0, so nothing is taken from a character who wears it.
    /// </summary>
    public EquipmentObject? FindEquipment(long uniqueId, bool ignoreBounded) =>
        All.FirstOrDefault(piece => piece.UniqueId == uniqueId && (ignoreBounded || piece.DB.BoundCharacterServerId == 0));
}

public class FurnitureInventoryObject : InventoryObjectBase<FurnitureObject>
{
    public void Add(FurnitureDB db) => Put(db.ServerId, new(db));
}
