/*
 * Finds a way between two nodes of a GroundGrid and thins it out afterwards. The constructor of
 * AStarSearch does the whole search: it takes nodes from the PriorityQueue, asks the grid for
 * neighbours and costs, and writes cost and predecessor into SearchNotes. FindPath then only
 * follows these notes, and OptimizePath drops the nodes between corners. Queue and notes belong to
 * the grid and are reused, which spares each search a new allocation.
 */
namespace Zorv.Battles;

/// <summary>The lowest priority leaves first; equal ones in the order in which they came.</summary>
public sealed class PriorityQueue<T>(int capacity)
{
    /// <summary>
    /// A binary heap: the children of place i are at 2i + 1 and 2i + 2, and no child goes before
    /// its parent. Entries from Count onwards are leftovers.
    /// </summary>
    private (float Priority, int Number, T Item)[] heap = new (float, int, T)[capacity];
    private int number;

    public int Count { get; private set; }

    public void Enqueue(T item, float priority)
    {
        // The minimum of 4 lets a queue made with capacity 0 grow, since doubling zero would stay
        // zero.
        if (Count == heap.Length)
            Array.Resize(ref heap, Math.Max(4, 2 * Count));
        // Starts at the end and lets parents of higher priority value slide down: with 5 and 9 in
        // the heap, a new 3 ends at the root.
        var place = Count++;
        // A newcomer never goes before its equals.
        for (int parent; place > 0 && priority < heap[parent = (place - 1) / 2].Priority; place = parent)
            heap[place] = heap[parent];
        heap[place] = (priority, number++, item);
    }

    /// <summary>
    /// Needs Count above zero; the search loop checks that before each call.
    /// </summary>
    public T Dequeue()
    {
        var first = heap[0].Item;
        // The last entry has to fill the gap at the root. At each level the child that goes first
        // moves up, until the last entry fits; when it was the only one, the loop doesn't run.
        var last = heap[--Count];
        var place = 0;
        for (int child; (child = 2 * place + 1) < Count; place = child)
        {
            if (child + 1 < Count && IsBefore(heap[child + 1], heap[child]))
                child++;
            if (IsBefore(last, heap[child]))
                break;
            heap[place] = heap[child];
        }
        heap[place] = last;
        return first;
    }

    public void Clear() => (Count, number) = (0, 0);

    private static bool IsBefore(in (float Priority, int Number, T Item) a, in (float Priority, int Number, T Item) b) =>
        a.Priority < b.Priority || (a.Priority == b.Priority && a.Number < b.Number);
}

/// <summary>
/// What a search notes about the nodes of its grid. It serves one search after the other: an entry counts only in the round that wrote it.
/// </summary>
public sealed class SearchNotes(int nodeCount)
{
    private readonly (int Round, float Cost, GroundNode From)[] reached = new (int, float, GroundNode)[nodeCount];

    public PriorityQueue<GroundNode> Queue { get; } = new(512);

    /// <summary>Searches since the battle began.</summary>
    public int Round { get; private set; }

    /// <summary>
    /// Has to run before the notes are used: untouched entries carry round 0, as Round does until
    /// the first call, and would count as reached. Raising the round outdates the older entries
    /// without touching the array.
    /// </summary>
    public void Begin()
    {
        Round++;
        Queue.Clear();
    }

    public bool IsReached(int place) => reached[place].Round == Round;

    /// <summary>
    /// CostOf and From don't look at the round, so ask IsReached first; the entry may stem from an
    /// earlier search.
    /// </summary>
    public float CostOf(int place) => reached[place].Cost;

    public GroundNode From(int place) => reached[place].From;

    public void Reach(int place, GroundNode from, float cost) => reached[place] = (Round, cost, from);
}

/// <summary>
/// One search for a way over the grid, to be read before the next one begins. It runs from the goal back to the start and is drawn strongly
/// towards it, so the way found is not always the shortest.
/// </summary>
public struct AStarSearch
{
    private const int OverheadCount = 1500;
    private const float SameDirectionSquared = 1e-10f;

    private readonly GroundGrid graph;
    private readonly SearchNotes notes;
    private readonly GroundNode start, goal;
    private bool isOverheadOccurred;

