/*
 * Moves a character along a list of ground nodes, frame by frame, with the phases around the walk:
 * putting the weapon away, starting, jumping, stopping. A derived action maps these to its own
 * phases through the virtual Action properties. It gets a path, then calls Follow,
 * CheckAndSetJumpState and, unless IsTakingOff, ProcessMoveToCurrentPathIndex; the order matters,
 * since each reads the path, index or jump state set before it. The walk reports its end through
 * SetMoveComplete, which a derived action may replace. Phases are timed against Elapsed, so a
 * derived Update has to count the frames it uses.
 */
namespace Zorv.Battles;

/// <summary>Walks along a path of nodes: rounds its corners, keeps off others, jumps, and may stop with a recorded motion.</summary>
public abstract class BaseMoveAction : HeroAction
{
    /// <summary>
    /// Squared because Face compares it with SqrMagnitude: a direction shorter than 0.00001 is too
    /// short to turn to.
    /// </summary>
    private const float NoLengthSquared = 0.00001f * 0.00001f;
    private const int FramesBetweenChecks = 6;
    /// <summary>
    /// Must not fall below FramesBetweenChecks: the walk also stores it in lastPositionCheckElapsed
    /// to make the next check due at once.
    /// </summary>
    private const int FramesOfTakeOff = 10;

    /// <summary>Pushes must not turn a walker further than this, in degrees.</summary>
    private const float WidestTurn = 60;

    /// <summary>
    /// When set, steps go straight instead of rounding corners, and TSSBlocked alone decides
    /// whether a node may become the nearest one.
    /// </summary>
    private readonly bool checkTSSBlocked;
    private readonly bool isRootMotionCheck;
    private readonly HashSet<GroundNode> pathHistory = [];
    /// <summary>
    /// Either 0 or 1, switched at each node reached; it gives a curve fraction of 0.25 or 0.5.
    /// </summary>
    private int currentMoveRateInBezierPath;
    private int lastPositionCheckElapsed;
    private Vec2 positionCorrection;
    private RootMotionFrame? currentMoveEndRootMotion;
    /// <summary>
    /// Set once the walker was farther from its goal than the end motion reaches. Until then the
    /// motion can't begin.
    /// </summary>
    private bool isMoveEndRootMotionAvailable;
    private GroundNode? oldTargetNode;
    private float jumpMoveSpeedCorrection = 1;
    protected readonly Character character;
    protected int currentTargetIndexInPath;
    protected List<GroundNode>? currentPaths;
    protected ObstaclePosition? currentObstaclePosition;
    protected int jumpStartFrame, moveEndFrame, mountWeaponStartFrame, mountWeaponDuration, unmountWeaponDuration;
    /// <summary>
    /// Frames of the end motion played so far. Enter below leaves it alone, so an action that uses
    /// the motion sets it to zero in its own Enter.
    /// </summary>
    protected float currentMoveEndRootMotionFrameProgress;
    /// <summary>
    /// Set by the walk when even a straight step leads back; the derived action passes it on when
    /// it asks for a path, and clears it.
    /// </summary>
    protected bool forceUpdatePath;

    protected BaseMoveAction(Character executer, BehaviorType behaviorType) : base(executer, behaviorType)
    {
        character = executer;
        Duration = Endless;
        // This reads a virtual property during construction, so an override must not depend on
        // anything set in a derived constructor's body.
        isRootMotionCheck = !executer.RootMotionFlat.IsEmpty && ActionMoveEndRootMotion != ActionState.None;
        checkTSSBlocked = executer is TSSCharacter { TacticEntityType: TacticEntityType.Vehicle, IsCheckTSSBlockedNode: true };
    }

    // Which phase stands for which step; the kinds of moves differ.

