/*
 * Records a simulated month and judges it. Begin opens a day, the caller fills it through Note,
 * Refuse and the properties, and End closes it: it takes stock, compares with the evening before,
 * looks for walls and writes the day's table row. Most of this works on the last day of the list,
 * so Begin has to come first. What is wrong gathers in Troubles and the month goes on; only a
 * refusal repeated too often fails at once. The account and the team are read live, so End must
 * run while they still stand as the evening left them.
 */
using System.Globalization;
using System.Text;

namespace Zorv.LocalServer.Tests;

/// <summary>What a player's month was like, evening by evening, and what was wrong with it.</summary>
internal sealed class Diary(string player, int minutes)
{
    /// <summary>So many evenings in a row a material may be missing, and a coin buy nothing.</summary>
    private const int LongestWant = 2, LongestRest = 3;

    /// <summary>With fewer ways to grow, the evening chooses and not the player.</summary>
    private const int FewestChoices = 2;

    /// <summary>
    /// These are the highest values still allowed: three levels behind is fine, four is not.
    /// </summary>
    private const int MostLevelsBehind = 3, MostNewPlaces = 2, Week = 7, TwoWeeks = 14;

    /// <summary>In the arena, with three evenings at least.</summary>
    private const int FightsOfWeek = 15;

    /// <summary>A habit that tries as often in a day would try forever.</summary>
    private const int MostRefusals = 20;

    private static readonly ParcelKeyPair gold = new(ParcelType.Currency, (long)CurrencyTypes.Gold);

    /// <summary>
    /// The last entry is the current evening. The two fields below carry the state of the evening
    /// before and start empty, so on the first evening each open place is new and each sum above
    /// zero has grown.
    /// </summary>
    private readonly List<Day> days = [];
    private HashSet<string> known = [];
    private Dictionary<string, long> growth = [];

    public List<string> Troubles { get; } = [];

    /// <summary>How much of each thing the month brought, with what was there at the start.</summary>
    public Dictionary<string, long> Gained => Uses.ByKind(days.SelectMany(static day => day.Gained).Concat(days[0].Brought))
        .Where(static thing => thing.Value > 0).ToDictionary();

    public HashSet<string> Spent => [.. days.SelectMany(static day => day.Spent.Keys).Select(Uses.Kind)];

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>One evening.</summary>
    public sealed class Day(int number)
    {
        public int Number => number;
        public int Fights { get; set; }
        public int Wins { get; set; }
        public int ArenaFights { get; set; }
        public int ArenaWins { get; set; }
        public double Seconds { get; set; }

        /// <summary>Seconds that went into taking what is free and using tickets, without battles.</summary>
        public double Chores { get; set; }
        public bool HasSeason { get; set; }
        public long SeasonPoints { get; set; }
        public long PointsSpent => Spent.GetValueOrDefault(new(ParcelType.Currency, (long)CurrencyTypes.ActionPoint));

        /// <summary>What habits asked for in vain, so that others may buy it.</summary>
        public HashSet<string> Short { get; } = [];

        /// <summary>Materials with which somebody of the team has grown.</summary>
        public HashSet<string> Steps { get; } = [];

        /// <summary>
        /// What a player feels to be short. She always wants a next step: this evening she could take none with the material, though its
        /// gold was there.
        /// </summary>
        public List<string> Missing { get; set; } = [];

        /// <summary>Ways in which somebody of the team could grow, before anything was paid for.</summary>
        public HashSet<string> Choices { get; } = [];

        /// <summary>Those that were taken.</summary>
        public List<string> Grown { get; set; } = [];
        public List<string> Refusals { get; } = [];

        /// <summary>What a mode itself has found wrong.</summary>
        public HashSet<string> Faults { get; } = [];

        /// <summary>
        /// The holdings before the first change of the day. For the first day of the month, Gained
        /// above adds them as the start.
        /// </summary>
        public Dictionary<ParcelKeyPair, long> Brought { get; private set; } = [];
        public Dictionary<ParcelKeyPair, long> Gained { get; } = [];
        public Dictionary<ParcelKeyPair, long> Spent { get; } = [];
        public Dictionary<ParcelKeyPair, long> Left { get; set; } = [];
        /// <summary>
        /// Kept as a sentence and not reported at once, because only a second evening in a row
        /// makes it a trouble. Empty when nobody lags.
        /// </summary>
        public string Last { get; set; } = "";
        public string Line { get; set; } = "";

