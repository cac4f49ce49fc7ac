/*
 * Writes objects as CSV text and builds objects from such text, by reflection over their public
 * instance properties. The Serialize overloads choose columns, header and separator and meet in
 * Write, which forms one line per record and lets CreateSerializableString quote the fields.
 * Deserialize goes through DeserializeInternal, which matches header names to properties and
 * converts fields with Read. Writer and reader have to agree on the separator, the text for null
 * and the comment sign '#'.
 */
using System.Collections.ObjectModel;
using System.ComponentModel;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using CsvHelper;

namespace Zorv.Core;

/// <summary>Keeps a property out of CSV.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class CsvIgnoreAttribute : Attribute;

public sealed class CSVSerializerSetting
{
    /// <summary>
    /// One shared instance with setters: a change made to it is seen wherever Default is used.
    /// </summary>
    public static CSVSerializerSetting Default { get; } = new();

    public bool SerializeHeader { get; set; } = true;
    public bool ToLowerHeader { get; set; }
    public string Delimeter { get; set; } = ",";
    public string NullValueReplacement { get; set; } = "";
}

/// <summary>Records to CSV and back; the columns are the public properties.</summary>
public static class CsvConvert
{
    /// <summary>An empty line would be skipped on reading, and with it the record of a class with one column.</summary>
    private const string EmptyRecord = "\"\"";

    /// <summary>
    /// The brackets make a sequence of one, which leads to the sequence overload and not back into
    /// this one.
    /// </summary>
    public static string Serialize<T>(T data) => Serialize([data], "");

    public static string Serialize<T>(T data, string nullReplacement) => Serialize([data], nullReplacement);

    // A list is meant as its records, though the single form fits it more closely.
    [OverloadResolutionPriority(1)]
    public static string Serialize<T>(IEnumerable<T> data) => Serialize(data, "");

    [OverloadResolutionPriority(1)]
    public static string Serialize<T>(IEnumerable<T> data, string nullReplacement) => Serialize(data, nullReplacement, ',', false);

    /// <summary>`ignoreDefaultValue` leaves numbers and texts empty that equal the default declared for them.</summary>
    public static string Serialize<T>(IEnumerable<T> data, string nullStringReplace, char delimeter, bool ignoreDefaultValue)
    {
        ArgumentNullException.ThrowIfNull(data);
        // Columns come from T, not from the records' own types: a property that only a subclass
        // has is not written.
        var columns = Columns(typeof(T));
        return Write(columns, data.Cast<object>(), columns.Select(c => c.Name), nullStringReplace, delimeter.ToString(),
            ignoreDefaultValue);
    }

    public static string Serialize(IEnumerable<object> objects, Type type, string nullStringReplace, string delimeter)
    {
        // The header is put in lower case here, while Deserialize matches names by exact case: a
        // property Name, written as name, is not found by it.
        var columns = Columns(type);
        return Write(columns, objects, columns.Select(c => c.Name.ToLowerInvariant()), nullStringReplace, delimeter, false);
    }

    public static string SerializeWithoutHeader(IEnumerable<object> objects, Type type, string nullStringReplace, string delimeter) =>
        Write(Columns(type), objects, null, nullStringReplace, delimeter, false);

    /// <summary>One line without quotes: the separator inside a value gives way to the replacement.</summary>
    public static string SerializeData<T>(T data, char separator, string replacement) => string.Join(separator, Columns(typeof(T))
        .Select(column => column.GetValue(data)?.ToString()?.Replace(separator.ToString(), replacement))).Trim();

    public static string CreateSerializableString(object? rawValue, string replacement, char delimeter) =>
        CreateSerializableString(rawValue, replacement, delimeter.ToString());

