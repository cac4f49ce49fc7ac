/*
 * Offers tests, comparisons, random choice and text joining for sequences and collections. The
 * random helpers draw from the service handed to them, so in a seeded battle a changed number or
 * order of draws changes what follows. RandomElement and Randomize draw during the call. Shuffle,
 * RandomKeys, RandomValues, SelectRandom and the repeated weighted pick draw only as their results
 * are walked, the first three through ShuffleIterator.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Core;

/// <summary>
/// Helpers over sequences. The number and the moment of the random draws are behaviour: a lazy result draws while it is walked.
/// </summary>
public static class EnumerableService
{
    /// <summary>
    /// Known counts are used first, because Any has to start the sequence. A lazy source then runs
    /// up to its first element, and runs again when the caller walks it.
    /// </summary>
    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this IEnumerable<T>? enumerable) => enumerable switch
    {
        null => true,
        ICollection<T> collection => collection.Count < 1,
        IReadOnlyCollection<T> collection => collection.Count < 1,
        _ => !enumerable.Any(),
    };

    public static bool IsNotNullAndNotEmpty<T>([NotNullWhen(true)] this IEnumerable<T>? enumerable) => !enumerable.IsNullOrEmpty();

    public static bool IsAnyOf<T>(this T source, params ReadOnlySpan<T> array)
    {
        foreach (var item in array)
            if (EqualityComparer<T>.Default.Equals(item, source))
                return true;
        return false;
    }

    public static bool AreAnyOf<T>(this IEnumerable<T> source, params T[] array)
    {
        foreach (var item in source)
            if (array.Contains(item))
                return true;
        return false;
    }

    /// <summary>Repeats don't count: {1, 1, 2} equals {1, 2, 2}.</summary>
    public static bool AreEqual<T>(ICollection<T>? lhs, ICollection<T>? rhs)
    {
        if (ReferenceEquals(lhs, rhs))
            return true;
        if (lhs is null || rhs is null || lhs.Count != rhs.Count)
            return false;
        foreach (var item in lhs)
            if (!rhs.Contains(item))
                return false;
        return true;
    }

    /// <summary>
    /// With equal counts and the same key comparer on both sides, looking up the left keys on the
    /// right is enough; no second pass is needed. The lookup follows the comparer of rhs.
    /// </summary>
    public static bool AreEqual<TKey, TValue>(IDictionary<TKey, TValue>? lhs, IDictionary<TKey, TValue>? rhs)
    {
        if (ReferenceEquals(lhs, rhs))
            return true;
        if (lhs is null || rhs is null || lhs.Count != rhs.Count)
            return false;
        foreach (var (key, value) in lhs)
            if (!rhs.TryGetValue(key, out var other) || !EqualityComparer<TValue>.Default.Equals(value, other))
                return false;
        return true;
    }

    /// <summary>
    /// An empty or null lhs gives false, even against an empty rhs. A null or empty rhs is
    /// contained in any lhs that has elements.
    /// </summary>
    public static bool LhsHasEveryElementOfRhs<T>(ICollection<T>? lhs, ICollection<T>? rhs) =>
        !lhs.IsNullOrEmpty() && (rhs.IsNullOrEmpty() || rhs.All(lhs.Contains));

    /// <summary>
    /// Stops at the first repeated key, so the selector may not see the whole list. An empty list
    /// counts as unique.
    /// </summary>
    public static bool IsUniqueBy<T, TKey>(this IEnumerable<T> list, Func<T, TKey> selector)
    {
        var keys = new HashSet<TKey>();
        foreach (var item in list)
            if (!keys.Add(selector(item)))
                return false;
        return true;
    }

    public static T RandomElement<T>(this IEnumerable<T> source, IRandomService random)
    {
        if (source is null)
            throw new ArgumentNullException(nameof(source), "source should not be null");
        if (source.IsNullOrEmpty())
            throw new ArgumentException("source should not be empty", nameof(source));
        // A source without an index is copied first, so that its size is known and one draw is
        // enough.
        var items = source as IReadOnlyList<T> ?? [.. source];
        return items[random.Next(items.Count)];
    }

    /// <summary>Shuffles in place from the end: one draw fewer than there are elements.</summary>
    public static void Randomize<T>(this IList<T> list, IRandomService random)
    {
        // For three elements, Next(3) picks the partner of index 2, then Next(2) that of index 1.
        // An element may be swapped with itself, and that still costs the draw.
        for (var n = list.Count; n > 1; n--)
            list.Swap(random.Next(n), n - 1);
    }

    public static IEnumerable<T> Shuffle<T>(this IEnumerable<T> source, IRandomService random)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(random);
        // This method is no iterator itself, so the null checks and the copy happen at the call.
        // Later changes to the source don't reach the result; the draws wait until it is walked.
        return ShuffleIterator([.. source], random);
    }

    public static IEnumerable<TKey> RandomKeys<TKey, TValue>(this IDictionary<TKey, TValue> dict, IRandomService random)
    {
        Guard.AgainstNull(dict, nameof(dict));
        Guard.AgainstNull(random, nameof(random));
        return ShuffleIterator([.. dict.Keys], random);
    }

    public static IEnumerable<TValue> RandomValues<TKey, TValue>(this IDictionary<TKey, TValue> dict, IRandomService random)
    {
        Guard.AgainstNull(dict, nameof(dict));
        Guard.AgainstNull(random, nameof(random));
        return ShuffleIterator([.. dict.Values], random);
    }

    private static IEnumerable<T> ShuffleIterator<T>(List<T> buffer, IRandomService random)
    {
        for (var i = 0; i < buffer.Count; i++)
        {
            // One draw for each element handed out, the last one included: taking two of five
            // costs two draws.
            var j = random.Next(i, buffer.Count);
            yield return buffer[j];
            // The element at i moves into the place just used and so stays available, as i itself
            // is not drawn again in this walk. From [a, b, c] with j = 2, c goes out and [a, b, a]
            // remains, with the next draw from the last two.
            buffer[j] = buffer[i];
        }
    }

    /// <summary>Null for bad arguments. Draws once for every source element, however few are taken.</summary>
    public static IEnumerable<T>? SelectRandom<T>(this IEnumerable<T>? sources, IRandomService? random, int count)
    {
        // Arguments are checked here, outside the iterator, so that bad ones give null at once
        // instead of at the first step of a walk.
        return sources.IsNullOrEmpty() || count < 0 || random is null ? null : Select(sources, random, count);

        static IEnumerable<T> Select(IEnumerable<T> sources, IRandomService random, int count)
        {
            // A count of zero is the one case that costs no draws.
            if (count == 0)
                yield break;
            var drawn = new List<(int Key, T Item)>();
            foreach (var item in sources)
                drawn.Add((random.Next(), item));
            // The sort is stable: elements with equal keys keep their source order. A count above
            // the source's size returns them all, shuffled.
            foreach (var (_, item) in drawn.OrderBy(pair => pair.Key).Take(count))
                yield return item;
        }
    }

    /// <summary>Weights below 1 are never picked; a single candidate costs no draw.</summary>
    public static IEnumerable<T> RandomElementByWeight<T>(this IEnumerable<T> enumerable, IRandomService random, int repeatCount,
        Func<T, int> weightSelector)
    {
        // Being an iterator, the method runs these checks only when the result is first walked,
        // not at the call.
        Guard.AgainstNull(enumerable, nameof(enumerable));
        Guard.AgainstNull(random, nameof(random));
        Guard.AgainstNull(weightSelector, nameof(weightSelector));
        var sum = 0;
        var table = new List<(int UpTo, T Item)>();
        foreach (var item in enumerable)
        {
            var weight = weightSelector(item);
            if (weight < 1)
                continue;
            // The table holds running totals: weights 2, 0 and 3 give totals 2 and 5. Draws 0 and
            // 1 pick the first item, 2 to 4 the third. A sum beyond int throws instead of wrapping
            // round.
            sum = checked(sum + weight);
            table.Add((sum, item));
        }
        if (table.Count == 0)
            yield break;
        // Picks are independent: the table is not reduced, so an item can come up again.
        for (var i = 0; i < repeatCount; i++)
        {
            if (table.Count == 1)
            {
                yield return table[0].Item;
                continue;
            }
            var drawn = random.Next(sum);
            var picked = 0;
            while (table[picked].UpTo <= drawn)
                picked++;
            yield return table[picked].Item;
        }
    }

    /// <summary>
    /// Gives the default of T when no weight reaches 1, which for a value type looks like an
    /// ordinary value.
    /// </summary>
    public static T? RandomElementByWeight<T>(this IEnumerable<T> enumerable, IRandomService random, Func<T, int> weightSelector) =>
        enumerable.RandomElementByWeight(random, 1, weightSelector).FirstOrDefault();

    public static IList<T> Swap<T>(this IList<T> list, int indexA, int indexB)
    {
        (list[indexA], list[indexB]) = (list[indexB], list[indexA]);
        return list;
    }

    /// <summary>
    /// When the caller passes an array, that same array comes back, not a copy.
    /// </summary>
    public static T[] ToArray<T>(params T[] values) => values;

    public static IEnumerable<T> Yield<T>(this T item)
    {
        yield return item;
    }

    public static string ToCsv<T>(this IEnumerable<T> enumerable) => enumerable.ToCsv(",");

    public static string ToCsv<T>(this IEnumerable<T> enumerable, char separator) => enumerable.ToCsv(separator.ToString());

    /// <summary>
    /// Joins without quoting, so an element that contains the separator reads as two. CsvConvert
    /// does the quoting where the text must be read back.
    /// </summary>
    public static string ToCsv<T>(this IEnumerable<T> enumerable, string separator)
    {
        Guard.AgainstNull(enumerable, nameof(enumerable));
        return string.Join(separator, enumerable);
    }
}
