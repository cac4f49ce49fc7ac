using System.Globalization;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// What the three players gained and spent in their month. Each writes it down; the last one to end, often in another process, looks for
/// what none of them could use or get.
/// </summary>
internal static class Purses
{
    /// <summary>`./test` names one folder for all three.</summary>
    private static readonly string folder = Environment.GetEnvironmentVariable("ZORV_MONTH") is { Length: > 0 } shared
        ? shared : Directory.CreateTempSubdirectory("zorv-month").FullName;

    /// <summary>Says nothing before all have ended.</summary>
    public static List<string> Compare(Diary diary, string player, int players)
    {
        Directory.CreateDirectory(folder);
        var file = Path.Combine(folder, player);
        File.WriteAllLines(file + ".part", diary.Gained.Select(static thing => $"{thing.Key}={thing.Value}").Concat(diary.Spent));
        File.Move(file + ".part", file, true);
        var all = Directory.GetFiles(folder).Where(static one => !one.EndsWith(".part", StringComparison.Ordinal)).ToList();
        if (all.Count < players)
            return [];
        var lines = all.SelectMany(File.ReadAllLines).Select(static line => line.Split('=')).ToList();
        var spent = lines.Where(static line => line.Length == 1).Select(static line => line[0]).ToHashSet();
        var gained = lines.Where(static line => line.Length == 2).GroupBy(static line => line[0])
            .ToDictionary(static kind => kind.Key,
                static kind => kind.Max(static line => long.Parse(line[1], CultureInfo.InvariantCulture)));
        var isAsked = Uses.Asked.ToHashSet();
        // What was too little for anything is still being saved.
        return [.. gained.Where(thing => !spent.Contains(thing.Key) && !Uses.IsCounted(thing.Key)
                && (!isAsked.Contains(thing.Key) || thing.Value >= Uses.CheapestFor(thing.Key)))
                .Select(static thing => $"{thing.Key}: gained, and never spent by any of the three"),
            .. isAsked.Except(gained.Keys)
                .Select(static kind => $"{kind}: asked for, and never gained by any of the three")];
    }
}
