/*
 * Paints seven backdrops on a canvas laid out as 1920 by 1080, from a lighthouse at night to a
 * street in the rain. A scene works from back to front, because later shapes cover earlier ones,
 * and leaves recurring or movable things to helpers such as Target, Junk and SnowTree. These draw
 * around an origin of their own between Save and Restore, so the caller's coordinates return
 * unchanged. Chance comes from a Random with a fixed seed, made in the scene and handed on, which
 * makes the order of draws part of the picture.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Where one races, trains, keeps the sea out or spends an event.</summary>
public static partial class Scenery
{
    /// <summary>
    /// The name is text of its own and need not match the method: "Shooting" is painted by
    /// ShootingAlley. Renaming a method therefore leaves the name as it was.
    /// </summary>
    private static readonly (string Name, Action<SKCanvas> Draw)[] ofContests =
    [
        ("Shooting", ShootingAlley), ("ScrapHeap", ScrapHeap), ("Forest", Forest), ("ParkSnow", ParkSnow), ("StreetRain", StreetRain),
    ];

    /// <summary>Its light turns over the breakwater, and the town sleeps behind it.</summary>
    private static void Lighthouse(SKCanvas canvas)
    {
        var light = Of(Hour.Night);
        Sky(canvas, light, Hour.Night, 52, 660);
        Hills(canvas, 664, 90, C("8DB8C4").At(light, 0.5), 14);
        canvas.Save();
        canvas.Translate(1120, 664);
        // The town is laid out in large units and shrunk to 0.4 around (1120, 664), so the
        // island's 2180 units of width become 872 on the canvas, from x = 1088 to 1960.
        canvas.Scale(0.4f);
        Poly(canvas, C("8FC0A0").At(light, 0.3), -80, 40, 200, -90, 700, -160, 1300, -110, 2100, 40);
        // The curve gives 70 at x = 760 and about 26 at 420 to either side, a hump close to the
        // island's own peak at x = 700.
        Terrace(canvas, 100, 1900, -46, 88, light, 0.3, 72, true, x => 70 * MathF.Exp(-MathF.Pow((x - 760) / 420, 2)));
        Terrace(canvas, 0, 2040, 30, 96, light, 0.2, 73, true);
        canvas.Restore();
        // The sea follows the town so that its edge at y = 676 cuts off the island's foot, which
        // reaches down to 680.
        using (var sea = Shapes.Path("M0 676 L1920 676 L1920 1080 L0 1080Z"))
            canvas.Fill(sea, Shapes.Gradient(new(0, 676), new(0, 1060), C("63B9C4").At(light, 0.25), C("2E8C93").At(light), C("1D5B74").At(light)));
        var random = new Random(16);
        for (var i = 0; i < 90; i++)
        {
            // Squaring the depth crowds the glints towards the horizon: half of them fall above y
            // = 765 although they spread from 682 to 1012. The same depth, not squared, makes the
            // nearer ones longer and thicker.
            var depth = random.NextSingle();
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, 682 + depth * depth * 330, 24 + depth * 150, 2.5f + depth * 4, 3,
                SKColors.White.Mix(light.Low, 0.3).Alpha(0.17));
        }
        Ship(canvas, 1480, 784, 0.8f, light);

        const float x = 960, lamp = 230;
        // The beams go beneath the tower, which hides where they start, and the glow goes over it.
        // The two constants place beams, rocks, tower and glow together.
        Beam(canvas, x, lamp, "M0 -14 L1500 -190 L1500 110 L0 14Z", 1500);
        Beam(canvas, x, lamp, "M0 -14 L-900 -96 L-900 130 L0 14Z", -900);
        // The rocks are drawn around x = 560 in their own numbers, so this shift brings them under
        // the tower. Their flat top, from 870 to 1050, is just as wide as the tower's foot.
        Rocks(canvas, x - 560, light);
        LighthouseTower(canvas, x, lamp, light);
        Glow(canvas, x, lamp, 210, C("FFE9A8"), 0.75);

        // The wall that leads out to it, and the waves that it breaks.
        canvas.Shape("M-20 1100 L-20 900 C300 890 640 860 830 800 L980 806 C940 900 760 1010 560 1100Z", C("B9B3B4").At(light), 5, 16);
        for (var i = 0; i < 9; i++)
        {
            // Nine joints with i / 8 include both ends of the wall: near = 0 gives the short one
            // at its far end, near = 1 the long one from (120, 894) to (546, 1102). The division
            // needs a float, or the first eight would fall together at 0.
            var near = i / 8f;
            canvas.Stroke(FormattableString.Invariant($"M{820 - near * 700} {806 + near * 88} L{966 - near * 420} {822 + near * 280}"),
                C("8F8A90").At(light), 3 + near * 4);
        }
        foreach (var (left, foot, top, size) in new[] { (250f, 900f, 700f, 1f), (520f, 872f, 728f, 0.74f), (710f, 836f, 738f, 0.52f) })
        {
            canvas.Stroke(FormattableString.Invariant($"M{left} {foot} L{left} {top}"), Palette.Navy.At(light), 13 * size);
            Lantern(canvas, left, top + 14, 0.5f * size);
        }
        // The gulls use the generator that the glints have already drawn from, so another number
        // of glints also moves the gulls.
        for (var i = 0; i < 5; i++)
            Gull(canvas, 1010 + i * 120 + random.Next(40), 330 + random.Next(150), 0.6f + random.NextSingle() * 0.6f, light);
    }

    /// <summary>Light that fades on its way.</summary>
    private static void Beam(SKCanvas canvas, float x, float y, string shape, float end)
    {
        canvas.Save();
        canvas.Translate(x, y);
        using var path = Shapes.Path(shape);
        // The gradient runs in the beam's own coordinates from the lamp to end, where nothing is
        // left of the colour. So end needs the sign and the length of the shape: 1500 to the
        // right, -900 to the left.
        canvas.Fill(path, Shapes.Gradient(new(0, 0), new(end, 0), C("FFEFB8").Alpha(0.62), C("FFE9A8").Alpha(0.2), C("FFE9A8").WithAlpha(0)));
        canvas.Restore();
    }

    /// <summary>
    /// Shifts only sideways; the heights are those of the canvas. The top at 694 to 700 has to stay
    /// above the tower's foot at 708, so that the tower stands on stone and not over water.
    /// </summary>
    private static void Rocks(SKCanvas canvas, float x, Light light)
    {
        canvas.Save();
        canvas.Translate(x, 0);
        var stone = C("8C8796").At(light);
        canvas.Shape("M300 842 L352 770 L430 742 L470 700 L640 694 L706 738 L790 760 L850 842Z", stone, 5, 14);
        Poly(canvas, stone.Lit(0.16), 352, 770, 430, 742, 470, 700, 548, 698, 500, 758, 430, 800);
        Poly(canvas, stone.Shade(), 640, 694, 706, 738, 690, 800, 620, 770);
        canvas.Shape("M760 850 L800 800 L870 792 L930 850Z", stone, 5, 10);
        // Foam along the waterline, painted last to cover the lower edge of the stones; i % 2 * 7
        // sets every other patch 7 lower.
        for (var i = 0; i < 9; i++)
            Oval(canvas, 330 + i * 76, 846 + i % 2 * 7, 52, 15, SKColors.White.Mix(light.Low, 0.35).Alpha(0.75));
        canvas.Restore();
    }

    /// <summary>
    /// The origin is the lamp, not the foot, so the caller can give beams, glow and tower the same
    /// point. The foot lies 478 below it: with the lamp at 230 that is y = 708.
    /// </summary>
    private static void LighthouseTower(SKCanvas canvas, float x, float lamp, Light light)
    {
        canvas.Save();
        canvas.Translate(x, lamp);
        var (wall, band, iron) = (C("F7EFE2").At(light, 0.05), C("E8735A").At(light, 0.03), Palette.Navy.At(light));
        // The callback paints bands from -100 to 100 and a shadow out to 98, wider than the
        // tower's 54 to 90 on either side. It counts on Shape to keep them within the outline.
        using (var tower = Shapes.Path("M-54 64 L54 64 L90 478 L-90 478Z"))
            canvas.Shape(tower, wall, 6, 0, () =>
            {
                for (var i = 0; i < 3; i++)
                    Quad(canvas, -100, 116 + i * 128, 200, 62, band);
                canvas.Fill("M22 60 L60 60 L98 482 L38 482Z", Palette.Ink.Alpha(0.2));
            });
        canvas.Shape("M-26 478 L-26 424 C-26 392 26 392 26 424 L26 478Z", Palette.Cocoa.At(light), 5, 6);
        // The windows sit on bare wall: bands cover 116 to 178, 244 to 306 and 372 to 434, and the
        // windows start at 196 and 322. Whoever moves the bands has to move these too.
        foreach (var y in new[] { 196f, 322f })
            canvas.Shape(FormattableString.Invariant($"R -13 {y} 26 34 12"), C("FFE08A"), 4.5f, 0);
        canvas.Shape("M-72 46 L72 46 L60 68 L-60 68Z", iron, 5, 6);
        canvas.Shape("R -38 -38 76 84 6", C("FFF3C9"), 5, 0);
        canvas.Stroke("M-13 -38 L-13 46 M13 -38 L13 46", iron, 5);
        canvas.Stroke("M-70 46 L-70 16 L70 16 L70 46 M-46 16 L-46 46 M46 16 L46 46", iron, 5);
        canvas.Shape("M-52 -36 C-44 -84 44 -84 52 -36Z", band, 5, 9);
        canvas.Stroke("M0 -74 L0 -112", iron, 6);
        canvas.Fill("O 0 -112 8 8", Palette.Sun.At(light));
        canvas.Restore();
    }

    /// <summary>Two gates of wood between the town's water and the sea's, and the wheels that turn them.</summary>
    private static void Lock(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 61, 640);
        Hills(canvas, 650, 130, C("8DB8C4").At(light, 0.5), 15);
        using (var sea = Shapes.Path("M0 650 L1920 650 L1920 1080 L0 1080Z"))
            canvas.Fill(sea, Shapes.Gradient(new(0, 650), new(0, 1040), light.Low.Mix(C("63B9C4").At(light), 0.45), C("2E8C93").At(light),
                C("24707F").At(light)));
        Ship(canvas, 1120, 700, 0.55f, light);
        Terrace(canvas, -60, 470, 664, 150, light, 0.2, 63, true);
        Terrace(canvas, 1480, 1980, 664, 170, light, 0.2, 66, true);
        var random = new Random(19);
        for (var i = 0; i < 70; i++)
        {
            var depth = random.NextSingle();
            Widgets.Box(canvas, 420 + random.NextSingle() * 1040, 660 + depth * depth * 400, 24 + depth * 120, 2.5f + depth * 4, 3,
                SKColors.White.Mix(light.Low, 0.4).Alpha(0.26));
        }

        // The gates lean against the sea, so they meet farther away than they hang.
        var wood = C("A9714C").At(light);
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Save();
            canvas.Translate(960, 0);
            // A scale of -1 mirrors the gate around x = 960, so one set of numbers serves both
            // sides. Locally x = 10 is where the gates meet and x = 430 where they hang; the gate
            // is 232 high at the first and 340 at the second, which makes the middle look farther
            // away.
            canvas.Scale(side, 1);
            canvas.Shape("M10 640 L430 590 L430 930 L10 872Z", side < 0 ? wood : wood.Shade().Lit(0.08), 6, 0);
            // The steps of 8.3 and 9.7 follow the slopes of the gate's edges, 50 and 58 over a
            // width of 420, so the joints between the planks end at the edges.
            for (var i = 1; i < 6; i++)
                canvas.Stroke(FormattableString.Invariant($"M{10 + i * 70} {640 - i * 8.3f} L{10 + i * 70} {872 + i * 9.7f}"), wood.Line().Alpha(0.6), 5);
            // Each pair gives a beam's height at the middle and at the hinge. The beam grows from
            // 22 to 34 thick between them, in keeping with the gate.
            foreach (var (far, near) in new[] { (668, 626), (752, 750), (838, 880) })
                canvas.Shape(FormattableString.Invariant($"M10 {far - 11} L430 {near - 17} L430 {near + 17} L10 {far + 11}Z"), wood.Lit(0.14), 4, 5);
            canvas.Fill("M10 850 L430 902 L430 930 L10 872Z", C("4E8E7C").At(light).Alpha(0.75));
            canvas.Restore();
        }
        // The upper edge traces the lower edges of both gates: 950 and 970 are 960 ± 10, 530 and
        // 1390 are 960 ± 430. If a gate changes its shape, this outline has to follow.
        using (var low = Shapes.Path("M530 930 L950 872 L970 872 L1390 930 L1460 1080 L460 1080Z"))
            canvas.Fill(low, Shapes.Gradient(new(0, 872), new(0, 1080), C("2E8C93").At(light), C("1F5F70").At(light)));
        for (var i = 0; i < 12; i++)
            Widgets.Box(canvas, 560 + random.Next(700), 950 + random.Next(110), 50 + random.Next(90), 5, 3, SKColors.White.Alpha(0.28));
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Save();
            canvas.Translate(960, 0);
            canvas.Scale(side, 1);
            var stone = C("D3C6B6").At(light);
            // The quay begins at 400, while the gate reaches to 430, so painting it after the
            // gates hides their hinged ends in the stone.
            canvas.Shape("M400 640 L1000 640 L1000 1100 L500 1100 L400 930Z", stone.Shade(), 5, 0);
            canvas.Shape("M400 606 L1000 606 L1000 700 L430 672Z", stone, 5, 0);
            for (var row = 0; row < 5; row++)
                canvas.Stroke(FormattableString.Invariant($"M{418 + row * 15} {726 + row * 76} L1000 {756 + row * 84}"), stone.Line().Alpha(0.35), 5);
            for (var i = 0; i < 12; i++)
                canvas.Stroke(FormattableString.Invariant($"M{500 + i % 4 * 150 + i / 4 % 2 * 70} {742 + i / 4 * 80} l6 62"), stone.Line().Alpha(0.3), 5);
            // The gear comes before its stand, which covers it from the hub downwards; the hub is
            // painted again on top.
            Gear(canvas, 590, 500, 118, side < 0 ? Palette.Teal.At(light) : Palette.Coral.At(light));
            canvas.Shape("M560 500 L620 500 L640 640 L540 640Z", Palette.Navy.At(light), 5, 8);
            canvas.Shape("O 590 500 26 26", Palette.Sun.At(light), 5, 5);
            canvas.Restore();
        }
    }

    /// <summary>Between the houses hang targets and lanterns, and the bell that ends the contest.</summary>
    private static void ShootingAlley(SKCanvas canvas)
    {
        var light = Of(Hour.Night);
        Sky(canvas, light, Hour.Night, 81, 620);
        Terrace(canvas, 560, 1360, 720, 230, light, 0.36, 82, true);
        canvas.Save();
        canvas.Translate(0, 830);
        // At 2.1 times their size the houses frame the alley: one group ends at x = 525, the other
        // begins at 1344. The ground is painted afterwards and covers their feet.
        canvas.Scale(2.1f);
        Terrace(canvas, -40, 250, -20, 270, light, 0.1, 84, true);
        Terrace(canvas, 640, 940, -20, 270, light, 0.1, 87, true);
        canvas.Restore();
        Poly(canvas, C("CDBFB0").At(light), 0, 1080, 0, 810, 600, 716, 1300, 716, 1920, 810, 1920, 1080);
        for (var row = 0; row < 6; row++)
        {
            // Row numbers squared let the paving open up towards the viewer: y = 730, 743, 782,
            // 847, 938 and 1055. Stones and spacing grow along with it, and odd rows are shifted
            // by half a stone.
            var y = 730 + row * row * 13f;
            for (var i = 0; i < 15; i++)
                Oval(canvas, 960 + (i - 7 + row % 2 * 0.5f) * (60 + row * 32), y, 18 + row * 9, 3.4f + row * 2.4f, C("E6DCC8").At(light).Alpha(0.75));
        }
        foreach (var (y, sag, seed) in new[] { (190, 130, 0), (330, 110, 1) })
        {
            // A quadratic curve gets only halfway to its control point, hence sag * 2 for a rope
            // that hangs by sag in the middle.
            canvas.Stroke(FormattableString.Invariant($"M-20 {y} Q960 {y + sag * 2} 1940 {y}"), Palette.Ink.At(light), 5);
            for (var i = 1; i < 12; i++)
            {
                // The lantern's height uses the rope's own curve, 4 * at * (1 - at). At at = 0.5
                // on the first rope that is 190 + 130, plus 12 to hang below it: 332. Here seed is
                // no random seed but shifts the second rope's lanterns by half a place.
                var at = (i + seed * 0.5f) / 12;
                Lantern(canvas, at * 1920, y + sag * 4 * at * (1 - at) + 12, 0.42f);
            }
        }
        foreach (var (x, foot, size) in new[] { (470f, 906f, 1.3f), (800f, 800f, 0.8f), (1130f, 800f, 0.8f), (1480f, 906f, 1.3f) })
            Target(canvas, x, foot, size, light);
        // The bell hangs from the middle of the second rope, which is at 330 + 110 = 440. Changing
        // that rope's height or sag means moving the bell as well.
        canvas.Stroke("M960 430 L960 480", Palette.Ink.At(light), 7);
        Glow(canvas, 960, 540, 190, Palette.Sun, 0.5);
        canvas.Shape("M908 584 C926 560 916 476 960 476 C1004 476 994 560 1012 584Z", C("E9AE4C"), 6, 10);
        canvas.Shape("O 960 594 13 13", C("B98A5E"), 5, 0);
    }

    /// <summary>
    /// The origin lies on the ground between the legs, so foot is where it stands and size enlarges
    /// it from there. The disc comes after the legs and hides their upper ends.
    /// </summary>
    private static void Target(SKCanvas canvas, float x, float foot, float size, Light light)
    {
        canvas.Save();
        canvas.Translate(x, foot);
        canvas.Scale(size);
        Oval(canvas, 0, 2, 70, 10, Palette.Ink.Alpha(0.3));
        canvas.Stroke("M-34 0 L-8 -150 M34 0 L8 -150", C("A9714C").At(light), 11);
        Glow(canvas, 0, -170, 130, C("FFE9A8"), 0.3);
        SKColor pale = C("E9DFE2"), red = C("CF6A5C");
        canvas.Shape("O 0 -170 78 78", pale, 6, 8);
        // Full discs, each smaller than the one before, leave rings of 20 showing; in another
        // order the larger would bury the smaller.
        foreach (var (radius, color) in new[] { (58, red), (38, pale), (18, red) })
            canvas.Fill(FormattableString.Invariant($"O 0 -170 {radius} {radius}"), color);
        canvas.Restore();
    }

    /// <summary>What the tide has left for years, as high as a house, and the cart that takes it away.</summary>
    private static void ScrapHeap(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 91, 660);
        Hills(canvas, 670, 180, C("8DB8C4").At(light, 0.5), 16);
        Terrace(canvas, 1180, 1980, 690, 120, light, 0.42, 92, true);
        var random = new Random(93);
        for (var i = 0; i < 6; i++)
            Tree(canvas, 1130 + i * 160 + random.Next(50), 742 + random.Next(20), 0.62f + random.NextSingle() * 0.3f, C("74B384"), light);
        using (var yard = Shapes.Path("M0 752 C600 716 1300 716 1920 752 L1920 1080 L0 1080Z"))
            canvas.Fill(yard, Shapes.Gradient(new(0, 720), new(0, 1080), C("CDBB93").At(light), C("A99A78").At(light)));
        // One heap behind the other, each of its things darker the deeper it lies.
        Poly(canvas, C("6E6478").At(light, 0.1), 60, 900, 190, 640, 330, 470, 470, 330, 590, 300, 730, 430, 850, 600, 1010, 900);
        for (var row = 0; row < 8; row++)
        {
            // The rows widen downwards around x = 540, from 3 things to 10, and each lies over the
            // one above it. In the first, half = 84 puts the things at 484, 540 and 596, before
            // chance moves them by up to 16.
            var (y, half) = (392 + row * 70f, 84 + row * 54f);
            for (var i = 0; i < 3 + row; i++)
                Junk(canvas, 540 - half + half * 2 * (i + 0.5f) / (3 + row) + random.Next(-16, 16), y + random.Next(-14, 14), random, row * 2 + i * 5, light);
        }
        canvas.Save();
        canvas.Translate(1290, 930);
        var wood = C("C98A5A").At(light);
        canvas.Stroke("M-190 -96 L-420 -18", wood.Shade(), 17);
        canvas.Shape("M-210 -210 L230 -210 L196 -70 L-176 -70Z", wood, 6, 12);
        canvas.Stroke("M-202 -166 L220 -166 M-190 -118 L208 -118", wood.Line().Alpha(0.55), 5);
        canvas.Shape("R -110 -280 120 70 10", Palette.Teal.At(light), 5, 9);
        canvas.Shape("O 110 -240 54 54", Palette.Slate.At(light), 5, 8);
        canvas.Fill("O 110 -240 24 24", C("CDBB93").At(light));
        // The front edge of the cart is painted again over the load. The round thing reaches down
        // to -186 and the edge to -184, so it seems to stand inside.
        canvas.Shape("M-210 -210 L230 -210 L224 -184 L-204 -184Z", wood.Lit(0.14), 5, 0);
        canvas.Shape("O 10 -50 92 92", Palette.Cocoa.At(light), 6, 0);
        canvas.Fill("O 10 -50 70 70", C("B9A986").At(light));
        for (var i = 0; i < 4; i++)
        {
            canvas.Save();
            // Four strokes through the hub at (10, -50), 45 degrees apart, make eight spokes. Save
            // and Restore around each keep the turns from adding up.
            canvas.RotateDegrees(i * 45, 10, -50);
            canvas.Stroke("M10 -122 L10 22", Palette.Cocoa.At(light), 11);
            canvas.Restore();
        }
        canvas.Fill("O 10 -50 18 18", Palette.Sun.At(light));
        canvas.Restore();
        Bush(canvas, 1830, 1104, 1.4f, C("66A878"), Palette.Sun, light, random);
    }

    /// <summary>
    /// Draws one thing around its middle. It takes exactly two random numbers, colour and then
    /// turn, even for the kinds that ignore the colour, so redrawing one kind does not disturb the
    /// rest of the heap.
    /// </summary>
    private static void Junk(SKCanvas canvas, float x, float y, Random random, int kind, Light light)
    {
        SKColor[] colors = [Palette.Coral, Palette.Teal, Palette.Slate, Palette.Sun, C("B9C3CC"), C("8A5F49"), C("5B7FA6")];
        var color = colors[random.Next(colors.Length)].At(light);
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(random.Next(-28, 28));
        // The remainder lets callers pass any growing number. Default stands for 5, and a negative
        // kind with a remainder would end up there too.
        switch (kind % 6)
        {
            case 0:
                canvas.Shape("R -54 -62 108 124 12", C("E8EDEA").At(light), 5, 10);
                canvas.Shape("O 0 10 34 34", Palette.Navy.At(light), 5, 0);
                canvas.Fill("O -8 2 12 12", C("7FB4C6").At(light));
                canvas.Stroke("M-40 -44 L-8 -44 M30 -44 L38 -44", color, 8);
                break;
            case 1:
                canvas.Shape("O 0 0 60 60", Palette.Ink.Mix(Palette.Slate, 0.4).At(light), 5, 9);
                canvas.Shape("O 0 0 28 28", C("B9C3CC").At(light), 5, 0);
                break;
            case 2: Gear(canvas, 0, 0, 58, color); break;
            case 3:
                canvas.Shape("R -92 -20 184 40 14", color, 5, 8);
                canvas.Shape("R 66 -28 26 56 8", color.Lit(0.14), 5, 0);
                break;
            case 4:
                canvas.Shape("R -62 -46 124 92 8", C("B98A5E").At(light), 5, 9);
                canvas.Stroke("M-58 -42 L58 42 M58 -42 L-58 42", C("8A5F49").At(light), 8);
                break;
            default:
                canvas.Shape("M-44 -60 L44 -60 L36 62 L-36 62Z", color, 5, 10);
                canvas.Stroke("M-42 -32 L42 -32 M-38 30 L38 30", color.Line().Alpha(0.5), 6);
                break;
        }
        canvas.Restore();
    }

    /// <summary>Trunks that grow paler the farther away they stand; on a stump lies a book that somebody has forgotten.</summary>
    private static void Forest(SKCanvas canvas)
    {
        var light = Of(Hour.Morning);
        using (var all = Shapes.Path("M0 0 L1920 0 L1920 1080 L0 1080Z"))
            canvas.Fill(all, Shapes.Gradient(new(0, 0), new(0, 760), C("5E9F72"), C("A9D3A0"), C("F3F1CC")));
        Glow(canvas, 980, 540, 520, C("FFF6D8"), 0.35);
        var random = new Random(101);
        for (var row = 0; row < 4; row++)
        {
            // Row 0 is the farthest: far falls from 0.62 to 0.02 over the four rows while size
            // rises from 0.4 to 1.3. A fifth row would make far negative, which Math.Max below
            // keeps from the colours.
            var (far, size) = (0.62 - row * 0.2, 0.4f + row * 0.3f);
            var foot = 700 + row * row * 24f;
            for (var x = -40f + row * 30; x < 1980; x += (92 + random.Next(70)) * size * 1.7f)
                if (MathF.Abs(x - 980) > 90 + row * 150)
                    Trunk(canvas, x, foot, size, C("8A6650").At(light, Math.Max(0, far)).Mix(C("A9D3A0"), Math.Max(0, far) * 0.5), random);
            using var ground = Shapes.Path(FormattableString.Invariant(
                $"M0 {foot - 6} C600 {foot - 40} 1300 {foot - 40} 1920 {foot - 6} L1920 1080 L0 1080Z"));
            // Ground follows the trunks of its own row and covers their feet, then the next row
            // stands in front of it. This order within the loop makes the depth.
            canvas.Fill(ground, C("7DB07A").Mix(C("CFE3AE"), 0.75 - row * 0.22));
            // Leaves above, in front of their own trunks.
            for (var i = 0; i < 22; i++)
                Oval(canvas, i * 92 + random.Next(-30, 30), -60 + row * -26 + random.Next(-20, 60) + MathF.Abs(i - 10.5f) * 15, 110, 100 + random.Next(60),
                    C("74B384").Mix(C("CFE3AE"), 0.62 - row * 0.2).Times(1 - row * 0.05, 1 - row * 0.03, 1 - row * 0.03));
        }
        for (var i = 0; i < 5; i++)
            canvas.Fill(FormattableString.Invariant($"M{760 + i * 120} 0 L{830 + i * 120} 0 L{560 + i * 210} 900 L{400 + i * 210} 900Z"), C("FFF6D8").Alpha(0.13));
        using (var path = Shapes.Path("M620 1080 C760 980 1080 930 1000 850 C950 800 930 760 960 706 L1010 706 C1000 760 1030 790 1110 850 "
            + "C1230 940 1200 1000 1260 1080Z"))
            canvas.Fill(path, C("EFE2C4"));
        canvas.Shape("M300 950 C300 930 310 850 318 842 L462 842 C470 850 480 930 492 950 C430 972 360 972 300 950Z", C("8A6650"), 5, 14);
        canvas.Shape("O 390 842 74 22", C("DDB98C"), 5, 0);
        canvas.Stroke("M360 842 C372 832 408 832 420 842", C("B98A5E"), 4);
        canvas.Shape("M342 812 L432 800 L446 828 L352 840Z", Palette.Coral, 5, 6);
        canvas.Fill("M354 834 L444 822 L446 828 L352 840Z", Palette.Paper);
        // Posts with ribbons mark the way for runners.
        foreach (var (x, foot, size) in new[] { (1330f, 1000f, 1.2f), (1120f, 850f, 0.66f), (760f, 940f, 0.9f) })
        {
            canvas.Stroke(FormattableString.Invariant($"M{x} {foot} L{x} {foot - 150 * size}"), Palette.White, 15 * size);
            canvas.Shape(FormattableString.Invariant(
                $"M{x} {foot - 150 * size} L{x + 74 * size} {foot - 130 * size} L{x} {foot - 104 * size}Z"), Palette.Coral, 4, 4);
        }
        for (var i = 0; i < 70; i++)
        {
            float x = random.NextSingle() * 1920, y = 850 + random.NextSingle() * 230;
            // Grass leaves the middle free, where the path runs from 620 to 1260 at the lower
            // edge. Both numbers are drawn before the test, so moving these limits does not move
            // the other tufts or the bushes.
            if (x is < 560 or > 1300)
                canvas.Stroke(FormattableString.Invariant($"M{x - 12} {y - 22} L{x} {y} L{x + 10} {y - 28}"), C("4F8F66").Alpha(0.8), 5);
        }
        Bush(canvas, 110, 1100, 1.6f, C("5E9F72"), Palette.White, light, random);
        Bush(canvas, 1820, 1104, 1.6f, C("5E9F72"), Palette.Rose, light, random);
    }

    /// <summary>
    /// Grows from foot to just above the picture, so no upper end shows. The lean is drawn once and
    /// used for bark and shade alike, which keeps the dark strip on the right edge.
    /// </summary>
    private static void Trunk(SKCanvas canvas, float x, float foot, float size, SKColor bark, Random random)
    {
        var lean = random.Next(-16, 16) * size;
        Poly(canvas, bark, x - 34 * size, foot + 8, x - 19 * size, foot - 90 * size, x - 17 * size + lean, -20, x + 17 * size + lean, -20,
            x + 19 * size, foot - 90 * size, x + 36 * size, foot + 8);
        Poly(canvas, bark.Shade(), x + 6 * size, foot + 8, x + 7 * size, foot - 90 * size, x + 6 * size + lean, -20, x + 17 * size + lean, -20,
            x + 19 * size, foot - 90 * size, x + 36 * size, foot + 8);
    }

    /// <summary>The park on the year's first morning: a snowman, a fountain that has stopped, and the sun that everybody waits for.</summary>
    private static void ParkSnow(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        SKColor snow = C("F4F6FB"), shade = C("C9D3EA");
        Sky(canvas, light, Hour.Dusk, 111, 660);
        Hills(canvas, 660, 190, C("C4CBE6").At(light, 0.3), 17);
        Terrace(canvas, 560, 1180, 690, 110, light, 0.42, 112, true);
        Hills(canvas, 720, 90, shade.At(light, 0.1), 18);
        var random = new Random(113);
        for (var i = 0; i < 12; i++)
            SnowTree(canvas, i * 172 + random.Next(70) - 20, 752 + random.Next(30), 0.5f + random.NextSingle() * 0.3f, light);
        using (var ground = Shapes.Path("M0 756 C500 716 1400 716 1920 764 L1920 1080 L0 1080Z"))
            canvas.Fill(ground, Shapes.Gradient(new(0, 730), new(0, 1080), snow.Mix(light.Low, 0.28), shade));
        // Where sledges have come down.
        foreach (var side in new[] { 0, 70 })
            canvas.Stroke(FormattableString.Invariant($"M{1040 + side * 0.2f} 740 C{1090 + side * 0.5f} 800 {900 + side} 880 {830 + side * 1.6f} 1090"),
                C("A9B6DA").Alpha(0.8), 9);
        SnowTree(canvas, 90, 980, 1.7f, light);
        SnowTree(canvas, 1850, 970, 1.6f, light);
        Snowman(canvas, 350, 960);
        Fountain(canvas, 1570, 950);
        for (var i = 0; i < 90; i++)
        {
            // The product of two random numbers favours small flakes; sizes start at 2.5 and stay
            // below 10.5. The flakes come last so that they fall in front of everything.
            var size = 2.5f + random.NextSingle() * random.NextSingle() * 8;
            Oval(canvas, random.NextSingle() * 1920, random.NextSingle() * 1080, size, size, SKColors.White.Alpha(0.8));
        }
    }

    /// <summary>Low clouds, puddles, and umbrellas that somebody has put up to dry.</summary>
    private static void StreetRain(SKCanvas canvas)
    {
        Street(canvas, Hour.Morning);
        // Tints what Street has painted, and nothing that follows, so clouds, puddles and
        // umbrellas keep their own colours. SrcOver matters here: with Src the colour would
        // replace the street instead of veiling it.
        canvas.DrawColor(C("7289A3").Alpha(0.42), SKBlendMode.SrcOver);
        var random = new Random(121);
        for (var row = 0; row < 2; row++)
            for (var i = 0; i < 6; i++)
                Cloud(canvas, i * 380 + row * 190 - 60, 120 + row * 104 + random.Next(-22, 22), 1.35f + i % 2 * 0.3f,
                    C("8C9DB5").Mix(C("B4C1D0"), row * 0.6), random);
        foreach (var (x, y, size) in new[] { (700f, 985f, 1.5f), (1190f, 900f, 1f), (880f, 800f, 0.55f), (1330f, 1040f, 1.2f), (300f, 950f, 0.9f) })
        {
            Oval(canvas, x, y, 170 * size, 30 * size, C("B9D0DF"));
            Oval(canvas, x - 12 * size, y - 4 * size, 142 * size, 21 * size, C("D5E4EC"));
            foreach (var ring in new[] { 16, 40, 66 })
                canvas.Stroke(FormattableString.Invariant($"O {x - 30 * size} {y - 3 * size} {ring * size} {ring * 0.2f * size}"), C("8FAAC0"), 3 * size);
        }
        Umbrella(canvas, 330, 880, 1.25f, -16, Palette.Coral);
        Umbrella(canvas, 1600, 930, 1.5f, 14, Palette.Teal);
        Umbrella(canvas, 1150, 790, 0.6f, -10, Palette.Sun);
        for (var i = 0; i < 170; i++)
        {
            // Drops slant to the left by 0.26 of their length, 13 for a length of 50. Starting
            // points reach to x = 2000 so that the right edge gets its rain too.
            float x = random.NextSingle() * 2000, y = random.NextSingle() * 1040, length = 26 + random.NextSingle() * 44;
            canvas.Stroke(FormattableString.Invariant($"M{x} {y} L{x - length * 0.26f} {y + length}"), SKColors.White.Alpha(0.42), 3.2f);
        }
    }

    private static void Umbrella(SKCanvas canvas, float x, float y, float size, float turn, SKColor color)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        // The shadow is drawn before the turn, so it stays level on the ground while handle and
        // canopy tilt above it.
        Oval(canvas, 0, 62, 130, 14, Palette.Ink.Alpha(0.22));
        canvas.RotateDegrees(turn);
        canvas.Stroke("M0 -90 L0 40 C0 62 30 62 30 42", Palette.Cocoa, 8);
        canvas.Shape("M-140 0 C-130 -130 130 -130 140 0 C118 -22 72 -22 48 2 C26 -20 -26 -20 -48 2 C-72 -22 -118 -22 -140 0Z", color, 5, 13);
        canvas.Stroke("M-48 0 C-40 -60 -20 -90 0 -97 M48 0 C40 -60 20 -90 0 -97", color.Line().Alpha(0.5), 4);
        canvas.Stroke("M0 -97 L0 -116", Palette.Cocoa, 8);
        canvas.Restore();
    }

    private static void SnowTree(SKCanvas canvas, float x, float y, float size, Light light)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        canvas.Fill("M-13 0 L-9 -70 L9 -70 L14 0Z", Palette.Cocoa.At(light));
        for (var i = 0; i < 3; i++)
        {
            // Three tiers from the bottom up, each narrower and laid over the tip of the one
            // below: the first spans y = -170 to -48, the second -232 to -110. The lowest also
            // hides the trunk's upper end at -70.
            var (top, half) = (-150 - i * 62, 104 - i * 24);
            canvas.Fill(FormattableString.Invariant($"M{-half} {top + 102} L0 {top - 20} L{half} {top + 102} C{half / 2} {top + 118} {-half / 2} {top + 118} {-half} {top + 102}Z"),
                C("5E9F8A").At(light, 0.08));
            Poly(canvas, C("F4F6FB").Mix(light.Low, 0.12), -half * 0.62f, top + 50, 0, top - 24, half * 0.62f, top + 50, half * 0.3f, top + 34,
                half * 0.08f, top + 58, -half * 0.26f, top + 36);
            foreach (var side in new[] { -0.8f, 0.8f })
                Oval(canvas, half * side, top + 96, 24, 11, C("F4F6FB").Mix(light.Low, 0.12));
        }
        canvas.Restore();
    }

    /// <summary>
    /// The origin is the ground beneath the body. Arms come first so that they grow out from behind
    /// it, and the scarf comes after both balls because it hides where they meet.
    /// </summary>
    private static void Snowman(SKCanvas canvas, float x, float y)
    {
        canvas.Save();
        canvas.Translate(x, y);
        var snow = C("FBFCFF");
        Oval(canvas, 10, 4, 130, 18, C("A9B6DA"));
        canvas.Stroke("M-78 -178 L-160 -238 M-134 -220 L-150 -262 M78 -178 L158 -214 M132 -202 L156 -184", Palette.Cocoa, 9);
        canvas.Shape("O 0 -82 108 92", snow, 6, 20);
        canvas.Shape("O 0 -226 76 70", snow, 6, 15);
        canvas.Shape("M-70 -188 C-30 -158 30 -158 70 -188 L76 -160 C30 -130 -30 -130 -76 -160Z", Palette.Coral, 5, 6);
        canvas.Shape("M28 -160 L66 -168 L78 -84 L44 -80Z", Palette.Coral, 5, 6);
        canvas.Fill("O -26 -240 8 10 O 24 -240 8 10 O 0 -104 8 8 O 0 -66 8 8", Palette.Ink);
        canvas.Shape("M-4 -228 L62 -214 L-2 -206Z", Palette.Sun, 4, 4);
        canvas.Stroke("M-24 -198 C-12 -188 8 -188 20 -196", Palette.Ink, 5);
        canvas.Shape("M-62 -278 C-56 -346 56 -346 62 -278Z", Palette.Teal, 5, 9);
        canvas.Shape("R -72 -292 144 28 12", Palette.White, 5, 5);
        canvas.Shape("O 0 -340 18 18", Palette.White, 5, 4);
        canvas.Restore();
    }

    /// <summary>Its water hangs where it stood still.</summary>
    private static void Fountain(SKCanvas canvas, float x, float y)
    {
        canvas.Save();
        canvas.Translate(x, y);
        SKColor stone = C("CDC6D2"), ice = C("BFE3F2");
        Oval(canvas, 0, 6, 220, 24, C("A9B6DA"));
        canvas.Shape("M-200 -84 L200 -84 L176 0 L-176 0Z", stone, 6, 18);
        canvas.Shape("O 0 -84 204 30", ice, 6, 0);
        canvas.Shape("M-26 -84 L-16 -230 L16 -230 L26 -84Z", stone, 5, 8);
        canvas.Shape("M-104 -250 L104 -250 L56 -206 L-56 -206Z", stone, 5, 10);
        // Each pair is an icicle's place along the bowl and its length down from the rim at -246:
        // (70, 120) ends at y = -126. Their upper ends vanish under the strip of snow painted
        // last.
        foreach (var (at, length) in new[] { (-92, 74), (-66, 110), (-40, 62), (44, 72), (70, 120), (94, 64) })
            canvas.Shape(FormattableString.Invariant($"M{at - 13} -246 L{at + 13} -246 L{at} {length - 246}Z"), ice, 4, 4);
        canvas.Shape("M-14 -252 C-30 -330 -64 -330 -74 -262 C-84 -350 -30 -384 0 -330 C30 -384 84 -350 74 -262 C64 -330 30 -330 14 -252Z", ice, 5, 7);
        canvas.Fill("M-104 -256 C-60 -272 60 -272 104 -256 L104 -246 L-104 -246Z", C("FBFCFF"));
        canvas.Restore();
    }
}