    protected virtual ActionState ActionAppear => ActionState.None;
    protected virtual ActionState ActionMoveStart => ActionState.None;
    protected virtual ActionState ActionMoveIng => ActionState.None;
    protected virtual ActionState ActionMoveEnd => ActionState.None;
    protected virtual ActionState ActionMoveEndRootMotion => ActionState.None;
    protected virtual ActionState ActionJump => ActionState.None;
    protected virtual ActionState ActionUnmountWeapon => ActionState.None;
    protected virtual ActionState ActionMountWeapon => ActionState.None;
    protected virtual ActionState ActionIdle => ActionState.None;

    /// <summary>
    /// Does not call the base method, so ActionState stays as it was; Leave is what puts it back to
    /// Default. Elapsed must be 0 here for StartOnce to raise Started.
    /// </summary>
    public override void Enter(Battle battle)
    {
        currentPaths = null;
        Elapsed = 0;
        Duration = Endless;
        currentTargetIndexInPath = 0;
        currentMoveRateInBezierPath = 0;
        lastPositionCheckElapsed = 0;
        jumpStartFrame = 0;
        isMoveEndRootMotionAvailable = false;
        positionCorrection = Vec2.Zero;
        ForgetHistory();
        oldTargetNode = null;
    }

    /// <summary>
    /// The node underfoot goes in first, so that being pushed back onto the starting place counts
    /// as a step back later.
    /// </summary>
    private void ForgetHistory()
    {
        pathHistory.Clear();
        if (character.NearestGroundNode is GroundNode node)
            pathHistory.Add(node);
    }

    protected void SetLock(bool isLock)
    {
        IsLocking = isLock;
        character.ActionLock.Set(isLock);
    }

    /// <summary>
    /// Compares only length and both ends: two paths of five nodes from A to B are the same even if
    /// they differ between. Empty lists match only when they are the same object.
    /// </summary>
    protected static bool IsSamePath(List<GroundNode>? a, List<GroundNode>? b) => ReferenceEquals(a, b)
        || (a is { Count: > 0 } && b is { Count: > 0 } && a.Count == b.Count && a[0] == b[0] && a[^1] == b[^1]);

    /// <summary>Takes over a path unless it is the one being walked.</summary>
    protected void Follow(List<GroundNode> path)
    {
        // Returning here keeps the index, so a path that is asked for anew each frame does not
        // restart the walk.
        if (IsSamePath(path, currentPaths))
            return;
        (currentPaths ??= []).Clear();
        currentPaths.AddRange(path);
        currentMoveRateInBezierPath = 0;
        // A path usually begins underfoot: standing on A with the path A, B, C, the walk heads for
        // B. A path of one node keeps index 0.
        currentTargetIndexInPath = path.Count > 1 && path[0] == character.NearestGroundNode ? 1 : 0;
    }

    /// <summary>
    /// For the first ten frames of a jump the callers skip the walking step, so the character stays
    /// where it is while Elapsed goes on.
    /// </summary>
    protected bool IsTakingOff => character.IsOnJump && Elapsed < jumpStartFrame + FramesOfTakeOff;

    private int LastIndex => currentPaths!.Count - 1;

    private float SpeedPerFrame(Battle battle) =>
        MathHelper.ToMeter(character.CurrentStat[StatType.MoveSpeed]) / battle.GameTime.FramePerSecond;

