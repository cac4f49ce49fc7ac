/*
 * Two walks built on BaseMoveAction. The first asks the path finder each frame for a way to where
 * its target can be attacked, and stops when it arrives or the target is gone. The second plays an
 * appearance, then visits a list of spawn points one by one. Both run their phases in Update, and
 * both have a Move that gets the path, hands it to Follow, checks for a jump and takes one step;
 * its false means that this walk or leg is over.
 */
namespace Zorv.Battles;

/// <summary>Goes where the target can be hit from, into cover where there is some.</summary>
public sealed class MoveToAttackAction(Character executer) : BaseMoveAction(executer, BehaviorType.Move)
{
    /// <summary>
    /// Walking is the Default phase, so after Leave a new run is already in it unless Enter picks
    /// another.
    /// </summary>
    protected override ActionState ActionMoveIng => ActionState.Default;
    protected override ActionState ActionJump => ActionState.Phase01;
    protected override ActionState ActionMoveStart => ActionState.Phase02;
    protected override ActionState ActionMoveEnd => ActionState.Phase03;
    protected override ActionState ActionMoveEndRootMotion => ActionState.Phase04;
    protected override ActionState ActionUnmountWeapon => ActionState.Phase05;

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        // The durations land in the base class's fields, where the weapon phases read them;
        // unmounting starts at frame 0 of this run.
        character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReadyEndDuration", out unmountWeaponDuration);
        character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReadyStartDuration", out mountWeaponDuration);
        // The weapon is put away before anything else, under the lock; UpdateActionUnmountWeapon
        // then leads on to the start phase or the walk.
        if (character.IsWeaponMounted)
        {
            ActionState = ActionUnmountWeapon;
            SetLock(true);
        }
        else
        {
            // The base Enter keeps the old phase, so one left over from a former stop is turned
            // back into walking here.
            if (character.MoveStartFrame >= 1)
                ActionState = ActionMoveStart;
            else if (ActionState == ActionMoveEnd || ActionState == ActionMoveEndRootMotion)
                ActionState = ActionMoveIng;
            SetLock(false);
        }
        currentMoveEndRootMotionFrameProgress = 0;
        character.IsRootMotionInLastMove = false;
        character.IsOnMoveEndRootMotion = false;
    }

    public override void Update(Battle battle)
    {
        if (battle is null)
            return;
        StartOnce();
        // Unmounting uses up its last frame too, while a finished start phase falls through and
        // the walk begins in the same frame.
        if ((ActionState == ActionUnmountWeapon && UpdateActionUnmountWeapon(battle))
            || (ActionState == ActionMoveStart && UpdateActionMoveStart(battle)))
            return;
        if (ActionState == ActionMoveEnd)
        {
            UpdateActionMoveEnd();
            return;
        }
        if (!character.HasTarget && StopWithoutTarget())
            return;
        // During a knockback the walking step is left out, but the frame still counts.
        if (character.CurrentKnockbackInfo is null && !Move(battle))
            return;
        if (ActionState == ActionJump)
            CheckAndReleaseActionJump();
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    private bool StopWithoutTarget()
    {
        // A jump is finished first, so the character does not stop in mid-air.
        if (character.IsOnJump)
            return false;
        // With a stopping phase the action runs on and UpdateActionMoveEnd ends it; without one it
        // ends here and the path is reset.
        if (BeginMoveEnd())
        {
            CountFrame();
            return true;
        }
        Elapsed = Endless;
        character.PathFinder.ResetPath();
        OnFinished();
        return true;
    }

    private bool Move(Battle battle)
    {
        character.PathFinder.GetPathToAttackTarget(out var path, out currentObstaclePosition, forceUpdatePath);
        character.PathFinder.IsPathUsed = true;
        // The request holds for one call. The walk below may set it again for the next frame.
        forceUpdatePath = false;
        // No path, or already on its last node: there is nowhere left to go.
        if (path is not { Count: > 0 } || path[^1] == character.NearestGroundNode)
        {
            // A running end motion is not cut short, although its character may already stand on
            // the last node.
            if (ActionState != ActionMoveEndRootMotion)
            {
                character.IsOnJump = false;
                if (!BeginMoveEnd())
                    End();
                // With cover, the node alone is not enough: the walk goes on to the exact point of
                // the cover.
                if (path is not { Count: > 0 } || currentObstaclePosition is null)
                    return false;
            }
            if (path is not { Count: > 0 })
                return false;
        }
        Follow(path);
        CheckAndSetJumpState(battle);
        // The take-off test comes first, so that no step is taken in those frames.
        return IsTakingOff || ProcessMoveToCurrentPathIndex(battle);
    }

    public override void Interrupt()
    {
        base.Interrupt();
        character.PathFinder.ResetPath();
        mountWeaponStartFrame = 0;
    }
}

