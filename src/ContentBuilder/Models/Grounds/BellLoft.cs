/*
 * Builds a plank floor with houses far below on its left, then walks along it in steps of 5 to set
 * posts, lanterns, ropes and bells. Bells near the dial become separate moving parts and are noted
 * in a list, while the others join the fixed scenery. The two clips are written after that walk,
 * because they have to name all the moving bells. The smaller methods draw around the origin of
 * the Mason they are given, so callers place and turn them through `At`.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>High in the bell tower at nightfall: planks without walls, and bells that hang out over the lights of the town.</summary>
internal static class BellLoft
{
    private const float Left = -5.3f, Right = 6, Town = -11, Warden = 15;

    private static readonly SKColor beam = SKColor.Parse("7A5666"), brass = SKColor.Parse("E3AC45"), stone = SKColor.Parse("CFC3D2"),
        wall = SKColor.Parse("D9CDDD"), rope = SKColor.Parse("E6D3B0"), tree = SKColor.Parse("6C8FA0");

    private static readonly SKColor[] roofs =
        [SKColor.Parse("8C7FB4"), SKColor.Parse("A5809F"), SKColor.Parse("7782B6"), SKColor.Parse("B48C95")];

    public static void Build(Ground ground)
    {
        ground.Floor("Planks", Left, Stages.Start, Right, Stages.End);
        ground.Floor("Road", -150, -170, 150, 220, Town);
        var m = ground.Things;
        foreach (var (z, i) in Stages.Every(1.65f, -56, 106))
            for (var row = 0; row < 24; row++)
            {
                var place = ground.Far.At(-25 - row * 1.75f, Town, z + row % 3 * 0.3f);
                // Every fifth row stays free as a street. Across it, one place in seven is left
                // open, shifted by 3 from block to block: at i = 6 in rows 0 to 3, at i = 3 in
                // rows 5 to 8. Some of the free places get a tree.
                if (row % 5 != 4 && (i + row / 5 * 3) % 7 != 6)
                    House(place, i * 7 + row * 5);
                else if (Surfaces.Chance(i, row) > 0.55f)
                    place.Ball(0, 0.5f, 0, 0.5f, 0.6f, 0.5f, tree, 6, 4);
            }
        // Stones of 1.96 in steps of 2 leave a narrow joint. Their top is at -0.9 + 1.16 = 0.26,
        // where the lanterns stand.
        foreach (var (z, _) in Stages.Every(2, Stages.Start))
            foreach (var x in new[] { Left - 0.15f, Right + 0.2f })
                m.Block(x, -0.9f, z + 1, 0.5f, 1.16f, 1.96f, stone, stone.Shade(), 0.05f);
        Dial(m.At(0, 0, Warden));
        var swinging = new List<(int Number, float Size)>();
        ReadOnlySpan<float> sizes = [0.62f, 1, 0.7f, 1.35f];
        foreach (var (z, i) in Stages.Every(5, Stages.Start + 0.5f))
        {
            m.Block(-6.1f, -3, z, 0.42f, 8, 0.42f, beam, beam.Shade());
            m.Block(-6.1f, 2.9f, z + 2.5f, 0.36f, 0.42f, 5, beam.Lit(0.12), beam);
            m.Ball(-5.7f, 2.74f, z, 0.16f, 0.19f, 0.16f, Places.Lamp);
            if (i % 2 == 1)
                Lantern(m.At(Right + 0.2f, 0.26f, z + 1.2f));
            var size = sizes[i % sizes.Length];
            // A bell reaches 1.85 times its size below its hanging point, so every lip ends at
            // 0.62: size 1 hangs at 2.47, size 0.7 at 1.915.
            var top = 0.62f + 1.85f * size;
            var middle = z + 2.5f;
            if (MathF.Abs(middle - Warden) > 17)
                Bell(m.At(-6.9f, top, middle), size);
            else
            {
                // The clips address this part by name, so it has to match the one that `Swing`
                // writes.
                ground.Moving("Bell" + i, new(-6.9f, top, middle), 0, place => Bell(place, size));
                swinging.Add((i, size));
            }
            if (i % 2 == 0)
                Rope(m.At(-4.75f, 0, middle));
        }
        // Dividing by the size lets small bells sway further when idle: about 5.6 degrees at 0.62,
        // 2.6 at 1.35.
        ground.Clips.Add("Idle 4.8 loop = " + string.Join(" + ", swinging.Select(static bell => Swing(bell.Number, 1, 3.5f / bell.Size))));
        ground.Clips.Add("Ring 4.8 loop = " + string.Join(" + ", swinging.Select(static bell => Swing(bell.Number, 3, 34))));
    }

    /// <summary>To and fro so many times within 4.8 seconds, each bell a little after its neighbour.</summary>
    private static string Swing(int bell, int times, float degrees)
    {
        const int steps = 8;
        // The extra key closes the loop: it lies whole turns after the first and so has the same
        // angle. Three swings give 25 keys, 0.2 seconds apart. The invariant culture keeps decimal
        // commas out of a list that is itself separated by commas.
        var keys = Enumerable.Range(0, times * steps + 1).Select(step => string.Create(CultureInfo.InvariantCulture,
            $"{4.8f * step / (times * steps):0.###}:{degrees * MathF.Sin((step / (float)steps + bell * 0.21f) * MathF.Tau):0.##}/0/0"));
        return $"key(Bell{bell}.angles,{string.Join(',', keys)})";
    }

    /// <summary>The hours, let into the floor where the warden stands.</summary>
    private static void Dial(Mason m)
    {
        Ring(m, 3.5f, 0.16f, brass);
        Ring(m, 3.1f, 0.05f, brass);
        // Rings, marks and rays lie at 0.013, 0.014 and 0.016, so that surfaces which overlap do
        // not share one plane.
        for (var i = 0; i < 12; i++)
            m.At(0, 0.014f, 0, i * 30).Floor(0, 0, 2.62f, i % 3 == 0 ? 0.2f : 0.1f, i % 3 == 0 ? 0.62f : 0.36f, brass);
        for (var i = 0; i < 8; i++)
        {
            var (ray, length) = (m.At(0, 0.016f, 0, i * 45), i % 2 == 0 ? 2 : 1.1f);
            m.Solid.Facet(i % 2 == 0 ? brass : beam, ray.Place(0, 0, length), ray.Place(0.2f, 0, 0.35f), ray.Place(0, 0, 0),
                ray.Place(-0.2f, 0, 0.35f));
        }
    }

    private static void Ring(Mason m, float radius, float wide, SKColor color)
    {
        const int count = 40;
        // Straight strips make the circle. The added 0.03 closes the wedges between their outer
        // edges: at radius 3.5 each is 0.55 + 0.03 long.
        for (var i = 0; i < count; i++)
            m.At(0, 0.013f, 0, i * 360f / count).Floor(0, 0, radius, radius * MathF.Tau / count + 0.03f, wide, color);
    }

    private static void Lantern(Mason m)
    {
        m.Block(0, 0, 0, 0.3f, 0.06f, 0.3f, beam);
        m.Block(0, 0.06f, 0, 0.2f, 0.26f, 0.2f, Places.Lamp, Places.Lamp, 0);
        m.Block(0, 0.32f, 0, 0.3f, 0.07f, 0.3f, beam);
    }

    private static void Rope(Mason m)
    {
        m.Rod(new(0, 0.05f, 0), new(0, 5, 0), 0.035f, rope, 6);
        m.Rod(new(0, 0.95f, 0), new(0, 1.5f, 0), 0.085f, Palette.Coral, 8);
        for (var i = 0; i < 3; i++)
            m.At(0.1f, 0.02f + i * 0.07f, 0.1f).Rod(new(0, 0, 0), new(0, 0.07f, 0), 0.3f - i * 0.03f, i % 2 == 0 ? rope : rope.Shade(), 14);
    }

    /// <summary>Hangs from where it is placed.</summary>
    private static void Bell(Mason m, float size)
    {
        m.Rod(new(0, 0.6f, 0), new(0, -0.2f, 0), 0.07f, Palette.Slate);
        // The outline gives height and radius from the lip upwards and is scaled by `At`; the rod
        // and the clapper use the unscaled Mason, so the clapper multiplies by the size itself.
        m.At(0, -1.85f * size, 0, 0, size).Turned([(0, 0.8f), (0, 1), (0.1f, 1.02f), (0.24f, 0.9f), (0.5f, 0.76f), (0.56f, 0.79f),
            (0.64f, 0.78f), (0.68f, 0.72f), (1, 0.64f), (1.4f, 0.56f), (1.7f, 0.34f), (1.8f, 0.001f)], 22,
            r => r is 5 or 1 ? brass.Lit(0.35) : r == 0 ? brass.Shade().Shade() : brass);
        m.Ball(0, -1.92f * size, 0, 0.2f * size, 0.22f * size, 0.2f * size, Palette.Slate);
    }

    /// <summary>Small with distance; its windows look up to the tower.</summary>
    private static void House(Mason m, int number)
    {
        float width = 1.1f + number % 4 * 0.16f, deep = 1.2f + number % 3 * 0.15f, high = 0.8f + number * 7 % 5 * 0.22f;
        var isAcross = number % 3 == 0;
        m.Block(0, 0, 0, deep, high, width, wall, wall.Shade(), 0);
        // A quarter turn swaps the house's two sides for the roof, so width and depth change
        // places with it.
        m.At(0, 0, 0, isAcross ? 90 : 0).Gable(0, high, 0, (isAcross ? width : deep) + 0.12f, 0.55f, (isAcross ? deep : width) + 0.12f,
            roofs[number / 2 % roofs.Length], wall);
        // The windows are on the side of positive x, towards the tower, and 0.02 in front of the
        // wall so that it does not cover them.
        foreach (var z in new[] { -0.28f, 0.2f })
            m.Solid.Facet(Places.Glass, m.Place(deep / 2 + 0.02f, high * 0.4f, z + 0.2f), m.Place(deep / 2 + 0.02f, high * 0.4f, z),
                m.Place(deep / 2 + 0.02f, high * 0.4f + 0.3f, z), m.Place(deep / 2 + 0.02f, high * 0.4f + 0.3f, z + 0.2f));
    }
}
