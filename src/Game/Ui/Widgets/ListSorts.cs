/*
 * Sort and filter controls for five kinds of list: items, craft materials, recipes, equipment and
 * furniture. Each `Initialize` stores its filter, if it has one, and then hands the list, the
 * rules, the callback and the starting choice to `Begin`. The rest answers the shared base:
 * `Arrange` gives the list to display, `Choice` packs the current rule, order and filter for
 * saving, and `Ask` lets a popup change the filter. `Hidden` links them, since the popup's answer
 * goes in through `Hide` and `Arrange` and `Choice` read it.
 */
namespace Zorv.Ui;

public sealed class UIItemSort : UIFilteredListSort<ItemObject, ItemFilter>
{
    /// <summary>
    /// When false, `Choice` gives null instead of something to save.
    /// </summary>
    private bool isWillSaveData;

    public ItemFilter ItemFilter { get => Hidden; set => Hidden = value; }

    /// <summary>
    /// The filter and the save flag are set before `Begin`, so that `Arrange` and `Choice` can't
    /// meet the values of an earlier list from there on.
    /// </summary>
    public void Initialize(List<ItemObject> items, IReadOnlyList<SortingRule> sortingList,
        Action<List<ItemObject>, SortingRule>? sortAction, SortingRule startRule, SortingOrder startOrder, ItemFilter itemFilter,
        bool isWillSaveData)
    {
        Hidden = itemFilter;
        this.isWillSaveData = isWillSaveData;
        Begin(items, sortingList, sortAction, startRule, startOrder);
    }

    protected override ClientSaveData? Choice =>
        isWillSaveData ? new ItemInventorySortingSaveData1 { SortingRule = SortingRule, SortingOrder = SortingOrder, ItemFilter = Hidden }
        : null;

    /// <summary>
    /// Filters first, then sorts only what is left. `Sort` takes the local variable by reference,
    /// so `allItems` still refers to the whole list and a wider filter can bring items back.
    /// </summary>
    protected override List<ItemObject> Arrange()
    {
        var list = ItemSortingService.ApplyFilter(Hidden, allItems);
        ItemSortingService.Sort(SortingRule, SortingOrder, ref list);
        return list;
    }

    /// <summary>
    /// The popup answers with what to show, while `Hidden` keeps what to leave out, hence the
    /// complement. If All were 0b111 and 0b101 were chosen, 0b010 would be hidden; with all chosen,
    /// nothing is. The mask drops bits outside All.
    /// </summary>
    protected override void Ask(UIPopup_Filter popup) => popup.InitializeForItem(Hidden, chosen => Hide(ItemFilter.All & ~chosen));
}

/// <summary>Materials of the workshop, which sorts them apart for each of its two crafts.</summary>
public sealed class UICraftSort : UIFilteredListSort<AssetObjectBase, CraftFilter>
{
    /// <summary>
    /// Decides only under which type the choice is saved; filtering and sorting are the same for
    /// both crafts.
    /// </summary>
    private CraftType craftType;

    public CraftFilter CraftFilter { get => Hidden; set => Hidden = value; }

    public void Initialize(CraftType type, List<AssetObjectBase> items, IReadOnlyList<SortingRule> sortingList,
        Action<List<AssetObjectBase>, SortingRule>? sortAction, SortingRule startRule, SortingOrder startOrder, CraftFilter craftFilter)
    {
        craftType = type;
        Hidden = craftFilter;
        Begin(items, sortingList, sortAction, startRule, startOrder);
    }

    protected override ClientSaveData Choice
    {
        get
        {
            // Each craft has its own save type, so one doesn't overwrite the other's choice. Any
            // value but Craft takes the second type.
            MaterialSortingSaveData choice = craftType == CraftType.Craft ? new CraftSortingSaveData1()
                : new ShiftingCraftSortingSaveData1();
            choice.SortingRule = SortingRule;
            choice.SortingOrder = SortingOrder;
            choice.CraftFilter = Hidden;
            return choice;
        }
    }

    protected override List<AssetObjectBase> Arrange()
    {
        var list = CraftSortingService.ApplyFilter(Hidden, allItems);
        CraftSortingService.Sort(SortingRule, SortingOrder, ref list);
        return list;
    }

    protected override void Ask(UIPopup_Filter popup) => popup.InitializeForCraft(Hidden, chosen => Hide(CraftFilter.All & ~chosen));
}

public sealed class UIShiftingCraftRecipeSort : UIFilteredListSort<ShiftingCraftRecipeExcelInfo, ShiftingCraftRecipeFilter>
{
    public ShiftingCraftRecipeFilter RecipeFilter { get => Hidden; set => Hidden = value; }

