/*
 * Picks the place from which the owner attacks and returns the path to it, or null when there is
 * none. FindPathToObstaclePoint tries cover points from the nearest on, FindPathToAttackRangePoint
 * searches rings around the target, and FindPathToAttackRangePointInFormation follows what is left
 * of the beacon's path. Range, blocked areas, line of fire and distance to other characters decide
 * which nodes will do, and AStarSearch then has to reach the chosen one. Results are often the
 * shared lists coverPath, directPath and formationPath, so a later search can change a path that
 * was returned before. Distances are in metres, but attack ranges are whole centimetres.
 */
namespace Zorv.Battles;

// Where to attack from: cover, a free place in range, or a place further along the formation's way.
public sealed partial class PathFinder
{
    private const float Shortest = 1e-10f;
    private const int AttackPasses = 5;

    /// <summary>
    /// Filled anew by FindCover and kept sorted by squared distance from the owner's node.
    /// </summary>
    private readonly List<(float Distance, ObstaclePoint Point, GroundObstacle Obstacle)> covers = [];
    private readonly HashSet<GroundObstacle> takenObstacles = [];
    private readonly List<GroundNode> attackablePlaces = [];

    /// <summary>
    /// Where the owner may stop, which can be narrower than where it may pass: any passable type
    /// below TSSOnly comes down to WalkAble.
    /// </summary>
    private GroundNodeType StandType => passableNodeType < GroundNodeType.TSSOnly ? GroundNodeType.WalkAble : GroundNodeType.TSSOnly;

    private bool IsForNormalAttack => HeroService.IsNormalAttackBehavior(Owner.TargetContainer.BehaviorType);

    /// <summary>In centimetres, to the target's centre and two gaps short of it.</summary>
    private long ReachOf(bool withInitialRate)
    {
        var range = Owner.CurrentTargetSkillRangeWithoutInitialRate;
        // The rate counts in ten-thousandths: 10000 leaves the range whole, 5000 halves it.
        if (withInitialRate)
            range = Truncate.ToInt64(range * Owner.CurrentStat[StatType.InitialWeaponRangeRate] * 0.0001f);
        // A body radius of 0.5, a range of 600 and a grid gap of 0.5 give 50 + 600 - 100 = 550.
        // The two gaps leave room for the rounding of places to nodes, and a very short range ends
        // at zero, not below.
        return Math.Max(0, Truncate.ToInt64((Owner.MainTarget?.BodyRadius ?? 0) * 100 + range - Grid.Gap * 200));
    }

    private static bool IsInRange(GroundNode node, Vec2 target, long range) =>
        Truncate.ToInt64(GroundNode.DistanceSqr(node, target) * 10000) <= range * range;

    private List<GroundNode>? SearchTo(GroundNode node, List<GroundNode> path) => Search(node, passableNodeType, OwnAreas, path);

    /// <summary>
    /// Fills the list it is given and returns that same list, or null without a way. The owner must
    /// have a nearest node.
    /// </summary>
    private List<GroundNode>? Search(GroundNode node, GroundNodeType type, List<BlockedArea>? areas, List<GroundNode> path) =>
        new AStarSearch(Grid, Owner.NearestGroundNode!, node, type, areas, checkTSSBlocked).FindPath(path) ? path : null;

    private bool IsInOwnArea(GroundNode node) => BlockedArea.IsInAny(OwnAreas, node);

    // Cover.

    private List<GroundNode>? FindPathToObstaclePoint(out ObstaclePosition? obstaclePosition)
    {
        obstaclePosition = null;
        if ((!Owner.CanUseObstacleOfKneelMotion && !Owner.CanUseObstacleOfStandMotion) || SectionObstacles is not { Count: > 0 } obstacles
            || Owner.NearestGroundNode is not GroundNode start)
            return null;
        var target = Owner.TargetPosition;
        var reach = ReachOf(IsUseInitialRangeRate && IsForNormalAttack);
        var areas = OwnAreas is { Count: > 0 } own ? own : null;
        // An owner that already stands in a blocked area could not get out if the areas barred its
        // way, so they are dropped for the passage. The goal itself must still lie outside them.
        var passedAreas = BlockedArea.IsInAny(areas, start) ? null : areas;
        FindCover(obstacles, target, start);
        foreach (var (_, point, obstacle) in covers)
        {
            var node = point.GroundNode!;
            // The cheap tests come first and the path search last. The obstacle is handed to the
            // line of fire along with its own point.
            if (BlockedArea.IsInAny(areas, node) || !IsInRange(node, target, reach)
                || !IsLineOfFireBetweenPositions(point.Position2D, target, obstacle)
                || !CanPass(passedAreas, start, node))
                continue;
            // The same start, goal, areas and obstacles failed before, so the search for cover
            // ends here instead of repeating it.
            if (lastFailedPathInfo?.IsSame(start, node, passedAreas, obstacles) == true)
                return null;
            var path = Search(node, Owner.IsJumpable ? GroundNodeType.JumpAble : GroundNodeType.WalkAble, passedAreas, coverPath);
            lastFailedPathInfo = null;
            // A path that ends at another node doesn't reach the cover, and the next candidate
            // gets its turn.
            if (path is null || path[^1] != node)
                continue;
            path.Add(node);
            obstaclePosition = new ObstaclePosition(point, obstacle);
            return path;
        }
        return null;
    }

