/*
 * Defines a scene in which a brush swings up out of a bucket and leaves a broad stroke across the
 * picture. The poses vary painting; the brush belongs to the left hand, the bucket to the right.
 * The swing between 0.82 and 1.08 sets the time for the rest: stroke opens from 0.84 and the
 * twelve drops fly from 0.86, so these keys have to move together. PaintedWall paints the backdrop
 * and calls Handprint for the prints on it.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>One stroke of the broad brush, and what stood there is wall. Only the hands that moved stay.</summary>
    private static ExScene Tansy => new()
    {
        Moves =
        [
            (0.62f, painting with
            {
                Hip = new(0.02f, -0.1f, 0),
                Spine = new(20, 26, 0),
                Head = new(6, -18, 0),
                HandL = new(0.03f, -0.2f, 0.19f),
            }),
            (0.82f, painting with
            {
                Hip = new(0.02f, -0.11f, 0),
                Spine = new(22, 28, 0),
                Head = new(4, -20, 0),
                HandL = new(0.04f, -0.2f, 0.19f),
            }),
            (1.08f, painting with { Hip = new(-0.02f, 0.01f, 0), Spine = new(-7, -14, 5), HandL = new(-0.31f, 0.13f, 0.03f), Hair = -16 }),
            (1.3f, painting),
            (1.9f, painting with { Spine = new(-2, -6, 4), Head = new(3, 5, 9) }),
        ],
        Views =
        [
            new(0.6f, new(-0.3f, 0.62f, 2.0f), new(-0.02f, 0.76f, 0), 7),
            new(1.1f, new(-0.05f, 0.66f, 2.15f), new(-0.07f, 0.87f, 0), 5),
            new(1.9f, new(0.12f, 0.72f, 1.98f), new(-0.07f, 0.89f, 0), 2),
        ],
        Place = PaintedWall,
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.12f, 0), new(0, 0.09f, 0), 0.013f, C("C98A52"), 8, 0.018f);
                    m.Block(0, 0.085f, 0, 0.1f, 0.045f, 0.034f, C("B8C4CC"));
                    m.Block(0, 0.13f, 0, 0.098f, 0.05f, 0.03f, C("F4E6C8"));
                    // The paint begins at 0.17, below the bristles' end at 0.18, and is wider than
                    // they are, so it wraps their tips.
                    m.Block(0, 0.17f, 0, 0.106f, 0.05f, 0.038f, C("FFC52E"));
                    m.Ball(-0.03f, 0.215f, 0, 0.022f, 0.022f, 0.018f, C("FFC52E"), 8, 5);
                    m.Ball(0.02f, 0.218f, 0, 0.03f, 0.018f, 0.018f, C("FFC52E"), 8, 5);
                },
                Hand = Hand.Left,
                Turns = [(0.62f, new(0, 0, -150)), (0.82f, new(0, 0, -160)), (1.08f, new(0, 0, 30)), (1.3f, new(0, 0, 26)),
                    (1.9f, new(0, 0, 22))],
                Sizes = [(0, 1.15f)],
            },
            new()
            {
                Shape = static m =>
                {
                    // The top of the handle lies near the origin, where the hand holds it; the
                    // bucket hangs below, and both ends come down to its top at y = -0.06.
                    ReadOnlySpan<Vector3> handle =
                        [new(-0.08f, -0.06f, 0), new(-0.06f, -0.005f, 0), new(0, 0.012f, 0), new(0.06f, -0.005f, 0), new(0.08f, -0.06f, 0)];
                    m.Bent(handle, 0.006f, C("8A98A4"), 6);
                    m.Rod(new(0, -0.22f, 0), new(0, -0.06f, 0), 0.068f, C("C9D3DA"), 16, 0.086f);
                    m.Rod(new(0, -0.064f, 0), new(0, -0.052f, 0), 0.091f, C("EEF3F6"), 16);
                    m.Rod(new(0, -0.054f, 0), new(0, -0.048f, 0), 0.08f, C("FFC52E"), 16);
                    foreach (var (x, length) in new[] { (-0.04f, 0.07f), (0, 0.11f), (0.035f, 0.05f) })
                    {
                        // Brings a drip back as it leaves the middle, to follow the round side:
                        // 0.08 at x = 0, 0.064 at x = -0.04.
                        var front = 0.08f - MathF.Abs(x) * 0.4f;
                        m.Rod(new(x, -0.055f, front), new(x, -0.055f - length, front), 0.014f, C("FFC52E"), 6);
                    }
                },
                Hand = Hand.Right,
            },
            new()
            {
                Shape = stroke,
                Way = [(0, new(0.72f, 0.3f, -0.4f))],
                Turns = [(0.84f, new(0, 0, -24)), (1.1f, new(0, 0, 3)), (1.25f, default)],
                Sizes = [(0, 0), (0.84f, 0), (1.08f, 1.04f), (1.2f, 1)],
            },
            .. Enumerable.Range(0, 12).Select(static i =>
            {
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                // Even numbers go left and odd ones right, each on an ellipse about its side's
                // middle. The turn made from this point sets the drop's tail back towards the
                // start at (0, 0.55): for i = 0 the end is (-0.46, 0.98) and the angle about -133.
                var end = new Vector3(i % 2 == 0 ? -0.72f : 0.66f, 0.98f, -0.1f) + new Vector3(0.26f * cos, 0.34f * sin, i % 3 * 0.1f);
                return new Thing
                {
                    Shape = drops[i % drops.Length],
                    Turns = [(0, new(0, 0, float.RadiansToDegrees(MathF.Atan2(end.X, 0.55f - end.Y))))],
                    Way = [(0.86f, new(0, 0.55f, 0.1f)), (1.12f, end), (1.9f, end + new Vector3(-0.06f, -0.22f, 0))],
                    Sizes = [(0, 0), (0.86f, 0), (1.0f, 0.5f + i % 4 * 0.25f)],
                };
            }),
        ],
        Says = [(0.84f, "i"), (1.15f, "small"), (1.5f, "")],
    };

    private static readonly Pose painting = new()
    {
        Hip = new(-0.01f, -0.01f, 0),
        HipTurn = new(0, 0, 3),
        Spine = new(-3, -7, 4),
        Head = new(2, 4, 7),
        FootR = new(0.04f, 0, -0.02f),
        FootL = new(-0.03f, 0, 0.02f),
        HandR = new(0.24f, -0.17f, 0.06f),
        HandL = new(-0.32f, 0.05f, 0.08f),
        Armed = 0,
    };

    /// <summary>
    /// Two entries, taken by i % 2, which also picks the side: the left gets the first colour and
    /// the right the second. A third colour would break that tie.
    /// </summary>
    private static readonly Action<Mason>[] drops =
    [
        .. new[] { "FFC52E", "FFD65E" }.Select(static color =>
            (Action<Mason>)(m =>
        {
            m.Ball(0, 0, 0, 0.026f, 0.03f, 0.02f, C(color), 10, 6);
            m.Rod(new(0, 0.008f, 0), new(0, 0.085f, 0), 0.023f, C(color), 8, 0.002f);
        })),
    ];

    /// <summary>From the bucket behind her and up past the brush: each of its hairs leaves off where it likes.</summary>
    private static readonly Action<Mason> stroke = static m =>
    {
        const int steps = 24, hairs = 7;
        static Vector3 At(float share)
        {
            // A cubic curve by its weights. The first point is the origin, so its term drops out.
            // Halfway the result is (-1.225, 0.2); at 1 it is (-1.4, 1.12).
            var left = 1 - share;
            return new Vector3(-0.75f, 0.04f, 0) * (3 * left * left * share) + new Vector3(-2.05f, 0.12f, 0) * (3 * left * share * share)
                + new Vector3(-1.4f, 1.12f, 0) * (share * share * share);
        }
        for (var hair = 0; hair < hairs; hair++)
        {
            // The remainders deal out uneven ends: hair 1 begins at 5 * 0.012 = 0.06 and ends at 1
            // - 3 * 0.03 = 0.91. Dividing by 2f keeps the half, so the edges run from -0.126 to
            // 0.09.
            float begin = hair * 5 % 7 * 0.012f, end = 1 - hair * 3 % 7 * 0.03f, edge = (hair - hairs / 2f) * 0.036f;
            m.Solid.Grid(steps, 1, false, (r, c) =>
            {
                var share = float.Lerp(begin, end, r / (float)steps);
                // The direction comes from two points close together on the curve. At the ends
                // this asks for shares just below 0 or above 1, which the formula takes as well.
                var way = Vector3.Normalize(At(share + 0.01f) - At(share - 0.01f));
                // Beyond the next one's edge, so that nothing shows between them.
                var across = edge + c * 0.04f;
                return m.Place(At(share) + new Vector3(way.Y, -way.X, 0) * across);
            }, (_, _) => hair % 3 == 1 ? C("FFD65E") : hair % 3 == 2 ? C("FFBE28") : C("FFCB3C"), static _ => default);
        }
    };

    /// <summary>The room is nearly gone: the door and the clock are wall already.</summary>
    private static void PaintedWall(SKCanvas canvas)
    {
        Sky(canvas, C("F4E6CC"), C("EFDCC0"), C("E6CFB4"));
        // What isn't painted over yet.
        canvas.Shape("R-20 120 150 470 4", C("B9784A"), 5, 8);
        canvas.Fill("R14 160 84 120 4", C("CFE8EC"));
        canvas.Shape("R900 90 110 140 4", C("8A5C38"), 5, 6);
        canvas.Fill("R912 102 86 116 2", C("9AD0D8"));
        canvas.Fill("M912 218 L940 160 L962 190 L980 170 L998 218Z", C("5F9C7A"));
        SKColor wall = C("8E76C4");
        for (var i = 0; i < 10; i++)
        {
            // Broad strokes from side to side, none as long as the other.
            float y = i * 60 - 8, left = 90 + i * 53 % 70, right = 900 + i * 37 % 60;
            // Strokes are 66 high and 60 apart, so they overlap by 6, and the last ends at 598,
            // past the bottom.
            canvas.Fill(Invariant($"R{left} {y} {right - left} 66 26"), i % 2 == 0 ? wall : wall.Lit(0.06));
            for (var line = 0; line < 4; line++)
                canvas.Stroke(Invariant($"M{left + 30 + line * 23} {y + 12 + line * 14} L{right - 20 - line * 31} {y + 12 + line * 14}"),
                    wall.Lit(0.16).Alpha(0.5), 3);
        }
        SKColor under = C("6F58A6").Alpha(0.55);
        // Drawn over the strokes but partly clear, so door and clock seem to show through from
        // underneath.
        canvas.Stroke("R210 150 150 440 4 R238 184 94 116 4 O336 390 9 9", under, 7);
        canvas.Stroke("O770 130 50 50 M770 130 L770 96 M770 130 L794 142", under, 7);
        string[] moved = ["E0584C", "E8923C", "F0C040", "A8C84C", "4FB08A", "3FA8C0", "5F7FD0", "D070B8", "F08A9C"];
        foreach (var (i, color) in moved.Index())
        {
            // There one sees her bow.
            if (i == 4)
                continue;
            // The prints stand on an arc from -196 to 16 degrees, even on both sides of -90, the
            // top, where i = 4 would be. The first lies at about (241, 396), the last at (783,
            // 396).
            var (sin, cos) = MathF.SinCos((-196 + i * 26.5f) * MathF.PI / 180);
            canvas.Save();
            canvas.Translate(512 + cos * 282, 340 + sin * 204);
            // Comes after Translate, so that a print turns in its own place. The angle is that on
            // the arc plus 90, which points the fingers away from the middle.
            canvas.RotateDegrees(i * 26.5f - 106);
            Handprint(canvas, C(color).Lit(0.1));
            canvas.Restore();
        }
    }

    private static void Handprint(SKCanvas canvas, SKColor color)
    {
        // Drawn about the origin with the fingers up, since the caller moves and turns the canvas.
        // The fingers start inside the palm, and the single colour hides the joints.
        canvas.Fill("O0 8 22 24", color);
        canvas.Stroke("M-15 -6 L-22 -34 M-5 -12 L-7 -44 M6 -12 L9 -43 M16 -5 L24 -31", color, 11);
        canvas.Stroke("M-18 14 L-38 0", color, 12);
    }
}
