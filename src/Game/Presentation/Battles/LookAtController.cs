/*
 * Aims two bones at the owner's look target, each about one axis. The animation may overwrite the
 * bones every frame, so the reached rotations are remembered in horizontalLook and verticalLook,
 * put back in LateUpdate, and turned on from there by a limited step. Nothing happens until
 * Initialize has named the owner.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Turns a turret and its barrel, one bone each, towards what their owner looks at, no faster than they can.</summary>
public sealed class LookAtController : Behaviour
{
    private const float DegreesPerSecond = 90;

    [Authored] public Transform? horizontalRotationBone, verticalRotationBone;
    [Authored]
    public CharacterVisual.ForwardVector horizontalBoneForwardDirection, horizontalBoneRotationAxis,
        verticalBoneForwardDirection, verticalBoneRotationAxis;
    [Authored] public float horizontalRotationSpeed = 1, verticalRotationSpeed = 1;

    private CharacterVisual? visual;
    private Quaternion horizontalLook, verticalLook;

    protected override LateStage LateStage => LateStage.Figures;

    public void Initialize(CharacterVisual owner)
    {
        visual = owner;
        // The aim starts from the pose the bones have now, so the first turn does not jump.
        horizontalLook = horizontalRotationBone?.LocalRotation ?? Quaternion.Identity;
        verticalLook = verticalRotationBone?.LocalRotation ?? Quaternion.Identity;
    }

    protected override void LateUpdate()
    {
        if (visual == null)
            return;
        // Both first: the barrel's way is measured from where the turret really stands, not from where a clip has put it.
        Return(verticalRotationBone, verticalLook);
        Return(horizontalRotationBone, horizontalLook);
        // Without a living owner or a target the bones hold their last aim, since Return has
        // already run.
        if (visual.Character is not { Alive: true } || visual.LookTarget is not Transform target || target == null)
            return;
        Turn(verticalRotationBone, ref verticalLook, target.Position, verticalBoneForwardDirection, verticalBoneRotationAxis,
            verticalRotationSpeed);
        Turn(horizontalRotationBone, ref horizontalLook, target.Position, horizontalBoneForwardDirection, horizontalBoneRotationAxis,
            horizontalRotationSpeed);
    }

    private static void Return(Transform? bone, Quaternion look)
    {
        if (bone != null)
            bone.LocalRotation = look;
    }

    /// <summary>
    /// Any value not named here, Forward among them, counts as plus Z.
    /// </summary>
    private static Vector3 Axis(CharacterVisual.ForwardVector way) => way switch
    {
        CharacterVisual.ForwardVector.Right => Vector3.UnitX,
        CharacterVisual.ForwardVector.Up => Vector3.UnitY,
        CharacterVisual.ForwardVector.Back => -Vector3.UnitZ,
        CharacterVisual.ForwardVector.Left => -Vector3.UnitX,
        CharacterVisual.ForwardVector.Down => -Vector3.UnitY,
        _ => Vector3.UnitZ,
    };

    private static void Turn(Transform? bone, ref Quaternion look, Vector3 target, CharacterVisual.ForwardVector forward,
        CharacterVisual.ForwardVector around, float speed)
    {
        if (bone == null)
            return;
        var (from, axis) = (Axis(forward), Axis(around));
        // The conjugate of a unit rotation is its inverse, so this brings the way to the target
        // into the bone's own space, where the axes are given.
        var way = Vector3.Transform(target - bone.Position, Quaternion.Conjugate(bone.Rotation));
        // Takes out the part along the axis, which no turn about it could change.
        way -= axis * Vector3.Dot(way, axis);
        // A target on the axis itself gives no direction to turn to.
        if (way.LengthSquared() < 1e-10f)
            return;
        // A signed angle from -180 to 180 degrees. With forward Z, axis Y and the target along X,
        // the cross product points along Y, and the result is 90.
        var angle = MathF.Atan2(Vector3.Dot(axis, Vector3.Cross(from, way)), Vector3.Dot(from, way)) * 180 / MathF.PI;
        // At speed 1 and a frame of 0.02 seconds the step is 1.8 degrees, so a turn of 90 takes
        // fifty frames.
        var step = speed * DegreesPerSecond * Time.Delta;
        // Multiplied on the right, the turn is about the bone's own axis; the result is stored for
        // the next frame's Return.
        look = bone.LocalRotation *= Quaternion.CreateFromAxisAngle(axis, Math.Clamp(angle, -step, step) * MathF.PI / 180);
    }
}
