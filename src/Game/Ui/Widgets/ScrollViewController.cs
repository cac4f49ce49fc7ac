/*
 * Shows a list of any length through a limited set of rows that are used again and again. The
 * controller holds the items; the WrapGrid places the rows and reports each through Placed,
 * whereupon RefreshScroll tells the row which item to show. Place and index stand for each other:
 * item i lies at i * ItemSize, to the right in horizontal lists and downwards, so at negative Y,
 * in vertical ones. Changed data goes through UpdateWrapContent, which refreshes the rows at once
 * and leaves the repair of their places to LateUpdate. Elements must keep the order of the grid's
 * Rows, since Placed names a row by its number.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What a template needs to know of a list, whatever its items are.</summary>
public interface IScrollList
{
    public void SetTemplate(ScrollView scrollView, WrapGrid wrapContent);

    /// <summary>The class that its rows must have.</summary>
    public Type ElementType { get; }

    /// <summary>Through which it is seen.</summary>
    public Panel? Panel { get; }

    public void PauseScroll();

    public void ResumeScroll();
}

/// <summary>
/// A list of any length that is shown through a few rows. A row that leaves the view comes back at the other end with another item.
/// </summary>
public abstract class ScrollViewController<T> : Behaviour, IEnumerable<T>, IScrollList
{
    [Authored] protected ScrollView scrollView = null!;
    [Authored] protected WrapGrid wrapContent = null!;
    [Authored] private bool isInfinite;
    [Authored] private bool isEnableReset = true;

    private readonly List<T> items = [];
    private List<ScrollViewElement<T>>? uiElements;
    /// <summary>
    /// The two block flags let each end event fire once; UpdateWrapContent lifts them for a finite
    /// list, so changed data can raise the events again.
    /// </summary>
    private bool isWrapContentInitialized, isChanged, blockFirstElementRefreshedAction, blockLastElementRefreshedAction;

    public event Action? OnFirstElementReached;
    public event Action? OnLastElementReached;

    public int Count => items.Count;

    /// <summary>
    /// The list itself, not a copy: a subclass that changes it has to call UpdateWrapContent
    /// afterwards.
    /// </summary>
    protected List<T> Items => items;

    public bool IsInfinite { get => isInfinite; set => isInfinite = value; }

    /// <summary>Goes back to its start whenever it appears.</summary>
    public bool IsEnableReset { get => isEnableReset; set => isEnableReset = value; }

    public ScrollView ScrollView => scrollView;

    public WrapGrid WrapContent => wrapContent;

    public Panel? Panel => scrollView.GetComponent<Panel>();

    public IReadOnlyList<ScrollViewElement<T>> UIElements => Elements;

    /// <summary>
    /// Searched on first use and then kept, hidden rows included. FillWindow drops the result when
    /// it has made new rows.
    /// </summary>
    private List<ScrollViewElement<T>> Elements =>
        uiElements ??= wrapContent.GetComponentsInChildren<ScrollViewElement<T>>(includeInactive: true);

    /// <summary>
    /// Cuts off fractions, so an item size below 1 in the grid counts as 0 here, by which
    /// RowsThatFit and the rows cannot divide.
    /// </summary>
    public int ItemSize => (int)wrapContent.ItemSize;

    public int ScaledItemSize =>
        (int)MathF.Round(ItemSize * (IsVertical ? wrapContent.Transform.LocalScale.Y : wrapContent.Transform.LocalScale.X));

    private bool IsVertical => scrollView.Movement == ScrollMovement.Vertical;

    private bool IsHorizontal => scrollView.Movement == ScrollMovement.Horizontal;

    void IScrollList.SetTemplate(ScrollView view, WrapGrid wrap) => (scrollView, wrapContent) = (view, wrap);

    Type IScrollList.ElementType => typeof(ScrollViewElement<T>);

    /// <summary>T's empty value outside the list.</summary>
    public T? Item(int index) => index >= 0 && index < items.Count ? items[index] : default;

    // Data.

    public void AddItems(IEnumerable<T>? added)
    {
        // Null counts as an empty sequence, and without new items nothing is refreshed.
        var before = items.Count;
        items.AddRange(added ?? []);
        if (items.Count > before)
            UpdateWrapContent();
    }

    /// <summary>What was first before stays where it is seen.</summary>
    public void AddItemsInFirstIndex(IEnumerable<T>? added)
    {
        var before = items.Count;
        items.InsertRange(0, added ?? []);
        if (items.Count == before)
            return;
        // The number of new items is also the new index of the former first one: 3 items put
        // before 10 move the view to index 3. MoveToIndex starts with a reset, so the distance
        // counts from the start of the list.
        MoveToIndex(items.Count - before, false, 8);
        UpdateWrapContent();
        wrapContent.WrapContent();
        scrollView.RestrictWithinBounds(true);
    }

    public void RemoveItem(T item)
    {
        if (items.Remove(item))
            UpdateWrapContent();
    }

    public void ClearItems()
    {
        items.Clear();
        UpdateWrapContent();
    }

    public void SetWrapcontentItemSize(int itemSize) => wrapContent.ItemSize = itemSize;

    // Rows.

    protected override void OnCreate()
    {
        // Rows are completed before the grid's Placed event is connected, and the waiting items
        // are shown last, when both are ready.
        if (Elements.Count > 0)
            FillWindow();
        else
            wrapContent.CacheScrollView();
        // Rows show and hide themselves in ScrollViewElement.Refresh, so the grid is told to keep
        // its hands off that.
        wrapContent.HidesInactive = false;
        wrapContent.IsCulling = false;
        wrapContent.Placed += RefreshScroll;
        isWrapContentInitialized = true;
        scrollView.DisableDragIfFits = true;
        Screen.Changed += OnWindowChanged;
        // Filled while it was still hidden: the new rows know nothing yet.
        if (items.Count > 0)
            UpdateWrapContent();
    }

    protected override void OnDestroy() => Screen.Changed -= OnWindowChanged;

    private float RowsThatFit
    {
        get
        {
            // A screen narrower than the standard makes a vertical list longer, a wider one a
            // horizontal list; the factor never goes below 1. The extra row covers the moment when
            // the first and last are both cut. A length of 720 and rows of 100 give 8.2, which
            // FillWindow fills with 9 rows.
            var (length, factor) = IsVertical
                ? (ScreenService.StandardHeight, ScreenService.StandardAspectRatio / ScreenService.ScreenAspectRatio)
                : (ScreenService.StandardWidth, ScreenService.ScreenAspectRatio / ScreenService.StandardAspectRatio);
            return Math.Max(factor, 1) * length / ItemSize + 1;
        }
    }

    private void FillWindow()
    {
        var last = Elements[^1];
        for (var count = Elements.Count; count < RowsThatFit; count++)
        {
            var copy = SceneObject.Instantiate(last, wrapContent.Transform);
            copy.Transform.LocalPosition = last.Transform.LocalPosition - (IsVertical ? Vector3.UnitY : Vector3.UnitX) * ItemSize;
        }
        // The kept list lacks the copies, so it goes before the grid sorts; ArrangeElements then
        // builds it anew in the grid's order.
        uiElements = null;
        wrapContent.SortBasedOnScrollMovement();
        ArrangeElements();
    }

    /// <summary>A larger window needs more rows; where the list stands is kept.</summary>
    private void OnWindowChanged()
    {
        // Rows are added but not taken away when the window shrinks.
        if (Elements.Count == 0 || Elements.Count >= RowsThatFit)
            return;
        FillWindow();
        UpdateWrapContent();
        if (wrapContent.Enabled)
            wrapContent.WrapContent();
    }

    /// <summary>In the order in which the grid has placed them.</summary>
    private void ArrangeElements() =>
        uiElements = [.. wrapContent.Rows.Select(static row => row.SceneObject.GetComponent<ScrollViewElement<T>>())
            .OfType<ScrollViewElement<T>>()];

    protected override void OnEnable()
    {
        // An endless list has no ends to report.
        if (isInfinite)
            blockFirstElementRefreshedAction = blockLastElementRefreshedAction = true;
        if (isEnableReset)
            ResetScroll();
    }

    protected override void OnDisable()
    {
    }

    protected void UpdateWrapContent()
    {
        if (!isWrapContentInitialized)
            isWrapContentInitialized = wrapContent.CacheScrollView();
        if (isInfinite)
        {
            wrapContent.Enabled = items.Count > 0;
        }
        else
        {
            // If each item has a row of its own, nothing needs to wrap and the grid is switched
            // off.
            var isLong = items.Count > Elements.Count;
            wrapContent.Enabled = isLong;
            if (Panel is Panel panel)
                panel.ClipMoved = _ =>
                {
                    if (wrapContent.ActiveAndEnabled)
                        wrapContent.WrapContent();
                    else
                        (wrapContent as InclinedWrapContent)?.Refresh();
                };
            if (!isLong)
                scrollView.RestrictWithinPanel = true;
            SetLimits();
            blockFirstElementRefreshedAction = blockLastElementRefreshedAction = false;
        }
        // Only noted here: a ClearItems followed by AddItems in the same frame leads to one repair
        // in LateUpdate.
        isChanged = true;
        scrollView.InvalidateBounds();
        Refresh();
    }

    /// <summary>
    /// Rows and view may stand beyond the end of a list that has become shorter. Looked at once a frame, because lists are emptied and
    /// filled again.
    /// </summary>
    protected override void LateUpdate()
    {
        // During a drag the note is kept, so the repair happens in the first frame after it.
        if (!isChanged || scrollView.IsDragging)
            return;
        isChanged = false;
        if (isInfinite || items.Count == 0 || Elements.Count == 0)
            return;
        // Starts over from the first places if no row is visible any more, or if a list now too
        // short for wrapping has a row left further down.
        if (!Elements.Exists(static row => row.SceneObject.ActiveSelf) || !wrapContent.Enabled && Elements.Exists(row => !IsAtStart(row)))
        {
            PlaceElements();
            wrapContent.SortBasedOnScrollMovement();
        }
        else if (wrapContent.Enabled)
        {
            wrapContent.WrapContent();
        }
        scrollView.RestrictWithinBounds(true);
    }

    /// <summary>On one of the first places, as many as there are rows.</summary>
    private bool IsAtStart(ScrollViewElement<T> row) =>
        (IsHorizontal ? row.Transform.LocalPosition.X : -row.Transform.LocalPosition.Y) / ItemSize is var place && place > -0.5f
        && place < Elements.Count - 0.5f;

    /// <summary>
    /// Vertical indexes run downwards: 10 items give -9 to 0. The end is at least 1 away from the
    /// start, because equal limits would mean no limits.
    /// </summary>
    private void SetLimits()
    {
        var last = Math.Max(1, items.Count - 1);
        (wrapContent.MinIndex, wrapContent.MaxIndex) = IsHorizontal ? (0, last) : (-last, 0);
    }

    private void RefreshScroll(SceneObject row, int wrapIndex, int realIndex)
    {
        // Elements may still be shorter than the grid's own list of rows, or hold a row that is
        // gone.
        if (wrapIndex >= Elements.Count || Elements[wrapIndex] == null)
            return;
        // Turns the grid's downward count into an item index, -3 into 3.
        if (!IsHorizontal)
            realIndex = -realIndex;
        Elements[wrapIndex].Refresh(realIndex);
        if (realIndex == 0 && !blockFirstElementRefreshedAction)
        {
            blockFirstElementRefreshedAction = true;
            OnFirstElementReached?.Invoke();
        }
        if (realIndex + 1 == Count && !blockLastElementRefreshedAction)
        {
            blockLastElementRefreshedAction = true;
            OnLastElementReached?.Invoke();
        }
    }

    /// <summary>
    /// Each row works out its index from its own place, so the rows must be placed before this is
    /// called.
    /// </summary>
    public void Refresh()
    {
        foreach (var row in Elements)
            row.Refresh(ItemSize, scrollView.Movement);
    }

    public virtual void ResetScroll()
    {
        if (Panel is Panel panel)
        {
            // Anchors first, because the starting place is taken from the panel's region.
            panel.UpdateAnchors();
            InitWrapContentPosition(panel);
        }
        if (isInfinite)
        {
            ResetInfiniteScroll();
            return;
        }
        wrapContent.SortBasedOnScrollMovement();
        scrollView.DisableSpring();
        scrollView.ResetPosition();
        Refresh();
    }

    private void InitWrapContentPosition(Panel panel)
    {
        // The grid is off while its rows are moved, and gets its proper state back at the end.
        wrapContent.Enabled = false;
        var (region, at) = (panel.FinalRegion, wrapContent.Transform.LocalPosition);
        // Half an item inside the edge: with the left edge at -300 and items of 100, the grid
        // starts at -250.
        if (IsHorizontal)
            at.X = region.Left + ScaledItemSize * 0.5f;
        else if (IsVertical)
            at.Y = region.Top - ScaledItemSize * 0.5f;
        wrapContent.Transform.LocalPosition = at;
        PlaceElements();
        wrapContent.Enabled = isInfinite || items.Count > Elements.Count;
    }

    private void PlaceElements()
    {
        for (var i = 0; i < Elements.Count; i++)
        {
            Elements[i].SceneObject.SetActive(true);
            Elements[i].SetPosition(i * ItemSize, scrollView.Movement);
        }
    }

    private void ResetInfiniteScroll()
    {
        wrapContent.Enabled = items.Count > 0;
        // The limits serve for laying out the start and are dropped again below.
        SetLimits();
        wrapContent.SortBasedOnScrollMovement();
        scrollView.ResetPosition();
        Refresh();
        // Equal limits are none: from here on it goes round for ever.
        wrapContent.MinIndex = 0;
        wrapContent.MaxIndex = 0;
    }

    // Moving.

    public void MoveTo(int itemIndex, bool moveInstantly, float strength, bool alignTopLeft) =>
        StartRoutine(Co_MoveTo(itemIndex, moveInstantly, strength, alignTopLeft));

    /// <summary>
    /// Gives up quietly if the index is outside the list, the view need not scroll that way or
    /// there is no panel. Otherwise it goes back to the start and waits a frame before it measures.
    /// </summary>
    private IEnumerator Co_MoveTo(int itemIndex, bool moveInstantly, float strength, bool alignTopLeft)
    {
        if (itemIndex < 0 || itemIndex >= Count || IsVertical && !scrollView.ShouldMoveVertically || IsHorizontal
            && !scrollView.ShouldMoveHorizontally || Panel is not Panel panel)
            yield break;
        scrollView.ResetPosition();
        yield return null;
        // The end of the list is measured from the rows at its start.
        if (wrapContent.Enabled)
            wrapContent.WrapContent();
        var row = Widget.BoxOf(Elements[0].Transform, Elements[0].Transform);
        Vector3 way;
        // Aligned at the start, item 10 of size 100 needs a way of 1000. Otherwise it comes to
        // rest at the far end: a panel of 500 with softness 10 and a row of 100 takes off 500 - 20
        // - 100 = 380, leaving 620.
        if (IsVertical)
            way = new Vector3(0, itemIndex * ItemSize - (alignTopLeft ? 0 : panel.Height - 2 * Softness(panel).Y - row.Height), 0);
        else if (IsHorizontal)
            way = new Vector3(itemIndex * ItemSize - (alignTopLeft ? 0 : panel.Width - 2 * Softness(panel).X - row.Width), 0, 0);
        else
            yield break;
        // Content moves left to show later items, but up in a vertical list.
        if (IsHorizontal)
            way = -way;
        if (moveInstantly)
        {
            scrollView.MoveRelative(way);
            if (items.Count > Elements.Count)
                wrapContent.WrapContent();
            scrollView.RestrictWithinBounds(true);
            yield break;
        }
        if (!isInfinite)
        {
            // The bounds cover the rows, not the whole list, so the items without a row are added:
            // 50 items in 8 rows of 100 lengthen the box by 4200. ConstrainOffset then tells how
            // far the way would overshoot, and that much is taken back.
            var (box, missing) = (scrollView.Bounds, (Count - wrapContent.Rows.Count) * ItemSize);
            box = IsHorizontal ? box with { Right = box.Right + missing } : box with { Bottom = box.Bottom - missing };
            var back = panel.ConstrainOffset(box.Moved(new Vector2(way.X, way.Y)));
            if (back.LengthSquared() > 0.1f)
                way += new Vector3(back, 0);
        }
        scrollView.SpringTo(scrollView.Transform.LocalPosition + way, strength);
    }

    private static Vector2 Softness(Panel panel) => panel.Clipping == Clipping.Soft ? panel.ClipSoftness : default;

    public void MoveToIndex(int index, bool useSpring, float springStrength)
    {
        ResetScroll();
        Move(index * ScaledItemSize, useSpring, springStrength);
    }

    public void Move(float length, bool useSpring, float springStrength) =>
        Utility.Move(scrollView, length, Count, ScaledItemSize, useSpring, springStrength);

    /// <summary>
    /// A positive count goes towards later items: 2 rows of 100 move a vertical list up by 200.
    /// </summary>
    public void MoveRelative(int count) => MoveRelative((IsVertical ? Vector3.UnitY : -Vector3.UnitX) * count * ItemSize);

    public void MoveRelative(Vector3 way)
    {
        scrollView.MoveRelative(way);
        UpdateWrapContent();
        wrapContent.WrapContent();
        scrollView.RestrictWithinBounds(true);
    }

    public void PauseScroll() => SetScrolling(false);

    /// <summary>
    /// A list of one item or none stays switched off.
    /// </summary>
    public void ResumeScroll() => SetScrolling(Count > 1);

    private void SetScrolling(bool on)
    {
        if (GetComponentInChildren<AutoScroller>() is AutoScroller pager)
            pager.Enabled = on;
        scrollView.Enabled = on;
    }

    /// <summary>Folds what was scrolled into the places of the objects; nothing moves to the eye.</summary>
    public void ScrollReposition()
    {
        if (Panel is not Panel panel)
            return;
        // The three changes cancel out. A clip offset of -300 in Y becomes 0 while the view moves
        // down by 300, so the window stays; the grid moves up by 300 within the view, so the rows
        // stay as well.
        var fold = IsHorizontal ? new Vector2(panel.ClipOffset.X, 0) : new Vector2(0, panel.ClipOffset.Y);
        panel.ClipOffset -= fold;
        scrollView.Transform.LocalPosition += new Vector3(fold, 0);
        wrapContent.Transform.LocalPosition -= new Vector3(fold, 0);
    }

    /// <summary>
    /// Puts the view on whole units and stops its momentum, which would carry it off them again.
    /// </summary>
    public void AdjustmentData()
    {
        var at = scrollView.Transform.LocalPosition;
        scrollView.Transform.LocalPosition = new Vector3(MathF.Round(at.X), MathF.Round(at.Y), MathF.Round(at.Z));
        scrollView.CurrentMomentum = default;
    }

    public virtual IEnumerator<T> GetEnumerator() => items.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>A row of a list: shows one item at a time.</summary>
public abstract class ScrollViewElement<T> : Behaviour
{
    private ScrollViewController<T>? _controller;

    /// <summary>
    /// Lies between 0 and Count - 1 in an endless list; in a finite one it can also be the index
    /// beyond the end for which the row was hidden.
    /// </summary>
    public int myIndex { get; private set; }

    public ScrollViewController<T>? controller =>
        _controller != null ? _controller : _controller = GetComponentInParent<ScrollViewController<T>>();

    public abstract void SetData(T item);

    protected override void OnCreate() => _ = controller;

    public void Refresh(int index)
    {
        if (controller is { Count: > 0 } list)
        {
            // The second remainder is for negative indexes, which C# leaves negative: with 5
            // items, -1 becomes 4 and 7 becomes 2.
            if (list.IsInfinite)
                index = (index % list.Count + list.Count) % list.Count;
            myIndex = index;
            if (index >= 0 && index < list.Count)
            {
                // Switched on before SetData, so the row is active when it receives its item. An
                // index outside the list, or an empty list, hides the row instead.
                if (!SceneObject.ActiveSelf)
                    SceneObject.SetActive(true);
                SetData(list.Item(index)!);
                return;
            }
        }
        SceneObject.SetActive(false);
    }

    /// <summary>
    /// The reverse of SetPosition: a vertical row at Y -300 with items of 100 shows index 3.
    /// Rounding forgives small deviations from the exact place.
    /// </summary>
    public void Refresh(float itemSize, ScrollMovement movement) =>
        Refresh((int)MathF.Round((movement == ScrollMovement.Horizontal ? Transform.LocalPosition.X
            : -Transform.LocalPosition.Y) / itemSize));

    public void SetPosition(float distance, ScrollMovement movement)
    {
        var at = Transform.LocalPosition;
        if (movement == ScrollMovement.Vertical)
            Transform.LocalPosition = at with { Y = -distance };
        else if (movement == ScrollMovement.Horizontal)
            Transform.LocalPosition = at with { X = distance };
    }

    /// <summary>Rows hand the view on to what can be dragged inside them.</summary>
    public virtual void SetDragScrollView(ScrollView scrollView)
    {
    }
}
