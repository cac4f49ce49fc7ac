/*
 * Paints the battles' backdrops on a canvas of 1920 by 1080. Ground splits the scene into folder
 * and name: the folder sets the hour, and the name picks a painter, which may be given another
 * hour or none. Outdoor painters lay the distance first, often shifted upwards, then cover its
 * lower part with Paving or sand and put near things on top, so the order of calls decides what
 * hides what. Edge and Eyes tie the floor's perspective together. The scatter here comes from
 * fixed seeds, so a scene gets the same marks again.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The battles' grounds, seen from where a team is put together: its members stand on a line at 835.</summary>
public static partial class Scenery
{
    /// <summary>Where firm ground begins, and the height at which its lines would meet.</summary>
    private const float Edge = 770, Eyes = 540;

    /// <summary>`scene` is what the tables call it: "Evening/Stage_Harbour".</summary>
    public static void Ground(SKCanvas canvas, string scene)
    {
        // Just one slash gives two parts; with none, or with more, the whole string is the name
        // and the folder stays empty. "Stage_Park" is therefore a park by day.
        var (folder, name) = scene.Split('/') is [var first, var second] ? (first, second) : ("", scene);
        // Folders other than "" and "Evening" fall to night, "Dark" and "Festival" among them, so
        // an unknown folder changes the light and raises no exception.
        var hour = folder switch
        {
            "" => Hour.Day,
            "Evening" => Hour.Dusk,
            _ => Hour.Night,
        };
        switch (name)
        {
            case "Stage_Street":
                Street(canvas, hour, isOut: folder == "Dark");
                break;
            case "Stage_Park":
                Park(canvas, hour);
                if (folder == "Festival")
                    LanternStrings(canvas);
                break;
            case "Stage_Harbour":
                Quay(canvas, hour);
                break;
            case "Stage_Ebb":
                Ebb(canvas, hour);
                break;
            case "Stage_Fog":
                FoggyQuay(canvas);
                break;
            case "Stage_Below":
                Street(canvas, Hour.Night, isBelow: true);
                break;
            case "Stage_Wind":
                WindWay(canvas, hour);
                break;
            case "Stage_Market":
                Street(canvas, Hour.Night);
                // Strip and borders are mirrored about x 960 and narrow with distance: the strip
                // from 1260 to 224 wide, a border from 30 to 4.
                Poly(canvas, C("A83A56").At(Of(Hour.Night)), 330, 1080, 848, 712, 1072, 712, 1590, 1080);
                foreach (var side in new[] { -1, 1 })
                    Poly(canvas, Palette.Sun.At(Of(Hour.Night)), 960 + side * 590, 1080, 960 + side * 104, 712, 960 + side * 100, 712,
                        960 + side * 560, 1080);
                LanternStrings(canvas);
                break;
            case "Stage_Flood":
                Quay(canvas, Hour.Day);
                // The tint has to come between the two calls: it colours what Quay has painted,
                // while the water of Shallows keeps its own shade.
                canvas.DrawColor(C("3D6C88").Alpha(0.34), SKBlendMode.SrcOver);
                Shallows(canvas);
                break;
            case "Stage_BellLoft":
                BellLoft(canvas);
                break;
            // The prefix alone decides, so a tower floor that Within does not know still gets the
            // hanging town and the planks instead of the exception below.
            case var floor when floor.StartsWith("Stage_Tower", StringComparison.Ordinal):
                Within(canvas, floor);
                break;
            default:
                throw new ArgumentException($"{scene} has no picture for the teams that fight there.", nameof(scene));
        }
    }

    /// <summary>A way of sand leads past the pinwheels.</summary>
    private static void WindWay(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        // Lifted by 90, the hill ends at 1010 instead of 1100; Paving covers from 770 down and so
        // hides the gap.
        canvas.Save();
        canvas.Translate(0, -90);
        WindHill(canvas, hour);
        canvas.Restore();
        Paving(canvas, light, C("DCC69A"), C("C5AD82"), 1);
        var random = new Random(19);
        for (var i = 0; i < 90; i++)
        {
            // One number drives both height and size, so lower marks are larger: 0 gives a mark at
            // 794 with radii 4 and 2, 1 gives one at 1074 with radii 16 and 6.
            var near = random.NextSingle();
            Oval(canvas, random.Next(1920), Edge + 24 + near * 280, 4 + near * 12, 2 + near * 4, C("B89C6C").At(light).Alpha(0.5));
        }
    }

    private static void Quay(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        Waterside(canvas, hour, hasSea: true);
        Paving(canvas, light, C("E9DDC6"), C("CDBFA8"), 6);
        for (var i = 0; i < 5; i++)
        {
            // The posts reach from 718 to 784, over the kerb that Paving draws from 766 to 786,
            // and so must follow it.
            var x = 130 + i * 415f;
            Widgets.Box(canvas, x - 17, Edge - 52, 34, 66, 10, Palette.Navy.At(light));
            Widgets.Box(canvas, x - 17, Edge - 30, 34, 9, 2, Palette.Sun.At(light));
        }
    }

    /// <summary>The town stands higher than in the stories, for the ground in front of it is wide.</summary>
    private static void Waterside(SKCanvas canvas, Hour hour, bool hasSea)
    {
        canvas.Save();
        canvas.Translate(0, -110);
        Town(canvas, hour);
        // Without the sea the strip below the town stays unpainted, and the caller has to cover
        // it, as Ebb does with its sand.
        if (hasSea)
            Sea(canvas, Of(hour), new Random(5));
        canvas.Restore();
    }

    /// <summary>Slabs that grow wider towards the eye; a floor without seams where there is only one row.</summary>
    private static void Paving(SKCanvas canvas, Light light, SKColor stone, SKColor line, int rows)
    {
        using (var ground = Shapes.Path(FormattableString.Invariant($"M0 {Edge} L1920 {Edge} L1920 1080 L0 1080Z")))
            canvas.Fill(ground, Shapes.Gradient(new(0, Edge), new(0, 1080), stone.At(light, 0.14), stone.At(light)));
        // How much wider things are at the bottom of the picture than at Edge: 540 / 230, about
        // 2.35.
        const float nearest = (1080 - Eyes) / (Edge - Eyes);
        for (var row = 1; row < rows; row++)
        {
            // Even steps in depth become uneven steps on the canvas, because the distance below
            // Eyes is divided by a factor that shrinks from 1 to 1 / nearest. With six rows, the
            // first seam lies at about 794 and the fifth at 981; a sixth would fall on 1080.
            var y = Eyes + (Edge - Eyes) / (1 - row * (1 - 1 / nearest) / rows);
            Quad(canvas, 0, y, 1920, 2 + row * 0.6f, line.At(light));
        }
        // Seams 130 apart at Edge are about 305 apart at the bottom, so extended upwards they meet
        // at (960, 540). A floor of one row skips them.
        for (var i = -9; i <= 9 && rows > 1; i++)
            Poly(canvas, line.At(light), 958 + i * 130, Edge, 961 + i * 130, Edge, 964 + i * 130 * nearest, 1080,
                957 + i * 130 * nearest, 1080);
        Quad(canvas, 0, Edge - 4, 1920, 15, line.At(light).Lit(0.25));
        Quad(canvas, 0, Edge + 11, 1920, 5, line.At(light).Shade());
    }

    /// <summary>The sea has gone, and left a boat, puddles and weed.</summary>
    private static void Ebb(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        Waterside(canvas, hour, hasSea: false);
        using (var sand = Shapes.Path("M0 632 L1920 590 L1920 1080 L0 1080Z"))
            canvas.Fill(sand,
                Shapes.Gradient(new(0, 600), new(0, 1080), C("C9BFA6").At(light, 0.2), C("DCCBA6").At(light), C("CDB88F").At(light)));
        var random = new Random(31);
        for (var i = 0; i < 70; i++)
        {
            // Squaring crowds the ripples towards the distance: 0.5 gives a height of 750, halfway
            // would be 850. Length and thickness grow with the same number.
            var near = random.NextSingle();
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, 650 + near * near * 400, 20 + near * 110, 2 + near * 4, 3,
                C("A8946E").At(light).Alpha(0.45));
        }
        foreach (var (x, y, size) in new[] { (330f, 700f, 0.6f), (1010f, 735f, 0.8f), (1690f, 850f, 1.5f), (120f, 930f, 1.7f),
            (980f, 990f, 1.9f) })
        {
            Oval(canvas, x, y, 120 * size, 20 * size, C("8E7C5C").At(light).Alpha(0.6));
            // The water is smaller than its rim and sits lower, so at size 1 the rim shows 7 at
            // the far side but 1 at the near one, and the puddle looks sunken.
            Oval(canvas, x, y + 3 * size, 112 * size, 16 * size, C("7CC0CC").At(light));
            Oval(canvas, x - 30 * size, y, 46 * size, 5 * size, SKColors.White.At(light).Alpha(0.55));
        }
        canvas.Save();
        // Moving the origin before turning makes the ship lean about its own spot, not about the
        // canvas corner.
        canvas.Translate(1430, 748);
        canvas.RotateDegrees(9);
        Ship(canvas, 0, 0, 1.35f, light);
        canvas.Restore();
        foreach (var (x, y) in new[] { (560f, 790f), (1250f, 880f), (1830f, 760f), (420f, 1000f) })
            canvas.Stroke(string.Create(CultureInfo.InvariantCulture,
                $"M{x - 40} {y} C{x - 20} {y - 22} {x - 4} {y + 10} {x + 14} {y - 8} "
                + $"M{x - 12} {y + 9} C{x + 8} {y - 10} {x + 22} {y + 12} {x + 44} {y - 2}"),
                C("4F8F6E").At(light), 9);
    }

    /// <summary>Fog is sold here by the bottle.</summary>
    private static void FoggyQuay(SKCanvas canvas)
    {
        var light = Of(Hour.Day);
        Waterside(canvas, Hour.Day, hasSea: true);
        Fog(canvas, Hour.Day);
        // A second layer thickens the veil; both come before the paving, so the wall, bottles and
        // lamps stay clear.
        Fog(canvas, Hour.Day);
        Paving(canvas, light, C("C3CAD6"), C("A7AFC0"), 6);
        canvas.Shape("M-20 724 L1940 724 L1940 790 L-20 790Z", C("B07A55").At(light, 0.2), 5, 8);
        canvas.Shape("M-20 708 L1940 708 L1940 732 L-20 732Z", C("C48C63").At(light, 0.2), 5, 5);
        // The remainder is taken before the factor, so sizes run 0.5, 0.57, 0.64, 0.71 and start
        // again. The index also tells Bottle which label to use and whether to cork it.
        for (var i = 0; i < 17; i++)
            Bottle(canvas, 40 + i * 116, 711, 0.5f + i * 5 % 4 * 0.07f, i);
        foreach (var x in new[] { 250f, 1670f })
        {
            canvas.Stroke(FormattableString.Invariant($"M{x} {Edge + 20} L{x} 330"), Palette.Navy.At(light, 0.3), 13);
            Glow(canvas, x, 330, 190, Palette.Sun, 0.3);
            Oval(canvas, x, 320, 30, 33, C("FFF0B8"));
        }
    }

    /// <summary>The sea has come in over the stones, as high as an ankle.</summary>
    private static void Shallows(SKCanvas canvas)
    {
        // Half transparent from 766 to the bottom, so the slabs and the feet of the quay's posts
        // show through.
        Quad(canvas, 0, Edge - 4, 1920, 1084 - Edge, C("2FA3AE").Alpha(0.5));
        var random = new Random(12);
        for (var i = 0; i < 60; i++)
        {
            var near = random.NextSingle();
            Widgets.Box(canvas, random.NextSingle() * 2000 - 40, Edge + 8 + near * 290, 30 + near * 150, 3 + near * 4, 4,
                SKColors.White.Alpha(0.16 + 0.2 * random.NextSingle()));
        }
    }

    /// <summary>Two strings across the sky, on the one night for which they are lit.</summary>
    private static void LanternStrings(SKCanvas canvas)
    {
        foreach (var (left, right, deep, size, count) in new[] { (250f, 210f, 150f, 0.5f, 13), (120f, 170f, 210f, 0.8f, 9) })
        {
            // A straight line between both ends plus a sag that is 0 at shares 0 and 1 and full in
            // the middle: the first string hangs at 230 + 150 = 380 there.
            float High(float share) => left + (right - left) * share + deep * 4 * share * (1 - share);
            // Forty chords of 48 span the 1920, close enough to look like a curve. The float
            // divisor matters, as whole numbers would give 0 up to the last chord.
            for (var i = 0; i < 40; i++)
                canvas.Stroke(FormattableString.Invariant($"M{i * 48} {High(i / 40f)} L{i * 48 + 48} {High((i + 1) / 40f)}"),
                    Palette.Ink, 4);
            for (var i = 0; i < count; i++)
            {
                // The half keeps half a gap free at both ends: 13 lanterns start at about x 74 and
                // follow 148 apart.
                var share = (i + 0.5f) / count;
                Glow(canvas, share * 1920, High(share) + 56 * size, 150 * size, Palette.Sun, 0.5);
                Lantern(canvas, share * 1920, High(share) + 60 * size, size);
            }
        }
    }

    private static void BellLoft(SKCanvas canvas)
    {
        // Two lights are used here: this one for sky and roofs outside, and a warmer one for the
        // loft itself.
        var night = Of(Hour.Night) with { Dark = 0.16 };
        Sky(canvas, night, Hour.Night, 44, 700);
        Terrace(canvas, -30, 1960, 700, 110, night, 0.3, 45, true);
        Terrace(canvas, -30, 1960, 790, 120, night, 0.1, 46, true);
        // What stands near is lit by the loft's own lamps.
        var light = Of(Hour.Dusk) with { Tint = C("E6C4D2") };
        Paving(canvas, light, C("C98F62"), C("9C6A4A"), 1);
        // One row gives Paving no seams, so the boards are drawn here, fanning from 120 apart to
        // 280.
        for (var i = -9; i <= 9; i++)
            canvas.Stroke(FormattableString.Invariant($"M{960 + i * 120} {Edge + 18} L{960 + i * 280} 1080"), C("9C6A4A").At(light), 5);
        canvas.Shape("M-20 712 L1940 712 L1940 784 L-20 784Z", C("CFC2D6").At(light), 5, 10);
        canvas.Shape("M-20 -20 L1940 -20 L1940 150 L-20 150Z", C("7A5A4E").At(light), 5, 14);
        foreach (var x in new[] { 40f, 660f, 1260f, 1880f })
            canvas.Shape(FormattableString.Invariant($"M{x - 30} 140 L{x + 30} 140 L{x + 30} 786 L{x - 30} 786Z"),
                C("7A5A4E").At(light), 5, 16);
        foreach (var (x, size) in new[] { (350f, 1f), (960f, 1.25f), (1570f, 1f) })
        {
            canvas.Save();
            canvas.Translate(x, 140);
            canvas.Scale(size);
            canvas.Stroke("M0 0 L0 60", Palette.Slate.At(light), 14);
            // The clapper comes before the bell, whose rim at 284 then covers its top.
            canvas.Fill("O 0 306 26 28", Palette.Slate.At(light));
            canvas.Shape("M-50 70 C-40 44 40 44 50 70 C70 130 70 200 130 284 L-130 284 C-70 200 -70 130 -50 70Z", Palette.Sun.At(light),
                6, 30);
            canvas.Stroke("M-104 252 L104 252", Palette.Sun.At(light).Lit(0.35), 9);
            canvas.Restore();
        }
    }

    /// <summary>Floors of the tower in which the town hangs upside down.</summary>
    private static void Within(SKCanvas canvas, string name)
    {
        var light = Of(Hour.Dusk);
        // Its floor lies lower in the stories.
        canvas.Translate(960, 1080);
        // Enlarges about the middle of the bottom edge, for what is drawn below as well. The
        // planks' start at 830 moves up to 1080 - 250 * 1.22 = 775, close to Edge, and of the
        // width only about 173 to 1747 stays in view, which the ropes at 330 and 1590 respect.
        canvas.Scale(1.22f);
        canvas.Translate(-960, -1080);
        HangingTown(canvas, light);
        if (name is "Stage_TowerGears" or "Stage_TowerClock")
            Wheels(canvas, light);
        if (name == "Stage_TowerRopes")
            Ropes(canvas, light, 330, 590, 800, 1120, 1330, 1590);
        if (name == "Stage_TowerStairs")
            Steps(canvas, light);
        // Planks follow wheels, ropes and stairs to cover their lower ends, and the dial comes
        // last because it lies on the boards.
        Planks(canvas, light);
        if (name is "Stage_TowerClock" or "Stage_TowerBelfry")
            ClockFace(canvas, light);
    }
}
