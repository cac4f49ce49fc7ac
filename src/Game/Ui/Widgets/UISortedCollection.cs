/*
 * Connects the sort and order buttons of a screen to one abstract Sort. The first asks a popup for
 * a rule and takes that rule's default order; the second keeps the rule and reverses the order. A
 * subclass sorts its collection in Sort and calls ShowSorting itself, since nothing here does.
 */
namespace Zorv.Ui;

/// <summary>A screen that shows a whole collection. Buttons above it tell by which rule it is sorted, and which end comes first.</summary>
public abstract class UISortedCollection : UIBase
{
    [Bind] public Label sortLabelType1 = null!, sortLabelType2 = null!;
    [Bind] public SceneObject sortType1 = null!, sortType2 = null!, descendingIcon = null!, ascendingIcon = null!;
    [Bind] public ZorvButton sortButton = null!, orderButton = null!;

    protected abstract IEnumerable<SortingRule> Rules { get; }

    /// <summary>
    /// Read at every tap, so it must return the choice last made; otherwise the order button would
    /// ask for the same order again.
    /// </summary>
    protected abstract (SortingRule Rule, SortingOrder Order) Sorting { get; }

    protected override void OnCreate()
    {
        base.OnCreate();
        sortButton.onClick.Add(OnClickSort);
        orderButton.onClick.Add(OnClickOrder);
    }

    public void OnClickSort() => UIManager.Instance.OpenAsync<UIPopup_Sort>(popup => popup.Initialize([.. Rules], Sorting.Rule,
        rule => Sort(rule, CharacterSortingService.GetDefaultSortingOrder(rule, false)), null));

    public void OnClickOrder() => Sort(Sorting.Rule, SortingService.Opposite(Sorting.Order));

    public abstract void Sort(SortingRule rule, SortingOrder order);

    protected void ShowSorting(SortingRule rule, SortingOrder order)
    {
        ascendingIcon.SetActive(order == SortingOrder.Ascending);
        descendingIcon.SetActive(order == SortingOrder.Descending);
        sortType1.SetActive(rule == SortingRule.StarGrade);
        sortType2.SetActive(rule != SortingRule.StarGrade);
        sortLabelType1.Key = sortLabelType2.Key = $"UI_Sort_{rule}";
    }
}
