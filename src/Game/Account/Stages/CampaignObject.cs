/*
 * Holds the player's campaign progress as the server last sent it, on top of what StageProgress
 * keeps for stages. Sync replaces the histories as a whole, while the smaller sync methods update
 * single records between such answers. Questions about chapter rewards are passed with the current
 * lists to CampaignService, so their answers follow each sync. Forget empties it all.
 */
namespace Zorv.Accounts;

/// <summary>What the player has reached in the campaign.</summary>
public sealed class CampaignObject : StageProgress, IAccountPart
{
    /// <summary>
    /// May be null, after an answer without it or after Forget; SyncChapterClearRewardHistory then
    /// makes the list.
    /// </summary>
    private List<CampaignChapterClearRewardHistoryDB>? campaignChapterClearRewardHistoryDBList;

    /// <summary>The stage selection clears it when it is done with it.</summary>
    public CampaignSubStageSaveDB? SubStageSaveData { get; set; }

    public CampaignTutorialStageSaveDB? TutorialStageSaveData { get; private set; }

    public DailyResetCountDB? DailyResetCountDB { get; private set; }

    /// <summary>
    /// Server time at which DailyResetCountDB was last taken over, and the only hint to its day. A
    /// count of 3 reads as 3 until the clock is on another day, then as 0 without a new answer.
    /// </summary>
    private DateTime countedAt;

    /// <summary>The record names no day, and a map may be played over four.</summary>
    public long HealsOfToday => TimeService.IsSameDay(countedAt, ServerClock.Now)
        ? DailyResetCountDB?.ResetCount?.GetValueOrDefault(ResetContentType.StarategyMapHeal) ?? 0 : 0;

    /// <summary>Which the player has chosen or is playing.</summary>
    public CampaignStageInfo? CurStageInfo { get; set; }

    public void Forget()
    {
        // An empty answer clears the histories and the daily count by the same path as a real one;
        // the lines after it clear what Sync doesn't touch.
        Sync(new CampaignListResponse());
        ClearMainStageSaveData();
        CacheStrategyObject(null, null);
        CacheScenarioIds(null);
        RetreatRewardParcels = null;
        SubStageSaveData = null;
        TutorialStageSaveData = null;
        CurStageInfo = null;
        LatestClearStageId = 0;
    }

    public void Sync(CampaignListResponse response)
    {
        campaignChapterClearRewardHistoryDBList = response.CampaignChapterClearRewardHistoryDBs;
        StageHistoryDBs = response.StageHistoryDBs ?? [];
        StrategyObjectHistoryDBs = response.StrategyObjecthistoryDBs ?? [];
        SyncDailyResetCount(response.DailyResetCountDB);
    }

    /// <summary>
    /// The record and its time must change together, so set the record through here.
    /// </summary>
    public void SyncDailyResetCount(DailyResetCountDB? dailyResetCountDB)
    {
        DailyResetCountDB = dailyResetCountDB;
        countedAt = ServerClock.Now;
    }

    public void SyncSubStageSaveData(CampaignSubStageSaveDB? saveData) => SubStageSaveData = saveData;

    public void SyncTutorialStageSaveData(CampaignTutorialStageSaveDB? saveData) => TutorialStageSaveData = saveData;

    public void SyncChapterClearRewardHistory(CampaignChapterClearRewardHistoryDB? history)
    {
        if (history != null)
            (campaignChapterClearRewardHistoryDBList ??= []).Add(history);
    }

    public bool CanReceiveChapterReward(long chapterId, StageDifficulty difficulty) =>
        CampaignService.CanReceiveChapterReward(campaignChapterClearRewardHistoryDBList, StageHistoryDBs, chapterId, difficulty);

    public bool IsChapterRewared(long chapterId, StageDifficulty difficulty) =>
        CampaignService.IsChapterRewared(campaignChapterClearRewardHistoryDBList, chapterId, difficulty);

    public bool ShowRedDot => CampaignService.ShowRedDot(StageHistoryDBs, campaignChapterClearRewardHistoryDBList);

    protected override void ReportFirstClear(long stageId)
    {
        // Nothing is reported for a stage whose row is missing or names no event. IsAlive is asked
        // before Instance is used.
        if (DataManager.Get<CampaignData>()?.GetStage(stageId)?.FirstClearReportEventName is { Length: > 0 } name
            && PlatformServiceManager.IsAlive)
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent(name,
                new() { ["user_id"] = $"{ZorvAccount.Instance.AccountInfo.AccountServerId}" });
    }
}
