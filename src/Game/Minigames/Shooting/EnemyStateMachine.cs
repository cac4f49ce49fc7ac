/*
 * Drives an enemy against the player: idle without a target, moving until he is in range with a
 * clear line, then attacking or using a public skill, with a rest after the attack if he has one.
 * The inherited `Update` runs the current behaviour, and the machine answers its questions about
 * range and sight. Idle and moving look for a chance to attack as they update, while attack, rest
 * and skills decide when the animation controller calls back at the end of a cycle or scene. All
 * share the blackboard's target, which the range check sets anew.
 */
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>An enemy: he comes near enough, then stands and attacks.</summary>
public sealed class EnemyStateMachine : CharacterStateMachine
{
    /// <summary>
    /// Caps the width of the sight check: a `BodyRadius` of 0.5 is tested as 0.3, one of 0.2 as
    /// 0.2.
    /// </summary>
    private const float WidestSight = 0.3f;

    public EnemyStateMachine(Character character) : base(character)
    {
        Behaviours[CharacterState.Idle] = new BehaviourEnemyIdle(this);
        Behaviours[CharacterState.Move] = new BehaviourEnemyMove(this);
        Behaviours[CharacterState.Attack] = new BehaviourEnemyAttack(this);
        Behaviours[CharacterState.Delay] = new BehaviourEnemyDelay(this);
        for (var i = 1; i <= 3; i++)
            Behaviours[CharacterState.PublicSkill1 + i - 1] = new BehaviourEnemyPublicSkill(this, i);
        // Must come last: it enters the state at once, and a state without a behaviour is only
        // logged as an error.
        ChangeState(CharacterState.Idle);
    }

    public override Character? GetTarget() => MGSManager.Instance.Player;

    /// <summary>
    /// Also renews the blackboard's target, so the sight checks may use it without a null check
    /// once this is true.
    /// </summary>
    public bool IsInAttackRange() => (BlackBoard.Target = GetTarget()) is Character target && target != null
        && Vector3.Distance(Character.Transform.Position, target.Transform.Position) <= Character.Stat.AttackRange.Meters;

    /// <summary>Whether he begins to attack: a shot needs room on both sides.</summary>
    public bool CanChangeAttackState() => IsInAttackRange() && (Character.Data.IgnoreObstacleCheck
        || !IsBlocked(BlackBoard.Target!, Math.Min(Character.Data.BodyRadius, WidestSight), GetAvailableSkillData()));

    /// <summary>Whether he goes on: seeing the player is enough.</summary>
    public bool CanAttack() => IsInAttackRange()
        && (Character.Data.IgnoreObstacleCheck || !IsBlocked(BlackBoard.Target!, GetAvailableSkillData()));
}

public abstract class EnemyBehaviourBase(EnemyStateMachine machine) : BehaviourBase(machine)
{
    /// <summary>
    /// Hides the base property to give the behaviours the enemy's own checks.
    /// </summary>
    protected new EnemyStateMachine Machine => machine;

    protected void LookAtTarget()
    {
        if (BlackBoard.Target is Character target && target != null)
            Machine.LookAtTarget(target.Transform.Position);
    }

    /// <summary>After a rest or a skill.</summary>
    protected bool GoOn()
    {
        BlackBoard.Target = Machine.GetTarget();
        // The order matters: `ChangeAttackOrPublic` already changes the state when it succeeds, so
        // it is asked only after `CanAttack`. It fails for an enemy with nothing to attack with,
        // who then moves.
        if (BlackBoard.Target == null)
            ChangeState(CharacterState.Idle);
        else if (!Machine.CanAttack() || !Machine.ChangeAttackOrPublic())
            ChangeState(CharacterState.Move);
        // Every branch has begun a state, so the controller must not announce another cycle of the
        // old one.
        return true;
    }
}

public sealed class BehaviourEnemyIdle(EnemyStateMachine machine) : EnemyBehaviourBase(machine)
{
    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        Character.NavToggle(false);
        AnimationController.Play(AnimatorState.Idle, null);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        BlackBoard.Target = Machine.GetTarget();
        if (BlackBoard.Target != null && !(Machine.CanChangeAttackState() && Machine.ChangeAttackOrPublic()))
            ChangeState(CharacterState.Move);
    }
}

