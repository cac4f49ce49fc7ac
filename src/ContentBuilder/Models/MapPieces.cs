/*
 * Holds builders for the shapes of map tiles and of the things on them, and writes the templates
 * that show those shapes. A Mason receives the shapes of Models and of Chest; Write refers to
 * meshes by address, so a name has to be spelled alike in both places. Local functions at the end
 * of Write build the texts of marks, effects, things and fades, and the calls above them fill in
 * what differs. Heights matter throughout: the template lowers a tile by its thickness, so that
 * things can be built from y = 0 upwards.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Tiles of the strategy maps and what stands on them: shapes and templates. A tile's walking height is 0.</summary>
public static class MapPieces
{
    /// <summary>
    /// The meshes here share this one texture for their colours, so each template with a mesh needs
    /// it as well.
    /// </summary>
    private const string Colors = "Models/Places_Texture", Disc = "Effect/Sprite/Disc";
    private static readonly SKColor wood = SKColor.Parse("C79A67"), cloud = SKColor.Parse("E9F0F4"),
        brass = SKColor.Parse("E9BE6A"), wheel = SKColor.Parse("C98A5A");

    /// <summary>
    /// Write asks for these as "Models/" and the name. Renaming one here without changing it there
    /// would leave a template with a mesh that is not found.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Models =
    [
        ("Hex_Wood", m =>
        {
            // The base of 0.16 and the planks of 0.04 come to 0.2, the height that stands for Wood
            // in the list of tiles. If they differ, things float above the tile or sink into it.
            m.Prism(0.98f, 0.16f, 6, wood, wood.Times(0.72, 0.68, 0.78), 0.05f);
            // Planks get shorter towards the hexagon's narrower sides: 1.3 in the middle, 1.3 - 2
            // * 0.14 = 1.02 at the ends. Each second one is lighter.
            for (var i = 0; i < 5; i++)
                m.Block(0, 0.16f, -0.56f + i * 0.28f, 1.3f - MathF.Abs(i - 2) * 0.14f, 0.04f, 0.24f, wood.Lit(i % 2 * 0.12), null, 0.01f);
        }),
        ("Hex_Gear", static m =>
        {
            m.Prism(0.98f, 0.17f, 6, brass, brass.Times(0.72, 0.64, 0.7), 0.05f);
            // Twelve teeth, one every 30 degrees, around the wheel that follows. Their top is at
            // 0.17 + 0.03 = 0.2, level with it.
            for (var i = 0; i < 12; i++)
                m.At(0, 0.17f, 0, i * 30).Block(0, 0, 0.58f, 0.15f, 0.03f, 0.14f, wheel, wheel, 0);
            m.At(0, 0.17f, 0).Prism(0.56f, 0.03f, 24, wheel, wheel, 0.005f);
            // The flat layers lie at 0.203, 0.205 and 0.208. These small steps keep them from
            // flickering through each other, and their order tells which one covers which.
            m.Disc(0, 0.203f, 0, 0.4f, brass, 20);
            // Three bars through the middle make six spokes. At 0.84 they are longer than the
            // disc's width of 0.8, so they reach the wheel's rim.
            for (var i = 0; i < 3; i++)
                m.At(0, 0.205f, 0, i * 60 + 15).Floor(0, 0, 0, 0.13f, 0.84f, wheel);
            m.Disc(0, 0.208f, 0, 0.14f, brass.Lit(0.3), 12);
        }),
        ("Hex_Dial", static m =>
        {
            m.Prism(0.98f, 0.2f, 6, TowerGround.Enamel, brass, 0.05f);
            // The brass disc of 0.74 shows only as a rim of 0.05 around the white one, which lies
            // a little above it.
            m.Disc(0, 0.202f, 0, 0.74f, brass, 28);
            m.Disc(0, 0.204f, 0, 0.69f, Palette.White, 28);
            // Twelve hours, 30 degrees apart. Each third mark is twice as wide as the others.
            for (var i = 0; i < 12; i++)
                m.At(0, 0.206f, 0, i * 30).Floor(0, 0, 0.57f, i % 3 == 0 ? 0.07f : 0.035f, 0.14f, Palette.Slate);
        }),
        ("Map_Plate", m => m.Prism(0.9f, 0.03f, 6, Palette.White, Palette.White, 0.01f)),
        ("Map_Ring", m =>
        {
            // Corner(6) is a whole turn from Corner(0), so the last rod closes the ring.
            for (var i = 0; i < 6; i++)
                m.Rod(Corner(i), Corner(i + 1), 0.055f, Palette.White, 6);
            // The first corner points to +z, at (0, 0.03, 0.84), and the others follow every 60
            // degrees.
            static Vector3 Corner(int i) => new(MathF.Sin(i * MathF.Tau / 6) * 0.84f, 0.03f, MathF.Cos(i * MathF.Tau / 6) * 0.84f);
        }),
        ("Map_Fog", m =>
        {
            // The upper two hide a town's roofs.
            foreach (var (x, y, z, r) in new[] { (0f, 0.34f, 0f, 0.7f), (-0.5f, 0.24f, 0.24f, 0.46f), (0.5f, 0.26f, 0.2f, 0.46f),
                (-0.3f, 0.2f, -0.5f, 0.44f), (0.36f, 0.22f, -0.48f, 0.44f), (0f, 0.2f, 0.58f, 0.4f),
                (-0.22f, 0.6f, -0.06f, 0.56f), (0.24f, 0.58f, 0.04f, 0.52f) })
                m.Ball(x, y, z, r, r * 0.62f, r, cloud.Lit(y * 0.2), 10, 6);
        }),
        ("Map_Weed", m =>
        {
            for (var i = 0; i < 9; i++)
            {
                // A turn of 2.4 radians, about 137.5 degrees, keeps the stems from standing in
                // rows while they move outwards from 0.22 to 0.66.
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                var away = 0.22f + i * 0.055f;
                // Each stem leans 0.1 outwards and grows thinner. The heights change between 0.24,
                // 0.34 and 0.44.
                m.Rod(new(sin * away, 0, cos * away), new(sin * (away + 0.1f), 0.24f + i % 3 * 0.1f, cos * (away + 0.1f)), 0.07f,
                    i % 2 == 0 ? Palette.Teal : Palette.Plum, 5, 0.015f);
            }
        }),
        ("Map_Rest", static m =>
        {
            // At the tile's far edge, so that a team can stand before it. The roof is narrow: one looks down on the seat.
            foreach (var x in new[] { -0.52f, 0.52f })
                m.Rod(new(x, 0, 0.56f), new(x, 1.12f, 0.56f), 0.035f, Palette.Cocoa, 6);
            // Seven stripes of 0.18 span from -0.63 to 0.63, a little past the posts. They rise
            // from 0.98 at the front to 1.16 at the back.
            for (var i = 0; i < 7; i++)
                m.Slab(i % 2 == 0 ? Palette.Coral : Palette.White, new(-0.63f + i * 0.18f, 0.98f, 0.28f), new(-0.45f + i * 0.18f, 0.98f, 0.28f),
                    new(-0.45f + i * 0.18f, 1.16f, 0.62f), new(-0.63f + i * 0.18f, 1.16f, 0.62f));
            // The seat is stacked: bench up to 0.2, cushion from there to 0.28, and the two
            // pillows on top of that. A change in one height has to be carried on to those above.
            m.Block(0, 0, 0.2f, 1, 0.2f, 0.34f, wood);
            m.Block(0, 0.2f, 0.2f, 0.96f, 0.08f, 0.32f, Palette.Teal.Lit(0.2), null, 0.03f);
            m.Block(0, 0.2f, 0.4f, 1, 0.36f, 0.06f, wood.Lit(0.1));
            m.Block(0.3f, 0.28f, 0.28f, 0.26f, 0.22f, 0.12f, Palette.Sun, null, 0.04f);
            m.Block(-0.32f, 0.28f, 0.28f, 0.26f, 0.22f, 0.12f, Palette.Coral, null, 0.04f);
        }),
        ("Map_Bridge", static m =>
        {
            // Planks of 0.21 every 0.24 leave gaps of 0.03. The remainder i * 5 % 3 runs 0, 2, 1
            // and varies the wood without random.
            for (var i = 0; i < 7; i++)
                m.Block(-0.72f + i * 0.24f, 0, 0, 0.21f, 0.06f, 0.96f, wood.Lit(i * 5 % 3 * 0.1), null, 0.01f);
            foreach (var z in new[] { -0.46f, 0.46f })
            {
                foreach (var x in new[] { -0.74f, 0f, 0.74f })
                {
                    m.Rod(new(x, 0, z), new(x, 0.34f, z), 0.04f, Palette.Cocoa, 6);
                    m.Ball(x, 0.36f, z, 0.06f, 0.06f, 0.06f, Palette.Sun, 8, 5);
                }
                // Two straight pieces make the rope sag, from 0.27 at the outer posts to 0.2 at
                // the middle one.
                m.Rod(new(-0.74f, 0.27f, z), new(0, 0.2f, z), 0.022f, Palette.White, 5);
                m.Rod(new(0, 0.2f, z), new(0.74f, 0.27f, z), 0.022f, Palette.White, 5);
            }
        }),
        ("Map_Drum", m =>
        {
            m.Rod(new(0, 0.06f, 0), new(0, 0.42f, 0), 0.28f, Palette.Coral, 16);
            // The skin and the lower hoop are 0.3 wide against the body's 0.28, so they stand out
            // around it as rims.
            m.Rod(new(0, 0.42f, 0), new(0, 0.47f, 0), 0.3f, Palette.White, 16);
            m.Rod(new(0, 0.02f, 0), new(0, 0.08f, 0), 0.3f, Palette.Sun, 16);
            foreach (var s in new[] { -1, 1 })
                m.Rod(new(s * 0.16f, 0.5f, 0.1f), new(s * 0.3f, 0.66f, -0.2f), 0.025f, wood);
        }),
        ("Map_Whistle", m =>
        {
            // A short rod lying along z gives the round chamber, seen from its flat side. The
            // block is the mouthpiece.
            m.Rod(new(-0.08f, 0.3f, -0.1f), new(-0.08f, 0.3f, 0.1f), 0.18f, Palette.Sun, 16);
            m.Block(0.16f, 0.36f, 0, 0.36f, 0.12f, 0.16f, Palette.Sun);
            m.Rod(new(-0.2f, 0.46f, 0), new(-0.2f, 0.62f, 0), 0.03f, Palette.Teal);
        }),
        ("Map_Umbrella", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.7f, 0), 0.025f, Palette.Cocoa);
            // Three cones make one roof. Each begins as wide as the one below ends: 0.5 to 0.36,
            // 0.36 to 0.22, 0.22 to 0.08.
            for (var i = 0; i < 3; i++)
                m.Rod(new(0, 0.52f + i * 0.08f, 0), new(0, 0.6f + i * 0.08f, 0), 0.5f - i * 0.14f, i % 2 == 0 ? Palette.Teal
                    : Palette.White, 12,
                    0.36f - i * 0.14f);
        }),
        ("Map_SlideIn", m =>
        {
            foreach (var s in new[] { -1, 1 })
                m.Block(s * 0.26f, 0, 0.1f, 0.06f, 0.7f, 0.06f, Palette.Navy);
            m.Block(0, 0.4f, 0, 0.5f, 0.06f, 0.7f, Palette.Sun);
            m.Block(0, 0.62f, 0.1f, 0.6f, 0.14f, 0.05f, Palette.Coral);
        }),
        ("Map_SlideOut", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.04f, 0), 0.6f, Palette.Sand, 16);
            m.Block(0, 0.03f, 0.2f, 0.5f, 0.05f, 0.6f, Palette.Sun);
        }),
        ("Map_WindIn", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.05f, 0), 0.5f, WindGround.Soil, 16);
            // The half turn shows the wheels from their other side. The middle one is enlarged by
            // 1.5 and stands in front of the two others.
            WindGround.Pinwheel(m.At(0, 0, 0.1f, 180, 1.5f), 0.62f, 1);
            WindGround.Pinwheel(m.At(-0.34f, 0, -0.16f, 180), 0.5f, 0);
            WindGround.Pinwheel(m.At(0.36f, 0, -0.16f, 180), 0.56f, 2);
        }),
        ("Map_WindOut", m =>
        {
            // A gust that comes down in a spiral.
            for (var i = 0; i < 30; i++)
                m.Rod(Whirl(i), Whirl(i + 1), 0.016f + i * 0.001f, i % 10 < 7 ? Palette.White : Palette.Sky, 6);
            // A point on the spiral. From i = 0 to 30 the radius grows from 0.1 to 0.52 and the
            // height from 0.05 to 0.53, in 15 radians or about 2.4 turns. Rods that follow each
            // other share an end, so the line has no gaps.
            static Vector3 Whirl(int i) =>
                new(MathF.Sin(i * 0.5f) * (0.1f + i * 0.014f), 0.05f + i * 0.016f, MathF.Cos(i * 0.5f) * (0.1f + i * 0.014f));
        }),
        ("Map_Telescope", m =>
        {
            // Steps of 2.1 radians are close to a third of a turn, which spreads the three legs
            // evenly.
            foreach (var i in new[] { 0, 1, 2 })
                m.Rod(new(0, 0.5f, 0), new(MathF.Sin(i * 2.1f) * 0.3f, 0, MathF.Cos(i * 2.1f) * 0.3f), 0.03f, Palette.Cocoa);
            m.Rod(new(-0.3f, 0.46f, 0), new(0.34f, 0.66f, 0), 0.09f, Palette.Teal, 12, 0.14f);
        }),
        ("Map_Hatch", m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.06f, 0), 0.5f, Palette.Navy, 16);
            // The dark disc rises to 0.08, above the rim's top at 0.06. Were it lower, the rim
            // would cover it.
            m.Rod(new(0, 0.05f, 0), new(0, 0.08f, 0), 0.36f, Palette.Ink, 16);
        }),
        ("Map_Lever", m => m.Block(0, 0, 0, 0.5f, 0.16f, 0.34f, Palette.Navy)),
        ("Map_Handle", m =>
        {
            // It leans to +x only. Write places this same mesh twice for the lever, once as it is
            // and once turned by 180 degrees, to show its two positions.
            m.Rod(new(0, 0.12f, 0), new(0.26f, 0.56f, 0), 0.035f, Palette.White);
            m.Ball(0.27f, 0.58f, 0, 0.08f, 0.08f, 0.08f, Palette.Coral);
        }),
        ("Map_Lighthouse", m =>
        {
            foreach (var (x, z, size) in new[] { (0f, 0f, 0.95f), (-0.7f, 0.2f, 0.5f), (0.6f, 0.35f, 0.45f), (0.3f, -0.6f, 0.5f) })
                m.Ball(x, -0.1f, z, size, 0.3f, size * 0.8f, Palette.Slate, 9, 5);
            // Five drums of 0.42 rise from 0.15 to 2.25, and each begins with the radius at which
            // the last one ended: 0.44, 0.395, 0.35 and so on. The gallery sits on at 2.25, so
            // another drum would mean lifting all that follows.
            for (var i = 0; i < 5; i++)
                m.Rod(new(0, 0.15f + i * 0.42f, 0), new(0, 0.57f + i * 0.42f, 0), 0.44f - i * 0.045f, i % 2 == 0 ? Palette.White : Palette.Coral, 14,
                    0.395f - i * 0.045f);
            m.Rod(new(0, 2.25f, 0), new(0, 2.31f, 0), 0.36f, Palette.Navy, 14);
            m.Rod(new(0, 2.31f, 0), new(0, 2.62f, 0), 0.17f, Palette.Sky, 10);
            m.Rod(new(0, 2.62f, 0), new(0, 2.9f, 0), 0.3f, Palette.Coral, 14, 0.02f);
        }),
        ("Map_Alarm", m =>
        {
            // An exclamation mark: the stroke widens upwards from 0.1 to 0.17, and starts at 0.32
            // to leave a gap above the dot, which ends at 0.26.
            m.Rod(new(0, 0.32f, 0), new(0, 0.95f, 0), 0.1f, Palette.Coral, 12, 0.17f);
            m.Ball(0, 0.13f, 0, 0.13f, 0.13f, 0.13f, Palette.Coral, 12, 7);
        }),
        ("Map_Barrier", m =>
        {
            foreach (var s in new[] { -1, 1 })
                m.Block(s * 0.5f, 0, 0, 0.08f, 0.5f, 0.08f, Palette.Navy);
            // Five boards of 0.2 lie edge to edge from -0.5 to 0.5, between the posts.
            for (var i = 0; i < 5; i++)
                m.Block(-0.4f + i * 0.2f, 0.3f, 0, 0.2f, 0.14f, 0.06f, i % 2 == 0 ? Palette.Coral : Palette.White, null, 0.01f);
        }),
    ];

    /// <summary>Bound in brass, with a round lid.</summary>
    public static void Chest(Mason m)
    {
        var dark = Palette.Coral.Times(0.72, 0.62, 0.62);
        m.Block(0, 0, 0, 0.8f, 0.34f, 0.48f, dark, dark, 0.02f);
        // The lid is a whole rod along x with its middle on the box's upper edge. Its lower half
        // disappears inside the box, so only a half round is seen.
        m.Rod(new(-0.4f, 0.34f, 0), new(0.4f, 0.34f, 0), 0.25f, Palette.Coral, 14);
        m.Block(0, 0.31f, 0, 0.84f, 0.06f, 0.53f, Palette.Sun, Palette.Sun, 0.01f);
        foreach (var x in new[] { -0.3f, 0.3f })
        {
            // At 0.275 the straps are wider than the lid's 0.25 and wrap around it. The block
            // below carries each one down the box.
            m.Rod(new(x - 0.05f, 0.34f, 0), new(x + 0.05f, 0.34f, 0), 0.275f, Palette.Sun, 14);
            m.Block(x, 0, 0, 0.1f, 0.32f, 0.53f, Palette.Sun, Palette.Sun, 0.01f);
        }
        // A lock on both long sides, so the chest looks the same from front and back. The factor
        // 1.1 moves the keyhole outwards, to 0.297, where it stands out from its plate.
        foreach (var z in new[] { -0.27f, 0.27f })
        {
            m.Block(0, 0.22f, z, 0.18f, 0.2f, 0.05f, Palette.White, Palette.White, 0.02f);
            m.Block(0, 0.28f, z * 1.1f, 0.05f, 0.08f, 0.03f, Palette.Navy);
        }
    }

    /// <summary>Tiles by their looks, and how thick each is.</summary>
    private static readonly (string Look, float Height)[] tiles =
        [("Plain", 0.2f), ("Sand", 0.18f), ("Stone", 0.2f), ("Wood", 0.2f), ("Water", 0.32f), ("Forest", 0.2f), ("Town", 0.2f), ("Gear", 0.2f),
            ("Dial", 0.2f)];

    public static void Write(Output output)
    {
        // Body goes down by the tile's own height, which brings the top to the walking height. The
        // scale of 0.99 leaves a thin seam between neighbours. A new look needs a mesh named Hex_
        // and the look, with just the thickness given in the list.
        foreach (var (look, height) in tiles)
            output.Text("Campaign/Tile/" + look, "ui", FormattableString.Invariant($"""
                node {look}
                  + HexaTileVisual
                  node Body  at=0,{-height},0 scale=0.99
                    + MeshRenderer  Mesh=Models/Hex_{look} Texture={Colors}

                """), "Models/Hex_" + look, Colors);
        // Colours must have six digits here, because Mark adds two more for its light: F2B84B
        // becomes F2B84BA0.
        Mark("Strategy_Mobility", "F2B84B");
        Mark("Strategy_Mobility_Center", "FDFCF7");
        output.Text("Campaign/Tile/tile_fog_01", "ui", $"""
            node Fog
              + MeshRenderer  Mesh=Models/Map_Fog Texture={Colors} HasOutline=false

            """, "Models/Map_Fog", Colors);
        // These effects are written with PlayOnEnable=false, so they do not start by themselves
        // when they appear.
        Effect("campaign/tile/fx_moveobject_teleport_01", "FX_Common_Defeat");
        Effect("campaign/tile/fx_moveobject_teleport_02", "FX_Common_Appear");
        Effect("Campaign/Tile/TacticSkip_Start", "FX_Common_Stun_Loop");
        Effect("Campaign/Tile/TacticSkip_End", "FX_Common_Board");

        // An empty body gives a thing that shows no mesh. As it names no needs, its list stays
        // empty, without even the shared texture.
        Thing("Start", "");
        // For these the thing and its mesh bear the same name, apart from "Map_". The things below
        // differ in that, or have more than one part.
        foreach (var name in new[] { "Rest", "Drum", "Whistle", "Umbrella", "SlideIn", "SlideOut", "WindIn", "WindOut", "Hatch" })
            Thing(name, Mesh("Map_" + name), "Models/Map_" + name);
        Thing("Portal", Mesh("Map_Warp"), "Models/Map_Warp");
        Thing("Chest", Mesh("Map_Chest"), "Models/Map_Chest");
        Thing("Flag", Mesh("Map_Flag"), "Models/Map_Flag");
        // The plate is a node of its own below Body, so it can be shown apart from the telescope.
        Thing("Telescope", Mesh("Map_Telescope") + Part("Activated", "Map_Plate", "at=0,0.02,0 scale=0.5"), "Models/Map_Telescope",
            "Models/Map_Plate");
        Thing("Lever", Mesh("Map_Lever") + Part("Activated", "Map_Handle", "") + Part("Deactivated", "Map_Handle", "angles=0,180,0"),
            "Models/Map_Lever", "Models/Map_Handle");
        // Body has no mesh of its own here. The whole bridge and the barrier are two separate
        // nodes that can take each other's place.
        Thing("Bridge", Part("Movable", "Map_Bridge", "") + Part("UnMovable", "Map_Barrier", ""), "Models/Map_Bridge",
            "Models/Map_Barrier");

        // Each pair of a curve is a moment and a value, with the moments running from 0 to 1 and
        // the seconds given apart. Hide raises _Dither from 0 to 1 and Show takes it back, so the
        // two have to stay opposites.
        Fade("CampaignTileHide", 0.6f, "[[0, 0], [1, 1]]");
        Fade("CampaignTileShow", 0.6f, "[[0, 1], [1, 0]]");
        Fade("CampaignFadeDeathShaderAnimation", 0.5f, "[[0, 0], [1, 1]]");
        Fade("CampaignFadeDeathShaderReverseAnimation", 0.5f, "[[0, 1], [1, 0]]");
        Fade("ConquestCharacterAppearShaderAnimation", 0.4f, "[[0, 1], [1, 0]]");
        output.Text("CampaignTeleportInDelay", "data", """{ "kind": "DelayAnimationData", "name": "CampaignTeleportInDelay", "duration": 0.25 }""");
        output.Text("CampaignCharDisableShaderPreset", "data",
            """{ "kind": "ShaderPresetData", "name": "CampaignCharDisableShaderPreset", "colors": [{ "propertyName": "_FillColor", "value": "56657FA0" }] }""");

        // Along the tile's edge, with a light within: the tile's own look still tells what it is.
        void Mark(string name, string color) => output.Text("Campaign/Tile/" + name, "ui", $"""
            node {name}
              + MeshRenderer  Mesh=Models/Map_Ring Texture={Colors} Color={color} HasOutline=false
              node Light  at=0,0.03,0 angles=90,0,0
                + SpriteRenderer  Texture={Disc} Size=1.5x1.5 Color={color}A0

            """, "Models/Map_Ring", Colors, Disc);

        void Effect(string address, string name) => output.Text(address, "ui", $"""
            node {address[(address.LastIndexOf('/') + 1)..]}  at=0,0.2,0
              + ParticleEffect  Data=Effect/Common/{name}_Data PlayOnEnable=false

            """, $"Effect/Common/{name}_Data");

        // The indent of four makes the mesh a component of Body in the text that Thing builds. The
        // line break at the end is needed, because "clips" follows right behind the body.
        static string Mesh(string name) => $"    + MeshRenderer  Mesh=Models/{name} Texture={Colors}\n";

        // A part is a child of Body, so it sits as deep as Body's components, and its own mesh
        // lies two spaces deeper. Being below Body, it also follows when the clips lift the thing.
        static string Part(string node, string mesh, string place) =>
            $"    node {node}  {place}\n      + MeshRenderer  Mesh=Models/{mesh} Texture={Colors}\n";

        // The thing lifts itself a little when somebody steps on it.
        void Thing(string name, string body, params string[] needs) => output.Text("Campaign/Strategy/" + name, "ui", $"""
            node {name}
              + StrategyVisual
              node Body
            {body}  clips HoverAnimaion  IsUnscaled=false
                SightObject_On_01_UP 0.25 = key(Body.position,0:0/0/0,0.25:0.35/0/0.3)
                SightObject_On_01_Down 0.25 = key(Body.position,0:0.35/0/0.3,0.25:0/0/0)

            """, needs.Length > 0 ? [.. needs, Colors] : []);

        // With two dollar signs a single brace stays part of the JSON, and only double ones insert
        // a value. The invariant culture writes 0.6 with a point, as JSON demands.
        void Fade(string name, float seconds, string curve) => output.Text(name, "data", FormattableString.Invariant(
            $$"""{ "kind": "ShaderFloatAnimationData", "name": "{{name}}", "duration": {{seconds}}, "floatName": "_Dither", "curve01": {{curve}} }"""));
    }
}
