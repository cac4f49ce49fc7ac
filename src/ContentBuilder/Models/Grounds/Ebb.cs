/*
 * Builds a beach from one mud floor and things of plain colours. Build lays the floor, lets Stages
 * add what lies beyond, and then goes along z several times with a different step for each kind of
 * thing, so that they don't fall into one rhythm. The helpers get a place in metres or a Mason
 * already moved there, and what varies comes from the running number.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The old pier's ground while the sea is away: one walks on wet sand, between boats that lie on their sides. The pier stands on its
/// posts to the left, the town's wall behind it.
/// </summary>
internal static class Ebb
{
    private static SKColor C(string text) => SKColor.Parse(text);

    private static readonly SKColor wet = C("8C7B78"), plank = C("B98A63"), post = C("7A5F56"), weed = C("5E9C78"), stone = C("B9B4BC"),
        puddle = C("8FB9C6");

    public static void Build(Ground ground)
    {
        var m = ground.Things;
        ground.Floor("Mud", -16, Stages.Start, 20, Stages.End);
        Stages.Beyond(ground, "Quay", "Mud");
        Stages.Bay(m);
        Pier(m);
        // The wall up to the town, green as high as the flood comes.
        foreach (var (z, i) in Stages.Every(3, Stages.Start))
        {
            // Blocks of 2.97 in steps of 3 leave a narrow joint between them. Their top at 2.1 is
            // also the height of the Row below, so the two must change together.
            m.Block(-13.4f, 0, z + 1.5f, 4.6f, 2.1f, 2.97f, C("E6DCCB"), stone, 0.06f);
            m.Block(-11.08f, 0, z + 1.5f, 0.1f, 0.5f + i % 3 * 0.12f, 2.9f, weed.Lit(0.1), weed);
        }
        Places.Row(m.At(0, 2.1f, 0), -17, Stages.Start, Stages.End, 2, 2);
        foreach (var (z, i) in Stages.Every(10.5f, Stages.Start + 3))
            Places.Prop(Lying(m, -6.1f + i % 2 * 0.3f, z, i % 2 == 0 ? 24 : -155, 0.34f), "Prop_Boat");
        foreach (var (z, i) in Stages.Every(4.7f, Stages.Start))
            Puddle(m, -2.8f + i * 5 % 7 * 0.95f, z, 0.5f + i % 3 * 0.22f);
        foreach (var (z, i) in Stages.Every(2.9f, Stages.Start))
            Finds(m.At(i % 2 == 0 ? -4.9f + i % 5 * 0.2f : 5 + i * 7 % 6 * 0.5f, 0, z, i * 70), i);
        // To the right lies what keeps ships in their places.
        foreach (var (z, i) in Stages.Every(9.4f, Stages.Start + 4))
        {
            m.Ball(6.6f, 0.2f, z, 0.34f, 0.3f, 0.34f, i % 2 == 0 ? Palette.Coral : Palette.Sun, 12, 8);
            for (var n = 0; n < 9; n++)
                m.Ball(6.2f - n * 0.17f, 0.04f, z + MathF.Sin(n * 0.8f) * 0.2f, 0.08f, 0.04f, 0.06f, C("6C7689"), 6, 4);
        }
    }

    private static void Pier(Mason m)
    {
        foreach (var (z, i) in Stages.Every(2.6f, Stages.Start))
        {
            foreach (var x in new[] { -8.1f, -9.9f })
            {
                m.Rod(new(x, 0, z), new(x, 1.5f, z), 0.13f, post, 9);
                m.Rod(new(x, 0, z), new(x, 0.55f, z), 0.155f, weed, 9, 0.14f);
            }
            m.Rod(new(-8.1f, 0.35f, z), new(-8.1f, 1.15f, z + 2.6f), 0.05f, post, 6);
            // Five planks of 0.52 fill the 2.6 to the next posts. i * 5 + n counts planks along
            // the whole pier, and one in eleven is left out: numbers 3, 14, 25 and so on.
            for (var n = 0; n < 5; n++)
                // Here and there one has gone with the sea.
                if ((i * 5 + n) % 11 != 3)
                    m.Block(-9, 1.2f, z + n * 0.52f, 2.3f, 0.09f, 0.47f, plank.Lit((i + n) % 3 * 0.08), wet, 0.02f);
        }
        foreach (var (z, _) in Stages.Every(15.6f, Stages.Start + 5.2f))
            Places.Prop(m.At(-8.3f, 1.28f, z, 0, 0.9f), "Prop_Lamp");
    }

    /// <summary>
    /// The roll, in radians, comes first and the turn, in degrees, after it; the other way round
    /// the boat would lean along the world's axis and not its own. Only m's Solid is used, not its
    /// place.
    /// </summary>
    private static Mason Lying(Mason m, float x, float z, float turn, float roll) =>
        new(m.Solid, Matrix4x4.CreateRotationZ(roll) * Matrix4x4.CreateRotationY(turn * MathF.PI / 180)
            * Matrix4x4.CreateTranslation(x, 0.12f, z));

    private static void Puddle(Mason m, float x, float z, float radius)
    {
        // Three patches overlap into one puddle. Heights keep the layers apart: wet rims end at
        // 0.010, water lies between 0.014 and 0.016, and the shine starts at 0.020, so no patch's
        // rim cuts across another's water.
        foreach (var (aside, along, size) in new[] { (0f, 0f, 1f), (0.8f, 0.45f, 0.65f), (-0.7f, 0.3f, 0.5f) })
        {
            m.Disc(x + aside * radius, 0.008f + size * 0.002f, z + along * radius, size * radius + 0.06f, wet.Lit(0.22));
            m.Disc(x + aside * radius, 0.012f + size * 0.004f, z + along * radius, size * radius, puddle);
            m.Disc(x + (aside - size * 0.3f) * radius, 0.018f + size * 0.004f, z + (along + size * 0.25f) * radius, size * radius * 0.35f,
                puddle.Lit(0.4));
        }
    }

    /// <summary>Weeds, stones, a starfish, a shell.</summary>
    private static void Finds(Mason m, int number)
    {
        for (var i = 0; i < 5; i++)
            m.Ball(i * 0.17f - 0.3f, 0.03f, i % 2 * 0.16f, 0.19f, 0.06f + i % 3 * 0.02f, 0.11f, i % 2 == 0 ? weed : weed.Lit(0.15), 7, 4);
        // Number 6 gets both a stone and a starfish, number 5 only the weeds.
        if (number % 2 == 0)
            m.Ball(0.6f, 0.06f, 0.2f, 0.24f, 0.17f, 0.2f, stone, 7, 5);
        if (number % 3 == 0)
            for (var i = 0; i < 5; i++)
                m.At(-0.5f, 0, -0.4f, i * 72).Ball(0, 0.03f, 0.09f, 0.05f, 0.035f, 0.11f, Palette.Coral, 6, 4);
        if (number % 3 == 1)
            m.Ball(-0.5f, 0.04f, -0.35f, 0.1f, 0.06f, 0.08f, Palette.White, 8, 4);
    }
}
