using System.Numerics;

namespace Zorv.MinigameShooting;

public enum CharacterState
{
    Idle,
    Move,
    Attack,
    Die,
    PublicSkill1,
    PublicSkill2,
    PublicSkill3,
    Delay,
}

/// <summary>Drives a fighter: one behaviour for each state, of which one is current.</summary>
public abstract class CharacterStateMachine
{
    private const float PlayerTurn = 1000, EnemyTurn = 180;

    protected CharacterStateMachine(Character character)
    {
        Character = character;
        BlackBoard = new(character);
        Behaviours[CharacterState.Die] = new BehaviourDie(this);
    }

    /// <summary>The fighter does nothing: before a section begins, after the run, and when fallen.</summary>
    public bool IsStopped { get; set; }

    public Character Character { get; }

    /// <summary>Within a behaviour's `OnEnter` still the state before.</summary>
    public CharacterState CurState { get; private set; }

    public BehaviourBase? CurBehaviour { get; private set; }

    public BlackBoard BlackBoard { get; }

    public Dictionary<CharacterState, BehaviourBase> Behaviours { get; } = [];

    public abstract Character? GetTarget();

    /// <summary>The current state begins anew when it is asked for.</summary>
    public void ChangeState(CharacterState state)
    {
        if (!Behaviours.TryGetValue(state, out var next))
        {
            Log.Error($"Behaviours have not state : {state}");
            return;
        }
        CurBehaviour?.OnExit(state);
        CurBehaviour = next;
        next.OnEnter(CurState);
        CurState = state;
    }

    public void Update()
    {
        if (IsStopped)
            return;
        if (CurState != CharacterState.Die && Character.Stat.Hp <= 0)
        {
            IsStopped = true;
            ChangeState(CharacterState.Die);
            return;
        }
        BlackBoard.Tick();
        CurBehaviour?.OnUpdate();
    }

    public void LookAtTarget(Vector3 position) => Look(position - Character.Transform.Position);

    /// <summary>As far as he turns in this frame.</summary>
    public void Look(Vector3 direction)
    {
        if (Flat.Direction(direction) == default)
            return;
        var now = Flat.AngleOf(Character.Transform.Forward);
        var most = (Character.IsPlayer ? PlayerTurn : EnemyTurn) * Time.Delta;
        var turn = Math.Clamp(Angles.Between(now, Flat.AngleOf(direction)), -most, most);
        Character.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, (now + turn) * MathF.PI / 180);
    }

    /// <summary>The earlier one of two that are equally near.</summary>
    public Character? FindNearestCharacter(List<Character>? list)
    {
        var (nearest, least) = (default(Character), float.MaxValue);
        foreach (var other in list ?? [])
            if (Vector3.Distance(other.Transform.Position, Character.Transform.Position) is var distance && distance < least)
            {
                nearest = other;
                least = distance;
            }
        return nearest;
    }

    public bool IsBlocked(Character target, SkillData? skillData) => MGSLogicService.IsBlocked(Character.Transform.Position,
        target.Transform.Position, MGSManager.Instance.MaskOf(skillData));

    public bool IsBlocked(Character target, float thickness, SkillData? skillData) => MGSLogicService.IsBlocked(
        Character.Transform.Position, target.Transform.Position, thickness, MGSManager.Instance.MaskOf(skillData));

    public int GetAvailableSkill() => BlackBoard.GetAvailableSkill();

    /// <summary>What he would attack with now.</summary>
    public SkillData? GetAvailableSkillData() =>
        GetAvailableSkill() is >= 0 and var index ? BlackBoard.GetPublicSkill(index) : Character.AttackData;

    /// <summary>False for a fighter that has nothing to attack with.</summary>
    public bool ChangeAttackOrPublic()
    {
        if (CheckAndChangePublicSkill())
            return true;
        if (Character.AttackData == null)
            return false;
        ChangeState(CharacterState.Attack);
        return true;
    }

    public bool CheckAndChangePublicSkill()
    {
        if (GetAvailableSkill() is not (>= 0 and <= 2 and var index))
            return false;
        ChangeState(CharacterState.PublicSkill1 + index);
        return true;
    }

    /// <summary>0 to 2 while he uses a public skill, else -1.</summary>
    public int GetCurrentPublicStateIndex() =>
        CurState is >= CharacterState.PublicSkill1 and <= CharacterState.PublicSkill3 ? CurState - CharacterState.PublicSkill1 : -1;
}

