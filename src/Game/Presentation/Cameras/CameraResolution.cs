namespace Zorv.Presentation;

/// <summary>Fits a map's camera to the shape of the screen: a higher one sees more above and below.</summary>
public sealed class CameraResolution : Behaviour
{
    /// <summary>Height by width of the screen for which the camera was set up.</summary>
    public float ReferenceResolutionRate = 1440 / 2960f;
    public Camera? cam;
    public bool OnAwake, OnUpdate;

    private float referenceFOV;

    public bool IsInit { get; private set; }

    /// <summary>Degrees on the screen for which the camera was set up. Whatever zooms it sets this; its own angle follows.</summary>
    public float ReferenceFOV
    {
        get => referenceFOV;
        set
        {
            referenceFOV = value;
            UpdateResolution();
        }
    }

    protected override LateStage LateStage => LateStage.Camera;

    protected override void OnCreate()
    {
        if (!OnAwake)
            return;
        Init();
        UpdateResolution();
    }

    protected override void OnEnable()
    {
        Screen.Changed += UpdateResolution;
        UpdateResolution();
    }

    protected override void OnDisable() => Screen.Changed -= UpdateResolution;

    public void Init()
    {
        if (IsInit)
            return;
        IsInit = true;
        cam = cam == null ? GetComponent<Camera>() : cam;
        referenceFOV = cam!.FieldOfView;
    }

    public void UpdateResolution()
    {
        if (IsInit && cam != null)
            cam.FieldOfView = referenceFOV / ScreenService.ScreenAspectRatio / ReferenceResolutionRate;
    }

    protected override void LateUpdate()
    {
        if (OnUpdate)
            UpdateResolution();
    }
}
