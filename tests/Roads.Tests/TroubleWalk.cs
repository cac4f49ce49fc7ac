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
    /// <summary>For each road; `./test --trouble` takes all that it needs.</summary>
    private const int SampleSize = 2;

    private const string FirstReturn = "Return";

    public sealed record Case(Need Need, Harm Harm)
    {
        public override string ToString() => $"{Need}: {Harm}";
    }

    [Theory]
    [MemberData(nameof(Road.Ours), MemberType = typeof(Road))]
    public void Nothing_that_fails_locks_the_player_out(string road)
    {
        var cases = CasesOf(Road.Load(road));
        var faults = new List<string>();
        // The same ones each time, on every machine, from all over the road.
        foreach (var (number, item) in cases.Index().OrderBy(static entry => XXHashService.CalculateHash($"{entry.Item}")).Take(SampleSize))
            if (FaultOf(Road.Load(road), item) is string fault)
                faults.Add($"{number} {item}\n{fault}\n  again: ./test --trouble {road} {number}");
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// One of each sort. What every start needs is broken on the road "Return" alone, calls excepted.
    /// </summary>
    public static List<Case> CasesOf(Road road)
    {
        HashSet<Need> known = road.After == null || road.Name == FirstReturn ? []
            : [.. Ending.Of(FirstReturn).Needs.Where(static need => need.Kind != NeedKind.Call)];
        return [.. Ending.Of(road.Name).Needs.Where(need => !known.Contains(need)).DistinctBy(static need => need.Sort).SelectMany(Broken)];
    }

    public static List<Case> AllCasesOf(Road road) => [.. Ending.Of(road.Name).Needs.SelectMany(Broken)];

    private static IEnumerable<Case> Broken(Need need) => need.Harms.Select(harm => new Case(need, harm));

    /// <summary>Null when the player could go on.</summary>
    public static string? FaultOf(Road road, Case item) => FaultOf(road, new Trouble(item.Need, item.Harm));

    internal static string? FaultOf(Road road, Trouble trouble)
    {
        using var device = Ending.Before(road, trouble);
        return Walk(device, trouble, road);
    }

    /// <summary>The way of a player that has played before.</summary>
    internal static IReadOnlyList<Step> Entry { get; } = [new("tap", nameof(UITitle), "screenEventTrigger", ""), new("login", "", "", "")];

    internal static string? Walk(Device device, Trouble trouble, Road road, Action<Step>? settled = null)
    {
        var player = new Player(device, trouble) { Settled = settled };
        string?[] faults = [player.Walk([.. road.After == null ? [] : Entry, .. road.Steps]), .. player.Leftovers()];
        return faults.OfType<string>().ToArray() is { Length: > 0 } found
            ? $"  {string.Join("\n  ", found)}\n    {string.Join("\n    ", device.LastLines)}" : null;
    }
}

/// <summary>
/// `./test --trouble [ROAD [CASE]]`: everything that one road needs or all of them, once in each way in which it is asked for; or one case
/// again, by its number or by a part of what is broken.
/// </summary>
[Collection(World.Collection)]
public sealed class WholeTrouble
{
    [Fact(Explicit = true)]
    public void Everything_that_a_road_needs_fails_once()
    {
        var only = TroubleShare.Only;
        if (only == "")
        {
            if (TroublePlan.Folder != "")
                TroublePlan.Walk();
            return;
        }
        var isOne = int.TryParse(only, out _);
        var share = new TroubleShare(isLogged: isOne);
        foreach (var name in Road.Names.Where(static name => name == TroubleShare.Named))
            foreach (var (number, item) in (isOne ? TroubleWalk.CasesOf(Road.Load(name)) : TroubleWalk.AllCasesOf(Road.Load(name))).Index())
            {
                if (isOne ? $"{number}" != only : !$"{item}".Contains(only, StringComparison.Ordinal))
                    continue;
                var watch = Stopwatch.StartNew();
                var fault = TroubleWalk.FaultOf(Road.Load(name), item);
                share.Tell($"{name} {item} ({watch.Elapsed.TotalSeconds:0.0} s)", fault);
            }
        share.End();
    }
}