/// <summary>What a fighter keeps in mind: his target, and when his public skills are ready again.</summary>
public sealed class BlackBoard
{
    private readonly SkillData?[] skills;
    private readonly float[] timers;

    public BlackBoard(Character character)
    {
        skills = character.PublicSkillData;
        timers = Array.ConvertAll(skills, static skill => skill?.CoolTime ?? 0);
    }

    public Character? Target { get; set; }

    public void Tick()
    {
        for (var i = 0; i < timers.Length; i++)
            timers[i] = Math.Max(0, timers[i] - Time.Delta);
    }

    /// <summary>The first that is ready, or -1.</summary>
    public int GetAvailableSkill()
    {
        for (var i = 0; i < skills.Length; i++)
            if (skills[i] != null && timers[i] <= 0)
                return i;
        return -1;
    }

    public void UsePublicSkill(int index)
    {
        if (index < skills.Length)
            timers[index] = skills[index]?.CoolTime ?? 0;
    }

    public SkillData? GetPublicSkill(int index) => index < skills.Length ? skills[index] : null;
}

/// <summary>What a fighter does in one state.</summary>
public abstract class BehaviourBase(CharacterStateMachine machine)
{
    private const string ShotEventName = "AniEvt_Shot";

    private readonly List<float> shotEventTime = [];
    private float timer, length;

    protected CharacterStateMachine Machine => machine;

    protected Character Character => machine.Character;

    protected BlackBoard BlackBoard => machine.BlackBoard;

    protected CharacterAnimationController AnimationController => Character.AnimationController;

    /// <summary>A held aim is free again.</summary>
    public virtual void OnEnter(CharacterState prevState) => Character.HoldRotation = false;

    /// <summary>Fires what is due. Of several shots in one cycle only the first comes.</summary>
    public virtual void OnUpdate()
    {
        if (shotEventTime.Count == 0)
            return;
        timer += Time.Delta;
        foreach (var time in shotEventTime)
            if (timer >= time)
            {
                timer -= length;
                Character.ShotEvent();
            }
    }

    public virtual void OnExit(CharacterState nextState)
    {
    }

    protected void ChangeState(CharacterState state) => machine.ChangeState(state);

    protected void UseShotEvents(AnimatorState animatorState)
    {
        shotEventTime.Clear();
        if (AnimationController.StateDataDic.TryGetValue(animatorState, out var known))
            for (var i = 0; i < known.EventsLength; i++)
                if (known.Events(i) is AniEventData { Name: ShotEventName } shot)
                    shotEventTime.Add(shot.Time);
        length = AnimationController.GetLength(animatorState);
        timer = 0;
    }

    /// <summary>The skill's scene, or its movement.</summary>
    protected void PlayPublicSkill(int number, int scene, Func<bool> ended)
    {
        var movement = AnimatorState.PublicSkill1 + number - 1;
        if (!AnimationController.PlayPublicTimeline(scene, movement, ended))
            AnimationController.CrossFade(movement, 0.05f, 0, ended);
        UseShotEvents(movement);
    }
}

/// <summary>The last state: the fighter has fallen.</summary>
public sealed class BehaviourDie(CharacterStateMachine machine) : BehaviourBase(machine)
{
    public override void OnEnter(CharacterState prevState)
    {
        base.OnEnter(prevState);
        if (Character.PublicSkillTimelinePlayer is TimelineDirector scene)
            scene.Stop();
        AnimationController.Play(AnimatorState.Die, null);
        Character.Die();
    }
}
