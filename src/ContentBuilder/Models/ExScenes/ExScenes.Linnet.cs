/*
 * Sets ten letters moving from one shared shape: one stays in her left hand, nine fly out from a
 * common point. Their paths are worked out from the index, with no random source, so the picture
 * comes out the same on every build. The flight from 0.62 to 1.1 keeps step with her rising
 * between the poses at 0.62 and 1.06, so these times belong together.
 */
using System.Numerics;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The whole bag at once: each letter knows its way, and one is for you.</summary>
    private static ExScene Linnet => new()
    {
        Moves =
        [
            (0.62f, poised with
            {
                Hip = new(0, -0.1f, 0),
                Spine = new(20, 14, 0),
                Head = new(12, -6, 0),
                HandL = new(-0.12f, -0.25f, 0.1f),
            }),
            (1.06f, poised with { Spine = new(-4, -8, 3), Head = new(-2, 2, 7), HandL = new(-0.3f, -0.04f, 0.12f), Hair = -12 }),
            (1.9f, poised with { Spine = new(-3, -10, 3), Head = new(-1, 4, 9), HandL = new(-0.3f, -0.03f, 0.13f) }),
        ],
        Views =
        [
            new(0.6f, new(0.2f, 0.55f, 2.0f), new(-0.03f, 0.75f, 0), -6),
            new(1.1f, new(0.0f, 0.65f, 2.15f), new(-0.08f, 0.87f, 0), -4),
            new(1.9f, new(-0.14f, 0.7f, 2.0f), new(-0.08f, 0.88f, 0), -2),
        ],
        Detail = 0.625f,
        Place = static canvas => Far(canvas, "Street", 380, 150, 1150),
        Things =
        [
            new()
            {
                Shape = letter,
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, 60)), (1.06f, new(-8, 0, -12)), (1.9f, new(-8, 0, -8))],
                Sizes = [(0, 1.35f)],
            },
            .. Enumerable.Range(0, 9).Select(static i =>
            {
                // 2.4 radians is about 137.5 degrees, so successive letters differ widely in
                // height, depth and tilt.
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                // The first five end at x -0.95 to -0.23 and the last four at 0.45 to 0.99, which
                // keeps the middle free for her.
                var end = new Vector3((i < 5 ? -0.95f : -0.45f) + i * 0.18f, 0.98f + 0.36f * sin, -0.35f + 0.3f * cos);
                // The remainder scatters the roll: letters 0, 1 and 2 get -35, 12 and -11 at 1.1,
                // and 25 more by 1.9.
                return new Thing
                {
                    Shape = letter,
                    Way = [(0.62f, new(-0.1f, 0.5f, 0.05f)), (1.1f, end - new Vector3(0, 0.06f, 0)),
                        (1.9f, end + new Vector3(0.1f, 0.1f, 0))],
                    Turns = [(0.62f, new(0, 0, 0)), (1.1f, new(20 * sin, 35 * cos, i * 47 % 70 - 35)),
                        (1.9f, new(34 * sin, 10 * cos, i * 47 % 70 - 10))],
                    Sizes = [(0, 0.3f), (0.62f, 0.4f), (1.1f, 0.95f)],
                };
            }),
        ],
        Says = [(0.95f, "o"), (1.5f, "")],
    };

    private static readonly Action<Mason> letter = static m =>
    {
        m.Block(0, 0, 0, 0.2f, 0.135f, 0.008f, C("FFF8EA"), C("FFF8EA"), 0);
        foreach (var side in new[] { -1, 1 })
            m.Rod(new(side * 0.095f, 0.13f, 0.006f), new(0, 0.06f, 0.006f), 0.003f, C("C9B79A"), 4);
        // Covers the point where the two fold lines meet.
        m.Ball(0, 0.058f, 0.006f, 0.02f, 0.02f, 0.006f, Palette.Coral, 8, 4);
    };
}
