/*
 * Furnishes a hall turned upside down: Build lays the coffered floor, then sets chandeliers and
 * rosettes by turns on both sides, and flights of stairs in frames from m.Hanging. Each ornament
 * is modelled upright around its own origin, so only Build decides where it goes. Move is separate
 * from Build and gives the swinging pendulums to a TowerMotion.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A hall's ceiling, on which one walks: its lamps stand upright, and its stairs and doors hang from what was the floor.</summary>
internal static class TowerStairs
{
    private static readonly SKColor beam = SKColor.Parse("C99A78"), plaster = SKColor.Parse("A9D3CF"), carpet = SKColor.Parse("E0705E");

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Coffers", beam);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(9, Stages.Start + 4))
        {
            Chandelier(m.At(i % 2 == 0 ? -4.5f : 5.4f, 0, z), i % 2 == 0 ? 1 : 0.55f);
            Rosette(m.At(i % 2 == 0 ? 2.2f : -1.6f, 0, z + 3));
        }
        foreach (var (z, _) in Stages.Every(18, Stages.Start + 9))
            Flight(m.Hanging(-7.6f, 2.2f, z));
    }

    /// <summary>What hung by its chain stands on it.</summary>
    private static void Chandelier(Mason m, float size)
    {
        // From here on all measures are those of a chandelier of size 1; the arms take their
        // frames from this one and shrink with it.
        m = m.At(0, 0, 0, 0, size);
        m.Rod(new(0, 0, 0), new(0, 0.09f, 0), 0.42f, TowerGround.Brass.Lit(0.2), 16, 0.36f);
        m.Rod(new(0, 0, 0), new(0, 1.5f, 0), 0.06f, TowerGround.Brass, 8);
        m.Ball(0, 1.05f, 0, 0.17f, 0.22f, 0.17f, TowerGround.Brass.Lit(0.2), 10, 6);
        m.Ball(0, 1.6f, 0, 0.24f, 0.2f, 0.24f, TowerGround.Brass.Lit(0.1), 12, 6);
        for (var i = 0; i < 6; i++)
        {
            var arm = m.At(0, 0, 0, i * 60);
            arm.Rod(new(0, 1.5f, 0), new(0, 1.72f, 0.52f), 0.045f, TowerGround.Brass, 6);
            arm.Rod(new(0, 1.72f, 0.52f), new(0, 1.46f, 0.82f), 0.045f, TowerGround.Brass, 6);
            // Candles that point down burn down.
            arm.Rod(new(0, 1.46f, 0.82f), new(0, 1.52f, 0.82f), 0.15f, TowerGround.Brass.Lit(0.2), 10);
            // The candle hangs from its holder at 1.46 down to 1.18; the flame's top at 1.22
            // reaches a little into it.
            arm.Rod(new(0, 1.18f, 0.82f), new(0, 1.46f, 0.82f), 0.075f, Palette.White, 8);
            arm.Ball(0, 1.08f, 0.82f, 0.085f, 0.14f, 0.085f, Places.Lamp, 8, 6);
        }
    }

    private static void Rosette(Mason m)
    {
        // Each layer lies a few thousandths above the one before, so that flat discs never share a
        // plane and flicker.
        m.Disc(0, 0.012f, 0, 1.1f, TowerGround.Enamel, 28);
        m.Disc(0, 0.016f, 0, 0.96f, plaster, 28);
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            m.Disc(sin * 0.56f, 0.02f, cos * 0.56f, 0.24f, TowerGround.Enamel, 12);
        }
        m.Disc(0, 0.025f, 0, 0.3f, TowerGround.Brass, 16);
    }

    /// <summary>Stairs with a carpet and a rail, up to a door.</summary>
    private static void Flight(Mason m)
    {
        // Every step is a block from the ground up, 0.3 higher and 0.42 further on than the last:
        // the ninth is 2.7 high at z 0.36.
        for (var i = 0; i < 9; i++)
        {
            m.Block(0, 0, i * 0.42f - 3, 1.3f, 0.3f + i * 0.3f, 0.42f, TowerGround.Enamel, TowerGround.Enamel.Shade().Lit(0.3), 0.02f);
            m.Block(0, 0.3f + i * 0.3f, i * 0.42f - 3, 0.8f, 0.03f, 0.4f, carpet, carpet, 0);
            m.Rod(new(0.58f, 0.3f + i * 0.3f, i * 0.42f - 3), new(0.58f, 0.9f + i * 0.3f, i * 0.42f - 3), 0.035f, TowerGround.Brass, 6);
        }
        // Runs through the tops of the first and last posts, (0.9, -3) and (3.3, 0.36) in y and z.
        // Its ends are written out, so they must follow any change to the steps.
        m.Rod(new(0.58f, 0.9f, -3), new(0.58f, 3.3f, 0.36f), 0.055f, TowerGround.Wood, 7);
    }

    public static void Move(TowerMotion motion)
    {
        // The same spacing as the flights, but begun 7 further on, so that a pendulum does not
        // hang in the stairs' place.
        foreach (var (z, i) in Stages.Every(18, Stages.Start + 16))
            motion.Swing("Tower_Pendulum", new(-6.6f, -2.6f, z), new(0, 90, 0), 1, 3 + i % 2 * 0.4f, 14);
    }
}
