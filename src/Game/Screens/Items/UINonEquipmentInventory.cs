/*
 * Shows the player's items as a grid, with details and a way to use the chosen one. Refresh
 * collects the items and gives them to UIItemSort, whose result comes back through OnSort; that
 * builds new entries, settles the choice and refills the grid. Select marks an entry, and
 * SelectItem brings the side panels in line with it. Answers to using or crafting arrive as
 * messages and lead to Refresh again, with isResetScroll telling OnSort whether to start at the
 * top or keep the choice. Another screen can narrow the list through Initialized.
 */
namespace Zorv.Screens;

/// <summary>The player's bag: her items, what each is, and the way to use it.</summary>
public sealed class UINonEquipmentInventory : UIBase
{
    private const int columnCount = 5;

    [Bind] public UIItemSort UIItemSort = null!;
    [Bind] public UINonEquipmentUse UIUse = null!;
    [Bind] public SceneObject UINonUse = null!;
    [Bind] public InventoryScrollViewController ScrollView = null!;
    [Bind] public UINonEquipmentInfo ItemInfo = null!;
    [Bind] public SceneObject ItemEmptyIndicator = null!;
    [Bind] public SceneObject NotEmptyIndicator = null!;
    [Bind] public TooltipButton shortcutButton = null!;
    [Bind(Optional = true)] public SceneObject? inventoryEmptyLabel;
    [Bind(Optional = true)] public ZorvButton? tierUpButton;

    /// <summary>Only what turns into something the player chooses or draws. It lasts until the screen closes.</summary>
    public bool onlyShowCanUseItem;

    /// <summary>Comes first then.</summary>
    public ItemObject? selectedItem;

