/*
 * Shows long lists of owned objects with a small pool of rows that the wrapping grid places again
 * and again. LoadUnit must deliver the row template before SetData, since ResizePool creates no
 * rows without it. SetData fetches the data through GetDataList, grows the pool, sets the index
 * range and has the children placed again. For a placed cell InitializeItem finds the row
 * component, loads the row's own card template if it is missing, and fills the row from cellData.
 * The strip counts its indices upwards from 0, the grid downwards.
 */
namespace Zorv.Ui;

/// <summary>What the lists of owned things share: buttons, a counter, and a few rows that stand for many.</summary>
public abstract class UIAssetObjectList<T, TUnit> : WrapGrid where T : AssetObjectBase where TUnit : Behaviour
{
    [Bind(Optional = true)] public SceneObject? MyRootObject;
    [Bind(Optional = true)] public ZorvButton? FilterButton, SortButton;
    [Bind(Optional = true)] public Label? CardCountText;
    [Bind(Optional = true)] public ZorvButton? CloseButton;

    /// <summary>The template of a row.</summary>
    public string cellUnitPrefPath = "";

    /// <summary>Rows beyond those that the view can show.</summary>
    public int cellBufferSize;

    protected ScrollView? scrollView;
    /// <summary>
    /// Set in OnStart. Until then SetData stores the data and creates rows, but doesn't place the
    /// children, and Open leaves the scroll position alone.
    /// </summary>
    protected bool initialized;
    /// <summary>
    /// Remembers the row component of each cell, so that a cell which is placed repeatedly is
    /// searched once. A failed search isn't remembered.
    /// </summary>
    protected readonly Dictionary<SceneObject, TUnit> units = [];

    private TUnit? unit;
    private Action? onCloseButtonClickCallback, onFilterButtonClickCallback, onSortButtonClickCallback;

    public bool IsMultiSelectable { get; protected set; }

    public List<long> CurSelected { get; protected set; } = [];

    /// <summary>The part of the screen through which the list is seen.</summary>
    public Panel? ScrollPanel => scrollView == null ? null : scrollView.GetComponent<Panel>();

    protected override void OnCreate()
    {
        scrollView = GetComponentInParent<ScrollView>();
        if (FilterButton != null)
            FilterButton.onClick.Add(OnClickFilterButton);
        if (SortButton != null)
            SortButton.onClick.Add(OnClickSortButton);
        if (CloseButton != null)
            CloseButton.onClick.Add(Close);
        // Gives the grid the method that fills a cell; without it rows would be placed but stay
        // without content.
        Placed = InitializeItem;
    }

    protected override void OnStart()
    {
        base.OnStart();
        initialized = true;
        if (scrollView == null)
            return;
        scrollView.DisableDragIfFits = true;
        scrollView.ResetPosition();
    }

    public void LoadUnit(Action? onComplete) => ResourceService.LoadAsync<TUnit>(cellUnitPrefPath, template =>
    {
        unit = template;
        onComplete?.Invoke();
    });

    /// <summary>In the order in which they are shown.</summary>
    protected abstract List<T> GetDataList();

    /// <summary>Rows are only ever added.</summary>
    protected void ResizePool(int most)
    {
        if (cellUnitPrefPath == "" || unit == null)
            return;
        // Without a panel the view counts as 0, and the buffer alone decides the size of the pool.
        var view = ScrollPanel is not Panel panel ? 0 : (int)(scrollView!.Movement == ScrollMovement.Vertical ? panel.Height : panel.Width);
        // With a view of 1000, an ItemSize of 200 and a buffer of 4, 5 + 4 = 9 rows are wanted, or
        // just 6 if most is 6.
        var wanted = Math.Min(most, cellBufferSize + (ItemSize <= 0 ? 0 : view / (int)ItemSize));
        if (wanted <= Transform.ChildCount)
            return;
        // Children of the Transform are what is counted, so anything else placed under it would
        // take the place of a row.
        while (Transform.ChildCount < wanted)
            Utility.InstanceWithTemplate(unit, Transform);
        SortBasedOnScrollMovement();
    }

    /// <summary>
    /// Null for a cell without the row component; InitializeItem then skips that cell.
    /// </summary>
    protected TUnit? UnitOf(SceneObject cell)
    {
        if (!units.TryGetValue(cell, out var found) && cell.GetComponent<TUnit>() is TUnit first)
            units[cell] = found = first;
        return found;
    }

    protected abstract void InitializeItem(SceneObject cell, int wrapIndex, int realIndex);

    public virtual void SetUI()
    {
    }

    protected virtual void ShowCount(int count)
    {
        if (CardCountText != null)
            CardCountText.Text = $"{count}";
    }

    public void SetCallbackListener(Action? onCloseButtonClick, Action? onFilterButtonClick, Action? onSortButtonClick)
    {
        onCloseButtonClickCallback = onCloseButtonClick;
        onFilterButtonClickCallback = onFilterButtonClick;
        onSortButtonClickCallback = onSortButtonClick;
    }

    public virtual void Open()
    {
        if (MyRootObject != null)
            MyRootObject.SetActive(true);
        if (initialized && scrollView != null)
            scrollView.ResetPosition();
    }

    public virtual void Close()
    {
        // Close doesn't hide the root itself but leaves that to the listener. A list that is
        // already hidden ignores the call, so the callback doesn't run again.
        if (MyRootObject == null || MyRootObject.ActiveSelf)
            onCloseButtonClickCallback?.Invoke();
    }

    public void OnClickFilterButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    public void OnClickSortButton() => UIManager.Instance.OpenPopupForUnderConstruction();
}

