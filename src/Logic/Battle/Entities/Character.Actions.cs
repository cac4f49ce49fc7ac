/*
 * Keeps a character's action objects in a table by behaviour and form, and makes one of them
 * current at a time. Setting the behaviour only looks up the object; entering, interrupting and
 * leaving are calls on the action itself. Registering an action can hook its events, through which
 * the character holds or frees the action lock and informs its own listeners. Forced moves and
 * walks to a position are stored as orders that may cut the current action short. Crowd control
 * setters hand their values to actions already in the table.
 */
namespace Zorv.Battles;

// What a character can do, what it does, and where it is sent.
public partial class Character
{
    /// <summary>An order to walk sideways along the screen.</summary>
    public sealed class MoveToWorldPositionCommand(bool isLeft, Vec2 targetPosition)
    {
        public bool IsLeft { get; } = isLeft;
        public Vec2 TargetPosition { get; } = targetPosition;
    }

    /// <summary>
    /// Null until a behaviour is found in the table, and again after a forced move has cut an
    /// action short; the properties below then give None, Default and 0.
    /// </summary>
    private HeroAction? currentAction;

    /// <summary>One of each for all of the character's dozens of actions.</summary>
    private EventHandler? actionStarted, actionFinished, actionInterrupted, actionStateChanged;

    /// <summary>By behaviour and form; what serves both forms stands in it twice.</summary>
    public FormTable<BehaviorType, HeroAction> ActionTable { get; } = [];

    /// <summary>While it is held, only an action's end lets the next one in.</summary>
    public ActionLock ActionLock { get; } = new();

    public BehaviorType PrevBehavior { get; set; }

    /// <summary>Waits for the end of a jump.</summary>
    public BehaviorType NextForcedBehavior { get; set; }

    public ForceMoveCommandInfo? CurrentForceMoveCommandInfo { get; set; }

    public MoveToWorldPositionCommand? CurrentMoveToWorldPositionCommand { get; private set; }

    public override HeroAction? CurrentAction
    {
        get => currentAction;
        protected set => currentAction = value;
    }

    public override BehaviorType CurrentBehavior
    {
        get => CurrentAction?.BehaviorType ?? BehaviorType.None;
        // Swaps the object without calling Interrupt, Leave or Enter, which are left to the
        // caller. Without an entry for the current form, Idle takes its place and the lock stays
        // as it was; without Idle either, nothing changes.
        set
        {
            if (ActionTable.TryGetValue((value, CurrentForm.IsFormConversed), out var action))
            {
                CurrentAction = action;
                ActionLock.Set(action.IsLocking);
            }
            else if (ActionTable.TryGetValue((BehaviorType.Idle, CurrentForm.IsFormConversed), out var idle))
            {
                CurrentAction = idle;
            }
        }
    }

    public override ActionState CurrentActionState => CurrentAction?.ActionState ?? ActionState.Default;

    public int CurrentActionElapsed => CurrentAction?.Elapsed ?? 0;

    public int CurrentActionDuration => CurrentAction?.Duration ?? 0;

    /// <summary>
    /// If elapsed time runs past the duration, this stays at 0: 40 of 30 does not give -10.
    /// </summary>
    public int CurrentActionRemain => Math.Max(0, CurrentActionDuration - CurrentActionElapsed);

    public bool IsReloading => CurrentBehavior == BehaviorType.NormalAttack01 && CurrentActionState == ActionState.Phase01;

    public void InterruptCurrentAction(Battle battle, BehaviorType nextBehavior)
    {
        // Interrupted while still current, so that handlers reading CurrentBehavior see the old
        // action. Enter then goes to what the setter picked, which is Idle if the form has no
        // entry for nextBehavior.
        CurrentAction?.Interrupt();
        CurrentBehavior = nextBehavior;
        CurrentAction?.Enter(battle);
    }

    /// <summary>
    /// When two calls register one object for both forms, only one of them may ask for listeners,
    /// or each event would be handled twice. An entry under the same key is replaced.
    /// </summary>
    public void RegisterAction(HeroAction? action, bool isFormConversed, bool isAddEventListener)
    {
        if (action is null)
            return;
        if (isAddEventListener)
            Listen(action);
        ActionTable[(action.BehaviorType, isFormConversed)] = action;
    }

