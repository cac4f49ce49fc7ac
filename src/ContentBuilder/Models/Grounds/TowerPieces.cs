/*
 * Builds the shapes that the tower's floors share. Models pairs a name with the action that draws
 * it, and TowerMotion refers to moving pieces by such names. Gear, Weight, Bell and Rope draw into
 * whatever mason they are given, so the same code serves a model of its own, a piece of cover or a
 * still copy within a floor. Moving pieces spin or swing about their own origin, so where a shape
 * sits relative to zero decides how it moves.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What the tower is made of: wheels, weights, bells and hands. Those that turn do so around their z.</summary>
internal static class TowerPieces
{
    /// <summary>
    /// Also sets the pace: TowerMotion.Turn multiplies its seconds per tooth by this, so another
    /// count changes the time of a full round for gears and hands alike.
    /// </summary>
    public const int Teeth = 16;

    private static readonly SKColor copper = SKColor.Parse("D08A5C");

    /// <summary>
    /// The names are repeated as plain strings in the Move methods of the floors, so a rename has
    /// to be carried over there.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Models =
    [
        ("Tower_Gear", static m => Gear(m, TowerGround.Brass)),
        ("Tower_Gear_Copper", static m => Gear(m, copper)),
        ("Tower_Gear_Teal", static m => Gear(m, SKColor.Parse("5FA3B0"))),
        ("Tower_Hand", static m =>
        {
            // The hand lies along y with its pivot at zero, leaving a tail of 0.9 behind it. The
            // head starts at 3.5, within the shaft that ends at 3.6, so no gap shows.
            m.Rod(new(0, -0.9f, 0), new(0, 3.6f, 0), 0.13f, Palette.Navy, 4, 0.1f);
            m.Rod(new(0, 3.5f, 0), new(0, 4.5f, 0), 0.42f, Palette.Navy, 4, 0.02f);
            m.Rod(new(0, 0, -0.06f), new(0, 0, 0.06f), 0.34f, TowerGround.Brass.Lit(0.2), 18);
        }),
        ("Tower_Pendulum", static m =>
        {
            // It hangs upwards, like everything here.
            m.Rod(Vector3.Zero, new(0, 0.8f, 0), 0.03f, TowerGround.Brass, 6);
            // The bob's brighter core is 0.01 thicker on both sides, or it would be buried in the
            // larger disc.
            m.Rod(new(0, 0.9f, -0.04f), new(0, 0.9f, 0.04f), 0.2f, TowerGround.Brass, 16);
            m.Rod(new(0, 0.9f, -0.05f), new(0, 0.9f, 0.05f), 0.12f, TowerGround.Brass.Lit(0.4), 16);
        }),
        ("Tower_Rope", static m => Rope(m, 6)),
        ("Tower_Weight", static m => Weight(m)),
        ("Tower_Bell", static m => Bell(m, 1)),
        ("Cover_Gear", static m =>
        {
            // Half of it stands out of its stand.
            m.Block(0, 0, 0, 1.5f, 0.16f, 0.5f, TowerGround.Wood.Lit(0.15), TowerGround.Wood, 0.03f);
            // The centres are about 0.77 apart and the radii add up to 0.84, so the teeth reach
            // into each other by about 0.07.
            Gear(m.At(-0.3f, 0.52f, 0, 0, 0.5f), TowerGround.Brass);
            Gear(m.At(0.46f, 0.4f, 0.02f, 0, 0.34f), copper);
        }),
        ("Cover_Weight", static m =>
        {
            foreach (var (x, size) in new[] { (-0.44f, 0.62f), (0.4f, 0.54f) })
                Weight(m.At(x, 0, 0, 0, size));
        }),
        ("Cover_Bell", static m =>
        {
            m.Block(0, 0, 0, 1.5f, 0.14f, 0.56f, TowerGround.Wood.Lit(0.15), TowerGround.Wood, 0.03f);
            foreach (var s in new[] { -1, 1 })
                m.Block(s * 0.66f, 0.1f, 0, 0.15f, 0.88f, 0.3f, TowerGround.Wood.Lit(0.15), TowerGround.Wood, 0.03f);
            // At this size the widest part has a radius of about 0.55, which just fits between the
            // posts, whose inner sides are at 0.585.
            Bell(m.At(0, 0.12f, 0), 0.62f);
        }),
    ];

    /// <summary>One metre to the tips of its teeth.</summary>
    public static void Gear(Mason m, SKColor color)
    {
        // Teeth start at 0.8, inside the rim's 0.86, and end at 1. The float 360 matters: 16 teeth
        // are 22.5 degrees apart, and whole numbers would drop the half.
        for (var i = 0; i < Teeth; i++)
            m.Rolled(i * 360f / Teeth).Block(0, 0.8f, 0, 0.18f, 0.2f, 0.2f, color.Lit(0.1), color, 0.02f);
        m.Rod(new(0, 0, -0.12f), new(0, 0, 0.12f), 0.86f, color, 24);
        m.Rod(new(0, 0, -0.125f), new(0, 0, 0.125f), 0.64f, color.Times(0.55, 0.5, 0.62), 20);
        // Three bars run right through the middle, which gives six spokes. They are 0.27 deep, so
        // they stand out of the dark disc, which is 0.25 thick.
        for (var i = 0; i < 3; i++)
            m.Rolled(i * 60).Block(0, -0.66f, 0, 0.15f, 1.32f, 0.27f, color.Lit(0.12), color, 0);
        m.Rod(new(0, 0, -0.17f), new(0, 0, 0.17f), 0.22f, color.Lit(0.3), 12);
    }

    /// <summary>An iron weight with its ring.</summary>
    public static void Weight(Mason m)
    {
        m.Rod(Vector3.Zero, new(0, 0.16f, 0), 0.62f, TowerGround.Iron, 14, 0.68f);
        m.Rod(new(0, 0.16f, 0), new(0, 0.98f, 0), 0.68f, TowerGround.Iron.Lit(0.12), 14, 0.52f);
        // The body narrows to about 0.625 and 0.58 at the ends of this band, so its radii stay
        // roughly 0.03 outside it.
        m.Rod(new(0, 0.44f, 0), new(0, 0.66f, 0), 0.66f, Palette.Coral, 14, 0.61f);
        m.Rod(new(0, 0.98f, 0), new(0, 1.08f, 0), 0.52f, TowerGround.Iron.Lit(0.3), 14, 0.4f);
        m.Rod(new(0, 1.06f, 0), new(0, 1.3f, 0), 0.12f, TowerGround.Brass, 8);
    }

    /// <summary>Its mouth is open to the sky.</summary>
    public static void Bell(Mason m, float size)
    {
        m = m.At(0, 0, 0, 0, size);
        m.Ball(0, 0.3f, 0, 0.46f, 0.3f, 0.46f, TowerGround.Brass.Shade(), 16, 7);
        (float Y, float Radius)[] shape = [(0.3f, 0.46f), (0.8f, 0.54f), (1.1f, 0.66f), (1.28f, 0.86f), (1.38f, 0.88f)];
        // Five points of the profile make four rods, each starting with the radius at which the
        // one before ended, so the outline has no steps.
        for (var i = 1; i < shape.Length; i++)
            m.Rod(new(0, shape[i - 1].Y, 0), new(0, shape[i].Y, 0), shape[i - 1].Radius, i == 2 ? Palette.Coral : TowerGround.Brass.Lit(i * 0.06), 18,
                shape[i].Radius);
        // The mouth is no hollow but a dark disc just above the rim's end at 1.38; the clapper's
        // rod comes through it.
        m.Disc(0, 1.385f, 0, 0.74f, TowerGround.Wood.Shade());
        m.Rod(new(0, 1.2f, 0), new(0, 1.62f, 0), 0.07f, TowerGround.Iron, 8);
        m.Ball(0, 1.66f, 0, 0.16f, 0.16f, 0.16f, TowerGround.Iron, 9, 6);
    }

    /// <summary>Two strands around each other, from its foot upwards.</summary>
    public static void Rope(Mason m, float length)
    {
        const float Step = 0.17f;
        for (var strand = 0; strand < 2; strand++)
        {
            var color = strand == 0 ? TowerGround.Rope : TowerGround.Rope.Times(0.8, 0.7, 0.66);
            // The last piece may run past the length: 6 / 0.17 is about 35.3, so 36 pieces reach
            // 6.12. A length of zero draws nothing.
            for (var i = 0; i < length / Step; i++)
                m.Rod(At(i), At(i + 1), 0.085f, color, 6);

            Vector3 At(int i)
            {
                // Each step turns by about 60 degrees, and the second strand is half a circle
                // ahead, so the two stay opposite each other.
                var (sin, cos) = MathF.SinCos(i * 1.05f + strand * MathF.PI);
                return new(sin * 0.07f, i * Step, cos * 0.07f);
            }
        }
    }
}
