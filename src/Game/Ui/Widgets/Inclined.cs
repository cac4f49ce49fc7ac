using System.Numerics;

namespace Zorv.Ui;

/// <summary>An element of a slanted list: moves aside by its height in the window.</summary>
public sealed class InclinedScrollViewElement : Behaviour
{
    public Widget? outline;

    private InclinedWrapContent? list;

    protected override void OnStart()
    {
        list = GetComponentInParent<InclinedWrapContent>();
        list?.Add(this);
        if (GetComponentInParent<ScrollView>() is ScrollView view)
            AdjustPosition(view.Panel);
    }

    protected override void OnDestroy() => list?.Remove(this);

    public void AdjustPosition(Panel? panel)
    {
        var shape = outline != null ? outline : outline = GetComponent<Widget>();
        if (panel == null || shape == null || panel.Incline == 0)
            return;
        var (corners, region) = (shape.WorldCorners, panel.FinalRegion);
        var middle = panel.Transform.ToWorld(new Vector3(region.Center, 0));
        Transform.Position = Transform.Position with
        {
            X = middle.X
            + ((corners[0] + corners[2]) / 2 - middle).Y * MathF.Tan(panel.Incline * MathF.PI / 180)
        };
    }
}

/// <summary>The layout of a slanted list.</summary>
public sealed class InclinedWrapContent : WrapGrid
{
    private readonly List<InclinedScrollViewElement> elements = [];

    public void Add(InclinedScrollViewElement element)
    {
        if (!elements.Contains(element))
            elements.Add(element);
    }

    public void Remove(InclinedScrollViewElement element) => elements.Remove(element);

    public void Refresh()
    {
        if (!CacheScrollView())
            return;
        foreach (var element in elements)
            element.AdjustPosition(ScrollView!.Panel);
    }

    protected override void ResetChildPositions()
    {
        base.ResetChildPositions();
        Refresh();
    }

    public override void WrapContent()
    {
        base.WrapContent();
        Refresh();
    }
}

/// <summary>Can be touched where a widget, or a box of its own, leans to the side.</summary>
public sealed class InclinedBoxCollider : Behaviour
{
    public Widget? target;
    public Vector3 center;
    public Vector2 size;

    /// <summary>Degrees; the upper edge moves to the right.</summary>
    public float inclineAngle;

    protected override void OnEnable() => SetMesh();

    /// <summary>To be called when the target has moved or grown. Nothing without a size changes the shape.</summary>
    public void SetMesh()
    {
        if (target != null)
        {
            center = Transform.ToLocal(target.Transform.Position);
            size = new Vector2(target.Width, target.Height);
        }
        if (size.X * size.Y <= 0)
            return;
        var area = GetOrAddComponent<TouchArea>();
        area.FitsWidget = false;
        area.Center = new Vector2(center.X, center.Y);
        area.Size = size;
        area.Incline = inclineAngle;
    }
}

/// <summary>Moves a layer by a share of how far a list is scrolled, as if it lay deeper.</summary>
public sealed class UIParallaxScrolling : Behaviour
{
    public float ParallaxRate;
    public bool ParallaxOn = true, FixXAxis, FixYAxis;
    public ScrollView? scrollView;

    private Vector2 originalLocalPos;

    protected override void OnCreate() => originalLocalPos = new Vector2(Transform.LocalPosition.X, Transform.LocalPosition.Y);

    protected override void OnDisable() => Transform.LocalPosition = new Vector3(originalLocalPos, 0);

    protected override void LateUpdate()
    {
        scrollView = scrollView != null ? scrollView : GetComponentInParent<ScrollView>();
        var way = ParallaxOn && scrollView != null ? scrollView.Panel.ClipOffset * ParallaxRate : default;
        Transform.LocalPosition = new Vector3(originalLocalPos.X + (FixXAxis ? 0 : way.X), originalLocalPos.Y + (FixYAxis ? 0 : way.Y), 0);
    }
}
