namespace Zorv.Presentation;

/// <summary>The quality of the picture, as the device's options ask for it.</summary>
public sealed class GraphicsManager : MonoSingleton<GraphicsManager>
{
    private readonly List<EngineObject> grabTextureRequesters = [];

    public int DeviceWidth { get; private set; } = Screen.Width;
    public int DeviceHeight { get; private set; } = Screen.Height;
    public float DeviceAspect { get; private set; } = Screen.Aspect;

    /// <summary>The picture has another size now.</summary>
    public event Action? OnScreenResolutionChanged;

    private static UIRenderPassSettings PassSettings => RenderPipeline.InterfacePass.PassSettings;

    public bool NeedsTopBottomLetterBox
    {
        get => PassSettings.NeedsTopBottomLetterBox;
        set
        {
            if (PassSettings.NeedsTopBottomLetterBox == value)
                return;
            PassSettings.NeedsTopBottomLetterBox = value;
            if (InterfaceRoot.Current is { } root)
                root.Refresh();
        }
    }

    public void ChangeMostNarrowAspectRatio(float mostNarrowAspectRatio)
    {
        PassSettings.MostNarrowAspectRatio = ScreenService.MostNarrowAspectRatio = mostNarrowAspectRatio;
        UIManager.Instance.ResetUICameras(Screen.Aspect, true);
    }

    protected override void OnCreate()
    {
        CacheDeviceScreenResolution(Screen.Width, Screen.Height);
        Screen.Changed += OnChanged;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Screen.Changed -= OnChanged;
    }

    private void OnChanged()
    {
        CacheDeviceScreenResolution(Screen.Width, Screen.Height);
        // Open screens fit the new shape at once, not only the next one.
        if (UIManager.IsAlive)
            UIManager.Instance.ResetUICameras(Screen.Aspect, false);
        OnScreenResolutionChanged?.Invoke();
    }

    public void CacheDeviceScreenResolution(int width, int height) => (DeviceWidth, DeviceHeight, DeviceAspect) = (width, height, (float)width / height);

    public void SetFPS(FPS fps) => SetFPS(fps == FPS.High ? 60 : 30);

    public void SetFPS(int targetFPS)
    {
        if (Time.TargetFrameRate != targetFPS)
            Time.TargetFrameRate = targetFPS;
    }

    /// <summary>While somebody asks for it, the picture under the interface is kept for blurring.</summary>
    public void RequestUseGrabTexture(EngineObject requester)
    {
        if (!grabTextureRequesters.Contains(requester))
            grabTextureRequesters.Add(requester);
        RefreshGrabTexture();
    }

    public void FinishUseGrabTexture(EngineObject requester)
    {
        grabTextureRequesters.Remove(requester);
        RefreshGrabTexture();
    }

    private void RefreshGrabTexture()
    {
        grabTextureRequesters.RemoveAll(static requester => requester == null);
        PassSettings.GrabRTBeforeUI = grabTextureRequesters.Count > 0;
    }
}
