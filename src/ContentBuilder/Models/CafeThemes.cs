using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Floors, walls and surroundings of the cafe's room. Each covers it whole: 20 cells of 0.6 m, 7 cells high.</summary>
public static class CafeThemes
{
    private const float Length = 12, Height = 4.2f, Half = CafePiece.Cell / 2;

    private static SKColor C(string text) => SKColor.Parse(text);

    private sealed record Wall(string Name, SKColor Upper, SKColor Lower, SKColor Rail, SKColor Mark, int Pattern);

    private static readonly (string Name, SKColor A, SKColor B, bool IsTiled)[] floors =
        [("Planks", C("E4BD8C"), C("D6AB78"), false), ("Tiles", C("F2EBDD"), C("BFDDD3"), true), ("Dark", C("A9745A"), C("96644C"), false)];

    private static readonly Wall[] walls =
    [
        new("Cream", C("F7EBD6"), C("BFDDD3"), Palette.White, C("EEDCBE"), 0),
        new("Sky", C("CFE3EA"), C("F4EBDD"), Palette.White, C("B7D3DE"), 1),
        new("Rose", C("F3D3CB"), C("C98A5A"), C("FDFCF7"), C("E9BCB2"), 2),
    ];

    /// <summary>
    /// How high the sun stands, and where its light goes in the room: at each hour it comes over the left wall and through the windows
    /// there.
    /// </summary>
    private const float SunHeight = 46, SunTurn = -54;

    /// <summary>What the sun's light goes along the left wall and away from it while it falls one metre.</summary>
    public static (float Along, float Away) Slant
    {
        get
        {
            var (sin, cos) = MathF.SinCos(SunTurn * MathF.PI / 180);
            var far = 1 / MathF.Tan(SunHeight * MathF.PI / 180);
            return (sin * far, cos * far);
        }
    }

    /// <summary>Colours of the light, as the streets have them at that hour; walls throw some of it back into the shade.</summary>
    private static readonly (string Name, string Sun, string Colors)[] hours =
    [
        ("Day", "FFFBF0", "envSkyColor=F4F8FF envEquatorColor=FFFFFF envGroundColor=FFF6EC useShadowColor shadowColor=D0CCE6"),
        ("Evening", "FFE2BC", "envSkyColor=F2E6FF envEquatorColor=FFF0F2 envGroundColor=FFE6DC useShadowColor shadowColor=D2BCD0"),
    ];

    public static IEnumerable<(string Name, Action<Mason> Build)> Models =>
    [
        .. floors.Select(static floor => ("Cafe_Floor_" + floor.Name, (Action<Mason>)(m => Floor(m, floor.B)))),
        .. walls.SelectMany(static wall => new (string, Action<Mason>)[]
        {
            // The room's own frame puts them half a cell away from the corner.
            ("Cafe_RightWall_" + wall.Name, m => Build(m.At(0, 0, -Half, 90), wall, isMirrored: true)),
            ("Cafe_LeftWall_" + wall.Name, m => Build(m.At(-Half, 0, 0), wall, isMirrored: false)),
            ("Cafe_Corner_" + wall.Name, m => m.Block(0.03f, -0.3f, 0.03f, 0.28f, Height + 0.4f, 0.28f, wall.Rail)),
        }),
        ("Cafe_Garden_Day", static m => Garden(m, C("9CCB93"), C("E6DCC8"))),
        ("Cafe_Garden_Evening", static m => Garden(m, C("7FA58E"), C("CBB7B4"))),
    ];

    /// <summary>What carries the floor: the floor itself is painted.</summary>
    private static void Floor(Mason m, SKColor b)
    {
        var middle = Length / 2 - Half;
        m.Block(middle, -0.3f, middle, Length + 0.2f, 0.295f, Length + 0.2f, b.Shade(), b.Times(0.72, 0.66, 0.66), 0.02f);
    }

    private static void PaintFloor(SKCanvas canvas, (string Name, SKColor A, SKColor B, bool IsTiled) floor)
    {
        if (floor.IsTiled)
            CafeSurfaces.Tiles(canvas, floor.A, floor.B);
        else
            CafeSurfaces.Boards(canvas, floor.A, floor.B);
    }

    private static void PaintWall(SKCanvas canvas, Wall wall) => CafeSurfaces.Wall(canvas, wall.Upper, wall.Lower, wall.Mark, wall.Pattern);

    /// <summary>Runs along +x and looks along +z. A mirrored one runs the other way, for the wall that it meets.</summary>
    private static void Build(Mason m, Wall wall, bool isMirrored)
    {
        var middle = isMirrored ? -Length / 2 : Length / 2;
        m.Block(middle, -0.3f, -0.1f, Length, Height + 0.3f, 0.2f, wall.Upper.Lit(0.2), wall.Upper, 0.01f);
        m.Block(middle, 1, 0.015f, Length, 0.07f, 0.03f, wall.Rail, null, 0);
        m.Block(middle, 0, 0.015f, Length, 0.12f, 0.03f, wall.Rail, null, 0);
        m.Block(middle, Height, -0.09f, Length, 0.1f, 0.24f, wall.Rail, null, 0.02f);
    }

