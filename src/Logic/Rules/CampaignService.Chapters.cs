/*
 * Answers whether a chapter's reward can be claimed. Stars are summed over the stages the chapter
 * lists for a difficulty, then held against the required count and the record of earlier claims;
 * ShowRedDot asks this for chapters with a cleared stage.
 */
namespace Zorv.Rules;

// A chapter rewards the sum of its stages' stars, once for each difficulty.
public static partial class CampaignService
{
    /// <summary>
    /// Extra stages add nothing. An unknown chapter, a missing stage list and a null history all
    /// give 0.
    /// </summary>
    public static long GetChapterStarCount(IEnumerable<CampaignStageHistoryDB>? histories, long chapterId, StageDifficulty difficulty) =>
        DataManager.Need<CampaignData>().GetChapterInfo(chapterId)?.GetNonExtraStageIds(difficulty) is { } stages
            ? histories?.Where(history => stages.Contains(history.StageUniqueId)).Sum(static history => history.BestStarRecord) ?? 0 : 0;

    public static bool IsChapterRewared(IEnumerable<CampaignChapterClearRewardHistoryDB>? rewards, long chapterId, StageDifficulty difficulty) =>
        rewards?.Any(reward => reward.ChapterUniqueId == chapterId && reward.RewardType == difficulty) == true;

    /// <summary>
    /// Reaching the count exactly is enough: 20 stars meet a requirement of 20.
    /// </summary>
    public static bool CanReceiveChapterReward(IEnumerable<CampaignChapterClearRewardHistoryDB>? rewards, IEnumerable<CampaignStageHistoryDB>? histories, long chapterId, StageDifficulty difficulty) =>
        DataManager.Need<CampaignData>().GetChapterInfo(chapterId)?.GetChapterRewardInfo(difficulty) is { } reward
            && GetChapterStarCount(histories, chapterId, difficulty) >= reward.CampaignChapterStar && !IsChapterRewared(rewards, chapterId, difficulty);

    /// <summary>
    /// Looks at Normal and Hard only; a reward waiting on another difficulty doesn't show.
    /// </summary>
    public static bool ShowRedDot(IReadOnlyCollection<CampaignStageHistoryDB>? histories, IReadOnlyCollection<CampaignChapterClearRewardHistoryDB>? rewards) =>
        (histories ?? []).Where(static history => history.IsClearedEver).Select(static history => history.ChapterUniqueId).Distinct()
            .Any(chapter => CanReceiveChapterReward(rewards, histories, chapter, StageDifficulty.Normal) || CanReceiveChapterReward(rewards, histories, chapter, StageDifficulty.Hard));
}
