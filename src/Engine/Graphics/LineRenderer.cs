/*
 * Turns a row of points into a strip of quads, either from a list that is set or from the object's
 * `Trail`. Both renderers rebuild the strip at each `Draw`: they start a `Band` on their own
 * geometry, add the points in order with width, colour and share of the way, and let the band
 * upload and draw it. Fewer than two points draw nothing.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>A band through points that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    private readonly FlatGeometry geometry = new();

    public List<Vector3> Points { get; set; } = [];

    /// <summary>True when the points are those of the world rather than of the object's frame.</summary>
    public bool InWorld { get; set; } = true;

    public bool IsClosed { get; set; }
    public float StartWidth { get; set; } = 0.1f;
    public float EndWidth { get; set; } = 0.1f;
    public Color StartColor { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White;
    public Texture? Texture { get; set; }

    protected override Material UsualMaterial => Material.Line;

    protected internal override void OnDestroy() => DestroyNow(geometry);

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        var count = Points.Count;
        if (count < 2)
            return;
        var band = new Band(geometry, view);
        for (var i = 0; i < count + (IsClosed ? 1 : 0); i++)
        {
            // A closed line returns to its first point through `i % count`, which makes one more
            // segment. Four points give steps of 1/4 when closed and 1/3 when open, so the share
            // ends at 1 either way.
            var share = (float)i / (IsClosed ? count : count - 1);
            var point = Points[i % count];
            band.Add(InWorld ? point : Transform.ToWorld(point), StartWidth + (EndWidth - StartWidth) * share,
                Color.Lerp(StartColor, EndColor, share).ToBytes(), share);
        }
        band.Draw(device, new DrawCall { Material = CurrentMaterial, Overrides = Overrides, Texture = Texture ?? Texture.White });
    }
}

/// <summary>Draws the trail of its object. `Trail` adds one by itself.</summary>
public sealed class TrailRenderer : Renderer
{
    private readonly FlatGeometry geometry = new();
    private Trail? trail;

    public Texture? Texture { get; set; }

    protected override Material UsualMaterial => Material.Line;

    protected internal override void OnCreate() => trail = GetComponent<Trail>();

    protected internal override void OnDestroy() => DestroyNow(geometry);

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        if (trail == null || trail.Points.Count < 2)
            return;
        var band = new Band(geometry, view);
        var points = trail.Points;
        for (var i = 0; i < points.Count; i++)
        {
            // Runs from 0 for a new point to 1 at the end of its life: with a `Life` of 2, a point
            // laid 0.5 ago gets 0.25. The lower bound prevents division by zero. The same number
            // places the point along the texture.
            var age = Math.Clamp((Time.Now - points[i].Time) / Math.Max(trail.Life, 1e-4f), 0, 1);
            band.Add(points[i].Position, trail.Width.At(age), Color.Lerp(trail.StartColor, trail.EndColor, age).ToBytes(), age);
        }
        band.Draw(device, new DrawCall { Material = CurrentMaterial, Overrides = Overrides, Texture = Texture ?? Texture.White });
    }
}

/// <summary>Quads along a way. Each joint's corners are shared, so that the band doesn't tear in bends.</summary>
internal ref struct Band
{
    private readonly FlatGeometry geometry;
    private readonly ViewPoint view;
    /// <summary>
    /// The point before, kept because a quad needs both of its ends; the first `Add` only fills
    /// these.
    /// </summary>
    private Vector3 last, lastSide;
    private float lastWidth, lastShare;
    private uint lastColor;
    private int count;

    public Band(FlatGeometry geometry, in ViewPoint view)
    {
        this.geometry = geometry;
        this.view = view;
        // Discards the strip of the last draw, so a geometry can serve only one band at a time.
        geometry.VertexCount = 0;
    }

    public void Add(Vector3 point, float width, uint color, float share)
    {
        if (count > 0)
        {
            var side = Vector3.Cross(point - last, view.Forward);
            // A repeated point, or a way straight along the view, leaves almost no cross product,
            // and normalizing zero would give NaN. The previous side stands in; for the first quad
            // that is zero, which gives it no width.
            side = side.LengthSquared() > 1e-12f ? Vector3.Normalize(side) : lastSide;
            var corners = geometry.AddQuad();
            if (count > 1)
            {
                // The new quad is already counted, so the one before starts eight corners back.
                // Its far corners 1 and 2 become the near corners 0 and 3 here. `AddQuad` must
                // come first, since it may replace the array.
                var before = geometry.Vertices.AsSpan(geometry.VertexCount - 8, 4);
                corners[0] = before[1];
                corners[3] = before[2];
            }
            else
            {
                corners[0] = new QuadVertex { Position = last - side * (lastWidth / 2), Uv = new(lastShare, 1), Color = lastColor };
                corners[3] = new QuadVertex { Position = last + side * (lastWidth / 2), Uv = new(lastShare, 0), Color = lastColor };
            }
            corners[1] = new QuadVertex { Position = point - side * (width / 2), Uv = new(share, 1), Color = color };
            corners[2] = new QuadVertex { Position = point + side * (width / 2), Uv = new(share, 0), Color = color };
            lastSide = side;
        }
        last = point;
        lastWidth = width;
        lastColor = color;
        lastShare = share;
        count++;
    }

    public readonly void Draw(IGraphicsDevice device, DrawCall call)
    {
        geometry.Upload(device);
        // The points were added in world space, so no further transform applies.
        call.World = Matrix4x4.Identity;
        call.Tint = Color.White;
        geometry.DrawQuads(device, ref call, 0, geometry.QuadCount);
    }
}
