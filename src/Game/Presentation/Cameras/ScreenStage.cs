using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// A place in the world behind a screen, for maps, boards and rooms; a screen adds it to itself in its `OnCreate`. It stands outside the
/// interface, whose scale would make everything tiny. Its camera draws while the screen is shown, and what was put on it goes when the
/// screen is closed, also when that happens before the screen has loaded.
/// </summary>
public sealed class ScreenStage : Behaviour
{
    private UIBase screen = null!;
    private SceneObject place = null!;
    private Camera own = null!;
    private Camera? brought;

    /// <summary>
    /// Everything on the stage stands below it. There from the screen's `Co_Loading` until it is closed; the next visit has another, so
    /// that what arrives late can be told by a root that equals null.
    /// </summary>
    public Transform Root { get; private set; } = null!;

    public StageFingers Fingers { get; private set; } = null!;

    /// <summary>The stage has one that stays as long as the screen itself. A room that brings its own sets it for one visit.</summary>
    public Camera Camera
    {
        get => brought != null ? brought : own;
        set
        {
            brought = value;
            screen.Camera3D = value;
            value.Enabled = false;
            if (IsShown)
                Show();
        }
    }

    public Vector2 PixelOf(Vector3 place) => Camera.WorldToScreen(place).AsVector2();

    /// <summary>
    /// While the screen is shown, world and interface keep to an upright column in the middle of the window. Set before it opens.
    /// </summary>
    public bool IsUpright
    {
        get => screen.IsUpright;
        set => screen.IsUpright = value;
    }

    private bool IsShown => ActiveAndEnabled && UIManager.Instance.OpenUIList.Contains(screen);

    protected override void OnCreate()
    {
        screen = GetComponent<UIBase>()!;
        place = new SceneObject(screen.GetType().Name, UIManager.Instance.Transform);
        Fingers = place.AddComponent<StageFingers>();
        own = new SceneObject("Camera", place.Transform).AddComponent<Camera>();
        own.Enabled = false;
        own.Clear = CameraClear.Sky;
        // The interface shows only the layers that the current camera sees.
        own.CullingMask = ~Layers.Mask(Layers.NameOf(Layer.Showcase));
        screen.Camera3D = own;
    }

    /// <summary>Loads a template onto the stage. `placed` gets null when it doesn't come, and is not called after a closing.</summary>
    public IEnumerator Put(string address, Action<SceneObject?>? placed = null)
    {
        var root = Root;
        var loaded = new Answer<Template?>(done => ResourceService.LoadAsync(address, done));
        yield return loaded;
        if (root == null || root != Root)
            yield break;
        var piece = loaded.Value?.Create(root);
        placed?.Invoke(piece);
    }

    /// <summary>The screen manager calls it when the screen begins to load.</summary>
    public void Begin()
    {
        Clear();
        Root = new SceneObject("Root", place.Transform).Transform;
        place.SetActive(true);
        if (IsShown)
            Show();
    }

    /// <summary>The screen manager calls it when the screen was closed, after the screen's own `OnClosed`.</summary>
    public void Clear()
    {
        if (Root != null)
            Destroy(Root.SceneObject);
        Root = null!;
        // A screen that is thrown away is still shown, and its room's camera goes with the room.
        GiveBack();
        brought = null;
        screen.Camera3D = own;
        place.SetActive(false);
    }

    protected override void OnEnable()
    {
        // A new screen is switched on for a moment when it is made, long before it is shown.
        if (IsShown)
            Show();
        Screen.Changed += Fit;
    }

    private void Show()
    {
        place.SetActive(true);
        UIManager.Instance.ChangeCamera(Camera);
        UIManager.Instance.ShapeInterface();
        Fit();
    }

    protected override void OnDisable()
    {
        Screen.Changed -= Fit;
        if (place != null)
            place.SetActive(false);
        if (!UIManager.IsAlive)
            return;
        GiveBack();
        UIManager.Instance.ShapeInterface();
    }

    /// <summary>The world is seen by another stage that is shown, or by the game's own camera.</summary>
    private void GiveBack()
    {
        var manager = UIManager.Instance;
        // Another screen may have brought a camera of its own since.
        if (manager.CurrentCamera != null && manager.CurrentCamera != Camera)
            return;
        var other = manager.OpenUIList.Select(static open => open.GetComponent<ScreenStage>())
            .LastOrDefault(stage => stage is { IsShown: true } && stage != this);
        manager.ChangeCamera(other?.Camera);
    }

    private void Fit()
    {
        if (!IsUpright)
            return;
        var width = Math.Min(1, UIManager.UprightSize.X / UIManager.UprightSize.Y / Screen.Aspect);
        Camera.Viewport = new Vector4((1 - width) / 2, 0, width, 1);
    }

    protected override void OnDestroy()
    {
        if (place != null)
            Destroy(place);
    }
}
