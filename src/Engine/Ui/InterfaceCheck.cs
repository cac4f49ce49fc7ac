using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// What is wrong with an open screen, as a player would notice it: buttons that can't be reached, letters that can't be read, pictures and
/// texts that are missing.
/// </summary>
public static class InterfaceCheck
{
    /// <summary>Letters may shrink this far.</summary>
    public const float LeastPrintedScale = 0.6f;

    /// <summary>Below it, letters are guessed rather than read.</summary>
    private const float LeastContrast = 1.4f;

    /// <summary>Windows of 4:3, 16:9 and 13:6, between which every other one lies.</summary>
    public static IReadOnlyList<(int Width, int Height)> Windows { get; } = [(1280, 960), (1280, 720), (1300, 600)];

    public static IEnumerable<string> FaultsOf(SceneObject screen)
    {
        foreach (var component in screen.GetComponentsInChildren<Component>())
        {
            var fault = component switch
            {
                TouchArea { Enabled: true, IsScenery: false } area when IsControl(area) => FaultOf(area),
                Label { Text: not "", IsVisible: true } label when label.PrintedScale < LeastPrintedScale =>
                    $"the text \"{label.Text}\" shrinks to {label.PrintedScale:P0}",
                Label { Text: not "", IsVisible: true, Effect: TextEffect.None } label when LosesItself(label, screen) =>
                    $"the text \"{label.Text}\" has the colour of what lies behind it",
                Label { Key: not "" } label when Label.Localize(label.Key) == label.Key => $"there is no text '{label.Key}'",
                Sprite { SpriteName: not "" } sprite when SpriteAtlas.Default != null && sprite.AtlasSprite == null =>
                    $"there is no sprite '{sprite.SpriteName}'",
                _ => null,
            };
            if (fault != null)
                yield return $"{PathOf(component.Transform, screen.Transform)}: {fault}";
        }
    }

    /// <summary>Areas that only hold touches back are meant to cover things.</summary>
    private static bool IsControl(TouchArea area)
    {
        foreach (var component in area.SceneObject.Components)
            if (component is ITouchHandler and not DragScroll)
                return true;
        return false;
    }

    /// <summary>Why it can't be touched; null when it can.</summary>
    public static string? FaultOf(TouchArea area)
    {
        // What hangs over somebody leaves the picture with her, and goes behind buttons.
        if (area.FollowsScene || area.DrawnBy is not Panel panel)
            return null;
        var middle = area.Transform.ToWorld(new(area.LocalBox.Center, 0));
        // What a list hides can be scrolled to.
        if (!panel.Shows(middle))
            return null;
        var pixel = InterfaceRoot.WorldToScreen(middle);
        if (pixel.X < 0 || pixel.Y < 0 || pixel.X > Screen.Width || pixel.Y > Screen.Height)
            return "it lies outside the window";
        if (panel.GetComponent<ScrollView>() is null && ReachesOut(area))
            return "it reaches out of the window";
        var found = InterfaceInput.Find(pixel);
        return found == null || found.Transform.IsChildOf(area.Transform) ? null : $"'{found.Name}' covers it";
    }

    /// <summary>By what is seen of it; a finger needs no more. Whatever is wider than the window is meant to fill it.</summary>
    private static bool ReachesOut(TouchArea area)
    {
        if (area.GetComponent<Widget>() is not Widget widget)
            return false;
        var corners = widget.WorldCorners;
        var (low, high) = (InterfaceRoot.WorldToScreen(corners[0]), InterfaceRoot.WorldToScreen(corners[2]));
        return IsOut(low.X, high.X, Screen.Width) || IsOut(low.Y, high.Y, Screen.Height);

        static bool IsOut(float from, float to, float size) => to - from < size - 1 && (from < -1 || to > size + 1);
    }

    /// <summary>
    /// Letters on something that is all but as bright as they are. What stands on a scene or a picture is left to the eye.
    /// </summary>
    private static bool LosesItself(Label label, SceneObject screen)
    {
        var middle = label.Transform.ToWorld(new(label.LocalBox.Center, 0));
        Sprite? ground = null;
        foreach (var panel in screen.GetComponentsInChildren<Panel>().OrderBy(static panel => panel.Depth))
            foreach (var widget in panel.Widgets.OrderBy(static widget => widget.Depth))
            {
                if (ReferenceEquals(widget, label))
                    return ground is { AtlasSprite: AtlasSprite sprite }
                        && Contrast(label.Color, sprite.Middle * ground.Color) < LeastContrast;
                var at = widget.Transform.ToLocal(middle);
                if (widget is Label || !widget.IsVisible || widget.SeenAlpha < 0.9f || !widget.LocalBox.Contains(new Vector2(at.X, at.Y)))
                    continue;
                if (widget is not Sprite { AtlasSprite: AtlasSprite drawn } behind)
                    ground = null;
                else if (drawn.Middle.A * behind.Color.A > 0.9f)
                    ground = behind;
            }
        return false;
    }

    /// <summary>As eyes compare them: 1 for equally bright, 21 for black on white.</summary>
    private static float Contrast(Color one, Color other)
    {
        var (low, high) = (MathF.Min(Brightness(one), Brightness(other)), MathF.Max(Brightness(one), Brightness(other)));
        return (high + 0.05f) / (low + 0.05f);

        static float Brightness(Color color) => 0.2126f * Linear(color.R) + 0.7152f * Linear(color.G) + 0.0722f * Linear(color.B);
        static float Linear(float part) => MathF.Pow(part, 2.2f);
    }

    private static string PathOf(Transform node, Transform root)
    {
        var path = node.Name;
        for (var at = node.Parent; at is not null && !ReferenceEquals(node, root); at = at.Parent)
        {
            path = $"{at.Name}/{path}";
            if (ReferenceEquals(at, root))
                break;
        }
        return path;
    }
}
