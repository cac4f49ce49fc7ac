/*
 * Offers sorting rules as tabs and returns the chosen one on OK. `Initialize` decides the layout:
 * without event rules one list is shown, with them an event section stands above one for the
 * remaining rules, and the frame's height is fitted. `OnOpened` then writes the names and selects
 * the starting rule, so it relies on `Initialize` having run. `OnChosen` keeps `chosen` current
 * and makes the two event sections act as one choice. `UIPopup_SortFriend` does the same with a
 * single set of tabs and no layout work.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// Asks for the rule by which a list is sorted. Where an event's currencies are offered, they stand in a section of their own.
/// </summary>
public sealed class UIPopup_Sort : UIBase
{
    /// <summary>
    /// Event rules are recognised by this range, so no other rule may lie between the two, and a
    /// new event rule has to be placed inside it.
    /// </summary>
    private const SortingRule FirstEventRule = SortingRule.EventItem, LastEventRule = SortingRule.EventToken5;

    [Bind] public ZorvButton closeButton = null!;
    [Bind] public ZorvButton okButton = null!;
    [Bind] public ZorvButton cancelButton = null!;
    [Bind] public SceneObject normalSortingRuleRoot = null!;
    [Bind] public SortingRuleTabController normalSortingRuleTabController = null!;
    [Bind] public SceneObject eventSortingRuleRoot = null!;
    [Bind] public ScrollView eventSortingRuleScrollView = null!;
    [Bind] public SortingRuleTabController eventSortingRuleTabController = null!;
    [Bind] public SortingRuleTabController eventNormalSortingRuleTabController = null!;
    [Bind] public Transform eventNormalSortingRuleTitleTransfrom = null!;

    /// <summary>As high as its rows need.</summary>
    [Bind(Optional = true)] public Widget? frame;

    /// <summary>
    /// `LeastHeight` is the lower limit of the frame, and `Margin` is added to what the rows need.
    /// </summary>
    private const float LeastHeight = 600, Margin = 30;
    /// <summary>
    /// The greatest frame height seen so far, which is the one in the layout, as `FitFrame` never
    /// goes above it. It has to be kept because the frame itself shrinks.
    /// </summary>
    private float mostHeight;

    private long? eventContentId;
    private SortingRule initialSortingRule = SortingRule.EventItem, chosen;
    private Action<SortingRule>? okAction;
    /// <summary>
    /// The starting heights of the second section: X holds the Y of its title, Y the Y of its tabs.
    /// </summary>
    private Vector2? sectionPlace;

    public bool IsEventSortingRepositioned { get; private set; }

    private static bool IsEventRule(SortingRule rule) => rule is >= FirstEventRule and <= LastEventRule;

    private static string Text(string key) => ScreenLooks.Localize(key);

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(() => UIManager.Instance.Close(this));
        cancelButton.onClick.Add(() => UIManager.Instance.Close(this));
        okButton.onClick.Add(OnClickOk);
        foreach (var tabs in new[] { normalSortingRuleTabController, eventSortingRuleTabController, eventNormalSortingRuleTabController })
        {
            tabs.Initialize();
            // Each pass of the loop has its own `tabs`, so the handler knows which of the three
            // controllers raised the event.
            tabs.OnChanged += (on, rule) => OnChosen(tabs, on, rule);
        }
    }

    /// <summary>The two sections of an event are one choice.</summary>
    private void OnChosen(SortingRuleTabController tabs, bool on, SortingRule rule)
    {
        // Only a tab that goes on makes a choice. This also ends the chain when the other section
        // is cleared below, as its tabs report going off.
        if (!on)
            return;
        chosen = rule;
        if (ReferenceEquals(tabs, normalSortingRuleTabController))
            return;
        var other = ReferenceEquals(tabs, eventSortingRuleTabController) ? eventNormalSortingRuleTabController
            : eventSortingRuleTabController;
        // Without this a currency and a normal rule could both look selected, while only the later
        // one is in `chosen`.
        other.SetAllValues(false);
    }

    public void Initialize(IReadOnlyList<SortingRule> sortingRuleList, SortingRule initialSortingRule, Action<SortingRule>? okAction,
        long? eventContentId)
    {
        IsEventSortingRepositioned = false;
        this.eventContentId = eventContentId;
        this.initialSortingRule = initialSortingRule;
        this.okAction = okAction;
        var eventRules = sortingRuleList.Where(IsEventRule).ToArray();
        // One event rule is enough to switch to the layout with two sections.
        normalSortingRuleRoot.SetActive(eventRules.Length == 0);
        eventSortingRuleRoot.SetActive(eventRules.Length > 0);
        if (eventRules.Length == 0)
        {
            FitFrame(Offer(normalSortingRuleTabController, sortingRuleList), normalSortingRuleRoot);
            return;
        }
        // The largest float is cut down to `mostHeight`, so the event layout gets the full frame
        // and scrolls within it.
        FitFrame(float.MaxValue, eventSortingRuleRoot);
        var height = Offer(eventSortingRuleTabController, eventRules);
        Offer(eventNormalSortingRuleTabController, [.. sortingRuleList.Where(static rule => !IsEventRule(rule))]);
        // The second section begins where the first one ends.
        var title = eventNormalSortingRuleTitleTransfrom;
        sectionPlace ??= new Vector2(title.LocalPosition.Y, eventNormalSortingRuleTabController.Transform.LocalPosition.Y);
        var first = eventSortingRuleTabController.Transform.LocalPosition.Y - height;
        // Y falls towards the bottom, and the distance between title and tabs is kept. With event
        // tabs at 0 that are 240 high, and a title and tabs that started at -100 and -150, the
        // title goes to -240 and the tabs to -290.
        eventNormalSortingRuleTabController.Transform.LocalPosition =
            eventNormalSortingRuleTabController.Transform.LocalPosition with { Y = first - (sectionPlace.Value.X - sectionPlace.Value.Y) };
        title.LocalPosition = title.LocalPosition with { Y = first };
        // The rows were moved and switched by hand, so the scroll view has to measure its content
        // again.
        eventSortingRuleScrollView.InvalidateBounds();
    }

    private void FitFrame(float rows, SceneObject around)
    {
        if (frame == null || around.GetComponent<Widget>() is not Widget room)
            return;
        mostHeight = Math.Max(mostHeight, frame.Height);
        // Frame minus room is what surrounds the rows. With a frame of 900, a room of 700 and rows
        // of 400, the result is 400 + 200 + 30 = 630; rows of 100 would give 330, which is raised
        // to 600. `Math.Clamp` throws if the upper limit is below the lower one, so the layout's
        // frame has to be at least `LeastHeight` high.
        frame.Height = Math.Clamp(rows + frame.Height - room.Height + Margin, LeastHeight, mostHeight);
        around.GetComponentInChildren<ScrollView>()?.ResetPosition();
    }

    /// <summary>Shows the rows of the offered rules in their order; gives their height.</summary>
    private static float Offer(SortingRuleTabController tabs, IReadOnlyList<SortingRule> rules)
    {
        // Starts from nothing, as the tabs may still show the rules of an earlier call.
        foreach (var tab in tabs.Tabs)
            tab.SceneObject.SetActive(false);
        for (var i = 0; i < rules.Count; i++)
        {
            tabs[rules[i]].SceneObject.SetActive(true);
            // The grid places its children by sibling order, so this is what puts the rows in the
            // caller's order.
            tabs[rules[i]].Transform.SiblingIndex = i;
        }
        // Without a grid the height counts as 0, and the section that follows starts right at the
        // top of these tabs.
        if (tabs.GetComponent<Grid>() is not Grid grid)
            return 0;
        grid.Reposition();
        // Rounds up so that a half-filled row counts: 7 rules at 3 per line make 3 rows. The cast
        // prevents integer division, which would give 2, and `Math.Max` a division by zero.
        return MathF.Ceiling((float)rules.Count / Math.Max(1, grid.MostPerLine)) * grid.Cell.Y;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Hidden tabs get their names as well. They are written on every opening, because the
        // currency names depend on the event that was passed last.
        foreach (var tabs in new[] { normalSortingRuleTabController, eventSortingRuleTabController, eventNormalSortingRuleTabController })
            foreach (var rule in tabs.Keys)
                foreach (var label in tabs[rule].GetComponentsInChildren<Label>(includeInactive: true))
                    label.Text = NameOf(rule, eventContentId);
        // In the event layout the starting rule decides which section gets the selection.
        var shown = !eventSortingRuleRoot.ActiveSelf ? normalSortingRuleTabController
            : IsEventRule(initialSortingRule) ? eventSortingRuleTabController : eventNormalSortingRuleTabController;
        shown.GetComponentInParent<ScrollView>()?.ResetPosition();
        IsEventSortingRepositioned = eventSortingRuleRoot.ActiveInHierarchy;
        // Selects only a rule that has a tab here; the change event then carries it into `chosen`.
        if (shown.Keys.Contains(initialSortingRule))
            shown.SetTab(initialSortingRule);
    }

    /// <summary>What the event calls the currency that the rule stands for.</summary>
    internal static string NameOfCurrency(SortingRule rule, long? eventContentId) =>
        eventContentId is long id
        && DataManager.Need<EventContentData>()
        .TryGetEventCurrencyItemExcel(id, (EventContentItemType)(rule - FirstEventRule), out var item)
            ? DataManager.Need<LocalizeEtcData>().GetName(item.LocalizeEtcId) : "-";

    internal static string NameOf(SortingRule rule, long? eventContentId)
    {
        if (IsEventRule(rule))
            return NameOfCurrency(rule, eventContentId);
        var text = Text($"UI_Sort_{rule}");
        // For this rule the id is used as a conquest season, and the localized text is a format
        // that takes the name of the step. If the season isn't found, the text is returned without
        // filling it in.
        return rule == SortingRule.ConquestStep && eventContentId is long season
            && DataManager.Need<ConquestData>().TryGetConquestEventExcel(season, out var conquest)
            ? string.Format(CultureInfo.CurrentCulture, text, Text(conquest.LocalizeStep ?? "")) : text;
    }

    private void OnClickOk()
    {
        // Reports before closing. The close and cancel buttons skip this, so the caller hears
        // nothing from them.
        okAction?.Invoke(chosen);
        UIManager.Instance.Close(this);
    }

    public override void Sample() =>
        Initialize([SortingRule.Level, SortingRule.StarGrade, SortingRule.Name, SortingRule.School, SortingRule.AttackPower],
            SortingRule.Level, null, null);
}

/// <summary>The same for friends, which have two rules.</summary>
public sealed class UIPopup_SortFriend : UIBase
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public ZorvButton okButton = null!;
    [Bind] public ZorvButton cancelButton = null!;
    [Bind] public FriendSortingRuleTabController tabController = null!;

    private FriendSortingRule initialSortingRule;
    private Action<FriendSortingRule>? okAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(() => UIManager.Instance.Close(this));
        cancelButton.onClick.Add(() => UIManager.Instance.Close(this));
        okButton.onClick.Add(() =>
        {
            // Reads the selected tab at this moment, so no separate field has to follow the
            // changes.
            okAction?.Invoke(tabController.Current);
            UIManager.Instance.Close(this);
        });
        tabController.Initialize();
    }

    /// <summary>
    /// Only stores the values; the tab is selected in `OnOpened`, so this has to be called before
    /// the popup opens.
    /// </summary>
    public void Initialize(FriendSortingRule initialSortingRule, Action<FriendSortingRule>? okAction) =>
        (this.initialSortingRule, this.okAction) = (initialSortingRule, okAction);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        foreach (var rule in tabController.Keys)
            foreach (var label in tabController[rule].GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = ScreenLooks.Localize($"UI_Sort_{rule}");
        tabController.SetTab(initialSortingRule);
    }
}
