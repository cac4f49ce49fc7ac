namespace Zorv.Accounts;

/// <summary>Where the answers of the map calls go: the campaign, one event, or the stages of the story.</summary>
public interface IStrategyMapState
{
    /// <summary>One for every stage that was ever played.</summary>
    public List<CampaignStageHistoryDB> StageHistoryDBs { get; }

    public CampaignMainStageSaveDB? MainStageSaveData { get; }

    public CampaignMainStageEndSummary? MainStageEndSummary { get; }

    public List<ParcelInfo>? RetreatRewardParcels { get; set; }

    /// <summary>The object on the map that the last answer names, and what lay in it.</summary>
    public Strategy? CampaignStrategyObjectInfo { get; }

    public ParcelInfo? CampaignStrategyObjectReward { get; }

    /// <summary>Stories that the last answer asks to be played.</summary>
    public List<long>? ScenarioIds { get; }

    /// <summary>`touched` is the object on the map that this move took or switched, with what lay in it.</summary>
    public void SyncMainStageSaveData(CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol, Strategy? touched,
        List<ParcelInfo>? touchedRewards);

    public void CacheStrategyObject(Strategy? strategy, List<ParcelInfo>? rewards);

    public void CacheScenarioIds(List<long>? scenarioIds);

    public void ClearMainStageSaveData();
}
