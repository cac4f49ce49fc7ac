namespace Zorv.Accounts;

/// <summary>What the player has reached in the stages of the campaign, or of one event, and the strategy map under way there.</summary>
public abstract class StageProgress : IStrategyMapState
{
    protected virtual bool IsOfEvent => false;

    /// <summary>One for every stage that was ever played.</summary>
    public List<CampaignStageHistoryDB> StageHistoryDBs { get; protected set; } = [];

    /// <summary>What was taken from maps and lies there only once.</summary>
    public List<StrategyObjectHistoryDB> StrategyObjectHistoryDBs { get; protected set; } = [];

    public CampaignMainStageSaveDB? MainStageSaveData { get; private set; }

    public CampaignMainStageEndSummary? MainStageEndSummary { get; private set; }

    /// <summary>What the player keeps of a map that was lost or left.</summary>
    public List<ParcelInfo>? RetreatRewardParcels { get; set; }

    public Strategy? CampaignStrategyObjectInfo { get; private set; }

    public ParcelInfo? CampaignStrategyObjectReward { get; private set; }

    /// <summary>Stories that the last answer asks to be played.</summary>
    public List<long>? ScenarioIds { get; private set; }

    /// <summary>The stage list scrolls to it, plays its animation and sets it back to 0.</summary>
    public long LatestClearStageId { get; set; }

    public CampaignStageHistoryDB? GetHistory(long stageId) => StageHistoryDBs.Find(history => history.StageUniqueId == stageId);

    public bool IsClearedEver(long stageId) => GetHistory(stageId)?.IsClearedEver == true;

    public bool IsFirstClear(CampaignStageHistoryDB newHistory) => newHistory.IsClearedEver && !IsClearedEver(newHistory.StageUniqueId);

    /// <summary>`isClear` is false when only the number of plays has changed.</summary>
    public void SyncHistory(CampaignStageHistoryDB? history, bool isClear)
    {
        if (history == null)
            return;
        var at = StageHistoryDBs.FindIndex(known => known.StageUniqueId == history.StageUniqueId);
        if (at < 0)
        {
            StageHistoryDBs.Add(history);
            LatestClearStageId = history.StageUniqueId;
            return;
        }
        if (isClear)
            LatestClearStageId = StageHistoryDBs[at].BestStarRecord == history.BestStarRecord ? 0 : history.StageUniqueId;
        StageHistoryDBs[at] = history;
    }

    /// <summary>Comes before the stage's history: afterwards nothing is a first clear any more.</summary>
    public void SyncMainStageSaveData(CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol, Strategy? touched,
        List<ParcelInfo>? touchedRewards)
    {
        MainStageSaveData = saveData;
        if (saveData != null)
            RefreshCampaignMainstageEndSummary(saveData, sessionKey, protocol);
        CacheStrategyObject(touched, touchedRewards);
    }

    private void RefreshCampaignMainstageEndSummary(CampaignMainStageSaveDB saveData, SessionKey? sessionKey, Protocol protocol)
    {
        MainStageEndSummary = CampaignMainStageEndSummary.Create(saveData, sessionKey, protocol, IsFirstClear, IsOfEvent);
        if (MainStageEndSummary == null)
            RetreatRewardParcels = null;
        else if (!MainStageEndSummary.IsWin)
            RetreatRewardParcels = [.. MainStageEndSummary.Rewards.Values.SelectMany(static parcels => parcels)];
        if (MainStageEndSummary is { IsFirstClear: true } summary)
            ReportFirstClear(summary.StageId);
    }

    protected virtual void ReportFirstClear(long stageId)
    {
    }

    public void CacheStrategyObject(Strategy? strategy, List<ParcelInfo>? rewards)
    {
        CampaignStrategyObjectInfo = strategy;
        CampaignStrategyObjectReward = rewards?.FirstOrDefault();
    }

    /// <summary>What lies on a map only once is the player's when the map is won.</summary>
    public void KeepTakenObject(CampaignMainStageEndSummary ended)
    {
        if (CampaignService.FindObtainableStrategyReward(StrategyObjectHistoryDBs, ended.StageId) is ParcelInfo box
            && ended.Rewards.GetValueOrDefault(RewardTag.StrategyObject) is List<ParcelInfo> taken
                && taken.Exists(parcel => parcel.Key == box.Key))
            StrategyObjectHistoryDBs.Add(new StrategyObjectHistoryDB { StrategyObjectId = ended.StageId });
    }

    public void ClearMainStageSaveData()
    {
        MainStageSaveData = null;
        MainStageEndSummary = null;
    }

    public void CacheScenarioIds(List<long>? scenarioIds) => ScenarioIds = scenarioIds;
}
