using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The quay on which fog is sold: stalls full of bottles stand along the way, and lanterns before them. What has been spilt lies to the left,
/// where no fight is, so that fighters stay clear while the farther stalls are only guessed.
/// </summary>
internal static class FogGround
{
    /// <summary>Metres from one stall to the next, and how high a lantern hangs.</summary>
    private const float Step = 7.5f, Lantern = 1.72f;

    private const string Banks = "Effect/Ground/Banks_Data", Wisps = "Effect/Ground/Wisps_Data", Halo = "Effect/Sprite/Disc";

    public static readonly string[] Needs = [Banks, Wisps, Halo];

    private static readonly SKColor wood = SKColor.Parse("A9775A"), glass = SKColor.Parse("CFE4EA"), cork = SKColor.Parse("C99B6A");

    private static readonly SKColor[] cloths = [Palette.Coral, Palette.Teal, Palette.Sun, Palette.Plum];

    private static IEnumerable<(float Z, int Number)> Posts => Stages.Every(Step, Stages.Start + 4 + Step / 2);

    public static void Build(Ground ground)
    {
        var m = ground.Things;
        Stages.Quay(ground);
        Places.Row(m, -12.4f, Stages.Start, Stages.End, 2, 2);
        foreach (var (z, i) in Stages.Every(Step, Stages.Start + 4))
        {
            Stall(m.At(-6.1f, 0.02f, z, i % 2 * 8 - 4), i);
            Stall(m.At(-9.2f, 0.02f, z + 3.4f, i % 3 * 6 - 6), i + 2);
        }
        foreach (var (z, _) in Posts)
        {
            m.Rod(new(-4.9f, 0, z), new(-4.9f, 2.1f, z), 0.05f, Palette.Navy, 7);
            m.Rod(new(-4.9f, 2.05f, z), new(-4.55f, 2.05f, z), 0.03f, Palette.Navy, 6);
            m.Ball(-4.55f, Lantern, z, 0.2f, 0.23f, 0.2f, Places.Lamp);
        }
    }

    /// <summary>What hangs in the air, as part of a scene. Halos look the way from which a battle's camera comes.</summary>
    public static string Air(float middle)
    {
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $"""
              node Banks  at=-7,0.7,{middle}
                + ParticleEffect  Data={Banks}
              node Wisps  at=0,0.07,{middle}
                + ParticleEffect  Data={Wisps}
              node Halos

            """);
        foreach (var (z, _) in Posts)
            text.Append(CultureInfo.InvariantCulture, $"""
                    node Halo  at=-4.2,{Lantern},{z:0.##} angles=24,-84,0
                      + SpriteRenderer  Texture={Halo} Size=3.4x3.4 Color=FFCF7A90
                      node Core
                        + SpriteRenderer  Texture={Halo} Size=1.4x1.4 Color=FFF3CFE0
                    node Pool  at=-4,0.04,{z:0.##} angles=90,0,0
                      + SpriteRenderer  Texture={Halo} Size=3.8x3.8 Color=FFD98A70

                """);
        return text.ToString();
    }

    /// <summary>A seller's crate to hide behind.</summary>
    public static void Cover(Mason m)
    {
        m.Block(0, 0, 0, 1.46f, 0.66f, 0.56f, wood.Lit(0.12), wood, 0.03f);
        for (var i = 0; i < 3; i++)
            m.Block(-0.48f + i * 0.48f, 0.1f, 0, 0.34f, 0.44f, 0.6f, i == 1 ? Palette.Teal : Palette.Teal.Lit(0.25));
        for (var i = 0; i < 4; i++)
            Bottle(m, -0.52f + i * 0.35f, 0.66f, i % 2 * 0.12f - 0.06f, i == 2 ? 1.2f : 0.95f);
    }

    private static void Stall(Mason m, int number)
    {
        m.Block(0, 0, 0, 0.7f, 0.7f, 2.2f, wood, wood.Shade(), 0.03f);
        m.Block(-0.32f, 0.7f, 0, 0.12f, 0.9f, 2.2f, wood.Lit(0.1), wood, 0.02f);
        for (var i = 0; i < 6; i++)
            Bottle(m, 0.08f, 0.7f, -0.9f + i * 0.36f, (number + i) % 3 == 0 ? 1.25f : 1);
        foreach (var end in new[] { -1.1f, 1.1f })
            m.Rod(new(-0.35f, 0, end), new(-0.35f, 1.95f, end), 0.04f, wood.Shade(), 6);
        // An awning of stripes, which falls towards the way.
        for (var i = 0; i < 6; i++)
            m.Slab(i % 2 == 0 ? cloths[number % cloths.Length] : Palette.White, new(-0.55f, 2, -1.2f + i * 0.4f),
                new(-0.55f, 2, -0.8f + i * 0.4f), new(0.45f, 1.62f, -0.8f + i * 0.4f), new(0.45f, 1.62f, -1.2f + i * 0.4f));
    }

    private static void Bottle(Mason m, float x, float y, float z, float size)
    {
        m.Ball(x, y + 0.17f * size, z, 0.14f * size, 0.18f * size, 0.14f * size, glass, 9, 6);
        m.Rod(new Vector3(x, y + 0.3f * size, z), new Vector3(x, y + 0.45f * size, z), 0.05f * size, glass.Lit(0.3), 7);
        m.Rod(new Vector3(x, y + 0.44f * size, z), new Vector3(x, y + 0.51f * size, z), 0.055f * size, cork, 7);
    }
}
