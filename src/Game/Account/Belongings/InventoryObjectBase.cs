/*
 * Holds things of one kind in a table by server id that keeps the order of arrival, and answers
 * lookups, totals, sorted lists and requests for material. Subclasses fill it through Put and
 * lower it through Remove and SetCounts. A thing can lie in the table and yet not be valid: Count,
 * All, ContainsKey and TryGet still see it, while Find, GetCountSum and GetList(filtered, sorted)
 * pass over it. That GetList narrows by FilterOption, then sorts by SortingPriority and
 * IsSortAscendingOrder.
 */
using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>
/// The numbers also order the tie-breakers: Compare walks by value from Rarity to Tier, so a target
/// outside that span takes no part. None compares as equal and leaves the decision to that walk.
/// </summary>
public enum SortingTarget
{
    None = 0,
    Rarity = 1,
    Level = 2,
    StarGrade = 3,
    Tier = 4,
}

/// <summary>What the player owns of one kind, by server id, in the order in which it came.</summary>
public abstract partial class InventoryObjectBase<T> : IAccountPart where T : AssetObjectBase
{
    public const int MaxLevelUpIngredientsCount = 20;

    // An ordinary dictionary would give a removed thing's place to the next one.
    private readonly OrderedDictionary<long, T> table = [];

    public bool IsSortAscendingOrder { get; set; }

    public SortingTarget SortingPriority { get; set; } = SortingTarget.StarGrade;

    /// <summary>Null: everything is shown.</summary>
    public virtual InventoryFilterBase? FilterOption => null;

    /// <summary>Valid or not.</summary>
    public int Count => table.Count;

    /// <summary>Valid or not.</summary>
    public IEnumerable<T> All => table.Values;

    protected IEnumerable<T> Valid => table.Values.Where(static asset => asset.IsValid);

    public virtual void Initialize() => table.Clear();

    /// <summary>The order of sorting stays.</summary>
    public void Forget() => Initialize();

    public bool ContainsKey(long serverId) => table.ContainsKey(serverId);

    public bool TryGet(long serverId, [NotNullWhen(true)] out T? assetObj) => table.TryGetValue(serverId, out assetObj);

    public T? Find(long serverId) => table.TryGetValue(serverId, out var found) && found.IsValid ? found : null;

    public List<AssetObjectBase> GetListByIds(IEnumerable<long> list) => [.. list.Select(Find).OfType<T>()];

    public bool HasObjectWithSameUniqueId(long uniqueId) => Valid.Any(asset => asset.UniqueId == uniqueId);

    /// <summary>Null without any.</summary>
    public List<T>? FindObjectsSameUniqueId(long uniqueId) =>
        Valid.Where(asset => asset.UniqueId == uniqueId).ToList() is { Count: > 0 } found ? found : null;

    /// <summary>Over all stacks of that kind.</summary>
    public long GetCountSum(long uniqueId)
    {
        var sum = 0L;
        foreach (var asset in table.Values)
            if (asset.UniqueId == uniqueId && asset.IsValid)
                sum += asset.StackCount;
        return sum;
    }

    public List<T> GetList(bool filtered, bool sorted)
    {
        var filter = filtered && FilterOption is { IsFilterEmpty: false } set ? set : null;
        return GetList(sorted, [.. Valid.Where(asset => filter == null || filter.IsShowAfterFiltering(asset))]);
    }

    /// <summary>
    /// Sorts the caller's own list in place and returns that same list. List.Sort isn't stable, so
    /// things that compare as equal may come out in either order.
    /// </summary>
    public List<T> GetList(bool sorted, List<T> candidates)
    {
        if (sorted)
            candidates.Sort(Compare);
        return candidates;
    }

    private int Compare(T? a, T? b)
    {
        // A null ranks below a thing in both directions, because sign isn't applied here.
        if (a == null || b == null)
            return (a == null ? 0 : 1) - (b == null ? 0 : 1);
        var sign = IsSortAscendingOrder ? 1 : -1;
        if (Compare(SortingPriority, a, b) is not 0 and var first)
            return sign * first;
        for (var target = SortingTarget.Rarity; target <= SortingTarget.Tier; target++)
            if (Compare(target, a, b) is not 0 and var next)
                return sign * next;
        return 0;
    }

    /// <summary>
    /// Level decides nothing unless both things have one; the comparison then moves on to the next
    /// target.
    /// </summary>
    private static int Compare(SortingTarget target, T a, T b) => target switch
    {
        SortingTarget.Rarity => a.Rarity.CompareTo(b.Rarity),
        SortingTarget.Level when a.HasLevel && b.HasLevel => a.Level.CompareTo(b.Level),
        SortingTarget.StarGrade => a.StarGrade.CompareTo(b.StarGrade),
        SortingTarget.Tier => a.Tier.CompareTo(b.Tier),
        _ => 0,
    };

    public void ToggleOrder() => IsSortAscendingOrder = !IsSortAscendingOrder;

    public void Remove(long serverId) => table.Remove(serverId);

    public virtual void Remove(List<long>? serverIds)
    {
        foreach (var id in serverIds ?? [])
            Remove(id);
    }

    /// <summary>What it replaces leaves its place: the newest stands last.</summary>
    protected void Put(long key, T asset)
    {
        // Setting the value under an existing key would keep its old place. Removing first sends
        // the thing to the end, where TakeOutIngredient begins its search for the newest.
        table.Remove(key);
        table.Add(key, asset);
    }

    /// <summary>What an operation has used up.</summary>
    public virtual void Sync(ConsumeResultDB? consumeResultDB)
    {
        if (consumeResultDB == null)
            return;
        // Removal comes first, so an id that also has a remaining count is no longer found by
        // SetCounts and is skipped.
        Remove(consumeResultDB.RemovedServerIds);
        SetCounts(consumeResultDB.UsedServerIdAndRemainingCounts);
    }

    protected void SetCounts(Dictionary<long, long>? remaining)
    {
        foreach (var (id, count) in remaining ?? [])
            if (table.TryGetValue(id, out var asset))
            {
                // Written even when the stack is about to leave the table, so that whoever still
                // holds the object sees the new count.
                asset.StackCount = count;
                if (count < 1)
                    table.Remove(id);
            }
    }

    /// <summary>Stacks that together hold that much, the newest first; null when what is free doesn't suffice.</summary>
    public Dictionary<long, long>? TakeOutIngredient(ParcelInfo? requiredParcel)
    {
        if (requiredParcel == null)
            return null;
        var taken = new Dictionary<long, long>();
        var due = requiredParcel.Amount;
        // With 5 due, a newest stack of 3 and an older one of 4, it takes 3, then 2; due ends at
        // -2. Only the plan is built: the stacks keep their counts.
        foreach (var (serverId, asset) in table.Reverse())
        {
            if (due < 1)
                break;
            if (asset.UniqueId != requiredParcel.Key.Id || !asset.IsFreeMaterial || asset.StackCount < 1)
                continue;
            taken.Add(serverId, Math.Min(due, asset.StackCount));
            due -= asset.StackCount;
        }
        // An amount below 1 gives an empty dictionary, whereas null means that the stacks didn't
        // suffice.
        return due < 1 ? taken : null;
    }

    public string LogInventoryObjects() => $"[{string.Join(',', table.Values.Select(static asset => $"{{{asset}}}"))}]";

    public JObject ToJObject() => new()
    {
        ["inven"] = GetType().Name,
        ["list"] = JsonService.SerializePlainObject(table.Values.Select(static asset => asset.ToJObject()).ToList()),
    };
}
