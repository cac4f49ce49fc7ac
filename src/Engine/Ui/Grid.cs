using System.Numerics;

namespace Zorv.Engine;

public enum GridArrangement
{
    /// <summary>Fills lines from left to right.</summary>
    Horizontal,

    /// <summary>Fills columns from the top down.</summary>
    Vertical,
}

/// <summary>Puts its children into cells.</summary>
public sealed class Grid : Behaviour
{
    private bool isAsked;

    /// <summary>All cells in use, in the grid's frame.</summary>
    internal Box2 Cells { get; private set; } = Box2.Nothing;

    public GridArrangement Arrangement { get; set; }

    public Vector2 Cell { get; set; } = new(200);

    /// <summary>Cells in a line or column; 0 for no limit.</summary>
    public int MostPerLine { get; set; }

    /// <summary>Where the cells lie against the object: 0,1 hangs them below and to the right of it.</summary>
    public Vector2 Pivot { get; set; } = new(0, 1);

    public bool HidesInactive { get; set; } = true;

    /// <summary>The last line starts where the others do, even when it is shorter.</summary>
    public Comparison<Transform>? Sorting { get; set; }

    public event Action? Repositioned;

    public List<Transform> GetChildList()
    {
        var children = new List<Transform>(Transform.ChildCount);
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i) is var child && (!HidesInactive || child.SceneObject.ActiveSelf))
                children.Add(child);
        if (Sorting != null)
            children.Sort(Sorting);
        return children;
    }

    /// <summary>Before the next picture.</summary>
    public void RepositionLater() => isAsked = true;

    public void Reposition()
    {
        isAsked = false;
        var children = GetChildList();
        var most = MostPerLine > 0 ? MostPerLine : Math.Max(1, children.Count);
        var (along, lines) = (Math.Min(most, Math.Max(1, children.Count)), Math.Max(1, (children.Count + most - 1) / most));
        var (columns, rows) = Arrangement == GridArrangement.Horizontal ? (along, lines) : (lines, along);
        var start = new Vector2((0.5f - Pivot.X * columns) * Cell.X, ((1 - Pivot.Y) * rows - 0.5f) * Cell.Y);
        Cells = children.Count == 0 ? Box2.Nothing
            : Box2.Around(new Vector2((0.5f - Pivot.X) * columns * Cell.X, (0.5f - Pivot.Y) * rows * Cell.Y),
                new Vector2(columns, rows) * Cell);
        for (var i = 0; i < children.Count; i++)
        {
            var (column, row) = Arrangement == GridArrangement.Horizontal ? (i % most, i / most) : (i / most, i % most);
            children[i].LocalPosition = new Vector3(start.X + column * Cell.X, start.Y - row * Cell.Y, children[i].LocalPosition.Z);
        }
        GetComponentInParent<ScrollView>()?.InvalidateBounds();
        Repositioned?.Invoke();
    }

    protected internal override void OnStart() => Reposition();

    protected internal override void LateUpdate()
    {
        if (isAsked)
            Reposition();
    }
}
