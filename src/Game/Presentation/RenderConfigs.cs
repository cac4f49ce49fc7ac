namespace Zorv.Presentation;

/// <summary>How far shadows reach while a scene is shown.</summary>
public sealed class RenderPipelineConfigData : DataAsset
{
    public bool SetShadowDistance { get; set; }

    /// <summary>In units.</summary>
    public float ShadowDistance { get; set; }
}

/// <summary>Values that a scene or an effect imposes on a camera while it is shown.</summary>
public sealed class CameraConfigData : DataAsset
{
    public RenderUtility.CameraFindType CameraFindMode { get; set; }
    public bool SetClipPlane { get; set; }
    public float NearClipPlane { get; set; }
    public float FarClipPlane { get; set; }
    public bool SetFieldOfView { get; set; }
    public float FieldOfView { get; set; } = 10;
    public bool SetPostProcess { get; set; }
    public bool EnablePostProcess { get; set; }
}

/// <summary>On a camera: of all values that are wished for it, the newest of each kind is in force; its own return in the end.</summary>
public sealed class CameraConfigReceiver : Behaviour
{
    /// <summary>None where that value wasn't imposed.</summary>
    public record struct ConfigHandles(object? ClipPlaneHandle, object? FieldOfViewHandle, object? PostProcessHandle);

    private readonly SettingsStack<(float Near, float Far)> clipPlaneStack = new();
    private readonly SettingsStack<float> fieldOfViewStack = new();
    private readonly SettingsStack<bool> postProcessStack = new();
    private Camera? cam;

    protected override void OnStart() => Initialize();

    private void Initialize()
    {
        if (cam is not null)
            return;
        cam = GetComponent<Camera>()!;
        clipPlaneStack.SetApplyAction(ApplyClipPlanes);
        clipPlaneStack.FillInitialValue((cam.Near, cam.Far), false, out _);
        fieldOfViewStack.SetApplyAction(ApplyFieldOfView);
        fieldOfViewStack.FillInitialValue(cam.FieldOfView, false, out _);
        postProcessStack.SetApplyAction(ApplyPostProcess);
        postProcessStack.FillInitialValue(cam.PostProcessing, false, out _);
    }

    public ConfigHandles SetCameraConfigData(CameraConfigData? data)
    {
        Initialize();
        var (planes, view, post) = ((object?)null, (object?)null, (object?)null);
        if (data is { SetClipPlane: true })
            clipPlaneStack.AddToTopAndApply((data.NearClipPlane, data.FarClipPlane), out planes);
        if (data is { SetFieldOfView: true })
            fieldOfViewStack.AddToTopAndApply(data.FieldOfView, out view);
        if (data is { SetPostProcess: true })
            postProcessStack.AddToTopAndApply(data.EnablePostProcess, out post);
        return new ConfigHandles(planes, view, post);
    }

    public void ReleaseCameraConfigData(ref ConfigHandles handles)
    {
        var (planes, view, post) = handles;
        clipPlaneStack.RemoveAndApplyTop(ref planes);
        fieldOfViewStack.RemoveAndApplyTop(ref view);
        postProcessStack.RemoveAndApplyTop(ref post);
        handles = default;
    }

    /// <summary>The player's options have changed.</summary>
    public void RefreshPostProcessFlag() => postProcessStack.ReapplyTop();

    public void ApplyFieldOfView(float fov)
    {
        cam!.FieldOfView = fov;
        GetComponent<GroundCamera>()?.ApplyFieldOfView(fov);
    }

    public void ApplyClipPlanes((float Near, float Far) planes)
    {
        (cam!.Near, cam.Far) = planes;
        if (UIManager.IsAlive)
            UIManager.Instance.RefreshCamera();
    }

    /// <summary>Smoothing the finished picture needs the same pass, so it counts as a wish for it.</summary>
    public void ApplyPostProcess(bool enable) =>
        cam!.PostProcessing = (enable || GraphicsManager.Instance.IsPostProcessAAEnabled()) && GraphicsManager.Instance.AllowPostProcessing;
}

/// <summary>Part of a scene: imposes its settings on a camera and on the shadows while it is enabled.</summary>
public sealed class RenderConfigLoader : Behaviour
{
    private CameraConfigReceiver? control;
    private CameraConfigReceiver.ConfigHandles handles;

    /// <summary>Released once for each time that it was set: another loader may use the same.</summary>
    private RenderPipelineConfigData? inForce;

    public CameraConfigData? cameraConfigData;
    public RenderPipelineConfigData? pipelineConfigData;

    protected override void OnEnable()
    {
        SetCameraConfig();
        SetPipelineConfig();
    }

    protected override void OnDisable()
    {
        ReleaseCameraConfig();
        ReleasePipelineConfig();
    }

    public void SetCameraConfig()
    {
        if (cameraConfigData == null || RenderUtility.FindCamera(this, cameraConfigData.CameraFindMode) is not Camera camera
            || camera == null)
            return;
        control = camera.GetComponent<CameraConfigReceiver>();
        if (control != null)
            handles = control.SetCameraConfigData(cameraConfigData);
    }

    public void SetPipelineConfig()
    {
        if (pipelineConfigData != null)
            GraphicsManager.Instance.SetPipelineConfigData(inForce = pipelineConfigData);
    }

    public void ReleaseCameraConfig()
    {
        if (control != null)
            control.ReleaseCameraConfigData(ref handles);
    }

    public void ReleasePipelineConfig()
    {
        if (inForce is not null && GraphicsManager.IsAlive)
            GraphicsManager.Instance.ReleasePipelineConfigData(inForce);
        inForce = null;
    }
}
