using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// The front hair, drawn from the tips and notches of its locks.
public static class Hair
{
    static readonly Dictionary<string, Vector2[]> fringes = File.ReadLines(Path.Combine(Sources.Content, "art", "hair.txt"))
        .Where(line => line.StartsWith("fringe ", StringComparison.Ordinal))
        .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        .ToDictionary(words => words[1], words => words[2..].Select(Point).ToArray());

    /// Tip, notch, tip, …, tip from left to right, in the portrait's units.
    public static Vector2[] Fringe(string name) =>
        fringes.TryGetValue(name, out var points) ? points : throw new KeyNotFoundException($"content/art/hair.txt has no fringe '{name}'");

    public static SKPath Outline(Vector2[] locks)
    {
        using var path = new SKPathBuilder();
        Vector2 first = locks[0], last = locks[^1];
        path.MoveTo(first.X, first.Y);
        path.CubicTo(first.X - 14, first.Y - 60, 120, 242, 122, 212);
        path.CubicTo(126, 124, 186, 78, 256, 78);
        path.CubicTo(326, 78, 386, 124, 390, 212);
        path.CubicTo(392, 242, last.X + 14, last.Y - 60, last.X, last.Y);
        for (var i = locks.Length - 2; i > 0; i -= 2)
        {
            Vector2 from = locks[i + 1], notch = locks[i], to = locks[i - 1];
            // A lock leaves its notch steeply and bends towards its tip.
            path.CubicTo(Mix(from.X, notch.X, .45f), Mix(from.Y, notch.Y, .25f), notch.X + 1, Mix(from.Y, notch.Y, .6f), notch.X, notch.Y);
            path.CubicTo(notch.X - 2, Mix(notch.Y, to.Y, .42f), Mix(notch.X, to.X, .5f), Mix(notch.Y, to.Y, .8f), to.X, to.Y);
        }
        path.Close();
        return path.Detach();
    }

    public static void Draw(SKCanvas canvas, string fringe, SKColor color)
    {
        var locks = Fringe(fringe);
        using var outline = Outline(locks);
        canvas.Shape(outline, color, 4.5f, 13, () => Shine(canvas, color));
        var crown = new Vector2(locks[locks.Length / 2].X * 0.4f + 256 * 0.6f, 92);
        for (var i = 1; i < locks.Length; i += 2)
        {
            var notch = locks[i];
            var end = Vector2.Lerp(notch, crown, notch.Y > 250 ? 0.55f : 0.38f);
            var bend = new Vector2(notch.X + (notch.X - 256) * 0.06f, Mix(notch.Y, end.Y, 0.6f));
            using var strand = new SKPathBuilder();
            strand.MoveTo(notch.X, notch.Y);
            strand.QuadTo(bend.X, bend.Y, end.X, end.Y);
            using var line = strand.Detach();
            canvas.Stroke(line, color.Line().Mix(color, 0.25), 2.6f);
        }
    }

    /// A band of light around the crown with a jagged lower edge.
    static void Shine(SKCanvas canvas, SKColor color)
    {
        using var band = new SKPathBuilder();
        ReadOnlySpan<float> depths = [0, 20, 9, 26, 12, 22, 8, 28, 14, 24, 10, 16, 0];
        static (float X, float Y) On(float t, float depth) =>
            (256 + MathF.Sin(Mix(-1.15f, 0.5f, t)) * (100 - depth), 226 - MathF.Cos(Mix(-1.15f, 0.5f, t)) * (96 - depth));
        band.MoveTo(On(0, 0).X, On(0, 0).Y);
        for (var i = 1; i <= 20; i++) band.LineTo(On(i / 20f, 0).X, On(i / 20f, 0).Y);
        for (var i = depths.Length - 2; i >= 0; i--)
        {
            float t = i / (depths.Length - 1f), half = 0.5f / (depths.Length - 1f);
            var (x, y) = On(t, depths[i]);
            var bend = On(t + half * (i % 2 == 0 ? 0.4f : 1.6f), depths[i] * 0.5f + depths[i + 1] * 0.5f);
            band.QuadTo(bend.X, bend.Y, x, y);
        }
        band.Close();
        using var shine = band.Detach();
        canvas.Fill(shine, color.Lit(0.28));
    }

    static float Mix(float a, float b, float t) => a + (b - a) * t;

    static Vector2 Point(string text)
    {
        var comma = text.IndexOf(',');
        return new(float.Parse(text[..comma], CultureInfo.InvariantCulture), float.Parse(text[(comma + 1)..], CultureInfo.InvariantCulture));
    }
}
