/*
 * Keeps the star record of school dungeon stages and reads their entry cost. A history row is
 * created once for an account and stage, then CalcStarGoals updates it in place after each battle,
 * and IsAllStarGoalAchieved reads the result. The goals themselves are measured by
 * WeekDungeonService, so a change there also changes stars here.
 */
namespace Zorv.Rules;

/// <summary>School dungeons: three stars, one a goal.</summary>
public static class SchoolDungeonService
{
    /// <summary>
    /// Only builds the row; storing it is left to the caller.
    /// </summary>
    public static SchoolDungeonStageHistoryDB CreateSchoolDungeonStageHistoryDB(long accountId, SchoolDungeonStageExcel excel) =>
        new() { AccountServerId = accountId, StageUniqueId = excel.StageId };

    /// <summary>Stars once earned stay; a lost battle earns none.</summary>
    public static void CalcStarGoals(SchoolDungeonStageExcel excel, SchoolDungeonStageHistoryDB historyDB, BattleSummary battleSummary)
    {
        // Needed because the survival and time goals are not tested for victory here.
        if (!battleSummary.IsPlayerWin)
            return;
        // Stops at the shorter of flags and goals. The |= still evaluates goals already earned, so
        // an unsupported goal type throws even when its star is set.
        for (var i = 0; i < historyDB.StarFlags.Count && i < excel.StarGoalLength; i++)
            historyDB.StarFlags[i] |= IsStarGoalCleared(excel.StarGoal(i), excel.StarGoalAmount(i), battleSummary);
    }

    /// <summary>
    /// WeekDungeonService answers in numbers, where 1 means the goal is met.
    /// </summary>
    public static bool IsStarGoalCleared(StarGoalType goalType, int goalAmount, BattleSummary battleSummary) => goalType switch
    {
        StarGoalType.AllAlive => WeekDungeonService.CalcAllAlive(battleSummary) == 1,
        StarGoalType.Clear => battleSummary.IsPlayerWin,
        StarGoalType.ClearTimeInSec => WeekDungeonService.IsStarGoalAchieved(goalAmount, battleSummary) == 1,
        _ => throw new NotSupportedException($"Unable to handle WeekDungeonStarGoalType {goalType}"),
    };

    /// <summary>
    /// False for a null history as well.
    /// </summary>
    public static bool IsAllStarGoalAchieved(SchoolDungeonStageHistoryDB schoolDungeonStageHistoryDB) =>
        schoolDungeonStageHistoryDB is { Star1Flag: true, Star2Flag: true, Star3Flag: true };

    public static bool TryGetStageCostAmount(long stageId, CurrencyTypes currencyTypes, out long amount)
    {
        // Set first because the chain below can stop before TryGetCostAmount assigns it.
        amount = 0;
        // False when the table, the stage's cost or that currency within the cost is not found.
        return DataManager.Get<SchoolDungeonData>() is SchoolDungeonData dungeons && dungeons.TryGetEnterCost(stageId, out var cost)
            && ParcelService.TryGetCostAmount(cost, currencyTypes, out amount);
    }
}
