/*
 * Decides when the body of a turret carrier turns: the component installs its own movement system
 * on creation, which first checks that the figure is alive and moving, and then whether the body
 * or the turret has to follow the direction.
 */
namespace Zorv.Presentation;

/// <summary>For figures that carry a turret.</summary>
public sealed class TSSMovementComponent : CharacterMovementComponent
{
    protected override void OnCreate() => MovementSystem = new TSSMovementSystem();
}

/// <summary>The body turns while it drives, or is driven by fear; otherwise the turret does the aiming.</summary>
public sealed class TSSMovementSystem : CharacterMovementSystem
{
    protected override void CheckAndRotate(CharacterMovementComponent movement)
    {
        var fighter = movement.Character!;
        // All three must hold, so a figure that stands still keeps its body's heading even when
        // its direction changes.
        if (fighter.Direction.SqrMagnitude >= Still && fighter.Alive && movement.DampVelocity.LengthSquared() >= Still)
            RotateCharacter(fighter, movement);
    }

    protected override void RotateCharacter(Character fighter, CharacterMovementComponent movement)
    {
        var isDriving = fighter.CurrentAction is not null
            && (fighter.CurrentBehavior is BehaviorType.EnterGround or BehaviorType.Charmed or BehaviorType.Feared
                || fighter is
                {
                    CurrentActionState: ActionState.Default, CurrentBehavior: BehaviorType.Move
                    or BehaviorType.MoveToFormationBeacon
                });
        // Without a turret that turns sideways, nothing else could follow the direction, so the
        // body turns whatever the behaviour is.
        if (isDriving || movement.GetComponent<TurretRotation>() is not { TurretHorizontal: not null })
            base.RotateCharacter(fighter, movement);
    }
}
