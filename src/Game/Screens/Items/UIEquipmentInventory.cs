/*
 * Shows the stored equipment as a grid with details of the chosen piece. Each opening reads the
 * inventory anew and gives the pieces, together with the saved sorting choice, to UIEquipmentSort,
 * whose result comes back through OnSort. OnSort builds new entries, selects the first and refills
 * the grid. Selection passes through Select alone, which keeps the mark, the details and the
 * shortcut button on the same piece.
 */
namespace Zorv.Screens;

/// <summary>What lies in storage: pieces that no student wears, and what makes them stronger.</summary>
public sealed class UIEquipmentInventory : UIBase
{
    private const int columnCount = 5;

    [Bind] public UIEquipmentSort UIEquipmentSort = null!;
    [Bind] public InventoryScrollViewController ScrollView = null!;
    [Bind] public UIEquipmentInfo ItemInfo = null!;
    [Bind] public SceneObject ItemEmptyIndicator = null!;
    [Bind] public SceneObject NotEmptyIndicator = null!;
    [Bind] public SceneObject StatDisplay = null!;
    [Bind(Optional = true)] public SceneObject? inventoryEmptyLabel;
    [Bind] public TooltipButton shortcutButton = null!;

    /// <summary>
    /// The one entry whose IsSelect is true, or null for an empty list. Entries are made anew by
    /// OnSort, so a reference kept from before a sort matches none of the new ones.
    /// </summary>
    private InventoryScrollItemInfo? curSelected;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        RefreshUI();
    }

    private void RefreshUI()
    {
        var stored = ZorvAccount.Instance.EquipmentInventory.GetList(false, false);
        // Done before sorting, so that bound pieces count neither for the empty state nor as the
        // first choice.
        stored.RemoveAll(static piece => piece.IsBounded);
        var choice = ClientSaveDataRepository.Instance.Get<EquipmentSortingSaveData>();
        UIEquipmentSort.Initialize(stored, EquipmentSortingService.EquipmentInventorySortingList, OnSort, choice.SortingRule,
            choice.SortingOrder, choice.EquipmentFilter);
    }

    private void OnSort(List<EquipmentObject> sortedItems, SortingRule rule)
    {
        var isEmpty = sortedItems.Count == 0;
        ItemEmptyIndicator.SetActive(isEmpty);
        NotEmptyIndicator.SetActive(!isEmpty);
        Utility.SetActive(inventoryEmptyLabel, isEmpty);
        StatDisplay.SetActive(!isEmpty);
        var entries = sortedItems.ConvertAll(static piece => new InventoryScrollItemInfo(piece, false, piece.UniqueId));
        // Marked before the rows are handed over, so no Refresh has to follow as it does in
        // OnClickItem. An empty list gives null, which clears the details.
        Select(entries.FirstOrDefault());
        ScrollView.ClearItems();
        ScrollView.AddItems(InventoryScrollInfo.Rows(entries, columnCount));
        ScrollView.ResetScroll();
    }

    private void Select(InventoryScrollItemInfo? entry)
    {
        // The old mark goes first; in the other order, selecting the same entry again would leave
        // it unmarked.
        if (curSelected != null)
            curSelected.IsSelect = false;
        if (entry != null)
            entry.IsSelect = true;
        curSelected = entry;
        var piece = entry?.AssetObject as EquipmentObject;
        ItemInfo.SetData(piece);
        shortcutButton.SceneObject.SetActive(piece != null);
        shortcutButton.ParcelKey = piece == null ? ParcelKeyPair.Empty : new ParcelKeyPair(ParcelType.Equipment, piece.UniqueId);
    }

    public void OnClickItem(InventoryScrollItemInfo item)
    {
        if (ReferenceEquals(item, curSelected))
            return;
        Select(item);
        ScrollView.Refresh();
    }

    public override void Sample() => SampleAccount.Fill();

    /// <summary>On a piece that can be worn.</summary>
    public override void SampleOpened()
    {
        // Looks at the first cell of each row only. When none fits, the index is -1 and the choice
        // made by OnSort stays.
        var rows = ScrollView.ToList();
        var row = rows.FindIndex(static row =>
            row.InventoryItems[0]?.AssetObject is EquipmentObject piece && !EquipmentService.IsExpCategory(piece.Category));
        if (row < 0)
            return;
        OnClickItem(rows[row].InventoryItems[0]!);
        ScrollView.MoveToIndex(row, false, 0);
    }
}
