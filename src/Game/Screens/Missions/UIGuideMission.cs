/*
 * Gives the guide mission screen its two kinds of season. UIGuideMission opens tabs by the number
 * of logins, while UIGuideMission_Scenario opens them by a cleared story and stage and lists those
 * conditions for the chosen tab. The base screen calls CountTabs and FindTab when it builds the
 * tabs, IsOpen when it marks them, and OnTabChosen when the player changes tab.
 */
namespace Zorv.Screens;

public sealed class UIGuideMissionTabController : TabController<long>;

/// <summary>A season that opens a tab with each day on which the player comes.</summary>
public sealed class UIGuideMission : GuideMissionScreen
{
    [Bind] public UIGuideMissionTabController tabController = null!;

    protected override TabController<long> TabBar => tabController;

    /// <summary>
    /// With three logins, tabs 1 to 3 are open and tab 4 is not.
    /// </summary>
    protected override bool IsOpen(long tab) => Missions.GetGuideMissionLoginCount(Season.Id) >= tab;

    /// <summary>
    /// The season may have more days than the screen has tabs, so the smaller number counts.
    /// </summary>
    protected override long CountTabs() => Math.Min(DataManager.Need<MissionData>().GetGuideMissionDays(Season.Id), TabBar.Tabs.Length);

    /// <summary>
    /// The newest open tab is chosen: with seven tabs and a maximum of 7, nine logins give 7 and
    /// none gives 1. The inner Max keeps the upper bound at 1 or more, since Clamp throws when it
    /// lies below the lower one.
    /// </summary>
    protected override long FindTab(long loginCount) =>
        Math.Clamp(loginCount, 1, Math.Max(1, Math.Min(Season.MaximumLoginCount, CountTabs())));

    public override void Sample() => Sample(1);
}

public sealed class UIGuideMissionScenarioTabController : TabController<long>;

/// <summary>A season that opens a tab when a story is told or a stage is won. It remembers where the player was.</summary>
public sealed class UIGuideMission_Scenario : GuideMissionScreen
{
    [Bind] public UIGuideMissionScenarioTabController tabController = null!;

    /// <summary>What the chosen tab asks for.</summary>
    [Bind] public UIGuideMissionScenarioOpenCondition[] conditions = [];

    protected override TabController<long> TabBar => tabController;

    private GuideMissionOpenStageConditionInfo? ConditionOf(long tab) =>
        DataManager.Need<MissionData>().TryGetGuideMissionOpenStageConditionInfo(Season.Id, (int)tab, out var condition) ? condition : null;

    /// <summary>
    /// An id of 0 asks for no story and counts as met; IsWon treats stages alike.
    /// </summary>
    private static bool IsTold(GuideMissionOpenStageConditionInfo condition) =>
        condition.ClearScenarioModeId == 0 || ZorvAccount.Instance.ScenarioHistory.Cleared(condition.ClearScenarioModeId);

    private static bool IsWon(GuideMissionOpenStageConditionInfo condition) =>
        condition.ClearStageId == 0 || ZorvAccount.Instance.CampaignInfo.IsClearedEver(condition.ClearStageId);

    /// <summary>
    /// A tab without a condition row stays closed.
    /// </summary>
    protected override bool IsOpen(long tab) =>
        ConditionOf(tab) is GuideMissionOpenStageConditionInfo condition && IsTold(condition) && IsWon(condition);

    protected override long CountTabs() => Math.Min(Season.MaximumLoginCount, TabBar.Tabs.Length);

    /// <summary>
    /// The login count plays no part here; the stored tab is used, held within the tabs that exist.
    /// </summary>
    protected override long FindTab(long loginCount) => Math.Clamp(Missions.GetGuideMissionCurrentTab(Season), 1, Math.Max(1, CountTabs()));

    protected override void OnTabChosen(long tab)
    {
        // Stored at each choice, so that FindTab can return to this tab when the tabs are next
        // built.
        Missions.SetGuideMissionCurrentTab(Season, tab);
        base.OnTabChosen(tab);
        if (ConditionOf(tab) is not GuideMissionOpenStageConditionInfo condition)
            return;
        (string Text, bool IsMet)[] lines =
            [(condition.LockScenarioTextLocalizeCode, IsTold(condition)), (condition.LockStageTextLocalizeCode, IsWon(condition))];
        // Conditions without a text are dropped and the rest move up, so a tab that names just a
        // stage shows it in the first place.
        lines = [.. lines.Where(static line => !string.IsNullOrEmpty(line.Text))];
        // Places beyond the remaining lines are hidden, as the tab chosen before may have filled
        // them.
        for (var i = 0; i < conditions.Length; i++)
        {
            conditions[i].SceneObject.SetActive(i < lines.Length);
            if (i < lines.Length)
                conditions[i].Refresh(lines[i].Text, lines[i].IsMet);
        }
    }

    public override void Sample() => Sample(2);
}

public sealed class UIGuideMissionScenarioOpenCondition : Behaviour
{
    [Bind] public SceneObject lockedImage = null!, openedImage = null!;
    [Bind] public Label openConditionLabel = null!;

    /// <summary>
    /// Both images are set on each call, because the same place serves one tab after another.
    /// </summary>
    public void Refresh(string textKey, bool isOpened)
    {
        openConditionLabel.Text = ScreenLooks.Localize(textKey);
        lockedImage.SetActive(!isOpened);
        openedImage.SetActive(isOpened);
    }
}
