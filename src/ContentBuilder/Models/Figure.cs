using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// A character as a 3D figure of about 4,000 triangles, three heads high, built from the same description as the portrait:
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
    public int PictureHeight => who.IsEnemy ? Solid.TextureHeight : Eyelids.TextureHeight;

    /// <summary>What it wears, for pictures that are drawn without a graphics device.</summary>
    public uint[] Picture() => Render.Texture(Paint, PictureHeight);

    public Figure(Character who)
    {
        this.who = who;
        Legs();
        Torso();
        foreach (var side in (ReadOnlySpan<int>)[1, -1]) Arm(side);
        Clothes();
        if (who.IsEnemy) Mask();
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
            if (!IsOfHead(i)) continue;
            solid.Corners[i] = corner with
            {
                Position = new(-corner.Position.X, corner.Position.Y - Rig.Lowered, corner.Position.Z),
                Normal = corner.Normal with { X = -corner.Normal.X },
                Hold = corner.Hold with { Bone = OtherSide(corner.Hold.Bone), Other = OtherSide(corner.Hold.Other) },
            };
        }
    }

    // ---- Head ----

    private static float HeightOf(float y) => Chin + (411 - y) * Unit;

    private void HeadAndFace()
    {
        ReadOnlySpan<(float Y, float Half, float Shift)> profile =
        [
            (0, 0.036f, 0.03f), (0.045f, 0.088f, 0.022f), (0.12f, 0.139f, 0.012f), (0.22f, 0.177f, 0.004f), (0.3f, 0.193f, 0),
            (0.4f, 0.202f, 0), (0.55f, 0.204f, 0), (0.7f, 0.194f, 0), (0.85f, 0.15f, 0), (0.96f, 0.08f, 0), (1, 0.001f, 0),
        ];
        var rows = profile.ToArray();
        const int sides = 24;
        Vector3 At(int r, int c)
        {
            var (t, half, shift) = rows[Math.Max(0, r - 1)];
            if (r == 0) half = 0.001f;
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
            return new(sin * half, Chin + t * 0.415f - (r == 0 ? 0.006f : 0), shift + cos * half * 0.96f);
        }
        // The picture covers 75 degrees to either side; the rest of the head is plain skin, and hair grows down to the nape.
        float Turned(float c) => MathF.IEEERemainder(c * 360f / sides, 360);
        SKColor? Plain(int r, float turn) => turn < 75 ? null : turn > 110 && r > 1 && !who.IsEnemy ? Under : who.Skin;
        solid.Grid(rows.Length, sides, true, At, (r, c) => Plain(r, MathF.Abs(Turned(c + 0.5f))), head, false, (r, c) =>
            new(0.25f + Turned(c) / 76 * 0.245f, Math.Clamp((300 - (At(r, 0).Y - Chin) / Unit) / 300, 0.002f, 0.998f)));
        // A face is lit as a whole: its normals look ahead rather than follow the cheeks.
        for (var i = 0; i < solid.Corners.Count; i++)
            if (solid.Corners[i].Uv.X < 0.5f)
                solid.Corners[i] = solid.Corners[i] with
                {
                    Normal = Vector3.Normalize(solid.Corners[i].Normal * new Vector3(0.75f, 0.25f,
                    0.4f) + new Vector3(0, 0.25f, 0.75f))
                };
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
            solid.Ball(new(s * 0.2f, 1.07f, -0.01f), new(0.018f, 0.036f, 0.026f), who.Skin, head, 6, 4);
    }

    /// <summary>
    /// The left half of the texture: the face, or what the mask shows. Other mouths stand on the right, below the colours.
    /// </summary>
    public void Paint(SKCanvas canvas)
    {
        solid.PaintSwatches(canvas);
        if (who.IsEnemy)
        {
            canvas.ClipRect(new SKRect(0, 0, 512, 512));
            canvas.Clear(who.Trim);
            canvas.Scale(512 / 300f, 512 / 350f);
            canvas.Translate(-106, -84);
            Recipes.All.Draw(canvas, "mask." + who.Word("mask", "bag"), who.Own);
            return;
        }
        PaintLock(canvas);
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
        canvas.Fill("M0 0 L512 0 L512 96 L0 130Z", who.Skin.Shade());
        canvas.Scale(512 / 300f);
        canvas.Translate(-106, -113);
        // Eyes grow for the smaller head; the surface widens everything by itself.
        canvas.Save();
        canvas.Scale(0.92f, 1.2f, 256, 306);
        Face.Draw(canvas, who, Mood.All[0] with { Lids = lids, Blush = 0.45, Mouth = mouth, BrowLift = lids == Lids.Happy ? 4 : 0 }, 1.25f);
        canvas.Restore();
        foreach (var extra in Portraits.Extras(who).Where(extra => extra.OnFace))
        {
            canvas.Save();
            canvas.Scale(0.92f, 1.15f, 256, 306);
            Recipes.All.Draw(canvas, extra.Part, extra.Own, weight: 1.3f);
            canvas.Restore();
        }
    }

    // ---- Hair ----

    /// <summary>How far to the side, in degrees, a point of the portrait lies on the head.</summary>
    private static float Turn(float x)
    {
        var d = x - 256;
        return 0.5f * d + 0.18f * d * MathF.Abs(d) / 130;
    }

    private void HairStyle()
    {
        Hold Back(Vector3 p) => Rig.Hang("Hair_Back", p.Y - Rig.Lowered);
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            Hold Side(Vector3 p) => Rig.Hang(s > 0 ? "Hair_R" : "Hair_L", p.Y - Rig.Lowered);
            switch (who.Word("hair", "short"))
            {
                case "twin":
                    solid.Ball(new(s * 0.225f, 1.215f, -0.04f), new(0.03f, 0.042f, 0.042f), who.Trim, head, 8, 4);
                    Tail(Side, [(s * 0.23f, 1.23f, -0.045f, 0.036f), (s * 0.30f, 1.22f, -0.05f, 0.06f), (s * 0.36f, 1.1f, -0.05f, 0.072f),
                        (s * 0.375f, 0.95f, -0.05f, 0.066f), (s * 0.365f, 0.8f, -0.04f, 0.046f), (s * 0.385f, 0.68f, -0.03f, 0.006f)]);
                    break;
                case "drill":
                    solid.Ball(new(s * 0.23f, 1.17f, 0.01f), new(0.035f, 0.045f, 0.04f), who.Trim, head, 8, 4);
                    Strand(Side, [.. Enumerable.Range(0, 15)
                        .Select(i => (s * (0.262f + 0.012f * MathF.Sin(i)), 1.16f - i * 0.031f, 0f,
                            (i % 3 == 0 ? 0.044f : 0.072f) * (1 - i * 0.038f)))]);
                    break;
                case "braids":
                    Strand(Side, [.. Enumerable.Range(0, 14)
                        .Select(i => (s * (0.19f - i * 0.004f), 1.0f - i * 0.031f, 0.09f + i * 0.004f,
                            i == 13 ? 0.004f : i % 3 == 0 ? 0.025f : 0.046f))]);
                    solid.Ball(new(s * 0.145f, 0.64f, 0.135f), new(0.026f, 0.014f, 0.026f), who.Trim, Side, 8, 3);
                    break;
                case "buns":
                    solid.Ball(new(s * 0.155f, 1.37f, -0.03f), new(0.078f, 0.072f, 0.072f), who.Hair, head, 12, 7);
                    break;
                case "sidebraid" when s > 0:
                    Strand(Side, [.. Enumerable.Range(0, 15)
                        .Select(i => (0.19f - i * 0.006f, 1.0f - i * 0.031f, 0.08f + i * 0.006f,
                            i == 14 ? 0.004f : i % 3 == 0 ? 0.026f : 0.053f))]);
                    break;
                case "pony" when s > 0:
                    // The tail falls to one side, so that it is seen from the front too.
                    solid.Ball(new(0.07f, 1.385f, -0.1f), new(0.045f, 0.04f, 0.045f), who.Trim, head, 8, 4);
                    Tail(Back, [(0.07f, 1.39f, -0.11f, 0.04f), (0.14f, 1.46f, -0.16f, 0.062f), (0.24f, 1.39f, -0.24f, 0.084f),
                        (0.31f, 1.2f, -0.27f, 0.086f), (0.32f, 0.98f, -0.27f, 0.07f), (0.34f, 0.8f, -0.26f, 0.048f),
                        (0.38f, 0.68f, -0.26f, 0.006f)]);
                    break;
                case "onebun" when s > 0:
                    solid.Ball(new(0, 1.42f, -0.06f), new(0.088f, 0.074f, 0.08f), who.Hair, head, 12, 7);
                    break;
            }
        }
    }

    private void Strand(Func<Vector3, Hold> hold, (float X, float Y, float Z, float Radius)[] points)
    {
        var rings = points.Select(point => new Ring(new(point.X, point.Y, point.Z), point.Radius, point.Radius * 0.86f)).ToArray();
        // Below each bulge lies a shade.
        solid.Tube(rings, 6, who.Hair, hold, true, row => points[row + 1].Radius < points[row].Radius ? Under : who.Hair);
    }

    private void Extras()
    {
        foreach (var word in who.Words("extras"))
        {
            var (name, color) = word.Split(':') is [var first, var second] ? (first, Palette.Parse(second)) : (word, who.Trim);
            switch (name)
            {
                case "starpin":
                    solid.Plate(Star(0.044f), 0.007f, color,
                    Matrix4x4.CreateRotationY(-0.75f) * Matrix4x4.CreateTranslation(-0.168f, 1.225f, 0.165f),
                    new(Rig.Find("Bip001 Head"))); break;
                case "flower":
                    for (var i = 0; i < 5; i++)
                    {
                        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                        solid.Ball(new(-0.17f + sin * 0.026f, 1.23f + cos * 0.03f, 0.15f + sin * 0.02f), new(0.022f), color, head, 6, 4);
                    }
                    solid.Ball(new(-0.18f, 1.23f, 0.162f), new(0.018f), Palette.Sun, head, 6, 4);
                    break;
                case "beret":
                    solid.Tube([new(new(-0.005f, 1.27f, -0.02f), 0.238f, 0.232f), new(new(0.004f, 1.295f, -0.022f), 0.26f, 0.248f),
                        new(new(0.016f, 1.328f, -0.028f), 0.271f, 0.256f), new(new(0.026f, 1.364f, -0.033f), 0.26f, 0.246f),
                        new(new(0.034f, 1.396f, -0.037f), 0.226f, 0.214f), new(new(0.04f, 1.419f, -0.04f), 0.168f, 0.16f),
                        new(new(0.044f, 1.433f, -0.04f), 0.095f, 0.092f), new(new(0.046f, 1.437f, -0.04f), 0.03f, 0.03f)], 20, color, head, true,
                        row => row == 0 ? color.Shade() : color);
                    solid.Plate(Star(0.036f), 0.007f, Palette.Sun,
                        Matrix4x4.CreateRotationY(0.5f) * Matrix4x4.CreateTranslation(0.13f, 1.335f, 0.2f), new(Rig.Find("Bip001 Head")));
                    break;
                case "catcap":
                    solid.Tube([new(new(0, 1.25f, -0.012f), 0.246f, 0.24f), new(new(0, 1.298f, -0.012f), 0.247f, 0.241f),
                        new(new(0, 1.3f, -0.012f), 0.237f, 0.231f), new(new(0, 1.34f, -0.012f), 0.226f, 0.221f),
                        new(new(0, 1.376f, -0.012f), 0.2f, 0.196f), new(new(0, 1.406f, -0.012f), 0.158f, 0.156f),
                        new(new(0, 1.426f, -0.012f), 0.1f, 0.1f), new(new(0, 1.435f, -0.012f), 0.012f, 0.012f)], 18, color, head, true,
                        row => row == 0 ? color.Shade() : color);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                        solid.Tube([new(new(s * 0.13f, 1.36f, -0.01f), 0.055f, 0.035f), new(new(s * 0.155f, 1.43f, -0.01f), 0.034f, 0.022f),
                            new(new(s * 0.17f, 1.485f, -0.01f), 0.004f, 0.004f)], 8, color, head);
                    break;
                case "cap":
                    solid.Tube([new(new(0, 1.262f, -0.012f), 0.246f, 0.24f), new(new(0, 1.32f, -0.014f), 0.236f, 0.23f),
                        new(new(0, 1.37f, -0.018f), 0.204f, 0.2f), new(new(0, 1.404f, -0.022f), 0.15f, 0.148f),
                        new(new(0, 1.422f, -0.024f), 0.07f, 0.07f), new(new(0, 1.426f, -0.024f), 0.012f, 0.012f)], 18, color, head);
                    // The peak.
                    solid.Ball(new(0, 1.268f, 0.225f), new(0.16f, 0.014f, 0.1f), color.Shade(), head, 14, 5);
                    break;
                case "headphones":
                    solid.Tube([.. Enumerable.Range(0, 13).Select(i => (i - 6) * 0.262f)
                        .Select(turn => new Ring(new(MathF.Sin(turn) * 0.262f, 1.16f + MathF.Cos(turn) * 0.262f, -0.01f), 0.016f, 0.016f))],
                        6, color, head);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    {
                        solid.Ball(new(s * 0.258f, 1.09f, -0.005f), new(0.03f, 0.066f, 0.058f),
                        color, head, 10, 6); solid.Ball(new(s * 0.28f, 1.09f, -0.005f), new(0.014f, 0.036f, 0.032f), Palette.White, head, 8,
                        4);
                    }
                    break;
                case "goggles":
                    solid.Tube([new(new(0, 1.275f, -0.012f), 0.246f, 0.242f), new(new(0, 1.305f, -0.012f), 0.228f, 0.224f)], 18,
                        Palette.Cocoa, head, false);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    {
                        solid.Ball(new(s * 0.066f, 1.305f, 0.2f), new(0.056f, 0.044f, 0.026f),
                        color, head, 10, 6); solid.Ball(new(s * 0.066f, 1.307f, 0.213f), new(0.04f, 0.03f, 0.02f), Palette.Sky, head, 10,
                        6);
                    }
                    break;
                case "pencil":
                    solid.Tube([new(new(0.222f, 1.3f, 0.03f), 0.009f, 0.009f), new(new(0.25f, 1.16f, 0.125f), 0.009f, 0.009f)], 6,
                    color, head); break;
            }
        }
    }

    public static Vector2[] Star(float size) =>
        [.. Enumerable.Range(0, 10)
            .Select(i => new Vector2(-MathF.Sin(i * MathF.PI / 5), MathF.Cos(i * MathF.PI / 5)) * (i % 2 == 0 ? size : size * 0.46f))];

    // ---- Masks ----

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
            if (r == 0 || r == rings.Length + 1) half = 0.5f;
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
                solid.Tube([.. Enumerable.Range(0, 9).Select(i => (i - 4) * 0.36f)
                .Select(turn => new Ring(new(MathF.Sin(turn) * 0.16f, 1.35f + MathF.Cos(turn) * 0.1f, 0), 0.01f, 0.01f))], 6, Palette.Slate,
                head); break;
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
                    var (sin,
                    cos) = MathF.SinCos(i * MathF.Tau / 6); solid.Tube([new(new(sin * 0.105f, 1.36f, cos * 0.105f), 0.034f, 0.02f),
                        new(new(sin * 0.125f, 1.45f, cos * 0.125f), 0.003f, 0.003f)], 5, Palette.Sun, head);
                }
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.14f, 1.3f, 0), 0.05f, 0.02f), new(new(s * 0.23f, 1.4f, 0), 0.05f, 0.02f),
                        new(new(s * 0.27f, 1.5f, 0), 0.004f, 0.004f)], 6, Palette.Sun, head);
                break;
        }
    }

    // ---- Body ----

    private static Hold Between(string a, string b, float share) => new(Rig.Find(a), Rig.Find(b), Math.Clamp(share, 0, 1));

    private static Hold Trunk(Vector3 p) => p.Y switch
    {
        < 0.47f => new(Rig.Find("Bip001")),
        < 0.57f => Between("Bip001", "Bip001 Spine", (p.Y - 0.47f) * 10),
        < 0.69f => Between("Bip001 Spine", "Bip001 Spine1", (p.Y - 0.57f) / 0.12f),
        < 0.84f => new(Rig.Find("Bip001 Spine1")),
        _ => Between("Bip001 Spine1", "Bip001 Neck", (p.Y - 0.84f) * 14),
    };

    /// <summary>Skirts and coats hang in four panels, freer towards the hem.</summary>
    private static Hold Hem(Vector3 p)
    {
        if (p.Y > 0.5f) return Trunk(p);
        var end = p.Y < 0.4f ? "1" : "";
        var free = Math.Clamp((0.5f - p.Y) * 2f, 0, 0.9f);
        // Ahead and behind it follows both legs, beside a leg both of its panels, or it would hang in a fold between them.
        var right = Math.Clamp(0.5f + p.X * 6, 0, 1);
        if (right is > 0 and < 1)
        {
            var panel = p.Z >= 0 ? "Skirt_F" : "Skirt_B";
            return new(Rig.Find("Bip001"), Rig.Find($"{panel}R{end}"), free * right, Rig.Find($"{panel}L{end}"), free * (1 - right));
        }
        var side = right > 0 ? "R" : "L";
        var ahead = Math.Clamp(0.5f + p.Z * 6, 0, 1);
        return new(Rig.Find("Bip001"), Rig.Find($"Skirt_F{side}{end}"), free * ahead, Rig.Find($"Skirt_B{side}{end}"), free * (1 - ahead));
    }

    /// <summary>The back of a cape flies.</summary>
    private static Hold Cloak(Vector3 p) => p.Z >= -0.02f || p.Y > 0.78f ? new(Rig.Find("Bip001 Spine1"))
        : Between("Bip001 Spine1", p.Y < 0.69f ? "Cape1" : "Cape", (0.78f - p.Y) * 8 * Math.Clamp(-p.Z * 14, 0, 1));

    private (SKColor Legs, SKColor Socks, SKColor Shoes) Lower() => who.Word("clothes", "blazer") switch
    {
        "hoodie" or "parka" => (who.Skin, Palette.White, who.Trim),
        "overall" => (who.Trim, who.Trim, Palette.Cocoa),
        "tactical" or "vest" or "uniform" when who.IsEnemy => (who.Coat.Shade(), who.Coat.Shade(), Palette.Ink),
        "uniform" => (who.Skin, who.Coat, Palette.Ink),
        "labcoat" => (Palette.Slate, Palette.Slate, Palette.Cocoa),
        "kimono" => (who.Skin, Palette.White, who.Trim),
        "cape" => (who.Skin, who.Coat.Shade(), Palette.Cocoa),
        _ => (who.Skin, Palette.Navy, Palette.Cocoa),
    };

    private void Legs()
    {
        var (leg, sock, shoe) = Lower();
        // Short trousers below each skirt.
        var clothes = who.Word("clothes", "blazer");
        var hips = leg != who.Skin ? leg : clothes switch
        {
            "hoodie" => ShortsColor,
            "kimono" or "parka" => who.Coat.Shade(),
            _ => Palette.Navy.Shade(),
        };
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            var (side, x) = s > 0 ? ("R", 0.062f) : ("L", -0.062f);
            string thigh = $"Bip001 {side} Thigh", calf = $"Bip001 {side} Calf", foot = $"Bip001 {side} Foot";
            // As the shorts above it, so that it doesn't come through them.
            Hold Leg(Vector3 p) => p.Y > 0.34f ? Between("Bip001", thigh, (0.45f - p.Y) * 9)
                : p.Y > 0.26f ? new(Rig.Find(thigh))
                : p.Y > 0.19f ? Between(thigh, calf, (0.26f - p.Y) / 0.07f)
                    : p.Y > 0.09f ? new(Rig.Find(calf)) : Between(calf, foot, (0.09f - p.Y) / 0.04f);
            solid.Tube(
            [
                new(new(x, 0.425f, 0), 0.056f, 0.06f), new(new(x, 0.34f, 0), 0.06f, 0.062f),
                new(new(x * 1.04f, 0.255f, 0.004f), 0.052f, 0.054f), new(new(x * 1.05f, 0.225f, 0.006f), 0.049f, 0.051f),
                new(new(x * 1.07f, 0.195f, 0.003f), 0.05f, 0.052f), new(new(x * 1.1f, 0.12f, -0.004f), 0.046f, 0.05f),
                new(new(x * 1.12f, 0.05f, -0.006f), 0.038f, 0.042f),
            ], 9, leg, Leg, true, row => row == 0 || row == 1 && clothes == "kimono" ? hips : row < 2 ? leg : sock);
            Hold Shoe(Vector3 _) => new(Rig.Find(foot));
            solid.Grid(6, 10, true, (r, c) =>
            {
                var (up, flat) = MathF.SinCos(r * MathF.PI / 6 - MathF.PI / 2);
                var (sin, cos) = MathF.SinCos(c * MathF.Tau / 10);
                return new Vector3(x * 1.13f + sin * flat * 0.05f, MathF.Max(0, 0.034f + up * (cos > 0.2f ? 0.034f : 0.044f)),
                    0.022f + cos * flat * 0.078f);
            }, (r, _) => r < 2 ? shoe.Shade() : shoe, Shoe);
        }
    }

    private SKColor ShortsColor => who.IsEnemy ? who.Coat.Shade() : Palette.Slate;

    private void Torso()
    {
        var clothes = who.Word("clothes", "blazer");
        var coat = who.Coat;
        // A blouse stays inside the skirt.
        var tucked = who.IsEnemy || clothes is "overall" or "hoodie" ? 1 : 0.86f;
        solid.Tube(
        [
            new(new(0, 0.385f, 0), 0.108f * tucked, 0.084f * tucked), new(new(0, 0.45f, 0), 0.112f * tucked, 0.088f * tucked),
            new(new(0, 0.53f, 0), 0.098f, 0.076f),
            new(new(0, 0.60f, 0), 0.1f, 0.078f), new(new(0, 0.69f, 0.002f), 0.108f, 0.084f),
            new(new(0, 0.76f, 0), 0.11f, 0.08f), new(new(0, 0.81f, -0.002f), 0.094f, 0.068f), new(new(0, 0.845f, -0.002f), 0.052f, 0.048f),
        ], 14, coat, Trunk, true, row => clothes == "overall" && row < 4 ? who.Trim : clothes is "hoodie" or "labcoat" && row < 2 ? ShortsColor : coat);
        var neck = who.IsEnemy ? who.Skin.Mix(Palette.Slate, 0.2) : who.Skin;
        solid.Tube([new(new(0, 0.83f, 0), 0.04f, 0.04f), new(new(0, 0.9f, 0.002f), 0.038f, 0.038f),
            new(new(0, 0.95f, 0.004f), 0.04f, 0.04f)], 8, neck, Trunk, false);
    }

    private void Arm(int s)
    {
        var side = s > 0 ? "R" : "L";
        string upper = $"Bip001 {side} UpperArm", fore = $"Bip001 {side} Forearm", hand = $"Bip001 {side} Hand";
        Vector3 a = Rig.At(upper), b = Rig.At(fore), c = Rig.At(hand);
        var along = Vector3.Normalize(c - a);
        Hold Sleeve(Vector3 p)
        {
            var t = Vector3.Dot(p - a, along);
            float elbow = Vector3.Distance(a, b), wrist = Vector3.Distance(a, c);
            return t < elbow - 0.035f ? new(Rig.Find(upper))
                : t < elbow + 0.035f ? Between(upper, fore, (t - elbow + 0.035f) / 0.07f)
                    : t < wrist - 0.005f ? new(Rig.Find(fore)) : new(Rig.Find(hand));
        }
        var clothes = who.Word("clothes", "blazer");
        var isShort = clothes == "overall";
        var sleeve = clothes is "vest" ? who.Shirt : isShort ? who.Shirt : who.Coat;
        var wide = clothes switch { "kimono" => 0.075f, "hoodie" or "parka" => 0.056f, "cape" => 0.048f, _ => 0.046f };
        var cuff = clothes switch
        {
            "labcoat" or "parka" or "tactical" => who.Coat.Shade(),
            "sailor" or "uniform" or "kimono" =>
            who.Trim,
            _ => who.Shirt
        };
        solid.Tube(
        [
            new(a - along * 0.034f, 0.03f, 0.034f), new(a - along * 0.012f, 0.05f, 0.053f), new(a + along * 0.04f, 0.05f, 0.05f),
            new(b - along * 0.025f, 0.042f, 0.043f), new(b + along * 0.02f, 0.041f, 0.042f),
            new(c - along * 0.045f, isShort ? 0.034f : wide, isShort ? 0.034f : wide * 0.9f),
            new(c - along * 0.02f, isShort ? 0.032f : wide, isShort ? 0.032f : wide * 0.9f),
            new(c - along * 0.004f, isShort ? 0.03f : wide * 0.96f, isShort ? 0.03f : wide * 0.86f),
        ], 9, sleeve, Sleeve, true, row => isShort && row > 3 ? who.Skin : row > 5 ? cuff : sleeve);
        Hold Grip(Vector3 _) => new(Rig.Find(hand));
        var skin = clothes is "tactical" || who.IsEnemy ? Palette.Ink.Mix(Palette.Slate, 0.3) : who.Skin;
        // A fist around a grip: four fingers ahead, the thumb inside.
        solid.Ball(c + along * 0.026f, new(0.03f, 0.036f, 0.028f), skin, Grip, 8, 6);
        for (var i = 0; i < 4; i++)
        {
            var knuckle = c + along * (0.003f + i * 0.0145f) + new Vector3(-s * 0.006f, 0, 0.022f);
            solid.Ball(knuckle, new(0.023f, 0.0095f, 0.014f), skin, Grip, 5, 3);
        }
        solid.Ball(c + along * 0.012f + new Vector3(-s * 0.027f, 0, 0.012f), new(0.011f, 0.013f, 0.021f), skin, Grip, 6, 4);
    }

    private void Skirt(SKColor color, SKColor stripe, float top, float low, float flare, float pleat, float open = 0)
    {
        const int sides = 24, rows = 4;
        Vector3 At(int r, int c)
        {
            var t = 1 - r / (float)rows;
            var (sin, cos) = MathF.SinCos(open + c * (MathF.Tau - open * 2) / sides);
            var wide = (0.106f + flare * t) * (1 + (c % 2 == 0 ? pleat : 0) * t);
            return new(sin * wide, float.Lerp(top, low, t), cos * wide * 0.84f);
        }
        solid.Grid(rows, sides, open == 0, At, (r, c) => Fold(r == 0 ? stripe : color, c), Hem);
        solid.Grid(rows, sides, open == 0, (r, c) => At(r, c) * new Vector3(0.97f, 1, 0.97f), (_, _) => color.Shade(), Hem, true);

        // Every other one lies in the shade.
        SKColor Fold(SKColor own, int number) => pleat > 0 && number % 2 == 1 ? own.Times(0.92, 0.9, 0.95) : own;
    }

    private void Collar(SKColor color, float wide, float y = 0.835f, float height = 0.035f) =>
        solid.Tube([new(new(0, y - height, 0.004f), wide, wide * 0.82f), new(new(0, y, 0.004f), wide * 0.8f, wide * 0.72f),
            new(new(0, y + height * 0.6f, 0), wide * 0.62f, wide * 0.6f)], 14, color, Trunk, false);

    private void Clothes()
    {
        var chest = new Hold(Rig.Find("Bip001 Spine1"));
        Hold Chest(Vector3 _) => chest;
        var coat = who.Coat;
        var trim = who.Trim;
        var isTrousered = who.IsEnemy;
        switch (who.Word("clothes", "blazer"))
        {
            case "sailor":
                Skirt(trim, Palette.White, 0.55f, 0.335f, 0.085f, 0.07f);
                Collar(trim, 0.118f, 0.83f, 0.055f);
                solid.Plate([new(-0.07f, 0.07f), new(-0.075f, -0.06f), new(0.075f, -0.06f), new(0.07f, 0.07f)], 0.006f, trim,
                    Matrix4x4.CreateRotationX(0.12f) * Matrix4x4.CreateTranslation(0, 0.755f, -0.086f), chest);
                break;
            case "hoodie":
                solid.Tube([new(new(0, 0.45f, 0), 0.122f, 0.096f), new(new(0, 0.5f, 0), 0.124f, 0.098f)], 14, coat.Shade(), Trunk, false);
                solid.Tube([.. Enumerable.Range(0, 13).Select(i => (i - 6) * 0.45f + MathF.PI)
                    .Select(turn => new Ring(new(MathF.Sin(turn) * 0.086f, 0.83f - MathF.Cos(turn) * 0.022f, MathF.Cos(turn) * 0.07f),
                        0.03f, 0.032f))], 7, coat, Trunk);
                Shorts(ShortsColor);
                break;
            case "cardigan":
                Skirt(trim, trim.Shade(), 0.47f, 0.33f, 0.075f, 0.06f);
                Open(who.Shirt, 0.034f);
                Collar(who.Shirt, 0.07f);
                break;
            case "blazer":
                Skirt(Palette.Navy, trim, 0.47f, 0.33f, 0.075f, 0.08f);
                Open(who.Shirt, 0.034f);
                Collar(who.Shirt, 0.07f);
                break;
            case "cape":
                Skirt(coat.Shade(), trim, 0.55f, 0.33f, 0.085f, 0.05f);
                solid.Tube([new(new(0, 0.60f, 0), 0.2f, 0.14f), new(new(0, 0.615f, 0), 0.196f, 0.138f),
                    new(new(0, 0.70f, 0), 0.17f, 0.122f), new(new(0, 0.79f, 0), 0.128f, 0.094f), new(new(0, 0.85f, 0), 0.056f, 0.056f)], 18,
                    coat, Cloak, false, row => row == 0 ? trim : coat);
                solid.Tube([new(new(0, 0.60f, 0), 0.194f, 0.134f), new(new(0, 0.79f, 0), 0.12f, 0.088f)], 18, coat.Shade(), Cloak, false);
                break;
            case "labcoat":
                Skirt(coat, coat, 0.55f, 0.24f, 0.07f, 0, 0.35f);
                Open(who.Shirt, 0.04f);
                Collar(coat, 0.088f);
                break;
            case "parka":
                Skirt(coat, trim, 0.55f, 0.36f, 0.045f, 0);
                solid.Tube([.. Enumerable.Range(0, 15).Select(i => i * 0.449f)
                    .Select(turn => new Ring(new(MathF.Sin(turn) * 0.088f, 0.825f - MathF.Cos(turn) * 0.015f, MathF.Cos(turn) * 0.072f),
                        0.036f, 0.036f))], 7, Palette.White, Trunk, false);
                break;
            case "uniform":
                if (isTrousered) Skirt(coat, trim, 0.52f, 0.37f, 0.02f, 0);
                else Skirt(coat, trim, 0.55f, 0.335f, 0.07f, 0.05f);
                Collar(coat, 0.066f, 0.855f, 0.03f);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                {
                    solid.Ball(new(s * 0.118f, 0.825f, 0), new(0.046f, 0.018f, 0.044f), trim, Chest, 8, 4);
                    for (var i = 0; i < 3; i++) solid.Ball(new(s * 0.036f, 0.75f - i * 0.06f, 0.082f), new(0.01f), trim, Chest, 6, 3);
                }
                break;
            case "overall":
                Shorts(trim);
                solid.Plate([new(-0.055f, 0.06f), new(-0.07f, -0.08f), new(0.07f, -0.08f), new(0.055f, 0.06f)], 0.006f, trim,
                    Matrix4x4.CreateTranslation(0, 0.665f, 0.084f), chest);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.05f, 0.72f, 0.092f), 0.014f, 0.007f), new(new(s * 0.056f, 0.8f, 0.07f), 0.014f, 0.007f),
                        new(new(s * 0.056f, 0.835f, 0f), 0.014f, 0.007f), new(new(s * 0.05f, 0.79f, -0.075f), 0.014f, 0.007f),
                        new(new(s * 0.04f, 0.7f, -0.094f), 0.014f, 0.007f)], 5, trim, Chest);
                break;
            case "kimono":
                Skirt(coat, trim, 0.5f, 0.27f, 0.06f, 0);
                solid.Tube([new(new(0, 0.5f, 0), 0.108f, 0.086f), new(new(0, 0.58f, 0), 0.108f, 0.086f)], 14, who.Shirt, Trunk, false);
                Collar(trim, 0.075f, 0.83f, 0.045f);
                break;
            case "tactical":
                solid.Tube([new(new(0, 0.56f, 0), 0.116f, 0.096f), new(new(0, 0.76f, 0), 0.12f, 0.098f), new(new(0, 0.8f, 0), 0.1f, 0.08f)],
                    12, trim, Trunk, false);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Box(new(s * 0.05f - 0.03f, 0.58f, 0.085f), new(s * 0.05f + 0.03f, 0.655f, 0.118f), trim.Shade(), trim.Shade(),
                        0.008f, chest);
                break;
            case "vest": Open(who.Shirt, 0.03f); break;
        }
        Neckwear(chest);
    }

    private void Shorts(SKColor color)
    {
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            var thigh = s > 0 ? "Bip001 R Thigh" : "Bip001 L Thigh";
            solid.Tube([new(new(s * 0.058f, 0.30f, 0), 0.071f, 0.074f), new(new(s * 0.056f, 0.38f, 0), 0.069f, 0.076f),
                new(new(s * 0.05f, 0.44f, 0), 0.064f, 0.078f)], 10, color, p => Between("Bip001", thigh, (0.45f - p.Y) * 9), false);
        }
    }

    /// <summary>A strip of shirt that shows in an open coat.</summary>
    private void Open(SKColor color, float half) => solid.Grid(4, 2, false, (r, c) =>
    {
        var y = 0.56f + r * 0.067f;
        return new(half * (c - 1) * (0.35f + r * 0.22f), y,
            0.0785f + (r is 2 or 3 ? 0.011f : r == 1 ? 0.006f : 0) - (r == 4 ? 0.016f : 0) + (c == 1 ? 0.003f : 0));
    }, (_, _) => color, Trunk);

    private void Neckwear(Hold chest)
    {
        var color = who.Words("neck").Count > 1 ? who.Color("neck", "coral", 1) : who.Trim;
        Hold Chest(Vector3 _) => chest;
        switch (who.Word("neck", "none"))
        {
            case "tie":
                solid.Plate([new(-0.012f, 0.05f), new(-0.02f, -0.07f), new(0, -0.095f), new(0.02f, -0.07f), new(0.012f, 0.05f)],
                0.006f, color, Matrix4x4.CreateRotationX(-0.1f) * Matrix4x4.CreateTranslation(0, 0.755f, 0.094f), chest); break;
            case "ribbon" or "bow":
                solid.Ball(new(0, 0.785f, 0.092f), new(0.014f), color, Chest, 6, 4);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                {
                    solid.Ball(new(s * 0.036f, 0.787f, 0.086f), new(0.032f, 0.022f, 0.013f), color, Chest, 8, 5);
                    if (who.Word("neck", "") == "ribbon")
                        solid.Tube([new(new(s * 0.008f, 0.78f, 0.09f), 0.01f, 0.005f), new(new(s * 0.03f, 0.70f, 0.096f), 0.018f, 0.005f)],
                            5, color, Chest);
                }
                break;
            case "scarf":
                solid.Tube([new(new(0, 0.775f, 0.008f), 0.074f, 0.07f), new(new(0, 0.795f, 0.012f), 0.092f, 0.088f),
                    new(new(0, 0.82f, 0.012f), 0.09f, 0.086f), new(new(0, 0.838f, 0.008f), 0.07f, 0.066f)], 14, color, Chest);
                solid.Tube([new(new(0.045f, 0.79f, 0.092f), 0.022f, 0.01f), new(new(0.062f, 0.65f, 0.104f), 0.027f, 0.009f)], 6, color, Chest);
                break;
            case "brooch":
                solid.Plate([new(0, 0.024f), new(-0.02f, 0), new(0, -0.024f), new(0.02f, 0)], 0.006f, color,
                Matrix4x4.CreateTranslation(0, 0.79f, 0.1f), chest); break;
        }
    }
}
