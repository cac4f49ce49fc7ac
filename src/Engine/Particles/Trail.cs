using System.Numerics;

namespace Zorv.Engine;

/// <summary>Remembers where its object went. A renderer draws the points as a band, newest first.</summary>
public sealed class Trail : Behaviour
{
    private readonly List<TrailPoint> points = [];

    /// <summary>Seconds that a point lasts.</summary>
    public float Life { get; set; } = 0.5f;

    /// <summary>The band's width over its length, from the object (0) to the end (1).</summary>
    public Curve Width { get; set; } = Curve.Linear((0, 0.1f), (1, 0));

    public Color StartColor { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White.WithAlpha(0);

    /// <summary>The least way between two points.</summary>
    public float Spacing { get; set; } = 0.05f;

    public bool IsEmitting { get; set; } = true;

    public IReadOnlyList<TrailPoint> Points => points;

    public void Clear() => points.Clear();

    /// <summary>Takes the end of the band away.</summary>
    public void DropOldest()
    {
        if (points.Count > 0)
            points.RemoveAt(points.Count - 1);
    }

    protected internal override void OnCreate() => SceneObject.GetOrAddComponent<TrailRenderer>();

    protected internal override void OnDisable() => Clear();

    protected internal override void Animate()
    {
        // Times only fall with age, so the dead stand at the end.
        var dead = points.Count;
        while (dead > 0 && Time.Now - points[dead - 1].Time > Life)
            dead--;
        points.RemoveRange(dead, points.Count - dead);
        if (!IsEmitting)
            return;
        var here = new TrailPoint(Transform.Position, Time.Now);
        if (points.Count < 2 || Vector3.Distance(points[1].Position, here.Position) >= Spacing)
            points.Insert(0, here);
        else
            points[0] = here;
    }
}

public readonly record struct TrailPoint(Vector3 Position, float Time);
