/*
 * Turns the summary of a battle into a stage's star goal record, and reads stars, completion and
 * rank back from that record. CalcStarGoals writes it after a win, merging each goal with the
 * earlier best; the later methods hold the stored numbers against the amounts in the stage's row.
 * A stored number is 1 or 0 for most goals and a number of boxes for GetBoxes, so the two kinds
 * are compared differently throughout. Experience and entry costs are worked out apart from the
 * record.
 */
namespace Zorv.Rules;

/// <summary>Weekly dungeons: what a battle earns in stars and experience, and what entering costs.</summary>
public static partial class WeekDungeonService
{
    public static WeekDungeonStageHistoryDB CreateWeekDungeonStageHistoryDB(long accountServerId, WeekDungeonExcel excel) =>
        new() { AccountServerId = accountServerId, StageUniqueId = excel.StageId, StarGoalRecord = [] };

    /// <summary>Keeps the best of all won battles; a lost one changes nothing.</summary>
    public static void CalcStarGoals(WeekDungeonExcel excel, WeekDungeonStageHistoryDB stageHistory, BattleSummary battleSummary,
        bool clearStage)
    {
        if (!clearStage)
            return;
        // Built beside the old record, which is still read for the earlier best while the loop
        // runs, and swapped in at the end. Goals that the stage's row no longer lists drop out.
        // The type is the key, so a type listed twice leaves one entry.
        var record = new Dictionary<StarGoalType, long>();
        for (var i = 0; i < excel.StarGoalLength; i++)
            record[excel.StarGoal(i)] = CalcStarGoal(excel.WeekDungeonType, excel.StarGoal(i), excel.StarGoalAmount(i), stageHistory,
                battleSummary, clearStage);
        stageHistory.StarGoalRecord = record;
    }

    /// <summary>
    /// Takes the better of the stored and the new result: 5 boxes before and 3 now stay 5, and a
    /// goal once met stays 1.
    /// </summary>
    public static long CalcStarGoal(WeekDungeonType dungeonType, StarGoalType goalType, long goalSeconds,
        WeekDungeonStageHistoryDB stageHistory, BattleSummary battleSummary, bool clearStage) =>
        Math.Max(GetRecordCount(stageHistory, goalType), CalcStarGoal(dungeonType, goalType, goalSeconds, battleSummary, clearStage));

    /// <summary>1 for a goal that was met, and the number of boxes.</summary>
    public static long CalcStarGoal(WeekDungeonType dungeonType, StarGoalType goalType, long goalSeconds, BattleSummary battleSummary,
        bool clearStage) => goalType switch
        {
            StarGoalType.AllAlive => CalcAllAlive(battleSummary),
            StarGoalType.Clear => clearStage ? 1 : 0,
            StarGoalType.GetBoxes => CalcGetBoxes(dungeonType, battleSummary),
            StarGoalType.ClearTimeInSec => clearStage ? IsStarGoalAchieved(goalSeconds, battleSummary) : 0,
            _ => 0,
        };

    /// <summary>
    /// Looks at the first group alone. Without that group the goal isn't met.
    /// </summary>
    public static long CalcAllAlive(BattleSummary battleSummary) =>
        battleSummary.Group01Summary is GroupSummary team && team.AliveCount == team.Heroes.Count ? 1 : 0;

    public static long CalcGetBoxes(WeekDungeonType dungeonType, BattleSummary battleSummary) =>
        dungeonType == WeekDungeonType.FindGift ? battleSummary.WeekDungeonSummary?.TotalFindGiftClearCount ?? 0 : 0;

    /// <summary>
    /// The limit itself still counts: 120 seconds meet a goal of 120. The result is 1 or 0, never
    /// the time.
    /// </summary>
    public static long IsStarGoalAchieved(long timeInSecond, BattleSummary battleSummary) =>
        battleSummary.EndTime.TotalSeconds <= timeInSecond ? 1 : 0;

    /// <summary>
    /// A missing history, a missing record and a goal that isn't in it all read as 0.
    /// </summary>
    public static long GetRecordCount(WeekDungeonStageHistoryDB? historyDB, StarGoalType type) =>
        historyDB?.StarGoalRecord?.GetValueOrDefault(type) ?? 0;