    private static bool CanPass(List<BlockedArea>? areas, GroundNode start, GroundNode node)
    {
        // One area that can't be got through is enough to rule the node out; without areas the way
        // is free.
        if (areas is not null)
            foreach (var area in areas)
                if (!area.CheckGoThroughAvailable(start, node))
                    return false;
        return true;
    }

    /// <summary>Free points of obstacles between the owner and its target, the nearest first.</summary>
    private void FindCover(List<GroundObstacle> obstacles, Vec2 target, GroundNode start)
    {
        FindTakenObstacles();
        covers.Clear();
        var distance = Vec2.SqrDistance(target, Owner.Position2D);
        // Walks backwards; together with AddCover this puts the later obstacle first when two
        // points are equally near.
        for (var i = obstacles.Count - 1; i >= 0; i--)
        {
            var obstacle = obstacles[i];
            var away = Vec2.SqrDistance(obstacle.Position2D, Owner.Position2D);
            // The obstacle must be no farther from the owner than the target is, and no nearer to
            // the target than to the owner. With the owner at 0 and the target at 10, one at 4
            // will do, but one at 6 won't.
            if (obstacle.IsDestroyed || away > distance || Vec2.SqrDistance(obstacle.Position2D, target) < away
                || !CanStandObstaclePoint(obstacle)
                || takenObstacles.Contains(obstacle) || !OwnerCharacterGroup.IsObstacleInSightOfGroup(obstacle))
                continue;
            // The group's own side of the obstacle. A point without a walkable node, or with no
            // walkable neighbour from which to step onto it, is left out.
            foreach (var point in obstacle.GetGroundPointsForCharacterGroup(OwnerCharacterGroup.GroupTag, false))
                if (point.GroundNode is { NodeType: GroundNodeType.WalkAble } node && !IsInOwnArea(node)
                    && !IsTakenByFriend(obstacle, point)
                    && !IsAllNeighborGroundNodeNotWalkable(node.X, node.Y))
                    AddCover(GroundNode.DistanceSqr(node, start), point, obstacle);
        }
    }

    /// <summary>Behind those that are as near.</summary>
    private void AddCover(float distance, ObstaclePoint point, GroundObstacle obstacle)
    {
        var place = covers.Count;
        // Stops at the first entry that isn't farther, so the list stays sorted: 9 goes into 4, 9,
        // 16 behind the 9 already there.
        while (place > 0 && covers[place - 1].Distance > distance)
            place--;
        covers.Insert(place, (distance, point, obstacle));
    }

    private void FindTakenObstacles()
    {
        takenObstacles.Clear();
        var tag = OwnerCharacterGroup.GroupTag;
        foreach (var other in Battle.AllAliveCharacters)
        {
            if (other == Owner)
                continue;
            // A foe that uses or heads for an obstacle takes it whole. A friend does so only when
            // the group has at most one point there; otherwise the points are judged singly later.
            var isFoe = other.GroupTag != tag;
            if (other.PathFinder?.ObstacleToAttackTarget?.GroundObstacle is GroundObstacle aimedAt
                && (isFoe || aimedAt.GetGroundPointsForCharacterGroup(tag, false).Count <= 1))
                takenObstacles.Add(aimedAt);
            else if (other.LinkedObstacle is GroundObstacle used && (isFoe || used.GetGroundPointsForCharacterGroup(tag, false).Count <= 1))
                takenObstacles.Add(used);
        }
    }

