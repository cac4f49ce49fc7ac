/*
 * Shapes the cafe's furniture in code and lists what there is: the cells a piece covers, how it is
 * offered and where students sit or stand at it. `Models` pairs a mesh name with the method that
 * builds it on a `Mason`; `All` refers to meshes by name, so the strings of both tables must
 * agree. `CafeRoom` walks `All` to write prefabs, seats and icons. A builder works in the piece's
 * own frame, which its seats share, so a model that is moved takes its seats out of place. Wall
 * pieces are shaped facing +z and turned by `Hung`.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Where a student is while she uses a piece, in its frame, and which movement she makes there.</summary>
public readonly record struct CafeSeat(float X, float Y, float Z, float Turn, string Movement = "Cafe_Sit");

/// <summary>
/// A piece of the cafe's furniture: its model, the cells that it covers, and what students do with it. `Role` is how the tables offer it:
/// "required" fills all seats or none, the others seat everybody that knows how.
/// </summary>
public sealed record CafePiece(string Name, string Mesh, int Width, int Height, string Role = "", CafeSeat[]? Seats = null,
    string Part = "", bool Hangs = false)
{
    /// <summary>
    /// Side of one cell. A piece of 3 by 1 cells gets 1.8 by 0.6, and template positions are
    /// multiplied by the same number, so another value asks for models of another size.
    /// </summary>
    public const float Cell = 0.6f;
}

/// <summary>What the cafe can be furnished with. Pieces for the floor look along +z, those for the wall along +x.</summary>
public static class CafePieces
{
    private static SKColor C(string text) => SKColor.Parse(text);

    private static readonly SKColor wood = C("C98A5A"), pale = C("E4BD8C"), dark = C("46526E"), glass = C("A9DCEA"), leaf = C("74B384"),
        cream = C("FFF6E4"), brass = C("F2B84B");

    /// <summary>Those that aren't needed in other places, too.</summary>
    public static readonly (string Name, Action<Mason> Build)[] Models =
    [
        ("Cafe_Bed", Bed), ("Cafe_Piano", Piano), ("Cafe_Tank", Tank), ("Cafe_Fish", Fish),
        ("Cafe_Radio", Radio), ("Cafe_FairAlbum", static m => Album(m, Palette.Coral)),
        ("Cafe_RaceAlbum", static m => Album(m, Palette.Teal)), ("Cafe_Lighthouse", Lighthouse),
        ("Cafe_Television", Television), ("Cafe_Window", Hung(Window)), ("Cafe_Picture", Hung(Picture)), ("Cafe_Clock", Hung(Clock)),
        ("Cafe_ClockHand", Hung(static m => m.Block(0, -0.03f, 0.075f, 0.028f, 0.2f, 0.012f, Palette.Coral, null, 0))),
        ("Cafe_CupShelf", Hung(CupShelf)), ("Cafe_Cushion", Cushion),
        ("Cafe_StreetLamp", static m => Places.Prop(m.At(0, 0, 0, 0, 0.62f), "Prop_Lamp")),
        ("Cafe_Blossom", static m => Potted(m, "Prop_Blossom", Palette.Coral)),
        ("Cafe_Pine", static m => Potted(m, "Prop_Pine", Palette.Teal)),
        ("Cafe_WindowPine", static m => Potted(m, "Prop_Pine", Palette.Sun)),
        ("Cafe_StageLight", StageLight),
        ("Cafe_LongChair", static m =>
        {
            // A block's second number is its underside and not its middle: the legs below run from
            // 0 to 0.24, just where the seat begins. The builders here rely on that when they
            // stack parts.
            m.Block(0, 0.24f, 0, 1.7f, 0.1f, 0.46f, Palette.Plum.Lit(0.25), null, 0.04f);
            foreach (var x in new[] { -0.72f, 0.72f })
                m.Block(x, 0, 0, 0.08f, 0.24f, 0.4f, wood);
        }),
    ];

    /// <summary>
    /// A seat's Y lifts or lowers the student, so the flat cushion has -0.16. Turn is in degrees
    /// about the upright axis: 8 and -8 turn two students on the sofa a little to each other, and
    /// 180 faces the piano, whose keys lie toward -z. Leave Seats null where nobody uses a piece,
    /// as an empty array would divide by zero in `WriteTimeline`. Trophies join at the end, with
    /// one cell and one string for both name and mesh.
    /// </summary>
    public static readonly CafePiece[] All =
    [
        new("Bench", "Cafe_Bench", 3, 1, "required", [new(0, 0.12f, 0.06f, 0)]),
        new("Blossom", "Cafe_Blossom", 2, 2), new("Lamp", "Cafe_StreetLamp", 1, 1), new("Vending", "Prop_Vending", 2, 2),
        new("Pine", "Cafe_Pine", 2, 2), new("WindowPine", "Cafe_WindowPine", 2, 2), new("StageLight", "Cafe_StageLight", 1, 1),
        new("LongChair", "Cafe_LongChair", 3, 1, "required", [new(0, 0.02f, 0.06f, 0)]),
        new("Table", "Cafe_Table", 2, 2), new("Chair", "Cafe_Chair", 1, 1, "required", [new(0, 0, 0.02f, 0)]),
        new("Sofa", "Cafe_Sofa", 3, 2, "required", [new(-0.34f, 0.06f, 0.1f, 8), new(0.34f, 0.06f, 0.1f, -8)]),
        new("Plant", "Cafe_Plant", 1, 1), new("Shelf", "Cafe_Shelf", 3, 1), new("Rug", "Cafe_Rug", 4, 4),
        new("FloorLamp", "Cafe_Lamp", 1, 1), new("Machine", "Cafe_Machine", 3, 2),
        new("Counter", "Cafe_Counter", 5, 2, "make", [new(0, 0, -0.3f, 0, "Cafe_Idle")]),
        new("Bed", "Cafe_Bed", 2, 4, "required", [new(0, 0.06f, 1, 0)]),
        new("Piano", "Cafe_Piano", 3, 2, "only", [new(-0.3f, 0.02f, 0.36f, 180), new(0.3f, 0.02f, 0.36f, 180)]),
        new("Tank", "Cafe_Tank", 3, 2, "only", [new(-0.56f, 0, 0.32f, 170, "Cafe_Idle"), new(0, 0, 0.36f, 180, "Cafe_Idle"),
            new(0.56f, 0, 0.32f, 190, "Cafe_Idle")], "Cafe_Fish"),
        new("FairAlbum", "Cafe_FairAlbum", 1, 1), new("RaceAlbum", "Cafe_RaceAlbum", 1, 1), new("Lighthouse", "Cafe_Lighthouse", 1, 1),
        new("Radio", "Cafe_Radio", 1, 1), new("Television", "Cafe_Television", 3, 1), new("Cushion", "Cafe_Cushion", 1, 1, "required",
            [new(0, -0.16f, 0.02f, 0)]),
        new("Window", "Cafe_Window", 3, 3, Hangs: true), new("Picture", "Cafe_Picture", 2, 2, Hangs: true),
        new("Clock", "Cafe_Clock", 1, 1, Part: "Cafe_ClockHand", Hangs: true), new("CupShelf", "Cafe_CupShelf", 3, 1, Hangs: true),
        .. Trophies.Models.Select(static trophy => new CafePiece(trophy.Name, trophy.Name, 1, 1)),
    ];

    /// <summary>Built as if it were looked at from ahead, its middle at the origin.</summary>
    private static Action<Mason> Hung(Action<Mason> build) => m => build(m.At(0, 0, 0, 90));

    private static void Potted(Mason m, string tree, SKColor pot)
    {
        // The last number is the radius at the second point, so the pot widens from 0.3 at the
        // floor to 0.38 at its rim.
        m.Rod(new(0, 0, 0), new(0, 0.34f, 0), 0.3f, pot, 14, 0.38f);
        m.Rod(new(0, 0.3f, 0), new(0, 0.35f, 0), 0.34f, Palette.Cocoa, 14);
        // The tree starts at 0.3 while the earth ends at 0.35, so its foot is sunk and no gap
        // shows under the trunk.
        Places.Prop(m.At(0, 0.3f, 0, 20, 0.66f), tree);
    }

    /// <summary>
    /// The head is at -z. The seat in `All` is at z 1 without a turn, so a student sits at the foot
    /// and looks away from the pillow.
    /// </summary>
    private static void Bed(Mason m)
    {
        m.Block(0, 0, 0, 1.14f, 0.2f, 2.3f, wood);
        m.Block(0, 0.18f, 0.02f, 1.06f, 0.16f, 2.2f, Palette.White, null, 0.06f);
        m.Block(0, 0.22f, 0.36f, 1.12f, 0.17f, 1.5f, Palette.Rose.Lit(0.25), null, 0.06f);
        m.Block(0, 0.3f, -0.82f, 0.74f, 0.16f, 0.4f, Palette.Sky.Lit(0.4), null, 0.07f);
        m.Block(0, 0, -1.12f, 1.16f, 0.74f, 0.08f, wood.Shade(), wood, 0.04f);
    }

    /// <summary>
    /// The instrument takes the rear of its cells and the stool the front. Heights depend on each
    /// other: the legs end at 0.44, where cheeks and key bed begin, and the keys lie on the bed's
    /// top at 0.54.
    /// </summary>
    private static void Piano(Mason m)
    {
        SKColor body = Palette.Navy.Lit(0.16), panel = Palette.Navy.Lit(0.3);
        m.Block(0, 0, -0.38f, 1.5f, 0.08f, 0.32f, Palette.Navy);
        m.Block(0, 0.06f, -0.4f, 1.46f, 1.02f, 0.3f, body, null, 0.01f);
        foreach (var x in new[] { -0.74f, 0.74f })
        {
            m.Soft(x, 0, -0.38f, 0.09f, 1.1f, 0.38f, 0.03f, body);
            // Cheeks hold the keys, turned legs the cheeks.
            m.Soft(x, 0.44f, -0.08f, 0.09f, 0.2f, 0.3f, 0.03f, body);
            // Each pair is a height and the radius there. The first radius of 0 closes the foot,
            // and the last height, 0.44, meets the cheek. Brass goes by row number, so a pair
            // added in between shifts which part gets it.
            m.At(x, 0, 0).Turned([(0, 0), (0, 0.036f), (0.05f, 0.042f), (0.1f, 0.026f), (0.3f, 0.04f), (0.36f, 0.024f), (0.44f, 0.042f)], 8,
                row => row is 2 or 5 ? brass : body);
        }
        m.Soft(0, 1.08f, -0.38f, 1.64f, 0.06f, 0.44f, 0.025f, panel);
        foreach (var x in new[] { -0.47f, 0, 0.47f })
        {
            m.Block(x, 0.14f, -0.25f, 0.42f, 0.28f, 0.015f, panel, null, 0);
            m.Block(x, 0.7f, -0.25f, 0.42f, 0.32f, 0.015f, panel, null, 0);
        }
        m.Block(0, 0.44f, -0.11f, 1.4f, 0.1f, 0.3f, body, null, 0.01f);
        m.Block(0, 0.54f, -0.235f, 1.4f, 0.05f, 0.03f, Palette.Coral, null, 0);
        // Three octaves of seven white keys, from -0.65 to 0.65. They are 0.065 apart and 0.058
        // wide, which leaves a gap of 0.007.
        for (var i = 0; i < 21; i++)
        {
            m.Block(-0.65f + i * 0.065f, 0.54f, -0.09f, 0.058f, 0.03f, 0.24f, cream, null, 0);
            // The third and seventh white key of an octave have no black one after them, which
            // gives the usual groups of two and three. The black key sits half a step on, at
            // -0.6175 instead of -0.65, and so covers the gap.
            if (i % 7 is not 2 and not 6 && i < 20)
                m.Block(-0.6175f + i * 0.065f, 0.565f, -0.14f, 0.034f, 0.025f, 0.14f, Palette.Ink, null, 0);
        }
        foreach (var x in new[] { -0.07f, 0, 0.07f })
            m.Soft(x, 0.05f, -0.18f, 0.04f, 0.02f, 0.12f, 0.008f, brass);
        // A song lies open on its stand.
        var song = m.At(0, 0.68f, -0.19f).Tipped(-10);
        song.Soft(0, 0, 0, 0.7f, 0.03f, 0.08f, 0.012f, brass);
        foreach (var side in new[] { -1, 1 })
        {
            song.Block(side * 0.135f, 0.03f, 0, 0.26f, 0.32f, 0.012f, Palette.White, null, 0);
            for (var i = 0; i < 4; i++)
            {
                song.Block(side * 0.135f, 0.075f + i * 0.07f, 0.008f, 0.2f, 0.012f, 0.002f, Palette.Slate.Lit(0.3), null, 0);
                // Spreads the notes over four places without chance: from the bottom up the left
                // page gets 0, 1, 2, 3 and the right one 2, 3, 0, 1. Adding 1 keeps the remainder
                // from falling below zero on the left, where `side` is -1.
                song.Block(side * 0.135f - 0.07f + (i * 5 + side + 1) % 4 * 0.045f, 0.073f + i * 0.07f, 0.01f, 0.024f, 0.032f, 0.002f,
                    Palette.Navy, null, 0);
            }
        }
        // On top: a beat, songs, and flowers for the player.
        m.At(-0.56f, 1.14f, -0.38f).Turned([(0, 0), (0, 0.085f), (0.03f, 0.085f), (0.22f, 0.03f), (0.24f, 0)], 4, row => row == 1 ? brass : wood);
        m.Rod(new(-0.56f, 1.17f, -0.3f), new(-0.52f, 1.35f, -0.33f), 0.008f, cream, 4);
        foreach (var (i, color) in new[] { Palette.Teal, cream, Palette.Coral }.Index())
            m.At(0.12f, 1.14f + i * 0.03f, -0.38f, i * 9 - 8).Block(0, 0, 0, 0.3f, 0.028f, 0.22f, color, null, 0);
        CafeBasics.Bouquet(m, 0.54f, 1.14f, -0.38f);
        m.Soft(0, 0.22f, 0.34f, 1.16f, 0.05f, 0.32f, 0.02f, body);
        foreach (var x in new[] { -0.28f, 0.28f })
            m.Soft(x, 0.255f, 0.34f, 0.55f, 0.07f, 0.3f, 0.03f, Palette.Coral.Lit(0.08), 0.01f);
        foreach (var (x, z) in new[] { (-0.5f, 0.24f), (0.5f, 0.24f), (-0.5f, 0.44f), (0.5f, 0.44f) })
            m.Rod(new(x, 0, z), new(x, 0.23f, z), 0.02f, body, 6, 0.034f);
    }

    /// <summary>
    /// Stands in the rear half of its cells, which leaves the front to three students looking in.
    /// The fish are a mesh of their own in the same frame, because they are animated while the tank
    /// stays still.
    /// </summary>
    private static void Tank(Mason m)
    {
        m.Block(0, 0, -0.34f, 1.62f, 0.5f, 0.46f, wood, wood.Shade());
        m.Block(0, 0.5f, -0.34f, 1.54f, 0.08f, 0.4f, Palette.Sand);
        // Seen from ahead and above it is open; the water is a blue floor with a rim.
        m.Block(0, 0.5f, -0.55f, 1.56f, 0.56f, 0.03f, C("6FB9C9"), null, 0);
        foreach (var x in new[] { -0.78f, 0.78f })
        {
            m.Block(x, 0.5f, -0.34f, 0.04f, 0.58f, 0.44f, Palette.White, null, 0);
            m.Block(x * 0.6f, 0.56f, -0.42f, 0.06f, 0.34f, 0.06f, leaf, null, 0.02f);
        }
        m.Block(0, 1.05f, -0.34f, 1.6f, 0.04f, 0.46f, dark, null, 0);
        m.Block(0, 0.5f, -0.13f, 1.56f, 0.06f, 0.03f, Palette.White, null, 0);
        m.Ball(-0.2f, 0.62f, -0.38f, 0.12f, 0.08f, 0.09f, Palette.Slate, 7, 4);
    }

    private static void Fish(Mason m)
    {
        for (var i = 0; i < 4; i++)
        {
            // Remainders scatter the four: heights alternate between 0.7 and 0.84, and depth
            // repeats after three. The clip `Cafe_Fish` moves them 0.16 to either side, so the
            // outermost nose comes to 0.42 + 0.16 + 0.075 = 0.655, short of the side wall's inner
            // face at 0.76.
            var (x, y, z) = (-0.42f + i * 0.28f, 0.7f + i % 2 * 0.14f, -0.38f + i % 3 * 0.07f);
            var color = i % 2 == 0 ? Palette.Coral : Palette.Sun;
            m.Ball(x, y, z, 0.075f, 0.045f, 0.03f, color, 8, 5);
            m.Block(x - 0.085f, y - 0.035f, z, 0.04f, 0.07f, 0.015f, color.Shade(), null, 0);
        }
    }

    /// <summary>On a cupboard for records.</summary>
    private static void Radio(Mason m)
    {
        foreach (var (x, z) in new[] { (-0.2f, -0.15f), (0.2f, -0.15f), (-0.2f, 0.15f), (0.2f, 0.15f) })
            m.Rod(new(x * 1.08f, 0, z * 1.08f), new(x, 0.1f, z), 0.016f, wood.Shade(), 6, 0.026f);
        m.Block(0, 0.09f, -0.17f, 0.46f, 0.36f, 0.03f, wood.Shade(), null, 0);
        foreach (var x in new[] { -0.23f, 0.23f })
            m.Block(x, 0.09f, 0, 0.04f, 0.36f, 0.38f, wood, null, 0.01f);
        m.Block(0, 0.09f, 0, 0.44f, 0.04f, 0.37f, wood, null, 0);
        m.Soft(0, 0.44f, 0, 0.54f, 0.05f, 0.44f, 0.02f, wood.Lit(0.18));
        // The last one was put back in haste.
        for (var i = 0; i < 8; i++)
            m.At(-0.185f + i * 0.046f, 0.13f, 0.01f).Leaning(i == 7 ? 9 : 0).Block(0, 0, i % 3 * 0.012f, 0.036f, 0.27f, 0.27f,
                (i % 5) switch { 0 => Palette.Teal, 1 => cream, 2 => Palette.Sun, 3 => Palette.Coral, _ => Palette.Sky }, null, 0);
        foreach (var x in new[] { -0.15f, 0.15f })
            m.Block(x, 0.485f, 0, 0.05f, 0.03f, 0.14f, dark, null, 0);
        m.Soft(0, 0.505f, 0, 0.48f, 0.3f, 0.22f, 0.06f, Palette.Coral);
        m.Soft(0, 0.535f, 0.1f, 0.42f, 0.24f, 0.03f, 0.012f, cream);
        m.Rod(new(-0.095f, 0.655f, 0.11f), new(-0.095f, 0.655f, 0.126f), 0.095f, brass, 16);
        m.Rod(new(-0.095f, 0.655f, 0.12f), new(-0.095f, 0.655f, 0.132f), 0.078f, dark, 14);
        // The middle bar is 0.13 long and the outer two 0.105, since i * i is 1 for both. That
        // keeps their corners inside the round speaker of radius 0.078.
        for (var i = -1; i < 2; i++)
            m.Block(-0.095f, 0.648f + i * 0.036f, 0.133f, 0.13f - i * i * 0.025f, 0.013f, 0.004f, pale, null, 0);
        // Its needle stands at the harbour's station.
        m.Block(0.105f, 0.675f, 0.116f, 0.16f, 0.07f, 0.008f, glass.Lit(0.3), null, 0);
        m.Block(0.125f, 0.675f, 0.122f, 0.014f, 0.07f, 0.004f, Palette.Coral, null, 0);
        foreach (var x in new[] { 0.06f, 0.15f })
        {
            m.Rod(new(x, 0.605f, 0.11f), new(x, 0.605f, 0.145f), 0.034f, brass, 10, 0.028f);
            m.Block(x, 0.605f, 0.146f, 0.01f, 0.026f, 0.003f, dark, null, 0);
        }
        m.Bent([new(-0.16f, 0.78f, 0), new(-0.14f, 0.86f, 0), new(0.14f, 0.86f, 0), new(0.16f, 0.78f, 0)], 0.016f, wood, 6);
        m.Rod(new(0.19f, 0.78f, -0.06f), new(0.27f, 1.1f, -0.06f), 0.009f, Palette.Slate, 5);
        m.Ball(0.27f, 1.11f, -0.06f, 0.02f, 0.02f, 0.02f, brass, 6, 4);
    }

    /// <summary>On a stand, open, with photos on both pages.</summary>
    private static void Album(Mason m, SKColor cover)
    {
        m.Rod(new(0, 0, 0), new(0, 0.05f, 0), 0.2f, wood, 12);
        m.Rod(new(0, 0.05f, 0), new(0, 0.56f, 0), 0.04f, wood, 8);
        m.Block(0, 0.56f, 0, 0.56f, 0.04f, 0.42f, wood);
        m.Block(0, 0.6f, 0, 0.54f, 0.03f, 0.4f, cover, null, 0.01f);
        // Mirrors a page with its two photos; the sign of `side` also picks the photos' colours.
        // Pages are 0.245 wide at 0.128 from the middle, which leaves a fold of 0.011.
        foreach (var side in new[] { -1, 1 })
        {
            m.Block(side * 0.128f, 0.63f, 0, 0.245f, 0.04f, 0.36f, Palette.White, null, 0.01f);
            m.Block(side * 0.128f, 0.67f, -0.075f, 0.17f, 0.008f, 0.12f, side < 0 ? glass : Palette.Sun, null, 0);
            m.Block(side * 0.128f, 0.67f, 0.085f, 0.17f, 0.008f, 0.12f, side < 0 ? Palette.Rose : leaf, null, 0);
        }
        m.Block(0.02f, 0.63f, 0.22f, 0.03f, 0.045f, 0.08f, cover.Shade(), null, 0);
    }

    private static void Lighthouse(Mason m)
    {
        m.Rod(new(0, 0, 0), new(0, 0.12f, 0), 0.27f, Palette.Slate, 9, 0.22f);
        // Each ring ends with the radius at which the next begins: 0.17 to 0.155, then 0.155 to
        // 0.14. The fourth ends at a height of 0.8, where the gallery sits, so a fifth would run
        // into the lamp.
        for (var i = 0; i < 4; i++)
            m.Rod(new(0, 0.12f + i * 0.17f, 0), new(0, 0.29f + i * 0.17f, 0), 0.17f - i * 0.015f, i % 2 == 0 ? Palette.White : Palette.Coral, 14,
                0.155f - i * 0.015f);
        m.Rod(new(0, 0.8f, 0), new(0, 0.84f, 0), 0.17f, dark, 14);
        m.Rod(new(0, 0.84f, 0), new(0, 0.98f, 0), 0.09f, Palette.Sun.Lit(0.3), 12);
        m.Rod(new(0, 0.98f, 0), new(0, 1.12f, 0), 0.13f, Palette.Coral, 12, 0.02f);
    }

    private static void Television(Mason m)
    {
        m.Block(0, 0, 0, 1.6f, 0.34f, 0.44f, wood, wood.Shade());
        foreach (var x in new[] { -0.4f, 0.4f })
            m.Block(x, 0.06f, 0.22f, 0.7f, 0.22f, 0.02f, pale);
        // The set begins at 0.4, a hundredth below the top of the foot that is built last, so no
        // slit shows between them.
        m.Block(0, 0.4f, 0, 1.2f, 0.74f, 0.1f, dark, null, 0.03f);
        m.Block(0, 0.46f, 0.045f, 1.08f, 0.62f, 0.02f, glass, null, 0);
        m.Block(-0.2f, 0.46f, 0.06f, 0.14f, 0.62f, 0.005f, glass.Lit(0.4), null, 0);
        m.Block(0, 0.34f, 0, 0.4f, 0.07f, 0.18f, dark);
    }

    private static void Cushion(Mason m)
    {
        m.Block(0, 0, 0, 0.5f, 0.13f, 0.5f, Palette.Sun, null, 0.06f);
        m.Ball(0, 0.13f, 0, 0.04f, 0.02f, 0.04f, Palette.Coral, 8, 4);
    }

    private static void StageLight(Mason m)
    {
        m.Rod(new(0, 0, 0), new(0, 0.04f, 0), 0.24f, dark, 12);
        m.Rod(new(0, 0, 0), new(0, 1.4f, 0), 0.025f, dark, 6);
        m.Rod(new(0, 1.36f, -0.14f), new(0, 1.5f, 0.14f), 0.12f, Palette.Plum, 12, 0.17f);
        // The pane follows the housing's slope, 0.005 over 0.01 like 0.14 over 0.28, and its
        // radius of 0.15 stays inside the mouth's 0.17. Tilt both together.
        m.Rod(new(0, 1.5f, 0.14f), new(0, 1.505f, 0.15f), 0.15f, C("FFF3CF"), 12);
    }

    /// <summary>Half of what a window's glass measures both ways between its curtains.</summary>
    public const float Glass = 0.62f;

    /// <summary>A window on hills, its curtains drawn aside, flowers on its sill.</summary>
    private static void Window(Mason m)
    {
        // Shaped around its middle, so the frame runs from -0.76 to 0.76. The flat layers that
        // follow differ by 0.001 in z, which decides what covers what; surfaces at equal depth
        // would flicker.
        m.Block(0, -0.76f, 0.03f, 1.5f, 1.52f, 0.06f, Palette.White);
        m.Block(0, -0.66f, 0.05f, 1.3f, 1.32f, 0.04f, glass, null, 0);
        m.Block(0, -0.3f, 0.051f, 1.3f, 0.34f, 0.04f, glass.Lit(0.45), null, 0);
        m.Block(0, -0.66f, 0.052f, 1.3f, 0.36f, 0.04f, leaf.Lit(0.3), null, 0);
        m.Ball(-0.3f, -0.34f, 0.07f, 0.36f, 0.16f, 0.006f, leaf.Lit(0.3), 14, 6);
        m.Ball(0.34f, -0.38f, 0.072f, 0.3f, 0.14f, 0.006f, leaf, 14, 6);
        foreach (var (x, y, size) in new[] { (-0.2f, 0.36f, 0.09f), (-0.09f, 0.34f, 0.07f), (0.26f, 0.2f, 0.08f), (0.36f, 0.19f, 0.06f) })
            m.Ball(x, y, 0.07f, size, size * 0.6f, 0.006f, Palette.White, 10, 5);
        // The two bars cut the glass into four panes, and the picture in `CafeRoom.WriteSunlight`
        // shows as many.
        m.Block(0, -0.66f, 0.08f, 0.06f, 1.32f, 0.04f, Palette.White, null, 0);
        m.Block(0, -0.03f, 0.08f, 1.3f, 0.06f, 0.04f, Palette.White, null, 0);
        m.Soft(0, -0.83f, 0.11f, 1.7f, 0.08f, 0.24f, 0.03f, wood);
        m.Soft(0, -0.76f, 0.15f, 0.74f, 0.12f, 0.13f, 0.025f, pale);
        for (var i = 0; i < 7; i++)
        {
            m.Ball(-0.3f + i * 0.1f, -0.61f, 0.15f, 0.07f, 0.07f, 0.06f, leaf, 7, 4);
            m.Ball(-0.3f + i * 0.1f, -0.55f + i % 2 * 0.03f, 0.19f, 0.035f, 0.035f, 0.03f, i % 2 == 0 ? Palette.White : Palette.Rose, 6, 4);
        }
        // Draws a curtain and its mirror image. The four folds spread over 0.27 at the top, are
        // gathered to 0.084 at the band and open to 0.15 at the bottom.
        foreach (var side in new[] { -1, 1 })
        {
            // Each fold hangs straight down to the band that holds them.
            for (var i = 0; i < 4; i++)
                m.Bent([new(side * (0.8f - i * 0.09f), 0.8f, 0.13f), new(side * (0.8f - i * 0.075f), 0.3f, 0.14f),
                    new(side * (0.81f - i * 0.028f), -0.22f, 0.14f), new(side * (0.82f - i * 0.05f), -0.76f, 0.13f)], 0.052f,
                    i % 2 == 0 ? Palette.Coral.Lit(0.12) : Palette.Coral.Lit(0.24), 7);
            m.Soft(side * 0.77f, -0.26f, 0.14f, 0.21f, 0.06f, 0.14f, 0.025f, Palette.Sun);
            m.Ball(side * 0.96f, 0.84f, 0.13f, 0.045f, 0.045f, 0.045f, wood, 8, 5);
        }
        m.Rod(new(-0.95f, 0.84f, 0.13f), new(0.95f, 0.84f, 0.13f), 0.025f, wood, 6);
    }

    /// <summary>A boat before the harbour's sun.</summary>
    private static void Picture(Mason m)
    {
        m.Block(0, -0.44f, 0.03f, 1.1f, 0.88f, 0.05f, wood, null, 0.015f);
        m.Block(0, -0.38f, 0.035f, 0.98f, 0.76f, 0.05f, Palette.White, null, 0);
        m.Block(0, -0.3f, 0.037f, 0.82f, 0.6f, 0.05f, C("FBD9B4"), null, 0);
        // With its centre at -0.02 and a radius of 0.15 the sun reaches below the horizon at
        // -0.04. The sea, built next with its front at 0.067, hides that part.
        m.Ball(0.16f, -0.02f, 0.063f, 0.15f, 0.15f, 0.004f, Palette.Sun, 16, 6);
        m.Block(0, -0.3f, 0.042f, 0.82f, 0.26f, 0.05f, C("5FB3C0"), null, 0);
        for (var i = 0; i < 3; i++)
            m.Block(0.14f - i * 0.04f, -0.12f - i * 0.07f, 0.069f, 0.24f - i * 0.05f, 0.018f, 0.002f, Palette.Sun.Lit(0.5), null, 0);
        m.Block(-0.18f, -0.1f, 0.07f, 0.28f, 0.06f, 0.01f, Palette.Coral, null, 0);
        // Both sails are single triangles whose corners run counter-clockwise as seen from the
        // front.
        m.Facet(Palette.White, new(-0.17f, -0.02f, 0.078f), new(0, -0.02f, 0.078f), new(-0.17f, 0.24f, 0.078f));
        m.Facet(Palette.Paper, new(-0.3f, -0.02f, 0.078f), new(-0.19f, -0.02f, 0.078f), new(-0.19f, 0.18f, 0.078f));
    }

    private static void Clock(Mason m)
    {
        // The minute hand is a mesh of its own, `Cafe_ClockHand`, shaped around the same origin so
        // that a clip can turn it about the clock's middle.
        m.Rod(new(0, 0, 0), new(0, 0, 0.05f), 0.26f, wood, 20);
        m.Rod(new(0, 0, 0.05f), new(0, 0, 0.06f), 0.21f, Palette.White, 20);
        for (var i = 0; i < 4; i++)
        {
            // Sine for x and cosine for y start the marks at the top and go clockwise: i = 1 gives
            // (0.17, 0). The 0.015 taken off is half a mark's height, as a block is placed by its
            // underside.
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 2);
            m.Block(sin * 0.17f, cos * 0.17f - 0.015f, 0.062f, 0.03f, 0.03f, 0.01f, Palette.Navy, null, 0);
        }
        m.Block(0.05f, -0.012f, 0.066f, 0.12f, 0.024f, 0.01f, Palette.Navy, null, 0);
    }

    private static void CupShelf(Mason m)
    {
        m.Block(0, -0.2f, 0.13f, 1.6f, 0.05f, 0.26f, wood);
        foreach (var x in new[] { -0.6f, 0.6f })
            m.Block(x, -0.28f, 0.08f, 0.05f, 0.1f, 0.16f, wood.Shade());
        // The cups stand on the board's top at -0.15, from -0.62 to 0.63 in steps of 0.25. Colours
        // repeat after four, so the fifth is coral again.
        for (var i = 0; i < 6; i++)
            m.Rod(new(-0.62f + i * 0.25f, -0.15f, 0.13f), new(-0.62f + i * 0.25f, 0, 0.13f), 0.06f,
                (i % 4) switch { 0 => Palette.Coral, 1 => Palette.White, 2 => Palette.Sun, _ => Palette.Teal }, 10, 0.075f);
    }
}
