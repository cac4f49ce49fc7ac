/*
 * Finds a way over the ground grid and thins it out to the points where the walker has to turn.
 * The constructor does the whole search and fills the table of reached nodes, FindPath reads the
 * way from it, and OptimizePath shortens such a list. The queue returns equal priorities in order
 * of arrival, so the order in which neighbours are tried decides between equal ways, and the same
 * grid gives the same path.
 */
using System.Runtime.InteropServices;

namespace Zorv.Battles;

/// The lowest priority leaves first; equal ones in the order in which they came.
public sealed class PriorityQueue<T>(int capacity)
{
    /// <summary>
    /// The framework's queue promises no order among equal priorities, hence the running number as
    /// a second key.
    /// </summary>
    private readonly PriorityQueue<T, (float Priority, int Number)> queue = new(capacity, Order.Instance);
    private int number;

    public int Count => queue.Count;

    public void Enqueue(T item, float priority) => queue.Enqueue(item, (priority, number++));

    public T Dequeue() => queue.Dequeue();

    private sealed class Order : IComparer<(float Priority, int Number)>
    {
        public static readonly Order Instance = new();

        public int Compare((float Priority, int Number) x, (float Priority, int Number) y) =>
            x.Priority < y.Priority ? -1 : x.Priority > y.Priority ? 1 : x.Number.CompareTo(y.Number);
    }
}

/// One search for a way over the grid. It runs from the goal back to the start and is drawn strongly towards it, so the way found is not always the shortest.
public sealed class AStarSearch
{
    /// <summary>
    /// Marks a costly search but doesn't stop it.
    /// </summary>
    private const int OverheadCount = 1500;
    private const float SameDirectionSquared = 1e-10f;

    /// <summary>
    /// For each node, the next one on the way to start and the cost from there. Costs only fall as
    /// better ways turn up.
    /// </summary>
    private readonly Dictionary<GroundNode, (GroundNode From, float Cost)> reached = new(128);
    private readonly GroundGrid graph;
    private readonly GroundNode start, goal;
    private bool isOverheadOccurred;

    public AStarSearch(GroundGrid graph, GroundNode startNode, GroundNode goalNode, GroundNodeType canMoveNodeType, List<BlockedArea>? blockedAreas, bool checkTSSBlocked)
    {
        this.graph = graph;
        graph.PathSearchCount++;
        (start, goal) = (goalNode, startNode);
        // Leaves the table empty, so FindPath finds no way, unless both ends are the same node:
        // then it returns that node alone.
        if (!graph.IsLayerConnected(startNode.Layer, goalNode.Layer) || (checkTSSBlocked && (startNode.TSSBlocked || goalNode.TSSBlocked)))
            return;
        // The first capacity grows with the distance but stays between 128 and 512: a span of 50
        // gives 200.
        var span = Math.Max(Math.Abs(startNode.X - goalNode.X), Math.Abs(startNode.Y - goalNode.Y));
        var queue = new PriorityQueue<GroundNode>(Math.Max(128, Math.Min(4 * span, 512)));
        queue.Enqueue(start, 0);
        reached.Add(start, (start, 0));
        var first = FirstDirection();
        for (var count = 0; queue.Count > 0;)
        {
            var current = queue.Dequeue();
            isOverheadOccurred = ++count > OverheadCount;
            if (current == goal)
                break;
            var costSoFar = reached[current].Cost;
            for (var i = 0; i < 8; i++)
            {
                if (graph.GetNeighbor(current, goal, (first + i) % 8, canMoveNodeType, checkTSSBlocked) is not { } next || (checkTSSBlocked && next.TSSBlocked))
                    continue;
                var isInArea = false;
                if (blockedAreas is not null && IsShutOff(blockedAreas, next, out isInArea))
                    continue;
                var cost = graph.Cost(current, next, canMoveNodeType);
                // Reached only for an area that holds one of the ends: walking there is allowed
                // but costs double, up to the maximum, so the way leaves it early.
                if (isInArea)
                    cost = Math.Min(2 * cost, GroundGrid.MaxCost);
                var total = costSoFar + cost;
                ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(reached, next, out var exists);
                // At equal cost the first way stays. A new entry always gets past this line and is
                // filled below.
                if (exists && total >= known.Cost)
                    continue;
                known = (current, total);
                // A node may be queued again when a cheaper way is found. The older entry does no
                // harm: its costs are read from the table and improve nothing.
                queue.Enqueue(next, total + Heuristic(next, goal));
            }
        }
    }

