/*
 * Turns in steps of physics and shows the result once a frame. `FixedUpdate` measures the angle
 * still to go, speeds up or brakes and moves `appliedRotation` on; `LateUpdate` copies that to the
 * transform. After creation the transform's rotation is not read back, so whatever else turns the
 * object does not disturb the course.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Turns its object towards a target, gathering speed and slowing down before it is there.</summary>
public sealed class AnimatedLookAtIK : Behaviour
{
    /// <summary>Degrees.</summary>
    private const float There = 0.01f;
    /// <summary>
    /// Above this two turns count as the same, since `Acos` is coarse near 1; the limit is about
    /// 0.16 degrees.
    /// </summary>
    private const float SameTurn = 0.999999f;

    /// <summary>None looks where its parent looks.</summary>
    public Transform? Target;
    public bool followYMovement;

    /// <summary>Degrees in one step of physics.</summary>
    public float maxAnglePerFrame = 1;

    /// <summary>Steps until it turns at full speed.</summary>
    public int accelDurationFrames = 20;

    private float accelPerFrame, startBreakAngle, moveAngle;
    private Quaternion appliedRotation;

    public float AngleToTarget { get; private set; }

    protected override void OnCreate()
    {
        accelPerFrame = maxAnglePerFrame / Math.Max(1, accelDurationFrames);
        // The angle covered while braking from full speed, at half speed on average: 1 degree a
        // step over 20 steps gives 10.
        startBreakAngle = maxAnglePerFrame * 0.5f * accelDurationFrames;
        appliedRotation = Transform.Rotation;
    }

    protected override void FixedUpdate()
    {
        var way = FindPoint() - Transform.Position;
        if (way.LengthSquared() < 1e-10f)
            return;
        var wanted = Angles.Look(way);
        // A quaternion and its negative are the same turn, hence `Abs`; `Min` keeps rounding
        // errors out of `Acos`, which gives NaN above 1.
        var likeness = Math.Min(MathF.Abs(Quaternion.Dot(wanted, appliedRotation)), 1);
        AngleToTarget = likeness > SameTurn ? 0 : 2 * MathF.Acos(likeness) * (180 / MathF.PI);
        if (AngleToTarget < There)
        {
            appliedRotation = wanted;
            moveAngle = 0;
            return;
        }
        moveAngle += AngleToTarget < startBreakAngle ? -accelPerFrame : accelPerFrame;
        // The lower bound keeps it moving, so braking cannot stop it short of the target.
        moveAngle = Math.Clamp(moveAngle, accelPerFrame, maxAnglePerFrame);
        appliedRotation = Quaternion.Slerp(appliedRotation, wanted, Math.Min(moveAngle / AngleToTarget, 1));
    }

    private Vector3 FindPoint()
    {
        if (Target is not Transform found || found == null)
            return Transform.Position + (Transform.Parent?.Forward ?? Vector3.UnitZ);
        return followYMovement ? found.Position : found.Position with { Y = Transform.Position.Y };
    }

    protected override void LateUpdate() => Transform.Rotation = appliedRotation;
}