    public void Initialize(List<ShiftingCraftRecipeExcelInfo> items, IReadOnlyList<SortingRule> sortingList,
        Action<List<ShiftingCraftRecipeExcelInfo>, SortingRule>? sortAction, SortingRule startRule, SortingOrder startOrder,
        ShiftingCraftRecipeFilter recipeFilter)
    {
        Hidden = recipeFilter;
        Begin(items, sortingList, sortAction, startRule, startOrder);
    }

    protected override ClientSaveData Choice =>
        new ShiftingCraftRecipeSortingSaveData1 { SortingRule = SortingRule, SortingOrder = SortingOrder, RecipeFilter = Hidden };

    protected override List<ShiftingCraftRecipeExcelInfo> Arrange()
    {
        var list = CraftSortingService.ApplyFilter(Hidden, allItems);
        CraftSortingService.Sort(SortingRule, SortingOrder, ref list);
        return list;
    }

    /// <summary>To the player the order of display is the usual one, as by id elsewhere.</summary>
    protected override string RuleName =>
        SortingRule == SortingRule.DisplayOrder ? ScreenLooks.Localize("UI_Sort_UniqueId") : base.RuleName;

    /// <summary>
    /// Turns the chosen kinds into the hidden ones, as the item filter does.
    /// </summary>
    protected override void Ask(UIPopup_Filter popup) =>
        popup.InitializeForShiftingCraftRecipe(Hidden, chosen => Hide(ShiftingCraftRecipeFilter.All & ~chosen));
}

/// <summary>Equipment has no categories, so its filter stays hidden.</summary>
public sealed class UIEquipmentSort : UIFilteredListSort<EquipmentObject, EquipmentFilter>
{
    public EquipmentFilter EquipmentFilter { get => Hidden; set => Hidden = value; }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Comes after the base has set itself up, so that this setting is the last.
        SetActiveFilter(false);
    }

    public void Initialize(List<EquipmentObject> items, IReadOnlyList<SortingRule> sortingList,
        Action<List<EquipmentObject>, SortingRule>? sortAction, SortingRule startRule, SortingOrder startOrder,
        EquipmentFilter equipmentFilter)
    {
        Hidden = equipmentFilter;
        Begin(items, sortingList, sortAction, startRule, startOrder);
    }

    protected override ClientSaveData Choice =>
        new EquipmentSortingSaveData { SortingRule = SortingRule, SortingOrder = SortingOrder, EquipmentFilter = Hidden };

    protected override List<EquipmentObject> Arrange()
    {
        // No filter is applied here. The field itself goes in by reference, so the sorted list
        // replaces the earlier order, and the caller receives the list this control holds.
        EquipmentSortingService.Sort(SortingRule, SortingOrder, ref allItems);
        return allItems;
    }

    /// <summary>
    /// Here the answer is kept as it comes, without a complement, and the same answer again does
    /// nothing.
    /// </summary>
    protected override void Ask(UIPopup_Filter popup) => popup.InitializeForEquipment(Hidden, chosen =>
    {
        if (chosen != Hidden)
            Hide(chosen);
    });
}

/// <summary>
/// Built on the base without a filter, so it has nothing to hide and no popup to ask.
/// </summary>
public sealed class UIFurnitureSort : UIListSort<FurnitureObject>
{
    [Bind] public Label sortLabel = null!;
    [Bind] public Label orderLabel = null!;

    public void Initialize(List<FurnitureObject> items, IReadOnlyList<SortingRule> sortingList,
        Action<List<FurnitureObject>, SortingRule>? sortAction, SortingRule startRule, SortingOrder startOrder) =>
        Begin(items, sortingList, sortAction, startRule, startOrder);

    protected override ClientSaveData Choice => new FurnitureSortingSaveData { SortingRule = SortingRule, SortingOrder = SortingOrder };

    /// <summary>
    /// Sorts the held list itself and returns it, as equipment does.
    /// </summary>
    protected override List<FurnitureObject> Arrange()
    {
        FurnitureSortingService.Sort(SortingRule, SortingOrder, ref allItems);
        return allItems;
    }

    protected override void ShowChoice()
    {
        base.ShowChoice();
        sortLabel.Text = RuleName;
        // The key is made from the name of the enumeration's member, so renaming a member also
        // changes which text is looked up.
        orderLabel.Text = ScreenLooks.Localize($"UI_Order_{SortingOrder}");
    }
}
