/*
 * Defines a scene behind a clock face, as keyed poses, views, objects and mouth shapes with a
 * painted backdrop. The poses vary poised, and each read of Pell builds a new scene whose
 * delegates do the drawing. Place paints the face and then calls Wheel for flat gears around it.
 * The key gets its two rings from Loop, and three objects share the gear shape, told apart by
 * place, size and turn.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>Behind the tower's face: one turn of the great key, and noon strikes.</summary>
    private static ExScene Pell => new()
    {
        Moves =
        [
            (0.62f, poised with
            {
                Hip = new(0, -0.08f, 0),
                Spine = new(18, 10, 0),
                Head = new(6, -10, 0),
                HandL = new(-0.2f, -0.14f, 0.14f),
            }),
            (1.05f, poised with { Spine = new(-6, -6, 4), Head = new(-6, 0, 6), HandL = new(-0.32f, 0.1f, 0.05f), Hair = -12 }),
            (1.9f, poised with { Spine = new(-6, -9, 4), Head = new(-7, 3, 8), HandL = new(-0.32f, 0.12f, 0.05f) }),
        ],
        Views =
        [
            new(0.6f, new(0.3f, 0.5f, 2.0f), new(-0.05f, 0.78f, 0), -8),
            new(1.1f, new(0.1f, 0.6f, 2.15f), new(-0.1f, 0.87f, 0), -6),
            new(1.9f, new(-0.12f, 0.62f, 2.0f), new(-0.1f, 0.88f, 0), -3),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("2C3252"), C("3D4468"), C("5A5474"));
            Glow(canvas, 512, 270, 520, C("FFE2A0"), 0.8);
            canvas.Shape("O512 270 270 270", C("8A5A3C"), 6, 0);
            canvas.Fill("O512 270 244 244", C("FFF0C8"));
            canvas.Fill("O512 270 196 196", C("FFE6AE"));
            for (var hour = 0; hour < 12; hour++)
            {
                canvas.Save();
                // Save and Restore keep the turns from adding up. Both kinds of mark are centred
                // on x = 512, as 500 + 24 / 2 and 506 + 12 / 2, so each points straight at the
                // middle.
                canvas.RotateDegrees(hour * 30, 512, 270);
                canvas.Fill(hour % 3 == 0 ? "R500 36 24 50 4" : "R506 40 12 34 4", C("5A4660"));
                canvas.Restore();
            }
            canvas.Stroke("M512 270 L512 84", C("5A4660"), 15);
            canvas.Stroke("M512 270 L500 150", C("5A4660"), 22);
            canvas.Fill("O512 270 24 24", C("5A4660"));
            // None touches the face: the nearest, at (160, 470), is about 405 from its middle, and
            // 270 plus teeth reaching 1.2 * 90 makes 378.
            foreach (var (x, y, radius) in new[] { (60, 120, 120), (160, 470, 90), (980, 420, 150), (900, 90, 80) })
                Wheel(canvas, x, y, radius, C("3A3352"));
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.2f, 0), new(0, 0.12f, 0), 0.018f, Palette.Sun, 8);
                    m.Block(-0.04f, -0.2f, 0, 0.07f, 0.035f, 0.024f, Palette.Sun);
                    m.Block(-0.035f, -0.14f, 0, 0.055f, 0.03f, 0.024f, Palette.Sun);
                    // Ten pieces per ring; the last runs to Loop(side, 10), a full turn, and so
                    // meets the first.
                    foreach (var side in new[] { -1, 1 })
                        for (var i = 0; i < 10; i++)
                            m.Rod(Loop(side, i), Loop(side, i + 1), 0.02f, Palette.Sun, 6);
                },
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, 100)), (1.05f, new(0, 0, 22)), (1.2f, new(0, 0, 10)), (1.9f, new(0, 0, 14))],
                Sizes = [(0, 1.25f)],
            },
            new()
            {
                Shape = gear,
                Way = [(0, new(0.72f, 0.5f, -0.7f))],
                Turns = [(0.6f, new(0, 0, 0)), (1.9f, new(0, 0, 95))],
                Sizes = [(0, 0.42f)],
            },
            new()
            {
                Shape = gear,
                Way = [(0, new(0.98f, 1.02f, -0.75f))],
                Turns = [(0.6f, new(0, 0, 11)), (1.9f, new(0, 0, -130))],
                Sizes = [(0, 0.3f)],
            },
            new()
            {
                Shape = gear,
                Way = [(0, new(-0.95f, 0.42f, -0.7f))],
                Turns = [(0.6f, new(0, 0, 0)), (1.9f, new(0, 0, -95))],
                Sizes = [(0, 0.46f)],
            },
        ],
        Says = [(0.9f, "wide"), (1.6f, "open")],
    };

    private static Vector3 Loop(int side, int i)
    {
        // Times side, i = 0 gives x = 0.007 and i = 5 gives 0.117. With a rod radius of 0.02 the
        // rings reach over x = 0 and join each other.
        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 10);
        return new(side * (0.062f - cos * 0.055f), 0.16f + sin * 0.05f, 0);
    }

    private static void Wheel(SKCanvas canvas, float x, float y, float radius, SKColor color)
    {
        for (var i = 0; i < 10; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 36, x, y);
            // The tooth runs from 0.8 to 1.2 radii and the ring below covers 0.64 to 1, so its
            // inner end is lost in the ring and 0.2 radii stand out.
            canvas.Fill(Invariant($"R{x - radius * 0.13f} {y - radius * 1.2f} {radius * 0.26f} {radius * 0.4f} 6"), color);
            canvas.Restore();
        }
        canvas.Stroke(Invariant($"O{x} {y} {radius * 0.82f} {radius * 0.82f}"), color, radius * 0.36f);
        var spoke = radius * 0.8f;
        canvas.Stroke(Invariant($"M{x - spoke} {y} L{x + spoke} {y} M{x} {y - spoke} L{x} {y + spoke}"), color, radius * 0.16f);
    }

    private static readonly Action<Mason> gear = static m =>
    {
        SKColor brass = C("E0A648"), shade = C("B97F35");
        // The teeth end at 1, so the size key of an object gives the outer radius, such as 0.42.
        // Each narrower disc starts where the wider one behind it ends.
        m.Rod(new(0, 0, -0.07f), new(0, 0, 0.07f), 0.8f, brass, 24);
        m.Rod(new(0, 0, 0.07f), new(0, 0, 0.1f), 0.55f, shade, 20);
        m.Rod(new(0, 0, 0.1f), new(0, 0, 0.16f), 0.2f, brass, 12);
        for (var i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            // Starts at 0.75, inside the disc of 0.8, so that no gap opens at the foot.
            m.Rod(new(sin * 0.75f, cos * 0.75f, 0), new(sin, cos, 0), 0.11f, brass, 4, 0.08f);
        }
    };
}
