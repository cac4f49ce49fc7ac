using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// A flat floor on which agents find their way, as a grid of small cells. Built from the colliders of its object's tree, or
/// of the layers it names; obstacles that carve are cut out as they come and go.
/// </summary>
public sealed class NavSurface : Behaviour
{
    private const float Cell = 0.1f;

    /// <summary>By an agent's reach in cells: how many closed cells lie that near to each.</summary>
    private readonly Dictionary<int, ushort[]> byRadius = [];
    private readonly PriorityQueue<int, float> open = new();
    private readonly List<int> cells = [];

    /// <summary>Of the search that is stamped on a cell. A new search needs no clearing.</summary>
    private int[] searched = [], cameFrom = [];
    private float[] costs = [];
    private int search;
    private byte[] carved = [];
    private bool[] floor = [];
    private int width, depth;
    private Vector3 origin;

    public int FloorMask { get; set; }

    /// <summary>Bodies on these layers stand in the way.</summary>
    public int BlockMask { get; set; }

    /// <summary>How high an agent reaches.</summary>
    public float Height { get; set; } = 1;

    /// <summary>Rises whenever cells open or close.</summary>
    public int Version { get; private set; }

    protected internal override void OnEnable()
    {
        Navigation.Surfaces.Add(this);
        Build();
    }

    protected internal override void OnDisable() => Navigation.Surfaces.Remove(this);

    /// <summary>Reads the colliders again.</summary>
    public void Build()
    {
        var floors = FloorMask == 0
            ? SceneObject.GetComponentsInChildren<Collider>().FindAll(collider => !Layers.Holds(BlockMask, collider.SceneObject.Layer))
            : Scenes.FindAll<Collider>().FindAll(collider => Layers.Holds(FloorMask, collider.SceneObject.Layer));
        byRadius.Clear();
        Version++;
        if (floors.Count == 0)
        {
            width = 0;
            depth = 0;
            floor = [];
            carved = [];
            return;
        }
        var bounds = floors.Select(static collider => collider.Bounds).Aggregate(static (a, b) => a.With(b));
        origin = new(bounds.Min.X, bounds.Max.Y, bounds.Min.Z);
        width = (int)MathF.Ceiling(bounds.Size.X / Cell - 1e-3f);
        depth = (int)MathF.Ceiling(bounds.Size.Z / Cell - 1e-3f);
        floor = new bool[width * depth];
        carved = new byte[width * depth];
        searched = new int[width * depth];
        cameFrom = new int[width * depth];
        costs = new float[width * depth];
        var found = new List<Collider>();
        for (var i = 0; i < floor.Length; i++)
        {
            var center = CenterOf(i);
            var down = new Ray(center + Vector3.UnitY, -Vector3.UnitY);
            floor[i] = floors.Exists(collider => collider.Hit(down, bounds.Size.Y + 2, out _, out _));
            if (!floor[i] || BlockMask == 0)
                continue;
            found.Clear();
            Physics.OverlapBox(center + new Vector3(0, Height / 2 + 0.05f, 0), new(Cell / 2, Height / 2 - 0.05f, Cell / 2),
                Quaternion.Identity, found, BlockMask, triggers: false);
            floor[i] = found.Count == 0;
        }
        foreach (var obstacle in Navigation.Obstacles)
            obstacle.Carve(this);
    }

    /// <summary>Adds 1 or -1 to the cells that a body covers.</summary>
    internal void Carve(in Shape body, int change)
    {
        var bounds = body.Bounds;
        var (left, near) = ((int)MathF.Floor((bounds.Min.X - origin.X) / Cell), (int)MathF.Floor((bounds.Min.Z - origin.Z) / Cell));
        var (right, far) = ((int)MathF.Floor((bounds.Max.X - origin.X) / Cell), (int)MathF.Floor((bounds.Max.Z - origin.Z) / Cell));
        for (var z = Math.Max(0, near); z <= Math.Min(depth - 1, far); z++)
            for (var x = Math.Max(0, left); x <= Math.Min(width - 1, right); x++)
            {
                var i = z * width + x;
                var center = CenterOf(i);
                // The floor is flat: only the ground plan counts.
                if (Shape.Distance(new Shape(center with { Y = bounds.Center.Y }, default, default, default, 0), body, out _) > 0)
                    continue;
                var wasOpen = floor[i] && carved[i] == 0;
                carved[i] = (byte)(carved[i] + change);
                var isOpen = floor[i] && carved[i] == 0;
                if (isOpen != wasOpen)
                    foreach (var (reach, closed) in byRadius)
                        Spread(closed, x, z, reach, isOpen ? -1 : 1);
            }
        Version++;
    }

