using System.Globalization;
using Microsoft.Data.Sqlite;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// Plays the sample world for a month, by the client's calls and real battles: once eagerly, once for a quarter of an hour each evening,
/// once on Wednesdays and weekends alone. What they do in each mode stands in the folder Habits. What it prints is the table in
/// content/NUMBERS.md.
/// </summary>
[Collection(World.Collection)]
public sealed partial class MonthTests : PlayedByCalls
{
    private const int Days = 31;

    private const int DaysOfCampaign = 60;

    /// <summary>With them a short evening begins, before tickets take its time.</summary>
    private const int NewStages = 2;

    /// <summary>After these, the account is left for people that want to go on from there.</summary>
    private static readonly int[] KeptEvenings = [1, 5, 10, 20];

    private static string Kept => Path.Combine(ContentBuilder.Sources.Cache, "accounts");

    /// <summary>Minutes are those of a visit; 0 for one that ends when nothing is left to do.</summary>
    private sealed record Player(string Name, DateTime FirstDay, int[] Hours, int Minutes, Func<DateTime, bool> Comes);

    private static readonly Player[] Players =
    [
        new("eager", new(2026, 3, 1), [9, 15, 21], 0, static _ => true),
        new("casual", new(2026, 3, 12), [20], 15, static _ => true),
        new("Wednesdays and weekends", new(2026, 3, 24), [20], 30,
            static day => day.DayOfWeek is DayOfWeek.Wednesday or DayOfWeek.Saturday or DayOfWeek.Sunday),
    ];

    /// <summary>A process each, when the whole suite runs: ZORV_PLAYER is a number, from 1 on.</summary>
    public static TheoryData<string> Names => Environment.GetEnvironmentVariable("ZORV_PLAYER") is { Length: > 0 } number
        ? [Players[int.Parse(number, CultureInfo.InvariantCulture) - 1].Name] : [.. Players.Select(static player => player.Name)];

    /// <summary>For luck that a person names: ZORV_SEEDS=10 takes the first ten, 6-10 the last five of them.</summary>
    public static TheoryData<string, int> Lucks
    {
        get
        {
            var data = new TheoryData<string, int>();
            var seeds = (Environment.GetEnvironmentVariable("ZORV_SEEDS") is { Length: > 0 } range ? range : "10").Split('-')
                .Select(static number => int.Parse(number, CultureInfo.InvariantCulture)).ToList();
            for (var seed = seeds.Count > 1 ? seeds[0] : 1; seed <= seeds[^1]; seed++)
                foreach (string name in Names)
                    data.Add(name, seed);
            return data;
        }
    }

    /// <summary>By hand, after numbers have changed: one month may go well by luck. Some minutes, or a process for each ZORV_PLAYER.</summary>
    [Theory(Explicit = true)]
    [MemberData(nameof(Lucks))]
    public void With_other_luck_it_has_so_too(string name, int seed)
    {
        luck = seed;
        play.Server.Random = new PseudoRandom(seed);
        var player = Array.Find(Players, player => player.Name == name)!;
        var diary = new Diary(name, player.Minutes);
        for (var day = 1; day <= Days; day++)
            Live(player, diary, day);
        Console.WriteLine($"{name}, luck {seed}{diary.Table()}{string.Join("\n", diary.Troubles)}\n");
        Assert.True(diary.Troubles.Count == 0, string.Join("\n", diary.Troubles));
    }

