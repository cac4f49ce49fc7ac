/*
 * Picks the place a character attacks from and holds on to the path there. GetPathToAttackTarget
 * drives it: if the kept path no longer serves, it searches for cover, then for a point in attack
 * range, then for one in formation, lets Choose weigh the results and stores the winner with its
 * cover. Battle events run no search themselves; they set flags and drop remembered failures, and
 * the next call acts on them through IsRefreshPathToTargetRequired. The crowding checks also read
 * the path and cover of other characters' path finders, so this state matters beyond its owner.
 */
namespace Zorv.Battles;

/// <summary>A cover point and its obstacle.</summary>
public sealed record ObstaclePosition(ObstaclePoint ObstaclePoint, GroundObstacle GroundObstacle);

/// <summary>A search that found nothing. The same one needn't run again until something has changed.</summary>
public sealed class LastFailedPathInfo
{
    public GroundNode? StartNode { get; init; }
    public GroundNode? EndNode { get; init; }
    public List<BlockedArea>? BlockedAreas { get; init; }
    public List<GroundObstacle>? GroundObstacles { get; init; }

    /// <summary>
    /// Nodes must be equal, while a null list and an empty one count as the same, so a search
    /// without blocked areas matches whichever way the caller expresses "none".
    /// </summary>
    public bool IsSame(GroundNode? startNode, GroundNode? endNode, List<BlockedArea>? blockedAreas,
        List<GroundObstacle>? groundObstacles) =>
        StartNode == startNode && EndNode == endNode && IsAlike(BlockedAreas, blockedAreas) && IsAlike(GroundObstacles, groundObstacles);

    private static bool IsAlike<T>(List<T>? remembered, List<T>? given) =>
        (remembered?.Count ?? 0) == (given?.Count ?? 0)
        && (remembered is null || given is not { Count: > 0 } || given.Exists(remembered.Contains));
}

/// <summary>
/// Finds where a character can attack its target from, and the way there. The path is kept until something on it changes.
/// </summary>
public sealed partial class PathFinder
{
    private readonly GroundNodeType passableNodeType;
    private readonly bool checkTSSBlocked;
    /// <summary>
    /// Holds everything a blocked result is looked up by. The own obstacle and the skill's apply
    /// type belong in the key because Blocks can answer differently for each.
    /// SetDirtyBitToUpdatePath empties the set, as an obstacle change may open a line.
    /// </summary>
    private readonly HashSet<(GroundNode, GroundNode, GroundObstacle?, SkillApplyType)> lineOfFireFailed = [];
    private readonly bool isFireLineCheckMyObstacle, isFireLineCheckAllyObstacle, isFireLineCheckEnemyObstacle,
        isFireLineCheckEmptyObstacle;
    /// <summary>
    /// Where target and owner stood when the last search began. They are compared with the present
    /// nodes to tell whether the path has gone stale.
    /// </summary>
    private GroundNode? lastTargetPosition, lastOwnerPosition;
    private bool isObstacleChanged;

    /// <summary>The chosen cover is gone.</summary>
    private bool isNeedToFindAnotherObstacle;

    /// <summary>Somebody has stopped where the path leads.</summary>
    private Character? characterAtLastGroundNode;
    private LastFailedPathInfo? lastFailedPathInfo;
    private List<GroundNode>? pathToAttackTarget;

    // One list for each kind of place to attack from, and one for the path that was chosen: searches fill them again and again.
    private readonly List<GroundNode> coverPath = [], directPath = [], formationPath = [], chosenPath = [];
    /// <summary>
    /// Overwritten by each line check to save an allocation, so its ends mean nothing once a check
    /// has returned, and two checks must not overlap.
    /// </summary>
    private readonly LineSegment fireLine = new(Vec2.Zero, Vec2.Zero);

    public PathFinder(Battle battle, CharacterGroup ownerCharacterGroup, Character owner)
    {
        Battle = battle;
        OwnerCharacterGroup = ownerCharacterGroup;
        Owner = owner;
        passableNodeType = owner.PassableNodeType;
        checkTSSBlocked = owner.CheckTSSBlocked;
        lastOwnerPosition = owner.NearestGroundNode;
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.ObstacleDestroyed += Battle_ObstacleChanged;
        battle.ObstacleGroundNodeChanged += Battle_ObstacleChanged;
        battle.BattleEntityNodeChanged += CheckTargetPositionOccupied;
        battle.ObstacleStateChanged += Battle_ObstacleStateChanged;
        // The four rules are read once here, so Blocks works with the values from construction for
        // the whole life of the path finder.
        var checks = DataManager.Need<CharacterData>().GetObstacleFireLineCheckData();
        isFireLineCheckMyObstacle = checks.MyObstacleFireLineCheck;
        isFireLineCheckAllyObstacle = checks.AllyObstacleFireLineCheck;
        isFireLineCheckEnemyObstacle = checks.EnemyObstacleFireLineCheck;
        isFireLineCheckEmptyObstacle = checks.EmptyObstacleFireLineCheck;
        IsUseInitialRangeRate = ConstData.CombatData.UseInitialRangeForCoverMove;
    }

