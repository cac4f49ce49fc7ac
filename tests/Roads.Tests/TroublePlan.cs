using System.Diagnostics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// The whole trouble walk, shared by several processes through a folder. First each road is walked once and its needs are written there;
/// then each kind of need is broken once, on the shortest road that has it.
/// </summary>
[Collection(World.Collection)]
public sealed class TroublePlan
{
    /// <summary>
    /// Loads that fail leave holes, and the walk goes on to the next one: so many are broken on one way. If it fails, each is broken alone.
    /// </summary>
    private const int MostAtOnce = 10;

    private const string Suffix = ".needs";

    private sealed record Outing(string Road, Harm Harm, Need[] Needs);

    public static string Folder => Environment.GetEnvironmentVariable("ZORV_TROUBLE") ?? "";

    private static IEnumerable<string> Roads => Road.Names.Where(static name => TroubleShare.Named is "" || name == TroubleShare.Named)
        .OrderBy(static name => Road.Load(name).Steps.Count);

    [Fact(Explicit = true)]
    public void Is_made()
    {
        var share = new TroubleShare();
        Askers.AreWanted = true;
        foreach (var (number, name) in Roads.Index())
            if (share.Holds(number))
                try
                {
                    var walked = Ending.Of(name);
                    File.WriteAllLines(Path.Combine(Folder, name + Suffix), walked.Needs.Where(static need => need.Harms.Any())
                        .Select(need => string.Join('\t', [$"{need.Kind}", need.Name, .. walked.Askers!.KindsOf(need)])));
                }
                catch (Xunit.Sdk.TrueException fault)
                {
                    share.Tell(name, $"  {fault.Message}");
                }
        share.End();
    }

    /// <summary>The needs of each road, with the kinds of each.</summary>
    private static (string Road, (Need Need, string[] Kinds)[] Needs)[] ReadLists() =>
        [.. Roads.Where(static road => File.Exists(Path.Combine(Folder, road + Suffix))).Select(static road =>
            (road, File.ReadLines(Path.Combine(Folder, road + Suffix)).Select(static line => line.Split('\t'))
                .Select(static words => (new Need(Enum.Parse<NeedKind>(words[0]), words[1]), words[2..])).ToArray()))];

    private static IEnumerable<Outing> Outings((string Road, (Need Need, string[] Kinds)[] Needs)[] lists)
    {
        var known = new HashSet<string>();
        foreach (var (road, all) in lists)
        {
            // Not `Any`: all of its kinds are known afterwards.
            var needs = all.Where(item => item.Kinds.Count(known.Add) > 0).Select(static item => item.Need).ToArray();
            foreach (var same in needs.SelectMany(static need => need.Harms.Select(harm => (need, harm))).GroupBy(static item => item.harm))
                foreach (var some in same.Select(static item => item.need).GroupBy(static need => need.Kind is NeedKind.Asset or NeedKind.Clip))
                    foreach (var few in some.Chunk(some.Key ? MostAtOnce : 1))
                        yield return new(road, same.Key, few);
        }
    }

    internal static void Walk()
    {
        var share = new TroubleShare();
        var lists = ReadLists();
        var sorts = lists.SelectMany(static list => list.Needs).Select(static item => item.Need).Distinct().ToLookup(static need => need.Sort);
        foreach (var (number, outing) in Outings(lists).Index())
            if (IsMine(number))
                Walk(share, outing, sorts);
        share.End();
    }

    /// <summary>Whichever process comes first takes it.</summary>
    private static bool IsMine(int number)
    {
        try
        {
            using var claim = new FileStream(Path.Combine(Folder, $"{number}"), FileMode.CreateNew);
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }

    private static void Walk(TroubleShare share, Outing outing, ILookup<string, Need> sorts)
    {
        var road = Road.Load(outing.Road);
        var isByChance = false;
        for (var left = outing.Needs; left.Length > 0;)
        {
            var watch = Stopwatch.StartNew();
            var trouble = new Trouble(outing.Harm, left);
            var fault = TroubleWalk.FaultOf(road, trouble);
            var struck = trouble.Struck;
            if (struck.Count == 0 && fault == null && !isByChance
                && left.SelectMany(need => sorts[need.Sort]).Distinct().ToArray() is var others && others.Length > left.Length)
            {
                // Where a road picks a picture by chance, it is another one of the folder this time.
                isByChance = true;
                left = others;
                continue;
            }
            if (fault != null && struck.Count > 1)
                foreach (var need in struck)
                    Walk(share, outing with { Needs = [need] }, sorts);
            else
                share.Tell($"{road.Name} {(struck.Count == 0 ? "didn't ask again for " : "")}{string.Join(", ", struck.Count == 0 ? outing.Needs : struck)}: "
                    + $"{outing.Harm} ({watch.Elapsed.TotalSeconds:0.0} s)", fault);
            // A screen that never came has kept the player from the others.
            left = struck.Count == 0 || isByChance ? [] : [.. left.Except(struck)];
        }
    }
}
