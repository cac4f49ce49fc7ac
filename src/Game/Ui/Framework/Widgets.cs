/*
 * Extends how widgets are drawn, in separate classes that share no state. UIGradientSprite colours
 * the vertices of its quads itself: OnFill hands tiled and filled types to the base, and otherwise
 * adds one quad or, through FillSliced, up to nine. UIWidgetInsertRenderQueue copies the queue of
 * its own draw call to the materials of registered renderers when that queue changes. UIGrayScale
 * gives one material of its own to a widget or a tree and clears it on disabling.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>A sprite with a colour of its own in each corner.</summary>
public sealed class UIGradientSprite : Sprite
{
    /// <summary>
    /// Compared with a squared distance, so colours less than about 0.00001 apart count as equal.
    /// </summary>
    private const float Same = 9.9999994e-11f;

    [Authored]
    private Color mGradientLeftTop = Color.White, mGradientRightTop = Color.White, mGradientRightBottom = Color.White,
        mGradientLeftBottom = Color.White;

    public Color LeftTop { get => mGradientLeftTop; set => Set(ref mGradientLeftTop, value); }
    public Color RightTop { get => mGradientRightTop; set => Set(ref mGradientRightTop, value); }
    public Color RightBottom { get => mGradientRightBottom; set => Set(ref mGradientRightBottom, value); }
    public Color LeftBottom { get => mGradientLeftBottom; set => Set(ref mGradientLeftBottom, value); }

    public UIGradientSprite() => ApplyGradient = true;

    private void Set(ref Color field, Color value)
    {
        // A value this near is dropped, not stored, so tiny steps are measured against the old
        // colour until together they pass the bound and mark the widget as changed.
        if ((field.ToVector() - value.ToVector()).LengthSquared() < Same)
            return;
        field = value;
        MarkChanged();
    }

    protected override void OnFill(WidgetGeometry into)
    {
        if (AtlasSprite is not AtlasSprite sprite)
            return;
        if (!ApplyGradient || Type is SpriteType.Tiled or SpriteType.Filled)
        {
            // The plain sprite's own two colours don't belong here.
            var isOn = ApplyGradient;
            // Turned off only around the base call and put back afterwards, because the next fill
            // reads it again to choose its path.
            ApplyGradient = false;
            base.OnFill(into);
            ApplyGradient = isOn;
            return;
        }
        // Taken before any quad is added, so that Lean gets the index at which this sprite's quads
        // begin.
        var first = into.QuadCount;
        if (Type == SpriteType.Sliced && Border != default)
            FillSliced(into, sprite);
        else
            Add(into, sprite, LocalBox, OuterUv(sprite), [Color * LeftBottom, Color * LeftTop, Color * RightTop, Color * RightBottom]);
        Lean(into, first);
    }

    private static void Add(WidgetGeometry into, AtlasSprite sprite, Box2 box, Vector4 uv, ReadOnlySpan<Color> colors)
    {
        into.Add(sprite.Page, box, uv, 0);
        // The span covers the quad just added: with QuadCount at 3 it starts at vertex 8. The
        // colours must come as left bottom, left top, right top, right bottom, as both callers
        // give them.
        var corners = into.Vertices.AsSpan(into.QuadCount * 4 - 4, 4);
        for (var i = 0; i < 4; i++)
            corners[i].Color = colors[i].ToBytes();
    }

    private void FillSliced(WidgetGeometry into, AtlasSprite sprite)
    {
        var (box, border, outer, inner) = (LocalBox, Border, OuterUv(sprite), InnerUv(sprite));
        // A flipped picture shows its left border on the right side, so the widths change places
        // with it.
        if ((Flip & Flip.Horizontally) != 0)
            (border.X, border.Z) = (border.Z, border.X);
        if ((Flip & Flip.Vertically) != 0)
            (border.Y, border.W) = (border.W, border.Y);
        float[] xs = [box.Left, box.Left + border.X, box.Right - border.Z, box.Right],
            ys = [box.Bottom, box.Bottom + border.Y, box.Top - border.W, box.Top];
        float[] us = [outer.X, inner.X, inner.Z, outer.Z], vs = [outer.Y, inner.Y, inner.W, outer.W];
        // How far each border reaches into the widget: a left border of 20 in a width of 100 gives
        // 0.2, which is how far the colour at that cut has moved from the left corner towards the
        // right one.
        var (fl, fb, fr, ft) = (Share(border.X, Width), Share(border.Y, Height), Share(border.Z, Width), Share(border.W, Height));
        var points = new Color[4, 4];
        points[0, 0] = Color * LeftBottom;
        points[0, 3] = Color * LeftTop;
        points[3, 0] = Color * RightBottom;
        points[3, 3] = Color * RightTop;
        foreach (var (x, low, high) in new[] { (0, LeftBottom, LeftTop), (3, RightBottom, RightTop) })
        {
            points[x, 1] = Color * Color.Lerp(low, high, fb);
            points[x, 2] = Color * Color.Lerp(high, low, ft);
        }
        foreach (var (y, left, right) in new[] { (0, LeftBottom, RightBottom), (3, LeftTop, RightTop) })
        {
            points[1, y] = Color * Color.Lerp(left, right, fl);
            points[2, y] = Color * Color.Lerp(right, left, fr);
        }
        // The inner points take the widget's colour twice, and the looks were drawn for that.
        for (var x = 1; x <= 2; x++)
        {
            // Reads rows 0 and 3, so the loop that fills them must be done first. With white
            // corners and a widget alpha of 0.5, the rim has 0.5 and the inner points 0.25.
            points[x, 1] = Color * Color.Lerp(points[x, 0], points[x, 3], fb);
            points[x, 2] = Color * Color.Lerp(points[x, 3], points[x, 0], ft);
        }
        for (var i = 0; i < 3; i++)
            for (var j = 0; j < 3; j++)
                if (HasCenter || i != 1 || j != 1)
                    Add(into, sprite, new Box2(xs[i], ys[j], xs[i + 1], ys[j + 1]), new Vector4(us[i], vs[j], us[i + 1], vs[j + 1]),
                        [points[i, j], points[i, j + 1], points[i + 1, j + 1], points[i + 1, j]]);

        // A size of 0 would divide by zero, and a border wider than the widget would overshoot the
        // far corner's colour.
        static float Share(float border, float size) => size <= 0 ? 0 : Math.Clamp(border / size, 0, 1);
    }
}

/// <summary>A sprite that is drawn leaning.</summary>
public sealed class UIInclinedSprite : Sprite;

/// <summary>Draws nothing, but lends its place in the drawing order to models and effects.</summary>
public sealed class UIWidgetInsertRenderQueue : Widget
{
    private readonly List<Renderer> syncRenderers = [];
    private int prevSyncedRQ;
    private bool forceRQSync;

    public UIWidgetInsertRenderQueue() => HasOwnDrawCall = true;

    /// <summary>
    /// Without applyRQImmediately a renderer gets its queue only when Follow next pushes, that is
    /// when the queue changes or after RefreshRenderQueueSync. Adding the same one twice lists it
    /// twice, and each removal takes out one.
    /// </summary>
    public void AddToSyncedRenderers(Renderer? renderer, bool applyRQImmediately)
    {
        if (renderer == null)
            return;
        syncRenderers.Add(renderer);
        if (applyRQImmediately && DrawCall is QuadBatch call)
            Push(renderer, call.Queue);
    }

    public void AddToSyncedRenderers(IEnumerable<Renderer>? renderers, bool applyRQImmediately)
    {
        foreach (var renderer in renderers ?? [])
            AddToSyncedRenderers(renderer, applyRQImmediately);
    }

    public void RemoveFromSyncedRenderers(Renderer renderer) => syncRenderers.Remove(renderer);

    /// <summary>For renderers whose materials were replaced.</summary>
    public void RefreshRenderQueueSync() => forceRQSync = true;

    protected override void OnEnable()
    {
        base.OnEnable();
        // Forgets the last queue, so that after enabling Follow pushes any queue other than 0
        // again, even if the number is the same as before.
        prevSyncedRQ = 0;
        Interface.Numbered += Follow;
    }

    protected override void OnDisable()
    {
        Interface.Numbered -= Follow;
        base.OnDisable();
    }

    protected override void LateUpdate() => Follow();

    private void Follow()
    {
        // Without a quad batch the forced flag stays set and waits for a later call.
        if (DrawCall is not QuadBatch call || !forceRQSync && call.Queue == prevSyncedRQ)
            return;
        foreach (var renderer in syncRenderers)
            Push(renderer, call.Queue);
        forceRQSync = false;
        prevSyncedRQ = call.Queue;
    }

    private static void Push(Renderer renderer, int queue)
    {
        if (renderer == null)
            return;
        // Others share the one that it came with: the figures of a battle would be drawn as late as those of a menu.
        renderer.OwnMaterial.Queue = queue;
    }
}

/// <summary>Takes the colours out of a widget, or of a whole tree.</summary>
public sealed class UIGrayScale : Behaviour
{
    /// <summary>
    /// One material serves all affected widgets, so SetFactor and SetIntensity change its values
    /// without assigning it again.
    /// </summary>
    public Material Mat = new("sprite");
    public bool IncludeChildren = true;
    public float grayScaleFactor = 1, intensity = 1;

    protected override void OnEnable() => Activate();

    protected override void OnDisable() => Inactivate();

    public void Activate()
    {
        Apply();
        SetMaterial(Mat);
    }

    /// <summary>
    /// Sets null, so a material that a widget had before Activate doesn't return.
    /// </summary>
    public void Inactivate() => SetMaterial(null);

    public void SetFactor(float factor)
    {
        grayScaleFactor = factor;
        Apply();
    }

    public void SetIntensity(float value)
    {
        intensity = value;
        Apply();
    }

    private void Apply()
    {
        Mat.Set("_GrayscaleAmount", grayScaleFactor);
        Mat.Set("_GrayscaleIntensity", intensity);
        Mat.Set("_Gray", grayScaleFactor * intensity);
    }

    private void SetMaterial(Material? material)
    {
        if (!IncludeChildren)
        {
            if (GetComponent<Widget>() is Widget own)
                own.Material = material;
            return;
        }
        // Inactive widgets are included, so they have the material when they are shown later.
        // Widgets added afterwards go without it until the next Activate, and IncludeChildren must
        // keep its value between Activate and Inactivate, or children keep the material.
        foreach (var widget in GetComponentsInChildren<Widget>(includeInactive: true))
            widget.Material = material;
    }
}