    private void Spread(ushort[] closed, int x, int z, int reach, int change)
    {
        for (var dz = Math.Max(-reach, -z); dz <= Math.Min(reach, depth - 1 - z); dz++)
            for (var dx = Math.Max(-reach, -x); dx <= Math.Min(reach, width - 1 - x); dx++)
                if (dx * dx + dz * dz <= reach * reach)
                {
                    var i = (z + dz) * width + x + dx;
                    closed[i] = (ushort)(closed[i] + change);
                }
    }

    internal bool Contains(Vector3 point) => IndexOf(point) >= 0;

    /// <summary>The free point nearest to `point`; null when none lies within `range`.</summary>
    public Vector3? Nearest(Vector3 point, float range, float radius = 0)
    {
        var closed = ClosedFor(radius);
        if (IndexOf(point) is >= 0 and var own && closed[own] == 0)
            return point with { Y = origin.Y };
        var (best, least) = (-1, range * range);
        var (cx, cz) = ((int)MathF.Floor((point.X - origin.X) / Cell), (int)MathF.Floor((point.Z - origin.Z) / Cell));
        var reach = (int)Math.Min(MathF.Ceiling(range / Cell), width + depth + Math.Abs(cx) + Math.Abs(cz));
        for (var z = Math.Max(0, cz - reach); z <= Math.Min(depth - 1, cz + reach); z++)
            for (var x = Math.Max(0, cx - reach); x <= Math.Min(width - 1, cx + reach); x++)
            {
                var center = CenterOf(z * width + x);
                var distance = (center.X - point.X) * (center.X - point.X) + (center.Z - point.Z) * (center.Z - point.Z);
                if (closed[z * width + x] == 0 && distance <= least)
                {
                    best = z * width + x;
                    least = distance;
                }
            }
        return best < 0 ? null : CenterOf(best);
    }

    /// <summary>
    /// Fills `path` with the corners of the way, start and end included. When the end can't be reached the way leads as near as
    /// possible and the answer is false.
    /// </summary>
    public bool FindPath(Vector3 from, Vector3 to, List<Vector3> path, float radius = 0)
    {
        path.Clear();
        if (Nearest(from, 1, radius) is not Vector3 start || Nearest(to, 1, radius) is not Vector3 end)
            return false;
        var closed = ClosedFor(radius);
        var (first, last) = (IndexOf(start), IndexOf(end));
        search++;
        Reach(first, first, 0);
        open.Clear();
        open.Enqueue(first, 0);
        var (nearest, least) = (first, Guess(first, last));
        while (open.TryDequeue(out var at, out _) && at != last)
        {
            var (x, z) = (at % width, at / width);
            for (var dz = -1; dz <= 1; dz++)
                for (var dx = -1; dx <= 1; dx++)
                {
                    var next = at + dz * width + dx;
                    if ((dx | dz) == 0 || x + dx < 0 || x + dx >= width || z + dz < 0 || z + dz >= depth || closed[next] > 0
                        || dx != 0 && dz != 0 && closed[at + dx] + closed[at + dz * width] > 0)
                        continue;
                    var cost = costs[at] + (dx != 0 && dz != 0 ? 1.41421356f : 1);
                    if (searched[next] == search && costs[next] <= cost)
                        continue;
                    Reach(next, at, cost);
                    var guess = Guess(next, last);
                    if (guess < least)
                    {
                        nearest = next;
                        least = guess;
                    }
                    open.Enqueue(next, cost + guess);
                }
        }
        var isReached = searched[last] == search;
        cells.Clear();
        for (var at = isReached ? last : nearest; ; at = cameFrom[at])
        {
            cells.Add(at);
            if (at == first)
                break;
        }
        cells.Reverse();
        // Pull the way straight: keep a corner only where the next one can't be seen.
        path.Add(start);
        var from0 = 0;
        for (var i = 2; i < cells.Count; i++)
        {
            if (Sees(cells[from0], cells[i], closed))
                continue;
            from0 = i - 1;
            path.Add(CenterOf(cells[from0]));
        }
        path.Add(isReached ? end : CenterOf(cells[^1]));
        return isReached;
    }

