/*
 * Paints scenes for the stories on a 1920 x 1080 canvas and lists them by name in `OfStories`,
 * where `Everywhere` and `Draw` find them. A scene is either painted whole, as `Ferry` is, or laid
 * as a further layer over a finished ground such as `Harbour` or `Street`. Paint only ever goes on
 * top, so the order of the calls is the order of depth, back to front. The layers know their
 * ground only by fixed coordinates: whoever moves a shoreline there must move the numbers here
 * too. Random generators start from fixed seeds, so a scene comes out alike on each run.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Places that only stories tell of: the sea that stands in the streets, parts, and what lies below it.</summary>
public static partial class Scenery
{
    /// <summary>Other pictures take their grounds from `All`.</summary>
    public static readonly (string Name, Action<SKCanvas> Draw)[] OfStories =
    [
        ("ParkNight", canvas => Park(canvas, Hour.Night)),
        ("OfficeDawn", canvas => Room(canvas, Hour.Dusk, "office")),
        ("HarbourFlood", canvas =>
        {
            Harbour(canvas, Hour.Dusk);
            Flood(canvas, 692, Of(Hour.Dusk));
        }),
        ("HarbourStairs", canvas =>
        {
            Harbour(canvas, Hour.Day);
            Stairs(canvas, Of(Hour.Day));
        }),
        ("HarbourLanterns", canvas =>
        {
            Harbour(canvas, Hour.Night);
            Lanterns(canvas);
        }),
        ("StreetFlood", canvas =>
        {
            Street(canvas, Hour.Night);
            // The street's far edge is at 712 and its near corners are at 800, so water at 775
            // covers the road in front and leaves its far end dry.
            Flood(canvas, 775, Of(Hour.Night));
        }),
        ("StreetLanterns", canvas =>
        {
            Street(canvas, Hour.Night);
            Flood(canvas, 775, Of(Hour.Night));
            // The glow of the front lantern reaches down to 670 + 130 * 1.7 = 891, below the water
            // line. Painted after the flood, it brightens the water; painted before, it would lie
            // under it.
            Queue(canvas);
        }),
        ("StreetBelow", canvas => Street(canvas, Hour.Night, isBelow: true)),
        ("TowerBelow", TowerBelow),
        ("Ferry", Ferry),
        ("FerryFog", canvas =>
        {
            Ferry(canvas);
            Fog(canvas);
        }),
        ("FerryAway", FerryAway),
        ("FogMarket", FogMarket),
        ("WindHill", canvas => WindHill(canvas, Hour.Day)),
        ("TowerAbove", TowerAbove),
        ("TowerHall", TowerHall),
        ("Lighthouse", Lighthouse),
        ("Lock", Lock),
    ];

    /// <summary>Night by colour, but green: the light comes down through water.</summary>
    private static readonly Light below = new(C("0E3A5A"), C("3C93A0"), C("2B7088"), C("9FD6DA"), 0.34);

    /// <summary>
    /// Adds light instead of covering: the blend mode sums the colour with what is there, so
    /// overlapping glows get brighter. The ground has to be painted before, and a thing that should
    /// keep its own colour, like a lantern, after. `strength` is the opacity at the centre.
    /// </summary>
    private static void Glow(SKCanvas canvas, float x, float y, float radius, SKColor color, double strength)
    {
        // Both ends of the gradient have the same colour and differ only in opacity, and it ends
        // at the circle's own radius, so the rim fades out without an edge.
        using var paint = new SKPaint
        {
            IsAntialias = true,
            BlendMode = SKBlendMode.Plus,
            Shader = SKShader.CreateRadialGradient(new(x, y), radius, [color.Alpha(strength), color.WithAlpha(0)], SKShaderTileMode.Clamp),
        };
        canvas.DrawCircle(x, y, radius, paint);
    }

    /// <summary>What stands below the line `y` stands in water, which shows the sky.</summary>
    private static void Flood(SKCanvas canvas, float y, Light light)
    {
        // Invariant formatting keeps the point as decimal sign. Under a culture with a decimal
        // comma, a fraction would fall apart into two numbers in the path text.
        using (var water = Shapes.Path(FormattableString.Invariant($"M0 {y} L1920 {y} L1920 1080 L0 1080Z")))
            canvas.Fill(water, Shapes.Gradient(new(0, y), new(0, 1080), light.Low.Mix(C("2E8C93").At(light), 0.4).Alpha(0.72),
                C("24707F").At(light).Alpha(0.88)));
        Quad(canvas, 0, y - 3, 1920, 6, SKColors.White.Mix(light.Low, 0.3).Alpha(0.55));
        var random = new Random(11);
        for (var i = 0; i < 70; i++)
        {
            // `depth` is 0 at the water line and 1 near the lower edge, and sets place, length and
            // thickness together. For `y` 692 the streaks go from 30 x 3 at 704 to nearly 200 x 8
            // at 1062.
            var depth = random.NextSingle();
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, y + 12 + depth * (1050 - y), 30 + depth * 170, 3 + depth * 5, 4,
                SKColors.White.Mix(light.Low, 0.4).Alpha(0.14 + 0.2 * random.NextSingle()));
        }
    }

    /// <summary>The sea stands to both sides, and steps lead down between.</summary>
    private static void Stairs(SKCanvas canvas, Light light)
    {
        var stone = C("E4D6BB").At(light);
        var depth = C("174A60").At(light);
        // `side` mirrors the numbers around the middle at 960: 22 becomes 938 on the left and 982
        // on the right.
        foreach (var side in new[] { -1, 1 })
        {
            using (var wall = Shapes.Path(FormattableString.Invariant(
                $"M{960 + side * 22} 752 L{960 + side * 760} 1080 L{960 + side * 470} 1080 L{960 + side * 22} 858Z")))
                canvas.Fill(wall, Shapes.Gradient(new(960 + side * 22, 0), new(960 + side * 700, 0), depth, C("3E9DAA").At(light), C("63C3CC").At(light)));
            for (var i = 1; i < 4; i++)
                canvas.Stroke(FormattableString.Invariant(
                    $"M{960 + side * 30} {756 + i * 24} L{960 + side * (745 - i * 68)} 1080"), SKColors.White.Alpha(0.16), 5);
            Poly(canvas, SKColors.White.Alpha(0.85), 960 + side * 20, 750, 960 + side * 26, 748, 960 + side * 790, 1080, 960 + side * 744, 1080);
        }
        Poly(canvas, depth, 938, 752, 982, 752, 982, 860, 938, 860);
        // One looks down on them: the farther, the lower and darker.
        const int steps = 11;
        for (var step = 0; step < steps; step++)
        {
            // Each step ends where the next begins, at 0.72 of its nearness. The first goes from
            // 1080 up to 858 + 222 * 0.72 = 1018, the eleventh ends at about 864. At the lower
            // edge the stairs reach 472 to each side, 2 more than where the walls begin, so no
            // slit shows.
            float from = MathF.Pow(0.72f, step), to = MathF.Pow(0.72f, step + 1);
            // The factor 0.85 stands first so that the division is done in floating point; `step /
            // steps` alone would always be 0.
            Poly(canvas, stone.Mix(depth, 0.85 * step / steps), 960 - Wide(from), 858 + 222 * from, 960 + Wide(from), 858 + 222 * from,
                960 + Wide(to), 858 + 222 * to, 960 - Wide(to), 858 + 222 * to);
            canvas.Stroke(FormattableString.Invariant($"M{960 - Wide(to)} {858 + 222 * to} L{960 + Wide(to)} {858 + 222 * to}"),
                stone.Shade().Shade().Mix(depth, 0.3 + 0.6 * step / steps), 2 + 13 * to);
        }
        Glow(canvas, 960, 846, 90, Palette.Sun, 0.8);
        var random = new Random(3);
        for (var i = 0; i < 26; i++)
        {
            var near = random.NextSingle();
            // `i % 2 * 2 - 1` gives -1 and 1 in turn, so both sides get equally much foam. `near`
            // places it along the wall's rim and sizes it as well.
            var x = 960 + (i % 2 * 2 - 1) * (22 + 745 * near) + random.Next(-12, 12);
            Oval(canvas, x, 752 + 328 * near - 6, 4 + 14 * near, 3 + 10 * near, SKColors.White.Alpha(0.8));
        }

        static float Wide(float near) => 22 + 450 * near;
    }

    /// <summary>Lanterns leave the town in a row, as if they walked by themselves.</summary>
    private static void Lanterns(SKCanvas canvas)
    {
        canvas.DrawColor(Palette.Ink.Alpha(0.3), SKBlendMode.SrcOver);
        for (var i = 0; i < 13; i++)
        {
            // The nearest are the largest.
            var share = i / 12f;
            // Shrinks from 1.9 for the first lantern to 1.9 * 0.18 = 0.34 for the last. The count
            // of 13 and the divisor 12 belong together: they let `share` end at exactly 1.
            var size = 1.9f * (1 - 0.82f * share);
            var (x, y) = (150 + 1480 * share, 850 - 150 * MathF.Sin(share * 1.6f) - i % 2 * 12 * (1 - share));
            Glow(canvas, x, y, 120 * size, Palette.Sun, 0.4);
            Lantern(canvas, x, y, size);
            // What they leave on the water.
            for (var line = 0; line < 3; line++)
                Widgets.Box(canvas, x - (52 - line * 13) * size, y + (92 + line * 18) * size, (104 - line * 26) * size, 8 * size, 3 * size,
                    Palette.Sun.Alpha(0.5 - line * 0.13));
        }
    }

    /// <summary>Customers stand in line, from the corner at the left to the end of the street.</summary>
    private static void Queue(SKCanvas canvas)
    {
        const int count = 12;
        // Counts down so that the farthest is painted first and the nearer ones cover it.
        for (var i = count - 1; i >= 0; i--)
        {
            // Powers of 0.82 crowd the lanterns toward the point 1010, 640. The nearest hangs at
            // 50, 670 with size 1.7, the twelfth at about 902, 642 with size 0.19.
            var near = MathF.Pow(0.82f, i);
            var (x, y, size) = (1010 - 960 * near, 640 + 30 * near - i % 2 * 10 * near, 1.7f * near);
            Glow(canvas, x, y, 130 * size, Palette.Sun, 0.5);
            Lantern(canvas, x, y, size);
        }
    }

    /// <summary>
    /// Drawn around an origin inside the body, with the handle's top at -62 and the foot's end at
    /// 44; callers place cords and reflections by these numbers. The scale applies to line widths
    /// too, so far lanterns get thinner outlines.
    /// </summary>
    private static void Lantern(SKCanvas canvas, float x, float y, float size)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        canvas.Stroke("M0 -62 C-14 -62 -18 -52 -16 -44 M0 -62 C14 -62 18 -52 16 -44", Palette.Cocoa, 6);
        canvas.Shape("M-26 -44 L26 -44 L36 34 L-36 34Z", Palette.Sun.Lit(0.45), 5, 4);
        canvas.Fill("M-32 -50 L32 -50 L26 -40 L-26 -40Z M-40 32 L40 32 L34 44 L-34 44Z", Palette.Cocoa);
        canvas.Fill("M0 -18 C16 2 12 22 0 24 C-12 22 -16 2 0 -18Z", Palette.Coral);
        canvas.Restore();
    }

    /// <summary>Water instead of a sky: light from above, bubbles, and fish where birds would be.</summary>
    private static void Deep(SKCanvas canvas, int seed)
    {
        using (var all = Shapes.Path("M0 0 L1920 0 L1920 1080 L0 1080Z"))
            canvas.Fill(all, Shapes.Gradient(new(0, 0), new(0, 760), below.Low.Mix(below.High, 0.35), below.High, below.Haze));
        for (var i = 0; i < 7; i++)
        {
            var x = 120 + i * 290f;
            Poly(canvas, SKColors.White.Alpha(0.05 + i % 3 * 0.02), x, 0, x + 90 + i % 3 * 50, 0, x - 120 + i % 3 * 60, 780, x - 300, 780);
        }
        var random = new Random(seed);
        for (var i = 0; i < 60; i++)
        {
            // The product of two random numbers is more often small than large, so small bubbles
            // prevail and few come near 14.
            var size = 2 + random.NextSingle() * random.NextSingle() * 12;
            canvas.Stroke(FormattableString.Invariant($"O {random.Next(1920)} {random.Next(700)} {size} {size}"), SKColors.White.Alpha(0.3), 2);
        }
        // The fish draw from the same generator after the bubbles, so another number of bubbles
        // would move the fish too. Each third one swims to the left.
        for (var i = 0; i < 9; i++)
            Fish(canvas, 260 + i * 173 + random.Next(90), 130 + random.Next(330), 0.5f + random.NextSingle() * 0.8f, i % 3 == 0 ? -1 : 1);
    }

    /// <summary>
    /// `way` is 1 or -1: the shape has its head to the right, and a negative horizontal scale
    /// mirrors it. The colours come from `below`, so it fits only scenes under water.
    /// </summary>
    private static void Fish(SKCanvas canvas, float x, float y, float size, int way)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size * way, size);
        canvas.Fill("M-44 0 C-20 -24 20 -22 40 0 C20 22 -20 24 -44 0Z M-38 0 L-66 -18 L-60 0 L-66 18Z", below.High.Mix(SKColors.White, 0.24).Alpha(0.75));
        canvas.Fill("O 24 -4 3.5 3.5", below.High);
        canvas.Restore();
    }

    /// <summary>The second tower stands on its roof.</summary>
    private static void TowerBelow(SKCanvas canvas)
    {
        Deep(canvas, 21);
        Terrace(canvas, -30, 620, 850, 200, below, 0.5, 61, false);
        Terrace(canvas, 1290, 1950, 850, 200, below, 0.5, 62, false);
        using (var ground = Shapes.Path("M0 850 C500 800 1400 800 1920 856 L1920 1080 L0 1080Z"))
            canvas.Fill(ground, Shapes.Gradient(new(0, 820), new(0, 1080), C("B9C9B4").At(below, 0.25), C("6E8F8C").At(below)));
        Glow(canvas, 960, 640, 560, Palette.Sun, 0.26);
        canvas.Save();
        canvas.Translate(960, 30);
        // The negative vertical scale turns the tower over. Its foot at 20 lands at 30 - 48 = -18,
        // beyond the upper edge, and the ball on its roof at -350 lands at 30 + 840 = 870, on the
        // ground painted before.
        canvas.Scale(2.4f, -2.4f);
        // Less dark than the houses, 0.16 against 0.34, so that the tower stands out. `with` makes
        // a copy and leaves the shared `below` as it is.
        Tower(canvas, 0, 0, below with { Dark = 0.16 });
        canvas.Restore();
        foreach (var (x, y, size) in new[] { (610f, 560f, 1f), (1330f, 600f, 1.1f), (440f, 740f, 1.3f), (1510f, 760f, 1.35f) })
        {
            canvas.Stroke(FormattableString.Invariant($"M{x} 0 L{x} {y - 60 * size}"), Palette.Ink.Alpha(0.35), 3);
            Glow(canvas, x, y, 130 * size, Palette.Sun, 0.6);
            Lantern(canvas, x, y, size);
        }
        for (var i = 0; i < 9; i++)
        {
            // Weed that sways.
            var x = 60 + i * 228f;
            canvas.Stroke(FormattableString.Invariant($"M{x} 1080 C{x - 34} 1010 {x + 36} 960 {x} {880 + i % 3 * 30}"), C("3F8F78").At(below), 15);
        }
    }

    /// <summary>The pier on the mainland: Belltide lies across the water, as small as a promise.</summary>
    private static void Ferry(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 23, 640);
        Hills(canvas, 650, 60, C("8DB8C4").At(light, 0.62), 5);
        canvas.Save();
        canvas.Translate(420, 640);
        canvas.Scale(0.42f);
        Poly(canvas, C("8FC0A0").At(light, 0.4), -60, 60, 120, -60, 420, -150, 700, -70, 980, 60);
        Terrace(canvas, 60, 820, -20, 80, light, 0.45, 71, true, x => 70 * MathF.Exp(-MathF.Pow((x - 420) / 260, 2)));
        Tower(canvas, 430, -70, light);
        Terrace(canvas, 0, 900, 50, 84, light, 0.36, 72, true);
        canvas.Restore();
        // The sea's edge at 660 cuts off the shore of the shrunken town, which reaches down to 640
        // + 60 * 0.42 = 665, so no gap shows.
        using (var sea = Shapes.Path("M0 660 L1920 660 L1920 1080 L0 1080Z"))
            canvas.Fill(sea, Shapes.Gradient(new(0, 660), new(0, 1040), light.Low.Mix(C("63B9C4").At(light), 0.45), C("2E8C93").At(light), C("24707F").At(light)));
        var random = new Random(6);
        for (var i = 0; i < 90; i++)
        {
            var depth = random.NextSingle();
            // Squaring `depth` crowds the streaks toward the horizon: 0.5 lands at about 750, not
            // halfway down at 833.
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, 668 + depth * depth * 330, 24 + depth * 150, 2.5f + depth * 4, 3,
                SKColors.White.Mix(light.Low, 0.4).Alpha(0.24));
        }
        Ship(canvas, 1370, 770, 1.5f, light);
        // Planks, and the booth where tickets are sold.
        var wood = C("C98A5A").At(light);
        Poly(canvas, wood.Lit(0.12), 0, 1080, 0, 900, 1920, 930, 1920, 1080);
        Poly(canvas, wood.Shade(), 0, 900, 1920, 930, 1920, 946, 0, 918);
        for (var i = 0; i < 17; i++)
            Poly(canvas, wood.Shade().Alpha(0.7), i * 128f - 60, 1080, i * 122f + 14, 906 + i * 1.8f, i * 122f + 19, 906 + i * 1.8f, i * 128f - 52, 1080);
        foreach (var x in new[] { 560f, 1080f, 1640f })
            canvas.Shape(FormattableString.Invariant($"R {x} 850 38 110 12"), Palette.Navy.At(light), 5, 8);
        canvas.Shape("M70 560 L430 560 L430 930 L70 922Z", Palette.Paper.At(light), 6, 22);
        canvas.Shape("M130 640 L370 640 L370 770 L130 770Z", Palette.Navy.At(light), 6, 0);
        canvas.Fill("M140 650 L360 650 L360 762 L140 762Z", C("FFE08A"));
        canvas.Shape("M110 768 L390 768 L390 794 L110 794Z", wood, 5, 6);
        // Neighbouring stripes of the awning share an edge: the first ends at 92.5, where the
        // second begins.
        for (var i = 0; i < 8; i++)
            canvas.Shape(FormattableString.Invariant($"M{40 + i * 52.5f} 566 L{62 + i * 47f} 500 L{109 + i * 47f} 500 L{92.5f + i * 52.5f} 566Z"),
                (i % 2 == 0 ? Palette.Coral : Palette.Paper).At(light), 4, 4);
        for (var i = 0; i < 5; i++)
            Gull(canvas, 820 + i * 120 + random.Next(40), 240 + random.Next(170), 0.6f + random.NextSingle() * 0.7f, light);
    }

    /// <summary>From the boat's stern: the pier grows small, and four on it wave.</summary>
    private static void FerryAway(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 31, 640);
        Hills(canvas, 650, 130, C("8DB8C4").At(light, 0.5), 7);
        Hills(canvas, 660, 70, C("7FB3A4").At(light, 0.35), 9);
        using (var sea = Shapes.Path("M0 650 L1920 650 L1920 1080 L0 1080Z"))
            canvas.Fill(sea, Shapes.Gradient(new(0, 650), new(0, 1040), light.Low.Mix(C("63B9C4").At(light), 0.45), C("2E8C93").At(light),
                C("24707F").At(light)));
        // The wake leads back to where we were.
        foreach (var (far, near) in new[] { (938, 640), (984, 1230) })
            canvas.Fill(FormattableString.Invariant($"M{far} 664 L{far + 8} 664 L{near + 70} 1080 L{near - 20} 1080Z"),
                SKColors.White.Mix(light.Low, 0.35).Alpha(0.3));
        // One generator serves the streaks and then the gulls, so another number of streaks would
        // move the birds.
        var random = new Random(12);
        for (var i = 0; i < 80; i++)
        {
            var depth = random.NextSingle();
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, 662 + depth * depth * 330, 24 + depth * 150, 2.5f + depth * 4, 3,
                SKColors.White.Mix(light.Low, 0.4).Alpha(0.24));
        }
        var wood = C("C98A5A").At(light, 0.1);
        foreach (var x in new[] { 730f, 850f, 970f, 1090f, 1190f })
            canvas.Fill(FormattableString.Invariant($"M{x} 640 L{x + 14} 640 L{x + 14} 684 L{x} 684Z"), wood.Shade());
        canvas.Shape("M690 624 L1230 624 L1230 646 L690 646Z", wood, 4, 4);
        canvas.Shape("M716 536 L830 536 L830 624 L716 624Z", Palette.Paper.At(light), 4, 8);
        canvas.Fill("M738 562 L808 562 L808 594 L738 594Z", C("FFE08A"));
        for (var i = 0; i < 4; i++)
            canvas.Shape(FormattableString.Invariant(
                $"M{706 + i * 33.5f} 540 L{714 + i * 30f} 514 L{744 + i * 30f} 514 L{739.5f + i * 33.5f} 540Z"),
                (i % 2 == 0 ? Palette.Coral : Palette.Paper).At(light), 3, 2);
        // `Waving` ends the clothes at 624, the upper edge of this deck, so the two heights have
        // to change together.
        Waving(canvas, 900, C("5A3A2E"), C("2F8A76"), light);
        Waving(canvas, 970, C("2E2A44"), C("3A3658"), light);
        Waving(canvas, 1040, C("F2CE6B"), C("8E2F45"), light);
        Waving(canvas, 1110, C("DDE6F2"), C("4C7D9C"), light);
        // Our own rail and a rope of the sail.
        canvas.Stroke("M1760 -10 L1610 884", Palette.Cocoa.At(light), 9);
        canvas.Shape("M-10 862 L1930 862 L1930 898 L-10 898Z", C("C98A5A").At(light), 6, 10);
        for (var i = 0; i < 11; i++)
            canvas.Shape(FormattableString.Invariant($"M{70 + i * 178} 898 L{104 + i * 178} 898 L{104 + i * 178} 1090 L{70 + i * 178} 1090Z"),
                C("C98A5A").At(light).Shade(), 5, 6);
        for (var i = 0; i < 4; i++)
            Gull(canvas, 1240 + i * 110 + random.Next(40), 230 + random.Next(170), 0.7f + random.NextSingle() * 0.6f, light);
    }

    /// <summary>Too far away for a face: hair, clothes and a raised arm. She stands on the planks at `x`.</summary>
    private static void Waving(SKCanvas canvas, float x, SKColor hair, SKColor clothes, Light light)
    {
        // The arm comes first so that the body covers its shoulder end, and the hair before the
        // face, which leaves it as a rim.
        canvas.Stroke(FormattableString.Invariant($"M{x + 8} 590 L{x + 25} 562"), clothes.At(light), 8);
        canvas.Shape(FormattableString.Invariant($"M{x - 11} 584 L{x + 11} 584 L{x + 16} 624 L{x - 16} 624Z"), clothes.At(light), 3, 3);
        canvas.Shape(FormattableString.Invariant($"R {x - 17} 550 34 36 16"), hair.At(light), 3, 3);
        canvas.Fill(FormattableString.Invariant($"R {x - 11} 563 22 20 10"), C("F6D5BF").At(light));
    }

    /// <summary>
    /// `hour` has to be that of the ground, since its lower sky colour tints the fog. An even veil
    /// dulls the whole picture, then blurred ovals centred between 560 and 939 thicken it farther
    /// down.
    /// </summary>
    private static void Fog(SKCanvas canvas, Hour hour = Hour.Dusk)
    {
        var light = Of(hour);
        canvas.DrawColor(light.Low.Mix(SKColors.White, 0.55).Alpha(0.42), SKBlendMode.SrcOver);
        var random = new Random(8);
        // One paint serves all the banks and only its colour changes, so the blur is set up once.
        using var soft = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 46) };
        for (var i = 0; i < 26; i++)
        {
            soft.Color = SKColors.White.Mix(light.Low, 0.2).Alpha(0.2 + 0.2 * random.NextDouble());
            canvas.DrawOval(random.Next(1920), 560 + random.Next(380), 260 + random.Next(240), 46 + random.Next(50), soft);
        }
    }
}
