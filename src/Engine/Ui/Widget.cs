using System.Numerics;

namespace Zorv.Engine;

/// <summary>What the interface is made of. This one draws nothing and holds others; the rest fill in their quads.</summary>
public class Widget : LayoutRect
{
    [Authored] private Vector2 size = new(100);
    [Authored] private Vector2 pivot = new(0.5f);
    [Authored] private Color color = Color.White;
    [Authored] private float alpha = 1;
    [Authored] private int depth;
    [Authored] private Material? material;

    private readonly WidgetGeometry geometry = new();
    private bool isStale = true;
    private int textVersion;

    internal readonly List<(QuadBatch Batch, int First)> Places = [];
    internal readonly List<int> PlacedQuads = [];
    internal Matrix4x4 ToPanel;
    internal int SeenPlace = -1;

    /// <summary>Within it, a move changes no draw call.</summary>
    internal Box2 PlacedBox;
    internal bool IsAlphaStale = true;
    internal float SeenAlpha = 1;

    /// <summary>Looks only at those of its widgets that told it of a change.</summary>
    internal Panel? Drawer;

    /// <summary>Another one on the same object.</summary>
    private Widget? beside;
    private bool hearsMoves;

    public float Width
    {
        get => size.X;
        set => SetSize(new Vector2(value, size.Y));
    }

    public float Height
    {
        get => size.Y;
        set => SetSize(new Vector2(size.X, value));
    }

