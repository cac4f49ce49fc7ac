/*
 * Builds the cafe's furniture out of simple solids, each piece in its own coordinates with the
 * floor at y = 0. A caller walks Models and hands a Mason to each Build; the piece then draws into
 * it and returns nothing. Placed parts go through At, Tipped or Leaning, which give a Mason for a
 * moved or inclined frame, so helpers such as Cup, Cake or Espresso can be set on any surface.
 * Heights are plain numbers repeated from piece to piece: whoever raises a board or a table top
 * must also raise what stands on it. Sizes and colours are worked out without chance, so a piece
 * comes out the same each time.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What a new cafe is furnished with. All look along +z.</summary>
public static class CafeBasics
{
    /// <summary>
    /// Six hex digits give an opaque colour. Parse throws on a malformed text, and as the fields
    /// below call this while the class is initialised, one bad digit would make the whole class
    /// unusable.
    /// </summary>
    private static SKColor C(string text) => SKColor.Parse(text);

    private static readonly SKColor wood = C("C98A5A"), pale = C("E4BD8C"), deep = C("A96F4A"), cream = C("FFF6E4"), iron = C("46526E"),
        brass = C("F2B84B"), coffee = C("7A4B3A"), leaf = C("74B384"), moss = C("5F9E78");

    private static readonly SKColor[] spines = [C("E8735A"), C("2E8C93"), C("F2B84B"), C("5B7FA6"), C("F3CDB9"), C("8A5A83"), C("74B384")];

    /// <summary>
    /// Holds the methods themselves, so nothing is built until Build is invoked. A new piece of
    /// furniture needs an entry here to be found through this list.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Models =
    [
        ("Cafe_Table", Table), ("Cafe_Chair", Chair), ("Cafe_Sofa", Sofa), ("Cafe_Plant", Plant), ("Cafe_Shelf", Shelf), ("Cafe_Rug", Rug),
        ("Cafe_Lamp", Lamp), ("Cafe_Machine", Machine), ("Cafe_Counter", Counter), ("Cafe_Bench", Bench),
    ];

    // Small things that stand on others.

    /// <summary>With its saucer; the handle looks to the right.</summary>
    public static void Cup(Mason m, float x, float y, float z, SKColor color, bool hasSaucer = true)
    {
        // From here on coordinates are relative to the cup's own foot.
        var cup = m.At(x, y, z);
        // Profiles are pairs of height and radius, turned around the y axis; a radius of 0 at
        // either end closes the shape.
        if (hasSaucer)
            cup.Turned([(0, 0), (0, 0.05f), (0.016f, 0.1f), (0.012f, 0)], 12, _ => cream);
        // The function gets the number of the band between two neighbouring points: 0 to 2 are
        // foot and wall, 3 the rim from radius 0.062 in to 0.05, 4 the coffee. The body starts at
        // 0.012, the height of the saucer's middle, even when the saucer is left out.
        cup.Turned([(0.012f, 0), (0.012f, 0.035f), (0.05f, 0.056f), (0.1f, 0.062f), (0.088f, 0.05f), (0.086f, 0)], 10,
            row => row < 3 ? color : row == 3 ? color.Lit(0.4) : coffee);
        // Both ends lie at x = 0.05, within the wall, which is about 0.06 wide at height 0.08. A
        // wider or narrower cup needs these points moved too.
        cup.Bent([new(0.05f, 0.08f, 0), new(0.095f, 0.07f, 0), new(0.05f, 0.035f, 0)], 0.01f, color, 5);
    }

    /// <summary>A round cake with cream and berries.</summary>
    public static void Cake(Mason m, float x, float y, float z, float radius, SKColor sponge, SKColor berry)
    {
        var cake = m.At(x, y, z);
        // Heights and radii both scale with radius, so the cake keeps its shape at any size. Band
        // 2, between 0.35 and 0.5 of the radius in height, is the berry filling; what lies above
        // is cream.
        cake.Turned([(0, 0), (0, radius), (radius * 0.35f, radius), (radius * 0.5f, radius * 1.03f), (radius * 0.8f, radius), (radius * 0.92f, radius * 0.85f),
            (radius * 0.92f, 0)], 12, row => row == 2 ? berry.Lit(0.3) : row > 2 ? cream : sponge);
        for (var i = 0; i < 5; i++)
        {
            // Sine goes to x and cosine to z, so berry 0 sits at the front and the others follow
            // 72 degrees apart.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            // Centred at one radius with a half height of 0.24, a berry reaches down to 0.76 of
            // the radius, while the cream ends at 0.92: it sits sunk in, not on top.
            cake.Ball(sin * radius * 0.6f, radius, cos * radius * 0.6f, radius * 0.2f, radius * 0.24f, radius * 0.2f, berry, 6, 4);
        }
    }

    /// <summary>A leaf that rises and bends outwards.</summary>
    private static void Leaf(Mason m, float turn, float lean, float length, SKColor color) =>
        m.At(0, 0, 0, turn).Tipped(lean).Ball(0, length / 2, 0, length * 0.24f, length / 2, 0.022f, color, 8, 5);

    /// <summary>
    /// Stems start at height 0.12, just under the vase's rim at 0.13, and at 0.3 of the flower's
    /// offset. For 0.05 that is 0.015, well inside the neck's 0.026, so they spread only above it.
    /// </summary>
    public static void Bouquet(Mason m, float x, float y, float z)
    {
        var vase = m.At(x, y, z);
        vase.Turned([(0, 0), (0, 0.035f), (0.05f, 0.05f), (0.1f, 0.026f), (0.13f, 0.036f), (0.13f, 0)], 10, _ => Palette.Sky);
        foreach (var (dx, dy, dz, color) in new[] { (0f, 0.26f, 0f, Palette.Coral), (-0.05f, 0.22f, 0.03f, Palette.Sun),
            (0.05f, 0.21f, 0.03f, Palette.White) })
        {
            vase.Rod(new(dx * 0.3f, 0.12f, dz * 0.3f), new(dx, dy, dz), 0.008f, moss, 4);
            vase.Ball(dx, dy, dz, 0.042f, 0.034f, 0.042f, color, 7, 4);
        }
    }

    // Furniture.

    private static void Table(Mason m)
    {
        m.Turned([(0, 0), (0, 0.3f), (0.03f, 0.29f), (0.07f, 0.09f), (0.16f, 0.05f), (0.4f, 0.05f), (0.5f, 0.16f), (0.5f, 0)], 14, _ => deep);
        // The top begins at 0.49 while the foot ends at 0.5, so the two overlap without a gap. Its
        // surface at 0.565 is the height given to the cups, the plate and the vase below.
        m.Turned([(0.49f, 0), (0.49f, 0.5f), (0.52f, 0.545f), (0.555f, 0.53f), (0.565f, 0.5f), (0.565f, 0)], 28,
            row => row < 3 ? wood : row == 3 ? pale : cream);
        Cup(m, 0.27f, 0.565f, 0.2f, Palette.Coral);
        Cup(m, -0.3f, 0.565f, -0.14f, Palette.Teal);
        // The plate's middle is at 0.58, lower than its rim at 0.585, and the cake is set on that
        // middle.
        m.Turned([(0.565f, 0), (0.565f, 0.1f), (0.585f, 0.165f), (0.58f, 0)], 16, _ => Palette.Sky.Lit(0.4));
        Cake(m, 0, 0.58f, 0, 0.115f, pale, Palette.Coral);
        Bouquet(m, 0.14f, 0.565f, -0.27f);
    }

    private static void Chair(Mason m)
    {
        foreach (var (x, z) in new[] { (-1, -1), (1, -1), (-1, 1), (1, 1) })
            m.Rod(new(x * 0.19f, 0, z * 0.18f), new(x * 0.15f, 0.27f, z * 0.15f), 0.022f, deep, 6, 0.03f);
        // The seat spans 0.25 to 0.3. Legs end at 0.27 and the back's rods start at 0.28, both
        // inside it, so no joint shows.
        m.Soft(0, 0.25f, 0, 0.46f, 0.05f, 0.44f, 0.022f, wood);
        m.Soft(0, 0.285f, 0.01f, 0.41f, 0.07f, 0.39f, 0.034f, Palette.Coral.Lit(0.1), 0.012f);
        foreach (var x in new[] { -0.18f, 0.18f })
            m.Rod(new(x, 0.28f, -0.18f), new(x * 1.04f, 0.66f, -0.23f), 0.022f, wood, 6);
        foreach (var x in new[] { -0.075f, 0, 0.075f })
            m.Rod(new(x, 0.28f, -0.18f), new(x, 0.64f, -0.225f), 0.014f, pale, 5);
        m.Bent([new(-0.2f, 0.64f, -0.225f), new(-0.11f, 0.7f, -0.24f), new(0.11f, 0.7f, -0.24f), new(0.2f, 0.64f, -0.225f)], 0.034f, wood, 7);
    }

    private static void Sofa(Mason m)
    {
        SKColor cloth = Palette.Teal.Lit(0.08), seat = Palette.Teal.Lit(0.26);
        foreach (var (x, z) in new[] { (-0.74f, -0.3f), (0.74f, -0.3f), (-0.74f, 0.3f), (0.74f, 0.3f) })
            m.Rod(new(x, 0, z), new(x, 0.1f, z), 0.03f, deep, 6, 0.045f);
        m.Soft(0, 0.08f, 0, 1.66f, 0.22f, 0.76f, 0.05f, cloth);
        m.Soft(0, 0.2f, -0.29f, 1.6f, 0.58f, 0.2f, 0.09f, cloth);
        foreach (var side in new[] { -1, 1 })
        {
            // The arm reaches inwards to 0.765 - 0.1 = 0.665 and the seat cushion outwards to
            // 0.335 + 0.32 = 0.655, which leaves a narrow seam. A wider cushion would run into the
            // arm.
            m.Soft(side * 0.765f, 0.12f, 0.02f, 0.2f, 0.42f, 0.74f, 0.095f, cloth.Lit(0.06));
            m.Soft(side * 0.335f, 0.28f, 0.09f, 0.64f, 0.13f, 0.55f, 0.055f, seat, 0.015f);
            // The cushion leans back by 12 degrees, and its button has to follow: the front is
            // 0.07 ahead of -0.15, less 0.19 * sin 12 = 0.04 at the button's height, so about
            // -0.12. With another angle the button would sink in or float.
            m.At(side * 0.335f, 0.38f, -0.15f).Tipped(-12).Soft(0, 0, 0, 0.62f, 0.36f, 0.14f, 0.065f, seat);
            // Buttons hold the cushions.
            m.Ball(side * 0.335f, 0.57f, -0.115f, 0.022f, 0.022f, 0.015f, cloth, 6, 4);
        }
        m.At(-0.52f, 0.41f, 0.0f, 16).Tipped(-18).Soft(0, 0, 0, 0.32f, 0.3f, 0.12f, 0.058f, Palette.Sun);
        m.At(0.54f, 0.41f, 0.0f, -14).Tipped(-18).Soft(0, 0, 0, 0.3f, 0.28f, 0.12f, 0.058f, Palette.Rose.Lit(0.2));
        // A blanket lies over one arm.
        m.Soft(0.765f, 0.3f, 0.16f, 0.23f, 0.265f, 0.26f, 0.1f, cream);
        foreach (var z in new[] { 0.08f, 0.16f, 0.24f })
            m.Soft(0.765f, 0.3f, z, 0.235f, 0.268f, 0.025f, 0.012f, Palette.Coral.Lit(0.2));
    }

    private static void Bench(Mason m)
    {
        foreach (var x in new[] { -0.62f, 0.62f })
        {
            m.Rod(new(x, 0, 0.16f), new(x, 0.52f, 0.14f), 0.026f, deep, 6);
            m.Rod(new(x, 0, -0.18f), new(x, 0.82f, -0.25f), 0.026f, deep, 6);
            // The back post leans, and at height 0.53 it stands at z = -0.18 - 0.07 * 0.53 / 0.82,
            // about -0.225, which is where this armrest starts.
            m.Rod(new(x, 0.53f, -0.22f), new(x, 0.53f, 0.18f), 0.028f, wood, 6);
        }
        m.Soft(0, 0.35f, -0.01f, 1.36f, 0.05f, 0.42f, 0.022f, wood);
        m.Soft(-0.3f, 0.385f, 0, 0.58f, 0.07f, 0.38f, 0.034f, Palette.Rose.Lit(0.32), 0.012f);
        m.Soft(0.3f, 0.385f, 0, 0.58f, 0.07f, 0.38f, 0.034f, Palette.Rose.Lit(0.32), 0.012f);
        for (var i = 0; i < 9; i++)
            m.Rod(new(-0.48f + i * 0.12f, 0.38f, -0.205f), new(-0.48f + i * 0.12f, 0.77f, -0.24f), 0.014f, pale, 5);
        // Covers 0.76 to 0.84 and so hides the ends of the slats at 0.77 and of the posts at 0.82.
        m.Soft(0, 0.76f, -0.245f, 1.36f, 0.08f, 0.06f, 0.028f, wood);
        m.At(-0.46f, 0.45f, -0.08f, 14).Tipped(-16).Soft(0, 0, 0, 0.3f, 0.28f, 0.11f, 0.052f, Palette.Teal.Lit(0.3));
    }

    private static void Plant(Mason m)
    {
        // Bands 2 and 3 form the cream stripe; band 6 is the soil, which falls from 0.34 at the
        // edge to 0.3 in the middle, where the lowest leaves start.
        m.Turned([(0, 0), (0, 0.13f), (0.1f, 0.17f), (0.2f, 0.19f), (0.28f, 0.195f), (0.34f, 0.19f), (0.34f, 0.165f), (0.3f, 0)], 14,
            row => row is 2 or 3 ? cream : row > 5 ? coffee : Palette.Coral.Lit(0.12));
        for (var i = 0; i < 13; i++)
        {
            // The lower they are, the more they lean; none reaches the wall behind.
            var tier = i / 5;
            // Whole-number division gives tiers of 5, 5 and 3 leaves, leaning 56, 34 and 12
            // degrees. The lowest reach furthest, 0.4 * sin 56 = 0.33 sideways. Five steps of 74
            // degrees make 370, and the extra 22 per tier starts the second at 32, between two
            // leaves of the first.
            Leaf(m.At(0, 0.3f + tier * 0.15f, 0), i * 74 + tier * 22, 56 - tier * 22, 0.4f + tier * 0.07f,
                i % 3 == 0 ? leaf.Lit(0.18) : i % 3 == 1 ? leaf : moss);
        }
    }

    private static void Shelf(Mason m)
    {
        m.Block(0, 0.04f, -0.15f, 1.3f, 1.68f, 0.03f, pale);
        foreach (var x in new[] { -0.65f, 0.65f })
            m.Block(x, 0, 0, 0.07f, 1.72f, 0.34f, wood, null, 0.015f);
        m.Soft(0, 1.69f, 0, 1.44f, 0.07f, 0.38f, 0.03f, wood.Lit(0.12));
        foreach (var y in new[] { 0.04f, 0.44f, 0.86f, 1.28f })
            m.Block(0, y, 0.005f, 1.26f, 0.045f, 0.33f, wood.Lit(0.1), wood, 0.01f);
        foreach (var side in new[] { -1, 1 })
        {
            m.Block(side * 0.31f, 0.1f, 0.15f, 0.59f, 0.32f, 0.03f, pale, null, 0.01f);
            m.Ball(side * 0.07f, 0.27f, 0.175f, 0.022f, 0.022f, 0.02f, brass, 6, 4);
        }
        // Books stand on the boards' upper sides: a board at 0.44 is 0.045 thick, which gives
        // 0.485, and likewise 0.905 and 1.325. Move a board and these heights must move along.
        Books(m, -0.58f, 0.485f, 9, 1);
        Books(m, -0.58f, 0.905f, 5, 4);
        Books(m, -0.1f, 1.325f, 7, 2);
        // Between them stand things that tell of guests.
        Cup(m, 0.2f, 0.905f, 0.04f, Palette.Sun, false);
        m.Soft(0.45f, 0.905f, 0, 0.26f, 0.2f, 0.22f, 0.025f, cream);
        // The box's front is at 0.11, so a label centred at 0.112 and 0.004 thick just lies on it.
        m.Block(0.45f, 0.96f, 0.112f, 0.14f, 0.07f, 0.004f, Palette.Coral, null, 0);
        m.Turned([(0.485f, 0), (0.485f, 0.05f), (0.58f, 0.07f), (0.58f, 0)], 8, _ => Palette.Coral);
        var pot = m.At(-0.4f, 1.325f, 0.03f);
        pot.Turned([(0, 0), (0, 0.06f), (0.1f, 0.085f), (0.1f, 0)], 10, _ => Palette.White);
        for (var i = 0; i < 6; i++)
            Leaf(pot.At(0, 0.08f, 0), i * 60, i % 2 * 30 + 14, 0.2f, i % 2 == 0 ? leaf : moss);
    }

    /// <summary>Of different heights, the last leaning.</summary>
    private static void Books(Mason m, float x, float y, int count, int seed)
    {
        // The remainders stand in for chance: widths are 0.075, 0.09 or 0.105, heights 0.24 to
        // 0.33. With seed 1 the first book is 0.09 wide and 0.27 high, the second 0.075 and 0.24.
        // The seed must not be negative, as % keeps the sign and would index spines below zero.
        for (var i = 0; i < count; i++)
        {
            float width = 0.075f + (i * 5 + seed) % 3 * 0.015f, high = 0.24f + (i * 7 + seed) % 4 * 0.03f;
            var color = spines[(i * 3 + seed) % spines.Length];
            // The foot of the last book is moved 0.07 further, about what a book 0.3 high covers
            // sideways at 14 degrees, so that it leans without cutting through its neighbour.
            var book = i == count - 1 ? m.At(x + width / 2 + 0.07f, y, 0.02f).Leaning(14) : m.At(x + width / 2, y, 0.02f);
            book.Block(0, 0, 0, width, high, 0.22f, cream, color, 0.006f);
            book.Block(0, high * 0.68f, 0.111f, width, 0.03f, 0.002f, i % 2 == 0 ? brass : cream, null, 0);
            // x is the left edge of the next book, with a hair's gap; the caller's value stays as
            // it was.
            x += width + 0.004f;
        }
    }

    private static void Rug(Mason m)
    {
        m.Rod(new(0, 0, 0), new(0, 0.012f, 0), 1.2f, cream, 36);
        for (var i = 0; i < 28; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 28);
            // Lower than the rug's surface at 0.012, so only the outer halves of these discs show,
            // as a scalloped edge. They lie 1.2 * Tau / 28 = 0.27 apart, about their own width of
            // 0.26.
            m.Disc(sin * 1.2f, 0.01f, cos * 1.2f, 0.13f, Palette.Coral.Lit(0.3), 10);
        }
        // Each layer lies 0.002 above the last, because flat discs at one height would flicker
        // through each other.
        m.Disc(0, 0.014f, 0, 1.17f, cream, 36);
        m.Disc(0, 0.016f, 0, 1.08f, Palette.Teal.Lit(0.42), 36);
        m.Disc(0, 0.018f, 0, 0.98f, Palette.Teal.Lit(0.62), 36);
        for (var i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            m.Disc(sin * 0.8f, 0.02f, cos * 0.8f, 0.1f, cream, 10);
            m.Disc(sin * 0.8f, 0.022f, cos * 0.8f, 0.045f, Palette.Coral.Lit(0.3), 8);
        }
        // Shares height 0.02 with the cream dots, which is possible as they do not meet: this disc
        // ends at 0.6, the dots begin at 0.8 - 0.1 = 0.7.
        m.Disc(0, 0.02f, 0, 0.6f, cream, 28);
    }

    private static void Lamp(Mason m)
    {
        m.Turned([(0, 0), (0, 0.19f), (0.03f, 0.18f), (0.06f, 0.04f), (0.12f, 0.022f), (1.28f, 0.022f), (1.28f, 0)], 12, _ => deep);
        m.Ball(0, 0.62f, 0, 0.036f, 0.036f, 0.036f, brass, 8, 5);
        // Bands 0 and 5, the flat underside and top, take the lamp colour; the slanting wall
        // between is cream with a broad yellow band. The pole ends at 1.28, inside the shade.
        m.Turned([(1.2f, 0), (1.2f, 0.27f), (1.215f, 0.3f), (1.26f, 0.285f), (1.55f, 0.17f), (1.58f, 0.165f), (1.58f, 0)], 18,
            row => row switch { < 1 => Places.Lamp, 1 or 2 => cream, 3 => Palette.Sun.Lit(0.42), 4 => cream, _ => Places.Lamp }, 0.02f, 18);
        m.Rod(new(0.13f, 1.02f, 0.06f), new(0.13f, 1.22f, 0.06f), 0.006f, brass, 4);
        m.Ball(0.13f, 1.01f, 0.06f, 0.02f, 0.024f, 0.02f, brass, 6, 4);
    }

    /// <summary>Two cups are filled at once, others wait on its warm top.</summary>
    private static void Espresso(Mason m, SKColor color)
    {
        m.Soft(0, 0, -0.02f, 0.66f, 0.07f, 0.4f, 0.03f, iron);
        m.Soft(0, 0.06f, -0.11f, 0.62f, 0.3f, 0.2f, 0.05f, color);
        m.Soft(0, 0.28f, 0, 0.68f, 0.16f, 0.42f, 0.055f, color);
        m.Soft(0, 0.3f, 0.19f, 0.5f, 0.09f, 0.05f, 0.02f, cream);
        foreach (var x in new[] { -0.15f, 0.15f })
        {
            m.Rod(new(x, 0.21f, 0.08f), new(x, 0.29f, 0.08f), 0.05f, iron, 10);
            m.Rod(new(x, 0.235f, 0.1f), new(x, 0.225f, 0.27f), 0.018f, deep, 6);
            m.Ball(x, 0.345f, 0.22f, 0.022f, 0.022f, 0.012f, brass, 6, 4);
            Cup(m, x, 0.07f, 0.08f, cream, false);
        }
        // The machine's top is at 0.44, but a cup's body starts 0.012 above the height it is
        // given, so 0.43 puts it at 0.442, just on the top.
        foreach (var x in new[] { -0.2f, -0.06f, 0.08f, 0.22f })
            Cup(m, x, 0.43f, -0.04f, x < 0 ? cream : Palette.Sky, false);
    }

    /// <summary>
    /// Things are set down at y + 0.07, the wood's upper side: 0.79 for a top at 0.72, 0.85 for one
    /// at 0.78. The cream inlay rises 0.003 above that and hides their lowest edge. It leaves a
    /// border of 0.05 all round, so width and depth must be more than 0.1.
    /// </summary>
    private static void Top(Mason m, float y, float z, float width, float depth)
    {
        m.Soft(0, y, z, width, 0.07f, depth, 0.03f, wood.Lit(0.22));
        m.Block(0, y + 0.069f, z, width - 0.1f, 0.004f, depth - 0.1f, cream, null, 0);
    }

    /// <summary>A door in its frame with a handle.</summary>
    private static void Door(Mason m, float x, float y, float z, float width, float height, SKColor color)
    {
        // Gives the frame and its panel; brass handles and rails are added by the callers. The
        // frame's front is at z + 0.0125 and the panel reaches z + 0.017, so it stands out
        // slightly.
        m.Block(x, y, z, width, height, 0.025f, color.Lit(0.2), null, 0.008f);
        m.Block(x, y + 0.05f, z + 0.014f, width - 0.1f, height - 0.1f, 0.006f, color, null, 0);
    }

    private static void Machine(Mason m)
    {
        m.Block(0, 0.06f, 0, 1.5f, 0.66f, 0.58f, wood, null, 0.01f);
        m.Block(0, 0, -0.02f, 1.42f, 0.06f, 0.52f, deep);
        // Columns are 0.49 apart and doors 0.45 wide, which leaves gaps of 0.04. Door and drawer
        // take 0.1 to 0.46 and 0.49 to 0.69, below the top at 0.72.
        foreach (var x in new[] { -0.49f, 0, 0.49f })
        {
            Door(m, x, 0.1f, 0.295f, 0.45f, 0.36f, pale);
            Door(m, x, 0.49f, 0.295f, 0.45f, 0.2f, pale);
            m.Rod(new(x - 0.06f, 0.6f, 0.335f), new(x + 0.06f, 0.6f, 0.335f), 0.013f, brass, 6);
            m.Ball(x + 0.15f, 0.36f, 0.33f, 0.02f, 0.02f, 0.02f, brass, 6, 4);
        }
        Top(m, 0.72f, 0, 1.64f, 0.7f);
        Espresso(m.At(-0.34f, 0.79f, 0), Palette.Coral);
        // Beans in their mill, sugar and sweets in jars.
        m.Turned([(0.79f, 0), (0.79f, 0.08f), (0.96f, 0.07f), (0.97f, 0.05f), (1.12f, 0.1f), (1.14f, 0.1f), (1.16f, 0)], 10,
            row => row < 3 ? iron : row == 3 ? coffee : cream);
        for (var i = 0; i < 3; i++)
        {
            var jar = m.At(0.28f + i * 0.18f, 0.79f, -0.14f);
            // The function reads the loop's own i, which changes after this round, so the colours
            // depend on Turned asking for them before it returns.
            jar.Turned([(0, 0), (0, 0.07f), (0.17f, 0.07f), (0.17f, 0.075f), (0.2f, 0.075f), (0.2f, 0)], 10,
                row => row > 2 ? wood : i == 0 ? cream : i == 1 ? Palette.Rose : Palette.Sun.Lit(0.2));
        }
        Cup(m, 0.36f, 0.79f, 0.16f, Palette.Teal);
        Cup(m, 0.62f, 0.79f, 0.14f, Palette.Sun);
    }

    private static void Counter(Mason m)
    {
        // The body is centred at z = 0.22, not at 0, and the doors, top and everything on it are
        // shifted forward with it.
        m.Block(0, 0.07f, 0.22f, 2.76f, 0.71f, 0.5f, Palette.Teal, null, 0.01f);
        m.Block(0, 0, 0.2f, 2.68f, 0.07f, 0.46f, iron);
        for (var i = 0; i < 5; i++)
            Door(m, -1.08f + i * 0.54f, 0.13f, 0.475f, 0.5f, 0.58f, Palette.Teal.Lit(0.24));
        m.Rod(new(-1.3f, 0.14f, 0.56f), new(1.3f, 0.14f, 0.56f), 0.02f, brass, 6);
        Top(m, 0.78f, 0.24f, 2.92f, 0.64f);
        Espresso(m.At(-0.98f, 0.85f, 0.2f), Palette.Coral);
        // Cakes on two floors.
        var stand = m.At(0.98f, 0.85f, 0.24f);
        stand.Turned([(0, 0), (0, 0.1f), (0.02f, 0.03f), (0.06f, 0.03f), (0.06f, 0.27f), (0.085f, 0.28f), (0.08f, 0)], 18, _ => cream);
        // Starts at the lower plate's middle, 0.08, and carries the upper plate at 0.316, where
        // the round cake goes. Both heights are relative to the stand.
        stand.Turned([(0.08f, 0), (0.08f, 0.025f), (0.3f, 0.025f), (0.3f, 0.17f), (0.32f, 0.18f), (0.316f, 0)], 14, _ => cream);
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            // Six small cakes in three colours, so opposite ones match. They reach out to 0.18 +
            // 0.06 = 0.24, inside the plate's 0.27, and up to 0.16, well under the upper plate at
            // 0.3.
            stand.Ball(sin * 0.18f, 0.115f, cos * 0.18f, 0.06f, 0.045f, 0.06f, i % 3 == 0 ? Palette.Rose : i % 3 == 1 ? Palette.Sun : C("A9DCC8"), 7, 4);
        }
        Cake(stand, 0, 0.318f, 0, 0.11f, pale, Palette.Coral);
        // What there is today stands on a small board, beside the cakes.
        var board = m.At(-0.14f, 0.855f, 0.26f).Tipped(-14);
        board.Block(0, 0, 0, 0.3f, 0.3f, 0.025f, wood, null, 0.006f);
        // Drawn in the tilted board's frame, so slate and writing lean with it. Depths step
        // outwards: the wood ends at 0.0125, the slate at 0.015, the writing at 0.018.
        board.Block(0, 0.025f, 0.013f, 0.25f, 0.25f, 0.004f, C("3F5E5C"), null, 0);
        // Lines run downwards from 0.215 in steps of 0.05, the first in yellow as a heading. Odd
        // ones are 0.04 shorter and shifted by 0.02, so they are indented on the left while the
        // right ends stay level at 0.06.
        for (var i = 0; i < 4; i++)
            board.Block(-0.02f + i % 2 * 0.02f, 0.215f - i * 0.05f, 0.017f, 0.16f - i % 2 * 0.04f, 0.014f, 0.002f, i == 0 ? Palette.Sun : cream, null, 0);
        Cup(m, 0.36f, 0.85f, 0.4f, Palette.Sun);
        Cup(m, 0.56f, 0.85f, 0.36f, Palette.Teal);
        Bouquet(m, -0.44f, 0.85f, 0.16f);
    }
}
