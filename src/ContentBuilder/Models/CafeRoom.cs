/*
 * Writes what the cafe is put together from: prefabs of furniture and students with their clips
 * and controllers, shade, sunlight, grids, and pictures of pieces and suggested rooms. `Write`
 * makes what pieces share, then runs through `CafePieces.All`; its private overload composes a
 * prefab as text and lets `WriteTimeline` add to it if something moves or seats students. Assets
 * refer to each other by address, so a name built in one method must agree with its use in
 * another. `Photos` and `TemplatePhotos` build the models again for pictures, the latter from rows
 * that `CafeTables` reads.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// What the cafe's room is made of, ready to stand there: furniture with its body and with movements for those that use it, students without
/// weapons, the grid over which a piece is moved. Icons and templates' pictures are taken of the same models.
/// </summary>
public static class CafeRoom
{
    private const string Colors = "Models/Places_Texture", Icons = "UIs/01_Common/16_CafeItem/";

    /// <summary>Room between a piece's body and the edges of its cells.</summary>
    private const float Gap = 0.04f;

    /// <summary>
    /// Length of a piece's loop, shared by its timeline and by the clips of fish and clock hand, so
    /// that they come round together. The fish's keys between 1.5 and 4.5 seconds are fixed numbers
    /// and have to be moved by hand if this changes.
    /// </summary>
    private const int SeatSeconds = 6;

    /// <summary>It is darker under things and a little beyond them.</summary>
    private const string Shade = "Cafe/Shade";

    /// <summary>
    /// Added to the whole width and depth, so the sprite gains 0.15 on each side.
    /// </summary>
    private const float ShadeRim = 0.3f;

    /// <summary>What comes through a window: it brightens whatever it falls on.</summary>
    private const string Sunlight = "Cafe/Sunlight", SunlightMesh = "Models/Cafe_Sunlight", SunlightMaterial = "Cafe/Sunlight_Material";

    /// <summary>
    /// Writes a decimal point whatever the machine's language, since a comma would be taken for a
    /// separator in lists such as `Center=0,0.5,0`. Four decimals also round away float noise:
    /// 1.1600001 becomes 1.16.
    /// </summary>
    private static string Number(float value) => value.ToString("0.####", CultureInfo.InvariantCulture);

    /// <summary>
    /// "Cafe_Sit" gives "Animation/Figure_Short_Cafe_Sit", so a seat's movement must bear the name
    /// of a clip at such an address.
    /// </summary>
    private static string ClipOf(string movement) => "Animation/Figure_Short_" + movement;

    // Students.

    /// <summary>"Character/Ren_Cafe".</summary>
    public static void Figure(Output output, Character who)
    {
        string model = "Models/Figure_" + who.Id, controller = WriteController(output, who);
        output.Text($"Character/{who.Id}_Cafe", "ui", $"""
            node {who.Id}_Cafe  scale={who.Word("size", "1")}
              + CafeCharacter
              + MeshRenderer  Mesh={model} Texture={model}_Texture Material=@{Mouths.Material}
              + Animator  Controller={controller}
              {Mouths.Line($"{who.Id}_Cafe")}
              {Eyelids.Line($"{who.Id}_Cafe")}
              node floater
              node Shade  at=0,0.03,0 angles=90,0,0
                + SpriteRenderer  Texture=Effect/Sprite/Disc Size=0.66x0.5 Color=2A2E5C80
              # Who sits is touched here.
              node Bip001  at=0,{Number(Rig.At("Bip001").Y)},0
                + CapsuleCollider  Center=0,0.32,0 Radius=0.27 Height=1.05

            """, model, model + "_Texture", controller, Mouths.Material, "Effect/Sprite/Disc");
    }

    /// <summary>Each stands in her own way; all walk and react alike. Returns the controller's address.</summary>
    private static string WriteController(Output output, Character who)
    {
        // Starts with the idle clip that students share and replaces it if `Stances.InCafe` has a
        // stance for her. Her clip's name, its address and the controller's state then come from
        // one string.
        var (address, idle) = ($"Animation/Cafe_{who.Id}", "Figure_Short_Cafe_Idle");
        if (Stances.InCafe(who) is Movement stance)
        {
            var clip = Poses.Clip(stance, 0);
            idle = clip.Name = $"Cafe_{who.Id}_Idle";
            clip.Events.AddRange(Eyelids.EventsOf(stance));
            output.Text("Animation/" + idle, "clip", clip.Write());
        }
        // The two tests on `CafeMove` exclude each other, so she walks while it is on and returns
        // to idle when it is off. It starts at 0.
        AnimatorCondition walks = new("CafeMove", AnimatorTest.On), stands = new("CafeMove", AnimatorTest.Off);
        var controller = new AnimatorController
        {
            Name = "Cafe_" + who.Id,
            Parameters = new() { ["CafeMove"] = 0 },
            States =
            [
                new() { Name = "Cafe_Idle", ClipName = idle }, new() { Name = "Cafe_Walk", ClipName = "Figure_Short_Cafe_Walk" },
                new() { Name = "Cafe_Reaction", ClipName = "Figure_Short_Cafe_Reaction" }, new() { Name = "Empty" },
            ],
        };
        // Picks states by their place in the list above, 0 for idle and 1 for walking, so
        // reordering that list breaks this. Reaction and Empty get no transitions: the graph
        // neither enters nor leaves them by itself.
        controller.States[0].Transitions.Add(new() { To = "Cafe_Walk", Duration = 0.2f, Conditions = [walks] });
        controller.States[1].Transitions.Add(new() { To = "Cafe_Idle", Duration = 0.2f, Conditions = [stands] });
        output.Text(address, "animator", controller.Write(),
            [.. controller.States.Where(static state => state.ClipName != "").Select(static state => "Animation/" + state.ClipName)]);
        return address;
    }

    // Furniture.

    public static void Write(Output output)
    {
        CafeThemes.Write(output);
        WriteGrids(output);
        WriteShade(output);
        WriteSunlight(output);
        output.Text("FurnitureEditShaderAnimation", "data", """
            { "kind": "ShaderColorsAnimationData", "name": "FurnitureEditShaderAnimation", "duration": 1.7, "loop": true, "settings": [
              { "colorName": "_Color", "curve01": [[0, 0], [0.5, 1], [1, 0]], "startColor": "FFFFFF", "endColor": "ADFFD1" },
              { "colorName": "_OutlineColor", "curve01": [[0, 0], [0.5, 1], [1, 0]], "startColor": "6B5C80", "endColor": "42825C" } ] }
            """);
        // Moves the node that the prefab names after the piece's Part. Sway turns at 1.5 and 4.5
        // seconds and rise at 2 and 4, so the path isn't a straight line; both end at 0, where
        // they began.
        output.Text("Animation/Cafe_Fish", "clip", new AnimationClip { Name = "Cafe_Fish", Wrap = WrapMode.Loop }
            .Add("Cafe_Fish", "position", Curve.Smooth((0, 0), (1.5f, 0.16f), (3, 0), (4.5f, -0.16f), (SeatSeconds, 0)),
                Curve.Smooth((0, 0), (2, 0.03f), (4, -0.03f), (SeatSeconds, 0)), Curve.Constant(0)).Write());
        // Turns about x because a hung piece looks along +x. A whole turn ends as it began, so the
        // loop shows no jump.
        output.Text("Animation/Cafe_ClockHand", "clip", new AnimationClip { Name = "Cafe_ClockHand", Wrap = WrapMode.Loop }
            .Add("Cafe_ClockHand", "angles", Curve.Linear((0, 0), (SeatSeconds, -360)), Curve.Constant(0), Curve.Constant(0)).Write());
        foreach (var piece in CafePieces.All)
            Write(output, piece);
    }

    private static void Write(Output output, CafePiece piece)
    {
        string mesh = "Models/" + piece.Mesh, address = "Furniture/" + piece.Name;
        // Builds the mesh just to measure it for the collider. One without corners would fail at
        // `Max`.
        var corners = Places.Build(m => Places.Prop(m, piece.Mesh), []).Corners;
        // Taken from the cells and not from the mesh, so that neighbours on the grid don't touch:
        // 3 by 1 cells give 1.76 by 0.56.
        var (width, height) = (piece.Width * CafePiece.Cell - Gap, piece.Height * CafePiece.Cell - Gap);
        var high = corners.Max(static corner => corner.Position.Y);
        var deep = corners.Max(static corner => corner.Position.X);
        // The box starts at the wall or the floor, so its centre is half its depth or height away.
        // Hung pieces have their depth along x and their width along z.
        var body = piece.Hangs ? $"Center={Number(deep / 2)},0,0 Size={Number(deep)},{Number(height)},{Number(width)}"
            : $"Center=0,{Number(high / 2)},0 Size={Number(width)},{Number(high)},{Number(height)}";
        var needs = new List<string> { mesh, Colors };
        // The empty last line ends the text with a line break; without it the next node would be
        // glued to `ColliderCombination`.
        var text = new StringBuilder($"""
            node {piece.Name}
              + MeshRenderer  Mesh={mesh} Texture={Colors}
              + BoxCollider  {body}
              + ColliderCombination

            """);
        // Hung pieces don't stand on the floor and the rug lies flat on it, so they go without a
        // shade.
        if (!piece.Hangs && piece.Mesh != "Cafe_Rug")
        {
            needs.Add(Shade);
            text.Append($"  node Shade  at=0,0.028,0 angles=90,0,0\n    + SpriteRenderer  Texture={Shade}"
                + $" Size={Number(width + ShadeRim)}x{Number(height + ShadeRim)} Color=4A3A6C70\n");
        }
        if (piece.Name == "Window")
        {
            // The same slant shapes the mesh in `WriteSunlight`, where a corner one unit up moves
            // by `away` in x and by `-along` in z; hence the order and the sign here.
            var (along, away) = CafeThemes.Slant;
            needs.AddRange([SunlightMesh, Sunlight, SunlightMaterial]);
            text.Append($"  node Sunlight\n    + WindowSunlight  Slant={Number(away)},{Number(-along)}\n"
                + $"    + MeshRenderer  Mesh={SunlightMesh} Texture={Sunlight} Material=@{SunlightMaterial} Color=40341F"
                + " HasOutline=false CastsShadow=false\n");
        }
        if (piece.Part != "")
        {
            needs.Add("Models/" + piece.Part);
            text.Append($"  node {piece.Part}\n    + MeshRenderer  Mesh=Models/{piece.Part} Texture={Colors}\n");
        }
        if (piece.Part != "" || piece.Seats != null)
            WriteTimeline(output, piece, text, needs);
        // Seats may share a movement, as on the sofa, which puts its address into the list twice.
        output.Text(address, "ui", text.ToString(), [.. needs.Distinct()]);
    }

    /// <summary>A track for each student, or for each pair, named by their numbers; the game binds those that have come.</summary>
    private static void WriteTimeline(Output output, CafePiece piece, StringBuilder text, List<string> needs)
    {
        text.Append($"  timeline  duration={SeatSeconds} Wrap=Loop\n    track object_idle  bind={piece.Name}\n");
        if (piece.Part != "")
        {
            needs.Add("Animation/" + piece.Part);
            // A second longer than the timeline, so the clip is still running when the loop starts
            // over.
            text.Append($"      clip AnimationTimelineClip  Duration={SeatSeconds + 1} Clip=Animation/{piece.Part}\n");
        }
        if (piece.Seats is not CafeSeat[] seats)
            return;
        for (var i = 0; i < seats.Length; i++)
        {
            var (seat, place) = (seats[i], $"Animation/Seat_{piece.Name}_{i}");
            // Constant curves hold the student at the seat's place and turn, while the movement's
            // clip on the same track supplies the pose.
            output.Text(place, "clip", new AnimationClip { Name = $"Seat_{piece.Name}_{i}", Length = 1, Wrap = WrapMode.Loop }
                .Add("", "position", Curve.Constant(seat.X), Curve.Constant(seat.Y), Curve.Constant(seat.Z))
                .Add("", "angles", Curve.Constant(0), Curve.Constant(seat.Turn), Curve.Constant(0)).Write());
            needs.Add(place);
            needs.Add(ClipOf(seat.Movement));
        }
        // Read once, since the property filters and sorts anew at each call. Its order decides who
        // gets which seat and how pairs are named.
        var students = Students;
        // Two required seats get a track for each pair, the number that sorts first on seat 0.
        // Four students give 6 tracks, and a pair has no second track in reverse order, so a
        // lookup must sort the numbers likewise.
        if (piece.Role == "required" && seats.Length == 2)
        {
            for (var i = 0; i < students.Length; i++)
                for (var j = i + 1; j < students.Length; j++)
                    Track($"requiredtrack_{students[i]}_{students[j]}", (students[i], 0), (students[j], 1));
            return;
        }
        // Otherwise there is one track for each student, dealt round the seats: at the tank with
        // its three, the first and the fourth student both get seat 0.
        for (var i = 0; i < students.Length; i++)
            Track($"{piece.Role}track_{students[i]}", (students[i], i % seats.Length));

        void Track(string name, params (string Student, int Seat)[] seated)
        {
            text.Append($"    track {name}\n");
            foreach (var (student, seat) in seated)
                text.Append($"      track {student}\n"
                    + $"        clip AnimationTimelineClip  Duration={SeatSeconds + 1} Clip={ClipOf(seats[seat].Movement)}\n"
                    + $"        clip AnimationTimelineClip  Duration={SeatSeconds + 1} Clip=Animation/Seat_{piece.Name}_{seat}\n");
        }
    }

    /// <summary>By the numbers that the tables know them by.</summary>
    private static string[] Students =>
        [.. Character.All.Value.Where(static who => !who.IsEnemy).Select(static who => who.Number).Order(StringComparer.Ordinal)];

    private static void WriteShade(Output output) => output.Add(Shade, "png", Shapes.Picture(64, 64, static canvas =>
    {
        using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White, MaskFilter = soft };
        canvas.DrawRoundRect(11, 11, 42, 42, 8, 8, paint);
    }));

    /// <summary>The light of four panes, slanted as the sun throws it on the floor. The middle of its window is the origin.</summary>
    private static void WriteSunlight(Output output)
    {
        output.Add(Sunlight, "png", Shapes.Picture(128, 128, static canvas =>
        {
            using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 1.6f);
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White, MaskFilter = soft };
            // Panes reach from 5 to 61 and from 67 to 123 of 128 pixels, which leaves 6 for the
            // window's bar and 5 at the edges for the blur.
            foreach (var x in new[] { 5, 67 })
                foreach (var y in new[] { 5, 67 })
                    canvas.DrawRect(x, y, 56, 56, paint);
        }));
        output.Text(SunlightMaterial, "data", """
            { "kind": "Material", "name": "Sunlight", "shader": "unlit", "floats": { "_DstBlend": 1, "_ZWrite": 0 } }
            """);
        var (along, away) = CafeThemes.Slant;
        // Lays the window's square on the floor by turning height into a shift: corner (1, 1)
        // lands at x = away and z = 1 - along, times `Glass`. The second texture coordinate runs
        // against Y, as pictures count from the top.
        output.Add(SunlightMesh, "mesh", new Mesh([.. new (int X, int Y)[] { (-1, -1), (1, -1), (1, 1), (-1, 1) }.Select(corner => new MeshVertex
        {
            Position = new Vector3(corner.Y * away, 0, corner.X - corner.Y * along) * CafePieces.Glass,
            Normal = Vector3.UnitY,
            Uv = new((1 + corner.X) / 2f, (1 - corner.Y) / 2f),
            Color = uint.MaxValue,
            Weights = 255,
        })], [0, 1, 2, 0, 2, 3]).Write());
    }

    private static void WriteGrids(Output output)
    {
        // Pixels for one cell, so the floor's picture is 960 by 960 and the wall's 960 by 336.
        // Squares are inset by 5 and thus 38 wide.
        const int Dots = 48;
        foreach (var (name, rows) in new[] { ("Floor", 20), ("Wall", 7) })
            output.Add("Cafe/Grid_" + name, "png", Shapes.Picture(20 * Dots, rows * Dots, canvas =>
            {
                for (var i = 0; i < 20; i++)
                    for (var j = 0; j < rows; j++)
                        canvas.Stroke(FormattableString.Invariant(
                            $"M{i * Dots + 5} {j * Dots + 5} h{Dots - 10} v{Dots - 10} h{10 - Dots} Z"), Palette.White.Alpha(0.85), 3);
            }));
    }

    // Pictures.

    /// <summary>Of each piece and each theme, as its model looks.</summary>
    public static void Photos(Output output)
    {
        // Trophies are left out here. Hung pieces are turned by -90, which undoes the 90 of
        // `CafePieces.Hung`, and a Part is shown at its place of rest.
        foreach (var piece in CafePieces.All.Where(static piece => !piece.Name.StartsWith("Trophy_", StringComparison.Ordinal)))
            Photo(output, piece.Name, m =>
            {
                // Those that hang look to the side.
                var ahead = piece.Hangs ? m.At(0, 0, 0, -90) : m;
                Places.Prop(ahead, piece.Mesh);
                if (piece.Part != "")
                    Places.Prop(ahead, piece.Part);
            });
        foreach (var (name, build) in CafeThemes.Samples)
            Photo(output, name, build);
    }

    private static void Photo(Output output, string name, Action<Mason> build)
    {
        // Builds once to measure and lets `Vehicles.Photo` build again. The camera's distance
        // grows with the box's diagonal, so small and large pieces fill their icons about alike.
        var corners = Places.Build(build, []).Corners;
        var low = corners.Aggregate(new Vector3(float.MaxValue), static (at, corner) => Vector3.Min(at, corner.Position));
        var high = corners.Aggregate(new Vector3(float.MinValue), static (at, corner) => Vector3.Max(at, corner.Position));
        var (middle, size) = ((low + high) / 2, (high - low).Length());
        output.Add(Icons + "CafeItem_Icon_" + name, "png",
            Vehicles.Photo(192, 192, null, middle + Vector3.Normalize(new(0.55f, 0.55f, 1.2f)) * size * 2.4f, middle, 24, build));
    }

    /// <summary>The rooms that the game suggests, furnished as the tables have them.</summary>
    public static void TemplatePhotos(Output output)
    {
        var rows = CafeTables.Read();
        // The same placing as `m.At(0, 0, 8.485f, 135)` below, as a matrix for `CafeThemes.Draw`;
        // change both together. 8.485 is half the diagonal of 20 by 20 cells, 12 by 12, so the
        // middle of such a floor comes to the origin, below the point at which the camera looks.
        var room = Matrix4x4.CreateRotationY(135 * MathF.PI / 180) * Matrix4x4.CreateTranslation(0, 0, 8.485f);
        // Rooms are rendered in parallel, but this loop receives them in the tables' order and
        // calls `output` from one thread. The rows are shared by the workers, so they must stay
        // unchanged meanwhile.
        foreach (var (id, large) in rows.Elements.GroupBy(static element => element["FurnitureTemplateId"]).AsParallel().AsOrdered()
            .Select(template => (template.Key, Vehicles.Photo(1440, 810, Palette.Sky, new(0, 23.4f, -38.6f), new(0, 1, 0), 17.5f,
                m => Furnish(m.At(0, 0, 8.485f, 135), [.. template], rows.Pieces), new(-0.35f, 0.8f, -0.6f), render =>
                {
                    foreach (var element in template)
                        CafeThemes.Draw(render, rows.Pieces[element["FurnitureId"]], room);
                }))))
        {
            output.Add($"{Icons}Template_{id}", "png", large);
            // Scales the finished picture down by 2.25 both ways, which spares a second rendering.
            using var image = SKImage.FromEncodedData(large);
            output.Add($"{Icons}Template_{id}_Small", "png", Shapes.Picture(640, 360, canvas =>
                canvas.DrawImage(image, new SKRect(0, 0, 640, 360), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear))));
        }
    }

    private static void Furnish(Mason room, Dictionary<string, string>[] elements, Dictionary<string, string> models)
    {
        foreach (var element in elements)
        {
            var model = models[element["FurnitureId"]];
            // Turns cells into units, so 3 becomes 1.8. The second number is depth on the floor
            // but height on a wall. Wall pieces look along +x, so the right wall at x 0 takes them
            // unturned and the left one at z 0 needs -90.
            float x = Value("PositionX") * CafePiece.Cell, y = Value("PositionY") * CafePiece.Cell;
            if (Array.Find(CafePieces.All, piece => piece.Name == model) is CafePiece piece)
                Places.Prop(element["Location"] switch
                {
                    "WallLeft" => room.At(x, y, 0, -90),
                    "WallRight" => room.At(0, y, x),
                    _ => room.At(x, 0, y, Value("Rotation")),
                }, piece.Mesh);
            else if (model.StartsWith("Floor_", StringComparison.Ordinal))
                Places.Prop(room.At(CafePiece.Cell / 2, 0, CafePiece.Cell / 2), "Cafe_" + model);
            else if (model.StartsWith("Garden_", StringComparison.Ordinal))
            {
                Places.Prop(room, "Cafe_" + model);
                CafeThemes.BuildSurroundings(room);
            }
            else if (model.StartsWith("RightWall_", StringComparison.Ordinal))
            {
                // One row stands for both walls: "RightWall_A" also places "LeftWall_A", so a
                // model must exist under either name.
                Places.Prop(room.At(0, 0, CafePiece.Cell / 2), "Cafe_" + model);
                Places.Prop(room.At(CafePiece.Cell / 2, 0, 0), "Cafe_" + model.Replace("Right", "Left", StringComparison.Ordinal));
            }

            float Value(string column) => float.Parse(element[column], CultureInfo.InvariantCulture);
        }
    }
}

/// <summary>The rows of the cafe's tables that pictures are made from.</summary>
internal static class CafeTables
{
    private static string File => Path.Combine(Sources.Content, "world", "cafe.txt");

    /// <summary>
    /// Written out in full because the property `File` hides the class of that name here.
    /// </summary>
    public static string Source => System.IO.File.ReadAllText(File);

    /// <summary>Templates' places, and the model of each piece by its number.</summary>
    public static (List<Dictionary<string, string>> Elements, Dictionary<string, string> Pieces) Read()
    {
        List<Dictionary<string, string>> elements = [];
        Dictionary<string, string> pieces = [];
        // What carries over from line to line. A section's heading clears the columns, and the
        // next row with a leading bar then supplies their names.
        var (section, columns) = ("", Array.Empty<string>());
        foreach (var line in System.IO.File.ReadLines(File))
        {
            if (line.StartsWith('['))
            {
                section = line.Trim('[', ']');
                columns = [];
            }
            if (!line.StartsWith('|'))
                continue;
            // "| 12 | Furniture/Bed |" becomes "12" and "Furniture/Bed". An empty cell at either
            // end needs a space between its bars, or it is trimmed off with them.
            string[] cells = [.. line.Trim().Trim('|').Split('|').Select(static cell => cell.Trim())];
            if (columns.Length == 0)
            {
                columns = cells;
                continue;
            }
            // Pairing stops at the shorter side, so a row with too few cells lacks its last
            // columns and fails where one of them is looked up.
            var row = columns.Zip(cells).ToDictionary(static pair => pair.First, static pair => pair.Second);
            if (section == "FurnitureTemplateElement")
                elements.Add(row);
            // A later row replaces an earlier one with the same Id. The prefab must begin with
            // "Furniture/", as that many characters are cut off: "Furniture/Bed" gives "Bed", the
            // name in `CafePieces.All`.
            if (section == "Furniture")
                pieces[row["Id"]] = row["Prefab"]["Furniture/".Length..];
        }
        return (elements, pieces);
    }
}