        /// <summary>
        /// Reads Left, which End fills; before that it is 0. Several keys may share one kind, so
        /// their amounts are added.
        /// </summary>
        public long Holds(string kind) => Left.Where(thing => Uses.Kind(thing.Key) == kind).Sum(static thing => thing.Value);

        public bool Spends(string kind) => Spent.Keys.Any(thing => Uses.Kind(thing) == kind);

        /// <summary>
        /// Only the net change of one call is seen. Gold that goes from 100 to 70 and then to 90 in
        /// two calls gives 30 spent and 20 gained; in a single call it would be 10 spent.
        /// </summary>
        public void Note(Dictionary<ParcelKeyPair, long> before, Dictionary<ParcelKeyPair, long> after)
        {
            // As long as nothing has changed, the newest state counts as the start. The dictionary
            // is kept and not copied, so the caller must not change it afterwards.
            if (Gained.Count + Spent.Count == 0)
                Brought = before;
            // Both key sets are needed: a thing used up may be gone from the second, a new one is
            // not in the first. A missing key counts as 0.
            foreach (var key in before.Keys.Union(after.Keys))
                if (after.GetValueOrDefault(key) - before.GetValueOrDefault(key) is var change and not 0)
                {
                    var side = change > 0 ? Gained : Spent;
                    side[key] = side.GetValueOrDefault(key) + Math.Abs(change);
                }
        }

        public void Refuse(Type call, List<Notice> notices)
        {
            foreach (var refusal in notices.Select(notice => $"{call.Name}: {notice.Message}"))
            {
                Refusals.Add(refusal);
                // The text includes the call's name, so only the same refusal of the same call
                // adds up; the twentieth ends the test.
                if (Refusals.Count(other => other == refusal) >= MostRefusals)
                    Assert.Fail($"On day {Number} this was refused {MostRefusals} times, and tried again each time: {refusal}");
            }
            // This is the caller's own list. Left full, its notices would be counted again at the
            // next call.
            notices.Clear();
        }
    }

    /// <summary>Currencies, items and materials. What a student wears is no longer anybody's purse.</summary>
    public static Dictionary<ParcelKeyPair, long> Holdings()
    {
        var held = new Dictionary<ParcelKeyPair, long>();
        // Amounts are added and not set, because several stacks of one item, and bonus and paid
        // gems, fall on the same key.
        void Add(ParcelType type, long id, long amount) => held[new(type, id)] = held.GetValueOrDefault(new(type, id)) + amount;
        foreach (var (type, amount) in Account.CurrentCurrencySnapshot?.CurrencyValues ?? [])
            Add(ParcelType.Currency, (long)(type is CurrencyTypes.GemBonus or CurrencyTypes.GemPaid ? CurrencyTypes.Gem : type), amount);
        foreach (var item in Account.ItemInventory.All)
            Add(ParcelType.Item, item.UniqueId, item.StackCount);
        // When two such counts are compared, a piece that was put on in between appears as spent;
        // Growth counts it from then on.
        foreach (var piece in Account.EquipmentInventory.All.Where(static piece => piece is { IsBounded: false }))
            Add(ParcelType.Equipment, piece.UniqueId, piece.StackCount);
        return held;
    }

    public Day Begin(int number)
    {
        days.Add(new(number));
        return days[^1];
    }

    /// <summary>
    /// Takes the number from the last day, so it throws before the first Begin.
    /// </summary>
    private void Complain(string what) => Troubles.Add($"{player}, day {days[^1].Number}: {what}");

