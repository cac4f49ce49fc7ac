/*
 * Lets her raise a lantern on a stick while three more float up behind her over a night harbour.
 * All four use the lampion shape, whose origin is the point it hangs from, so turning it swings it
 * like a hanging thing. The lantern in her hand follows the arm, but the soft disc of light has
 * its own path; if the left hand's pose changes, the disc's keys must be adjusted to match.
 */
using System.Numerics;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The first lantern of the night is hers; the others follow it up.</summary>
    private static ExScene Oriel => new()
    {
        Moves =
        [
            (0.62f, poised with
            {
                Hip = new(0, -0.15f, 0),
                Spine = new(24, -12, 0),
                Head = new(10, 0, 0),
                HandL = new(-0.13f, -0.22f, 0.17f),
            }),
            (1.08f, poised with
            {
                HandL = new(-0.32f, 0.1f, 0.07f),
                FootL = new(-0.02f, 0.12f, -0.12f),
                ToeL = 40,
                Head = new(-8, -12, -6),
                Hair = -12,
            }),
            (1.9f, poised with
            {
                HandL = new(-0.32f, 0.12f, 0.07f),
                FootL = new(-0.02f, 0.1f, -0.12f),
                ToeL = 36,
                Head = new(-10, -14, -7),
            }),
        ],
        Views =
        [
            new(0.6f, new(0.25f, 0.5f, 2.05f), new(-0.08f, 0.78f, 0), -6),
            new(1.1f, new(0.0f, 0.6f, 2.1f), new(-0.12f, 0.87f, 0), -4),
            new(1.9f, new(-0.16f, 0.62f, 1.95f), new(-0.12f, 0.88f, 0), -2),
        ],
        Detail = 0.625f,
        Place = static canvas =>
        {
            Far(canvas, "HarbourNight", 100, 120, 1250);
            // Distant lanterns painted flat into the backdrop, given by centre and size.
            foreach (var (x, y, size) in new[]
            {
                (170, 420, 30), (300, 330, 22), (800, 300, 26), (890, 430, 34), (700, 180, 16), (240, 170, 14),
            })
            {
                // The halo goes first, so that the bright body lies on top of it.
                Glow(canvas, x, y, size * 4, C("FFC46B"), 0.7);
                // Centred on x and y: for 170, 420 and size 30 the body is 30 by 42 with its
                // corner at 155, 399.
                canvas.Fill($"R{x - size * 0.5f} {y - size * 0.7f} {size} {size * 1.4f} {size * 0.2f}", C("FFE3A0"));
            }
        },
        Things =
        [
            new()
            {
                // Its size stays 0 until 0.85, so the light is not seen before the lantern rises;
                // it then swells to 1.1, eases to 0.95 and swells again, like a flame.
                Sprite = "Disc",
                Color = C("FFC870").Alpha(0.6),
                // Behind her, or it would fade her arm and her hair.
                Way = [(0.85f, new(-0.45f, 0.6f, -0.35f)), (1.1f, new(-0.6f, 0.85f, -0.35f))],
                Sizes = [(0, 0), (0.85f, 0), (1.1f, 1.1f), (1.4f, 0.95f), (1.9f, 1.1f)],
            },
            new()
            {
                // From the end of a stick, clear of her arm.
                Shape = static m =>
                {
                    Vector3 end = new(-0.17f, 0.06f, 0.04f);
                    // The factors -0.35 and 1.08 put both ends on one line through the origin, so
                    // that the stick passes through her grip and a little beyond the cord.
                    m.Rod(end * -0.35f, end * 1.08f, 0.01f, Palette.Cocoa, 6);
                    // The cord ends 0.08 down, just inside the lantern's upper cap, which begins
                    // 0.075 below the hanging point. Shortening either would open a gap.
                    m.Rod(end, end - new Vector3(0, 0.08f, 0), 0.005f, Palette.Cocoa, 6);
                    lampion(m.At(end.X, end.Y, end.Z));
                },
                Hand = Hand.Left,
                Sizes = [(0, 1.2f)],
                Turns = [(0, new(0, 0, 14)), (1.1f, new(0, 0, -8)), (1.4f, new(0, 0, 5)), (1.9f, default)],
            },
            new()
            {
                Shape = lampion,
                Way = [(0.6f, new(0.5f, 0.35f, -0.5f)), (1.9f, new(0.56f, 1.05f, -0.5f))],
                Turns = [(0, new(0, 30, 6)), (1.9f, new(0, 50, -6))],
            },
            new()
            {
                Shape = lampion,
                Way = [(0.6f, new(-1.0f, 0.1f, -0.6f)), (1.9f, new(-1.08f, 0.72f, -0.6f))],
                Turns = [(0, new(0, 60, -6)), (1.9f, new(0, 30, 6))],
            },
            new()
            {
                Shape = lampion,
                Way = [(0.6f, new(0.95f, 0.2f, -1.2f)), (1.9f, new(1.0f, 0.8f, -1.2f))],
                Turns = [(0, new(0, 10, 5)), (1.9f, new(0, 40, -5))],
            },
        ],
        Says = [(0.9f, "open"), (1.6f, "")],
    };

    /// <summary>Its upper end lies a little below the point from which it hangs.</summary>
    private static readonly Action<Mason> lampion = static m =>
    {
        // Radii from bottom to top, the same read either way. The number of entries sets the
        // number of rings, so an added one makes the body taller and the upper cap must move with
        // it.
        ReadOnlySpan<float> belly = [0.062f, 0.085f, 0.097f, 0.097f, 0.085f, 0.062f];
        var rings = new Ring[belly.Length];
        // Rings stand 0.034 apart, from y -0.275 to -0.105.
        for (var i = 0; i < rings.Length; i++)
            rings[i] = new(m.Place(0, -0.275f + i * 0.034f, 0), belly[i], belly[i]);
        m.Solid.Tube(rings, 16, C("FFE7A8"), static _ => default, false);
        // The caps overlap the end rings by 0.003 and 0.002 and are wider there than the ring's
        // 0.062, so they hide the ends of the tube.
        m.Rod(new(0, -0.108f, 0), new(0, -0.075f, 0), 0.068f, Palette.Coral, 16, 0.045f);
        m.Rod(new(0, -0.3f, 0), new(0, -0.273f, 0), 0.05f, Palette.Coral, 16, 0.066f);
    };
}
