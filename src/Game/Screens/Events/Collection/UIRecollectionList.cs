/*
 * Lists the recollection scenes of an event whose stories the player has seen, and opens them to
 * be watched again. The screen only hands the event's id to the list controller, which rebuilds
 * the list when it is enabled and when the scenario history is updated. Each unit then works out
 * whether its scene can be watched, is new or still waits for its day. Reruns have ids of their
 * own, so stories, titles and history are looked up under the original event's id where there is
 * one.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The scenes of an event, to be seen again. They stay when the event has closed.</summary>
public sealed class UIRecollectionList : UIBase
{
    [Bind] public UIRecollectionListController listController = null!;

    /// <summary>
    /// Only stores the id and draws nothing, so it has to come before the controller is enabled;
    /// otherwise the old list stays until the next refresh.
    /// </summary>
    public void SetData(long eventContentId) => listController.EventContentId = eventContentId;

    public override IEnumerator Co_Loading()
    {
        // Emptied before loading, so that scenes of an event shown earlier aren't seen meanwhile.
        listController.ClearItems();
        yield return base.Co_Loading();
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Recollection, SampleEvent.Operation) is not EventContentSeasonInfo season)
            return;
        // On the first day one of its scenes has yet to wait.
        season.OpenTime = ServerClock.Now;
        SampleEvent.FillStories(season);
        SetData(season.EventContentId);
    }
}

public sealed class UIRecollectionListController : ScrollViewController<EventContentScenarioExcel>
{
    [Bind] public Label isEmpty = null!;

    public long EventContentId { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        // The message's content isn't used; the list is built anew from the account's history.
        this.Hear<EventContentScenarioGroupHistoryUpdateResponseMessage>(_ => RefreshList());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        RefreshList();
    }

    /// <summary>Those whose story the player has seen.</summary>
    private void RefreshList()
    {
        ClearItems();
        var events = DataManager.Need<EventContentData>();
        // The season is looked up under this run's id, the stories under the original's. If any
        // lookup fails the list stays empty and the notice shows.
        if (events.TryGetSeasonInfo(EventContentId, EventContentType.Recollection, out var season)
            && events.TryGetOriginalEventContentId(EventContentId, out var original)
            && events.TryGetScenario(original, out var stories))
            AddItems(stories.Where(static story => story.IsRecollection && IsKnown(story)));
        isEmpty.SceneObject.SetActive(Count == 0);
        // A season that wasn't found is null, fails the pattern and gets the ordinary event text.
        isEmpty.Text = ScreenLooks.Localize(season is { SpecialOperationEvent: true }
            ? "UI_SpecialOperation_Recollection_None" : "UI_Event_Recollection_None");
        ResetScroll();
    }

    /// <summary>
    /// A condition event of 0 means the story's own event. A story of event 808 is checked under
    /// 808 with condition 0, and under 700 with condition 700. Scenes that fail are left out, not
    /// shown as locked.
    /// </summary>
    private static bool IsKnown(EventContentScenarioExcel story) => ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDB(
        story.ConditionEventContentId != 0 ? story.ConditionEventContentId : story.EventContentId, story.ClearedScenarioGroupId);
}

public sealed class UIRecollectionListUnit : ScrollViewElement<EventContentScenarioExcel>
{
    [Bind] public Label recollectionNumberLabel = null!, titleLabel = null!, summaryLabel = null!, dDayLabel = null!;
    [Bind] public Picture[] cgTextures = [];
    [Bind] public SceneObject horizontalRoot = null!, verticalRoot = null!, isLock = null!, isNew = null!;

    /// <summary>What the lock looks like: for scenes that wait for their day, and for others.</summary>
    [Bind] public SceneObject lockObjects_Date = null!, lockObjects_NoDate = null!;
    [Bind] public ButtonActivator playButton = null!;

    private EventContentScenarioExcel story;
    /// <summary>
    /// Kept from SetData and passed on to the popup at the tap.
    /// </summary>
    private bool hasHistory;

    protected override void OnCreate() => playButton.onClick.Add(() =>
    {
        // Asked again at the tap, as the answer may have changed since SetData.
        if (ZorvAccount.Instance.ScenarioHistory.CanWatchEventScenarioRecollection(story))
            UIManager.Instance.OpenAsync<UIScenarioMode_EpisodePopup>(popup => popup.SetDataEventRecollection(story, hasHistory));
    });

    public override void SetData(EventContentScenarioExcel story)
    {
        this.story = story;
        var (events, stories) = (DataManager.Need<EventContentData>(), ZorvAccount.Instance.ScenarioHistory);
        var original = FirstRunOf(story.EventContentId);
        recollectionNumberLabel.Text = story.RecollectionNumber.ToString("D2", CultureInfo.InvariantCulture);
        titleLabel.Text = TitleOf(story);
        summaryLabel.Text = DataManager.Need<LocalizeData>().GetText(story.RecollectionSummaryLocalizeScenarioId);
        horizontalRoot.SetActive(story.IsRecollectionHorizon);
        verticalRoot.SetActive(!story.IsRecollectionHorizon);
        // The layout roots must be switched first: the filter goes by what is active in the
        // hierarchy, so only pictures of the chosen layout get the texture.
        foreach (var picture in cgTextures.Where(static picture => picture.SceneObject.ActiveInHierarchy))
            UIService.SetUITexture(picture, story.RecollectionResource, "");
        // One seen group is enough for the scene to count as watched and lose its new mark.
        hasHistory = story.GetScenarioGroupIdArray().Any(group => stories.AnyEventGroupHistoryDB(original, group));
        var canWatch = stories.CanWatchEventScenarioRecollection(story);
        playButton.IsActive = canWatch;
        isLock.SetActive(!canWatch);
        isNew.SetActive(canWatch && !hasHistory);
        var isOfDay = story.ScenarioConditionType == EventContentScenarioConditionType.DayAfter;
        lockObjects_Date.SetActive(isOfDay);
        lockObjects_NoDate.SetActive(!isOfDay);
        // Days are counted from the opening of the original event's season. Any other condition,
        // or a missing season, leaves the label empty.
        dDayLabel.Text = isOfDay && events.TryGetSeasonInfo(original, EventContentType.Recollection, out var season)
            ? ScreenLooks.Localize("UI_RECOLLECTION_DDAY",
                TimeService.GetNumberOfDaysLeft(ServerClock.Now, season.OpenTime, (int)story.ConditionAmount)) : "";
    }

    /// <summary>An event whose runs all have ids of their own has no season under the first.</summary>
    public static long FirstRunOf(long eventContentId) =>
        DataManager.Need<EventContentData>().TryGetOriginalEventContentId(eventContentId, out var original) && original != 0
            ? original : eventContentId;

    /// <summary>
    /// Order 2 of a rerun of event 808 gives the key Event_Episode_Title_808_2, so all runs share
    /// their titles.
    /// </summary>
    public static string TitleOf(EventContentScenarioExcel story) => ScreenLooks.Localize(
        string.Create(CultureInfo.InvariantCulture, $"Event_Episode_Title_{FirstRunOf(story.EventContentId)}_{story.Order}"));
}
