/*
 * Furnishes the rope shaft: Build lays the floor, runs a rope railing along its edge and repeats a
 * group of hatch, coils and woven mat down the way. Move hangs the travelling loads beyond the
 * edge, each with a rope at the same place. The pieces are drawn about their own origin and placed
 * by the mason passed to them, so the two passes have only constants in common.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The shaft through which the bell's ropes run; weights as high as a man go up and down on them.</summary>
internal static class TowerRopes
{
    private static readonly SKColor mat = SKColor.Parse("B9605A");

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Planks", TowerGround.Wood, 2);
        var m = ground.Things;
        foreach (var (z, _) in Stages.Every(2, Stages.Start))
        {
            m.Rod(new(TowerGround.Edge + 0.2f, 0.1f, z), new(TowerGround.Edge + 0.2f, 0.74f, z), 0.09f, TowerGround.Wood.Lit(0.2), 8);
            m.Ball(TowerGround.Edge + 0.2f, 0.78f, z, 0.13f, 0.1f, 0.13f, TowerGround.Brass, 8, 5);
            // The railing sags from 0.66 at this post to 0.48 halfway and rises again to the next.
            // Its ends are written as z + 1 and z + 2, so they fit only while the posts are 2
            // apart.
            m.Rod(new(TowerGround.Edge + 0.2f, 0.66f, z), new(TowerGround.Edge + 0.2f, 0.48f, z + 1), 0.05f, TowerGround.Rope.Lit(0.2), 6);
            m.Rod(new(TowerGround.Edge + 0.2f, 0.48f, z + 1), new(TowerGround.Edge + 0.2f, 0.66f, z + 2), 0.05f, TowerGround.Rope.Lit(0.2), 6);
        }
        foreach (var (z, i) in Stages.Every(10.5f, Stages.Start + 3))
        {
            // Hatches through which ropes come, and what lies beside them.
            Hatch(m.At(-3.9f, 0, z), i);
            Coil(m.At(5.7f, 0, z + 2.5f), i);
            Coil(m.At(-4.3f, 0, z + 5.4f, 0, 0.8f), i + 1);
            // Alternating discs shrink as they rise by 0.004, which leaves rings of colour; the
            // note at 0.026 has to stay above the last of them.
            m.Disc(0.4f, 0.01f, z + 5, 2.5f, mat, 32);
            m.Disc(0.4f, 0.014f, z + 5, 2.2f, TowerGround.Rope.Lit(0.15), 32);
            m.Disc(0.4f, 0.018f, z + 5, 1.7f, mat, 28);
            m.Disc(0.4f, 0.022f, z + 5, 1.5f, TowerGround.Rope.Lit(0.3), 28);
            Note(m.At(0.4f, 0.026f, z + 5, 90), i);
        }
    }

    private static void Hatch(Mason m, int number)
    {
        m.Block(0, 0, 0, 1.5f, 0.1f, 1.5f, TowerGround.Wood, TowerGround.Wood.Shade(), 0.03f);
        // A dark sheet 0.005 above the lid's top passes for the opening, and the rope starts below
        // the floor so that its foot is hidden.
        m.Floor(0, 0.105f, 0, 1.14f, 1.14f, Palette.Ink.Lit(0.12));
        TowerPieces.Rope(m.At(0, -0.2f, 0, 0, 1.2f), 5);
        m.At(0, 1.25f, 0).Rod(new(0, 0, 0), new(0, 0.75f, 0), 0.2f, number % 3 == 0 ? Palette.Coral : number % 3 == 1 ? Palette.Teal : Palette.Sun, 10);
    }

    private static void Coil(Mason m, int number)
    {
        for (var row = 0; row < 3; row++)
            for (var i = 0; i < 14; i++)
            {
                // A ring is 14 straight pieces, each ending where the next begins. Rows narrow
                // from 0.56 to 0.44, and an odd number swaps the two shades.
                var (from, to) = (i * MathF.Tau / 14, (i + 1) * MathF.Tau / 14);
                var radius = 0.56f - row * 0.06f;
                m.Rod(new(MathF.Sin(from) * radius, 0.1f + row * 0.16f, MathF.Cos(from) * radius),
                    new(MathF.Sin(to) * radius, 0.1f + row * 0.16f, MathF.Cos(to) * radius), 0.1f, (i + number) % 2 == 0 ? TowerGround.Rope : TowerGround.Rope.Lit(0.25), 6);
            }
    }

    /// <summary>Woven into the mats, since three ropes are a chord.</summary>
    private static void Note(Mason m, int number)
    {
        foreach (var s in number % 2 == 0 ? new[] { -0.4f, 0.4f } : [0f])
        {
            m.Disc(s - 0.14f, 0, 0.5f, 0.26f, Palette.Navy, 16);
            m.Floor(s + 0.06f, 0.001f, -0.1f, 0.1f, 1.2f, Palette.Navy);
        }
        // Even numbers join two notes with a bar: the stems are at -0.34 and 0.46, so a bar 0.9
        // wide around 0.06 ends flush with their outer sides. Odd ones get a single note with a
        // slanted flag.
        if (number % 2 == 0)
            m.Floor(0.06f, 0.002f, -0.66f, 0.9f, 0.2f, Palette.Navy);
        else
            m.At(0.2f, 0.002f, -0.5f, -30).Floor(0, 0, 0, 0.42f, 0.16f, Palette.Navy);
    }

    public static void Move(TowerMotion motion)
    {
        foreach (var (z, i) in Stages.Every(3.5f, Stages.Start + 1))
        {
            // Numbers run through three lanes: remainders 0, 1 and 2 by three give -6.5, -7.9 and
            // -7.2, so the bells keep to the middle one.
            var x = -6.5f - i * 2 % 3 * 0.7f;
            if (i % 3 == 2)
                motion.Lift("Tower_Bell", new(x, -1.7f, z), 1, 5 + i % 4, 1.4f);
            else
                motion.Lift("Tower_Weight", new(x, -1.6f, z), 1, 6 + i % 5, 1.9f);
            // The rope does not travel with its load; it only sways by 1.2 degrees about its foot.
            motion.Swing("Tower_Rope", new(x, -1.6f, z), default, 1, 4 + i % 3, 1.2f);
        }
    }
}
