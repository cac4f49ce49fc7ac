/*
 * Keeps the cameras, the interface root and the letter box in step with the shape of the window.
 * ResetUICameras is the centre: it sizes DummyCamera, then refreshes the letter box and the anchor
 * camera, tells the listeners and refreshes screenRoot last. ChangeCamera swaps the camera that
 * draws the world, while SetUIMask keeps DummyCamera and the interface pass on the same layers.
 * ShapeInterface switches between the upright and the usual reference size. WorldSpaceUIRoot
 * listens for the resets and scales itself to the game's camera.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>The cameras, the shape of the screen and the blocker over everything.</summary>
public sealed partial class UIManager
{
    /// <summary>
    /// The values last applied by ResetUICameras; CheckScreenConfigChanged compares the present
    /// ones with them.
    /// </summary>
    private float cachedAspect, cachedSafeAreaScaleFactor;
    private Camera? currentCamera;
    private CameraFovScaler? cameraFovScaler;
    /// <summary>
    /// The countdown of HideScreen, kept so that a later call can stop it before it takes the
    /// blocker away.
    /// </summary>
    private Routine? hideRoutine;
    private bool isPortrait;

    /// <summary>Draws the world unless a screen brings a camera of its own.</summary>
    public Camera GameCamera = null!;

    /// <summary>Sees the interface; it is asked for places and for what it shows, and draws nothing itself.</summary>
    public Camera DummyCamera = null!;

    public static readonly Vector2 UprightSize = new(1440, 2960);

    public Camera? AnchorCamera;
    public UILetterBox? LetterBox;
    public WorldSpaceUIRoot? WorldSpaceUIRoot;
    public Widget? screenBlocker;

    public int UICullingMask { get; private set; }

    /// <summary>After every reset of the cameras.</summary>
    public event Action? OnScreenConfigChanged;

    public bool IsPortrait
    {
        get => isPortrait;
        set
        {
            if (isPortrait == value)
                return;
            isPortrait = value;
            // Zero lifts the limit, since no aspect ratio lies below it.
            ScreenService.MostNarrowAspectRatio = value ? 0 : ScreenService.MostNarrowAspectRatioDefault;
            RefreshCamera();
        }
    }

    protected override void OnCreate()
    {
        ScreenLooks.Prepare();
        // screenRoot and DummyCamera must be there once this is passed, because ResetUICameras at
        // the end uses both.
        if (screenRoot == null)
            UIScene.Build(this);
        UICullingMask = Layers.Mask("UI", "3DUI");
        // Comes before CurrentCamera is set: that setter calls RefreshCamera, which passes over a
        // scaler that is still null.
        cameraFovScaler = GetOrAddComponent<CameraFovScaler>();
        CurrentCamera = GameCamera;
        cachedSafeAreaScaleFactor = ScreenService.SafeAreaScaleFactor;
        AllowMultiTouch(false);
        ResetUICameras(ScreenService.ScreenAspectRatio, true);
    }

    public Camera? CurrentCamera
    {
        get => currentCamera;
        private set
        {
            currentCamera = value;
            RefreshCamera();
        }
    }

    public void RefreshCamera()
    {
        cameraFovScaler?.Refresh(currentCamera);
        if (WorldSpaceUIRoot != null && GameCamera != null)
            WorldSpaceUIRoot.Refresh(GameCamera.Near);
    }

    /// <summary>Null returns to the game's own.</summary>
    public void ChangeCamera(Camera? camera)
    {
        if (GameCamera == null)
            return;
        // From here on camera is not null. Asking for the camera in use changes nothing, not even
        // the layer mask.
        camera = camera == null ? GameCamera : camera;
        if (camera == currentCamera)
            return;
        if (currentCamera != null)
            currentCamera.Enabled = false;
        camera.Enabled = true;
        // Of the interface layers, those that the new camera itself draws stay visible. A camera
        // with "UI" but without "3DUI" in its mask leaves "UI" alone.
        SetUIMask(camera.CullingMask & UICullingMask);
        if (camera != GameCamera)
            camera.Depth = GameCamera.Depth + 1;
        // Set last, because the setter refreshes the field of view for the camera it is given.
        CurrentCamera = camera;
    }

    private void SetUIMask(int mask) => DummyCamera.CullingMask = RenderPipeline.InterfacePass.VisibleLayers = mask;

    /// <summary>
    /// Takes the interface layers out and leaves the other bits as they are. With a null camera the
    /// interface's own mask still changes.
    /// </summary>
    public void HideUIs(Camera? camera)
    {
        if (camera != null)
            camera.CullingMask &= ~UICullingMask;
        SetUIMask(DummyCamera.CullingMask & ~UICullingMask);
    }

    /// <summary>
    /// Puts back all interface layers, also those that ChangeCamera had left out for the current
    /// camera.
    /// </summary>
    public void ShowUIs(Camera? camera)
    {
        if (camera != null)
            camera.CullingMask |= UICullingMask;
        SetUIMask(DummyCamera.CullingMask | UICullingMask);
    }

    /// <summary>
    /// The tolerance is a millionth of the larger value, with a tiny floor for values around zero.
    /// 2 and 2.000001 count as equal, 1.78 and 1.79 do not.
    /// </summary>
    private static bool IsNear(float a, float b) =>
        MathF.Abs(a - b) < Math.Max(1e-6f * Math.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    /// <summary>
    /// The letter box is asked too, because it can need a refresh while the aspect ratio has stayed
    /// the same.
    /// </summary>
    private bool CheckScreenConfigChanged() =>
        !IsNear(ScreenService.SafeAreaScaleFactor, cachedSafeAreaScaleFactor) || !IsNear(cachedAspect, ScreenService.ScreenAspectRatio)
        || LetterBox != null && LetterBox.NeedRefresh;

    public void ResetUICameras(float aspect, bool forceUpdate)
    {
        // The aspect ratio alone is compared here. A caller that saw the safe area or the letter
        // box change has to pass forceUpdate.
        if (!forceUpdate && IsNear(aspect, cachedAspect))
            return;
        cachedAspect = aspect;
        RefreshCamera();
        DummyCamera.Orthographic = true;
        DummyCamera.Near = 0.1f;
        DummyCamera.Far = 20;
        // On a screen below the narrowest ratio the view grows so that the full width still fits:
        // a limit of 1.5 on a screen of 1.25 gives a size of 1.2.
        DummyCamera.Size = !isPortrait && aspect + float.Epsilon < ScreenService.MostNarrowAspectRatio
            ? ScreenService.MostNarrowAspectRatio / aspect : 1;
        cachedSafeAreaScaleFactor = ScreenService.SafeAreaScaleFactor;
        if (LetterBox != null)
            LetterBox.Refresh();
        // Needs the new DummyCamera.Size, so it follows the sizing above.
        ResetAnchorCamera();
        OnScreenConfigChanged?.Invoke();
        screenRoot.Refresh();
    }

    /// <summary>
    /// While an upright screen is open, the interface keeps to a column in the middle of the window. Screens that are made for wide windows
    /// and come over it stay as large as ever.
    /// </summary>
    internal void ShapeInterface()
    {
        // Hidden upright screens don't count. The shape is set first, as the scale below reads
        // VisibleHeight from the root. With a standard size of 1600 by 900 and a window aspect of
        // 1.25, a wide screen needs max(900, 1280) = 1280 in height; a VisibleHeight of 2960 then
        // gives it a scale of 2.3125.
        var isUpright = openUIList.Exists(static screen => screen.IsUpright && screen.SceneObject.ActiveSelf);
        ShapeInterface(isUpright);
        // Those that are hidden just now, too: they would come back with the size of the other shape.
        foreach (var screen in uiDic.Values)
            if (screen != null && !screen.IsUpright)
                screen.Transform.LocalScale = new Vector3(isUpright ? screenRoot.VisibleHeight
                    / Math.Max(InterfaceRoot.StandardSize.Y, InterfaceRoot.StandardSize.X / Screen.Aspect) : 1);
    }

    public void ShapeInterface(bool isUpright)
    {
        var reference = isUpright ? UprightSize : InterfaceRoot.StandardSize;
        // Without a change of shape the letter box keeps the state that others have given it.
        if (screenRoot.Reference == reference)
            return;
        // Bars belong to the usual shapes.
        if (LetterBox != null)
            LetterBox.OnOffLetterBox(!isUpright);
        // For the upright shape this is 1440 / 2960, about 0.486, which keeps the interface to a
        // column in a wide window.
        screenRoot.Widest = isUpright ? reference.X / reference.Y : ScreenService.MostWideAspectRatio;
        screenRoot.Narrowest = isUpright ? 0 : ScreenService.MostNarrowAspectRatioDefault;
        screenRoot.Reference = reference;
    }

    public void ResetAnchorCamera()
    {
        if (AnchorCamera == null)
            return;
        AnchorCamera.Orthographic = true;
        // The view loses the share of the indicator bar: a share of 0.1 turns a size of 1 into
        // 0.9.
        AnchorCamera.Size = (1 - ScreenService.IndicatorBarRatio) * DummyCamera.Size;
        AnchorCamera.Transform.Position = DummyCamera.Transform.Position + new Vector3(0, ScreenService.IndicatorBarRatio, 0);
    }

    public void Reset3DCameraTransform() => StartRoutine(CoReset3DCameraTransform());

    private IEnumerator CoReset3DCameraTransform()
    {
        // Waits for the end of the frame, so that the reset comes after what moves the camera
        // during it. The camera may be gone by then, hence the check.
        yield return WaitEndOfFrame.Instance;
        if (GameCamera != null)
        {
            GameCamera.Transform.Position = Vector3.Zero;
            GameCamera.Transform.Rotation = Quaternion.Identity;
        }
    }

    /// <summary>The point before the game's camera that is seen where `camera` sees a point of the world.</summary>
    public Vector3 WorldToUI3DCameraPosition(Vector3 worldPosition, Camera? camera)
    {
        // Without a game camera, or without any camera to look from, the answer is the zero
        // vector.
        if (GameCamera == null || (camera == null ? Camera.Main : camera) is not Camera from)
            return default;
        var seen = from.WorldToViewport(worldPosition);
        return GameCamera.ViewportToWorld(seen);
    }

    public void MoveToPerspectiveUI(SceneObject uiObject, int layer)
    {
        // Without a root in the world the object keeps its parent and its layer.
        if (WorldSpaceUIRoot != null)
            MoveTo(uiObject, layer, WorldSpaceUIRoot.Transform);
    }

    public void MoveToScreenSpaceUI(SceneObject uiObject, int layer) => MoveTo(uiObject, layer, screenRoot.Transform);

    /// <summary>
    /// Place and rotation start afresh under the new parent, while the local scale is kept.
    /// </summary>
    private static void MoveTo(SceneObject uiObject, int layer, Transform root)
    {
        uiObject.SetLayerOfTree(layer);
        uiObject.Transform.SetParent(root, keepWorld: false);
        uiObject.Transform.LocalPosition = Vector3.Zero;
        uiObject.Transform.LocalRotation = Quaternion.Identity;
        uiObject.GetComponentInChildren<Panel>()?.Refresh();
    }

    public void AllowMultiTouch(bool allow) => InterfaceInput.AllowMultiTouch = allow;

    public void SetScreenVisibility(bool isVisible)
    {
        if (screenBlocker == null)
            return;
        // A countdown still running would take the blocker away again while it is meant to stay.
        if (!isVisible)
            StopRoutine(hideRoutine);
        screenBlocker.SceneObject.SetActive(!isVisible);
    }

    public void HideScreen(float time)
    {
        if (screenBlocker == null)
            return;
        screenBlocker.SceneObject.SetActive(true);
        // A new call replaces the time that was left and adds nothing to it: HideScreen(3) and,
        // two seconds later, HideScreen(1) end three seconds after the first.
        StopRoutine(hideRoutine);
        hideRoutine = StartRoutine(CoHideScreen(time));
    }

    private IEnumerator CoHideScreen(float time)
    {
        // Counts unscaled time, so a slowed or halted game clock doesn't hold the blocker up.
        for (var elapsed = 0f; elapsed < time; elapsed += Time.UnscaledDelta)
            yield return WaitEndOfFrame.Instance;
        if (screenBlocker != null)
            screenBlocker.SceneObject.SetActive(false);
        hideRoutine = null;
    }
}

/// <summary>Interface that stands in the world, before the game's camera.</summary>
public sealed class WorldSpaceUIRoot : Behaviour
{
    private const float defaultFOVTan = 0.08748866f, defaultZ = 11.43f, defaultScale = 2;

    private float coefficient = 2;

    protected override void OnStart() => UIManager.Instance.OnScreenConfigChanged += OnScaleChanged;

    protected override void OnDestroy()
    {
        // The manager may be destroyed first, and then there is nothing left to unsubscribe from.
        if (UIManager.IsAlive)
            UIManager.Instance.OnScreenConfigChanged -= OnScaleChanged;
    }

    public void Refresh(float nearClipPlane)
    {
        // Multiplied by defaultZ this gives nearClipPlane + 1, so the root stands one unit beyond
        // the near plane. The scale uses the same factor, which keeps the size on the screen the
        // same at any distance.
        coefficient = (nearClipPlane + 1) / defaultZ;
        Transform.LocalPosition = new Vector3(0, 0, defaultZ * coefficient);
        OnScaleChanged();
    }

    public void OnScaleChanged()
    {
        // Windows narrower than the standard shrink the interface with their aspect ratio; wider
        // ones don't enlarge it.
        var scale = defaultScale * coefficient * Math.Min(Screen.Aspect, ScreenService.StandardAspectRatio) / ScreenService.StandardWidth;
        // The tangent of half the field of view follows the camera's zoom. At 10 degrees it equals
        // defaultFOVTan and the factor is 1.
        if (UIManager.IsAlive && UIManager.Instance.GameCamera is Camera camera && camera != null)
            scale *= MathF.Tan(camera.FieldOfView * MathF.PI / 360) / defaultFOVTan;
        Transform.LocalScale = new Vector3(scale);
    }
}
