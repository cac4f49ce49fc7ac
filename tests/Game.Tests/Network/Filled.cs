/*
 * Builds an object of any given type by reflection and fills it all the way down, so that a member
 * lost on a journey through JSON would show. Value picks a way by type: simple values come from a
 * running counter, while Array, Collection, Keyed and Object build the rest and call Value again
 * one level deeper. The depth limit ends this for types that contain themselves. Members decides
 * which members take part, and is open to callers who want to compare the same ones.
 */
using System.Collections;
using System.Reflection;
using Newtonsoft.Json;
using FieldInfo = System.Reflection.FieldInfo;

namespace Zorv.Game.Tests.Network;

/// <summary>Objects in which every settable member holds a value of its own that is not its default.</summary>
internal sealed class Filled
{
    private const int Depth = 5;

    /// <summary>
    /// Goes up with every call of Value, which makes neighbouring texts, times and numbers differ.
    /// </summary>
    private long next = 10;

    /// <summary>
    /// Each call starts a new counter, so the same type is filled with the same values every time.
    /// </summary>
    public static object Of(Type type) => new Filled().Value(type, 0)!;

    /// <summary>The members that travel: public, settable, and not kept out of JSON.</summary>
    public static IEnumerable<MemberInfo> Members(Type type) => type
        .GetMembers(BindingFlags.Public | BindingFlags.Instance)
        .Where(member => member is FieldInfo { IsInitOnly: false } or PropertyInfo { SetMethod.IsPublic: true, GetMethod: not null }
            && !IsIndexer(member))
        .Where(member => Attribute.GetCustomAttribute(member, typeof(JsonIgnoreAttribute), true) == null);

    /// <summary>
    /// An indexer can't be read or set without an index, so it is no member to fill.
    /// </summary>
    private static bool IsIndexer(MemberInfo member) => member is PropertyInfo property && property.GetIndexParameters().Length > 0;

    /// <summary>
    /// The order of the checks matters: nullable types are unwrapped first, and enums, strings and
    /// numbers are settled before the depth limit, so that even the deepest object gets its simple
    /// members.
    /// </summary>
    private object? Value(Type type, int depth)
    {
        next++;
        if (Nullable.GetUnderlyingType(type) is Type inner)
            return Value(inner, depth);
        // The last is the one with the highest unsigned value, which is not the default unless the
        // enum has nothing but zero.
        if (type.IsEnum)
            return Enum.GetValues(type).Cast<object>().Last();
        if (type == typeof(string))
            return $"text {next}";
        if (type == typeof(bool))
            return true;
        if (type == typeof(DateTime))
            return new DateTime(2024, 3, 11, 4, 0, 0).AddSeconds(next);
        if (type == typeof(TimeSpan))
            return TimeSpan.FromSeconds(next);
        if (type == typeof(BasisPoint))
            return new BasisPoint(next);
        // The remainder keeps the number between 2 and 101, which fits even a signed byte and is
        // neither 0 nor 1. A counter at 250 gives 52, so numbers repeat after a hundred steps.
        if (type.IsPrimitive)
            return Convert.ChangeType(next % 100 + 2, type);
        // What lies too deep keeps the value that its owner's constructor gave it.
        if (depth > Depth && !type.IsValueType)
            return null;
        // At the limit the elements would already lie too deep, so the whole array is left out
        // instead of holding nulls.
        if (type.IsArray)
            return depth == Depth ? null : Array(type.GetElementType()!, depth);
        // The wrapper adds no level: its content is made at the same depth.
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(TypedJsonWrapper<>))
            return Activator.CreateInstance(type, Value(type.GetGenericArguments()[0], depth));
        // Meant for list classes that aren't generic themselves. Arrays are lists of this kind
        // too, so they must have been dealt with above.
        if (typeof(IList).IsAssignableFrom(type) && !type.IsGenericType)
            return Keyed(type, depth);
        if (type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type))
            return depth == Depth ? null : Collection(type, depth);
        return Object(type, depth);
    }

    private Array Array(Type element, int depth)
    {
        // The full name is needed because the method Array hides the type here.
        var array = System.Array.CreateInstance(element, 2);
        for (var i = 0; i < array.Length; i++)
            array.SetValue(Value(element, depth + 1), i);
        return array;
    }

    private object Collection(Type type, int depth)
    {
        var arguments = type.GetGenericArguments();
        // Two type arguments are taken to mean a map. It is always a Dictionary with one entry, so
        // the member's type has to accept one.
        if (arguments.Length == 2)
        {
            var map = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(arguments))!;
            map.Add(Value(arguments[0], depth + 1)!, Value(arguments[1], depth + 1));
            return map;
        }
        var items = Array(arguments[0], depth);
        // An interface is served by a List, so it must be one that List implements. Any other type
        // needs a constructor that takes the items.
        var concrete = type.IsInterface ? typeof(List<>).MakeGenericType(arguments) : type;
        return Activator.CreateInstance(concrete, items)!;
    }

    private object Keyed(Type type, int depth)
    {
        var items = (IList)Activator.CreateInstance(type)!;
        // The class doesn't name its element type in its own arguments, so it is read from the
        // IList<> that it implements.
        var element = type.GetInterfaces().First(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(IList<>))
            .GetGenericArguments()[0];
        // Below the limit the item is null, and the list stays empty.
        if (Value(element, depth + 1) is object item)
            items.Add(item);
        return items;
    }

    private object? Object(Type type, int depth)
    {
        // An abstract type is replaced by the first concrete one by name in its own assembly,
        // which keeps the choice the same from run to run. If there is none, First throws.
        if (type.IsAbstract)
            type = type.Assembly.GetTypes().Where(candidate => candidate is { IsAbstract: false } && type.IsAssignableFrom(candidate))
                .OrderBy(candidate => candidate.Name).First();
        var filled = Create(type, depth);
        foreach (var member in Members(type))
            if (member is PropertyInfo property && Value(property.PropertyType, depth + 1) is object value)
                property.SetValue(filled, value);
            else if (member is FieldInfo field)
                field.SetValue(filled, Value(field.FieldType, depth + 1));
        // Its kind tells the reader its class.
        if (filled is TBGEncounterDB encounter)
            encounter.ObjectType = (int)(encounter switch
            {
                TBGRandomEncounterDB => TBGObjectType.Random,
                TBGFacilityEncounterDB => TBGObjectType.Facility,
                TBGTreasureBoxEncounterDB => TBGObjectType.TreasureBox,
                _ => TBGObjectType.EnemyBoss,
            });
        return filled;
    }

    private object Create(Type type, int depth)
    {
        // The constructor marked for JSON goes first, as it is the one the reader would use. Next
        // comes one without parameters, even a hidden one, and last the public one with the
        // fewest. Arguments are filled one level deeper, so a type that needs itself still comes
        // to an end.
        if (type.GetConstructors(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance)
            .FirstOrDefault(candidate => candidate.IsDefined(typeof(JsonConstructorAttribute))) is ConstructorInfo reading)
            return reading.Invoke([.. reading.GetParameters().Select(parameter => Value(parameter.ParameterType, depth + 1))]);
        if (type.IsValueType || type.GetConstructor(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance, []) != null)
            return Activator.CreateInstance(type, nonPublic: true)!;
        var constructor = type.GetConstructors().MinBy(candidate => candidate.GetParameters().Length)
            ?? throw new InvalidOperationException($"{type.Name} can't be made.");
        return constructor.Invoke([.. constructor.GetParameters().Select(parameter => Value(parameter.ParameterType, depth + 1))]);
    }
}