    public Battle Battle { get; }
    public CharacterGroup OwnerCharacterGroup { get; }
    public Character Owner { get; }

    /// <summary>A move action follows the path.</summary>
    public bool IsPathUsed { get; set; }
    public bool IsUseInitialRangeRate { get; }
    public IReadOnlyList<GroundNode>? PathToAttackTarget => pathToAttackTarget;
    public ObstaclePosition? ObstacleToAttackTarget { get; private set; }

    private GroundGrid Grid => Battle.Ground.Grid;

    private List<GroundObstacle>? SectionObstacles => Battle.Ground.Stage.CurMapSection?.Obstacles;

    /// <summary>
    /// Null for an owner whose CanBattleItemMove is false, in which case path optimising is given
    /// no blocked areas.
    /// </summary>
    private List<BlockedArea>? OwnAreas => Owner.CanBattleItemMove ? OwnerCharacterGroup.BlockedAreas : null;

    /// <summary>True when the path was looked for anew, found or not. The path holds until the next search.</summary>
    public bool GetPathToAttackTarget(out List<GroundNode>? path, out ObstaclePosition? obstacleToHide, bool forceUpdate)
    {
        path = pathToAttackTarget;
        obstacleToHide = ObstacleToAttackTarget;
        // A null path always leads to a search. The node type test comes before forceUpdate: while
        // the owner stands on a node of a higher type than it may pass, even a forced call gets
        // the kept path. Jumps and end-of-move root motion hold back only unforced calls.
        if (path is not null && (Owner.PassableNodeType < Owner.NearestGroundNode?.NodeType
            || (!forceUpdate && (Owner.IsOnJump || Owner.IsOnMoveEndRootMotion || !IsRefreshPathToTargetRequired))))
            return false;
        characterAtLastGroundNode = null;
        IsPathUsed = false;
        // Cleared before the searches run, so a change reported from here on still asks for a
        // refresh next time.
        isObstacleChanged = false;
        lastOwnerPosition = Owner.NearestGroundNode;
        if (Owner.MainTarget is BattleEntity target)
            lastTargetPosition = target.NearestGroundNode;
        var found = FindPathToObstaclePoint(out var cover);
        // A character set to CloseToObstacle takes any cover path without comparing it. Others,
        // and those that found no cover, go on to look for a point in range.
        if (found is null || Owner.PositioningSetting.PositioningType != PositioningType.CloseToObstacle)
        {
            var direct = FindPathToAttackRangePoint();
            // With no direct path and a cover path that is null or empty, no cover is reported and
            // the formation search is skipped. Otherwise formation is searched only when there is
            // no direct path, so Choose never gets both from here.
            if (direct is null && found is not { Count: > 0 })
                cover = null;
            else
                found = Choose(found, direct, direct is null ? FindPathToAttackRangePointInFormation() : null, ref cover);
        }
        // Stays null when nothing was found, which makes the next call search again without being
        // forced.
        pathToAttackTarget = null;
        if (found is not null)
            AStarSearch.OptimizePath(found, Grid, OwnAreas is { Count: > 0 } areas ? areas : null, checkTSSBlocked,
                pathToAttackTarget = chosenPath);
        path = pathToAttackTarget;
        obstacleToHide = ObstacleToAttackTarget = cover;
        return true;
    }

