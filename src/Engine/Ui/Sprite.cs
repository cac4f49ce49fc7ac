/*
 * Draws a picture from an atlas as quads: stretched, with rigid borders, repeated or only in part.
 * The property setters go through Set, which marks the widget as changed. OnFill looks the picture
 * up, lets one branch add its quads, and then passes over the new corners again for gradient and
 * lean. UvOf applies the flip to the texture coordinates alone, so the fills place their quads as
 * if nothing were turned; only FillSliced must swap its border widths to match.
 */
using System.Numerics;

namespace Zorv.Engine;

public enum SpriteType
{
    Simple,

    /// <summary>Its borders keep their size. Without borders it is a simple one.</summary>
    Sliced,
    Tiled,
    Filled,
}

public enum FillDirection
{
    Horizontal,
    Vertical,

    /// <summary>Clockwise from the top.</summary>
    Radial,
}

/// <summary>
/// The values are bits: Both is 1 + 2, and a mask tests either direction by itself.
/// </summary>
[Flags]
public enum Flip
{
    None = 0,
    Horizontally = 1,
    Vertically = 2,
    Both = 3,
}

/// <summary>Shows a picture of an atlas.</summary>
public class Sprite : Widget
{
    [Authored] private string spriteName = "";
    [Authored] private SpriteAtlas? atlas;
    [Authored] private SpriteType type = SpriteType.Sliced;
    [Authored] private FillDirection fillDirection;
    [Authored] private float fillAmount = 1, incline, borderScale = 1;
    [Authored] private bool isFillInverted, applyGradient, hasCenter = true;
    [Authored] private Flip flip;
    [Authored] private Color gradientTop = Color.White, gradientBottom = new(0.7f, 0.7f, 0.7f);

    public string SpriteName { get => spriteName; set => Set(ref spriteName, value ?? ""); }
    public SpriteAtlas? Atlas { get => atlas; set => Set(ref atlas, value); }
    public SpriteType Type { get => type; set => Set(ref type, value); }
    public FillDirection FillDirection { get => fillDirection; set => Set(ref fillDirection, value); }

    /// <summary>0 to 1, of filled sprites.</summary>
    public float FillAmount { get => fillAmount; set => Set(ref fillAmount, Math.Clamp(value, 0, 1)); }
    public bool IsFillInverted { get => isFillInverted; set => Set(ref isFillInverted, value); }
    public Flip Flip { get => flip; set => Set(ref flip, value); }

    /// <summary>Degrees by which the upright edges lean to the right.</summary>
    public float Incline { get => incline; set => Set(ref incline, value); }

    /// <summary>Interface units for one pixel of a border.</summary>
    public float BorderScale { get => borderScale; set => Set(ref borderScale, value); }

    /// <summary>False leaves out the middle of a sliced sprite.</summary>
    public bool HasCenter { get => hasCenter; set => Set(ref hasCenter, value); }
    public bool ApplyGradient { get => applyGradient; set => Set(ref applyGradient, value); }
    public Color GradientTop { get => gradientTop; set => Set(ref gradientTop, value); }
    public Color GradientBottom { get => gradientBottom; set => Set(ref gradientBottom, value); }

    /// <summary>
    /// Looked up at each call and not kept, so a new Default or Language of the atlas shows once
    /// the widget is filled again. An empty or unknown name gives null, and then OnFill adds
    /// nothing.
    /// </summary>
    public AtlasSprite? AtlasSprite => spriteName == "" ? null : (atlas ?? SpriteAtlas.Default)?.Find(spriteName);

    public override Texture? MainTexture => AtlasSprite?.Page;

    /// <summary>Left, bottom, right and top in interface units.</summary>
    public Vector4 Border => AtlasSprite is AtlasSprite sprite ? sprite.Border * borderScale : default;