    /// <summary>One frame of walking; false once the end is reached.</summary>
    protected bool ProcessMoveToCurrentPathIndex(Battle battle)
    {
        var grid = battle.Ground.Grid;
        var path = currentPaths!;
        // With a new goal the old history no longer holds: nodes passed on the way to the former
        // goal may be walked again.
        if (oldTargetNode != path[^1])
        {
            oldTargetNode = path[^1];
            ForgetHistory();
        }
        // The distance left for this frame. Each node reached takes its share and the rest goes to
        // the next, so a fast walker can pass several nodes in one frame.
        var budget = SpeedPerFrame(battle);
        if (character.IsOnJump)
            budget *= jumpMoveSpeedCorrection;
        // Cover's place may lie beside the path's end: then no step is the last.
        for (var step = 0; step <= path.Count; step++)
        {
            var target = currentTargetIndexInPath <= LastIndex ? path[currentTargetIndexInPath]
                : currentObstaclePosition?.ObstaclePoint.GroundNode ?? path[^1];
            var isLastLegToCover = currentObstaclePosition is not null && currentTargetIndexInPath >= LastIndex;
            var way = checkTSSBlocked ? GetToVectorWithoutBezier() : GetToVectorWithBezier(grid);
            // The character faces along the curve even when the step itself goes straight, so it
            // turns smoothly.
            var facing = GetToVectorWithBezierAlways();
            if (!isLastLegToCover)
                SetPositionCorrection(battle, way);
            var move = way + positionCorrection;
            // Looks one step ahead, before moving, for the node where the walker would end up.
            var probe = grid.NearestNode(character.Position2D + move.Normalized * budget);
            if (!isLastLegToCover && IsStepBack(probe, target))
            {
                way = GetToVectorWithoutBezier();
                SetPositionCorrection(battle, way);
                move = way + positionCorrection;
                probe = grid.NearestNode(character.Position2D + move.Normalized * budget);
                if (IsStepBack(probe, target))
                {
                    // The straight way leads back too. The step is taken all the same, with the
                    // passed node as its target, and a new path is requested.
                    target = probe!;
                    forceUpdatePath = true;
                }
            }
            // Once the end motion has begun it moves the character in place of the steps below.
            if (isRootMotionCheck && CheckAndSetRootMotionState())
                return PlayEndMotion(grid, target);
            var length = move.Magnitude;
            // The target is out of reach this frame. With 0.1 m left and 0.5 m to go, the walker
            // covers 0.1 m and keeps its target.
            if (!MathHelper.AlmostGreaterOrEqual(budget, length))
            {
                character.Move(character.Position2D + move.Normalized * budget);
                Face(facing);
                if (grid.NearestNode(character.Position2D) is GroundNode node && node != character.NearestGroundNode)
                {
                    pathHistory.Add(target);
                    SetNearestNode(node);
                    CheckAndSetJumpState(battle);
                }
                return true;
            }
            character.Move(character.Position2D + move);
            Face(facing);
            if (target != character.NearestGroundNode)
            {
                pathHistory.Add(target);
                SetNearestNode(target);
                CheckAndSetJumpState(battle);
            }
            if (target == path[^1])
            {
                SetMoveComplete(battle);
                return false;
            }
            // After a step back the target may be an earlier node: found at index 3 while heading
            // for 5, the walk resumes at 4. A target off the path, or at its start, just advances
            // the index.
            var reached = path.IndexOf(target);
            currentTargetIndexInPath = (reached > 0 ? reached : currentTargetIndexInPath) + 1;
            // Makes the check for others due on the next leg without waiting six frames.
            lastPositionCheckElapsed = FramesOfTakeOff;
            currentMoveRateInBezierPath ^= 1;
            budget -= length;
            if (budget <= 0)
                break;
        }
        return true;
    }

    /// <summary>Pushed aside onto a node that was passed already.</summary>
    private bool IsStepBack(GroundNode? node, GroundNode target)
    {
        // Staying on the node underfoot or entering the target is progress, even if the history
        // holds that node.
        if (node is null || node == character.NearestGroundNode || node == target)
            return false;
        var index = currentPaths!.IndexOf(node);
        return (index >= 0 && index <= currentTargetIndexInPath) || pathHistory.Contains(node);
    }

    private void Face(Vec2 direction)
    {
        if (direction.SqrMagnitude >= NoLengthSquared)
            character.Direction = direction;
    }

    private void SetNearestNode(GroundNode node)
    {
        // A node of a type the character can't pass is refused, unless it already stands on such
        // ground or on no node; then it may take any node, so it can get out.
        if (checkTSSBlocked ? !node.TSSBlocked
            : character.NearestGroundNode is not GroundNode current || character.PassableNodeType < current.NodeType
            || character.PassableNodeType >= node.NodeType)
            character.SetNearestGroundNode(node);
    }

