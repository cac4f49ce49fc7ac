/*
 * Paints the fog market, the hill of pinwheels and the tower that hangs upside down, from outside
 * and from within. HangingTown, Wheels, Ropes, Planks, ClockFace and Steps are layers that
 * TowerHall and TowerAbove share with the battle grounds, so a change to one shows in both. They
 * paint over each other, and callers must keep the order from far to near. What hangs is drawn
 * upright under a mirrored y axis. Sizes and positions are computed from loop counters, which
 * makes repeated things vary without chance.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Places of the campaign's later regions, for their pictures and their stories.</summary>
public static partial class Scenery
{
    /// <summary>Fog by the bottle, on the quay's own wall.</summary>
    private static void FogMarket(SKCanvas canvas)
    {
        Harbour(canvas, Hour.Dusk);
        Fog(canvas);
        var light = Of(Hour.Dusk);
        var wood = C("B07A55").At(light);
        canvas.Shape("M-20 880 L1940 880 L1940 1100 L-20 1100Z", wood.Shade(), 6, 4);
        canvas.Shape("M-20 858 L1940 858 L1940 904 L-20 904Z", wood, 6, 6);
        // Sizes repeat after four bottles: 1.1, 1.26, 1.42 and 1.58.
        for (var i = 0; i < 9; i++)
            Bottle(canvas, 130 + i * 208, 862, 1.1f + i * 5 % 4 * 0.16f, i);
        // What has just been opened.
        using var soft = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 26) };
        soft.Color = SKColors.White.Alpha(0.55);
        for (var i = 0; i < 8; i++)
            canvas.DrawOval(970 + MathF.Sin(i * 1.1f) * (24 + i * 16), 610 - i * 56, 44 + i * 22, 30 + i * 9, soft);
    }

    /// <summary>
    /// The origin is the middle of the bottle's base, so y is the height of the surface it stands
    /// on.
    /// </summary>
    private static void Bottle(SKCanvas canvas, float x, float y, float size, int number)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        Glow(canvas, 0, -80, 100, SKColors.White, 0.3);
        canvas.Shape("M-18 -176 L18 -176 L18 -140 C60 -122 62 -94 62 -66 L62 -18 C62 -4 52 0 42 0 L-42 0 C-52 0 -62 -4 -62 -18 L-62 -66 "
            + "C-62 -94 -60 -122 -18 -140Z", C("BFDDE4").Alpha(0.82), 5, 4);
        canvas.Stroke("M-40 -30 C-20 -60 8 -10 24 -44 C36 -70 4 -84 -10 -66 M-34 -84 C-10 -112 20 -92 38 -104", SKColors.White.Alpha(0.85), 9);
        // Number 4 stays open, which FogMarket relies on for its rising fog; numbers divisible by
        // three get the coral label.
        if (number != 4)
            canvas.Shape("M-22 -202 L22 -202 L18 -170 L-18 -170Z", C("C99B6A"), 4, 3);
        canvas.Shape("M-34 -62 L34 -62 L34 -30 L-34 -30Z", (number % 3 == 0 ? Palette.Coral : Palette.Paper).Alpha(0.9), 3, 3);
        canvas.Restore();
    }

    /// <summary>Pinwheels stand in rows like corn, and what was written flies away over them.</summary>
    private static void WindHill(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        Sky(canvas, light, hour, 41, 660);
        Hills(canvas, 690, 130, C("8DB8C4").At(light, 0.45), 12);
        using (var hill = Shapes.Path("M-20 900 C420 560 1180 470 1940 800 L1940 1100 L-20 1100Z"))
            canvas.Fill(hill, Shapes.Gradient(new(0, 560), new(0, 1080), C("B5DB9D").At(light), C("74B384").At(light)));
        Mill(canvas, 1130, 640, light);
        SKColor[] sails = [Palette.Coral, Palette.Sun, Palette.Teal, Palette.Rose];
        for (var row = 0; row < 4; row++)
        {
            // Rows run from far to near: size grows from 0.45 to 1.41 and spacing from 120 to 258,
            // while the count falls from 16 to 7.
            var size = 0.45f + row * 0.32f;
            for (var i = 0; i < 16 - row * 3; i++)
            {
                var x = 60 + row * 34 + i * (120 + row * 46f);
                // The sine lifts a row by up to 70 at the middle of the picture, so that it
                // follows the rounded hill.
                var y = 760 + row * 92 - 70 * MathF.Sin(x / 1920 * MathF.PI);
                canvas.Stroke(FormattableString.Invariant($"M{x} {y + 80 * size} L{x} {y}"), Palette.White.At(light), 7 * size);
                canvas.Save();
                canvas.Translate(x, y);
                canvas.Scale(size);
                canvas.RotateDegrees(i * 23 + row * 40);
                for (var sail = 0; sail < 4; sail++)
                {
                    // Turns add up, so four quarters set the sails around the hub on top of the
                    // wheel's own starting angle.
                    canvas.RotateDegrees(90);
                    // The remainder binds before the factor, so sails alternate between the plain
                    // and the lighter colour.
                    canvas.Shape("M0 0 L54 0 L46 30 L14 22Z", sails[(i + row) % 4].Lit(sail % 2 * 0.3).At(light), 3, 3);
                }
                canvas.Fill("O 0 0 7 7", Palette.White);
                canvas.Restore();
            }
        }
        for (var i = 0; i < 4; i++)
            canvas.Stroke(FormattableString.Invariant(
                $"M{-40 + i * 90} {560 - i * 104} C{500 + i * 60} {420 - i * 96} {860 + i * 80} {640 - i * 120} {1420 + i * 120} {330 - i * 74}"),
                SKColors.White.Alpha(0.5), 9 - i);
        for (var i = 0; i < 11; i++)
        {
            canvas.Save();
            // The pages climb in groups of three: heights 560, 563, 566, then 431. With their
            // shrinking scale, those further right look further away.
            canvas.Translate(230 + i * 150, 560 - i * 43 + i % 3 * 46);
            canvas.RotateDegrees(i * 47 - 30);
            canvas.Scale(1.25f - i * 0.07f);
            canvas.Shape("M-34 -24 L34 -24 L34 24 L-34 24Z", Palette.Paper, 4, 3);
            canvas.Stroke("M-22 -8 L20 -8 M-22 6 L8 6", Palette.Slate, 4);
            canvas.Restore();
        }
    }

    /// <summary>
    /// The point given is the middle of the mill's foot. The origin then moves up to the hub, so
    /// that the sails turn about it.
    /// </summary>
    private static void Mill(SKCanvas canvas, float x, float y, Light light)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Shape("M-62 0 L-40 -240 L40 -240 L62 0Z", C("F7EFE2").At(light, 0.08), 5, 6);
        canvas.Shape("M-52 -236 L0 -306 L52 -236Z", C("E8735A").At(light, 0.06), 5, 5);
        canvas.Shape("M-16 0 L-16 -50 C-16 -72 16 -72 16 -50 L16 0Z", Palette.Cocoa.At(light), 4, 3);
        canvas.Translate(0, -236);
        canvas.RotateDegrees(18);
        for (var i = 0; i < 4; i++)
        {
            canvas.RotateDegrees(90);
            canvas.Stroke("M0 0 L190 0", Palette.Cocoa.At(light), 8);
            canvas.Shape("M44 4 L188 4 L188 46 L44 40Z", Palette.White.At(light), 4, 3);
        }
        canvas.Fill("O 0 0 13 13", Palette.Sun);
        canvas.Restore();
    }

    /// <summary>It hangs from the clouds over the town, and its roof points at the market.</summary>
    private static void TowerAbove(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 57, 760);
        Hills(canvas, 860, 110, C("8DB8C4").At(light, 0.4), 15);
        Terrace(canvas, -40, 1960, 950, 120, light, 0.34, 81, true);
        Terrace(canvas, -40, 1960, 1060, 150, light, 0.12, 82, true);
        Glow(canvas, 960, 430, 620, Palette.Sun, 0.34);
        // A second town hangs beside it.
        foreach (var (left, right, seed) in new[] { (-60f, 640f, 83), (1290f, 1980f, 84) })
        {
            canvas.Save();
            canvas.Translate(0, 60);
            // Flipping y after moving to 60 makes the roofs grow downwards from there, to about
            // 290 for a height of 230.
            canvas.Scale(1, -1);
            Terrace(canvas, left, right, 0, 230, light, 0.2, seed, true);
            canvas.Restore();
        }
        canvas.Save();
        canvas.Translate(960, 40);
        canvas.Scale(2.4f, -2.4f);
        // The tower is lit with no darkness at all, so it stands out from the dusk around it.
        Tower(canvas, 0, 0, light with { Dark = 0 });
        canvas.Restore();
        var random = new Random(5);
        // Clouds pile up downwards here.
        canvas.Save();
        canvas.Scale(1, -1);
        for (var i = 0; i < 15; i++)
            Cloud(canvas, i * 7 % 15 * 140 - 20, -26 - i % 3 * 16, 0.9f + i % 4 * 0.22f, SKColors.White.Mix(light.Low, 0.12 + i % 3 * 0.12), random);
        canvas.Restore();
        Steps(canvas, light);
    }

    /// <summary>They lead up to the door, which is upside down as well.</summary>
    private static void Steps(SKCanvas canvas, Light light)
    {
        for (var i = 0; i < 13; i++)
        {
            // Dividing by 15 for 13 steps ends at 0.2 rather than 0: half the width goes from 74
            // to about 15, and thickness and outline shrink alike.
            var near = 1 - i / 15f;
            canvas.Shape(string.Create(CultureInfo.InvariantCulture,
                $"M{1700 - i * 52 - 74 * near} {900 - i * 56} L{1700 - i * 52 + 74 * near} {900 - i * 56} "
                + $"L{1700 - i * 52 + 66 * near} {900 - i * 56 + 22 * near} L{1700 - i * 52 - 66 * near} {900 - i * 56 + 22 * near}Z"),
                Palette.Paper.At(light), 4 * near, 4);
        }
    }

    /// <summary>Within it: the town hangs from above, and one stands on a clock.</summary>
    private static void TowerHall(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        HangingTown(canvas, light);
        Wheels(canvas, light);
        Ropes(canvas, light, 590, 1330);
        Planks(canvas, light);
        ClockFace(canvas, light);
    }

    /// <summary>
    /// The backdrop for the tower's inside, to be painted before its furnishings.
    /// </summary>
    private static void HangingTown(SKCanvas canvas, Light light)
    {
        Sky(canvas, light, Hour.Dusk, 61, 820);
        var random = new Random(7);
        // The remainder applies to i * 53 alone, so the heights scatter between 671 and 800.
        for (var i = 0; i < 8; i++)
            Cloud(canvas, 60 + i * 270, 800 - i * 53 % 130, 1.5f + i % 3 * 0.5f, SKColors.White.Mix(light.Low, 0.25 + i % 2 * 0.2), random);
        Glow(canvas, 960, 640, 620, Palette.Sun, 0.3);
        // The taller, more distant row comes first, so its roofs hang out below the nearer one's.
        foreach (var (tall, distance, seed) in new[] { (330f, 0.4, 91), (215f, 0.12, 92) })
        {
            canvas.Save();
            canvas.Scale(1, -1);
            Terrace(canvas, -60, 1980, 0, tall, light, distance, seed, true);
            canvas.Restore();
        }
    }

    private static void Wheels(SKCanvas canvas, Light light)
    {
        foreach (var (x, y, size, color) in new[] { (150f, 640f, 250f, Palette.Sun), (432f, 752f, 112f, Palette.Coral), (1790f, 610f, 270f, Palette.Coral),
            (1466f, 748f, 124f, Palette.Teal) })
            MapGrounds.Wheel(canvas, x, y, size, color.At(light, 0.1));
    }

    private static void Ropes(SKCanvas canvas, Light light, params float[] at)
    {
        foreach (var x in at)
            for (var y = -10; y < 830; y += 30)
            {
                // Outline and fill alternate strand by strand; in two separate passes, the fills
                // would cover the outlines between overlapping strands and the twist would be
                // lost.
                canvas.Stroke(FormattableString.Invariant($"M{x - 9} {y} L{x + 9} {y + 26}"), Palette.Sand.At(light).Line(), 26);
                canvas.Stroke(FormattableString.Invariant($"M{x - 9} {y} L{x + 9} {y + 26}"), Palette.Sand.At(light), 19);
            }
    }

    private static void Planks(SKCanvas canvas, Light light)
    {
        Poly(canvas, C("C98F62").At(light), -10, 830, 1930, 830, 1930, 1090, -10, 1090);
        // The seams spread from 112 apart at 830 to 190 at 1090. The two strips below cover their
        // upper ends, so they have to come later.
        for (var i = -9; i <= 9; i++)
            canvas.Stroke(FormattableString.Invariant($"M{960 + i * 112} 830 L{960 + i * 190} 1090"), C("9C6A4A").At(light), 5);
        Poly(canvas, C("9C7258").At(light).Shade(), -10, 822, 1930, 822, 1930, 850, -10, 850);
        Poly(canvas, Palette.Sun.At(light), -10, 806, 1930, 806, 1930, 832, -10, 832);
    }

    private static void ClockFace(SKCanvas canvas, Light light)
    {
        // A circle lying on the floor becomes a flat ellipse. The darker one lies 6 lower and is
        // slightly larger, which gives the dial its thickness.
        Oval(canvas, 960, 985, 800, 124, Palette.Sun.At(light).Shade());
        Oval(canvas, 960, 979, 788, 120, Palette.Sun.At(light));
        Oval(canvas, 960, 979, 752, 110, Palette.Paper.At(light));
        Oval(canvas, 960, 979, 470, 66, C("F8DFC0").At(light));
        for (var i = 0; i < 60; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 60);
            // Every fifth mark starts further in and is thicker: at i = 15 it runs from x 1548 to
            // 1695, where a plain one would start at about 1651.
            var from = i % 5 == 0 ? 0.8f : 0.94f;
            // Sine and cosine have different radii, 735 and 107, to keep the marks on the
            // flattened dial.
            canvas.Stroke(FormattableString.Invariant($"M{960 + sin * 735 * from} {979 + cos * 107 * from} L{960 + sin * 735} {979 + cos * 107}"),
                Palette.Navy.At(light), i % 5 == 0 ? 13 : 5);
        }
        canvas.Stroke("M960 979 L560 934 M960 979 L1180 1052", Palette.Navy.At(light), 15);
        // The boss covers the joint of the two hands.
        Oval(canvas, 960, 979, 42, 9, Palette.Sun.At(light));
    }
}
