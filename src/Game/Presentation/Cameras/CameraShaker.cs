using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Ends every shake at once.</summary>
public sealed class StopCameraShakeMessage : BaseMessage;

/// <summary>How strong something is over its time from 0 to 1, as a file of its own.</summary>
public sealed class CurveContainer : DataAsset
{
    public Curve curve { get; set; } = Curve.Constant(1);
}

/// <summary>
/// Shakes the battle's camera for a while. Several never add up: on each axis the strongest counts. The camera is placed anew
/// each frame, so a jolt needs no taking back.
/// </summary>
public sealed class CameraShaker : Behaviour
{
    private const float StepsASecond = 60;

    private static Vector3 shakeRange, yawPitchRollRange;
    private static bool isShaked;

    // A shaker that belongs to an effect has them from its template and begins whenever the effect does.
    [Authored] private float startDelay, duration;
    [Authored] private Vector3 intensity, yawPitchRoll;
    [Authored] private Curve curve = Curve.Constant(1);
    [Authored] private bool loop;

    private float elapsedTime;
    private int currentFrame;

    /// <summary>Null takes the game's.</summary>
    public Camera? target;

    protected override LateStage LateStage => LateStage.Shake;

    private bool IsShaking => target != null && duration > 0 && elapsedTime >= 0 && elapsedTime <= duration;

    /// <summary>Begins anew. `intensity` is in units, `yawPitchRoll` in degrees around x, y and z.</summary>
    public void Initialize(float startDelay, float duration, Vector3 intensity, Vector3 yawPitchRoll, Curve curve, bool loop)
    {
        Enabled = false;
        this.startDelay = startDelay;
        this.duration = duration;
        this.intensity = intensity;
        this.yawPitchRoll = yawPitchRoll;
        this.curve = curve;
        this.loop = loop;
        Enabled = true;
    }

    protected override void OnEnable()
    {
        if (target == null)
            target = UIManager.IsAlive ? UIManager.Instance.GameCamera : null;
        if (target == null)
            return;
        currentFrame = -1;
        elapsedTime = -startDelay;
        MessagingSystem.Instance.AttachListener<StopCameraShakeMessage>(HandleStopCameraShakeMessage);
        if (target.GetComponent<GroundCamera>() is not { ActiveAndEnabled: true })
            Enabled = false;
    }

    protected override void OnDisable()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<StopCameraShakeMessage>(HandleStopCameraShakeMessage);
    }

    public bool HandleStopCameraShakeMessage(BaseMessage? message)
    {
        if (message is StopCameraShakeMessage)
            Enabled = false;
        return true;
    }

    /// <summary>Asks for its share, at most once in each 60th of a second.</summary>
    protected override void Update()
    {
        if (target == null || duration <= 0)
            return;
        elapsedTime += Time.Delta;
        if (loop && elapsedTime >= duration)
            elapsedTime %= duration;
        var step = (int)MathF.Round(elapsedTime * StepsASecond);
        if (!IsShaking || step == currentFrame)
            return;
        currentFrame = step;
        var strength = curve.At(elapsedTime / duration);
        shakeRange = Vector3.Max(shakeRange, intensity * strength);
        yawPitchRollRange = Vector3.Max(yawPitchRollRange, yawPitchRoll * strength);
        isShaked = false;
    }

    protected override void LateUpdate()
    {
        if (!IsShaking || isShaked)
            return;
        var camera = target!.Transform;
        camera.LocalPosition += Within(shakeRange);
        camera.LocalRotation *= Angles.FromEuler(Within(yawPitchRollRange));
        shakeRange = Vector3.Zero;
        yawPitchRollRange = Vector3.Zero;
        isShaked = true;
    }

    private static Vector3 Within(Vector3 range) => SceneRandom.Between(-range, range);
}
