/*
 * Shows, sizes and places bars at the sides when the screen is wider than the widest layout, and
 * at top and bottom when it is narrower than the narrowest. Refresh does this for the current
 * aspect ratio and remembers it, and NeedRefresh compares against what was remembered.
 * OnOffLetterBox switches the whole object, and its flag keeps Refresh from switching it on again.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Bars over what lies beyond the widest and the narrowest layout.</summary>
public sealed class UILetterBox : Behaviour
{
    public Widget leftBox = null!, rightBox = null!, topBox = null!, bottomBox = null!;
    public Panel? syncPanel;
    public SceneObject? leftSyncObject, rightSyncObject, topSyncObject, bottomSyncObject;

    private bool ignoreLetterBox;
    private float cachedAspectRatio = ScreenService.StandardAspectRatio;

    protected override void OnStart() => GetOrAddComponent<SafeAreaScaler>();

    /// <summary>
    /// The &amp;&amp; binds first: ignoreLetterBox silences the wish to show the bars, but a
    /// changed aspect ratio still asks for a refresh.
    /// </summary>
    public bool NeedRefresh =>
        ScreenService.ScreenAspectRatio > ScreenService.MostWideAspectRatio && !SceneObject.ActiveSelf && !ignoreLetterBox
        || MathF.Abs(ScreenService.ScreenAspectRatio - cachedAspectRatio) > 1e-5f;

    public void Refresh()
    {
        if (!ignoreLetterBox && !SceneObject.ActiveSelf)
            SceneObject.SetActive(true);
        cachedAspectRatio = ScreenService.ScreenAspectRatio;
        // Half the height of the standard layout; multiplied by an aspect ratio it gives half the
        // width at that ratio.
        const float half = ScreenService.StandardWidth * 0.5f / ScreenService.StandardAspectRatio;
        var isWide = cachedAspectRatio > ScreenService.MostWideAspectRatio + float.Epsilon;
        Show(leftBox, leftSyncObject, isWide);
        Show(rightBox, rightSyncObject, isWide);
        if (isWide)
        {
            const float x = ScreenService.MostWideAspectRatio * half;
            // From the edge of the widest layout to the edge of the screen, rounded up so that no
            // gap stays. If half were 500 and the widest ratio 2, a screen of 2.25 would get bars
            // of 1125 - 1000 = 125.
            var width = MathF.Ceiling(cachedAspectRatio * half - x);
            leftBox.Transform.LocalPosition = new Vector3(-x, 0, 0);
            leftBox.Width = width;
            rightBox.Transform.LocalPosition = new Vector3(x, 0, 0);
            rightBox.Width = width;
        }

        var narrowest = ScreenService.MostNarrowAspectRatio;
        // UIManager.IsPortrait can set the narrowest ratio to 0. No ratio lies below that, so
        // these bars then stay away.
        var isHigh = cachedAspectRatio + float.Epsilon < narrowest;
        GraphicsManager.Instance.NeedsTopBottomLetterBox = isHigh && !ignoreLetterBox;
        Show(topBox, topSyncObject, isHigh);
        Show(bottomBox, bottomSyncObject, isHigh);
        if (isHigh)
        {
            const float width = ScreenService.StandardAspectRatio * ScreenService.StandardHeight;
            // The surplus height is split between two bars. For a width of 1800, a narrowest ratio
            // of 1.5 and a screen of 1.25 it is (1440 - 1200) / 2 = 120.
            var height = MathF.Ceiling((width / cachedAspectRatio - width / narrowest) * 0.5f);
            Place(topBox, width / narrowest * 0.5f, height);
            Place(bottomBox, -width / narrowest * 0.5f, height);
        }
        GetComponent<Panel>()?.Refresh();
        if (syncPanel != null)
            syncPanel.Refresh();
    }

    private static void Place(Widget bar, float y, float height)
    {
        bar.Transform.LocalPosition = bar.Transform.LocalPosition with { Y = y };
        bar.Height = height;
    }

    private static void Show(Widget bar, SceneObject? other, bool isShown)
    {
        bar.SceneObject.SetActive(isShown);
        if (other != null)
            other.SetActive(isShown);
    }

    /// <summary>
    /// Switching on shows the object but measures nothing; sizes and NeedsTopBottomLetterBox come
    /// from the next Refresh.
    /// </summary>
    public void OnOffLetterBox(bool on)
    {
        ignoreLetterBox = !on;
        SceneObject.SetActive(on);
        if (!on)
            GraphicsManager.Instance.NeedsTopBottomLetterBox = false;
    }

    public void ChangeLayer(int layer) => SceneObject.SetLayerOfTree(layer);
}