    // Where the next step leads.

    private Vec2 CoverPoint => currentObstaclePosition!.ObstaclePoint.Position2D;

    /// <summary>
    /// Indexes past the end give the last point, so a curve at the end of the path has both its
    /// points there.
    /// </summary>
    private Vec2 PointAt(int index) =>
        currentObstaclePosition is not null && index >= LastIndex ? CoverPoint : currentPaths![Math.Min(index, LastIndex)].Position2D;

    private Vec2 GetToVectorWithoutBezier() => (currentObstaclePosition is not null && currentTargetIndexInPath == LastIndex
        ? CoverPoint : currentPaths![Math.Min(currentTargetIndexInPath, LastIndex)].Position2D) - character.Position2D;

    private Vec2 GetToVectorWithBezierAlways()
    {
        // A quadratic curve from the walker past the next point towards the one after. From (0,0)
        // with points (4,0) and (4,4), t = 0.25 gives (1.75, 0.25) and t = 0.5 gives (3, 1).
        var t = MathHelper.Clamp((currentMoveRateInBezierPath + 1) * 0.25f, 0, 1);
        var first = currentPaths![Math.Min(currentTargetIndexInPath, LastIndex)].Position2D;
        if (currentObstaclePosition is not null && currentTargetIndexInPath >= LastIndex)
            first = CoverPoint;
        var a = MathHelper.Lerp(character.Position2D, first, t);
        var b = MathHelper.Lerp(first, PointAt(currentTargetIndexInPath + 1), t);
        return MathHelper.Lerp(a, b, t) - character.Position2D;
    }

    /// <summary>Corners are cut only over ground that belongs to the path.</summary>
    private Vec2 GetToVectorWithBezier(GroundGrid grid)
    {
        if (currentObstaclePosition is not null && currentTargetIndexInPath >= LastIndex)
            return GetToVectorWithoutBezier();
        var way = GetToVectorWithBezierAlways();
        // Measured from the centre of the nearest node, not from the walker. If the curve lands on
        // neither that node nor the next one, the step goes straight.
        var node = grid.NearestNode(character.NearestGroundNode!.Position2D + way);
        return node is not null && (node == character.NearestGroundNode
            || node == currentPaths![Math.Min(currentTargetIndexInPath, LastIndex)]) ? way : GetToVectorWithoutBezier();
    }

    /// <summary>Every few frames: how far the characters in the way push the walker aside.</summary>
    private void SetPositionCorrection(Battle battle, Vec2 way)
    {
        // Never due on the last leg. When it is not due, the former push stays in force.
        var isDue = currentTargetIndexInPath < LastIndex && lastPositionCheckElapsed >= FramesBetweenChecks;
        lastPositionCheckElapsed = isDue ? 1 : lastPositionCheckElapsed + 1;
        if (!isDue)
            return;
        var (sum, count) = (Vec2.Zero, 0);
        foreach (var other in battle.AllAliveCharacters)
        {
            if (other == character || other.IsInteractWithTSS || other.TacticEntityType == TacticEntityType.DestructibleProjectile)
                continue;
            // Includes the pushes so far, so each neighbour is measured from the place already
            // shifted, and the order of the characters affects the result.
            var away = character.Position2D + sum - other.Position2D;
            var reach = character.BodyRadius + other.BodyRadius;
            if (away.SqrMagnitude >= reach * reach)
                continue;
            // As deep as the overlap, but at least 0.1: with radii adding up to 1, a distance of
            // 0.7 gives 0.3 and a distance of 0.95 gives 0.1.
            var push = away.Normalized * Math.Max(reach - away.Magnitude, 0.1f);
            if (!IsAhead(way, way + sum + push))
                continue;
            sum += push;
            count++;
        }
        // The average push counts only if it leads onto walkable ground; otherwise there is none.
        positionCorrection = count > 0
            && battle.Ground.Grid.NearestNode(character.Position2D + way + sum / count) is { NodeType: GroundNodeType.WalkAble }
            ? sum / count : Vec2.Zero;
    }