    /// <summary>
    /// Call it once for each Begin, after the last Note. The order inside matters: the checks read
    /// Left, Missing and Grown, and the row needs the piles as well.
    /// </summary>
    public void End()
    {
        var day = days[^1];
        day.Left = Holdings();
        // Tonight's spent gold is put back for the question: with 2,000 left and 5,000 spent, it
        // asks what is missing for 7,000. So a step is not called short of material only because
        // the gold went elsewhere.
        day.Missing = [.. NextStep.Missing(MonthTests.Gold + day.Spent.GetValueOrDefault(gold)).Except(day.Steps)];
        // One line for each different refusal, however often it came.
        foreach (var refusal in day.Refusals.Distinct())
            Complain($"refused: {refusal}");
        foreach (var fault in day.Faults)
            Complain(fault);
        var opened = Places().Except(known).ToList();
        // Only for players with up to 15 minutes, and not on the first day, when all open places
        // are new.
        if (minutes is > 0 and <= 15 && day.Number > 1 && opened.Count > MostNewPlaces)
            Complain($"{opened.Count} new places at once: {string.Join(", ", opened)}");
        // Updated for all players and days, else a place would count as new again the next
        // evening.
        known = [.. known, .. opened];
        // Chores are seconds: 15 minutes allow 900. A player with 0 minutes has no such limit.
        if (minutes > 0 && day.Chores > minutes * 60)
            Complain($"{day.Chores / 60:0} minutes to take what is free and use tickets");
        var grown = Growth();
        // Compares with the sums of the evening before, so it must come before they are replaced.
        // A way seen for the first time is compared with 0.
        day.Grown = [.. grown.Where(way => way.Value != growth.GetValueOrDefault(way.Key)).Select(static way => way.Key)];
        growth = grown;
        LookForWalls(day);
        var piles = Piles();
        day.Line = Row(day, opened, piles);
        // Reported once, at the end of the month; on other evenings the piles show only in the
        // table.
        if (day.Number == 31)
            foreach (var (what, held, income) in piles)
                Complain($"{held} {what} lie about; two weeks bring {income}");
    }

    /// <summary>
    /// Looks for what would stop a player. Most checks look back over several evenings, so End must
    /// have completed the earlier days and set this day's Left, Missing and Grown.
    /// </summary>
    private void LookForWalls(Day day)
    {
        if (day.Grown.Count == 0)
            Complain($"no student, piece, skill or weapon has grown; short of {string.Join(", ", day.Short)}");
        if (day.Choices.Count < FewestChoices)
            Complain($"nothing to choose: only {string.Join(", ", day.Choices)} could grow; short of {string.Join(", ", day.Short)}");
        // With a limit of two, the third evening in a row is the first to complain, and each
        // further one complains again.
        foreach (var what in day.Missing.Where(what => Lasts(LongestWant, one => one.Missing.Contains(what))))
            Complain($"{what} are missing for more than {LongestWant} evenings");
        // An evening counts only if the coins left would pay for the cheapest thing and none were
        // spent. One purchase starts the count anew.
        foreach (var coin in Uses.Coins.Where(coin =>
            Lasts(LongestRest, one => one.Holds(coin) >= Uses.CheapestFor(coin) && !one.Spends(coin))))
            Complain($"{day.Holds(coin)} {coin} have bought nothing for more than {LongestRest} evenings");
        // On day 10 these are the days 4 to 10, without those that had no arena fight.
        var week = days.FindAll(one => one.Number > day.Number - Week && one.ArenaFights > 0);
        if (week.Sum(static one => one.ArenaFights) is >= FightsOfWeek and var fights && week.Sum(static one => one.ArenaWins) == 0)
            Complain($"none of a week's {fights} fights in the arena was won");
        // The weakest of the team stands for all. An empty team has none, and leaves the sentence
        // empty.
        var account = Account.AccountInfo.Level;
        // One that joined the team tonight has until the next evening.
        day.Last = MonthTests.Team.MinBy(static one => one.Level) is CharacterObject last && account - last.Level > MostLevelsBehind
            ? $"{last.UniqueId} is at level {last.Level}, the account at {account}" : "";
        // Somebody must lag on both evenings, though not the same student; the sentence names
        // tonight's.
        if (days.Count > 1 && days.TakeLast(2).All(static one => one.Last.Length > 0))
            Complain($"{day.Last}; short of {string.Join(", ", day.Short)}");
        if (days.Count >= 3 && days.TakeLast(3).All(static one => one is { HasSeason: true, Fights: 0 }))
            Complain("three days of a season without a new fight");
    }

    /// <summary>Whether it was so on more than that many evenings in a row, and still is.</summary>
    private bool Lasts(int evenings, Func<Day, bool> isSo) => days.Count > evenings && days.TakeLast(evenings + 1).All(isSo);

    /// <summary>Whatever grows adds to its own sum.</summary>
    private static Dictionary<string, long> Growth()
    {
        // All students and worn pieces are summed, so a new student also raises levels and stars.
        // A tier or a weapon's star weighs 100 levels, so that a level that starts over cannot
        // hide it: tier 1 at level 10 is 110, tier 2 at level 1 is 201.
        var students = Account.CharacterInventory.All.ToList();
        return new()
        {
            ["levels"] = students.Sum(static one => one.Level),
            ["stars"] = students.Sum(static one => one.StarGrade),
            ["skills"] = students.Sum(static one => one.DB.ExSkillLevel + one.DB.PublicSkillLevel + one.DB.PassiveSkillLevel
                + one.DB.ExtraPassiveSkillLevel),
            ["equipment"] = Account.EquipmentInventory.All.Where(static piece => piece.IsBounded)
                .Sum(static piece => piece.Level + 100 * (long)piece.Tier),
            ["weapons"] = students.Sum(static one => Account.WeaponListInfo.Find(one.ServerId) is WeaponObject weapon
                ? weapon.Level + 100 * weapon.StarGrade : 0),
        };
    }

