/*
 * Finds stages and their rewards, and works out the neighbours of a stage in display order, the
 * rewards to show and the data for parcel tooltips. Raw rows and built infos live in separate
 * dictionaries, and an info exists only for a stage that preprocessing could match with rewards
 * and a season. Rewards hang on a reward id that several stages can share, so the tooltip data
 * first maps each reward id back to its stages.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

public partial class EventContentData
{
    public bool TryGetStageExcel(long uniqueId, out EventContentStageExcel stageExcel) =>
        stageExcelDic.TryGetValue(uniqueId, out stageExcel);

    public bool TryGetStageInfo(long uniqueId, [NotNullWhen(true)] out EventContentStageInfo? stageInfo) =>
        stageInfoDic.TryGetValue(uniqueId, out stageInfo);

    /// <summary>
    /// The id is that of a reward group, the EventContentStageRewardId of a stage row, not the
    /// stage's own id.
    /// </summary>
    public bool TryGetStageReward(long uniqueId, [NotNullWhen(true)] out List<EventContentStageRewardExcel>? stage) =>
        stageRewardExcelDic.TryGetValue(uniqueId, out stage);

    /// <summary>
    /// Previous and next are the same walk in opposite orders. With displays 1, 2 and 3, the stage
    /// before 2 is found by walking 3, 2, 1 and taking what follows 2.
    /// </summary>
    public bool TryGetPrevDisplayStageInfo(long uniqueId, IEnumerable<CampaignStageHistoryDB> stageHistoryList,
        [NotNullWhen(true)] out EventContentStageInfo? stageInfo) =>
        TryGetNeighbour(uniqueId, stageHistoryList, stages => stages.OrderByDescending(stage => stage.StageDisplay), out stageInfo);

    public bool TryGetNextDisplayStageInfo(long uniqueId, IEnumerable<CampaignStageHistoryDB> stageHistoryList,
        [NotNullWhen(true)] out EventContentStageInfo? stageInfo) =>
        TryGetNeighbour(uniqueId, stageHistoryList, stages => stages.OrderBy(stage => stage.StageDisplay), out stageInfo);

    /// <summary>Sub-stages that were played are passed over.</summary>
    private bool TryGetNeighbour(long uniqueId, IEnumerable<CampaignStageHistoryDB> histories,
        Func<IEnumerable<EventContentStageInfo>, IEnumerable<EventContentStageInfo>> inOrder,
        [NotNullWhen(true)] out EventContentStageInfo? stageInfo)
    {
        stageInfo = null;
        if (!TryGetStageInfo(uniqueId, out var current))
            return false;
        var played = histories.Select(history => history.StageUniqueId).ToHashSet();
        // Neighbours stay within the same event and difficulty. At either end of the order nothing
        // follows the current stage, and the result is false.
        stageInfo = inOrder(StageInfos.Where(stage => stage.EventContentId == current.EventContentId
            && stage.StageDifficulty == current.StageDifficulty
            && (stage.ContentType != ContentType.EventContentSubStage || !played.Contains(stage.UniqueId))))
            .SkipWhile(stage => stage != current).Skip(1).FirstOrDefault();
        return stageInfo != null;
    }

    public bool TryGetDisplayedStageRewardParcelInfo(long uniqueId, out List<(ParcelInfo Parcel, RewardTag Tag)> ParcelsWithRewardTag)
    {
        // The result tells whether the reward group exists, not whether it shows anything. A group
        // with no displayed row gives true and an empty list, and an unknown group gives false and
        // an empty list.
        var found = TryGetStageReward(uniqueId, out var rewards);
        ParcelsWithRewardTag = [.. (rewards ?? []).Where(row => row.IsDisplayed)
            .Select(row => (new ParcelInfo(row.RewardParcelType, row.RewardId, row.RewardAmount), row.RewardTag))];
        return found;
    }

    public bool TryGetStageTotalRewardInfo(long eventContentId,
        [NotNullWhen(true)] out List<EventContentStageTotalRewardInfo>? stageTotalRewardInfos) =>
        stageTotalRewardInfoDic.TryGetValue(eventContentId, out stageTotalRewardInfos);

    public void GetParcelTooltipData(out Dictionary<(ParcelType, long), List<long>> defaultRewards,
        out Dictionary<(ParcelType, long), List<long>> threeStarRewards, out Dictionary<(ParcelType, long), List<long>> firstClearRewards)
    {
        // Stages of events without a Stage season are left out. If stages 101 and 102 share reward
        // group 7, each displayed row of group 7 is passed on with both ids. A group that no stage
        // uses gets an empty sequence.
        var stages = stageExcelDic.Values.Where(row => ContainType(row.EventContentId, EventContentType.Stage))
            .ToLookup(row => row.EventContentStageRewardId, row => row.Id);
        StageRewardTooltips.Collect(stageRewardExcelDic.SelectMany(group => group.Value.Where(row => row.IsDisplayed)
            .Select(row => (row.RewardTag, row.RewardParcelType, row.RewardId, stages[group.Key]))), out defaultRewards,
            out threeStarRewards, out firstClearRewards);
    }
}
