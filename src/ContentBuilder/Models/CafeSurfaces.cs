/*
 * Supplies the cafe room's floor and two walls as flat rectangles, and the painters for their
 * pictures. Write exports one mesh for each side, which the themes share, while Picture turns a
 * painter callback into the image laid on it; CafeThemes pairs the two. Draw skips the export and
 * renders the same Sheet with a freshly painted texture. Boards, Tiles and Wall work on a canvas
 * in centimetres with y growing downwards, and rely on Sheet's texture coordinates to put x = 0 at
 * the room's corner. Each paints back to front, so shading comes last.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// The painted sides of the cafe's room: boards and tiles of its floors, panels and paper of its walls, with the dusk of
/// the corners. They are drawn in centimetres; the corner of the room is their left.
/// </summary>
public static class CafeSurfaces
{
    /// <summary>
    /// These words become part of the mesh names, such as "Models/Cafe_Sheet_LeftWall", which
    /// CafeThemes builds again from the same constants.
    /// </summary>
    public const string Ground = "Floor", Left = "LeftWall", Right = "RightWall";

    /// <summary>
    /// Must agree with CafeThemes, which has 12 m and 4.2 m for the same room. Panels puts the top
    /// of the panelling 1 m above the floor, where the rail of CafeThemes.Build runs.
    /// </summary>
    private const int Length = 1200, Height = 420, Panels = 100;

    /// <summary>Pixels a centimetre.</summary>
    private const float Fine = 1.6f;

    private static readonly SKColor dusk = new(112, 84, 128);

    /// <summary>A sheet in the room's frame, the corner at its origin.</summary>
    private static Solid Sheet(string side)
    {
        // Centimetres become metres here. Before holds the wall sheets 6 mm in front of the planes
        // through the corner, so that they don't coincide with the wall bodies.
        const float Far = Length / 100f, High = Height / 100f, Before = 0.006f;
        // In each case along × up gives the normal, so one order of triangles faces all three
        // sheets into the room. Keep that when changing a direction.
        var (along, up, normal, start) = side switch
        {
            Ground => (Vector3.UnitX * Far, -Vector3.UnitZ * Far, Vector3.UnitY, new(0, 0, Far)),
            Left => (Vector3.UnitX * Far, Vector3.UnitY * High, Vector3.UnitZ, new Vector3(0, 0, Before)),
            _ => (-Vector3.UnitZ * Far, Vector3.UnitY * High, Vector3.UnitX, new Vector3(Before, 0, Far)),
        };
        var solid = new Solid();
        // The right wall runs towards the corner, so its u is turned round: its end at z = 0 gets
        // u = 0, as the left wall's start does. v is 1 - y because pictures begin at the top.
        foreach (var (x, y) in new[] { (0, 0), (1, 0), (1, 1), (0, 1) })
            solid.Corners.Add(new(start + along * x + up * y, normal, new(side == Right ? 1 - x : x, 1 - y), default));
        solid.Triangles.AddRange([0, 1, 2, 0, 2, 3]);
        return solid;
    }

    public static void Write(Output output)
    {
        foreach (var side in new[] { Ground, Left, Right })
        {
            var sheet = Sheet(side);
            output.Add("Models/Cafe_Sheet_" + side, "mesh", new Mesh([.. sheet.Corners.Select(static corner => new MeshVertex
            {
                Position = corner.Position,
                Normal = corner.Normal,
                Uv = corner.Uv,
                Color = uint.MaxValue,
                Weights = 255,
            })], [.. sheet.Triangles.Select(static corner => (ushort)corner)]).Write());
        }
    }

    public static byte[] Picture(bool isFloor, Action<SKCanvas> paint) => Shapes.Picture(Length, isFloor ? Length : Height, paint, Fine);

    /// <summary>For pictures of the room.</summary>
    public static void Draw(Render render, string side, Action<SKCanvas> paint, Matrix4x4 room)
    {
        // Painters go on in centimetres; the canvas scale fits 1200 of them to the texture's
        // width.
        const float Scale = Solid.TextureWidth / (float)Length;
        render.Draw(Sheet(side), Render.Texture(canvas =>
        {
            canvas.Scale(Scale);
            paint(canvas);
        }, (int)((side == Ground ? Length : Height) * Scale)), room, outline: 0);
    }

    // Floors.

    public static void Boards(SKCanvas canvas, SKColor light, SKColor dark)
    {
        const int Wide = 30, Rim = 36;
        // The fixed seed gives the same floor at each build. Board draws from this generator too,
        // so one more or one fewer call changes all boards after it.
        var random = new Random(7);
        var line = dark.Times(0.72, 0.62, 0.62);
        // A row begins up to 199 cm outside the picture, so that joints of neighbouring rows
        // seldom meet. Starting at -150 with a board of 200, the first joint is at 50.
        for (var row = 0; row < Length / Wide; row++)
            for (float x = -random.Next(200), end; x < Length; x = end)
            {
                end = x + 170 + random.Next(130);
                Board(canvas, new(x, row * Wide, end, (row + 1) * Wide), light.Mix(dark, random.Next(5) * 0.16), line, random);
            }
        // A darker rim frames the room.
        var rim = dark.Times(0.95, 0.89, 0.85);
        // The inner outline runs against the outer one, which leaves the middle open under the
        // nonzero winding rule.
        canvas.Fill($"M0 0H{Length}V{Length}H0Z M{Rim} {Rim}V{Length - Rim}H{Length - Rim}V{Rim}Z", rim);
        foreach (var at in new[] { Rim, Rim + 9 })
            canvas.Stroke($"M{at} {at}H{Length - at}V{Length - at}H{at}Z", at == Rim ? line.Alpha(0.5) : rim, at == Rim ? 1.6f : 2.6f);
        // Clamping moves each corner of the room to the rim's inner corner, (1200, 0) to (1164,
        // 36), which draws the mitre joints.
        foreach (var (x, y) in new[] { (0, 0), (Length, 0), (0, Length), (Length, Length) })
            canvas.Stroke($"M{x} {y}L{Math.Clamp(x, Rim, Length - Rim)} {Math.Clamp(y, Rim, Length - Rim)}", line.Alpha(0.4), 1.4f);
        Dusk(canvas);
    }

    private static void Board(SKCanvas canvas, SKRect board, SKColor color, SKColor line, Random random)
    {
        using var paint = new SKPaint { Color = color };
        canvas.DrawRect(board, paint);
        canvas.Save();
        // Grain may start 89 cm in and run 139 cm, farther than a short board of 170 reaches.
        canvas.ClipRect(board);
        for (var i = 0; i < 3; i++)
        {
            float y = board.Top + 5 + i * 9 + random.Next(4), x = board.Left + random.Next(90), far = 50 + random.Next(90);
            // Fractions need a point whatever the machine's culture, or the path would break.
            // Paths elsewhere insert whole numbers only.
            canvas.Stroke(FormattableString.Invariant($"M{x} {y}q{far / 2} {random.Next(-4, 5)} {far} 0"), line.Alpha(0.13), 1.1f);
        }
        canvas.Restore();
        canvas.Stroke(FormattableString.Invariant($"M{board.Left} {board.Top + 1.4f}H{board.Right}"), SKColors.White.Alpha(0.2), 1.2f);
        // Only the top and left edges: the next board and the next row draw the others.
        canvas.Stroke(FormattableString.Invariant($"M{board.Left} {board.Top}H{board.Right}M{board.Left} {board.Top}V{board.Bottom}"),
            line.Alpha(0.42), 1);
    }

    public static void Tiles(SKCanvas canvas, SKColor light, SKColor dark)
    {
        const int Size = 60, Corner = 11;
        var random = new Random(5);
        for (var x = 0; x < Length; x += Size)
            for (var y = 0; y < Length; y += Size)
            {
                var color = ((x + y) / Size % 2 == 0 ? light : dark).Mix(SKColors.White, random.Next(4) * 0.05);
                canvas.Fill($"M{x} {y}h{Size}v{Size}h-{Size}Z", color);
                canvas.Stroke($"M{x + 2} {y + Size - 3}V{y + 2}H{x + Size - 3}", SKColors.White.Alpha(0.45), 1.6f);
                canvas.Stroke($"M{x} {y}h{Size}v{Size}", dark.Shade().Alpha(0.7), 1.2f);
            }
        // A second pass, since a diamond lies over up to four tiles and later tiles would cover
        // it. Including Length gives the far edges their halves.
        for (var x = 0; x <= Length; x += Size)
            for (var y = 0; y <= Length; y += Size)
                canvas.Fill($"M{x - Corner} {y}l{Corner} -{Corner}l{Corner} {Corner}l-{Corner} {Corner}Z", dark.Times(0.8, 0.86, 0.88));
        Dusk(canvas);
    }

    /// <summary>Along both walls it is darker.</summary>
    private static void Dusk(SKCanvas canvas)
    {
        // The floor's top edge meets the left wall and its left edge the right wall, so the two
        // shades overlap in the corner.
        Shade(canvas, Length, new(0, 0), new(0, 110), 0.34);
        Shade(canvas, Length, new(0, 0), new(110, 0), 0.34);
    }

    private static void Shade(SKCanvas canvas, int height, SKPoint from, SKPoint to, double strength)
    {
        using var shader = Shapes.Gradient(from, to, dusk.Alpha(strength), dusk.Alpha(strength * 0.3), dusk.Alpha(0));
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawRect(0, 0, Length, height, paint);
    }

    // Walls.

    /// <summary>Paper above, wooden panels below. Patterns are stripes with sprigs, dots, and small waves.</summary>
    public static void Wall(SKCanvas canvas, SKColor paper, SKColor panel, SKColor mark, int pattern)
    {
        const int Foot = Height - Panels;
        canvas.Clear(paper);
        for (var i = 0; i < Length / 60; i++)
        {
            var x = i * 60 + 30;
            if (pattern == 0)
            {
                canvas.Fill($"M{x - 15} 0h30v{Foot}h-30Z", mark.Alpha(0.62));
                canvas.Stroke($"M{x - 19} 0v{Foot}M{x + 19} 0v{Foot}", mark.Alpha(0.8), 1.2f);
            }
            // Between stripes for pattern 0; otherwise every second row shifts by 30 cm. Rows end
            // at y = 298, above the panels at 320.
            for (var j = 0; j < 6; j++)
                Sprig(canvas, x + (pattern == 0 ? 30 : j % 2 * 30), 28 + j * 54, mark.Times(0.93, 0.88, 0.86), pattern);
        }
        canvas.Fill($"M0 {Foot}H{Length}V{Height}H0Z", panel);
        for (var x = 0; x < Length; x += 80)
        {
            canvas.Fill($"R{x + 9} {Foot + 17} 62 64 3", panel.Times(0.93, 0.93, 0.95));
            // Dark at the top and left, light at the bottom and right: the field looks sunken.
            canvas.Stroke($"M{x + 10} {Foot + 80}V{Foot + 18}H{x + 70}", panel.Times(0.74, 0.74, 0.82), 2);
            canvas.Stroke($"M{x + 10} {Foot + 81}H{x + 71}V{Foot + 18}", panel.Lit(0.7), 2);
            canvas.Fill($"R{x + 17} {Foot + 25} 46 48 2", panel.Lit(0.14));
        }
        using (var shader = Shapes.Gradient(new(0, Foot), new(0, Foot - 60), dusk.Alpha(0.12), dusk.Alpha(0)))
        using (var paint = new SKPaint { Shader = shader })
            canvas.DrawRect(0, 0, Length, Foot, paint);
        Shade(canvas, Height, new(0, Height), new(0, Height - 60), 0.22);
        Shade(canvas, Height, new(0, 0), new(120, 0), 0.26);
    }

    private static void Sprig(SKCanvas canvas, int x, int y, SKColor color, int pattern)
    {
        // Any pattern but 1 and 2 gets the leafy sprig, though Wall adds stripes for 0 alone.
        if (pattern == 1)
            canvas.Fill($"O{x} {y} 4 4 O{x - 9} {y} 1.6 1.6 O{x + 9} {y} 1.6 1.6 O{x} {y - 9} 1.6 1.6 O{x} {y + 9} 1.6 1.6", color);
        else if (pattern == 2)
            canvas.Stroke($"M{x - 12} {y}q6 -7 12 0t12 0", color, 2.4f);
        else
            canvas.Fill($"M{x} {y + 9}q-9 -4 -7 -13q7 2 7 13q0 -11 7 -13q2 9 -7 13Z O{x} {y - 9} 2.4 2.4", color);
    }
}
