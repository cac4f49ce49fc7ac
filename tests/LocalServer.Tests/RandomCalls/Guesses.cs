/*
 * Makes up values for calls to the server and spoils calls that exist. The Learn methods first
 * collect numbers under their names, those of table rows in open or all, those of the account and
 * its calls in near. Spoil then changes a packet in place, and Of builds a value for a type, going
 * down through Many, Map and Whole. For integers Number may ask the memories for what was seen
 * under similar names. All chance comes from luck, so any added or moved draw changes what a seed
 * brings.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Zorv.ContentBuilder;
using Zorv.Game.Tests.Network;
using FieldInfo = System.Reflection.FieldInfo;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// Values that a call might nearly accept. What an id may be is guessed from its name: ids of tables, of what the account owns and of calls
/// that were granted are known by theirs.
/// </summary>
internal sealed partial class Guesses(Random luck)
{
    /// <summary>
    /// At this depth Spoil goes no further into nested objects, and beyond it Of gives null or an
    /// empty struct for anything compound. Types that contain themselves could otherwise go on
    /// without end.
    /// </summary>
    private const int Deepest = 4;

    /// <summary>
    /// Some of these look harmless after a cast to int: 1L &lt;&lt; 32 becomes 0, while (1L
    /// &lt;&lt; 32) + 1 and 1 - (1L &lt;&lt; 32) both become 1. The 0 stands twice, which doubles
    /// its chance.
    /// </summary>
    private static readonly long[] edges = [0, 0, 1, -1, 2, 3, 10, -10, 100, 9999, int.MaxValue, int.MinValue, uint.MaxValue,
        1L << 32, (1L << 32) + 1,
        1 - (1L << 32), long.MaxValue, long.MinValue, long.MaxValue / 2];

    private static readonly string?[] texts = [null, "", " ", "0", "Mina", "2000-01-01", "'; DROP TABLE document; --", "\u0000\uffff",
        "🌊🌊", "[NAME]",
        new string('a', 10_000), "%s{0}{99}"];

    /// <summary>They tell nothing of what a number belongs to.</summary>
    private static readonly HashSet<string> plainWords = ["id", "ids", "unique", "db", "dbs", "excel", "target", "info", "list", "and"];

    /// <summary>Each session has its own, and the server reads nothing else from them.</summary>
    private static readonly HashSet<string> kept = [nameof(RequestPacket.SessionKey), nameof(RequestPacket.Hash),
        nameof(RequestPacket.ClientUpTime),
        nameof(RequestPacket.Resendable), "AccountId", nameof(RequestPacket.ModifiedServerTime__DebugOnly)];

    /// <summary>What the account and its calls name, what is open today, and what the tables have at all.</summary>
    private readonly Memory near = new(), open = new(), all = new();

    /// <summary>When something in the world begins or ends.</summary>
    public SortedSet<DateTime> Borders { get; } = [];

    /// <summary>Numbers by the names under which they were seen.</summary>
    private sealed class Memory
    {
        private readonly Dictionary<string, (string[] Words, List<long> Values)> known = new(StringComparer.Ordinal);
        /// <summary>
        /// The answers of Recall, by the name asked for. They hold the same List objects as known,
        /// so new values under an old name show up here by themselves.
        /// </summary>
        private readonly Dictionary<string, List<long>[]> fitting = new(StringComparer.Ordinal);
        /// <summary>
        /// Without this, a value that many rows repeat would be drawn more often than a rare one.
        /// </summary>
        private readonly HashSet<(string, long)> seen = [];

        public void Learn(string name, long value)
        {
            if (!seen.Add((name, value)))
                return;
            if (!known.TryGetValue(name, out var entry))
            {
                // Only a new name can change which names are most alike, so the answers are thrown
                // away here and not for each value.
                known[name] = entry = (WordsOf(name), []);
                fitting.Clear();
            }
            entry.Values.Add(value);
        }

        /// <summary>Under the names that are most alike; null when none is.</summary>
        public long? Recall(string name, Random luck)
        {
            if (!fitting.TryGetValue(name, out var lists))
            {
                var words = WordsOf(name);
                // Likeness is the number of common words divided by that of all words in both
                // names. For CharacterUniqueId, which leaves just "character", CharacterId reaches
                // 1 and CharacterLevelId 1 / 2. With a best of 1 the limit is 0.7, so the second
                // is dropped. Two names without words give 0 / 0, which is NaN and passes no
                // comparison.
                var alike = known.Values.Select(entry =>
                    (Likeness: entry.Words.Intersect(words).Count() / (float)entry.Words.Union(words).Count(), entry.Values)).ToArray();
                var most = alike.Length == 0 ? 0 : alike.Max(static entry => entry.Likeness);
                fitting[name] = lists = most == 0 ? []
                    : [.. alike.Where(entry => entry.Likeness > most * 0.7f).Select(static entry => entry.Values)];
            }
            // First a list is drawn and then a value in it, so a name with few values is heard as
            // often as one with thousands. No list is empty, since Learn adds a value right after
            // creating one.
            return lists.Length == 0 ? null : lists[luck.Next(lists.Length)] is var list ? list[luck.Next(list.Count)] : null;
        }
    }

    /// <summary>The first word of the call, such as "Friend": its numbers are mostly those of its own matter.</summary>
    public string Family { get; set; } = "";

    /// <summary>
    /// Spoil and Whole both take their members from here, so the names in kept are left alone at
    /// any depth.
    /// </summary>
    public static IEnumerable<MemberInfo> Members(Type type) => Filled.Members(type).Where(static member => !kept.Contains(member.Name));

    public void Learn(WorldTables tables, DateTime today)
    {
        foreach (var table in TableCatalog.All)
            foreach (var row in tables[table.Name])
            {
                // Only texts of 16 to 19 characters are tried as dates. MinValue marks those that
                // can't be read and is then filtered out, so it never gets into Borders.
                DateTime[] dates = [.. row.Values.OfType<string>().Where(static text => text.Length is > 15 and < 20)
                    .Select(static text => DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date) ? date : DateTime.MinValue)
                    .Where(static date => date != DateTime.MinValue)];
                Borders.UnionWith(dates);
                // It takes at least two dates: a row from the 1st to the 15th is open on the 10th.
                // Its numbers go into open instead of all.
                var isOpen = dates.Length > 1 && dates.Min() <= today && today <= dates.Max();
                // A column named just Id tells nothing, so the table's name is put before it;
                // longer names stay as they are.
                foreach (var (name, value) in row)
                    if (name.EndsWith("id", StringComparison.OrdinalIgnoreCase) && long.TryParse($"{value}", out var id))
                        (isOpen ? open : all).Learn(name.Length == 2 ? table.Name + "Id" : name, id);
            }
    }

    /// <summary>`owner` is whose numbers these are, such as "characters".</summary>
    public void Learn(string owner, JToken token)
    {
        switch (token)
        {
            // With the owner before it, ServerId of "characters" is learned as charactersServerId,
            // which gives the words "character" and "server".
            case JProperty { Value: JValue { Type: JTokenType.Integer } number } property:
                near.Learn(owner + property.Name, Small(number));
                break;
            case JProperty { Value: JArray list } property:
                foreach (var item in list.OfType<JValue>().Where(static item => item.Type == JTokenType.Integer))
                    near.Learn(owner + property.Name, Small(item));
                break;
        }
        foreach (var child in token.Children())
            Learn(owner, child);
    }

    /// <summary>
    /// Json.NET holds integers that are too large for a long in another type; they are learned as
    /// 0.
    /// </summary>
    private static long Small(JValue number) => number.Value is long value ? value : 0;

    /// <summary>
    /// Splits at capitals but keeps abbreviations together: CharacterDBIds gives Character, DB and
    /// Ids. Digits and underscores belong to no word.
    /// </summary>
    [GeneratedRegex("[A-Z]+(?![a-z])|[A-Z]?[a-z]+")]
    private static partial Regex Word();

    /// <summary>
    /// Plain words are removed before the last s is cut off, which is why plainWords needs "ids"
    /// and "dbs" beside "id" and "db".
    /// </summary>
    private static string[] WordsOf(string name) =>
        [.. Word().Matches(name).Select(static word => word.Value.ToLowerInvariant()).Where(static word => !plainWords.Contains(word))
            .Select(static word => word.TrimEnd('s'))];

    private long KnownAs(string name)
    {
        // In ten draws, near comes first in four, open in four and all in two. The next memory is
        // asked only when the one before knows no similar name, and if none does, a number below
        // 1000 is made up.
        Memory[] order = luck.Next(10) switch { < 4 => [near, open, all], < 8 => [open, near, all], _ => [all, near, open] };
        foreach (var memory in order)
            if (memory.Recall(luck.Next(3) == 0 ? name : Family + name, luck) is long value)
                return value;
        return luck.Next(1000);
    }

    /// <summary>
    /// Of twenty draws, 11 take a known number, 3 one from 0 to 11, 1 one from -11 to 0, and 5 one
    /// of the edges.
    /// </summary>
    private long Number(string name) => luck.Next(20) switch
    {
        < 11 => KnownAs(name),
        < 14 => luck.Next(12),
        < 15 => -luck.Next(12),
        _ => edges[luck.Next(edges.Length)],
    };

    /// <summary>Changes one thing somewhere in it.</summary>
    public void Spoil(object packet, int depth = 0)
    {
        var members = Members(packet.GetType()).ToArray();
        if (members.Length == 0)
            return;
        var member = members[luck.Next(members.Length)];
        var value = Get(packet, member);
        // Arrays can't grow or shrink, so they are not changed in place but replaced as a whole
        // below.
        if (value is IList { Count: > 0 } list && value is not Array && luck.Next(3) > 0)
        {
            SpoilList(member.Name, list, depth);
            return;
        }
        // Structs are replaced, not entered: Get returns a boxed copy, and a change in it wouldn't
        // reach the packet.
        if (value != null && value is not (string or IEnumerable) && !value.GetType().IsValueType && depth < Deepest && luck.Next(4) > 0)
            Spoil(value, depth + 1);
        else
            Set(packet, member, Of(member.Name, TypeOf(member), depth + 1));
    }

    private void SpoilList(string name, IList list, int depth)
    {
        var place = luck.Next(list.Count);
        var element = list.GetType().IsGenericType ? list.GetType().GetGenericArguments()[0] : typeof(object);
        switch (luck.Next(5))
        {
            case 0:
                list.Add(list[place]);
                break;
            case 1:
                list.RemoveAt(place);
                break;
            // Null, texts and value types have nothing to go into, so they end in the default case
            // and are replaced.
            case 2 when list[place] is object inner && !inner.GetType().IsValueType && inner is not string:
                Spoil(inner, depth + 1);
                break;
            default:
                list[place] = Of(name, element, depth + 1);
                break;
        }
    }

    private static Type TypeOf(MemberInfo member) =>
        member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    private static object? Get(object owner, MemberInfo member) =>
        member is PropertyInfo property ? property.GetValue(owner) : ((FieldInfo)member).GetValue(owner);

    private static void Set(object owner, MemberInfo member, object? value)
    {
        if (member is PropertyInfo property)
            property.SetValue(owner, value);
        else
            ((FieldInfo)member).SetValue(owner, value);
    }

    /// <summary>
    /// The order of the checks matters. A string and a dictionary are also IEnumerable, and bool,
    /// float and double are also primitive, so each has to be caught before the wider check.
    /// </summary>
    public object? Of(string name, Type type, int depth)
    {
        if (Nullable.GetUnderlyingType(type) is Type inner)
            return luck.Next(4) == 0 ? null : Of(name, inner, depth);
        if (type.IsEnum)
            return luck.Next(6) == 0 ? Enum.ToObject(type, edges[luck.Next(edges.Length)])
                : Enum.GetValues(type).GetValue(luck.Next(Enum.GetValues(type).Length));
        if (type == typeof(string))
            return texts[luck.Next(texts.Length)];
        if (type == typeof(bool))
            return luck.Next(2) == 0;
        if (type == typeof(DateTime))
            return luck.Next(3) switch
            {
                0 => DateTime.MinValue,
                1 => DateTime.MaxValue,
                _ => new DateTime(2026, 3, 1).AddHours(luck.Next(2000)),
            };
        if (type == typeof(float) || type == typeof(double))
            return Convert.ChangeType(luck.Next(5) switch { 0 => double.NaN, 1 => -1, 2 => 1e30, _ => luck.NextDouble() * 100 }, type,
                null);
        if (type.IsPrimitive)
            return Cut(Number(name), type);
        // This stands after the simple types, so that they still get a value at any depth while
        // lists, maps and objects end here.
        if (depth > Deepest || luck.Next(8) == 0)
            return type.IsValueType ? Activator.CreateInstance(type) : null;
        if (typeof(IDictionary).IsAssignableFrom(type) && type.IsGenericType)
            return Map(name, type, depth);
        if (typeof(IEnumerable).IsAssignableFrom(type))
            return Many(name, type, depth);
        return Whole(type, depth);
    }

    /// <summary>As a careless cast would.</summary>
    private static object Cut(long value, Type type) => Type.GetTypeCode(type) switch
    {
        TypeCode.Int64 => value,
        TypeCode.UInt64 => unchecked((ulong)value),
        TypeCode.Int32 => unchecked((int)value),
        TypeCode.UInt32 => unchecked((uint)value),
        TypeCode.Int16 => unchecked((short)value),
        TypeCode.Byte => unchecked((byte)value),
        _ => Activator.CreateInstance(type)!,
    };

    private object? Map(string name, Type type, int depth)
    {
        var arguments = type.GetGenericArguments();
        var map = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(arguments))!;
        // Up to three entries are tried. A null key is skipped, since a dictionary would throw,
        // and a key drawn twice overwrites the first. Values of type long are mostly 1 to 5, as a
        // plausible amount would be.
        for (var i = luck.Next(4); i > 0; i--)
            if (Of(name, arguments[0], depth + 1) is object key)
                map[key] = arguments[1] == typeof(long) && luck.Next(3) > 0 ? (long)luck.Next(1, 6) : Of(name, arguments[1], depth + 1);
        return type.IsInstanceOfType(map) ? map : null;
    }

    private object? Many(string name, Type type, int depth)
    {
        if ((type.IsArray ? type.GetElementType() : type.IsGenericType ? type.GetGenericArguments()[0] : null) is not Type element)
            return null;
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(element))!;
        // One list in thirty gets 3000 entries, the others 0 to 4. About one entry in three
        // repeats the first, and for objects it is the very same instance.
        for (var i = luck.Next(30) == 0 ? 3000 : luck.Next(5); i > 0; i--)
            list.Add(list.Count > 0 && luck.Next(3) == 0 ? list[0] : Of(name, element, depth + 1));
        if (type.IsInstanceOfType(list))
            return list;
        // A collection such as HashSet is built from the list through its constructor; a type
        // without one that takes a sequence gives null.
        if (!type.IsArray)
            return type.GetConstructor([typeof(IEnumerable<>).MakeGenericType(element)])?.Invoke([list]);
        var array = Array.CreateInstance(element, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    private object? Whole(Type type, int depth)
    {
        // Interfaces count as abstract too. Reflection finds no parameterless constructor on an
        // ordinary struct, though it can be created, hence the exception for value types.
        if (type.IsAbstract || type.GetConstructor([]) == null && !type.IsValueType)
            return null;
        var whole = Activator.CreateInstance(type)!;
        // About one member in five is skipped and keeps what the constructor gave it.
        foreach (var member in Members(type))
            if (luck.Next(5) > 0)
                Set(whole, member, Of(member.Name, TypeOf(member), depth + 1));
        return whole;
    }
}
