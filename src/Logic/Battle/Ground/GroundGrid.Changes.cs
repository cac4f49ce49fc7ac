/*
 * Rewrites nodes when obstacles come and go or a shape of ground is opened, closed or reset, and
 * keeps the region numbers that let a search give up early. Setting and resetting an obstacle work
 * on the same window of nodes and mirror each other. Opened ground joins regions through
 * connectedLayerMapping, while closing ground splits none. A cut therefore shows only when a long
 * search fails: FindPath then calls ProcessPathFindFailOver, which counts the regions anew, and
 * removing an obstacle repeats the count while that mode is on.
 */
namespace Zorv.Battles;

// What obstacles and the stage's script make of the ground, and which parts of it are connected.
public sealed partial class GroundGrid
{
    /// <summary>No character should stop this close to an obstacle, all round.</summary>
    private const float StandMargin = 1.2f;
    private const float TSSMargin = 2;

    /// <summary>Groups of regions that opened ground has joined.</summary>
    private readonly List<HashSet<sbyte>> connectedLayerMapping = [];

    /// <summary>Rises with everything that can change a way over the ground.</summary>
    public int Revision { get; private set; }

    /// <summary>The regions were counted anew after a search that ran too long.</summary>
    public bool PathFindFailOverOn { get; set; }

    /// <summary>
    /// Width and height are full lengths, so a margin is shared by two sides: 1.2 adds 0.6 on each.
    /// </summary>
    private static OBB Grow(OBB box, float margin) => new(box.Center, box.Forward, box.Width + margin, box.Height + margin);

    /// <summary>With the check, an obstacle set against a wall leaves the way along the wall open.</summary>
    public void SetNodeInObstacleArea(GroundObstacle obstacle, bool checkNeighborGroundNodeWall)
    {
        Revision++;
        var box = obstacle.OBB;
        var outer = Grow(box, StandMargin);
        var near = checkNeighborGroundNodeWall ? ObstaclesNear(obstacle, outer) : null;
        // Obstacles that a vehicle can crash through block none: blocked stays null and
        // TSSBlockedOBB is not touched. For the others the grown box is also stored on the
        // obstacle.
        var blocked = obstacle.IsCrashByTSS ? null : obstacle.TSSBlockedOBB = Grow(box, TSSMargin);
        foreach (var node in Window(outer))
        {
            // Closed nodes keep their type and get no marks, so walls of the map stay walls under
            // an obstacle.
            if (node.NodeType == GroundNodeType.NotWalkAble)
                continue;
            if (box.Contains(node.Position2D))
            {
                if (near is not null && IsNeighborGroundNodeWall(node, near))
                {
                    node.NodeType = GroundNodeType.WalkAble;
                    continue;
                }
                // The order decides when both flags are set: JumpAble wins over TSSOnly. Data must
                // be present once a node lies in the box.
                node.NodeType = obstacle.Data!.JumpAble ? GroundNodeType.JumpAble
                    : obstacle.IsCrashByTSS ? GroundNodeType.TSSOnly : GroundNodeType.NotWalkAble;
            }
            else if (outer.Contains(node.Position2D))
            {
                (node.CanNotStandByNearObstacles ??= []).Add(obstacle);
            }
            if (blocked?.Contains(node.Position2D) == true)
                node.TSSBlocked = true;
        }
        // Runs after the nodes have their new types, as FindNearestCanStayNode reads them. Whoever
        // is assigned to a node now under the obstacle gets the nearest one where staying is
        // allowed.
        foreach (var character in obstacle.Battle?.AllAliveCharacters ?? [])
            if (character.NearestGroundNode is GroundNode node && box.Contains(node.Position2D))
                character.SetNearestGroundNode(FindNearestCanStayNode(node.Position2D, GroundNodeType.WalkAble));
        foreach (var point in obstacle.PlayerPoints)
            Allow(point);
        foreach (var point in obstacle.EnemyPoints)
            Allow(point);

        void Allow(ObstaclePoint point)
        {
            // The mark outweighs CanNotStandByNearObstacles in CanStay, so cover points can be
            // used despite the margin. Only nodes still open get it.
            if (point.GroundNode is { NodeType: GroundNodeType.WalkAble } node)
                (node.CanStandByNearObstacles ??= []).Add(obstacle);
        }
    }

