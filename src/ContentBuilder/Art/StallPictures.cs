/*
 * Paints two backdrops on a given canvas, a table seen from above and a shrine's stall, with
 * helpers for the candles and lanterns. Both are painted from back to front, so later shapes hide
 * the ends of earlier ones and the order of the calls matters. Coordinates are absolute within the
 * stated sizes, and paths with computed numbers go through Format before Shapes parses them.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Where the shrine's cards are laid, and where its fortunes are drawn.</summary>
internal static class StallPictures
{
    private static readonly SKColor wood = SKColor.Parse("B98357"), brass = SKColor.Parse("F3CB74");

    /// <summary>1160 x 724, seen from above: a cloth over a wooden table, and two candles.</summary>
    public static void Table(SKCanvas canvas)
    {
        using var top = Shapes.Path("R 8 8 1144 700 44");
        // The boards and their grain are passed as the inside of the shape, so lines running from
        // 0 to 1160 are cut at the table's rounded edge.
        canvas.Shape(top, wood, 8, 14, () =>
        {
            for (var y = 66; y < 720; y += 58)
            {
                canvas.Stroke(Format($"M0 {y} L1160 {y}"), wood.Shade(), 4);
                // The start depends on the row, so the grain doesn't line up between boards: y 66
                // starts at -58, y 124 at 118.
                for (var x = y * 7 % 230 - 60; x < 1160; x += 290)
                    canvas.Stroke(Format($"M{x} {y - 36} q50 -9 110 0 M{x + 34} {y - 20} q40 7 90 0"), wood.Shade().Alpha(0.45), 3);
            }
        });
        // The moon, as it grows and wanes.
        canvas.Stroke("M330 96 L830 96", brass.Alpha(0.7), 3);
        foreach (var (i, share) in new[] { 0.3f, 0.65f, 1f, 0.65f, 0.3f }.Index())
        {
            var (x, size) = (380 + i * 100, i == 2 ? 36 : 27);
            canvas.Shape(Format($"O {x} 96 {size} {size}"), Palette.Plum.Shade(), 4, 0);
            canvas.Save();
            // The bright disc is 4 units smaller than the dark one beneath, which leaves a dark
            // rim. The clip keeps the covering circle below from painting over that rim.
            using var disc = Shapes.Path(Format($"O {x} 96 {size - 4} {size - 4}"));
            canvas.ClipPath(disc, SKClipOperation.Intersect, true);
            canvas.Fill(disc, brass);
            // A dark circle, moved sideways, covers part of the bright disc. For the first moon it
            // moves 27 * 0.3 * 1.5 = 12.15 to the left and leaves a thin crescent on the right;
            // the last two moons mirror this, and the full one in the middle has no cover.
            if (share < 1)
                canvas.Fill(Format($"O {x + (i < 2 ? -1 : 1) * size * share * 1.5f} 96 {size} {size}"), Palette.Plum.Shade());
            canvas.Restore();
        }
        foreach (var x in new[] { 130, 1030 })
            Candle(canvas, x, 96);
        // Its ends hang over the table's.
        for (var y = 196; y < 656; y += 14)
            canvas.Stroke(Format($"M4 {y} L20 {y} M1140 {y} L1156 {y}"), brass.Shade(), 5);
        // The cloth starts at x 16 and ends at 1144, so it hides the inner ends of the fringe,
        // which runs from 4 to 20 and from 1140 to 1156.
        canvas.Shape("R 16 180 1128 488 10", Palette.Plum, 7, 8);
        canvas.Stroke("R 34 198 1092 452 6", brass, 5);
        canvas.Stroke("R 46 210 1068 428 4", brass.Alpha(0.45), 3);
        // Four-pointed stars reaching 30 units from their centres, 262 apart around the table's
        // middle at x 580.
        foreach (var (x, y) in new[] { (318, 424), (580, 424), (842, 424) })
            canvas.Fill(Format($"M{x} {y - 30} l9 21 l21 9 l-21 9 l-9 21 l-9 -21 l-21 -9 l21 -9Z"), brass);
    }

    private static void Candle(SKCanvas canvas, int x, int y)
    {
        // The translucent circles overlap, so the glow grows stronger towards the flame.
        foreach (var size in new[] { 84, 66, 50 })
            canvas.Fill(Format($"O {x} {y} {size} {size}"), Palette.Sun.Alpha(0.16));
        canvas.Shape(Format($"O {x} {y} 40 40"), brass, 5, 8);
        canvas.Shape(Format($"O {x} {y} 23 23"), Palette.Paper, 4, 5);
        canvas.Fill(Format($"M{x} {y - 17} c15 15 10 28 0 28 c-10 0 -15 -13 0 -28Z"), Palette.Coral);
        canvas.Fill(Format($"O {x} {y + 3} 5 7"), Palette.Sun);
    }

    /// <summary>1044 x 720: the shrine's stall. What fortunes are drawn from stands in the middle of its counter.</summary>
    public static void Stall(SKCanvas canvas)
    {
        var wall = Palette.Plum.Shade();
        canvas.Shape("R 84 120 876 430 6", wall, 7, 0);
        for (var x = 146; x < 950; x += 62)
            canvas.Stroke(Format($"M{x} 124 L{x} 500"), wall.Shade(), 4);
        // As with the candles, overlapping ellipses make the light stronger in the middle.
        foreach (var size in new[] { 300, 240, 180 })
            canvas.Fill(Format($"O 522 340 {size} {size * 0.72f}"), Palette.Sun.Alpha(0.1));
        // Fortunes that players did not want to keep are tied to strings.
        var random = new Random(809);
        // The seed is fixed, so the slips keep their lengths from run to run. Both sides draw from
        // one sequence: adding a slip changes the lengths of those after it.
        foreach (var left in new[] { 104, 724 })
            for (var row = 0; row < 3; row++)
            {
                var y = 322 + row * 58;
                canvas.Stroke(Format($"M{left} {y} q108 14 216 0"), Palette.Sand.Shade(), 5);
                for (var x = left + 18; x < left + 206; x += 23)
                {
                    // The slips follow the string's curve: the sag is 7 at the middle, where the
                    // string hangs lowest, and 1.6 at the first slip. Lengths run from 22 to 33.
                    var (sag, length) = (7 - MathF.Abs(x - left - 108) * 0.06f, 22 + random.Next(12));
                    canvas.Shape(Format($"M{x - 6} {y + sag - 6} l13 0 l-2 {length + 6} l-12 -5Z"), Palette.Paper, 2.5f, 3);
                }
            }
        foreach (var x in new[] { 212, 832 })
            Lantern(canvas, x, 190);
        foreach (var x in new[] { 66, 942 })
        {
            canvas.Shape(Format($"R {x} 110 36 430 4"), Palette.Coral, 7, 8);
            canvas.Fill(Format($"R {x + 3} 462 30 44 0"), Palette.Ink);
        }
        // A short curtain below the roof.
        for (var i = 0; i < 4; i++)
            canvas.Shape(Format($"M{322 + i * 101} 140 l97 0 l-2 66 l-93 0Z"), i % 2 == 0 ? Palette.Coral : Palette.Paper, 5, 6);
        var tiles = Palette.Teal.Shade();
        // Painted after the lanterns and the curtain, so that it covers the upper ends of the
        // cords and the curtain's top edge.
        canvas.Shape("M6 138 C170 122 318 84 390 34 L654 34 C726 84 874 122 1038 138 L1008 176 "
            + "C850 156 690 148 522 148 C354 148 194 156 36 176Z", tiles, 8, 12);
        // The lines fan out from the ridge, 18 apart at the top and 62 at the eaves. The terms
        // with the absolute value lower the outer ones to follow the curved edge.
        for (var i = -7; i <= 7; i++)
            canvas.Stroke(Format($"M{522 + i * 18} 46 Q{522 + i * 40} {92 + Math.Abs(i) * 2} {522 + i * 62} {136 + Math.Abs(i) * 2.4f}"),
                tiles.Shade(), 4);
        canvas.Shape("R 366 18 312 28 12", Palette.Coral, 7, 6);
        canvas.Shape("O 522 32 24 24", brass, 6, 5);
        // The counter.
        canvas.Shape("R 34 536 976 168 10", wood.Shade(), 8, 12);
        for (var x = 156; x < 1000; x += 122)
            canvas.Stroke(Format($"M{x} 546 L{x} 694"), wood.Shade().Shade(), 4);
        // The counter's top overlaps its front by 10 units, so it has to come after the front and
        // its boards.
        canvas.Shape("M62 484 L982 484 L1032 546 L12 546Z", wood.Lit(0.12), 8, 8);
        canvas.Fill("O 522 514 170 20", Palette.Ink.Alpha(0.3));
        // Hangs from the front edge of the counter's top at y 546, centred on x 522, the middle of
        // the stall.
        canvas.Shape("M372 546 L672 546 L672 656 L522 690 L372 656Z", Palette.Plum, 6, 8);
        canvas.Stroke("M388 546 L388 644 L522 674 L656 644 L656 546", brass, 5);
        Icons.Glyph(canvas, "glyph.Star", 478, 560, 88, brass);
    }

    private static void Lantern(SKCanvas canvas, int x, int y)
    {
        // The cord starts at y 140 whatever y is given, a height that the roof covers later; y
        // only sets how low the lantern hangs.
        canvas.Stroke(Format($"M{x} 140 L{x} {y}"), Palette.Ink, 5);
        canvas.Fill(Format($"O {x} {y + 50} 82 82"), Palette.Sun.Alpha(0.2));
        canvas.Shape(Format($"R {x - 40} {y + 6} 80 90 34"), Palette.Sun, 6, 10);
        foreach (var rib in new[] { 30, 51, 72 })
            canvas.Stroke(Format($"M{x - 38} {y + rib} q38 9 76 0"), Palette.Sun.Shade(), 3);
        // The two caps overlap the body's ends, which lie at y + 6 and y + 96, and so are painted
        // last.
        canvas.Shape(Format($"R {x - 22} {y - 2} 44 14 4"), Palette.Ink, 3, 0);
        canvas.Shape(Format($"R {x - 22} {y + 90} 44 14 4"), Palette.Ink, 3, 0);
    }

    /// <summary>
    /// The invariant culture writes a decimal point. With a decimal comma, 172.8 would become 172,8
    /// and be read as two numbers.
    /// </summary>
    private static string Format(FormattableString text) => text.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
