/*
 * Builds an animated scene in which a flower shoots up out of a pot held in the left hand, three
 * beanstalks climb from below and the figure starts back. Bom makes a new ExScene at each read,
 * and its lists share one clock that ends at 1.9, so moving the burst near 1.1 means shifting
 * poses, views, sizes and stalks together. The shapes are delegates that build solids through a
 * Mason, with Stem and Leaf shared by whatever grows. Greenhouse paints the flat backdrop and
 * calls Plant for the pots on its tables.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>She only wanted to water the pot. What she had sown elsewhere in the greenhouse comes up as well.</summary>
    private static ExScene Bom => new()
    {
        Moves =
        [
            (0.62f, poised with
            {
                Hip = new(0, -0.1f, 0),
                Spine = new(20, 12, 0),
                Head = new(14, 6, -4),
                HandL = new(-0.16f, -0.14f, 0.17f),
            }),
            (0.9f, poised with
            {
                Hip = new(0, -0.12f, 0),
                Spine = new(22, 12, 0),
                Head = new(12, 6, -6),
                HandL = new(-0.17f, -0.13f, 0.17f),
            }),
            // Startled off one foot.
            (1.1f, startled with { Hip = new(0.02f, 0.03f, 0), Hair = -16 }),
            (1.3f, startled),
            (1.9f, startled with { Spine = new(-5, -8, -5), Head = new(-4, 8, -8) }),
        ],
        Views =
        [
            new(0.6f, new(0.2f, 0.6f, 1.95f), new(-0.08f, 0.78f, 0), -3),
            new(1.1f, new(0.05f, 0.55f, 2.15f), new(-0.13f, 0.87f, 0), -4),
            new(1.9f, new(-0.1f, 0.6f, 2.0f), new(-0.13f, 0.89f, 0), -2),
        ],
        Detail = 0.625f,
        Place = static canvas => Soft(canvas, () => Greenhouse(canvas), 1.6f),
        Things =
        [
            new() { Shape = flowerpot, Hand = Hand.Left },
            new()
            {
                Shape = nameless,
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, 0)), (1.05f, new(0, 0, -16)), (1.2f, new(0, 0, 8)), (1.4f, new(0, 0, -2)), (1.9f, new(0, 0, 2))],
                Sizes = [(0, 0.12f), (0.62f, 0.14f), (0.92f, 0.2f), (1.08f, 1.15f), (1.2f, 0.96f), (1.32f, 1)],
            },
            Beanstalk(0, new(0.66f, -0.25f, -0.35f), 20),
            Beanstalk(0.07f, new(-0.92f, -0.35f, -0.5f), 200),
            Beanstalk(0.14f, new(1.15f, -0.5f, -0.8f), 120),
            .. Rise("Petal", C("D9F08A")),
        ],
        Says = [(0.92f, "wide"), (1.6f, "open")],
    };

    /// <summary>
    /// A property is worked out at each read, so this one does not depend on the order in which the
    /// static fields of a partial class are initialised. Whatever is not listed stays as in poised.
    /// </summary>
    private static Pose startled => poised with
    {
        Hip = new(0.01f, -0.01f, 0),
        Spine = new(-6, -6, -6),
        Head = new(-4, 6, -8),
        FootL = new(-0.05f, 0.1f, -0.1f),
        ToeL = 30,
        HandL = new(-0.3f, -0.03f, 0.12f),
    };

    /// <summary>
    /// The delay late shifts every key but the last, so it has to stay below 0.65 or the times no
    /// longer ascend to 1.9. With 0.14 they are 1.04, 1.26, 1.39 and 1.9. The stalk is about 1.55
    /// high, so a start 1.7 lower puts all of it beneath its foot; it then overshoots by 0.08 and
    /// settles.
    /// </summary>
    private static Thing Beanstalk(float late, Vector3 foot, float turn) => new()
    {
        Shape = beanstalk,
        Way = [(0.9f + late, foot - new Vector3(0, 1.7f, 0)), (1.12f + late, foot + new Vector3(0, 0.08f, 0)), (1.25f + late, foot),
            (1.9f, foot + new Vector3(0, 0.05f, 0))],
        Turns = [(0.9f + late, new(0, turn - 130, 0)), (1.2f + late, new(0, turn, 0)), (1.9f, new(0, turn + 14, 0))],
    };

    private static readonly Action<Mason> flowerpot = static m =>
    {
        m = m.At(0, -0.015f, 0.03f);
        m.Rod(new(0, -0.01f, 0), new(0, 0.08f, 0), 0.045f, C("D9774A"), 14, 0.062f);
        m.Rod(new(0, 0.08f, 0), new(0, 0.108f, 0), 0.074f, C("E88A58"), 14, 0.076f);
        m.Rod(new(0, 0.108f, 0), new(0, 0.111f, 0), 0.064f, C("6B4636"), 14, 0.063f);
    };

    /// <summary>The flower that stands in no book. It grows out of the pot that hangs in the same hand.</summary>
    private static readonly Action<Mason> nameless = static m =>
    {
        // The root sits at 0.09, just under the top of the pot's filling at -0.015 + 0.111 =
        // 0.096, so no gap shows at full size. If flowerpot is shifted, this has to follow.
        m = m.At(0, 0.09f, 0.03f);
        Stem(m, 0.013f, 0.009f, new(0, 0, 0), new(-0.01f, 0.07f, 0), new(-0.045f, 0.14f, 0), new(-0.1f, 0.2f, 0.01f),
            new(-0.14f, 0.235f, 0.03f));
        Leaf(m.At(-0.015f, 0.06f, 0.005f).Rolled(-62), 0.085f, 0.06f, C("8FCB4A"));
        Leaf(m.At(-0.03f, 0.11f, 0.005f).Rolled(62), 0.1f, 0.06f, C("A5D95A"));
        var head = m.At(-0.145f, 0.245f, 0.045f).Tipped(8);
        // Seven petals to a ring stand about 51.4 degrees apart. The second ring is turned by half
        // a step, so its shorter petals fill the gaps of the first, and it lies 0.014 further
        // forward.
        for (var ring = 0; ring < 2; ring++)
            for (var i = 0; i < 7; i++)
                Leaf(head.At(0, 0, ring * 0.014f).Rolled((i + ring * 0.5f) * 360 / 7), 0.135f - ring * 0.035f, 0.09f - ring * 0.02f,
                    ring == 0 ? C("1F9FB4") : C("4FD0C4"), tip: 0.4f);
        head.Ball(0, 0, 0.026f, 0.036f, 0.036f, 0.024f, C("FFE27A"), 12, 6);
    };

    private static readonly Action<Mason> beanstalk = static m =>
    {
        var points = new Vector3[36];
        for (var i = 0; i < points.Length; i++)
        {
            // Its tip rolls up.
            var curl = MathF.Max(0, i - 22);
            var (sin, cos) = MathF.SinCos(i * 0.52f);
            var (rolled, ahead) = MathF.SinCos(curl * 0.5f);
            var size = 0.12f - curl * 0.0065f;
            // The curl starts from points[22], which is ready by then because the loop ascends. At
            // i = 23 the offset is about (0.014, 0.054), still heading upwards; after that the
            // shrinking size, down to 0.0355 at the last point, winds it inwards.
            points[i] = i <= 22 ? new(sin * 0.07f, i * 0.066f, cos * 0.07f)
                : points[22] + new Vector3((1 - ahead) * size, rolled * size, 0);
        }
        Stem(m, 0.042f, 0.01f, points);
        // Leaves sit on the odd points 1 to 21, below the curl, and shrink on the way up from
        // 0.294 to 0.174 in length.
        for (var i = 1; i < 23; i += 2)
        {
            var leaf = m.At(points[i].X, points[i].Y, points[i].Z, i * 67);
            Leaf(leaf.Rolled(i % 4 == 1 ? -58 : 64), 0.3f - i * 0.006f, 0.24f - i * 0.005f, i % 3 == 0 ? C("C4EC6A") : C("9BD858"));
            if (i % 6 == 5)
                Stem(leaf, 0.02f, 0.012f, new(0.02f, 0, 0.03f), new(0.05f, -0.05f, 0.05f), new(0.05f, -0.12f, 0.05f),
                    new(0.03f, -0.19f, 0.04f));
        }
    };

    private static void Stem(Mason m, float thick, float thin, params ReadOnlySpan<Vector3> points)
    {
        var rings = new Ring[points.Length];
        for (var i = 0; i < rings.Length; i++)
        {
            // The divisor is a float, which keeps the fraction: five points from 0.013 to 0.009
            // get radii in steps of 0.001. At least two points are needed, since a single one
            // would give 0 / 0.
            var radius = float.Lerp(thick, thin, i / (rings.Length - 1f));
            rings[i] = new(m.Place(points[i]), radius, radius);
        }
        m.Solid.Tube(rings, 8, C("86C450"), static _ => default);
    }

    /// <summary>Upwards from where it grows, one half of it in the light: leaves and petals.</summary>
    private static void Leaf(Mason m, float length, float width, SKColor color, float tip = 0.26f)
    {
        // One half-width for each of the six rows, as a share of width. The closing 0 draws the
        // last row together into a point, and a larger tip makes the end blunter. It is memory and
        // not a span because the lambda captures it.
        ReadOnlyMemory<float> halves = new[] { 0.04f, 0.34f, 0.5f, 0.46f, tip, 0 };
        m.Solid.Grid(5, 6, true, (r, c) =>
        {
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 6);
            float along = r / 5f, half = halves.Span[r] * width;
            // Hollow along the middle, and its tip bends back.
            var fold = MathF.Abs(sin) * 0.22f - along * along * 0.3f;
            return m.Place(sin * half, along * length, cos * half * 0.1f + fold * half);
        }, (_, c) => c < 3 ? color.Lit(0.16) : color, static _ => default);
    }

    private static void Greenhouse(SKCanvas canvas)
    {
        Sky(canvas, C("7CCBD2"), C("B4E8DC"), C("EFFAD6"));
        // Trees outside, through the panes.
        for (var i = 0; i < 14; i++)
            canvas.Fill(Invariant($"O{i * 83 - 20} {400 - i * 47 % 90} {70 + i * 29 % 40} {80 + i * 31 % 50}"),
                i % 2 == 0 ? C("8FCFAE") : C("A4DCB4"));
        Glow(canvas, 512, 190, 420, C("FFFDE4"), 0.95);
        // Arches one behind the other, and what joins them.
        foreach (var x in new[] { -560, -400, -215, 0, 215, 400, 560 })
        {
            // This parabola follows the arches drawn below, -420 at the crown and about -144 at x
            // = 560, so a change to their path needs one here. Invariant keeps the decimal point
            // in the path text under any culture.
            var y = -420 + x * x * 0.00088f;
            canvas.Stroke(Invariant($"M{512 + x * 1.3f} {300 + y * 1.3f} L{512 + x * 0.3f} {300 + y * 0.3f}"), C("F4FBF0"), 5);
        }
        for (var i = 0; i < 5; i++)
        {
            // The scale grows from about 0.27 to 1.12, far to near, so that each nearer arch
            // covers those behind it.
            var size = MathF.Pow(0.7f, 4 - i) * 1.12f;
            canvas.Save();
            canvas.Translate(512, 300);
            canvas.Scale(size);
            canvas.Stroke("M-560 400 L-560 -144 C-480 -330 -240 -420 0 -420 C240 -420 480 -330 560 -144 L560 400", C("7FB59A"), 30);
            canvas.Stroke("M-560 400 L-560 -144 C-480 -330 -240 -420 0 -420 C240 -420 480 -330 560 -144 L560 400", C("F4FBF0"), 20);
            canvas.Restore();
        }
        canvas.Fill("M0 576 L400 396 L624 396 L1024 576Z", C("E6D9A8"));
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Save();
            canvas.Translate(512, 0);
            canvas.Scale(side, 1);
            canvas.Fill("M120 576 L120 392 L560 470 L560 576Z", C("8A6A4A"));
            canvas.Fill("M90 400 L130 372 L620 420 L620 500Z", C("C99A66"));
            for (var i = 0; i < 5; i++)
            {
                var size = 0.5f + i * 0.2f;
                canvas.Save();
                canvas.Translate(140 + i * 62 + i * i * 9, 392 + i * 13);
                canvas.Scale(size);
                // As side + 1 is 0 or 2, the kinds run 0, 3, 2, 1, 0 on the left and 2, 1, 0, 3, 2
                // on the right, which keeps the mirrored tables from looking alike.
                Plant(canvas, (i * 3 + side + 1) % 4);
                canvas.Restore();
            }
            canvas.Restore();
        }
    }

    private static void Plant(SKCanvas canvas, int kind)
    {
        canvas.Fill("M-28 -46 L28 -46 L20 0 L-20 0Z", C("D07A4C"));
        canvas.Fill("R-32 -54 64 14 3", C("E39160"));
        foreach (var turn in new[] { -52, -26, 0, 26, 52 })
        {
            canvas.Save();
            canvas.Translate(0, -52);
            canvas.RotateDegrees(turn);
            // Even kinds get broad leaves and odd ones narrow, and 2 and 3 also carry blossom, so
            // 0 to 3 give four different plants.
            canvas.Fill(kind % 2 == 0 ? "M0 0 C-20 -30 -14 -66 0 -86 C14 -66 20 -30 0 0Z" : "M0 0 C-8 -40 -6 -80 0 -110 C6 -80 8 -40 0 0Z",
                turn % 52 == 0 ? C("6FB04A") : C("8CC957"));
            if (kind > 1)
                canvas.Fill("O0 -92 15 15", kind == 2 ? C("F59AB0") : C("FFD75E"));
            canvas.Restore();
        }
    }
}
