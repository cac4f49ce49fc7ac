/*
 * Turns the outcome of a battle or a map play into stars, and the stars of a chapter into a claim
 * on its reward. A strategy map is judged by its save; a battle by the goals of its event stage,
 * or by the fixed rule of win, speed and survivors when no event stage is found.
 * IncreaseStarCountWithHistoryStarFlag applies the same checks but writes them into the history's
 * flags. The chapter methods then sum BestStarRecord over those histories, compare it with the
 * stars asked for and look for an earlier claim.
 */
namespace Zorv.Rules;

/// <summary>Stars of a stage, the rank of a battle and what a chapter gives for its stars.</summary>
public static partial class CampaignService
{
    /// <summary>On a strategy map: one star for the clear, one for enough S ranks, one for few turns.</summary>
    public static long CalcStarCount(CampaignStageInfo stage, CampaignMainStageSaveDB save, bool cleared)
    {
        var (isCleared, hasRanks, isInTurns) = CalcStrategyStarCount(stage, save, cleared);
        return (isCleared ? 1 : 0) + (hasRanks ? 1 : 0) + (isInTurns ? 1 : 0);
    }

    /// <summary>
    /// The S ranks count even without a clear, the turns don't: an uncleared map with 3 S ranks
    /// where 2 are asked gives one star. Both limits are inclusive, so finishing on the last
    /// allowed turn still earns its star.
    /// </summary>
    public static (bool Cleared, bool HasSRanks, bool IsWithinTurns) CalcStrategyStarCount(CampaignStageInfo stage,
        CampaignMainStageSaveDB save, bool cleared) =>
        (cleared, save.TacticRankSCount >= stage.StarConditionSTacticRackCount,
            cleared && save.CurrentTurn <= stage.StarConditionTurnCount);

    /// <summary>
    /// Content of type None is ranked 0 before the summary is read. A summary without a first group
    /// goes in as 0 heroes and 0 alive.
    /// </summary>
    public static long CalcTacticRank(ContentType contentType, BattleSummary summary) => contentType == ContentType.None ? 0
        : CalcTacticRank(contentType, summary.StageId, summary.IsPlayerWin, summary.EndTime, summary.Group01Summary?.Heroes.Count ?? 0,
            summary.Group01Summary?.AliveCount ?? 0);

    /// <summary>From 0 to 3; 3 is an S.</summary>
    public static long CalcTacticRank(ContentType contentType, long stageId, bool isWin, TimeSpan endTime, int heroCount, int aliveCount)
    {
        // Null means content that is no event campaign, or a stage id that the event data doesn't
        // know; both fall back to the fixed rule.
        if (FindEventStage(contentType, stageId) is not EventContentStageInfo stage)
            return CalcTacticRank(isWin, endTime, heroCount, aliveCount);
        // A battle meant to be lost gives 3 whatever happened. Otherwise each goal met adds 1:
        // with the goals Clear, AllAlive and 120 seconds, a win after 120.9 seconds with one hero
        // down gives 2.
        return stage.IsDefeatBattle ? 3 : stage.StarGoals.Count(goal => IsMet(goal.Key, goal.Value, isWin, endTime, heroCount, aliveCount));
    }

    /// <summary>
    /// Speed counts only with a win, survival also without one: a slow win with everybody alive
    /// gives 2, a lost battle with everybody alive 1.
    /// </summary>
    internal static long CalcTacticRank(bool isWin, TimeSpan endTime, int heroCount, int aliveCount)
    {
        var isAllAlive = IsAllAlive(heroCount, aliveCount);
        return (isWin ? 1 : 0) + (isWin && IsFast(endTime) ? 1 : 0) + (isAllAlive ? 1 : 0);
    }

