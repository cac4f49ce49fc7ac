/*
 * Decides between open, locked and hidden by asking conditions one by one and gathering the
 * reasons for those that fail. Each Check overload clears the reason, runs a static check and then
 * the time check, and lets the static result win unless it is open. The static check either trusts
 * the reasons the server sent or compares the player's level, story, stage and cafe rank with the
 * condition. The checks with a ref reason only add flags to it, so whoever calls them directly
 * must set it beforehand. Weekly dungeons are judged apart, by their own table.
 */
namespace Zorv.Rules;

/// <summary>
/// Whether a content of the game is open for the player, and what is missing. Hours and weekdays are those of the clock, not of the game's
/// day:
/// the closing hour still counts as open, and no window reaches over midnight or the end of the week.
/// </summary>
public static class OpenConditionService
{
    /// <summary>With what the server last said about the contents.</summary>
    public static OpenCondition Check(OpenConditionDB? openCondition,
        IReadOnlyDictionary<OpenConditionContent, OpenConditionLockReason>? staticOpenConditions, DateTime serverTime,
        out OpenConditionLockReason reason)
    {
        // Must come before the checks, which only add flags to what is already there.
        reason = OpenConditionLockReason.None;
        if (openCondition == null)
            return OpenCondition.Open;
        // Arguments are evaluated before the call, so the time check adds its reasons even when
        // the static one has failed.
        return First(CheckStaticConditions(openCondition, staticOpenConditions, ref reason),
            CheckTimeConditions(openCondition, serverTime, ref reason));
    }

    /// <summary>With what the player has reached. Without a cafe its rank is 0.</summary>
    public static OpenCondition Check(OpenConditionDB? openCondition, AccountDB? account, IEnumerable<ScenarioHistoryDB>? scenarioHistories,
        IEnumerable<CampaignStageHistoryDB>? campaignStageHistories, CafeDB? cafeDB, DateTime serverTime,
        out OpenConditionLockReason reason)
    {
        reason = OpenConditionLockReason.None;
        // Without an account nothing is asked, not even hours and weekdays.
        if (openCondition == null || account == null)
            return OpenCondition.Open;
        var reached = CheckStaticConditions(openCondition, account, scenarioHistories, campaignStageHistories, cafeDB?.CafeRank ?? 0,
            ref reason);
        return First(reached, CheckTimeConditions(openCondition, serverTime, ref reason));
    }

    /// <summary>Both are always asked, so that the player learns of all that is missing.</summary>
    private static OpenCondition First(OpenCondition reached, OpenCondition time) => reached != OpenCondition.Open ? reached : time;

    /// <summary>
    /// A failed condition never decides by itself how it looks; the record's flag does, so static
    /// and time failures of one record give the same result.
    /// </summary>
    private static OpenCondition Locked(OpenConditionDB openCondition) =>
        openCondition.HideWhenLocked ? OpenCondition.Hide : OpenCondition.Lock;

    public static OpenCondition CheckStaticConditions(OpenConditionDB openCondition,
        IReadOnlyDictionary<OpenConditionContent, OpenConditionLockReason>? staticOpenConditions, ref OpenConditionLockReason reason)
    {
        // No dictionary means that the server named no reason. An entry may carry several flags,
        // and all are passed on.
        var said = staticOpenConditions?.GetValueOrDefault(openCondition.ContentType) ?? OpenConditionLockReason.None;
        reason |= said;
        return said == OpenConditionLockReason.None ? OpenCondition.Open : Locked(openCondition);
    }

    public static OpenCondition CheckStaticConditions(OpenConditionDB openCondition, AccountDB? account,
        IEnumerable<ScenarioHistoryDB>? scenarioHistories, IEnumerable<CampaignStageHistoryDB>? campaignStageHistories, long cafeRank,
        ref OpenConditionLockReason reason)
    {
        // Each answer is stored before they are combined, because && and || on the calls
        // themselves would skip later ones and lose their reasons.
        var level = Ask(CheckAccountLevelCondition(openCondition, account), OpenConditionLockReason.Level, ref reason);
        var story = Ask(CheckScenarioModeClearCondition(openCondition, scenarioHistories), OpenConditionLockReason.ScenarioModeClear,
            ref reason);
        var stage = Ask(CheckStageClearCondition(openCondition, campaignStageHistories), OpenConditionLockReason.StageClear, ref reason);
        var cafe = Ask(CheckCafeRankCondition(openCondition, cafeRank), OpenConditionLockReason.CafeRank, ref reason);
        // Only level and stage are combined by the record's type; story and cafe rank are needed
        // in either case. With Or, a level that is met and a stage that isn't can give Open while
        // the reason still holds StageClear, so callers must decide by the result. Any other type
        // throws, even if all conditions are met.
        var combined = openCondition.MultipleConditionCheckType switch
        {
            MultipleConditionCheckType.And => level && stage,
            MultipleConditionCheckType.Or => level || stage,
            var type => throw new ArgumentOutOfRangeException(nameof(openCondition),
                $"{openCondition.ContentType} combines its conditions by {type}."),
        };
        return combined && story && cafe ? OpenCondition.Open : Locked(openCondition);
    }