    public void RegisterActionForAllCases(HeroAction? action)
    {
        if (action is null)
            return;
        // One subscription is enough, as both entries hold the same object.
        Listen(action);
        ActionTable[(action.BehaviorType, false)] = action;
        ActionTable[(action.BehaviorType, true)] = action;
    }

    public void UnregisterAction(BehaviorType type, bool isFormConversed)
    {
        if (!ActionTable.Remove((type, isFormConversed), out var action))
            return;
        action.Started -= actionStarted;
        action.Finished -= actionFinished;
        action.Interrupted -= actionInterrupted;
        action.ActionStateChanged -= actionStateChanged;
    }

    private void Listen(HeroAction action)
    {
        action.Started += actionStarted ??= Action_Started;
        action.Finished += actionFinished ??= Action_Finished;
        action.Interrupted += actionInterrupted ??= Action_Interrupted;
        action.ActionStateChanged += actionStateChanged ??= Action_ActionStateChanged;
    }

    /// <summary>
    /// Null means an empty table or a skill type without behaviours; an empty list means that none
    /// of its behaviours is registered. The conversed form comes first, and an action registered
    /// for both forms is listed twice.
    /// </summary>
    public List<HeroAction>? FindActions(SkillType type)
    {
        if (ActionTable.Count == 0 || SkillService.GetBehaviors(type) is not { Count: > 0 } behaviors)
            return null;
        var actions = new List<HeroAction>();
        foreach (var behavior in behaviors)
        {
            if (ActionTable.TryGetValue((behavior, true), out var conversed))
                actions.Add(conversed);
            if (ActionTable.TryGetValue((behavior, false), out var normal))
                actions.Add(normal);
        }
        return actions;
    }

    public bool TryGetNormalAttackAnimationFrame(SkillSlot slot, string key, out int frame)
    {
        // The chain below can stop before its last lookup, so the out value must be set here.
        frame = 0;
        var isFormConversed = CurrentForm.IsFormConversed;
        return ActionTable.TryGetValue((SkillProcessor.FindBehavior(slot, isFormConversed), isFormConversed), out var action)
            && action is NewNormalAttackAction attack && attack.AnimationFrames.TryGetValue(key, out frame);
    }

    public bool CanNormalAttackTarget => HasTarget && IsTargetInRange() && PathFinder.IsTargetOnLineOfFire
        && (TargetContainer.MainTarget is not Character target || !IsChangeToForcedTargetRequired(target, SkillSlot.NormalAttack01));

    // What crowd control makes it do.

    public void SetFearActionProperty(int duration, long speedRate, EntityId sourceId) =>
        ActionOf<FearedAction>(BehaviorType.Feared)?.SetNewTarget(BattleCache, sourceId, speedRate, duration);

    public void SetCharmedActionProperty(int duration, long speedRate, EntityId sourceId) =>
        ActionOf<CharmedAction>(BehaviorType.Charmed)?.SetNewTarget(BattleCache, sourceId, speedRate, duration);

    public void SetFollowingActionProperty(int duration, EntityId sourceId)
    {
        if (ActionOf<FollowingAction>(BehaviorType.Following) is FollowingAction action)
        {
            action.Source = sourceId;
            action.Duration = duration;
        }
    }

    public void SetKnockbackActionProperty(int duration, Vec2 dir, float distance, TransitionType transition) =>
        ActionOf<KnockbackAction>(BehaviorType.Knockback)?.SetProperty(duration, distance, dir, transition);

    public void SetPullingActionProperty(int duration, Vec2 dest, float offsetDistance, TransitionType transition) =>
        ActionOf<PullingAction>(BehaviorType.Pulling)?.SetProperty(duration, dest, offsetDistance, transition);

    public void SetWanderActionProperty(int duration)
    {
        if (ActionOf<WanderAction>(BehaviorType.Wander) is WanderAction action)
            action.Duration = duration;
    }

    /// <summary>
    /// Looks under the normal form whatever form the character has now, so crowd control actions
    /// must be registered there. A missing entry or one of another type gives null, and the setters
    /// above then do nothing.
    /// </summary>
    private T? ActionOf<T>(BehaviorType behavior) where T : HeroAction =>
        ActionTable.TryGetValue((behavior, false), out var action) ? action as T : null;

