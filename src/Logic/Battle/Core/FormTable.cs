using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Zorv.Battles;

/// <summary>
/// What a character has in either of its forms, in the order in which it came. Everybody asks several times a frame, so a place is looked
/// up by the key's number: hashing such a pair took longer, and boxed it until the code was compiled for good.
/// </summary>
public sealed class FormTable<TKey, TValue> : IEnumerable<KeyValuePair<(TKey Key, bool IsFormConversed), TValue>> where TKey : struct, Enum
{
    private readonly List<KeyValuePair<(TKey Key, bool IsFormConversed), TValue>> entries = [];

    private static readonly int PlaceCount = Enum.GetValues<TKey>().Max(key => PlaceOf((key, true))) + 1;

    /// <summary>One more than the entry's index, by number and form.</summary>
    private readonly byte[] places = new byte[PlaceCount];

    public int Count => entries.Count;

    public IEnumerable<(TKey Key, bool IsFormConversed)> Keys => entries.Select(entry => entry.Key);

    public IEnumerable<TValue> Values => entries.Select(entry => entry.Value);

    public TValue this[(TKey Key, bool IsFormConversed) key]
    {
        set
        {
            if (Find(key) is var index and >= 0)
                entries[index] = new(key, value);
            else
                Append(key, value);
        }
    }

    public void Add((TKey Key, bool IsFormConversed) key, TValue value)
    {
        if (ContainsKey(key))
            throw new ArgumentException($"There is a {key.Key} already.", nameof(key));
        Append(key, value);
    }

    public bool ContainsKey((TKey Key, bool IsFormConversed) key) => Find(key) >= 0;

    public bool TryGetValue((TKey Key, bool IsFormConversed) key, [MaybeNullWhen(false)] out TValue value)
    {
        var index = Find(key);
        value = index >= 0 ? entries[index].Value : default;
        return index >= 0;
    }

    public bool Remove((TKey Key, bool IsFormConversed) key, [MaybeNullWhen(false)] out TValue value)
    {
        if (!TryGetValue(key, out value))
            return false;
        entries.RemoveAt(Find(key));
        places[PlaceOf(key)] = 0;
        for (var i = 0; i < entries.Count; i++)
            places[PlaceOf(entries[i].Key)] = (byte)(i + 1);
        return true;
    }

    public List<KeyValuePair<(TKey Key, bool IsFormConversed), TValue>>.Enumerator GetEnumerator() => entries.GetEnumerator();

    IEnumerator<KeyValuePair<(TKey Key, bool IsFormConversed), TValue>> IEnumerable<KeyValuePair<(TKey Key, bool IsFormConversed), TValue>>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private static int PlaceOf((TKey Key, bool IsFormConversed) key) =>
        Unsafe.BitCast<TKey, int>(key.Key) * 2 + (key.IsFormConversed ? 1 : 0);

    private int Find((TKey Key, bool IsFormConversed) key) =>
        PlaceOf(key) is var place && (uint)place < (uint)places.Length ? places[place] - 1 : -1;

    private void Append((TKey Key, bool IsFormConversed) key, TValue value)
    {
        places[PlaceOf(key)] = checked((byte)(entries.Count + 1));
        entries.Add(new(key, value));
    }
}
