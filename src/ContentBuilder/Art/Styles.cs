/*
 * Reads the style lines once into a table by kind and name, from which Color gives a parsed colour
 * and Names lists the names of a kind.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The lines of content/ui/styles that colour things by a value of the tables.</summary>
public static class Styles
{
    /// <summary>
    /// A line such as "card gold color=sun" puts the setting color with the value sun under (card,
    /// gold). Lines that start with # or have fewer than three words are skipped; a pair or a
    /// setting given twice throws.
    /// </summary>
    private static readonly Dictionary<(string Kind, string Name), Dictionary<string, string>> lines =
        File.ReadLines(Path.Combine(Sources.Content, "ui", "styles"))
        .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        .Where(words => words.Length > 2 && words[0][0] != '#')
        .ToDictionary(words => (words[0], words[1]), words => words[2..].Where(word => word.Contains('='))
            .ToDictionary(word => word[..word.IndexOf('=')], word => word[(word.IndexOf('=') + 1)..]));

    public static SKColor Color(string kind, string name, string setting = "color") => Palette.Parse(lines[(kind, name)][setting]);

    public static IEnumerable<string> Names(string kind) => lines.Keys.Where(key => key.Kind == kind).Select(key => key.Name);
}
