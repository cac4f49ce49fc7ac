/*
 * Two components that steer an effect's transform in `LateUpdate` and, when disabled, remove
 * themselves but not the effect. `EffectKeepDirection` holds the rotation it found at creation,
 * moves the effect from its parent to the particle manager, and then follows that former parent
 * with a lag. `EffectLookAt` gets its sources from `Initialize` and picks a direction from them by
 * `AlignDirection`; where none can be had, the rotation stays as it is.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Lets an effect look where it looked first while what it hung from turns, and trails behind it. Ends when the effect rests.
/// </summary>
public sealed class EffectKeepDirection : Behaviour
{
    private const float FollowSpeed = 5;

    private Vector3 positionOffset;
    private Quaternion direction;
    private Transform? parentTransform;
    private float distanceMaxSqr;

    protected override void OnCreate()
    {
        // The effect must already hang from what it is to follow, for the parent is remembered
        // only here.
        parentTransform = Transform.Parent;
        direction = Transform.Rotation;
        var teleport = (float)ConstData.CombatData.EffectTeleportDistance;
        // Squared, to be compared with a squared distance.
        distanceMaxSqr = teleport * teleport;
        LateUpdate();
    }

    protected override void LateUpdate()
    {
        Transform.Rotation = direction;
        // Once the parent is gone the effect stays where it is and only keeps its rotation.
        if (parentTransform == null)
            return;
        if (ReferenceEquals(Transform.Parent, parentTransform))
        {
            // Taken in world space before the parent changes, so the offset doesn't turn with what
            // is followed.
            positionOffset = Transform.Position - parentTransform.Position;
            Transform.SetParent(ParticleManager.Instance.Transform);
        }
        var (from, to) = (Transform.Position - positionOffset, parentTransform.Position);
        // A frame of 0.02 seconds closes a tenth of the gap, and one of 0.2 or more closes it all.
        // Beyond the teleport distance the effect jumps there at once.
        var share = Vector3.DistanceSquared(from, to) > distanceMaxSqr ? 1 : Math.Clamp(Time.Delta * FollowSpeed, 0, 1);
        Transform.Position = Vector3.Lerp(from, to, share) + positionOffset;
    }

    protected override void OnDisable() => Destroy(this);
}

/// <summary>Turns an effect anew in each frame. Ends when the effect rests.</summary>
public sealed class EffectLookAt : Behaviour
{
    private AlignDirection alignDirection;
    private Transform? casterTransform, targetTransform, boneTransform;
    private Vector3 targetPosition;
    private IEntityBody? bulletBody;
    private Quaternion rotationOffset;

    public void Initialize(AlignDirection alignDirection, Transform? casterTransform, Transform? targetTransform, Vector3 targetPosition,
        Transform? boneTransform, IEntityBody? bulletBody, Vector3 rotationOffset)
    {
        this.alignDirection = alignDirection;
        this.casterTransform = casterTransform;
        this.targetTransform = targetTransform;
        this.targetPosition = targetPosition;
        this.boneTransform = boneTransform;
        this.bulletBody = bulletBody;
        this.rotationOffset = Angles.FromEuler(rotationOffset);
    }

    protected override void LateUpdate()
    {
        // A living target is followed; without one, or once it is destroyed, the fixed position
        // counts.
        var target = targetTransform != null ? targetTransform.Position : targetPosition;
        Vector3? direction = alignDirection switch
        {
            AlignDirection.EffectBone when boneTransform != null => boneTransform.Forward,
            AlignDirection.Target => target - Transform.Position,
            AlignDirection.Caster when casterTransform != null => casterTransform.Forward,
            AlignDirection.TargetToCaster when casterTransform != null => casterTransform.Position - target,
            AlignDirection.CasterToTarget when casterTransform != null => target - casterTransform.Position,
            AlignDirection.EntityDirection when bulletBody != null => MathHelper.ConvertToVisual(bulletBody.GetBody2D().Forward),
            _ => null,
        };
        // A direction of almost no length can't be looked along, so the last rotation stays. The
        // offset turns the direction before the look is made from it, so an offset about that
        // direction itself changes nothing.
        if (direction is Vector3 way && way.LengthSquared() > 1e-10f)
            Transform.Rotation = Angles.Look(Vector3.Transform(way, rotationOffset));
    }

    protected override void OnDisable() => Destroy(this);
}
