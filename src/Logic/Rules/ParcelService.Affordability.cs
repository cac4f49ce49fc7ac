/*
 * Answers whether an account's currencies and stocks can bear a cost. The long overloads run in
 * two stages: the snapshot and the stocks are first checked for values already below 0, with the
 * rewards in view, and only then come the cost and the pieces the player chose. The first stage
 * that fails ends the check. The error code always agrees with the answer: None goes with true,
 * another code with false. Equipment, items and furniture come either as three lists or as one
 * mixed list.
 */
namespace Zorv.Rules;

/// <summary>Whether the account can pay, asked before anything is taken.</summary>
public static partial class ParcelService
{
    /// <summary>
    /// Passes null for the chosen pieces, which CanConsume takes as nothing asked and lets through.
    /// </summary>
    public static bool CanAffordCost(CurrencySnapshot currencySnapshot, IEnumerable<EquipmentDB>? equipmentDBs,
        IEnumerable<ItemDB>? itemDBs, IEnumerable<FurnitureDB>? furnitureDBs, ParcelCost? parcelCost, IEnumerable<ParcelInfo>? rewards,
        out WebAPIErrorCode errorCode) =>
        CanAffordCost(currencySnapshot, equipmentDBs, itemDBs, furnitureDBs, parcelCost, rewards, null, out errorCode);

    /// <param name="consumeIdAndCounts">Pieces that the player chose, by server id; they are not part of the cost.</param>
    public static bool CanAffordCost(CurrencySnapshot currencySnapshot, IEnumerable<EquipmentDB>? equipmentDBs,
        IEnumerable<ItemDB>? itemDBs, IEnumerable<FurnitureDB>? furnitureDBs, ParcelCost? parcelCost, IEnumerable<ParcelInfo>? rewards,
        Dictionary<long, long>? consumeIdAndCounts, out WebAPIErrorCode errorCode)
    {
        // Runs before the cost is looked at, so a balance the snapshot reports as negative is
        // refused even when there is nothing to pay.
        errorCode = CheckNegative(currencySnapshot, rewards);
        if (errorCode == WebAPIErrorCode.None)
            errorCode = CheckNegativeItem(equipmentDBs, itemDBs, furnitureDBs, rewards);
        // Without a cost the negative checks alone decide, and their code is already in place.
        if (errorCode != WebAPIErrorCode.None || parcelCost is null)
            return errorCode == WebAPIErrorCode.None;
        // Currency is asked first and && stops at the first refusal, so the stocks are compared
        // only once the currencies suffice.
        return Answer(CanAffordCurrency(currencySnapshot, parcelCost)
            && EquipmentDBService.CanAffordCost(parcelCost.EquipmentDBs, equipmentDBs)
            && ItemDBService.CanAffordCost(parcelCost.ItemDBs, itemDBs)
            && FurnitureDBService.CanAffordCost(parcelCost.FurnitureDBs, furnitureDBs)
            && CanConsume(equipmentDBs, itemDBs, furnitureDBs, consumeIdAndCounts), out errorCode);
    }

    public static bool CanAffordCost(CurrencySnapshot currencySnapshot, IEnumerable<ConsumableItemBaseDB>? consumableItemBaseDBs,
        ParcelCost? parcelCost, IEnumerable<ParcelInfo>? rewards, out WebAPIErrorCode errorCode) =>
        CanAffordCost(currencySnapshot, consumableItemBaseDBs, parcelCost, rewards, null, out errorCode);

    /// <summary>
    /// The same two stages for one list of mixed kinds. Here the things in the cost are matched to
    /// the stocks by key through StockRules.Covers, instead of by the service of each kind.
    /// </summary>
    public static bool CanAffordCost(CurrencySnapshot currencySnapshot, IEnumerable<ConsumableItemBaseDB>? consumableItemBaseDBs,
        ParcelCost? parcelCost, IEnumerable<ParcelInfo>? rewards, Dictionary<long, long>? consumeIdAndCounts, out WebAPIErrorCode errorCode)
    {
        errorCode = CheckNegative(currencySnapshot, rewards);
        // Keeps the code of the currency check if that has already failed. A null list of stocks
        // holds nothing negative and passes.
        if (errorCode == WebAPIErrorCode.None && HasUncoveredNegative(consumableItemBaseDBs, rewards))
            errorCode = WebAPIErrorCode.AccountItemCannotAffordCost;
        if (errorCode != WebAPIErrorCode.None || parcelCost is null)
            return errorCode == WebAPIErrorCode.None;
        return Answer(CanAffordCurrency(currencySnapshot, parcelCost) && CanAffordCost(parcelCost, consumableItemBaseDBs)
            && CanConsume(consumableItemBaseDBs, consumeIdAndCounts), out errorCode);
    }