    /// <summary>By hand, after the later regions have changed: two minutes. Lessons and what follows them are left out.</summary>
    [Fact(Explicit = true)]
    public void The_eager_player_wins_the_whole_campaign()
    {
        var diary = new Diary(Players[0].Name, 0);
        var day = 0;
        List<string> ahead;
        do
        {
            Live(Players[0], diary, ++day);
            ahead = Stages.Ahead();
            Console.WriteLine($"Day {day}, level {Strength}: {ahead.Count} ahead, next {ahead.FirstOrDefault()}");
        }
        while (ahead.Count > 0 && day < DaysOfCampaign);
        Assert.True(ahead.Count == 0, $"After {day} days: {string.Join(", ", ahead)}");
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void A_month_has_a_step_for_each_evening(string name)
    {
        var player = Array.Find(Players, player => player.Name == name)!;
        var diary = new Diary(name, player.Minutes);
        for (var day = 1; day <= Days; day++)
            if (Live(player, diary, day) && Array.IndexOf(KeptEvenings, day) >= 0)
                KeepAccount(Path.Combine(Kept, $"{name.Split(' ')[0].ToLowerInvariant()}-{day:00}.db"));
        // On an earlier day than her last one she would have to wait for what lies ahead of the clock.
        Console.WriteLine($"Accounts after some of the evenings lie in {Kept}. The day after the last of them: "
            + $"./play --account FILE --day \"{player.FirstDay.AddDays(KeptEvenings[^1]):yyyy-MM-dd} 19:50\"");
        Console.WriteLine(diary.Table());
        diary.Troubles.AddRange(Purses.Compare(diary, name, Players.Length));
        Assert.True(diary.Troubles.Count == 0, string.Join("\n", diary.Troubles));
    }

    /// <summary>False on a day without a visit.</summary>
    private bool Live(Player player, Diary diary, int day)
    {
        var date = player.FirstDay.AddDays(day - 1);
        if (day > 1 && !player.Comes(date))
            return false;
        yesterday = today;
        today = diary.Begin(day);
        foreach (var hour in player.Hours)
        {
            Now = date.AddHours(hour);
            Visit(player.Minutes);
        }
        diary.End();
        return true;
    }

    /// <summary>The eager player's first days, for others that go on with the account; `heard` gets each call as it was sent.</summary>
    internal DateTime Live(int days, string accounts, Action<Protocol, string> heard)
    {
        play.Server.Granted = heard;
        var diary = new Diary(Players[0].Name, 0);
        for (var day = 1; day <= days; day++)
            Live(Players[0], diary, day);
        KeepAccount(accounts);
        return Now;
    }

    private void KeepAccount(string file)
    {
        Directory.CreateDirectory(Kept);
        File.Delete(file);
        using var accounts = new SqliteConnection($"Data Source={Path.Combine(world.Folder, "accounts.db")};Pooling=False");
        accounts.Open();
        using var copy = accounts.CreateCommand();
        copy.CommandText = "VACUUM INTO $0";
        copy.Parameters.AddWithValue("$0", file);
        copy.ExecuteNonQuery();
    }

    /// <summary>A name, and what the first login would explain: a person that goes on with the account has read it.</summary>
    private void Introduce()
    {
        Do<AccountNicknameNetworkTask>(static task => task.Nickname = "Mina");
        Do<AccountSetTutorialNetworkTask>(static task =>
            task.TutorialIds = [.. DataManager.GetTable<TutorialExcelTable>().Rows().Select(static row => row.ID)]);
    }

    private void Visit(int minutes)
    {
        secondsLeft = minutes == 0 ? double.MaxValue : minutes * 60;
        Enter();
        Account.OpenCondition.Refresh();
        if (Account.AccountInfo.TutorialCompletionIds.Count == 0)
            Introduce();
        isAtChores = true;
        Do(static habit => habit.TakeFree());
        isAtChores = false;
        if (minutes > 0)
            habits.OfType<Stages>().Single().FightNew(NewStages);
        isAtChores = true;
        Do(static habit => habit.UseTickets());
        isAtChores = false;
        Buy();
        if (Open().FirstOrDefault(static habit => habit.Season != 0) is Habit season)
        {
            today.HasSeason = true;
            var before = today.PointsSpent;
            season.SpendPoints(Points / 2);
            today.SeasonPoints += today.PointsSpent - before;
        }
        Do(habit =>
        {
            if (habit.Season == 0)
                habit.SpendPoints(Points);
        });
        Do(static habit => habit.TakeFree());
        Buy();
    }

    /// <summary>Levels come before everything else that costs gold, and once more with what was bought.</summary>
    private void Buy()
    {
        Grow();
        foreach (var shops in Open().OfType<Shops>())
            shops.BuyAwaited();
        Do(static habit => habit.Buy());
        Grow();
    }
}
