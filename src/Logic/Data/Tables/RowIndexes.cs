namespace Zorv.Data;

/// <summary>
/// The few ways in which accessors index their rows. All keep table order; a repeated key is an error unless the name says which wins.
/// </summary>
public static class RowIndexes
{
    public static Dictionary<TKey, TValue> FirstBy<TRow, TKey, TValue>(this IEnumerable<TRow> rows, Func<TRow, TKey> key,
        Func<TRow, TValue> value) where TKey : notnull
    {
        var index = new Dictionary<TKey, TValue>();
        foreach (var row in rows)
            index.TryAdd(key(row), value(row));
        return index;
    }

    public static Dictionary<TKey, TRow> FirstBy<TRow, TKey>(this IEnumerable<TRow> rows, Func<TRow, TKey> key) where TKey : notnull =>
        rows.FirstBy(key, row => row);

    public static Dictionary<TKey, TValue> LastBy<TRow, TKey, TValue>(this IEnumerable<TRow> rows, Func<TRow, TKey> key,
        Func<TRow, TValue> value) where TKey : notnull
    {
        var index = new Dictionary<TKey, TValue>();
        foreach (var row in rows)
            index[key(row)] = value(row);
        return index;
    }

    public static Dictionary<TKey, TRow> LastBy<TRow, TKey>(this IEnumerable<TRow> rows, Func<TRow, TKey> key) where TKey : notnull =>
        rows.LastBy(key, row => row);

    public static Dictionary<TKey, List<TValue>> ListsBy<TRow, TKey, TValue>(this IEnumerable<TRow> rows, Func<TRow, TKey> key,
        Func<TRow, TValue> value) where TKey : notnull
    {
        var index = new Dictionary<TKey, List<TValue>>();
        foreach (var row in rows)
        {
            var group = key(row);
            if (!index.TryGetValue(group, out var list))
                index[group] = list = [];
            list.Add(value(row));
        }
        return index;
    }

    public static Dictionary<TKey, List<TRow>> ListsBy<TRow, TKey>(this IEnumerable<TRow> rows,
        Func<TRow, TKey> key) where TKey : notnull => rows.ListsBy(key, row => row);

    /// <summary>Two keys: the outer group, then a key that must be its own within the group.</summary>
    public static Dictionary<TOuter, Dictionary<TKey, TValue>> TablesBy<TRow, TOuter, TKey, TValue>(this IEnumerable<TRow> rows,
        Func<TRow, TOuter> outer, Func<TRow, TKey> key, Func<TRow, TValue> value) where TOuter : notnull where TKey : notnull
    {
        var index = new Dictionary<TOuter, Dictionary<TKey, TValue>>();
        foreach (var row in rows)
        {
            var group = outer(row);
            if (!index.TryGetValue(group, out var table))
                index[group] = table = [];
            table.Add(key(row), value(row));
        }
        return index;
    }

    /// <summary>One that must be there, or the error tells which table lacks it.</summary>
    public static TRow Row<TKey, TRow>(this Dictionary<TKey, TRow> index, TKey key) where TKey : notnull where TRow : struct =>
        index.TryGetValue(key, out var row) ? row
        : throw new KeyNotFoundException($"The table {typeof(TRow).Name.Replace("Excel", "")} has no row {key}.");

    public static TRow? Optional<TKey, TRow>(this IReadOnlyDictionary<TKey, TRow> index,
        TKey key) where TKey : notnull where TRow : struct =>
        index.TryGetValue(key, out var row) ? row : null;

    /// <summary>Position i of a vector whose first element belongs to 1; 0 outside it.</summary>
    public static long At(Func<int, long> vector, int length, long oneBased) =>
        oneBased >= 1 && oneBased <= length ? vector((int)oneBased - 1) : 0;
}
