/*
 * Aims a turret sideways and its barrel up and down, late in each frame. SetTurret must come
 * first: it stores the parts, their starting directions and the barrel's modelled rotation. Turn
 * then either holds the last heading, follows the carrier's direction, or aims at the target. The
 * last world directions of both parts are kept between frames, and each turn starts from them, so
 * the order in which the rotating methods are called matters.
 */
using System.Numerics;
using ForwardVector = Zorv.Presentation.CharacterVisual.ForwardVector;

namespace Zorv.Presentation;

/// <summary>Turns a turret to its carrier's target, and its barrel up and down.</summary>
public sealed class TurretRotation : Behaviour
{
    /// <summary>Of the angle in degrees, a second; and never less than the other.</summary>
    private const float TurnSpeed = 0.1f, SlowestTurn = 1.5f;

    /// <summary>
    /// AtOnce is passed as a frame time: multiplied by at least 1.5 it overflows to infinity, which
    /// Share clamps to 1, a full turn.
    /// </summary>
    private const float AtOnce = float.MaxValue, Shortest = 1e-5f;

    private BattleActorComponent? battleActor;
    /// <summary>
    /// World directions, so a turret holds its heading while the body turns beneath it.
    /// </summary>
    private Vector3 lastDirectionHorizontal, lastDirectionVertical;
    private Quaternion initRotation = Quaternion.Identity;
    private bool stopRotation;

    public EffectBone TargetBone { get; set; }

    public Transform? TurretHorizontal { get; private set; }

    public Transform? TurretVertical { get; private set; }

    public ForwardVector TurretHorizontalForward { get; private set; }

    public ForwardVector TurretVerticalForward { get; private set; }

    public CharacterVisual? Visual { get; private set; }

    protected override LateStage LateStage => LateStage.Figures;

    /// <summary>
    /// Until this is called there is no visual, and Turn does nothing. Calling it again also lifts
    /// an earlier stop; nothing else here does.
    /// </summary>
    public void SetTurret(BattleActorComponent battleActor, CharacterVisual visual, Transform? turretHorizontal, Transform? turretVertical,
        ForwardVector horizontalForward, ForwardVector verticalForward)
    {
        this.battleActor = battleActor;
        Visual = visual;
        TurretHorizontal = turretHorizontal;
        TurretHorizontalForward = horizontalForward;
        lastDirectionHorizontal = AxisOf(turretHorizontal, horizontalForward);
        TurretVertical = turretVertical;
        TurretVerticalForward = verticalForward;
        lastDirectionVertical = AxisOf(turretVertical, verticalForward);
        stopRotation = false;
        if (turretVertical == null)
            return;
        // How the barrel was modelled, whichever way its carrier stands.
        var stands = Transform.Rotation;
        Transform.Face(Vector3.UnitZ);
        initRotation = turretVertical.Rotation;
        Transform.Rotation = stands;
    }

    private static Vector3 AxisOf(Transform? part, ForwardVector axis) => part == null ? Vector3.Zero : TSSVisual.AxisOf(part, axis);

    /// <summary>Clips call it.</summary>
    public void DisableTurretRotation() => stopRotation = true;

    protected override void LateUpdate() => Turn();

    public void Turn()
    {
        if (stopRotation || Visual is not { Character: Character carrier })
            return;
        if (carrier.Alive && carrier.Direction != Vec2.Zero)
        {
            Aim(carrier);
            return;
        }
        // Dead or without a direction, the parts are still set to their last heading, or they
        // would swing along with the carrier.
        RotateHorizontal(lastDirectionHorizontal, Time.Delta);
        RotateVertical(SameHeight);
    }

    private void Aim(Character carrier)
    {
        // Fear and charm apply with any action; the timeline condition only to skills that aren't
        // aimed at a target. In these cases the turret follows the carrier's direction without
        // delay.
        if (carrier.CurrentAction is TimelineSkillAction
            {
                CurrentInvokerDirectionType: not (SpawnDirectionTypes.ToTarget
            or SpawnDirectionTypes.CasterToTarget)
            }
            || carrier.CurrentBehavior is BehaviorType.Feared or BehaviorType.Charmed)
        {
            RotateHorizontal(MathHelper.ConvertToVisual(carrier.Direction), AtOnce);
            RotateVertical(SameHeight);
            return;
        }
        // The barrel is aimed as if the turret had turned already.
        var before = lastDirectionHorizontal;
        // The barrel's position and Ahead both depend on the turret's heading, hence the full turn
        // first. The old heading is then restored, so that the last call makes only this frame's
        // share of the turn.
        RotateHorizontal(WayToTarget(carrier), AtOnce);
        RotateVertical(HeightOfTarget(carrier));
        RotateHorizontal(before, AtOnce);
        RotateHorizontal(WayToTarget(carrier), Time.Delta);
    }

    private Vector3 WayToTarget(Character carrier)
    {
        // Equal to the current heading, so the turret stays where it is.
        if (!carrier.HasTarget)
            return lastDirectionHorizontal;
        Vector3 target = MathHelper.ConvertToVisual(carrier.TargetPosition);
        // Measured from the barrel if there is one, as it may sit away from the carrier's middle.
        return TurretVertical != null ? target - TurretVertical.Position
            : MathHelper.ConvertToVisual(carrier.TargetPosition - carrier.Position2D);
    }

