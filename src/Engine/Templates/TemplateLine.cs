using System.Globalization;
using System.Text;

namespace Zorv.Engine;

/// <summary>A fault in a template, with the file and line where it stands.</summary>
public sealed class TemplateException(string place, string problem) : Exception($"{place}: {problem}");

/// <summary>
/// One line of a template and the lines indented below it: kind, name, settings. A setting is `key=value`, or a bare word that
/// switches something on. Values with spaces stand in double quotes.
/// </summary>
public sealed class TemplateLine
{
    private readonly Dictionary<string, string> settings = new(StringComparer.Ordinal);
    private readonly HashSet<string> read = new(StringComparer.Ordinal);
    private string name = "";
    private string? type;
    private bool isParsed;

    private TemplateLine(string kind, string rest, string file, int number)
    {
        Kind = kind;
        Rest = rest;
        File = file;
        Number = number;
    }

    public string Kind { get; }

    /// <summary>Everything after the kind, for kinds with a grammar of their own.</summary>
    public string Rest { get; }

    public string File { get; }

    public int Number { get; }

    public List<TemplateLine> Children { get; } = [];

    public string Place => $"{File}:{Number}";

    /// <summary>Empty when the line gives none, or a single underscore.</summary>
    public string Name
    {
        get
        {
            Parse();
            return name;
        }
    }

    /// <summary>The class after a colon behind the name.</summary>
    public string? Type
    {
        get
        {
            Parse();
            return type;
        }
    }

    public IEnumerable<string> Keys
    {
        get
        {
            Parse();
            return settings.Keys;
        }
    }

    /// <summary>Settings that nothing has asked for: most likely misspelt.</summary>
    public IEnumerable<string> Unread => Keys.Where(key => !read.Contains(key));

    public bool Has(string key)
    {
        Parse();
        read.Add(key);
        return settings.ContainsKey(key);
    }

    /// <summary>The value, "" for a bare word, null without the setting.</summary>
    public string? Get(string key)
    {
        Parse();
        read.Add(key);
        return settings.GetValueOrDefault(key);
    }

    public T Get<T>(string key, T otherwise) => Get(key) is string text ? (T)TemplateValues.Parse(text, typeof(T), this)! : otherwise;

    public TemplateException Fault(string problem) => new(Place, problem);

    /// <summary>Reads a whole file into its unindented lines.</summary>
    public static List<TemplateLine> ParseFile(string text, string file)
    {
        var roots = new List<TemplateLine>();
        var open = new Stack<(int Indent, TemplateLine Line)>();
        var number = 0;
        foreach (var raw in text.AsSpan().EnumerateLines())
        {
            number++;
            var content = raw.TrimEnd();
            var indent = content.Length - content.TrimStart(' ').Length;
            content = content[indent..];
            if (content.IsEmpty || content[0] == '#')
                continue;
            if (content[0] == '\t')
                throw new TemplateException($"{file}:{number}", "indent with spaces, not tabs.");
            var space = content.IndexOf(' ');
            var line = new TemplateLine((space < 0 ? content : content[..space]).ToString(), space < 0 ? "" : content[space..].Trim()
                .ToString(), file, number);
            while (open.Count > 0 && open.Peek().Indent >= indent)
                open.Pop();
            if (open.Count == 0 && indent > 0)
                throw line.Fault("the line is indented, but nothing stands above it.");
            if (open.Count > 0 && open.Peek().Line.Children is [var sibling, ..] && sibling.indentation != indent)
                throw line.Fault($"the line is indented by {indent} spaces, its neighbours by {sibling.indentation}.");
            line.indentation = indent;
            (open.Count > 0 ? open.Peek().Line.Children : roots).Add(line);
            open.Push((indent, line));
        }
        return roots;
    }

    private int indentation;

    /// <summary>A copy of the line and all below it with `$name` replaced by that parameter's value.</summary>
    public TemplateLine With(IReadOnlyDictionary<string, string> parameters)
    {
        var copy = new TemplateLine(Kind, Fill(Rest, parameters), File, Number) { indentation = indentation };
        foreach (var child in Children)
            copy.Children.Add(child.With(parameters));
        return copy;
    }

    private string Fill(string text, IReadOnlyDictionary<string, string> parameters)
    {
        if (!text.Contains('$'))
            return text;
        var filled = new StringBuilder();
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] != '$')
            {
                filled.Append(text[i]);
                continue;
            }
            var end = i + 1;
            while (end < text.Length && char.IsLetterOrDigit(text[end]))
                end++;
            var key = text[(i + 1)..end];
            if (!parameters.TryGetValue(key, out var value))
                throw Fault($"there is no parameter '{key}'.");
            // Inside quotes the value is part of a longer text; alone it needs quotes of its own.
            var isQuoted = text.AsSpan(0, i).Count('"') % 2 == 1;
            filled.Append(isQuoted || !value.AsSpan().ContainsAny(" \"") ? value.Replace("\"", "\\\"") : Quote(value));
            i = end - 1;
        }
        return filled.ToString();
    }

    public static string Quote(string value) => $"\"{value.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("\n", "\\n")}\"";

    private void Parse()
    {
        if (isParsed)
            return;
        isParsed = true;
        var isFirst = true;
        for (var i = 0; i < Rest.Length;)
        {
            if (Rest[i] == ' ')
            {
                i++;
                continue;
            }
            if (isFirst && Rest[i] == '"')
            {
                // A name with spaces, which has no class behind it.
                name = ReadValue(ref i);
                isFirst = false;
                continue;
            }
            var start = i;
            while (i < Rest.Length && Rest[i] != ' ' && Rest[i] != '=')
                i++;
            var word = Rest[start..i];
            if (i < Rest.Length && Rest[i] == '=')
            {
                i++;
                Set(word, ReadValue(ref i));
            }
            else if (isFirst)
            {
                SetName(word);
            }
            else
            {
                Set(word, "");
            }
            isFirst = false;
        }
    }

    private void SetName(string word)
    {
        var colon = word.IndexOf(':');
        if (colon >= 0)
            (word, type) = (word[..colon], word[(colon + 1)..]);
        name = word == "_" ? "" : word;
    }

    private void Set(string key, string value)
    {
        if (key == "")
            throw Fault("a value stands without its name.");
        if (!settings.TryAdd(key, value))
            throw Fault($"'{key}' is set twice.");
    }

    private string ReadValue(ref int i)
    {
        if (i >= Rest.Length || Rest[i] != '"')
        {
            var start = i;
            while (i < Rest.Length && Rest[i] != ' ')
                i++;
            return Rest[start..i];
        }
        var value = new StringBuilder();
        for (i++; i < Rest.Length; i++)
        {
            if (Rest[i] == '"')
            {
                i++;
                return value.ToString();
            }
            if (Rest[i] == '\\' && i + 1 < Rest.Length)
                value.Append(Rest[++i] switch { 'n' => '\n', var other => other });
            else
                value.Append(Rest[i]);
        }
        throw Fault("a quote is never closed.");
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Place}: {Kind} {Rest}");
}
