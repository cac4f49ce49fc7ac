using System.Numerics;

namespace Zorv.Engine;

/// <summary>What the components of a touched object hear. A drag is told about the object that was pressed.</summary>
public interface ITouchHandler
{
    public void OnPress(bool isDown)
    {
    }

    public void OnClick()
    {
    }

    public void OnDoubleClick()
    {
    }

    public void OnDragStart()
    {
    }

    /// <summary>Interface units since the last call.</summary>
    public void OnDrag(Vector2 way)
    {
    }

    /// <summary>The finger drags `dragged` over this object. A starting drag first comes over the pressed object itself.</summary>
    public void OnDragOver(SceneObject dragged)
    {
    }

    public void OnDragOut(SceneObject dragged)
    {
    }

    public void OnDragEnd()
    {
    }

    /// <summary>Turns of the wheel, upwards positive. True when they were used.</summary>
    public bool OnScroll(float turns) => false;

    public void OnFocus(bool isFocused)
    {
    }
}

/// <summary>Where an object can be touched: a box, or one whose sides lean.</summary>
public sealed class TouchArea : Behaviour
{
    internal static readonly List<TouchArea> Active = [];

    /// <summary>The box of the widget beside it, instead of its own.</summary>
    public bool FitsWidget { get; set; } = true;

    public Vector2 Center { get; set; }

    public Vector2 Size { get; set; } = new(110);

    /// <summary>A small widget is easier to touch than to see.</summary>
    public Vector2 LeastSize { get; set; }

    /// <summary>It stands over something of a scene, also at the window's edge.</summary>
    public bool FollowsScene { get; set; }

    /// <summary>Degrees by which the upright edges lean to the right.</summary>
    public float Incline { get; set; }

    /// <summary>Belongs to a picture, not to a control: buttons may cover it and the window may cut it off.</summary>
    public bool IsScenery { get; set; }

    private Widget? widget;
    private Panel? panel;
    private bool isFound;

    public Box2 LocalBox
    {
        get
        {
            Find();
            if (!FitsWidget || widget == null && panel == null)
                return Box2.Around(Center, Size);
            var box = widget == null ? panel!.FinalRegion : widget.LocalBox;
            return Box2.Around(box.Center, Vector2.Max(new Vector2(box.Width, box.Height), LeastSize));
        }
    }

    /// <summary>What draws the object: the widget beside the area, else the panel beside it, else the first widget below.</summary>
    internal Panel? DrawnBy
    {
        get
        {
            Find();
            return widget == null ? panel : widget.Panel;
        }
    }

    /// <summary>A panel's own area lies below its widgets.</summary>
    internal int Order => widget == null ? -1 : widget.Order;

    private void Find()
    {
        if (isFound && (widget is null || widget != null))
            return;
        isFound = true;
        widget = GetComponent<Widget>();
        panel = GetComponent<Panel>();
        if (widget == null && panel == null)
            widget = GetComponentInChildren<Widget>();
    }

    public bool Contains(Vector3 point)
    {
        var (at, box) = (Transform.ToLocal(point), LocalBox);
        return box.Contains(new Vector2(at.X - MathF.Tan(Incline * MathF.PI / 180) * (at.Y - box.Center.Y), at.Y));
    }

    protected internal override void OnEnable() => Active.Add(this);

    protected internal override void OnDisable() => Active.Remove(this);
}

/// <summary>Hands the touches of its object on to its listeners.</summary>
public sealed class TouchListener : Behaviour, ITouchHandler
{
    public event Action<bool>? Pressed;
    public event Action? Clicked;
    public event Action? DoubleClicked;
    public event Action? DragStarted;
    public event Action<Vector2>? Dragged;
    public event Action<SceneObject>? DraggedOver;
    public event Action<SceneObject>? DraggedOut;
    public event Action? DragEnded;

    void ITouchHandler.OnPress(bool isDown) => Pressed?.Invoke(isDown);

    void ITouchHandler.OnClick() => Clicked?.Invoke();

    void ITouchHandler.OnDoubleClick() => DoubleClicked?.Invoke();

    void ITouchHandler.OnDragStart() => DragStarted?.Invoke();

    void ITouchHandler.OnDrag(Vector2 way) => Dragged?.Invoke(way);

    void ITouchHandler.OnDragOver(SceneObject dragged) => DraggedOver?.Invoke(dragged);

    void ITouchHandler.OnDragOut(SceneObject dragged) => DraggedOut?.Invoke(dragged);

    void ITouchHandler.OnDragEnd() => DragEnded?.Invoke();
}