    public AStarSearch(GroundGrid graph, GroundNode startNode, GroundNode goalNode, GroundNodeType canMoveNodeType,
        List<BlockedArea>? blockedAreas, bool checkTSSBlocked)
    {
        this.graph = graph;
        notes = graph.SearchNotes;
        notes.Begin();
        // The ends are swapped, so the links lead from the walker's start to his goal and FindPath
        // needs no reversal.
        start = goalNode;
        goal = startNode;
        // Nothing is noted in this round yet, so after this return FindPath finds no way, unless
        // both ends are the same node.
        if (!graph.IsLayerConnected(startNode.Layer, goalNode.Layer) || (checkTSSBlocked && (startNode.TSSBlocked || goalNode.TSSBlocked)))
            return;
        var queue = notes.Queue;
        queue.Enqueue(start, 0);
        notes.Reach(PlaceOf(start), start, 0);
        var first = FirstDirection();
        for (var count = 0; queue.Count > 0;)
        {
            var current = queue.Dequeue();
            // Going past 1500 nodes doesn't stop the search. The flag matters only in FindPath,
            // when no way was found.
            isOverheadOccurred = ++count > OverheadCount;
            if (current == goal)
                break;
            // A node reached again at lower cost is queued a second time while its old entry
            // stays. When that one comes out, it is read with the newer cost and improves nothing.
            var costSoFar = notes.CostOf(PlaceOf(current));
            for (var i = 0; i < 8; i++)
            {
                if (graph.GetNeighbor(current, goal, (first + i) % 8, canMoveNodeType, checkTSSBlocked) is not GroundNode next
                    || (checkTSSBlocked && next.TSSBlocked))
                    continue;
                var isInArea = false;
                if (blockedAreas is not null && IsShutOff(blockedAreas, next, out isInArea))
                    continue;
                var cost = graph.Cost(current, next, canMoveNodeType);
                // Areas that hold one of the ends stay open but dear: a step of 1 costs 2, with
                // MaxCost as the limit.
                if (isInArea)
                    cost = Math.Min(2 * cost, GroundGrid.MaxCost);
                var total = costSoFar + cost;
                var place = PlaceOf(next);
                if (notes.IsReached(place) && total >= notes.CostOf(place))
                    continue;
                notes.Reach(place, current, total);
                // Heuristic counts nodes, while a stride over two of them costs 1: ten nodes
                // straight ahead count as 10 but cost 5. Hence the strong pull towards the goal.
                queue.Enqueue(next, total + Heuristic(next, goal));
            }
        }
    }

    /// <summary>
    /// The same order as in GroundNodes, so it fits the x * y entries of SearchNotes.
    /// </summary>
    private readonly int PlaceOf(GroundNode node) => node.X + node.Y * graph.X;

    /// <summary>An area is no hindrance to a way that starts or ends in it.</summary>
    private readonly bool IsShutOff(List<BlockedArea> areas, GroundNode node, out bool isInArea)
    {
        isInArea = false;
        foreach (var area in areas)
        {
            if (!area[node])
                continue;
            isInArea = true;
            // An area around one of the ends doesn't close the node, but the loop goes on, as
            // another area over it still may.
            if (!area[start] && !area[goal])
                return true;
        }
        return false;
    }

    /// <summary>
    /// Equal priorities leave in the order they came, so the first direction shapes the way. For a
    /// goal at (+3, +5) the signs (1, 1) have index 1; the search starts at 2 and, going clockwise,
    /// tries the direct direction last. With dx below 0 it starts one before, and the direct one
    /// comes second. (0, 0) is not in Directions, so 4 stands in for it.
    /// </summary>
    private readonly int FirstDirection()
    {
        var (dx, dy) = (goal.X - start.X, goal.Y - start.Y);
        var towards = dx == 0 && dy == 0 ? 4 : Array.IndexOf(GroundGrid.Directions, (Math.Sign(dx), Math.Sign(dy)));
        return (towards + (dx >= 0 ? 1 : 7)) % 8;
    }

    public static int Heuristic(GroundNode? a, GroundNode? b) => a is null || b is null ? 0 : Math.Abs(a.X - b.X) + Math.Abs(a.Y - b.Y);

    /// <summary>From start to goal, both included; empty when there is no way.</summary>
    public List<GroundNode> FindPath()
    {
        var path = new List<GroundNode>();
        FindPath(path);
        return path;
    }

