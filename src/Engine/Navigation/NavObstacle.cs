using System.Numerics;

namespace Zorv.Engine;

/// <summary>Cuts its ground plan out of the floors while it is switched on, and moves the gap along.</summary>
public sealed class NavObstacle : Behaviour
{
    private readonly List<NavSurface> carved = [];
    private Shape body;
    private int version = -1;

    public Vector3 Center { get; set; }

    public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>Round, as wide as `Size.X`, instead of a box.</summary>
    public bool IsRound { get; set; }

    /// <summary>Without it the obstacle does nothing.</summary>
    public bool Carving { get; set; } = true;

    protected internal override void OnEnable()
    {
        Navigation.Obstacles.Add(this);
        Refresh();
    }

    protected internal override void OnDisable()
    {
        Navigation.Obstacles.Remove(this);
        Fill();
        version = -1;
    }

    protected internal override void LateUpdate()
    {
        if (version != Transform.Version || Carving != carved.Count > 0 && Navigation.Surfaces.Count > 0)
            Refresh();
    }

    /// <summary>Reads place and size again. A round one that only turns changes nothing.</summary>
    public void Refresh()
    {
        var world = Transform.World;
        version = Transform.Version;
        var middle = Vector3.Transform(Center, world);
        var now = IsRound
            ? new Shape(middle, default, default, default, Size.X / 2)
            : new Shape(middle, Vector3.TransformNormal(new(Size.X / 2, 0, 0), world),
                Vector3.TransformNormal(new(0, Size.Y / 2, 0), world), Vector3.TransformNormal(new(0, 0, Size.Z / 2), world), 0);
        if (Carving && carved.Count > 0 && now == body)
            return;
        Fill();
        body = now;
        foreach (var surface in Navigation.Surfaces)
            Carve(surface);
    }

    internal void Carve(NavSurface surface)
    {
        if (!Carving || version < 0)
            return;
        surface.Carve(body, 1);
        if (!carved.Contains(surface))
            carved.Add(surface);
    }

    private void Fill()
    {
        foreach (var surface in carved)
            if (surface != null)
                surface.Carve(body, -1);
        carved.Clear();
    }
}
