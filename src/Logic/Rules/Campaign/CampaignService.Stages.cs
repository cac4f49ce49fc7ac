/*
 * Works out from a player's stage history what is open to play. The history is first reduced to
 * the ids of stages ever cleared, and a chapter or stage opens when its prerequisite ids all lie
 * in that set. The list methods look their ids up in CampaignData, drop those without an entry and
 * filter the rest, while IsOpenStage also asks for scenarios. The daily limit stands apart and
 * works on one history record. Reading that record's counts for today can also write to it, since
 * counts of another day are set to 0 on the way.
 */
namespace Zorv.Rules;

/// <summary>Which chapters and stages are open, and how often a hard one can still be played today.</summary>
public static partial class CampaignService
{
    /// <summary>
    /// A null history gives an empty set, so a new player still gets whatever has no prerequisites.
    /// </summary>
    private static HashSet<long> Cleared(IEnumerable<CampaignStageHistoryDB>? stageHistories) =>
        [.. (stageHistories ?? []).Where(static history => history.IsClearedEver).Select(static history => history.StageUniqueId)];

    /// <summary>
    /// Null and empty prerequisites both count as met. With {1, 2} required, {1, 2, 3} cleared
    /// passes and {1, 3} doesn't.
    /// </summary>
    private static bool AreMet(HashSet<long>? prerequisites, HashSet<long> cleared) =>
        prerequisites is null || prerequisites.IsSubsetOf(cleared);

    public static IEnumerable<CampaignChapterInfo> GetOpenChapters(IEnumerable<long> chapterIds,
        IEnumerable<CampaignStageHistoryDB>? stageHistories)
    {
        // Taken at the call, while the chapters are filtered when the result is enumerated: a
        // stage cleared in between doesn't open anything in a sequence already handed out.
        var cleared = Cleared(stageHistories);
        return chapterIds.Select(DataManager.Need<CampaignData>().GetChapterInfo).OfType<CampaignChapterInfo>()
            .Where(chapter => AreMet(chapter.PrerequisiteStageUniqueIds, cleared));
    }

    /// <summary>The extra stages follow the normal ones.</summary>
    public static IEnumerable<CampaignStageInfo> GetOpenNormalStages(CampaignChapterInfo? chapter,
        IEnumerable<CampaignStageHistoryDB>? stageHistories) =>
        GetOpenStages(chapter?.NormalStageUniqueIds.Concat(chapter.NormalExtraStageUniqueIds), stageHistories);

    public static IEnumerable<CampaignStageInfo> GetOpenHardStages(CampaignChapterInfo? chapter,
        IEnumerable<CampaignStageHistoryDB>? stageHistories) =>
        GetOpenStages(chapter?.HardStageUniqueIds, stageHistories);

    public static IEnumerable<CampaignStageInfo> GetOpenVeryHardStages(CampaignChapterInfo? chapter,
        IEnumerable<CampaignStageHistoryDB>? stageHistories) =>
        GetOpenStages(chapter?.VeryHardStageUniqueIds, stageHistories);

    /// <summary>
    /// Keeps the order of the ids, on which the callers rely to list extra stages last. A null
    /// chapter arrives here as null ids and gives an empty sequence.
    /// </summary>
    private static IEnumerable<CampaignStageInfo> GetOpenStages(IEnumerable<long>? stageIds,
        IEnumerable<CampaignStageHistoryDB>? stageHistories)
    {
        var cleared = Cleared(stageHistories);
        return (stageIds ?? []).Select(DataManager.Need<CampaignData>().GetStageInfo).OfType<CampaignStageInfo>()
            .Where(stage => !stage.IsDeprecated && AreMet(stage.PrerequisiteStageUniqueIds, cleared));
    }

    /// <summary>Extra stages don't count.</summary>
    public static bool IsClearedChapter(CampaignChapterInfo? chapter, IEnumerable<CampaignStageHistoryDB>? stageHistories,
        StageDifficulty difficulty) =>
        chapter?.GetNonExtraStageIds(difficulty) is List<long> stageIds && Cleared(stageHistories).IsSupersetOf(stageIds);

