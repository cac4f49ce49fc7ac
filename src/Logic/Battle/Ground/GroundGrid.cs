/*
 * Holds the nodes and turns positions into columns and rows. AStarSearch takes its steps from
 * GetNeighbor and Cost and keeps its notes in the grid's own SearchNotes. Places to stand are
 * found along a Spiral around a position, while questions about a stretch of ground run over a
 * NodeWindow, which yields only nodes that exist. Both lean on NearestNodeLocation for their
 * middle and on the indexer, which gives null for holes and for anything outside.
 */
namespace Zorv.Battles;

/// <summary>The nodes on which everybody walks, in columns and rows. The file may leave holes.</summary>
public sealed partial class GroundGrid
{
    public const float DistanceToNoTSS = 2;
    public const float ROOT2 = 1.4142135f;
    public const int MaxCost = 50;

    /// <summary>
    /// Added to distances so that a position on a boundary isn't put one node too low by rounding.
    /// </summary>
    private const float Nudge = 0.0001f;

    /// <summary>Clockwise from +Y.</summary>
    public static readonly (int X, int Y)[] Directions = [(0, 1), (1, 1), (1, 0), (1, -1), (0, -1), (-1, -1), (-1, 0), (-1, 1)];

    private readonly float halfGap;

    /// <summary>
    /// The nodes array must have x * y entries, as the indexer checks only column and row. The gap
    /// must not be zero, since OnePerGap divides by it.
    /// </summary>
    public GroundGrid(string version, GroundNode?[] nodes, int x, int y, float gap, float startX, float startY)
    {
        Version = version;
        GroundNodes = nodes;
        X = x;
        Y = y;
        Gap = gap;
        StartX = startX;
        StartY = startY;
        OnePerGap = 1 / gap;
        halfGap = gap * 0.5f;
        SearchNotes = new SearchNotes(x * y);
    }

    public string Version { get; set; }

    /// <summary>In metres, between neighbours.</summary>
    public float Gap { get; }
    public float OnePerGap { get; }
    public int X { get; }
    public int Y { get; }
    public float StartX { get; }
    public float StartY { get; }

    /// <summary>Column x and row y stand at x + y × the number of columns.</summary>
    public GroundNode?[] GroundNodes { get; set; }

    public SearchNotes SearchNotes { get; }

    /// <summary>
    /// Reading outside the grid gives null, so callers can look at neighbours without checking the
    /// border; writing there throws.
    /// </summary>
    public GroundNode? this[int x, int y]
    {
        get => InBoundsWithWholeNodes(x, y) ? GroundNodes[x + y * X] : null;
        set => GroundNodes[InBoundsWithWholeNodes(x, y) ? x + y * X
            : throw new ArgumentOutOfRangeException(nameof(x), $"GroundGrid : Index Out Of Range {x}, {y} size of GroundGrid = {X}, {Y}")] =
            value;
    }

    /// <summary>
    /// The cast turns a negative number into a huge one, so one comparison checks both ends of the
    /// range.
    /// </summary>
    public bool InBoundsWithWholeNodes(int x, int y) => (uint)x < (uint)X && (uint)y < (uint)Y;

    public bool InBounds(int x, int y) => this[x, y] is not null;

    /// <summary>
    /// Needs a node at that place: ask InBounds first, since a hole or a place outside ends in an
    /// exception.
    /// </summary>
    public bool Passable(int x, int y) => this[x, y]!.NodeType != GroundNodeType.NotWalkAble;

    public GroundNodeLocation NearestNodeLocation(Vec2 position) =>
        new(Nearest(position.X - StartX + Nudge, X), Nearest(position.Y - StartY + Nudge, Y));

    public GroundNodeLocation NearestNodeLocation(Vec3 position) => NearestNodeLocation(MathHelper.ConvertToLogic(position));

    /// <summary>Half a gap past a node belongs to the next one; what lies outside, to the border.</summary>
    private int Nearest(float distance, int count)
    {
        // With a gap of 0.5, a distance of 0.8 gives index 1 and a remainder of 0.3; that is at
        // least 0.25, so node 2 is taken. For 0.7 the remainder is 0.2 and node 1 stays.
        var index = Truncate.ToInt32(distance * OnePerGap);
        if (distance % Gap >= halfGap)
            index++;
        return Math.Max(0, Math.Min(index, count - 1));
    }

