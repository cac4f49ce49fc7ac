/*
 * Builds the bell tower stage into a Ground: floors, a town far below, stone edges, a dial, and a
 * row of posts with bells. Build does the placing and the private helpers shape single things
 * around the origin of the Mason they are given. Still things go straight into ground.Things,
 * while bells near the warden become moving parts of their own. Build remembers the number and
 * size of those and, once the row is done, writes the Idle and Ring clips that swing them by name.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>High in the bell tower at nightfall: planks without walls, and bells that hang out over the lights of the town.</summary>
internal static class BellLoft
{
    /// <summary>
    /// Left and Right are the x edges of the planks, Town is the height of the land below, and
    /// Warden is the z of the dial, around which the bells swing.
    /// </summary>
    private const float Left = -5.3f, Right = 6, Town = -11, Warden = 20.5f;

    private static readonly SKColor beam = SKColor.Parse("7A5666"), brass = SKColor.Parse("E3AC45"), stone = SKColor.Parse("CFC3D2"),
        wall = SKColor.Parse("D9CDDD"), rope = SKColor.Parse("E6D3B0");

    private static readonly SKColor[] roofs = [SKColor.Parse("8C7FB4"), SKColor.Parse("A5809F"), SKColor.Parse("7782B6"), SKColor.Parse("B48C95")];

    public static void Build(Ground ground)
    {
        ground.Floor("Planks", Left, Stages.Start, Right, Stages.End);
        ground.Floor("Grass", -150, -170, 150, 220, Town);
        var m = ground.Things;
        // Odd rows are shifted by 1.5, about half the spacing, so that houses do not line up.
        // Turns and numbers come from plain arithmetic, so each build gives the same town: i = 1
        // and row = 2 turn a house by 270 degrees and number it 17.
        foreach (var (z, i) in Stages.Every(3.1f, -56, 106))
            for (var row = 0; row < 11; row++)
                House(m.At(-28 - row * 3.3f, Town, z + row % 2 * 1.5f, 90 * ((i * 5 + row * 3) % 4)), i * 7 + row * 5);
        // Stones are 1.96 long on a step of 2, which leaves a narrow joint, and rise from -0.9 to
        // 0.26, a low kerb above the planks.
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
            m.Ball(-5.75f, 2.66f, z, 0.16f, 0.19f, 0.16f, Places.Lamp);
            var size = sizes[i % sizes.Length];
            // A bell reaches 1.85 times its size below its hanging point, so this puts each rim at
            // 0.62 whatever the size: 1.35 hangs from 3.1175 and reaches down 2.4975.
            var top = 0.62f + 1.85f * size;
            var middle = z + 2.5f;
            // Bells within 17 of the warden can move; the others are built into the still scenery
            // and cannot be animated.
            if (MathF.Abs(middle - Warden) > 17)
                Bell(m.At(-6.9f, top, middle), size);
            else
            {
                // The name must match the one that Swing writes into the clips. The size is a
                // local copy because a lambda cannot capture the span.
                ground.Moving("Bell" + i, new(-6.9f, top, middle), 0, place => Bell(place, size));
                swinging.Add((i, size));
            }
            if (i % 2 == 0)
                Rope(m.At(-4.75f, 0, middle));
        }
        // Idle is a single swing, wider for smaller bells: 3.5 degrees at size 1, about 2.6 at
        // 1.35. Ring swings them all three times by 34 degrees.
        ground.Clips.Add($"Idle 4.8 loop = {string.Join(" + ", swinging.Select(static bell => Swing(bell.Number, 4.8f, 1, 3.5f / bell.Size)))}");
        ground.Clips.Add($"Ring 4.8 loop = {string.Join(" + ", swinging.Select(static bell => Swing(bell.Number, 4.8f, 3, 34)))}");
    }

    /// <summary>To and fro so many times, each bell a little after its neighbour.</summary>
    private static string Swing(int bell, float seconds, int times, float degrees)
    {
        // Eight keys to a swing, and one more that repeats the first angle, so the loop closes
        // without a jump. That needs a whole number of swings.
        const int steps = 8;
        // For bell 0 in Ring, step 2 is a quarter swing and gives 0.4:34/0/0. The float cast
        // matters, as whole-number division would flatten the sine.
        return $"key(Bell{bell}.angles,{string.Join(',', Enumerable.Range(0, times * steps + 1).Select(step => string.Create(CultureInfo.InvariantCulture,
            $"{seconds * step / (times * steps):0.###}:{degrees * MathF.Sin((step / (float)steps + bell * 0.21f) * MathF.Tau):0.##}/0/0")))})";
    }

    /// <summary>The hours, let into the floor where the warden stands.</summary>
    private static void Dial(Mason m)
    {
        // Rings, marks and star lie at 0.013, 0.014 and 0.016, a little apart so that the flat
        // layers do not flicker through each other.
        Ring(m, 3.5f, 0.16f, brass);
        Ring(m, 3.1f, 0.05f, brass);
        for (var i = 0; i < 12; i++)
            m.At(0, 0.014f, 0, i * 30).Floor(0, 0, 2.62f, i % 3 == 0 ? 0.2f : 0.1f, i % 3 == 0 ? 0.62f : 0.36f, brass);
        for (var i = 0; i < 8; i++)
        {
            var (turned, length) = (m.At(0, 0.016f, 0, i * 45), i % 2 == 0 ? 2 : 1.1f);
            turned.Solid.Facet(i % 2 == 0 ? brass : beam, turned.Place(0, 0, length), turned.Place(0.2f, 0, 0.35f), turned.Place(0, 0, 0), turned.Place(-0.2f, 0, 0.35f));
        }
    }

    private static void Ring(Mason m, float radius, float wide, SKColor color)
    {
        // Forty straight pieces make the circle; the extra 0.03 of width lets neighbours overlap
        // and closes the gaps at the outer edge.
        const int count = 40;
        for (var i = 0; i < count; i++)
            m.At(0, 0.013f, 0, i * 360f / count).Floor(0, 0, radius, radius * MathF.Tau / count + 0.03f, wide, color);
    }

    private static void Rope(Mason m)
    {
        m.Rod(new(0, 0.05f, 0), new(0, 5, 0), 0.035f, rope, 6);
        m.Rod(new(0, 0.95f, 0), new(0, 1.5f, 0), 0.085f, Palette.Coral, 8);
        for (var i = 0; i < 3; i++)
            m.Rod(new(0.1f, 0.02f + i * 0.07f, 0.1f), new(0.1f, 0.09f + i * 0.07f, 0.1f), 0.3f - i * 0.03f, i % 2 == 0 ? rope : rope.Shade(), 14);
    }

    /// <summary>Hangs from where it is placed.</summary>
    private static void Bell(Mason m, float size)
    {
        m.Rod(new(0, 0.6f, 0), new(0, -0.2f, 0), 0.07f, Palette.Slate);
        // The profile lists height and radius from the rim upwards. Its top at 1.8 ends just below
        // the hanging point, and the colour is chosen by position along the profile, darkest
        // underneath.
        m.At(0, -1.85f * size, 0, 0, size).Turned([(0, 0.8f), (0, 1), (0.1f, 1.02f), (0.24f, 0.9f), (0.5f, 0.76f), (0.56f, 0.79f), (0.64f, 0.78f), (0.68f, 0.72f),
            (1, 0.64f), (1.4f, 0.56f), (1.7f, 0.34f), (1.8f, 0.001f)], 22, r => r is 5 or 1 ? brass.Lit(0.35) : r == 0 ? brass.Shade().Shade() : brass);
        m.Ball(0, -1.92f * size, 0, 0.2f * size, 0.22f * size, 0.2f * size, Palette.Slate);
    }

    /// <summary>
    /// Sizes and roof follow from the number: 17 gives width 2.5, height 1.6 and the second roof
    /// colour. It must not be negative, since -3 would already index the roofs at -1.
    /// </summary>
    private static void House(Mason m, int number)
    {
        float width = 1.7f + number % 3 * 0.4f, high = 1 + number % 5 * 0.3f;
        m.Block(0, 0, 0, width, high, 2, wall, wall.Shade(), 0);
        m.Gable(0, high, 0, width + 0.2f, 0.8f + number % 2 * 0.3f, 2.2f, roofs[number / 3 % roofs.Length], wall);
        foreach (var (x, z) in new[] { (width / 2 + 0.01f, -0.45f), (width / 2 + 0.01f, 0.45f), (-0.4f, 1.01f), (0.4f, 1.01f) })
            m.Block(x, high * 0.45f, z, 0.26f, 0.34f, 0.26f, Places.Glass, Places.Glass, 0);
    }
}
