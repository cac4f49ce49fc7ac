using System.Numerics;

namespace Zorv.Engine;

/// <summary>Scales everything below it so that a layout of the reference size fits the window's width and height.</summary>
public sealed class InterfaceRoot : LayoutRect
{
    public static Vector2 StandardSize => new(2960, 1440);

    public static InterfaceRoot? Current { get; private set; }

    /// <summary>Changed for layouts that stand upright.</summary>
    public Vector2 Reference
    {
        get => reference;
        set
        {
            reference = value;
            Refresh();
        }
    }

    [Authored] private Vector2 reference = StandardSize;

    /// <summary>Beyond these shapes the layout ends and bars begin; 0 for no limit.</summary>
    public float Widest { get; set; } = 13 / 6f;
    public float Narrowest { get; set; } = 4 / 3f;

    public float VisibleHeight => Math.Max(reference.Y, reference.X / Screen.Aspect);

    public float VisibleWidth => VisibleHeight * Screen.Aspect;

    /// <summary>Interface units for one pixel of the window.</summary>
    public static float UnitsPerPixel => (Current == null ? StandardSize.Y : Current.VisibleHeight) / Screen.Height;

    /// <summary>Half the height that the interface's picture shows, in its own frame.</summary>
    private static float Top
    {
        get
        {
            RenderPipeline.InterfacePass.GetProjectionMatrixByAspect(Screen.Aspect, out var top);
            return top;
        }
    }

    public override Box2 LocalBox => Box2.Around(default, new(
        Widest > 0 ? Math.Min(VisibleWidth, VisibleHeight * Widest) : VisibleWidth,
        Narrowest > 0 ? Math.Min(VisibleHeight, VisibleWidth / Narrowest) : VisibleHeight));

    private protected override Vector2 Size => new(VisibleWidth, VisibleHeight);

    private protected override void Place(Box2 box)
    {
    }

    /// <summary>To be called when something other than the window changes what the interface's picture shows.</summary>
    public void Refresh()
    {
        if (SceneObject is null)
            return;
        Transform.LocalScale = new Vector3(2 * Top / VisibleHeight);
        Resized();
        Interface.RefillTexts();
    }

    /// <summary>From pixels, counted from the window's lower left corner, to the interface's frame.</summary>
    public static Vector3 ScreenToWorld(Vector2 pixel) =>
        new((pixel.X / Screen.Width * 2 - 1) * Screen.Aspect * Top, (pixel.Y / Screen.Height * 2 - 1) * Top, 0);

    public static Vector2 WorldToScreen(Vector3 point) =>
        new((point.X / (Screen.Aspect * Top) + 1) / 2 * Screen.Width, (point.Y / Top + 1) / 2 * Screen.Height);

    protected internal override void OnEnable()
    {
        Current = this;
        Screen.Changed += Refresh;
        Refresh();
    }

    protected internal override void OnDisable()
    {
        Screen.Changed -= Refresh;
        if (ReferenceEquals(Current, this))
            Current = null;
    }
}
