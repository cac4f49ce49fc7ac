namespace Zorv.Rules;

public static partial class CampaignService
{
    /// <summary>What lies on a stage's map to be taken once; none when it has been taken.</summary>
    public static ParcelInfo? FindObtainableStrategyReward(IEnumerable<StrategyObjectHistoryDB>? histories, long stageId) =>
        histories?.Any(history => history.StrategyObjectId == stageId) != true
        && DataManager.Need<CampaignData>().TryGetStrategyObject(stageId, out var row)
            ? new ParcelInfo(row.StrategyRewardParcelType, row.StrategyRewardID, row.StrategyRewardAmount) : null;
}
