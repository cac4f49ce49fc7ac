/*
 * Carries out what a character does outside of skills: standing, being stunned or charmed, dying,
 * moving by force, being flung or pulled. Enter prepares an action, Update does a frame's work and
 * Leave tidies up. Several updates call StartOnce, work with the Elapsed of the current frame, and
 * only then raise it through CountFrame. An action whose Duration is Endless goes on until a
 * condition in its Update, or something outside, ends it. Action objects can be entered again, so
 * what an earlier use left behind has to be reset. Knockback and pulling need SetProperty before
 * Enter.
 */
namespace Zorv.Battles;

// What characters do when they aren't fighting or walking to a fight.

/// <summary>Stands about. A weapon still raised is lowered first.</summary>
public sealed class IdleAction : HeroAction
{
    private readonly Character character;
    private int unmountWeaponDuration;

    public IdleAction(Character executer, BehaviorType behaviorType = BehaviorType.Idle) : base(executer, behaviorType)
    {
        character = executer;
        Duration = Endless;
    }

    public override void Enter(Battle battle)
    {
        // base.Enter isn't called, so the count is reset here; a leftover Elapsed would cut the
        // lowering short on the next use.
        Elapsed = 0;
        if (character.IsWeaponMounted)
        {
            IsLocking = true;
            character.ActionLock.Set(true);
            character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReadyEndDuration", out unmountWeaponDuration);
            ActionState = ActionState.Phase01;
        }
        else
        {
            ActionState = ActionState.Default;
        }
    }

    public override void Update(Battle battle)
    {
        base.Update(battle);
        if (character.IsWeaponMounted)
        {
            // With a lowering of 20 frames, an Elapsed of 19 still waits and 20 lowers the weapon.
            // Commands aren't looked at until the update after that, because they stand in the
            // else branch.
            if (Elapsed < unmountWeaponDuration)
                return;
            character.IsWeaponMounted = false;
            ActionState = ActionState.Default;
            IsLocking = false;
            character.ActionLock.Set(false);
        }
        else if (character.CurrentForceMoveCommandInfo is not null || character.CurrentSkillCommandInfo is not null)
        {
            OnFinished();
        }
    }

    /// <summary>Broken off while the weapon was being lowered, it must not lock the next time, when there may be none to lower.</summary>
    public override void Leave()
    {
        base.Leave();
        IsLocking = false;
    }
}

/// <summary>Held up by a status until it ends.</summary>
public class StunnedAction : HeroAction
{
    public StunnedAction(Character executer, BehaviorType behaviorType) : base(executer, behaviorType) => Duration = Endless;

    public override void Leave()
    {
        base.Leave();
        Executer.ClearTargetAndSkillCommandInfo();
    }
}

public sealed class GroggyAction(Character executer) : StunnedAction(executer, BehaviorType.Groggy)
{
    public override void Update(Battle battle)
    {
        base.Update(battle);
        if (!Executer.HasStatus(HeroStatus.Groggy))
            OnFinished();
    }
}

/// <summary>Never left again.</summary>
public sealed class DeadAction : HeroAction
{
    public DeadAction(Character executer) : base(executer, BehaviorType.Dead) => (IsLocking, Duration) = (true, Endless);
}

/// <summary>Never left again.</summary>
public sealed class RetreatAction : HeroAction
{
    public RetreatAction(Character executer) : base(executer, BehaviorType.Retreat) => (IsLocking, Duration) = (true, Endless);
}

/// <summary>Death follows when it is over.</summary>
public sealed class DyingAction : HeroAction
{
    public DyingAction(Character executer) : base(executer, BehaviorType.Dying) => (IsLocking, Duration) = (true, Endless);

    public BattleEntity? Attacker { get; set; }

    public override void Leave()
    {
        base.Leave();
        // Added in Leave and not in Update, so death comes whichever way the action is left.
        // Attacker must be set by then; null gives a death without one.
        Executer.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, Attacker, false));
    }
}

public sealed class ReleaseFormConversionAction : HeroAction
{
    private readonly Character character;

    public ReleaseFormConversionAction(Character executer) : base(executer, BehaviorType.ReleaseFormConversion) =>
        (character, IsLocking) = (executer, true);

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        Duration = character.CurrentForm.ReleaseFormConversionDuration;
    }

    public override void Leave()
    {
        // Set whichever way the action is left, so a release that is broken off counts as finished
        // too.
        character.CurrentForm.ReleaseFormConversionFinished = true;
        base.Leave();
    }
}

/// <summary>Walks towards the last character that charmed it.</summary>
public class CharmedAction(Character executer, BehaviorType behaviorType = BehaviorType.Charmed) : HeroAction(executer, behaviorType)
{
    private const float SamePlace = 0.00001f;

    /// <summary>
    /// In order of arrival. The last entry alone decides target and speed; when it runs out, the
    /// one before takes over if it still runs. Say A ends at frame 100 and B, added later, at 60: B
    /// leads through frame 60, A from 61 to 100.
    /// </summary>
    private readonly List<(BattleEntity? Invoker, int FrameToEnd, long MoveSpeedRate)> commandList = [];
    /// <summary>
    /// The place to walk to once the invoker is gone or has no ground node; it is a node's
    /// position, not the invoker's exact one.
    /// </summary>
    private Vec2 lastValidTargetPosition;

