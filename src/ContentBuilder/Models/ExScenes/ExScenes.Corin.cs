/*
 * Builds an animated scene in which a seated figure brings a hammer down on a box, and the blow
 * shakes the box, rocks a chair, flashes and throws up shavings. Corin makes a new ExScene at each
 * read, and what ties its lists together is the moment of the blow, about 0.97: the arm, the
 * hammer, the view and each thing that reacts have keys around it, so they have to be moved
 * together. Box, rocker and shaving build solids through a Mason. Woodwork paints the wall, window
 * and bench behind them and calls Chair for the chairs on the wall.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The last nail goes in with one blow. Two boxes: she sits on one, and the other holds whatever comes.</summary>
    private static ExScene Corin => new()
    {
        Moves =
        [
            (0.62f, seated with { Spine = new(4, -4, -4), Head = new(12, -14, -4), HandL = new(-0.24f, 0.2f, 0.08f) }),
            (0.86f, seated with { Spine = new(0, -6, -6), Head = new(12, -14, -6), HandL = new(-0.23f, 0.24f, 0.05f) }),
            (0.98f, seated with { Spine = new(14, 4, 4), Head = new(10, -16, 0), HandL = new(-0.25f, -0.03f, 0.13f), Hair = -10 }),
            (1.1f, seated with { Spine = new(13, 4, 4), Head = new(6, -12, 0), HandL = new(-0.25f, 0.0f, 0.13f) }),
            (1.32f, seated),
            (1.9f, seated with { Spine = new(-1, -3, 2), Head = new(1, 3, 5) }),
        ],
        Views =
        [
            new(0.6f, new(-0.35f, 0.75f, 2.0f), new(-0.1f, 0.74f, 0), 6),
            new(0.97f, new(-0.25f, 0.7f, 2.05f), new(-0.13f, 0.74f, 0), 4),
            new(1.04f, new(-0.24f, 0.66f, 1.98f), new(-0.13f, 0.71f, 0), 4),
            new(1.9f, new(0.05f, 0.72f, 1.95f), new(-0.11f, 0.75f, 0), 1),
        ],
        Detail = 0.625f,
        Place = static canvas => Soft(canvas, () => Woodwork(canvas), 1.6f),
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    // The shaft reaches 0.09 below the origin and 0.2 above it, so a turn swings
                    // the head in an arc. Between 0.86 and 0.98 the turn about Z goes from -36 to
                    // 74, which is 110 degrees in 0.12, and then springs back to 62.
                    m.Rod(new(0, -0.09f, 0), new(0, 0.2f, 0), 0.014f, C("E2B070"), 8);
                    m.Rod(new(-0.055f, 0.2f, 0), new(0.05f, 0.2f, 0), 0.03f, C("5F7078"), 10);
                    m.Rod(new(-0.075f, 0.2f, 0), new(-0.05f, 0.2f, 0), 0.036f, C("8A9CA2"), 10);
                },
                Hand = Hand.Left,
                Turns = [(0.62f, new(-10, 0, -20)), (0.86f, new(-20, 0, -36)), (0.98f, new(20, 0, 74)), (1.1f, new(20, 0, 62)),
                    (1.32f, new(0, 0, 24)), (1.9f, new(0, 0, 20))],
            },
            new() { Shape = static m => Box(m, 0.44f, 0.2f, 0.32f), Way = [(0, new(0.02f, 0, -0.08f))] },
            new()
            {
                Shape = static m => Box(m, 0.34f, 0.46f, 0.32f),
                // The blow goes through it.
                Way = [(0.97f, new(-0.46f, 0, 0)), (1.0f, new(-0.46f, -0.03f, 0)), (1.08f, new(-0.46f, 0.015f, 0)),
                    (1.14f, new(-0.46f, 0, 0))],
                Turns = [(0.97f, new(0, 12, 0)), (1.03f, new(0, 12, -3)), (1.12f, new(0, 12, 0))],
            },
            new()
            {
                Shape = rocker,
                Way = [(0, new(0.66f, 0, -0.3f))],
                // Number thirty-one rocks as well.
                Turns = [(0.97f, new(0, -24, 0)), (1.08f, new(0, -24, 7)), (1.24f, new(0, -24, -5)), (1.42f, new(0, -24, 4)),
                    (1.64f, new(0, -24, -3)), (1.9f, new(0, -24, 2))],
            },
            new()
            {
                Sprite = "Flare",
                Color = C("FFF0B8"),
                Way = [(0, new(-0.36f, 0.5f, 0.18f))],
                Sizes = [(0, 0), (0.97f, 0), (1.02f, 0.42f), (1.18f, 0)],
            },
            .. Enumerable.Range(0, 9).Select(static i =>
            {
                // A step of 2.4 radians is about 137.5 degrees, so neighbouring pieces go off in
                // quite different directions. No chance is involved: each run gives the same nine
                // paths.
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                // The pieces leave from one point and spread along X from -1.05 at i = 0 to 0.55
                // at i = 8. Their size stays 0 until 0.96, so they do not show on the box before
                // the blow.
                Vector3 from = new(-0.4f, 0.48f, 0.05f), away = new((i - 4) * 0.2f - 0.25f, 1.0f + 0.22f * sin, -0.3f + 0.2f * cos);
                return new Thing
                {
                    Shape = shaving,
                    Way = [(0.96f, from), (1.2f, away), (1.9f, away + new Vector3(0.05f * cos, -0.2f, 0))],
                    Turns = [(0.96f, new(0, i * 40, 0)), (1.2f, new(80 * sin, i * 40 + 90, 60 * cos)),
                        (1.9f, new(140 * sin, i * 40 + 190, 120 * cos))],
                    Sizes = [(0, 0), (0.96f, 0), (1.05f, 0.8f), (1.2f, 1.1f)],
                };
            }),
        ],
        Says = [(0.96f, "small"), (1.3f, "")],
    };

    /// <summary>
    /// HipTurn is put back to its default, as the copy would otherwise keep the value from poised.
    /// The lowered hip and the feet set forward go with the box of height 0.2 under her, so a
    /// change to one calls for the other.
    /// </summary>
    private static Pose seated => poised with
    {
        Hip = new(0.02f, -0.15f, -0.05f),
        HipTurn = default,
        Spine = new(0, -4, 2),
        Head = new(2, 2, 4),
        FootR = new(0.03f, 0, 0.2f),
        FootL = new(-0.02f, 0, 0.15f),
        HandL = new(-0.31f, 0.03f, 0.1f),
    };

    /// <summary>Planks between four posts, and a cross on the front.</summary>
    private static void Box(Mason m, float width, float height, float depth)
    {
        SKColor plank = C("DDAA70"), post = C("B9824C");
        // The planks are fitted to the height at close to 0.1 each: 0.46 gives 5 planks of 0.092,
        // drawn 0.086 high so that a gap of 0.006 stays between them. A height of 0.05 or less
        // rounds to 0 and draws no planks.
        var planks = (int)MathF.Round(height / 0.1f);
        for (var i = 0; i < planks; i++)
            m.Block(0, i * height / planks + 0.003f, 0, width - 0.02f, height / planks - 0.006f, depth - 0.02f,
                i % 2 == 0 ? plank : plank.Lit(0.1));
        foreach (var side in new[] { -1, 1 })
        {
            foreach (var front in new[] { -1, 1 })
                m.Block(side * (width / 2 - 0.02f), 0, front * (depth / 2 - 0.012f), 0.045f, height, 0.028f, post);
            // The sign of side flips both ends of the rod, so the two passes lay one diagonal each
            // way and make the cross.
            float across = side * (width / 2 - 0.04f), ahead = depth / 2 - 0.004f;
            m.Rod(new(across, 0.03f, ahead), new(-across, height - 0.03f, ahead), 0.014f, post, 6);
        }
        foreach (var y in new[] { 0.0f, height - 0.04f })
            m.Block(0, y, depth / 2 - 0.004f, width, 0.042f, 0.03f, post.Lit(0.12));
        // The lid runs from 0.012 below the height to 0.01 above it and is slightly wider than the
        // posts, so it covers their ends and the upper rail.
        m.Block(0, height - 0.012f, 0, width + 0.01f, 0.022f, depth + 0.01f, plank.Lit(0.2));
    }

    private static readonly Action<Mason> rocker = static m =>
    {
        SKColor paint = C("6FA894"), light = C("8CC2AC");
        foreach (var side in new[] { -1, 1 })
        {
            m.Rod(new(side * 0.15f, 0, 0.15f), new(side * 0.13f, 0.34f, 0.13f), 0.017f, paint, 8, 0.021f);
            m.Rod(new(side * 0.15f, 0, -0.16f), new(side * 0.13f, 0.34f, -0.12f), 0.017f, paint, 8, 0.021f);
            m.Rod(new(side * 0.13f, 0.34f, -0.12f), new(side * 0.15f, 0.82f, -0.19f), 0.021f, paint, 8, 0.017f);
            m.Ball(side * 0.15f, 0.835f, -0.192f, 0.026f, 0.026f, 0.026f, light, 8, 6);
        }
        m.Rod(new(-0.14f, 0.14f, 0.14f), new(0.14f, 0.14f, 0.14f), 0.011f, paint, 6);
        m.Block(0, 0.34f, 0, 0.36f, 0.036f, 0.34f, light);
        // Each slat goes 0.015 further back than the one below, which follows the lean of the rear
        // posts from -0.12 at the seat to -0.19 at the top.
        for (var i = 0; i < 3; i++)
            m.Block(0, 0.48f + i * 0.11f, -0.145f - i * 0.015f, 0.28f, 0.06f, 0.02f, light);
    };

    /// <summary>A curl, as the plane leaves it.</summary>
    private static readonly Action<Mason> shaving = static m =>
    {
        // The same sheet is laid twice, so that the inner side of the curl can have a darker
        // colour than the outer one.
        foreach (var isInside in new[] { false, true })
            m.Solid.Grid(20, 1, false, (r, c) =>
            {
                var (sin, cos) = MathF.SinCos(r * 0.52f);
                // The radius grows from 0.014 to 0.052 over 20 steps while the angle reaches 10.4
                // radians, about 1.7 turns. Because it keeps growing, the layers of the spiral do
                // not run into each other.
                var radius = 0.014f + r * 0.0019f;
                return m.Place((c - 0.5f) * 0.042f + r * 0.0022f, sin * radius, cos * radius);
            }, (_, _) => isInside ? C("F2C684") : C("FFE4B4"), static _ => default, isInside);
    };

    /// <summary>Her workshop in the forest: of the chairs on the wall, each rocks.</summary>
    private static void Woodwork(SKCanvas canvas)
    {
        Sky(canvas, C("B98556"), C("CF9C68"), C("E0B27C"));
        for (var i = 0; i < 15; i++)
            canvas.Stroke(Invariant($"M{i * 74} 0 L{i * 74} 460"), C("A87446"), 4);
        // The forest through a window, behind her.
        canvas.Shape("R352 60 330 284 8", C("8A5C38"), 5, 8);
        // The clip set below lasts until the matching Restore. Without the pair, the window bars,
        // the chairs and the bench would be cut off at the panes as well.
        canvas.Save();
        using (var panes = Shapes.Path("M368 76 L666 76 L666 328 L368 328Z"))
        {
            canvas.ClipPath(panes, SKClipOperation.Intersect, true);
            canvas.Fill(panes, Shapes.Gradient(new(0, 60), new(0, 328), C("CFEFF0"), C("F4FBE4")));
        }
        for (var i = 0; i < 11; i++)
        {
            float x = 350 + i * 34, top = 150 + i * 53 % 70;
            // The outer trees reach past the panes and their feet lie at 330, below the edge at
            // 328, so the clip has to be in force here. Their tops vary between 150 and 219.
            canvas.Fill(Invariant($"M{x - 34} 330 L{x} {top} L{x + 34} 330Z"), i % 2 == 0 ? C("8DBFA6") : C("6FA892"));
        }
        canvas.Restore();
        canvas.Stroke("M517 76 L517 328 M368 190 L666 190", C("8A5C38"), 12);
        foreach (var (x, y, turn, color) in new[]
        {
            (66, 100, -7, "8F5B3A"), (182, 106, 6, "E9C48A"), (292, 98, -5, "A8683E"), (738, 102, 7, "E9C48A"), (846, 98, -7, "9A623C"),
            (960, 106, 5, "C98A52"), (124, 282, 7, "C98A52"), (244, 286, -7, "9A623C"), (790, 284, -6, "8F5B3A"), (908, 282, 8, "E9C48A"),
        })
        {
            canvas.Save();
            canvas.Translate(x, y);
            // The peg is drawn before the rotation, so it stays upright while the chair hangs
            // askew from it.
            canvas.Fill("R-5 -14 10 16 3", C("5E3F2A"));
            canvas.RotateDegrees(turn);
            canvas.Scale(0.94f);
            Chair(canvas, C(color));
            canvas.Restore();
        }
        // The bench, with what lies on it.
        canvas.Fill("M0 470 L1024 470 L1024 576 L0 576Z", C("7C5236"));
        canvas.Shape("R-20 444 1064 34 4", C("E2B070"), 4, 0);
        canvas.Shape("M120 444 L120 414 L150 414 L156 396 L186 396 L190 414 L262 414 L262 444Z", C("9A623C"), 4, 6);
        canvas.Shape("R810 392 22 52 3 R838 380 18 64 3 R862 400 24 44 3", C("5F7078"), 4, 4);
        // The beam comes last because it is translucent and has to lie over the wall, the chairs
        // and the bench. It fades from 0.34 to nothing at 560, just above the lower edge.
        using var light = Shapes.Path("M380 60 L660 60 L900 576 L120 576Z");
        canvas.Fill(light, Shapes.Gradient(new(0, 60), new(0, 560), C("FFF8DC").Alpha(0.34), C("FFF8DC").Alpha(0)));
    }

    private static void Chair(SKCanvas canvas, SKColor color)
    {
        canvas.Stroke("M-30 92 L-38 158 M30 92 L38 158 M-22 92 L-25 146 M22 92 L25 146", color.Times(0.8, 0.8, 0.85), 8);
        canvas.Stroke("M-28 0 L-30 92 M28 0 L30 92", color, 10);
        canvas.Stroke("M-28 6 L28 6 M-28 30 L28 30 M-28 54 L28 54", color, 9);
        // The seat is drawn last to hide where the legs and the back meet at 92.
        canvas.Fill("R-42 84 84 16 6", color.Lit(0.15));
    }
}
