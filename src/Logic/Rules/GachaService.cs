namespace Zorv.Rules;

/// <summary>Draws by weight. Client and server draw alike: the order of a table and one draw a pick are part of the result.</summary>
public static partial class GachaService
{
    /// <summary>The key that wins; -1 without a draw when there is nothing to pick from.</summary>
    public static long PickOne(IReadOnlyCollection<KeyValuePair<long, long>>? probTable, IPseudoRandomService? random) =>
        probTable is { Count: > 0 } && random != null && Draw(probTable, static entry => entry.Value, random, out var winner) ? winner.Key
        : -1;

    /// <summary>A plain copy of the entry that wins; multipliers and chances are gone.</summary>
    public static ParcelInfo? PickOne(IReadOnlyCollection<ParcelInfo>? parcelInfos, IRandomService? random) =>
        parcelInfos is { Count: > 0 } && random != null
        && Draw(parcelInfos, static info => info.Probability.RawValue, random, out var winner)
            ? new ParcelInfo(winner.Key, winner.Amount) : null;

    /// <summary>What weighs nothing never wins, and still the draw is taken.</summary>
    private static bool Draw<T>(IReadOnlyCollection<T> entries, Func<T, long> weightOf, IRandomService random, out T winner)
    {
        long rest = random.NextIncludeMax(1, unchecked((int)entries.Sum(weightOf)));
        foreach (var entry in entries)
            if (weightOf(entry) is var weight and not 0 && (rest -= weight) < 1)
            {
                winner = entry;
                return true;
            }
        winner = default!;
        return false;
    }

    /// <summary>A draw that nothing wins is not repeated, so there may be fewer than asked for.</summary>
    public static List<long>? PickWithDuplication(IReadOnlyCollection<KeyValuePair<long, long>>? probTable, long count,
        IPseudoRandomService? random)
    {
        if (probTable is null || random is null)
            return null;
        var picked = new List<long>();
        for (var i = 0L; i < count; i++)
            if (PickOne(probTable, random) is var key and not -1)
                picked.Add(key);
        return picked;
    }

    public static List<ParcelInfo>? PickWithDuplication(IReadOnlyCollection<ParcelInfo>? parcelInfos, long count,
        IPseudoRandomService? random)
    {
        if (parcelInfos is null || random is null)
            return null;
        var picked = new List<ParcelInfo>();
        for (var i = 0L; i < count; i++)
            if (PickOne(parcelInfos, random) is ParcelInfo parcel)
                picked.Add(parcel);
        return picked;
    }

    /// <summary>In the order of the draws. When fewer are left than asked for, all of them in the table's order, without a draw.</summary>
    public static List<long>? PickWithoutDuplication(IReadOnlyCollection<KeyValuePair<long, long>>? probTable,
        IEnumerable<long>? existingNumbers, long count, IPseudoRandomService? pseudoRandom)
    {
        if (probTable is not { Count: > 0 } || pseudoRandom is null)
            return null;
        var existing = (existingNumbers ?? []).ToHashSet();
        var left = probTable.Where(entry => !existing.Contains(entry.Key)).ToList();
        if (left.Count < count)
            return left.ConvertAll(static entry => entry.Key);
        var picked = new List<long>();
        for (var i = 0L; i < count; i++)
        {
            var key = PickOne(left, pseudoRandom);
            if (key == -1)
                continue;
            left.RemoveAll(entry => entry.Key == key);
            picked.Add(key);
        }
        return picked;
    }

    public static List<long>? PickWithoutDuplication(IReadOnlyCollection<KeyValuePair<long, long>>? probTable, long count,
        IPseudoRandomService? random) =>
        PickWithoutDuplication(probTable, null, count, random);

    public static long PickOneWithoutDuplication(IReadOnlyCollection<KeyValuePair<long, long>>? probTable,
        IEnumerable<long>? existingNumbers, IPseudoRandomService? random) =>
        PickWithoutDuplication(probTable, existingNumbers, 1, random) is [var key, ..] ? key : -1;

    /// <summary>The chance of a fortune draw moves with every draw after the first few, up or down to its limit.</summary>
    public static int GetModifiedFortuneGachaProb(int gachaStackCount, int startStackCount, EventContentFortuneGachaShopInfo info)
    {
        if (startStackCount >= gachaStackCount || info.ProbModifyValue == 0)
            return info.Prob;
        var moved = info.Prob + (gachaStackCount - startStackCount) * info.ProbModifyValue;
        return info.ProbModifyValue > 0 ? Math.Min(moved, info.ProbModifyLimit) : Math.Max(moved, info.ProbModifyLimit);
    }
}
