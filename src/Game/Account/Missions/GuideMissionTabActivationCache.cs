namespace Zorv.Accounts;

/// <summary>Which tab of a season to show. A tab that opens meanwhile takes the place of the player's choice.</summary>
public sealed class GuideMissionTabActivationCache
{
    public GuideMissionTabActivationCache(GuideMissionSeasonInfo seasonInfo)
    {
        SeasonInfo = seasonInfo;
        ActiveTabs = [.. OpenTabs()];
        CurrentTabCache = ActiveTabs.Count > 0 ? ActiveTabs[^1] : 1;
    }

    public GuideMissionSeasonInfo SeasonInfo { get; }

    /// <summary>As of the first time that the season was shown.</summary>
    public List<long> ActiveTabs { get; }

    public long CurrentTabCache { get; set; }

    public long CurrentTab
    {
        get => CurrentTabCache = OpenTabs().Except(ActiveTabs).DefaultIfEmpty(CurrentTabCache).Last();
        set => CurrentTabCache = value;
    }

    private IEnumerable<long> OpenTabs()
    {
        var missions = DataManager.Need<MissionData>();
        var account = ZorvAccount.Instance;
        for (var tab = 1; tab <= SeasonInfo.MaximumLoginCount; tab++)
            if (missions.TryGetGuideMissionOpenStageConditionInfo(SeasonInfo.Id, tab, out var condition)
                && (condition.ClearScenarioModeId == 0 || account.ScenarioHistory.Cleared(condition.ClearScenarioModeId))
                && (condition.ClearStageId == 0 || account.CampaignInfo.IsClearedEver(condition.ClearStageId)))
                yield return tab;
    }
}
