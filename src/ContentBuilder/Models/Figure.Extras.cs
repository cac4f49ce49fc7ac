/*
 * Models the things a figure wears or carries as solids, added to the same `solid` as the hair.
 * `Extras` goes through the portrait's list, leaves out what the face's picture shows, and picks
 * the shapes by each part's name; `Dome`, `Bow`, `Brim`, `Netting` and `Satchel` build the larger
 * ones, and `Bow` is made of two calls of `Leaf`. Places are given on the figure itself: y runs
 * up, z to the front, and x to her right. Shapes also say which bones carry them: mostly the head,
 * but the netting swings like the hair through `Sway`, and the satchel follows chest and hips.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What she wears on her head, and what she carries.</summary>
public sealed partial class Figure
{
    /// <summary>
    /// Shared by hats and brims, so that the extra's own colour is left for the band around the
    /// hat.
    /// </summary>
    private static readonly SKColor straw = SKColor.Parse("E8CC8A");

    private void Extras()
    {
        foreach (var (part, onFace, own) in Portraits.Extras(who))
        {
            // The face's picture shows them.
            if (onFace)
                continue;
            // Read before the part is known, so each extra that gets here needs a pin colour, even
            // "ahoge" and "nursecap", which take their colours from elsewhere. Without one,
            // `Value` throws.
            var color = own("pin")!.Value;
            // Names arrive with a prefix: "extra.beret" is matched as "beret".
            switch (part["extra.".Length..])
            {
                case "starpin":
                    // The turn comes before the shift, so the star turns about its own middle. The
                    // other way round it would swing around the figure's axis. By -0.75 radians
                    // its front faces (-0.68, 0, 0.73), which is straight outwards from where it
                    // sits on her left.
                    solid.Plate(Star(0.044f), 0.007f, color,
                        Matrix4x4.CreateRotationY(-0.75f) * Matrix4x4.CreateTranslation(-0.168f, 1.225f, 0.165f),
                        new(Rig.Find("Bip001 Head")));
                    break;
                case "flower":
                    for (var i = 0; i < 5; i++)
                    {
                        // Petals stand 72 degrees apart. Their x and z grow together, which lays
                        // the ring along the slanting side of the head instead of flat to the
                        // front; the yellow middle is moved outwards from it.
                        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                        solid.Ball(new(-0.17f + sin * 0.026f, 1.23f + cos * 0.03f, 0.15f + sin * 0.02f), new(0.022f), color, head, 6, 4);
                    }
                    solid.Ball(new(-0.18f, 1.23f, 0.162f), new(0.018f), Palette.Sun, head, 6, 4);
                    break;
                case "beret":
                    // Rings go from the rim up. The third is the widest, 0.271 against 0.238 at
                    // the rim, so the cloth bulges over it, and the middles drift to her right and
                    // back, so it slouches.
                    solid.Tube([new(new(-0.005f, 1.27f, -0.02f), 0.238f, 0.232f), new(new(0.004f, 1.295f, -0.022f), 0.26f, 0.248f),
                        new(new(0.016f, 1.328f, -0.028f), 0.271f, 0.256f), new(new(0.026f, 1.364f, -0.033f), 0.26f, 0.246f),
                        new(new(0.034f, 1.396f, -0.037f), 0.226f, 0.214f), new(new(0.04f, 1.419f, -0.04f), 0.168f, 0.16f),
                        new(new(0.044f, 1.433f, -0.04f), 0.095f, 0.092f), new(new(0.046f, 1.437f, -0.04f), 0.03f, 0.03f)], 30, color, head,
                        true, row => row == 0 ? color.Shade() : color);
                    solid.Plate(Star(0.036f), 0.007f, Palette.Sun,
                        Matrix4x4.CreateRotationY(0.5f) * Matrix4x4.CreateTranslation(0.13f, 1.335f, 0.2f), new(Rig.Find("Bip001 Head")));
                    break;
                case "catcap":
                    // Between the second and third ring the width drops by 0.01 within a height of
                    // 0.002: that step is the edge of the turned-up hem.
                    solid.Tube([new(new(0, 1.25f, -0.012f), 0.246f, 0.24f), new(new(0, 1.298f, -0.012f), 0.247f, 0.241f),
                        new(new(0, 1.3f, -0.012f), 0.237f, 0.231f), new(new(0, 1.34f, -0.012f), 0.226f, 0.221f),
                        new(new(0, 1.376f, -0.012f), 0.2f, 0.196f), new(new(0, 1.406f, -0.012f), 0.158f, 0.156f),
                        new(new(0, 1.426f, -0.012f), 0.1f, 0.1f), new(new(0, 1.435f, -0.012f), 0.012f, 0.012f)], 30, color, head, true,
                        row => row == 0 ? color.Shade() : color);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                        solid.Tube([new(new(s * 0.13f, 1.36f, -0.01f), 0.055f, 0.035f), new(new(s * 0.155f, 1.43f, -0.01f), 0.034f, 0.022f),
                            new(new(s * 0.17f, 1.485f, -0.01f), 0.004f, 0.004f)], 8, color, head);
                    break;
                case "cap":
                    solid.Tube([new(new(0, 1.262f, -0.012f), 0.246f, 0.24f), new(new(0, 1.32f, -0.014f), 0.236f, 0.23f),
                        new(new(0, 1.37f, -0.018f), 0.204f, 0.2f), new(new(0, 1.404f, -0.022f), 0.15f, 0.148f),
                        new(new(0, 1.422f, -0.024f), 0.07f, 0.07f), new(new(0, 1.426f, -0.024f), 0.012f, 0.012f)], 30, color, head);
                    // The peak.
                    solid.Ball(new(0, 1.268f, 0.225f), new(0.16f, 0.014f, 0.1f), color.Shade(), head, 24, 6);
                    break;
                case "headphones":
                    // Thirteen rings from -1.572 to 1.572 radians make half a circle over the
                    // head. It ends at a height of about 1.16, where the cups, 1.09 plus 0.066,
                    // reach up to it.
                    solid.Tube([.. Enumerable.Range(0, 13).Select(i => (i - 6) * 0.262f)
                        .Select(turn => new Ring(new(MathF.Sin(turn) * 0.262f, 1.16f + MathF.Cos(turn) * 0.262f, -0.01f), 0.016f, 0.016f))],
                        6, color, head);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    {
                        solid.Ball(new(s * 0.258f, 1.09f, -0.005f), new(0.03f, 0.066f, 0.058f), color, head, 10, 6);
                        // Reaches out to 0.294, just past the cup's 0.288, so a white disc shows
                        // on its outer side.
                        solid.Ball(new(s * 0.28f, 1.09f, -0.005f), new(0.014f, 0.036f, 0.032f), Palette.White, head, 8, 4);
                    }
                    break;
                case "goggles":
                    solid.Tube([new(new(0, 1.272f, -0.012f), 0.232f, 0.228f), new(new(0, 1.302f, -0.012f), 0.214f, 0.21f)], 28,
                        Palette.Cocoa, head, false);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                    {
                        solid.Ball(new(s * 0.066f, 1.305f, 0.2f), new(0.056f, 0.044f, 0.026f), color, head, 10, 6);
                        // Smaller than the frame but further forward, 0.233 against 0.226, so the
                        // frame stays visible as a rim around the glass.
                        solid.Ball(new(s * 0.066f, 1.307f, 0.213f), new(0.04f, 0.03f, 0.02f), Palette.Sky, head, 10, 6);
                    }
                    break;
                case "pencil":
                    solid.Tube([new(new(0.222f, 1.3f, 0.03f), 0.009f, 0.009f), new(new(0.25f, 1.16f, 0.125f), 0.009f, 0.009f)], 6, color,
                        head);
                    break;
                case "hairpin":
                    foreach (var y in (ReadOnlySpan<float>)[1.2f, 1.235f])
                        solid.Plate([new(-0.034f, 0.008f), new(-0.034f, -0.008f), new(0.034f, -0.008f), new(0.034f, 0.008f)], 0.007f, color,
                            Matrix4x4.CreateRotationZ(0.4f) * Matrix4x4.CreateRotationY(-0.75f)
                                * Matrix4x4.CreateTranslation(-0.172f, y, 0.168f), new(Rig.Find("Bip001 Head")));
                    break;
                case "ribbonband":
                    // The band stops at 1.44 radians to either side, a little short of half a
                    // circle.
                    solid.Tube([.. Enumerable.Range(0, 13).Select(i => (i - 6) * 0.24f)
                        .Select(turn => new Ring(new(MathF.Sin(turn) * 0.246f, 1.165f + MathF.Cos(turn) * 0.245f, 0.03f), 0.016f, 0.016f))],
                        6, color, head);
                    // At x = 0.12 the band's middle runs at a height of about 1.38, so the knot
                    // sits on it. Moving the band means moving the bow.
                    Bow(new(0.12f, 1.385f, 0.04f), 0.058f, color);
                    break;
                case "witchbow":
                    Bow(new(0, 1.425f, 0), 0.1f, color);
                    break;
                case "ahoge":
                    solid.Tube([new(new(0, 1.38f, 0), 0.02f, 0.02f), new(new(0.004f, 1.44f, 0), 0.022f, 0.016f),
                        new(new(0.035f, 1.478f, 0), 0.017f, 0.012f), new(new(0.085f, 1.475f, 0), 0.003f, 0.003f)], 6, who.Hair, head);
                    break;
                case "nursecap":
                    // The front slopes back as it rises. At the height of the cross it lies near z
                    // = 0.118, so the two bars, from 0.1 to 0.135, start inside the cap and stand
                    // out from it.
                    solid.Tube([new(new(0, 1.355f, 0.02f), 0.15f, 0.13f), new(new(0, 1.43f, 0), 0.125f, 0.09f)], 12, Palette.White, head);
                    foreach (var (wide, high) in (ReadOnlySpan<(float, float)>)[(0.022f, 0.007f), (0.007f, 0.022f)])
                        solid.Box(new(-wide, 1.395f - high, 0.1f), new(wide, 1.395f + high, 0.135f), Palette.Coral, Palette.Coral, 0,
                            new(Rig.Find("Bip001 Head")));
                    break;
                case "headscarf":
                    // Seven rings climb from 1.245 to about 1.428 while the width shrinks from
                    // 0.249 to about 0.006, which all but closes the top.
                    Dome(1.245f, 0.249f, color);
                    solid.Ball(new(0.225f, 1.27f, 0.03f), new(0.028f, 0.028f, 0.028f), color, head, 8, 5);
                    solid.Tube([new(new(0.235f, 1.275f, 0.03f), 0.014f, 0.014f), new(new(0.29f, 1.315f, 0.03f), 0.036f, 0.014f),
                        new(new(0.325f, 1.33f, 0.03f), 0.012f, 0.008f)], 7, color, head);
                    solid.Tube([new(new(0.235f, 1.265f, 0.03f), 0.014f, 0.014f), new(new(0.285f, 1.22f, 0.03f), 0.034f, 0.014f),
                        new(new(0.3f, 1.175f, 0.03f), 0.012f, 0.008f)], 7, color, head);
                    break;
                case "straw":
                    Brim(new(0, 1.285f, -0.012f), 0.37f, 0);
                    solid.Tube([new(new(0, 1.29f, -0.012f), 0.23f, 0.225f), new(new(0, 1.335f, -0.012f), 0.222f, 0.217f),
                        new(new(0, 1.4f, -0.014f), 0.2f, 0.196f), new(new(0, 1.44f, -0.016f), 0.15f, 0.148f),
                        new(new(0, 1.452f, -0.016f), 0.012f, 0.012f)], 30, straw, head, true, row => row < 1 ? color : straw);
                    break;
                case "veil":
                    // A hat on her back, and its netting below it.
                    Brim(new(0, 1.2f, -0.285f), 0.33f, 1.42f);
                    solid.Ball(new(0, 1.2f, -0.31f), new(0.17f, 0.17f, 0.1f), straw, head, 28, 8);
                    // The band runs along z rather than y, because this hat's crown points
                    // backwards.
                    solid.Tube([new(new(0, 1.2f, -0.3f), 0.182f, 0.182f), new(new(0, 1.2f, -0.325f), 0.176f, 0.176f)], 30, color, head,
                        false);
                    // The same cloth twice, once for each side from which it can be seen.
                    Netting(false);
                    Netting(true);
                    break;
                case "sprout":
                    // The stalk ends at 1.455, above the 1.445 where the leaves begin, so no gap
                    // shows between them.
                    solid.Tube([new(new(0, 1.38f, 0), 0.011f, 0.011f), new(new(0, 1.455f, 0), 0.009f, 0.009f)], 6, color, head);
                    foreach (var s in (ReadOnlySpan<int>)[1, -1])
                        Leaf(new(0, 1.445f, 0), new(s * 0.19f, 1.5f, 0), 0.052f, s > 0 ? color.Lit(0.16) : color.Lit(0.08));
                    break;
                case "satchel":
                    Satchel(color);
                    break;
                // Stops at an unknown name instead of dropping the part. Parts on the face were
                // skipped above and need no case here.
                default: throw new FormatException($"{who.File}: extras: the figure has no '{part["extra.".Length..]}'");
            }
        }
    }

    /// <summary>Cloth that lies close around the head, from a height up.</summary>
    private void Dome(float low, float wide, SKColor color) => solid.Tube(
    [
        .. Enumerable.Range(0, 7).Select(i => i * MathF.PI / 12.2f)
            .Select(up => new Ring(new(0, low + (1.428f - low) * MathF.Sin(up), -0.012f), wide * MathF.Cos(up),
                wide * 0.975f * MathF.Cos(up))),
    ], 30, color, head, true, row => row == 0 ? color.Shade() : color);

    /// <summary>
    /// Lengths follow from `size`: at 0.1 each wing reaches 0.17 aside and 0.05 up, and is 0.062
    /// wide to either side of its middle line.
    /// </summary>
    private void Bow(Vector3 knot, float size, SKColor color)
    {
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
            Leaf(knot, knot + new Vector3(s * size * 1.7f, size * 0.5f, 0), size * 0.62f, color);
        // Covers the place where both wings run into a point.
        solid.Ball(knot, new(size * 0.32f), color.Lit(0.15), head, 6, 4);
    }

    /// <summary>Flat, widest in the middle, and tipped up a little, so that it is seen from above too.</summary>
    private void Leaf(Vector3 from, Vector3 to, float half, SKColor color)
    {
        // The leaf's flat side faces this way. `from` and `to` must differ, and not lie along this
        // direction, or the cross product is zero and normalizing it gives no number.
        var ahead = Vector3.Normalize(new(0, 0.35f, 1));
        var across = Vector3.Normalize(Vector3.Cross(ahead, to - from));
        solid.Grid(6, 6, true, (r, c) =>
        {
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 6);
            // Half the width at row r: 0 at both ends, 0.71 of `half` at rows 1 and 5, all of it
            // at row 3. At the last row the sine can come out a hair below zero, and its root
            // would not be a number; hence the `Max`.
            var wide = half * MathF.Sqrt(MathF.Max(0, MathF.Sin(r * MathF.PI / 6)));
            return Vector3.Lerp(from, to, r / 6f) + across * (cos * wide) + ahead * (sin * wide * 0.25f);
        }, (_, _) => color, head);
    }

    /// <summary>A straw hat's brim, tipped back by an angle.</summary>
    private void Brim(Vector3 middle, float wide, float back)
    {
        var tip = Matrix4x4.CreateRotationX(-back);
        solid.Grid(4, 32, true, (r, c) =>
        {
            // A ball pressed flat: row 0 is the middle of the underside, row 2 the outer edge, row
            // 4 the middle of the top. Rows 0 and 1 are therefore the ones shaded on a level hat.
            var (up, flat) = MathF.SinCos(r * MathF.PI / 4 - MathF.PI / 2);
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 32);
            // It droops towards its edge.
            var place = new Vector3(sin * flat * wide, up * 0.012f - flat * flat * 0.025f, cos * flat * wide * 0.94f);
            // Tipped before it is moved, so the brim turns about its own middle. With 1.42
            // radians, about 81 degrees, its top faces backwards.
            return middle + Vector3.Transform(place, tip);
        }, (r, _) => back == 0 && r < 2 ? straw.Shade() : straw, head);
    }

    /// <summary>Gathered under a hat's brim, seen from outside or from inside.</summary>
    private void Netting(bool isInside) => solid.Grid(3, 10, false, (r, c) =>
    {
        // Eleven lines spread 1.45 radians to either side of straight back, so the front stays
        // open.
        var (sin, cos) = MathF.SinCos((c / 10f - 0.5f) * 2.9f);
        var fold = c % 2 == 0 ? 1.05f : 0.97f;
        // Rows lie at 0.83, 0.93, 1.03 and 1.13, from the hem up. `Sway` keeps those above 1.02 on
        // the head, lets 0.93 follow the hair by three quarters and 0.83 fully, so the netting
        // swings only below.
        return new(sin * (0.29f - r * 0.013f) * fold, 0.83f + r * 0.1f, -0.09f - cos * 0.17f * fold);
    }, (r, c) => Palette.Ink.Mix(Palette.Slate, (r + c) % 2 == 0 ? 0.45 : 0.3), Sway, isInside);

    /// <summary>At her left hip, on a strap over the other shoulder.</summary>
    private void Satchel(SKColor color)
    {
        var chest = new Hold(Rig.Find("Bip001 Spine1"));
        var hips = new Hold(Rig.Find("Bip001"));
        // Asked for each point of the strap, so that it bends with her body, while the bag itself
        // stays stiff on the hips.
        Hold Strap(Vector3 p) => p.Y > 0.62f ? chest : Trunk(p);
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
            solid.Tube([new(new(0.062f, 0.842f, 0), 0.016f, 0.01f), new(new(0.05f, 0.8f, s * 0.074f), 0.016f, 0.01f),
                new(new(0.01f, 0.72f, s * 0.097f), 0.016f, 0.01f), new(new(-0.05f, 0.62f, s * 0.1f), 0.016f, 0.01f),
                new(new(-0.13f, 0.5f, s * 0.075f), 0.016f, 0.01f)], 4, color, Strap);
        // The boxes below are measured from the bag's middle; this turns them together and then
        // sets them at her hip.
        var turned = Matrix4x4.CreateRotationY(-0.5f) * Matrix4x4.CreateTranslation(-0.155f, 0.42f, 0.1f);
        var leather = Palette.Cocoa.Lit(0.12);
        solid.Box(new(-0.1f, -0.09f, -0.045f), new(0.1f, 0.085f, 0.045f), leather, leather, 0.012f, hips, turned);
        // The flap is larger than the bag on each side it covers, so their faces do not coincide.
        // The clasp in turn starts within the flap's front, at 0.05, and ends beyond it, at 0.064.
        solid.Box(new(-0.105f, -0.01f, -0.05f), new(0.105f, 0.092f, 0.055f), leather.Lit(0.14), leather.Lit(0.14), 0.014f, hips, turned);
        solid.Box(new(-0.016f, -0.03f, 0.05f), new(0.016f, 0.015f, 0.064f), color, color, 0.004f, hips, turned);
        // A letter looks out.
        solid.Box(new(-0.07f, 0.07f, -0.012f), new(0.03f, 0.135f, -0.004f), Palette.White, Palette.White, 0.002f, hips, turned);
    }
}
