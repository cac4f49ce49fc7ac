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
        return infos.Count == 0 || (checkProbabilityOne && infos.Exists(info => info.Probability != BasisPoint.One)) ? null
            : MergeDuplicateElement(infos);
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

    /// <summary>What a list comes to: one entry a key, multipliers already applied.</summary>
    public static List<ParcelInfo> Total(IEnumerable<ParcelInfo> infos) =>
        MergeDuplicateElement(infos.Select(static info => new ParcelInfo(info.Key, info.MultipliedAmount)));

    /// <summary>Null when anything but currencies stands in the list.</summary>
    public static Dictionary<CurrencyTypes, long>? ParcelToCurrency(IEnumerable<ParcelInfo>? parcelInfos)
    {
        if (parcelInfos.IsNullOrEmpty() || parcelInfos.Any(static info => info.Key.Type != ParcelType.Currency)
            || DataManager.Get<CurrencyData>() is not CurrencyData currencies)
            return null;
        var amounts = new Dictionary<CurrencyTypes, long>();
        foreach (var info in parcelInfos)
        {
            if (!currencies.TryGetValue(info.Key.Id, out var row))
                return null;
            amounts[row.CurrencyType] = amounts.GetValueOrDefault(row.CurrencyType) + info.Amount;
        }
        return amounts;
    }

    public static bool TryGetCostAmount(IEnumerable<ParcelInfo>? costParcelInfos, CurrencyTypes currencyTypes, out long amount)
    {
        var amounts = ParcelToCurrency(costParcelInfos);
        amount = amounts?.GetValueOrDefault(currencyTypes) ?? 0;
        return amounts != null;
    }

    public static string ToString(IEnumerable<ParcelInfo> parcelInfos) =>
        "ParcelInfos :" + string.Concat(parcelInfos.Select(info => info + " / "));

    public static string ToString(IEnumerable<ParcelBase> parcelBases) =>
        "parcelBases :" + string.Concat(parcelBases.Select(parcel => parcel + " / "));
}
