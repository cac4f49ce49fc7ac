/*
 * Walks a character along the path of its order or, without one, to its place in the group's
 * formation. Enter looks up the beacon and begins by putting a mounted weapon away; each Update
 * then runs one phase, and ActionState says which. Move chooses the path, holds the character back
 * until the group is ready, and leaves the walking to the base class. The run ends on arrival or
 * when a target stands in the line of fire, and ReleaseOrder then gives up the order. Leave keeps
 * ActionState, so Enter has to cope with the phase of the run before.
 */
namespace Zorv.Battles;

/// <summary>Walks to its place in the formation, or where an order sends it.</summary>
public sealed class MoveToFormationBeaconAction(Character executer) : BaseMoveAction(executer, BehaviorType.MoveToFormationBeacon)
{
    /// <summary>
    /// Move holds the character in place for this long after a jump begins: with jumpStartFrame 30
    /// it goes on at Elapsed 40.
    /// </summary>
    private const int FramesOfTakeOff = 10;

    /// <summary>
    /// Looked up anew by each Enter. While it is null, only an order can supply a path.
    /// </summary>
    private GroundFormationBeacon? formationBeacon;

    /// <summary>The character has set out and no longer waits for the others.</summary>
    private bool isWaitOtherCharacter;

    protected override ActionState ActionMoveIng => ActionState.Default;
    protected override ActionState ActionIdle => ActionState.Phase01;
    protected override ActionState ActionJump => ActionState.Phase02;
    protected override ActionState ActionMoveStart => ActionState.Phase03;
    protected override ActionState ActionMoveEnd => ActionState.Phase04;
    protected override ActionState ActionUnmountWeapon => ActionState.Phase05;
    protected override ActionState ActionMountWeapon => ActionState.Phase06;

    /// <summary>The order that this run serves.</summary>
    public ForceMoveCommandInfo? OriginalForceMoveCommandInfo { get; set; }