    /// <summary>Cover wins while the way to it, shortened by the character's liking for cover, is the shortest.</summary>
    private List<GroundNode>? Choose(List<GroundNode>? toCover, List<GroundNode>? direct, List<GroundNode>? inFormation,
        ref ObstaclePosition? cover)
    {
        // Lengths are node counts, and int.MaxValue stands for a missing path. Example: 20 nodes
        // to cover, ratio 0.5, reduction 100 and grid gap 50 give 10 - 2 = 8. A direct path of 9
        // nodes then loses to cover, while one of 8 wins, because cover must be strictly shorter.
        var setting = Owner.PositioningSetting;
        var covered = toCover is null ? int.MaxValue
            : Truncate.ToInt32(setting.ObstaclePositionReduceRatio * toCover.Count
                - Truncate.ToInt32(setting.ObstaclePositionReduce / Grid.Gap));
        var (directCount, formationCount) = (direct?.Count ?? int.MaxValue, inFormation?.Count ?? int.MaxValue);
        if (covered < directCount && covered < formationCount)
            return toCover;
        // From here on the character won't go to cover, so the caller's cover is cleared along
        // with the path to it.
        cover = null;
        // Cover beat the direct path but was not chosen, so the formation path must be as short as
        // the reduced cover path or shorter.
        if (covered < directCount)
            return inFormation;
        return setting.FormationPositionReduceRatio * formationCount - Truncate.ToInt32(setting.FormationPositionReduce / Grid.Gap)
            > directCount ? direct : inFormation;
    }

    public bool IsRefreshPathToTargetRequired
    {
        get
        {
            // Once the owner has arrived, only lost cover, a target out of range or a blocked line
            // makes it move again. The checks below are for a path still being walked; without
            // this early return, a target changing nodes would make an owner leave a spot that
            // still works.
            if (pathToAttackTarget is { Count: > 0 } path && path[^1] == Owner.NearestGroundNode)
                return isNeedToFindAnotherObstacle || !Owner.IsCurrentTargetInRange || !IsTargetOnLineOfFire;
            // The chosen cover is of no use if it was destroyed, or if its point or the obstacle
            // was taken before the owner got there.
            if (ObstacleToAttackTarget is ObstaclePosition cover
                && (cover.GroundObstacle.IsDestroyed || cover.GroundObstacle.IsGroundPointOccupied(cover.ObstaclePoint)
                    || cover.GroundObstacle.IsOccupiedByEnemy(OwnerCharacterGroup.GroupTag)))
                return true;
            if (pathToAttackTarget is null || characterAtLastGroundNode is not null
                || Owner.LinkedObstacle?.IsOccupiedByEnemy(OwnerCharacterGroup.GroupTag) == true || isObstacleChanged)
                return true;
            // With other targeting types, the target's movement does not matter, so the path
            // stands.
            if (Owner.TargetContainer.TargetingType != TargetingType.Target)
                return false;
            // Searches again if the target is gone or has changed nodes. It also does so if the
            // owner has gone a squared distance of more than 1 from where the search began and is
            // already in range, since it may be able to stop sooner.
            return Owner.MainTarget is not BattleEntity target || target.NearestGroundNode != lastTargetPosition
                || (Owner.NearestGroundNode != lastOwnerPosition && GroundNode.DistanceSqr(Owner.NearestGroundNode, lastOwnerPosition) > 1
                    && Owner.IsCurrentTargetInRange);
        }
    }

    /// <summary>
    /// Clearing the path is what forces a new search; the rest is cleared so that nothing learned
    /// about the old path affects the next one.
    /// </summary>
    public void ResetPath()
    {
        pathToAttackTarget = null;
        ObstacleToAttackTarget = null;
        lastOwnerPosition = Owner.NearestGroundNode;
        lastTargetPosition = null;
        characterAtLastGroundNode = null;
        lastFailedPathInfo = null;
        IsPathUsed = false;
        isObstacleChanged = false;
        isNeedToFindAnotherObstacle = false;
    }

    // What changes on the ground.

    public void SetDirtyBitToUpdatePath(EntityId obstacleId, bool isDestroyed)
    {
        // Combined with |= so that a later event about another obstacle can't undo the news that
        // the chosen cover was destroyed.
        if (ObstacleToAttackTarget is ObstaclePosition cover)
            isNeedToFindAnotherObstacle |= isDestroyed && cover.GroundObstacle.EntityId == obstacleId;
        lineOfFireFailed.Clear();
        lastFailedPathInfo = null;
        isObstacleChanged = true;
    }

    private void Battle_ObstacleChanged(object? sender, ObstacleEventArgs e) => SetDirtyBitToUpdatePath(e.EntityId, e.IsDestroyed);

