/*
 * Chooses which category of an event's missions the mission screen shows. Initailize compares the
 * tab elements with the categories found in the event's mission data, hides those without missions
 * and selects the first tab. Every selection, by Initailize or by a click on an element, goes
 * through SwitchTab, which updates the elements and raises TabSwitched for the screen. Red dots
 * are refreshed separately, when the tabs are set up and when a message reports a change.
 */
namespace Zorv.Screens;

/// <summary>The kinds of missions that an event has. With a single one it is a heading in place of tabs.</summary>
public sealed class UIEventMissionTab : Behaviour
{
    [Bind(Optional = true)] public SceneObject? tabGroupSingleObj, tabGroupMultiObj;
    [Bind(Optional = true)] public Label? tabGroupSingleTitle;
    [Bind] public UIEventMissionTabElement[] tabGroupMultiElements = [];

    /// <summary>
    /// A negative id means that Initailize has not run yet, and RefreshRedDot then does nothing.
    /// </summary>
    private long eventContentId = -1;

    public MissionCategory CurrentCategory { get; private set; } = MissionCategory.All;

    public event Action<MissionCategory>? TabSwitched;

    protected override void OnCreate()
    {
        foreach (var element in tabGroupMultiElements)
            element.TabButtonClicked += SwitchTab;
        // Heard while hidden too, so the dots are up to date when the tabs are shown again.
        this.Hear<RedDotChangedMessage>(_ => RefreshRedDot(), evenHidden: true);
    }

    /// <summary>The screen's own list is filled by the tab that this selects.</summary>
    public void Initailize(long eventContentId, UIEventMission uIEventMission)
    {
        this.eventContentId = eventContentId;
        var categories = MissionsOf(uIEventMission).Select(static mission => mission.Category).ToHashSet();
        var first = MissionCategory.All;
        var shown = 0;
        foreach (var element in tabGroupMultiElements)
        {
            // Comes before the check for All, because that tab also needs the screen to work out
            // its red dot.
            element.SetUI(uIEventMission);
            if (element.MissionCategory == MissionCategory.All)
                continue;
            var isThere = categories.Contains(element.MissionCategory);
            element.SceneObject.SetActive(isThere);
            // The count rises only for categories that are there, and the first of them is kept.
            // With missions only in the second and third categories, shown is 2 and All is
            // selected. With one category, shown is 1 and that one is selected. With none, it
            // stays All.
            if (isThere && shown++ == 0)
                first = element.MissionCategory;
        }
        var isMulti = shown > 1;
        // Has to run before the heading is written below, which takes its text from
        // CurrentCategory.
        SwitchTab(isMulti ? MissionCategory.All : first);
        if (tabGroupSingleObj != null && tabGroupMultiObj != null)
        {
            tabGroupSingleObj.SetActive(!isMulti);
            tabGroupMultiObj.SetActive(isMulti);
            if (!isMulti)
                Utility.SetText(tabGroupSingleTitle,
                    ScreenLooks.Localize("UI_MISSION_CONTENT_TAG_" + CurrentCategory.ToString().ToUpperInvariant()));
        }
        // Comes after the groups are switched, since RefreshRedDot gives up while the single
        // heading is active.
        if (isMulti)
            RefreshRedDot();
    }

    /// <summary>
    /// The type of the screen's mission object decides the table: minigame screens read
    /// MiniGameData, the others EventContentData.
    /// </summary>
    private IEnumerable<MissionInfo> MissionsOf(UIEventMission screen) =>
        screen.EventMissionObject is EventContentMiniGameMissionObject
            ? DataManager.Need<MiniGameData>().MissionInfos.Where(mission => mission.EventContentId == eventContentId)
            : DataManager.Need<EventContentData>().EventContentMission.Where(mission => mission.EventContentId == eventContentId);

    public void SwitchTab(MissionCategory category)
    {
        // Set before the event is raised, because the mission screen ignores the argument and
        // reads this property.
        CurrentCategory = category;
        foreach (var element in tabGroupMultiElements)
            element.SwitchTab(category);
        TabSwitched?.Invoke(category);
    }

    public void RefreshRedDot()
    {
        if (eventContentId < 0 || tabGroupSingleObj is { ActiveSelf: true })
            return;
        foreach (var element in tabGroupMultiElements)
            element.RefresTabRedDot(eventContentId);
    }
}

/// <summary>
/// One tab of the strip. A click only reports its category; the look changes when the strip calls
/// SwitchTab on all its elements.
/// </summary>
public sealed class UIEventMissionTabElement : Behaviour
{
    /// <summary>Set in the template.</summary>
    [Authored] private MissionCategory missionCategory = MissionCategory.All;
    [Bind] public ZorvButton tabButton = null!;
    [Bind] public SceneObject tabOnRoot = null!, tabOffRoot = null!, redDotSprite = null!;

    private UIEventMission? uIEventMission;

    public MissionCategory MissionCategory => missionCategory;

    public event Action<MissionCategory>? TabButtonClicked;

    protected override void OnCreate() => tabButton.onClick.Add(() => TabButtonClicked?.Invoke(missionCategory));

    public void SetUI(UIEventMission screen) => uIEventMission = screen;

    public void SwitchTab(MissionCategory category)
    {
        tabOnRoot.SetActive(category == missionCategory);
        tabOffRoot.SetActive(category != missionCategory);
    }

    public void RefresTabRedDot(long eventContentId)
    {
        // Until SetUI has given the screen there are no missions to ask about, and the dot stays
        // as it was.
        if (uIEventMission != null)
            redDotSprite.SetActive(uIEventMission.EventMissionObject.ShowRedDotByCategory(eventContentId, missionCategory, true));
    }
}
