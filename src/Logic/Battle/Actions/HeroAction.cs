/*
 * Provides the frame-counted life cycle that actions of battle entities share. Enter resets the
 * count, Update raises Started on the first frame and Finished once Duration is reached, and Leave
 * puts the object back to rest for its next run. Elapsed against Duration is the only measure of
 * progress, so an action without a fixed length sets Duration to Endless and stops through End.
 * UpdatePosition serves actions that move their executer along a curve.
 */
namespace Zorv.Battles;

public enum ActionProgress
{
    None = 0,
    Running = 1,
    Finished = 2,
}

/// <summary>The step of an action. Each action gives its phases their own meaning.</summary>
public enum ActionState
{
    /// <summary>
    /// Value after Leave, and so the phase in which a new run begins unless Enter chooses another.
    /// </summary>
    Default = 0,
    Phase01 = 1,
    Phase02 = 2,
    Phase03 = 3,
    Phase04 = 4,
    Phase05 = 5,
    Phase06 = 6,
    Phase07 = 7,
    Phase08 = 8,
    Phase09 = 9,
    /// <summary>
    /// Marks a phase that a kind of action does not have, as in the virtual properties of
    /// BaseMoveAction.
    /// </summary>
    None = 10,
}

/// <summary>What a character does. Groups of ten are addressed as their first value plus 0 to 9.</summary>
public enum BehaviorType
{
    /// <summary>
    /// Members without a number follow the one before, so inserting one shifts those after it.
    /// UseExSkill01 plus 3 is 14, UseExSkill04.
    /// </summary>
    None = 0,
    NormalAttack01 = 1, NormalAttack02, NormalAttack03, NormalAttack04, NormalAttack05, NormalAttack06, NormalAttack07, NormalAttack08,
    NormalAttack09, NormalAttack10,
    UseExSkill01 = 11, UseExSkill02, UseExSkill03, UseExSkill04, UseExSkill05, UseExSkill06, UseExSkill07, UseExSkill08, UseExSkill09,
    UseExSkill10,
    UsePublicSkill01 = 21, UsePublicSkill02, UsePublicSkill03, UsePublicSkill04, UsePublicSkill05, UsePublicSkill06, UsePublicSkill07,
    UsePublicSkill08, UsePublicSkill09, UsePublicSkill10,
    Dead = 50, Dying, Retreat, EnterGround, TSSInteract, Idle,
    Stunned = 100, Hit, Knockback, Panic, Paralysis, Emp, Purify, Groggy, GroggyDead,
    Move = 200, MoveToFormationBeacon, MoveLeft, MoveRight, MoveAttack, ReleaseFormConversion,
    Walk = 300, Stop, Seek, Flee, Evade, Wander, SeekPosition, Feared, Airborn, Charmed, Pulling, Stasis, Following,
    MetamorphNormalAttack01,
}

/// <summary>Held while something runs that a new decision must not replace.</summary>
public sealed class ActionLock
{
    /// <summary>
    /// A single flag, not a count: one Set(false) frees it however often it was set.
    /// </summary>
    public bool IsLocked { get; private set; }

    public void Set(bool isLocked) => IsLocked = isLocked;
}

/// <summary>One thing that an entity can do. The object lives as long as its owner and runs again and again, counted in frames.</summary>
public abstract class HeroAction(BattleEntity executer, BehaviorType behaviorType) : IEquatable<HeroAction>
{
    /// <summary>
    /// Serves as a Duration that counting does not reach in practice, and as the Elapsed of an
    /// action that is over.
    /// </summary>
    protected const int Endless = int.MaxValue;

    private ActionState actionState;

    public event EventHandler? Started;
    public event EventHandler? Finished;
    public event EventHandler? Interrupted;
    public event EventHandler? ActionStateChanged;

    public BehaviorType BehaviorType { get; } = behaviorType;

    public BattleEntity Executer { get; } = executer;

    public EntityId ExecuterId => Executer?.EntityId ?? EntityId.Invalid;

    /// <summary>While it runs, it holds its owner's lock.</summary>
    public bool IsLocking { get; set; }

    /// <summary>Frames since it was entered.</summary>
    public int Elapsed { get; protected set; }