    public static OpenCondition CheckTimeConditions(OpenConditionDB openCondition, DateTime serverTime, ref OpenConditionLockReason reason)
    {
        // Equal hours mean no limit. From 9 to 18, the content is open until 18:59 and closed at
        // 19:00; from 22 to 2, no hour would fit both comparisons.
        var isAllDay = openCondition.OpenHour == openCondition.CloseHour;
        var hour = Ask(isAllDay || (openCondition.OpenHour <= serverTime.Hour && serverTime.Hour <= openCondition.CloseHour),
            OpenConditionLockReason.Time, ref reason);
        // All at either end lifts the weekday limit.
        var isAllWeek = openCondition.OpenDayOfWeek == WeekDay.All || openCondition.CloseDayOfWeek == WeekDay.All;
        // The cast needs WeekDay to number its days as DayOfWeek does, from Sunday as 0 to
        // Saturday as 6. A range from Friday to Sunday would therefore match no day.
        var today = (WeekDay)serverTime.DayOfWeek;
        var day = Ask(isAllWeek || (openCondition.OpenDayOfWeek <= today && today <= openCondition.CloseDayOfWeek),
            OpenConditionLockReason.Day, ref reason);
        return hour && day ? OpenCondition.Open : Locked(openCondition);
    }

    /// <summary>
    /// Returns the answer unchanged and notes the missing condition on the way, so that a check and
    /// its reason stay on one line.
    /// </summary>
    private static bool Ask(bool isMet, OpenConditionLockReason missing, ref OpenConditionLockReason reason)
    {
        if (!isMet)
            reason |= missing;
        return isMet;
    }

    /// <summary>
    /// Level 0 asks for nothing, even without an account; otherwise a missing account compares as
    /// false.
    /// </summary>
    public static bool CheckAccountLevelCondition(OpenConditionDB openCondition, AccountDB? accountDB) =>
        openCondition.AccountLevel == 0 || accountDB?.Level >= openCondition.AccountLevel;

    public static bool CheckScenarioModeClearCondition(OpenConditionDB openCondition, IEnumerable<ScenarioHistoryDB>? scenarioHistoryDBs) =>
        CheckScenarioModeClearCondition(openCondition,
            scenarioHistoryDBs?.FirstOrDefault(history => history.ScenarioUniqueId == openCondition.ScenarioModeId));

    /// <summary>
    /// A history of the right scenario is proof enough; unlike for stages, no clear flag is read.
    /// The id is compared again because callers may pass a record directly.
    /// </summary>
    public static bool CheckScenarioModeClearCondition(OpenConditionDB openCondition, ScenarioHistoryDB? scenarioHistoryDB) =>
        openCondition.ScenarioModeId == 0 || scenarioHistoryDB?.ScenarioUniqueId == openCondition.ScenarioModeId;

    public static bool CheckStageClearCondition(OpenConditionDB openCondition,
        IEnumerable<CampaignStageHistoryDB>? campaignStageHistoryDBs) =>
        CheckStageClearCondition(openCondition,
            campaignStageHistoryDBs?.FirstOrDefault(history => history.StageUniqueId == openCondition.CampaignStageUniqueId));

    /// <summary>
    /// Having played the stage isn't enough: its record must also say that it was cleared at some
    /// time. Id 0 asks for nothing, so a null history passes then.
    /// </summary>
    public static bool CheckStageClearCondition(OpenConditionDB openCondition, CampaignStageHistoryDB? campaignStageHistoryDB) =>
        openCondition.CampaignStageUniqueId == 0
            || (campaignStageHistoryDB?.StageUniqueId == openCondition.CampaignStageUniqueId && campaignStageHistoryDB.IsClearedEver);

    /// <summary>
    /// Rank 0 asks for nothing, which lets players without a cafe pass.
    /// </summary>
    public static bool CheckCafeRankCondition(OpenConditionDB openCondition, long cafeRank) =>
        openCondition.CafeRank == 0 || cafeRank >= openCondition.CafeRank;

    /// <summary>Whether that kind of daily dungeon is open today.</summary>
    public static OpenCondition CheckDayOfWeekContent(DateTime rawServerTime, WeekDungeonType dungeonType)
    {
        // The table of open dungeons is required, whereas the condition record below is optional:
        // without it a closed dungeon is shown as locked, not hidden.
        if (DataManager.Need<WeekDungeonData>().GetOpenWeekDungeonTypes(rawServerTime).Contains(dungeonType))
            return OpenCondition.Open;
        var isHidden = DataManager.Get<OpenConditionData>()?.GetExcel(OpenConditionContent.WeekDungeon)?.HideWhenLocked == true;
        return isHidden ? OpenCondition.Hide : OpenCondition.Lock;
    }

    public static (ContentLockType Lock, OpenConditionContent Condition) FromWeekDungeonType(WeekDungeonType weekDungeonType) =>
        StageService.GetLockTypeAndOpenCondition(weekDungeonType);

    /// <summary>
    /// Packs type and id into the one value that StageService takes for a stage, and leaves the
    /// choice of lock and condition to it.
    /// </summary>
    public static (ContentLockType Lock, OpenConditionContent Condition) FromContentTypeAndStageId(ContentType contentType, long stageId) =>
        StageService.GetLockTypeAndOpenCondition(StageUnionType.FromStageUniqueId(contentType, stageId));
}
