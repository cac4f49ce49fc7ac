/*
 * Works out the sizes at which the game and the interface are drawn from the chosen resolution and
 * the cached device size, and hands them with the other options to the render pipeline, the
 * lighting and the clock. ApplyOptions and OnConfigChanged leave the sizes to a routine that waits
 * for the end of the frame, while a changed window sets them at once. Both ways end in SetSizes,
 * which reads the cached device size, so that has to be stored first. Two lists hold what others
 * ask for: shadow settings, where the newest counts, and the grabbed picture, kept while anyone
 * wants it.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Presentation;

/// <summary>
/// The quality of the picture, as the device's options ask for it. The game and the interface are drawn at sizes of their own and
/// then fill the window, whose size is the player's.
/// </summary>
public sealed class GraphicsManager : MonoSingleton<GraphicsManager>
{
    private const float WideAspect = 1.7777778f, HighAspect = 0.5625f;

    private readonly List<EngineObject> grabTextureRequesters = [];
    private readonly List<RenderPipelineConfigData> pipelineConfigRequestList = [];
    /// <summary>
    /// The shadow distance found at creation. It comes back when the last request is released, on a
    /// reset and when the manager is destroyed.
    /// </summary>
    private RenderPipelineConfigData? initialPipelineConfigData;
    private Routine? ChangeScreenResolutionRoutine;
    /// <summary>
    /// Kept because SetSizes runs later than ApplyOptions, and again whenever the window changes.
    /// </summary>
    private Resolution resolution;
    /// <summary>
    /// Until this is set, a changed window only renews the cached device size; no render sizes are
    /// set, because no option has been read.
    /// </summary>
    private bool isInitialized;

    public int DeviceWidth { get; private set; } = Screen.Width;
    public int DeviceHeight { get; private set; } = Screen.Height;
    public float DeviceAspect { get; private set; } = Screen.Aspect;

    public bool AllowPostProcessing { get; private set; }
    /// <summary>
    /// Setting this alone doesn't reach RenderPipeline; ApplyOptions copies it there.
    /// </summary>
    public AntiAliasing AAMode { get; set; }

    /// <summary>Renderers get materials of their own; else they share them and carry their own values. The picture is the same.</summary>
    public bool UsePipelineBatcher { get; set; }
    public bool UseDynamicBatching { get; set; }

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
            if (InterfaceRoot.Current is InterfaceRoot root)
                root.Refresh();
        }
    }

    public void ChangeMostNarrowAspectRatio(float mostNarrowAspectRatio)
    {
        PassSettings.MostNarrowAspectRatio = ScreenService.MostNarrowAspectRatio = mostNarrowAspectRatio;
        UIManager.Instance.ResetUICameras(Screen.Aspect, true);
    }

    /// <summary>Once, after the device's options were loaded.</summary>
    public void Initialize()
    {
        if (isInitialized)
            return;
        isInitialized = true;
        PassSettings.GrabRTBeforeUI = false;
        var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
        option.RaisePicture();
        ApplyOptions(option);
    }

    public void ApplyOptions(DeviceOption? deviceOption)
    {
        if (deviceOption == null)
            return;
        resolution = deviceOption.Resolution;
        // A routine that still waits is replaced, so two calls in one frame set the sizes once,
        // with the later resolution.
        StopRoutine(ChangeScreenResolutionRoutine);
        ChangeScreenResolutionRoutine = StartRoutine(CoSetScreenResolution());
        SetFPS(deviceOption.FPS);
        // A stored value that the enum doesn't know leaves both switches as they were.
        if (Enum.IsDefined(deviceOption.DrawcallMode))
        {
            UsePipelineBatcher = deviceOption.DrawcallMode == DrawcallMode.PipelineBatcher;
            UseDynamicBatching = deviceOption.DrawcallMode == DrawcallMode.DynamicBatching;
        }
        AllowPostProcessing = deviceOption.AllowPostProcess == ToggleValue.On;
        AAMode = deviceOption.AntiAliasing;
        RenderPipeline.HasSmoothEdges = AAMode == AntiAliasing.High;
        RenderPipeline.AllowsPostProcessing = AllowPostProcessing;
        // Low smooths the finished picture and so needs post-processing to be allowed; High
        // smooths edges and works without it.
        RenderPipeline.SmoothesPicture = IsPostProcessAAEnabled() && AllowPostProcessing;
        if (UIManager.IsAlive && UIManager.Instance.CurrentCamera is Camera camera && camera != null)
            camera.GetComponent<CameraConfigReceiver>()?.RefreshPostProcessFlag();
    }

    public bool IsPostProcessAAEnabled() => AAMode == AntiAliasing.Low;

    protected override void OnCreate()
    {
        initialPipelineConfigData = new RenderPipelineConfigData
        {
            Name = "runtimeInitialConfig",
            SetShadowDistance = true,
            ShadowDistance = Lighting.ShadowDistance
        };
        CacheDeviceScreenResolution(Screen.Width, Screen.Height);
        Screen.Changed += OnChanged;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The event would otherwise go on calling a destroyed manager.
        Screen.Changed -= OnChanged;
        ApplyPipelineConfigData(initialPipelineConfigData);
        RenderPipeline.RenderWidth = 0;
        RenderPipeline.RenderHeight = 0;
        PassSettings.UIRenderWidth = 0;
        PassSettings.UIRenderHeight = 0;
    }

    private void OnChanged()
    {
        CacheDeviceScreenResolution(Screen.Width, Screen.Height);
        // The answer of SetSizes is not used here: listeners hear of every change of the window,
        // even if the render sizes stay the same.
        if (isInitialized)
            SetSizes();
        // Open screens fit the new shape at once, not only the next one.
        if (UIManager.IsAlive)
            UIManager.Instance.ResetUICameras(Screen.Aspect, false);
        OnScreenResolutionChanged?.Invoke();
    }

    public void CacheDeviceScreenResolution(int width, int height)
    {
        DeviceWidth = width;
        DeviceHeight = height;
        DeviceAspect = (float)width / height;
    }

    /// <summary>A frame that is half drawn keeps its size.</summary>
    private IEnumerator CoSetScreenResolution()
    {
        yield return WaitEndOfFrame.Instance;
        // Unlike a changed window, options that lead to the same sizes neither reset the cameras
        // nor raise the event.
        if (!SetSizes())
            yield break;
        if (UIManager.IsAlive)
            UIManager.Instance.ResetUICameras(ScreenService.ScreenAspectRatio, false);
        OnScreenResolutionChanged?.Invoke();
    }

    /// <summary>False when nothing changes.</summary>
    private bool SetSizes()
    {
        // Normal lowers only the game and keeps the interface at 720, so text stays sharp. The
        // last case ends at the device's own size, give or take a pixel where a side is odd.
        var (game, ui, shadow) = resolution switch
        {
            Resolution.VeryHigh => (1080, 1080, 2048),
            Resolution.High => (720, 720, 2048),
            Resolution.Normal => (540, 720, 1024),
            Resolution.Low => (480, 720, 1024),
            _ => (DeviceHeight, DeviceHeight, 2048),
        };
        // Set before the comparison, because shadows can change alone: on an 800x480 device High
        // and Normal both end at the device's size, yet shadows go from 2048 to 1024 while the
        // method returns false.
        Lighting.ShadowResolution = shadow;
        GetDownscaledScreenSize(game, out var width, out var height);
        GetDownscaledScreenSize(ui, out var uiWidth, out var uiHeight);
        if ((RenderPipeline.RenderWidth, RenderPipeline.RenderHeight, PassSettings.UIRenderWidth, PassSettings.UIRenderHeight) == (width,
            height, uiWidth, uiHeight))
            return false;
        RenderPipeline.RenderWidth = width;
        RenderPipeline.RenderHeight = height;
        PassSettings.UIRenderWidth = uiWidth;
        PassSettings.UIRenderHeight = uiHeight;
        return true;
    }

    /// <summary>
    /// As many pixels as a 16:9 picture of that height, in the device's shape and with even sides; never more than the device has.
    /// </summary>
    internal void GetDownscaledScreenSize(int targetHeight, out int scaledWidth, out int scaledHeight)
    {
        var (aspect, height) = (DeviceAspect, (float)targetHeight);
        if (targetHeight <= 1)
        {
            scaledWidth = 2;
            scaledHeight = 2;
            return;
        }
        // The height that gives this shape the pixels of a 16:9 picture: 720 on a 2048x1536 device
        // gives 831.4 and ends as 1108x830. Shapes from 16:9 upwards take the target as their
        // height instead, so 2400x1080 gives 1600x720, and those narrower than 9:16 take it as
        // their width, so 1080x2400 gives 720x1600.
        var side = MathF.Sqrt(height * WideAspect * height / aspect);
        (scaledWidth, scaledHeight) = aspect switch
        {
            >= WideAspect => (NudgeDownToEvenInt(aspect * height), RoundToNearestEvenInt(height)),
            >= 1 => (RoundToNearestEvenInt(aspect * side), NudgeDownToEvenInt(side)),
            < HighAspect => (RoundToNearestEvenInt(height), NudgeDownToEvenInt(height / aspect)),
            _ => Upright(MathF.Sqrt(height * WideAspect * height * aspect)),
        };
        // Both sides are replaced even if only one is too long, or the shape would be lost. A
        // target of 1080 on 1366x768 gives 1366x768.
        if (scaledWidth > DeviceWidth || scaledHeight > DeviceHeight)
        {
            scaledWidth = DeviceWidth;
            scaledHeight = DeviceHeight;
        }

        (int, int) Upright(float width) => (NudgeDownToEvenInt(width), RoundToNearestEvenInt(width / aspect));
    }

    /// <summary>
    /// MathF.Round sends halves to the even number, so 541 becomes 540 but 543 becomes 544.
    /// </summary>
    internal static int RoundToNearestEvenInt(float f) => float.IsInfinity(f) ? 0 : (int)MathF.Round(f / 2) * 2;

    internal static int NudgeDownToEvenInt(float f)
    {
        // Rounding may add up to a quarter of a pixel, else the next lower even number is taken:
        // 831.9 gives 832, but 831.4 gives 830. The step down ends at 2.
        var near = RoundToNearestEvenInt(f);
        return near - f > 0.25f ? Math.Max(2, near - 2) : near;
    }

    /// <summary>"1080|2400": the display was turned. What can't be a size is ignored.</summary>
    public void OnConfigChanged(string arg)
    {
        if (arg.Split('|') is not [var first, var second, ..])
            return;
        var (a, b) = (Read(first), Read(second));
        // The screen's orientation decides which number is the width, not their order in the text:
        // "1080|2400" in landscape is 2400x1080.
        var (width, height) = UIManager.Instance.IsPortrait ? (Math.Min(a, b), Math.Max(a, b)) : (Math.Max(a, b), Math.Min(a, b));
        // Read turns what is no number into 0, which is refused here along with sizes below 2.
        if (Math.Min(a, b) < 2 || (width, height) == (DeviceWidth, DeviceHeight))
            return;
        CacheDeviceScreenResolution(width, height);
        StopRoutine(ChangeScreenResolutionRoutine);
        ChangeScreenResolutionRoutine = StartRoutine(CoSetScreenResolution());

        static int Read(string text) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
    }

    public void SetFPS(FPS fps) => SetFPS(fps == FPS.High ? 60 : 30);

    public void SetFPS(int targetFPS)
    {
        if (Time.TargetFrameRate != targetFPS)
            Time.TargetFrameRate = targetFPS;
    }

    /// <summary>In force until it is released or a newer one comes.</summary>
    public void SetPipelineConfigData(RenderPipelineConfigData data)
    {
        ApplyPipelineConfigData(data);
        pipelineConfigRequestList.Add(data);
    }

    public void ReleasePipelineConfigData(RenderPipelineConfigData data)
    {
        // Data that isn't in the list changes nothing. If an older request is released, the newest
        // is applied again and stays in force.
        if (pipelineConfigRequestList.Remove(data))
            ApplyPipelineConfigData(pipelineConfigRequestList.Count > 0 ? pipelineConfigRequestList[^1] : initialPipelineConfigData);
    }

    public void ResetPipelineConfigData()
    {
        ApplyPipelineConfigData(initialPipelineConfigData);
        // A later release of any of these finds nothing to remove, so it can't disturb what was
        // put back.
        pipelineConfigRequestList.Clear();
    }

    private static void ApplyPipelineConfigData(RenderPipelineConfigData? data)
    {
        // Data that doesn't set a shadow distance leaves the present one, even that of an earlier
        // request.
        if (data is { SetShadowDistance: true })
            Lighting.ShadowDistance = data.ShadowDistance;
    }

    /// <summary>While somebody asks for it, the picture under the interface is kept for blurring.</summary>
    public void RequestUseGrabTexture(EngineObject? requester)
    {
        // A requester is listed once however often it asks, so a single FinishUseGrabTexture ends
        // its request.
        if (requester != null && !grabTextureRequesters.Contains(requester))
            grabTextureRequesters.Add(requester);
        RefreshGrabTexture();
    }

    public void FinishUseGrabTexture(EngineObject? requester)
    {
        // Tested by reference, so that a requester which already compares equal to null can still
        // be taken out.
        if (requester is not null)
            grabTextureRequesters.Remove(requester);
        RefreshGrabTexture();
    }

    private void RefreshGrabTexture()
    {
        // Only requesters that didn't equal null were let in; this drops those that have come to
        // equal it since, or they would keep the grab on for good.
        grabTextureRequesters.RemoveAll(static requester => requester == null);
        PassSettings.GrabRTBeforeUI = grabTextureRequesters.Count > 0;
    }
}
