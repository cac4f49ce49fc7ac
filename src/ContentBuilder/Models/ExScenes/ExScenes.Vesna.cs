/*
 * Sets a calm scene in which a figure holds a honey dipper in her left hand while bees circle on
 * either side of her. `Vesna` gives the pose and camera keys, paints the sunflower field in an
 * inline `Place`, and adds the dipper and one thing for each entry in `bees`. Those entries are
 * the centres of the loops, and `bee` is the solid that they share.
 */
using System.Numerics;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>No hurry: the honey comes down by itself, and so do the bees.</summary>
    private static ExScene Vesna => new()
    {
        Moves =
        [
            (0.62f, poised with { Spine = new(12, 6, 0), Head = new(14, -4, 4), HandL = new(-0.16f, -0.18f, 0.14f) }),
            (1.12f, poised with { Spine = new(-2, -4, 3), Head = new(-3, -6, -5), HandL = new(-0.31f, 0.08f, 0.1f) }),
            (1.9f, poised with { Spine = new(-2, -6, 3), Head = new(-4, -9, -7), HandL = new(-0.31f, 0.1f, 0.1f) }),
        ],
        Views =
        [
            new(0.6f, new(0.2f, 0.55f, 2.15f), new(-0.05f, 0.8f, 0), 5),
            new(1.9f, new(-0.15f, 0.62f, 2.0f), new(-0.1f, 0.88f, 0), 2),
        ],
        Place = static canvas =>
        {
            // Order matters from here on: sky, sun, hills, hives and then flowers, each laid over
            // the one before.
            Sky(canvas, C("FFC95E"), C("FFDF8E"), C("FFF3CC"));
            Glow(canvas, 640, 210, 380, C("FFFBE6"), 1);
            canvas.Fill("O640 210 92 92", C("FFFDF2"));
            canvas.Fill("M0 360 C200 290 420 330 600 350 C780 370 900 300 1024 320 L1024 576 L0 576Z", C("B9C46A"));
            canvas.Fill("M0 430 C220 380 460 440 680 410 C840 390 950 400 1024 390 L1024 576 L0 576Z", C("9BB257"));
            foreach (var (x, y, size) in new[] { (232, 372, 1f), (316, 386, 0.85f) })
            {
                // The hive is drawn around its own origin and then moved and scaled. Restore drops
                // that transform before the next hive.
                canvas.Save();
                canvas.Translate(x, y);
                canvas.Scale(size);
                canvas.Shape("R-34 -62 68 30 4 R-34 -30 68 34 4", C("F4EFE2"), 4, 10);
                canvas.Shape("M-42 -62 L0 -84 L42 -62Z", C("C98A5A"), 4, 6);
                canvas.Fill("R-14 -12 28 7 3", C("5A4636"));
                canvas.Restore();
            }
            for (var i = 0; i < 33; i++)
            {
                // Row by row, so that the nearer ones cover the farther ones.
                float x = i % 11 * 102 + i / 11 * 47 - 24, y = 400 + i / 11 * 46 + i * 5 % 4 * 7, size = 13 + i / 11 * 9;
                // The stem goes first, then the petals, then the brown disc, which hides where
                // they meet. For i = 13, in the second row, the flower stands at (227, 453) with
                // size 22.
                canvas.Stroke(Invariant($"M{x} {y} L{x + 3} {y + size * 3}"), C("6F8F45"), size * 0.2f);
                for (var leaf = 0; leaf < 9; leaf++)
                {
                    canvas.Save();
                    // Nine petals at 40 degrees close the circle. Each turns about the flower's
                    // own centre, inside its own Save and Restore, so the angles don't pile up.
                    canvas.RotateDegrees(leaf * 40, x, y);
                    canvas.Fill(Invariant($"O{x} {y - size * 0.85f} {size * 0.34f} {size * 0.62f}"), C("F5B02E"));
                    canvas.Restore();
                }
                canvas.Fill(Invariant($"O{x} {y} {size * 0.5f} {size * 0.5f}"), C("7A4A2A"));
            }
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.12f, 0), new(0, 0.12f, 0), 0.012f, C("B9814A"), 8);
                    for (var i = 0; i < 5; i++)
                    {
                        // Discs are 0.02 thick at a spacing of 0.026, which leaves grooves of
                        // 0.006. The first and last are narrower, to round off the head.
                        var y = 0.12f + i * 0.026f;
                        m.Rod(new(0, y, 0), new(0, y + 0.02f, 0), i is 0 or 4 ? 0.035f : 0.05f, i % 2 == 0 ? C("D99A4E") : C("F2AC2E"), 12);
                    }
                    m.Ball(-0.032f, 0.13f, 0, 0.034f, 0.05f, 0.034f, C("FFB52E"), 8, 6);
                    // The thread thins from 0.014 to 0.006 and ends at y -0.2, where the drop
                    // below takes over.
                    m.Rod(new(-0.045f, 0.12f, 0), new(-0.045f, -0.2f, 0), 0.014f, C("FFB52E"), 8, 0.006f);
                    m.Ball(-0.045f, -0.21f, 0, 0.015f, 0.024f, 0.015f, C("FFB52E"), 8, 6);
                },
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, 30)), (1.12f, new(0, 0, -5)), (1.9f, new(0, 0, 0))],
            },
            .. bees.Select(static (place, i) => new Thing
            {
                Shape = bee,
                // Each in a loop of its own, well away from her face.
                Way = [.. Enumerable.Range(0, 9).Select(step =>
                {
                    // Nine keys from second 0.3 to 1.9 advance 0.7 radians apiece, 5.6 in all, so
                    // the loop stays just short of a full round. The offset of 1.7 per bee keeps
                    // them out of step.
                    var (sin, cos) = MathF.SinCos(i * 1.7f + step * 0.7f);
                    return (0.3f + step * 0.2f, place + new Vector3(0.09f * cos, 0.05f * sin, 0.06f * sin));
                })],
                Turns = [(0.5f, new(0, 60 + i * 50, 0)), (1.9f, new(0, 120 + i * 50, 0))],
                Sizes = [(0, 1.2f)],
            }),
        ],
    };

    /// <summary>
    /// Centres lie at least 0.52 from the middle and the loops reach 0.09 sideways, so no bee comes
    /// nearer than 0.43. A further entry here adds a further bee.
    /// </summary>
    private static readonly Vector3[] bees =
        [new(0.52f, 1.12f, 0), new(0.72f, 0.8f, 0.1f), new(-0.62f, 1.2f, -0.1f), new(-0.56f, 0.72f, 0.2f), new(-0.86f, 0.96f, 0)];

    private static readonly Action<Mason> bee = static m =>
    {
        m.Ball(0, 0, 0, 0.026f, 0.026f, 0.036f, Palette.Sun, 8, 6);
        // The band's radius equals the body's widest, and it sits off the centre where the body is
        // already narrowing, so it shows through the surface.
        m.Rod(new(0, 0, -0.014f), new(0, 0, -0.002f), 0.026f, C("4A3426"), 8);
        m.Ball(0, 0, 0.034f, 0.018f, 0.018f, 0.016f, C("4A3426"), 8, 5);
        foreach (var side in new[] { -1, 1 })
            m.Ball(side * 0.028f, 0.03f, 0, 0.026f, 0.005f, 0.014f, C("F2FBFF"), 8, 4);
    };
}
