/*
 * Builds the fixed objects under the screen manager and stores them in its fields, so Build has to
 * run before code that reads those fields. It makes the cameras first, then the screen root, then
 * the repeater, covers and bars that hang below that root. Add, AddCover and AddBars do the
 * repeated work of creating an object with its layer and component. Whatever should not be seen at
 * the start is switched off here and waits for others to wake it.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// The objects that the screen manager works with: cameras, the root of all screens, the fade cover, the bars and the blocker.
/// </summary>
internal static class UIScene
{
    private const float FadeSeconds = 0.15f;

    /// <summary>Above any screen's band.</summary>
    private const int BarDepth = 100_000;

    public static void Build(UIManager manager)
    {
        // The pattern accepts an index from 0 up; a negative one, for a layer that is not defined,
        // falls back to the renderer's default layer.
        var layer = Layers.IndexOf("UI") is >= 0 and var found ? found : InterfaceRenderer.DefaultLayer;
        manager.GameCamera = Add<Camera>("GameCamera", manager.Transform, 0);
        manager.GameCamera.FieldOfView = ScreenService.StandardFieldOfView;
        manager.GameCamera.Background = Styles.ParseColor("26304A");
        manager.GameCamera.Clear = CameraClear.Sky;
        // The complement of the mask: this camera draws every layer but "Showcase".
        manager.GameCamera.CullingMask = ~Layers.Mask("Showcase");
        manager.GameCamera.SceneObject.Tag = "MainCamera";
        // The ground's camera wakes with the first battle.
        var ground = manager.GameCamera.AddComponent<GroundCamera>();
        ground.Enabled = false;
        manager.GameCamera.AddComponent<CameraConfigReceiver>();
        // Takes its target from the ground camera, which therefore has to be added first, even
        // though it is still disabled.
        manager.GameCamera.AddComponent<ShadowCoordModifier>().lookTarget = ground.Target;
        manager.DummyCamera = Add<Camera>("DummyCamera", manager.Transform, layer);
        // Disabled, yet still in use: UIService.WorldToUIPoint converts screen points through this
        // camera.
        manager.DummyCamera.Enabled = false;
        manager.AnchorCamera = Add<Camera>("AnchorCamera", manager.Transform, layer);
        manager.AnchorCamera.Enabled = false;

        manager.screenRoot = Add<InterfaceRoot>("UI Root", manager.Transform, layer);
        manager.WorldSpaceUIRoot = Add<WorldSpaceUIRoot>("World UI Root", manager.Transform, layer);
        manager.UIRepeater = Add<UIRepeater>("Repeater", manager.screenRoot.Transform, layer);
        // Activating this object starts the repeater's countdown, and deactivating it resets the
        // wait and hides the sign.
        manager.UIRepeater.SceneObject.SetActive(false);

        var cover = AddCover("Fade", manager.screenRoot.Transform, layer, 90);
        manager.FadeInOutPanel = cover.Panel;
        manager.FadeInOutTween = cover.Panel.AddComponent<TweenAlpha>();
        // Alpha runs from 1 to 0, so playing the tween forward uncovers the screen from black.
        manager.FadeInOutTween.From = 1;
        manager.FadeInOutTween.To = 0;
        manager.FadeInOutTween.Duration = FadeSeconds;
        cover.Panel.SceneObject.SetActive(false);

        var blocker = AddCover("Blocker", manager.screenRoot.Transform, layer, BarDepth);
        // Keeps the widget, not the panel: the panel stays active and the widget inside it is what
        // gets switched.
        manager.screenBlocker = blocker.Widget;
        blocker.Widget.SceneObject.SetActive(false);

        manager.LetterBox = AddBars(manager.screenRoot.Transform, Layers.IndexOf("LetterBox") is >= 0 and var bars ? bars : layer);
        // The colour lookups in UIService read this table through the manager, so they depend on
        // this step.
        manager.Color = UIColor.FromStyles();
        // Touches spark as soon as there is something to spark with.
        if (AssetLoader.Source.Find("ui/fx_touch") != null)
            _ = TouchEffectCreater.Instance;
    }

    private static T Add<T>(string name, Transform parent, int layer) where T : Component, new()
    {
        var node = new SceneObject(name, parent) { Layer = layer };
        return node.AddComponent<T>();
    }

    private static (Panel Panel, Widget Widget) AddCover(string name, Transform parent, int layer, int depth)
    {
        var panel = Add<Panel>(name, parent, layer);
        panel.Depth = depth;
        var cover = Add<Plain>("cover", panel.Transform, layer);
        // Wider than any window, so that nothing shows beside it.
        cover.SetSize(new Vector2(12000));
        cover.Color = Color.Black;
        return (panel, cover);
    }

    private static UILetterBox AddBars(Transform parent, int layer)
    {
        var panel = Add<Panel>("LetterBox", parent, layer);
        // One above the blocker, so the bars lie over it: 100,001 against 100,000.
        panel.Depth = BarDepth + 1;
        var box = panel.AddComponent<UILetterBox>();
        // Each pivot sits on the edge that faces the middle of the screen. For the left bar (1,
        // 0.5) is the middle of its right edge, so its 6000 units reach outward from wherever it
        // is placed.
        box.leftBox = Bar("left", new Vector2(1, 0.5f));
        box.rightBox = Bar("right", new Vector2(0, 0.5f));
        box.topBox = Bar("top", new Vector2(0.5f, 0));
        box.bottomBox = Bar("bottom", new Vector2(0.5f, 1));
        return box;

        Widget Bar(string name, Vector2 pivot)
        {
            var bar = Add<Plain>(name, panel.Transform, layer);
            bar.Pivot = pivot;
            bar.Color = Color.Black;
            bar.SetSize(new Vector2(6000));
            bar.SceneObject.SetActive(false);
            return bar;
        }
    }
}
