/*
 * Carries what a request wants to consume and what was left afterwards, both keyed by server id. A
 * request maps ids to counts and can check its own form. A result is worked out by comparing the
 * used ids with the remaining records, which sorts each id into either the remaining counts or the
 * removed list.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class ConsumeRequestDB
{
    public ConsumeRequestDB()
    {
    }

    /// <summary>
    /// Copies the pairs, so later changes to the caller's dictionary do not reach the request.
    /// </summary>
    public ConsumeRequestDB(IDictionary<long, long> serverIdAndCounts) => ConsumeServerIdAndCounts = new(serverIdAndCounts);

    /// <summary>
    /// Asks for one of each: ids 7 and 9 become {7: 1, 9: 1}. A repeated id throws instead of
    /// adding up.
    /// </summary>
    public ConsumeRequestDB(IEnumerable<long> serverIds) => ConsumeServerIdAndCounts = serverIds.ToDictionary(id => id, _ => 1L);

    public Dictionary<long, long> ConsumeServerIdAndCounts { get; set; } = [];

    /// <summary>
    /// False for a null or empty dictionary, and as soon as one id or count is below 1.
    /// </summary>
    [JsonIgnore]
    public bool IsValid =>
        ConsumeServerIdAndCounts is { Count: > 0 } && ConsumeServerIdAndCounts.All(pair => pair is { Key: >= 1, Value: >= 1 });

    public override string ToString() =>
        ConsumeServerIdAndCounts == null ? "" : string.Join(' ', ConsumeServerIdAndCounts.Select(pair => $"<{pair.Key}, {pair.Value}>"));
}

public class ConsumeResultDB
{
    public ConsumeResultDB() : this(new Dictionary<long, long>(), [])
    {
    }

    public ConsumeResultDB(Dictionary<long, long>? usedServerIdAndRemainingCounts, List<long>? removedServerIds) =>
        (UsedServerIdAndRemainingCounts, RemovedServerIds) = (usedServerIdAndRemainingCounts, removedServerIds);

    /// <summary>What was used and is not among the remaining records is gone.</summary>
    public ConsumeResultDB(IEnumerable<long> usedServerIdCollection, IEnumerable<ConsumableItemBaseDB>? remaining) : this()
    {
        var left = remaining?.ToArray() ?? [];
        // With 5 and 6 used and a remaining record 5 of stack 3, the result holds {5: 3} and
        // removes 6. A remaining id that is used twice throws at the second Add.
        foreach (var id in usedServerIdCollection)
            if (Array.Find(left, record => record.ServerId == id) is ConsumableItemBaseDB record)
                UsedServerIdAndRemainingCounts!.Add(id, record.StackCount);
            else
                RemovedServerIds!.Add(id);
    }

    /// <summary>
    /// Items are searched before furniture, so an item wins if both hold the same server id.
    /// </summary>
    public ConsumeResultDB(IEnumerable<long> usedServerIdCollection, IEnumerable<ItemDB> items, IEnumerable<FurnitureDB> furniture)
        : this(usedServerIdCollection, items.Concat<ConsumableItemBaseDB>(furniture))
    {
    }

    [OmitEmpty] public List<long>? RemovedServerIds { get; set; }
    [OmitEmpty] public Dictionary<long, long>? UsedServerIdAndRemainingCounts { get; set; }
}

public class EquipmentBatchGrowthRequestDB
{
    public long TargetServerId { get; set; }
    public List<ConsumeRequestDB>? ConsumeRequestDBs { get; set; }
    public long AfterTier { get; set; }
    public long AfterLevel { get; set; }
    public long AfterExp { get; set; }
}