    /// <summary>Quotes what would not read back otherwise. A value that stands in quotes already keeps just one pair.</summary>
    public static string CreateSerializableString(object? rawValue, string replacement, string delimeter)
    {
        // The invariant culture keeps 1.5 from becoming 1,5 on some machines, which would add a
        // separator inside the value.
        var text = (rawValue is IFormattable value ? value.ToString(null, CultureInfo.InvariantCulture) : rawValue?.ToString())
            ?? replacement;
        // These are the cases that reading would alter: a leading '#' could begin a comment, outer
        // spaces are trimmed, and quotes or line breaks affect how the text is split.
        var fragile = text.Length > 0
            && (text[0] == '#' || char.IsWhiteSpace(text[0]) || char.IsWhiteSpace(text[^1]) || text.AsSpan().ContainsAny('"', '\n', '\r'));
        if (!fragile && !text.Contains(delimeter, StringComparison.Ordinal))
            return text;
        // The outer pair comes off before the inner quotes are doubled, or it would be doubled
        // too. The text say "hi" becomes "say ""hi""".
        if (text.Length >= 2 && text[0] == '"' && text[^1] == '"')
            text = text[1..^1];
        return $"\"{text.Replace("\"", "\"\"")}\"";
    }

    private static string Write(PropertyInfo[] columns, IEnumerable<object> records, IEnumerable<string>? header, string nullText,
        string delimeter, bool omitDefaults)
    {
        var lines = records.Select(record => string.Join(delimeter, columns.Select(column =>
        {
            var value = column.GetValue(record);
            // An omitted default is written as an empty field, not as the null text. Reading skips
            // empty fields, so the value returns only if the constructor of the record sets that
            // same default.
            return omitDefaults && IsDeclaredDefault(column, value) ? "" : CreateSerializableString(value, nullText, delimeter);
        }))).Select(line => line.Length > 0 ? line : EmptyRecord);
        // Lines are separated, not ended, by a line feed, so the text has none at its end. A null
        // header leaves out the header line.
        return string.Join('\n', header == null ? lines : lines.Prepend(string.Join(delimeter, header)));
    }

    private static bool IsDeclaredDefault(PropertyInfo column, object? value)
    {
        var type = column.PropertyType;
        // The declared default is converted to the property's type before comparing, because boxed
        // values of different types are never equal: a declared int 1 would not match a long 1.
        return (type == typeof(int) || type == typeof(long) || type == typeof(float) || type == typeof(string))
            && column.GetCustomAttribute<DefaultValueAttribute>() is DefaultValueAttribute declared
            && Equals(Convert.ChangeType(declared.Value, type, CultureInfo.InvariantCulture), value);
    }

    public static List<T> Deserialize<T>(string text) => DeserializeInternal<T>(text, "", ',');

    /// <summary>
    /// Pass the null text and delimiter used for writing. With another null text, the placeholder
    /// would be taken for a real value.
    /// </summary>
    public static List<T> Deserialize<T>(string text, string nullStringReplace, char delimiter) =>
        DeserializeInternal<T>(text, nullStringReplace, delimiter);

    public static List<T> DeserializeInternal<T>(string text, string nullStringReplace, char delimiter)
    {
        var columns = new PropertyInfoCollection();
        foreach (var column in Columns(typeof(T)))
            columns.Add(column);
        // A record with too few or too many fields and malformed quoting are set to throw, so that
        // values don't slip into the wrong column.
        using var reader = CsvReader.FromText(text, new CsvReaderOptions
        {
            Separator = delimiter,
            CommentPrefix = '#',
            TrimWhitespace = true,
            SkipEmptyLines = true,
            FieldCountMismatch = CsvFieldCountHandling.Throw,
            MalformedData = CsvMalformedDataHandling.Throw,
        });
        var records = new List<T>();
        var header = reader.Headers;
        while (reader.Read())
        {
            // Held as object so that a struct is boxed once and SetValue changes that box. With a
            // variable of type T, each call would set a temporary copy and the values would be
            // lost.
            object record = Activator.CreateInstance<T>()!;
            for (var i = 0; i < header.Count; i++)
            {
                var field = reader.GetString(i);
                // Empty fields and the null text, in any case, leave the property as the
                // constructor set it. Header names without a matching property are passed over,
                // and the order of columns is free.
                if (field.Length > 0 && !field.Equals(nullStringReplace, StringComparison.OrdinalIgnoreCase)
                    && columns.TryGetValue(header[i], out var column))
                    column.SetValue(record, Read(field, column.PropertyType));
            }
            records.Add((T)record);
        }
        return records;
    }

    /// <summary>A record is no text: always an error.</summary>
    public static List<T> DeserializeData<T>(T data) => throw new NotSupportedException("Records are read from text, with Deserialize.");

    private static object? Read(string field, Type type)
    {
        if (type == typeof(string))
            return field;
        if (type == typeof(int))
            return (int)ReadWhole(field);
        if (type == typeof(long))
            return ReadWhole(field);
        // Other types, such as enums, bool and double, go through their type converter, with the
        // invariant culture as in writing.
        return type == typeof(float) ? float.Parse(field, CultureInfo.InvariantCulture)
            : TypeDescriptor.GetConverter(type).ConvertFromInvariantString(field);
    }

    /// <summary>
    /// The sign is taken off here and only the rest is converted: "-12" becomes the negative of 12.
    /// A lone "-" is handed on unchanged.
    /// </summary>
    private static long ReadWhole(string field) => field.Length > 1 && field[0] == '-'
        ? -ConvertService.FastConvertToInt64(field[1..])
        : ConvertService.FastConvertToInt64(field);

    /// <summary>
    /// Indexers are left out because reading them needs arguments. Inherited public properties are
    /// included. Header and values are built from the same array, which keeps them in line.
    /// </summary>
    private static PropertyInfo[] Columns(Type type) => [.. type.GetProperties(BindingFlags.Public | BindingFlags.Instance)
        .Where(property => property.GetIndexParameters().Length == 0 && !property.IsDefined(typeof(CsvIgnoreAttribute)))];

    /// <summary>Columns by name.</summary>
    public sealed class PropertyInfoCollection() : KeyedCollection<string, PropertyInfo>(StringComparer.Ordinal)
    {
        protected override string GetKeyForItem(PropertyInfo item) => item.Name;
    }
}
