/*
 * Turns a ceiling into a floor: Build sets chandeliers, rosettes and clocks upright on it and
 * hangs flights of stairs beyond the edge. Each helper draws one piece about its own origin, and
 * the mason handed to it decides place, size and whether it is upside down. Move adds only the
 * pendulums, which are models of their own and meet the still clock cases through the positions
 * from Clocks.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A hall's ceiling, on which one walks: its lamps stand upright, and its stairs and doors hang from what was the floor.</summary>
internal static class TowerStairs
{
    private static readonly SKColor beam = SKColor.Parse("C99A78"), plaster = SKColor.Parse("A9D3CF"), carpet = SKColor.Parse("E0705E");

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Coffers", beam, 0);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(9, Stages.Start + 4))
        {
            // Even numbers put a full-sized chandelier on the left, odd ones a smaller one on the
            // right; the rosette goes to the other side of the middle each time.
            Chandelier(m.At(i % 2 == 0 ? -4.5f : 5.4f, 0, z), i % 2 == 0 ? 1 : 0.55f);
            Rosette(m.At(i % 2 == 0 ? 2.2f : -1.6f, 0, z + 3));
        }
        foreach (var (z, _) in Clocks())
            Clock(m.At(-4.7f, 0, z));
        foreach (var (z, _) in Stages.Every(9, Stages.Start + 1))
            Flight(m.Hanging(-7.2f, 2.1f, z));
    }

    private static IEnumerable<(float Z, int Number)> Clocks() => Stages.Every(9, Stages.Start + 8);

    /// <summary>What hung by its chain stands on it.</summary>
    private static void Chandelier(Mason m, float size)
    {
        // Scaling the mason here covers the arms too, since they are derived from it below.
        m = m.At(0, 0, 0, 0, size);
        m.Rod(new(0, 0, 0), new(0, 0.09f, 0), 0.42f, TowerGround.Brass.Lit(0.2), 16, 0.36f);
        m.Rod(new(0, 0, 0), new(0, 1.5f, 0), 0.06f, TowerGround.Brass, 8);
        m.Ball(0, 1.05f, 0, 0.17f, 0.22f, 0.17f, TowerGround.Brass.Lit(0.2), 10, 6);
        m.Ball(0, 1.6f, 0, 0.24f, 0.2f, 0.24f, TowerGround.Brass.Lit(0.1), 12, 6);
        for (var i = 0; i < 6; i++)
        {
            // Within an arm's own frame z points outwards: it climbs to 1.72 at 0.52 and drops to
            // 1.46 at 0.82, where the candle hangs.
            var arm = m.At(0, 0, 0, i * 60);
            arm.Rod(new(0, 1.5f, 0), new(0, 1.72f, 0.52f), 0.045f, TowerGround.Brass, 6);
            arm.Rod(new(0, 1.72f, 0.52f), new(0, 1.46f, 0.82f), 0.045f, TowerGround.Brass, 6);
            // Candles that point down burn down.
            arm.Rod(new(0, 1.46f, 0.82f), new(0, 1.52f, 0.82f), 0.15f, TowerGround.Brass.Lit(0.2), 10);
            arm.Rod(new(0, 1.18f, 0.82f), new(0, 1.46f, 0.82f), 0.075f, Palette.White, 8);
            arm.Ball(0, 1.08f, 0.82f, 0.085f, 0.14f, 0.085f, Places.Lamp, 8, 6);
        }
    }

    private static void Rosette(Mason m)
    {
        m.Disc(0, 0.012f, 0, 1.1f, TowerGround.Enamel, 28);
        m.Disc(0, 0.016f, 0, 0.96f, plaster, 28);
        for (var i = 0; i < 8; i++)
        {
            // The petals reach from 0.32 to 0.8, so they clear the brass centre of 0.3 and stay
            // within the plaster of 0.96.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            m.Disc(sin * 0.56f, 0.02f, cos * 0.56f, 0.24f, TowerGround.Enamel, 12);
        }
        m.Disc(0, 0.025f, 0, 0.3f, TowerGround.Brass, 16);
    }

    /// <summary>A tall one on its head: the face is below, and its pendulum points up.</summary>
    private static void Clock(Mason m)
    {
        // From here up, each block of the case begins 0.02 below the top of the one beneath, which
        // closes the seams.
        m.Block(0, 0, 0, 0.62f, 0.12f, 1.06f, TowerGround.Wood.Lit(0.3), TowerGround.Wood, 0.03f);
        m.Block(0, 0.1f, 0, 0.5f, 0.86f, 0.9f, TowerGround.Wood.Lit(0.2), TowerGround.Wood.Lit(0.05), 0.03f);
        m.Block(0, 0.94f, 0, 0.42f, 1.3f, 0.72f, TowerGround.Wood.Lit(0.2), TowerGround.Wood.Lit(0.05), 0.02f);
        m.Block(0, 2.22f, 0, 0.56f, 0.24f, 0.94f, TowerGround.Wood.Lit(0.3), TowerGround.Wood, 0.03f);
        // The pane stands only 0.01 out of the case. The pendulum swings in front of it, and its
        // bob, when upright, tops out at 2.16, level with the pane.
        m.Block(0.2f, 1.02f, 0, 0.04f, 1.14f, 0.56f, Palette.Navy, Palette.Navy, 0);
        // The dial looks along +x: brass, enamel and hands each end a little farther out, or the
        // lower layer would cover them.
        m.Rod(new(0.24f, 0.53f, 0), new(0.28f, 0.53f, 0), 0.38f, TowerGround.Brass, 20);
        m.Rod(new(0.28f, 0.53f, 0), new(0.3f, 0.53f, 0), 0.32f, TowerGround.Enamel, 20);
        m.Rod(new(0.32f, 0.53f, 0), new(0.32f, 0.3f, 0.06f), 0.025f, Palette.Navy, 5);
        m.Rod(new(0.32f, 0.53f, 0), new(0.32f, 0.6f, -0.16f), 0.03f, Palette.Navy, 5);
    }

    /// <summary>Open stairs with a carpet and a rail.</summary>
    private static void Flight(Mason m)
    {
        for (var i = 0; i < 9; i++)
        {
            // Steps rise by 0.3 and advance by 0.42, from (0.1, -1.7) to (2.5, 1.66) in y and z.
            var (y, z) = (0.1f + i * 0.3f, i * 0.42f - 1.7f);
            m.Block(0, y, z, 1.3f, 0.26f, 0.46f, Palette.White, TowerGround.Enamel, 0.02f);
            // The carpet's top at y + 0.3 is where the next step begins, so it covers the gap of
            // 0.04 between the steps.
            m.Block(0.02f, y + 0.2f, z, 1.34f, 0.1f, 0.46f, carpet, carpet, 0);
            // One looks down on what would be the underside.
            m.Slab(Palette.White, new(0.65f, y, z + 0.23f), new(-0.65f, y, z + 0.23f), new(-0.65f, y, z - 0.23f), new(0.65f, y, z - 0.23f));
            m.Rod(new(0.6f, y + 0.26f, z), new(0.6f, y + 0.84f, z), 0.04f, TowerGround.Brass, 6);
        }
        // Both ends are worked out by hand as the first and last step's y plus 0.84, the top of
        // their posts. Changing the number, rise or run of the steps means changing them too.
        m.Rod(new(0.6f, 0.94f, -1.7f), new(0.6f, 3.34f, 1.66f), 0.07f, TowerGround.Wood, 7);
    }

    public static void Move(TowerMotion motion)
    {
        // The pendulum stands 0.26 in front of the clock's middle at -4.7. A quarter turn about y
        // makes it swing along the way, in 2 or 2.3 seconds.
        foreach (var (z, i) in Clocks())
            motion.Swing("Tower_Pendulum", new(-4.44f, 1.06f, z), new(0, 90, 0), 1, 2 + i % 2 * 0.3f, 9);
    }
}
