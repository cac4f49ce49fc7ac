using System.Numerics;

namespace Zorv.Engine;

/// <summary>Walks its object over the floors to a destination.</summary>
public sealed class NavAgent : Behaviour
{
    private readonly List<Vector3> path = [];
    private int corner;
    private int version;
    private Vector3 stand;

    /// <summary>How long the way from there was; endless once it has to be looked for anew.</summary>
    private float wayFromStand = float.PositiveInfinity;

    public float Radius { get; set; } = 0.5f;

    /// <summary>Metres a second.</summary>
    public float Speed { get; set; } = 3.5f;

    /// <summary>Degrees a second.</summary>
    public float AngularSpeed { get; set; } = 360;

    public float StoppingDistance { get; set; }

    /// <summary>Stands still and keeps its way.</summary>
    public bool IsStopped { get; set; }

    public Vector3 Destination { get; private set; }

    public bool HasPath => corner < path.Count;

    /// <summary>False when the destination can't be reached and the way ends near it.</summary>
    public bool IsPathComplete { get; private set; }

    public Vector3 Velocity { get; private set; }

    public IReadOnlyList<Vector3> Path => path;

    public float RemainingDistance
    {
        get
        {
            var (sum, at) = (0f, Transform.Position);
            for (var i = corner; i < path.Count; i++)
            {
                sum += Vector3.Distance(at, path[i]);
                at = path[i];
            }
            return sum;
        }
    }

    /// <summary>False when there is no way at all.</summary>
    public bool SetDestination(Vector3 destination)
    {
        var floor = Navigation.SurfaceAt(Transform.Position)?.Version ?? 0;
        // Penned in by others it asks in every frame, and stands as near as it gets.
        if (wayFromStand <= StoppingDistance + 1e-3f && floor == version && destination == Destination && Transform.Position == stand)
            return true;
        Destination = destination;
        IsPathComplete = Navigation.FindPath(Transform.Position, destination, path, Radius);
        version = floor;
        stand = Transform.Position;
        corner = Math.Min(1, path.Count);
        wayFromStand = HasPath ? RemainingDistance : float.PositiveInfinity;
        return path.Count > 0;
    }

    public void ResetPath()
    {
        path.Clear();
        corner = 0;
        Velocity = default;
    }

    /// <summary>Stands at another place at once and forgets its way. False when nothing near it is free.</summary>
    public bool Warp(Vector3 place)
    {
        ResetPath();
        var isFree = Navigation.Sample(place, 1, out var nearest, Radius);
        Transform.Position = isFree ? nearest : place;
        return isFree;
    }

    /// <summary>Moves by an offset, as far as the floor is free.</summary>
    public void Move(Vector3 offset)
    {
        var wanted = Transform.Position + offset;
        if (Navigation.Sample(wanted, offset.Length() + 0.2f, out var nearest, Radius))
            Transform.Position = nearest;
    }

    /// <summary>The floor has changed, but not under the way.</summary>
    private bool IsOpen(NavSurface surface)
    {
        var at = Transform.Position;
        for (var i = corner; i < path.Count; i++)
        {
            if (!surface.IsOpen(at, path[i], Radius))
                return false;
            at = path[i];
        }
        return true;
    }

    protected internal override void Update()
    {
        if (!HasPath || IsStopped)
        {
            Velocity = default;
            return;
        }
        if (Navigation.SurfaceAt(Transform.Position) is NavSurface surface && surface.Version != version)
        {
            version = surface.Version;
            wayFromStand = float.PositiveInfinity;
            if (!IsOpen(surface) && !SetDestination(Destination))
                return;
        }
        var (from, left) = (Transform.Position, Math.Min(Speed * Time.Delta, RemainingDistance - StoppingDistance));
        var at = from;
        while (left > 0 && HasPath)
        {
            var gap = Vector3.Distance(at, path[corner]);
            if (gap > left)
            {
                at += (path[corner] - at) * (left / gap);
                break;
            }
            at = path[corner++];
            left -= gap;
        }
        if (HasPath && RemainingDistance <= StoppingDistance + 1e-3f)
            ResetPath();
        var way = at - from;
        Velocity = Time.Delta > 0 ? way / Time.Delta : default;
        Transform.Position = at;
        way.Y = 0;
        if (way.LengthSquared() < 1e-10f)
            return;
        var now = Transform.Euler.Y;
        var turn = Angles.Between(now, Angles.ToEuler(Angles.Look(way)).Y);
        Transform.Euler = new Vector3(0, now + Math.Clamp(turn, -AngularSpeed * Time.Delta, AngularSpeed * Time.Delta), 0);
    }
}