    /// An area is no hindrance to who starts or ends in it.
    private bool IsShutOff(List<BlockedArea> areas, GroundNode node, out bool isInArea)
    {
        isInArea = false;
        foreach (var area in areas)
        {
            if (!area[node])
                continue;
            isInArea = true;
            // The loop goes on after an area that holds an end, because another one may still shut
            // the node off.
            if (!area[start] && !area[goal])
                return true;
        }
        return false;
    }

    private int FirstDirection()
    {
        var (dx, dy) = (goal.X - start.X, goal.Y - start.Y);
        var towards = dx == 0 && dy == 0 ? 4 : Array.IndexOf(GroundGrid.Directions, (Math.Sign(dx), Math.Sign(dy)));
        // Starts one place beside the direct direction, up or down by the sign of dx: from 2 it is
        // 3 or 1. Adding 7 modulo 8 steps back by one without going below zero.
        return (towards + (dx >= 0 ? 1 : 7)) % 8;
    }

    /// <summary>
    /// Steps along the axes, so a diagonal move counts as two: 3 across and 4 up give 7.
    /// </summary>
    public static int Heuristic(GroundNode? a, GroundNode? b) => a is null || b is null ? 0 : Math.Abs(a.X - b.X) + Math.Abs(a.Y - b.Y);

    /// From start to goal, both included; empty when there is no way.
    public List<GroundNode> FindPath()
    {
        var path = new List<GroundNode>();
        // The search ran backwards, so its goal is the caller's start, and following the table
        // gives the path in walking order without a reversal.
        for (var node = goal; node != start;)
        {
            if (!reached.TryGetValue(node, out var step))
            {
                if (isOverheadOccurred)
                    graph.ProcessPathFindFailOver();
                // Cleared so that a second call doesn't report the same failure again.
                isOverheadOccurred = false;
                return [];
            }
            path.Add(node);
            node = step.From;
        }
        path.Add(start);
        return path;
    }

    /// Leaves out the nodes of straight stretches over open ground.
    public static List<GroundNode>? OptimizePath(List<GroundNode>? path, BattleEntity owner, GroundGrid grid, List<BlockedArea>? blockedAreas, bool checkTSSBlocked)
    {
        // Too short to thin out; the caller gets the same list back, not a copy.
        if (path is null || path.Count < 2)
            return path;
        var shortened = new List<GroundNode> { path[0] };
        // The start of the current stretch, from which each later node is tried in a straight
        // line.
        var anchor = path[0].Position2D;
        var type = path[0].NodeType;
        var previous = Vec2.Zero;
        for (var k = 1; k < path.Count; k++)
        {
            var direction = (path[k].Position2D - anchor).Normalized;
            if ((direction - previous).SqrMagnitude < SameDirectionSquared)
                continue;
            if (!IsStraight(grid, anchor, path[k].Position2D, direction, blockedAreas, checkTSSBlocked, ref type))
            {
                // The line breaks here, so the last node before it and this one are both kept, and
                // a new stretch starts at this one. The check avoids a double entry when the node
                // before was the anchor.
                if (shortened[^1] != path[k - 1])
                    shortened.Add(path[k - 1]);
                shortened.Add(path[k]);
                anchor = path[k].Position2D;
            }
            previous = direction;
        }
        if (shortened[^1] != path[^1])
            shortened.Add(path[^1]);
        return shortened;
    }

    private static bool IsStraight(GroundGrid grid, Vec2 from, Vec2 to, Vec2 direction, List<BlockedArea>? blockedAreas, bool checkTSSBlocked, ref GroundNodeType type)
    {
        var way = to - from;
        // One sample per gap on the longer axis: 3 across and 1 up with a gap of 0.5 give 6,
        // beginning at the anchor.
        var count = Truncate.ToInt32(MathF.Ceiling(Math.Max(MathF.Abs(way.X), MathF.Abs(way.Y)) / grid.Gap));
        for (var i = 0; i < count; i++)
        {
            // Each sample needs a walkable node away from obstacles and outside the blocked areas.
            // Without the TSS check it must also have the type carried along in the reference, so
            // a change of ground ends the stretch.
            if (grid.NearestNode(from + direction * i * grid.Gap) is not { NodeType: <= GroundNodeType.WalkAble, CanNotStandByNearObstacles: null } node
                || (checkTSSBlocked ? node.TSSBlocked : node.NodeType != type) || blockedAreas?.Exists(area => area[node]) == true)
                return false;
            type = node.NodeType;
        }
        return true;
    }
}
