/*
 * Builds one timed scene as data: key poses at 0.62, 1.08 and 1.9, a painted backdrop of hanging
 * cloths, and a fan of threads fixed to either hand. The hands part from x 0.06 to 0.24 between
 * the first two poses and carry their threads with them. The last pose changes just the left hand
 * and the head, so the pull is held.
 */
namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>One thread for each friend: she holds all their ends, and pulls.</summary>
    private static ExScene Kinu => new()
    {
        Moves =
        [
            (0.62f, threading),
            (1.08f, drawn),
            (1.9f, drawn with { HandL = new(-0.25f, 0.12f, 0.12f), Head = new(2, -6, -7) }),
        ],
        Views =
        [
            new(0.6f, new(0.2f, 0.8f, 2.0f), new(0, 0.86f, 0), -5),
            new(1.9f, new(-0.05f, 0.68f, 1.98f), new(-0.03f, 0.88f, 0), -2),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("F6D9B8"), C("F3C3A4"), C("E39F92"));
            Glow(canvas, 540, 250, 420, C("FFF6DC"), 0.9);
            // The outer cloths run past the canvas, from x -30 to 1088. The hem uses whole-number
            // division: for x -30 and width 170 its control points lie at x 83 and 26.
            foreach (var (x, width, length, color) in new[]
            {
                (-30, 170, 470, "B8394A"), (150, 120, 380, "F4EADB"), (282, 110, 300, "E8A33D"),
                (650, 120, 310, "7A3A5E"), (780, 130, 400, "F4EADB"), (918, 170, 490, "C4473F"),
            })
                canvas.Shape($"M{x} -10 L{x + width} -10 L{x + width + 12} {length} "
                    + $"C{x + width * 2 / 3} {length + 34} {x + width / 3} {length - 26} {x - 8} {length + 12}Z", C(color), 5, 20);
            canvas.Stroke("M-10 26 L1034 26", C("8A5A3C"), 14);
        },
        Things =
        [
            new() { Shape = static m => Threads(m, -1), Hand = Hand.Left },
            new() { Shape = static m => Threads(m, 1), Hand = Hand.Right },
            .. Rise("Spark", C("FFE0A0")),
        ],
    };

    private static readonly Pose threading = new()
    {
        Spine = new(14, 0, 0),
        Head = new(14, 0, 5),
        HandR = new(0.06f, -0.08f, 0.18f),
        HandL = new(-0.06f, -0.06f, 0.18f),
        Armed = 0,
    };

    private static readonly Pose drawn = new()
    {
        Spine = new(-3, 8, 2),
        Head = new(3, -8, -6),
        FootR = new(0.03f, 0, -0.04f),
        HandR = new(0.24f, -0.08f, 0.12f),
        HandL = new(-0.24f, 0.1f, 0.12f),
        Armed = 0,
        Hair = -8,
    };

    private static void Threads(Mason m, int side)
    {
        // All six start at the origin and fan out: y climbs from -0.5 to 1.2 while z cycles
        // through -0.5, -0.1 and 0.3. Threads 1 and 4 are gold, the rest red.
        for (var i = 0; i < 6; i++)
            m.Rod(default, new(side * 1.7f, -0.5f + i * 0.34f, -0.5f + i % 3 * 0.4f), 0.0035f, i % 3 == 1 ? C("F2B84B") : C("D8323C"), 4);
    }
}
