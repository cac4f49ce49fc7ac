/*
 * Turns rows of named values into the bytes of a FlatBuffers table file. Build runs a RowWriter
 * for each row over one shared builder and key, collects the offsets of the finished rows and then
 * writes the root: the row itself for a record table, otherwise a table whose one field is the
 * vector of rows. The builder fills the file from its end to its start and can't nest, so texts,
 * vectors and inner rows are finished before the row that points to them is begun.
 */
using System.Collections;
using System.Globalization;
using Google.FlatBuffers;
using Zorv.Data;

namespace Zorv.Tables;

/// <summary>
/// Writes table files. A row is a set of values by field name; what it leaves out is zero, false, "" or an empty vector.
/// A value may be written as text, an enumeration's by its member's name.
/// </summary>
public static class TableFile
{
    /// <summary>As the archives hold it.</summary>
    public static byte[] Write(TableInfo table, IEnumerable<IReadOnlyDictionary<string, object?>> rows) =>
        TableEncryptionService.XOR(table.Root.Name, Build(table, rows));

    /// <summary>As the registry parses it: the values are enciphered, the file is not.</summary>
    public static byte[] Build(TableInfo table, IEnumerable<IReadOnlyDictionary<string, object?>> rows)
    {
        // Without a key the RowWriter stores the values plain.
        var key = table.IsKeyed ? TableEncryptionService.CreateKey(table.Name) : null;
        var builder = new FlatBufferBuilder(1 << 16);
        var offsets = new List<int>();
        foreach (var row in rows)
        {
            try
            {
                offsets.Add(new RowWriter(builder, key).Write(table.Fields, row));
            }
            catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException or ArgumentException)
            {
                // The failing row isn't in offsets yet, so the count plus one is its number from
                // 1: after two good rows the message says row 3.
                throw new FormatException($"{table.Name}, row {offsets.Count + 1}: {error.Message}", error);
            }
        }
        if (table.IsRecord && offsets.Count != 1)
            throw new FormatException($"{table.Name} is one record, not {offsets.Count}.");
        builder.Finish(table.IsRecord ? offsets[0] : List(builder, offsets));
        return builder.SizedByteArray();
    }

    private static int List(FlatBufferBuilder builder, List<int> rows)
    {
        builder.StartVector(4, rows.Count, 4);
        // The builder grows towards the front, so adding the last row first leaves the rows in the
        // order of the input.
        for (var i = rows.Count - 1; i >= 0; i--)
            builder.AddOffset(rows[i]);
        var list = builder.EndVector();
        builder.StartTable(1);
        builder.AddOffset(0, list.Value, 0);
        return builder.EndTable();
    }

    private readonly struct RowWriter(FlatBufferBuilder builder, byte[]? key)
    {
        public int Write(FieldInfo[] fields, IReadOnlyDictionary<string, object?> row)
        {
            // Counts the names in the row that are fields. With 3 names of which 2 are known, 2 <
            // 3 reports the third, so a misspelt name isn't dropped in silence.
            var known = 0;
            var values = new object?[fields.Length];
            foreach (var (i, field) in fields.Index())
            {
                if (row.TryGetValue(field.Name, out values[i]))
                    known++;
                // Texts and vectors must stand in the file before the row that refers to them.
                if (field.IsVector)
                    values[i] = values[i] is null or "" ? 0 : Vector(field, values[i]!);
                else if (field.Kind is FieldKind.String or FieldKind.Table)
                    values[i] = Reference(field, values[i]);
                else
                    values[i] = Value(field, values[i]);
            }
            if (known < row.Count)
                throw new ArgumentException($"there is no field {string.Join(", ", row.Keys.Except(fields.Select(field => field.Name)))}");
            builder.StartTable(fields.Length);
            // Widest first keeps the padding between fields small. Each value is offered at all
            // three widths and Add takes it at its own; a reader finds a field by its slot, not by
            // this order.
            foreach (var width in (int[])[8, 4, 1])
                for (var i = fields.Length - 1; i >= 0; i--)
                    Add(i, values[i]!, width, fields[i].IsVector || fields[i].Kind is FieldKind.String or FieldKind.Table);
            return builder.EndTable();
        }

        /// <summary>
        /// The boxed type and the width choose the case, and a pair without a case is passed over:
        /// an int is ignored at 8 and 1 and stored at 4. The builder leaves out what equals the
        /// default, which it compares with the stored, already enciphered form.
        /// </summary>
        private void Add(int index, object value, int width, bool isReference)
        {
            switch (value)
            {
                case long number when width == 8: builder.AddLong(index, number, 0); break;
                // Must come before the plain int: AddOffset stores the distance to the target,
                // AddInt the number itself.
                case int offset when width == 4 && isReference: builder.AddOffset(index, offset, 0); break;
                case int number when width == 4: builder.AddInt(index, number, 0); break;
                case uint number when width == 4: builder.AddUint(index, number, 0); break;
                case float number when width == 4: builder.AddFloat(index, number, 0); break;
                case bool flag when width == 1: builder.AddBool(index, flag, false); break;
                case sbyte number when width == 1: builder.AddSbyte(index, number, 0); break;
            }
        }

        /// <summary>
        /// 0 means nothing to refer to, and Add then leaves the field out. An inner row goes
        /// through the same Write with its own fields but the same builder and key.
        /// </summary>
        private int Reference(FieldInfo field, object? value) => field.Kind == FieldKind.String ? Text(value)
            : value == null ? 0
            : Write(field.Fields, (IReadOnlyDictionary<string, object?>)value);

        /// <summary>
        /// What isn't a text is made one in the invariant culture, so 1.5 gives "1.5" on every
        /// machine. Equal strings share one place in the file.
        /// </summary>
        private int Text(object? value)
        {
            var text = Convert.ToString(value, CultureInfo.InvariantCulture);
            return string.IsNullOrEmpty(text) ? 0
                : builder.CreateSharedString(key == null ? text : TableEncryptionService.Encrypt(text, key)).Value;
        }

        /// <summary>
        /// A lone value becomes a vector of one, and a string counts as one value, not as its
        /// characters. A single inner row must come inside a list, since a dictionary would itself
        /// be taken apart into its pairs. An empty list is stored as a vector of length 0.
        /// </summary>
        private int Vector(FieldInfo field, object value)
        {
            object?[] elements = value is IEnumerable many and not string ? [.. many] : [value];
            var isReference = field.Kind is FieldKind.String or FieldKind.Table;
            // Elements get their stored form first, because strings and inner rows can't be
            // created once StartVector has been called.
            for (var i = 0; i < elements.Length; i++)
            {
                if (elements[i] == null && field.Kind == FieldKind.Table)
                    throw new ArgumentException($"{field.Name} has an element without content");
                // A text can't be left out here: an empty one is stored.
                elements[i] = !isReference ? Value(field, elements[i])
                    : Reference(field, elements[i]) is var offset and not 0 ? offset
                    : builder.CreateSharedString("").Value;
            }
            var width = field.Kind switch { FieldKind.Long => 8, FieldKind.Bool or FieldKind.Byte => 1, _ => 4 };
            builder.StartVector(width, elements.Length, width);
            // Vector elements have no default, so zeros are stored too and the others keep their
            // places.
            for (var i = elements.Length - 1; i >= 0; i--)
            {
                switch (elements[i])
                {
                    case long number: builder.AddLong(number); break;
                    case int offset when isReference: builder.AddOffset(offset); break;
                    case int number: builder.AddInt(number); break;
                    case uint number: builder.AddUint(number); break;
                    case float number: builder.AddFloat(number); break;
                    case bool flag: builder.AddBool(flag); break;
                    case sbyte number: builder.AddSbyte(number); break;
                }
            }
            return builder.EndVector().Value;
        }

        /// <summary>The value in its stored form.</summary>
        private object Value(FieldInfo field, object? value)
        {
            // Convert turns null into 0 or false but refuses an empty text, so that is treated as
            // a missing value.
            if (value is "")
                value = null;
            var culture = CultureInfo.InvariantCulture;
            try
            {
                switch (field.Kind)
                {
                    case FieldKind.Long: return Keyed(Convert.ToInt64(value, culture));
                    case FieldKind.Int: return Keyed(Convert.ToInt32(value, culture));
                    // The casts keep the 32 bits, so the int cipher serves here too: 3000000000
                    // passes through as -1294967296.
                    case FieldKind.Uint: return (uint)Keyed((int)Convert.ToUInt32(value, culture));
                    // Enum.Parse takes digits as well as a member's name.
                    case FieldKind.Enum:
                        return Keyed(Convert.ToInt32(value is string name ? Enum.Parse(field.Enumeration!, name) : value, culture));
                    case FieldKind.Float:
                        return Convert.ToSingle(value, culture) is var number && key == null ? number
                            : TableEncryptionService.Encrypt(number, key!);
                    // Flags and bytes stay plain even in a keyed table, and TableView has no keyed
                    // reading for them.
                    case FieldKind.Bool: return Convert.ToBoolean(value, culture);
                    case FieldKind.Byte: return Convert.ToSByte(value, culture);
                    default: throw new ArgumentException($"{field.Kind} is no plain value");
                }
            }
            catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException or ArgumentException)
            {
                throw new FormatException($"{field.Name} can't be '{value}'", error);
            }
        }

        private long Keyed(long value) => key == null ? value : TableEncryptionService.Convert(value, key);

        private int Keyed(int value) => key == null ? value : TableEncryptionService.Convert(value, key);
    }
}