    private static EventContentStageInfo? FindEventStage(ContentType contentType, long stageId) =>
        StageService.IsEventCampaign(contentType) && DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage) ? stage
        : null;

    /// <summary>
    /// The amount matters to the time goal alone. The time is cut to whole seconds before it is
    /// compared, so 120.9 still meets 120. A goal of another type is never met and adds no star.
    /// </summary>
    internal static bool IsMet(StarGoalType goal, long amount, bool isWin, TimeSpan endTime, int heroCount, int aliveCount) => goal switch
    {
        StarGoalType.AllAlive => IsAllAlive(heroCount, aliveCount),
        StarGoalType.Clear => isWin,
        StarGoalType.ClearTimeInSec => isWin && amount >= (long)endTime.TotalSeconds,
        _ => false,
    };

    /// <summary>
    /// Compares the two numbers and nothing else, so 0 of 0 also counts as all alive.
    /// </summary>
    internal static bool IsAllAlive(int heroCount, int aliveCount) => heroCount == aliveCount;

    /// <summary>
    /// TacticRankClearTime is in milliseconds, unlike the goals of event stages, which are in
    /// seconds.
    /// </summary>
    private static bool IsFast(TimeSpan endTime) => (int)endTime.TotalMilliseconds <= ConstData.CommonData.TacticRankClearTime;

    /// <summary>Stars once earned stay; the result counts those that this battle added.</summary>
    public static long IncreaseStarCountWithHistoryStarFlag(ContentType contentType, CampaignStageHistoryDB history, bool isWin,
        TimeSpan endTime, int heroCount, int aliveCount)
    {
        // Read before the flags change; taken later, the difference returned at the end would be
        // 0.
        var before = history.BestStarRecord;
        var stage = FindEventStage(contentType, history.StageUniqueId);
        if (stage != null)
        {
            // The first play of such a battle sets all three flags at once, even on a loss. Once
            // the record has a star, later plays go by the goals.
            var isLostOnPurpose = stage.IsDefeatBattle && before == 0;
            // Each flag has a fixed meaning: 1 the clear, 2 the time, 3 the survivors. Or-ing
            // keeps a flag from an earlier play when this one misses the goal.
            history.Star1Flag |= isLostOnPurpose || IsGoalMet(StarGoalType.Clear);
            history.Star2Flag |= isLostOnPurpose || IsGoalMet(StarGoalType.ClearTimeInSec);
            history.Star3Flag |= isLostOnPurpose || IsGoalMet(StarGoalType.AllAlive);
        }
        else
        {
            history.Star1Flag |= isWin;
            history.Star2Flag |= isWin && IsFast(endTime);
            history.Star3Flag |= IsAllAlive(heroCount, aliveCount);
        }
        // With flag 1 set before and flag 3 added now, the record goes from 1 to 2 and the result
        // is 1. Repeating a result gives 0.
        return history.BestStarRecord - before;

        // Called in the event branch alone, where stage isn't null. A goal that the stage doesn't
        // list counts as not met.
        bool IsGoalMet(StarGoalType goal) =>
            stage!.StarGoals.TryGetValue(goal, out var amount) && IsMet(goal, amount, isWin, endTime, heroCount, aliveCount);
    }

    /// <summary>
    /// The fixed rule with its three answers kept apart, for a caller that needs to know which were
    /// met; event goals aren't looked at.
    /// </summary>
    public static (bool IsWin, bool IsAllAlive, bool IsFast) CalcAdventureTacticRank(BattleSummary summary) =>
        (summary.IsPlayerWin, IsAllAlive(summary.Group01Summary?.Heroes.Count ?? 0, summary.Group01Summary?.AliveCount ?? 0),
            summary.IsPlayerWin && IsFast(summary.EndTime));

    /// <summary>
    /// The chapter comes from the history record, the difficulty from the stage's own data. Records
    /// of stages missing from that data, or without stars, add nothing.
    /// </summary>
    public static long GetChapterStarCount(IEnumerable<CampaignStageHistoryDB>? stageHistories, long chapterId, StageDifficulty difficulty)
    {
        var campaign = DataManager.Need<CampaignData>();
        return (stageHistories ?? [])
            .Where(history => history.ChapterUniqueId == chapterId
                && campaign.GetStageInfo(history.StageUniqueId) is CampaignStageInfo stage
            && stage.StageDifficulty == difficulty && StageService.HasStar(stage)).Sum(static history => history.BestStarRecord);
    }

    /// <summary>
    /// RewardType holds the difficulty, so a claim on Normal leaves the one on Hard open. A null
    /// history means nothing was claimed.
    /// </summary>
    public static bool IsChapterRewared(IEnumerable<CampaignChapterClearRewardHistoryDB>? rewardHistories, long chapterId,
        StageDifficulty difficulty) =>
        rewardHistories?.Any(history => history.ChapterUniqueId == chapterId && history.RewardType == difficulty) == true;

    /// <summary>Nothing waits in a chapter that was taken out of the game, nor in one that asks for no stars.</summary>
    public static bool CanReceiveChapterReward(IEnumerable<CampaignChapterClearRewardHistoryDB>? rewardHistories,
        IEnumerable<CampaignStageHistoryDB>? stageHistories, long chapterId, StageDifficulty difficulty) =>
        DataManager.Need<CampaignData>().GetChapterInfo(chapterId)?.GetChapterRewardInfo(difficulty)?.CampaignChapterStar is > 0
        and var required
        && GetChapterStarCount(stageHistories, chapterId, difficulty) >= required
        && !IsChapterRewared(rewardHistories, chapterId, difficulty);

    /// <summary>Whether the reward of a chapter waits.</summary>
    public static bool ShowRedDot(IReadOnlyCollection<CampaignStageHistoryDB>? stageHistories,
        IReadOnlyCollection<CampaignChapterClearRewardHistoryDB>? rewardHistories) =>
        (stageHistories ?? []).Where(static history => history.IsClearedEver).Select(static history => history.ChapterUniqueId).Distinct()
            .Any(chapterId => CanReceiveChapterReward(rewardHistories, stageHistories, chapterId, StageDifficulty.Normal)
                || CanReceiveChapterReward(rewardHistories, stageHistories, chapterId, StageDifficulty.Hard));
}
