using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The front hair, drawn from the tips and notches of its locks.</summary>
public static class Hair
{
    private static readonly Dictionary<string, Vector2[]> fringes = File.ReadLines(Path.Combine(Sources.Content, "art", "hair.txt"))
        .Where(line => line.StartsWith("fringe ", StringComparison.Ordinal))
        .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        .ToDictionary(words => words[1], words => words[2..].Select(Point).ToArray());

    /// <summary>Tip, notch, tip, …, tip from left to right, in the portrait's units.</summary>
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

    /// <summary>Light along the crown: a long crescent, and a short one after a gap.</summary>
    private static void Shine(SKCanvas canvas, SKColor color)
    {
        foreach (var (from, to, depth) in (ReadOnlySpan<(float, float, float)>)[(-1.12f, 0.14f, 21), (0.27f, 0.52f, 13)])
        {
            using var band = new SKPathBuilder();
            for (var i = 0; i <= 40; i++)
            {
                var t = i <= 20 ? i / 20f : (40 - i) / 20f;
                var turn = Mix(from, to, t);
                // Both ends are pointed, the earlier one long.
                var inwards = i <= 20 ? 0 : depth * MathF.Pow(MathF.Sin(MathF.Pow(t, 1.25f) * MathF.PI), 0.7f);
                float x = 256 + MathF.Sin(turn) * (101 - inwards), y = 226 - MathF.Cos(turn) * (97 - inwards);
                if (i == 0) band.MoveTo(x, y); else band.LineTo(x, y);
            }
            band.Close();
            using var shine = band.Detach();
            canvas.Fill(shine, color.Lit(0.3));
        }
    }

    private static float Mix(float a, float b, float t) => a + (b - a) * t;

    private static Vector2 Point(string text)
    {
        var comma = text.IndexOf(',');
        return new(float.Parse(text[..comma], CultureInfo.InvariantCulture),
            float.Parse(text[(comma + 1)..], CultureInfo.InvariantCulture));
    }
}