    private bool IsTakenByFriend(GroundObstacle obstacle, ObstaclePoint point)
    {
        // A friend on its way closes just the point it aims at, but one that already hides at the
        // obstacle closes all its points to the owner.
        foreach (var friend in OwnerCharacterGroup.ActiveCharacters)
            if (friend != Owner && (friend.PathFinder?.ObstacleToAttackTarget?.ObstaclePoint == point
                || obstacle.IsObstacleOccupiedByCharacter(friend)))
                return true;
        return false;
    }

    public bool IsAllNeighborGroundNodeNotWalkable(int x, int y)
    {
        // A neighbour that the grid returns as null counts as not walkable.
        foreach (var (dx, dy) in GroundGrid.Directions)
            if (Grid[x + dx, y + dy] is { NodeType: GroundNodeType.WalkAble })
                return false;
        return true;
    }

    // Open ground in range.

    private List<GroundNode>? FindPathToAttackRangePoint()
    {
        if (Owner.NearestGroundNode is not GroundNode start)
            return null;
        var aim = Grid.NearestNode(Owner.TargetPosition);
        // The aim may lie on ground where the owner can't go, so a node to stay on nearby replaces
        // it for the search. The checks of the present place still use the aim itself.
        var target = aim is null || aim.NodeType > passableNodeType ? Grid.FindNearestCanStayNode(Owner.TargetPosition, StandType) : aim;
        if (target is null || lastFailedPathInfo?.IsSame(start, target, OwnAreas, SectionObstacles) == true)
            return null;
        lastFailedPathInfo = null;
        var gap = Owner.PositioningSetting.PositioningGap;
        var reach = ReachOf(IsForNormalAttack);
        var fullReach = ReachOf(false);
        var isInCover = Owner.LinkedObstacle is not null;
        // A moving owner must come within the range with the initial rate, while one that stands
        // may use the full range. With a rate below 10000, it thus doesn't set out again over a
        // small change in distance.
        var isMoving = HeroService.IsMovingBehavior(Owner.CurrentBehavior) && !Owner.IsCurrentActionFinished;
        if (IsAttackablePosition(start, aim, StandType, Squared(isMoving ? reach : fullReach), gap * gap, isInCover))
            return Only(start);
        // Holding on to the former destination while it still serves keeps the owner from
        // switching between equally good places.
        if (Destination is GroundNode held && held != target
            && IsAttackablePosition(held, aim, StandType, Squared(reach), gap * gap, isInCover)
            && SearchTo(held, directPath) is List<GroundNode> again)
            return again;
        var place = FindAttackablePositionToMove(start, target, gap, reach, isInCover);
        // Demands loosen step by step: first the shorter reach with the gap, then the full reach
        // with the gap, and last the full reach with no gap at all.
        if (place is null)
        {
            reach = fullReach;
            place = FindAttackablePositionToMove(start, target, gap, reach, isInCover)
                ?? FindAttackablePositionToMove(start, target, 0, reach, isInCover);
        }
        if (place is not null && place != start && SearchTo(place, directPath) is List<GroundNode> path)
            return path;
        // When nothing better can be reached, the present place will do without any gap, even if
        // others share it.
        if (IsAttackablePosition(start, aim, StandType, Squared(reach), 0, isInCover))
            return Only(start);
        // Remembered so that the next call with the same situation gives up early. The lists are
        // copied, because later changes to the live ones must not alter the record.
        lastFailedPathInfo = new LastFailedPathInfo
        {
            StartNode = start,
            EndNode = target,
            BlockedAreas = [.. OwnAreas ?? []],
            GroundObstacles = [.. SectionObstacles ?? []]
        };
        return null;
    }

    private List<GroundNode> Only(GroundNode node)
    {
        // Empties the shared list first, so a path returned from it earlier is lost.
        directPath.Clear();
        directPath.Add(node);
        return directPath;
    }

    private static long Squared(long number) => number * number;

    public bool IsAttackablePosition(GroundNode? node, GroundNode? target, GroundNodeType checkType, long attackRangeSqr,
        float positioningGapSqr, bool isOwnerInObstacle)
    {
        // On the ground, a node beside an obstacle is refused unless it is also a cover point; for
        // TSSOnly, TSSBlocked decides instead. Air units skip both tests. An owner in cover isn't
        // held to the gap, and the line of fire comes last in the chain.
        if (node is null || target is null || node.NodeType > checkType
            || (!Owner.IsAirUnit && (checkType == GroundNodeType.TSSOnly ? node.TSSBlocked : node.CanNotStandByNearObstacles is not null
                && node.CanStandByNearObstacles is null))
            || Truncate.ToInt64(GroundNode.DistanceSqr(node, target) * 10000) > attackRangeSqr || IsInOwnArea(node)
            || (!isOwnerInObstacle && CheckOtherExistsNear(node, positioningGapSqr)) || !IsLineOfFireBetweenPositions(node, target, null))
            return false;
        // A gap of zero also waives the question whether somebody else has the node.
        return positioningGapSqr <= 0 || !IsTaken(node);
    }