public sealed class BehaviourEnemyMove(EnemyStateMachine machine) : EnemyBehaviourBase(machine)
{
    /// <summary>Seconds after which the way is looked up anew.</summary>
    private const float moveDestTickTime = 1;

    /// <summary>
    /// Kept when the state is left; an agent without a path asks for one regardless of it.
    /// </summary>
    private float tick;

    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        Character.NavToggle(true);
        AnimationController.Play(AnimatorState.Move, null);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        // While the agent is off he stays in this state and doesn't look for an attack either.
        if (!Character.Agent.Enabled)
            return;
        BlackBoard.Target = Machine.GetTarget();
        if (BlackBoard.Target == null)
        {
            ChangeState(CharacterState.Idle);
            return;
        }
        // Comes before the path, so none is requested in the update in which he stops to attack.
        if (Machine.CanChangeAttackState() && Machine.ChangeAttackOrPublic())
            return;
        if (!Character.Agent.HasPath || tick <= 0)
        {
            Character.Agent.SetDestination(BlackBoard.Target.Transform.Position);
            tick = moveDestTickTime;
        }
        tick -= Time.Delta;
    }
}

public sealed class BehaviourEnemyAttack : EnemyBehaviourBase
{
    private readonly Func<bool> endAttackAni;
    private bool useDelay;

    public BehaviourEnemyAttack(EnemyStateMachine machine) : base(machine) => endAttackAni = EndAttackAni;

    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        // Needs both a time and a movement for the rest. Without attack data the comparison with
        // null is false.
        useDelay = Character.AttackData?.AttackDelayTime > 0 && AnimationController.StateDataDic.ContainsKey(AnimatorState.Delay);
        Character.NavToggle(false);
        // Fits the movement to the shot time: one of 1.2 seconds with a shot time of 0.6 plays at
        // 2.
        AnimationController.RefreshAttackSpeed();
        AnimationController.CrossFade(AnimatorState.Attack, 0.05f, 0, endAttackAni);
        UseShotEvents(AnimatorState.Attack);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!Character.HoldRotation)
            LookAtTarget();
    }

    /// <summary>
    /// False lets the attack run another cycle without entering the state again, so the shot timer
    /// carries on.
    /// </summary>
    private bool EndAttackAni()
    {
        if (useDelay)
        {
            ChangeState(CharacterState.Delay);
            return true;
        }
        BlackBoard.Target = Machine.GetTarget();
        // Uses the looser sight check, so an attack under way isn't broken off where a new one
        // couldn't begin. A public skill that is ready takes over.
        if (BlackBoard.Target != null && Machine.CanAttack())
            return Machine.CheckAndChangePublicSkill();
        ChangeState(BlackBoard.Target == null ? CharacterState.Idle : CharacterState.Move);
        return true;
    }
}

public sealed class BehaviourEnemyDelay : EnemyBehaviourBase
{
    private readonly Func<bool> endDelayAni;

    public BehaviourEnemyDelay(EnemyStateMachine machine) : base(machine) => endDelayAni = GoOn;

    /// <summary>An aim that the last skill holds stays held.</summary>
    public override void OnEnter(CharacterState prevState)
    {
        Character.NavToggle(false);
        // `GetLength` gives the same time for this state, so `GoOn` comes as the stretched
        // movement ends. A time of 0 leaves the speed as it was.
        AnimationController.SetAnimationTime(AnimatorState.Delay, Character.AttackData?.AttackDelayTime ?? 0);
        AnimationController.CrossFade(AnimatorState.Delay, 0.05f, 0, endDelayAni);
    }

    public override void OnUpdate()
    {
        // Fires nothing, as this state never sets up shot events.
        base.OnUpdate();
        LookAtTarget();
    }
}

public sealed class BehaviourEnemyPublicSkill : EnemyBehaviourBase
{
    private readonly Func<bool> endPublicAni;
    private readonly int number;

    public BehaviourEnemyPublicSkill(EnemyStateMachine machine, int number) : base(machine)
    {
        this.number = number;
        endPublicAni = GoOn;
    }

    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        Character.NavToggle(false);
        // Skills count from 1 and scenes from 0. `GoOn` follows the scene's duration, or the
        // movement's cycle if there is no scene.
        PlayPublicSkill(number, number - 1, endPublicAni);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!Character.HoldRotation)
            LookAtTarget();
    }
}
