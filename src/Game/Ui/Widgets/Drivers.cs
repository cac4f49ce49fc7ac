/*
 * Carries values that change over time to the components that show them. The field drivers copy a
 * plain public field to the component beside them on each update, while AlphaChanger does so for a
 * material and UITextureTweenUV for the visible part of a picture. OnOffTweenSwitch runs or poses
 * one of two opposed sets of tweens, and WidgetsPositionSetter lays widgets out in a centred row.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Clips move fields; this carries them over to the component beside it.</summary>
public abstract class FieldDriver<T> : Behaviour where T : Component
{
    /// <summary>
    /// Looked up once on creation; without such a component Sample does nothing.
    /// </summary>
    private T? target;

    protected override void OnCreate() => target = GetComponent<T>();

    protected override void Update() => Sample();

    /// <summary>
    /// A last copy, so that a value set after the last update still arrives before the driver goes
    /// quiet.
    /// </summary>
    protected override void OnDisable() => Sample();

    public void Sample()
    {
        if (target != null)
            Drive(target);
    }

    protected abstract void Drive(T target);
}

public sealed class WidgetAlpha : FieldDriver<Widget>
{
    public float alpha = 1;

    protected override void Drive(Widget target) => target.Alpha = alpha;
}

public sealed class WidgetSizeModifier : FieldDriver<Widget>
{
    public int width = 100, height = 100;

    protected override void Drive(Widget target) => target.SetSize(new Vector2(width, height));
}

public sealed class SliderModifier : FieldDriver<Slider>
{
    public float value;

    protected override void Drive(Slider target) => target.Value = value;
}

/// <summary>The alpha of a model, whose material it makes its own.</summary>
public sealed class AlphaChanger : Behaviour
{
    public float alpha = 1;

    private Material? mat;

    /// <summary>
    /// The copy is made on the first enabling and used again on later ones. Without it the alpha
    /// would change on whatever else shares the material.
    /// </summary>
    protected override void OnEnable()
    {
        if (GetComponent<MeshRenderer>() is MeshRenderer renderer)
            renderer.Material = mat ??= renderer.CurrentMaterial.Copy();
    }

    /// <summary>
    /// Runs after the updates, so an alpha set there shows in the same frame. The colour's other
    /// channels are kept; white stands in where the material has no such property.
    /// </summary>
    protected override void LateUpdate() => mat?.Set("_Color", (mat.Has("_Color") ? mat.GetColor("_Color") : Color.White).WithAlpha(alpha));
}

/// <summary>Moves the shown part of a picture: left, bottom, width and height as shares.</summary>
public sealed class UITextureTweenUV : Tween
{
    public Vector4 FromRect = new(0, 0, 1, 1), ToRect = new(0, 0, 1, 1);

    /// <summary>Also while it can't be seen.</summary>
    public bool UpdateOffscreen;

    private Picture? uiTexture;

    private Picture? Texture => uiTexture != null ? uiTexture : uiTexture = GetComponent<Picture>();

    public Vector4 value
    {
        get => Texture?.UvRect ?? default;
        set
        {
            if (Texture is Picture texture && texture.UvRect != value)
                texture.UvRect = value;
        }
    }

    protected override void Show(float share)
    {
        // The share is clamped, so a curve that swings over to 1.2 still ends at ToRect. From (0,
        // 0, 1, 1) to (0.5, 0, 1, 1), a share of 0.5 gives (0.25, 0, 1, 1).
        if (UpdateOffscreen || Texture is { IsVisible: true })
            value = Vector4.Lerp(FromRect, ToRect, Math.Clamp(share, 0, 1));
    }
}

/// <summary>Plays one set of tweens for on and another for off.</summary>
public sealed class OnOffTweenSwitch : Behaviour
{
    [Bind(Optional = true)] public List<Tween> onTweens = [], offTweens = [];

    public float OnDuration { get; private set; }
    public float OffDuration { get; private set; }

    protected override void OnCreate() => (OnDuration, OffDuration) = (Longest(onTweens), Longest(offTweens));

    /// <summary>
    /// The tweens of a set run side by side, so the longest decides. Max would throw on an empty
    /// list, hence the 0.
    /// </summary>
    private static float Longest(List<Tween> tweens) => tweens.Count == 0 ? 0 : tweens.Max(static tween => tween.Duration);

    public void TurnOn() => Play(onTweens, offTweens);

    public void TurnOff() => Play(offTweens, onTweens);

    private static void Play(List<Tween> chosen, List<Tween> other)
    {
        // The other set stops first, or both could go on writing to the same objects.
        other.ForEach(static tween => tween.Stop());
        foreach (var tween in chosen)
        {
            tween.Play(true);
            tween.ResetToBeginning();
        }
    }

    /// <summary>Poses the objects without running anything.</summary>
    public void Sample(float factor, bool isTurnOn)
    {
        (isTurnOn ? offTweens : onTweens).ForEach(static tween => tween.Stop());
        // Each tween is stopped before it is posed, so that a running one does not overwrite the
        // pose; Factor is set as well, so its own state agrees with what is shown.
        foreach (var tween in isTurnOn ? onTweens : offTweens)
        {
            tween.Stop();
            tween.Factor = factor;
            tween.Sample(factor);
        }
    }
}

/// <summary>Lines widgets up around its own place.</summary>
public sealed class WidgetsPositionSetter : Behaviour
{
    [Bind(Optional = true)] public Widget[] widgets = [];
    public int lengthBetweenWidgets;

    protected override void OnStart() => SetWidgets(true);

    public void SetWidgets(bool setText)
    {
        if (widgets.Length == 0)
            return;
        var sum = 0f;
        for (var i = 0; i < widgets.Length; i++)
        {
            if (widgets[i] == null)
                continue;
            // With the pivot at the left edge, the position set below is where the widget begins.
            widgets[i].Pivot = new Vector2(0, 0.5f);
            if (widgets[i] is Label label)
            {
                label.Overflow = Overflow.Grow;
                label.Align = TextAlign.Center;
                if (setText)
                    label.RefreshKey();
                _ = label.PrintedSize;
            }
            sum += widgets[i].Width + (i < widgets.Length - 1 ? lengthBetweenWidgets : 0);
        }
        // Half the row lies to the left of the centre. Widths 100 and 60 with a gap of 10 sum to
        // 170, so the widgets begin at -85 and 25 and the row ends at 85.
        var x = -MathF.Floor(sum / 2);
        foreach (var widget in widgets)
        {
            if (widget == null)
                continue;
            widget.Transform.Position = Transform.ToWorld(new Vector3(x, 0, 0));
            x += widget.Width + lengthBetweenWidgets;
        }
    }
}
