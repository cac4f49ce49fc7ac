/*
 * Lays the harbour first, then sets a stall at every 7.5 along it, each a counter with a board
 * behind and six bottles.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The quay on which fog is sold: stalls full of bottles stand along the way.</summary>
internal static class FogGround
{
    private static readonly SKColor wood = SKColor.Parse("A9775A"), glass = SKColor.Parse("CFE4EA"), cork = SKColor.Parse("C99B6A");

    public static void Build(Ground ground)
    {
        Stages.Harbour(ground);
        foreach (var (z, i) in Stages.Every(7.5f, Stages.Start + 4))
            Stall(ground.Things.At(-5.6f, 0.02f, z, i % 2 * 8 - 4), i);
    }

    private static void Stall(Mason m, int number)
    {
        m.Block(0, 0, 0, 0.7f, 0.7f, 2.2f, wood, wood.Shade(), 0.03f);
        m.Block(-0.32f, 0.7f, 0, 0.12f, 0.9f, 2.2f, wood.Lit(0.1), wood, 0.02f);
        // Bottles stand 0.36 apart from -0.9 to 0.9, within the counter's length of 2.2. The
        // stall's number shifts the large ones: 0 and 3 in stall 0, 2 and 5 in stall 1.
        for (var i = 0; i < 6; i++)
            Bottle(m, 0.08f, 0.7f, -0.9f + i * 0.36f, (number + i) % 3 == 0 ? 1.25f : 1);
    }

    private static void Bottle(Mason m, float x, float y, float z, float size)
    {
        m.Ball(x, y + 0.17f * size, z, 0.14f * size, 0.18f * size, 0.14f * size, glass, 9, 6);
        // Neck and cork each start slightly below the top of what carries them, so that no gap
        // shows.
        m.Rod(new Vector3(x, y + 0.3f * size, z), new Vector3(x, y + 0.45f * size, z), 0.05f * size, glass.Lit(0.3), 7);
        m.Rod(new Vector3(x, y + 0.44f * size, z), new Vector3(x, y + 0.51f * size, z), 0.055f * size, cork, 7);
    }
}