    /// <summary>
    /// Null when the nearest place is a hole; positions outside are drawn to the border first.
    /// </summary>
    public GroundNode? NearestNode(Vec2 position)
    {
        var (x, y) = NearestNodeLocation(position);
        return this[x, y];
    }

    public GroundNode? NearestNode(Vec3 position) => NearestNode(MathHelper.ConvertToLogic(position));

    // Steps of the path search.

    public static int NodeTypeToInt(GroundNodeType nodeType, GroundNodeType canMoveNodeType) =>
        nodeType > canMoveNodeType || nodeType == GroundNodeType.NotWalkAble ? MaxCost : 1;

    /// <summary>A diagonal stride over two nodes costs more; all other steps cost the same.</summary>
    public float Cost(GroundNode from, GroundNode to, GroundNodeType canMoveNodeType)
    {
        var cost = NodeTypeToInt(to.NodeType, canMoveNodeType);
        // Only a diagonal stride has a sum of 4, two columns and two rows. One diagonal step and a
        // straight stride both sum to 2 and cost the same as a single straight step.
        return Math.Abs(from.X - to.X) + Math.Abs(from.Y - to.Y) == 4 ? ROOT2 * cost : cost;
    }

    /// <summary>The next node in a direction: the one behind the next when both are free.</summary>
    public GroundNode? GetNeighbor(GroundNode node, GroundNode? goal, int directionIndex, GroundNodeType canMoveNodeType,
        bool checkTSSBlocked)
    {
        var (dx, dy) = Directions[directionIndex];
        var near = this[node.X + dx, node.Y + dy];
        var far = this[node.X + 2 * dx, node.Y + 2 * dy];
        var isNearFree = IsFree(near);
        // The goal is given even when it isn't free itself, so a search can end on closed ground.
        // Without this case strides could also jump past it: a goal three nodes ahead is met by
        // one stride and then as the near node.
        if (goal is not null && (near == goal || (far == goal && isNearFree)))
            return goal;
        // The near node has to be free too, or a stride would pass through a wall. Unless the
        // check for vehicles is on, a stride doesn't end on a JumpAble node; the near one is given
        // instead.
        if (isNearFree && IsFree(far) && (checkTSSBlocked || far!.NodeType != GroundNodeType.JumpAble))
            return far;
        return isNearFree ? near : null;

        bool IsFree(GroundNode? other) => other is not null && other.NodeType <= canMoveNodeType && !(checkTSSBlocked && other.TSSBlocked);
    }

    // Places to stand. The search goes outwards in a square spiral; when nothing fits, the first place is given as it is.

    public GroundNode? FindNearestCanStayNode(Vec2 position, GroundNodeType walkableType)
    {
        for (var spiral = new Spiral(this, position); spiral.MoveNext();)
            if (this[spiral.X, spiral.Y] is GroundNode node && CanStay(node, walkableType))
                return node;
        // This may be a node that fails CanStay, or null for a hole, so callers can't take the
        // result as a free place.
        return NearestNode(position);
    }

    /// <summary>
    /// For TSSOnly just the vehicle's mark counts. Otherwise a node in the margin of an obstacle is
    /// refused, unless it is marked as a place to stand, as cover points are.
    /// </summary>
    private static bool CanStay(GroundNode node, GroundNodeType walkableType) => node.NodeType <= walkableType
        && (walkableType == GroundNodeType.TSSOnly ? !node.TSSBlocked : node.CanNotStandByNearObstacles is null
            || node.CanStandByNearObstacles is not null);

    /// <summary>Somewhere the cover points come to lie on open ground too.</summary>
    public GroundNode? FindNearestWalkAbleNodeForAllObstaclePoint(Vec2 position, List<ObstaclePoint> obstaclePoints)
    {
        // The first place stands for the position itself, so the points are tested unshifted; from
        // then on they move by the offset from the position to the node. An empty list of points
        // fits anywhere.
        var isFirst = true;
        for (var spiral = new Spiral(this, position); spiral.MoveNext(); isFirst = false)
            if (this[spiral.X, spiral.Y] is { NodeType: GroundNodeType.WalkAble } node
                && AreWalkAble(obstaclePoints, isFirst ? Vec2.Zero : node.Position2D - position))
                return node;
        return NearestNode(position);
    }

    private bool AreWalkAble(List<ObstaclePoint> points, Vec2 shift)
    {
        foreach (var point in points)
            if (NearestNode(point.Position2D + shift) is not { NodeType: GroundNodeType.WalkAble })
                return false;
        return true;
    }

