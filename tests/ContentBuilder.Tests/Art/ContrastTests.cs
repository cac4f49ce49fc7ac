/*
 * Checks that the interface's text colours are readable on the ground they are meant for. The
 * styles file is parsed once into kind, name and settings. The test then pairs each colour with
 * its ground, navy, paper or a plate, and demands a contrast of at least 4.5 to 1.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder.Tests;

public class ContrastTests
{
    /// <summary>
    /// Each setting is split at its first '='. Lines of fewer than three words, comments and colour
    /// definitions are left out. A setting given twice on one line makes ToDictionary throw.
    /// </summary>
    private static readonly (string Kind, string Name, Dictionary<string, string> Settings)[] styles =
        [.. File.ReadLines(Path.Combine(Sources.Content, "ui", "styles"))
            .Select(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            .Where(static words => words.Length > 2 && words[0][0] != '#' && words[0] != "color")
            .Select(static words => (words[0], words[1], words[2..].Where(static word => word.Contains('='))
                .ToDictionary(static word => word[..word.IndexOf('=')], static word => word[(word.IndexOf('=') + 1)..])))];

    /// <summary>
    /// Relative luminance from 0 for black to 1 for white. Each channel is made linear before it is
    /// weighted, since stored sRGB values don't rise evenly with light.
    /// </summary>
    private static double Light(SKColor color)
    {
        return 0.2126 * Part(color.Red) + 0.7152 * Part(color.Green) + 0.0722 * Part(color.Blue);

        static double Part(byte value) => value <= 10 ? value / 255.0 / 12.92 : Math.Pow((value / 255.0 + 0.055) / 1.055, 2.4);
    }

    /// <summary>
    /// The lighter colour goes on top, so the order of arguments doesn't matter. White on black
    /// gives 1.05 / 0.05 = 21, equal colours give 1.
    /// </summary>
    private static double Contrast(SKColor a, SKColor b) =>
        (Math.Max(Light(a), Light(b)) + 0.05) / (Math.Min(Light(a), Light(b)) + 0.05);

    private static SKColor ColorOf(string text) => Palette.Parse(Array.Find(styles, style => style.Kind == "text" && style.Name == text).Settings["color"]);

    /// <summary>Dark letters stand on paper, light ones on navy, those of buttons and badges on their plates.</summary>
    [Fact]
    public void Letters_stand_out_from_what_they_stand_on()
    {
        var found = styles.Where(static style => style.Kind == "text").Select(static style => ColorOf(style.Name) is var color && Light(color) > 0.5
            ? (What: $"text {style.Name} on navy", Contrast: Contrast(color, Palette.Navy))
            : (What: $"text {style.Name} on paper", Contrast: Contrast(color, Palette.Paper))).ToList();
        foreach (var name in (string[])["quiet", "rise", "alert", "tide"])
            found.Add(($"{name} on paper", Contrast(Palette.Parse(name), Palette.Paper)));
        // Takes part only with a sprite name of exactly two parts, the second naming a known
        // plate. Find returns an empty tuple when none matches, which the test for a non-null Name
        // rejects. A colour set on the style itself goes before that of its text style.
        foreach (var (kind, name, settings) in styles)
            if (kind is "button" or "badge" && settings.TryGetValue("text", out var text) && settings["sprite"].Split('_') is [_, var plate]
                && Array.Find(Widgets.Plates, each => each.Name == plate) is { Name: not null } ground)
                found.Add(($"{kind} {name}", Contrast(ground.Color,
                    settings.TryGetValue("color", out var color) ? Palette.Parse(color) : ColorOf(text))));
        // Keeps the test from passing on next to nothing, should the parsing or the plate names
        // stop matching.
        Assert.InRange(found.Count, 20, 100);
        Assert.All(found, static each => Assert.True(each.Contrast >= 4.5, $"{each.What} stands out by {each.Contrast:0.0} to 1"));
    }
}
