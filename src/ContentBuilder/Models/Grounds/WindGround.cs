/*
 * Plants a row of pinwheels on beds of soil along the left of a park, and offers a row of seed
 * sacks as cover. Build and Cover both draw their flowers through Pinwheel, whose number picks the
 * colour and the angle of the sails.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The hill where wind is sown: pinwheels grow in rows beside the way.</summary>
internal static class WindGround
{
    public static readonly SKColor Soil = SKColor.Parse("B98F6C");
    private static readonly SKColor stem = SKColor.Parse("F4EFE2"), sack = SKColor.Parse("D8B98C");
    /// <summary>
    /// Cover reads the first four entries directly, so the list must not get shorter; Pinwheel
    /// wraps round and takes a list of other lengths.
    /// </summary>
    private static readonly SKColor[] sails = [Palette.Coral, Palette.Sun, Palette.Teal, Palette.Rose];

    public static void Build(Ground ground)
    {
        Stages.Park(ground);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(1.7f, Stages.Start))
        {
            m.Block(-5.9f, 0, z, 0.5f, 0.12f, 1.1f, Soil.Lit(0.1), Soil, 0.04f);
            // Heights repeat after three: 0.7, 0.86 and 1.02.
            Pinwheel(m.At(-5.9f, 0.1f, z, 62), 0.7f + i % 3 * 0.16f, i);
        }
    }

    /// <summary>Sacks of seed to hide behind, two of which have sprouted.</summary>
    public static void Cover(Mason m)
    {
        for (var i = 0; i < 4; i++)
        {
            var (x, color) = (-0.6f + i * 0.4f, i % 2 == 0 ? sack : sack.Lit(0.3));
            // Sacks alternate 0.04 before and behind the line, so that the row looks less stiff.
            m.Ball(x, 0.31f, i % 2 * 0.08f - 0.04f, 0.25f, 0.33f, 0.2f, color, 10, 7);
            m.Rod(new(x, 0.58f, 0), new(x, 0.66f, 0), 0.07f, sails[i], 8);
            m.Rod(new(x, 0.66f, 0), new(x, 0.76f, 0), 0.05f, color, 8, 0.11f);
        }
        Pinwheel(m.At(-0.4f, 0.3f, 0.1f, 180), 0.85f, 0);
        Pinwheel(m.At(0.42f, 0.3f, 0.1f, 180), 0.7f, 1);
    }

    public static void Pinwheel(Mason m, float height, int number)
    {
        m.Rod(Vector3.Zero, new Vector3(0, height, 0), 0.022f, stem, 6);
        var color = sails[number % sails.Length];
        for (var i = 0; i < 4; i++)
        {
            // Sails are 90 degrees apart, and each number turns the wheel 17 degrees further, so
            // neighbours do not look alike.
            var (sin, cos) = MathF.SinCos((number * 17 + i * 90) * MathF.PI / 180);
            // Turns a point of the sail about the hub at the stem's top; z of 0.04 keeps it in
            // front of the stem, whose radius is 0.022.
            Vector3 P(float along, float aside) => new(along * cos - aside * sin, height + along * sin + aside * cos, 0.04f);
            m.Slab(i % 2 == 0 ? color : color.Lit(0.35), P(0, 0), P(0.3f, 0), P(0.26f, 0.17f), P(0.08f, 0.12f));
        }
        m.Ball(0, height, 0.05f, 0.04f, 0.04f, 0.04f, Palette.White, 7, 5);
    }
}
