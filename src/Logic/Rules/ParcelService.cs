namespace Zorv.Rules;

/// <summary>Lists of parcel entries: summed, merged, subtracted, and turned into the records that the account holds.</summary>
public static partial class ParcelService
{
    public static ParcelInfo? Multiply(ParcelInfo? parcelInfo, long multiplier) => Multiply(parcelInfo, BasisPoint.FromLong(multiplier));

    public static ParcelInfo? Multiply(ParcelInfo? parcelInfo, BasisPoint multiplier) =>
        parcelInfo is null ? null : new ParcelInfo(parcelInfo) { Multiplier = parcelInfo.Multiplier * multiplier };

    /// <summary>One entry a key; only amounts are summed. Null for an empty list, and when a chance stands in it that must not.</summary>
    public static List<ParcelInfo>? Summarize(IEnumerable<ParcelInfo>? parcelInfos, bool checkProbabilityOne)
    {
        var infos = parcelInfos?.ToList() ?? [];
        return infos.Count == 0 || (checkProbabilityOne && infos.Exists(info => info.Probability != BasisPoint.One)) ? null : MergeDuplicateElement(infos);
    }

    public static List<ParcelInfo> MergeDuplicateElement(IEnumerable<ParcelInfo> infos)
    {
        var merged = new OrderedDictionary<ParcelKeyPair, ParcelInfo>();
        foreach (var info in infos)
            if (merged.TryGetValue(info.Key, out var first))
                first.Amount += info.Amount;
            else
                merged.Add(info.Key, info.Clone());
        return [.. merged.Values];
    }

    /// <summary>An entry with the very same amount goes first; what is too much to take from one entry is dropped.</summary>
    public static List<ParcelInfo>? SubtractParcelInfos(List<ParcelInfo>? first, IReadOnlyCollection<ParcelInfo>? second)
    {
        if (first.IsNullOrEmpty())
            return null;
        if (second.IsNullOrEmpty())
            return first;
        var left = first.ConvertAll(info => info.Clone());
        foreach (var taken in second)
        {
            var same = left.FindIndex(info => info.Key == taken.Key && info.Amount == taken.Amount);
            var at = same >= 0 ? same : left.FindIndex(info => info.Key == taken.Key);
            if (at < 0)
                continue;
            if (same >= 0 || left[at].Amount < taken.Amount)
                left.RemoveAt(at);
            else
                left[at].Amount -= taken.Amount;
        }
        return left;
    }

    /// <summary>Only things: currencies are asked of their snapshot.</summary>
    public static bool CanAffordCost(ParcelCost cost, IEnumerable<ConsumableItemBaseDB>? stocks)
    {
        var left = (stocks ?? []).Where(static stock => stock.CanConsume).GroupBy(static stock => stock.Key).ToDictionary(static group => group.Key, static group => group.Sum(static stock => stock.StackCount));
        return cost.ConsumableItemBaseDBs.All(due => left.TryGetValue(due.Key, out var own) && (left[due.Key] = own - due.StackCount) >= 0);
    }

    public static string ToString(IEnumerable<ParcelInfo> parcelInfos) => "ParcelInfos :" + string.Concat(parcelInfos.Select(info => info + " / "));

    public static string ToString(IEnumerable<ParcelBase> parcelBases) => "parcelBases :" + string.Concat(parcelBases.Select(parcel => parcel + " / "));

    /// <summary>The level that is higher wins, the later currencies, both lists one after the other.</summary>
    public static ParcelResultDB AddParcelResult(ParcelResultDB? first, ParcelResultDB? second)
    {
        if (first is null || second is null)
            return first ?? second ?? new ParcelResultDB();
        return new ParcelResultDB
        {
            AccountDB = first.AccountDB is { } account && account.IsLevelOrExpHigherThan(second.AccountDB) ? account : second.AccountDB,
            AccountCurrencyDB = second.AccountCurrencyDB ?? first.AccountCurrencyDB,
            CharacterDBs = [.. first.CharacterDBs ?? [], .. second.CharacterDBs ?? []],
            TSSCharacterDBs = [.. first.TSSCharacterDBs ?? [], .. second.TSSCharacterDBs ?? []],
            MemoryLobbyDBs = [.. first.MemoryLobbyDBs ?? [], .. second.MemoryLobbyDBs ?? []],
            ItemDBs = Join(first.ItemDBs, second.ItemDBs),
            FurnitureDBs = Join(first.FurnitureDBs, second.FurnitureDBs),
            EquipmentDBs = Join(first.EquipmentDBs, second.EquipmentDBs),
        };

        static Dictionary<long, T> Join<T>(Dictionary<long, T>? a, Dictionary<long, T>? b)
        {
            var joined = new Dictionary<long, T>(a ?? []);
            foreach (var (id, record) in b ?? [])
                joined[id] = record;
            return joined;
        }
    }
}

public static class ProbabilityService
{
    public static bool IsSuccess(IRandomService? random, BasisPoint probability) => IsSuccess(random, probability.RawValue);

    /// <summary>What is certain or impossible draws nothing.</summary>
    public static bool IsSuccess(IRandomService? random, long basisPointRawValue) =>
        random != null && basisPointRawValue > 0 && (basisPointRawValue >= BasisPoint.Multiplier || random.Next(0, (int)BasisPoint.Multiplier) < basisPointRawValue);
}
