namespace Zorv.LocalServer;

/// <summary>The stacks of one kind: items, equipment or furniture.</summary>
internal abstract class Shelf
{
    /// <summary>How many can be paid with.</summary>
    public abstract long Count(long uniqueId);

    /// <summary>From whatever stacks there are. Refuses the call when they hold too few.</summary>
    public abstract void Take(long uniqueId, long count);

    /// <summary>Puts in as many as there is room for, and tells how many that were.</summary>
    public abstract long Put(long uniqueId, long count);

    public abstract long Room(long uniqueId);
}

internal sealed class Shelf<T>(ServerCall call, Ledger ledger, Book<List<T>> book, Func<long, long, T?> create, Func<T, bool> isFree,
    Func<ParcelResultDB, (Dictionary<long, T> Changed, List<long> Removed)> noteOf) : Shelf where T : ConsumableItemBaseDB
{
    private List<T> Stacks => call.Read(book);

    public T? Find(long serverId) => Stacks.Find(stack => stack.ServerId == serverId);

    public override long Count(long uniqueId) =>
        Stacks.Where(stack => stack.UniqueId == uniqueId && isFree(stack)).Sum(static stack => stack.StackCount);

    public override void Take(long uniqueId, long count)
    {
        if (count < 0 || Count(uniqueId) < count)
            throw new GameError(WebAPIErrorCode.AccountItemCannotAffordCost, $"There are fewer than {count} of {uniqueId}.");
        // What was grown already goes last.
        foreach (var stack in Stacks.Where(stack => stack.UniqueId == uniqueId && isFree(stack))
            .OrderBy(static stack => IsPlain(stack) ? 0 : 1).ToArray())
        {
            var taken = Math.Min(count, stack.StackCount);
            if (taken == 0)
                return;
            Reduce(stack, taken);
            count -= taken;
        }
    }

    /// <summary>Null when this shelf has no such stack, or not enough of it.</summary>
    public ParcelInfo? TryTake(long serverId, long count)
    {
        if (count < 1 || Find(serverId) is not T stack || !isFree(stack) || stack.StackCount < count)
            return null;
        Reduce(stack, count);
        return new ParcelInfo(stack.Type, stack.UniqueId, count);
    }

    private void Reduce(T stack, long count)
    {
        stack.StackCount -= count;
        ledger.NoteUse(stack.ServerId, stack.StackCount);
        if (stack.StackCount > 0)
            Change(stack);
        else
            Remove(stack);
    }

    public void Change(T stack)
    {
        call.Change(book);
        noteOf(ledger.Note).Changed[stack.ServerId] = stack;
    }

    /// <summary>An empty stack is told by its number alone: a piece of equipment with a count of 0 would arrive as one.</summary>
    private void Remove(T stack)
    {
        call.Change(book).Remove(stack);
        var (changed, removed) = noteOf(ledger.Note);
        changed.Remove(stack.ServerId);
        removed.Add(stack.ServerId);
    }

    public override long Room(long uniqueId) => DataManager.Need<ItemData>().TryGetConsumableItemBaseExcel(KindOf(uniqueId), out var row)
        ? Math.Max(0, row.StackableMax - Stacks.Where(stack => stack.UniqueId == uniqueId && IsPlain(stack))
            .Sum(static stack => stack.StackCount)) : 0;

    public override long Put(long uniqueId, long count)
    {
        count = Math.Min(count, Room(uniqueId));
        if (count <= 0)
            return 0;
        var stack = Stacks.Find(stack => stack.UniqueId == uniqueId && IsPlain(stack));
        if (stack != null)
            stack.StackCount += count;
        else if (create(uniqueId, count) is T made)
            Add(stack = made);
        else
            return 0;
        Change(stack);
        return count;
    }

    private void Add(T stack)
    {
        stack.ServerId = call.NextNumber();
        call.Change(book).Add(stack);
    }

    public T Split(T stack, Func<T, T> copy)
    {
        if (stack.StackCount <= 1)
            return stack;
        stack.StackCount--;
        Change(stack);
        var one = copy(stack);
        one.StackCount = 1;
        Add(one);
        Change(one);
        return one;
    }

    private static ParcelKeyPair KindOf(long uniqueId) =>
        new(typeof(T) == typeof(ItemDB) ? ParcelType.Item : typeof(T) == typeof(EquipmentDB) ? ParcelType.Equipment : ParcelType.Furniture,
            uniqueId);

    /// <summary>Only what is as it came lies in a stack.</summary>
    private static bool IsPlain(ConsumableItemBaseDB stack) => stack switch
    {
        EquipmentDB piece => piece is { BoundCharacterServerId: 0, Level: <= 1, Exp: 0 },
        FurnitureDB piece => piece.Location == FurnitureLocation.Inventory,
        _ => true,
    };
}
