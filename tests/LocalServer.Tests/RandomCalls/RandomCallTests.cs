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
    public Task A_changed_client_finds_no_fault_no_gain_and_no_loss() => Send(days: 2, seed: 1, count: 2000);

    /// <summary>With `ZORV_CALLS=EventContent` those of one family alone.</summary>
    [Fact(Explicit = true)]
    public Task A_changed_client_finds_none_in_many_calls() => Send(days: Setting("ZORV_DAYS", 16), seed: Setting("ZORV_SEED", 1),
        count: Setting("ZORV_COUNT", 100_000));

    /// <summary>Calls that no habit sends are known from the tests of their rules.</summary>
    private static void ListenToTests(Action<Protocol, string> heard)
    {
        Guest.Heard = heard;
        foreach (var type in typeof(Guest).Assembly.GetTypes().Where(static type => type.GetConstructor([]) != null
            && type.GetFields(BindingFlags.NonPublic | BindingFlags.Instance).Any(static field => field.FieldType == typeof(Guest))))
            foreach (var test in type.GetMethods().Where(static method => method.GetCustomAttribute<FactAttribute>() != null
                && method.ReturnType == typeof(void) && method.GetParameters().Length == 0))
            {
                var instance = Activator.CreateInstance(type);
                try
                {
                    test.Invoke(instance, []);
                }
                catch (TargetInvocationException)
                {
                    // The test says so itself.
                }
                (instance as IDisposable)?.Dispose();
            }
        Guest.Heard = static (_, _) => { };
    }

    internal static int Setting(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out var value) ? value : usual;

    private static async Task Send(int days, int seed, int count)
    {
        var accounts = Path.Combine(Path.GetTempPath(), $"zorv-accounts-{Environment.ProcessId}.db");
        var played = new List<(Protocol Protocol, string Packet)>();
        await using var month = new MonthTests();
        // The next day brings new tickets.
        var now = month.Live(days, accounts, (protocol, packet) => played.Add((protocol, packet))).AddDays(1);
        if (days > 5)
            ListenToTests((protocol, packet) => played.Add((protocol, packet)));
        if (Environment.GetEnvironmentVariable("ZORV_CALLS") is { Length: > 0 } family)
            played.RemoveAll(call => !$"{call.Protocol}".StartsWith(family, StringComparison.Ordinal));
        var (faults, sent, granted) = (new List<string>(), 0, 0);
        var kinds = new HashSet<Protocol>();
        // Again and again with the whole account: this one spends what it can.
        for (; sent < count && faults.Count < 30; seed++)
        {
            using var client = new RandomClient(accounts, now, played, seed);
            client.Go(Math.Min(CallsOfAccount, count - sent));
            sent += client.Sent;
            granted += client.Granted;
            kinds.UnionWith(client.Kinds);
            faults.AddRange(client.Faults.Select(fault => $"seed {seed}: {fault}"));
        }
        File.Delete(accounts);
        Console.WriteLine($"{sent} calls, {granted} of them granted, of {kinds.Count} kinds");
        Assert.True(faults.Count == 0, string.Join("\n", faults.Order(StringComparer.Ordinal)));
        Assert.True(granted > sent / 20);
    }
}
