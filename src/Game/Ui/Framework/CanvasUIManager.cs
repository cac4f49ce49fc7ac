/*
 * Loads screens from templates, keeps one instance for each type name and opens them through a
 * coroutine that can hide the change behind a fading plane. Initialize has to run first, since it
 * supplies the parent for new screens and turns input on. Open and Co_Open fetch the screen, push
 * it on the stack and run Co_Loading, which puts it on the open list, loads it, shows it and calls
 * back. Being on the open list is also how that coroutine learns that its screen was closed
 * meanwhile. The last methods convert points and sizes between cameras and the canvas plane.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What the canvas screens stand on: a plane at a fixed distance before their camera.</summary>
public sealed class ScreenCanvas : Behaviour
{
    public float PlaneDistance { get; set; } = 100;
}

/// <summary>A second, smaller stack for screens on a canvas that a camera sees in perspective.</summary>
public sealed class CanvasUIManager : MonoSingleton<CanvasUIManager>
{
    public enum UISiblingPriority
    {
        VeryLow,
        Low,
        Normal,
        High,
        VeryHigh,
    }

    private const string Address = "UI/", EffectPrefix = "Effect/UI/";

    /// <summary>
    /// Keyed by the bare type name, which is also the template's name. Closed screens stay here for
    /// the next opening.
    /// </summary>
    private readonly Dictionary<string, UIBase> uiDic = [];
    private readonly List<UIBase> openUIList = [];
    /// <summary>
    /// The two fade flags are shared by the loading coroutines and are never both true.
    /// CoFadeInOrOut alone sets them.
    /// </summary>
    private bool canBack, isFadeInNow, isFadeOutNow;
    /// <summary>
    /// Measured once in Initialize, as the height that later fields of view are compared with.
    /// </summary>
    private float defaultFrustumHeight;

    public Behaviour? inputDispatcher;
    public ScreenCanvas? screenCanvas;
    public Camera? uiViewCamera, UI3DCamera;
    public TweenAlpha FadeInOutPlane = null!;
    public UIBase FadeInOutUI = null!;

    public Transform? screenCanvasRect { get; private set; }

    /// <summary>In the order of their opening.</summary>
    public IReadOnlyList<UIBase> OpenUIList => openUIList;

    /// <summary>The top is last. Closing a screen leaves it here.</summary>
    public List<UIBase> UIStack { get; } = [];

    /// <summary>
    /// Besides switching the dispatcher, it gates OnBack, so the back button is dead while input is
    /// off, even without a dispatcher.
    /// </summary>
    public bool CanInput
    {
        get => canBack;
        set
        {
            canBack = value;
            if (inputDispatcher != null)
                inputDispatcher.Enabled = value;
        }
    }

    /// <summary>
    /// Needs screenCanvas and uiViewCamera to be assigned, and throws otherwise.
    /// </summary>
    public void Initialize()
    {
        screenCanvasRect = screenCanvas!.Transform;
        CanInput = true;
        defaultFrustumHeight = FrustumHeight(uiViewCamera!.FieldOfView, screenCanvas.PlaneDistance);
    }

    // Screens.

    public void Load<T>() where T : UIBase
    {
        var name = typeof(T).Name;
        var template = ResourceService.Load<Template>(Address + name) ?? throw new FileNotFoundException($"There is no screen '{name}'.");
        // Only a template with a UIBase on its root is created and registered.
        if (template.Root.GetComponent<UIBase>() == null)
            return;
        var screen = template.Create(screenCanvasRect).GetComponent<UIBase>()!;
        if (screen.GetComponent<LayoutRect>() is LayoutRect rect)
            rect.Edges = Edges.Fill;
        screen.Name = name;
        // It stays hidden until Co_Loading has finished its loading routine.
        Utility.SetActive(screen, false);
        uiDic[name] = screen;
    }

    public T? Get<T>() where T : UIBase
    {
        if (!IsLoaded<T>())
            Load<T>();
        return uiDic[typeof(T).Name] as T;
    }

    public bool IsLoaded(string uiName) => uiDic.TryGetValue(uiName, out var screen) && screen != null;

    public bool IsLoaded<T>() where T : UIBase => IsLoaded(typeof(T).Name);

    /// <summary>
    /// Already true while the screen is still loading, because it joins the open list before that.
    /// </summary>
    public bool IsOpened(string uiName) => IsLoaded(uiName) && openUIList.Contains(uiDic[uiName]);

    public bool IsOpened<T>() where T : UIBase => IsOpened(typeof(T).Name);

    public void Open<T>(Action<T>? openCallback = null, bool stack = true, bool ignoreFadeInOut = false) where T : UIBase
    {
        var screen = Get<T>()!;
        MessagingSystem.Instance.TriggerMessage(new UIOpenStartMessege(screen));
        Push(screen, stack);
        StartRoutine(Co_Loading(screen, openCallback, ignoreFadeInOut));
    }

    /// <summary>Input waits until it is open.</summary>
    public IEnumerator Co_Open<T>(Action<T>? openCallback = null, bool stack = true, bool ignoreFadeInOut = false) where T : UIBase
    {
        CanInput = false;
        try
        {
            var screen = Get<T>()!;
            Push(screen, stack);
            yield return StartRoutine(Co_Loading(screen, openCallback, ignoreFadeInOut));
        }
        finally
        {
            // In a finally block, so an exception while opening can't leave the player without
            // input.
            CanInput = true;
        }
    }

    private void Push(UIBase screen, bool stack)
    {
        // The caller and the screen must both agree; either can keep it out of the history.
        if (stack && screen.IsAddStack)
            UIStack.Add(screen);
    }

    /// <summary>
    /// Pushes nothing, as closing had left the screen on the stack. OnOpened learns through isBack
    /// that this is a return.
    /// </summary>
    public void ReOpenOnBack<T>(T uiBase, bool ignoreFadeInOut = false, Action<T>? openCallback = null) where T : UIBase =>
        StartRoutine(Co_Loading(uiBase, openCallback, ignoreFadeInOut, true));

    private IEnumerator Co_Loading<T>(T uiBase, Action<T>? openCallback, bool ignoreFadeInOut = false, bool isBack = false) where T : UIBase
    {
        AddOpenedList(uiBase);
        var isFading = uiBase.IsFadeOutIn && !ignoreFadeInOut;
        if (isFading)
        {
            // A fade in that is under way has to end first. If a fade out already runs, this
            // screen shares it instead of starting another.
            while (isFadeInNow)
                yield return WaitEndOfFrame.Instance;
            FadeOrSort(isFadeOutNow, false);
        }
        yield return uiBase.StartLoadingRoutine();
        // Loading runs alongside the fade out, so whatever is left of the fade is waited for here.
        // Showing the screen sooner would let the change be seen.
        while (isFading && isFadeOutNow)
            yield return WaitEndOfFrame.Instance;

        // The screen was closed while it loaded.
        if (!openUIList.Contains(uiBase))
        {
            // The plane may still cover everything and has to be lifted although this screen won't
            // appear. With a fade out running or fades ignored, only the plane's place among the
            // screens is renewed.
            if (uiBase.IsFadeOutIn)
                FadeOrSort(isFadeOutNow || ignoreFadeInOut, true);
            yield break;
        }
        Utility.SetActive(uiBase, true);
        SetSiblingIndexPriority(uiBase);
        uiBase.OnOpened(isBack);
        if (isFading)
        {
            FadeOrSort(isFadeInNow, true);
            while (isFadeInNow)
                yield return WaitEndOfFrame.Instance;
        }
        // Closing the screen ends this wait too, as its animation might never finish. The callback
        // still runs then, provided the screen isn't null.
        while (uiBase != null && openUIList.Contains(uiBase) && !uiBase.IsAnimationEnd)
            yield return WaitEndOfFrame.Instance;
        if (uiBase != null)
            openCallback?.Invoke(uiBase);
    }

    private void FadeOrSort(bool isUnderWay, bool isFadeIn)
    {
        if (isUnderWay)
            SetSiblingIndexPriority(FadeInOutUI);
        else
            StartRoutine(CoFadeInOrOut(isFadeIn));
    }

    /// <summary>
    /// Leaving the open list makes a Co_Loading under way stop before it shows the screen. The
    /// instance and its place on the stack remain.
    /// </summary>
    public void Close(UIBase uiBase)
    {
        Utility.SetActive(uiBase, false);
        openUIList.Remove(uiBase);
        uiBase.OnClosed();
    }

    public void Close<T>() where T : UIBase
    {
        if (IsOpened<T>())
            Close(uiDic[typeof(T).Name]);
    }

    public void CloseAll()
    {
        // Iterates over a copy, since Close removes from the list itself.
        foreach (var screen in openUIList.ToArray())
            Close(screen);
        ClearHistory();
    }

    public void ClearHistory() => UIStack.Clear();

    public void Refresh<T>() where T : UIBase
    {
        if (IsOpened<T>())
            uiDic[typeof(T).Name].Refresh();
    }

    public void RefreshAll()
    {
        // A copy again, so a Refresh that opens or closes a screen doesn't break the loop.
        foreach (var screen in openUIList.ToArray())
            screen.Refresh();
    }

    public void AddOpenedList(UIBase uiBase)
    {
        if (!openUIList.Contains(uiBase))
            openUIList.Add(uiBase);
    }

    public void RemoveOpenedList(UIBase uiBase) => openUIList.Remove(uiBase);

    /// <summary>
    /// Forgets the instance, so the next Get loads a new one. OnClosed isn't called on this way.
    /// </summary>
    public void RemoveUI<T>() where T : UIBase
    {
        if (!uiDic.Remove(typeof(T).Name, out var screen))
            return;
        openUIList.Remove(screen);
        if (screen != null)
            Destroy(screen.SceneObject);
    }

    public void ClearUI()
    {
        openUIList.Clear();
        foreach (var screen in uiDic.Values)
            if (screen != null)
                Destroy(screen.SceneObject);
        uiDic.Clear();
    }

    public void OnBack()
    {
        // Nothing happens on an empty stack. The stack isn't popped here; the top screen decides
        // what going back means.
        if (!canBack || UIStack is not [.., var top])
            return;
        SoundManager.Instance.PlayUISound("BACK_BUTTON_CLICK");
        top.OnBack();
    }

    public bool IsTop(UIBase ui) => UIStack is [.., var top] && top == ui;

    /// <summary>Under the first screen of a higher priority.</summary>
    public void SetSiblingIndexPriority(UIBase uiBase)
    {
        var screens = GetComponentsInChildren<UIBase>(includeInactive: true);
        // The comparison is strict, so screens of equal priority don't count as above. Inactive
        // ones are searched too, because they hold sibling places as well.
        var above = screens.Find(screen => screen.UIPriority > uiBase.UIPriority);
        uiBase.Transform.SiblingIndex = above != null ? above.Transform.SiblingIndex : screens.Count - 1;
    }

    /// <summary>After a fade out the plane stays before the screen.</summary>
    public IEnumerator CoFadeInOrOut(bool isFadeIn, Action? inEnd = null)
    {
        SetSiblingIndexPriority(FadeInOutUI);
        // Fades take turns: a second one waits here, or the two would overwrite each other's
        // flags.
        while (isFadeInNow || isFadeOutNow)
            yield return WaitEndOfFrame.Instance;
        isFadeInNow = isFadeIn;
        isFadeOutNow = !isFadeIn;
        FadeInOutPlane.SceneObject.SetActive(true);
        yield return new WaitSeconds(FadeInOutPlane.Duration);
        if (isFadeIn)
            FadeInOutPlane.SceneObject.SetActive(false);
        // Cleared before the callback, so a fade started from there needn't wait for this one.
        isFadeInNow = isFadeOutNow = false;
        inEnd?.Invoke();
    }

    public IEnumerator CoRestoreClickEffect(ParticleEffect? effect)
    {
        yield return new WaitSeconds(1);
        ParticleManager.Instance.Restore(effect, EffectPrefix);
    }

    // Places and sizes. Angles are in degrees.

    public static float FrustumHeight(float fov, float distance) => 2 * distance * MathF.Tan(fov * 0.008726646f);

    public Vector3 WorldToCanvasPosition(Vector3 worldPosition) => ToCanvas(worldPosition, Camera.Main);

    public Vector3 UI3DCameraToCanvasPosition(Vector3 worldPosition) => ToCanvas(worldPosition, UI3DCamera);

    /// <summary>
    /// Goes through viewport coordinates: where the point appears to the first camera is where the
    /// UI camera puts it on the canvas plane. If a camera or the canvas is missing, the result is
    /// the zero vector.
    /// </summary>
    private Vector3 ToCanvas(Vector3 worldPosition, Camera? from) =>
        from == null || uiViewCamera == null || screenCanvas == null ? default
        : uiViewCamera.ViewportToWorld(from.WorldToViewport(worldPosition) with { Z = screenCanvas.PlaneDistance });

    /// <summary>
    /// A positive zOffset gives a point behind the plane, farther from the camera.
    /// </summary>
    public Vector3 ScreenToWorldPoint(Vector3 screenPos, float zOffset = 0) =>
        uiViewCamera == null || screenCanvas == null ? default
        : uiViewCamera.ScreenToWorld(screenPos with { Z = screenCanvas.PlaneDistance + zOffset });

    public float UIPerspectiveScaleFromZOffset(float zOffset) =>
        uiViewCamera == null || screenCanvas == null ? 0
        : ScaleRelativeToOriginFrustum(uiViewCamera.FieldOfView, screenCanvas.PlaneDistance + zOffset, screenCanvas.PlaneDistance);

    /// <summary>
    /// The angle cancels out, leaving the ratio of the distances: 150 against an origin of 100
    /// gives 1.5. An origin height that isn't positive gives 0 instead of a division by it.
    /// </summary>
    public static float ScaleRelativeToOriginFrustum(float fieldOfView, float distanceFromCamera, float originDistance) =>
        FrustumHeight(fieldOfView, originDistance) is > 0 and var origin ? FrustumHeight(fieldOfView, distanceFromCamera) / origin : 0;

    /// <summary>
    /// Here the distance cancels out instead: with a default of 60 degrees, 90 gives about 1.73.
    /// Before Initialize the result is 0.
    /// </summary>
    public float UIPerspectiveScaleRelativeToDefaultFov(float fieldOfView) =>
        screenCanvas != null && defaultFrustumHeight > 0 && FrustumHeight(fieldOfView, screenCanvas.PlaneDistance) is > 0 and var height
        ? height / defaultFrustumHeight : 0;
}
