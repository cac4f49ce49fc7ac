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

    /// <summary>Colours of the light, as the streets have them at that hour. The sun stands behind the player.</summary>
    private static readonly (string Name, string Sun, string Angles, string Colors)[] hours =
    [
        ("Day", "FFFBF0", "53.5,-146.7,0",
            "envSkyColor=F4F8FF envEquatorColor=FFFFFF envGroundColor=FFF6EC useShadowColor shadowColor=BFBDE0"),
        ("Evening", "FFE2BC", "44,-157,0",
            "envSkyColor=F2E6FF envEquatorColor=FFF0F2 envGroundColor=FFE6DC useShadowColor shadowColor=BDA9CB"),
    ];

    public static IEnumerable<(string Name, Action<Mason> Build)> Models =>
    [
        .. floors.Select(static floor => ("Cafe_Floor_" + floor.Name, (Action<Mason>)(m => Floor(m, floor.A, floor.B, floor.IsTiled)))),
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

    private static void Floor(Mason m, SKColor a, SKColor b, bool isTiled)
    {
        var from = -Half;
        m.Block(from + Length / 2, -0.3f, from + Length / 2, Length + 0.2f, 0.295f, Length + 0.2f, b.Shade(), b.Times(0.72, 0.66, 0.66),
            0.02f);
        var count = isTiled ? 10 : 20;
        var size = Length / count;
        for (var i = 0; i < count; i++)
            for (var j = 0; j < (isTiled ? count : 4); j++)
            {
                var width = isTiled ? size : Length / 4;
                // Planks lie in a broken bond.
                var shift = !isTiled && i % 2 == 1 ? width / 2 : 0;
                var (start, end) = (Math.Max(0, j * width - shift),
                    Math.Min(Length, (j + 1) * width - shift + (j == 3 && !isTiled ? shift : 0)));
                m.Floor(from + (start + end) / 2, 0, from + (i + 0.5f) * size, end - start - 0.02f, size - 0.02f,
                    isTiled ? (i + j) % 2 == 0 ? a : b : (i * 3 + j * 5) % 4 == 0 ? b : a);
            }
    }

    /// <summary>Runs along +x and looks along +z. A mirrored one runs the other way, for the wall that it meets.</summary>
    private static void Build(Mason m, Wall wall, bool isMirrored)
    {
        var middle = isMirrored ? -Length / 2 : Length / 2;
        m.Block(middle, -0.3f, -0.1f, Length, Height + 0.3f, 0.2f, wall.Upper.Lit(0.2), wall.Upper, 0.01f);
        m.Block(middle, 0, 0.002f, Length, 1, 0.004f, wall.Lower, null, 0);
        m.Block(middle, 1, 0.015f, Length, 0.07f, 0.03f, wall.Rail, null, 0);
        m.Block(middle, 0, 0.015f, Length, 0.12f, 0.03f, wall.Rail, null, 0);
        m.Block(middle, Height, -0.09f, Length, 0.1f, 0.24f, wall.Rail, null, 0.02f);
        for (var i = 0; i < 20; i++)
        {
            var x = (isMirrored ? -1 : 1) * (i + 0.5f) * Length / 20;
            if (wall.Pattern == 0)
                m.Block(x, 1.07f, 0.001f, 0.26f, Height - 1.07f, 0.003f, wall.Mark, null, 0);
            for (var j = 0; j < 5 && wall.Pattern > 0; j++)
                m.Block(x, 1.35f + j * 0.6f + i % 2 * 0.3f, 0.001f, wall.Pattern == 1 ? 0.09f : 0.16f, wall.Pattern == 1 ? 0.09f : 0.05f,
                    0.003f, wall.Mark, null, 0);
        }
    }

    /// <summary>What is seen around the house.</summary>
    private static void Garden(Mason m, SKColor grass, SKColor way)
    {
        m.Rod(new(6, -0.42f, 6), new(6, -0.4f, 6), 46, grass, 40);
        m.Rod(new(6, -0.4f, 6), new(6, -0.38f, 6), 10.4f, way, 40);
        for (var i = 0; i < 34; i++)
        {
            var turn = i * 10.6f;
            // Nothing stands between the room and the player.
            if (turn is > 10 and < 80)
                continue;
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
            var far = 14.5f + i * 37 % 9;
            Places.Prop(m.At(6 + sin * far, -0.4f, 6 + cos * far, i * 70, 1.2f + i % 3 * 0.25f),
                i % 5 == 0 ? "Prop_Blossom" : i % 3 == 0 ? "Prop_Pine"
                : "Prop_Tree");
        }
        for (var i = 0; i < 16; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 16);
            Places.Prop(m.At(6 + sin * 11.2f, -0.4f, 6 + cos * 11.2f, 90 + i * 22.5f), i % 4 == 0 ? "Prop_Bench" : "Cover_Planter");
        }
    }

    /// <summary>"Furniture/Floor_Planks" and so on.</summary>
    public static void Write(Output output)
    {
        foreach (var floor in floors)
            Part(output, "Floor_" + floor.Name, "Cafe_Floor_" + floor.Name);
        foreach (var wall in walls)
            foreach (var part in new[] { "RightWall_", "LeftWall_", "Corner_" })
                Part(output, part + wall.Name, "Cafe_" + part + wall.Name);
        foreach (var hour in hours)
            output.Text("Furniture/Garden_" + hour.Name, "ui", $"""
                node Garden_{hour.Name}
                  + MeshRenderer  Mesh=Models/Cafe_Garden_{hour.Name} Texture=Models/Places_Texture HasOutline=false CastsShadow=false
                  + SceneLightingLoader  useSkybox skyboxMaterial=@Sky/{hour.Name} useEnvColors {hour.Colors}
                  node Sun  tag=MainLight angles={hour.Angles}
                    + Light  Color={hour.Sun}

                """, "Models/Cafe_Garden_" + hour.Name, "Models/Places_Texture", "Sky/" + hour.Name);
    }

    private static void Part(Output output, string name, string mesh) => output.Text("Furniture/" + name, "ui", $"""
        node {name}
          + MeshRenderer  Mesh=Models/{mesh} Texture=Models/Places_Texture HasOutline=false

        """, "Models/" + mesh, "Models/Places_Texture");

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
