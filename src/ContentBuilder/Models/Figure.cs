using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// A character as a 3D figure of some 8,000 triangles, three heads high, built from the same description as the portrait:
/// the fringe's locks, the hair's style, the clothes' colours, the face's or mask's drawing.
/// </summary>
public sealed partial class Figure
{
    /// <summary>One unit of the portrait in metres, and the height of its line y = 411 (the chin).</summary>
    private const float Unit = 0.0014f, Chin = 0.925f;

    private readonly Character who;
    private readonly Solid solid = new();
    private readonly Func<Vector3, Hold> head = _ => new(Rig.Find("Bip001 Head"));

    public Solid Solid => solid;

    /// <summary>Masks have no eyes to close.</summary>
    public int PictureHeight => who.IsEnemy ? Solid.TextureHeight + ClothHeight : TextureHeight;

    /// <summary>What it wears, for pictures that are drawn without a graphics device.</summary>
    public uint[] Picture() => Render.Texture(Paint, PictureHeight);

    public Figure(Character who)
    {
        this.who = who;
        Legs();
        Torso();
        foreach (var side in (ReadOnlySpan<int>)[1, -1])
            Arm(side);
        Clothes();
        if (who.IsEnemy)
            Mask();
        else
        {
            HeadAndFace();
            Locks();
            HairStyle();
            Extras();
        }
        // One that has her cuffs' colour would grow out of her arm.
        Weapons.Add(solid, who.Word("weapon", "none"), who.Words("weapon").Count > 1 ? who.Color("weapon", "sun", 1) : who.Trim);
        Settle();
    }

    /// <summary>
    /// The head is modelled as the portrait shows it, on a longer neck: it is lowered and turned over, because a viewer that faces a
    /// figure sees its right side on the left.
    /// </summary>
    private void Settle()
    {
        bool IsOfHead(int corner) => Rig.IsOfHead(solid.Corners[corner].Hold.Bone);
        for (var t = 0; t < solid.Triangles.Count; t += 3)
            if (IsOfHead(solid.Triangles[t]))
                (solid.Triangles[t + 1], solid.Triangles[t + 2]) = (solid.Triangles[t + 2], solid.Triangles[t + 1]);
        static int OtherSide(int bone) =>
            Rig.Joints[bone].Name is var name && name.StartsWith("Hair_R", StringComparison.Ordinal) ? Rig.Find("Hair_L" + name[6..])
            : name.StartsWith("Hair_L", StringComparison.Ordinal) ? Rig.Find("Hair_R" + name[6..]) : bone;
        for (var i = 0; i < solid.Corners.Count; i++)
        {
            // Everything is placed in the upper part of the picture.
            var corner = solid.Corners[i];
            corner = solid.Corners[i] = corner with { Uv = corner.Uv * new Vector2(1, Solid.TextureHeight / (float)PictureHeight) };
            if (!IsOfHead(i))
                continue;
            solid.Corners[i] = corner with
            {
                Position = new(-corner.Position.X, corner.Position.Y - Rig.Lowered, corner.Position.Z),
                Normal = corner.Normal with { X = -corner.Normal.X },
                Hold = corner.Hold with { Bone = OtherSide(corner.Hold.Bone), Other = OtherSide(corner.Hold.Other) },
            };
        }
    }

    // Head.

    private static float HeightOf(float y) => Chin + (411 - y) * Unit;

    /// <summary>From the chin up: half the width of the head, and how far its front and its back reach.</summary>
    private static readonly (float Up, float Half, float Front, float Back)[] profile =
    [
        (0, 0.03f, 0.135f, 0.005f), (0.04f, 0.078f, 0.158f, 0.055f), (0.12f, 0.132f, 0.169f, 0.121f), (0.22f, 0.175f, 0.177f, 0.166f),
        (0.3f, 0.192f, 0.183f, 0.185f), (0.4f, 0.202f, 0.19f, 0.194f), (0.55f, 0.204f, 0.196f, 0.196f), (0.7f, 0.194f, 0.186f, 0.186f),
        (0.85f, 0.15f, 0.144f, 0.144f), (0.96f, 0.08f, 0.077f, 0.077f), (1, 0.001f, 0.001f, 0.001f),
    ];

