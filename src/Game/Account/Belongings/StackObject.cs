using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>
/// Things that lie in stacks. The record's count follows the stack's, so that a reader of the record sees the same.
/// </summary>
public abstract class StackObject : AssetObjectBase
{
    private ConsumableItemBaseDB? record;
    private long stackCount;

    public override bool IsStackable => true;

    public override long StackCount
    {
        get => stackCount;
        set
        {
            stackCount = value;
            if (record != null)
                record.StackCount = value;
        }
    }

    /// <summary>How often each tag stands in the row.</summary>
    public Dictionary<Tag, int> Tags { get; } = [];

    protected void Take(ConsumableItemBaseDB db, List<Tag>? tags)
    {
        record = db;
        ServerId = db.ServerId;
        UniqueId = db.UniqueId;
        stackCount = db.StackCount;
        Tags.Clear();
        foreach (var tag in tags ?? [])
            Tags[tag] = Tags.GetValueOrDefault(tag) + 1;
    }
}

/// <summary>What the server counts by stacks. One without any left is gone.</summary>
public abstract class StackInventory<T, TRecord> : RecordInventory<T, TRecord> where T : StackObject where TRecord : ConsumableItemBaseDB
{
    protected override long KeyOf(TRecord record) => record.ServerId;

    protected override bool IsUsedUp(TRecord record) => record.StackCount == 0;

    /// <summary>Null without any.</summary>
    public bool HasListFromTag([NotNullWhen(true)] out List<T>? things, Tag tag)
    {
        things = [.. All.Where(thing => thing.Tags.ContainsKey(tag))];
        if (things.Count == 0)
            things = null;
        return things != null;
    }
}
