/*
 * Tells which seasons an event has and which of them are open at a server time the caller passes
 * in. Lookups by event and type go straight to a dictionary, while the queries by time scan
 * SeasonInfos with the static window checks. Those checks share four times of a season, expected
 * in the order exposed, open, close, extension, which ValidateSeasons looks over.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Seasons: which features an event has, and what is open now. Every window includes its start and not its end.</summary>
public partial class EventContentData
{
    /// <summary>The menu rows of event -1 serve every event without a row of its own.</summary>
    private const long AnyEvent = -1;

    public bool TryGetSeasonInfo(long eventContentId, EventContentType eventContentType,
        [NotNullWhen(true)] out EventContentSeasonInfo? eventContentSeasonInfo) =>
        seasonInfos.TryGetValue((eventContentId, eventContentType), out eventContentSeasonInfo);

    public bool ContainType(long eventContentId, EventContentType eventContentType) =>
        seasonInfos.ContainsKey((eventContentId, eventContentType));

    /// <summary>
    /// Say a season is exposed on day 1, opens on day 3, closes on day 10 and is extended to day
    /// 12. On day 2 it is exposed and activated. On day 5 it is activated, playable and rewardable.
    /// On day 11 it is no longer playable, but still activated and rewardable.
    /// </summary>
    public static bool IsEventBeforehandExposed(EventContentSeasonInfo seasonInfo, DateTime serverTime) =>
        TimeService.Between(serverTime, seasonInfo.BeforehandExposedTime, seasonInfo.OpenTime);

    public static bool IsEventActivated(EventContentSeasonInfo seasonInfo, DateTime serverTime) =>
        TimeService.Between(serverTime, seasonInfo.BeforehandExposedTime, seasonInfo.ExtensionTime);

    public static bool IsEventPlayable(EventContentSeasonInfo seasonInfo, DateTime serverTime) =>
        TimeService.Between(serverTime, seasonInfo.OpenTime, seasonInfo.CloseTime);

    public static bool IsEventRewardable(EventContentSeasonInfo seasonInfo, DateTime serverTime) =>
        TimeService.Between(serverTime, seasonInfo.OpenTime, seasonInfo.ExtensionTime);

    /// <summary>An event stands there once for each of its seasons.</summary>
    public bool TryGetRewardableSeasonIds(DateTime serverTime, out List<long> eventContentIds)
    {
        eventContentIds = [.. TryGetRewardableSeasons(serverTime).Select(season => season.EventContentId)];
        return eventContentIds.Count > 0;
    }

    /// <summary>
    /// The filter runs anew each time the result is enumerated. With no open season the sequence is
    /// empty, not null.
    /// </summary>
    public IEnumerable<EventContentSeasonInfo> TryGetRewardableSeasons(DateTime serverTime) =>
        SeasonInfos.Where(season => IsEventRewardable(season, serverTime));

    public bool TryGetPlayableSeasonIds(DateTime serverTime, EventContentType eventContentType, out HashSet<long> eventContentIds)
    {
        // Only seasons of the asked type count, and the set keeps an event's id once however many
        // of its seasons match.
        eventContentIds = [.. SeasonInfos.Where(season => season.EventContentType == eventContentType
            && IsEventPlayable(season, serverTime)).Select(season => season.EventContentId)];
        return eventContentIds.Count > 0;
    }

    public bool TryGetOriginalEventContentId(long eventContentId, out long originalEventContentId)
    {
        // The first season found for the event decides, whatever its type. An unknown event gives
        // 0 and false, so the return value is needed to tell it from an event whose original id is
        // 0.
        var season = SeasonInfos.FirstOrDefault(season => season.EventContentId == eventContentId);
        originalEventContentId = season?.OriginalEventContentId ?? 0;
        return season != null;
    }

    /// <summary>The sub-event of a main event.</summary>
    public EventContentSeasonInfo? GetSubEventSeasonInfo(long eventContentId) =>
        SubEventSeasonInfos.FirstOrDefault(season => season.MainEventId == eventContentId);

    public bool TryGetSubEventEntranceItemId(long eventContentId, out long uniqueId) =>
        SubEventSeasonByEntranceItemId.TryGetValue(eventContentId, out uniqueId);

    public bool TryGetEventContentSpecialOperation(long eventContentId,
        [NotNullWhen(true)] out EventContentSpecialOperationInfo? specialOperationInfo) =>
        specialOperationInfos.TryGetValue(eventContentId, out specialOperationInfo);

    /// <summary>
    /// The event's own row wins, and the shared row is asked only when there is none. The type has
    /// to match in both: event 800 with Shop tries (800, Shop), then (-1, Shop).
    /// </summary>
    public bool TryGetLobbyMenuExcel(EventContentSeasonInfo seasonInfo, out EventContentLobbyMenuExcel excel) =>
        lobbyMenuExcelDic.TryGetValue((seasonInfo.EventContentId, seasonInfo.EventContentType), out excel)
        || lobbyMenuExcelDic.TryGetValue((AnyEvent, seasonInfo.EventContentType), out excel);

    public bool TryGetSpoilerPopupExcel(long eventContentId, out EventContentSpoilerPopupExcel excel) =>
        spoilerPopupExcelDic.TryGetValue(eventContentId, out excel);
}
