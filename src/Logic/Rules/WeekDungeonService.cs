namespace Zorv.Rules;

public static partial class WeekDungeonService
{
    public static long GetRecordCount(WeekDungeonStageHistoryDB? historyDB, StarGoalType type) => historyDB?.StarGoalRecord?.GetValueOrDefault(type) ?? 0;

    public static bool StarGoalAchieved(StarGoalType goalType, long goalAmount, long calculatedGoalCount, bool clearStage) => clearStage && goalType switch
    {
        StarGoalType.AllAlive => calculatedGoalCount > 0,
        StarGoalType.Clear => true,
        StarGoalType.GetBoxes => calculatedGoalCount >= goalAmount,
        StarGoalType.ClearTimeInSec => calculatedGoalCount > 0 && goalAmount >= calculatedGoalCount,
        _ => false,
    };
}