    public void SetAppearAction(bool appearAction, List<SpawnMovePoint>? movePoints)
    {
        IsAppearFinished = false;
        AppearSetting = new AppearSetting { IsApearActionOn = appearAction, MovePoints = movePoints };
    }

    private void Action_Started(object? sender, EventArgs e)
    {
        if (sender is not HeroAction action)
            return;
        // An action that does not lock leaves the lock alone here; it is freed by the behaviour
        // setter or Action_Finished.
        if (action.IsLocking)
            ActionLock.Set(true);
        ActionChanged?.Invoke(this, new ActionChangedEventArgs(EntityId, action.BehaviorType, action.ActionState, true));
    }

    /// <summary>The dead and the retreating never leave what they do.</summary>
    private void Action_Finished(object? sender, EventArgs e)
    {
        if (sender is not HeroAction action || action is DeadAction or RetreatAction)
            return;
        // Freed before Leave, so that whatever Leave sets off already finds the lock open.
        ActionLock.Set(false);
        action.Leave();
    }

    private void Action_Interrupted(object? sender, EventArgs e)
    {
        if (sender is HeroAction action)
            ActionInterrupted?.Invoke(this, new ActionChangedEventArgs(EntityId, action.BehaviorType, action.ActionState, false));
    }

    /// <summary>
    /// Reports the character's current behaviour and state, not the sender's. The false flag keeps
    /// listeners that count skills from taking a change of state for a new use.
    /// </summary>
    private void Action_ActionStateChanged(object? sender, EventArgs e) =>
        ActionChanged?.Invoke(this, new ActionChangedEventArgs(EntityId, CurrentBehavior, CurrentActionState, false));

    // Orders.

    /// <summary>Refused while a more urgent one is in force. None ends the one in force.</summary>
    public bool SetCurrentForceMoveCommandInfo(ForceMoveCommandInfo? cmd)
    {
        if (cmd is null)
        {
            // Clears the order whatever its priority, and has the formation beacon, if there is
            // one, marked for a path update.
            CurrentForceMoveCommandInfo = null;
            CharacterGroup?.FindFormationBeacon(this)?.SetDirtyBitToUpdatePath(this, EventArgs.Empty);
            return true;
        }
        // Equal priority replaces: with 5 in force, 4 is refused, while 5 and 6 are taken.
        if (CurrentForceMoveCommandInfo is ForceMoveCommandInfo current && current.Priority > cmd.Priority)
            return false;
        CurrentForceMoveCommandInfo = cmd;
        if (!cmd.IsInterruptCurrentAction)
            return true;
        // Interrupt must come while there is still an action to call. The target and skill order
        // go too, so that they do not compete with the move.
        CurrentAction?.Interrupt();
        CurrentAction = null;
        ClearTargetAndSkillCommandInfo();
        return true;
    }


    public void SetMoveToWorldPositionCommand(bool isLeft, Vec2 position)
    {
        // Under a forced status the order is dropped, not kept for later.
        if (ForceActionStatus != HeroStatus.None)
            return;
        CurrentMoveToWorldPositionCommand = new MoveToWorldPositionCommand(isLeft, position);
        // An Ex skill is left to finish and a sideways walk goes on. The command is stored even
        // so, for CheckAndMoveToWorldPosition to pick up.
        if (!IsCurrentActionExSkill && CurrentBehavior is not (BehaviorType.MoveLeft or BehaviorType.MoveRight))
            CurrentAction?.Interrupt();
    }

    public void RemoveMoveToWorldPositionCommand() => CurrentMoveToWorldPositionCommand = null;

    /// <summary>
    /// True as long as a command is stored, even if the walk is under way. The behaviour is set
    /// only when it differs, so that repeated calls do not start the walk afresh.
    /// </summary>
    public bool CheckAndMoveToWorldPosition()
    {
        if (CurrentMoveToWorldPositionCommand is not MoveToWorldPositionCommand command)
            return false;
        var behavior = command.IsLeft ? BehaviorType.MoveLeft : BehaviorType.MoveRight;
        if (CurrentBehavior != behavior)
            SetBehavior(behavior);
        return true;
    }
}