    private void Reach(int cell, int from, float cost)
    {
        searched[cell] = search;
        cameFrom[cell] = from;
        costs[cell] = cost;
    }

    /// <summary>Whether an agent can still walk straight on from one point to the other.</summary>
    internal bool IsOpen(Vector3 from, Vector3 to, float radius)
    {
        var closed = ClosedFor(radius);
        return IndexOf(from) is >= 0 and var start && IndexOf(to) is >= 0 and var end && closed[end] == 0 && Sees(start, end, closed);
    }

    private float Guess(int from, int to)
    {
        var (dx, dz) = (Math.Abs(from % width - to % width), Math.Abs(from / width - to / width));
        return Math.Max(dx, dz) + 0.41421356f * Math.Min(dx, dz);
    }

    private bool Sees(int from, int to, ushort[] closed)
    {
        var (x, z, tx, tz) = (from % width, from / width, to % width, to / width);
        var steps = Math.Max(Math.Abs(tx - x), Math.Abs(tz - z)) * 2;
        for (var i = 1; i < steps; i++)
            if (closed[(int)MathF.Round(z + (tz - z) * (float)i / steps) * width + (int)MathF.Round(x + (tx - x) * (float)i / steps)] > 0)
                return false;
        return true;
    }

    /// <summary>0 for the cells whose surroundings are free as far as an agent is wide.</summary>
    private ushort[] ClosedFor(float radius)
    {
        var reach = (int)MathF.Ceiling(radius / Cell - 0.5f);
        if (byRadius.TryGetValue(reach, out var closed))
            return closed;
        closed = new ushort[floor.Length];
        for (var i = 0; i < closed.Length; i++)
            if (!floor[i] || carved[i] > 0)
                Spread(closed, i % width, i / width, reach, 1);
        return byRadius[reach] = closed;
    }

    private int IndexOf(Vector3 point)
    {
        var (x, z) = ((int)MathF.Floor((point.X - origin.X) / Cell), (int)MathF.Floor((point.Z - origin.Z) / Cell));
        return x >= 0 && x < width && z >= 0 && z < depth ? z * width + x : -1;
    }

    private Vector3 CenterOf(int index) => origin + new Vector3((index % width + 0.5f) * Cell, 0, (index / width + 0.5f) * Cell);
}

/// <summary>The surfaces and obstacles that are switched on.</summary>
public static class Navigation
{
    internal static readonly List<NavSurface> Surfaces = [];
    internal static readonly List<NavObstacle> Obstacles = [];

    /// <summary>Each walker asks in every frame.</summary>
    public static NavSurface? SurfaceAt(Vector3 point)
    {
        foreach (var surface in Surfaces)
            if (surface.Contains(point))
                return surface;
        return Surfaces.Count > 0 ? Surfaces[0] : null;
    }

    /// <summary>The free point nearest to `point`, within `range`.</summary>
    public static bool Sample(Vector3 point, float range, out Vector3 nearest, float radius = 0)
    {
        var found = SurfaceAt(point)?.Nearest(point, range, radius);
        nearest = found ?? point;
        return found != null;
    }

    public static bool FindPath(Vector3 from, Vector3 to, List<Vector3> path, float radius = 0)
    {
        path.Clear();
        return SurfaceAt(from)?.FindPath(from, to, path, radius) == true;
    }

    internal static void Reset()
    {
        Surfaces.Clear();
        Obstacles.Clear();
    }
}
