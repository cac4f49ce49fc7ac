/*
 * Builds the conquest's six-sided tiles as text templates, with the shield, chest, barrier and
 * backgrounds that go with them, and takes pictures of the same tiles. Write and Photos both start
 * from the tiles table, so a look or level added there reaches templates and pictures alike. In
 * Write, Mesh and Effect turn entries into indented node lines, and each template goes to the
 * output with the addresses it names. In Photos, Photo and Prop read the same entries again and
 * build them from models. An entry must therefore suit both: a model's name, a space, then at= and
 * perhaps scale=.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Tiles of the conquests, and what lies on them. Foreign land is dark; what the player holds is lit, and grows with its level.</summary>
public static class ConquestPieces
{
    /// <summary>Pictures of what lies far below the land. Each has a template named after it, with all that stands there.</summary>
    internal const string Ground = "Conquest/Ground/";

    /// <summary>
    /// A template names an effect as Effects, its name and "_Data". The lists handed to the output
    /// put that address together a second time, so both must change as one.
    /// </summary>
    private const string Colors = "Models/Places_Texture", Disc = "Effect/Sprite/Disc", Effects = "Effect/Common/FX_Common_";

    /// <summary>Colours of land.</summary>
    private const string Foreign = "5B6B86", Flooded = "2F7F94";

    /// <summary>By their places in a tile: taken, raised, attacked, flooded, freed.</summary>
    private static readonly (string Node, string Effect)[] tileEffects =
        [("TileFx", "Appear"), ("UpgradeFx", "Levelup"), ("SpecialFx", "Explosion_Ground"), ("ErosionFx", "Crumble"), ("FreedFx", "Heal")];

    /// <summary>
    /// By looks: the ground, the colour of land that is held, and what stands on it at each level from 1, at the far edge, so that a figure
    /// has room before it.
    /// </summary>
    private static readonly (string Look, string Ground, string Own, string[][] Levels)[] tiles =
    [
        ("Camp", "Wood", "F5D98A", [["Map_Flag at=-0.5,0,0.3", "Map_Umbrella at=0.35,0,0.4 scale=0.9"]]),
        ("Street", "Stone", "F7E3A6", [["Map_Flag at=-0.5,0,0.35 scale=0.6", "Prop_Lamp at=0.45,0,0.35 scale=0.38"]]),
        ("Alley", "Sand", "F2B98E", [["Map_Flag at=-0.5,0,0.35 scale=0.6", "Prop_Vending at=0.42,0,0.42 scale=0.42"]]),
        ("Pier", "Wood", "9FD8CE", [["Map_Flag at=-0.5,0,0.35 scale=0.6", "Prop_Boat at=0.42,0,0.3 scale=0.2"]]),
        ("Reef", "Sand", "C6DF9C", [["Map_Flag at=-0.5,0,0.35 scale=0.6", "Map_Telescope at=0.42,0,0.3 scale=0.7"]]),
        ("Store", "Stone", "EBAFB4", [["Map_Flag at=-0.5,0,0.35 scale=0.6", "Cover_Crates at=0.38,0,0.42 scale=0.45"]]),
        ("Base", "Wood", "F5D98A",
        [
            ["Map_Flag at=-0.55,0,0.35 scale=0.8", "Map_Rest at=0.2,0,0.2 scale=0.8"],
            ["Map_Flag at=-0.55,0,0.35 scale=0.9", "Map_Rest at=0.25,0,0.25 scale=0.8", "Map_Umbrella at=-0.1,0,-0.2 scale=0.8"],
            ["Map_Flag at=-0.55,0,0.35", "Map_Rest at=0.3,0,0.3 scale=0.8", "Map_Umbrella at=-0.15,0,-0.25 scale=0.8",
                "Map_Telescope at=0.45,0,-0.2 scale=0.8"],
        ]),
    ];

    /// <summary>
    /// Prop 1 of the rock in the sea, which the map's events can let "Shine": first the lamp, then its beam, which goes once round. The land leans
    /// back; lights look at the camera.
    /// </summary>
    private const string lighthouse = $"""
          node Tower  at=8.6,1.1,1
            + PropAnimationWithCameraVisual  propKey=1 animationCamera=Eye
            clips
              Shine 3 hold = key(Lamp.scale,0:0,0.3:1.5,0.6:1) + key(Beam.scale,0:0,0.5:0,0.9:1) + key(Beam.angles,0:0/0/-150,0.6:0/0/-150,3:0/0/14)
            node Eye  hidden at=-0.6,4.6,-6.4 angles=24,6,0
              + Camera  Clear=Sky FieldOfView=38
            node Land  angles=-30,0,0
              node Rock
                + MeshRenderer  Mesh=Models/Map_Lighthouse Texture={Colors}
            node Lamp  at=0,2.13,-1.7 scale=0
              + SpriteRenderer  Texture={Disc} Size=1.6x1.6 Color=FFE9A0D0
            node Beam  at=0,2.13,-1.6 scale=0
              node Light  at=-2.6,0,0
                + SpriteRenderer  Texture={Disc} Size=5.4x0.9 Color=FFE9A070
        """;

    public static void Write(Output output)
    {
        foreach (var (look, ground, own, levels) in tiles)
        {
            // Index 0 is the foreign plate in the template below, so the first level gets
            // props[1]: Base has props[0] to props[3], the other looks props[0] and props[1]. A
            // thing is cut at its first space only, so "Map_Flag at=-0.5,0,0.35 scale=0.6" gives
            // the mesh's name and, in one piece, its place and scale.
            var looks = string.Concat(levels.Select((things, i) => $"    node props[{i + 1}]  hidden\n"
                + Mesh(6, "Map_Plate", "at=0,0.01,0 scale=1.02", own)
                + string.Concat(things.Select(static thing => thing.Split(' ', 2)).Select(static thing => Mesh(6, thing[0], thing[1])))));
            // Indentation makes the tree. What Mesh, Effect and looks insert brings its own spaces
            // and ends with a line break, which is why "node eroded" and "node Fog" follow on the
            // same line with their spaces written out. The flooded plate lies at 0.02, a little
            // above the 0.01 of the others, so that they do not share a plane. Distinct is needed
            // because Map_Flag stands at several levels of Base.
            output.Text("Conquest/Tile/" + look, "ui", $"""
                node {look}
                  + ConquestTileVisual
                  node Body  at=0,-0.2,0 scale=0.99
                    + MeshRenderer  Mesh=Models/Hex_{ground} Texture={Colors}
                  node NotFog
                    node props[0]
                {Mesh(6, "Map_Plate", "at=0,0.01,0 scale=1.02", Foreign)}{looks}    node eroded  hidden
                {Mesh(6, "Map_Plate", "at=0,0.02,0 scale=1.02", Flooded)}{Mesh(6, "Map_Weed", "at=0,0.02,0")}  node Fog  hidden
                    + MeshRenderer  Mesh=Models/Map_Fog Texture={Colors} HasOutline=false
                  node expandableIndicator  hidden
                    node Light  at=0,0.05,0 angles=90,0,0
                      + SpriteRenderer  Texture={Disc} Size=1.5x1.5 Color=F2B84B90
                  node hiLight  hidden
                    + MeshRenderer  Mesh=Models/Map_Ring Texture={Colors} Color=FDFCF7 HasOutline=false
                {string.Concat(tileEffects.Select(static effect => Effect(effect.Node, effect.Effect, 0.2f)))}
                """, [.. new[] { "Hex_" + ground, "Map_Plate", "Map_Fog", "Map_Ring", "Map_Weed" }
                    .Concat(levels.SelectMany(static things => things).Select(static thing => thing.Split(' ')[0])).Distinct()
                    .Select(static mesh => "Models/" + mesh), Colors, Disc,
                    .. tileEffects.Select(static effect => Effects + effect.Effect + "_Data")]);
        }
        // The height 0.7 is given twice, to the shield and to Effect, so that the shield breaks
        // where it stood.
        output.Text("Conquest/etc/bossshieldfx_01", "ui", $"""
            node Shield
              + ConquestBossShieldFx
              node bossShieldFx  hidden at=0,0.7,0
                + SpriteRenderer  Texture={Disc} Size=1.9x1.9 Color=7FC4E880
            {Effect("bossShieldBreakFx", "Shield_Break", 0.7f)}
            """, Disc, Effects + "Shield_Break_Data");
        // Lighthouse alone gets the nodes of the rock, and with them a mesh, its texture and the
        // disc in its list; another place needs just its picture.
        foreach (var place in MapPictures.conquests)
            output.Text("Conquest/Background/" + place, "ui", $"""
                node {place}
                  node Picture  at=0,0,12
                    + SpriteRenderer  Texture={Ground}{place} Size=64x36
                    + ConquestMapBackgroundVisual
                {(place == "Lighthouse" ? lighthouse : "")}
                """, [Ground + place, .. place == "Lighthouse" ? ["Models/Map_Lighthouse", Colors, Disc] : Array.Empty<string>()]);
        // The empty last line gives the text its closing line break, since a raw string drops the
        // one before its closing quotes.
        output.Text("Conquest/Object/Box", "ui", $"""
            node Box  at=0.35,0,-0.25 scale=0.9
              + MeshRenderer  Mesh=Models/Map_Chest Texture={Colors} Color=E8735A

            """, "Models/Map_Chest", Colors);
        // The sign's first and last keys equal its resting height of 0.75, so the loop closes
        // without a jump; halfway, at 0.6 seconds, it is 0.2 higher.
        output.Text("Conquest/Surprise", "ui", $"""
            node Surprise  scale=1.2
              + MeshRenderer  Mesh=Models/Map_Barrier Texture={Colors}
              node Sign  at=0,0.75,0
                + MeshRenderer  Mesh=Models/Map_Alarm Texture={Colors}
              clips
                Hover 1.2 loop = key(Sign.position,0:0/0.75/0,0.6:0/0.95/0,1.2:0/0.75/0)

            """, "Models/Map_Barrier", "Models/Map_Alarm", Colors);
    }

    // Pictures, taken of these very tiles.

    private const string Pictures = "UIs/01_Common/39_Conquest/Tile_";
    private const int PictureWidth = 560, PictureHeight = 400;

    /// <summary>
    /// What the information on a tile shows. Its name tells the kind of tile, the level of one that is fought for, and whether the flood or
    /// the challenge has it.
    /// </summary>
    public static void Photos(Output output)
    {
        foreach (var (look, ground, own, levels) in tiles)
        {
            // Index 0 is foreign land with nothing on it, index n the held land at level n. Camp
            // has two photos here, Base four.
            byte[][] photos = [Photo(ground, Foreign, []), .. levels.Select(things => Photo(ground, own, things))];
            // The flood looks the same at each level, so one photo for a look is enough.
            var flooded = Photo(ground, Flooded, ["Map_Weed at=0,0.02,0"]);
            // A name without a level shows the highest one.
            Add("", photos[^1]);
            for (var level = 0; level < photos.Length; level++)
                Add($"_{level}", photos[level]);

            // Each name becomes three pictures. Camp has the names "", "_0" and "_1", so nine
            // pictures come from three photos; Base has five names and fifteen pictures from five
            // photos.
            void Add(string name, byte[] photo)
            {
                output.Add(Pictures + look + name, "png", photo);
                output.Add($"{Pictures}{look}{name}_Erosion", "png", flooded);
                output.Add($"{Pictures}{look}{name}_Challenge", "png", photos[0]);
            }
        }
    }

    private static byte[] Photo(string ground, string plate, string[] things) => Vehicles.Photo(PictureWidth, PictureHeight, Palette.Navy,
        new(0.4f, 2.6f, 3.4f), new(0, 0.15f, 0), 36, mason =>
    {
        // The heights repeat those of the template, -0.2 for the body and 0.01 for the plate. The
        // plate is a prism made here, not Map_Plate, because Prop has no way to pass a colour.
        Prop(mason.At(0, -0.2f, 0), "Hex_" + ground);
        mason.At(0, 0.01f, 0).Prism(0.92f, 0.03f, 6, SKColor.Parse(plate), SKColor.Parse(plate), 0.01f);
        foreach (var thing in things)
            Prop(mason, thing);
    });

    /// <summary>"Map_Flag at=-0.5,0,0.35 scale=0.7", as the templates have it.</summary>
    private static void Prop(Mason mason, string thing)
    {
        // The words after the name may come in either order or be missing: without at= the thing
        // stands at the mason's own origin, without scale= it keeps size 1. An at= with fewer than
        // three numbers fails when the place is used below.
        var words = thing.Split(' ');
        var place = words.FirstOrDefault(static word => word.StartsWith("at=", StringComparison.Ordinal))?[3..].Split(',')
            .Select(static number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray() ?? [0, 0, 0];
        var scale = words.FirstOrDefault(static word => word.StartsWith("scale=", StringComparison.Ordinal))?[6..];
        // Map pieces are searched before the props of places, so theirs wins if a name is in both.
        // A name in neither throws and stops the build here.
        MapPieces.Models.Concat(Places.Props).First(model => model.Name == words[0])
            .Build(mason.At(place[0], place[1], place[2], 0, scale == null ? 1 : float.Parse(scale, CultureInfo.InvariantCulture)));
    }

    /// <summary>
    /// Invariant, because a culture with a decimal comma would write 0.2 as "0,2" and so add a
    /// coordinate.
    /// </summary>
    private static string Effect(string node, string effect, float height) => FormattableString.Invariant(
        $"  node {node}  hidden at=0,{height},0\n    + ParticleEffect  Data={Effects}{effect}_Data PlayOnEnable=false\n");

    /// <summary>
    /// The component's line goes two spaces deeper than its node, which ties it to that node. A
    /// colour also switches the outline off; without one, neither word is written.
    /// </summary>
    private static string Mesh(int depth, string mesh, string place, string? color = null) =>
        $"{new string(' ', depth)}node {mesh}  {place}\n{new string(' ', depth + 2)}+ MeshRenderer  Mesh=Models/{mesh} Texture={Colors}"
        + (color == null ? "\n" : $" Color={color} HasOutline=false\n");
}
