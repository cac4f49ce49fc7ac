using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>
/// What a cafe earns: its furniture makes it comfortable, comfort and rank earn action points and gold. Amounts are whole numbers scaled by
/// <see cref="CafeProductionMultiplier"/>, so that an hour can bring a fraction.
/// </summary>
public static partial class CafeService
{
    public static int CafeProductionMultiplier => (int)Math.Pow(10, ConstData.CommonData.CafeProductionDecimalPosition);

    /// <summary>An hour: what is earned per hour comes once in each of these.</summary>
    public static int CafeAutoChargeIntervalMilliSec => ConstData.CommonData.CafeAutoChargePeriodInMsc;

    public static bool IsDeployed(FurnitureDB furniture) => furniture.Location > FurnitureLocation.Inventory;

    public static IEnumerable<FurnitureDB>? FilterDeployedFurnitureDBsOrderByDeploySequence(CafeDB? cafeDB) =>
        cafeDB?.FurnitureDBs is { Count: > 0 } furniture ? furniture.Where(IsDeployed).OrderBy(static piece => piece.ItemDeploySequence)
        : null;

    private static IEnumerable<long>? DeployedIds(CafeDB? cafeDB) =>
        cafeDB?.FurnitureDBs is { Count: > 0 } furniture ? furniture.Where(IsDeployed).Select(static piece => piece.UniqueId) : null;

    public static long CalcComfort(CafeDB? cafeDB) => cafeDB is null ? 0 : CalcComfort(cafeDB.CafeRank, DeployedIds(cafeDB));

    public static long CalcComfort(long cafeRank, IEnumerable<FurnitureDB> deployedFurnitures) =>
        CalcComfort(cafeRank, deployedFurnitures.Select(static piece => piece.UniqueId));

    public static long CalcComfort(long cafeRank, IEnumerable<long>? deployedFurnitureUniqueIds)
    {
        var rows = DataManager.Need<CafeData>();
        if (deployedFurnitureUniqueIds is null || !rows.TryGetCafeRank(cafeRank, out var rank))
            return 0;
        var ids = deployedFurnitureUniqueIds.ToList();
        return Math.Min(ids.Sum(rows.GetFurnitureComfort) + CalcSetGroupComfortBonus(ids), rank.ComfortMax);
    }

    public static long CalcSetGroupComfortBonus(IEnumerable<long>? furnitureUniqueIds) =>
        AppliableSetGroupsByComfortBonus(furnitureUniqueIds)?.Values.Sum() ?? 0;

    /// <summary>By the id of the set, how many different pieces of it are there.</summary>
    public static Dictionary<long, int>? AppliableSetGroupsByExistingFurnitureCount(IEnumerable<long>? furnitureUniqueIds)
    {
        if (furnitureUniqueIds is null)
            return null;
        var rows = DataManager.Need<CafeData>();
        var counts = new Dictionary<long, int>();
        foreach (var id in furnitureUniqueIds.Distinct())
            if (rows.TryGetFurniture(id, out var piece) && rows.TryGetFurnitureGroup(piece.SetGroudpId, out _))
                counts[piece.SetGroudpId] = counts.GetValueOrDefault(piece.SetGroudpId) + 1;
        return counts;
    }

    public static Dictionary<long, int>? AppliableSetGroupsByExistingFurnitureCount(CafeDB? cafeDB) =>
        ConstData.CommonData.CafeSetGroupApplyCount < 1 ? null : AppliableSetGroupsByExistingFurnitureCount(DeployedIds(cafeDB));

    /// <summary>
    /// By the id of the set, the comfort that it adds. Only the best few sets apply, the best first; the tiers of a set add up.
    /// </summary>
    public static Dictionary<long, long>? AppliableSetGroupsByComfortBonus(IEnumerable<long>? furnitureUniqueIds)
    {
        var applied = ConstData.CommonData.CafeSetGroupApplyCount;
        return applied < 1 || AppliableSetGroupsByExistingFurnitureCount(furnitureUniqueIds) is not { Count: > 0 } counts ? null
            : counts.Select(static set => KeyValuePair.Create(set.Key, BonusOf(set.Key, set.Value)))
            .OrderByDescending(static set => set.Value).Take(applied).ToDictionary();
    }

    public static Dictionary<long, long>? AppliableSetGroupsByComfortBonus(CafeDB? cafeDB) =>
        AppliableSetGroupsByComfortBonus(DeployedIds(cafeDB));

    private static long BonusOf(long setGroupId, int count)
    {
        var bonus = 0L;
        if (DataManager.Need<CafeData>().TryGetFurnitureGroup(setGroupId, out var set))
            for (var tier = 0; tier < set.RequiredFurnitureCountLength; tier++)
                if (set.RequiredFurnitureCount(tier) <= count)
                    bonus += set.ComfortBonus(tier);
        return bonus;
    }

    public static void CalcCafeProductionPerHour(CafeDB cafeDB, long comfort, out Dictionary<CurrencyTypes, int>? autoChargePerHour,
        out Dictionary<CurrencyTypes, long>? autoChargeMax) =>
        CalcCafeProductionPerHour(cafeDB.CafeRank, comfort, out autoChargePerHour, out autoChargeMax);

