/*
 * Decides whether a character or an obstacle fits at a position and, if not, searches the grid
 * around it. Both TryGet methods hand their own area check to TryGetSpawnableNode, which tries the
 * wanted position and then the nodes that SquareSpiral yields. The area checks ask the grid first,
 * then compare shapes with the obstacles and living characters, and change nothing in the battle.
 */
namespace Zorv.Battles;

// Where somebody or something new fits on the ground.
public static partial class SkillService
{
    /// <summary>
    /// Ring n yields 2n nodes, so a full search looks at 10100 of them and reaches about 50 nodes
    /// to each side.
    /// </summary>
    private const int SearchRings = 100;

    /// <summary>
    /// The ignored entity may be an obstacle or a character, for instance one that already stands
    /// there and would otherwise block itself.
    /// </summary>
    public static bool CanSpawnCharacterArea(Battle battle, float radius, Vec2 position, BattleEntity? ignore = null)
    {
        var circle = new Circle(position, radius);
        if (!battle.Ground.Grid.CanSpawnCharacter(circle))
            return false;
        foreach (var obstacle in battle.GroundObstacles)
            if (!IsGone(obstacle) && obstacle != ignore && obstacle.OBB.Collide(circle))
                return false;
        foreach (var character in battle.AllAliveCharacters)
            if (character != ignore && character.Body.Collision.Collide(circle))
                return false;
        return true;
    }

    /// <summary>A wreck that remains still blocks.</summary>
    private static bool IsGone(GroundObstacle obstacle) => obstacle is { IsDestroyed: true, Data.DestroyType: ObstacleDestroyType.Remove };

    /// <summary>True without a node where the grid has a hole but the position itself fits.</summary>
    public static bool TryGetCharacterSpawnableNode(Battle battle, float radius, Vec2 position, out GroundNode? groundNode,
        BattleEntity? ignore = null) =>
        TryGetSpawnableNode(battle.Ground.Grid, position, place => CanSpawnCharacterArea(battle, radius, place, ignore), out groundNode);

    /// <summary>Its cover points must come to lie on open ground.</summary>
    public static bool CanSpawnObstacleArea(Battle battle, GroundObstacleData obstacleJsonData, Vec2 position, Vec2 direction)
    {
        var (size, scale) = (obstacleJsonData.Size, obstacleJsonData.Scale);
        var box = new OBB(position, direction, size.X * scale.X, size.Y * scale.Y);
        if (!AreOpen(obstacleJsonData.PlayerPoints) || !AreOpen(obstacleJsonData.EnemyPoints) || !battle.Ground.Grid.CanSpawnObstacle(box))
            return false;
        // The new box must also keep off the cover points of standing obstacles, even where the
        // obstacles themselves don't touch it.
        foreach (var obstacle in battle.GroundObstacles)
            if (!IsGone(obstacle) && (obstacle.OBB.Collide(box) || HasPointIn(obstacle.EnemyPoints, box)
                || HasPointIn(obstacle.PlayerPoints, box)))
                return false;
        foreach (var character in battle.AllAliveCharacters)
            if (character.Body.Collision.Collide(box))
                return false;
        // An item's nearest node must stay uncovered; blocked area items are exempt.
        foreach (var item in battle.BattleItems)
            if (item is not BlockedAreaBattleItem && item.NearestGroundNode is GroundNode node && box.Contains(node.Position2D))
                return false;
        return true;

        bool AreOpen(List<Vec2> points)
        {
            foreach (var point in points)
                if (!CheckObstaclePointInWalkableNode(battle,
                    MathHelper.LocalToWorldPosition(new Vec2(point.X * scale.X, point.Y * scale.Y), position, direction)))
                    return false;
            return true;
        }
    }

    private static bool HasPointIn(List<ObstaclePoint> points, OBB box)
    {
        foreach (var point in points)
            if (box.Contains(point.Position2D))
                return true;
        return false;
    }

    public static bool TryGetObstacleSpawnableNode(Battle battle, GroundObstacleData obstacleJsonData, Vec2 position, Vec2 direction,
        out GroundNode? groundNode) =>
        TryGetSpawnableNode(battle.Ground.Grid, position, place => CanSpawnObstacleArea(battle, obstacleJsonData, place, direction),
            out groundNode);

    /// <summary>
    /// A hole in the grid has no node, so the pattern fails and the point counts as closed.
    /// </summary>
    public static bool CheckObstaclePointInWalkableNode(Battle battle, Vec2 position2D) =>
        battle.Ground.Grid.NearestNode(position2D) is { NodeType: GroundNodeType.WalkAble };

    /// <summary>The position itself first, then outwards node by node. When nothing fits, the node holds the last one looked at.</summary>
    private static bool TryGetSpawnableNode(GroundGrid grid, Vec2 position, Func<Vec2, bool> fits, out GroundNode? groundNode)
    {
        var (startX, startY) = grid.NearestNodeLocation(position);
        groundNode = grid[startX, startY];
        // Tests the exact position, although the node handed out is only the nearest one and may
        // lie beside it.
        if (fits(position))
            return true;
        foreach (var (x, y) in SquareSpiral(startX, startY, SearchRings))
        {
            // The spiral doesn't know the bounds of the grid, so the indexes can be negative;
            // where no node comes back, the search goes on.
            groundNode = grid[x, y];
            if (groundNode is not null && fits(groundNode.Position2D))
                return true;
        }
        return false;
    }

    /// <summary>Around the start, which is left out: one to the left, one up, two to the right, two down, and so on.</summary>
    internal static IEnumerable<(int X, int Y)> SquareSpiral(int x, int y, int rings)
    {
        // The sign flips with each ring, and y moves against x. From (0, 0) this yields (-1, 0),
        // (-1, 1), (0, 1), (1, 1), (1, 0), (1, -1). Nodes are produced on demand, so the search
        // stops at the first fit.
        var step = -1;
        for (var ring = 1; ring <= rings; ring++, step = -step)
        {
            for (var i = 0; i < ring; i++)
                yield return (x += step, y);
            for (var i = 0; i < ring; i++)
                yield return (x, y -= step);
        }
    }
}
