/*
 * Write draws a line of text and Measure tells its width, both with Noto Sans CJK typefaces. Load
 * fetches these from the system's font folders at the first use of a weight, and they are kept
 * from then on.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Says which part of the text lies at the given x.
/// </summary>
public enum Align { Left, Center, Right }

/// <summary>Lettering for pictures. The game itself draws its texts with the same family.</summary>
public static class Lettering
{
    // Faces of the collection: 0 Japanese, 1 Korean.
    private static readonly Lazy<SKTypeface[]> bold = new(() => Load("Bold")), regular = new(() => Load("Regular"));

    public static void Write(this SKCanvas canvas, string text, float x, float baseline, float size, SKColor color,
        Align align = Align.Left, bool isBold = true, float outline = 0, SKColor? outlineColor = null, float width = float.MaxValue)
    {
        var faces = (isBold ? bold : regular).Value;
        // A single Hangul syllable turns the whole text to the Korean face.
        using var font = new SKFont(text.Any(letter => letter is >= '\uAC00' and <= '\uD7A3') ? faces[1] : faces[0],
            size)
        { Subpixel = true };
        var length = font.MeasureText(text);
        canvas.Save();
        canvas.Translate(x, baseline);
        // The origin is already at x and the baseline, so shrinking leaves both in place. The
        // length stays in unscaled units: 200 in a width of 100 is halved, and centring by -100
        // moves it by 50.
        if (length > width) { canvas.Scale(width / length, width / length); length = font.MeasureText(text); }
        var left = align switch { Align.Center => -length / 2, Align.Right => -length, _ => 0 };
        if (outline > 0)
        {
            using var line = new SKPaint
            {
                IsAntialias = true,
                Color = outlineColor ?? Palette.Ink,
                Style = SKPaintStyle.Stroke,
                StrokeWidth = outline * 2,
                StrokeJoin = SKStrokeJoin.Round,
            };
            canvas.DrawText(text, left, 0, SKTextAlign.Left, font, line);
        }
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawText(text, left, 0, SKTextAlign.Left, font, paint);
        canvas.Restore();
    }

    /// <summary>
    /// Agrees with Write only for bold text without Hangul that needs no shrinking.
    /// </summary>
    public static float Measure(string text, float size)
    {
        using var font = new SKFont(bold.Value[0], size);
        return font.MeasureText(text);
    }

    private static SKTypeface[] Load(string weight)
    {
        // The first folder that has the file wins.
        var file = new[] { "/usr/share/fonts/opentype/noto", "/usr/share/fonts/noto-cjk", "/usr/share/fonts/google-noto-cjk",
            "/Library/Fonts" }
            .Select(folder => Path.Combine(folder, $"NotoSansCJK-{weight}.ttc")).FirstOrDefault(File.Exists)
            ?? throw new FileNotFoundException($"NotoSansCJK-{weight}.ttc is missing: install the package fonts-noto-cjk");
        return [SKTypeface.FromFile(file, 0), SKTypeface.FromFile(file, 1)];
    }
}
