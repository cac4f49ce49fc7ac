namespace Zorv.Rules;

/// <summary>Draws by weight. Client and server draw alike: the order of a table and one draw a pick are part of the result.</summary>
public static partial class GachaService
{
    /// <summary>The key that wins; -1 without a draw when there is nothing to pick from.</summary>
    public static long PickOne(IReadOnlyCollection<KeyValuePair<long, long>>? probTable, IPseudoRandomService? random)
    {
        if (probTable is not { Count: > 0 } || random is null)
            return -1;
        long rest = random.NextIncludeMax(1, unchecked((int)probTable.Sum(entry => entry.Value)));
        foreach (var (key, weight) in probTable)
            if (weight != 0 && (rest -= weight) < 1)
                return key;
        return -1;
    }
}