    /// <summary>By another character that stands there or goes there.</summary>
    private bool IsTaken(GroundNode node)
    {
        // Air and ground units don't take places from each other.
        foreach (var other in Battle.AllAliveCharacters)
            if (other != Owner && other.IsAirUnit == Owner.IsAirUnit
                && (other.NearestGroundNode == node || other.PathFinder?.Destination == node))
                return true;
        return false;
    }

    /// <summary>Rings around the target, from the outermost inwards, closer together in each pass.</summary>
    private GroundNode? FindAttackablePositionToMove(GroundNode start, GroundNode target, float positioningGap, long attackRange,
        bool isOwnerInObstacle)
    {
        if (target.NodeType > GroundNodeType.WalkAble && !IsLineOfFireBetweenPositions(target, target, null))
            return null;
        // Places are counted round from the direction of the start, so the first one on each ring
        // faces the owner. When start and target coincide there is no such direction, and the
        // owner's own is used.
        var side = start.Position2D - target.Position2D;
        if (side.SqrMagnitude < Shortest)
            side = Owner.Direction;
        // Rings that lie outside the ground altogether lead to its edge again and again.
        var reach = Math.Min(attackRange * 0.01f, (Grid.X + Grid.Y) * Grid.Gap);
        var distance = GroundNode.DistanceSqr(start, target);
        var found = attackablePlaces;
        found.Clear();
        var gap = positioningGap;
        for (var pass = 0; pass < AttackPasses; pass++)
        {
            // The factors multiply up: a gap of 2 becomes 2, 1.5, 0.75, 0.1875 and finally 0. The
            // last pass therefore accepts places that others hold.
            gap *= 1 - 0.25f * pass;
            var rings = Math.Max(1, Truncate.ToInt32(reach / Grid.Gap));
            for (var ring = 0; ring < rings; ring++)
            {
                // With a reach of 5 and a grid gap of 0.5, there are ten rings with radii from 4.5
                // down to 0.
                var radius = Math.Max(reach - Grid.Gap * (ring + 1), 0);
                // True when the start lies inside the ring, so that going there would mean backing
                // away from the target.
                var isBeyond = radius * radius > distance;
                // One place per gap along the circumference: radius 4.5 and gap 1 give 28 places,
                // at 0, 12, 25 degrees and so on after truncation.
                var count = Math.Max(1, Truncate.ToInt32(radius * 6.28318f / Math.Max(Grid.Gap, gap)));
                var step = 360f / count;
                for (var k = 0; k < count; k++)
                {
                    var place = Grid.NearestNode(target.Position2D + MathHelper.RotateDegree(side,
                        Truncate.ToInt32(step * k)).Normalized * radius);
                    if (place is null || !Grid.IsLayerConnected(place.Layer, start.Layer)
                        || !IsAttackablePosition(place, target, StandType, Squared(attackRange), gap * gap, isOwnerInObstacle))
                        continue;
                    var isFarther = GroundNode.DistanceSqr(start, place) > distance;
                    // On the outermost ring, with the start outside it, the first fit is taken at
                    // once, as it lies nearest to the direction of the owner.
                    if (ring == 0 && !isBeyond && !isFarther)
                        return place;
                    found.Add(place);
                    isBeyond |= isFarther;
                }
                // As long as a ring or one of its places is beyond, candidates from further rings
                // are collected too, and Best chooses among them.
                if (!isBeyond && found.Count > 0)
                    return Best(found, start, target);
            }
            if (found.Count > 0)
                return Best(found, start, target);
        }
        return null;
    }

    /// <summary>Near the start and far from the target; differences below one square metre don't count.</summary>
    private static GroundNode Best(List<GroundNode> found, GroundNode start, GroundNode target)
    {
        var best = found[0];
        // A node replaces the best only if its key is lower by at least 1: from -7, a key of -7.5
        // changes nothing, but -8 does. Among near equals the earlier find stays, so the order of
        // the list matters.
        foreach (var node in found)
            if (Truncate.ToInt32(Key(best) - Key(node)) > 0)
                best = node;
        return best;

        float Key(GroundNode node) => GroundNode.DistanceSqr(start, node) - GroundNode.DistanceSqr(target, node);
    }

