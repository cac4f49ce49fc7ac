namespace Zorv.Ui;

/// <summary>The bar above a list: one button asks for the rule, one turns the order round, and both show what is chosen.</summary>
public abstract class UISortBar : Behaviour
{
    [Bind] public ZorvButton sortButton = null!;
    [Bind] public ZorvButton orderButton = null!;
    [Bind(Optional = true)] public Label? sortLabelType1;
    [Bind(Optional = true)] public Label? sortLabelType2;

    /// <summary>For the star grade, which has a look of its own; the second is for every other rule.</summary>
    [Bind(Optional = true)] public SceneObject? sortType1;
    [Bind(Optional = true)] public SceneObject? sortType2;
    [Bind] public SceneObject descendingIcon = null!;
    [Bind] public SceneObject ascendingIcon = null!;

    protected IReadOnlyList<SortingRule> sortingList = [];

    public SortingRule SortingRule { get; set; }

    public SortingOrder SortingOrder { get; set; }

    protected virtual long? EventContentId => null;

    protected override void OnCreate()
    {
        sortButton.onClick.Add(OnClickSort);
        orderButton.onClick.Add(() => Sort(SortingRule, SortingService.Opposite(SortingOrder)));
    }

    protected abstract void Sort(SortingRule rule, SortingOrder order);

    /// <summary>A new rule begins in its usual order.</summary>
    private void OnClickSort() => UIManager.Instance.OpenAsync<UIPopup_Sort>(popup =>
        popup?.Initialize(sortingList, SortingRule, rule => Sort(rule, CharacterSortingService.GetDefaultSortingOrder(rule, false)),
            EventContentId));

    protected virtual string RuleName => ScreenLooks.Localize($"UI_Sort_{SortingRule}");

    protected virtual void ShowChoice()
    {
        ascendingIcon.SetActive(SortingOrder == SortingOrder.Ascending);
        descendingIcon.SetActive(SortingOrder == SortingOrder.Descending);
        if (sortType1 != null)
            sortType1.SetActive(SortingRule == SortingRule.StarGrade);
        if (sortType2 != null)
            sortType2.SetActive(SortingRule != SortingRule.StarGrade);
        var name = RuleName;
        foreach (var label in new[] { sortLabelType1, sortLabelType2 })
            if (label != null)
                label.Text = name;
    }
}

/// <summary>Keeps the whole list, and gives it to its screen anew whenever the choice changes. The choice is saved.</summary>
public abstract class UIListSort<T> : UISortBar
{
    protected List<T> allItems = [];
    protected Action<List<T>, SortingRule>? onSort;

    protected void Begin(List<T> items, IReadOnlyList<SortingRule> sortingList, Action<List<T>, SortingRule>? sortAction,
        SortingRule startRule, SortingOrder startOrder)
    {
        allItems = items;
        this.sortingList = sortingList;
        onSort = sortAction;
        Sort(startRule, startOrder);
    }

    protected override void Sort(SortingRule rule, SortingOrder order)
    {
        SortingRule = rule;
        SortingOrder = order;
        if (Choice is ClientSaveData choice)
            ClientSaveDataRepository.Instance.Save(choice);
        var list = Arrange();
        ShowChoice();
        onSort?.Invoke(list, rule);
    }

    /// <summary>Null when it is not to be saved.</summary>
    protected abstract ClientSaveData? Choice { get; }

    /// <summary>What is shown, in its order.</summary>
    protected abstract List<T> Arrange();
}

/// <summary>With a button that asks which categories to show.</summary>
public abstract class UIFilteredListSort<T, TFilter> : UIListSort<T> where TFilter : struct, Enum
{
    [Bind(Optional = true)] public ZorvButton? filterButton;
    [Bind(Optional = true)] public SceneObject? filterOn;
    [Bind(Optional = true)] public SceneObject? filterOff;

    /// <summary>The categories that are hidden.</summary>
    protected TFilter Hidden { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        filterButton?.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_Filter>(popup =>
        {
            if (popup != null)
                Ask(popup);
        }));
    }

    public void SetActiveFilter(bool isActive) => Utility.SetActive(filterButton, isActive);

    protected abstract void Ask(UIPopup_Filter popup);

    /// <summary>The popup answers with what stays. Whatever it didn't offer is hidden from then on.</summary>
    protected void Hide(TFilter hidden)
    {
        Hidden = hidden;
        Sort(SortingRule, SortingOrder);
    }

    protected override void ShowChoice()
    {
        base.ShowChoice();
        var isFiltered = !EqualityComparer<TFilter>.Default.Equals(Hidden, default);
        if (filterOn != null)
            filterOn.SetActive(isFiltered);
        if (filterOff != null)
            filterOff.SetActive(!isFiltered);
    }
}