    /// <summary>
    /// While this holds, Update does not lift the lock on its own; UpdateActionUnmountWeapon does
    /// so once its time is up.
    /// </summary>
    private bool IsHandlingWeapon => ActionState == ActionMountWeapon || ActionState == ActionUnmountWeapon;

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReadyEndDuration", out unmountWeaponDuration);
        character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReadyStartDuration", out mountWeaponDuration);
        // A mounted weapon comes first, under lock, for the frames read above. Otherwise a phase
        // left from the last run, such as ActionMoveEnd, becomes ActionMoveIng; idle and moving
        // stay, as Move can begin the start phase from either.
        if (character.IsWeaponMounted)
        {
            SetLock(true);
            ActionState = ActionUnmountWeapon;
        }
        else if (!IsHandlingWeapon)
        {
            if (ActionState != ActionIdle && ActionState != ActionMoveIng)
                ActionState = ActionMoveIng;
            SetLock(false);
        }
        OriginalForceMoveCommandInfo = character.CurrentForceMoveCommandInfo;
        formationBeacon = character.CharacterGroup.FindFormationBeacon(character);
        isWaitOtherCharacter = false;
        mountWeaponStartFrame = 0;
    }

    public override void Update(Battle battle)
    {
        if (battle is null)
            return;
        // A changed order is adopted only if the behaviour before this one was the same walk.
        // Otherwise the old reference stays and, unless it is null, keeps ReleaseOrder from
        // clearing the newer order.
        if (character.CurrentForceMoveCommandInfo != OriginalForceMoveCommandInfo
            && character.PrevBehavior == BehaviorType.MoveToFormationBeacon)
            OriginalForceMoveCommandInfo = character.CurrentForceMoveCommandInfo;
        StartOnce();
        // The first operand that returns true ends the frame. An instant move that has placed the
        // character returns false, so an end phase begun by it is handled below in the same frame.
        if ((character.CurrentForceMoveCommandInfo is { IsInstantMove: true } order && ProcessInstantMove(battle, order))
            || (ActionState == ActionUnmountWeapon && UpdateActionUnmountWeapon(battle))
            || (ActionState == ActionMoveStart && UpdateActionMoveStart(battle)))
            return;
        if (ActionState == ActionMoveEnd)
        {
            UpdateStop();
            return;
        }
        if (ActionState == ActionMountWeapon)
        {
            UpdateActionMountWeapon(battle);
            return;
        }
        if (!IsHandlingWeapon)
            SetLock(false);
        if (character.HasTarget && character.PathFinder.IsTargetOnLineOfFire && UpdateTargetFound())
            return;
        // A knockback skips Move by short circuit, so the character does not walk while it is
        // pushed, yet its jump can still be released.
        if ((character.CurrentKnockbackInfo is not null || Move(battle)) && ActionState == ActionJump)
            CheckAndReleaseActionJump();
        CountFrame();
    }

    /// <summary>The order is fulfilled, unless another one has come meanwhile.</summary>
    private void ReleaseOrder()
    {
        if (OriginalForceMoveCommandInfo is null || OriginalForceMoveCommandInfo == character.CurrentForceMoveCommandInfo)
            character.ClearCurrentForceMoveCommandInfo(OriginalForceMoveCommandInfo?.Priority ?? 0);
    }

    private bool ProcessInstantMove(Battle battle, ForceMoveCommandInfo order)
    {
        character.IsOnJump = false;
        var path = order.IsTargetPointFormationBeacon ? formationBeacon?.PathList : order.GetPathList(character);
        if (path is not { Count: > 0 })
        {
            ReleaseOrder();
            return false;
        }
        // The offset can lead off the walkable ground, so the sum is snapped to a node where the
        // character can stay.
        var goal = order.KeepRelativePosition
            ? battle.Ground.Grid.FindNearestCanStayNode(path[^1].Position2D + order.PositionOffset, character.PassableNodeType)! : path[^1];
        // An order that does not interrupt gets the start phase first, if the character has frames
        // for it and none are counted yet.
        if (!order.IsInterruptCurrentAction && character.MoveStartFrame >= 1 && Elapsed == 0)
        {
            character.Direction = goal.Position2D - character.Position2D;
            ActionState = ActionMoveStart;
            return true;
        }
        character.SetNearestGroundNode(goal);
        character.SetPosition(goal.Position2D);
        ReleaseOrder();
        if (!BeginMoveEnd() && ActionState != ActionIdle)
            ActionState = ActionIdle;
        return false;
    }

    protected override bool UpdateActionUnmountWeapon(Battle battle)
    {
        // With a duration of 12, Elapsed 0 to 11 wait and 12 clears the mounted flag. The false at
        // the end lets Update walk in that same frame.
        if (Elapsed < unmountWeaponDuration)
        {
            CountFrame();
            return true;
        }
        character.IsWeaponMounted = false;
        SetLock(false);
        return false;
    }

    private void UpdateStop()
    {
        // A moveEndFrame of 40 and a MoveEndFrame of 12 keep this phase until Elapsed is 52; only
        // then is the order released.
        if (Elapsed < moveEndFrame + character.MoveEndFrame)
        {
            CountFrame();
            return;
        }
        ActionState = ActionIdle;
        ReleaseOrder();
        character.IsOnJump = false;
        OnFinished();
    }

    private bool UpdateTargetFound()
    {
        // False lets Update go on to Move, so a target does not cut a jump short.
        if (character.IsOnJump)
            return false;
        ReleaseOrder();
        if (BeginMoveEnd())
        {
            CountFrame();
            return true;
        }
        character.IsOnMoveEndRootMotion = false;
        character.IsOnJump = false;
        End();
        return true;
    }

    private bool Move(Battle battle)
    {
        var hasGoal = character.CurrentForceMoveCommandInfo?.TargetNode is not null;
        var path = hasGoal ? character.CurrentForceMoveCommandInfo!.GetPathList(character)
            : formationBeacon?.GetPathToCurPositionInFormationBeacon(true, Elapsed == 0);
        // No path and standing on its last node count alike as arrival. Stop is skipped in idle,
        // or an idle character would finish anew in each frame.
        if (path is not { Count: > 0 } || path[^1] == character.NearestGroundNode)
        {
            ReleaseOrder();
            if (ActionState != ActionIdle)
                Stop();
            return false;
        }
        // Compared by reference: a new list is followed afresh even if its nodes are the same.
        if (!ReferenceEquals(path, currentPaths))
        {
            Follow(path);
            if ((ActionState == ActionIdle || ActionState == ActionMoveIng) && character.MoveStartFrame >= 1 && Elapsed == 0)
            {
                character.LookAt(currentPaths![^1].Position2D);
                ActionState = ActionMoveStart;
                return true;
            }
        }
        // Only a formation walk that has not set out waits. The flag set below stays true until
        // the next Enter, so the others cannot halt a character midway.
        if (!hasGoal && !isWaitOtherCharacter && MustWait())
        {
            if (ActionState != ActionIdle)
                ActionState = ActionIdle;
            return true;
        }
        CheckAndSetJumpState(battle);
        // The weapon can be mounted again after Enter. Elapsed returns to 0 because the unmount
        // phase compares it with its whole duration.
        if (character.IsWeaponMounted)
        {
            SetLock(true);
            Elapsed = 0;
            ActionState = ActionUnmountWeapon;
            return true;
        }
        isWaitOtherCharacter = true;
        if (character.IsOnJump && Elapsed < jumpStartFrame + FramesOfTakeOff)
            return true;
        if (ActionState != ActionMoveIng && ActionState != ActionJump)
            ActionState = ActionMoveIng;
        return ProcessMoveToCurrentPathIndex(battle);
    }

    /// <summary>For members still fighting, and for members that have fallen behind.</summary>
    private bool MustWait()
    {
        if (formationBeacon is null)
            return false;
        foreach (var other in character.CharacterGroup.AliveCharacters)
            if (!other.IsInteractWithTSS
                && other.CurrentBehavior is not (BehaviorType.Move or BehaviorType.MoveToFormationBeacon or BehaviorType.MoveAttack
                    or BehaviorType.Idle))
                return true;
        // Waits if the last member has covered a tenth and this one is at least two path nodes
        // ahead. With 15 nodes, 0.5 against 0.4 gives 1.5, cut to 1, and it goes; 0.7 against 0.4
        // gives about 4, and it waits.
        return formationBeacon.MinPositionRatioInGroup >= 0.1f
            && Truncate.ToInt32((formationBeacon.MyPositionRatioInGroup - formationBeacon.MinPositionRatioInGroup)
                * (formationBeacon.PathList?.Count ?? 0)) > 1;
    }

    private void Stop()
    {
        // With an end phase, UpdateStop finishes the action later; without one it finishes here.
        if (BeginMoveEnd())
            return;
        if (ActionState != ActionIdle)
            ActionState = ActionIdle;
        character.IsOnJump = false;
        OnFinished();
    }

    protected override void SetMoveComplete(Battle battle)
    {
        Stop();
        ReleaseOrder();
        character.IsOnJump = false;
    }

    /// <summary>The phase stays for the next run.</summary>
    public override void Leave()
    {
        Elapsed = Endless;
        // Has the beacon renew its path, so the next run need not follow this one's.
        formationBeacon?.SetDirtyBitToUpdatePath(this, EventArgs.Empty);
    }
}