/// <summary>Appears, then walks the points of its entrance.</summary>
public sealed class EnterGroundAction(Character executer) : BaseMoveAction(executer, BehaviorType.EnterGround)
{
    /// <summary>
    /// Read once at construction; a later change of AppearFrame has no effect on this action.
    /// </summary>
    private readonly int appearFrameDuration = executer.AppearFrame;
    /// <summary>
    /// Index of the point being headed for. SetMoveComplete advances it, and once it equals the
    /// number of points the entrance is over.
    /// </summary>
    private int currentSpawnMoveIndex;
    private ForceMoveCommandInfo? spawnMoveInfo;
    private List<GroundNode>? straightPath;

    protected override ActionState ActionAppear => ActionState.Default;
    protected override ActionState ActionMoveIng => ActionState.Phase01;
    protected override ActionState ActionJump => ActionState.Phase02;

    /// <summary>
    /// Without a setting the list is empty, and the entrance ends after the appearance.
    /// </summary>
    private List<SpawnMovePoint> MovePoints => character.AppearSetting?.MovePoints ?? [];

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        if (character.AppearSetting?.IsApearActionOn == true && Elapsed < appearFrameDuration)
        {
            ActionState = ActionAppear;
            SetLock(true);
        }
        else
        {
            ActionState = ActionMoveIng;
        }
    }

    public override void Update(Battle battle)
    {
        if (battle is null)
            return;
        StartOnce();
        if (ActionState == ActionAppear && Appear(battle))
            return;
        // The Progress test matters when Appear has just ended the action: the same frame must not
        // walk on.
        if (Progress == ActionProgress.Running && MoveOn(battle) && ActionState == ActionJump)
            CheckAndReleaseActionJump();
    }

    private bool Appear(Battle battle)
    {
        if (Elapsed >= appearFrameDuration)
        {
            // The first step is tried in the frame in which the appearance ends. The action is
            // over only if there are no points, or if that step used up the last one.
            if (MovePoints.Count == 0
                || (character.CurrentKnockbackInfo is null && !Move(battle) && currentSpawnMoveIndex >= MovePoints.Count))
            {
                End();
                return false;
            }
            ActionState = ActionMoveIng;
        }
        CountFrame();
        return true;
    }

    private bool MoveOn(Battle battle)
    {
        // Move also returns false when one point is done, so the index decides: with three points,
        // the action goes on until it is 3. During a knockback Move is not called and the point
        // stays.
        if (MovePoints.Count > 0 && (character.CurrentKnockbackInfo is not null || Move(battle)
            || currentSpawnMoveIndex < MovePoints.Count))
        {
            CountFrame();
            return true;
        }
        End();
        return false;
    }

    private bool Move(Battle battle)
    {
        if (currentSpawnMoveIndex >= MovePoints.Count)
            return false;
        var point = MovePoints[currentSpawnMoveIndex];
        // A tile without a node can't be reached, so the point is passed over and the next one
        // follows in the next frame.
        if (battle.Ground.Grid[point.TileX, point.TileY] is not GroundNode goal)
        {
            SetMoveComplete(battle);
            return false;
        }
        var path = PathTo(battle, point, goal);
        if (path is not { Count: > 0 } || path[^1] == character.NearestGroundNode)
        {
            SetMoveComplete(battle);
            return false;
        }
        Follow(path);
        CheckAndSetJumpState(battle);
        return IsTakingOff || ProcessMoveToCurrentPathIndex(battle);
    }

    private List<GroundNode>? PathTo(Battle battle, SpawnMovePoint point, GroundNode goal)
    {
        // Without a search the path is the goal alone, and the character heads straight for it.
        // The list is kept until the point is done.
        if (!point.NeedFindPath)
            return straightPath ??= [goal];
        // Made once for each point and reused, as this runs every frame; SetMoveComplete drops it.
        spawnMoveInfo ??= new ForceMoveCommandInfo(battle, goal, ForceMoveCommandInfo.PriorityGroundCommand, false, false, false,
            Vec2.Zero);
        return spawnMoveInfo.GetPathList(character);
    }

    /// <summary>On to the next point.</summary>
    protected override void SetMoveComplete(Battle battle)
    {
        character.IsOnJump = false;
        spawnMoveInfo = null;
        straightPath = null;
        // Emptied so that Follow takes the next path as new. The walk uses this same list, but
        // returns right after calling here.
        currentPaths?.Clear();
        currentTargetIndexInPath = 0;
        currentSpawnMoveIndex++;
    }
}