    protected Character Character { get; } = executer;

    /// <summary>In basis points.</summary>
    public long MoveSpeedRate { get; private set; }

    public void SetNewTarget(Battle battle, EntityId sourceId, long speedRate, int duration)
    {
        MoveSpeedRate = speedRate;
        commandList.Add((battle.FindBattleEntity(sourceId), battle.CurrentFrame + duration, speedRate));
        Duration = Endless;
    }

    /// <summary>From where the character stands to where it is drawn.</summary>
    protected virtual Vec2 Way(Vec2 target) => target - Character.Position2D;

    private Vec2 GetMoveVector(Battle battle)
    {
        if (commandList.Count > 0 && commandList[^1].Invoker?.NearestGroundNode is GroundNode node)
            lastValidTargetPosition = node.Position2D;
        // Metres per frame; a rate of 10000 is full speed. At 3 metres a second, a rate of 5000
        // and 30 frames a second, this gives 3 * 0.5 / 30 = 0.05.
        var speed = MathHelper.ToMeter(Character.CurrentStat[StatType.MoveSpeed]) * MoveSpeedRate * 0.0001f
            / battle.GameTime.FramePerSecond;
        return Way(lastValidTargetPosition).Normalized * speed;
    }

    public override void Update(Battle battle)
    {
        StartOnce();
        if (Character.IsMobile)
            Step(battle);
        // After the step, so a command still leads in the frame it ends. An emptied list keeps the
        // last rate and the last place.
        commandList.RemoveAll(command => command.FrameToEnd <= battle.CurrentFrame);
        if (commandList.Count > 0)
            MoveSpeedRate = commandList[^1].MoveSpeedRate;
        CountFrame();
    }

    private void Step(Battle battle)
    {
        var step = GetMoveVector(battle);
        var grid = battle.Ground.Grid;
        var goal = Character.Position2D + step;
        // Both the landing point and the point one body radius ahead must be walkable, or the
        // body's edge would enter a wall before its centre did. If either fails, the character
        // stays where it is.
        if (grid.NearestNode(goal) is { NodeType: GroundNodeType.WalkAble } node
            && grid.NearestNode(Character.Position2D + step.Normalized * Character.BodyRadius) is { NodeType: GroundNodeType.WalkAble })
        {
            // Touching the invoker stops only steps that bring the two closer. Steps away go
            // through, or a frightened character in contact could not flee. Squared lengths
            // compare like lengths and spare the root.
            if (commandList.Count > 0 && commandList[^1].Invoker is Character invoker && invoker.Body.IsCollide(Character.Body)
                && (invoker.Position2D - goal).SqrMagnitude < (invoker.Position2D - Character.Position2D).SqrMagnitude)
                return;
            Character.Move(goal);
            if (Character.NearestGroundNode != node)
                Character.SetNearestGroundNode(node);
        }
        // A step of nearly no length has no direction worth facing, so the old one stays. Blocked
        // ground doesn't prevent the turn, while the stop at the invoker returns before it.
        if (step.SqrMagnitude >= SamePlace * SamePlace)
            Character.Direction = step;
    }

    public override void Leave()
    {
        commandList.RemoveAll(command => command.FrameToEnd <= Character.BattleCache.CurrentFrame);
        base.Leave();
        Character.ClearTargetAndSkillCommandInfo();
    }
}

/// <summary>Runs from the character that frightened it.</summary>
public sealed class FearedAction(Character executer) : CharmedAction(executer, BehaviorType.Feared)
{
    /// <summary>
    /// The reversed way is all that differs: its length is normalized away by the caller, so speed,
    /// ground checks and expiry are those of charm.
    /// </summary>
    protected override Vec2 Way(Vec2 target) => Character.Position2D - target;
}

/// <summary>Steered by forces.</summary>
public class MoveAction : HeroAction
{
    private const float SmallestForce = 0.00001f;

    public MoveAction(Character executer, BehaviorType behaviorType, SteeringTypes activeSteering = SteeringTypes.None)
        : base(executer, behaviorType) =>
        (ActiveSteering, Duration) = (activeSteering, Endless);

    public SteeringTypes ActiveSteering { get; set; }

    public bool HasSteering(SteeringTypes steering) => (ActiveSteering & steering) == steering;

