using System.Numerics;

namespace Zorv.Engine;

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
