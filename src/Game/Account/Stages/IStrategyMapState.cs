namespace Zorv.Accounts;

/// <summary>Where the answers of the map calls go: the campaign, one event, or the stages of the story.</summary>
public interface IStrategyMapState
{
    public List<ParcelInfo>? RetreatRewardParcels { get; set; }

    /// <summary>`touched` is the object on the map that this move took or switched, with what lay in it.</summary>
    public void SyncMainStageSaveData(CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol, Strategy? touched,
        List<ParcelInfo>? touchedRewards);

    public void CacheScenarioIds(List<long>? scenarioIds);
}