    // Along the formation's way.

    private List<GroundNode>? FindPathToAttackRangePointInFormation()
    {
        if (OwnerCharacterGroup.FindFormationBeacon(Owner) is not GroundFormationBeacon beacon
            || Grid.NearestNode(Owner.TargetPosition) is not GroundNode target)
            return null;
        var ratio = beacon.GetPositionRatioInFormationBeaconPath();
        if (beacon.PathList is not List<GroundNode> way)
            return null;
        // At a ratio of 0.5 on a way of 10 nodes, 5 are passed and the last 5 remain. At the
        // start, the whole way is copied.
        var passed = Truncate.ToInt32(ratio * way.Count);
        var path = passed > 0 && passed < way.Count ? way.GetRange(passed, way.Count - passed) : [.. way];
        var reach = ReachOf(IsForNormalAttack);
        var setting = Owner.PositioningSetting;
        // When the whole way is passed, the loop starts past the end and doesn't run, which leads
        // straight to the search around the target.
        for (var i = passed < way.Count ? 0 : passed; i < path.Count; i++)
        {
            var node = path[i];
            if (!IsInRange(node, target.Position2D, reach) || node.NodeType > StandType || (checkTSSBlocked && node.TSSBlocked)
                || IsInOwnArea(node)
                || IsTaken(node) || IsObstacleUnableToUseExistsNear(node) || !IsLineOfFireBetweenPositions(node, target, null))
                continue;
            // If only the last node fits, what remains of the way already leads there and needs no
            // new search.
            if (i == path.Count - 1)
                return path;
            // Somebody stands too close to the node, so a place on an arc around the target is
            // tried; without one, the node is used all the same.
            if (CheckOtherExistsNear(node, setting.PositioningGapSqr)
                && FindNewPositionWithGap(node, target, setting.PositioningGap, setting.PositioningGapSqr,
                    reach) is List<GroundNode> beside)
                return beside;
            // An empty path stands for a failed search here, so this branch never returns null.
            return SearchTo(node, formationPath) ?? [];
        }
        var limit = reach * 0.01f;
        return FindNewPositionOutOfCircleWithGap(target, target, Grid.Gap * 4, setting.PositioningGap, setting.PositioningGapSqr, StandType,
            OwnAreas, limit * limit, true);
    }

    // Places around a taken one. Both walk arcs on both sides, beginning where the owner comes from.

    private static float Angle(Vec2 u, Vec2 v)
    {
        // A vector without length has no direction and gives 0. The clamp is needed because
        // rounding can push the quotient just past 1, for which Acos returns NaN.
        var length = Math.Sqrt((double)u.SqrMagnitude * v.SqrMagnitude);
        return length < 1e-15 ? 0 : (float)(Math.Acos(Math.Clamp(Vec2.Dot(u, v) / length, -1, 1)) * 57.29578);
    }

    /// <summary>Away from the side on which the centre lies.</summary>
    private float Turn(float step, Vec2 place, Vec2 center)
    {
        var (u, v) = (place - Owner.Position2D, center - Owner.Position2D);
        // The sign of the cross product tells on which side the centre lies. As both signs are
        // tried for each angle, this only settles which side comes first.
        return u.X * v.Y - u.Y * v.X >= 0 && Angle(u, v) > 0 ? -step : step;
    }

    private Vec2 TowardsOwner(Vec2 center, float radius)
    {
        var side = (Owner.Position2D - center).Normalized * radius;
        // An owner right at the centre has no side of its own, so its direction is used.
        return side.SqrMagnitude < Shortest ? Owner.Direction * radius : side;
    }