    /// <summary>Only things: currencies are asked of their snapshot.</summary>
    public static bool CanAffordCost(ParcelCost cost, IEnumerable<ConsumableItemBaseDB>? stocks) =>
        StockRules.Covers(cost.ConsumableItemBaseDBs, stocks, static stock => stock.Key, static stock => stock.CanConsume);

    /// <summary>
    /// Joins the three kinds into one sequence, a null list counting as empty, because the request
    /// names pieces by server id and not by kind.
    /// </summary>
    public static bool CanConsume(IEnumerable<EquipmentDB>? equipmentDBs, IEnumerable<ItemDB>? itemDBs,
        IEnumerable<FurnitureDB>? furnitureDBs, Dictionary<long, long>? consumeIdAndCounts) =>
        consumeIdAndCounts.IsNullOrEmpty()
        || CanConsume((equipmentDBs ?? []).Concat<ConsumableItemBaseDB>(itemDBs ?? []).Concat(furnitureDBs ?? []), consumeIdAndCounts);

    public static bool CanConsume(IEnumerable<ConsumableItemBaseDB>? consumableItemBaseDBs, Dictionary<long, long>? consumeIdAndCounts)
    {
        // Stands before the null test below: a request for nothing passes even without stocks.
        if (consumeIdAndCounts.IsNullOrEmpty())
            return true;
        if (consumableItemBaseDBs is null || !StockRules.IsValidRequest(consumeIdAndCounts))
            return false;
        // Collects ids rather than counting hits, so an id that turns up twice among the stocks
        // can't make up for one that is missing.
        var met = new HashSet<long>();
        // A stack of exactly the wanted count is enough. For a request of 3 from id 5 and 1 from
        // id 8, stacks of 4 and 0 meet only id 5; 1 of 2 is met, and the answer is false.
        foreach (var stock in consumableItemBaseDBs)
            if (consumeIdAndCounts.TryGetValue(stock.ServerId, out var count) && stock.StackCount >= count && stock.CanConsume)
                met.Add(stock.ServerId);
        return met.Count == consumeIdAndCounts.Count;
    }

    /// <summary>
    /// Gives one code to every refusal of the second stage, whether a currency, a stock or a chosen
    /// piece falls short. AccountItemCannotAffordCost comes only from the check for negative
    /// stocks.
    /// </summary>
    private static bool Answer(bool affordable, out WebAPIErrorCode errorCode)
    {
        errorCode = affordable ? WebAPIErrorCode.None : WebAPIErrorCode.AccountCurrencyCannotAffordCost;
        return affordable;
    }

    /// <summary>
    /// A cost without currency passes at once. An amount below 0 is refused before the snapshot is
    /// asked, so that a cost can't act as a gain; 0 is allowed.
    /// </summary>
    private static bool CanAffordCurrency(CurrencySnapshot currencySnapshot, ParcelCost parcelCost) =>
        !parcelCost.HasCurrency || (parcelCost.Currency.CurrencyValues.Values.All(static amount => amount >= 0)
            && currencySnapshot.CanAffordCost(parcelCost.Currency));

    private static WebAPIErrorCode CheckNegative(CurrencySnapshot currencySnapshot, IEnumerable<ParcelInfo>? rewards)
    {
        // A null snapshot is a mistake of the caller and throws, unlike null stocks or rewards,
        // which are accepted.
        ArgumentNullException.ThrowIfNull(currencySnapshot);
        return currencySnapshot.CheckNegativeAsset(rewards);
    }

    /// <summary>
    /// Stops at the first kind with an uncovered negative; which kind it was can't be told from the
    /// code.
    /// </summary>
    private static WebAPIErrorCode CheckNegativeItem(IEnumerable<EquipmentDB>? equipmentDBs, IEnumerable<ItemDB>? itemDBs,
        IEnumerable<FurnitureDB>? furnitureDBs, IEnumerable<ParcelInfo>? rewards) =>
        HasUncoveredNegative(equipmentDBs, rewards) || HasUncoveredNegative(itemDBs, rewards) || HasUncoveredNegative(furnitureDBs, rewards)
            ? WebAPIErrorCode.AccountItemCannotAffordCost : WebAPIErrorCode.None;

    /// <summary>A stock may be below 0 for the moment when the same operation rewards that very piece.</summary>
    private static bool HasUncoveredNegative(IEnumerable<ConsumableItemBaseDB>? stocks, IEnumerable<ParcelInfo>? rewards)
    {
        // Only the key is compared, not the amount: a stock of -3 passes with a reward of 1 of
        // that key. With null rewards the comparison yields null, which is not true, so each
        // negative stock counts as uncovered.
        foreach (var stock in stocks ?? [])
            if (stock.StackCount < 0 && rewards?.Any(reward => reward.Key == stock.Key) != true)
                return true;
        return false;
    }
}
