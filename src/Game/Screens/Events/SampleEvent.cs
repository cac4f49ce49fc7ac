namespace Zorv.Screens;

/// <summary>An event to look at, for pictures of its screens.</summary>
public static class SampleEvent
{
    public const long Fair = 818;

    /// <summary>
    /// The season of a content of the event's next run. Between two runs the calendar has none, so all of that event is moved to its fourth
    /// day.
    /// </summary>
    public static EventContentSeasonInfo? Season(EventContentType type, long originalEventContentId = Fair)
    {
        var now = ServerClock.Now;
        var seasons = DataManager.Need<EventContentData>().SeasonInfos
            .Where(season => season.OriginalEventContentId == originalEventContentId && season.CloseTime > now).ToList();
        if (seasons.Count == 0)
            return null;
        var id = seasons.MinBy(static season => season.OpenTime)!.EventContentId;
        if (seasons.Find(season => season.EventContentId == id && season.OpenTime > now) is EventContentSeasonInfo next)
            Move(id, next.OpenTime - now + TimeSpan.FromDays(3.2));
        return seasons.Find(season => season.EventContentId == id && season.EventContentType == type);
    }

    private static void Move(long id, TimeSpan ahead)
    {
        var events = DataManager.Need<EventContentData>();
        foreach (var season in events.SeasonInfos.Where(season => season.EventContentId == id))
        {
            season.BeforehandExposedTime -= ahead;
            season.OpenTime -= ahead;
            season.CloseTime -= ahead;
            season.ExtensionTime -= ahead;
        }
        foreach (var mission in events.EventContentMission.Where(mission => mission.EventContentId == id))
        {
            mission.StartDate -= ahead;
            mission.EndDate -= ahead;
            mission.EventContentExtensionDate -= ahead;
        }
        foreach (var stage in events.StageInfos.Where(stage => stage.EventContentId == id))
            stage.OpenDate -= ahead;
    }

    /// <summary>Some done, some claimed, some on their way.</summary>
    public static void FillMissions(long eventContentId) => FillMissions(eventContentId, ZorvAccount.Instance.EventContentMission,
        DataManager.Need<EventContentData>().EventContentMission.Where(mission => mission.EventContentId == eventContentId));

    /// <summary>Some are done, some half, some rewarded.</summary>
    public static void FillMissions(long eventContentId, EventContentMissionObject account, IEnumerable<MissionInfo> ofEvent)
    {
        var missions = ofEvent.ToList();
        account.SyncProgressDBs(eventContentId, [.. missions.Select(static (mission, i) => new MissionProgressDB
        {
            MissionUniqueId = mission.Id,
            Complete = i % 3 != 2,
            ProgressParameters = new() { [0] = i % 3 == 2 ? mission.CompleteConditionCount / 2 : mission.CompleteConditionCount },
        })], true, false);
        account.SyncHistoryDBs(eventContentId, [.. missions.Where(static (_, i) => i % 4 == 3).Select(static mission => mission.Id)], true);
    }
}
