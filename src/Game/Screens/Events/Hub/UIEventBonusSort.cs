/*
 * Lets the player pick one of an event's sorting rules on tabs and hands the choice back through a
 * callback. Initialize stores the callback and the starting rule and dresses the tabs; OnOpened
 * then selects the starting tab, so Initialize has to run first. OK reports the tab that is
 * current at the click, cancel reports nothing, and both close the screen.
 */
namespace Zorv.Screens;

/// <summary>By which coin the students are sorted.</summary>
public sealed class UIEventBonusSort : UIBase
{
    [Bind] public ZorvButton okButton = null!, cancelButton = null!;
    [Bind] public SortingRuleTabController sortingRuleTabController = null!;

    private Action<SortingRule>? okAction;
    private SortingRule initialSortingRule = SortingRule.EventItem;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(() => UIManager.Instance.Close(this));
        okButton.onClick.Add(() =>
        {
            okAction?.Invoke(sortingRuleTabController.Current);
            UIManager.Instance.Close(this);
        });
    }

    public void Initialize(long eventContentId, List<SortingRule> sortingRuleList, SortingRule initialSortingRule, Action<SortingRule> okAction)
    {
        this.okAction = okAction;
        this.initialSortingRule = initialSortingRule;
        // Keys and Tabs are read by the same index and must match in order and length. A rule that
        // sortingRuleList lacks gets its tab hidden.
        for (var i = 0; i < sortingRuleTabController.Keys.Length; i++)
        {
            var (rule, toggle) = (sortingRuleTabController.Keys[i], sortingRuleTabController.Tabs[i]);
            toggle.SceneObject.SetActive(sortingRuleList.Contains(rule));
            foreach (var label in toggle.GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = UIEventBonusChar.CoinName(eventContentId, rule);
        }
        // Has to follow the loop, which settles the tabs that are shown.
        sortingRuleTabController.GetComponent<Grid>()?.Reposition();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        sortingRuleTabController.SetTab(initialSortingRule);
    }

    public override void Sample()
    {
        if (SampleEvent.Season(EventContentType.Stage) is EventContentSeasonInfo season)
            Initialize(season.EventContentId, [SortingRule.EventItem, SortingRule.EventToken1, SortingRule.EventToken2],
                SortingRule.EventItem, static _ => { });
    }
}