    private InventoryScrollItemInfo? curSelected;
    /// <summary>
    /// Holds for one pass: false makes the next OnSort keep choice and position, after which OnSort
    /// sets it back to true. A sort that does not come from RefreshAfterUse therefore starts at the
    /// top.
    /// </summary>
    private bool isResetScroll;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<ItemConsumeResponseMessage>(message => RefreshAfterUse(message.Response?.UsedItemDB));
        this.Hear<ItemSelectTicketResponseMessage>(message => RefreshAfterUse(message.Response?.UsedItemDB));
        // Here the used stack is not read from the answer, so the chosen one is looked up in the
        // inventory. If it is gone, null makes the list start anew.
        this.Hear<RecipeCraftResponseMessage>(_ =>
            RefreshAfterUse(Chosen == null ? null : ZorvAccount.Instance.ItemInventory.Find(Chosen.ServerId)?.DB));
        tierUpButton?.onClick.Add(OpenTierUp);
    }

    private ItemObject? Chosen => curSelected?.AssetObject as ItemObject;

    private void OpenTierUp()
    {
        if (Chosen is ItemObject box)
            UIManager.Instance.OpenAsync<UIGachaBoxTierUp>(popup => popup.Set(box.ServerId));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        isResetScroll = true;
    }

    /// <summary>
    /// Only stores the two values. They take effect in Refresh and OnSort, so this has to be called
    /// before the screen fills its list.
    /// </summary>
    public void Initialized(ItemObject selectedItem, bool onlyShowCanUseItem) =>
        (this.selectedItem, this.onlyShowCanUseItem) = (selectedItem, onlyShowCanUseItem);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        Refresh();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // selectedItem may stay set, since OnSort heeds it only together with this flag.
        onlyShowCanUseItem = false;
    }

    /// <summary>What is left of a stack stays chosen; after the last one the list begins anew.</summary>
    private void RefreshAfterUse(ItemDB? rest)
    {
        isResetScroll = rest == null;
        Refresh();
    }

    public override void Refresh()
    {
        var items = ZorvAccount.Instance.ItemInventory.GetItemListWithGrouping();
        var choice = ClientSaveDataRepository.Instance.Get<ItemInventorySortingSaveData1>();
        // Keeps only items whose use leads to a gacha group or a recipe.
        if (onlyShowCanUseItem)
            items.RemoveAll(static item => item.ItemExcel.UsingResultParcelType is not (ParcelType.GachaGroup or ParcelType.Recipe));
        UIItemSort.SetActiveFilter(!onlyShowCanUseItem);
        // The narrowed view ignores the saved filter and saves nothing, so the player's own choice
        // is still there next time. Sorting rule and order come from the saved choice in both
        // views.
        UIItemSort.Initialize(items, ItemSortingService.ItemInventorySortingList, OnSort, choice.SortingRule, choice.SortingOrder,
            onlyShowCanUseItem ? ItemFilter.None : choice.ItemFilter, isWillSaveData: !onlyShowCanUseItem);
    }

    private void OnSort(List<ItemObject> sortedItems, SortingRule sortingRule)
    {
        // Matches by kind and puts the given object itself in place of the listed one. With A, B,
        // C and a given item of kind B the list becomes given, A, C, of the same length. If the
        // kind is not listed, the order stays.
        if (onlyShowCanUseItem && selectedItem is ItemObject first
            && sortedItems.Find(item => item.UniqueId == first.UniqueId) is ItemObject same)
            sortedItems = [first, .. sortedItems.Where(item => !ReferenceEquals(item, same))];
        var isEmpty = sortedItems.Count == 0;
        NotEmptyIndicator.SetActive(!isEmpty);
        ItemEmptyIndicator.SetActive(isEmpty);
        Utility.SetActive(inventoryEmptyLabel, isEmpty);
        var entries = sortedItems.ConvertAll(static item => new InventoryScrollItemInfo(item, false, item.UniqueId));
        // An empty list clears the choice. Otherwise a reset takes the first entry, and a refresh
        // after use looks for the one chosen before, since all entries are new objects.
        if (isEmpty)
            Select(null);
        else if ((isResetScroll ? entries[0] : FindAgain(entries)) is InventoryScrollItemInfo chosen)
            Select(chosen);
        ScrollView.ClearItems();
        ScrollView.AddItems(InventoryScrollInfo.Rows(entries, columnCount));
        // In the remaining case the list is left where it was, so the player can use one item
        // several times without searching for it again.
        if (isResetScroll || isEmpty)
            ScrollView.ResetScroll();
        isResetScroll = true;
    }

    /// <summary>
    /// A stack that counts for others is a copy. Of stacks that differ only in their end, the one that was chosen stays so.
    /// </summary>
    private InventoryScrollItemInfo? FindAgain(List<InventoryScrollItemInfo> entries)
    {
        // The server id finds the very same stack. If it is not listed, another stack of the same
        // kind is taken. With nothing chosen before, both searches fail and the result is null.
        var before = curSelected;
        return entries.Find(entry => entry.AssetObject!.ServerId == before?.AssetObject?.ServerId)
            ?? entries.Find(entry => entry.UniqueId == before?.UniqueId);
    }

    private void Select(InventoryScrollItemInfo? entry)
    {
        // Unmarked first, so that selecting the current entry again leaves it marked.
        if (curSelected != null)
            curSelected.IsSelect = false;
        if (entry != null)
            entry.IsSelect = true;
        curSelected = entry;
        SelectItem(entry?.AssetObject as ItemObject);
    }

    private void SelectItem(ItemObject? item)
    {
        ItemInfo.SetData(item);
        // Tickets that only other screens take are consumables, too.
        var isUsable = item is { Category: ItemCategory.Consumable, ItemExcel.UsingResultParcelType: not ParcelType.None };
        // Exactly one of the two panels is active, and Init runs only with an item that can be
        // used.
        UIUse.SceneObject.SetActive(isUsable);
        UINonUse.SetActive(!isUsable);
        if (isUsable)
            UIUse.Init(item!);
        // CanOpen is false for null too, so the button disappears along with the choice.
        Utility.SetActive(tierUpButton, UIGachaBoxTierUp.CanOpen(item));
        shortcutButton.SceneObject.SetActive(item != null);
        shortcutButton.ParcelKey = item == null ? ParcelKeyPair.Empty : new ParcelKeyPair(ParcelType.Item, item.UniqueId);
    }

    public void OnClickItem(InventoryScrollItemInfo item)
    {
        if (ReferenceEquals(item, curSelected))
            return;
        Select(item);
        // Only the marks have changed, so the rows are redrawn and not built again.
        ScrollView.Refresh();
    }

    /// <summary>A filter that hides the item is taken off, and the player told so.</summary>
    public void MoveTo(ItemObject itemObject, Action? onMoveFinished)
    {
        // Goes straight to the item if it has a filter bit that the current filter lacks: item 2
        // and filter 0 give 2 & ~0 = 2, not zero. Item 2 and filter 2 give 0 and lead to the steps
        // below.
        if ((ItemSortingService.GetFilter(itemObject) & ~UIItemSort.ItemFilter) != 0)
        {
            GoTo(itemObject);
            onMoveFinished?.Invoke();
            return;
        }
        var choice = ClientSaveDataRepository.Instance.Get<ItemInventorySortingSaveData1>();
        choice.ItemFilter = ItemFilter.None;
        // Saved before Refresh, which reads the filter from the repository. GoTo has to come after
        // Refresh, because it searches the rows built there.
        ClientSaveDataRepository.Instance.Save(choice);
        Refresh();
        GoTo(itemObject);
        // Here the callback is handed to the popup, whereas the direct way above calls it at once.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("FilterHasBeenCleared", onMoveFinished));
    }

    private void GoTo(ItemObject target)
    {
        // Searches row by row for the server id, and cells may be null. Without a match neither
        // choice nor position changes.
        for (var row = 0; row < ScrollView.Count; row++)
        {
            if (Array.Find(ScrollView.Item(row)!.InventoryItems,
                entry => entry?.AssetObject?.ServerId == target.ServerId) is not InventoryScrollItemInfo found)
                continue;
            OnClickItem(found);
            ScrollView.MoveToIndex(row, false, 8);
            return;
        }
    }

    public override void Sample() => SampleAccount.Fill();

    /// <summary>On a thing with which everything can be done.</summary>
    public override void SampleOpened()
    {
        if (ScrollView.SelectMany(static row => row.InventoryItems)
            .FirstOrDefault(static entry => UIGachaBoxTierUp.CanOpen(entry?.AssetObject as ItemObject)) is InventoryScrollItemInfo box)
            OnClickItem(box);
    }
}
