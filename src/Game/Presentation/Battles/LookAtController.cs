using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Turns a turret and its barrel, one bone each, towards whom their owner looks at, no faster than they can.</summary>
public sealed class LookAtController : Behaviour
{
    private const float DegreesPerSecond = 90;

    [Authored] public Transform? horizontalRotationBone, verticalRotationBone;
    [Authored] public CharacterVisual.ForwardVector horizontalBoneForwardDirection, horizontalBoneRotationAxis, verticalBoneForwardDirection, verticalBoneRotationAxis;
    [Authored] public float horizontalRotationSpeed = 1, verticalRotationSpeed = 1;

    private CharacterVisual? visual;
    private Quaternion horizontalLook, verticalLook;

    protected override LateStage LateStage => LateStage.Figures;

    public void Initialize(CharacterVisual owner)
    {
        visual = owner;
        horizontalLook = horizontalRotationBone?.LocalRotation ?? Quaternion.Identity;
        verticalLook = verticalRotationBone?.LocalRotation ?? Quaternion.Identity;
    }

    protected override void LateUpdate()
    {
        if (visual == null)
            return;
        var target = visual.Character is { Alive: true } && visual.LookTarget is { } seen && seen != null ? seen.Position : (Vector3?)null;
        Turn(verticalRotationBone, ref verticalLook, target, verticalBoneForwardDirection, verticalBoneRotationAxis, verticalRotationSpeed);
        Turn(horizontalRotationBone, ref horizontalLook, target, horizontalBoneForwardDirection, horizontalBoneRotationAxis, horizontalRotationSpeed);
    }

    private static Vector3 Axis(CharacterVisual.ForwardVector way) => way switch
    {
        CharacterVisual.ForwardVector.Right => Vector3.UnitX,
        CharacterVisual.ForwardVector.Up => Vector3.UnitY,
        CharacterVisual.ForwardVector.Back => -Vector3.UnitZ,
        CharacterVisual.ForwardVector.Left => -Vector3.UnitX,
        CharacterVisual.ForwardVector.Down => -Vector3.UnitY,
        _ => Vector3.UnitZ,
    };

    private static void Turn(Transform? bone, ref Quaternion look, Vector3? target, CharacterVisual.ForwardVector forward, CharacterVisual.ForwardVector around, float speed)
    {
        if (bone == null)
            return;
        bone.LocalRotation = look;
        if (target is not { } wanted)
            return;
        var (from, axis) = (Axis(forward), Axis(around));
        var way = Vector3.Transform(wanted - bone.Position, Quaternion.Conjugate(bone.Rotation));
        way -= axis * Vector3.Dot(way, axis);
        if (way.LengthSquared() < 1e-10f)
            return;
        var angle = MathF.Atan2(Vector3.Dot(axis, Vector3.Cross(from, way)), Vector3.Dot(from, way)) * 180 / MathF.PI;
        var step = speed * DegreesPerSecond * Time.Delta;
        look = bone.LocalRotation *= Quaternion.CreateFromAxisAngle(axis, Math.Clamp(angle, -step, step) * MathF.PI / 180);
    }
}
