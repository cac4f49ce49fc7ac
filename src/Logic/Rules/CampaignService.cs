namespace Zorv.Rules;

/// <summary>Battles on strategy maps.</summary>
public static partial class CampaignService
{
    /// <summary>
    /// The state of a stage that was just entered, before its map is laid out; none for a stage that is played without one.
    /// </summary>
    public static CampaignMainStageSaveDB? CreateStrategySave(long accountServerId, CampaignStageInfo? stageInfo, DateTime createTime,
        IEnumerable<StrategyObjectHistoryDB>? strategyObjectHistoryDBs)
    {
        CampaignMainStageSaveDB? save = stageInfo?.ContentType switch
        {
            ContentType.CampaignMainStage => new CampaignMainStageSaveDB(),
            ContentType.EventContentMainStage => new EventContentMainStageSaveDB(),
            ContentType.StoryStrategyStage => new StoryStrategyStageSaveDB(),
            _ => null,
        };
        if (save == null)
            return null;
        save.AccountServerId = accountServerId;
        save.CreateTime = createTime;
        save.StageUniqueId = stageInfo!.UniqueId;
        if (save.ContentType != ContentType.StoryStrategyStage)
            save.StageEntranceFee = ContentSaveDBService.GetContentStageDataInfo(stageInfo.ContentType, stageInfo.UniqueId).EntranceFee;
        return save;
    }
}
