namespace Zorv.Accounts;

/// <summary>An inventory that the server's records fill. Holders of its things see the newest record in them.</summary>
public abstract class RecordInventory<T, TRecord> : InventoryObjectBase<T> where T : AssetObjectBase where TRecord : class
{
    protected abstract long KeyOf(TRecord record);

    protected abstract T Create(TRecord record);

    protected abstract void Refill(T asset, TRecord record);

    /// <summary>Among a list's records, one without any left removes its stack.</summary>
    protected virtual bool IsUsedUp(TRecord record) => false;

    /// <summary>Of two equal ids in a list that replaces everything, the first one counts.</summary>
    protected virtual bool KeepsFirst => true;

    /// <summary>For what hangs on the asset elsewhere.</summary>
    protected virtual void OnChanged(T asset)
    {
    }

    public void Sync(Dictionary<long, TRecord>? tables, bool bClear) => Sync(tables?.Values, bClear);

    public virtual void Sync(IEnumerable<TRecord>? records, bool bClear)
    {
        if (bClear)
            base.Initialize();
        if (records == null)
            return;
        foreach (var record in records)
            if (IsUsedUp(record))
                Remove(KeyOf(record));
            else if (!bClear || !KeepsFirst || !ContainsKey(KeyOf(record)))
                Sync(record);
    }

    /// <summary>One record that the client's tables don't know must not cost the player all that follow it.</summary>
    public void Sync(TRecord? record)
    {
        if (record == null)
            return;
        try
        {
            if (TryGet(KeyOf(record), out var held))
                Refill(held, record);
            else
            {
                held = Create(record);
                if (!held.HasRow)
                {
                    Log.Warning($"{GetType().Name} passes over {record}: no table knows it.");
                    return;
                }
                Put(KeyOf(record), held);
            }
            OnChanged(held);
        }
        catch (Exception error)
        {
            Log.Error($"{GetType().Name} passes over {record}", error);
        }
    }

    /// <summary>A new thing, even where one of that id was.</summary>
    public void Add(TRecord record)
    {
        var asset = Create(record);
        Put(KeyOf(record), asset);
        OnChanged(asset);
    }
}
