using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>High in the bell tower: a floor of planks without walls, between bells that hang over the roofs of the town.</summary>
internal static class BellLoft
{
    private const float Left = -5.4f, Right = 6, Town = -11;

    private static readonly SKColor beam = SKColor.Parse("7A5240"), brass = SKColor.Parse("DDA845"), stone = SKColor.Parse("D9CBC0");

    private static readonly SKColor[] roofs = [SKColor.Parse("C98A8E"), SKColor.Parse("A98BB4"), SKColor.Parse("D9A98C"), SKColor.Parse("8F93BE")];

    public static void Build(Ground ground)
    {
        ground.Floor("Planks", Left, Stages.Start, Right, Stages.End);
        ground.Floor("Grass", -150, -170, 150, 220, Town);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(8, -50, 100))
            for (var row = 0; row < 7; row++)
                Roof(m.At(-24 - row * 8 + i % 2, Town, z + row % 2 * 3, 90 * ((i + row) % 2)), i * 3 + row);
        foreach (var (z, i) in Stages.Every(2, Stages.Start))
        {
            m.Block(Left - 0.2f, -0.9f, z + 1, 0.5f, 1.2f, 1.96f, stone, stone.Shade(), 0.05f);
            m.Block(Right + 0.2f, -0.9f, z + 1, 0.5f, 1.2f, 1.96f, stone, stone.Shade(), 0.05f);
            if (i % 3 == 0)
                m.Block(0.3f, -0.05f, z, Right - Left, 0.062f, 0.24f, beam, beam, 0);
        }
        foreach (var (z, i) in Stages.Every(7, Stages.Start + 2))
        {
            m.Block(-6.6f, -3, z, 0.6f, 8, 0.6f, beam, beam.Shade());
            m.Block(-6.6f, 3.7f, z + 3.5f, 0.5f, 0.5f, 7, beam.Lit(0.1), beam);
            Bell(m.At(-6.6f, 3.7f, z + 3.5f), i % 3 == 2 ? 1.35f : 1);
        }
    }

    /// <summary>Hangs from where it is placed.</summary>
    private static void Bell(Mason m, float size)
    {
        m.Rod(new(0, 0.1f, 0), new(0, -0.5f, 0), 0.08f, Palette.Slate);
        m.At(0, -0.4f - 1.9f * size, 0, 0, size).Turned([(0, 0.8f), (0, 1), (0.1f, 1.02f), (0.24f, 0.9f), (0.5f, 0.76f), (1, 0.64f), (1.4f, 0.56f), (1.7f, 0.34f),
            (1.8f, 0.001f)], 22, r => r is 2 or 5 ? brass.Lit(0.25) : r == 0 ? brass.Shade().Shade() : brass);
        m.Ball(0, -0.5f - 1.95f * size, 0, 0.2f, 0.22f, 0.2f, Palette.Slate);
    }

    private static void Roof(Mason m, int number)
    {
        var wall = Palette.Paper.Lit(0.2);
        float width = 5 + number % 3, high = 3 + number % 4 * 0.7f;
        m.Block(0, 0, 0, width, high, 6, wall, wall.Shade(), 0);
        m.Gable(0, high, 0, width + 0.5f, 2.2f, 6.5f, roofs[number % roofs.Length], wall);
    }
}