    private void HeadAndFace()
    {
        const int rows = 17, sides = 32;
        const float nose = 0.235f;
        // The picture covers 75 degrees to either side. Behind, hair grows down to the nape.
        solid.Grid(rows, sides, true, At, (r, c) => MathF.Abs(Turned(c + 0.5f)) > 115 && r > 1 ? Under : null, head, false, (r, c) =>
            new(Math.Clamp(0.25f + Turned(c) / 76 * 0.245f, 0.003f, 0.497f),
                Math.Clamp((300 - (At(r, 0).Y - Chin) / Unit) / 300, 0.002f, 0.98f)));
        // A face is lit as a whole: its normals look ahead rather than follow the cheeks. Below the chin lies a shade and a line.
        for (var i = 0; i < solid.Corners.Count; i++)
            if (solid.Corners[i] is { Uv: { X: < 0.5f, Y: < 1 }, Normal: var normal })
                solid.Corners[i] = solid.Corners[i] with
                {
                    Normal = Vector3.Normalize(
                        normal * new Vector3(0.75f, normal.Y < 0 ? 0.7f : 0.25f, 0.4f) + new Vector3(0, 0.25f, 0.75f)),
                };

        foreach (var s in (ReadOnlySpan<int>)[1, -1])
            solid.Ball(new(s * 0.2f, 1.07f, -0.02f), new(0.016f, 0.036f, 0.026f), who.Skin, head, 10, 6);

        // Lines stand closer together ahead, where the nose is.
        static float Turned(float c)
        {
            var turn = MathF.IEEERemainder(c / sides, 1) * MathF.Tau;
            return (turn - 0.4f * MathF.Sin(turn)) * 180 / MathF.PI;
        }

        static Vector3 At(int r, int c)
        {
            // Row 0 is the middle of the chin from below.
            var up = r == 0 ? 0 : MathF.Pow((r - 1) / (rows - 1f), 1.15f);
            var next = Math.Max(1, Array.FindIndex(profile, row => row.Up >= up));
            var t = (up - profile[next - 1].Up) / (profile[next].Up - profile[next - 1].Up);
            var size = Vector4.Max(new(0.001f), Smooth(next - 1, t, static i => profile[Math.Clamp(i, 0, profile.Length - 1)] is var row
                ? new(row.Half, row.Front, row.Back, 0) : default));
            if (r == 0)
                return new(0, Chin - 0.006f, 0.06f);
            var turn = Turned(c);
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
            var tip = MathF.Max(0, 1 - MathF.Abs(turn) / 9) * MathF.Max(0, 1 - MathF.Abs(up - nose) / 0.055f);
            return new(sin * size.X, Chin + up * 0.415f, cos * (cos > 0 ? size.Y : size.Z) + tip * 0.016f);
        }
    }

    /// <summary>A smooth way through points, of which `t` lies behind the one of that number.</summary>
    private static Vector4 Smooth(int number, float t, Func<int, Vector4> point)
    {
        Vector4 a = point(number - 1), b = point(number), c = point(number + 1), d = point(number + 2);
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
    }

    /// <summary>
    /// The left half of the texture: the face, or what the mask shows. Other mouths stand on the right, below the colours.
    /// </summary>
    public void Paint(SKCanvas canvas)
    {
        solid.PaintSwatches(canvas);
        PaintCloth(canvas);
        if (who.IsEnemy)
        {
            canvas.ClipRect(new SKRect(0, 0, 512, 512));
            canvas.Clear(who.Trim);
            canvas.Scale(512 / 300f, 512 / 350f);
            canvas.Translate(-106, -84);
            Recipes.All.Draw(canvas, "mask." + who.Word("mask", "bag"), who.Own);
            return;
        }
        PaintLock(canvas, true);
        PaintLock(canvas, false);
        canvas.Save();
        canvas.ClipRect(new SKRect(0, 0, 512, 512));
        PaintFace(canvas, "", Lids.Open);
        canvas.Restore();
        if (solid.Colors.Count > Mouths.RoomForColors)
            throw new FormatException($"{who.File}: {solid.Colors.Count} colours leave no room for the mouths");
        Mouths.Paint(canvas, (place, mouth) => PaintFace(place, mouth, Lids.Open));
        Eyelids.Paint(canvas, (place, lids) => PaintFace(place, "", lids));
    }

