/*
 * Merges server records into the account's inventory collections. A null record list leaves the
 * collection as it is, while a clearing sync empties it before adding. Stackable kinds go through
 * SyncStacks, which separates the empty stacks, and payments go through SyncPaid, which changes
 * counts in place.
 */
namespace Zorv.Accounts;

/// <summary>What answers say of the player's belongings.</summary>
internal static class InventorySync
{
    public static void Sync(this CharacterInventoryObject all, List<CharacterDB>? records, bool clear) => Sync(all, records, clear, all.Add);

    /// <summary>
    /// The type arguments are spelled out because the conditional has no type of its own to infer
    /// from. A null record stays a null list and so changes nothing.
    /// </summary>
    public static void Sync(this TSSInventoryObject all, CharacterDB? record) => Sync<TSSObject, CharacterDB>(all, record == null ? null : [record], false, all.Add);

    public static void Sync(this ItemInventoryObject all, List<ItemDB>? records, bool clear) => SyncStacks(all, records, clear, all.Add);

    public static void Sync(this EquipmentInventoryObject all, List<EquipmentDB>? records, bool clear) => SyncStacks(all, records, clear, all.Add);

    public static void Sync(this ItemInventoryObject all, ConsumeResultDB? paid)
    {
        SyncPaid(all, paid, static item => item.DB);
        // Comes after SyncPaid, so that whoever reads the inventory on this message finds the new
        // counts.
        MessagingSystem.Instance.TriggerMessage(new SyncItemInventoryMessage());
    }

    public static void Sync(this EquipmentInventoryObject all, ConsumeResultDB? paid) => SyncPaid(all, paid, static piece => piece.DB);

    public static bool HasObjectWithSameUniqueId<T>(this InventoryObjectBase<T> all, long uniqueId) where T : AssetObjectBase => all.All.Any(asset => asset.IsValid && asset.UniqueId == uniqueId);

    public static int GetCharactersCount(this CharacterInventoryObject all, Club club) => all.All.Count(student => student.CharacterExcel is { IsEmpty: false } row && row.Club == club);

    /// <summary>The server keeps what doesn't fit, and says so.</summary>
    public static bool CanReceiveParcels(this ZorvAccount _, List<ParcelInfo>? parcels, out List<ParcelInfo> overLimit)
    {
        overLimit = [];
        return true;
    }

    /// <summary>
    /// Records with counts 3 and 0 add the first and remove the second by its ServerId. If all are
    /// empty, the filtered list is empty but not null, so clear still applies.
    /// </summary>
    private static void SyncStacks<TObject, TRecord>(InventoryObjectBase<TObject> all, List<TRecord>? records, bool clear, Action<TRecord> add) where TObject : AssetObjectBase where TRecord : ConsumableItemBaseDB
    {
        Sync(all, records?.FindAll(static record => record.StackCount > 0), clear, add);
        foreach (var gone in records?.Where(static record => record.StackCount <= 0) ?? [])
            all.Remove(gone.ServerId);
    }

    private static void Sync<TObject, TRecord>(InventoryObjectBase<TObject> all, List<TRecord>? records, bool clear, Action<TRecord> add) where TObject : AssetObjectBase
    {
        // Null returns before the clearing; an empty list with clear set does empty the inventory.
        if (records == null)
            return;
        if (clear)
            all.Initialize();
        records.ForEach(add);
    }

    private static void SyncPaid<T>(InventoryObjectBase<T> all, ConsumeResultDB? paid, Func<T, ConsumableItemBaseDB> recordOf) where T : AssetObjectBase
    {
        foreach (var id in paid?.RemovedServerIds ?? [])
            all.Remove(id);
        // The number is what remains, not what was used: 4 sets the stack to 4, 0 removes it. Ids
        // that the inventory doesn't hold are skipped.
        foreach (var (id, rest) in paid?.UsedServerIdAndRemainingCounts ?? [])
            if (all.Find(id) is not { } used)
                continue;
            else if (rest < 1)
                all.Remove(id);
            else
                recordOf(used).StackCount = rest;
    }
}
