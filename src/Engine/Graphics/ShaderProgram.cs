using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Zorv.Engine;

/// <summary>A value that materials may set. `Size` counts its numbers; a picture has none.</summary>
public sealed record ShaderProperty(string Name, int Size, Vector4 Usual);

/// <summary>
/// What a material's shader is made of. The values that it takes are read from its text, so that they are known without a window.
/// </summary>
public sealed partial class ShaderProgram
{
    /// <summary>Set for each call by the renderer, never by a material.</summary>
    private static readonly string[] OfCalls = ["_Tint", "_Flip", "_Eye", "_Focus"];

    private static readonly Dictionary<string, ShaderProgram> Known = new ShaderProgram[]
    {
        new("toon", "solid", "solid", "TOON", isSolid: true),
        new("figure", "solid", "solid", "TOON MOUTH", isSolid: true),
        new("water", "solid", "solid", "TOON WAVES", isSolid: true),
        new("unlit", "solid", "solid", "", isSolid: true),
        new("glitchplane", "solid", "solid", "GLITCH", isSolid: true),
        new("sprite", "flat", "flat", ""),
        new("skeleton", "flat", "flat", ""),
        new("particle", "flat", "flat", ""),
        new("line", "flat", "flat", ""),
        new("glitch", "flat", "flat", "GLITCH"),
        new("signal", "flat", "flat", "SIGNAL"),
        new("copy", "flat", "copy", ""),
        new("bloom", "flat", "bloom", ""),
        new("bloombright", "flat", "bloom", "BRIGHT"),
        new("bloomsmaller", "flat", "bloom", "SMALLER"),
        new("bloomlarger", "flat", "bloom", "LARGER"),
        new("blur", "flat", "blur", ""),
        new("post", "flat", "post", ""),
        new("smoothpost", "flat", "post", "SMOOTH"),
        new("exactpost", "flat", "post", "EXACT"),
    }.ToDictionary(static shader => shader.Name, StringComparer.Ordinal);

    private readonly Lazy<Dictionary<int, ShaderProperty>> properties;

    private ShaderProgram(string name, string vertex, string fragment, string define, bool isSolid = false)
    {
        Name = name;
        Vertex = vertex;
        Fragment = fragment;
        Define = define;
        IsSolid = isSolid;
        properties = new(() => FindProperties().ToDictionary(static property => MaterialProperties.IdOf(property.Name)));
    }

    public string Name { get; }
    public string Vertex { get; }
    public string Fragment { get; }

    /// <summary>Picks a variant of the text, by one word or several.</summary>
    public string Define { get; }

    /// <summary>Covers what is behind it, unless its material says otherwise.</summary>
    public bool IsSolid { get; }

    /// <summary>Fills its whole target with a picture.</summary>
    public bool IsCopy => Fragment is "copy" or "bloom" or "blur" or "post";

    public static IEnumerable<ShaderProgram> All => Known.Values;

    public IReadOnlyDictionary<int, ShaderProperty> Properties => properties.Value;

    public static ShaderProgram Find(string name) =>
        Known.GetValueOrDefault(name)
        ?? throw new ArgumentException($"There is no shader '{name}'; there are {string.Join(", ", Known.Keys)}.", nameof(name));

    /// <summary>A stage's whole text, by the name of its file.</summary>
    public static string Text(string stage, string define)
    {
        // What several shaders share stands in a file of its own.
        var text = Include().Replace(Read(stage), static line => Read(line.Groups[1].Value));
        // Nothing may stand before the version.
        return define == "" ? text
            : text.Insert(text.IndexOf('\n') + 1, string.Concat(define.Split(' ').Select(static word => $"#define {word}\n")));
    }

    private static string Read(string name)
    {
        using var reader = new StreamReader(typeof(ShaderProgram).Assembly.GetManifestResourceStream(name)!);
        return reader.ReadToEnd();
    }

    private IEnumerable<ShaderProperty> FindProperties()
    {
        var found = new Dictionary<string, ShaderProperty>();
        foreach (var stage in (string[])[Vertex + ".vertex", Fragment + ".fragment"])
            foreach (Match line in Declaration().Matches(Chosen(Text(stage, Define))))
                foreach (Match item in Declared().Matches(line.Groups["list"].Value))
                {
                    var name = item.Groups["name"].Value;
                    var size = line.Groups["type"].Value switch { "float" => 1, "sampler2D" => 0, var vector => vector[^1] - '0' };
                    if (!OfCalls.Contains(name))
                        found[name] = new ShaderProperty(name, size, Usual(item.Groups["value"].Value));
                }
        return found.Values;
    }

    /// <summary>Without the lines that the shader's variant leaves out.</summary>
    private string Chosen(string text)
    {
        var taken = new Stack<bool>();
        var kept = new List<string>();
        foreach (var line in text.Split('\n'))
        {
            if (line.StartsWith("#ifdef ", StringComparison.Ordinal))
                taken.Push(Define.Split(' ').Contains(line[7..].Trim()));
            else if (line.StartsWith("#else", StringComparison.Ordinal))
                taken.Push(!taken.Pop());
            else if (line.StartsWith("#endif", StringComparison.Ordinal))
                taken.Pop();
            else if (taken.All(static isTaken => isTaken))
                kept.Add(line);
        }
        return string.Join('\n', kept);
    }

    /// <summary>"vec3(0.8, 0.7, 0.9)", "vec4(1)" or "0.5".</summary>
    private static Vector4 Usual(string value)
    {
        if (value == "")
            return default;
        var numbers = Number().Matches(value[(value.IndexOf('(') + 1)..])
            .Select(static number => float.Parse(number.Value, CultureInfo.InvariantCulture)).ToArray();
        return numbers.Length == 1 && value.Contains('(')
            ? new Vector4(numbers[0])
            : new Vector4(numbers[0], numbers.ElementAtOrDefault(1), numbers.ElementAtOrDefault(2), numbers.ElementAtOrDefault(3));
    }

    [GeneratedRegex(@"^#include (\w+)$", RegexOptions.Multiline)]
    private static partial Regex Include();

    [GeneratedRegex(@"^uniform (?<type>float|vec[234]|sampler2D) (?<list>[^;]+);", RegexOptions.Multiline)]
    private static partial Regex Declaration();

    /// <summary>Arrays belong to the renderer.</summary>
    [GeneratedRegex(@"(?<name>_\w+)(?![\w\[])(\s*=\s*(?<value>vec\d\([^)]*\)|[-\d.]+))?")]
    private static partial Regex Declared();

    [GeneratedRegex(@"-?\d+(\.\d*)?")]
    private static partial Regex Number();
}
