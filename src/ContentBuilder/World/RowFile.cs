using System.Globalization;
using System.Text.RegularExpressions;
using Zorv.Core;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>One row of a design table and the line that tells it.</summary>
public sealed class Row(TableInfo table, string file, int line) : Dictionary<string, object?>
{
    public TableInfo Table => table;
    public string Place => $"{file}:{line}";

    public Row With(string field, string value)
    {
        var copy = new Row(table, file, line);
        foreach (var (name, other) in this)
            copy[name] = name == field ? value : other;
        return copy;
    }
}

/// <summary>A fault in a description, with its file and line.</summary>
public sealed class DescriptionException(string place, string message) : FormatException($"{place}: {message}");

/// <summary>
/// Descriptions of table rows. A section in brackets names a table; below it stand the fields of one row, one a line
/// ("Level = 3"), or many rows as a grid with a head ("| Id | Level |"). "[Character usual]" gives the values of every row
/// of that table that does not say otherwise, "[Character usual here]" those of this file, "[Character]" begins a new row. Lists are parted
/// by ";"; one that belongs to an element is written "\;", and "Team_{10..99}" stands for ninety.
/// "{name}" is the file's name, "{Id}" the row's own field, "{= Level * 2 }" is worked out. A number "1..60" makes a row for each,
/// "2..60/3" for every third, "students" one for each student; "SSR students but 10001 10002 + 14000" takes those of a rarity, leaves some
/// out, and adds to their ids.
/// A date may be "2026-01-05 04:00:00 + 14 days". A text in a number's place stands for its hash, as the game looks texts up.
/// Sections that name no table belong to others and are left alone when they begin with a small letter.
/// </summary>
public static partial class RowFile
{
    [GeneratedRegex(@"\{([A-Za-z]\w*)\}")]
    private static partial Regex Reference();

    /// <summary>An element that stands for several: "Team_{10..99}".</summary>
    [GeneratedRegex(@"([^;{}\s]*)\{(\d+)\.\.(\d+)\}")]
    private static partial Regex Series();

    [GeneratedRegex(@"\{=([^}]+)\}")]
    private static partial Regex Formula();

    [GeneratedRegex(@"^(\d+)\.\.(\d+)(?:/(\d+))?$")]
    private static partial Regex Range();

    [GeneratedRegex(@"^(?:(SSR|SR|R) )?students(?: but ([\d ]*\d))?(?: ([+-]) (\d+))?$")]
    private static partial Regex Everybody();

    [GeneratedRegex(@"(?<!\\);")]
    private static partial Regex Element();

    [GeneratedRegex(@"^(\d+-\d+-\d+ [\d:]+) \+ (\d+) days$")]
    private static partial Regex LaterDate();

    public static List<Row> Read(IEnumerable<string> files)
    {
        files = [.. files];
        var rows = new List<Row>();
        var usual = new Dictionary<string, Row>();
        foreach (var file in files)
        {
            Read(file, rows, usual);
            var shown = Path.GetRelativePath(Path.GetDirectoryName(Sources.Content)!, file);
            StoryFile.Read(file, shown, rows);
            ChatFile.Read(file, shown, rows);
        }
        var characters = rows.Where(row => row.Table.Name == "Character").DistinctBy(FileOf).ToDictionary(FileOf);
        foreach (var skill in SkillFile.Read(files))
            if (characters.TryGetValue(skill.Owner, out var character))
                rows.AddRange(skill.Rows(character));
        // A player's vehicles are playable as well.
        var students = rows.Where(static row => row.Table.Name == "Character" && row.GetValueOrDefault("IsPlayableCharacter") is "True"
                && row.GetValueOrDefault("TacticEntityType") is "Student")
            .Select(static row => (Id: (string)row["Id"]!, Rarity: row.GetValueOrDefault("Rarity") as string))
            .OrderBy(static student => student.Id, StringComparer.Ordinal).ToList();
        rows = [.. rows.SelectMany(row => Each(row, students))];
        foreach (var row in rows)
        {
            foreach (var key in new[] { KeyHere(row.Table, row.Place.Split(':')[0]), row.Table.Name })
                if (usual.TryGetValue(key, out var values))
                    foreach (var (field, value) in values)
                        row.TryAdd(field, (value as string)?.Replace("{name}", FileOf(row)) ?? value);
            Settle(row);
        }
        FindDoubleTexts(rows);
        return rows;
    }

