/*
 * Shows a long list with a small pool of rows that are moved and refilled as it scrolls.
 * InitTableView builds the pool and must come first; it gives each unit its item and the callback
 * for leaving the view. A unit that leaves while the list moves reports its pool index, and the
 * list may then carry the row at the far end over to the other side. Drag start and end make a
 * similar check, and AddItem appends entries. Pool, dataTracker and each unit's ItemDataIndex must
 * agree throughout.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>A row of a list that moves its rows itself: knows its item and tells when it has left the view of a moving list.</summary>
public class ListPopulatorUnit : Behaviour
{
    private Widget? widget;
    /// <summary>
    /// The state last noted. Update compares against it, so a row reports a departure once and not
    /// in each frame.
    /// </summary>
    private bool isVisible;
    private ScrollView? populatorScrollView;
    private Action<int>? visibilityChangeAction;

    public int ItemDataIndex { get; private set; } = -1;

    public int PoolIndex { get; set; } = -1;

    public ScrollView? ScrollView => populatorScrollView;

    public Panel? Panel => populatorScrollView == null ? null : populatorScrollView.Panel;

    public Transform MyTransform => Transform;

    private Widget Sized => widget != null ? widget : widget = GetComponent<Widget>()!;

    /// <summary>
    /// Speed along the axis the list scrolls on. It is 0 before SetBehavior, which keeps Update
    /// idle until then.
    /// </summary>
    public float CurrentMomentum =>
        populatorScrollView == null ? 0
        : populatorScrollView.Movement == ScrollMovement.Vertical ? populatorScrollView.CurrentMomentum.Y
            : populatorScrollView.CurrentMomentum.X;

    public void SetItemDataIndex(int order) => ItemDataIndex = order;

    /// <summary>
    /// Sets the starting point for Update without telling the list. Call it after the row was
    /// placed, or the next moving frame takes the difference for a real change.
    /// </summary>
    public virtual void InitVisibility() => isVisible = SceneObject.ActiveInHierarchy && IsVisible();

    public virtual void SetBehavior(ScrollView scrollView, Action<int>? onVisibilityChange)
    {
        populatorScrollView = scrollView;
        visibilityChangeAction = onVisibilityChange;
        if (GetComponent<DragScroll>() is DragScroll drag)
            drag.ScrollView = scrollView;
    }

    public virtual bool IsVisible() => Panel is Panel panel && panel.IsVisible(Sized);

    public virtual void Init()
    {
    }

    public virtual float GetHeight() => Sized.Height;

    protected override void Update()
    {
        // After a flick the list goes on without a finger.
        if (CurrentMomentum == 0 || IsVisible() == isVisible)
            return;
        // Coming into view is only noted; leaving it is reported too. The pool index is passed,
        // not the item's, because the list looks for the unit.
        isVisible = !isVisible;
        if (!isVisible)
            visibilityChangeAction?.Invoke(PoolIndex);
    }
}

/// <summary>A list whose rows may differ in height and that grows at its end while it is shown.</summary>
public abstract class ListPopulatorBase<T> : Behaviour where T : ListPopulatorUnit
{
    [Bind] public T itemTemplate = null!;
    [Bind] public ScrollView scrollView = null!;
    public int extraBuffer = 6;

    protected List<T> itemPool { get; } = [];
    /// <summary>
    /// From item index to the pool index of the unit that shows it. Moves go by whole pool sizes
    /// and additions by one place round the pool, so the pool index stays the item index modulo the
    /// pool size: with 11 units, item 13 is in unit 2.
    /// </summary>
    protected Dictionary<int, int> dataTracker { get; } = [];

    protected int poolSize { get; set; } = 10;

    /// <summary>Of the entry that the first unit of the pool shows when the list is laid out.</summary>
    protected int startIndex { get; set; }

    public int TotalItemCount { get; protected set; }

    /// <summary>Of the lowest row: the pool has as many as fit the view, and some more.</summary>
    protected virtual float CellHeight => 110;

    public bool IsTopAlign => scrollView.ContentPivot.Y >= 1;

    /// <summary>Others grow upwards from their first entry.</summary>
    protected virtual int DirectionModifier => IsTopAlign ? 1 : -1;

    public ScrollView GetPanel => scrollView;

    public float CurrentDragMomentum => scrollView == null ? 0 : scrollView.CurrentMomentum.Y;

    // The pool.

    protected void RefreshPool()
    {
        // The division is cut to whole rows: a view of 600 with cells of 110 gives 5, and 6 extra
        // make 11. A pool that already has this size is kept, with its units' old state.
        poolSize = extraBuffer + (int)(scrollView.Panel.ClipSize.Y / CellHeight);
        if (itemPool.Count == poolSize)
            return;
        ClearPool();
        for (var i = 0; i < poolSize; i++)
            AddItemPool(i);
    }

    protected void ClearPool()
    {
        if (itemPool.Count == 0)
            return;
        foreach (var unit in itemPool)
            Destroy(unit.SceneObject);
        itemPool.Clear();
    }

    protected void AddItemPool(int poolIndex)
    {
        var unit = Utility.InstanceWithTemplate(itemTemplate, scrollView.Transform);
        unit.SceneObject.SetActive(false);
        unit.PoolIndex = poolIndex;
        unit.Name = $"item_{poolIndex}";
        itemPool.Add(unit);
    }

    /// <summary>
    /// Also switches the unit on. An index outside the pool gives null.
    /// </summary>
    protected T? GetItemFromPool(int index)
    {
        if (index < 0 || index >= poolSize)
            return null;
        itemPool[index].SceneObject.SetActive(true);
        return itemPool[index];
    }

    // Building.

    public virtual void InitTableView(int itemCount)
    {
        TotalItemCount = itemCount;
        RefreshPool();
        startIndex = 0;
        dataTracker.Clear();
        // Units beyond the last entry stay in the pool but are hidden, ready for AddItem.
        for (var i = 0; i < poolSize; i++)
        {
            if (startIndex + i < TotalItemCount)
                InitListItemWithIndex(GetItemFromPool(i)!, startIndex + i, i);
            else
                itemPool[i].SceneObject.SetActive(false);
        }
        scrollView.ResetPosition();
        // Visibility is taken again here, since resetting the scroll position changes which rows
        // are in view.
        foreach (var unit in itemPool)
            unit.InitVisibility();
    }

    protected virtual void InitListItemWithIndex(T item, int dataIndex, int poolIndex)
    {
        // The scroll view has to be known first: SetItemData ends in a visibility check that is
        // false without a panel. The position is set before it for the same reason.
        item.SetBehavior(scrollView, OnListUnitVisibilityChanged);
        item.SceneObject.SetActive(true);
        InitLocalPosition(item, dataIndex);
        item.SetItemDataIndex(dataIndex);
        SetItemData(item, dataIndex);
        dataTracker[dataIndex] = poolIndex;
    }

    /// <summary>
    /// Item 3 with cells of 110 lies at -330 in a list aligned to the top, and at 330 in one that
    /// grows upwards.
    /// </summary>
    protected virtual void InitLocalPosition(T item, int dataIndex) =>
        item.Transform.LocalPosition = new Vector3(0, -dataIndex * CellHeight * DirectionModifier, 0);

    public virtual void SetItemData(T item, int dataIndex) => item.InitVisibility();

    // Scrolling.

    public void OnListUnitVisibilityChanged(int poolIndex) => ItemVisibilityChanges(poolIndex);

    protected virtual void ItemVisibilityChanges(int poolIndex)
    {
        // When the pool holds the whole list, each entry has its own unit and nothing needs to
        // move.
        if (poolSize >= TotalItemCount)
            return;
        var momentum = CurrentDragMomentum;
        var (highest, lowest) = (itemPool.MaxBy(static unit => unit.Transform.LocalPosition.Y)!,
            itemPool.MinBy(static unit => unit.Transform.LocalPosition.Y)!);
        if (!CanRepopulate(momentum, poolIndex, lowest, highest))
            return;
        // For 11 units aligned to the top, a positive momentum turns the highest row, item 0, into
        // item 11 at the bottom. In a list that grows upwards the sign flips, so a highest row
        // with item 13 becomes item 2.
        if (momentum > 0)
            Move(highest, poolSize * DirectionModifier);
        else
            Move(lowest, -poolSize * DirectionModifier);
    }

    private void Move(T unit, int places) => PrepareListItemWithIndex(unit, unit.ItemDataIndex + places, unit.ItemDataIndex);

    /// <summary>
    /// Two things forbid a move: the side to be filled already shows the list's last or first
    /// entry, or the row that left is the very one that would be moved. The second keeps one hidden
    /// row in reserve behind the view.
    /// </summary>
    protected virtual bool CanRepopulate(float momentum, int poolIndex, T lowest, T highest) => momentum > 0
        ? lowest.ItemDataIndex != (IsTopAlign ? TotalItemCount - 1 : 0) && poolIndex != highest.PoolIndex
        : highest.ItemDataIndex != (IsTopAlign ? 0 : TotalItemCount - 1) && poolIndex != lowest.PoolIndex;

    protected virtual void PrepareListItemWithIndex(T item, int newIndex, int oldIndex)
    {
        // A pool size can lead past the end: with 25 entries, item 14 plus 11 is 25, and the unit
        // stays where it is.
        if (newIndex < 0 || newIndex >= TotalItemCount)
            return;
        PrepareLocalPosition(item, newIndex, oldIndex);
        item.SetItemDataIndex(newIndex);
        SetItemData(item, newIndex);
        // The unit is the same, so its pool index goes over to the new key. The old index must be
        // tracked, or this lookup throws.
        dataTracker[newIndex] = dataTracker[oldIndex];
        dataTracker.Remove(oldIndex);
        scrollView.InvalidateBounds();
    }

    /// <summary>
    /// Jumps over the height of the whole pool, 1210 for 11 cells of 110. It counts with
    /// CellHeight, not with the rows' own heights.
    /// </summary>
    protected virtual void PrepareLocalPosition(T item, int newIndex, int oldIndex) =>
        item.Transform.LocalPosition += new Vector3(0, (newIndex < oldIndex ? 1 : -1) * CellHeight * poolSize * DirectionModifier, 0);

    public virtual void OnDratStarted() => CheckUnitsAndRepopulate();

    public virtual void OnDragFinished() => CheckUnitsAndRepopulate();

    /// <summary>A list that grows upwards has its first entry at the bottom.</summary>
    protected virtual void CheckUnitsAndRepopulate()
    {
        if (poolSize >= TotalItemCount)
            return;
        var (top, bottom) = (itemPool.MaxBy(static unit => unit.Transform.LocalPosition.Y)!,
            itemPool.MinBy(static unit => unit.Transform.LocalPosition.Y)!);
        // A visible outermost row means no reserve is left on that side, so the row from the
        // opposite end is brought over. One row moves per call, and the top is looked at first.
        if (top.IsVisible() && top.ItemDataIndex != (IsTopAlign ? 0 : TotalItemCount - 1))
            Move(bottom, -poolSize * DirectionModifier);
        else if (bottom.IsVisible() && bottom.ItemDataIndex != (IsTopAlign ? TotalItemCount - 1 : 0))
            Move(top, poolSize * DirectionModifier);
    }

    /// <summary>New entries below the last one.</summary>
    public virtual void AddItem(int countToAdd)
    {
        // There is no last one to go on from.
        if (TotalItemCount == 0)
        {
            InitTableView(countToAdd);
            return;
        }
        // Only when the last entry is held by a unit are new rows laid out now. Otherwise the
        // count alone grows, and scrolling brings them in.
        if (dataTracker.TryGetValue(TotalItemCount - 1, out var place))
        {
            var hidden = 0f;
            for (var i = 0; i < countToAdd; i++)
            {
                var before = itemPool[place];
                // The unit after the last one is either unused or shows the oldest entry, and it
                // is taken over; after unit 10 of 11 comes unit 0. Adding more entries than units
                // fills some of them repeatedly.
                place = (place + 1) % itemPool.Count;
                var next = itemPool[place];
                PrepareAddedUnitPosition(before, next);
                next.SetBehavior(scrollView, OnListUnitVisibilityChanged);
                // Its former entry is no longer shown, so that key has to go before the index
                // changes.
                dataTracker.Remove(next.ItemDataIndex);
                next.SetItemDataIndex(TotalItemCount + i);
                next.SceneObject.SetActive(true);
                SetItemData(next, TotalItemCount + i);
                dataTracker[TotalItemCount + i] = place;
                if (!next.IsVisible())
                    hidden += next.GetHeight();
            }
            scrollView.InvalidateBounds();
            // Scrolls by the height of the new rows that lie out of view, but leaves the list
            // alone while it is being dragged.
            if (!scrollView.IsDragging)
                scrollView.MoveRelative(new Vector3(0, hidden, 0));
        }
        // Raised only after the loop, so SetItemData still sees the old count while the new rows
        // are filled.
        TotalItemCount += countToAdd;
    }

    /// <summary>
    /// Uses the real height of the row before: one at -330 that is 150 high puts the next at -480.
    /// </summary>
    protected virtual void PrepareAddedUnitPosition(T before, T next) =>
        next.Transform.LocalPosition = before.Transform.LocalPosition - new Vector3(0, before.GetHeight(), 0);
}
