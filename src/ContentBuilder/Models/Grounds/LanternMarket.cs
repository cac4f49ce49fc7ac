/*
 * Builds the night market as a scene ground: paving on the left, a canal on the right, a carpet
 * down the middle and stalls along the way. Build lays the floors and house rows first, then walks
 * the length twice, once in steps of 4.4 for stalls, poles and strings, once in steps of 2 for the
 * quay's edge and the boats. The private methods each model one thing around the origin of the
 * Mason they are given, so callers place it with At; Carpet and Line work in the ground's own
 * coordinates instead. Colours are picked by running numbers.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The lantern market by night: stalls under striped cloth, a carpet for its king, and a canal on which lanterns drift.</summary>
internal static class LanternMarket
{
    /// <summary>
    /// Quay is the x at which the paving ends and the canal begins, King the z of the round carpet,
    /// Water the height of the canal's surface. The floors, the kerb and the boats are placed by
    /// these, so moving one keeps them together.
    /// </summary>
    private const float Quay = 4.95f, King = 20.5f, Water = -0.3f;

    private static readonly SKColor wood = SKColor.Parse("8A5A4A"), carpet = SKColor.Parse("B8485A"), gold = SKColor.Parse("E3AC45"),
        violet = SKColor.Parse("6A4A86"), stone = SKColor.Parse("CFC3D2");

    private static readonly SKColor[] cloths = [Palette.Coral, Palette.Teal, violet, Palette.Sun];

    public static void Build(Ground ground)
    {
        var m = ground.Things;
        ground.Floor("Paving", -16, Stages.Start, Quay, Stages.End);
        ground.Floor("Water", Quay, -170, 150, 220, Water);
        ground.Floor("Paving", -150, -170, -16, 220, -0.06f);
        ground.Floor("Paving", -16, -170, Quay, Stages.Start, -0.06f);
        ground.Floor("Paving", -16, Stages.End, Quay, 220, -0.06f);
        Places.Row(m, -12.4f, Stages.Start, Stages.End, 2, 2);
        Places.Row(m, 38, Stages.Start, Stages.End, 3, 2);
        Places.Row(m.At(-6, 0, Stages.Start - 14, -90), 0, -16, 14, 1, 3);
        Places.Row(m.At(-6, 0, Stages.End + 14, 90), 0, -14, 16, 3, 3);
        Carpet(m);
        // A step of 4.4 leaves room for a stall about 3.3 long. Starting at -27.8 gives places 0
        // to 23, of which 2, 6, 10, 14, 18 and 22 become trees.
        foreach (var (z, i) in Stages.Every(4.4f, Stages.Start + 2.2f))
        {
            if (i % 4 == 2)
                Tree(m.At(-6.7f, 0, z), i);
            else
                Stall(m.At(-6.7f, 0, z), i);
            // The pole stands half a step behind the middle of its place, and its string runs 4.4
            // onward to where the next pole comes. Step, half step and string length must change
            // together.
            m.Rod(new(-5, 0, z + 2.2f), new(-5, 2.75f, z + 2.2f), 0.055f, wood, 7);
            m.Ball(-5, 2.72f, z + 2.2f, 0.17f, 0.19f, 0.17f, Places.Lamp, 8, 5);
            Line(m, z + 2.2f, 4.4f, i);
        }
        foreach (var (z, i) in Stages.Every(2, Stages.Start))
        {
            // The kerb reaches from -0.9 to 0.08, which hides the drop to the water and gives the
            // box lantern its height. A depth of 1.96 in steps of 2 leaves a narrow joint.
            m.Block(Quay, -0.9f, z + 1, 0.36f, 0.98f, 1.96f, stone, stone.Shade(), 0.05f);
            Box(m.At(Quay, 0.08f, z + 1, i * 37 % 20 - 10), Places.Lampions[i % 3]);
            for (var n = 0; n < 4; n++)
                Boat(m.At(5.6f + n * 1.3f + Surfaces.Chance(i, n, 1), Water + 0.02f, z + Surfaces.Chance(i, n, 2) * 1.8f), i * 3 + n);
        }
    }

    private static void Carpet(Mason m)
    {
        const float step = 2;
        for (var z = Stages.Start; z < Stages.End; z += step)
        {
            var middle = z + step / 2;
            // Each layer lies 0.004 above the one beneath, so that flat pieces don't share a plane
            // and flicker. Gold 3.5 wide under cloth 3.2 wide shows as a border of 0.15 on both
            // sides.
            m.Floor(0, 0.01f, middle, 3.5f, step, gold);
            m.Floor(0, 0.014f, middle, 3.2f, step, carpet);
            foreach (var s in new[] { -1, 1 })
            {
                m.Floor(s * 1.35f, 0.018f, middle, 0.06f, step, gold);
                m.At(s * 0.95f, 0.018f, middle, 45).Floor(0, 0, 0, 0.3f, 0.3f, violet);
            }
            m.At(0, 0.018f, middle, 45).Floor(0, 0, 0, 0.62f, 0.62f, gold);
            m.At(0, 0.022f, middle, 45).Floor(0, 0, 0, 0.44f, 0.44f, carpet);
        }
        // Where he receives.
        m.Disc(0, 0.026f, King, 3.5f, gold, 40);
        // The heights go on from the carpet's top layer at 0.022: 0.026, 0.03, then the rays at
        // 0.034, then 0.036 and 0.04.
        m.Disc(0, 0.03f, King, 3.3f, violet, 40);
        for (var i = 0; i < 12; i++)
        {
            // Twelve turns of 30 degrees close the star. Each ray is a kite from radius 3 in to
            // 1.7, whose inner tip disappears under the gold disc of radius 1.75.
            var ray = m.At(0, 0.034f, King, i * 30);
            m.Solid.Facet(gold, ray.Place(0, 0, 3), ray.Place(0.38f, 0, 1.9f), ray.Place(0, 0, 1.7f), ray.Place(-0.38f, 0, 1.9f));
        }
        m.Disc(0, 0.036f, King, 1.75f, gold, 32);
        m.Disc(0, 0.04f, King, 1.6f, carpet, 32);
    }

    /// <summary>About its middle: cheap, because there are hundreds.</summary>
    private static void Lantern(Mason m, int number)
    {
        // The remainder lets callers pass a growing number as it is; it must not be negative, or
        // the index would be too.
        var paper = Places.Lampions[number % Places.Lampions.Length];
        m.Turned([(-0.25f, 0.1f), (-0.19f, 0.13f), (-0.08f, 0.23f), (0.08f, 0.23f), (0.19f, 0.13f), (0.25f, 0.1f), (0.26f, 0.001f)], 8,
            r => r is > 0 and < 4 ? paper : wood);
    }

    /// <summary>A string from pole to pole.</summary>
    private static void Line(Mason m, float z, float length, int number)
    {
        // A parabola stands in for a hanging rope: at t = 0 and 1 the height is 2.62, at t = 0.5
        // it is 2.12. The string is drawn through sevenths points i / 6, and the lanterns use the
        // inner five of them, so they hang at its bends.
        Vector3 At(float t) => new(-5, 2.62f - 0.5f * (1 - (t * 2 - 1) * (t * 2 - 1)), z + t * length);
        m.Bent([.. Enumerable.Range(0, 7).Select(static i => i / 6f).Select(At)], 0.015f, wood, 4);
        for (var n = 1; n < 6; n++)
        {
            var at = At(n / 6f);
            Lantern(m.At(at.X, at.Y - 0.24f, at.Z, 0, 0.8f), number + n);
        }
    }

    private static void Stall(Mason m, int number)
    {
        var cloth = cloths[number % cloths.Length];
        m.Block(0.3f, 0, 0, 0.9f, 0.72f, 3, wood.Lit(0.15), wood, 0.04f);
        m.Block(0.3f, 0.72f, 0, 1.04f, 0.07f, 3.14f, gold, gold.Shade(), 0.02f);
        for (var i = 0; i < 5; i++)
        {
            // Five strips of 0.6 cover the counter's front from -1.5 to 1.5. They hang at x =
            // 0.77, just before the counter's face at 0.75.
            var (from, to) = (-1.5f + i * 0.6f, -0.9f + i * 0.6f);
            m.Solid.Facet(i % 2 == 0 ? cloth : Palette.White, m.Place(0.77f, 0.66f, to), m.Place(0.77f, 0.66f, from),
                m.Place(0.77f, 0.12f, from), m.Place(0.77f, 0.12f, to));
        }
        for (var i = 0; i < 6; i++)
            Lantern(m.At(0.3f + i % 2 * 0.24f, 1.02f + i % 2 * 0.02f, -1.2f + i * 0.48f, i * 30, 0.9f + i * 7 % 3 * 0.12f), number + i);
        // Farther back they stand on a shelf.
        m.Block(-0.55f, 1.2f, 0, 0.4f, 0.06f, 3, wood, wood.Shade(), 0.01f);
        for (var i = 0; i < 5; i++)
            Lantern(m.At(-0.55f, 1.5f, -1.2f + i * 0.6f), number + i * 3);
        foreach (var z in new[] { -1.5f, 1.5f })
            m.Rod(new(-0.75f, 0, z), new(-0.75f, 2.4f, z), 0.05f, wood, 6);
        for (var i = 0; i < 8; i++)
        {
            // Eight stripes of 0.41 reach from -1.64 to 1.64, a little past the counter top. Each
            // is a sloping piece and a short flap that starts on the edge where the slope ends.
            var (from, to) = (-1.64f + i * 0.41f, -1.23f + i * 0.41f);
            var color = i % 2 == 0 ? cloth : Palette.White;
            m.Slab(color, new(-0.95f, 2.55f, from), new(0.5f, 2.1f, from), new(0.5f, 2.1f, to), new(-0.95f, 2.55f, to));
            m.Slab(color, new(0.5f, 2.1f, from), new(0.53f, 1.9f, from), new(0.53f, 1.9f, to), new(0.5f, 2.1f, to));
        }
    }

    /// <summary>Three rings of lanterns around a pole, the widest one below.</summary>
    private static void Tree(Mason m, int number)
    {
        m.Prism(1.2f, 0.3f, 10, gold, violet, 0.05f);
        m.Rod(new(0, 0.3f, 0), new(0, 2.7f, 0), 0.08f, wood);
        for (var ring = 0; ring < 4; ring++)
        {
            // The loop makes four rings, with 9, 7, 5 and 3 lanterns at radius 1.05, 0.78, 0.51
            // and 0.24. The wooden disc begins 0.28 above their middles, just over the lanterns'
            // tops at 0.273.
            var (radius, y, count) = (1.05f - ring * 0.27f, 0.68f + ring * 0.58f, 9 - ring * 2);
            m.Rod(new(0, y + 0.28f, 0), new(0, y + 0.32f, 0), radius, wood, 12);
            for (var i = 0; i < count; i++)
            {
                // Half a place of turn is added per ring, so that lanterns don't line up from ring
                // to ring.
                var (sin, cos) = MathF.SinCos((i + ring * 0.5f) * MathF.Tau / count);
                Lantern(m.At(sin * radius, y, cos * radius, 0, 1.05f), number + ring);
            }
        }
        Lantern(m.At(0, 3, 0, 0, 1.5f), 2);
    }

    private static void Box(Mason m, SKColor paper)
    {
        // Base, paper and lid are stacked from 0 to 0.4, so the caller gives the height of the
        // surface it stands on.
        m.Block(0, 0, 0, 0.32f, 0.05f, 0.32f, wood, wood, 0);
        m.Block(0, 0.05f, 0, 0.25f, 0.3f, 0.25f, paper, paper, 0);
        m.Block(0, 0.35f, 0, 0.32f, 0.05f, 0.32f, wood, wood, 0);
    }

    /// <summary>A light on a leaf.</summary>
    private static void Boat(Mason m, int number)
    {
        m.Disc(0, 0.01f, 0, 0.34f, Palette.Rose, 8);
        // Build passes i * 3 + n, whose remainder by 3 is that of n, so the colour goes by the
        // boat's lane.
        m.Turned([(0.02f, 0.15f), (0.3f, 0.2f), (0.31f, 0.001f)], 7, _ => Places.Lampions[number % 3]);
    }
}
