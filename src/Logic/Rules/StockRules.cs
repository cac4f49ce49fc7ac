namespace Zorv.Rules;

/// <summary>
/// Which owned pieces may be used up, and whether there are enough of them. Every request that spends pieces is checked here first:
/// an id or a count below 1 would otherwise add to the account what it should take.
/// </summary>
public static class StockRules
{
    /// <summary>Neither locked, worn nor placed.</summary>
    public static bool IsFree(ConsumableItemBaseDB record) =>
        record.CanConsume && record is not (ItemDB { IsLocked: true } or EquipmentDB { IsLocked: true });

    public static bool IsValidRequest(IReadOnlyDictionary<long, long>? idAndCounts)
    {
        if (idAndCounts is not { Count: > 0 })
            return false;
        foreach (var (id, count) in idAndCounts)
            if (id < 1 || count < 1)
                return false;
        return true;
    }

    /// <summary>
    /// The pieces that a request names by server id, in its order. False when one of them is missing, in use, locked or too few.
    /// </summary>
    public static bool TryFindRequested<T>(IReadOnlyDictionary<long, long>? serverIdAndCounts, IEnumerable<T>? stocks,
        out List<(T Stock, long Count)> requested)
        where T : ConsumableItemBaseDB
    {
        requested = [];
        if (!IsValidRequest(serverIdAndCounts) || stocks is null)
            return false;
        var named = stocks.Where(stock => serverIdAndCounts!.ContainsKey(stock.ServerId)).FirstBy(static stock => stock.ServerId);
        foreach (var (serverId, count) in serverIdAndCounts!)
        {
            if (!named.TryGetValue(serverId, out var stock) || !IsFree(stock) || stock.StackCount < count)
                return false;
            requested.Add((stock, count));
        }
        return true;
    }

    /// <summary>
    /// All requirements of one piece draw on one sum of its stacks, so only what is due is summed: one pass over the stocks.
    /// </summary>
    internal static bool Covers<T, TKey>(IEnumerable<T>? requirements, IEnumerable<T>? stocks, Func<T, TKey> keyOf, Func<T, bool> counts)
        where T : ConsumableItemBaseDB where TKey : notnull
    {
        if (requirements.IsNullOrEmpty())
            return true;
        if (stocks is null)
            return false;
        var own = new Dictionary<TKey, long>();
        foreach (var requirement in requirements)
            own[keyOf(requirement)] = 0;
        foreach (var stock in stocks)
            if (own.TryGetValue(keyOf(stock), out var sum) && counts(stock))
                own[keyOf(stock)] = sum + stock.StackCount;
        foreach (var requirement in requirements)
        {
            var left = own[keyOf(requirement)] - requirement.StackCount;
            if (requirement.StackCount < 0 || left < 0)
                return false;
            own[keyOf(requirement)] = left;
        }
        return true;
    }
}
