using System.Diagnostics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// Walks a road once and writes down all that it needs; then again for each of these things, with that one broken. Whatever
/// fails, the player must never be locked out.
/// </summary>
[Collection(World.Collection)]
public sealed class TroubleWalk
{
    /// <summary>For each road; `./test --trouble` takes all the time that it needs.</summary>
    private static readonly TimeSpan SampleTime = TimeSpan.FromSeconds(25);

    private static readonly Dictionary<string, string> Endings = [];

    public static TheoryData<string> Roads => [.. Road.Names];

    public sealed record Case(Need Need, Harm Harm)
    {
        public override string ToString() => $"{Need}: {Harm}";
    }

    [Theory]
    [MemberData(nameof(Roads))]
    public void Nothing_that_fails_locks_the_player_out(string road)
    {
        var cases = CasesOf(Road.Load(road));
        var watch = Stopwatch.StartNew();
        var faults = new List<string>();
        // The same ones each time, from all over the road.
        foreach (var (number, item) in cases.Index().OrderBy(static entry => XXHashService.CalculateHash($"{entry.Item}")))
        {
            if (watch.Elapsed > SampleTime / Road.Names.Count())
                break;
            if (FaultOf(Road.Load(road), item) is { } fault)
                faults.Add($"{number} {item}\n{fault}\n  again: ./test --trouble {road} {number}");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>The road itself, with nothing broken, and all that can break.</summary>
    public static List<Case> CasesOf(Road road)
    {
        var trouble = new Trouble(null, default);
        using var device = new Device(trouble, road.After == null ? null : EndingOf(road.After), road.Level);
        var fault = Walk(device, trouble, road);
        Assert.True(fault == null, $"The road {road.Name} can't be walked: {fault}");
        return [.. trouble.Needs.SelectMany(static need => need.Harms.Select(harm => new Case(need, harm)))];
    }

    /// <summary>Null when the player could go on.</summary>
    public static string? FaultOf(Road road, Case item)
    {
        var past = road.After == null ? null : EndingOf(road.After);
        var trouble = new Trouble(item.Need, item.Harm);
        using var device = new Device(trouble, past, road.Level);
        return Walk(device, trouble, road);
    }

    internal static string? Walk(Device device, Trouble trouble, Road road)
    {
        var player = new Player(device, trouble);
        Step[] entry = road.After == null ? [] : [new("tap", nameof(UITitle), "screenEventTrigger", ""), new("login", "", "", "")];
        string?[] faults = [player.Walk([.. entry, .. road.Steps]), .. player.Leftovers()];
        return faults.OfType<string>().ToArray() is { Length: > 0 } found ? $"  {string.Join("\n  ", found)}\n    {string.Join("\n    ", device.LastLines)}" : null;
    }

    /// <summary>The device and the servers as a road leaves them.</summary>
    internal static string EndingOf(string name)
    {
        if (Endings.TryGetValue(name, out var known))
            return known;
        var road = Road.Load(name);
        var trouble = new Trouble(null, default);
        var device = new Device(trouble, road.After == null ? null : EndingOf(road.After), road.Level);
        var fault = Walk(device, trouble, road);
        Assert.True(fault == null, $"The road {name} can't be walked: {fault}");
        return Endings[name] = device.Leave();
    }
}

/// <summary>`./test --trouble [ROAD [CASE]]`: everything, or one case again, by its number or by a part of what is broken.</summary>
[Collection(World.Collection)]
public sealed class WholeTrouble
{
    [Fact(Explicit = true)]
    public void Everything_that_a_road_needs_fails_once()
    {
        var road = Environment.GetEnvironmentVariable("ZORV_ROAD") ?? "";
        var (part, parts) = Environment.GetEnvironmentVariable("ZORV_PART")?.Split('/') is [var a, var b] ? (int.Parse(a, null), int.Parse(b, null)) : (1, 1);
        var only = Environment.GetEnvironmentVariable("ZORV_CASE") ?? "";
        var faults = 0;
        // The game's own log would drown the report.
        var report = Console.Out;
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
        foreach (var name in Road.Names.Where(name => road is "" || name == road))
        {
            var cases = TroubleWalk.CasesOf(Road.Load(name));
            foreach (var (number, item) in cases.Index())
            {
                if (only != "" ? $"{number}" != only && !$"{item}".Contains(only, StringComparison.Ordinal) : number % parts != part - 1)
                    continue;
                var watch = Stopwatch.StartNew();
                var fault = TroubleWalk.FaultOf(Road.Load(name), item);
                faults += fault == null ? 0 : 1;
                report.WriteLine($"{(fault == null ? "ok  " : "FAIL")} {name} {number} {item} ({watch.Elapsed.TotalSeconds:0.0} s){(fault == null ? "" : "\n" + fault)}");
            }
        }
        Assert.Equal(0, faults);
    }
}
