namespace Zorv.Presentation;

/// <summary>Fits a map's camera to the shape of the screen: a higher one sees more above and below.</summary>
public sealed class CameraResolution : Behaviour
{
    /// <summary>Height by width of the screen for which the camera was set up.</summary>
    public float ReferenceResolutionRate = 1440 / 2960f;
    public Camera? cam;
    public bool OnAwake, OnUpdate;

    private float referenceFOV;
    private bool isInit;

    protected override LateStage LateStage => LateStage.Camera;

    protected override void OnCreate()
    {
        if (!OnAwake)
            return;
        Init();
        UpdateResolution();
    }

    public void Init()
    {
        if (isInit)
            return;
        isInit = true;
        cam = cam == null ? GetComponent<Camera>() : cam;
        referenceFOV = cam!.FieldOfView;
    }

    public void UpdateResolution()
    {
        if (isInit && cam != null)
            cam.FieldOfView = referenceFOV / ScreenService.ScreenAspectRatio / ReferenceResolutionRate;
    }

    protected override void LateUpdate()
    {
        if (OnUpdate)
            UpdateResolution();
    }
}
