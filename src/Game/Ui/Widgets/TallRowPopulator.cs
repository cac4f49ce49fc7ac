using System.Numerics;

namespace Zorv.Ui;

/// <summary>A row of any height. It hangs from its own place.</summary>
public abstract class TallRow : ListPopulatorUnit
{
    /// <summary>Also of a row that reaches beyond both ends of the view.</summary>
    public override bool IsVisible()
    {
        if (!SceneObject.ActiveSelf || Panel is not Panel panel)
            return false;
        var (region, top) = (panel.FinalRegion, Transform.LocalPosition.Y);
        return top > region.Bottom && top - GetHeight() < region.Top;
    }
}

/// <summary>
/// A conversation: rows of any height, of which each stands below the last one. It may begin in the middle, and grows at both ends while
/// it is scrolled.
/// </summary>
public abstract class TallRowPopulator<T> : ListPopulatorBase<T> where T : TallRow
{
    private Vector2 seenAt;

    protected override void OnCreate()
    {
        base.OnCreate();
        itemTemplate.SceneObject.SetActive(false);
        scrollView.DragStarted += OnDratStarted;
        scrollView.DragFinished += OnDragFinished;
    }

    protected override void OnDestroy()
    {
        scrollView.DragStarted -= OnDratStarted;
        scrollView.DragFinished -= OnDragFinished;
        base.OnDestroy();
    }

    /// <summary>From that entry on; what is left of the pool shows the entries before it.</summary>
    protected void LayOut(int itemCount, int first)
    {
        TotalItemCount = itemCount;
        RefreshPool();
        startIndex = Math.Max(0, first);
        dataTracker.Clear();
        var slot = 0;
        for (; slot < poolSize && startIndex + slot < itemCount; slot++)
            InitListItemWithIndex(itemPool[slot], startIndex + slot, slot);
        var free = poolSize - 1;
        for (var index = startIndex - 1; index >= 0 && free >= slot; index--, free--)
            InitListItemWithIndex(itemPool[free], index, free);
        for (; slot <= free; slot++)
        {
            itemPool[slot].SetItemDataIndex(-1);
            itemPool[slot].SceneObject.SetActive(false);
        }
        scrollView.InvalidateBounds();
    }

    /// <summary>The newest, with those before them within reach.</summary>
    protected void LayOutAtEnd(int itemCount)
    {
        LayOut(itemCount, itemCount - poolSize);
        scrollView.ResetPosition();
        ShowEnd();
    }

    protected void ShowEnd()
    {
        if (!dataTracker.TryGetValue(TotalItemCount - 1, out var slot))
            return;
        var (last, region) = (itemPool[slot], scrollView.Panel.FinalRegion);
        var hidden = region.Bottom - (last.Transform.LocalPosition.Y - last.GetHeight());
        if (hidden > 0)
            scrollView.MoveRelative(Vector3.UnitY * hidden);
    }

    protected bool IsStartVisible => dataTracker.TryGetValue(0, out var slot) && itemPool[slot].IsVisible();

    protected bool IsEndVisible => dataTracker.TryGetValue(TotalItemCount - 1, out var slot) && itemPool[slot].IsVisible();

    /// <summary>Earlier entries have come. What is seen stays where it is.</summary>
    protected void AddBefore(int count)
    {
        var known = dataTracker.ToArray();
        dataTracker.Clear();
        foreach (var (index, slot) in known)
        {
            dataTracker[index + count] = slot;
            itemPool[slot].SetItemDataIndex(index + count);
        }
        TotalItemCount += count;
        startIndex += count;
        var free = Enumerable.Range(0, poolSize).Except(dataTracker.Values).ToArray();
        for (var i = 0; i < free.Length && dataTracker.Keys.Min() is > 0 and var first; i++)
            InitListItemWithIndex(itemPool[free[i]], first - 1, free[i]);
        scrollView.InvalidateBounds();
        CheckUnitsAndRepopulate();
    }

    /// <summary>A neighbour must stand when a row is placed, and a row must be filled to know its height.</summary>
    protected override void InitListItemWithIndex(T item, int dataIndex, int poolIndex)
    {
        item.SetBehavior(scrollView, null);
        item.SceneObject.SetActive(true);
        item.SetItemDataIndex(dataIndex);
        SetItemData(item, dataIndex);
        dataTracker[dataIndex] = poolIndex;
        if (dataIndex == startIndex)
            item.Transform.LocalPosition = Vector3.Zero;
        else
            PlaceBeside(item, isBelow: dataIndex > startIndex);
    }

    protected override void PrepareListItemWithIndex(T item, int newIndex, int oldIndex)
    {
        if (newIndex < 0 || newIndex >= TotalItemCount || !dataTracker.Remove(oldIndex, out var slot))
            return;
        item.SetItemDataIndex(newIndex);
        SetItemData(item, newIndex);
        dataTracker[newIndex] = slot;
        PlaceBeside(item, isBelow: newIndex > oldIndex);
        scrollView.InvalidateBounds();
    }

    private void PlaceBeside(T item, bool isBelow)
    {
        if (!dataTracker.TryGetValue(item.ItemDataIndex + (isBelow ? -1 : 1), out var slot))
            return;
        var neighbour = itemPool[slot];
        item.Transform.LocalPosition = neighbour.Transform.LocalPosition
            + Vector3.UnitY * (isBelow ? -neighbour.GetHeight() : item.GetHeight());
    }

    /// <summary>A row has grown or shrunk: those below it follow.</summary>
    public void PlaceBelow(T item)
    {
        for (var index = item.ItemDataIndex + 1; dataTracker.TryGetValue(index, out var slot); index++)
            PlaceBeside(itemPool[slot], isBelow: true);
        scrollView.InvalidateBounds();
    }

    /// <summary>However the view was moved: by a finger, a flick, the wheel or a new entry.</summary>
    protected override void LateUpdate()
    {
        var at = scrollView.Panel.ClipOffset;
        if (at == seenAt)
            return;
        seenAt = at;
        CheckUnitsAndRepopulate();
    }

    protected override void CheckUnitsAndRepopulate()
    {
        if (poolSize >= TotalItemCount || dataTracker.Count == 0)
            return;
        // The rows show neighbouring entries, so the ends are found by counting.
        for (var moves = 0; moves < poolSize; moves++)
        {
            var top = itemPool[dataTracker[dataTracker.Keys.Min()]];
            var bottom = itemPool[dataTracker[dataTracker.Keys.Max()]];
            if (top.ItemDataIndex > 0 && top.IsVisible() && !bottom.IsVisible())
                PrepareListItemWithIndex(bottom, top.ItemDataIndex - 1, bottom.ItemDataIndex);
            else if (bottom.ItemDataIndex < TotalItemCount - 1 && bottom.IsVisible() && !top.IsVisible())
                PrepareListItemWithIndex(top, bottom.ItemDataIndex + 1, top.ItemDataIndex);
            else
                break;
        }
    }

    /// <summary>Scrolls as little as shows the lower edge of a widget.</summary>
    public void ShowBottomOf(Widget widget)
    {
        scrollView.Panel.UpdateAnchors();
        var region = scrollView.Panel.FinalRegion;
        var bottom = Widget.BoxOf(widget.Transform, scrollView.Transform).Bottom;
        if (bottom < region.Bottom)
            scrollView.MoveRelative(Vector3.UnitY * (region.Bottom - bottom));
        else if (bottom > region.Top)
            scrollView.MoveRelative(Vector3.UnitY * (region.Top - bottom));
    }
}
