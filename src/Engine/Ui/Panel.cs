using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

public enum Clipping
{
    None,
    Hard,
    Soft,
}

/// <summary>
/// Draws the widgets below it, and may show only a part of them. Neighbours with the same texture and material share a draw call.
/// </summary>
public sealed class Panel : LayoutRect
{
    [Authored] private int depth, firstQueue;
    [Authored] private float alpha = 1;
    [Authored] private Clipping clipping;
    [Authored] private Vector2 clipOffset;
    [Authored] private Vector2 clipSize = new(300), clipSoftness = new(4);
    [Authored] private float incline;

    private readonly List<Widget> widgets = [];
    private readonly List<QuadBatch> batches = [];

    /// <summary>A bit for each widget, in drawing order: something about it may have changed.</summary>
    private ulong[] stirred = [];
    private readonly DrawCallCover cover = new();
    private int used, textVersion;
    private bool isRegrouped = true, isClipMoved, isOrderKept, isJoined;
    private Panel? above;

    internal bool IsAlphaStale = true;

    /// <summary>One of its widgets tells when it is drawn.</summary>
    internal bool IsHeard;
    internal int Order;
    private float seenAlpha = 1;

    /// <summary>Of all panels; higher ones cover lower ones.</summary>
    public int Depth
    {
        get => depth;
        set
        {
            if (depth == value)
                return;
            depth = value;
            Interface.Reorder();
        }
    }

    /// <summary>
    /// Its draw calls are numbered from here at the earliest, and those of the panels above go on from there: room for models below them.
    /// </summary>
    public int FirstQueue
    {
        get => firstQueue;
        set
        {
            if (firstQueue == value)
                return;
            firstQueue = value;
            Interface.Renumber();
        }
    }

