/*
 * Keeps one mission container per event and is the way in for requests, server answers and screen
 * queries about event missions. Initialize creates containers for the seasons that are on;
 * GetOrAdd adds one when an answer arrives for another event. A request goes through
 * CreateListTask, and its answer through SyncMissions, which updates the container and then tells
 * the listeners. Subclasses replace the seasons, containers and tasks. Queries for an event
 * without a container give null, false or an empty list.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>Missions by event.</summary>
public class EventContentMissionObject : IAccountPart
{
    private readonly OrderedDictionary<long, EventContentMissionContainer> eventContentMissionContainerDict = [];

    public void Initialize()
    {
        eventContentMissionContainerDict.Clear();
        // Several seasons can name the same event, and Add throws on a duplicate key, hence the
        // check. These containers start with toasts off until their first list has arrived.
        foreach (var season in GetActivatedMissionEventContentSeasonInfos().ToList())
            if (!HasMissionContainer(season.EventContentId))
                eventContentMissionContainerDict.Add(season.EventContentId, GenerateEventContentMissionContainer(season.EventContentId));
    }

    /// <summary>
    /// Leaves no empty book behind: the containers are built anew at once, without claimed ids or
    /// progress.
    /// </summary>
    public void Forget() => Initialize();

    protected virtual EventContentMissionContainer GenerateEventContentMissionContainer(long eventContentId) => new(eventContentId);

    protected virtual IEnumerable<EventContentSeasonInfo> GetActivatedMissionEventContentSeasonInfos() =>
        Seasons(EventContentType.Mission).Where(IsOnNow);

    protected static IEnumerable<EventContentSeasonInfo> Seasons(EventContentType type) =>
        DataManager.Get<EventContentData>()?.SeasonInfos.Where(season => season.EventContentType == type) ?? [];

    /// <summary>
    /// Both ends count, and the end is ExtensionTime, not CloseTime.
    /// </summary>
    protected static bool IsOnNow(EventContentSeasonInfo season) =>
        ServerClock.Now is var now && season.OpenTime <= now && now <= season.ExtensionTime;

    public bool HasMissionContainer(long eventContentId) => eventContentMissionContainerDict.ContainsKey(eventContentId);

    public EventContentMissionContainer? GetEventContentMissionContainer(long eventContentId) =>
        eventContentMissionContainerDict.GetValueOrDefault(eventContentId);

    public IEnumerable<EventContentMissionContainer> GetAllEventContentMissionContainer() => eventContentMissionContainerDict.Values;

    public bool IsComplete(long eventContentId, long missionId) =>
        GetEventContentMissionContainer(eventContentId)?.IsComplete(missionId) == true;

    private EventContentMissionContainer GetOrAdd(long eventContentId)
    {
        if (GetEventContentMissionContainer(eventContentId) is EventContentMissionContainer known)
            return known;
        var container = GenerateEventContentMissionContainer(eventContentId);
        // Unlike a container from Initialize, one made here may show toasts from its first sync,
        // if its content is open.
        container.IsMissionToastReady = true;
        eventContentMissionContainerDict.Add(eventContentId, container);
        return container;
    }

    // Asking the server.

    public void RequestMissionList(long eventContentId, bool showToast)
    {
        // A null task means that there is nothing to ask, so no request is made.
        if (CreateListTask(eventContentId, ReadyForToast(eventContentId, showToast)) is AbstractNetworkTask task)
            NetworkTaskManager.Request(task);
    }

    /// <summary>Ends with the answer, whatever it is.</summary>
    public IEnumerator Co_RequestMissionList(long eventContentId, bool showToast)
    {
        if (CreateListTask(eventContentId, ReadyForToast(eventContentId, showToast)) is not AbstractNetworkTask task)
            yield break;
        yield return NetworkTaskManager.Request(task);
    }

    /// <summary>
    /// The caller's showToast counts just when the event has no container yet. With a container
    /// whose flag is still false, a request with showToast true is sent with false.
    /// </summary>
    private bool ReadyForToast(long eventContentId, bool showToast) =>
        GetEventContentMissionContainer(eventContentId)?.IsMissionToastReady ?? showToast;

    /// <summary>None when there is nothing to ask for.</summary>
    protected virtual AbstractNetworkTask? CreateListTask(long eventContentId, bool showToast) =>
        new MissionListNetworkTask { EventContentId = eventContentId, ShowToast = showToast };

    public virtual void RequestMissionMultipleReward(long eventContentId, MissionCategory category) =>
        NetworkTaskManager.Send(new MissionMultipleRewardNetworkTask { MissionCategory = category, EventContentId = eventContentId });

    // What it says.

    public void OnMissionListResponse(long eventContentId, MissionListResponse response, bool showToast) =>
        SyncMissions(eventContentId, response.ProgressDBs, response.MissionHistoryUniqueIds, response.ClearedOrignalMissionIds, showToast,
            new MissionListResponseMessage());

    protected void SyncMissions(long eventContentId, List<MissionProgressDB>? progressDBs, List<long>? historyIds,
        List<long>? clearedOriginalIds, bool showToast, BaseMessage message)
    {
        // History goes first because it replaces open entries with claimed ones; the progress and
        // the reward switch then reach the entry that stays in the list.
        var container = GetOrAdd(eventContentId);
        container.SyncHistoryDBs(historyIds, true);
        container.SyncProgressDBs(progressDBs, true, showToast);
        // Ids that the container doesn't hold are skipped.
        foreach (var id in clearedOriginalIds ?? [])
            container.Find(id)?.SwitchMissionRewardOnCondition();
        // Set after the sync, so the first list of a container from Initialize raises no toasts
        // for old progress.
        container.IsMissionToastReady = true;
        // Sent last, so that listeners find the container already updated.
        MessagingSystem.Instance.TriggerMessage(message);
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    /// <summary>
    /// Takes in claimed ids without sending messages, so redrawing is left to the caller. With
    /// changeDBList false they are added to the known ones.
    /// </summary>
    public void SyncHistoryDBs(long eventContentId, List<long>? historyIds, bool changeDBList) =>
        GetOrAdd(eventContentId).SyncHistoryDBs(historyIds, changeDBList);

    public void SyncProgressDBs(long eventContentId, List<MissionProgressDB>? progressDBs, bool changeDBList, bool showToast) =>
        GetOrAdd(eventContentId).SyncProgressDBs(progressDBs, changeDBList, showToast);

    // Lists and badges.

    public void RefreshCurrentMissions(long eventContentId, MissionCategory category) =>
        GetEventContentMissionContainer(eventContentId)?.RefreshCurrentMissions(category);

    /// <summary>
    /// Matches the category exactly: unlike RefreshCurrentMissions, All has no special meaning
    /// here, and EventFixed can be asked for.
    /// </summary>
    public IEnumerable<MissionContentBase> GetVisibleMissionContents(long eventContentId, MissionCategory category) =>
        GetEventContentMissionContainer(eventContentId)?.MissionContentList.Where(content => content.Category == category
            && content.IsVisible) ?? [];

    /// <summary>
    /// With All, eventMissionTabCheck true leaves out fixed missions, as the tab does; false counts
    /// them too.
    /// </summary>
    public bool ShowRedDotByCategory(long eventContentId, MissionCategory category, bool eventMissionTabCheck) =>
        GetEventContentMissionContainer(eventContentId)?.ShowRedDotByCategory(category, eventMissionTabCheck) == true;
}