    private List<GroundNode>? FindNewPositionWithGap(GroundNode start, GroundNode target, float positioningGap, float positioningGapSqr,
        long attackRange)
    {
        var reach = attackRange * 0.01f;
        var length = (start.Position2D - target.Position2D).Magnitude;
        for (var pass = 0; pass < 2; pass++)
        {
            if (pass == 1)
            {
                positioningGap *= 0.75f;
                positioningGapSqr = positioningGap * positioningGap;
            }
            // For a reach of 10 and a length of 8, the first pass searches from 8 down to 6. The
            // second begins at 9 and goes down to 2 at most, with three quarters of the gap.
            var outer = pass == 0 && length > 0.75f * reach && length < 0.9f * reach ? length : 0.9f * reach;
            var inner = Math.Min(length, (pass == 0 ? 0.6f : 0.2f) * reach);
            // About a sixth of the angle that the gap spans at the outer radius: a gap of 2 at
            // radius 8 spans 14 degrees and gives a step of 2.3.
            var step = 0.166f * Angle(new Vec2(0, outer), new Vec2(positioningGap, outer));
            // No gap means no angle, and the step is a divisor further down.
            if (step <= 0)
                continue;
            var turn = Turn(step, start.Position2D, target.Position2D);
            var stride = Math.Max(1, Truncate.ToInt32((outer - inner) * 0.2f));
            var rings = Truncate.ToInt32((outer - inner) / Grid.Gap);
            for (var ring = 0; ring < rings; ring += stride)
            {
                var radius = outer - Grid.Gap * ring;
                // Carried into the second pass, where the last radius tried also limits the inner
                // one.
                length = radius;
                var side = TowardsOwner(target.Position2D, radius);
                var count = Truncate.ToInt32((pass == 0 ? 90 : 150) + ring / (float)rings * 30 / step * 0.5f);
                // Begins at 1, so the spot exactly towards the owner isn't tried, only those to
                // either side of it. The first place that passes all tests and can be reached
                // wins.
                for (var j = 1; j <= count; j++)
                    for (var sign = 1; sign >= -1; sign -= 2)
                        if (Grid.NearestNode(target.Position2D + MathHelper.RotateDegree(side,
                            j * Truncate.ToInt32(sign * turn))) is GroundNode place
                            && place.NodeType <= StandType && !(checkTSSBlocked && place.TSSBlocked) && !IsInOwnArea(place)
                            && IsInRange(place, target.Position2D, attackRange)
                            && !CheckOtherExistsNear(place, positioningGapSqr) && IsLineOfFireBetweenPositions(place, target, null)
                            && SearchTo(place, formationPath) is List<GroundNode> path)
                            return path;
            }
        }
        return null;
    }

    public List<GroundNode>? FindNewPositionOutOfCircleWithGap(GroundNode current, GroundNode circleCenter, float radius,
        float positioningGap, float positioningGapSqr, GroundNodeType canMoveType, List<BlockedArea>? blockedAreas, float maxDistanceSqr,
        bool checkFireLine)
    {
        // The rings go outwards here, from the radius to one and a half times it. A radius of 2
        // with a grid gap of 0.5 gives rings at 2 and 2.5.
        var outer = radius * 1.5f;
        for (var pass = 0; pass < 2; pass++)
        {
            // The second pass walks the same rings with a smaller gap and finer steps.
            if (pass == 1)
            {
                positioningGap *= 0.75f;
                positioningGapSqr = positioningGap * positioningGap;
            }
            var step = 0.166f * Angle(new Vec2(0, outer), new Vec2(positioningGap, outer));
            if (step <= 0)
                continue;
            var turn = Turn(step, current.Position2D, circleCenter.Position2D);
            var stride = Math.Max(1, Truncate.ToInt32((outer - radius) * 0.2f));
            var rings = Truncate.ToInt32((outer - radius) / Grid.Gap);
            for (var ring = 0; ring < rings; ring += stride)
            {
                // The ring is drawn around circleCenter, but maxDistanceSqr and the line of fire
                // are measured from current. The place must avoid the given blockedAreas, while
                // the path avoids the owner's own. Each search gets a new list, so the result
                // isn't overwritten later.
                var side = TowardsOwner(circleCenter.Position2D, Grid.Gap * ring + radius);
                var count = Truncate.ToInt32(ring / (float)rings * 30 / step * 0.5f + 360);
                for (var j = 1; j <= count; j++)
                    for (var sign = 1; sign >= -1; sign -= 2)
                        if (Grid.NearestNode(circleCenter.Position2D + MathHelper.RotateDegree(side,
                            j * Truncate.ToInt32(sign * turn))) is GroundNode place
                            && GroundNode.DistanceSqr(place, current) <= maxDistanceSqr && !BlockedArea.IsInAny(blockedAreas, place)
                            && place.NodeType <= StandType && !(checkTSSBlocked && place.TSSBlocked)
                            && !CheckOtherExistsNear(place, positioningGapSqr)
                            && (!checkFireLine || IsLineOfFireBetweenPositions(place, current, null))
                            && Search(place, canMoveType, OwnAreas, []) is List<GroundNode> path)
                            return path;
            }
        }
        return null;
    }
}