    /// <summary>What is seen around the house.</summary>
    private static void Garden(Mason m, SKColor grass, SKColor way)
    {
        // Nothing lies where something else covers it: that would be drawn for nothing.
        m.At(6, 0, 6).Turned([(-0.4f, 46), (-0.4f, 10.3f), (-0.38f, 10.3f), (-0.38f, 5.8f)], 40, row => row == 0 ? grass : way);
        Terrace(m, way);
        FlowerBeds(m, grass);
    }

    /// <summary>What stands farther away, each by itself: most of it is out of sight, or so far that a coarse shape does.</summary>
    private static IEnumerable<(string Prop, Vector3 Place, float Turn, float Size)> Surroundings()
    {
        for (var i = 0; i < 34; i++)
        {
            var turn = i * 10.6f;
            // Nothing stands between the room and the player.
            if (turn is > 10 and < 80)
                continue;
            yield return (i % 5 == 0 ? "Prop_Blossom" : i % 3 == 0 ? "Prop_Pine" : "Prop_Tree", At(turn, 14.5f + i * 37 % 9), i * 70,
                1.2f + i % 3 * 0.25f);
        }
        for (var i = 0; i < 4; i++)
            yield return ("Prop_Bench", At(i * 90, 11.2f), 90 + i * 90, 1);

        static Vector3 At(float turn, float far)
        {
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
            return new(6 + sin * far, -0.4f, 6 + cos * far);
        }
    }

    /// <summary>For pictures of the room.</summary>
    public static void BuildSurroundings(Mason room)
    {
        foreach (var (prop, place, turn, size) in Surroundings())
            Places.Prop(room.At(place.X, place.Y, place.Z, turn, size), prop);
    }

    /// <summary>Slabs around the house, in rows that break their joints.</summary>
    private static void Terrace(Mason m, SKColor way)
    {
        const float Size = 1.2f, Joint = 0.05f, Reach = 9.9f;
        for (var row = -3; row < 13; row++)
            for (var i = -3; i < 13; i++)
            {
                float x = (i + (row & 1) / 2f) * Size + Size / 2, z = row * Size + Size / 2;
                var isUnderHouse = x is > 0.4f and < Length - 0.4f && z is > 0.4f and < Length - 0.4f;
                if (!isUnderHouse && MathF.Sqrt((x - 6) * (x - 6) + (z - 6) * (z - 6)) < Reach)
                    m.Floor(x, -0.37f, z, Size - Joint, Size - Joint, ((i * 5 + row * 3) & 3) switch
                    {
                        0 => way.Lit(0.3),
                        1 => way.Times(0.96, 0.95, 0.97).Lit(0.1),
                        _ => way.Lit(0.18),
                    });
            }
    }

    /// <summary>Along the two open sides. They stay below the floor: nothing hides the room.</summary>
    private static void FlowerBeds(Mason m, SKColor grass)
    {
        const float Away = Length + 0.55f;
        foreach (var side in new[] { m.At(0, -0.38f, Away), m.At(Away, -0.38f, 0, 90).At(-Length, 0, 0) })
        {
            side.Block(Length / 2, 0, 0, Length + 0.2f, 0.14f, 0.62f, C("F4EBDD"), C("D8C7A8"), 0.03f);
            for (var i = 0; i < 24; i++)
            {
                var (x, z) = (0.25f + i * 0.5f, i % 2 * 0.1f - 0.05f);
                side.Ball(x, 0.16f, z, 0.33f, 0.2f + i % 3 * 0.03f, 0.25f,
                    grass.Times(0.76 + i % 3 * 0.08, 0.86 + i % 3 * 0.05, 0.88 + i % 3 * 0.03), 8, 4);
                for (var j = 0; j < 3; j++)
                    side.Ball(x - 0.16f + j * 0.16f, 0.35f - j % 2 * 0.03f, z + (j * 7 + i * 5) % 4 * 0.08f - 0.12f, 0.05f, 0.04f, 0.05f,
                        (i / 2 % 4) switch { 0 => Palette.Rose, 1 => Palette.White, 2 => Palette.Sun, _ => Palette.Coral.Lit(0.3) }, 5, 2);
            }
        }
    }

