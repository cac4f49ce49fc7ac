/*
 * Keeps the player's item stacks, and tells the rest of the game through SyncItemInventoryMessage
 * when a list of records, a consume result or a list of removed ids has been worked in. The base
 * classes do the storing and call Create and Refill here for each record. On top of that come
 * searches by category, the choice of stacks to pay with, and lists made for display. Many
 * searches read All and so include expired stacks; paying and grouping look at valid ones.
 */
namespace Zorv.Accounts;

/// <summary>The items that the player owns have changed.</summary>
public sealed class SyncItemInventoryMessage : BaseMessage;

/// <summary>The items that the player owns, stack by stack.</summary>
public sealed class ItemInventoryObject : StackInventory<ItemObject, ItemDB>
{
    /// <summary>Items expire with the game's day.</summary>
    private const int DayStartHour = 4;

    private ItemFilter filterOption = new(null, null, null, null);

    public override ItemFilter FilterOption => filterOption;

    /// <summary>
    /// Resets the filter too. A Sync with bClear empties the table through the base's Initialize
    /// and doesn't come through here, so the player's filter outlives it.
    /// </summary>
    public override void Initialize()
    {
        base.Initialize();
        filterOption = new(null, null, null, null);
    }

    protected override ItemObject Create(ItemDB record) => new(record);

    protected override void Refill(ItemObject asset, ItemDB record) => asset.Update(record);

    private static void Tell() => MessagingSystem.Instance.TriggerMessage(new SyncItemInventoryMessage());

    public override void Sync(IEnumerable<ItemDB>? records, bool bClear)
    {
        // The message follows the whole list, so listeners find the finished table and hear once,
        // not per record.
        base.Sync(records, bClear);
        if (records?.Any() == true)
            Tell();
    }

    public override void Sync(ConsumeResultDB? consumeResultDB)
    {
        if (consumeResultDB == null)
            return;
        // The base's Remove is called on purpose: the override below would send a message of its
        // own before the counts are set.
        base.Remove(consumeResultDB.RemovedServerIds);
        SetCounts(consumeResultDB.UsedServerIdAndRemainingCounts);
        Tell();
    }

    public override void Remove(List<long>? serverIds)
    {
        base.Remove(serverIds);
        if (serverIds is { Count: > 0 })
            Tell();
    }

    /// <summary>
    /// HasRow is asked first because an item without a row has only the default category, which
    /// could match by accident.
    /// </summary>
    public List<ItemObject> Find(ItemCategory category) => [.. All.Where(item => item.HasRow && item.Category == category)];

    /// <summary>One stack, not a total.</summary>
    public ItemObject? FindItem(long id)
    {
        foreach (var item in All)
            if (item.UniqueId == id && item.StackCount != 0)
                return item;
        return null;
    }

    public bool HasAny(ItemCategory category) => All.Any(item => item.HasRow && item.Category == category);

    public bool HasAnyMaxStack(out List<ItemObject> items)
    {
        items = [.. All.Where(static item => item.IsMaxStack)];
        return items.Count > 0;
    }

    public bool HasAnyMaxStack(ItemCategory category, out List<ItemObject> items)
    {
        items = [.. Find(category).Where(static item => item.IsMaxStack)];
        return items.Count > 0;
    }

    public bool IsMax => All.Any(static item => item.IsMaxStack);

    /// <summary>Adds the stacks that together pay the count; false, and nothing added, when they don't suffice.</summary>
    public bool FillStackableItems(ref Dictionary<long, long> consumeTable, long stackableId, int count)
    {
        // Checked before the first Add, so a refusal leaves consumeTable as it was.
        if (count <= 0 || GetCountSum(stackableId) < count)
            return false;
        var due = (long)count;
        // Oldest first, unlike TakeOutIngredient. For a count of 5, stacks of 3 and 4 give 3 and
        // 2. Their ids must not be in consumeTable yet, since Add throws on a key it has.
        foreach (var stack in FindObjectsSameUniqueId(stackableId) ?? [])
        {
            if (due < 1)
                break;
            if (stack.StackCount < 1)
                continue;
            consumeTable.Add(stack.ServerId, Math.Min(stack.StackCount, due));
            due -= stack.StackCount;
        }
        return true;
    }

    /// <summary>
    /// For display: stacks of one group count together, unless one of them ends sooner. Only a stack that stands for others is a copy.
    /// </summary>
    public List<ItemObject> GetItemListWithGrouping()
    {
        // Maps a group to the index in shown of its first stack. Stacks of 10 and 5 with the same
        // end give sums[0] = 15; one with another end gets its own entry.
        var places = new Dictionary<long, int>();
        var sums = new Dictionary<int, long>();
        var shown = new List<ItemObject>();
        foreach (var item in Valid)
        {
            var group = item.ItemExcel.GroupId;
            if (group > 0 && !places.TryAdd(group, shown.Count) && places[group] is var place
                && shown[place].ExpirationDateTime == item.ExpirationDateTime)
                sums[place] = sums.GetValueOrDefault(place, shown[place].StackCount) + item.StackCount;
            else
                shown.Add(item);
        }
        // Setting StackCount also writes to the record, so without the clone the player's real
        // stack would take on the sum.
        foreach (var (place, sum) in sums)
            shown[place] = new ItemObject(shown[place].DB.Clone()) { StackCount = sum };
        // Must come last, because sums refers to entries by index.
        shown.RemoveAll(static item => item.StackCount <= 0);
        return shown;
    }

    /// <summary>What the player should use soon, also what has just expired.</summary>
    public List<ItemObject> GetShortExpirationItems()
    {
        var now = ServerClock.Now;
        // The end is moved to hour 4 of its own day, minutes kept: 23:30 on the 10th becomes
        // 04:30. With a notice of 3 days, 05:00 on the 7th is 2.98 days before and qualifies. A
        // past end gives a negative number and qualifies too.
        return [.. All.Where(item => item.HasExpirationDateTime && item.ExpirationDateTime != DateTime.MaxValue
            && item.ItemExcel.ExpirationNotifyDateIn >= 1
            && (item.ExpirationDateTime.AddHours(DayStartHour - item.ExpirationDateTime.Hour) - now).TotalDays
                < item.ItemExcel.ExpirationNotifyDateIn)];
    }

    public sealed class ItemFilter(List<Rarity>? rarityList, List<long>? tierList, List<int>? gradeList, List<ItemCategory>? categoryList)
        : InventoryFilterBase(rarityList, tierList, gradeList)
    {
        public List<ItemCategory>? CategoryList { get; } = categoryList;

        public override bool IsFilterEmpty => base.IsFilterEmpty && CategoryList.IsNullOrEmpty();

        public override bool IsShowAfterFiltering(AssetObjectBase item) =>
            base.IsShowAfterFiltering(item) && item is ItemObject thing && Allows(CategoryList, thing.Category);
    }
}