    /// <summary>The number that its first draw call has, or would have.</summary>
    public int StartingQueue { get; internal set; }

    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value)
                return;
            alpha = value;
            Interface.MarkAlpha(Transform);
        }
    }

    public Clipping Clipping
    {
        get => clipping;
        set
        {
            clipping = value;
            ClipChanged(isResized: true);
        }
    }

    public Vector2 ClipSize
    {
        get => clipSize;
        set
        {
            if (clipSize == value)
                return;
            clipSize = value;
            ClipChanged(isResized: true);
        }
    }

    /// <summary>How far the region was moved against the content; scrolling moves the object the other way.</summary>
    public Vector2 ClipOffset
    {
        get => clipOffset;
        set
        {
            if (clipOffset == value)
                return;
            clipOffset = value;
            ClipChanged(isResized: false);
        }
    }

    /// <summary>How far the content fades at each edge.</summary>
    public Vector2 ClipSoftness
    {
        get => clipSoftness;
        set => clipSoftness = value;
    }

    /// <summary>Degrees by which the left and right edges lean to the right.</summary>
    public float Incline
    {
        get => incline;
        set => incline = value;
    }

    public bool IsClipped => clipping != Clipping.None;

    public float Width => LocalBox.Width;

    public float Height => LocalBox.Height;

    /// <summary>The part that is shown, in its own frame.</summary>
    public Box2 FinalRegion =>
        IsClipped ? Box2.Around(clipOffset, clipSize)
        : SpaceAbove().Moved(-new Vector2(Transform.LocalPosition.X, Transform.LocalPosition.Y));

    public override Box2 LocalBox => FinalRegion;

    public Matrix4x4 WorldToLocal => Transform.WorldToLocal;

    /// <summary>Once a frame, when the region was moved or resized.</summary>
    public Action<Panel>? ClipMoved { get; set; }

    /// <summary>Its edges gave the region another size, by so much. The region's middle stays where it is in the panel's frame.</summary>
    internal event Action<Vector2>? Stretched;

    /// <summary>After widgets were grouped into draw calls anew.</summary>
    public event Action? GeometryUpdated;

    /// <summary>In drawing order.</summary>
    public IReadOnlyList<Widget> Widgets => widgets;

    public IEnumerable<QuadBatch> DrawCalls => batches.Take(used);

    internal int DrawCallCount => used;

    internal QuadBatch Batch(int index) => batches[index];

    internal Panel? Above => above;

    private protected override bool IsOpen => !IsClipped;

    private protected override Vector2 Size => clipSize;

    private protected override void Place(Box2 box)
    {
        if (!IsClipped)
            return;
        var place = box.Center - clipOffset;
        Transform.LocalPosition = new Vector3(place, Transform.LocalPosition.Z);
        var before = clipSize;
        ClipSize = new Vector2(box.Width, box.Height);
        if (clipSize != before)
            Stretched?.Invoke(clipSize - before);
    }

    private void ClipChanged(bool isResized)
    {
        isClipMoved = true;
        if (isResized)
            Resized();
    }

    /// <summary>How far a box must be moved to lie inside the region, or to cover it when it is larger.</summary>
    public Vector2 ConstrainOffset(Box2 box)
    {
        var region = FinalRegion;
        var soft = clipping == Clipping.Soft ? clipSoftness : default;
        return new Vector2(Way(box.Left, box.Right, region.Left + soft.X, region.Right - soft.X),
            Way(box.Bottom, box.Top, region.Bottom + soft.Y, region.Top - soft.Y));

        static float Way(float from, float to, float start, float end)
        {
            var (near, far) = (start - from, end - to);
            // A hair's breadth is rounding, not a gap.
            if (to - from > end - start + 0.01f)
                return near < 0 ? near : far > 0 ? far : 0;
            return near > 0 ? near : far < 0 ? far : 0;
        }
    }

    /// <summary>Whether any of it lies inside this region and those above.</summary>
    public bool IsVisible(Widget widget)
    {
        for (var panel = this; panel != null; panel = panel.above)
        {
            if (!panel.IsClipped)
                continue;
            var (box, region) = (Widget.BoxOf(widget.Transform, panel.Transform), panel.FinalRegion);
            if (box.Right <= region.Left || box.Left >= region.Right || box.Top <= region.Bottom || box.Bottom >= region.Top)
                return false;
        }
        return true;
    }

    /// <summary>Whether a point of the interface's frame lies inside this region and those above.</summary>
    public bool Shows(Vector3 point)
    {
        for (var panel = this; panel != null; panel = panel.above)
        {
            if (!panel.IsClipped)
                continue;
            var (at, region) = (panel.Transform.ToLocal(point), panel.FinalRegion);
            if (!region.Contains(new Vector2(at.X - MathF.Tan(panel.incline * MathF.PI / 180) * (at.Y - region.Center.Y), at.Y)))
                return false;
        }
        return true;
    }

    internal void Regroup() => isRegrouped = true;

    /// <summary>Something else is drawn between its widgets, so each stays in the call that its place gives it.</summary>
    internal void KeepOrder()
    {
        isRegrouped |= isJoined;
        isOrderKept = true;
    }

    /// <summary>Redraws at once what has changed.</summary>
    public void Refresh()
    {
        if (isClipMoved)
        {
            isClipMoved = false;
            ClipMoved?.Invoke(this);
        }
        if (isRegrouped)
            Collect();
        var isNew = isRegrouped;
        isRegrouped = false;
        if (textVersion != Interface.TextVersion)
            StirAll();
        for (var i = NextStirred(0); i >= 0; i = NextStirred(i + 1))
        {
            stirred[i >> 6] &= ~(1ul << i);
            var widget = widgets[i];
            if (widget.IsQuiet)
                continue;
            var isRepainted = widget.Refill() | (widget.IsAlphaStale && Fade(widget, ref isNew));
            var isChanged = Follow(widget) | isRepainted;
            if (isChanged && !isNew && (isJoined && !widget.PlacedBox.Contains(DrawCallCover.BoxOf(widget))
                || !Rewrite(widget, isRepainted)))
                isNew = true;
        }
        if (isNew)
            Build();
        UpdateCalls();
        if (isNew)
            GeometryUpdated?.Invoke();
    }

    internal void Stir(int order) => stirred[order >> 6] |= 1ul << order;

    private void StirAll()
    {
        textVersion = Interface.TextVersion;
        for (var i = 0; i < widgets.Count; i++)
            Stir(i);
    }

    /// <summary>Most widgets rest in most pictures. -1 when none is left.</summary>
    private int NextStirred(int from)
    {
        var word = from >> 6;
        if (word >= stirred.Length)
            return -1;
        for (var rest = stirred[word] & ulong.MaxValue << from; ; rest = stirred[word])
        {
            if (rest != 0)
                return (word << 6) + BitOperations.TrailingZeroCount(rest);
            if (++word == stirred.Length)
                return -1;
        }
    }

    private void Collect()
    {
        foreach (var widget in widgets)
            if (ReferenceEquals(widget.Drawer, this))
                widget.Drawer = null;
        widgets.Clear();
        Gather(Transform);
        Sort();
        if (stirred.Length != (widgets.Count + 63) >> 6)
            stirred = new ulong[(widgets.Count + 63) >> 6];
        Array.Clear(stirred);
        StirAll();
        for (var i = 0; i < widgets.Count; i++)
        {
            widgets[i].Order = i;
            widgets[i].Drawer = this;
            isOrderKept |= widgets[i].HasOwnDrawCall;
            IsHeard |= widgets[i].Drawing != null;
        }
    }

    /// <summary>Those of one depth keep the tree's order.</summary>
    private void Sort()
    {
        var isSorted = true;
        for (var i = 0; i < widgets.Count; i++)
        {
            widgets[i].Order = i;
            isSorted &= i == 0 || widgets[i - 1].Depth <= widgets[i].Depth;
        }
        if (!isSorted)
            widgets.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
    }

    private void Gather(Transform node)
    {
        var components = node.SceneObject.Parts;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Panel { Enabled: true } other && !ReferenceEquals(other, this))
                return;
            if (components[i] is Widget { ActiveAndEnabled: true } widget)
                widgets.Add(widget);
        }
        for (var i = 0; i < node.ChildCount; i++)
            if (node.GetChild(i) is { SceneObject.ActiveInHierarchy: true } child)
                Gather(child);
    }

    /// <summary>Its place is found from the steps between, not from the world: scrolling then changes no vertex.</summary>
    private bool Follow(Widget widget)
    {
        var node = widget.Transform;
        if (node.Version == widget.SeenPlace)
            return false;
        // The matrix must be read so that the next change counts.
        _ = ref node.WorldNow;
        widget.SeenPlace = node.Version;
        var place = Between(node, Transform);
        if (place == widget.ToPanel)
            return false;
        widget.ToPanel = place;
        return true;
    }

    private static Matrix4x4 Between(Transform node, Transform above)
    {
        if (ReferenceEquals(node, above))
            return Matrix4x4.Identity;
        var place = node.Local;
        for (var at = node.Parent; at is not null && !ReferenceEquals(at, above); at = at.Parent)
            at.PlaceBelow(ref place);
        return place;
    }

    private bool Fade(Widget widget, ref bool isNew)
    {
        widget.IsAlphaStale = false;
        var alpha = 1f;
        for (var at = widget.Transform; at is not null; at = ReferenceEquals(at, Transform) ? null : at.Parent)
            alpha *= AlphaOf(at.SceneObject.Parts);
        if (alpha == widget.SeenAlpha)
            return false;
        isNew |= widget.SeenAlpha <= 0 != alpha <= 0;
        widget.SeenAlpha = alpha;
        return true;
    }

    private static float AlphaOf(List<Component> parts)
    {
        foreach (var part in parts)
            if (part is Widget widget)
                return widget.Alpha;
        return 1;
    }

    /// <summary>False when it no longer fits where it stands.</summary>
    private static bool Rewrite(Widget widget, bool isRepainted)
    {
        var geometry = widget.Geometry;
        if (geometry.RunCount != widget.Places.Count)
            return geometry.RunCount == 0 && widget.HasOwnDrawCall || widget.SeenAlpha <= 0 && widget.Places.Count == 0;
        for (var i = 0; i < geometry.RunCount; i++)
        {
            var (batch, first) = widget.Places[i];
            // What follows it in the batch says how much room there is, so the count must be the same.
            if (!ReferenceEquals(batch.Texture, geometry.Run(i).Texture) || widget.PlacedQuads[i] != geometry.Run(i).Quads || first < 0)
                return false;
        }
        var from = 0;
        for (var i = 0; i < geometry.RunCount; i++)
        {
            var (batch, first) = widget.Places[i];
            if (isRepainted)
                Write(widget, from, geometry.Run(i).Quads, batch, first);
            else
                Move(widget, from, geometry.Run(i).Quads, batch, first);
            from += geometry.Run(i).Quads;
        }
        return true;
    }

    private void Build()
    {
        var before = used;
        used = 0;
        isJoined = false;
        cover.Clear();
        // Calls before this one stay closed.
        var open = 0;
        foreach (var widget in widgets)
        {
            widget.Places.Clear();
            widget.PlacedQuads.Clear();
            if (widget.SeenAlpha <= 0)
                continue;
            var (geometry, material) = (widget.Geometry, widget.CurrentMaterial);
            if (widget.HasOwnDrawCall)
                open = used;
            if (geometry.RunCount == 0 && widget.HasOwnDrawCall)
                widget.Places.Add((Next(Texture.White, material), 0));
            if (geometry.RunCount > 0 && !isOrderKept)
                widget.PlacedBox = DrawCallCover.WithRoom(DrawCallCover.BoxOf(widget));
            var from = 0;
            for (var i = 0; i < geometry.RunCount; i++)
            {
                var (texture, quads) = geometry.Run(i);
                var call = FindCall(texture, material, quads, open, geometry.RunCount == 1, widget.PlacedBox);
                var batch = call < 0 ? Next(texture, material) : batches[call];
                if (!isOrderKept)
                    cover.Add(call < 0 ? used - 1 : call, widget.PlacedBox);
                var first = batch.QuadCount;
                batch.QuadCount += quads;
                if (batch.Vertices.Length < batch.QuadCount * 4)
                    Array.Resize(ref batch.Vertices, Math.Max(batch.QuadCount * 4, batch.Vertices.Length * 2));
                widget.Places.Add((batch, first));
                widget.PlacedQuads.Add(quads);
                Write(widget, from, quads, batch, first);
                from += quads;
            }
            if (widget.HasOwnDrawCall)
                open = used;
        }
        for (var i = used; i < before; i++)
        {
            batches[i].QuadCount = 0;
            InterfaceRenderer.Remove(batches[i]);
        }
        Interface.Renumber();
    }

    /// <summary>The last one, or an earlier one that looks the same; -1 for a new one.</summary>
    private int FindCall(Texture texture, Material material, int quads, int open, bool mayJoin, Box2 box)
    {
        var last = used - 1;
        if (last < open)
            return -1;
        if (DrawCallCover.Takes(batches[last], texture, material, quads))
            return last;
        if (isOrderKept || !mayJoin)
            return -1;
        var call = cover.Find(batches, used, open, texture, material, quads, box);
        isJoined |= call >= 0;
        return call;
    }

    private QuadBatch Next(Texture texture, Material material)
    {
        if (used == batches.Count)
            batches.Add(new QuadBatch());
        var batch = batches[used++];
        batch.Texture = texture;
        batch.Material = material;
        batch.QuadCount = 0;
        batch.Version++;
        return batch;
    }

    /// <summary>Most changes are nothing else: the bars over a fight's heads, in every picture.</summary>
    private static void Move(Widget widget, int from, int quads, QuadBatch batch, int first)
    {
        var source = widget.Geometry.Vertices.AsSpan(from * 4, quads * 4);
        var target = batch.Vertices.AsSpan(first * 4, source.Length);
        batch.Version++;
        ref readonly var place = ref widget.ToPanel;
        if (place.M12 != 0 || place.M21 != 0 || place.M13 != 0 || place.M23 != 0)
        {
            for (var i = 0; i < source.Length; i++)
                target[i].Position = Vector3.Transform(source[i].Position, place);
            return;
        }
        // A corner is two vectors of four: the first holds its place, and a number of its picture that stays.
        var (scale, way) = (new Vector4(place.M11, place.M22, place.M33, 1), new Vector4(place.Translation, 0));
        var corners = MemoryMarshal.Cast<QuadVertex, Vector4>(source);
        var written = MemoryMarshal.Cast<QuadVertex, Vector4>(target)[..corners.Length];
        for (var i = 0; i < corners.Length; i += 2)
            written[i] = corners[i] * scale + way;
    }

    private static void Write(Widget widget, int from, int quads, QuadBatch batch, int first)
    {
        var source = widget.Geometry.Vertices.AsSpan(from * 4, quads * 4);
        var target = batch.Vertices.AsSpan(first * 4);
        ref readonly var place = ref widget.ToPanel;
        var share = (uint)(Math.Clamp(widget.SeenAlpha, 0, 1) * 256 + 0.5f);
        for (var i = 0; i < source.Length; i++)
        {
            ref readonly var vertex = ref source[i];
            ref var written = ref target[i];
            written = vertex;
            written.Position = Vector3.Transform(vertex.Position, place);
            if (share < 256)
                written.Color = vertex.Color & 0xFFFFFF | ((vertex.Color >> 24) * share >> 8) << 24;
        }
        batch.Version++;
    }

    private void UpdateCalls()
    {
        if (IsAlphaStale)
        {
            IsAlphaStale = false;
            seenAlpha = alpha;
            for (var at = Transform.Parent; at is not null; at = at.Parent)
                foreach (var component in at.SceneObject.Components)
                    seenAlpha *= component is Widget widget ? widget.Alpha : component is Panel panel ? panel.alpha : 1;
        }
        if (used > 0)
            PlaceCalls();
        if (!IsHeard)
            return;
        for (var i = 0; i < widgets.Count; i++)
            if (widgets[i] is { Drawing: Action<Material> listeners, Places: [var (call, _), ..] })
                listeners(call.Material);
    }

    private void PlaceCalls()
    {
        Span<ClipRegion> clips = stackalloc ClipRegion[QuadBatch.MostClips];
        var count = FindClips(Transform, clips);
        ref readonly var world = ref Transform.WorldNow;
        var (tint, layer) = (Color.White.WithAlpha(seenAlpha), SceneObject.Layer);
        for (var i = 0; i < used; i++)
        {
            var batch = batches[i];
            batch.World = world;
            batch.Tint = tint;
            batch.ClipCount = count;
            batch.Layer = layer;
            clips[..count].CopyTo(batch.Clips);
        }
    }

    /// <summary>What this panel and those above it leave to be seen of something drawn in a frame below. Gives their number.</summary>
    internal int FindClips(Transform drawn, Span<ClipRegion> clips)
    {
        var count = 0;
        for (var panel = this; panel != null && count < clips.Length; panel = panel.above)
            if (panel.IsClipped)
                clips[count++] = panel.RegionFor(drawn);
        return count;
    }

    private ClipRegion RegionFor(Transform drawn)
    {
        var place = Between(drawn, Transform);
        var (center, half) = (clipOffset, clipSize / 2);
        return new ClipRegion
        {
            ToRegion = new Matrix3x2(place.M11, place.M12, place.M21, place.M22, place.M41 - center.X, place.M42 - center.Y),
            Half = half,
            Softness = clipping == Clipping.Soft ? clipSoftness : default,
            Incline = MathF.Tan(incline * MathF.PI / 180) * clipSize.Y,
        };
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        above = Transform.Parent?.SceneObject.GetComponentInParent<Panel>();
        isRegrouped = true;
        IsAlphaStale = true;
        Interface.Add(this);
    }

    protected internal override void OnDisable()
    {
        Interface.Remove(this);
        for (var i = 0; i < used; i++)
            InterfaceRenderer.Remove(batches[i]);
        used = 0;
    }

    protected internal override void OnDestroy()
    {
        foreach (var batch in batches)
            DestroyNow(batch);
        batches.Clear();
    }

    internal override void ParentChanged()
    {
        if (!ActiveAndEnabled)
            return;
        above = Transform.Parent?.SceneObject.GetComponentInParent<Panel>();
        IsAlphaStale = true;
        UpdateAnchors();
        Interface.Reorder();
    }
}
