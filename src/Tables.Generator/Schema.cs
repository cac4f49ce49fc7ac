/*
 * Turns the text of a schema into tables and enumerations, line by line. Read matches a
 * declaration, runs on to its closing brace, and gives the lines between to Fields for a table or
 * keeps them as text for an enum. What it finds is added to the caller's lists, so that several
 * texts can fill the same ones.
 */
using System.Text.RegularExpressions;

namespace Zorv.Tables.Generator;

internal sealed class Field
{
    public string Name = "";
    public string Type = "";
    public bool IsVector;
    public string Comment = "";
    public int Slot;
    /// <summary>
    /// Slots run 4, 6, 8 where indices run 0, 1, 2. Readers are written with the slot, builders
    /// with the index.
    /// </summary>
    public int Index => (Slot - 4) / 2;
}

internal sealed class Table
{
    public string Name = "";
    public Dictionary<string, string> Attributes = [];
    public List<Field> Fields = [];

    public bool IsPlain => Attributes.ContainsKey("plain");
    public bool IsGlobal => Attributes.ContainsKey("global");
    public bool IsFileRoot => Attributes.ContainsKey("root");
    /// <summary>
    /// A plain table is a row only by its name, a keyed one in any case.
    /// </summary>
    public bool IsRow => !IsPlain || Name.EndsWith("Excel");
    public string TableName => Name.Replace("Excel", "");
}

internal sealed class Enumeration
{
    public string Name = "";
    public bool IsFlags;
    public string Members = "";
}

internal sealed class SchemaError(string path, int line, string text) : Exception(text)
{
    public readonly string Path = path;
    public readonly int Line = line;
}

/// <summary>
/// The schema language is that of FlatBuffers; see Schemas/Attributes.fbs for what our tables add to it.
/// Anything not understood is an error: a field that is skipped would shift all that follow.
/// </summary>
internal static class Schema
{
    /// <summary>
    /// The opening brace has to end the same line. An enum's underlying type is accepted but not
    /// kept.
    /// </summary>
    private static readonly Regex Declaration = new(@"^(table|enum)\s+(\w+)\s*(?::\s*\w+\s*)?(?:\((.*?)\))?\s*\{$");
    /// <summary>
    /// "Ids:[long]; // all" gives the name Ids, a vector, the type long and the comment "all". A
    /// default value or attributes after the type don't match, and so are an error.
    /// </summary>
    private static readonly Regex Member = new(@"^(\w+):\s*(\[)?(\w+)\]?;\s*(?://\s*(.*))?$");
    /// <summary>
    /// An attribute without a value is kept with an empty one; for most of them only their presence
    /// is asked.
    /// </summary>
    private static readonly Regex Attribute = new(@"(\w+)(?::\s*""([^""]*)"")?");

    public static void Read(string path, string text, List<Table> tables, List<Enumeration> enumerations)
    {
        var lines = text.Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            var line = lines[i].Trim();
            if (line.Length == 0 || line.StartsWith("//") || line.StartsWith("attribute "))
                continue;
            var declaration = Declaration.Match(line);
            if (!declaration.Success)
                throw new SchemaError(path, i, $"a table or an enum is expected, not '{line}'");
            var name = declaration.Groups[2].Value;
            var attributes = new Dictionary<string, string>();
            foreach (Match attribute in Attribute.Matches(declaration.Groups[3].Value))
                attributes[attribute.Groups[1].Value] = attribute.Groups[2].Value;
            var start = i + 1;
            // Only a brace at the very start of a line closes the body. The loop stops on it, and
            // the outer loop then steps past it.
            while (++i < lines.Length && lines[i].TrimEnd() != "}")
            {
            }
            if (i == lines.Length)
                throw new SchemaError(path, start, $"{name} has no end");
            if (declaration.Groups[1].Value == "enum")
            {
                enumerations.Add(new Enumeration
                {
                    Name = name,
                    IsFlags = attributes.ContainsKey("flags"),
                    Members = string.Join("\n", lines, start, i - start).Trim()
                });
                continue;
            }
            // A table A with copies "B C" is added three times, as A, B and C. Each has its own
            // list of fields, but they share one dictionary of attributes.
            var names = attributes.TryGetValue("copies", out var copies) ? copies.Split(' ') : [];
            foreach (var tableName in names.Prepend(name))
                tables.Add(new Table { Name = tableName, Attributes = attributes, Fields = Fields(path, lines, start, i) });
        }
    }

    private static List<Field> Fields(string path, string[] lines, int start, int end)
    {
        var fields = new List<Field>();
        for (var i = start; i < end; i++)
        {
            var line = lines[i].Trim();
            if (line.Length == 0 || line.StartsWith("//"))
                continue;
            var member = Member.Match(line);
            if (!member.Success)
                throw new SchemaError(path, i, $"'{line}' is no field");
            // The slot comes from the fields read so far: the first gets 4, the second 6. Blank
            // lines and comments take none, but moving a field changes where its data is looked
            // for.
            fields.Add(new Field
            {
                Name = member.Groups[1].Value,
                IsVector = member.Groups[2].Success,
                Type = member.Groups[3].Value,
                Comment = member.Groups[4].Value,
                Slot = 4 + 2 * fields.Count,
            });
        }
        return fields;
    }
}
