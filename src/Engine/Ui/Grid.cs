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

/// <summary>Lets a few rows stand for many: one that leaves the view comes back at the other end, as the row of another place.</summary>
public class WrapGrid : Behaviour
{
    private readonly List<Transform> children = [];
    private ScrollView? scrollView;

    /// <summary>Along the scroll view's axis.</summary>
    public float ItemSize { get; set; } = 100;

    public bool HidesInactive { get; set; }

    /// <summary>Rows outside the view are switched off.</summary>
    public bool IsCulling { get; set; }

    /// <summary>Places count from 0 to the right, and downwards below 0. Equal numbers mean no limit.</summary>
    public int MinIndex { get; set; }
    public int MaxIndex { get; set; }

    /// <summary>The row, its place among the children, and the place that it stands for now.</summary>
    public Action<SceneObject, int, int>? Placed { get; set; }

    /// <summary>In the order of their places at the last sorting.</summary>
    public IReadOnlyList<Transform> Rows => children;

    protected ScrollView? ScrollView => scrollView;

    protected bool IsHorizontal => scrollView?.Movement == ScrollMovement.Horizontal;

    /// <summary>False when there is none above.</summary>
    public bool CacheScrollView()
    {
        if (scrollView != null)
            return true;
        scrollView = GetComponentInParent<ScrollView>();
        if (scrollView == null)
            return false;
        scrollView.Lengthen = Lengthen;
        scrollView.Panel.Stretched += Follow;
        return true;
    }

    /// <summary>The first row keeps its distance from the edge that the list begins at.</summary>
    private void Follow(Vector2 change) =>
        Transform.LocalPosition += IsHorizontal ? new Vector3(-change.X / 2, 0, 0) : new Vector3(0, change.Y / 2, 0);

    protected internal override void OnDestroy()
    {
        if (scrollView is not null)
            scrollView.Panel.Stretched -= Follow;
    }

    /// <summary>The whole list's box, of which the rows cover a part.</summary>
    private Box2 Lengthen(Box2 box)
    {
        if (!ActiveAndEnabled || children.Count == 0)
            return box;
        if (MinIndex == MaxIndex)
            return Box2.Nothing;
        if (box.IsEmpty)
            return box;
        var (scale, at) = (Transform.LocalScale, scrollView!.Transform.ToLocal(Transform.Position));
        return IsHorizontal
            ? box with { Left = at.X + (MinIndex - 0.5f) * ItemSize * scale.X, Right = at.X + (MaxIndex + 0.5f) * ItemSize * scale.X }
            : box with { Bottom = at.Y + (MinIndex - 0.5f) * ItemSize * scale.Y, Top = at.Y + (MaxIndex + 0.5f) * ItemSize * scale.Y };
    }

    /// <summary>Sorts the children by where they stand, and places them in a row from the start.</summary>
    public void SortBasedOnScrollMovement()
    {
        if (!CacheScrollView())
            return;
        children.Clear();
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i) is var child && (!HidesInactive || child.SceneObject.ActiveSelf))
                children.Add(child);
        var ordered = (IsHorizontal ? children.OrderBy(static row => row.LocalPosition.X)
            : children.OrderByDescending(static row => row.LocalPosition.Y)).ToArray();
        children.Clear();
        children.AddRange(ordered);
        ResetChildPositions();
    }

    protected virtual void ResetChildPositions()
    {
        for (var i = 0; i < children.Count; i++)
        {
            SetPlace(children[i], IsHorizontal ? i * ItemSize : -i * ItemSize);
            UpdateItem(children[i], i);
        }
        scrollView?.InvalidateBounds();
    }

    /// <summary>Along the axis; the other coordinate stays.</summary>
    protected virtual void SetPlace(Transform row, float place)
    {
        var old = row.LocalPosition;
        row.LocalPosition = IsHorizontal ? new Vector3(place, old.Y, old.Z) : new Vector3(old.X, place, old.Z);
    }

    /// <summary>Moves the rows that have left the view to its other end.</summary>
    public virtual void WrapContent()
    {
        if (children.Count == 0 || !CacheScrollView())
            return;
        var panel = scrollView!.Panel;
        var region = panel.FinalRegion;
        var middle = Transform.ToLocal(panel.Transform.ToWorld(new Vector3(region.Center, 0)));
        var (center, round, isWrapped) = (IsHorizontal ? middle.X : middle.Y, children.Count * ItemSize, false);
        for (var i = 0; i < children.Count; i++)
        {
            var row = children[i];
            var place = IsHorizontal ? row.LocalPosition.X : row.LocalPosition.Y;
            var rounds = MathF.Round((center - place) / round);
            // Near an end of the list the row may have to stop earlier.
            for (; rounds != 0; rounds -= MathF.Sign(rounds))
                if (IsWithin((int)MathF.Round((place + rounds * round) / ItemSize)))
                    break;
            if (rounds != 0)
            {
                SetPlace(row, place + rounds * round);
                UpdateItem(row, i);
                isWrapped = true;
            }
            if (IsCulling)
                row.SceneObject.SetActive(MathF.Abs((IsHorizontal ? row.LocalPosition.X : row.LocalPosition.Y) - center) < (IsHorizontal
                    ? region.Width : region.Height) / 2 + ItemSize);
        }
        if (isWrapped)
            scrollView.InvalidateBounds();
    }

    private bool IsWithin(int index) => MinIndex == MaxIndex || index >= MinIndex && index <= MaxIndex;

    protected void UpdateItem(Transform row, int index)
    {
        var place = IsHorizontal ? row.LocalPosition.X : row.LocalPosition.Y;
        Placed?.Invoke(row.SceneObject, index, (int)MathF.Round(place / ItemSize));
    }

    protected internal override void OnStart()
    {
        if (children.Count == 0)
            SortBasedOnScrollMovement();
        if (scrollView is ScrollView view && view.Panel.ClipMoved == null)
            view.Panel.ClipMoved = _ =>
            {
                if (ActiveAndEnabled)
                    WrapContent();
            };
    }
}
