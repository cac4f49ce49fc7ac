/*
 * Turns dungeon tickets into rewards, with the order of play in the base class and the kinds of
 * dungeon below it. For each place that a subclass offers today, UseTickets first climbs through
 * the unwon stages, then spends the remaining tickets on the highest stage it knows, by sweeping
 * where that is possible and by fighting otherwise. Subclasses supply the places, the histories
 * and the battle, and refresh the server's list before they hand over to the base method.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>A kind of dungeon: each ticket brings the next difficulty, or the highest that is mastered once more.</summary>
internal abstract class Dungeons : Habit
{
    /// <summary>One place of its kind, with its difficulties from the easiest on.</summary>
    protected sealed record Place(EchelonType Team, CurrencyTypes Ticket, List<(long Stage, long Level)> Stages);

    /// <summary>
    /// The order matters: earlier places get the first go at the tickets and the time.
    /// </summary>
    protected abstract IEnumerable<Place> Today { get; }

    protected abstract ContentType Sweeping { get; }

    protected abstract bool IsWon(long stage);

    /// <summary>
    /// Asked for stages that can be swept; for those a mere win is not enough, and the goals for
    /// all stars must be met.
    /// </summary>
    protected abstract bool IsMastered(long stage);

    /// <summary>Hidden gifts are found by searching alone.</summary>
    private static bool CanSweep(Place place) => place.Team != EchelonType.WeekDungeonFindGift;

    /// <summary>
    /// Returns whether the battle was won. The caller has already saved the team for the place.
    /// </summary>
    protected abstract bool Fight(long stage);

    public override void UseTickets()
    {
        foreach (var place in Today.ToList())
        {
            // A function rather than a value, because the balance changes with each battle and
            // sweep.
            long Tickets() => Account.GetCurrentCurrency(place.Ticket);
            // Stages run from easy to hard, so the first that is too hard or lost ends the climb.
            // With a strength of 20, level 22 is tried and level 23 is not.
            foreach (var (stage, level) in place.Stages.Where(one => !IsWon(one.Stage)))
            {
                if (Tickets() == 0 || !Player.HasTime || level > MonthTests.Strength + 2)
                    break;
                Player.SaveTeam(place.Team);
                if (!Fight(stage))
                    break;
            }
            // Looked up after the climb, so that stages just won count. With no match the default
            // pair gives stage 0, and the place is skipped.
            var known = place.Stages.LastOrDefault(one => CanSweep(place) ? IsMastered(one.Stage) : IsWon(one.Stage)).Stage;
            if (known == 0)
                continue;
            // One request sweeps with as many tickets as are left.
            if (CanSweep(place) && Tickets() > 0)
                Player.Do<ContentSweepNetworkTask>(task => (task.Content, task.StageId, task.Count) = (Sweeping, known, Tickets()));
            // For places that cannot be swept, or tickets that a sweep has left over. The battle
            // itself is the condition, so a defeat ends it.
            while (Tickets() > 0 && Player.HasTime && Fight(known))
            {
            }
        }
    }
}

/// <summary>Those that change with the day.</summary>
internal abstract class DailyDungeons : Dungeons
{
    private static WeekDungeonData Rows => DataManager.Need<WeekDungeonData>();

    private static WeekDungeonTask Known => TaskManager.Instance.GetOrAddTask<WeekDungeonTask>();

    protected abstract WeekDungeonType[] Kinds { get; }

    protected override ContentType Sweeping => ContentType.WeekDungeon;

    /// <summary>
    /// The remainder changes daily, so the kinds take turns at going first: on day 10, a kind
    /// numbered 4 gives 2 and one numbered 5 gives 0, so the latter leads.
    /// </summary>
    protected override IEnumerable<Place> Today => Rows.GetOpenWeekDungeonTypes(Player.Clock).Intersect(Kinds)
        .OrderBy(kind => ((int)kind + Player.Clock.DayOfYear) % 3).Select(static kind =>
        new Place(WeekDungeonData.GetEchelonTypeForWeekDungeonType(kind), WeekDungeonData.GetCurrencyTypeForWeekDungeonType(kind),
            [.. Rows.FindDungeons(kind).OrderBy(static row => row.Difficulty)
                .Select(static row => (row.StageId, (long)row.RecommandLevel))]));

    protected override bool IsWon(long stage) => Known.HasHistoryDB(stage);

    protected override bool IsMastered(long stage) =>
        Known.FindHistory(stage) is WeekDungeonStageHistoryDB history && WeekDungeonService.IsAllStarGoalAchieved(history);

    public override void UseTickets()
    {
        // The list is fetched first, because the base method decides by the histories that the
        // task holds.
        Player.Do<WeekDungeonListNetworkTask>();
        base.UseTickets();
    }

    protected override bool Fight(long stage)
    {
        // The server is told of the entry before the battle is set up, and the result is reported
        // won or lost.
        Player.Ask<WeekDungeonEnterBattleRequest, WeekDungeonEnterBattleResponse>(new() { StageUniqueId = stage, EchelonIndex = 1 });
        var summary = Player.Fight(WeekDungeonTask.SetUp(stage, 1));
        Player.Do<WeekDungeonBattleResultNetworkTask>(task => task.BattleSummary = summary);
        return summary.IsPlayerWin;
    }
}

internal sealed class NightAndGifts : DailyDungeons
{
    public override OpenConditionContent Content => OpenConditionContent.WeekDungeon;

    protected override WeekDungeonType[] Kinds => [WeekDungeonType.Blood, WeekDungeonType.FindGift];
}

internal sealed class Chases : DailyDungeons
{
    public override OpenConditionContent Content => OpenConditionContent.WeekDungeon_Chase;

    protected override WeekDungeonType[] Kinds => [WeekDungeonType.ChaserA, WeekDungeonType.ChaserB, WeekDungeonType.ChaserC];

    private const long CraftTicket = 605;
    private const int EnoughTickets = 3;

    /// <summary>What the marks are for: craft tickets, unless some are left, and stones first.</summary>
    public override void Buy()
    {
        // With two tickets in hand more are bought, with three none. This comes before the other
        // goods because they draw on the same shop.
        if (Account.ItemInventory.GetCountSum(CraftData.CraftTicketUniqueId) < EnoughTickets)
            Player.BuyAll(ShopCategoryType.Chaser, CraftTicket);
        Player.BuyAll(ShopCategoryType.Chaser, 604, 603, 602);
        if (Player.IsShortOf("reports"))
            Player.BuyAll(ShopCategoryType.Chaser, 601);
    }
}

/// <summary>
/// The schools share one ticket, so the order of Today decides who gets any: a first school with a
/// mastered stage sweeps with whatever the climb has left, and the later ones may find none.
/// </summary>
internal sealed class SchoolDungeons : Dungeons
{
    private static SchoolDungeonData Rows => DataManager.Need<SchoolDungeonData>();

    private static SchoolDungeonTask Known => TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>();

    public override OpenConditionContent Content => OpenConditionContent.SchoolDungeon;

    protected override ContentType Sweeping => ContentType.SchoolDungeon;

    /// <summary>One ticket serves all three schools: first the one that has what is short, else by turns.</summary>
    protected override IEnumerable<Place> Today => DataManager.GetTable<SchoolDungeonStageExcelTable>().Rows()
        .GroupBy(static row => SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(row)).Select(static kind =>
            new Place(kind.Key, CurrencyTypes.SchoolDungeonTotalTicket,
                [.. kind.OrderBy(static row => row.Difficulty).Select(static row => (row.StageId, (long)row.RecommandLevel))]))
        .OrderByDescending(place => Player.IsShortOf(GivenBy(place.Stages[0].Stage)))
        .ThenBy(place => ((int)place.Team + Player.Clock.DayOfYear) % 3);

    /// <summary>
    /// The kind of the first reward listed for a stage. Today asks it of the easiest stage only and
    /// lets that speak for the school, so that stage needs at least one reward row.
    /// </summary>
    private static string GivenBy(long stage) => DataManager.GetTable<SchoolDungeonRewardExcelTable>().Rows()
        .Where(row => row.GroupId == stage).Select(static row => Uses.Kind(new(row.RewardParcelType, row.RewardParcelId))).First();

    protected override bool IsWon(long stage) => Known.HasHistoryDB(stage);

    protected override bool IsMastered(long stage) =>
        Known.FindHistory(stage) is SchoolDungeonStageHistoryDB history && SchoolDungeonService.IsAllStarGoalAchieved(history);

    public override void UseTickets()
    {
        Player.Do<SchoolDungeonListNetworkTask>();
        base.UseTickets();
    }

    protected override bool Fight(long stage)
    {
        Player.Ask<SchoolDungeonEnterBattleRequest, SchoolDungeonEnterBattleResponse>(new() { StageUniqueId = stage });
        var summary = Player.Fight(SchoolDungeonTask.SetUp(stage, 1));
        Player.Do<SchoolDungeonBattleResultNetworkTask>(task => task.BattleSummary = summary);
        return summary.IsPlayerWin;
    }
}
