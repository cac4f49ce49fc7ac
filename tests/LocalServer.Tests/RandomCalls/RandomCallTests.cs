using System.Globalization;
using System.Reflection;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// `./test --calls [SEED [COUNT]]` sends 100,000. Whatever the players of a month do, in the folder Month/Habits, is what the changed
/// client begins with: a new family of calls needs a habit there and nothing here.
/// </summary>
[Collection(World.Collection)]
public sealed class RandomCallTests
{
    private const int CallsOfAccount = 2500;

    [Fact]
    public async Task A_changed_client_finds_no_fault_no_gain_and_no_loss()
    {
        var accounts = Path.Combine(Path.GetTempPath(), $"zorv-accounts-{Environment.ProcessId}.db");
        var played = new List<(Protocol Protocol, string Packet)>();
        await using var month = new MonthTests();
        Send(accounts, month.Live(2, accounts, (protocol, packet) => played.Add((protocol, packet))), played, seed: 1, count: 2000);
        File.Delete(accounts);
    }

    /// <summary>
    /// What the clients of several processes begin with, in the folder that ZORV_LIVED names: their calls take far less time than these days.
    /// </summary>
    [Fact(Explicit = true)]
    public async Task Days_are_lived()
    {
        using var calls = File.CreateText(Calls("lived"));
        await using var month = new MonthTests();
        var now = month.Live(Setting("ZORV_DAYS", 16), Accounts, (protocol, packet) => Keep(calls, protocol, packet));
        File.WriteAllText(Path.Combine(Lived, "now"), now.ToString("O", CultureInfo.InvariantCulture));
    }

    /// <summary>Beside the days, in a process of its own.</summary>
    [Fact(Explicit = true)]
    public void Tests_are_heard()
    {
        using var calls = File.CreateText(Calls("heard"));
        ListenToTests((_, protocol, packet) => Keep(calls, protocol, packet), static _ => true);
    }

    /// <summary>With `ZORV_CALLS=EventContent` those of one family alone.</summary>
    [Fact(Explicit = true)]
    public void A_changed_client_finds_none_in_many_calls() =>
        Send(Accounts, DateTime.Parse(File.ReadAllText(Path.Combine(Lived, "now")), CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind),
            [.. File.ReadLines(Calls("lived")).Concat(File.ReadLines(Calls("heard"))).Select(static line => line.Split('\t', 2))
                .Select(static words => (Enum.Parse<Protocol>(words[0]), words[1]))], Setting("ZORV_SEED", 1), Setting("ZORV_COUNT", 100_000));

    private static string Lived => Environment.GetEnvironmentVariable("ZORV_LIVED") ?? "";

    private static string Accounts => Path.Combine(Lived, "accounts.db");

    private static string Calls(string source) => Path.Combine(Lived, source);

    private static void Keep(StreamWriter calls, Protocol protocol, string packet)
    {
        // Tests send several at once.
        lock (calls)
            calls.WriteLine($"{protocol}\t{packet.ReplaceLineEndings("")}");
    }

    /// <summary>Calls that no habit sends are known from the tests of their rules, of which `isWanted` gets the names.</summary>
    internal static void ListenToTests(Action<GameServer, Protocol, string> heard, Predicate<string> isWanted)
    {
        Guest.Heard = heard;
        foreach (var type in typeof(Guest).Assembly.GetTypes().Where(static type => type.GetConstructor([]) != null
            && type.GetFields(BindingFlags.NonPublic | BindingFlags.Instance).Any(static field => field.FieldType == typeof(Guest))))
            foreach (var test in type.GetMethods().Where(method => method.GetCustomAttribute<FactAttribute>() != null
                && method.ReturnType == typeof(void) && method.GetParameters().Length == 0
                && isWanted($"{type.Name}.{method.Name}")))
            {
                try
                {
                    var instance = Activator.CreateInstance(type);
                    using var guests = instance as IDisposable;
                    test.Invoke(instance, []);
                }
                catch (Exception)
                {
                    // The test says so itself.
                }
            }
        Guest.Heard = static (_, _, _) => { };
    }

    internal static int Setting(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out var value) ? value : usual;

    private static void Send(string accounts, DateTime now, List<(Protocol Protocol, string Packet)> played, int seed, int count)
    {
        if (Environment.GetEnvironmentVariable("ZORV_CALLS") is { Length: > 0 } family)
            played.RemoveAll(call => !$"{call.Protocol}".StartsWith(family, StringComparison.Ordinal));
        var (faults, sent, granted) = (new List<string>(), 0, 0);
        var kinds = new HashSet<Protocol>();
        // Again and again with the whole account: this one spends what it can.
        for (; sent < count && faults.Count < 30; seed++)
        {
            // The next day brings new tickets.
            using var client = new RandomClient(accounts, now.AddDays(1), played, seed);
            client.Go(Math.Min(CallsOfAccount, count - sent));
            sent += client.Sent;
            granted += client.Granted;
            kinds.UnionWith(client.Kinds);
            faults.AddRange(client.Faults.Select(fault => $"seed {seed}: {fault}"));
        }
        Console.WriteLine($"{sent} calls, {granted} of them granted, of {kinds.Count} kinds");
        Assert.True(faults.Count == 0, string.Join("\n", faults.Order(StringComparer.Ordinal)));
        Assert.True(granted > sent / 20);
    }
}
