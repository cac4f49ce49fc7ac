using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The works: wheels higher than a house turn beside the way, and flat ones in the floor.</summary>
internal static class TowerGears
{
    private static readonly SKColor frame = SKColor.Parse("7C86A8");

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Plates", frame, 3);
        var m = ground.Things;
        foreach (var (z, i) in Pits())
        {
            // Wheels in the floor turn behind a ring, level with it.
            m.Disc(Place(i), 0.006f, z, 2.5f, frame.Shade(), 40);
            m.Disc(Place(i), 0.01f, z, 2.36f, TowerGround.Brass.Lit(0.2), 40);
            m.Disc(Place(i), 0.014f, z, 2.2f, Palette.Navy.Lit(0.12), 40);
        }
        foreach (var (z, i) in Stages.Every(6, Stages.Start + 3))
            if (i % 2 == 0)
                TowerPieces.Weight(m.At(6.1f, 0, z, 0, 0.6f));
            else
                Gauge(m.At(-4.6f, 0, z), i);
    }

    private static IEnumerable<(float Z, int Number)> Pits() => Stages.Every(6.4f, Stages.Start + 1);

    private static float Place(int number) => number % 2 == 0 ? -1.7f : 2.3f;

    /// <summary>A pipe with a dial, like those on boilers.</summary>
    private static void Gauge(Mason m, int number)
    {
        m.Rod(Vector3.Zero, new(0, 0.12f, 0), 0.24f, TowerGround.Brass, 12);
        m.Rod(Vector3.Zero, new(0, 0.8f, 0), 0.09f, TowerGround.Brass.Lit(0.2), 8);
        m.Rod(new(-0.08f, 1.05f, 0), new(0.1f, 1.05f, 0), 0.36f, number % 4 == 1 ? Palette.Coral : Palette.Teal, 20);
        m.Rod(new(0.1f, 1.05f, 0), new(0.12f, 1.05f, 0), 0.29f, TowerGround.Enamel, 20);
        m.Rod(new(0.14f, 1.05f, 0), new(0.14f, 1.22f, 0.13f - number % 3 * 0.13f), 0.03f, Palette.Navy, 5);
    }

    public static void Move(TowerMotion motion)
    {
        foreach (var (z, i) in Pits())
            motion.Turn(i % 2 == 0 ? "Tower_Gear" : "Tower_Gear_Copper", new(Place(i), -0.19f, z), TowerMotion.Flat, 2.1f, i % 2 == 0 ? 3 : -3);
        // Neighbours turn against each other, the smaller one faster; between each two pairs one sees the town.
        foreach (var (z, i) in Stages.Every(8.2f, Stages.Start + 2.4f))
        {
            motion.Turn(i % 2 == 0 ? "Tower_Gear" : "Tower_Gear_Teal", new(-6.6f, -0.7f, z), TowerMotion.Standing, 2.2f, 1.6f);
            motion.Turn("Tower_Gear_Copper", new(-6.5f, -0.1f, z + 3.2f), TowerMotion.Standing, 1.15f, -1.6f);
        }
    }
}
