/*
 * Joins a server record of an item stack with the item's row in the data tables. The constructor
 * reads the row once; Update later replaces what comes from the record and leaves the row's values
 * alone. An item without a row can still be built: HasRow is then false, and members that need the
 * row fall back to zero, false or empty text. Validity depends on the expiration time, not on the
 * row or the count.
 */
namespace Zorv.Accounts;

/// <summary>One stack of an item. When its time is over it is kept but not found.</summary>
public sealed class ItemObject : StackObject
{
    public ItemObject(ItemDB db)
    {
        ItemExcel = DataManager.Get<ItemData>() is ItemData items && items.TryGetData(db.UniqueId, out var row) ? row : default;
        if (HasRow)
        {
            Rarity = ItemExcel.Rarity;
            Quality = ItemExcel.Quality;
            Category = ItemExcel.ItemCategory;
            HasExpirationDateTime = !string.IsNullOrEmpty(ItemExcel.ExpirationDateTime);
            // A date that can't be parsed leaves HasExpirationDateTime true and the end at
            // DateTime.MaxValue.
            if (HasExpirationDateTime && TimeService.TryParse(ItemExcel.ExpirationDateTime, out var end))
                ExpirationDateTime = end;
        }
        CopyPropertyFromDB(db);
    }

    public ItemDB DB { get; private set; } = null!;

    public ItemExcel ItemExcel { get; }

    public long Quality { get; }

    public bool HasExpirationDateTime { get; }

    /// <summary>The end of time for an item that doesn't expire.</summary>
    public DateTime ExpirationDateTime { get; } = DateTime.MaxValue;

    public bool IsRemainExpirationTime => !HasExpirationDateTime || UIService.IsRemainExpirationTime(DateTime.MinValue, ExpirationDateTime);

    /// <summary>Kept, because lists of thousands are sorted by it.</summary>
    public ItemCategory Category { get; }

    public bool IsMaxStack => HasRow && StackCount >= ItemExcel.StackableMax;

    public override bool HasRow => !ItemExcel.IsEmpty;

    public override bool IsValid => IsRemainExpirationTime;

    public override bool CanBeConsumed => StackCount > 0;

    public override bool IsFreeMaterial => IsValid && StockRules.IsFree(DB);

    public override long LevelUpFeedExp => HasRow ? ItemExcel.StackableFunction : 0;

    public override string TypeSprite => $"Card_Tag_{Category}";

    public override string TextureDir => HasRow ? ItemExcel.Icon ?? "" : "";

    public override string Name => LocalizedName(ParcelType.Item);

    public override string Description => LocalizedDescription(ParcelType.Item);

    public void Update(ItemDB db)
    {
        // A record of another stack is ignored without an error.
        if (db.ServerId == ServerId)
            CopyPropertyFromDB(db);
    }

    private void CopyPropertyFromDB(ItemDB db)
    {
        // The record itself is kept, and Take ties it to StackCount, so later changes of the count
        // show in DB as well.
        DB = db;
        IsNew = db.IsNew;
        IsLocked = db.IsLocked;
        Take(db, DataManager.Get<ItemData>() is ItemData items && items.TryGetTags(db.UniqueId, out var tags) ? tags : null);
    }
}
