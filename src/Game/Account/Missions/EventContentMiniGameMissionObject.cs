/*
 * Adapts the event mission book-keeping to minigames: the base class keeps the containers and
 * syncs the answers, while the overrides here choose the seasons, the container type and the
 * network tasks. A list is asked for when IsOpen agrees, and its answer comes back through
 * OnMissionListResponse into the shared SyncMissions.
 */
namespace Zorv.Accounts;

/// <summary>Missions of minigames, by the event that they belong to.</summary>
public sealed class EventContentMiniGameMissionObject : EventContentMissionObject
{
    protected override EventContentMissionContainer GenerateEventContentMissionContainer(long eventContentId) =>
        new EventContentMiniGameMissionContainer(eventContentId);

    /// <summary>The rhythm game stays when its event is over.</summary>
    protected override IEnumerable<EventContentSeasonInfo> GetActivatedMissionEventContentSeasonInfos() =>
        Seasons(EventContentType.MiniGameRhythm).Concat(Seasons(EventContentType.MiniGameShooting).Where(IsOnNow));

    /// <summary>Every content that the event's seasons name must be open.</summary>
    public static bool IsOpen(long eventContentId)
    {
        // An event without seasons is not open; the count is tested because TrueForAll is true for
        // an empty list.
        var seasons = DataManager.Need<EventContentData>().SeasonInfos.Where(season => season.EventContentId == eventContentId).ToList();
        return seasons.Count > 0 && seasons.TrueForAll(static season =>
            season.OpenConditionContent == OpenConditionContent.None
            || ZorvAccount.Instance.OpenCondition.IsAvailable(season.OpenConditionContent));
    }

    protected override AbstractNetworkTask? CreateListTask(long eventContentId, bool showToast)
    {
        // With null the base class sends no request, and its coroutine ends at once.
        if (!IsOpen(eventContentId))
            return null;
        return new MiniGameMissionListNetworkTask { EventContentId = eventContentId, ShowToast = showToast };
    }

    public override void RequestMissionMultipleReward(long eventContentId, MissionCategory category)
    {
        NetworkTaskManager.Send(new MiniGameMissionMultipleRewardNetworkTask
        {
            MissionCategory = category,
            EventContentId = eventContentId,
        });
    }

    /// <summary>
    /// This answer names no missions with switched rewards, so null is passed and the rewards stay
    /// as they are.
    /// </summary>
    public void OnMissionListResponse(long eventContentId, MiniGameMissionListResponse response, bool showToast) =>
        SyncMissions(eventContentId, response.ProgressDBs, response.MissionHistoryUniqueIds, null, showToast,
            new MiniGameMissionListResponseMessage());
}