    public override void Update(Battle battle)
    {
        if (battle is null)
            return;
        StartOnce();
        Executer.ApplyForce(battle.GameTime.EngineSecondPerFrame, CalcForce(battle));
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    protected virtual Vec2 CalcForce(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        return Vec2.Zero;
    }

    /// <summary>Adds as much of a force as the strength still allows.</summary>
    protected static bool TryToAccumulateForce(ref Vec2 current, Vec2 add, float maxSpeed)
    {
        // Forces added first have first claim. With a limit of 5 and a current length of 4, 1 is
        // left: an addition of length 0.5 goes in whole, one of length 3 is cut to 1. False tells
        // the caller that nothing is left.
        var remaining = maxSpeed - MathHelper.RoundMagnitude(current);
        if (MathHelper.AlmostEqual(MathF.Abs(remaining - SmallestForce), 0))
            return false;
        current += MathHelper.AlmostGreater(remaining, MathHelper.RoundMagnitude(add)) ? add : add.Normalized * remaining;
        return true;
    }
}

public sealed class SeekPositionAction : MoveAction
{
    public SeekPositionAction(Character executer)
        : base(executer, BehaviorType.SeekPosition, SteeringTypes.Arrive | SteeringTypes.AvoidWall | SteeringTypes.AvoidObstacle) =>
        IsLocking = true;

    public override void Update(Battle battle)
    {
    }

    public override void Leave()
    {
        Executer.StopMove();
        base.Leave();
    }
}

public sealed class SeekTargetAction(Character executer)
    : MoveAction(executer, BehaviorType.Seek, SteeringTypes.Arrive | SteeringTypes.AvoidWall | SteeringTypes.AvoidObstacle);

public sealed class WanderAction : MoveAction
{
    private readonly SteeringCalculator steering = new();

    public WanderAction(Character executer)
        : base(executer, BehaviorType.Wander, SteeringTypes.Wander | SteeringTypes.AvoidObstacle | SteeringTypes.AvoidWall) =>
        (IsLocking, Duration) = (true, 30);

    protected override Vec2 CalcForce(Battle battle) => steering.Wander(Executer.Body, battle.PseudoRandom);
}

/// <summary>Goes on for as long as its leader lives.</summary>
public sealed class FollowingAction : MoveAction
{
    private Character? leaderCache;

    public FollowingAction(Character executer) : base(executer, BehaviorType.Following) => IsLocking = true;

    public EntityId Source { get; set; }

    public override void Enter(Battle battle)
    {
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        StartOnce();
        // Looked up by id in each update, so a leader that can't be found ends the action just
        // like a dead one. The return keeps OnFinished from being called twice.
        leaderCache = battle.FindCharacter(Source);
        if (leaderCache is not { Alive: true })
        {
            OnFinished();
            return;
        }
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }
}

/// <summary>Flung along a curve.</summary>
public sealed class KnockbackAction : HeroAction
{
    private Vec2 startPos, endPos, direction;
    private float distance;
    private TransitionType transitionType;

    public KnockbackAction(Character executer) : base(executer, BehaviorType.Knockback) => (IsLocking, Duration) = (true, Endless);

    /// <summary>
    /// Read before CountFrame, hence the 1: with a Duration of 10 the first update gives 0.1 and
    /// the tenth 1.0, exactly at the end point.
    /// </summary>
    public float ProgressRate => (Elapsed + 1) / (float)Duration;

    /// <summary>
    /// To be called before Enter, which works out the end point from these values. The duration
    /// must be at least 1, because Elapsed is 1 at the first comparison and only equality ends the
    /// action.
    /// </summary>
    public void SetProperty(int duration, float knockbackDistance, Vec2 knockbackDirection, TransitionType transition)
    {
        Duration = duration;
        distance = knockbackDistance;
        transitionType = transition;
        direction = knockbackDirection.Normalized;
    }

    public override void Enter(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        base.Enter(battle);
        startPos = Executer.Position2D;
        endPos = startPos + direction * distance;
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        StartOnce();
        UpdatePosition(battle, transitionType, startPos, endPos, ProgressRate);
        CountFrame();
        if (Elapsed == Duration)
            OnFinished();
    }

    public override void Leave()
    {
        // With distance and direction at zero, an Enter without a new SetProperty ends where it
        // starts instead of repeating the last throw.
        distance = 0;
        direction = Vec2.Zero;
        startPos = Vec2.Zero;
        transitionType = TransitionType.None;
        base.Leave();
    }
}

/// <summary>Drawn towards a place, up to a distance from it.</summary>
public sealed class PullingAction : HeroAction
{
    private Vec2 startPos, endPos, attractionPos;
    private float offsetDistance;
    private TransitionType transitionType;

    public PullingAction(Character executer) : base(executer, BehaviorType.Pulling) => (IsLocking, Duration) = (true, Endless);

    public float ProgressRate => (Elapsed + 1) / (float)Duration;

    public void SetProperty(int duration, Vec2 attractionPosition, float offset, TransitionType transition)
    {
        Duration = duration;
        attractionPos = attractionPosition;
        offsetDistance = offset;
        transitionType = transition;
    }

    public override void Enter(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        base.Enter(battle);
        Executer.StopMove();
        startPos = Executer.Position2D;
        var way = attractionPos - startPos;
        // Never pushes away: 5 from the place with an offset of 2 moves 3, but 1 from it gives
        // max(0, -1) and no movement.
        endPos = startPos + way.Normalized * Math.Max(0, MathHelper.RoundMagnitude(way) - offsetDistance);
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        StartOnce();
        UpdatePosition(battle, transitionType, startPos, endPos, ProgressRate);
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    public override void Leave()
    {
        offsetDistance = 0;
        base.Leave();
    }
}