    /// <summary>Without a mouth's name she has her own.</summary>
    private void PaintFace(SKCanvas canvas, string mouth, Lids lids)
    {
        canvas.Clear(who.Skin);
        canvas.Scale(512 / 300f);
        canvas.Translate(-106, -113);
        // The fringe throws a shade. Its locks lie on the head as they do in `Locks`.
        using (var fringe = Hair.Outline(Array.ConvertAll(Fringe(),
            static point => new Vector2(256 + Turn(point.X) * 147 / 76, point.Y + 11))))
            canvas.Fill(fringe, who.Skin.Shade().Mix(who.Skin, 0.25));
        // Eyes grow for the smaller head; the surface widens everything by itself.
        canvas.Save();
        canvas.Scale(0.97f, 1.16f, 256, 306);
        Face.Draw(canvas, who, Mood.All[0] with { Lids = lids, Blush = 0.45, Mouth = mouth, BrowLift = lids == Lids.Happy ? 4 : -3 }, 1.25f);
        canvas.Restore();
        foreach (var extra in Portraits.Extras(who).Where(extra => extra.OnFace))
        {
            canvas.Save();
            canvas.Scale(0.97f, 1.14f, 256, 306);
            Recipes.All.Draw(canvas, extra.Part, extra.Own, weight: 1.3f);
            canvas.Restore();
        }
    }

    public static Vector2[] Star(float size) =>
        [.. Enumerable.Range(0, 10)
            .Select(i => new Vector2(-MathF.Sin(i * MathF.PI / 5), MathF.Cos(i * MathF.PI / 5)) * (i % 2 == 0 ? size : size * 0.46f))];

    // Masks.

