using System.Numerics;

namespace Zorv.Engine;

/// <summary>An upright rectangle.</summary>
public readonly record struct Box2(float Left, float Bottom, float Right, float Top)
{
    public float Width => Right - Left;
    public float Height => Top - Bottom;
    public Vector2 Center => new((Left + Right) / 2, (Bottom + Top) / 2);
    public bool IsEmpty => Right < Left || Top < Bottom;

    public static Box2 Nothing => new(float.MaxValue, float.MaxValue, float.MinValue, float.MinValue);

    public static Box2 Around(Vector2 center, Vector2 size) =>
        new(center.X - size.X / 2, center.Y - size.Y / 2, center.X + size.X / 2, center.Y + size.Y / 2);

    public bool Contains(Vector2 point) => point.X >= Left && point.X <= Right && point.Y >= Bottom && point.Y <= Top;

    public bool Contains(Box2 other) => other.Left >= Left && other.Right <= Right && other.Bottom >= Bottom && other.Top <= Top;

    public Box2 With(Vector2 point) =>
        new(Math.Min(Left, point.X), Math.Min(Bottom, point.Y), Math.Max(Right, point.X), Math.Max(Top, point.Y));

    public Box2 With(Box2 other) =>
        new(Math.Min(Left, other.Left), Math.Min(Bottom, other.Bottom), Math.Max(Right, other.Right), Math.Max(Top, other.Top));

    public Box2 Moved(Vector2 way) => new(Left + way.X, Bottom + way.Y, Right + way.X, Top + way.Y);
}

/// <summary>Distances inwards from the edges of the rectangle above. A side without one stays free.</summary>
public readonly record struct Edges(float? Left, float? Bottom, float? Right, float? Top)
{
    public static Edges Fill => new(0, 0, 0, 0);

    public bool IsSet => Left != null || Bottom != null || Right != null || Top != null;
}

/// <summary>A rectangle of the interface. Sizes are interface units, y points upwards, and a child's origin is its parent's.</summary>
public abstract class LayoutRect : Behaviour
{
    [Authored] private Edges edges;

    /// <summary>Where set, place and size follow the rectangle above.</summary>
    public Edges Edges
    {
        get => edges;
        set
        {
            edges = value;
            UpdateAnchors();
        }
    }

    /// <summary>Given a place by its template, so that a row or column leaves it alone.</summary>
    public bool IsPlaced { get; set; }

    /// <summary>Moved by so much from where it belongs. Clips move this, because the place itself differs from window to window.</summary>
    public Vector2 Shift
    {
        get => shift;
        set
        {
            if (shift == value)
                return;
            Transform.LocalPosition += new Vector3(value - shift, 0);
            shift = value;
        }
    }

    [Authored] private Vector2 shift;

    /// <summary>In its own frame.</summary>
    public abstract Box2 LocalBox { get; }

    /// <summary>Has no size of its own: what is below measures against what is above.</summary>
    private protected virtual bool IsOpen => false;

    /// <summary>Takes a rectangle of its parent's frame; a side that isn't bound keeps the size.</summary>
    private protected abstract void Place(Box2 box);

    private protected abstract Vector2 Size { get; }

    public void UpdateAnchors()
    {
        if (!edges.IsSet || SceneObject is null)
            return;
        var space = SpaceAbove();
        Transform.LocalPosition -= new Vector3(shift, 0);
        var (left, right) = Span(space.Left, space.Right, edges.Left, edges.Right, Size.X, Transform.LocalPosition.X);
        var (bottom, top) = Span(space.Bottom, space.Top, edges.Bottom, edges.Top, Size.Y, Transform.LocalPosition.Y);
        Place(new Box2(left, bottom, right, top));
        Transform.LocalPosition += new Vector3(shift, 0);
    }

    /// <summary>The rectangle that the edges count from, in the parent's frame.</summary>
    public Box2 SpaceAbove()
    {
        var way = Vector2.Zero;
        for (var at = Transform.Parent; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<LayoutRect>() is { IsOpen: false } above)
                return above.LocalBox.Moved(-way);
            way += new Vector2(at.LocalPosition.X, at.LocalPosition.Y);
        }
        return Box2.Around(-way, InterfaceRoot.StandardSize);
    }

    /// <summary>To be called after a change of size: what is anchored below follows.</summary>
    protected void Resized()
    {
        if (SceneObject is not null)
            Tell(Transform);
    }

    private static void Tell(Transform node)
    {
        node.SceneObject.GetComponent<Flow>()?.Arrange();
        node.SceneObject.GetComponent<Slider>()?.Show();
        for (var i = 0; i < node.ChildCount; i++)
        {
            var child = node.GetChild(i);
            var rect = child.SceneObject.GetComponent<LayoutRect>();
            if (rect is null || rect.IsOpen)
                Tell(child);
            else
                rect.UpdateAnchors();
        }
    }

    protected internal override void OnEnable() => UpdateAnchors();

    private static (float From, float To) Span(float from, float to, float? near, float? far, float size, float center)
    {
        if (near is float a)
            return far is float b ? (from + a, Math.Max(from + a, to - b)) : (from + a, from + a + size);
        return far is float c ? (to - c - size, to - c) : (center - size / 2, center + size / 2);
    }
}
