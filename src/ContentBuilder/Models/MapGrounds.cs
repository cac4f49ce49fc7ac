/*
 * Draws the grounds of sea, park and roofs, and holds the size, the number format and the tree
 * that its pictures share. MapPictures calls one of them with a canvas that already has its colour
 * and soft spots, and lays a gradient over the result. Each method works from back to front, with
 * a seed of its own for Random, so the order of the calls decides the picture. A method that moves
 * or turns the canvas restores it, since others draw on after it.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What lies far below the tiles of a map: sea, a park or a town's roofs. It stays pale, so that the tiles stand out.</summary>
internal static partial class MapGrounds
{
    /// <summary>
    /// Taken from MapPictures, which makes the canvas, so the two cannot drift apart.
    /// </summary>
    private const int Width = MapPictures.Width, Height = MapPictures.Height;

    /// <summary>
    /// Shapes are given as path text, in which a decimal comma would break the numbers: "0,5" reads
    /// as two of them. So fractions have to go through here on their way into a path.
    /// </summary>
    private static string Format(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    /// <summary>Most windows show the middle 1140 x 640: there islands lie beside the tiles and between the buttons.</summary>
    public static void Sea(SKCanvas canvas, SKColor ground, SKColor light)
    {
        var random = new Random(5);
        (float X, float Y, float Size, int Seed)[] islands =
            [(318, 470, 46, 1), (1302, 410, 58, 2), (1110, 196, 30, 3), (90, 250, 74, 4), (930, 742, 36, 5), (1530, 690, 84, 6)];
        // Shallow water in three rings, from 2.08 times the island down to 1.36. They overlap, so
        // it grows lighter towards the coast: one layer covers 0.24, three about 0.56.
        foreach (var island in islands)
            for (var depth = 3; depth >= 1; depth--)
                canvas.Fill(CraftPictures.Coast(island, 1 + depth * 0.36f), light.Alpha(0.24));
        for (var i = 0; i < 150; i++)
        {
            // Waves grow towards the eye.
            var y = MathF.Sqrt(random.NextSingle()) * Height;
            // The square root above crowds the waves towards the bottom: half of them lie below y
            // = 636. Their length grows from 8 to 20 on the way. They are drawn before the
            // islands, so none crosses the land.
            var (x, size) = (random.NextSingle() * Width, 8 + y / Height * 12);
            canvas.Stroke(Format($"M{x} {y} q{size * 0.5f} {-size * 0.4f} {size} 0 q{size * 0.5f} {size * 0.4f} {size} 0"),
                Palette.White.Alpha(0.12 + random.NextDouble() * 0.16), 2 + y / Height * 1.6f);
        }
        foreach (var island in islands)
        {
            // From below upwards: a shadow shifted down by 7, foam a little wider than the coast,
            // sand, and green on the inner 0.74. Each layer leaves a rim of the one before, so the
            // order matters.
            canvas.Fill(CraftPictures.Coast(island with { Y = island.Y + 7 }, 1.03f), ground.Shade().Alpha(0.6));
            canvas.Fill(CraftPictures.Coast(island, 1.05f), Palette.White.Alpha(0.6));
            canvas.Fill(CraftPictures.Coast(island, 1), Palette.Sand.Mix(ground, 0.2));
            canvas.Fill(CraftPictures.Coast(island, 0.74f), Palette.Leaf.Mix(ground, 0.2));
            // Trees stand up to half the island's size to the side, and from 0.42 of it above the
            // middle to 0.28 below.
            for (var i = 0; i < 5; i++)
                Tree(canvas, island.X + (random.NextSingle() - 0.5f) * island.Size, island.Y + (random.NextSingle() - 0.6f) * island.Size * 0.7f,
                    island.Size * 0.2f, Palette.Leaf.Mix(ground, 0.12));
        }
        // The three boats lie within the middle 1140 x 640 that most windows show.
        foreach (var (x, y, size) in new[] { (1236f, 236f, 0.5f), (420f, 380f, 0.55f), (1210f, 560f, 0.8f) })
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(size);
            canvas.Stroke("M-26 12 L-78 20 M-24 20 L-64 34", Palette.White.Alpha(0.45), 4);
            canvas.Fill("M-28 8 L30 8 C26 26 -18 26 -28 8Z", Palette.Coral.Mix(ground, 0.15));
            canvas.Fill("M0 4 L0 -52 L30 4Z", Palette.White.Mix(ground, 0.06));
            canvas.Fill("M-5 4 L-5 -40 L-24 4Z", Palette.Paper.Mix(ground, 0.22));
            canvas.Restore();
        }
    }

    public static void Park(SKCanvas canvas, SKColor ground, SKColor light)
    {
        var random = new Random(8);
        // Both paths start and end 40 outside the picture, so their ends stay hidden. The lower
        // one is wider, as it is nearer.
        canvas.Stroke(Format($"M-40 250 C380 330 300 120 760 90 S1300 260 1660 120"), Palette.Sand.Mix(ground, 0.45), 62);
        canvas.Stroke(Format($"M-40 760 C260 820 500 700 800 850 S1400 690 1660 780"), Palette.Sand.Mix(ground, 0.45), 84);
        for (var i = 0; i < 260; i++)
        {
            var (x, y) = (random.Next(Width), random.Next(Height));
            canvas.Stroke(Format($"M{x} {y} l-4 -9 M{x} {y} l1 -11 M{x} {y} l6 -8"), light.Alpha(0.55), 2);
        }
        for (var i = 0; i < 90; i++)
            canvas.Fill(Format($"O {random.Next(Width)} {random.Next(Height)} 4 3.4"),
                (i % 3 == 0 ? Palette.Sun : i % 3 == 1 ? Palette.White : Palette.Rose).Alpha(0.7));
        // Trees stand along the edges.
        foreach (var y in Enumerable.Range(0, 34).Select(_ => random.Next(Height)).Order())
        {
            // Order needs all 34 heights before the first tree is drawn, so they are taken from
            // random ahead of these sides. Lower trees come later and overlap those behind them.
            // The sides run from 40 to 369, measured from either edge.
            var side = 40 + random.Next(330);
            Tree(canvas, random.Next(2) == 0 ? side : Width - side, y, 34 + random.Next(26), ground.Mix(Palette.Leaf.Shade(), 0.5));
        }
    }

    public static void Roofs(SKCanvas canvas, SKColor ground, SKColor light)
    {
        var random = new Random(3);
        // Below draws on the same canvas after this, so the turn must be undone at the end.
        canvas.Save();
        canvas.RotateDegrees(-9, Width / 2, Height / 2);
        SKColor[] tiles = [Palette.Coral, Palette.Sand, Palette.Rose, Palette.Slate, Palette.Teal];
        // Rows begin above the picture and end below it, because the turn by 9 degrees would leave
        // bare corners otherwise. For the same reason the houses reach beyond both sides.
        for (var row = -1; row < 8; row++)
        {
            // The start shifts from row to row, so the gaps do not line up: -200 in row 0, -267 in
            // row 1, and -133 in row -1, as the remainder keeps its sign. The step reads wide only
            // after the body has set it. About one gap in four is an alley of 54 instead of 8.
            for (float x = -200 - row * 67 % 90, wide; x < Width + 200; x += wide + (random.Next(4) == 0 ? 54 : 8))
            {
                wide = 90 + random.Next(80);
                var (y, high) = (row * 142f - 20, 88f + random.Next(14));
                var roof = tiles[random.Next(tiles.Length)].Mix(ground, 0.68);
                canvas.Fill(Format($"R {x + 8} {y + 12} {wide} {high} 3"), ground.Shade().Alpha(0.55));
                canvas.Fill(Format($"R {x} {y} {wide} {high} 3"), roof);
                // The upper 0.45 is lightened as the slope that faces the light; the rest keeps
                // the roof's own colour.
                canvas.Fill(Format($"R {x} {y} {wide} {high * 0.45f} 3"), roof.Mix(light, 0.45));
                canvas.Fill(Format($"R {x + wide * 0.7f} {y + high * 0.2f} 13 17 2"), roof.Shade());
            }
            // Rows are 142 apart and houses at most 101 high, which leaves at least 41 between
            // them. A tree's middle is 116 below the row's upper edge, so it fits into that lane.
            for (var x = 30 + row * 53 % 120; x < Width; x += 210)
                Tree(canvas, x, row * 142 + 96, 14, Palette.Leaf.Mix(ground, 0.62));
        }
        canvas.Restore();
    }

    private static void Tree(SKCanvas canvas, float x, float y, float size, SKColor color)
    {
        // Shadow to the lower right, crown, then a light patch to the upper left. Size is the
        // crown's radius across, not its whole width.
        canvas.Fill(Format($"O {x + size * 0.25f} {y + size * 0.35f} {size} {size * 0.9f}"), Palette.Ink.Alpha(0.2));
        canvas.Fill(Format($"O {x} {y} {size} {size * 0.94f}"), color);
        canvas.Fill(Format($"O {x - size * 0.2f} {y - size * 0.24f} {size * 0.62f} {size * 0.56f}"), color.Lit(0.16));
    }
}