    /// <summary>Fills the caller's list. False when there is no way.</summary>
    public bool FindPath(List<GroundNode> path)
    {
        path.Clear();
        // Only the first node can turn out unreached, for every link was noted in the same round.
        // Entries may lie two nodes apart, because the search takes strides. When both ends are
        // one node, the list holds just that node.
        for (var node = goal; node != start; node = notes.From(PlaceOf(node)))
        {
            if (!notes.IsReached(PlaceOf(node)))
            {
                // After a long, vain search the grid numbers its regions anew, so that later
                // searches between separate regions end at once. Clearing the flag keeps a second
                // read from asking again.
                if (isOverheadOccurred)
                    graph.ProcessPathFindFailOver();
                isOverheadOccurred = false;
                path.Clear();
                return false;
            }
            path.Add(node);
        }
        path.Add(start);
        return true;
    }

    /// <summary>Leaves out the nodes of straight stretches over open ground.</summary>
    public static List<GroundNode>? OptimizePath(List<GroundNode>? path, BattleEntity owner, GroundGrid grid,
        List<BlockedArea>? blockedAreas, bool checkTSSBlocked)
    {
        // Such a short path comes back as the caller's own list, not as a copy.
        if (path is null || path.Count < 2)
            return path;
        var shortened = new List<GroundNode>();
        OptimizePath(path, grid, blockedAreas, checkTSSBlocked, shortened);
        return shortened;
    }

    /// <summary>Fills the caller's list, which is another one than the path.</summary>
    public static void OptimizePath(List<GroundNode> path, GroundGrid grid, List<BlockedArea>? blockedAreas, bool checkTSSBlocked,
        List<GroundNode> shortened)
    {
        shortened.Clear();
        if (path.Count < 2)
        {
            shortened.AddRange(path);
            return;
        }
        shortened.Add(path[0]);
        var anchor = path[0].Position2D;
        var type = path[0].NodeType;
        var previous = Vec2.Zero;
        for (var k = 1; k < path.Count; k++)
        {
            var direction = (path[k].Position2D - anchor).Normalized;
            // A node in the same direction from the anchor as the one before makes no corner, so
            // it is passed over without another look at the ground.
            if ((direction - previous).SqrMagnitude < SameDirectionSquared)
                continue;
            // Both nodes around the break are kept and the later one is the new anchor: with nodes
            // 0 to 4 and the only break at 3, the result is 0, 2, 3, 4.
            if (!IsStraight(grid, anchor, path[k].Position2D, direction, blockedAreas, checkTSSBlocked, ref type))
            {
                if (shortened[^1] != path[k - 1])
                    shortened.Add(path[k - 1]);
                shortened.Add(path[k]);
                anchor = path[k].Position2D;
            }
            previous = direction;
        }
        if (shortened[^1] != path[^1])
            shortened.Add(path[^1]);
    }

    private static bool IsStraight(GroundGrid grid, Vec2 from, Vec2 to, Vec2 direction, List<BlockedArea>? blockedAreas,
        bool checkTSSBlocked, ref GroundNodeType type)
    {
        var way = to - from;
        // The samples lie one gap apart, beginning at from: a way of 4 gaps along a column is
        // asked at 0, 1, 2 and 3 gaps, not at its end.
        var count = Truncate.ToInt32(MathF.Ceiling(Math.Max(MathF.Abs(way.X), MathF.Abs(way.Y)) / grid.Gap));
        for (var i = 0; i < count; i++)
        {
            // Nodes within the stand margin of an obstacle break the line too. Without the check
            // for vehicles, each sample must also have the type of the path's first node.
            if (grid.NearestNode(from + direction * i * grid.Gap) is not
                {
                    NodeType: <= GroundNodeType.WalkAble,
                    CanNotStandByNearObstacles: null
                } node
                || (checkTSSBlocked ? IsNearTSSBlocked(grid, node) : node.NodeType != type) || BlockedArea.IsInAny(blockedAreas, node))
                return false;
            type = node.NodeType;
        }
        return true;
    }

    /// <summary>A vehicle is wide: it cuts no corner right beside what is closed to it.</summary>
    private static bool IsNearTSSBlocked(GroundGrid grid, GroundNode node) =>
        node.TSSBlocked || Array.Exists(GroundGrid.Directions, step => grid[node.X + step.X, node.Y + step.Y] is { TSSBlocked: true });
}
