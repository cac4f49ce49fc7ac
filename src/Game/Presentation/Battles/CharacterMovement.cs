using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Lets a figure glide after its character, which moves in whole logic frames.</summary>
public class CharacterMovementComponent : Behaviour
{
    public Character? Character { get; set; }

    public Transform BodyBoneTransform { get; set; } = null!;

    public LookAtController? LookAtController { get; set; }

    /// <summary>While she uses a skill, as a share of the way a second.</summary>
    public float TimeLineActionRotateSpeed { get; set; }

    public bool IsActive { get; set; } = true;

    public Vector3 DampVelocity;

    /// <summary>Where her body was last, and the highest ground below it: most of the time she stands.</summary>
    internal GroundNode? GroundBelowOf;
    internal float GroundBelow;

    public bool RotateBodyOnlyInVisualTransformGapCorrection { get; set; }

    protected CharacterMovementSystem MovementSystem { get; set; } = new();

    protected override void OnCreate() =>
        RotateBodyOnlyInVisualTransformGapCorrection = GetComponent<NoRotateBodyOnlyInVisualTransformGapCorrection>() == null;

    protected override void Update() => MovementSystem.MoveCharacter(this);
}

/// <summary>One step of the way for each picture.</summary>
public class CharacterMovementSystem
{
    private const float SmoothTime = 0.06f, ClimbSpeed = 3;

    /// <summary>Squared: nothing moves.</summary>
    protected const float Still = 9.9999994e-11f;

    /// <summary>Of the angle in degrees, a second; and never less than the other.</summary>
    private const float TurnSpeed = 0.1f, SlowestTurn = 1.5f;

    /// <summary>The cosine of a twentieth of a degree: numbers of this size tell no smaller angles apart.</summary>
    private const float SameWay = 0.99999962f;

    /// <summary>Squared, in metres: hips that an attack has moved this far off her feet turn by themselves.</summary>
    private const float Aside = 0.04f;

    public virtual void MoveCharacter(CharacterMovementComponent movement)
    {
        if (!movement.IsActive || movement.Character is not { IsInteractWithTSS: false } fighter || Time.Delta <= 0)
            return;
        var node = movement.Transform;
        var here = node.Position;
        var height = here.Y + (GroundBelow(fighter, movement) - here.Y) * Math.Clamp(ClimbSpeed * Time.Delta, 0, 1);
        var goal = new Vector3(fighter.Position2D.X, height, fighter.Position2D.Y);
        var next = Damping.Step(here, goal, ref movement.DampVelocity, SmoothTime, Time.Delta);
        // One step must not end farther from the goal than it began. A figure that stands there already climbs without the spring.
        var climbed = next.Y - here.Y;
        if (FlatSquared(here - goal) < FlatSquared(next - goal) + climbed * climbed)
            next = goal;
        if (next.Y < Math.Min(here.Y, height) || next.Y > Math.Max(here.Y, height))
            next.Y = height;
        node.Position = next;
        CheckAndRotate(movement);
    }

    private static float FlatSquared(Vector3 way) => way.X * way.X + way.Z * way.Z;

    /// <summary>The highest ground anywhere under her body.</summary>
    private static float GroundBelow(Character fighter, CharacterMovementComponent movement)
    {
        var grid = fighter.BattleCache.Ground.Grid;
        var place = movement.BodyBoneTransform.Position;
        if ((grid.NearestNode(new Vec2(place.X, place.Z)) ?? fighter.NearestGroundNode) is not GroundNode middle)
            return place.Y;
        if (ReferenceEquals(middle, movement.GroundBelowOf))
            return movement.GroundBelow;
        var (radius, gap) = (fighter.BodyRadius, grid.Gap);
        var reach = (int)MathF.Ceiling(radius / gap);
        var height = middle.PositionHeight;
        for (var x = -reach; x < reach; x++)
            for (var y = -reach; y < reach; y++)
                if (gap * x * gap * x + gap * y * gap * y <= radius * radius && grid[middle.X + x, middle.Y + y] is GroundNode near)
                    height = Math.Max(height, near.PositionHeight);
        movement.GroundBelowOf = middle;
        movement.GroundBelow = height;
        return height;
    }

    protected virtual void CheckAndRotate(CharacterMovementComponent movement)
    {
        var fighter = movement.Character!;
        // Mostly she stands so already.
        if (fighter.Direction.SqrMagnitude < Still || Likeness(movement.Transform, fighter) > SameWay || !fighter.Alive)
            return;
        // A figure that looks about by herself turns only while she walks.
        if (movement.LookAtController != null
            && !(fighter.CurrentAction is { ActionState: ActionState.Default } && movement.DampVelocity.LengthSquared() >= Still
            && fighter.CurrentBehavior is BehaviorType.Move or BehaviorType.MoveToFormationBeacon))
            return;
        RotateCharacter(fighter, movement);
    }

    /// <summary>The cosine between where she looks and where she should.</summary>
    private static float Likeness(Transform node, Character fighter)
    {
        var (wanted, forward) = (fighter.Direction, node.Forward);
        return (wanted.X * forward.X + wanted.Y * forward.Z) / MathF.Sqrt(wanted.SqrMagnitude);
    }

    protected virtual void RotateCharacter(Character fighter, CharacterMovementComponent movement)
    {
        var node = movement.Transform;
        Vector3 wanted = MathHelper.ConvertToVisual(fighter.Direction);
        var forward = node.Forward;
        if (HeroService.IsExSkillUseBehavior(fighter.CurrentBehavior) || HeroService.IsPublicSkillUseBehavior(fighter.CurrentBehavior))
        {
            node.Face(Vector3.Lerp(forward, wanted, Math.Clamp(Time.Delta * movement.TimeLineActionRotateSpeed, 0, 1)));
            return;
        }
        if (HeroService.IsNormalAttackBehavior(fighter.CurrentBehavior) && fighter.CurrentAction is not { ActionState: ActionState.Default }
            && !fighter.IsWeaponMounted
            && movement.RotateBodyOnlyInVisualTransformGapCorrection
            && FlatSquared(movement.BodyBoneTransform.Position - node.Position) > Aside)
            return;
        var angle = MathF.Acos(Math.Clamp(Likeness(node, fighter), -1, 1)) * 57.29578f;
        // Straight behind her, one side is as good as the other: she takes the right one.
        if (MathHelper.AlmostEqual(angle, 180))
            wanted += node.Right * 0.01f;
        node.Face(Vector3.Lerp(forward, wanted, Math.Clamp(Math.Max(SlowestTurn, TurnSpeed * angle) * Time.Delta, 0, 1)));
    }
}
