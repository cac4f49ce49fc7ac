/*
 * Keeps the guide seasons that the server has reported and the tab chosen in each, and answers
 * when a season runs for this player and whether it is cleared. RequestGuideMissionSeasons sends
 * the question, and SyncGuideMissionSeasons merges an answer into the season list that FindSeason
 * searches. Login counts and start dates come from those records, while the season's limits come
 * from MissionData, so the end date needs both. The mission list and the red dot build on helpers
 * that the rest of the class uses too, such as OpenFirst and AnyToClaim.
 */
namespace Zorv.Accounts;

// Seasons of guide missions: they begin when the player does, and open tab by tab.
public sealed partial class MissionObject
{
    public List<GuideMissionSeasonContent> GuideMissionSeasonContents { get; } = [];

    /// <summary>The tabs outlive a new day: the player's choice of a tab stays.</summary>
    public List<GuideMissionTabActivationCache> GuideMissionTabActivationCaches { get; } = [];

    private GuideMissionSeasonContent? FindSeason(long seasonId) =>
        GuideMissionSeasonContents.Find(content => content.SeasonDB.SeasonId == seasonId);

    public void RequestGuideMissionSeasons(bool showToast) =>
        NetworkTaskManager.Send(new GuideMissionSeasonListNetworkTask { ShowToast = showToast });

    /// <summary>
    /// A known season keeps its content object and only gets the new record, so references to it
    /// stay valid. An unknown one is added only if the tables have a row for it. Seasons that the
    /// answer leaves out stay in the list.
    /// </summary>
    public void SyncGuideMissionSeasons(GuideMissionSeasonListResponse? response)
    {
        foreach (var record in response?.GuideMissionSeasonDBs ?? [])
            if (FindSeason(record.SeasonId) is GuideMissionSeasonContent known)
                known.SetDB(record);
            else if (DataManager.Need<MissionData>().TryGetGuideSeason(record.SeasonId, out var season))
                GuideMissionSeasonContents.Add(new(season, record));
        // Starts only when the whole answer is merged, and also covers seasons that the answer did
        // not mention, even if it was null.
        foreach (var content in GuideMissionSeasonContents)
            content.CheckPreSeasonClear();
    }

    /// <summary>-1 when the server hasn't told of the season.</summary>
    public long GetGuideMissionLoginCount(long seasonId) => FindSeason(seasonId)?.SeasonDB.LoginCount ?? -1;

    public DateTime GetGuideMissionStartDate(long seasonId) => FindSeason(seasonId)?.SeasonDB.StartDate ?? DateTime.MinValue;

    /// <summary>The player's own end: some days after the start, but never after the season's.</summary>
    public DateTime GetGuideMissionEndDate(long seasonId)
    {
        if (FindSeason(seasonId) is not GuideMissionSeasonContent content
            || !DataManager.Need<MissionData>().TryGetGuideSeason(seasonId, out var season))
            return DateTime.MinValue;
        // An ExpiryDate of 0 sets no personal limit, so the player's season has no end here.
        if (season.ExpiryDate == 0)
            return DateTime.MaxValue;
        // With a start on 1 March and an ExpiryDate of 7, the own end is 8 March at the same time
        // of day. If the season closes on 5 March, that date wins.
        var own = content.SeasonDB.StartDate.AddDays(season.ExpiryDate);
        return own < season.EndDate ? own : season.EndDate;
    }

    /// <summary>
    /// For a season that the server hasn't reported, the end is DateTime.MinValue, which lies
    /// before any real start.
    /// </summary>
    public bool IsGuideMissionActivated(long seasonId, DateTime serverTime) =>
        DataManager.Need<MissionData>().TryGetGuideSeason(seasonId, out var season)
        && TimeService.Between(serverTime, season.StartDate, GetGuideMissionEndDate(seasonId));

    /// <summary>
    /// Creates the entry on first use, so even reading the current tab adds one. Entries are
    /// matched by season Id, not by the info object passed in.
    /// </summary>
    private GuideMissionTabActivationCache TabsOf(GuideMissionSeasonInfo seasonInfo)
    {
        var tabs = GuideMissionTabActivationCaches.Find(cache => cache.SeasonInfo.Id == seasonInfo.Id);
        if (tabs == null)
            GuideMissionTabActivationCaches.Add(tabs = new(seasonInfo));
        return tabs;
    }

    public long GetGuideMissionCurrentTab(GuideMissionSeasonInfo seasonInfo) => TabsOf(seasonInfo).CurrentTab;

    public void SetGuideMissionCurrentTab(GuideMissionSeasonInfo seasonInfo, long tabNumber) => TabsOf(seasonInfo).CurrentTab = tabNumber;

    public void RefreshCurrentMissions(GuideMissionSeasonInfo? seasonInfo)
    {
        if (seasonInfo != null)
            CurrentMissionContent = [.. OpenFirst(GetVisibleMissionContents(MissionCategory.GuideMission)
                .Where(content => content.SeasonId == seasonInfo.Id)).ThenBy(static content => content.DisplayOrder)];
    }

    /// <summary>The missions without a tab stand for the whole season.</summary>
    public bool IsGuideMissionClear(GuideMissionSeasonInfo? seasonInfo) => seasonInfo != null
        && DataManager.Need<MissionData>().GetGuideMissionsBySeason(seasonInfo.Id).Where(static mission => mission.TabNumber == 0)
        .All(mission => HistoryIds.Contains(mission.Id));

    public bool ShowGuideMissionArchiveRedDot()
    {
        if (!ZorvAccount.Instance.OpenCondition.IsAvailable(OpenConditionContent.EventPermanent))
            return false;
        var now = ServerClock.Now;
        // The season ids are gathered into a set first, because the test below runs mission by
        // mission.
        var active = GuideMissionSeasonContents.Where(content => content.IsPreseasonClear && content.SeasonInfo.IsArchiveOpen(now))
            .Select(static content => content.SeasonDB.SeasonId).ToHashSet();
        return AnyToClaim(content => content.Category == MissionCategory.GuideMission && active.Contains(content.SeasonId)
            && content.IsActive);
    }
}