/// <summary>One card a row.</summary>
public abstract class UIAssetObjectList_1D<T> : UIAssetObjectList<T, UIAssetCard_1DUnit<T>> where T : AssetObjectBase
{
    private List<T> cellData = [];

    protected UIAssetObjectList_1D() => cellBufferSize = 6;

    /// <summary>Without a choice, the first is selected.</summary>
    public void SetData(long selected)
    {
        IsMultiSelectable = false;
        // The choice is made inside Fill because it needs the new cellData, and it must be ready
        // before the rows are placed and read CurSelected.
        Fill(() =>
        {
            CurSelected.Clear();
            // If the first entry has id 42, a selected of 0 gives 42, while a selected of 7 is
            // taken as it is, without a check that the list holds it. Empty data selects nothing.
            if (cellData.Count > 0)
                CurSelected.Add(selected < 1 ? cellData[0].ServerId : selected);
        });
    }

    /// <summary>The given list stays the selection.</summary>
    public void SetData(List<long> selected)
    {
        // No copy is made, so selection messages that arrive later also change the caller's list.
        // The grid, in contrast, copies what it is given.
        CurSelected = selected;
        IsMultiSelectable = true;
        Fill(null);
    }

    private void Fill(Action? select)
    {
        cellData = GetDataList();
        // No upper limit, so a short list still gets a full pool; rows past the data receive a
        // null asset and hide.
        ResizePool(int.MaxValue);
        MinIndex = 0;
        MaxIndex = cellData.Count - 1;
        select?.Invoke();
        if (initialized)
            ResetChildPositions();
        SetUI();
    }

    public override void SetUI()
    {
        if (scrollView != null)
            scrollView.ResetPosition();
        ShowCount(cellData.Count);
    }

    public bool IsSelected(long uid) => CurSelected.Contains(uid);

    protected override void InitializeItem(SceneObject cell, int wrapIndex, int realIndex)
    {
        if (UnitOf(cell) is not UIAssetCard_1DUnit<T> row)
            return;
        if (row.IsUnitLoaded)
            Fill(row, realIndex);
        else
            LoadAndFill(row, realIndex);
    }

    private void LoadAndFill(UIAssetCard_1DUnit<T> row, int index) => row.LoadUnit(() => Fill(row, index));

    private void Fill(UIAssetCard_1DUnit<T> row, int index)
    {
        var asset = index >= 0 && index < cellData.Count ? cellData[index] : null;
        row.UpdateContent(asset, IsMultiSelectable, CurSelected.Contains(asset?.ServerId ?? 0), scrollView);
    }
}

/// <summary>Several cards a row.</summary>
public abstract class UIAssetObjectList_2D<T> : UIAssetObjectList<T, UIAssetCard_2DUnit<T>> where T : AssetObjectBase
{
    /// <summary>
    /// Cards in a full row. It must be at least 1, because Chunk throws on a smaller size.
    /// </summary>
    public int ItemInOneCell = 11;

    private List<List<T>> cellData = [];

    protected UIAssetObjectList_2D() => cellBufferSize = 4;

    public bool IsOpen { get; private set; }

    /// <summary>
    /// Needs at least one row; with no data the index throws, so check TotalDataCount first.
    /// </summary>
    public long First => cellData[0][0].ServerId;

    public int TotalDataCount => cellData.Sum(static row => row.Count);

    /// <summary>
    /// Ids below 1 select nothing here, whereas the strip falls back to its first entry.
    /// </summary>
    public void SetData(long selected) => Fill(selected > 0 ? [selected] : [], false);

    public void SetData(List<long>? selected) => Fill([.. selected ?? []], true);

    private void Fill(List<long> selected, bool isMultiSelect)
    {
        // Set before GetDataList runs, because an override may read the selection while it builds
        // the list, as UIEquipmentChangeList_2D does.
        CurSelected = selected;
        IsMultiSelectable = isMultiSelect;
        // 25 objects become rows of 11, 11 and 3.
        cellData = [.. GetDataList().Chunk(ItemInOneCell).Select(static row => row.ToList())];
        if (cellData.Count < Transform.ChildCount)
        {
            ResetChildPositions();
            if (scrollView != null)
                scrollView.ResetPosition();
        }
        ResizePool(cellData.Count);
        // Three rows span -2 to 0, and InitializeItem turns -2 back into row 2 by negating it.
        MinIndex = 1 - cellData.Count;
        MaxIndex = 0;
        if (initialized)
            ResetChildPositions();
        SetUI();
        if (scrollView != null)
            scrollView.ResetPosition();
    }

    public override void SetUI() => ShowCount(TotalDataCount);

    public override void Open()
    {
        IsOpen = true;
        base.Open();
    }

    public override void Close()
    {
        // Tested before base.Close, whose callback may hide the root and so make the same test
        // fail afterwards.
        if (MyRootObject == null || MyRootObject.ActiveSelf)
            IsOpen = false;
        base.Close();
    }

    /// <summary>Rows count downwards below 0.</summary>
    protected override void InitializeItem(SceneObject cell, int wrapIndex, int realIndex)
    {
        if (UnitOf(cell) is not UIAssetCard_2DUnit<T> row)
            return;
        if (row.IsUnitLoaded)
            Fill(row, -realIndex);
        else
            LoadAndFill(row, -realIndex);
    }

    private void LoadAndFill(UIAssetCard_2DUnit<T> row, int index) => row.LoadUnit(() => Fill(row, index));

    private void Fill(UIAssetCard_2DUnit<T> row, int index) =>
        row.UpdateContent(index >= 0 && index < cellData.Count ? cellData[index] : null, IsMultiSelectable, CurSelected, ItemInOneCell,
            scrollView);
}