    private void Mask()
    {
        var kind = who.Word("mask", "bag");
        // Half width and height of each ring, as shares; how square the shape is; depth against width.
        var (rings, square, depth) = kind switch
        {
            "bag" => (new[] { (412f, 108f), (330, 116), (250, 120), (170, 112), (104, 106) }, 0.6f, 0.62f),
            "bucket" => ([(420f, 128f), (300, 121), (200, 114), (100, 106)], 0f, 0.95f),
            "screen" => ([(406f, 132f), (396, 140), (250, 140), (108, 140), (98, 132)], 1f, 0.86f),
            "dome" => ([(414f, 112f), (330, 126), (322, 136), (250, 134), (170, 116), (110, 70), (90, 20)], 0f, 0.96f),
            "bell" => ([(404f, 148f), (376, 150), (344, 128), (300, 111), (230, 101), (156, 89), (112, 64), (92, 20)], 0f, 1f),
            "lantern" => ([(430f, 92f), (394, 104), (340, 138), (270, 146), (200, 134), (156, 112), (120, 100), (112, 90)], 0f, 0.98f),
            _ => ([(424f, 60f), (400, 104), (340, 126), (262, 128), (180, 116), (110, 72), (84, 20)], 0f, 1f),
        };
        // A lantern is carved on all four sides, so that one sees its face from everywhere.
        var isCarved = kind == "lantern";
        // Televisions have a screen on either side as well; with corners where both meet.
        var isScreen = kind == "screen";
        var sides = isCarved || isScreen ? 24 : 20;
        var middle = new Vector3(0, 0, -0.005f);
        Vector3 At(int r, int c)
        {
            var (y, half) = rings[Math.Clamp(r - 1, 0, rings.Length - 1)];
            if (r == 0 || r == rings.Length + 1)
                half = 0.5f;
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
            if (square > 0)
            {
                var power = 2 + square * 6;
                var wide = 1 / MathF.Pow(MathF.Pow(MathF.Abs(sin), power) + MathF.Pow(MathF.Abs(cos), power), 1 / power);
                sin = sin * wide;
                cos = cos * wide;
            }
            return middle + new Vector3(sin * half * 0.00172f, HeightOf(y), cos * half * 0.00172f * depth);
        }
        var back = isScreen ? sides * 3 / 8 : sides / 4;
        float Across(int r, int c)
        {
            // Each side's face runs back to its middle where the next one begins: neighbours are mirrored, and no seam is seen.
            if (isCarved)
                return MathF.Asin(MathF.Sin(c * 2 * MathF.Tau / sides)) / (MathF.PI / 2) * 100;
            var at = At(r, c);
            return (isScreen && MathF.Abs(at.X) * depth > MathF.Abs(at.Z) ? at.Z / depth : at.X) / 0.00172f * 0.955f;
        }
        solid.Grid(rings.Length + 1, sides, true, At, (r, c) => r == 0 || r == rings.Length || !isCarved && c >= back && c < sides - back
            ? kind == "dome" && r < 2 ? who.Coat : who.Trim : null, head, false, (r, c) =>
        {
            // Corners on the silhouette would sample its outline.
            var y = rings[Math.Clamp(r - 1, 0, rings.Length - 1)].Item1;
            return new(Math.Clamp((256 + Across(r, c) - 106) / 300 * 0.5f, 0.002f, 0.498f),
                Math.Clamp((MathF.Max(y, kind is "bag" or "bucket" ? 122 : 0) - 84) / 350, 0.002f, 0.998f));
        });
        switch (kind)
        {
            case "screen":
                foreach (var (x, length) in new[] { (0.1f, 0.11f), (-0.08f, 0.08f) })
                {
                    solid.Tube([new(new(x * 0.7f, 1.35f, 0), 0.009f, 0.009f), new(new(x, 1.36f + length, 0), 0.009f, 0.009f)], 6,
                        Palette.Ink, head);
                    solid.Ball(new(x, 1.37f + length, 0), new(0.024f), Palette.Coral, head, 8, 5);
                }
                break;
            case "bucket":
                solid.Tube([.. Enumerable.Range(0, 9).Select(i => (i - 4) * 0.36f).Select(turn => new Ring(new(MathF.Sin(turn) * 0.16f,
                    1.35f + MathF.Cos(turn) * 0.1f, 0), 0.01f, 0.01f))], 6, Palette.Slate, head);
                break;
            case "bell":
                solid.Tube([.. Enumerable.Range(0, 9).Select(static i => i * MathF.PI / 8).Select(static turn =>
                    new Ring(new(MathF.Cos(turn) * 0.05f, 1.36f + MathF.Sin(turn) * 0.08f, 0), 0.014f, 0.014f))], 6, Palette.Slate, head);
                break;
            case "helmet":
                solid.Tube([new(new(0, 1.22f, 0.225f), 0.035f, 0.02f), new(new(0, 1.36f, 0.14f), 0.035f, 0.02f),
                    new(new(0, 1.4f, 0), 0.035f, 0.02f), new(new(0, 1.34f, -0.15f), 0.035f, 0.02f)], 6, who.Coat, head);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Ball(new(s * 0.222f, 1.09f, 0), new(0.026f, 0.052f, 0.05f), Palette.Coral, head, 8, 5);
                break;
            case "lantern":
                solid.Tube([new(new(0, 1.33f, 0), 0.12f, 0.12f), new(new(0, 1.36f, 0), 0.125f, 0.125f)], 12, Palette.Sun, head);
                for (var i = 0; i < 6; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
                    solid.Tube([new(new(sin * 0.105f, 1.36f, cos * 0.105f), 0.034f, 0.02f),
                        new(new(sin * 0.125f, 1.45f, cos * 0.125f), 0.003f, 0.003f)], 5, Palette.Sun, head);
                }
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.14f, 1.3f, 0), 0.05f, 0.02f), new(new(s * 0.23f, 1.4f, 0), 0.05f, 0.02f),
                        new(new(s * 0.27f, 1.5f, 0), 0.004f, 0.004f)], 6, Palette.Sun, head);
                break;
        }
    }
}