    private Vector3 HeightOfTarget(Character carrier)
    {
        // Without a barrel or a point to aim at, the steepness is kept.
        if (TurretVertical == null || PointOf(carrier) is not Vector3 point)
            return SameHeight;
        return Unit(Ahead with { Y = Unit(point - TurretVertical.Position).Y });
    }

    /// <summary>A barrel without a turret turns with its carrier.</summary>
    private Vector3 Ahead => Unit((TurretHorizontal != null ? lastDirectionHorizontal : Transform.Forward) with { Y = 0 });

    /// <summary>The barrel stays as steep as it is, and looks where the turret looks by now.</summary>
    private Vector3 SameHeight
    {
        get
        {
            // The direction has length 1: a height of 0.6 leaves 0.8 for the level part. Max keeps
            // rounding from putting a negative number under the root.
            var height = lastDirectionVertical.Y;
            return (Ahead * MathF.Sqrt(Math.Max(0, 1 - height * height))) with { Y = height };
        }
    }

    private Vector3? PointOf(Character carrier)
    {
        if (carrier.MainTarget is not BattleEntity target)
            return carrier.HasTarget ? MathHelper.ConvertToVisual(carrier.TargetPosition) : null;
        // A target whose figure isn't found gives no point, rather than its position on the
        // ground.
        if (battleActor?.FindActor(target.EntityId) is not CharacterVisual seen || seen == null)
            return null;
        var bone = TargetBone switch
        {
            EffectBone.Shot => seen.ShotBone,
            EffectBone.Head => seen.HeadBone,
            EffectBone.Shot2 => seen.Shot2Bone,
            EffectBone.Shot3 => seen.Shot3Bone,
            EffectBone.None or EffectBone.Body => seen.BodyBone,
            _ => null,
        };
        // A missing bone falls back to the figure's own position.
        return bone != null ? bone.Transform.Position : seen.Transform.Position;
    }

    /// <summary>
    /// Too short a vector gives zero instead of a division by almost nothing.
    /// </summary>
    private static Vector3 Unit(Vector3 way) => way.Length() is > Shortest and var length ? way / length : Vector3.Zero;

    private void RotateHorizontal(Vector3 forward, float deltaTime)
    {
        if (TurretHorizontal == null)
            return;
        lastDirectionHorizontal.Y = 0;
        var wanted = forward with { Y = 0 };
        var way = Vector3.Lerp(lastDirectionHorizontal, wanted, Share(Angle(wanted, lastDirectionHorizontal), deltaTime));
        Point(TurretHorizontal, TurretHorizontalForward, way);
        // Read back from the part itself, since Point leaves it unturned when the blended way is
        // almost zero, as between opposite headings.
        lastDirectionHorizontal = TSSVisual.AxisOf(TurretHorizontal, TurretHorizontalForward);
    }

    private void RotateVertical(Vector3 forward)
    {
        if (TurretVertical == null)
            return;
        // Only the height moves gradually. From 0.1 towards 0.5 (30 degrees) in a frame of 0.02 s,
        // the share is 3 * 0.02 = 0.06, and the new height 0.124.
        var height = lastDirectionVertical.Y
            + Share(Angle(forward, forward with { Y = 0 }), Time.Delta) * (forward.Y - lastDirectionVertical.Y);
        TurretVertical.Face(forward with { Y = height });
        // Must be read before the modelled rotation is multiplied in, or the stored direction
        // would no longer be the aim.
        lastDirectionVertical = TurretVertical.Forward;
        TurretVertical.Rotation *= initRotation;
    }

    /// <summary>
    /// The part of the way covered in this frame. At 90 degrees and 0.02 s it is 9 * 0.02 = 0.18;
    /// below 15 degrees the slowest rate of 1.5 holds, giving 0.03.
    /// </summary>
    private static float Share(float angle, float deltaTime) => Math.Clamp(Math.Max(SlowestTurn, TurnSpeed * angle) * deltaTime, 0, 1);

    private static float Angle(Vector3 from, Vector3 to)
    {
        var size = from.Length() * to.Length();
        // In degrees, and 0 if either vector has almost no length. The clamp matters because
        // rounding may push the quotient past 1, where Acos gives NaN.
        return size < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(from, to) / size, -1, 1)) * 57.29578f;
    }

    /// <summary>Turns a part until that axis of it looks there.</summary>
    private static void Point(Transform part, ForwardVector axis, Vector3 way)
    {
        if (way.LengthSquared() < Shortest * Shortest)
            return;
        // Look points Forward along the way; the extra quarter turn brings the chosen axis there
        // instead. The last case is Down.
        part.Rotation = axis switch
        {
            ForwardVector.Forward => Angles.Look(way),
            ForwardVector.Back => Angles.Look(-way),
            ForwardVector.Right => Angles.Look(way) * Angles.FromEuler(new Vector3(0, -90, 0)),
            ForwardVector.Left => Angles.Look(way) * Angles.FromEuler(new Vector3(0, 90, 0)),
            ForwardVector.Up => Angles.Look(way) * Angles.FromEuler(new Vector3(90, 0, 0)),
            _ => Angles.Look(way) * Angles.FromEuler(new Vector3(-90, 0, 0)),
        };
    }
}