    /// <summary>
    /// A null scenario history stays null and is read as no scenario cleared.
    /// </summary>
    public static bool IsOpenStage(CampaignStageInfo? stage, IEnumerable<CampaignStageHistoryDB>? stageHistories,
        IEnumerable<ScenarioHistoryDB>? scenarioHistories) =>
        IsOpenStage(stage, stageHistories, scenarioHistories?.Select(static history => history.ScenarioUniqueId));

    /// <summary>
    /// Whatever Except leaves over is a scenario still missing: with 10 and 11 required and 10
    /// cleared, 11 remains and the stage stays closed. The set of cleared stages is built last, and
    /// only for a stage that has stage prerequisites.
    /// </summary>
    public static bool IsOpenStage(CampaignStageInfo? stage, IEnumerable<CampaignStageHistoryDB>? stageHistories,
        IEnumerable<long>? clearedScenarioIds) =>
        stage is { IsDeprecated: false }
        && (stage.PrerequisiteScenarioIds.IsNullOrEmpty() || !stage.PrerequisiteScenarioIds.Except(clearedScenarioIds ?? []).Any())
        && (stage.PrerequisiteStageUniqueIds.IsNullOrEmpty() || AreMet(stage.PrerequisiteStageUniqueIds, Cleared(stageHistories)));

    public static bool IsAvailableStageToday(CampaignStageInfo? stage, CampaignStageHistoryDB? history, DateTime serverTime) =>
        IsAvailableStageToday(stage, history, 1, serverTime);

    /// <summary>Only hard stages are counted by the day, and only where a count is set.</summary>
    public static bool IsAvailableStageToday(CampaignStageInfo? stage, CampaignStageHistoryDB? history, long playCount, DateTime serverTime)
    {
        // A count of 0 switches the daily limit off.
        long allowance = ConstData.CommonData.HardStageCount;
        // Answers for the count alone, so a stage outside the limit passes here; IsOpenStage tells
        // whether it is open. With an allowance of 3, one purchase (3 more) and 5 plays made,
        // asking for 1 play gives 6 >= 6 and passes, asking for 2 gives 6 >= 7 and fails.
        return stage is not { IsDeprecated: false, StageDifficulty: StageDifficulty.Hard } || history is null || allowance == 0
            || allowance + GetHardStageTodayPurchasePlayCount(history, serverTime) >= playCount
            + GetHardStageTodayPlayCount(history, serverTime);
    }

    /// <summary>A count of an earlier day is set back in the record.</summary>
    public static long GetHardStageTodayPlayCount(CampaignStageHistoryDB history, DateTime serverTime)
    {
        // LastPlay is left as it is, so the count goes back to 0 on each read until a new play
        // moves LastPlay to today.
        if (!TimeService.IsSameDay(history.LastPlay, serverTime))
            history.TodayPlayCount = 0;
        return history.TodayPlayCount;
    }

    /// <summary>
    /// The plays that today's purchases added. They are counted by the day of the last play, so they can only be sold to players of today.
    /// </summary>
    public static long GetHardStageTodayPurchasePlayCount(CampaignStageHistoryDB history, DateTime serverTime)
    {
        // Has to come before the count is read, or purchases of an earlier day would add plays
        // today.
        if (!TimeService.IsSameDay(history.LastPlay, serverTime))
            history.TodayPurchasePlayCountHardStage = 0;
        // One purchase is worth a whole daily allowance, not one play: 2 purchases at an allowance
        // of 3 give 6. A negative count adds nothing.
        return Math.Max(0, history.TodayPurchasePlayCountHardStage) * ConstData.CommonData.HardStageCount;
    }

    /// <summary>A unit whose battle tells a story is always fought.</summary>
    public static bool CanTacticSkipCampaignUnit(CampaignUnitExcel unit) =>
        unit.IsTacticSkip && Array.TrueForAll(unit.GetEnterScenarioGroupIdArray(), static id => id == 0)
        && Array.TrueForAll(unit.GetClearScenarioGroupIdArray(), static id => id == 0);

    /// <summary>
    /// Fills in just the keys that tie the record to account and stage; stars, counts and last play
    /// stay as a new record has them.
    /// </summary>
    public static CampaignStageHistoryDB CreateStageHistoryDB(long accountServerId, CampaignStageInfo stage) => new()
    {
        AccountServerId = accountServerId,
        StoryUniqueId = stage.StoryUniqueId,
        ChapterUniqueId = stage.ChapterUniqueId,
        StageUniqueId = stage.UniqueId,
    };
}
