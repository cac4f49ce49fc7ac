/*
 * Builds a ribbon mesh from a list of points and gives it to the `MeshRenderer` on the same
 * object. A property setter or most list edits call `Invalidate`, which runs `Build`: `FindPath`
 * turns `vertices` into `path` with its corners prepared, `Walk` goes along `path` and fills
 * `edges` and `places`, and `ToMesh` joins neighbouring cross-sections into quads. These steps
 * share `path`, `edges`, `places` and `facing` as working state, so they must run in that order.
 * After `AddVertex` or a direct change to `vertices` the caller has to call `Invalidate`.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Lays a flat ribbon along points, such as the border of an area on a map. It faces `normal`, its picture runs along it, and its
/// corners are mitred, rounded or cut.
/// </summary>
public sealed class ClosedCurveLineRenderer : Behaviour
{
    private const float epsilon = 0.0001f;

    /// <summary>What a mesh can count.</summary>
    private const int MostCorners = 65_536;

    public enum LineType
    {
        Default,
        Rounded,

        /// <summary>Each piece ends squarely.</summary>
        Splitted,
    }

    public enum MeshBuildMode
    {
        Standard,

        /// <summary>The ribbon turns with its way, up and down as well.</summary>
        Modern,
    }

    /// <summary>
    /// Two edges a cross-section, first the one at `point - across * half`, then the other.
    /// `places` runs in step with them, but a closed ribbon that isn't split gets two places more
    /// than edges.
    /// </summary>
    private readonly List<Vector3> path = [], edges = [];
    private readonly List<Vector2> places = [];
    /// <summary>
    /// Starts as the unit normal in a build. In `Modern` mode `Transport` turns it at the corners,
    /// so its value depends on how far `Walk` has come.
    /// </summary>
    private Vector3 facing;
    private Mesh? mesh;

    private LineType _type;
    private MeshBuildMode _meshBuildMode;
    private float _width = 1, _radius = 1, _roundedAngle = 15;
    private Vector3 _normal = Vector3.UnitY;
    private bool _reverseSideEnabled = true, _isClosed;

    public List<Vector3> vertices = [Vector3.Zero, Vector3.UnitZ];

    [Authored] public LineType type { get => _type; set => Change(ref _type, value); }
    [Authored] public MeshBuildMode meshBuildMode { get => _meshBuildMode; set => Change(ref _meshBuildMode, value); }
    [Authored] public float width { get => _width; set => Change(ref _width, value); }
    [Authored] public float radius { get => _radius; set => Change(ref _radius, value); }

    /// <summary>Degrees a step of a rounded corner.</summary>
    [Authored] public float roundedAngle { get => _roundedAngle; set => Change(ref _roundedAngle, value); }
    [Authored] public Vector3 normal { get => _normal; set => Change(ref _normal, value); }
    [Authored] public bool reverseSideEnabled { get => _reverseSideEnabled; set => Change(ref _reverseSideEnabled, value); }
    [Authored] public bool isClosed { get => _isClosed; set => Change(ref _isClosed, value); }

    /// <summary>
    /// Rebuilds at once, even if the value is the same, so setting three properties builds three
    /// meshes.
    /// </summary>
    private void Change<T>(ref T field, T value)
    {
        field = value;
        Invalidate();
    }

    protected override void OnCreate() => Invalidate();

    protected override void OnDestroy() => Destroy(mesh);

    /// <summary>Puts them behind those that are there.</summary>
    public void SetVertices(IEnumerable<Vector3> vertexList)
    {
        vertices.AddRange(vertexList);
        Invalidate();
    }

    /// <summary>Shown from the next `Invalidate` on.</summary>
    public void AddVertex(Vector3 vertex) => vertices.Add(vertex);

    public void InsertVertex(int index, Vector3 vertex)
    {
        vertices.Insert(index, vertex);
        Invalidate();
    }

    public void RemoveVertexAt(int index)
    {
        vertices.RemoveAt(index);
        Invalidate();
    }

    public void ClearVertices()
    {
        vertices.Clear();
        Invalidate();
    }

    /// <summary>Both edges in turn, as they were built last.</summary>
    public IReadOnlyList<Vector3> GetMeshVertices()
    {
        // Hands out the working list itself and no copy: the next build that gets as far as `Walk`
        // refills it under the caller.
        if (edges.Count == 0)
            Invalidate();
        return edges;
    }

    public void Invalidate()
    {
        // A setter can run before there is an object to draw on. The value is kept, and `OnCreate`
        // builds with it.
        if (SceneObject == null)
            return;
        var renderer = GetOrAddComponent<MeshRenderer>();
        renderer.HasOutline = false;
        renderer.CastsShadow = false;
        // The old mesh goes only after the renderer has the new one, or null, so that it isn't
        // left holding a destroyed mesh.
        var before = mesh;
        renderer.Mesh = mesh = Build();
        Destroy(before);
    }

    private Mesh? Build()
    {
        // Two points can't enclose anything, a normal of no length can't be normalized, and `Bend`
        // divides by the rounding angle. Null leaves the renderer without a mesh.
        if (vertices.Count < 2 || vertices.Count == 2 && _isClosed || _width <= 0 || _normal.LengthSquared() < 1e-10f
            || _type == LineType.Rounded && (_roundedAngle <= 0 || _radius <= 0))
            return null;
        FindPath();
        // `Reach` drops repeated points, so `path` can be too short although `vertices` isn't, and
        // `Walk` reads `path[1]`.
        if (path.Count < 2)
            return null;
        edges.Clear();
        places.Clear();
        facing = Vector3.Normalize(_normal);
        Walk();
        return ToMesh();
    }

    private static Vector3 Unit(Vector3 way) => CameraHelper.Unit(way);

    /// <summary>In radians.</summary>
    private static float Angle(Vector3 a, Vector3 b) =>
        a.Length() * b.Length() is > 1e-15f and var lengths ? MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) : 0;

    private void Walk()
    {
        var (count, along) = (path.Count, 0f);
        var closing = path[0] - path[^1];
        var first = path[1] - path[0];
        Vector3 across, middle;
        if (_isClosed)
        {
            // In a closed ribbon the first point is a corner too, between the closing piece and
            // the first one, so its cross-section lies halfway between their two directions.
            across = Transport(closing, first, Vector3.Cross(Unit(closing), facing), out var before);
            middle = Unit(before + across);
        }
        else
            across = middle = Vector3.Cross(Unit(first), facing);
        Add(path[0], _type == LineType.Splitted ? across : middle, _type == LineType.Splitted ? _width / 2 : HalfWidth(first, middle),
            along);
        for (var i = 1; i < count - 1; i++)
        {
            var (before, next) = (path[i] - path[i - 1], path[i + 1] - path[i]);
            var turned = Transport(before, next, across, out _);
            along += before.Length();
            if (_type == LineType.Splitted)
            {
                // Two cross-sections at one point: the first ends the piece that arrives, the
                // second begins the next. `ToMesh` therefore steps by four edges here and leaves
                // the gap between them unfilled.
                Add(path[i], across, _width / 2, along);
                Add(path[i], turned, _width / 2, along);
            }
            else
            {
                // Halfway between both directions, and longer so that the edges stay parallel to
                // the pieces. At a right angle the share is sin 45° = 0.707, so a width of 1 gives
                // a half of 0.707 instead of 0.5.
                middle = Unit(across + turned);
                Add(path[i], middle, HalfWidth(next, middle), along);
            }
            across = turned;
        }
        var last = path[^1] - path[^2];
        along += last.Length();
        if (!_isClosed)
        {
            Add(path[^1], across, _width / 2, along);
            return;
        }
        // The corner at the last point, where the way turns into the closing piece. A split ribbon
        // then needs a cross-section of its own at `path[0]`; otherwise the first two edges are
        // used again.
        var end = Transport(last, closing, across, out _);
        if (_type == LineType.Splitted)
        {
            Add(path[^1], across, _width / 2, along);
            Add(path[^1], end, _width / 2, along);
            Add(path[0], end, _width / 2, along + closing.Length());
            return;
        }
        middle = Unit(across + end);
        Add(path[^1], middle, HalfWidth(closing, middle), along);
        // The last piece ends where the first began, but its picture has come farther.
        places.AddRange([new Vector2(1, along + closing.Length()), new Vector2(0, along + closing.Length())]);
    }

    private void Add(Vector3 point, Vector3 across, float half, float along)
    {
        // For the way from (0, 0, 0) to (0, 0, 1) with the normal up and a width of 1, `across` is
        // (-1, 0, 0). The edges are then x = 0.5 with u = 1 and x = -0.5 with u = 0, and v is the
        // distance walked.
        edges.AddRange([point - across * half, point + across * half]);
        places.AddRange([new Vector2(1, along), new Vector2(0, along)]);
    }

    /// <summary>A mitre is wider than the ribbon. A way that turns right back has none.</summary>
    private float HalfWidth(Vector3 way, Vector3 middle) =>
        MathF.Sin(Angle(way, middle)) is > 0.05f and var share ? _width / share / 2 : _width / 2;

    /// <summary>How the direction across the ribbon goes on from one piece to the next.</summary>
    private Vector3 Transport(Vector3 from, Vector3 to, Vector3 across, out Vector3 before)
    {
        before = across;
        if (_meshBuildMode == MeshBuildMode.Modern)
        {
            var turn = Turn(Unit(from), Unit(to));
            // Changes shared state: `facing` turns along with `across`. `Walk` must therefore call
            // this just once a corner and in the order of the path.
            facing = Vector3.Transform(facing, turn);
            return Vector3.Transform(across, turn);
        }
        // Uphill and downhill nothing turns.
        var axis = Vector3.Cross(Unit(from), Unit(to));
        // An axis within one degree of square to `facing` means a bend purely up or down, and
        // `across` is kept. Working it out anew would fail where the way runs along `facing`,
        // since that cross product is zero.
        return axis.Length() > 1e-5f && MathF.Abs(Angle(facing, axis) - MathF.PI / 2) < MathF.PI / 180 ? across
            : Unit(Vector3.Cross(Unit(to), facing));
    }

    private static Quaternion Turn(Vector3 from, Vector3 to)
    {
        var axis = Vector3.Cross(from, to);
        // Parallel ways give no axis, and normalizing a zero vector would give NaN. A way that
        // turns right back counts as unturned too.
        return axis.Length() > 1e-6f ? Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), Angle(from, to)) : Quaternion.Identity;
    }

    private void FindPath()
    {
        path.Clear();
        for (var i = 0; i < vertices.Count; i++)
        {
            var isEnd = !_isClosed && (i == 0 || i == vertices.Count - 1);
            var point = vertices[i];
            // The indices wrap round, which is right for a closed ribbon. At the ends of an open
            // one the wrapped neighbour is meaningless, and `isEnd` keeps it from being used.
            var (came, goes) = (point - vertices[(i + vertices.Count - 1) % vertices.Count], vertices[(i + 1) % vertices.Count] - point);
            // Bends below one degree pass as straight, and a repeated point has no direction to
            // bend from.
            if (_type == LineType.Splitted || isEnd || came == Vector3.Zero || goes == Vector3.Zero || Angle(came, goes) < MathF.PI / 180)
                Reach(point);
            else
                Bend(point, came, goes);
        }
    }

    private void Reach(Vector3 point)
    {
        // A piece of no length would have no direction for `Walk`, so a point equal to the last
        // one is skipped.
        if (path.Count == 0 || Vector3.DistanceSquared(path[^1], point) > float.Epsilon)
            path.Add(point);
    }

    /// <summary>By a circle that lies in the corner, as far as both pieces leave room for it.</summary>
    private void Bend(Vector3 corner, Vector3 came, Vector3 goes)
    {
        // Half of the shorter piece, so that the bends at its two ends can't overlap.
        var room = Math.Min(came.Length(), goes.Length()) / 2;
        var inwards = Unit(Unit(goes) - Unit(came));
        var angle = Angle(came, inwards);
        // At least half the width, or the inner edge would fold over itself.
        var round = Math.Max(_radius, _width / 2);
        // At a right angle with a radius of 1, the middle lies 1.414 from the corner and the
        // circle touches both pieces 1 from it. If the shorter piece is only 1 long, `room` is
        // 0.5, so the touching points move to 0.5 and the middle to 0.707.
        var (toMiddle, toTouch) = (round / MathF.Sin(angle), 0f);
        toTouch = MathF.Sqrt(Math.Max(0, toMiddle * toMiddle - round * round));
        if (!float.IsFinite(toTouch) || room < toTouch)
        {
            toTouch = room;
            toMiddle = room / MathF.Abs(MathF.Cos(angle));
        }
        var (begin, end) = (corner - Unit(came) * toTouch, corner + Unit(goes) * toTouch);
        // The default type keeps the corner itself between `begin` and `end`, whose own
        // cross-sections confine the mitre to that short stretch.
        Reach(begin);
        if (_type == LineType.Default)
            Reach(corner);
        else
        {
            var middle = corner + inwards * toMiddle;
            // The radius to the touching point must stand square on the arriving piece. If it
            // doesn't, the middle is taken on the other side of the corner.
            if (MathF.Abs(Vector3.Dot(came, begin - middle)) >= epsilon)
                middle = corner - inwards * toMiddle;
            var way = Angle(begin - middle, end - middle);
            // Rounded to the nearest count: a quarter circle at 15 degrees gives 6 steps, so 5
            // points between `begin` and `end`. With one step or none, only those two remain.
            var steps = (int)(float.RadiansToDegrees(way) / _roundedAngle + 0.5f);
            var axis = Vector3.Cross(came, goes);
            for (var i = 1; i < steps && axis != Vector3.Zero; i++)
                Reach(middle + Vector3.Transform(begin - middle, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), way * i / steps)));
        }
        Reach(end);
    }

    private Mesh ToMesh()
    {
        var corners = new List<MeshVertex>();
        var step = _type == LineType.Splitted ? 4 : 2;
        // Indices are 16 bits wide, so quads stop while there is still room for both sides of one;
        // the rest of a longer ribbon is left out. A closed triangle that isn't split has 6 edges
        // and 8 places, which gives three quads.
        for (var i = 0; i + 3 < places.Count && corners.Count + 8 <= MostCorners; i += step)
        {
            Side(i, i + 1, i + 2, i + 3, facing);
            // From behind the picture is turned, so that it reads rightly there as well.
            if (_reverseSideEnabled)
                Side(i + 1, i, i + 3, i + 2, -facing);
        }
        var triangles = new ushort[corners.Count / 4 * 6];
        // Two triangles a quad, 0 1 2 and 2 1 3, so the second quad has 4 5 6 and 6 5 7.
        for (var quad = 0; quad < corners.Count / 4; quad++)
            for (var i = 0; i < 6; i++)
                triangles[quad * 6 + i] = (ushort)(quad * 4 + (i switch { 0 => 0, 1 or 4 => 1, 2 or 3 => 2, _ => 3 }));
        return new Mesh([.. corners], triangles) { Name = "Curve Line Mesh" };

        void Side(int a, int b, int c, int d, Vector3 towards)
        {
            // The lower index of a pair gives its place to the first corner even when the edges
            // come swapped, which mirrors the picture on the back. The remainder leads the last
            // quad of a closed ribbon back to edges 0 and 1.
            foreach (var (edge, place) in (ReadOnlySpan<(int, int)>)[(a, a < b ? a : b), (b, a < b ? b : a), (c, c < d ? c : d),
                (d, c < d ? d : c)])
                corners.Add(new MeshVertex
                {
                    Position = edges[edge % edges.Count],
                    Normal = towards,
                    Uv = places[place],
                    Color = uint.MaxValue,
                    Weights = 255
                });
        }
    }
}