    private static bool IsAhead(Vec2 way, Vec2 pushed)
    {
        // The clamp keeps rounding from handing Acos a value beyond 1, which would give NaN. From
        // (1,0), a way pushed to (1,1) turns 45 degrees and passes; (1,2) turns about 63 and does
        // not.
        var length = Math.Sqrt((double)way.SqrMagnitude * pushed.SqrMagnitude);
        return length < 1e-15 || Math.Acos(Math.Clamp(Vec2.Dot(way, pushed) / length, -1, 1)) * 57.29578 < WidestTurn;
    }

    // Jumps.

    protected void CheckAndSetJumpState(Battle battle)
    {
        // Only clears the flag. The jump phase itself lasts until CheckAndReleaseActionJump finds
        // its motion played out.
        if (!character.IsJumpable || character.NearestGroundNode?.NodeType != GroundNodeType.JumpAble)
        {
            character.IsOnJump = false;
            return;
        }
        if (character.IsOnJump)
            return;
        character.IsOnJump = true;
        if (ActionState != ActionJump)
        {
            ActionState = ActionJump;
            jumpStartFrame = Elapsed;
        }
        var distance = 0f;
        var from = character.Position2D;
        // Adds up the unbroken run of jump nodes ahead, which is the distance to cross in the air.
        for (var i = currentTargetIndexInPath; i <= LastIndex && currentPaths![i].NodeType == GroundNodeType.JumpAble; i++)
        {
            distance += Vec2.Distance(from, currentPaths[i].Position2D);
            from = currentPaths[i].Position2D;
        }
        var speed = SpeedPerFrame(battle);
        // Fits the crossing into the motion less its take-off. A distance of 6 at 0.1 a frame
        // takes 60 frames; a motion of 40 leaves 30, so the factor is 2. It never drops below 1,
        // so no jump slows the walker.
        jumpMoveSpeedCorrection = distance > 0 && speed > 0 && character.JumpMotionFrame >= 1
            ? Math.Max(distance / speed / Math.Max(character.JumpMotionFrame - FramesOfTakeOff, 1), 1) : 1;
    }

    protected void CheckAndReleaseActionJump()
    {
        if (Elapsed - jumpStartFrame >= character.JumpMotionFrame && character.NearestGroundNode?.NodeType != GroundNodeType.JumpAble)
            ActionState = ActionMoveIng;
    }

    // Stopping with a recorded motion.

    private bool CheckAndSetRootMotionState()
    {
        if (ActionState == ActionMoveEndRootMotion)
            return true;
        // The motion can begin only out of plain walking and on the last two legs.
        if (ActionState != ActionMoveIng || currentTargetIndexInPath < LastIndex - 1)
            return false;
        currentMoveEndRootMotion = RootMotionService.GetRootMotionFrame(character,
            currentObstaclePosition?.GroundObstacle.CoverMotionType ?? 0, character.IsFormConversed);
        if (currentMoveEndRootMotion is not RootMotionFrame clip)
            return false;
        var goal = currentObstaclePosition is null ? currentPaths![^1].Position2D : CoverPoint;
        // If the motion covers 1.2 m, being 1.5 m away arms it and coming within 1.2 m starts it.
        // A walk that begins closer than that ends without it.
        if (Vec2.Distance(goal, character.Position2D) > clip.PositionMagnitudeForward)
        {
            isMoveEndRootMotionAvailable = true;
            return false;
        }
        if (!isMoveEndRootMotionAvailable)
            return false;
        currentTargetIndexInPath = LastIndex;
        ActionState = ActionMoveEndRootMotion;
        character.IsOnMoveEndRootMotion = true;
        character.IsRootMotionInLastMove = true;
        SetLock(true);
        return true;
    }