    /// <summary>
    /// The switch binds tighter than the &amp;&amp;, so no goal counts without a clear. For
    /// ClearTimeInSec the count is the stored 1 or 0 and not seconds: a goal of 120 with a count of
    /// 1 passes, since 1 &gt; 0 and 120 &gt;= 1.
    /// </summary>
    public static bool StarGoalAchieved(StarGoalType goalType, long goalAmount, long calculatedGoalCount, bool clearStage) =>
        clearStage && goalType switch
        {
            StarGoalType.AllAlive => calculatedGoalCount > 0,
            StarGoalType.Clear => true,
            StarGoalType.GetBoxes => calculatedGoalCount >= goalAmount,
            StarGoalType.ClearTimeInSec => calculatedGoalCount > 0 && goalAmount >= calculatedGoalCount,
            _ => false,
        };

    /// <summary>Only won battles are recorded, so a history with records is one of a cleared stage.</summary>
    public static int GetStarCount(WeekDungeonStageHistoryDB? historyDB)
    {
        if (historyDB is null || !DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(historyDB.StageUniqueId, out var row))
            return 0;
        var isCleared = historyDB.StarGoalRecord is { Count: > 0 };
        // Goal and amount are paired by index. Where a type stands at several indexes, the one
        // stored number is judged against each amount: 7 boxes against 5 and 10 give one star.
        return Enumerable.Range(0, row.StarGoalLength)
            .Count(i => StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i), GetRecordCount(historyDB, row.StarGoal(i)), isCleared));
    }

    /// <summary>Boxes count as all found when the last of their steps is reached.</summary>
    public static bool IsAllStarGoalAchieved(WeekDungeonStageHistoryDB historyDB)
    {
        if (historyDB.StarGoalRecord is not { Count: > 0 } record)
            return false;
        // The last amount has to be the highest for this to hold: with steps of 5, 10 and 15, 15
        // boxes are needed. A stage without a row passes on its records alone, whereas
        // GetStarCount gives it 0.
        return !DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(historyDB.StageUniqueId, out var row)
            || record.All(goal => goal.Key == StarGoalType.GetBoxes ? goal.Value >= row.StarGoalAmount(row.StarGoalAmountLength - 1)
                : goal.Value == 1);
    }

    /// <summary>One condition for each goal, and one for each step of boxes.</summary>
    public static ContentsRank GetContentsRank(WeekDungeonStageHistoryDB? historyDB)
    {
        // Stays empty without a history or a row. Boxes add one condition per amount: 7 against 5,
        // 10 and 15 gives true, false, false.
        var conditions = new List<bool>();
        if (historyDB != null && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(historyDB.StageUniqueId, out var row))
            foreach (var (goal, result) in historyDB.StarGoalRecord ?? [])
                if (goal == StarGoalType.GetBoxes)
                    conditions.AddRange(row.GetStarGoalAmountArray().Select(amount => result >= amount));
                else
                    conditions.Add(result == 1);
        return new ContentsRank(conditions);
    }

    public static long WeekDungeonClearCharacterExp(WeekDungeonExcel weekDungeonExcel, HeroSummary heroSummary, BattleSummary summary)
    {
        var constants = ConstData.CommonData;
        // Whoever isn't in the first group gets the support rate, also when that group is missing.
        var isMain = summary.Group01Summary?.Heroes.Contains(heroSummary.BattleEntityId) == true;
        // Multiplies before dividing, as the whole-number division cuts off the fraction: 15 at a
        // bonus of 5000 ten-thousandths gives 7.
        return weekDungeonExcel.BattleRewardExp * (isMain ? constants.MainSquadExpBonus
            : constants.SupportSquadExpBonus) / BasisPoint.Multiplier;
    }

    public static bool TryGetStageCostAmount(long stageId, CurrencyTypes currencyTypes, out long amount)
    {
        // Covers the cases where the conditions below stop before the amount is looked up.
        amount = 0;
        return DataManager.Get<WeekDungeonData>() is WeekDungeonData dungeons && dungeons.TryGetEnterCost(stageId, out var cost)
            && ParcelService.TryGetCostAmount(cost, currencyTypes, out amount);
    }

    /// <summary>
    /// True when the entry cost contains the currency that belongs to this type of dungeon. An
    /// unknown stage or a cost without currencies gives false.
    /// </summary>
    public static bool IsConsumeTicket(WeekDungeonType type, long stageId) =>
        DataManager.Get<WeekDungeonData>() is WeekDungeonData dungeons && dungeons.TryGetEnterCost(stageId, out var cost)
        && ParcelService.ParcelToCurrency(cost)?.ContainsKey(WeekDungeonData.GetCurrencyTypeForWeekDungeonType(type)) == true;
}
