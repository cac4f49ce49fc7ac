using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Moves a point of the character a little as the device is tilted. On a device that can't tell, it rests.</summary>
public sealed class SpineCharacterGyro : Behaviour
{
    private const float Smallest = 1e-4f;

    public Transform? Bone;

    /// <summary>Its place while nothing tilts, as are the bounds, in the frame of `Bone`'s parent.</summary>
    public Vector3 OrigLocalPos = new(float.NegativeInfinity);
    public Vector3 MinLocalPos = new(-1, -1, 0);
    public Vector3 MaxLocalPos = new(1, 1, 0);

    /// <summary>The share of the way that it goes each frame.</summary>
    public float GyroFollowPower01 = 0.11f;
    public float GyroSensitivity = 1;

    private Quaternion gyroStartRotation;
    private Vector3 origWorldPos;
    private bool refreshStartRotation;

    protected override void OnEnable()
    {
        Input.IsAttitudeOn = true;
        TakeReference();
    }

    protected override void OnStart()
    {
        if (Bone is { Parent: Transform parent })
            origWorldPos = parent.ToWorld(OrigLocalPos);
    }

    protected override void Update()
    {
        if (!Input.IsAttitudeOn || Bone is not { Parent: Transform parent })
            return;
        if (refreshStartRotation)
        {
            Bone.LocalPosition = OrigLocalPos;
            TakeReference();
            return;
        }
        var turn = Vector3.Transform(Vector3.UnitZ, Quaternion.Inverse(Input.Attitude) * gyroStartRotation);
        var target = parent.ToLocal(origWorldPos - new Vector3(turn.X, turn.Y, 0) * GyroSensitivity);
        target.X = Math.Clamp(target.X, MinLocalPos.X, MaxLocalPos.X);
        target.Y = Math.Clamp(target.Y, MinLocalPos.Y, MaxLocalPos.Y);
        Bone.LocalPosition = Vector3.Lerp(Bone.LocalPosition, target, Math.Clamp(GyroFollowPower01, 0, 1));
    }

    protected override void OnDisable()
    {
        Input.IsAttitudeOn = false;
        if (Bone != null)
            Bone.LocalPosition = OrigLocalPos;
    }

    /// <summary>A sensor that has just been switched on tells nothing for a while.</summary>
    private void TakeReference()
    {
        gyroStartRotation = Input.Attitude;
        refreshStartRotation = IsQuaternionZero(gyroStartRotation);
    }

    private static bool IsQuaternionZero(Quaternion q) =>
        MathF.Abs(q.X) < Smallest && MathF.Abs(q.Y) < Smallest && MathF.Abs(q.Z) < Smallest && MathF.Abs(q.W) < Smallest;
}