    private bool PlayEndMotion(GroundGrid grid, GroundNode target)
    {
        var clip = currentMoveEndRootMotion!;
        if (currentMoveEndRootMotionFrameProgress < clip.Duration)
        {
            // The increment comes after the read, so the delta spans exactly one frame of the
            // motion.
            var previous = currentMoveEndRootMotionFrameProgress++;
            var delta = clip.GetPositionDeltaInFrame(previous, currentMoveEndRootMotionFrameProgress);
            var way = target.Position2D - character.Position2D;
            var step = MathHelper.LocalToWorldPosition(delta, Vec2.Zero, way.Normalized);
            // The recorded step is turned towards the target and cut off there, so the motion
            // can't overshoot.
            character.Move(step.SqrMagnitude > way.SqrMagnitude ? target.Position2D : character.Position2D + step);
            if (grid.NearestNode(character.Position2D) is GroundNode node && node != character.NearestGroundNode)
            {
                pathHistory.Add(node);
                SetNearestNode(node);
            }
            return true;
        }
        currentTargetIndexInPath++;
        character.IsOnMoveEndRootMotion = false;
        // Released before SetMoveComplete, which may take the lock again for the stopping phase.
        SetLock(false);
        SetNearestNode(target);
        pathHistory.Add(target);
        SetMoveComplete(character.BattleCache);
        return false;
    }

    // Weapon, start and end. Each tells whether it used the frame.

    protected virtual bool UpdateActionUnmountWeapon(Battle battle)
    {
        // Returns true even when the weapon is put away, so the next phase begins with the
        // following frame.
        if (Elapsed >= unmountWeaponDuration)
        {
            if (character.MoveStartFrame >= 1)
                ActionState = ActionMoveStart;
            else if (ActionState != ActionIdle && ActionState != ActionMoveIng)
                ActionState = ActionMoveIng;
            character.IsWeaponMounted = false;
            SetLock(false);
        }
        CountFrame();
        return true;
    }

    protected bool UpdateActionMountWeapon(Battle battle)
    {
        // Counted from mountWeaponStartFrame, since mounting need not begin when the action does.
        if (Elapsed >= mountWeaponStartFrame + mountWeaponDuration)
        {
            if (ActionState != ActionIdle && ActionState != ActionMoveIng)
                ActionState = ActionIdle;
            character.IsWeaponMounted = true;
            SetLock(false);
        }
        CountFrame();
        return true;
    }

    private bool IsInstantMove => character.CurrentForceMoveCommandInfo?.IsInstantMove == true;

    /// <summary>
    /// Returns false when the phase is over, which lets the same frame go on to walk.
    /// </summary>
    protected bool UpdateActionMoveStart(Battle battle)
    {
        if (!IsInstantMove && Elapsed < character.MoveStartFrame)
        {
            CountFrame();
            return true;
        }
        ActionState = ActionMoveIng;
        return false;
    }

    protected void UpdateActionMoveEnd()
    {
        if (!IsInstantMove && Elapsed < moveEndFrame + character.MoveEndFrame)
        {
            CountFrame();
            return;
        }
        ActionState = ActionMoveIng;
        End();
    }

    /// <summary>Goes into the stopping phase when the character has one.</summary>
    protected bool BeginMoveEnd()
    {
        // On false nothing has changed, and the caller has to end the action itself. On true, a
        // stop begun at frame 120 with a MoveEndFrame of 15 lasts until frame 135.
        if (character.MoveEndFrame < 1)
            return false;
        moveEndFrame = Elapsed;
        ActionState = ActionMoveEnd;
        SetLock(true);
        return true;
    }

    /// <summary>
    /// Called when the path is done. Without a stopping phase the action ends here; with one,
    /// UpdateActionMoveEnd ends it later.
    /// </summary>
    protected virtual void SetMoveComplete(Battle battle)
    {
        character.IsOnJump = false;
        if (BeginMoveEnd())
            return;
        if (ActionState != ActionMoveIng && ActionState != ActionMoveEnd && ActionState != ActionMoveEndRootMotion)
            ActionState = ActionMoveIng;
        End();
    }
}