    /// <summary>"Furniture/Floor_Planks" and so on.</summary>
    public static void Write(Output output)
    {
        CafeSurfaces.Write(output);
        foreach (var floor in floors)
        {
            output.Add("Cafe/Floor_" + floor.Name, "tile", CafeSurfaces.Picture(true, canvas => PaintFloor(canvas, floor)));
            Part(output, "Floor_" + floor.Name, CafeSurfaces.Ground, "Cafe/Floor_" + floor.Name, "-0.3,0,-0.3");
        }
        foreach (var wall in walls)
        {
            var paper = "Cafe/Wall_" + wall.Name;
            output.Add(paper, "tile", CafeSurfaces.Picture(false, canvas => PaintWall(canvas, wall)));
            Part(output, "RightWall_" + wall.Name, CafeSurfaces.Right, paper, "0,0,-0.3");
            Part(output, "LeftWall_" + wall.Name, CafeSurfaces.Left, paper, "-0.3,0,0");
            Part(output, "Corner_" + wall.Name);
        }
        var things = Surroundings().ToArray();
        var standing = string.Concat(things.Select(static (thing, i) => string.Create(CultureInfo.InvariantCulture, $"""
              node Thing{i}  at={thing.Place.X:0.###},{thing.Place.Y},{thing.Place.Z:0.###} angles=0,{thing.Turn},0 scale={thing.Size}
                + MeshRenderer  Mesh=Models/{thing.Prop} Texture=Models/Places_Texture HasOutline=false CastsShadow=false

            """)));
        foreach (var hour in hours)
            output.Text("Furniture/Garden_" + hour.Name, "ui", $"""
                node Garden_{hour.Name}
                  + MeshRenderer  Mesh=Models/Cafe_Garden_{hour.Name} Texture=Models/Places_Texture HasOutline=false CastsShadow=false
                  + SceneLightingLoader  useSkybox skyboxMaterial=@Sky/{hour.Name} useEnvColors {hour.Colors}
                  node Sun  tag=MainLight angles={SunHeight},{SunTurn},0
                    + Light  Color={hour.Sun}

                """ + standing, ["Models/Cafe_Garden_" + hour.Name, "Models/Places_Texture", "Sky/" + hour.Name,
                    .. things.Select(static thing => "Models/" + thing.Prop).Distinct()]);
    }

    /// <summary>The body, and before it the side that is painted.</summary>
    private static void Part(Output output, string name, string side = "", string picture = "", string place = "")
    {
        string mesh = "Models/Cafe_" + name, sheet = "Models/Cafe_Sheet_" + side;
        var text = $"""
            node {name}
              + MeshRenderer  Mesh={mesh} Texture=Models/Places_Texture HasOutline=false

            """;
        if (side == "")
            output.Text("Furniture/" + name, "ui", text, mesh, "Models/Places_Texture");
        else
            output.Text("Furniture/" + name, "ui", text + $"""
                  node Painted  at={place}
                    + MeshRenderer  Mesh={sheet} Texture={picture} HasOutline=false CastsShadow=false

                """, mesh, "Models/Places_Texture", sheet, picture);
    }

    /// <summary>The painted side of a floor or of both walls, for pictures of the room.</summary>
    public static void Draw(Render render, string theme, Matrix4x4 room)
    {
        foreach (var floor in floors.Where(floor => theme == "Floor_" + floor.Name))
            CafeSurfaces.Draw(render, CafeSurfaces.Ground, canvas => PaintFloor(canvas, floor), room);
        foreach (var wall in walls.Where(wall => theme == "RightWall_" + wall.Name))
            foreach (var side in new[] { CafeSurfaces.Left, CafeSurfaces.Right })
                CafeSurfaces.Draw(render, side, canvas => PaintWall(canvas, wall), room);
    }

    /// <summary>A corner of the room with that theme alone.</summary>
    public static IEnumerable<(string Name, Action<Mason> Build)> Samples =>
    [
        .. floors.Select(static floor => ("Floor_" + floor.Name, (Action<Mason>)(m =>
        {
            for (var i = 0; i < 4; i++)
                for (var j = 0; j < 4; j++)
                    m.Block(-0.45f + i * 0.3f, 0, -0.45f + j * 0.3f, 0.28f, 0.09f, 0.28f,
                        (floor.IsTiled ? i + j : j) % 2 == 0 ? floor.A : floor.B);
        }))),
        .. walls.Select(static wall => ("Wall_" + wall.Name, (Action<Mason>)(m =>
        {
            m.Block(0, 0, 0, 1.1f, 1.1f, 0.08f, wall.Upper);
            m.Block(0, 0, 0.045f, 1.1f, 0.36f, 0.02f, wall.Lower);
            m.Block(0, 0.36f, 0.05f, 1.1f, 0.05f, 0.04f, wall.Rail);
            for (var i = 0; i < 4; i++)
                m.Block(-0.4f + i * 0.27f, 0.48f, 0.042f, 0.12f, wall.Pattern == 0 ? 0.56f : 0.12f, 0.01f, wall.Mark, null, 0);
        }))),
        .. hours.Select(static hour => ("Garden_" + hour.Name, (Action<Mason>)(m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.12f, 0), 0.62f, hour.Name == "Evening" ? C("7FA58E") : C("9CCB93"), 20);
            Places.Prop(m.At(-0.2f, 0.1f, 0, 0, 0.34f), hour.Name == "Evening" ? "Prop_Pine" : "Prop_Blossom");
            m.Ball(0.34f, 0.75f, 0, 0.13f, 0.13f, 0.13f, hour.Name == "Evening" ? Palette.Coral : Palette.Sun, 12, 7);
        }))),
    ];
}
