namespace Zorv.Core;

public enum ShapeType
{
    None = 0,
    Circle = 3,
    Donut = 4,
    Fan = 5,
    LineSegment = 6,
    OBB = 7,
}

/// <summary>
/// Whatever occupies room on the logic plane. Shapes are mutable and compare with tolerance but hash exactly:
/// never use them as keys.
/// </summary>
public abstract class Shape
{
    protected Shape()
    {
    }

    public abstract ShapeType ShapeType { get; }

    public abstract Vec2 Center { get; set; }

    public abstract (float, float) Size { get; }

    public virtual Vec2 Forward
    {
        get => new(0, 1);
        set { }
    }

    public virtual Vec2 Right
    {
        get => MathHelper.PerpRight(Forward);
        set { }
    }

    public abstract bool Contains(Vec2 pos);

    /// <summary>False for pairs that have no test: a donut against a donut, a fan against a segment.</summary>
    public abstract bool Collide(Shape? shape);

    protected static int Fold(params ReadOnlySpan<int> hashes)
    {
        var hash = hashes[0];
        foreach (var next in hashes[1..])
            hash = unchecked(hash * 397) ^ next;
        return hash;
    }
}
