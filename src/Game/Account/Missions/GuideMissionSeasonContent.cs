namespace Zorv.Accounts;

/// <summary>A season of guide missions that this player takes part in.</summary>
public sealed class GuideMissionSeasonContent(GuideMissionSeasonInfo seasonInfo, GuideMissionSeasonDB db)
{
    private bool isChecking;

    public GuideMissionSeasonDB SeasonDB { get; private set; } = db;

    /// <summary>Once the season before is cleared, it stays so.</summary>
    public bool IsPreseasonClear { get; private set; }

    public bool NeedsRefresh { get; private set; } = true;

    public GuideMissionSeasonInfo SeasonInfo { get; } = seasonInfo;

    public void SetDB(GuideMissionSeasonDB db)
    {
        SeasonDB = db;
        NeedsRefresh |= !IsPreseasonClear;
    }

    public bool CheckPreSeasonClear()
    {
        if (!NeedsRefresh || isChecking)
            return IsPreseasonClear;
        // Seasons that name each other in a circle are never cleared.
        isChecking = true;
        var missions = ZorvAccount.Instance.Mission;
        var before = missions.GuideMissionSeasonContents.Find(content => content.SeasonDB.SeasonId == SeasonInfo.PreSeasonId);
        IsPreseasonClear = SeasonInfo.PreSeasonId == 0
            || (before != null && before.CheckPreSeasonClear() && missions.IsGuideMissionClear(before.SeasonInfo));
        isChecking = false;
        NeedsRefresh = false;
        return IsPreseasonClear;
    }

    public bool IsClearAll =>
        DataManager.Need<MissionData>().GetGuideMissionsBySeason(SeasonInfo.Id)
        .All(static mission => ZorvAccount.Instance.Mission.HistoryIds.Contains(mission.Id));
}
