using System.Globalization;

namespace Zorv.Engine;

/// <summary>
/// Colours, letters and looks by name, for every screen. One file holds them all; its lines read like those of templates.
/// </summary>
public static class Styles
{
    private static readonly Dictionary<(string Kind, string Name), TemplateLine> Lines = [];

    static Styles() => TemplateValues.Register(ParseColor);

    /// <summary>Takes the place of what was there.</summary>
    public static void Load(string text)
    {
        Lines.Clear();
        foreach (var line in TemplateLine.ParseFile(text, "styles"))
            if (!Lines.TryAdd((line.Kind, line.Kind == "space" ? "" : line.Name), line))
                throw line.Fault($"the {line.Kind} '{line.Name}' stands twice.");
    }

    public static bool IsLoaded => Lines.Count > 0;

    public static TemplateLine? Find(string kind, string name) => Lines.GetValueOrDefault((kind, name));

    public static IEnumerable<string> Names(string kind) => Lines.Keys.Where(key => key.Kind == kind).Select(static key => key.Name);

    public static string? Get(string kind, string name, string setting) => Find(kind, name)?.Get(setting);

    /// <summary>A distance that screens share: edge, gap, inner, row, touch.</summary>
    public static float Space(string name, float otherwise) => Find("space", "")?.Get(name, otherwise) ?? otherwise;

    /// <summary>The colour of a style that follows a value of the tables; white for an unknown one.</summary>
    public static Color ColorOf(string kind, string name, string setting = "color") =>
        Get(kind, name, setting) is string text ? ParseColor(text) : Color.White;

    /// <summary>
    /// Texts mark their parts with pure red and the like; the palette may name such a colour and give it a tone that fits.
    /// </summary>
    public static Color Toned(ReadOnlySpan<char> marked, Color otherwise) =>
        Lines.ContainsKey(("color", marked.ToString())) ? ParseColor(marked.ToString()) : otherwise;

    /// <summary>A name of the palette or RRGGBB; "ink/60" is 60 percent of it.</summary>
    public static Color ParseColor(string text)
    {
        var slash = text.IndexOf('/');
        var name = slash < 0 ? text : text[..slash];
        if (Lines.TryGetValue(("color", name), out var line))
            name = line.Rest[line.Name.Length..].Trim();
        if (!Color.TryParse(name, out var color))
            throw new FormatException();
        return slash < 0 ? color : color.WithAlpha(float.Parse(text.AsSpan(slash + 1), CultureInfo.InvariantCulture) / 100);
    }
}