    /// <summary>The game would show the later one without a word. It looks most texts up in one place, whatever table they stand in.</summary>
    private static void FindDoubleTexts(List<Row> rows)
    {
        var known = new Dictionary<(string, object), Row>();
        foreach (var row in rows.Where(static row => row.Table.Name.StartsWith("Localize", StringComparison.Ordinal) && row.ContainsKey("Key")))
        {
            var place = row.Table.Name is "LocalizeEtc" or "LocalizeSkill" or "LocalizeCodeInBuild" ? row.Table.Name : "";
            if (!known.TryAdd((place, row["Key"]!), row))
                throw new DescriptionException(row.Place,
                    $"this text of [{row.Table.Name}] has the key of another one, at {known[(place, row["Key"]!)].Place}");
        }
    }

    /// <summary>Of the usual values that hold in one file alone, and go before those of all.</summary>
    private static string KeyHere(TableInfo table, string file) => $"{table.Name} in {file}";

    private static string FileOf(Row row) => Path.GetFileNameWithoutExtension(row.Place.Split(':')[0]);

    private static void Read(string file, List<Row> rows, Dictionary<string, Row> usual)
    {
        var shown = Path.GetRelativePath(Path.GetDirectoryName(Sources.Content)!, file);
        var name = Path.GetFileNameWithoutExtension(file);
        TableInfo? table = null;
        Row? row = null;
        string[]? head = null;
        var number = 0;
        foreach (var raw in File.ReadLines(file))
        {
            number++;
            var line = raw.Trim();
            if (line.Length == 0 || line[0] == '#')
                continue;
            var place = $"{shown}:{number}";
            if (line[0] == '[' && line[^1] == ']')
            {
                var words = line[1..^1].Split(' ');
                table = char.IsLower(words[0][0]) ? null : TableCatalog.Find(words[0])
                    ?? throw new DescriptionException(place, $"there is no table {words[0]}");
                row = null;
                head = null;
                if (table != null && words.Length > 1
                    && !usual.TryAdd(words[^1] == "here" ? KeyHere(table, shown) : table.Name, row = new Row(table, shown, number)))
                    throw new DescriptionException(place, $"the usual values of {table.Name} stand twice");
            }
            else if (table == null)
            {
                continue;
            }
            else if (line[0] == '|')
            {
                var cells = line.Trim('|').Split('|', StringSplitOptions.TrimEntries);
                if (head == null)
                {
                    foreach (var field in head = cells)
                        Need(table, field, place);
                    continue;
                }
                if (cells.Length != head.Length)
                    throw new DescriptionException(place, $"{cells.Length} cells below a head of {head.Length}");
                rows.Add(row = new Row(table, shown, number));
                for (var i = 0; i < cells.Length; i++)
                    row[head[i]] = cells[i].Replace("{name}", name);
            }
            else
            {
                var cut = line.IndexOf('=');
                if (cut < 0)
                    throw new DescriptionException(place, $"'{line}' is neither a section, a field with '=' nor a line of a grid");
                var field = line[..cut].TrimEnd();
                Need(table, field, place);
                if (row == null)
                    rows.Add(row = new Row(table, shown, number));
                var value = line[(cut + 1)..].TrimStart();
                // What is usual belongs to the file that it is used in.
                if (!row.TryAdd(field, usual.ContainsValue(row) ? value : value.Replace("{name}", name)))
                    throw new DescriptionException(place, $"{field} stands twice");
            }
        }
    }

