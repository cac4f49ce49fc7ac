/*
 * Drives the player's fighter by the stick and the enemies at hand. The state machine registers a
 * behaviour for each state and picks the target; the behaviours share the stick and the
 * blackboard's Target, which is chosen anew before it is used. Idle and Move look for a target
 * once the stick is centred and go over to a shot. Attack and the public skills aim while they run
 * and settle the next state when their animation ends. A stick off centre breaks off Idle, Attack
 * and the skills in favour of Move.
 */
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>The player's student: she walks while the stick is held, and shoots when it is let go.</summary>
public sealed class PlayerStateMachine : CharacterStateMachine
{
    private const float Sight = 0.2f;

    /// <summary>
    /// Refilled by each GetTarget call, so that a search every frame needs no new list. Its content
    /// means something only within that call.
    /// </summary>
    private readonly List<Character> clear = [];

    public PlayerStateMachine(Character character) : base(character)
    {
        Behaviours[CharacterState.Idle] = new BehaviourPlayerIdle(this);
        Behaviours[CharacterState.Move] = new BehaviourPlayerMove(this);
        Behaviours[CharacterState.Attack] = new BehaviourPlayerAttack(this);
        // Skill numbers start at 1 and their states follow one another: i = 1 goes to
        // PublicSkill1, i = 3 to PublicSkill1 + 2.
        for (var i = 1; i <= 3; i++)
            Behaviours[CharacterState.PublicSkill1 + i - 1] = new BehaviourPlayerPublicSkill(this, i);
        // Comes last, because the behaviour for Idle must be registered before the state can be
        // entered.
        ChangeState(CharacterState.Idle);
    }

    /// <summary>The nearest enemy in a clear line of fire; without one the nearest behind a wall.</summary>
    public override Character? GetTarget()
    {
        if (MGSManager.Instance.CurSection?.Enemies is not { Count: > 0 } enemies)
            return null;
        var skill = GetAvailableSkillData();
        clear.Clear();
        foreach (var enemy in enemies)
            if (!IsBlocked(enemy, Sight, skill))
                clear.Add(enemy);
        return FindNearestCharacter(clear.Count > 0 ? clear : enemies);
    }
}

public abstract class PlayerBehaviourBase(PlayerStateMachine machine) : BehaviourBase(machine)
{
    private const float Slowest = 0.8f;

    protected static JoyStick Stick => MGSManager.Instance.Stick;

    /// <summary>Whether the stick moved her.</summary>
    protected bool CheckPlayerMove()
    {
        if (Stick.IsCenter)
            return false;
        var way = new Vector3(Stick.Direction.X, 0, Stick.Direction.Y);
        // Even a slightly tilted stick gives 80 % of MoveSpeed, and the rest grows with Power: 0.5
        // gives 0.8 + 0.2 * 0.5 = 0.9 of it, 1 gives all of it.
        var speed = (Slowest + (1 - Slowest) * Math.Clamp(Stick.Power, 0, 1)) * Character.Stat.MoveSpeed.Meters;
        Character.Agent.Move(way * (speed * Time.Delta));
        Machine.Look(way);
        return true;
    }

    /// <summary>Shoots at a target, or waits.</summary>
    protected bool FindSomethingToDo()
    {
        BlackBoard.Target = Machine.GetTarget();
        // True only when there is a target and the machine accepted a shot. Move and the public
        // skills take false as their cue to go to Idle.
        return BlackBoard.Target != null && Machine.ChangeAttackOrPublic();
    }

    /// <summary>While she shoots.</summary>
    protected void Aim()
    {
        // Moving comes before shooting, so the target isn't even looked up on a frame that leaves
        // for Move.
        if (!Stick.IsCenter)
        {
            ChangeState(CharacterState.Move);
            return;
        }
        BlackBoard.Target = Machine.GetTarget();
        if (BlackBoard.Target == null)
            ChangeState(CharacterState.Idle);
        else if (!Character.HoldRotation)
            Machine.LookAtTarget(BlackBoard.Target.Transform.Position);
    }
}

public sealed class BehaviourPlayerIdle(PlayerStateMachine machine) : PlayerBehaviourBase(machine)
{
    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        AnimationController.Play(AnimatorState.Idle, null);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!Stick.IsCenter)
            ChangeState(CharacterState.Move);
        else
            FindSomethingToDo();
    }
}

public sealed class BehaviourPlayerMove(PlayerStateMachine machine) : PlayerBehaviourBase(machine)
{
    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        AnimationController.Play(AnimatorState.Move, null);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        // The order matters: while the stick moves her the first call is true, the second is
        // skipped and she doesn't shoot. Idle follows only when she neither moved nor found a
        // shot.
        if (!CheckPlayerMove() && !FindSomethingToDo())
            ChangeState(CharacterState.Idle);
    }
}

public sealed class BehaviourPlayerAttack : PlayerBehaviourBase
{
    /// <summary>
    /// Made once in the constructor, so that entering the state doesn't create a new delegate for
    /// each attack.
    /// </summary>
    private readonly Func<bool> endAttackAni;

    public BehaviourPlayerAttack(PlayerStateMachine machine) : base(machine) => endAttackAni = EndAttackAni;

    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        AnimationController.RefreshAttackSpeed();
        AnimationController.CrossFade(AnimatorState.Attack, 0.05f, 0, endAttackAni);
        UseShotEvents(AnimatorState.Attack);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        Aim();
    }

    private bool EndAttackAni()
    {
        if (!Stick.IsCenter)
        {
            ChangeState(CharacterState.Move);
            return true;
        }
        BlackBoard.Target = Machine.GetTarget();
        // With a target left, the answer is whether a public skill took over; on false this method
        // has changed no state and Attack remains the current one.
        if (BlackBoard.Target != null)
            return Machine.CheckAndChangePublicSkill();
        ChangeState(CharacterState.Idle);
        return true;
    }
}

public sealed class BehaviourPlayerPublicSkill : PlayerBehaviourBase
{
    private readonly Func<bool> endPublicAni;
    private readonly int number;

    public BehaviourPlayerPublicSkill(PlayerStateMachine machine, int number) : base(machine)
    {
        this.number = number;
        endPublicAni = EndPublicAni;
    }

    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        PlayPublicSkill(number, 1, endPublicAni);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        Aim();
    }

    private bool EndPublicAni()
    {
        if (!Stick.IsCenter)
            ChangeState(CharacterState.Move);
        else if (!FindSomethingToDo())
            ChangeState(CharacterState.Idle);
        // True in each case, unlike the end of an attack: the state for what comes next has been
        // settled above.
        return true;
    }
}