    /// <summary>Two doors of one house are one place.</summary>
    private static IEnumerable<string> Places() => DataManager.Need<OpenConditionData>().Conditions
        .Where(static condition => Account.OpenCondition.Check(condition.ContentType) is { Condition: OpenCondition.Open })
        .Select(static condition => condition.ContentType).Where(static content =>
            DataManager.Need<OpenConditionData>().GetExcel(content)?.ContentsOpenShow == true)
        .Select(static content => content switch
        {
            OpenConditionContent.WeekDungeon_Chase => OpenConditionContent.WeekDungeon,
            OpenConditionContent.EventPermanent => OpenConditionContent.EventContent,
            OpenConditionContent.WorldRaid => OpenConditionContent.EventStage_1,
            OpenConditionContent.ShiftingCraft => OpenConditionContent.Craft,
            OpenConditionContent.Cafe_Invite => OpenConditionContent.Cafe,
            _ => content,
        }).Distinct().Select(static content => $"{content}");

    /// <summary>Of what more than two weeks' income lay about for two weeks, although there is a use for it.</summary>
    private List<(string What, long Held, long Income)> Piles()
    {
        // On day 20 these are the days 7 to 20. Before day 14 there are not yet two weeks to
        // judge, and no pile is named.
        var weeks = days.Where(day => day.Number > days[^1].Number - TwoWeeks).ToList();
        if (days[^1].Number < TwoWeeks)
            return [];
        var income = Uses.ByKind(weeks.SelectMany(static day => day.Gained));
        // Taken for each evening by itself, because the lowest of them decides below.
        var held = weeks.Select(static day => Uses.ByKind(day.Left.Where(Uses.IsIdle))).ToList();
        // What was there on the poorest evening has lain untouched by need. With 900, 500 and 700
        // held and an income of 400, the pile is 500 and is named if that also pays for the
        // cheapest use. A kind without income in these weeks does not appear.
        return [.. income.Select(kind => (kind.Key, Held: held.Min(day => day.GetValueOrDefault(kind.Key)), kind.Value))
            .Where(static pile => pile.Held > pile.Value && pile.Held >= Uses.CheapestFor(pile.Key)).OrderBy(static pile => pile.Key)];
    }

    /// <summary>
    /// The cells must keep the number and order of the headings in Table.
    /// </summary>
    private static string Row(Day day, List<string> opened, List<(string What, long Held, long Income)> piles)
    {
        var gems = new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.Gem);
        var team = string.Join(" ", MonthTests.Team.Take(4).Select(static one => $"{one.Level}/{one.StarGrade}"));
        // The invariant culture keeps separators alike on each machine. Points for stages are the
        // rest: 120 spent with 50 for the season gives "50, 70".
        return string.Create(CultureInfo.InvariantCulture,
            $"| {day.Number} | {Account.AccountInfo.Level} | {team} | {day.Wins}/{day.Fights} | {day.Seconds / 60:0} | "
            + $"{day.SeasonPoints}, {day.PointsSpent - day.SeasonPoints} | "
            + $"{day.Gained.GetValueOrDefault(gold):N0}, {MonthTests.Gold:N0} | "
            + $"{day.Gained.GetValueOrDefault(gems)}, {day.Left.GetValueOrDefault(gems)} | "
            + $"{string.Join(", ", opened)} | {string.Join(", ", day.Grown)} | {string.Join(", ", day.Missing)} | "
            + $"{string.Join(", ", piles.Select(static pile => pile.What))} |");
    }

    /// <summary>
    /// Call it after End: a day still open has an empty line, which would break the table.
    /// </summary>
    public string Table()
    {
        var table = new StringBuilder($"\n{player}\n\n| day | level | team's levels and stars | fights won | minutes | "
            + "points for season, stages | gold in, left | gems in, left | opens | grows | short of | piles up |\n"
            + "|---|---|---|---|---|---|---|---|---|---|---|---|\n");
        foreach (var day in days)
            table.AppendLine(day.Line);
        return table.ToString();
    }
}
