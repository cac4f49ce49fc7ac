/*
 * Holds two separate helpers. The first turns the colliders of its object into boxes, answers
 * whether other boxes, rays or points meet them, and passes touches on to callbacks. It takes the
 * boxes once in `OnCreate`, so later movement doesn't change its answers. The second draws a
 * circle as two half lines, anew whenever `Radius` is set; after a change to `height` or to the
 * lines, `RefreshLines` has to be called.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>All colliders of a thing as boxes, as they stood when it came, and what touches tell of it.</summary>
public sealed class ColliderCombination : Behaviour
{
    public Renderer? MainRenderer;

    public Collider[] CachedColliders { get; private set; } = [];
    public Box3[] CachedBounds { get; private set; } = [];
    /// <summary>
    /// Starts the wrong way round, so that the first box replaces both points. Without colliders
    /// they stay like that.
    /// </summary>
    public Vector3 CachedAABBMinPoint { get; private set; } = new(float.MaxValue);
    public Vector3 CachedAABBMaxPoint { get; private set; } = new(float.MinValue);

    public Action? OnClickCallback { get; set; }
    public Action<bool>? OnPressCallback { get; set; }
    public Action<Vector2>? OnDragCallback { get; set; }

    protected override void OnCreate()
    {
        CachedColliders = [.. SceneObject.Components.OfType<Collider>()];
        CachedBounds = Array.ConvertAll(CachedColliders, static collider => collider.Bounds);
        foreach (var box in CachedBounds)
            (CachedAABBMinPoint, CachedAABBMaxPoint) = (Vector3.Min(CachedAABBMinPoint, box.Min), Vector3.Max(CachedAABBMaxPoint, box.Max));
    }

    /// <summary>
    /// The boxes stay as they are, so the questions below still count colliders that are switched
    /// off.
    /// </summary>
    public void EnableColliders(bool enable)
    {
        foreach (var collider in CachedColliders)
            collider.Enabled = enable;
    }

    private bool Touches(Box3 other) => Array.Exists(CachedBounds, own => own.Touches(other));

    /// <summary>
    /// True as soon as one box of either touches one of the other; null touches nothing.
    /// </summary>
    public bool BoundsIntersectWith(ColliderCombination? other) => other != null && Array.Exists(other.CachedBounds, Touches);

    public bool BoundsIntersectWith(Collider[]? colliders) => colliders != null && Array.Exists(colliders, BoundsIntersectWith);

    /// <summary>
    /// The other collider is asked for its bounds now, while the own boxes are those from
    /// `OnCreate`.
    /// </summary>
    public bool BoundsIntersectWith(Collider? collider) => collider != null && Touches(collider.Bounds);

    public bool BoundsIntersectWith(Ray ray) => Array.Exists(CachedBounds, own => own.Hit(ray) != null);

    public bool BoundsContains(Vector3 position) => Array.Exists(CachedBounds, own => own.Contains(position));

    public void OnClick() => OnClickCallback?.Invoke();

    public void OnPress(bool isPressed) => OnPressCallback?.Invoke(isPressed);

    public void OnDrag(Vector2 delta) => OnDragCallback?.Invoke(delta);
}

/// <summary>A circle on the ground, drawn as two halves: the one behind may look different.</summary>
public sealed class CircleLineRenderer : Behaviour
{
    private const float minRadius = 0.0001f;

    private float radius = 1;

    public LineRenderer? frontLine, rearLine;

    /// <summary>The line's width; it lies half as high.</summary>
    public float height = 0.1f;

    public float Radius
    {
        get => radius;
        set
        {
            radius = Math.Max(minRadius, value);
            RefreshLines();
        }
    }

    public void RefreshLines()
    {
        // An even number of steps for a half, growing with the radius: 18 for a radius of 1, 8 at
        // the least and 540 from a radius of 30 on.
        var segments = 2 * (int)MathF.Round(Math.Clamp(radius * 18, 8, 540) / 2);
        RefreshLine(frontLine, segments);
        RefreshLine(rearLine, segments);
    }

    private void RefreshLine(LineRenderer? line, int segments)
    {
        if (line == null)
            return;
        line.Points.Clear();
        // One point more than steps, so that both ends of the half are included.
        for (var i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / segments);
            // The sine of pi isn't quite 0 in floats, so the last point is set to 0 and the halves
            // can meet. Both lines get the same points in their own space; where a half lies
            // depends on its object's transform.
            line.Points.Add(new Vector3(cos, 0, i == segments ? 0 : sin) * radius);
        }
        line.InWorld = false;
        line.IsClosed = false;
        line.StartWidth = height;
        line.EndWidth = height;
        line.Transform.LocalPosition = line.Transform.LocalPosition with { Y = height / 2 };
    }
}