    /// <summary>0,0 is the lower left corner; the object stands there.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (pivot == value)
                return;
            pivot = value;
            MarkChanged();
            Resized();
        }
    }

    /// <summary>Of this widget alone.</summary>
    public Color Color
    {
        get => color;
        set
        {
            if (color == value)
                return;
            color = value;
            MarkChanged();
        }
    }

    /// <summary>Also fades everything below.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value)
                return;
            alpha = value;
            Interface.MarkAlpha(Transform);
        }
    }

    /// <summary>Higher ones cover lower ones of the same panel; equal ones lie in tree order.</summary>
    public int Depth
    {
        get => depth;
        set
        {
            if (depth == value)
                return;
            depth = value;
            Regroup();
        }
    }

    /// <summary>Null takes the shared one.</summary>
    public Material? Material
    {
        get => material;
        set
        {
            if (ReferenceEquals(material, value))
                return;
            material = value;
            Regroup();
        }
    }

    /// <summary>Gets a draw call of its own, even without quads: things of other kinds can then be sorted by its queue.</summary>
    public bool HasOwnDrawCall { get; set; }

    /// <summary>Its picture is cut out by a mask.</summary>
    public bool IsMasked { get; set; }

    /// <summary>The panel that draws it; null while it is inactive.</summary>
    public Panel? Panel { get; private set; }

    /// <summary>Place in the panel's drawing order.</summary>
    internal int Order;

    /// <summary>
    /// What it is drawn with now; null while it isn't drawn. For effects that are drawn between it and its neighbours.
    /// </summary>
    public QuadBatch? DrawCall
    {
        get
        {
            isFollowed = true;
            if (Panel is not null)
                Panel.KeepOrder();
            return Places.Count > 0 ? Places[0].Batch : null;
        }
    }

    private bool isFollowed;

    /// <summary>Called in each frame that draws the widget, with the material.</summary>
    public Action<Material>? Drawing
    {
        get;
        set
        {
            field = value;
            if (Panel is not null)
                Panel.IsHeard = true;
        }
    }

    /// <summary>May change the quads that the widget has just filled in.</summary>
    public Action<Widget, WidgetGeometry>? AfterFill { get; set; }

    public WidgetGeometry Geometry => geometry;

    public virtual Texture? MainTexture
    {
        get => null;
        set
        {
        }
    }

    protected virtual Material UsualMaterial => Material.Sprite;

    internal Material CurrentMaterial => material ?? UsualMaterial;

    public override Box2 LocalBox => new(-pivot.X * size.X, -pivot.Y * size.Y, (1 - pivot.X) * size.X, (1 - pivot.Y) * size.Y);

    private protected override Vector2 Size => size;

    /// <summary>Lower left, upper left, upper right and lower right in the interface's frame.</summary>
    public Vector3[] WorldCorners
    {
        get
        {
            var box = LocalBox;
            return [Transform.ToWorld(new(box.Left, box.Bottom, 0)), Transform.ToWorld(new(box.Left, box.Top, 0)),
                Transform.ToWorld(new(box.Right, box.Top, 0)), Transform.ToWorld(new(box.Right, box.Bottom, 0))];
        }
    }

    public bool IsVisible => Panel != null && SeenAlpha > 0.001f && Panel.IsVisible(this);

    public void SetSize(Vector2 value)
    {
        if (size == value)
            return;
        size = value;
        MarkChanged();
        Resized();
    }

    private protected override void Place(Box2 box)
    {
        Transform.LocalPosition = new Vector3(box.Left + box.Width * pivot.X, box.Bottom + box.Height * pivot.Y, Transform.LocalPosition.Z);
        SetSize(new Vector2(box.Width, box.Height));
    }

    /// <summary>The quads are filled in anew before the next picture.</summary>
    public void MarkChanged()
    {
        isStale = true;
        Stir();
    }

    internal void MarkAlpha()
    {
        IsAlphaStale = true;
        Stir();
    }

    internal void Moved()
    {
        Stir();
        beside?.Moved();
    }

    private void Stir() => Drawer?.Stir(Order);

    protected virtual void OnFill(WidgetGeometry into)
    {
    }

    /// <summary>Depends on how large a unit is in pixels.</summary>
    private protected virtual bool IsText => false;

    /// <summary>Where nothing is drawn, nothing moves.</summary>
    internal bool IsQuiet => !isStale && !IsAlphaStale && textVersion == Interface.TextVersion
        && (Transform.Version == SeenPlace || geometry.QuadCount == 0 && !HasOwnDrawCall);

    /// <summary>True when the quads are new.</summary>
    internal bool Refill()
    {
        if (!isStale && (textVersion == Interface.TextVersion || !IsText))
        {
            textVersion = Interface.TextVersion;
            return false;
        }
        isStale = false;
        textVersion = Interface.TextVersion;
        geometry.Clear();
        OnFill(geometry);
        AfterFill?.Invoke(this, geometry);
        return true;
    }

    protected void Regroup()
    {
        if (Panel != null)
            Panel.Regroup();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (!hearsMoves)
        {
            hearsMoves = true;
            beside = Transform.Widget;
            Transform.Widget = this;
        }
        FindPanel();
    }

    protected internal override void OnDisable() => Leave();

    protected internal override void CopiedFrom(Component original) => isStale = true;

    internal override void ParentChanged()
    {
        if (!ActiveAndEnabled)
            return;
        UpdateAnchors();
        FindPanel();
    }

    private void FindPanel()
    {
        var found = GetComponentInParent<Panel>();
        if (!ReferenceEquals(found, Panel))
            Leave();
        Panel = found;
        SeenPlace = -1;
        IsAlphaStale = true;
        Regroup();
        if (isFollowed && found is not null)
            found.KeepOrder();
    }

    private void Leave()
    {
        Regroup();
        Panel = null;
        Places.Clear();
    }

    /// <summary>What the active widgets in a tree cover, in the frame of `frame`.</summary>
    public static Box2 BoxOf(Transform content, Transform frame, bool includeInactive = false)
    {
        var box = Box2.Nothing;
        if (Matrix4x4.Invert(frame.World, out var toFrame))
            Add(content, content.World * toFrame);
        return box;

        void Add(Transform node, Matrix4x4 place)
        {
            var components = node.SceneObject.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is not Widget { Enabled: true } widget)
                    continue;
                var own = widget.LocalBox;
                Span<Vector2> corners = [new(own.Left, own.Bottom), new(own.Left, own.Top), new(own.Right, own.Top),
                    new(own.Right, own.Bottom)];
                foreach (var corner in corners)
                    box = box.With(Vector2.Transform(corner, place));
            }
            for (var i = 0; i < node.ChildCount; i++)
                if (node.GetChild(i) is var child && (includeInactive || child.SceneObject.ActiveSelf))
                    Add(child, child.Local * place);
        }
    }
}
