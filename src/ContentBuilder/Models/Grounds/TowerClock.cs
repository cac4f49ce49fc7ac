/*
 * Paves the floor with large clock faces and sets small clock houses beyond its edge. Build draws
 * what stands still: Face lays flat discs, marks and numerals in thin layers, and Cuckoo makes the
 * houses. Move adds the hands and some gears as moving pieces. Both passes take the positions of
 * the faces from Faces, which keeps the hands centred on their dials.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Clock faces, one after the other, are the floor; their hands go backwards under everybody's feet.</summary>
internal static class TowerClock
{
    /// <summary>
    /// Step has to exceed the width of a whole face with its rim: 2 * (5.7 + 0.34) = 12.08, which
    /// leaves 0.32 between neighbours.
    /// </summary>
    private const float Radius = 5.7f, Across = 0.6f, Step = 12.4f;
    private static readonly SKColor inner = SKColor.Parse("F8DFC0"), mark = SKColor.Parse("46507C"),
        ray = SKColor.Parse("FBD08A");

    private static readonly string[] hours = ["XII", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI"];

    private static IEnumerable<(float Z, int Number)> Faces() => Stages.Every(Step, Stages.Start - 0.7f, Stages.End);

    public static void Build(Ground ground)
    {
        TowerGround.Floor(ground, "Planks", TowerGround.Brass, 1);
        var m = ground.Things;
        foreach (var (z, i) in Faces())
            Face(m.At(Across, 0, z, 90), i);
        // Clocks also hang beyond the edge, and each tells another time.
        foreach (var (z, i) in Stages.Every(Step, Stages.Start + 5.5f))
            Cuckoo(m.Hanging(-6.9f, 1.9f, z), i);
    }

    private static void Face(Mason m, int number)
    {
        // Flat layers are told apart by height alone, so each later one lies a little higher; a
        // new layer needs a height of its own between its neighbours.
        m.Disc(0, 0.006f, 0, Radius + 0.34f, TowerGround.Brass.Shade(), 48);
        m.Disc(0, 0.01f, 0, Radius + 0.26f, TowerGround.Brass.Lit(0.15), 48);
        m.Disc(0, 0.014f, 0, Radius, TowerGround.Enamel, 48);
        m.Disc(0, 0.018f, 0, Radius * 0.62f, mark.Mix(TowerGround.Enamel, 0.55), 40);
        m.Disc(0, 0.021f, 0, Radius * 0.61f, inner, 40);
        for (var i = 0; i < 60; i++)
            m.At(0, 0.022f, 0, i * 6).Floor(0, 0, Radius - 0.22f, i % 5 == 0 ? 0.16f : 0.06f, i % 5 == 0 ? 0.36f : 0.22f, mark);
        for (var i = 0; i < 12; i++)
            // The hours run the other way round.
            Numeral(m.At(0, 0.022f, 0, i * 30).At(0, 0, Radius * 0.79f), hours[i]);
        // A sun whose rays bend a little, as if it turned.
        for (var i = 0; i < 16; i++)
        {
            // Turn counts in sixteenths of a circle, so the number's 0.4 rotates the sun by 9
            // degrees from face to face. The tip shares its angle with one corner of the base,
            // which bends the ray; the disc of radius 0.95 drawn later hides the bases at 0.9.
            Vector3 P(float turn, float radius) => new(MathF.Sin(turn * MathF.Tau / 16) * radius, 0.024f, MathF.Cos(turn * MathF.Tau / 16) * radius);
            m.Facet(i % 2 == 0 ? ray : ray.Mix(Palette.Rose, 0.4), P(i + 0.8f + number * 0.4f, 0.9f), P(i + number * 0.4f, 0.9f),
                P(i + 0.8f + number * 0.4f, i % 2 == 0 ? 3 : 2.3f));
        }
        m.Disc(0, 0.028f, 0, 0.95f, TowerGround.Brass.Lit(0.1), 28);
        m.Disc(0, 0.032f, 0, 0.78f, ray, 28);
    }

    /// <summary>Letters of strokes, with their feet towards the middle.</summary>
    private static void Numeral(Mason m, string text)
    {
        const float High = 1.15f, Stroke = 0.15f;
        float Wide(char letter) => letter == 'I' ? 0.25f : 0.56f;
        // Starts half the text's width to the left, and each letter then advances by half its
        // width before and after drawing. "VII" is 1.06 wide, so x starts at -0.53 and the letters
        // are centred at -0.25, 0.155 and 0.405.
        var x = -text.Sum(Wide) / 2;
        foreach (var letter in text)
        {
            x += Wide(letter) / 2;
            // An X crosses its two strokes at one point, while a V moves them 0.115 aside, about
            // half a stroke times the sine of 12 degrees, so that they meet near one end. The
            // 0.001 up or down keeps crossing strokes out of one plane.
            if (letter == 'I')
                m.Floor(x, 0, 0, Stroke, High, mark);
            else
                foreach (var s in new[] { -1, 1 })
                    if (letter == 'X')
                        m.At(x, s * 0.001f, 0, s * 22).Floor(0, 0, 0, Stroke, High * 1.05f, mark);
                    else
                        m.At(x + s * 0.115f, s * 0.001f, 0, s * 12).Floor(0, 0, 0, Stroke, High, mark);
            x += Wide(letter) / 2;
        }
    }

    /// <summary>A house with a face instead of windows.</summary>
    private static void Cuckoo(Mason m, int number)
    {
        var wood = number % 2 == 0 ? Palette.Coral : Palette.Teal;
        m.Block(0, 0, 0, 0.9f, 2, 1.7f, TowerGround.Wood.Lit(0.2), TowerGround.Wood.Lit(0.12), 0.04f);
        m.Gable(0, 1.96f, 0, 1.2f, 0.1f, 2.1f, wood, wood);
        m.At(0, 1.98f, 0, 90).Gable(0, 0, 0, 2.2f, 1, 1.2f, wood, TowerGround.Wood.Lit(0.25));
        m.Rod(new(0.4f, 1.05f, 0), new(0.5f, 1.05f, 0), 0.66f, TowerGround.Brass, 24);
        m.Rod(new(0.5f, 1.05f, 0), new(0.53f, 1.05f, 0), 0.55f, TowerGround.Enamel, 24);
        // Turns are in radians with zero pointing up; number 0 gives 0 and 1, number 1 gives 0.9
        // and 3.1.
        foreach (var (length, turn) in new[] { (0.3f, number * 0.9f), (0.45f, number * 2.1f + 1) })
            m.Rod(new(0.56f, 1.05f, 0), new(0.56f, 1.05f + MathF.Cos(turn) * length, MathF.Sin(turn) * length), 0.045f, Palette.Navy, 6);
    }

    public static void Move(TowerMotion motion)
    {
        foreach (var (z, i) in Faces())
        {
            // Seconds are per tooth, and Turn multiplies them by 16: the long hand needs 24, 30.4
            // or 36.8 seconds for a round, the short one 144 or 192.
            motion.Turn("Tower_Hand", new(Across, 0.05f, z), TowerMotion.Flat, 1, 1.5f + i % 3 * 0.4f);
            motion.Turn("Tower_Hand", new(Across, 0.045f, z), TowerMotion.Flat, 0.66f, 9 + i % 2 * 3);
        }
        // Gears share the step of the clock houses but start 6.1 later, which puts them about
        // halfway between two houses.
        foreach (var (z, i) in Stages.Every(Step, Stages.Start + 11.6f))
            motion.Turn(i % 2 == 0 ? "Tower_Gear" : "Tower_Gear_Copper", new(-6.4f, -0.3f, z), TowerMotion.Standing, 1.5f, 1.4f);
    }
}