    /// <summary>
    /// By default an action finishes with its first Update.
    /// </summary>
    public int Duration { get; set; } = 1;

    public ActionState ActionState
    {
        get => actionState;
        protected set
        {
            // Raises the event on each assignment, even of the same value. Enter and Leave write
            // the field instead, so their resets are silent.
            actionState = value;
            ActionStateChanged?.Invoke(this, EventArgs.Empty);
        }
    }

    /// <summary>
    /// Never gives None. An endless action counts as finished once End or Leave sets Elapsed to
    /// Endless, as the comparison is strict.
    /// </summary>
    public ActionProgress Progress => Elapsed < Duration ? ActionProgress.Running : ActionProgress.Finished;

    public virtual void Enter(Battle battle)
    {
        Elapsed = 0;
        actionState = ActionState.Default;
    }

    public virtual void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // Has to come before CountFrame, because Started depends on Elapsed still being 0.
        StartOnce();
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    public virtual void Leave()
    {
        actionState = ActionState.Default;
        Elapsed = Endless;
    }

    /// <summary>Ends it before its time.</summary>
    public virtual void Interrupt()
    {
        // Listeners hear Interrupted first, then Finished as with a normal end. Elapsed is not
        // changed, so Progress may still say Running until Leave.
        Interrupted?.Invoke(this, EventArgs.Empty);
        OnFinished();
    }

    protected void StartOnce()
    {
        if (Elapsed == 0)
            Started?.Invoke(this, EventArgs.Empty);
    }

    protected void CountFrame()
    {
        // Stops at the largest int; one more would overflow to a negative count and make a
        // finished action look as if it were running.
        if (Elapsed < Endless)
            Elapsed++;
    }

    protected void OnFinished() => Finished?.Invoke(this, EventArgs.Empty);

    protected void End()
    {
        Elapsed = Endless;
        OnFinished();
    }

    /// <summary>Carries the executer along a curve. What is blocked is left out, and the next, shorter step is tried.</summary>
    protected void UpdatePosition(Battle battle, TransitionType transition, Vec2 start, Vec2 end, float rate)
    {
        if (transition == TransitionType.None)
            return;
        var goal = Transition.Evaluate(transition, start, end, rate);
        // Walkable ground is open to every executer; air units and TSSCharacter may also enter
        // TSSOnly nodes.
        var limit = Executer is TSSCharacter or Character { IsAirUnit: true } ? GroundNodeType.TSSOnly : GroundNodeType.WalkAble;
        var way = goal - Executer.Position2D;
        var direction = way.Normalized;
        var grid = battle.Ground.Grid;
        // Goes in steps of one grid gap so that no node is jumped over: with a gap of 0.5, a way
        // of 1.2 is walked as 0.5, 0.5 and 0.2.
        for (var rest = way.Magnitude; rest > 0; rest -= grid.Gap)
        {
            var place = Executer.Position2D + direction * Math.Min(grid.Gap, rest);
            if (grid.NearestNode(place) is not GroundNode node || (node.NodeType != GroundNodeType.WalkAble && node.NodeType != limit))
                continue;
            Executer.Move(place);
            if (Executer.NearestGroundNode != node)
                Executer.SetNearestGroundNode(node);
        }
    }

    /// <summary>
    /// Compares the state of the run, not only whose action it is: the same kind of action at
    /// another frame is not equal.
    /// </summary>
    public virtual bool Equals(HeroAction? other) => other is not null && (ReferenceEquals(this, other) || (ExecuterId == other.ExecuterId
        && BehaviorType == other.BehaviorType && ActionState == other.ActionState && Elapsed == other.Elapsed
        && Duration == other.Duration));

    public override bool Equals(object? obj) => Equals(obj as HeroAction);

    /// <summary>
    /// Changes as the action runs, so an action must not serve as a key in a hash set or dictionary
    /// while it is counted.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(ExecuterId.GetHashCode(), Elapsed, Duration, (int)BehaviorType, (int)ActionState);

    public override string ToString() => $"Type: {GetType().Name}/Elapsed:({Elapsed}/{Duration})/Behavior:{BehaviorType}_{ActionState}";
}