    private static IEnumerable<Row> Each(Row row, List<(string Id, string? Rarity)> students)
    {
        if (row.FirstOrDefault(static pair => pair.Value is string text && text.Contains("students", StringComparison.Ordinal)
            && Everybody().IsMatch(text)) is { Key: string who, Value: string whom })
        {
            var words = Everybody().Match(whom).Groups;
            var (missing, more) = (words[2].Value.Split(' '), words[4].Success ? int.Parse(words[3].Value + words[4].Value,
                CultureInfo.InvariantCulture) : 0);
            return students.Where(student => (!words[1].Success || student.Rarity == words[1].Value) && !missing.Contains(student.Id))
                .Select(student => row.With(who, (int.Parse(student.Id, CultureInfo.InvariantCulture) + more)
                    .ToString(CultureInfo.InvariantCulture)));
        }
        var (field, range) = row.Select(pair => (pair.Key, Range().Match(pair.Value as string ?? "")))
            .FirstOrDefault(pair => pair.Item2.Success);
        if (field == null)
            return [row];
        var (first, last) = (int.Parse(range.Groups[1].Value, CultureInfo.InvariantCulture),
            int.Parse(range.Groups[2].Value, CultureInfo.InvariantCulture));
        var step = range.Groups[3].Success ? int.Parse(range.Groups[3].Value, CultureInfo.InvariantCulture) : 1;
        return Enumerable.Range(first, last - first + 1).Where(number => (number - first) % step == 0)
            .Select(number => row.With(field, number.ToString(CultureInfo.InvariantCulture)));
    }

    private static void Need(TableInfo table, string field, string place)
    {
        if (!table.Fields.Any(known => known.Name == field))
            throw new DescriptionException(place, $"{table.Name} has no field {field}");
    }

    /// <summary>From texts to what the table writer takes.</summary>
    private static void Settle(Row row)
    {
        foreach (var (name, value) in row.ToArray())
            if (value is string text && text.Contains('{'))
                row[name] = Reference().Replace(text, match => row.GetValueOrDefault(match.Groups[1].Value) as string ?? match.Value);
        foreach (var (name, value) in row.ToArray())
            if (value is string text && text.Contains("{=", StringComparison.Ordinal))
                row[name] = AddDays(Formula().Replace(text, match => Solve(row, match.Groups[1].Value)));
        foreach (var field in row.Table.Fields)
        {
            if (row.GetValueOrDefault(field.Name) is not string text)
                continue;
            row[field.Name] = !field.IsVector ? Value(field, text)
                : text == "" ? null
                : Element().Split(Series().Replace(text, Spell)).Select(element => Value(field, element.Trim().Replace("\\;", ";", StringComparison.Ordinal))).ToArray();
        }
    }

    private static string Spell(Match series)
    {
        var (first, last) = (int.Parse(series.Groups[2].Value, CultureInfo.InvariantCulture),
            int.Parse(series.Groups[3].Value, CultureInfo.InvariantCulture));
        return string.Join(';', Enumerable.Range(first, last - first + 1).Select(number => $"{series.Groups[1].Value}{number}"));
    }

    private static string AddDays(string text) =>
        LaterDate().Match(text) is not { Success: true } later ? text
        : DateTime.Parse(later.Groups[1].Value, CultureInfo.InvariantCulture)
            .AddDays(int.Parse(later.Groups[2].Value, CultureInfo.InvariantCulture))
            .ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);

    /// <summary>A whole number; the row's numbers stand in it by their names.</summary>
    private static string Solve(Row row, string formula)
    {
        try
        {
            var expression = new NCalc.Expression(formula);
            foreach (var (name, value) in row)
                if (value is string text && double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
                    expression.Parameters[name] = number;
            return Math.Floor(Convert.ToDouble(expression.Evaluate(), CultureInfo.InvariantCulture) + 1e-9)
                .ToString("0", CultureInfo.InvariantCulture);
        }
        catch (Exception fault) when (fault is not DescriptionException)
        {
            throw new DescriptionException(row.Place, $"'{formula.Trim()}' can't be worked out: {fault.Message}");
        }
    }

    private static object Value(FieldInfo field, string text) =>
        field.Kind == FieldKind.Uint && text != "" && !uint.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out _)
            ? XXHashService.CalculateHash(text) : text;
}
