using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>
/// Looks down on a street and follows the player along it, but never past its ends. Its picture is the upright column of the window.
/// </summary>
public sealed class MGSCamera : Behaviour
{
    /// <param name="Offset">From the player.</param>
    /// <param name="Rotate">Degrees.</param>
    public readonly record struct CameraSetting(Vector3 Offset, Vector3 Rotate, float Near, float Far);

    /// <summary>The shape for which `SizeRate` was chosen.</summary>
    private const float Width = 1440, Height = 2960;

    public static readonly CameraSetting OrthographicSetting = new(new(0, 10, -8.25f), new(50, 0, 0), 0.5f, 25);
    public static readonly CameraSetting PerspectiveSetting = new(new(0, 49, -41), new(50, 0, 0), 9, 100);

    private CameraSetting currentSetting;
    private float smoothTime;
    private Vector3 velocity, topLimit, bottomLimit;

    public Camera Camera { get; private set; } = null!;

    /// <summary>The player's student. Once she has fallen there is none, and the camera stays where it is.</summary>
    public Character? Target { get; set; }

    public float SizeRate { get; set; } = 1.11f;

    protected override LateStage LateStage => LateStage.Camera;

    protected override void OnCreate() => Camera = GetComponent<Camera>()!;

    protected override void OnEnable() => Screen.Changed += SetOrthographicSize;

    protected override void OnDisable() => Screen.Changed -= SetOrthographicSize;

    public void InitProjection(bool orthographic)
    {
        currentSetting = orthographic ? OrthographicSetting : PerspectiveSetting;
        Camera.Orthographic = orthographic;
        Camera.Near = currentSetting.Near;
        Camera.Far = currentSetting.Far;
        Transform.LocalEuler = currentSetting.Rotate;
        SetOrthographicSize();
    }

    /// <summary>The street's width stays the same in every window.</summary>
    public void SetOrthographicSize() => Camera.Size = SizeRate / Width * Height / Camera.CurrentAspect;

    public void Initialize(Character character)
    {
        smoothTime = ConstData.MiniGameShootingData.CameraSmoothTime;
        Target = character;
        Refresh();
    }

    public void InitSectionLimit(Section section)
    {
        topLimit = section.CameraTopLimit;
        bottomLimit = section.CameraBottomLimit;
    }

    /// <summary>At once to where it would have come.</summary>
    public void Refresh()
    {
        if (Target == null)
            return;
        velocity = default;
        Transform.Position = Target.Transform.Position + currentSetting.Offset;
        Transform.Position = GetDestination(Target.Transform.Position);
    }

    protected override void LateUpdate()
    {
        if (Target != null)
            Transform.Position = Damping.Step(Transform.Position, GetDestination(Target.Transform.Position), ref velocity, smoothTime, Time.Delta);
    }

    /// <summary>The lower end wins where a street is shorter than the picture.</summary>
    private Vector3 GetDestination(Vector3 player)
    {
        var here = Transform.Position.Z;
        var z = player.Z + currentSetting.Offset.Z;
        z = Math.Min(z, topLimit.Z - Edge(1, topLimit.Y) + here);
        z = Math.Max(z, bottomLimit.Z - Edge(0, bottomLimit.Y) + here);
        return new Vector3(0, player.Y + currentSetting.Offset.Y, z);
    }

    /// <summary>Where the picture's upper (1) or lower (0) edge meets the ground.</summary>
    private float Edge(float edge, float ground)
    {
        var (point, forward) = (Camera.ViewportToWorld(new Vector3(0.5f, edge, 1)), Transform.Forward);
        return (point + forward * MathF.Abs((ground - point.Y) / forward.Y)).Z;
    }
}