    /// <summary>
    /// Each ring has two legs of as many steps as its number, first over columns, then over rows,
    /// and the sign flips from ring to ring. From the middle the offsets run (-1, 0), (-1, 1), (0,
    /// 1), (1, 1), (1, 0), (1, -1). Places outside the grid are given too, and callers drop them
    /// through the indexer.
    /// </summary>
    private struct Spiral
    {
        private readonly int last;
        private int ring, rest, sign;
        private bool alongRows;

        public Spiral(GroundGrid grid, Vec2 position)
        {
            (X, Y) = grid.NearestNodeLocation(position);
            // Beyond this ring everything lies outside.
            last = 2 * Math.Max(grid.X, grid.Y) + 1;
            sign = -1;
        }

        public int X { get; private set; }
        public int Y { get; private set; }

        public bool MoveNext()
        {
            // Ring 0 means not yet moved: the first call gives the middle itself and sets up a
            // first leg of one step.
            if (ring == 0)
            {
                ring = 1;
                rest = 1;
                return true;
            }
            if (rest == 0)
            {
                // A finished leg over rows completes the ring, so only then does the next one grow
                // and turn round.
                if (alongRows)
                {
                    ring++;
                    sign = -sign;
                }
                alongRows = !alongRows;
                rest = ring;
            }
            if (ring > last)
                return false;
            rest--;
            if (alongRows)
                Y -= sign;
            else
                X += sign;
            return true;
        }
    }

    // Questions about stretches of ground, column by column.

    public List<GroundNode> GetNodeListInRange(Vec2 center, float range)
    {
        var nodes = new List<GroundNode>();
        // The window is only a rough cut and the distance decides. The 2 on top makes up for
        // rounding to the nearest node and for the window's excluded end.
        foreach (var node in Window(center, Truncate.ToInt32(range * OnePerGap) + 2))
            if (GroundNode.DistanceSqr(node, center) <= range * range
                && node.NodeType is not (GroundNodeType.JumpAble or GroundNodeType.NotWalkAble))
                nodes.Add(node);
        return nodes;
    }

    public bool CanSpawnCharacter(Circle circle)
    {
        // The type is asked before the shape, as only a node that isn't WalkAble can forbid the
        // place.
        foreach (var node in Window(circle.Center, Truncate.ToInt32(circle.Radius * OnePerGap) + 2))
            if (node.NodeType != GroundNodeType.WalkAble && circle.Contains(node.Position2D))
                return false;
        return true;
    }

    public bool CanSpawnObstacle(OBB box)
    {
        foreach (var node in Window(box))
            if (node.NodeType != GroundNodeType.WalkAble && box.Contains(node.Position2D))
                return false;
        return true;
    }

    /// <summary>
    /// Half the diagonal covers the box however it is turned: 3 by 4 at a gap of 0.5 has a diagonal
    /// of 5, which makes 5 nodes plus 2.
    /// </summary>
    private NodeWindow Window(OBB box) =>
        Window(box.Center, Truncate.ToInt32(OnePerGap * MathF.Sqrt(box.Width * box.Width + box.Height * box.Height) * 0.5f) + 2);

    private NodeWindow Window(Vec2 center, int half) => new(this, NearestNodeLocation(center), half);

    /// <summary>
    /// Runs from center - half up to, but not including, center + half on both axes, so a half of 7
    /// spans 14 columns. The enumerator is a struct found by foreach through its shape, so no
    /// object is allocated.
    /// </summary>
    private readonly struct NodeWindow(GroundGrid grid, GroundNodeLocation center, int half)
    {
        public Enumerator GetEnumerator() => new(grid, center, half);

        public struct Enumerator(GroundGrid grid, GroundNodeLocation center, int half)
        {
            /// <summary>
            /// One row before the first, because MoveNext steps on before it looks.
            /// </summary>
            private int x = center.X - half, y = center.Y - half - 1;

            public GroundNode Current { get; private set; } = null!;

            public bool MoveNext()
            {
                while (true)
                {
                    if (++y >= center.Y + half)
                    {
                        y = center.Y - half;
                        x++;
                    }
                    if (x >= center.X + half)
                        return false;
                    // Holes and places outside are skipped here, so loops over a window need no
                    // null check.
                    if (grid[x, y] is not GroundNode node)
                        continue;
                    Current = node;
                    return true;
                }
            }
        }
    }
}
