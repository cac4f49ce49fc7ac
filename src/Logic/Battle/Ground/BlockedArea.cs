/*
 * Keeps the nodes covered by a circle and tells whether a way may lead through it. The constructor
 * marks the nodes once, and the indexers answer from these marks, which AStarSearch asks both in
 * its search and when it straightens a path. SetGoThroughBlocked looks outwards along four axes
 * and stores what it finds; CheckGoThroughAvailable holds that against the direction of a way.
 */
namespace Zorv.Battles;

/// <summary>A circle on the ground that one side's members walk around, or through, depending on the room beside it.</summary>
public sealed class BlockedArea
{
    private const int LongestWalk = 999;
    private const float SmallestLength = 1e-15f;

    private readonly BlockedAreaBattleItem owner;
    /// <summary>
    /// Axis 0 is +Y, and each further one is turned by 45 degrees, so axis 2 lies along X.
    /// </summary>
    private readonly bool[] goThroughDirectionBlocked = new bool[4];
    private readonly int startX, startY, endX, endY;
    /// <summary>
    /// True marks a node within the radius. The end columns and rows are excluded: radius 1 at a
    /// gap of 0.5 gives an extent of 3 and thus 6 by 6 entries.
    /// </summary>
    private readonly bool[,] gridNonBlocked;

    public BlockedArea(BlockedAreaBattleItem owner, GroundGrid grid, Circle circle, List<BlockedArea>? otherAreas)
    {
        this.owner = owner;
        Circle = circle;
        var (x, y) = grid.NearestNodeLocation(circle.Center);
        var extent = (int)Math.Round((double)(circle.Radius * grid.OnePerGap)) + 1;
        startX = x - extent;
        endX = x + extent;
        startY = y - extent;
        endY = y + extent;
        gridNonBlocked = new bool[2 * extent, 2 * extent];
        for (var i = 0; i < 2 * extent; i++)
            for (var j = 0; j < 2 * extent; j++)
                gridNonBlocked[i, j] = GroundNode.DistanceSqr(grid[startX + i, startY + j], circle.Center) <= circle.Radius * circle.Radius;
        SetGoThroughBlocked(grid, otherAreas);
    }

    public Circle Circle { get; set; }

    public bool this[GroundNode node] => this[node.X, node.Y];

    public bool this[int x, int y] => x >= startX && x < endX && y >= startY && y < endY && gridNonBlocked[x - startX, y - startY];

    public static bool IsInAny(List<BlockedArea>? areas, GroundNode node)
    {
        if (areas is not null)
            foreach (var area in areas)
                if (area[node])
                    return true;
        return false;
    }

    /// <summary>For each of four axes: whether walls stand at both ends, so that the area plugs the passage across it.</summary>
    public void SetGoThroughBlocked(GroundGrid grid, List<BlockedArea>? otherAreas)
    {
        var axis = Vec2.Up;
        for (var i = 0; i < 4; i++)
        {
            goThroughDirectionBlocked[i] = IsWalled(grid, axis, otherAreas) && IsWalled(grid, -axis, otherAreas);
            axis = MathHelper.RotateDegree(axis, -45);
        }
    }

    /// <summary>
    /// A single open node anywhere on the line means it is not walled. A hole counts as a wall.
    /// Past the border NearestNode keeps giving border nodes, so LongestWalk is what ends the walk
    /// there.
    /// </summary>
    private bool IsWalled(GroundGrid grid, Vec2 direction, List<BlockedArea>? otherAreas)
    {
        for (var step = 1; step <= LongestWalk; step++)
        {
            if (grid.NearestNode(Circle.Center + direction * (Circle.Radius + grid.Gap * step)) is not GroundNode node)
                return true;
            if (node.NodeType == GroundNodeType.WalkAble && GroundNode.DistanceSqr(node, Circle.Center) >= Circle.Radius * Circle.Radius
                && otherAreas?.Exists(area => area[node]) != true)
                return false;
        }
        return true;
    }

    /// <summary>
    /// Until the next SetGoThroughBlocked, CheckGoThroughAvailable then answers true.
    /// </summary>
    public void ResetGoThroughBlocked() => Array.Clear(goThroughDirectionBlocked);

    /// <summary>The axis along the way doesn't matter; the one across it and both diagonals must not be plugged.</summary>
    public bool CheckGoThroughAvailable(GroundNode start, GroundNode end)
    {
        if (this[start])
            return true;
        var way = end.Position2D - start.Position2D;
        var length = MathF.Sqrt(way.SqrMagnitude);
        // Rounding could push the quotient past 1, where Acos gives NaN, hence the clamp. A way
        // without length counts as angle 0, which avoids dividing by zero.
        var angle = length < SmallestLength ? 0 : (float)Math.Acos(MathHelper.Clamp(way.Y / length, -1, 1)) * 57.29578f;
        // A way along +X has 90 degrees: 90 / 45 + 2 is 4, so axes 0, 1 and 3 are asked and axis
        // 2, its own, is left out.
        var across = Truncate.ToInt32(angle / 45 + 2);
        return !goThroughDirectionBlocked[across % 4] && !goThroughDirectionBlocked[(across + 1) % 4]
            && !goThroughDirectionBlocked[(across + 3) % 4];
    }

    public void Expire() => owner.Expire();
}
