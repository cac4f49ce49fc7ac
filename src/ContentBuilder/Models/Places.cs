/*
 * Builds the models of props, map tiles, houses and whole scenes out of simple solids. Two tables
 * pair a name with an action that draws on a Mason, and Build runs one such action on a fresh
 * Solid and hands that back. Bigger things reuse smaller ones: scenes fetch props by name through
 * Prop, streets are rows of houses, and map tiles carry trees and houses shrunk through Mason.At.
 * Variety comes from remainders of loop counters and from seeded random numbers, so a model comes
 * out alike on each run. The shared colours are static fields that the actions read while they
 * run.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The things that stand in the game's places, in metres, and whole grounds put together from them. A battle runs
/// along +z, and cameras look that way: a map's first row and a room's walls lie ahead.
/// </summary>
public static class Places
{
    /// <summary>
    /// Parse throws on malformed text. For a colour in a static field that breaks the whole class
    /// at its first use; for one inside a build action it shows up no sooner than that model is
    /// built.
    /// </summary>
    private static SKColor C(string text) => SKColor.Parse(text);

    /// <summary>Windows and lamps, which shine at night.</summary>
    internal static readonly SKColor Glass = C("8CC4D4"), Lamp = C("FFF3CF");

    /// <summary>Paper with a small fire behind it: it shines at night, but lights nothing else.</summary>
    internal static readonly SKColor[] Lampions = [C("FFB347"), C("F9713E"), C("FFD873"), C("F58CA0")];

    /// <summary>
    /// Static fields are set in the order they are written, so glass, which copies Glass, has to
    /// stay below it.
    /// </summary>
    private static readonly SKColor stone = C("E6DCC8"), curb = C("C9BCA4"), grass = C("9CCB93"), water = C("5FB3C0"),
        wood = C("C98A5A"), glass = Glass, dark = C("46526E");
    /// <summary>
    /// House picks from here by seed % 6. With fewer than six entries that index would run past the
    /// end, and a seventh would not be chosen until the 6 is changed as well.
    /// </summary>
    private static readonly SKColor[] walls = [C("F4EBDD"), C("F1D7BD"), C("E3ECEA"), C("F3CDB9"), C("D3E3E6"), C("F5E2AE")];
    /// <summary>
    /// Both House and the drinks in Vending take a remainder of 6 into this list, so its length and
    /// those two places have to change together.
    /// </summary>
    private static readonly SKColor[] roofs = [C("E8735A"), C("D9604C"), C("2E8C93"), C("F2B84B"), C("B4574F"), C("5B7FA6")];

    /// <summary>
    /// Prop finds entries here by name, so a renamed entry must also be renamed where scenes ask
    /// for it, including the "Hex_" names that Campaign puts together from its map letters. The
    /// spread lists of the other classes are read once, when this table is set up; the actions
    /// themselves run later.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Props =
    [
        ("Cover_Barrier", m =>
        {
            m.Block(0, 0, 0, 1.5f, 0.14f, 0.5f, curb);
            m.Block(0, 0.12f, 0, 1.44f, 0.58f, 0.26f, Palette.White, stone, 0.07f);
            // The blocks are 0.28 deep against the barrier's 0.26, so they stand out 0.01 at front
            // and back and show from both sides.
            for (var i = 0; i < 3; i++)
                m.Block(-0.48f + i * 0.48f, 0.34f, 0, 0.2f, 0.2f, 0.28f, Palette.Coral);
        }),
        ("Cover_Crates", m => { Crate(m.At(-0.36f, 0, 0, 6)); Crate(m.At(0.38f, 0, 0.04f, -9)); Crate(m.At(0.02f, 0.66f, 0, 17, 0.8f)); }),
        ("Cover_Planter", Planter), ("Cover_Bottles", FogGround.Cover), ("Cover_Seeds", WindGround.Cover),
        ("Cover_Sandbags", m =>
        {
            // Rows hold 4, 3 and 4 bags. The middle row starts 0.2 further in, half a bag's
            // spacing, so its bags lie over the joints at -0.4, 0 and 0.4. Rows are 0.2 apart
            // while bags are 0.26 high, which lets them sink into each other.
            for (var row = 0; row < 3; row++)
                for (var i = 0; i < 4 - row % 2; i++)
                    m.Ball(-0.6f + row % 2 * 0.2f + i * 0.4f, 0.13f + row * 0.2f, 0, 0.24f, 0.13f, 0.19f,
                        i % 2 == 0 ? Palette.Sand : Palette.Sand.Shade().Lit(0.2), 8, 5);
        }),
        ("Cover_Debris", m =>
        {
            // Remainders scatter the pieces without random numbers. For i = 2, 82 / 78 puts x at
            // about 0.43, 8 / 110 puts z at about -0.13, and the piece is turned by 74 degrees.
            for (var i = 0; i < 9; i++)
                m.At(-0.62f + i * 41 % 100 / 78f, 0, -0.2f + i * 29 % 50 / 110f, i * 37).Block(0, 0, 0, 0.16f + i % 3 * 0.07f,
                    0.07f + i % 4 * 0.03f, 0.14f, i % 3 == 0 ? stone : i % 3 == 1 ? curb : wood);
        }),
        // What flies in battles, ahead along z.
        ("Shot_Grenade", m =>
        {
            m.Ball(0, 0, 0, 0.1f, 0.1f, 0.1f, Palette.Teal.Shade(), 10, 7);
            m.Rod(new(0, 0.07f, 0), new(0, 0.15f, 0), 0.035f, Palette.Slate, 8);
            m.Ball(0, 0.16f, 0, 0.03f, 0.03f, 0.03f, Palette.Coral, 6, 4);
        }),
        ("Shot_Rocket", m =>
        {
            m.Rod(new(0, 0, -0.2f), new(0, 0, 0.14f), 0.06f, Palette.White, 10);
            m.Rod(new(0, 0, 0.14f), new(0, 0, 0.27f), 0.06f, Palette.Coral, 10, 0.01f);
            m.Rod(new(0, 0, -0.5f), new(0, 0, -0.2f), 0.015f, Palette.Sun.Lit(0.4), 8, 0.05f);
        }),
        ("Shot_Orb", m => m.Ball(0, 0, 0, 0.09f, 0.09f, 0.09f, Palette.Leaf.Lit(0.5), 10, 7)),
        ("Shot_Lampion", m =>
        {
            m.Ball(0, 0, 0, 0.3f, 0.34f, 0.3f, Palette.Sun.Lit(0.2), 12, 8);
            m.Rod(new(0, 0.28f, 0), new(0, 0.38f, 0), 0.15f, Palette.Coral, 12);
            m.Rod(new(0, -0.38f, 0), new(0, -0.28f, 0), 0.15f, Palette.Coral, 12);
            // Three tassels, at x = -0.06, 0 and 0.06, hang from the underside of the lower cap at
            // -0.38.
            for (var i = 0; i < 3; i++)
                m.Rod(new(-0.06f + i * 0.06f, -0.58f, 0), new(-0.06f + i * 0.06f, -0.38f, 0), 0.02f, Palette.Coral, 6);
        }),
        ("Cover_Counter", m =>
        {
            m.Block(0, 0, 0, 1.7f, 0.82f, 0.5f, Palette.Teal);
            m.Block(0, 0.82f, 0, 1.86f, 0.08f, 0.62f, Palette.White);
            // The counter's front face is at z = 0.25. Panels centred on 0.26 and 0.03 deep start
            // inside it and stand out by 0.025, so no gap can open behind them.
            for (var i = 0; i < 4; i++)
                m.Block(-0.6f + i * 0.4f, 0.12f, 0.26f, 0.32f, 0.56f, 0.03f, Palette.Teal.Lit(0.2));
        }),
        ("Cover_Car", Car),
        ("Item_Supply", m =>
        {
            m.Block(0, 0, 0, 0.5f, 0.34f, 0.36f, Palette.White, Palette.White, 0.05f);
            m.Block(0, 0.08f, 0, 0.12f, 0.2f, 0.38f, Palette.Coral);
            m.Block(0, 0.33f, 0, 0.22f, 0.03f, 0.07f, Palette.Coral);
            m.Block(0, 0.33f, 0, 0.07f, 0.03f, 0.22f, Palette.Coral);
        }),
        ("Item_Hatbox", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.3f, 0), 0.25f, Palette.Coral.Lit(0.3), 18);
            m.Rod(new(0, 0.27f, 0), new(0, 0.37f, 0), 0.28f, Palette.White, 18);
            m.Block(0, 0.02f, 0, 0.08f, 0.36f, 0.575f, Palette.Teal);
            m.Ball(-0.08f, 0.42f, 0, 0.09f, 0.05f, 0.06f, Palette.Teal, 8, 5);
            m.Ball(0.08f, 0.42f, 0, 0.09f, 0.05f, 0.06f, Palette.Teal, 8, 5);
        }),
        // Ahead along z.
        ("Rover_Turret", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.1f, 0), 0.34f, dark, 14);
            m.Block(0, 0.1f, -0.04f, 0.52f, 0.3f, 0.56f, Palette.Sun, Palette.White, 0.08f);
            m.Ball(0, 0.42f, -0.16f, 0.09f, 0.07f, 0.09f, Palette.Coral, 8, 5);
        }),
        ("Rover_Barrel", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0, 0.62f), 0.07f, Palette.Slate, 10);
            m.Rod(new(0, 0, 0.56f), new(0, 0, 0.74f), 0.1f, dark, 10);
        }),
        ("Heli_Body", Helicopter.Body), ("Heli_Rotor", Helicopter.Rotor), ("Heli_Tail", m => Helicopter.Rotor(m.At(0, 0, 0, 0, 0.24f))),
        .. Trophies.Models, .. MapPieces.Models, .. BoardPieces.Models, .. TowerPieces.Models,
        ("Cover_Wall", m =>
        {
            m.Block(0, 0, 0, 1.6f, 1.55f, 0.34f, stone, C("D8C7A8"));
            m.Block(0, 1.55f, 0, 1.74f, 0.12f, 0.46f, curb);
            // The bricks' x comes from a remainder, between -0.6 and about 0.52, so with half a
            // brick's width of 0.15 they stay within the wall's half width of 0.8. The highest
            // ends at 1.44, under the cap at 1.55.
            for (var i = 0; i < 7; i++)
                m.Block(-0.6f + i * 37 % 100 / 76f, 0.18f + i * 0.19f, 0.175f, 0.3f, 0.12f, 0.02f, C("C4B08C"));
        }),
        ("Shadow", m => m.Rod(new(0, -0.02f, 0), new(0, 0.032f, 0), 0.26f, C("8FA39F"), 20)),
        ("Prop_Tree", m => Tree(m, C("7FC08D"))), ("Prop_Blossom", m => Tree(m, C("F0AAB2"))),
        ("Prop_Pine", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.5f, 0), 0.1f, Palette.Cocoa);
            // Three cones, each 0.9 high and starting 0.55 above the last, overlap by 0.35. The
            // lowest begins at 0.4, below the trunk's end at 0.5, which hides the joint; the top
            // ends at 2.4.
            for (var i = 0; i < 3; i++)
                m.Rod(new(0, 0.4f + i * 0.55f, 0), new(0, 1.3f + i * 0.55f, 0), 0.66f - i * 0.15f, C("5FA07C").Lit(i * 0.08), 10, 0.02f);
        }),
        ("Prop_Lamp", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.2f, 0), 0.12f, Palette.Navy);
            m.Rod(new(0, 0, 0), new(0, 2.7f, 0), 0.045f, Palette.Navy);
            m.Rod(new(-0.34f, 2.55f, 0), new(0.34f, 2.55f, 0), 0.03f, Palette.Navy, 6);
            foreach (var x in new[] { -0.34f, 0.34f })
                m.Ball(x, 2.72f, 0, 0.13f, 0.15f, 0.13f, Lamp);
        }),
        ("Prop_Bench", m =>
        {
            foreach (var x in new[] { -0.55f, 0.55f })
                m.Block(x, 0, 0, 0.08f, 0.4f, 0.4f, dark);
            for (var i = 0; i < 3; i++)
                m.Block(0, 0.4f, -0.14f + i * 0.14f, 1.4f, 0.05f, 0.11f, wood);
            for (var i = 0; i < 2; i++)
                m.Block(0, 0.56f + i * 0.15f, -0.2f, 1.4f, 0.1f, 0.04f, wood);
        }),
        ("Prop_Vending", Vending),
        ("Prop_Cone", m =>
        {
            m.Block(0, 0, 0, 0.42f, 0.05f, 0.42f, Palette.Coral);
            // Each piece starts with the radius at which the one below ends (0.09, then 0.06), so
            // the outline runs on smoothly through the colours. Change one radius and its
            // neighbour must follow.
            m.Rod(new(0, 0.04f, 0), new(0, 0.3f, 0), 0.15f, Palette.Coral, 10, 0.09f);
            m.Rod(new(0, 0.28f, 0), new(0, 0.42f, 0), 0.09f, Palette.White, 10, 0.06f);
            m.Rod(new(0, 0.42f, 0), new(0, 0.55f, 0), 0.06f, Palette.Coral, 10, 0.03f);
        }),
        ("Prop_Boat", Boat),
        ("Prop_Container", m =>
        {
            m.Block(0, 0, 0, 2.3f, 2.2f, 4.8f, Palette.Teal, Palette.Teal, 0.08f);
            // Nine ribs run from z = -2.1 to 2.06 along both long sides. The sides lie at x = 1.15
            // and the ribs reach from 1.13 to 1.19, so they are rooted in the wall.
            for (var i = 0; i < 9; i++)
            {
                m.Block(1.16f, 0.15f, -2.1f + i * 0.52f, 0.06f, 1.9f, 0.2f, Palette.Teal.Lit(0.14));
                m.Block(-1.16f, 0.15f, -2.1f + i * 0.52f, 0.06f, 1.9f, 0.2f, Palette.Teal.Lit(0.14));
            }
        }),
        .. CafeBasics.Models, .. CafePieces.Models, .. CafeThemes.Models,
        // Pieces of the campaign map.
        ("Hex_Plain", Meadow), ("Hex_Stone", m => Hex(m, stone, 0.2f)), ("Hex_Water", m => Hex(m, water, 0.1f)),
        ("Hex_Sand", m => Hex(m, Palette.Sand.Lit(0.3), 0.18f)),
        ("Hex_Start", m =>
        {
            Hex(m, Palette.Sky, 0.2f);
            // Lifted by 0.2, the height just given to Hex; the two numbers belong together.
            m.At(0, 0.2f, 0).Prism(0.52f, 0.05f, 6, Palette.Teal.Lit(0.3), Palette.Teal, 0.02f);
        }),
        ("Hex_Boss", m =>
        {
            Hex(m, C("E9A391"), 0.2f);
            m.At(0, 0.2f, 0).Prism(0.52f, 0.05f, 6, Palette.Coral, Palette.Coral.Shade(), 0.02f);
        }),
        ("Hex_Forest", m =>
        {
            Hex(m, grass, 0.2f);
            // Trees are about 2.4 high at full size, so a scale of 0.28 makes this one about 0.67.
            // Different turns keep the three from looking like copies.
            Tree(m.At(-0.2f, 0.2f, 0.1f, 0, 0.28f), C("7FC08D"));
            Tree(m.At(0.26f, 0.2f, -0.2f, 40, 0.36f), C("74B384"));
            Tree(m.At(0.2f, 0.2f, 0.34f, 80, 0.24f), C("8CC596"));
        }),
        ("Hex_Town", m =>
        {
            Hex(m, stone, 0.2f);
            // At a scale of 0.11 a house 4 wide takes 0.44 of the tile. The last number is the
            // seed: 0 gives a flat roof with things on it and an awning, 1 a gable, 3 a flat roof
            // without an awning.
            House(m.At(-0.2f, 0.2f, -0.1f, 20, 0.11f), 4, 2, 4, 0);
            House(m.At(0.3f, 0.2f, 0.05f, -14, 0.1f), 4, 3, 4, 1);
            House(m.At(0, 0.2f, 0.42f, 4, 0.09f), 4, 2, 4, 3);
        }),
        ("Map_Flag", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 1.1f, 0), 0.03f, Palette.Cocoa, 6);
            m.Block(0.26f, 0.7f, 0, 0.5f, 0.34f, 0.03f, Palette.Coral);
            m.Ball(0, 1.12f, 0, 0.05f, 0.05f, 0.05f, Palette.Sun);
        }),
        ("Map_Chest", MapPieces.Chest),
        ("Map_Warp", m =>
        {
            // Discs with radii 0.42, 0.31 and 0.2 stand 0.09 apart but are 0.07 high, which leaves
            // a gap of 0.02 between them.
            for (var i = 0; i < 3; i++)
                m.At(0, i * 0.09f, 0).Prism(0.42f - i * 0.11f, 0.07f, 12, Palette.Plum.Lit(0.2 + i * 0.2), Palette.Plum, 0.02f);
        }),
    ];

    /// <summary>
    /// The café is turned by half a circle because Cafe puts its walls at -z and -x, whereas
    /// cameras look along +z. The cast on the stages' action is needed, as a lambda inside a tuple
    /// has no type of its own here.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Grounds =
    [
        .. Stages.All.Select(static stage => (stage.Name, (Action<Mason>)(mason => stage.Build(Ground.Plain(mason))))),
        ("Map_Campaign", Campaign), ("Lobby_Cafe", m => Cafe(m.At(0, 0, 0, 180))),
    ];

    /// <summary>
    /// The colour list comes from the caller and is given to the solid before the action runs, as
    /// building is what uses colours. Drawing starts from the identity matrix, so coordinates in an
    /// action are the model's own.
    /// </summary>
    public static Solid Build(Action<Mason> build, List<SKColor> colors, float error = 0)
    {
        var solid = new Solid { Colors = colors, Error = error };
        build(new Mason(solid, Matrix4x4.Identity));
        return solid;
    }

    /// <summary>
    /// Searches the table from its start, so the first of two equal names wins. A name that isn't
    /// there makes First throw, which stops the build instead of leaving a hole in the scene.
    /// </summary>
    internal static void Prop(Mason m, string name) => Props.First(prop => prop.Name == name).Build(m);

    private static void Planter(Mason m)
    {
        m.Block(0, 0, 0, 1.5f, 0.44f, 0.6f, C("E2A07F"), C("CF8462"), 0.04f);
        m.Block(0, 0.36f, 0, 1.58f, 0.1f, 0.68f, C("EBB091"), C("D98C6C"), 0.03f);
        for (var i = 0; i < 5; i++)
            m.Leaves(-0.56f + i * 0.28f, 0.6f + i % 2 * 0.05f, i % 2 * 0.1f - 0.05f, 0.29f, i % 2 == 0 ? C("74B384") : C("86C293"));
        // The remainder spreads the flowers over four depths, -0.195, -0.065, 0.065 and 0.195,
        // while x moves on by 0.18, so they don't stand in one line.
        for (var i = 0; i < 8; i++)
            m.Ball(-0.62f + i * 0.18f, 0.82f + i % 3 * 0.03f, (i * 5 % 4 - 1.5f) * 0.13f, 0.055f, 0.05f, 0.055f,
                i % 3 == 0 ? Palette.White : i % 3 == 1 ? Palette.Rose : Palette.Sun, 6, 4);
    }

    /// <summary>
    /// The body is 0.66 high, which is why the upper crate of Cover_Crates starts at y = 0.66.
    /// </summary>
    private static void Crate(Mason m)
    {
        m.Block(0, 0, 0, 0.66f, 0.66f, 0.66f, wood.Shade().Lit(0.1));
        // One sign serves both directions: the first block lies along the front or back, the
        // second along the left or right side. The upper battens start at 0.56 and are 0.1 high,
        // so they end level with the body.
        foreach (var s in new[] { -1, 1 })
            foreach (var y in new[] { 0.0f, 0.56f })
            {
                m.Block(0, y, s * 0.32f, 0.7f, 0.1f, 0.06f, wood.Lit(0.12), wood, 0.015f);
                m.Block(s * 0.32f, y, 0, 0.06f, 0.1f, 0.7f, wood.Lit(0.12), wood, 0.015f);
            }
        foreach (var x in new[] { -1, 1 })
            foreach (var z in new[] { -1, 1 })
                m.Block(x * 0.32f, 0, z * 0.32f, 0.09f, 0.68f, 0.09f, wood.Lit(0.12), wood, 0.015f);
    }

    /// <summary>
    /// The four clumps of leaves overlap around the trunk's top at 1.1. The highest has its centre
    /// at 1.78 and a radius of 0.62, which makes the tree about 2.4 high; the map tiles' scales
    /// build on that.
    /// </summary>
    internal static void Tree(Mason m, SKColor leaf)
    {
        m.Rod(new(0, 0, 0), new(0.03f, 1.1f, 0), 0.12f, Palette.Cocoa.Lit(0.12), 8, 0.08f);
        foreach (var (x, y, z, r) in new[] { (0f, 1.78f, 0f, 0.62f), (-0.43f, 1.38f, 0.2f, 0.44f), (0.45f, 1.42f, 0.06f, 0.44f),
            (0f, 1.36f, -0.42f, 0.42f) })
            m.Leaves(x, y, z, r, leaf);
    }

    private static void Car(Mason m)
    {
        m.Block(0, 0.18f, 0, 2.2f, 0.42f, 1.05f, Palette.Sun, Palette.Sun, 0.1f);
        m.Block(-0.1f, 0.56f, 0, 1.2f, 0.42f, 0.92f, Palette.White, glass, 0.1f);
        foreach (var x in new[] { -0.7f, 0.7f })
            foreach (var z in new[] { -0.5f, 0.5f })
            {
                // With its centre at 0.2 and a radius of 0.21 the tyre dips 0.01 into the ground,
                // so no light shows beneath it.
                m.Rod(new(x, 0.2f, z - 0.06f), new(x, 0.2f, z + 0.06f), 0.21f, Palette.Ink, 12);
                // The hub is 0.03 longer than the tyre and so stands out 0.015 on either side.
                m.Rod(new(x, 0.2f, z - 0.075f), new(x, 0.2f, z + 0.075f), 0.1f, Palette.White, 8);
            }
        // White lights at +x and coral ones at -x: this car looks along x, unlike the models that
        // look along z.
        foreach (var z in new[] { -0.34f, 0.34f })
        {
            m.Block(1.09f, 0.34f, z, 0.05f, 0.13f, 0.2f, Palette.White);
            m.Block(-1.09f, 0.34f, z, 0.05f, 0.13f, 0.2f, Palette.Coral);
        }
        m.Block(0, 0.24f, 0, 2.28f, 0.07f, 1.1f, dark);
    }

    /// <summary>Cold drinks above, warm ones in the lowest row.</summary>
    private static void Vending(Mason m)
    {
        // The body's face is at 0.34, so parts centred here are partly sunk into it. A part 0.05
        // deep ends at 0.36, and a label at Front + 0.026 with a depth of 0.006 ends at 0.364,
        // just proud of it. Move this and the whole front moves along.
        const float Front = 0.335f;
        SKColor red = Palette.Coral, cream = C("FFF6E4");
        m.Block(0, 0, -0.01f, 0.84f, 0.08f, 0.6f, dark, null, 0);
        m.Soft(0, 0.06f, 0, 0.92f, 1.72f, 0.68f, 0.05f, red);
        m.Soft(0, 0.09f, 0, 0.94f, 0.1f, 0.7f, 0.05f, cream);
        // A cup on either side tells from afar what there is.
        m.Rod(new(-0.464f, 1.08f, 0), new(0.464f, 1.08f, 0), 0.2f, cream, 18);
        // Layers on the sides reach out a little further each time, so that no two faces lie in
        // one plane and flicker: the body ends at 0.46, the disc at 0.464, the cup at 0.467 and
        // its stripe at 0.4685.
        m.Rod(new(-0.467f, 1.06f, 0.09f), new(0.467f, 1.06f, 0.09f), 0.055f, Palette.Teal, 10);
        m.Block(0, 0.99f, 0, 0.934f, 0.15f, 0.17f, Palette.Teal, null, 0);
        m.Block(0, 1.11f, 0, 0.937f, 0.03f, 0.17f, Palette.Sun, null, 0);
        // Its sign: a cup among bubbles.
        m.Soft(0, 1.5f, Front, 0.8f, 0.22f, 0.05f, 0.018f, cream);
        m.Block(-0.27f, 1.55f, Front + 0.026f, 0.08f, 0.1f, 0.006f, Palette.Teal, null, 0);
        m.Block(-0.27f, 1.65f, Front + 0.026f, 0.1f, 0.018f, 0.008f, red, null, 0);
        m.Block(0.03f, 1.615f, Front + 0.026f, 0.38f, 0.045f, 0.006f, red, null, 0);
        m.Block(-0.03f, 1.555f, Front + 0.026f, 0.26f, 0.03f, 0.006f, Palette.Sun, null, 0);
        m.Rod(new(0.31f, 1.61f, Front + 0.02f), new(0.31f, 1.61f, Front + 0.034f), 0.045f, Palette.Sun, 10);
        // Behind glass.
        m.Soft(-0.09f, 0.62f, Front, 0.64f, 0.84f, 0.04f, 0.014f, cream);
        m.Block(-0.09f, 0.66f, Front + 0.018f, 0.57f, 0.77f, 0.012f, C("8FC7D8"), null, 0);
        for (var row = 0; row < 3; row++)
        {
            var y = 0.7f + row * 0.25f;
            m.Block(-0.09f, y - 0.04f, Front + 0.035f, 0.59f, 0.04f, 0.06f, cream, null, 0);
            for (var i = 0; i < 5; i++)
            {
                // Steps of 5 modulo 6 give no colour twice in a row, and each row starts two
                // further on: row 0 takes 0, 5, 4, 3, 2 and row 1 takes 2, 1, 0, 5, 4. The x
                // values centre the five on the window at -0.09.
                var (x, color) = (-0.31f + i * 0.11f, roofs[(i * 5 + row * 2) % 6]);
                Vector3 At(float up) => new(x, y + up, Front + 0.03f);
                // The middle row gets bottles, with a narrowing neck from 0.12 to 0.18; the others
                // get plain cans.
                if (row == 1)
                {
                    m.Rod(At(0), At(0.12f), 0.036f, color, 8);
                    m.Rod(At(0.12f), At(0.18f), 0.036f, color.Lit(0.4), 8, 0.014f);
                }
                else
                    m.Rod(At(0), At(0.15f), 0.037f, color, 8);
                m.Block(x, y + 0.045f, Front + 0.066f, 0.045f, 0.045f, 0.004f, cream, null, 0);
                m.Block(x, y - 0.032f, Front + 0.066f, 0.05f, 0.022f, 0.004f, row == 0 ? red : Palette.Sky, null, 0);
            }
        }
        // Coins go in above, change comes out below.
        m.Soft(0.34f, 0.74f, Front, 0.16f, 0.6f, 0.05f, 0.016f, dark);
        m.Block(0.34f, 1.22f, Front + 0.026f, 0.11f, 0.06f, 0.006f, C("9FE0C0"), null, 0);
        // i % 2 picks the column and i / 2, a whole number, the row: six keys in two columns and
        // three rows.
        for (var i = 0; i < 6; i++)
            m.Block(0.315f + i % 2 * 0.05f, 1.05f + i / 2 * 0.05f, Front + 0.026f, 0.034f, 0.032f, 0.01f, cream, null, 0);
        m.Block(0.34f, 0.94f, Front + 0.026f, 0.05f, 0.07f, 0.01f, Palette.Sun, null, 0);
        m.Block(0.34f, 0.79f, Front + 0.026f, 0.1f, 0.08f, 0.006f, Palette.Ink, null, 0);
        m.Soft(-0.09f, 0.27f, Front, 0.62f, 0.25f, 0.05f, 0.02f, red.Lit(0.3));
        m.Block(-0.09f, 0.31f, Front + 0.026f, 0.52f, 0.17f, 0.006f, dark, null, 0);
        m.Block(-0.09f, 0.4f, Front + 0.034f, 0.5f, 0.075f, 0.006f, dark.Lit(0.35), null, 0);
    }

    /// <summary>Its bow looks along +z.</summary>
    private static void Boat(Mason m)
    {
        // The hull is narrower at the water; the deck lies a little below its white rim.
        (float X, float Z)[] rim = [(-0.62f, -2), (0.62f, -2), (0.82f, -1), (0.8f, 0.5f), (0.5f, 1.5f), (0, 2.3f), (-0.5f, 1.5f), (-0.8f, 0.5f), (-0.82f, -1)];
        // Walks round the rim, joining each point to the next; the remainder joins the last to the
        // first. At shrinks or widens the outline about the boat's middle, and the bands share
        // their edges: what ends at size 1 and y = 0.5 is where the next begins.
        for (var i = 0; i < rim.Length; i++)
        {
            var (a, b) = (rim[i], rim[(i + 1) % rim.Length]);
            Vector3 At((float X, float Z) at, float size, float y) => new(at.X * size, y, at.Z * size);
            m.Slab(Palette.Navy, At(b, 0.78f, 0), At(a, 0.78f, 0), At(a, 1, 0.5f), At(b, 1, 0.5f));
            m.Slab(Palette.Coral, At(b, 1, 0.5f), At(a, 1, 0.5f), At(a, 1.03f, 0.62f), At(b, 1.03f, 0.62f));
            m.Slab(Palette.White, At(b, 1.03f, 0.62f), At(a, 1.03f, 0.62f), At(a, 0.9f, 0.62f), At(b, 0.9f, 0.62f));
            // The middle is given as first and last corner, which turns the four-cornered slab
            // into a triangle. The deck reaches to size 0.92, under the rim's inner edge at 0.9,
            // so its border is hidden and no gap is left.
            m.Slab(wood.Lit(0.2), new(0, 0.54f, 0), At(b, 0.92f, 0.54f), At(a, 0.92f, 0.54f), new(0, 0.54f, 0));
        }
        m.Block(0, 0.54f, -0.95f, 0.95f, 0.75f, 1.05f, Palette.White, C("EFE2CF"));
        m.Block(0, 1.29f, -0.95f, 1.15f, 0.1f, 1.25f, Palette.Coral);
        m.Rod(new(0, 0.54f, 0.5f), new(0, 3.1f, 0.5f), 0.05f, Palette.Cocoa);
        m.Slab(Palette.Paper, new(0, 2.9f, 0.44f), new(0, 1.1f, 0.44f), new(0, 1.1f, -0.3f), new(0, 2.9f, 0.44f));
    }

    /// <summary>Tufts and flowers keep to the edges: the middle is for the figures.</summary>
    private static void Meadow(Mason m)
    {
        Hex(m, grass, 0.2f);
        // The tile's top is at 0.2. Patches lie at 0.203 and flowers at 0.206, since flat faces at
        // the same height would flicker.
        m.Disc(-0.34f, 0.203f, -0.3f, 0.2f, grass.Lit(0.16), 9);
        m.Disc(0.36f, 0.203f, 0.34f, 0.26f, grass.Times(0.93, 0.95, 0.93), 9);
        // Each tuft has three blades. The outer ones start 0.035 from the middle, lean out to
        // 0.085 and end 0.03 lower, because i * i is 1 for both and 0 for the middle one.
        foreach (var (x, z) in new[] { (0.34f, -0.62f), (-0.42f, 0.6f), (0.16f, 0.74f) })
            for (var i = -1; i <= 1; i++)
                m.Rod(new(x + i * 0.035f, 0.2f, z), new(x + i * 0.085f, 0.33f - i * i * 0.03f, z), 0.024f, grass.Times(0.72, 0.82, 0.72), 3, 0.004f);
        foreach (var (x, z, color) in new[] { (-0.42f, 0.5f, Palette.White), (0.62f, 0.06f, Palette.Sun), (-0.2f, -0.66f, Palette.White) })
            m.Disc(x, 0.206f, z, 0.045f, color, 6);
    }

    /// <summary>
    /// A radius of 0.98 on a grid made for 1 leaves a gap of about 0.03 between neighbours, which
    /// sets the tiles apart.
    /// </summary>
    private static void Hex(Mason m, SKColor color, float height) => m.Prism(0.98f, height, 6, color, color.Times(0.72, 0.68, 0.78), 0.05f);

    /// <summary>A house of whole metres; its door looks along +z.</summary>
    internal static void House(Mason m, int width, int storeys, int depth, int seed)
    {
        // Seeded from the arguments, so a house gets the same flower boxes at each build. Numbers
        // are drawn window by window in the loops below; another order of the loops or an extra
        // draw changes which windows have them.
        var random = new Random(seed * 31 + width + storeys * 7);
        // The seed must not be negative, as the remainder would then be negative too and the index
        // invalid. Seed 1, for example, takes wall 1, roof 6 % 6 = 0 and a gable.
        var wall = walls[seed % 6];
        var roof = roofs[(seed * 5 + 1) % 6];
        float height = storeys * 2.6f + 0.5f, front = depth / 2f;
        m.Block(0, 0, 0, width, height, depth, wall, wall, 0.04f);
        m.Block(0, 0, 0, width + 0.12f, 0.5f, depth + 0.12f, wall.Shade());
        // Seeds with remainder 1 get a gable, those with 0 a flat roof with a box and a round
        // tank, and those with 2 a bare flat roof.
        if (seed % 3 == 1)
            m.Gable(0, height, 0, width + 0.5f, width * 0.42f, depth + 0.4f, roof, wall);
        else
        {
            m.Block(0, height, 0, width + 0.35f, 0.34f, depth + 0.35f, roof);
            if (seed % 3 == 0)
            {
                // Starts at height + 0.3, a little inside the roof slab of 0.34, so that it
                // doesn't float.
                m.Block(width * 0.2f, height + 0.3f, 0, 1, 0.9f, 1, wall.Shade());
                m.Rod(new(-width * 0.25f, height + 0.3f, 0), new(-width * 0.25f, height + 1.3f, 0), 0.45f, Palette.Slate.Lit(0.3), 10);
            }
        }
        for (var storey = 0; storey < storeys; storey++)
            for (var column = 0; column < width / 2; column++)
            {
                // Dividing whole numbers gives a column's width: 6 / (6 / 2) = 2, so a house 6
                // wide has columns at x = -2, 0 and 2. A width of 1 has no columns, and so neither
                // a door nor windows.
                float x = (column + 0.5f) * (width / (width / 2)) - width / 2f, y = 0.95f + storey * 2.6f;
                // One ground floor column, chosen by the seed, becomes the door. The continue
                // skips the window there and its random number too.
                if (storey == 0 && column == seed % (width / 2))
                {
                    m.Block(x, 0.1f, front, 1.15f, 2.1f, 0.14f, Palette.White);
                    m.Block(x, 0.1f, front + 0.03f, 0.9f, 1.95f, 0.14f, roof.Shade());
                    m.Ball(x + 0.3f, 1.1f, front + 0.13f, 0.05f, 0.05f, 0.05f, Palette.Sun, 6, 4);
                    continue;
                }
                m.Block(x, y, front, 1.2f, 1.35f, 0.14f, Palette.White);
                m.Block(x, y + 0.1f, front + 0.02f, 1f, 1.15f, 0.14f, glass);
                m.Block(x, y + 0.1f, front + 0.04f, 0.06f, 1.15f, 0.14f, Palette.White);
                // A box under one window in three, on average.
                if (random.Next(3) == 0)
                {
                    m.Block(x, y - 0.16f, front + 0.14f, 1.2f, 0.2f, 0.3f, C("C97F5F"));
                    for (var i = 0; i < 4; i++)
                        m.Ball(x - 0.45f + i * 0.3f, y + 0.08f, front + 0.16f, 0.16f, 0.13f, 0.14f, i % 2 == 0 ? C("7FC08D") : Palette.Rose,
                            6, 4);
                }
            }
        // Houses with an even seed get a striped awning of half-metre strips. It falls from 2.72
        // to 2.4, above the ground floor windows, which end at 2.3, and below the next storey's,
        // which start at 3.55.
        if (seed % 2 == 0)
            for (var i = 0; i < width * 2; i++)
            {
                var x = -width / 2f + 0.25f + i * 0.5f;
                Vector3 P(float dx, float y, float z) => new(x + dx, y, z);
                m.Slab(i % 2 == 0 ? Palette.White : roof, P(-0.25f, 2.72f, front), P(-0.25f, 2.4f, front + 0.95f),
                    P(0.25f, 2.4f, front + 0.95f), P(0.25f, 2.72f, front));
            }
    }

    internal static void Row(Mason m, float side, float from, float to, int seed, int storeys)
    {
        // Both loop variables are floats, as they share one declaration, hence the casts of i. z
        // holds the start of the next house, and just that is checked, so the last house may reach
        // past the end; nothing is built when from isn't below to.
        for (float z = from, i = 0; z < to; i++)
        {
            var width = 4 + (int)(i * 3 + seed) % 3 * 2;
            // The turn makes doors look towards x = 0 from either side. Since a turned house has
            // its width along z, it is set half a width on from z. Storeys alternate between the
            // given number and one more.
            House(m.At(side, 0, z + width / 2f, side > 0 ? -90 : 90), width, storeys + (int)(i * 5 + seed) % 2, 5, (int)i + seed);
            z += width + 0.4f;
        }
    }

    private static void Campaign(Mason m)
    {
        // The map as seen from above, first row farthest away; a dot leaves a gap. HexX takes
        // column 4 and HexZ row 3 as the centre, so another size of map needs those changed.
        string[] rows = ["..fpwwf..", ".tppsswf.", ".ppfpsppw", "apptppspb", ".wpppfpp.", ".wwpptpf.", "..wwpp..."];
        for (var row = 0; row < rows.Length; row++)
            for (var column = 0; column < rows[row].Length; column++)
            {
                var kind = rows[row][column] switch
                {
                    'f' => "Forest",
                    'p' => "Plain",
                    'w' => "Water",
                    's' => "Stone",
                    't' => "Town",
                    'a' => "Start",
                    'b' => "Boss",
                    _ => ""
                };
                if (kind.Length > 0)
                    Prop(m.At(HexX(row, column), kind == "Water" ? -0.05f : (row * 3 + column) % 4 * 0.03f, HexZ(row),
                        180), "Hex_" + kind);
            }
        m.Floor(0, -0.3f, 0, 60, 60, water.Lit(0.12));
        // These three stand at fixed cells: the chest on the stone at row 2, column 5, the flag
        // beside the boss and the warp on a plain at row 5, column 3. When letters of the map
        // move, these have to move too.
        Prop(m.At(HexX(2, 5), 0.24f, HexZ(2), 190, 0.8f), "Map_Chest");
        Prop(m.At(HexX(3, 8) + 0.4f, 0.24f, HexZ(3) + 0.3f), "Map_Flag");
        Prop(m.At(HexX(5, 3), 0.24f, HexZ(5)), "Map_Warp");
    }

    /// <summary>Pointed hexagons with a radius of 1.</summary>
    public static float HexX(int row, int column) => (column - 4 + row % 2 * 0.5f) * 1.73f;
    /// <summary>
    /// Rows of pointed hexagons lie one and a half radii apart and odd ones are shifted by half a
    /// column, so they interlock. Row 0 is at 4.5 and row 6 at -4.5.
    /// </summary>
    public static float HexZ(int row) => (3 - row) * 1.5f;

    private static void Cafe(Mason m)
    {
        m.Block(0, -0.3f, 0, 9, 0.3f, 8, C("E4BD8C"), C("B98256"), 0.02f);
        // Sixteen seams half a metre apart, lying 0.012 above the boards, whose top is at 0, so
        // that they stay visible.
        for (var i = 0; i < 16; i++)
            m.Floor(0, 0.012f, -3.75f + i * 0.5f, 9, 0.025f, C("CDA070"));
        // Two walls, one behind and one at the side; the other two sides stay open for the view.
        // Turned by 90 degrees, a wall's own +z looks along +x, into the room.
        foreach (var (x, z, turn) in new[] { (0f, -4f, 0f), (-4.5f, 0f, 90f) })
        {
            var wall = m.At(x, 0, z, turn);
            float width = turn == 0 ? 9 : 8;
            // The wall is 0.2 thick and centred on -0.1, so its inner face lies on the floor's
            // edge and what follows is measured from there.
            wall.Block(0, 0, -0.1f, width + 0.2f, 3.1f, 0.2f, C("F7EBD6"), C("F5E4CA"), 0.02f);
            wall.Block(0, 0, 0.02f, width, 0.9f, 0.06f, C("BFDDD3"));
            wall.Block(0, 0.9f, 0.03f, width, 0.09f, 0.1f, Palette.White);
            foreach (var at in new[] { -2.3f, 1.2f })
            {
                // Frame, pane, bar and curtains end at 0.07, 0.1, 0.12 and 0.17 from the wall, so
                // each lies before the last.
                wall.Block(at, 1.2f, 0.02f, 1.9f, 1.5f, 0.1f, Palette.White);
                wall.Block(at, 1.3f, 0.05f, 1.7f, 1.3f, 0.1f, C("A9DCEA"));
                wall.Block(at, 1.3f, 0.07f, 0.07f, 1.3f, 0.1f, Palette.White);
                foreach (var s in new[] { -1, 1 })
                    wall.Block(at + s * 0.98f, 1.05f, 0.12f, 0.3f, 1.8f, 0.1f, Palette.Coral, null, 0.04f);
            }
        }
        // The furniture is fetched by name from Props, so the lists that table takes in have to
        // keep these names.
        Prop(m.At(0.4f, 0, 0.4f), "Cafe_Rug");
        Prop(m.At(0.4f, 0, 0.4f), "Cafe_Table");
        Prop(m.At(-3.5f, 0, 0.6f, 90), "Cafe_Sofa");
        Prop(m.At(-3.3f, 0, -3.4f), "Cafe_Plant");
        Prop(m.At(-0.6f, 0, -3.6f), "Cafe_Shelf");
        Prop(m.At(3, 0, -3.4f), "Cafe_Machine");
        Prop(m.At(-3.6f, 0, 2.3f), "Cafe_Lamp");
        foreach (var (x, z, turn) in new[] { (1.35f, 0.5f, -95f), (-0.5f, 0.5f, 90f) }) Prop(m.At(x, 0, z, turn), "Cafe_Chair");
    }
}
