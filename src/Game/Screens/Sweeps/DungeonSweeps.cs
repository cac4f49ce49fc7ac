/*
 * Defines the sweeps of week dungeons, school dungeons and the time attack dungeon. The first two
 * share DungeonSweep, which words the question and sends the request, while each subclass reads
 * its own costs and history and tests its star goals. The time attack sweep stands apart, with a
 * ticket as its price and a request of its own.
 */
namespace Zorv.Screens;

/// <summary>Dungeons may take a ticket beside the action points.</summary>
public abstract class DungeonSweep(ContentType contentType, long stageId, Action<long> onSweepCountChanged)
    : SweepBase(contentType, stageId, onSweepCountChanged)
{
    /// <summary>
    /// The number of prices picks the text. One price uses the action point wording; two are named
    /// in their listed order with the amounts as given and the count of runs. Any other number
    /// gives null.
    /// </summary>
    protected override string? Question(IReadOnlyList<ParcelInfo> prices) => prices switch
    {
        [_] => AskOfOne("UI_InstantClear_RequiredAmount_AP", prices),
        [var first, var second] =>
            ScreenLooks.Localize("UI_InstantClear_RequiredAmount_SchoolDungeon", NameOf(first), first.Amount, NameOf(second),
                second.Amount, SweepCount),
        _ => null,
    };

    public override void RequestSweep() => SweepRequests.Send(ContentType, StageId, SweepCount);
}

public sealed class WeekDungeonSweep(long weekDungeonId, WeekDungeonStageHistoryDB? history, Action<long> onSweepCountChanged)
    : DungeonSweep(ContentType.WeekDungeon, weekDungeonId, onSweepCountChanged)
{
    /// <summary>
    /// Starts from the constructor's argument and is replaced by RefreshHistory, so IsOpen judges
    /// the latest record found.
    /// </summary>
    private WeekDungeonStageHistoryDB? history = history;

    /// <summary>
    /// Needs a record and a row, then every star goal met by the recorded count. A row without
    /// goals would pass, as All is true for an empty range.
    /// </summary>
    public override bool IsOpen() =>
        history != null && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(StageId, out var row)
        && Enumerable.Range(0, row.StarGoalLength)
        .All(i => WeekDungeonService.StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i),
            WeekDungeonService.GetRecordCount(history, row.StarGoal(i)), true));

    protected override void InitCost()
    {
        // An unknown dungeon adds no cost, and a null list is treated as an empty one.
        if (DataManager.Need<WeekDungeonData>().TryGetEnterCost(StageId, out var costs))
            ParcelCosts.AddRange(costs ?? []);
    }

    protected override void RefreshHistory() =>
        history = TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().FindHistory(StageId) ?? history;
}

public sealed class SchoolDungeonSweep(long schoolDungeonId, SchoolDungeonStageHistoryDB? history, Action<long> onSweepCountChanged)
    : DungeonSweep(ContentType.SchoolDungeon, schoolDungeonId, onSweepCountChanged)
{
    private SchoolDungeonStageHistoryDB? history = history;

    /// <summary>
    /// Both conditions are needed: a past clear alone does not open the sweep while a star goal is
    /// unmet.
    /// </summary>
    public override bool IsOpen() => history is { IsClearedEver: true } && SchoolDungeonService.IsAllStarGoalAchieved(history);

    protected override void InitCost()
    {
        if (DataManager.Need<SchoolDungeonData>().TryGetEnterCost(StageId, out var costs))
            ParcelCosts.AddRange(costs ?? []);
    }

    /// <summary>
    /// Keeps the former record when the task knows none for this stage.
    /// </summary>
    protected override void RefreshHistory() =>
        history = TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().FindHistory(StageId) ?? history;
}

/// <summary>Repeats the best room of the day.</summary>
public sealed class TimeAttackDungeonSweep(Action<long> onSweepCountChanged)
    : SweepBase(ContentType.TimeAttackDungeon, 0, onSweepCountChanged)
{
    /// <summary>
    /// The stage id handed to the base is 0, so the account's time attack object decides instead of
    /// a stage record.
    /// </summary>
    public override bool IsOpen() => Account.TimeAttackObject.CanSweep();

    protected override void InitCost() => ParcelCosts.Add(TimeAttackDungeonData.EnterParcelInfo);

    protected override string? Question(IReadOnlyList<ParcelInfo> prices) =>
        AskOfOne("UI_InstantClear_RequiredAmount_TimeAttackTicket", prices);

    /// <summary>
    /// This request counts in int, hence the cast from the long that the base keeps.
    /// </summary>
    public override void RequestSweep() => NetworkTaskManager.Send(new TimeAttackDungeonSweepNetworkTask { Count = (int)SweepCount });
}
