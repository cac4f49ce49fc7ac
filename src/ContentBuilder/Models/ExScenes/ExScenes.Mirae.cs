/*
 * Opens a parasol in her right hand while her left holds a cup of tea. The parasol's size and the
 * arm's pose run on separate keys that must agree: it is at its widest at 0.95, still beside her,
 * and is carried behind her head by 1.2. The steam follows its own path near the cup and is not
 * tied to the hand, so moving the left hand means moving the steam too.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>
    /// The resting pose from which the scene's key poses are derived; a change here reaches
    /// whichever of them does not override that value.
    /// </summary>
    private static readonly Pose shaded = poised with
    {
        Spine = new(2, -6, 3),
        Head = new(0, -2, 7),
        HandR = new(0.18f, -0.07f, 0.13f),
        Weapon = new(-134, -32, 0),
        HandL = new(-0.22f, -0.04f, 0.18f),
        Armed = 0,
    };

    private static readonly (SKColor Paper, SKColor Rib) parasol = (C("E8574F"), C("FBE9D2"));

    /// <summary>Tea in the open: the parasol goes up, and there is a cup for everybody.</summary>
    private static ExScene Mirae => new()
    {
        Moves =
        [
            (0.62f, shaded with
            {
                Spine = new(16, -10, 0),
                Head = new(12, 0, 0),
                Weapon = new(-142, -86, -40),
                HandL = new(-0.08f, -0.15f, 0.15f),
            }),
            // It opens beside her, and only then comes behind her head.
            (0.95f, shaded with { Weapon = new(-138, -78, -30) }),
            (1.2f, shaded),
            (1.9f, shaded with
            {
                Spine = new(3, -8, 3),
                Head = new(1, 0, 9),
                Weapon = new(-136, -30, 12),
                HandL = new(-0.22f, -0.03f, 0.19f),
            }),
        ],
        Views =
        [
            new(0.6f, new(0.3f, 0.75f, 2.05f), new(-0.02f, 0.82f, 0), -5),
            new(1.9f, new(-0.02f, 0.74f, 2.0f), new(-0.05f, 0.9f, 0), -2),
        ],
        Detail = 0.625f,
        Place = static canvas => Far(canvas, "Park", 900, 230, 1010),
        Things =
        [
            new()
            {
                // The size keys overshoot to 1.1 at 0.95 and settle at 1 by 1.05, like cloth
                // snapping open.
                Shape = static m =>
                {
                    // The stick runs up from her hand, and the inside looks down on it.
                    m = m.At(0, 0, 0.5f, 180);
                    // Keep this even: the panels alternate between two shades, and an odd count
                    // would put two equal ones side by side where the circle closes.
                    const int ribs = 14;
                    // The angle is i parts of a full turn, so At(14) meets At(0) and the last
                    // panel joins the first.
                    static Vector3 At(int i, float radius, float z) =>
                        new(MathF.Sin(i * MathF.Tau / ribs) * radius, MathF.Cos(i * MathF.Tau / ribs) * radius, z);
                    for (var i = 0; i < ribs; i++)
                    {
                        var paper = i % 2 == 0 ? parasol.Paper : parasol.Paper.Lit(0.1);
                        // The panel slopes from z -0.2 near the stick to 0 at radius 0.5; the
                        // border continues from that edge to 0.62 and z 0.07, so the two need the
                        // same middle radius.
                        m.Slab(paper, At(i, 0.5f, 0), At(i + 1, 0.5f, 0), At(i + 1, 0.03f, -0.2f), At(i, 0.03f, -0.2f));
                        m.Slab(parasol.Rib, At(i, 0.62f, 0.07f), At(i + 1, 0.62f, 0.07f), At(i + 1, 0.5f, 0), At(i, 0.5f, 0));
                        // The ribs run 0.005 to 0.01 off the panels in z, on the inner side, so
                        // that they show against the paper.
                        m.Rod(At(i, 0.62f, 0.075f), At(i, 0.03f, -0.19f), 0.006f, C("9A5A3C"), 4);
                    }
                    m.Rod(new(0, 0, -0.25f), new(0, 0, 0.56f), 0.012f, C("9A5A3C"), 6);
                    m.Rod(new(0, 0, -0.2f), new(0, 0, -0.17f), 0.045f, C("7A4530"), 8, 0.03f);
                },
                Hand = Hand.Right,
                Sizes = [(0, 0.1f), (0.65f, 0.3f), (0.95f, 1.1f), (1.05f, 1)],
            },
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, 0.0f, 0.03f), new(0, 0.015f, 0.03f), 0.03f, C("4F8A86"), 10, 0.034f);
                    m.Rod(new(0, 0.015f, 0.03f), new(0, 0.085f, 0.03f), 0.045f, C("7FB8AE"), 14, 0.062f);
                    // The tea is a thin disc on top of the bowl. Its radius of 0.055 against the
                    // bowl's 0.062 leaves a rim showing.
                    m.Rod(new(0, 0.085f, 0.03f), new(0, 0.088f, 0.03f), 0.055f, C("B7CF6A"), 14, 0.054f);
                },
                Hand = Hand.Left,
            },
            .. Enumerable.Range(0, 3).Select(static i => new Thing
            {
                Sprite = "Disc",
                Color = SKColors.White.Alpha(0.4),
                Way = [(0.6f + i * 0.3f, new(-0.27f, 0.9f, 0.2f)), (1.7f + i * 0.3f, new(-0.31f + i % 2 * 0.05f, 1.16f, 0.2f))],
                Sizes = [(0.6f + i * 0.3f, 0), (0.9f + i * 0.3f, 0.07f), (1.7f + i * 0.3f, 0.12f)],
            }),
            .. Shower("Petal", C("FFA0B6")),
        ],
        Says = [(0.9f, "open"), (1.5f, "")],
    };
}