    /// <summary>
    /// Assigning an equal value returns early and marks nothing. A setter that wrote its field
    /// directly would skip MarkChanged.
    /// </summary>
    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkChanged();
    }

    /// <summary>Takes the size that the sprite was drawn in.</summary>
    public void TakeNaturalSize()
    {
        // One pixel becomes one unit, whatever BorderScale is. Without a sprite the size stays as
        // it was.
        if (AtlasSprite is AtlasSprite sprite)
            SetSize(new Vector2(sprite.Width, sprite.Height));
    }

    protected override void OnFill(WidgetGeometry into)
    {
        if (AtlasSprite is not AtlasSprite sprite)
            return;
        // Remembers where this sprite's quads begin, so that Shade and Lean leave alone what the
        // geometry held before.
        var first = into.QuadCount;
        switch (type)
        {
            case SpriteType.Sliced when sprite.Border != default:
                FillSliced(into, sprite);
                break;
            case SpriteType.Tiled:
                FillTiled(into, sprite);
                break;
            case SpriteType.Filled:
                FillPart(into, sprite);
                break;
            default:
                into.Add(sprite.Page, LocalBox, OuterUv(sprite), Color.ToBytes());
                break;
        }
        if (applyGradient)
            Shade(into, first);
        Lean(into, first);
    }

    /// <summary>Left, bottom, right and top edge within the page; v counts from above.</summary>
    protected Vector4 OuterUv(AtlasSprite sprite) => UvOf(sprite, default);

    /// <summary>
    /// The outer edges moved inward by the border in the page's own pixels; BorderScale changes
    /// only the size on the screen and has no part here.
    /// </summary>
    protected Vector4 InnerUv(AtlasSprite sprite) => UvOf(sprite, sprite.Border);

    private Vector4 UvOf(AtlasSprite sprite, Vector4 border)
    {
        var (width, height) = ((float)sprite.Page.Width, (float)sprite.Page.Height);
        // Y counts down from the page's top, so the lower edge is Y + Height. With Y 10, height 20
        // and borders of 4 below and 3 above on a page 100 high, v runs from 0.26 at the bottom to
        // 0.13 at the top.
        var uv = new Vector4((sprite.X + border.X) / width, (sprite.Y + sprite.Height - border.Y) / height,
            (sprite.X + sprite.Width - border.Z) / width, (sprite.Y + border.W) / height);
        // Swapped edges mirror the picture while the quad stays in place. Inner edges swap too, so
        // the left column of a sliced sprite then shows the right border.
        if ((flip & Flip.Horizontally) != 0)
            (uv.X, uv.Z) = (uv.Z, uv.X);
        if ((flip & Flip.Vertically) != 0)
            (uv.Y, uv.W) = (uv.W, uv.Y);
        return uv;
    }

    /// <summary>Moves the upper corners to the right and the lower ones to the left, by how far they lie from the middle.</summary>
    protected void Lean(WidgetGeometry into, int firstQuad)
    {
        if (incline == 0)
            return;
        // At 45 degrees the slope is 1, and a corner 10 units above the middle moves 10 to the
        // right. Corners in between move in proportion, which keeps the edges of a sliced sprite
        // straight.
        var (slope, middle) = (MathF.Tan(incline * MathF.PI / 180), LocalBox.Center.Y);
        // A quad has four vertices, hence the factor 4; the ref changes them in place.
        foreach (ref var corner in into.Vertices.AsSpan(firstQuad * 4, (into.QuadCount - firstQuad) * 4))
            corner.Position.X += slope * (corner.Position.Y - middle);
    }

    private void Shade(WidgetGeometry into, int firstQuad)
    {
        var box = LocalBox;
        // Sets the colour anew from Color, since multiplying it onto what the fill wrote would
        // count Color twice. A corner a quarter up the box goes 0.25 of the way from
        // gradientBottom to gradientTop; a box without height takes the top colour and avoids a
        // division by zero.
        foreach (ref var corner in into.Vertices.AsSpan(firstQuad * 4, (into.QuadCount - firstQuad) * 4))
            corner.Color = (Color * Color.Lerp(gradientBottom, gradientTop,
                box.Height <= 0 ? 1 : (corner.Position.Y - box.Bottom) / box.Height)).ToBytes();
    }

    private void FillSliced(WidgetGeometry into, AtlasSprite sprite)
    {
        var (box, border, outer, inner, color) = (LocalBox, Border, OuterUv(sprite), InnerUv(sprite), Color.ToBytes());
        // Border keeps the order of the unflipped picture, while the uv edges are swapped already.
        // Without this a wide left border would be drawn at the width of the right one.
        if ((flip & Flip.Horizontally) != 0)
            (border.X, border.Z) = (border.Z, border.X);
        if ((flip & Flip.Vertically) != 0)
            (border.Y, border.W) = (border.W, border.Y);
        // Where borders don't fit, all shrink alike: a low button's corners stay round.
        border *= Math.Min(1, Math.Min(Fit(box.Width, border.X + border.Z), Fit(box.Height, border.Y + border.W)));
        // Four edges make three columns and three rows. Borders of 20 and 20 in a box 30 wide
        // shrink by 0.75, so xs reads 0, 15, 15, 30 from the left edge, and the loop skips the
        // empty middle column.
        ReadOnlySpan<float> xs = [box.Left, box.Left + border.X, box.Right - border.Z, box.Right],
            ys = [box.Bottom, box.Bottom + border.Y, box.Top - border.W, box.Top];
        ReadOnlySpan<float> us = [outer.X, inner.X, inner.Z, outer.Z], vs = [outer.Y, inner.Y, inner.W, outer.W];
        // Pressed together, the middle would come from the page's coarser copies, where its neighbours run into it. It is cut instead.
        var middle = (sprite.Width - sprite.Border.X - sprite.Border.Z) * borderScale;
        // With a sprite 40 wide, borders of 10 and a scale of 1, the middle measures 20. Where
        // only 5 units are left for it, the share is 0.25 and its left quarter is shown. Where
        // there is more room the share stops at 1 and the middle is stretched.
        var cut = us[1] + (us[2] - us[1]) * Math.Min(1, Fit(xs[2] - xs[1], middle));
        for (var i = 0; i < 3; i++)
            for (var j = 0; j < 3; j++)
                if (xs[i + 1] > xs[i] && ys[j + 1] > ys[j] && (hasCenter || i != 1 || j != 1))
                    into.Add(sprite.Page, new Box2(xs[i], ys[j], xs[i + 1], ys[j + 1]),
                        new Vector4(us[i], vs[j], i == 1 ? cut : us[i + 1], vs[j + 1]), color);
    }

    /// <summary>
    /// The share of the needed length that there is room for, 0 for negative room. It exceeds 1
    /// where space is left over, so callers cap it. Where nothing is needed it is 1, which avoids
    /// dividing by zero.
    /// </summary>
    private static float Fit(float room, float needed) => needed > 0 ? Math.Max(0, room) / needed : 1;

    private void FillTiled(WidgetGeometry into, AtlasSprite sprite)
    {
        var (box, uv, color) = (LocalBox, OuterUv(sprite), Color.ToBytes());
        var (width, height) = (sprite.Width * borderScale, sprite.Height * borderScale);
        // A tile of no width would never bring the loops below to their end, and tiny ones would
        // add a flood of quads.
        if (width < 1 || height < 1)
            return;
        for (var y = box.Bottom; y < box.Top; y += height)
            for (var x = box.Left; x < box.Right; x += width)
            {
                // In a box 80 wide, tiles of 32 start at 0, 32 and 64, and the last has a share of
                // 0.5. Its uv is cut by the same share, so it isn't squeezed.
                var (shareX, shareY) = (Math.Min(1, (box.Right - x) / width), Math.Min(1, (box.Top - y) / height));
                into.Add(sprite.Page, new Box2(x, y, x + width * shareX, y + height * shareY),
                    new Vector4(uv.X, uv.Y, uv.X + (uv.Z - uv.X) * shareX, uv.Y + (uv.W - uv.Y) * shareY), color);
            }
    }

    private void FillPart(WidgetGeometry into, AtlasSprite sprite)
    {
        if (fillAmount <= 0)
            return;
        // An amount of 0.25 covers 0 to 0.25, or inverted 0.75 to 1: it then grows from the right,
        // from the top or, if radial, counterclockwise.
        var (from, to) = isFillInverted ? (1 - fillAmount, 1f) : (0f, fillAmount);
        if (fillDirection == FillDirection.Radial)
        {
            FillRadial(into, sprite, from, to);
            return;
        }
        var low = fillDirection == FillDirection.Horizontal ? new Vector2(from, 0) : new Vector2(0, from);
        var high = fillDirection == FillDirection.Horizontal ? new Vector2(to, 1) : new Vector2(1, to);
        // Place and uv come from the same shares, so a growing amount uncovers the picture and
        // doesn't stretch it.
        var (a, b) = (Point(sprite, low), Point(sprite, high));
        into.Add(sprite.Page, new Box2(a.Place.X, a.Place.Y, b.Place.X, b.Place.Y), new Vector4(a.Uv, b.Uv.X, b.Uv.Y), Color.ToBytes());
    }

    /// <summary>Eight triangles around the middle, of which the first and last may be cut.</summary>
    private void FillRadial(WidgetGeometry into, AtlasSprite sprite, float from, float to)
    {
        // Clockwise from the top, as shares of the box. The first point stands again at the end so
        // that the last eighth has an end point.
        ReadOnlySpan<Vector2> rim = [new(0.5f, 1), new(1, 1), new(1, 0.5f), new(1, 0), new(0.5f, 0), new(0, 0), new(0, 0.5f), new(0, 1),
            new(0.5f, 1)];
        for (var i = 0; i < 8; i++)
        {
            // Turns the whole range into shares of this eighth. Up to 0.3 makes 2.4 eighths: 0 and
            // 1 are whole, 2 ends at 0.4, and the rest are skipped.
            var (start, end) = (Math.Max(from * 8 - i, 0), Math.Min(to * 8 - i, 1));
            if (end <= start)
                continue;
            var corners = into.Add(sprite.Page);
            var (middle, a, b) = (Point(sprite, new(0.5f)), Point(sprite, OnRim(rim, i, start)), Point(sprite, OnRim(rim, i, end)));
            corners[0] = WidgetGeometry.Corner(middle.Place.X, middle.Place.Y, middle.Uv.X, middle.Uv.Y, Color.ToBytes());
            corners[1] = WidgetGeometry.Corner(a.Place.X, a.Place.Y, a.Uv.X, a.Uv.Y, Color.ToBytes());
            // Two corners in one place turn the quad into a triangle.
            corners[2] = corners[3] = WidgetGeometry.Corner(b.Place.X, b.Place.Y, b.Uv.X, b.Uv.Y, Color.ToBytes());
        }

        // Even eighths run from an edge's middle to a corner, odd ones from a corner to a middle,
        // so the tangent is measured from opposite ends. Half an even eighth lies 0.414 along its
        // way, half an odd one 0.586.
        static Vector2 OnRim(ReadOnlySpan<Vector2> rim, int eighth, float share)
        {
            // Equal angles aren't equal ways along a straight edge.
            var way = eighth % 2 == 0 ? MathF.Tan(share * MathF.PI / 4) : 1 - MathF.Tan((1 - share) * MathF.PI / 4);
            return Vector2.Lerp(rim[eighth], rim[eighth + 1], way);
        }
    }

    /// <summary>
    /// Share (0, 0) is the lower left corner of the box and (1, 1) the upper right. Flips come in
    /// through the uv only, so a flipped radial sprite still fills clockwise.
    /// </summary>
    private (Vector2 Place, Vector2 Uv) Point(AtlasSprite sprite, Vector2 share)
    {
        var (box, uv) = (LocalBox, OuterUv(sprite));
        return (new(box.Left + box.Width * share.X, box.Bottom + box.Height * share.Y),
            new(uv.X + (uv.Z - uv.X) * share.X, uv.Y + (uv.W - uv.Y) * share.Y));
    }
}
