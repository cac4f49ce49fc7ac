namespace Zorv.Ui;

/// <summary>
/// What all sorted lists share: a chain of keys, each with a direction of its own. A list that asks for the first one's other direction
/// turns them all.
/// </summary>
public static partial class SortingService
{
    public static SortingOrder Opposite(SortingOrder order) =>
        order == SortingOrder.Ascending ? SortingOrder.Descending : SortingOrder.Ascending;

    internal static SortingOrder Turned(SortingOrder order, bool isTurned) => isTurned ? Opposite(order) : order;

    /// <summary>The chosen rule, then the others, each once.</summary>
    internal static Queue<SortingRule> Keys(SortingRule rule, params ReadOnlySpan<SortingRule> others)
    {
        var keys = new Queue<SortingRule>([rule]);
        foreach (var other in others)
            if (!keys.Contains(other))
                keys.Enqueue(other);
        return keys;
    }

    /// <summary>What no key tells apart keeps its order, so that a list that is sorted again doesn't jump.</summary>
    internal static void Sort<T>(List<T> list, IEnumerable<SortingRule> keys, Func<SortingRule, SortingOrder> usualOrder, bool isReversed,
        Func<SortingRule, T, T, int> compare)
    {
        var chain = keys.Select(key => (Key: key, Sign: Sign(Turned(usualOrder(key), isReversed) == SortingOrder.Ascending))).ToArray();
        SortInPlace(list, (x, y) =>
        {
            foreach (var (key, sign) in chain)
                if (compare(key, x, y) is not 0 and var result)
                    return sign * Math.Sign(result);
            return 0;
        });
    }

    internal static int Sign(bool isAscending) => isAscending ? 1 : -1;

    internal static void SortInPlace<T>(List<T> list, Comparison<T> compare)
    {
        var sorted = list.Order(Comparer<T>.Create(compare)).ToArray();
        list.Clear();
        list.AddRange(sorted);
    }

    /// <summary>As a dictionary of the game's language has them.</summary>
    internal static IComparer<string> Names { get; } = Comparer<string>.Create(CompareNames);

    internal static int CompareNames(string x, string y) => GameSetting.LanguageCultureInfo.CompareInfo.Compare(x, y);
}
