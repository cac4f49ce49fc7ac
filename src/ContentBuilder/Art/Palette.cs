/*
 * Loads the named colours once, when the type is first used, and derives others from them. The
 * file is read into `named`, which fills the public fields and answers Parse; the extension
 * methods compute channel by channel and round through Part.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The colours of the whole game, read from content/ui/styles, and the arithmetic that derives shadows and outlines.</summary>
public static class Palette
{
    /// <summary>
    /// Must stand above the colour fields, as static initialisers run in textual order. A name
    /// given twice makes ToDictionary throw.
    /// </summary>
    private static readonly Dictionary<string, SKColor> named = File.ReadLines(Path.Combine(Sources.Content, "ui", "styles"))
        .Where(line => line.StartsWith("color ", StringComparison.Ordinal))
        .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        .ToDictionary(words => words[1], words => SKColor.Parse(words[2]));

    public static readonly SKColor Ink = named["ink"], Paper = named["paper"], White = named["white"], Sky = named["sky"],
        Teal = named["teal"], Coral = named["coral"], Sun = named["sun"], Navy = named["navy"], Leaf = named["leaf"],
        Plum = named["plum"], Sand = named["sand"], Slate = named["slate"], Cocoa = named["cocoa"], Rose = named["rose"],
        Skin = named["skin"];

    /// <summary>A palette name or RRGGBB.</summary>
    public static SKColor Parse(string text) =>
        named.TryGetValue(text, out var color) ? color
        : text.Length == 6 && SKColor.TryParse(text, out color) ? color
        : throw new FormatException($"'{text}' is neither a colour of content/ui/styles nor RRGGBB");

    public static SKColor Times(this SKColor c, double r, double g, double b) =>
        new(Part(c.Red * r), Part(c.Green * g), Part(c.Blue * b), c.Alpha);
    /// <summary>
    /// Blue is kept most and green least: a grey of 200 becomes 160, 152, 176.
    /// </summary>
    public static SKColor Shade(this SKColor c) => c.Times(0.80, 0.76, 0.88);
    public static SKColor Line(this SKColor c) => c.Times(0.42, 0.36, 0.50);
    public static SKColor Lit(this SKColor c, double amount) => c.Mix(SKColors.White, amount);
    /// <summary>
    /// Replaces the old alpha instead of multiplying it; 0.5 gives 128.
    /// </summary>
    public static SKColor Alpha(this SKColor c, double alpha) => c.WithAlpha(Part(alpha * 255));
    public static SKColor Mix(this SKColor a, SKColor b, double t) =>
        new(Part(a.Red + (b.Red - a.Red) * t), Part(a.Green + (b.Green - a.Green) * t), Part(a.Blue + (b.Blue - a.Blue) * t), a.Alpha);

    /// <summary>
    /// Clamped before the cast, since a byte can't hold a result such as 300.
    /// </summary>
    private static byte Part(double value) => (byte)Math.Clamp(Math.Round(value), 0, 255);
}
