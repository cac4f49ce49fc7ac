/*
 * Lays out the belfry floor in two passes that share no fields that change: Build puts the still
 * pieces into the ground's mason, and Move adds the swinging bells to the motion text. Both walk
 * the way with Stages.Every and use its number to vary neighbours.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The top, which is the lowest floor: one stands within the roof, and bells swing with their mouths to the sky.</summary>
internal static class TowerBelfry
{
    private static readonly SKColor rib = SKColor.Parse("B8574F");

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Tiles", rib, 4);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(8, Stages.Start + 2))
        {
            m.Block(7, -0.05f, z, 25, 0.11f, 0.3f, TowerGround.Wood.Lit(0.15), TowerGround.Wood, 0.02f);
            Arch(m.At(-5.2f, 0, z));
            if (i % 2 == 0)
                TowerPieces.Bell(m.At(6.2f, 0, z + 3.6f), 0.55f);
        }
        // Where its striker stands: a bell, as seen from below.
        foreach (var (z, _) in Stages.Every(16, Stages.Start + 14))
        {
            (float Radius, SKColor Color)[] rings = [(3.4f, TowerGround.Brass.Shade()), (3.2f, TowerGround.Brass.Lit(0.2)), (2.7f, rib), (2.55f, TowerGround.Enamel),
                (1.1f, TowerGround.Brass), (0.9f, TowerGround.Brass.Lit(0.3))];
            // Each ring lies 0.004 above the larger one before it, from 0.008 up to 0.028, so that
            // the smaller discs show on top instead of sharing a plane.
            foreach (var (i, (radius, color)) in rings.Index())
                m.Disc(0.3f, 0.008f + i * 0.004f, z, radius, color, 40);
            // Marks stand 30 degrees apart, navy at each quarter; at 0.026 they clear the enamel
            // ring, which lies at 0.02.
            for (var i = 0; i < 12; i++)
                m.At(0.3f, 0.026f, z, i * 30).Floor(0, 0, 1.85f, 0.2f, 0.9f, i % 3 == 0 ? Palette.Navy : rib.Lit(0.2));
        }
    }

    private static void Arch(Mason m)
    {
        m.Block(0, 0, 0, 0.6f, 1.2f, 0.6f, TowerGround.Enamel, TowerGround.Enamel.Shade().Lit(0.35), 0.05f);
        m.Block(0, 1.18f, 0, 0.76f, 0.16f, 0.76f, rib.Lit(0.15), rib, 0.04f);
        m.Ball(0, 1.5f, 0, 0.2f, 0.2f, 0.2f, TowerGround.Brass, 10, 6);
    }

    public static void Move(TowerMotion motion)
    {
        // Periods alternate between 3.6 and 4.2 seconds, so neighbouring bells drift out of step.
        foreach (var (z, i) in Stages.Every(8, Stages.Start + 6))
            motion.Swing("Tower_Bell", new(-7.4f, -2.4f, z), new(0, 90, 0), 2.1f, 3.6f + i % 2 * 0.6f, 13);
    }
}
