/*
 * Lays the street through Stages.Street, then sets weeds and bubbles along it at the places that
 * Stages.Every gives. Build hands Weed a Mason already moved to its spot, so the stalks grow about
 * their own zero. Sides, turns and sizes follow from the running number.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The town under the sea: its own street, with weeds where hedges would be, and air that rises from the gutters.</summary>
internal static class BelowGround
{
    private static readonly SKColor weed = SKColor.Parse("4FA08A"), air = SKColor.Parse("D8F4F4");

    public static void Build(Ground ground)
    {
        Stages.Street(ground);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(3.7f, Stages.Start))
        {
            Weed(m.At(i % 2 == 0 ? -4.9f : 5.2f, 0.1f, z, i * 70), i);
            for (var n = 0; n < 4; n++)
                m.Ball(-5.4f + n % 2 * 0.16f, 0.5f + n * 0.62f + i % 3 * 0.2f, z + 1.4f, 0.05f + n * 0.018f, 0.05f + n * 0.018f,
                    0.05f + n * 0.018f, air, 7, 5);
        }
    }

    private static void Weed(Mason m, int number)
    {
        for (var i = 0; i < 3 + number % 2; i++)
        {
            var from = new Vector3(i * 0.16f - 0.2f, 0, i % 2 * 0.14f);
            for (var part = 0; part < 4; part++)
            {
                // Each rod starts where the last one ended and leans the other way, so a stalk
                // zigzags up to 1.12.
                var to = from + new Vector3(part % 2 == 0 ? 0.1f : -0.1f, 0.28f, 0.03f);
                m.Rod(from, to, 0.05f - part * 0.01f, weed.Lit(part * 0.06), 6);
                from = to;
            }
        }
    }
}