    /// <summary>Both null for a rank that doesn't exist.</summary>
    public static void CalcCafeProductionPerHour(long cafeRank, long comfort, out Dictionary<CurrencyTypes, int>? autoChargePerHour,
        out Dictionary<CurrencyTypes, long>? autoChargeMax)
    {
        autoChargePerHour = null;
        autoChargeMax = null;
        if (!DataManager.Need<CafeData>().TryGetCafeRank(cafeRank, out var rank))
            return;
        var multiplier = CafeProductionMultiplier;
        autoChargePerHour = new()
        {
            [CurrencyTypes.ActionPoint] = PerHour(rank.ActionPointProductionCoefficient, rank.ActionPointProductionCorrectionValue),
            [CurrencyTypes.Gold] = PerHour(rank.GoldProductionCoefficient, rank.GoldProductionCorrectionValue),
        };
        autoChargeMax = new()
        {
            [CurrencyTypes.ActionPoint] = rank.ActionPointStorageMax * multiplier,
            [CurrencyTypes.Gold] = rank.GoldStorageMax * multiplier,
        };

        int PerHour(long coefficient, long correction) =>
            Truncate.ToInt32((new BasisPoint(coefficient).ToDouble() * comfort + new BasisPoint(correction).ToDouble()) * multiplier);
    }

    /// <summary>What lies ready at that time, scaled. Currencies that a cafe doesn't earn are passed over.</summary>
    public static Dictionary<CurrencyTypes, long>? GetMultipliedProductionValues(CafeDB cafeDB, DateTime serverTime)
    {
        CalcCafeProductionPerHour(cafeDB, CalcComfort(cafeDB), out var perHour, out var max);
        if (perHour is null || max is null)
            return null;
        var values = new Dictionary<CurrencyTypes, long>();
        foreach (var (type, stored) in cafeDB.CurrencyDict)
            if (perHour.TryGetValue(type, out var amount) && cafeDB.UpdateTimeDict.TryGetValue(type, out var updated))
                values[type] = CurrencyService.CurrentValueWithAutoCharge(stored, updated, serverTime, CafeAutoChargeIntervalMilliSec,
                    amount, max[type], 0);
        return values;
    }

    public static Dictionary<CurrencyTypes, double>? GetActualValues(Dictionary<CurrencyTypes, int>? multiplied) =>
        multiplied?.ToDictionary(static pair => pair.Key, static pair => (double)pair.Value / CafeProductionMultiplier);

    public static Dictionary<CurrencyTypes, double>? GetActualValues(Dictionary<CurrencyTypes, long>? multiplied) =>
        multiplied?.ToDictionary(static pair => pair.Key, static pair => (double)pair.Value / CafeProductionMultiplier);

    /// <summary>Whole amounts only, which are written back into the given map; null when there is nothing to collect.</summary>
    public static CurrencyTransaction? CreateCafeProductionTransaction(Dictionary<CurrencyTypes, long> cafeCurrencyValues)
    {
        var multiplier = CafeProductionMultiplier;
        foreach (var (type, value) in cafeCurrencyValues.ToArray())
            cafeCurrencyValues[type] = multiplier == 0 ? 0 : Math.Max(0, value / multiplier);
        return cafeCurrencyValues.Values.Any(static value => value > 0) ? new CurrencyTransaction(cafeCurrencyValues) : null;
    }

    /// <summary>
    /// Puts what lies ready into the till, scaled. To be done before comfort or rank changes: what was earned until now was earned by what
    /// stood there until now. An hour that has begun goes on, or each time would cost up to an hour.
    /// </summary>
    public static Dictionary<CurrencyTypes, long>? StoreProduction(CafeDB cafeDB, DateTime serverTime)
    {
        if (GetMultipliedProductionValues(cafeDB, serverTime) is not Dictionary<CurrencyTypes, long> ready)
            return null;
        CalcCafeProductionPerHour(cafeDB, 0, out _, out var max);
        foreach (var (type, value) in ready)
        {
            cafeDB.CurrencyDict[type] = value;
            cafeDB.UpdateTimeDict[type] = value >= max![type] ? serverTime
                : CurrencyService.LastChargeTime(cafeDB.UpdateTimeDict[type], serverTime, CafeAutoChargeIntervalMilliSec);
        }
        return ready;
    }

    /// <summary>
    /// The server's half of collecting: takes the whole amounts for which the purse has room out of the cafe. The rest and fractions stay.
    /// </summary>
    public static CurrencyTransaction? CollectProduction(CafeDB cafeDB, DateTime serverTime, Func<CurrencyTypes, long> roomOf)
    {
        if (StoreProduction(cafeDB, serverTime) is not Dictionary<CurrencyTypes, long> ready)
            return null;
        var collected = ready.ToDictionary(static pair => pair.Key,
            pair => Math.Min(pair.Value / CafeProductionMultiplier, roomOf(pair.Key)) * CafeProductionMultiplier);
        if (CreateCafeProductionTransaction(collected) is not CurrencyTransaction transaction)
            return null;
        foreach (var (type, amount) in collected)
            cafeDB.CurrencyDict[type] -= amount * CafeProductionMultiplier;
        return transaction;
    }

    public static bool TryGetRankUpAndRecipeData(CafeDB? cafeDB, [NotNullWhen(true)] out RecipeInfo? recipeInfo)
    {
        recipeInfo = null;
        return cafeDB != null && DataManager.Get<CafeData>() is CafeData cafes && cafes.TryGetCafeRank(cafeDB.CafeRank, out var rank)
            && DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetCraftData(rank.RecipeId, out recipeInfo);
    }
}