    /// <summary>A wreck that remains stops no shots, and nothing else tells of it.</summary>
    private void Battle_ObstacleStateChanged(object? sender, ObstacleEventArgs e)
    {
        // Passes false, so the wreck does not count as lost cover; only the remembered failures
        // are dropped and a refresh is requested.
        if (e.Obstacle.State == ObstacleState.Destroy)
            SetDirtyBitToUpdatePath(e.EntityId, false);
    }

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // A new obstacle can affect both paths and shots. A blocked area plays no part in the line
        // of fire checks, so the remembered lines are kept and only the path is marked stale.
        if (e.Entity is GroundObstacle obstacle)
            SetDirtyBitToUpdatePath(obstacle.EntityId, obstacle.IsDestroyed);
        else if (e.Entity is BlockedAreaBattleItem)
            isObstacleChanged = true;
    }

    private void CheckTargetPositionOccupied(object? sender, CharacterGroundNodeChangedEventArgs e)
    {
        if (pathToAttackTarget is not { Count: > 0 } path || e.Character == Owner
            || e.Character.TacticEntityType == TacticEntityType.DestructibleProjectile)
            return;
        // A character exactly at the gap counts as too close, but one that is still moving may
        // just be passing and doesn't. The entry is cleared only by the same character, so another
        // one walking past can't free the place.
        if (GroundNode.DistanceSqr(e.Character.NearestGroundNode, path[^1]) <= Owner.PositioningSetting.PositioningGapSqr
            && e.Character.CurrentBehavior is not (BehaviorType.Move or BehaviorType.MoveToFormationBeacon or BehaviorType.MoveAttack))
            characterAtLastGroundNode = e.Character;
        else if (characterAtLastGroundNode == e.Character)
            characterAtLastGroundNode = null;
    }

    // The line of fire.

    private SkillApplyType PrimaryApplyType => Owner.FindPrimarySkillApplyType(Owner.TargetContainer.BehaviorType);

    /// <summary>
    /// An entity target is checked from node to node and so uses the remembered failures. A bare
    /// target position has no node to serve as key and is worked out each time. An owner without a
    /// node has no line of fire.
    /// </summary>
    public bool IsTargetOnLineOfFire => Owner.NearestGroundNode is GroundNode own
        && (Owner.MainTarget is BattleEntity target ? target.NearestGroundNode is GroundNode node
            && IsLineOfFireBetweenPositions(own, node, Owner.LinkedObstacle)
            : IsLineOfFireBetweenPositions(own.Position2D, Owner.TargetPosition, Owner.LinkedObstacle));

    /// <summary>Only blocked lines are remembered.</summary>
    public bool IsLineOfFireBetweenPositions(GroundNode start, GroundNode target, GroundObstacle? ownObstacle)
    {
        var line = (start, target, ownObstacle, PrimaryApplyType);
        if (lineOfFireFailed.Contains(line))
            return false;
        if (IsLineOfFireBetweenPositions(start.Position2D, target.Position2D, ownObstacle))
            return true;
        lineOfFireFailed.Add(line);
        return false;
    }

    public bool IsLineOfFireBetweenPositions(Vec2 start, Vec2 target, GroundObstacle? ownObstacle)
    {
        // Without a section or obstacles nothing can stop a shot, so the line counts as free.
        if (SectionObstacles is not { Count: > 0 } obstacles)
            return true;
        fireLine.Origin = start;
        fireLine.Dest = target;
        var applyType = PrimaryApplyType;
        foreach (var obstacle in obstacles)
            if (!obstacle.IsDestroyed && Blocks(obstacle, ownObstacle, applyType)
                && (fireLine.Intersects(obstacle.InnerCircle) || fireLine.Intersects(obstacle.OBB)))
                return false;
        return true;
    }

    /// <summary>
    /// Null when there is no current section. Destroyed obstacles may be in the list, because
    /// Blocks does not look at IsDestroyed.
    /// </summary>
    public List<GroundObstacle>? GetObstaclesToCheckLineOfFire(GroundObstacle? ownObstacle)
    {
        var applyType = PrimaryApplyType;
        return SectionObstacles?.FindAll(obstacle => Blocks(obstacle, ownObstacle, applyType));
    }

    private bool Blocks(GroundObstacle obstacle, GroundObstacle? ownObstacle, SkillApplyType applyType)
    {
        // High obstacles stop everything but Hitscan, Middle ones only Direct and AlwaysBlocked,
        // and other heights nothing. A Direct shot is thus stopped by both High and Middle, a
        // Hitscan shot by neither.
        var isTall = obstacle.ObstacleHeight switch
        {
            ObstacleHeightType.High => applyType != SkillApplyType.Hitscan,
            ObstacleHeightType.Middle => applyType is SkillApplyType.Direct or SkillApplyType.AlwaysBlocked,
            _ => false,
        };
        if (!isTall || (obstacle == ownObstacle && !isFireLineCheckMyObstacle))
            return false;
        var tag = OwnerCharacterGroup.GroupTag;
        // The owner's own cover gets here too when isFireLineCheckMyObstacle is set, and then
        // follows the same rules: if it is held by the owner's side and
        // isFireLineCheckAllyObstacle is off, it still lets the shot through.
        return obstacle.IsOccupied
            ? !(!isFireLineCheckAllyObstacle && obstacle.IsOccupiedByPlayer(tag))
            && !(!isFireLineCheckEnemyObstacle && obstacle.IsOccupiedByEnemy(tag))
            : isFireLineCheckEmptyObstacle;
    }

    // Crowding.

    /// <summary>Whether somebody stands, or is headed, too close to the node.</summary>
    public bool CheckOtherExistsNear(GroundNode? node, float positioningGapSqr)
    {
        if (!Owner.IsMobile)
            return false;
        // Comes before the gap test, so a gap of zero turns off the distance check but not the
        // rule about places beside obstacles.
        if (IsObstacleUnableToUseExistsNear(node))
            return true;
        if (positioningGapSqr <= 0)
            return false;
        foreach (var other in Battle.AllAliveCharacters)
        {
            if (other == Owner || other.IsAirUnit != Owner.IsAirUnit || other.IsInteractWithTSS
                || other.TacticEntityType == TacticEntityType.DestructibleProjectile)
                continue;
            // A character with a target is taken to be where it stands. One without is judged by
            // where it is going: a forced move first, then its chosen cover, then the end of its
            // path if it is moving, and its present node if none of these exist.
            var place = other.NearestGroundNode;
            if (!other.HasTarget)
                place = other.CurrentForceMoveCommandInfo?.TargetNode ?? other.PathFinder?.ObstacleToAttackTarget?.ObstaclePoint.GroundNode
                    ?? (other.CurrentBehavior is BehaviorType.Move or BehaviorType.MoveToFormationBeacon or BehaviorType.MoveAttack
                        ? other.PathFinder?.Destination : null) ?? place;
            // Here the gap itself is allowed: with a squared gap of 4, a character at a squared
            // distance of 4 is not too close.
            if (place == node || GroundNode.DistanceSqr(place, node) < positioningGapSqr)
                return true;
        }
        return false;
    }

    private GroundNode? Destination => pathToAttackTarget is { Count: > 0 } path ? path[^1] : null;

    /// <summary>Places beside an obstacle are for characters that take cover there.</summary>
    public bool IsObstacleUnableToUseExistsNear(GroundNode? node)
    {
        // The obstacle the owner is linked to never bars it, or it could not stay at its own
        // cover.
        if (node is null || Owner.IsAirUnit
            || (Owner.LinkedObstacle is GroundObstacle own && node.CanNotStandByNearObstacles?.Contains(own) == true))
            return false;
        // A node that obstacles bar and none permits is closed to the owner, whatever cover
        // motions it has.
        if (node.CanNotStandByNearObstacles is not null && node.CanStandByNearObstacles is null)
            return true;
        // An owner with both motions can use each CoverMotionType, so the walk through the
        // obstacles would find nothing.
        if (Owner.CanUseObstacleOfKneelMotion && Owner.CanUseObstacleOfStandMotion)
            return false;
        if (SectionObstacles is List<GroundObstacle> obstacles)
            foreach (var obstacle in obstacles)
                if (!CanStandObstaclePoint(obstacle) && IsObstaclePointsCanNotStand(obstacle, node))
                    return true;
        return false;
    }

    /// <summary>
    /// Kneel cover needs the kneeling motion, All accepts either, and other types ask for none. An
    /// owner that can only stand is therefore kept from the points of Kneel cover but not from
    /// those of All.
    /// </summary>
    public bool CanStandObstaclePoint(GroundObstacle obstacle) => obstacle.CoverMotionType switch
    {
        CoverMotionType.All => Owner.CanUseObstacleOfKneelMotion || Owner.CanUseObstacleOfStandMotion,
        CoverMotionType.Kneel => Owner.CanUseObstacleOfKneelMotion,
        _ => true,
    };

    /// <summary>
    /// Tells only whether the node is one of the obstacle's points, on either side; whether the
    /// owner may use them is decided by CanStandObstaclePoint.
    /// </summary>
    public static bool IsObstaclePointsCanNotStand(GroundObstacle obstacle, GroundNode node) =>
        IsAt(obstacle.PlayerPoints, node) || IsAt(obstacle.EnemyPoints, node);

    private static bool IsAt(List<ObstaclePoint> points, GroundNode node)
    {
        foreach (var point in points)
            if (point.GroundNode == node)
                return true;
        return false;
    }
}
