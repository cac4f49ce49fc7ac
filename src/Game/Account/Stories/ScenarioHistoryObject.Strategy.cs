/*
 * Keeps the state of the strategy map for story stages, so that the map's calls can treat it like
 * the campaign through IStrategyMapState. An answer stores the save first, and the end summary is
 * then worked out from the stored save. Rewards and stories that the interface passes in are
 * dropped.
 */
namespace Zorv.Accounts;

// Stages of the story that are played on a strategy map. They give nothing and keep no stars.
public sealed partial class ScenarioHistoryObject : IStrategyMapState
{
    public List<CampaignStageHistoryDB> StageHistoryDBs { get; } = [];

    public CampaignMainStageSaveDB? MainStageSaveData { get; private set; }

    public CampaignMainStageEndSummary? MainStageEndSummary { get; private set; }

    public List<ParcelInfo>? RetreatRewardParcels { get; set; }

    public Strategy? CampaignStrategyObjectInfo { get; private set; }

    ParcelInfo? IStrategyMapState.CampaignStrategyObjectReward => null;

    List<long>? IStrategyMapState.ScenarioIds => null;

    public bool IsSkippedStoryStrategy { get; set; }

    public CampaignStageHistoryDB? GetHistory(long stageId) => StageHistoryDBs.Find(history => history.StageUniqueId == stageId);

    public void SyncMainStageSaveData(CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol, Strategy? strategyInfo)
    {
        MainStageSaveData = saveData;
        // The save must be stored before this call, which reads the property. A null save skips
        // it, so an earlier end summary stays until ClearMainStageSaveData or Forget removes it.
        if (saveData != null)
            RefreshCampaignMainstageEndSummary(sessionKey, protocol, false);
        CampaignStrategyObjectInfo = strategyInfo;
    }

    void IStrategyMapState.SyncMainStageSaveData(CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol,
        Strategy? touched, List<ParcelInfo>? touchedRewards) =>
        SyncMainStageSaveData(saveData, sessionKey, protocol, touched);

    void IStrategyMapState.CacheStrategyObject(Strategy? strategy, List<ParcelInfo>? rewards) => CampaignStrategyObjectInfo = strategy;

    public void ClearMainStageSaveData()
    {
        MainStageSaveData = null;
        MainStageEndSummary = null;
    }

    /// <summary>The story's answers bring none.</summary>
    void IStrategyMapState.CacheScenarioIds(List<long>? scenarioIds)
    {
    }

    /// <summary>A stage that was skipped ends as won.</summary>
    public void RefreshCampaignMainstageEndSummary(SessionKey? sessionKey, Protocol protocol, bool forceEnd)
    {
        // Even a forced end needs a save, since the summary takes its stage id from there. A map
        // still under way clears the summary.
        if (MainStageSaveData is not CampaignMainStageSaveDB save || (!forceEnd && !save.IsCampaignEnd()))
        {
            MainStageEndSummary = null;
            RetreatRewardParcels = null;
            return;
        }
        var account = ZorvAccount.Instance.AccountInfo;
        // Old and new values are the same because these stages give no experience. Without a
        // forced end, a save with no EndBattle entry counts as lost, as a null parameter does not
        // equal Win.
        MainStageEndSummary = new()
        {
            IsWin = forceEnd || save.DisplayInfos.Find(static info =>
                info.Type == HexaDisplayType.EndBattle)?.Parameter == (long)CampaignEndBattle.Win,
            StageId = save.StageUniqueId,
            OldLevel = account.Level,
            NewLevel = account.Level,
            OldExp = account.Exp,
            NewExp = account.Exp,
            SessionKey = sessionKey,
            Protocol = protocol,
        };
    }
}
