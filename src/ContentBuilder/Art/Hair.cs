/*
 * Fringes are read once from hair.txt into arrays of points, with lock tips at even indexes and
 * the notches between them at odd ones. Draw looks one up, has Outline turn it into a closed path,
 * and paints the base gradient, the shade and fine hairs of each lock and the ring of light, in
 * that order. Strands rising from the notches come last and lie over all this. The code relies on
 * an odd number of points, beginning and ending with a tip, and on x = 256 as the middle of the
 * head.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The front hair, drawn from the tips and notches of its locks.</summary>
public static class Hair
{
    /// <summary>
    /// A line reads "fringe NAME X,Y X,Y ...". A name given twice makes ToDictionary throw, which
    /// surfaces as a failed type initialization at the first use of the fringes.
    /// </summary>
    private static readonly Dictionary<string, Vector2[]> fringes = File.ReadLines(Path.Combine(Sources.Content, "art", "hair.txt"))
        .Where(line => line.StartsWith("fringe ", StringComparison.Ordinal))
        .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        .ToDictionary(words => words[1], words => words[2..].Select(Point).ToArray());

    /// <summary>Tip, notch, tip, …, tip from left to right, in the portrait's units.</summary>
    public static Vector2[] Fringe(string name) =>
        fringes.TryGetValue(name, out var points) ? points : throw new KeyNotFoundException($"content/art/hair.txt has no fringe '{name}'");

    /// <summary>
    /// The path climbs from the leftmost tip, goes over the crown at y = 78 and down to the
    /// rightmost tip, then returns through the notches. The caller owns the result and disposes it.
    /// </summary>
    public static SKPath Outline(Vector2[] locks)
    {
        using var path = new SKPathBuilder();
        Vector2 first = locks[0], last = locks[^1];
        path.MoveTo(first.X, first.Y);
        // The fixed points mirror each other about x = 256 (122 and 390 are both 134 away), so
        // only the two outer tips make the sides differ.
        path.CubicTo(first.X - 14, first.Y - 60, 120, 242, 122, 212);
        path.CubicTo(126, 124, 186, 78, 256, 78);
        path.CubicTo(326, 78, 386, 124, 390, 212);
        path.CubicTo(392, 242, last.X + 14, last.Y - 60, last.X, last.Y);
        // Runs from right to left, one notch a turn: five points give i = 3 (4 to 3 to 2), then i
        // = 1 (2 to 1 to 0). It ends on the first tip, where the path began.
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
        // The point that shades and strands run towards follows the middle point of the fringe by
        // 40 percent: with that at x = 236 the crown lies at x = 248.
        var crown = new Vector2(locks[locks.Length / 2].X * 0.4f + 256 * 0.6f, 92);
        using var outline = Outline(locks);
        canvas.Shape(outline, color, 4.5f, 13, () =>
        {
            // Thin at its ends, hair lets the light through.
            canvas.Fill(outline, Shapes.Gradient(new(0, 170), new(0, 350), color, color.Lit(0.16)));
            for (var i = 0; i < locks.Length; i += 2)
                Lock(canvas, locks, i, crown, color);
            Shine(canvas, color);
        });
        for (var i = 1; i < locks.Length; i += 2)
        {
            var notch = locks[i];
            // Y grows downwards, so a notch below 250 gets the longer strand: from y = 300 it
            // climbs 55 percent of the way to 92, to about 186, while one from y = 200 stops near
            // 159.
            Strand(canvas, notch, Vector2.Lerp(notch, crown, notch.Y > 250 ? 0.55f : 0.38f), 4.2f, color.Line().Mix(color, 0.2));
        }
    }

    /// <summary>Each lock has a side away from the light, and single hairs that run into its tip.</summary>
    private static void Lock(SKCanvas canvas, Vector2[] locks, int tip, Vector2 crown, SKColor color)
    {
        // The last tip has no notch to its right, so one is assumed a little aside and 130 above
        // it. The first tip gets its left one in the same way.
        Vector2 end = locks[tip], right = tip + 1 < locks.Length ? locks[tip + 1] : end + new Vector2(16, -130);
        var root = Vector2.Lerp(right, crown, 0.3f);
        using (var side = new SKPathBuilder())
        {
            side.MoveTo(end.X, end.Y + 4);
            // The way up bows towards the tip's side and the way back keeps nearer to the notch,
            // which leaves a sliver of shade between the two curves.
            side.QuadTo(Mix(end.X, right.X, 0.25f), Mix(end.Y, right.Y, 0.6f), root.X, root.Y);
            side.LineTo(right.X + 3, right.Y);
            side.QuadTo(Mix(end.X, right.X, 0.7f) + 3, Mix(end.Y, right.Y, 0.4f), end.X, end.Y + 4);
            side.Close();
            using var shade = side.Detach();
            canvas.Fill(shade, color.Shade().Alpha(0.55));
        }
        var left = tip > 0 ? locks[tip - 1] : end + new Vector2(-10, -130);
        // The first number says where between the two notches a hair aims, the second how much of
        // the way from the tip it covers.
        foreach (var (at, length) in (ReadOnlySpan<(float, float)>)[(0.3f, 0.75f), (0.55f, 0.5f)])
        {
            var top = Vector2.Lerp(left, right, at);
            Strand(canvas, Vector2.Lerp(end, top, 0.08f), Vector2.Lerp(end, top, length), 2.2f, color.Line().Mix(color, 0.55));
        }
    }

    /// <summary>A line that is thick where it begins and ends in nothing.</summary>
    private static void Strand(SKCanvas canvas, Vector2 from, Vector2 to, float width, SKColor color)
    {
        // The bend is pushed away from the middle by 6 percent of the distance: a strand from x =
        // 356 bends at 362. Both edges meet in one end point, which makes the taper.
        var bend = new Vector2(from.X + (from.X - 256) * 0.06f, Mix(from.Y, to.Y, 0.6f));
        using var path = new SKPathBuilder();
        path.MoveTo(from.X - width / 2, from.Y);
        path.QuadTo(bend.X - width / 3, bend.Y, to.X, to.Y);
        path.QuadTo(bend.X + width / 3, bend.Y, from.X + width / 2, from.Y);
        path.Close();
        using var strand = path.Detach();
        canvas.Fill(strand, color);
    }

    /// <summary>How far the light runs down each strand, from the window on: a ring about combed hair, with a gap.</summary>
    private static readonly float[] strands =
        [6, 16, 10, 26, 17, 34, 20, 28, 42, 22, 36, 24, 44, 23, 33, 18, 25, 12, 7, 0, 0, 6, 16, 11, 23, 12, 15, 6];

    private static void Shine(SKCanvas canvas, SKColor color)
    {
        using var ring = new SKPathBuilder();
        for (var i = 0; i < strands.Length; i++)
        {
            // A zero leaves the gap in the ring, but still counts as a place, so the strands after
            // it keep their angle.
            if (strands[i] == 0)
                continue;
            // The angle runs from -1.12 to 1.02 radians over the array, which puts the first
            // strand near x = 157 and the last near 350.
            var turn = Mix(-1.12f, 1.02f, i / (strands.Length - 1f));
            float x = 256 + MathF.Sin(turn) * 110, y = 198 - MathF.Cos(turn) * 56;
            // The upper edge is smooth, below each strand ends in a point.
            var up = MathF.Min(9, strands[i]);
            // Strands lean outwards, more so the longer they are and the farther from the middle.
            var lean = MathF.Sin(turn) * strands[i] * 0.4f;
            ring.MoveTo(x - 7, y - up * 0.7f);
            ring.QuadTo(x, y - up * 1.2f, x + 7, y - up * 0.7f);
            ring.QuadTo(x + 4 + lean * 0.4f, y + strands[i] * 0.2f, x + lean, y + strands[i]);
            ring.QuadTo(x - 4 + lean * 0.4f, y + strands[i] * 0.2f, x - 7, y - up * 0.7f);
            ring.Close();
        }
        using var shine = ring.Detach();
        canvas.Fill(shine, Shapes.Gradient(new(140, 0), new(370, 0), Gleam(color), Gleam(color).Mix(color, 0.5)));
    }

    /// <summary>Light makes a dark colour stronger before it makes it paler.</summary>
    internal static SKColor Gleam(SKColor color)
    {
        // Depth is 1 up to a brightness of about 0.27 and 0 from about 0.73. Halfway, at 0.5, the
        // channels are multiplied by 1.21, 1.19 and 1.15 and the result is lit by 0.31.
        var bright = (color.Red * 0.3 + color.Green * 0.59 + color.Blue * 0.11) / 255;
        var depth = Math.Clamp(1.6 - 2.2 * bright, 0, 1);
        return color.Times(1 + 0.42 * depth, 1 + 0.38 * depth, 1 + 0.3 * depth).Lit(0.42 - 0.22 * depth);
    }

    private static float Mix(float a, float b, float t) => a + (b - a) * t;

    /// <summary>
    /// The invariant culture keeps the decimal point the same on every machine. A word without a
    /// comma throws, as the slice gets a negative end.
    /// </summary>
    private static Vector2 Point(string text)
    {
        var comma = text.IndexOf(',');
        return new(float.Parse(text[..comma], CultureInfo.InvariantCulture),
            float.Parse(text[(comma + 1)..], CultureInfo.InvariantCulture));
    }
}
