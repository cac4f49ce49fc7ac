/*
 * Checks whether stocks cover a cost or a request, works out what a request leaves of each stack,
 * and prices sold items. The search for the requested stacks is left to StockRules, and the
 * methods here sort its findings into stacks that are used up and stacks that remain. This class
 * changes no record, so the caller has to apply the result.
 */
namespace Zorv.Rules;

/// <summary>Spending and selling items.</summary>
public static class ItemDBService
{
    private const long GoldPerItem = 1000;

    public static bool CanAffordCost(IEnumerable<ItemDB>? requirements, IEnumerable<ItemDB>? stocks) =>
        StockRules.Covers(requirements, stocks, static item => item.UniqueId, StockRules.IsFree);

    /// <summary>
    /// Without a request, any stocks will do, even an empty list; null stocks fail in either case.
    /// </summary>
    public static bool CanAffordCost(IEnumerable<ItemDB>? stocks, ConsumeRequestDB? consumeRequestDB) =>
        stocks != null && (consumeRequestDB is null
            || StockRules.TryFindRequested(consumeRequestDB.ConsumeServerIdAndCounts, stocks, out _));

    /// <summary>
    /// A null request is skipped and not passed on, because the overload above would answer false
    /// for null stocks before the requirements were looked at.
    /// </summary>
    public static bool CanAffordCost(IEnumerable<ItemDB>? requirements, IEnumerable<ItemDB>? stocks, ConsumeRequestDB? consumeRequestDB) =>
        (consumeRequestDB is null || CanAffordCost(stocks, consumeRequestDB)) && CanAffordCost(requirements, stocks);

    /// <summary>What a request leaves behind; the stocks stay as they are.</summary>
    public static ConsumeResultDB? GenerateConsumeResultDB(IEnumerable<ItemDB>? itemStocks, IEnumerable<EquipmentDB>? equipStocks,
        ConsumeRequestDB? consumeRequestDB)
    {
        if (consumeRequestDB is null)
            return null;
        // Items and equipment are searched as one list, so one request may name both.
        if (!StockRules.TryFindRequested(consumeRequestDB.ConsumeServerIdAndCounts, (itemStocks ?? [])
            .Concat<ConsumableItemBaseDB>(equipStocks ?? []), out var requested))
            throw new InvalidOperationException("cannot generate consumeresult");
        var result = new ConsumeResultDB();
        // A stack of 5 with 5 requested is removed; with 3 requested it stays with 2.
        foreach (var (stock, count) in requested)
            if (stock.StackCount == count)
                result.RemovedServerIds!.Add(stock.ServerId);
            else
                result.UsedServerIdAndRemainingCounts!.Add(stock.ServerId, stock.StackCount - count);
        return result;
    }

    /// <summary>Of records from which the request was already taken.</summary>
    public static ConsumeResultDB GenerateConsumeResultDB(IEnumerable<ItemDB>? upsertResult)
    {
        // The counts are final here, so they are copied without subtracting anything.
        var result = new ConsumeResultDB();
        foreach (var item in upsertResult ?? [])
            if (item.StackCount < 1)
                result.RemovedServerIds!.Add(item.ServerId);
            else
                result.UsedServerIdAndRemainingCounts!.Add(item.ServerId, item.StackCount);
        return result;
    }

    /// <summary>
    /// A stack of 3 brings 3000 gold.
    /// </summary>
    public static ParcelInfo? SellReward(ItemDB? itemDB) =>
        itemDB is null ? null : new ParcelInfo(CurrencyTypes.Gold, itemDB.StackCount * GoldPerItem);
}