    private static List<GroundObstacle> ObstaclesNear(GroundObstacle obstacle, OBB outer)
    {
        // The obstacle itself is in the list because its nodes are closed one after the other
        // during the loop, and those already closed must not pass for a wall.
        var near = new List<GroundObstacle> { obstacle };
        foreach (var other in obstacle.Battle?.RuntimeObstacles ?? [])
            if (other != obstacle && other.OBB.Intersects(outer))
                near.Add(other);
        return near;
    }

    private bool IsNeighborGroundNodeWall(GroundNode node, List<GroundObstacle> near)
    {
        foreach (var (dx, dy) in Directions)
        {
            // The border of the grid and holes in it count as walls. A closed neighbour does so
            // only when none of the near obstacles covers it.
            if (this[node.X + dx, node.Y + dy] is not GroundNode neighbor)
                return true;
            if (neighbor.NodeType == GroundNodeType.NotWalkAble && !near.Exists(obstacle => obstacle.OBB.Contains(neighbor.Position2D)))
                return true;
        }
        return false;
    }

    /// <summary>Other obstacles over the same nodes are not asked.</summary>
    public void ResetNodeInObstacleArea(GroundObstacle obstacle)
    {
        Revision++;
        var box = obstacle.OBB;
        var outer = Grow(box, StandMargin);
        var blocked = obstacle.IsCrashByTSS ? null : obstacle.TSSBlockedOBB = Grow(box, TSSMargin);
        // The nodes of the cover points are reached through the points themselves, whether or not
        // they lie in the window below.
        foreach (var point in obstacle.PlayerPoints)
            Forget(point.GroundNode);
        foreach (var point in obstacle.EnemyPoints)
            Forget(point.GroundNode);
        foreach (var node in Window(outer))
        {
            if (box.Contains(node.Position2D))
                node.NodeType = node.OriginalNodeType;
            if (outer.Contains(node.Position2D))
                node.CanNotStandByNearObstacles = Without(node.CanNotStandByNearObstacles, obstacle);
            if (blocked?.Contains(node.Position2D) == true)
                node.TSSBlocked = false;
        }
        // Comes last, because counting the regions reads the node types that were just restored.
        if (PathFindFailOverOn)
            ProcessPathFindFailOverObstacleRemoved();

        void Forget(GroundNode? node)
        {
            if (node is null)
                return;
            node.CanNotStandByNearObstacles = Without(node.CanNotStandByNearObstacles, obstacle);
            node.CanStandByNearObstacles = Without(node.CanStandByNearObstacles, obstacle);
        }
    }

    private static HashSet<GroundObstacle>? Without(HashSet<GroundObstacle>? obstacles, GroundObstacle obstacle)
    {
        // An emptied set becomes null, since CanStay and the straightening of paths test for null
        // and not for a count.
        obstacles?.Remove(obstacle);
        return obstacles is { Count: > 0 } ? obstacles : null;
    }

    public void ChangeNodeInShape(OBB box, GroundNodeType type, bool isResetToOriginal) => ChangeNodes(box, box, type, isResetToOriginal);

    /// <summary>
    /// The square around the circle only chooses the window; the circle itself decides which nodes
    /// change.
    /// </summary>
    public void ChangeNodeInShape(Circle circle, GroundNodeType type, bool isResetToOriginal) =>
        ChangeNodes(new OBB(circle.Center, circle.Forward, 2 * circle.Radius, 2 * circle.Radius), circle, type, isResetToOriginal);

