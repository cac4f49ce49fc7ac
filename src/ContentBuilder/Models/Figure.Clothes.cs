/*
 * Builds the solid body below the neck from tubes, grids, balls and boxes, and adds it to the
 * shared `solid`. Positions are those of the rest pose, with Y up, Z ahead and X to her right, and
 * the colours come from `who`. Every corner gets a Hold, the bones that move it: Trunk, Hem and
 * Cloak work it out from the corner's position, while hands, shoes and small chest pieces stay
 * rigid on one bone. Legs puts on the shoes, Arm closes the hands, and Clothes adds what stands
 * off the torso, ending with Neckwear. The "clothes" word is read afresh in most of these steps,
 * so a new word needs a look at every switch, or it gets the default there.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The body below the neck, in what it wears.</summary>
public sealed partial class Figure
{
    /// <summary>
    /// The share belongs to the second bone and the first keeps the rest. It is clamped, so callers
    /// may pass a plain slope that runs below 0 or above 1.
    /// </summary>
    private static Hold Between(string a, string b, float share) => new(Rig.Find(a), Rig.Find(b), Math.Clamp(share, 0, 1));

    /// <summary>
    /// The bands meet without a jump, because every slope reaches 1 where the next band begins: at
    /// 0.52 the spine has (0.52 - 0.47) * 10 = 0.5, at 0.57 it has all. Whoever moves a bound has
    /// to change the factor beside it too. Above 0.84 the neck takes over, wholly from about 0.91
    /// on.
    /// </summary>
    private static Hold Trunk(Vector3 p) => p.Y switch
    {
        < 0.47f => new(Rig.Find("Bip001")),
        < 0.57f => Between("Bip001", "Bip001 Spine", (p.Y - 0.47f) * 10),
        < 0.69f => Between("Bip001 Spine", "Bip001 Spine1", (p.Y - 0.57f) / 0.12f),
        < 0.84f => new(Rig.Find("Bip001 Spine1")),
        _ => Between("Bip001 Spine1", "Bip001 Neck", (p.Y - 0.84f) * 14),
    };

    /// <summary>Skirts and coats lie on the thighs ahead, so that no knee comes through, and swing behind, freer towards the hem.</summary>
    private static Hold Hem(Vector3 p)
    {
        // Above the hips cloth moves as the torso below it does. From 0.5 downwards both shares
        // grow from zero, so the waist stays with the body.
        if (p.Y > 0.5f)
            return Trunk(p);
        // Below 0.4 the second bone of the skirt's chain takes over from the first.
        var end = p.Y < 0.4f ? "1" : "";
        // The thigh's share grows twice as fast as the free one. At 0.4 they are 0.4 and 0.2; at
        // 0.24, the lowest hem used here, 0.92 and 0.52. The cap leaves the body a little of the
        // cloth even there.
        var lying = Math.Clamp((0.5f - p.Y) * 4, 0, 0.92f);
        var free = (0.5f - p.Y) * 2;
        // In the middle it follows both legs, beside a leg what lies and what swings, or it would hang in a fold between them.
        var right = Math.Clamp(0.5f + p.X * 6, 0, 1);
        // Within about 0.083 of the middle, `right` lies between 0 and 1 and splits the share
        // between both sides. The two parts add up to `lying` or `free`, so the body keeps as much
        // as it would beside the leg.
        if (right is > 0 and < 1)
            return p.Z >= 0
                ? new(Rig.Find("Bip001"), Rig.Find("Bip001 R Thigh"), lying * right, Rig.Find("Bip001 L Thigh"), lying * (1 - right))
                : new(Rig.Find("Bip001"), Rig.Find("Skirt_R" + end), free * right, Rig.Find("Skirt_L" + end), free * (1 - right));
        // Here the clamp has left `right` at exactly 0 or 1, so this test picks a side and cannot
        // meet a mixture.
        var side = right > 0 ? "R" : "L";
        // Goes from 0 to 1 between 0.083 behind the middle and 0.083 ahead of it, so cloth at her
        // side passes gradually from swinging to lying.
        var ahead = Math.Clamp(0.5f + p.Z * 6, 0, 1);
        return new(Rig.Find("Bip001"), Rig.Find($"Bip001 {side} Thigh"), lying * ahead, Rig.Find($"Skirt_{side}{end}"), free * (1 - ahead));
    }

    /// <summary>The back of a cape flies.</summary>
    private static Hold Cloak(Vector3 p) => p.Z >= -0.02f || p.Y > 0.78f ? new(Rig.Find("Bip001 Spine1"))
        : Between("Bip001 Spine1", p.Y < 0.69f ? "Cape1" : "Cape", (0.78f - p.Y) * 8 * Math.Clamp(-p.Z * 14, 0, 1));

    /// <summary>
    /// The colours also decide shapes. Legs takes socks of another colour than the leg for real
    /// socks, and the same colour for trousers; Shoe takes the skin's colour for a bare foot. So
    /// "gi", with coat, coat and skin, means trousers over bare feet. The arm for enemies must
    /// stand before the plain "uniform", or their uniform would get bare legs.
    /// </summary>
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
        // The colour at the top of the leg, where a skirt may let one see it. Trousers simply go
        // on; a bare leg gets short trousers here, in the hoodie's case in the same colour as the
        // solid ones from Shorts.
        var hips = leg != who.Skin ? leg : clothes switch
        {
            "hoodie" => ShortsColor,
            "kimono" or "parka" => who.Coat.Shade(),
            _ => Palette.Navy.Shade(),
        };
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            // X is positive on her right. The rings below multiply it by up to 1.12, so the legs
            // stand slightly apart towards the feet, mirrored by the sign.
            var (side, x) = s > 0 ? ("R", 0.062f) : ("L", -0.062f);
            string thigh = $"Bip001 {side} Thigh", calf = $"Bip001 {side} Calf", foot = $"Bip001 {side} Foot";
            // As the shorts above it, so that it doesn't come through them.
            Hold Leg(Vector3 p) => p.Y > 0.34f ? Between("Bip001", thigh, (0.45f - p.Y) * 9)
                : p.Y > 0.26f ? new(Rig.Find(thigh))
                : p.Y > 0.19f ? Between(thigh, calf, (0.26f - p.Y) / 0.07f)
                    : p.Y > 0.09f ? new(Rig.Find(calf)) : Between(calf, foot, (0.09f - p.Y) / 0.04f);
            // Socks end in a band below the knee; trousers are wider at the ankle.
            var isSock = sock != leg;
            // Widens the two rings at 0.246 and 0.23. With the ring at 0.248 just above them this
            // makes a small step, the sock's upper edge.
            var band = isSock ? 0.004f : 0;
            // Added once at height 0.1 and twice at the two rings below, so a trouser leg measures
            // 0.046 across at the ankle instead of 0.032.
            var hem = isSock ? 0 : 0.007f;
            // The colours count the rows between rings from the top: 0 to 3 are leg, 4 is the
            // sock's band between 0.246 and 0.23, and 10 is the last one, the shaded end of
            // trousers. A ring added or removed shifts these numbers.
            solid.Tube(
            [
                new(new(x, 0.425f, 0), 0.056f, 0.06f), new(new(x, 0.34f, 0), 0.059f, 0.061f),
                new(new(x * 1.03f, 0.285f, 0.003f), 0.053f, 0.055f), new(new(x * 1.04f, 0.248f, 0.006f), 0.048f, 0.051f),
                new(new(x * 1.04f, 0.246f, 0.006f), 0.048f + band, 0.051f + band),
                new(new(x * 1.05f, 0.23f, 0.006f), 0.047f + band, 0.05f + band), new(new(x * 1.05f, 0.226f, 0.006f), 0.046f, 0.049f),
                new(new(x * 1.07f, 0.195f, 0.001f), 0.046f, 0.049f), new(new(x * 1.09f, 0.15f, -0.006f), 0.047f, 0.051f),
                new(new(x * 1.11f, 0.1f, -0.008f), 0.039f + hem, 0.043f + hem), new(new(x * 1.12f, 0.062f, -0.008f), 0.032f + hem * 2, 0.035f + hem * 2),
                new(new(x * 1.12f, 0.045f, -0.006f), 0.032f + hem * 2, 0.035f + hem * 2),
            ], 12, leg, Leg, true, row => row == 0 || row == 1 && clothes == "kimono" ? hips
                : row < 4 ? leg : row == 4 && isSock ? sock.Lit(0.16) : row == 10 && !isSock ? sock.Shade() : sock);
            // The leg ends at height 0.045, inside the shoe, whose opening lies at 0.07, so no gap
            // shows at the ankle. The shoe follows the foot alone and doesn't bend.
            Shoe(x * 1.13f, shoe, sock, new(Rig.Find(foot)));
        }
    }

    /// <summary>A sole with a heel, and an upper that closes around the ankle. Bare feet have none.</summary>
    private void Shoe(float x, SKColor color, SKColor sock, Hold hold)
    {
        // A bare foot has the same form, but its sole keeps the skin's colour and the sock's ring
        // at the top is left out.
        var isBare = color == who.Skin;
        var sole = isBare ? color : who.Word("clothes", "blazer") is "hoodie" or "parka" or "overall" or "plastron" ? Palette.White : color.Shade().Shade();
        // Height, share of the outline, how far the middle has gone back to the ankle.
        ReadOnlySpan<(float Height, float Share, float Back)> profile =
        [
            (0, 0.5f, 0), (0.001f, 0.94f, 0), (0.014f, 1, 0), (0.015f, 0.95f, 0), (0.03f, 0.95f, 0.05f), (0.043f, 0.84f, 0.25f),
            (0.056f, 0.66f, 0.7f), (0.068f, 0.56f, 1), (0.07f, 0.48f, 1),
        ];
        // A lambda can't capture a span, so the grid reads from an array.
        var rows = profile.ToArray();
        solid.Grid(rows.Length - 1, 16, true, (r, c) =>
        {
            var (height, share, back) = rows[r];
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 16);
            // Broad at the toes, and round: the heel is narrower.
            var wide = 0.043f + 0.007f * cos;
            // Measured from the middle to the toes or to the heel. The front half shortens on the
            // way up, from 0.082 to 0.068, while the heel keeps its length.
            var length = cos > 0 ? 0.082f - back * 0.014f : 0.056f;
            // The middle moves from 0.018 ahead to 0.006 behind, which is where the leg's last
            // ring stands. At the widest part of the sole the toes reach 0.018 + 0.082 = 0.1 and
            // the heel -0.038.
            return new(x + sin * wide * share, height, 0.018f - back * 0.024f + cos * length * share);
        }, (r, _) => r < 2 ? sole : r == 7 && !isBare ? sock.Shade() : color, _ => hold);
    }

    /// <summary>
    /// Read by Legs, Torso and Clothes, so that the thigh, the lower end of the torso and the
    /// shorts over them match.
    /// </summary>
    private SKColor ShortsColor => who.IsEnemy ? who.Coat.Shade() : Palette.Slate;

    private void Torso()
    {
        var clothes = who.Word("clothes", "blazer");
        var coat = who.Coat;
        // A blouse stays inside the skirt.
        var tucked = who.IsEnemy || clothes is "overall" or "hoodie" ? 1 : 0.86f;
        // Of a vest that is worn over the rest.
        var thick = clothes == "tactical" ? 0.01f : 0;
        // The fourth ring, at 0.505, lies at EndHeight, where the portrait's picture ends; the
        // rows above it show that picture. Move both together, or the picture is stretched or cut
        // at the waist.
        Ring[] rings =
        [
            new(new(0, 0.37f, 0), 0.03f, 0.03f), new(new(0, 0.385f, 0), 0.108f * tucked, 0.084f * tucked),
            new(new(0, 0.45f, 0), 0.112f * tucked, 0.088f * tucked), new(new(0, 0.505f, 0), 0.1f, 0.078f),
            new(new(0, 0.55f, 0), 0.096f + thick, 0.075f + thick), new(new(0, 0.6f, 0.001f), 0.098f + thick, 0.077f + thick),
            new(new(0, 0.65f, 0.003f), 0.103f + thick, 0.081f + thick), new(new(0, 0.695f, 0.004f), 0.108f + thick, 0.085f + thick),
            new(new(0, 0.735f, 0.002f), 0.111f + thick, 0.083f + thick), new(new(0, 0.77f, 0), 0.109f, 0.077f),
            new(new(0, 0.8f, -0.002f), 0.099f, 0.069f), new(new(0, 0.825f, -0.002f), 0.076f, 0.058f),
            new(new(0, 0.848f, -0.002f), 0.046f, 0.045f),
        ];
        // For the three lowest rows, which the picture doesn't reach. They show where no skirt
        // covers them.
        var below = clothes switch
        {
            "overall" => who.Trim,
            "hoodie" or "labcoat" => ShortsColor,
            "vest" or "tactical" when !who.IsEnemy => Palette.Navy.Shade(),
            _ => coat,
        };
        const int sides = 24;
        // From the back on, where the cloth's picture ends.
        solid.Grid(rings.Length - 1, sides, true, (r, c) =>
        {
            // Half a turn is added so that column 0 lies at the back, as ClothAt expects: column
            // 12 of 24 is then 0.5, the middle of the chest. Without it she would wear her back
            // ahead.
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides + MathF.PI);
            return rings[r].Middle + new Vector3(sin * rings[r].Across, 0, cos * rings[r].Along);
        }, (r, _) => r > 2 ? null : below, Trunk, false, (r, c) => ClothAt(c / (float)sides, rings[r].Middle.Y));
        var neck = who.IsEnemy ? who.Skin.Mix(Palette.Slate, 0.2) : who.Skin;
        // Begins at 0.825, inside the torso, which narrows to 0.046 at 0.848, so that the two
        // overlap without being joined.
        solid.Tube([new(new(0, 0.825f, 0), 0.046f, 0.045f), new(new(0, 0.85f, 0), 0.039f, 0.039f), new(new(0, 0.9f, 0.002f), 0.037f, 0.037f),
            new(new(0, 0.95f, 0.004f), 0.04f, 0.04f)], 12, neck, Trunk, false);
    }

    private void Arm(int s)
    {
        var side = s > 0 ? "R" : "L";
        string upper = $"Bip001 {side} UpperArm", fore = $"Bip001 {side} Forearm", hand = $"Bip001 {side} Hand";
        // Shoulder, elbow and wrist. The rings of the sleeve are placed from these points along
        // the straight line from shoulder to wrist.
        Vector3 a = Rig.At(upper), b = Rig.At(fore), c = Rig.At(hand);
        var along = Vector3.Normalize(c - a);
        Hold Sleeve(Vector3 p)
        {
            // How far the point lies down the arm. Within 0.035 of the elbow the upper arm hands
            // over to the forearm, half and half at the elbow itself, so the sleeve bends there
            // without breaking.
            var t = Vector3.Dot(p - a, along);
            var elbow = Vector3.Distance(a, b);
            return t < elbow - 0.035f ? new(Rig.Find(upper))
                : t < elbow + 0.035f ? Between(upper, fore, (t - elbow + 0.035f) / 0.07f)
                    : new(Rig.Find(fore));
        }
        var clothes = who.Word("clothes", "blazer");
        var isShort = clothes == "overall";
        var sleeve = clothes is "vest" ? who.Shirt : isShort ? who.Shirt : who.Coat;
        // Only for the hand: dark gloves for "tactical" and for enemies. The bare forearm below a
        // short sleeve takes her own skin.
        var skin = clothes is "tactical" || who.IsEnemy ? Palette.Ink.Mix(Palette.Slate, 0.3) : who.Skin;
        var cuff = clothes switch
        {
            "labcoat" or "parka" or "tactical" or "gi" or "oilskin" => who.Coat.Shade(),
            "sailor" or "uniform" or "kimono" => who.Trim,
            _ => who.Shirt
        };
        // Starts behind the joint, towards the body, and widens quickly, which rounds the
        // shoulder. Both kinds of sleeve begin with these four rings, so the row numbers in their
        // colours count them.
        ReadOnlySpan<Ring> shoulder =
        [
            new(a - along * 0.034f, 0.028f, 0.032f), new(a - along * 0.016f, 0.046f, 0.049f), new(a + along * 0.012f, 0.05f, 0.052f),
            new(a + along * 0.05f, 0.046f, 0.047f),
        ];
        if (isShort)
        {
            // The last ring steps in from 0.049 to 0.036, just wider than the arm, and so closes
            // the sleeve's rim around it.
            solid.Tube([.. shoulder, new(b - along * 0.03f, 0.05f, 0.05f), new(b - along * 0.018f, 0.049f, 0.049f),
                new(b - along * 0.017f, 0.036f, 0.036f)], 12, sleeve, Sleeve, true, row => row > 4 ? sleeve.Shade() : row == 4 ? cuff.Shade() : sleeve);
            // Begins 0.04 before the elbow, hidden in the sleeve, which ends 0.017 before it.
            solid.Tube([new(b - along * 0.04f, 0.034f, 0.034f), new(b, 0.034f, 0.034f), new(b + along * 0.05f, 0.033f, 0.033f),
                new(c - along * 0.01f, 0.025f, 0.025f)], 10, who.Skin, Sleeve);
        }
        else
        {
            var wide = clothes switch
            {
                "kimono" => 0.074f,
                "gi" => 0.06f,
                "hoodie" or "parka" or "oilskin" => 0.055f,
                "cape" => 0.048f,
                _ => 0.045f,
            };
            // Cloth gathers above a tight cuff, and falls open from a wide one.
            var isTight = clothes is "hoodie" or "parka" or "cardigan" or "sailor" or "cape" or "vest";
            // A hoodie swells to 0.055 and then narrows to 0.037 at the cuff; an oilskin has the
            // same 0.055 and keeps it to the end.
            var end = isTight ? 0.037f : wide;
            Ring[] rings =
            [
                .. shoulder, new(b - along * 0.026f, 0.041f, 0.042f), new(b - along * 0.006f, 0.044f, 0.045f),
                new(b + along * 0.012f, 0.041f, 0.042f), new(Vector3.Lerp(b, c, 0.5f), (0.042f + wide) / 2, (0.042f + wide) / 2),
                new(c - along * 0.036f, wide, wide * 0.92f), new(c - along * 0.026f, end, end * 0.94f),
                new(c - along * 0.024f, end + 0.003f, (end + 0.003f) * 0.94f), new(c - along * 0.006f, end + 0.002f, (end + 0.002f) * 0.92f),
            ];
            // Two more rings draw the cuff in almost to a point, which closes it around the wrist.
            // Rows 9 and 10 are the cuff, those after it the dark inside.
            if (isTight)
                solid.Tube([.. rings, new(c - along * 0.005f, end * 0.82f, end * 0.76f), new(c - along * 0.004f, 0.002f, 0.002f)], 12, sleeve,
                    Sleeve, true, row => row > 10 ? cuff.Shade().Shade() : row > 8 ? cuff : sleeve);
            else
            {
                // One sees into a wide one.
                solid.Tube(rings, 12, sleeve, Sleeve, false, row => row > 8 ? cuff : sleeve);
                // The part of X that stands square to the arm; with `ahead` it spans the sleeve's
                // cross-section. An arm exactly along X would leave nothing to normalise.
                var across = Vector3.Normalize(Vector3.UnitX - along * along.X);
                var ahead = Vector3.Cross(across, along);
                // A lining: from the rim it goes 0.044 up the sleeve while it narrows to 0.7, then
                // closes in a disc at that depth. The sleeve's last ring is 0.002 wider, so the
                // two don't coincide.
                solid.Grid(2, 12, true, (r, i) =>
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
                    var wide = r == 0 ? end : r == 1 ? end * 0.7f : 0.002f;
                    return c - along * (r == 0 ? 0.006f : 0.05f) + across * (sin * wide) + ahead * (cos * wide * 0.92f);
                }, (r, _) => r == 0 ? sleeve.Shade() : sleeve.Shade().Shade(), Sleeve);
            }
        }
        // In the right one a weapon's grip stands upright.
        var isArmed = s > 0;
        var down = isArmed ? -Vector3.UnitY : along;
        // The fist is built around the point where the weapon is held, not at the wrist; Hand
        // bridges the distance with the palm.
        var fist = isArmed ? Rig.At("Bip001_Weapon") + down * 0.01f : Rig.At("Bip001_Weapon_L");
        Hand(s, c, fist, down, skin, new(Rig.Find(hand)));
    }

    /// <summary>Closed around what it holds: four fingers ahead, from the palm to the inside, and the thumb over it.</summary>
    private void Hand(int s, Vector3 wrist, Vector3 fist, Vector3 down, SKColor skin, Hold hold)
    {
        var ahead = Vector3.UnitZ;
        // Points away from the body on either side. For the right hand, with `down` straight down,
        // the product is already +X; when it points the wrong way for `s`, it is turned round.
        var outside = Vector3.Normalize(Vector3.Cross(ahead, down));
        if (outside.X * s < 0)
            outside = -outside;
        Vector3 At(float outward, float forward, float low) => fist + outside * outward + ahead * forward + down * low;
        // The palm, drawn as one thick finger. It begins behind the wrist, up the forearm, so that
        // the sleeve covers its end.
        Finger([wrist - (fist - wrist) * 0.4f, At(0.008f, -0.012f, -0.022f), At(0.012f, -0.01f, 0), At(0.01f, -0.008f, 0.024f)],
            [0.022f, 0.023f, 0.025f, 0.016f], 8);
        for (var i = 0; i < 4; i++)
        {
            // The middle ones are the longest.
            var (height, around) = ((i - 1.5f) * 0.0158f, i is 1 or 2 ? 0.0235f : 0.0215f);
            // Six points on an arc from 0.1 to 3.4 radians, a little over half a turn: from the
            // outside, round the front, to the inside. The four fingers lie 0.0158 apart, from
            // -0.0237 to 0.0237 along `down`.
            Finger([.. Enumerable.Range(0, 6).Select(step => MathF.SinCos(0.1f + step * 0.66f))
                .Select(turn => At(turn.Cos * around, turn.Sin * around, height))], [0.0085f, 0.0092f, 0.0092f, 0.0088f, 0.0084f, 0.0065f], 6);
        }
        // Comes from behind, round the inside, and ends at 0.027, beyond the fingers' 0.0215, so
        // it lies on top of them.
        Finger([At(0.004f, -0.022f, -0.012f), At(-0.014f, -0.02f, -0.02f), At(-0.026f, -0.004f, -0.021f), At(-0.027f, 0.014f, -0.019f)],
            [0.011f, 0.0115f, 0.0105f, 0.0075f], 6);

        // `thick` needs one value for each point. The grid has two rings more than there are
        // points, one to close each end.
        void Finger(Vector3[] points, float[] thick, int sides) => solid.Grid(points.Length + 1, sides, true, (r, c) =>
        {
            var i = Math.Clamp(r - 1, 0, points.Length - 1);
            // From the point before to the point after, so the tube turns evenly at a bend; the
            // first and last point use their one neighbour.
            var way = Vector3.Normalize(points[Math.Min(i + 1, points.Length - 1)] - points[Math.Max(i - 1, 0)]);
            // The whole ring falls on one point, 0.6 of the thickness beyond the end, which makes
            // a blunt tip.
            if (r == 0 || r > points.Length)
                return points[i] + way * (thick[i] * (r == 0 ? -0.6f : 0.6f));
            // A finger that runs nearly along `down` needs another axis to measure from, or almost
            // nothing would remain in the next step, which removes the part along the finger.
            var across = MathF.Abs(Vector3.Dot(way, down)) > 0.8f ? ahead : down;
            var front = Vector3.Normalize(across - way * Vector3.Dot(across, way));
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
            return points[i] + (Vector3.Cross(way, front) * sin + front * cos) * thick[i];
        }, (_, _) => skin, _ => hold);
    }

    /// <summary>
    /// It may be open, ahead or by another turn. A pleat is pressed: a broad face, and the fold that goes under the next one, in the shade.
    /// Without pleats it falls in soft folds.
    /// </summary>
    private void Skirt(SKColor color, SKColor stripe, float top, float low, float flare, float pleat, float open = 0, float turn = 0)
    {
        // Three corners make one pleat, so the number must divide by 3: 48 gives 16 pleats that
        // meet without a break.
        var sides = pleat > 0 ? 48 : 30;
        // The stripe runs just above the hem.
        float[] heights = [1, 0.93f, 0.81f, 0.55f, 0.28f, 0];
        Vector3 At(float t, float c)
        {
            // `open` is half of the gap and `turn` its middle. The labcoat's 0.3 leaves 0.6
            // radians open ahead; the apron's 1.2 with a turn of pi leaves 2.4 open at the back.
            var angle = turn + open + c * (MathF.Tau - open * 2) / sides;
            var (sin, cos) = MathF.SinCos(angle);
            // Corners of a pleat go out, less far out, then in. The folds are multiplied by `t`,
            // so the waist is smooth and they deepen towards the hem.
            var fold = pleat > 0 ? ((int)c % 3) switch { 0 => pleat, 1 => pleat * 0.45f, _ => -pleat * 0.5f } : 0.035f * MathF.Sin(angle * 7 + 1);
            // Over the hips it is round, below it hangs.
            var wide = (0.104f + flare * MathF.Sin(t * 1.35f) / MathF.Sin(1.35f)) * (1 + fold * t);
            return new(sin * wide, float.Lerp(top, low, t), cos * wide * 0.84f);
        }
        solid.Grid(heights.Length - 1, sides, open == 0, (r, c) => At(heights[r], c),
            (r, c) => Fold(r == 1 ? stripe : color, c), Hem);
        // One sees only the end of its inner side, which moves as the outer one does.
        var inner = new Vector3(0.93f, 1, 0.93f);
        // `r * 2` picks heights 1 and 0.81, so the lining reaches from the hem to the stripe's
        // upper edge. Dividing by `inner` gives Hem the outer point again, and both sides get the
        // same bones.
        solid.Grid(1, sides, open == 0, (r, c) => At(heights[r * 2], c) * inner, (_, _) => color.Shade(), p => Hem(p / inner), true);

        // The face between the second and the third corner falls inwards, so it is the one in
        // shade.
        SKColor Fold(SKColor own, int number) => pleat > 0 && number % 3 == 1 ? own.Times(0.84, 0.82, 0.9) : own;
    }

    /// <summary>
    /// Narrows upwards around the neck. With y 0.858 and height 0.024 it reaches from 0.834 to
    /// about 0.872.
    /// </summary>
    private void Collar(SKColor color, float wide, float y = 0.835f, float height = 0.035f) =>
        solid.Tube([new(new(0, y - height, 0.004f), wide, wide * 0.82f), new(new(0, y, 0.004f), wide * 0.8f, wide * 0.72f),
            new(new(0, y + height * 0.6f, 0), wide * 0.62f, wide * 0.6f)], 18, color, Trunk, false);

    /// <summary>What stands off the body; the rest is painted on it.</summary>
    private void Clothes()
    {
        // One bone only, so that hard or small pieces such as pouches and bows keep their form
        // when the spine bends.
        var chest = new Hold(Rig.Find("Bip001 Spine1"));
        Hold Chest(Vector3 _) => chest;
        var coat = who.Coat;
        var trim = who.Trim;
        var isTrousered = who.IsEnemy;
        switch (who.Word("clothes", "blazer"))
        {
            case "sailor":
                Skirt(trim, Palette.White, 0.55f, 0.325f, 0.08f, 0.07f);
                break;
            case "hoodie":
                Jacket(coat, coat.Shade(), 0.43f, 0.02f);
                // The hood, laid around the neck from 0.42 to 5.86 radians, so it is open ahead.
                // The cosine lifts it behind, to 0.852, and lowers it in front.
                solid.Tube([.. Enumerable.Range(0, 17).Select(i => (i - 8) * 0.34f + MathF.PI)
                    .Select(turn => new Ring(new(MathF.Sin(turn) * 0.086f, 0.83f - MathF.Cos(turn) * 0.022f, MathF.Cos(turn) * 0.07f),
                        0.03f, 0.032f))], 9, coat, Trunk);
                Shorts(ShortsColor);
                break;
            case "cardigan":
                // The skirt begins at 0.49, below the jacket, which reaches down to 0.455 and
                // covers its waist.
                Skirt(trim, trim.Shade(), 0.49f, 0.325f, 0.08f, 0.06f);
                Jacket(coat, coat.Shade(), 0.455f, 0.03f);
                break;
            case "blazer":
                Skirt(Palette.Navy, trim, 0.49f, 0.325f, 0.08f, 0.07f);
                Jacket(coat, coat, 0.455f, 0.03f);
                break;
            case "cape":
                Skirt(coat.Shade(), trim, 0.55f, 0.33f, 0.08f, 0.05f);
                Cape(coat, trim);
                break;
            case "labcoat":
                Skirt(coat, coat, 0.55f, 0.24f, 0.07f, 0, 0.3f);
                break;
            case "parka":
                Skirt(coat, trim, 0.55f, 0.36f, 0.045f, 0);
                // The last of the 21 rings falls on the first and closes the loop. Thick and thin
                // rings alternate for a fluffy edge; 20 steps are even, so both ends are equally
                // thick.
                solid.Tube([.. Enumerable.Range(0, 21).Select(i => i * MathF.Tau / 20).Select((turn, i) =>
                    new Ring(new(MathF.Sin(turn) * 0.088f, 0.825f - MathF.Cos(turn) * 0.015f, MathF.Cos(turn) * 0.072f),
                        0.034f + i % 2 * 0.005f, 0.034f + i % 2 * 0.005f))], 9, Palette.White, Trunk, false);
                break;
            case "uniform":
                if (isTrousered)
                    Skirt(coat, trim, 0.52f, 0.37f, 0.02f, 0);
                else
                    Skirt(coat, trim, 0.55f, 0.33f, 0.07f, 0.05f);
                Collar(coat, 0.058f, 0.858f, 0.024f);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Ball(new(s * 0.112f, 0.832f, 0), new(0.043f, 0.014f, 0.04f), trim, Chest, 12, 5);
                break;
            case "kimono":
                Skirt(coat, trim, 0.5f, 0.27f, 0.06f, 0);
                // The sash. Its narrow first and last rows, 0.005 high, are edges in the shirt's
                // colour.
                solid.Tube([new(new(0, 0.5f, 0), 0.108f, 0.086f), new(new(0, 0.505f, 0), 0.112f, 0.09f), new(new(0, 0.54f, 0), 0.111f, 0.089f),
                    new(new(0, 0.575f, 0), 0.112f, 0.09f), new(new(0, 0.58f, 0), 0.106f, 0.085f)], 20, who.Shirt, Trunk, false,
                    row => row is 1 or 2 ? trim : who.Shirt);
                break;
            case "vest" when !isTrousered:
                Jacket(coat, coat, 0.45f, 0.008f);
                Shorts(Palette.Navy.Shade());
                break;
            case "tactical":
                if (!isTrousered)
                {
                    Jacket(coat, coat.Shade(), 0.45f, 0.008f);
                    Shorts(Palette.Navy.Shade());
                }
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                {
                    solid.Box(new(s * 0.052f - 0.03f, 0.565f, 0.075f), new(s * 0.052f + 0.03f, 0.63f, 0.108f), trim.Shade(), trim.Shade(),
                        0.008f, chest, hasBottom: true);
                    // The pouch's flap: a little wider and deeper than the box, and overlapping
                    // its upper end, so that their faces don't coincide.
                    solid.Box(new(s * 0.052f - 0.033f, 0.615f, 0.075f), new(s * 0.052f + 0.033f, 0.64f, 0.113f), trim, trim, 0.006f, chest,
                        hasBottom: true);
                }
                break;
            case "apron":
                Skirt(trim, trim, 0.55f, 0.24f, 0.055f, 0, 1.2f, MathF.PI);
                solid.Plate([new(-0.06f, 0.035f), new(-0.055f, -0.035f), new(0.055f, -0.035f), new(0.06f, 0.035f)], 0.006f, trim.Lit(0.2),
                    Matrix4x4.CreateTranslation(0, 0.46f, 0.108f), new(Rig.Find("Bip001")));
                break;
            case "gi":
                Skirt(coat, coat.Shade(), 0.53f, 0.36f, 0.03f, 0);
                solid.Tube([new(new(0, 0.503f, 0), 0.112f, 0.09f), new(new(0, 0.507f, 0), 0.119f, 0.095f), new(new(0, 0.546f, 0), 0.115f, 0.093f),
                    new(new(0, 0.55f, 0), 0.108f, 0.087f)], 20, trim, Trunk, false);
                solid.Ball(new(0, 0.527f, 0.1f), new(0.026f, 0.022f, 0.016f), trim.Lit(0.2), Trunk, 10, 6);
                // The belt's two ends, which start at the knot and spread. Below 0.47 Trunk gives
                // them to the hips alone, so they don't swing.
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    solid.Tube([new(new(s * 0.01f, 0.52f, 0.104f), 0.016f, 0.007f), new(new(s * 0.03f, 0.46f, 0.118f), 0.017f, 0.007f),
                        new(new(s * 0.045f, 0.4f, 0.124f), 0.018f, 0.007f)], 6, trim, Trunk);
                break;
            case "oilskin": Skirt(coat, who.Shirt, 0.55f, 0.25f, 0.085f, 0); break;
            case "plastron":
                Skirt(coat, coat, 0.53f, 0.4f, 0.012f, 0);
                Collar(coat, 0.058f, 0.858f, 0.024f);
                break;
        }
        Neckwear(chest);
    }

    /// <summary>The end of a jacket that falls over what is worn below it.</summary>
    private void Jacket(SKColor color, SKColor band, float low, float flare)
    {
        // The piece is 0.1 high: with `low` at 0.43 it starts at 0.53. A share of 1.01 goes just
        // past the end, and with less width it turns the edge inwards.
        var top = low + 0.1f;
        Ring At(float share, float more) =>
            new(new(0, float.Lerp(top, low, share), 0), 0.097f + flare * share + more, 0.077f + flare * 0.9f * share + more);
        // It ends too high to swing: behind, too, it lies on the thighs.
        solid.Tube([At(0, 0), At(0.3f, 0.007f), At(0.78f, 0.01f), At(0.8f, 0.012f), At(1, 0.01f), At(1.01f, -0.012f)], 24, color,
            static p => Hem(p with { Z = 1 }), false,
            row => row == 4 ? color.Shade() : row > 1 ? band : color);
    }

    /// <summary>In folds, and open ahead.</summary>
    private void Cape(SKColor color, SKColor trim)
    {
        (float Height, float Across, float Along)[] rows =
        [
            (0.59f, 0.196f, 0.14f), (0.605f, 0.195f, 0.139f), (0.618f, 0.193f, 0.138f), (0.68f, 0.178f, 0.126f), (0.74f, 0.156f, 0.111f),
            (0.79f, 0.127f, 0.094f), (0.826f, 0.09f, 0.074f), (0.85f, 0.056f, 0.056f),
        ];
        const int sides = 36;
        Vector3 At(int r, int c)
        {
            // From 1 at the hem to 0 at the neck. The opening and the folds grow with it, so the
            // cape closes at the throat.
            var t = 1 - r / (rows.Length - 1f);
            // The trim of both edges is as broad at the neck as below, and lies flat.
            var (open, band) = (0.2f * t, 0.016f / rows[r].Across);
            // The first and last columns are the trim, of a fixed breadth; the other 34 share what
            // lies between. Column 35 so ends at exactly `band` before the edge.
            var angle = c == 0 ? open : c == sides ? MathF.Tau - open
                : open + band + (c - 1) * (MathF.Tau - (open + band) * 2) / (sides - 2);
            var (sin, cos) = MathF.SinCos(angle);
            // Nine folds around, up to 5 percent deep at the hem. The clamp keeps them away from
            // the front: none within 0.3 radians of it, full from 0.8 on.
            var fold = 1 + 0.05f * t * MathF.Cos(angle * 9) * Math.Clamp((MathF.PI - MathF.Abs(angle - MathF.PI)) * 2 - 0.6f, 0, 1);
            return new(sin * rows[r].Across * fold, rows[r].Height, cos * rows[r].Along * fold);
        }
        solid.Grid(rows.Length - 1, sides, false, At, (r, c) => r == 1 || c is 0 or sides - 1 ? trim : color, Cloak);
        solid.Grid(rows.Length - 1, sides, false, (r, c) => At(r, c) * new Vector3(0.97f, 1, 0.97f), (_, _) => color.Shade(), Cloak, true);
    }

    private void Shorts(SKColor color)
    {
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            var thigh = s > 0 ? "Bip001 R Thigh" : "Bip001 L Thigh";
            // The bones are shared out by the same formula as at the top of the leg in Legs. If
            // one changes, the other must, or the thigh comes through the cloth when it moves.
            solid.Tube([new(new(s * 0.058f, 0.30f, 0), 0.071f, 0.074f), new(new(s * 0.056f, 0.38f, 0), 0.069f, 0.076f),
                new(new(s * 0.05f, 0.44f, 0), 0.064f, 0.078f)], 14, color, p => Between("Bip001", thigh, (0.45f - p.Y) * 9), false);
        }
    }

    private void Neckwear(Hold chest)
    {
        // A second word after "neck" names the colour; without one it is the trim's.
        var color = who.Words("neck").Count > 1 ? who.Color("neck", "coral", 1) : who.Trim;
        Hold Chest(Vector3 _) => chest;
        // These are the three words that PaintFront leaves out of the painted cloth because they
        // are solid here. One added here must be left out there too, or it shows twice.
        switch (who.Word("neck", "none"))
        {
            case "ribbon" or "bow":
                solid.Ball(new(0, 0.785f, 0.092f), new(0.014f), color.Lit(0.12), Chest, 8, 5);
                foreach (var s in (ReadOnlySpan<int>)[1, -1])
                {
                    solid.Ball(new(s * 0.036f, 0.787f, 0.086f), new(0.032f, 0.022f, 0.013f), color, Chest, 8, 5);
                    // A ribbon is a bow with two hanging ends.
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
        }
    }
}
