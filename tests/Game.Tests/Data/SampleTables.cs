/*
 * Makes random rows from the field list of a table and later compares them with the rows read
 * back. A row is a dictionary from field name to value, with arrays for vectors and further
 * dictionaries for nested tables. The comparison walks the same dictionary and fetches each value
 * by reflection, so it works for any table without code of its own. The seed fixes the rows:
 * changing the order or number of draws changes all that follow.
 */
using System.Collections;

namespace Zorv.Game.Tests.Data;

/// <summary>Rows with a value of every sort in every field, and the walk that finds them again through the generated readers.</summary>
internal static class SampleTables
{
    /// <summary>
    /// Empty, multi-byte and long texts give strings of very different sizes. The \\n is a
    /// backslash and an n, not a line break.
    /// </summary>
    private static readonly string[] Texts = ["", "Ren", "두 번째 줄\\n", "長い名前のついた教室と、その前の廊下", new string('x', 700)];

    public static Dictionary<string, object?>[] Rows(TableInfo table, int count, int seed = 1)
    {
        var random = new MersenneTwister(seed);
        // A record table has a single row, whatever count is asked for.
        return [.. Enumerable.Range(0, table.IsRecord ? 1 : count).Select(_ => Row(table.Fields, random))];
    }

    /// <summary>
    /// Vectors get 0 to 3 elements, so empty ones occur too.
    /// </summary>
    private static Dictionary<string, object?> Row(FieldInfo[] fields, MersenneTwister random) =>
        fields.ToDictionary(field => field.Name, field => field.IsVector
            ? Enumerable.Range(0, random.Next(4)).Select(_ => Value(field, random)).ToArray()
            : Value(field, random));

    /// <summary>
    /// About a third of the longs and ints are 0, besides the chance zeros. Other longs join two
    /// draws, the first in the upper 32 bits with a random sign, so that both halves are used.
    /// </summary>
    private static object? Value(FieldInfo field, MersenneTwister random) => field.Kind switch
    {
        FieldKind.Long => random.Next(3) == 0 ? 0L : ((long)random.Next() << 32) * (random.Next(2) * 2 - 1) + random.Next(),
        FieldKind.Int => random.Next(3) == 0 ? 0 : random.Next() * (random.Next(2) * 2 - 1),
        FieldKind.Uint => random.genrand_int32(),
        FieldKind.Float => random.Next(-9000, 9000) / 100f,
        FieldKind.Bool => random.Next(2) == 1,
        FieldKind.Byte => (sbyte)random.Next(-128, 128),
        FieldKind.String => Texts[random.Next(Texts.Length)],
        FieldKind.Enum => Enum.GetValues(field.Enumeration!) is var members ? members.GetValue(random.Next(members.Length)) : null,
        _ => Row(field.Fields, random),
    };

    public static void AssertSame(IReadOnlyDictionary<string, object?> written, object row, string where)
    {
        foreach (var (name, value) in written)
        {
            // A single value is a property with the field's name. A vector has no such property,
            // so a missing one leads to ReadVector.
            var read = row.GetType().GetProperty(name) is System.Reflection.PropertyInfo property ? property.GetValue(row)
                : ReadVector(row, name);
            if (value is Array expected)
            {
                var actual = ((IEnumerable)read!).Cast<object?>().ToArray();
                // Lengths are compared first, so that a short vector fails with both counts and
                // not with an index error.
                Assert.True(expected.Length == actual.Length, $"{where}.{name}: {actual.Length} elements instead of {expected.Length}");
                for (var j = 0; j < actual.Length; j++)
                    AssertValue(expected.GetValue(j), actual[j], $"{where}.{name}[{j}]");
            }
            else
            {
                AssertValue(value, read, $"{where}.{name}");
            }
        }
    }

    private static void AssertValue(object? expected, object? actual, string where)
    {
        if (expected is IReadOnlyDictionary<string, object?> inner)
            AssertSame(inner, actual!, where);
        else if (expected is float number)
            Assert.True(Math.Abs(number - (float)actual!) < 0.0002f, $"{where}: {actual} instead of {expected}");
        else
            Assert.True(Equals(expected, actual), $"{where}: '{actual}' instead of '{expected}'");
    }

    /// <summary>
    /// A vector is read through a property ending in Length and a method with the field's name that
    /// takes an index.
    /// </summary>
    private static object ReadVector(object row, string name)
    {
        var length = (int)row.GetType().GetProperty(name + "Length")!.GetValue(row)!;
        var element = row.GetType().GetMethod(name, [typeof(int)])!;
        return Enumerable.Range(0, length).Select(j => element.Invoke(row, [j])).ToArray();
    }
}
