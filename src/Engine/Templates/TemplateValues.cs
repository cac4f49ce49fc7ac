/*
 * Turns the text of a template setting into a value of the type a field asks for. A static table
 * maps each type to a reader, and Register adds or replaces entries, so it has to run before text
 * of that type is parsed. Parse tries the table, then enums, then splits arrays and lists and
 * sends each item back through itself. Text that a reader rejects becomes a fault carrying the
 * line's place.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Texts of templates as values of fields. Other areas add what they know: styles, pictures, table rows.</summary>
public static class TemplateValues
{
    /// <summary>
    /// Keys are exact types, so a reader for a base class does not serve its subclasses. A bare
    /// word arrives as "" and therefore reads as true for a bool.
    /// </summary>
    private static readonly Dictionary<Type, Func<string, object?>> Readers = new()
    {
        [typeof(string)] = static text => text,
        [typeof(bool)] = static text => text is "" || bool.Parse(text),
        [typeof(int)] = static text => int.Parse(text, CultureInfo.InvariantCulture),
        [typeof(long)] = static text => long.Parse(text, CultureInfo.InvariantCulture),
        [typeof(float)] = static text => Number(text),
        [typeof(double)] = static text => double.Parse(text, CultureInfo.InvariantCulture),
        [typeof(Vector2)] = static text => Numbers(text, 2) is var n ? new Vector2(n[0], n[1]) : default,
        [typeof(Vector3)] = static text => Numbers(text, 3) is var n ? new Vector3(n[0], n[1], n[2]) : default,
        [typeof(Vector4)] = static text => Numbers(text, 4) is var n ? new Vector4(n[0], n[1], n[2], n[3]) : default,
        [typeof(Quaternion)] = static text => Numbers(text, 3) is var n ? Angles.FromEuler(new Vector3(n[0], n[1], n[2])) : default,
        // Points that straight lines join: "0,1;0.5,0".
        [typeof(Curve)] = static text =>
            Curve.Linear(Array.ConvertAll(text.Split(';'), static point => Numbers(point, 2) is var n ? (n[0], n[1]) : default)),
        [typeof(ParticleActivations)] = ParticleActivations.Parse,
        [typeof(Material)] = static text => new Material(text),
        [typeof(Color)] = static text => Color.TryParse(text, out var color) ? color : throw new FormatException(),
    };

    /// <summary>How a template's text becomes a value of that type. An exception means that the text is wrong.</summary>
    public static void Register<T>(Func<string, T> read) => Readers[typeof(T)] = text => read(text);

    /// <summary>
    /// Follows the same branches as Parse without reading text; a List of int? passes through int?
    /// to int.
    /// </summary>
    public static bool CanParse(Type type) =>
        Readers.ContainsKey(type) || type.IsEnum || Nullable.GetUnderlyingType(type) is Type inner && CanParse(inner)
        || ElementOf(type) is Type element && CanParse(element);

    public static object? Parse(string text, Type type, TemplateLine line)
    {
        if (Nullable.GetUnderlyingType(type) is Type inner)
            type = inner;
        // The table comes first, so a reader registered for an enum or a list type replaces the
        // general handling and gets the whole text.
        if (!Readers.TryGetValue(type, out var reader) && !type.IsEnum)
            return ElementOf(type) is Type element && CanParse(element)
                ? ParseMany(text, type, element, line)
                : throw line.Fault($"a {type.Name} can't be written in a template.");
        try
        {
            // Enum.Parse joins flags at commas, so "A|B" is handed over as "A,B".
            return reader != null ? reader(text) : Enum.Parse(type, text.Replace('|', ','), ignoreCase: true);
        }
        catch (Exception error) when (error is FormatException or ArgumentException or OverflowException)
        {
            // A leading space marks a message meant for the reader of the template: "1,2" as a
            // Vector3 ends in "(it needs 3 numbers)". Other messages are dropped.
            throw line.Fault(type.IsEnum
                ? $"\"{text}\" is none of {string.Join(", ", Enum.GetNames(type))}."
                : $"\"{text}\" is no {type.Name}{(error is FormatException { Message: var why } && why.StartsWith(' ') ? why : "")}.");
        }
    }

    internal static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;

    internal static object Collect(Type type, Type element, IList values)
    {
        var array = Array.CreateInstance(element, values.Count);
        for (var i = 0; i < values.Count; i++)
            array.SetValue(values[i], i);
        // The variable is typed Array, not object[], so it travels as one constructor argument,
        // which the list copies from.
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }

    /// <summary>
    /// Items stand between commas, or between semicolons where an item has commas of its own; curves, which have both, between bars.
    /// </summary>
    private static object ParseMany(string text, Type type, Type element, TemplateLine line)
    {
        var isCompound = element == typeof(Vector2) || element == typeof(Vector3) || element == typeof(Vector4)
            || element == typeof(Quaternion);
        // "1,2;3,4" gives two Vector2, while "a,b" gives two strings. Empty items vanish, so ""
        // makes an empty collection.
        var items = text.Split(element == typeof(Curve) ? '|' : isCompound || text.Contains(';') ? ';' : ',',
            StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        return Collect(type, element, Array.ConvertAll(items, item => Parse(item, element, line)));
    }

    /// <summary>
    /// Thousands separators are left out of the style, so "1,5" fails instead of reading as 15.
    /// </summary>
    private static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>One number alone fills all of them.</summary>
    private static float[] Numbers(string text, int count)
    {
        // "640x360" splits at the x, but only when the text has no comma.
        var numbers = Array.ConvertAll(text.Split(text.Contains('x') && !text.Contains(',') ? 'x' : ','), Number);
        return numbers.Length == count ? numbers
            : numbers.Length == 1 ? [.. Enumerable.Repeat(numbers[0], count)]
            : throw new FormatException($" (it needs {count} numbers)");
    }
}
