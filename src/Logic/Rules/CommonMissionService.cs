namespace Zorv.Rules;

/// <summary>Missions of all kinds: where one is found, what must come before it, and when its progress no longer counts.</summary>
public static class CommonMissionService
{
    public static MissionInfo? GetMissionInfo(long missionUniqueId) =>
        DataManager.Get<MissionData>() is MissionData missions && DataManager.Get<EventContentData>() is EventContentData events
        ? missions.Get(missionUniqueId) ?? events.Get(missionUniqueId) ?? DataManager.Get<MiniGameData>()?.Get(missionUniqueId) : null;

    /// <summary>0 for a mission that belongs to no event.</summary>
    public static long GetEventContentId(MissionInfo mission) => mission switch
    {
        EventContentMissionInfo ofEvent => ofEvent.EventContentId,
        MiniGameMissionInfo ofGame => ofGame.EventContentId,
        _ => 0,
    };

    public static bool ClearPreMissionsInHistory(IEnumerable<long>? historyIds, IEnumerable<long>? preMissionIds) =>
        preMissionIds.IsNullOrEmpty() || (!historyIds.IsNullOrEmpty() && preMissionIds.All(historyIds.Contains));

    /// <summary>False for what is unknown.</summary>
    public static bool IsOutOfDate(MissionProgressDB? missionProgressDB, DailyResetCount? dailyResetCount, bool isRewardable) =>
        missionProgressDB != null && dailyResetCount != null && GetMissionInfo(missionProgressDB.MissionUniqueId) is MissionInfo mission
            && IsOutOfDate(mission, missionProgressDB.StartTime, dailyResetCount.UpdateDate, isRewardable);

    /// <summary>Rewards of an event can still be taken while the event is extended.</summary>
    public static bool IsOutOfDate(MissionInfo? data, DateTime startTime, DateTime serverTime, bool isRewardable) => data switch
    {
        null => true,
        { ResetType: MissionResetType.Weekly } => !TimeService.DatesAreInTheSameWeek(startTime, serverTime),
        { ResetType: MissionResetType.Daily } => !TimeService.IsSameDay(startTime, serverTime),
        EventContentMissionInfo mission when isRewardable => mission.EventContentExtensionDate <= serverTime,
        MiniGameMissionInfo mission when isRewardable => mission.EventContentExtensionDate <= serverTime,
        _ => data.EndDate <= serverTime,
    };
}
