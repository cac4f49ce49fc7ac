using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The body below the neck, in what it wears.</summary>
public sealed partial class Figure
{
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
        if (p.Y > 0.5f)
            return Trunk(p);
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
        "apron" => (who.Coat.Shade(), who.Coat.Shade(), Palette.Cocoa),
        "gi" => (who.Coat, who.Coat, who.Skin),
        "oilskin" => (who.Skin, who.Trim, who.Trim),
        "plastron" => (who.Coat, Palette.White, who.Trim),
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
        var wide = clothes switch
        {
            "kimono" => 0.075f,
            "gi" => 0.062f,
            "hoodie" or "parka" or "oilskin" => 0.056f,
            "cape" => 0.048f,
            _ => 0.046f,
        };
        var cuff = clothes switch
        {
            "labcoat" or "parka" or "tactical" or "gi" or "oilskin" => who.Coat.Shade(),
            "sailor" or "uniform" or "kimono" => who.Trim,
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
        // A fist around what it holds: four fingers ahead, the thumb inside. In the right one a weapon's grip stands upright.
        var isArmed = s > 0;
        var down = isArmed ? -Vector3.UnitY : along;
        var fist = isArmed ? Rig.At("Bip001_Weapon") + down * 0.01f : Rig.At("Bip001_Weapon_L");
        solid.Ball(fist - new Vector3(0, 0, 0.005f), new(0.029f, 0.033f, 0.025f), skin, Grip, 8, 5);
        for (var i = 0; i < 4; i++)
        {
            var knuckle = fist + down * ((i - 1.5f) * 0.0155f) + new Vector3(-s * 0.002f, 0, 0.014f);
            solid.Ball(knuckle, new(0.028f, 0.0105f, 0.022f), skin, Grip, 6, 3);
        }
        solid.Ball(fist - down * 0.014f + new Vector3(-s * 0.027f, 0, 0.012f), new(0.012f, 0.014f, 0.022f), skin, Grip, 5, 3);
    }

    /// <summary>It may be open, ahead or by another turn.</summary>
    private void Skirt(SKColor color, SKColor stripe, float top, float low, float flare, float pleat, float open = 0, float turn = 0)
    {
        const int sides = 24, rows = 4;
        Vector3 At(int r, int c)
        {
            var t = 1 - r / (float)rows;
            var (sin, cos) = MathF.SinCos(turn + open + c * (MathF.Tau - open * 2) / sides);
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
                if (isTrousered)
                    Skirt(coat, trim, 0.52f, 0.37f, 0.02f, 0);
                else
                    Skirt(coat, trim, 0.55f, 0.335f, 0.07f, 0.05f);
                Collar(coat, 0.066f, 0.855f, 0.03f);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                {
                    solid.Ball(new(s * 0.118f, 0.825f, 0), new(0.046f, 0.018f, 0.044f), trim, Chest, 8, 4);
                    for (var i = 0; i < 3; i++)
                        solid.Ball(new(s * 0.036f, 0.75f - i * 0.06f, 0.082f), new(0.01f), trim, Chest, 6, 3);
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
            case "apron":
                Skirt(trim, trim, 0.55f, 0.24f, 0.055f, 0, 1.2f, MathF.PI);
                solid.Plate([new(-0.052f, 0.075f), new(-0.075f, -0.08f), new(0.075f, -0.08f), new(0.052f, 0.075f)], 0.006f, trim,
                    Matrix4x4.CreateTranslation(0, 0.655f, 0.086f), chest);
                solid.Plate([new(-0.06f, 0.035f), new(-0.055f, -0.035f), new(0.055f, -0.035f), new(0.06f, 0.035f)], 0.006f, trim.Lit(0.2),
                    Matrix4x4.CreateTranslation(0, 0.46f, 0.108f), new(Rig.Find("Bip001")));
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.045f, 0.72f, 0.092f), 0.013f, 0.007f), new(new(s * 0.05f, 0.79f, 0.078f), 0.013f, 0.007f),
                        new(new(s * 0.046f, 0.848f, 0.02f), 0.013f, 0.007f), new(new(0, 0.85f, -0.05f), 0.013f, 0.007f)], 5, trim, Chest);
                Collar(who.Shirt, 0.066f);
                break;
            case "gi":
                Skirt(coat, coat.Shade(), 0.53f, 0.36f, 0.03f, 0);
                Open(who.Shirt, 0.03f);
                Collar(coat.Times(0.93, 0.94, 0.97), 0.078f, 0.825f, 0.045f);
                solid.Tube([new(new(0, 0.505f, 0), 0.12f, 0.096f), new(new(0, 0.55f, 0), 0.114f, 0.092f)], 14, trim, Trunk, false);
                solid.Ball(new(0, 0.527f, 0.1f), new(0.026f, 0.022f, 0.016f), trim.Lit(0.2), Trunk, 8, 5);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.01f, 0.52f, 0.104f), 0.016f, 0.007f), new(new(s * 0.045f, 0.4f, 0.124f), 0.018f, 0.007f)],
                        5, trim, Trunk);
                break;
            case "oilskin":
                Skirt(coat, who.Shirt, 0.55f, 0.25f, 0.085f, 0);
                solid.Tube([new(new(0, 0.6f, 0), 0.112f, 0.09f), new(new(0, 0.635f, 0), 0.115f, 0.092f)], 14, who.Shirt, Trunk, false);
                Collar(trim, 0.125f, 0.815f, 0.05f);
                foreach (var y in (ReadOnlySpan<float>)[0.7f, 0.56f])
                    solid.Ball(new(0, y, 0.094f), new(0.02f, 0.009f, 0.01f), Palette.White, Chest, 6, 3);
                break;
            case "plastron":
                Skirt(coat, coat, 0.53f, 0.4f, 0.012f, 0);
                solid.Grid(6, 6, false, (r, c) =>
                {
                    // Quilted, from the collar to the waist, and a little proud of the chest.
                    var (sin, cos) = MathF.SinCos((c / 3f - 1) * 0.95f);
                    var y = 0.55f + r * 0.045f;
                    var wide = 0.104f + 0.014f * MathF.Sin((y - 0.5f) * 9);
                    return new(sin * wide, y - (1 - MathF.Abs(c - 3) / 3f) * 0.02f, cos * wide * 0.8f);
                }, (r, _) => r % 2 == 0 ? trim : trim.Lit(0.14), Trunk);
                Collar(coat, 0.066f, 0.855f, 0.03f);
                break;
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
                solid.Plate([new(-0.012f, 0.05f), new(-0.02f, -0.07f), new(0, -0.095f), new(0.02f, -0.07f), new(0.012f, 0.05f)], 0.006f,
                    color, Matrix4x4.CreateRotationX(-0.1f) * Matrix4x4.CreateTranslation(0, 0.755f, 0.094f), chest);
                break;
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
                    Matrix4x4.CreateTranslation(0, 0.79f, 0.1f), chest);
                break;
        }
    }
}
