/*
 * Lays out the tower's scenery: the floor first, then wall blocks, clocks and bells on the
 * negative x side, and thin beams across the way. Build chooses the places and hands each ornament
 * a Mason taken from m.At, so Clock and Bell measure from their own origin. Nothing is random:
 * neighbours differ by the number that comes with each z.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Inside the tower that hangs from the sky: a floor between clocks and bells, all of which stand on their heads.</summary>
internal static class TowerGround
{
    private static readonly SKColor wall = SKColor.Parse("E9DEC9"), beam = SKColor.Parse("9C7258"), brass = SKColor.Parse("E3B04B"),
        face = SKColor.Parse("FFF8E8");

    public static void Build(Ground ground)
    {
        ground.Floor("Paving", -16, Stages.Start, 20, Stages.End);
        Stages.Beyond(ground, "Paving", "Paving");
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(3, Stages.Start))
            m.Block(-12.2f, 0, z + 1.5f, 2.4f, 4.6f + i % 2 * 0.4f, 2.96f, wall.Lit(i % 3 * 0.04), wall.Shade(), 0.05f);
        foreach (var (z, i) in Stages.Every(12, Stages.Start + 3))
        {
            // The wall's front is at x -11 and the clock's back at -11.1, so it sits in the wall
            // without a gap.
            Clock(m.At(-10.8f, 2.6f, z), i);
            Bell(m.At(-7.3f, 0, z + 6), 1 + i % 2 * 0.25f);
        }
        foreach (var (z, _) in Stages.Every(6, Stages.Start))
            m.Block(0, -0.05f, z, 9.4f, 0.062f, 0.16f, beam, beam, 0);
    }

    /// <summary>Twelve is below, and it goes backwards.</summary>
    private static void Clock(Mason m, int number)
    {
        m.Rod(new Vector3(-0.3f, 0, 0), new Vector3(0.1f, 0, 0), 1.45f, brass, 24);
        m.Rod(new Vector3(0.1f, 0, 0), new Vector3(0.14f, 0, 0), 1.28f, face, 24);
        for (var i = 0; i < 12; i++)
        {
            // Angle 0 points down: mark 0 lies at y -1.08 and is the longer one, mark 3 at z 1.08.
            // The hands below use the same rule.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            m.Ball(0.16f, -cos * 1.08f, sin * 1.08f, 0.03f, i == 0 ? 0.13f : 0.06f, 0.06f, Palette.Navy, 7, 5);
        }
        foreach (var (length, turn) in new[] { (0.62f, -number * 0.7f), (0.95f, number * 1.9f) })
            m.Rod(new Vector3(0.18f, 0, 0), new Vector3(0.18f, -MathF.Cos(turn) * length, MathF.Sin(turn) * length), 0.05f, Palette.Navy, 6);
    }

    /// <summary>Its mouth is open to the sky.</summary>
    private static void Bell(Mason m, float size)
    {
        m.Ball(0, 0.28f * size, 0, 0.42f * size, 0.28f * size, 0.42f * size, brass.Shade(), 14, 7);
        m.Rod(new Vector3(0, 0.28f * size, 0), new Vector3(0, 1.1f * size, 0), 0.42f * size, brass, 16, 0.6f * size);
        m.Rod(new Vector3(0, 1.1f * size, 0), new Vector3(0, 1.2f * size, 0), 0.72f * size, brass.Lit(0.2), 16);
        // Lies 0.01 above the rim's end, which would otherwise cover it.
        m.Disc(0, 1.21f * size, 0, 0.58f * size, beam);
    }
}
