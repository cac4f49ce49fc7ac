using System.Collections.Generic;
using System.Linq;
using System.Text.RegularExpressions;

namespace Zorv.Tables.Generator;

internal sealed class Field
{
    public string Name = "";
    public string Type = "";
    public bool IsVector;
    public string Comment = "";
    public int Slot;
    public int Index => (Slot - 4) / 2;
}

internal sealed class Table
{
    public string Name = "";
    public Dictionary<string, string> Attributes = [];
    public List<Field> Fields = [];

    public bool IsPlain => Attributes.ContainsKey("plain");
    public bool IsFileRoot => Attributes.ContainsKey("root");
    public bool IsRow => !IsPlain || Name.EndsWith("Excel");
    public string TableName => Name.Replace("Excel", "");
}

internal sealed class Enumeration
{
    public string Name = "";
    public bool IsFlags;
    public string Members = "";
}

/// The schema language is that of FlatBuffers; see Schemas/Attributes.fbs for what our tables add to it.
internal static class Schema
{
    private static readonly Regex Declaration = new(@"^(table|enum)\s+(\w+)\s*(?::\s*\w+\s*)?(?:\((.*?)\))?\s*\{(.*?)^\}", RegexOptions.Multiline | RegexOptions.Singleline);
    private static readonly Regex Member = new(@"^\s*(\w+):\s*(\[)?(\w+)\]?;\s*(?://\s*(.*))?$");
    private static readonly Regex Attribute = new(@"(\w+)(?::\s*""([^""]*)"")?");

    public static void Read(string text, List<Table> tables, List<Enumeration> enumerations)
    {
        foreach (Match declaration in Declaration.Matches(text))
        {
            var name = declaration.Groups[2].Value;
            var attributes = new Dictionary<string, string>();
            foreach (Match attribute in Attribute.Matches(declaration.Groups[3].Value))
                attributes[attribute.Groups[1].Value] = attribute.Groups[2].Value;
            var body = declaration.Groups[4].Value;
            if (declaration.Groups[1].Value == "enum")
            {
                enumerations.Add(new Enumeration { Name = name, IsFlags = attributes.ContainsKey("flags"), Members = body.Trim() });
                continue;
            }
            var names = attributes.TryGetValue("copies", out var copies) ? copies.Split(' ') : [];
            foreach (var tableName in names.Prepend(name))
                tables.Add(new Table { Name = tableName, Attributes = attributes, Fields = Fields(body) });
        }
    }

    private static List<Field> Fields(string body)
    {
        var fields = new List<Field>();
        foreach (var line in body.Split('\n'))
        {
            var member = Member.Match(line.TrimEnd('\r'));
            if (member.Success)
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
