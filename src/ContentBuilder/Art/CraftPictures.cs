/*
 * Queues the workshop's pictures: the sea chart, one knot for each item and a ring of marks. The
 * actions put into `drawn` paint only when the caller runs them. The chart is laid out in the
 * screen's units and shrunk as a whole, and its shapes are written as path text, with the islands
 * computed by Coast.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The workshop's chart: knots on a rope that leads past the harbour's islands.</summary>
internal static class CraftPictures
{
    private const string Folder = "UIs/01_Common/19_CraftDuration/";

    /// <summary>In units of the screen that lays it out, and how many of them a pixel is.</summary>
    private const float ChartWidth = 7200, ChartHeight = 3800, Unit = 3.6f;

    /// <summary>
    /// Middle, size and seed of each island; the seed shifts the bays, so that islands differ yet
    /// come out the same in each build.
    /// </summary>
    private static readonly (float X, float Y, float Size, int Seed)[] islands =
        [(2810, 2880, 330, 1), (3840, 1000, 300, 2), (900, 1120, 420, 3), (5300, 2900, 460, 4), (6300, 1000, 380, 5), (700, 3200, 300, 6)];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        // 7200 by 3800 units make 2000 by 1055 pixels, the fraction being cut off.
        drawn.Add(() => add(Folder + "Craft_Chart", (int)(ChartWidth / Unit), (int)(ChartHeight / Unit), Chart));
        foreach (var (item, color) in new[]
        {
            ("Drop", Palette.Sky), ("Waves", Palette.Teal), ("Sand", Palette.Sun), ("Rope", Palette.Sand), ("Lantern", Palette.Sun),
            ("Invitation", Palette.Coral), ("Watch", Palette.Slate), ("Pinwheel", Palette.Coral), ("Birdcage", Palette.Sun),
        })
            drawn.Add(() => add(Folder + "Knot_" + item, 192, 192, canvas => Pictures.Thing(canvas, item, color, 192)));
        drawn.Add(() => add(Folder + "Craft_Orbit", 512, 512, static canvas =>
        {
            // Sixty turns of 6 degrees close the circle. Each is undone before the next, or the
            // angles would add up.
            for (var i = 0; i < 60; i++)
            {
                canvas.Save();
                canvas.RotateDegrees(i * 6, 256, 256);
                canvas.Fill("R 250 8 12 5 2", SKColors.White);
                canvas.Restore();
            }
        }));
    }

    private static void Chart(SKCanvas canvas)
    {
        canvas.Scale(1 / Unit);
        using (var sea = Shapes.Path(Format($"M0 0 L{ChartWidth} 0 L{ChartWidth} {ChartHeight} L0 {ChartHeight}Z")))
            canvas.Fill(sea, Shapes.Gradient(new(0, 0), new(ChartWidth, ChartHeight), Palette.Teal.Mix(Palette.Navy, 0.45),
                Palette.Navy.Mix(Palette.Ink, 0.25)));
        for (var x = 300f; x < ChartWidth; x += 600)
            canvas.Stroke(Format($"M{x} 0 L{x} {ChartHeight}"), Palette.White.Alpha(0.06), 6);
        for (var y = 200f; y < ChartHeight; y += 600)
            canvas.Stroke(Format($"M0 {y} L{ChartWidth} {y}"), Palette.White.Alpha(0.06), 6);
        // Shallows from 2.68 times the island's size down to 1.42, the widest first. The faint
        // layers add up towards the coast. They are done for all islands before any land, so none
        // tints a neighbour's ground.
        foreach (var island in islands)
            for (var depth = 4; depth >= 1; depth--)
                canvas.Fill(Coast(island, 1 + depth * 0.42f), Palette.Sky.Alpha(0.055));
        foreach (var island in islands)
        {
            // The land covers the inner half of this line, which leaves 17 units of shade around
            // the coast.
            canvas.Stroke(Coast(island, 1), Palette.Ink.Alpha(0.35), 34);
            canvas.Fill(Coast(island, 1), Palette.Sand.Mix(Palette.Navy, 0.22));
            canvas.Fill(Coast(island, 0.78f), Palette.Leaf.Mix(Palette.Navy, 0.3));
            canvas.Fill(Coast(island, 0.42f), Palette.Leaf.Mix(Palette.Navy, 0.12));
        }
        Rose(canvas, 5900, 2050, 330);
    }

    /// <summary>
    /// Path text needs a point in its decimals; under a culture with decimal commas 1.5 would
    /// become "1,5".
    /// </summary>
    private static string Format(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    /// <summary>A round shape with a few bays, the same at each size.</summary>
    internal static string Coast((float X, float Y, float Size, int Seed) island, float scale)
    {
        const int corners = 120;
        var text = new StringBuilder();
        for (var i = 0; i <= corners; i++)
        {
            // The last step, 120, wraps to angle 0 and so meets the first corner exactly.
            var angle = i % corners * MathF.Tau / corners;
            // Whole numbers of waves, two and five, join without a step where the circle closes.
            // Together they stay within 0.26, so the radius runs from 0.74 to 1.26 of its size.
            var bay = 0.16f * MathF.Sin(angle * 2 + island.Seed) + 0.1f * MathF.Sin(angle * 5 + island.Seed * 3);
            var way = island.Size * scale * (1 + bay);
            var (x, y) = (island.X + way * 1.25f * MathF.Cos(angle), island.Y + way * MathF.Sin(angle));
            text.Append(i == 0 ? 'M' : 'L').Append(Format($"{x} {y} "));
        }
        return text.Append('Z').ToString();
    }

    private static void Rose(SKCanvas canvas, float x, float y, float size)
    {
        foreach (var ring in new[] { size * 0.7f, size * 0.62f })
            canvas.Stroke(Format($"O {x} {y} {ring} {ring}"), Palette.White.Alpha(0.14), 8);
        for (var i = 0; i < 8; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 45, x, y);
            // Points at even steps reach the full size, those between them 0.55 of it: 330 and
            // 181.5 on the chart. The two halves differ in brightness, which makes each point look
            // folded.
            var reach = i % 2 == 0 ? size : size * 0.55f;
            canvas.Fill(Format($"M{x} {y - reach} L{x + size * 0.12f} {y - size * 0.12f} L{x} {y}Z"), Palette.White.Alpha(0.2));
            canvas.Fill(Format($"M{x} {y - reach} L{x - size * 0.12f} {y - size * 0.12f} L{x} {y}Z"), Palette.White.Alpha(0.1));
            canvas.Restore();
        }
    }
}
