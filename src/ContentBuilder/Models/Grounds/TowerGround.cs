using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What all floors of the tower upside down have in common: they end on the left, below lie clouds, and the town hangs from above with its
/// roofs down, as low as the battle's camera still sees.
/// </summary>
internal static class TowerGround
{
    /// <summary>Where the floor ends, and where the town hangs beyond it.</summary>
    public const float Edge = -5.4f;
    private const float Street = 2.1f, Houses = -10.2f;

    public static readonly SKColor Wood = SKColor.Parse("9C7258"), Brass = SKColor.Parse("E3B04B"), Enamel = SKColor.Parse("FFF4DE"),
        Rope = SKColor.Parse("E2C08C"), Iron = SKColor.Parse("6E7590");

    private static readonly SKColor rock = SKColor.Parse("C9B6B4"), leaf = SKColor.Parse("7CC48A"), candle = SKColor.Parse("FFE08A");
    private static readonly SKColor[] walls = [SKColor.Parse("FBF1E0"), SKColor.Parse("F6DCC2"), SKColor.Parse("DCEBEA"), SKColor.Parse("F8E7B8")];
    private static readonly SKColor[] roofs = [SKColor.Parse("EE7A60"), SKColor.Parse("2F97A0"), SKColor.Parse("E2604F"), SKColor.Parse("F2B84B"),
        SKColor.Parse("6C8FC0")];

    /// <summary>The floor with its edge, and which part of the town is seen past it.</summary>
    public static void Floor(Ground ground, string surface, SKColor edge, int district)
    {
        var m = ground.Things;
        ground.Floor(surface, Edge, Stages.Start, 20, Stages.End);
        ground.Floor("Clouds", -150, -170, 150, 220, -16);
        m.Block(Edge + 0.1f, -1.1f, (Stages.Start + Stages.End) / 2, 0.3f, 1.04f, Stages.End - Stages.Start, edge.Shade(), edge.Shade(), 0);
        foreach (var (z, i) in Stages.Every(2, Stages.Start))
            m.Block(Edge + 0.12f, -0.5f, z + 1, 0.5f, 0.66f, 1.94f, edge.Lit(i % 2 * 0.1), edge, 0.05f);
        Town(m, district);
        Skyline(m);
    }

    private static void Town(Mason m, int district)
    {
        // It reaches no farther than the fronts, so that the sun still falls on them.
        m.Block(Houses - 3.6f, Street, (Stages.Start + Stages.End) / 2, 8.4f, 3, Stages.End - Stages.Start + 24, rock, rock.Shade(), 0);
        var z = Stages.Start - 10;
        for (var i = district * 7; z < Stages.End + 10; i++)
        {
            var width = 1.5f + i * 3 % 4 * 0.3f;
            House(m.Hanging(Houses - i * 5 % 3 * 0.35f, Street, z + width / 2), width, 1.5f + i * 7 % 5 * 0.32f, i);
            z += width + 0.12f;
            if (i % 4 != 3)
                continue;
            // Also trees and lamps grow downwards.
            Places.Tree(m.Hanging(Houses + 0.9f, Street, z + 0.5f, i * 50, 0.85f), leaf);
            z += 1.1f;
        }
    }

    /// <summary>What cameras near the floor see at both ends: the same town, high above.</summary>
    private static void Skyline(Mason m)
    {
        foreach (var (z, turn) in new[] { (Stages.Start - 8, -90f), (Stages.End + 8, 90f) })
        {
            m.Block(0, 12, z, 64, 3, 9, rock, rock.Shade(), 0);
            var x = -30f;
            for (var i = 0; x < 30; i++)
            {
                var width = 1.5f + i * 3 % 4 * 0.3f;
                House(m.Hanging(x + width * 1.3f, 12, z, turn, 2.6f), width, 1.3f + i * 7 % 5 * 0.3f, i);
                x += width * 2.6f + 0.4f;
            }
        }
    }

    /// <summary>Its front looks along +x. A pointed roof is known from afar, whichever way it points.</summary>
    private static void House(Mason m, float width, float height, int number)
    {
        var (wall, roof) = (walls[number % walls.Length], roofs[number * 3 % roofs.Length]);
        m.Block(0, 0, 0, 1.6f, height, width, wall, wall, 0.02f);
        m.Block(0, height - 0.04f, 0, 1.8f, 0.12f, width + 0.16f, Palette.White, Palette.White, 0.01f);
        var top = height + 0.08f;
        var peak = top + 0.85f + number % 3 * 0.25f;
        Vector3 P(float x, float z) => new(x * 0.95f, top, z * (width / 2 + 0.12f));
        Vector3 tip = new(0, peak, 0);
        foreach (var (a, b) in new[] { (P(1, 1), P(1, -1)), (P(1, -1), P(-1, -1)), (P(-1, -1), P(-1, 1)), (P(-1, 1), P(1, 1)) })
            m.Facet(roof, a, b, tip);
        m.Ball(0, peak, 0, 0.07f, 0.12f, 0.07f, Brass, 7, 5);
        for (var row = 0; row < 2; row++)
            foreach (var side in new[] { -1, 1 })
            {
                var (y, z) = (height - 0.62f - row * 0.72f, side * width * 0.23f);
                if (y < 0.1f)
                    continue;
                m.Block(0.79f, y, z, 0.06f, 0.46f, 0.36f, Palette.White, Palette.White, 0);
                var glass = (number * 2 + row * 3 + side) % 3 == 0 ? candle : Places.Glass;
                m.Block(0.8f, y + 0.05f, z, 0.07f, 0.36f, 0.26f, glass, glass, 0);
            }
    }
}