    /// <summary>Opened ground joins the regions around it.</summary>
    private void ChangeNodes(OBB box, Shape shape, GroundNodeType type, bool isResetToOriginal)
    {
        Revision++;
        // Only opening ground collects neighbours. When ground is closed or reset, layers stays
        // empty and the method ends before any regions are joined.
        var opens = type == GroundNodeType.WalkAble && !isResetToOriginal;
        var changed = new List<GroundNode>();
        var layers = new List<sbyte>();
        foreach (var node in Window(box))
        {
            if (!IsInside(node.Position2D))
                continue;
            node.NodeType = isResetToOriginal ? node.OriginalNodeType : type;
            if (isResetToOriginal)
                node.Layer = node.OriginalLayer;
            if (!opens)
                continue;
            changed.Add(node);
            // Neighbours inside the shape are left out, as they are being changed as well; the
            // regions to join are those that touch it from outside.
            foreach (var (dx, dy) in Directions)
                if (this[node.X + dx, node.Y + dy] is GroundNode neighbor && neighbor.NodeType != GroundNodeType.NotWalkAble
                    && !IsInside(neighbor.Position2D) && !layers.Contains(neighbor.Layer))
                    layers.Add(neighbor.Layer);
        }
        if (layers.Count == 0)
            return;
        // One number is enough for the opened nodes: if they touch regions 1 and 4, they become 1,
        // and the group {1, 4} ties both together.
        foreach (var node in changed)
            node.Layer = layers[0];
        AddToLayerConnection(layers);

        bool IsInside(Vec2 position) => box.Contains(position) && (ReferenceEquals(shape, box) || shape.Contains(position));
    }

    private void AddToLayerConnection(List<sbyte> layers)
    {
        // Groups are kept free of overlap, so IsLayerConnected has to find both numbers in a
        // single one. With {1, 2} and {3, 4} on record, joining 2 and 3 leaves {1, 2, 3, 4}. Going
        // backwards keeps the indices right while groups are removed.
        var connected = new HashSet<sbyte>(layers);
        for (var i = connectedLayerMapping.Count - 1; i >= 0; i--)
        {
            if (!connectedLayerMapping[i].Overlaps(layers))
                continue;
            connected.UnionWith(connectedLayerMapping[i]);
            connectedLayerMapping.RemoveAt(i);
        }
        connectedLayerMapping.Add(connected);
    }

    /// <summary>
    /// True doesn't promise a way, since obstacles may have cut a region in two; false lets the
    /// search end before it starts.
    /// </summary>
    public bool IsLayerConnected(sbyte layerA, sbyte layerB)
    {
        if (layerA == layerB)
            return true;
        foreach (var connected in connectedLayerMapping)
            if (connected.Contains(layerA) && connected.Contains(layerB))
                return true;
        return false;
    }

    public void ProcessPathFindFailOver()
    {
        // Once the mode is on, further failed searches don't count again; that waits until an
        // obstacle is removed.
        if (PathFindFailOverOn)
            return;
        // The groups speak of the old numbers and would join the wrong regions after the new
        // count.
        connectedLayerMapping.Clear();
        CreateNodeLayer();
        PathFindFailOverOn = true;
    }

    public void ProcessPathFindFailOverObstacleRemoved()
    {
        connectedLayerMapping.Clear();
        // The mode ends when a count changes no number, which means that the regions have settled.
        if (!CreateNodeLayer())
            PathFindFailOverOn = false;
    }

    /// <summary>
    /// Numbers the connected regions; true when any node changed its number. A node without neighbours keeps the one it has.
    /// </summary>
    private bool CreateNodeLayer()
    {
        // Each seed starts a flood over all eight directions, with a stack instead of recursion,
        // so large regions can't exhaust the call stack. Everything but NotWalkAble belongs to a
        // region, including ground that only some may cross. OriginalLayer is left alone.
        Revision++;
        var visited = new HashSet<GroundNode>();
        var open = new Stack<GroundNode>();
        sbyte layer = 1;
        var hasChanged = false;
        for (var x = 0; x < X; x++)
            for (var y = 0; y < Y; y++)
            {
                if (this[x, y] is not GroundNode seed || seed.NodeType == GroundNodeType.NotWalkAble || visited.Contains(seed))
                    continue;
                open.Push(seed);
                while (open.TryPop(out var node))
                    foreach (var (dx, dy) in Directions)
                    {
                        if (this[node.X + dx, node.Y + dy] is not GroundNode neighbor || neighbor.NodeType == GroundNodeType.NotWalkAble)
                            continue;
                        // Compared before the number is written. A node seen again in the same
                        // flood already has it and changes nothing.
                        hasChanged |= neighbor.Layer != layer;
                        neighbor.Layer = layer;
                        if (visited.Add(neighbor))
                            open.Push(neighbor);
                    }
                // The number wraps from 127 to -128 instead of throwing. A seed without neighbours
                // uses one up too.
                unchecked { layer++; }
            }
        return hasChanged;
    }
}
