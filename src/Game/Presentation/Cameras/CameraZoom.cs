namespace Zorv.Presentation;

/// <summary>
/// Two fingers or the wheel narrow and widen the lens of the camera beside it, which stands on a stage. Where a `CameraResolution` fits
/// that camera to the window, the angle goes through it.
/// </summary>
public sealed class CameraZoom : Behaviour
{
    private Camera camera = null!;
    private StageFingers? fingers;

    /// <summary>Degrees; the smallest angle shows things largest.</summary>
    public float ZoomMin = 1, ZoomMax = 60;
    public bool ZoomClamp = true;

    /// <summary>The lens with which the camera came.</summary>
    public float InitialZoom { get; private set; }

    public float Zoom
    {
        get => GetComponent<CameraResolution>() is { IsInit: true } fit ? fit.ReferenceFOV : camera.FieldOfView;
        set
        {
            var angle = ZoomClamp ? Math.Max(ZoomMin, Math.Min(value, ZoomMax)) : value;
            if (GetComponent<CameraResolution>() is { IsInit: true } fit)
                fit.ReferenceFOV = angle;
            else
                camera.FieldOfView = angle;
        }
    }

    public void ResetZoom() => Zoom = InitialZoom;

    protected override void OnCreate()
    {
        camera = GetComponent<Camera>()!;
        InitialZoom = Zoom;
    }

    protected override void OnStart() => fingers = GetComponentInParent<StageFingers>();

    protected override void Update()
    {
        if (fingers is { Spread: not 1 })
            Zoom = MathF.Atan(MathF.Tan(Zoom * MathF.PI / 360) / fingers.Spread) * 360 / MathF.PI;
    }
}
