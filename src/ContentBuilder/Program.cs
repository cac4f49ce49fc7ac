using System.Diagnostics;
using Zorv.ContentBuilder;

// art           builds all pictures, models and sounds into the cache folder and tells where
// world         builds everything that the content server serves, art included, and tells where
// charts        shows the charts of all songs beside their melodies
// gallery OUT   writes sheets of everything that is drawn to the folder OUT; with a sheet's name behind it, that one alone
var watch = Stopwatch.StartNew();
try
{
    switch (args)
    {
        case ["art"]:
            var assets = ArtBuilder.Build(Console.WriteLine);
            // Address, kind, file and needed addresses of everything, for people and scripts; the world builder calls ArtBuilder itself.
            var index = Path.Combine(Sources.Cache, "art.tsv");
            File.WriteAllLines($"{index}.{Environment.ProcessId}",
                assets.Select(asset => $"{asset.Address}\t{asset.Kind}\t{asset.File}\t{string.Join('|', asset.Needs)}"));
            File.Move($"{index}.{Environment.ProcessId}", index, true);
            Console.WriteLine($"{assets.Count} files in {watch.Elapsed.TotalSeconds:0.00} s, listed in {index}");
            return 0;
        case ["world"]:
            var world = WorldBuilder.Build(Console.WriteLine);
            foreach (var finding in world.Findings)
                Console.WriteLine(finding);
            Console.WriteLine($"{world.Folder} after {watch.Elapsed.TotalSeconds:0.00} s");
            return 0;
        case ["charts"]:
            foreach (var line in Music.Files.Select(static file => new Song(file)).Where(static song => song.Charts.Count > 0)
                .SelectMany(Charts.Show))
                Console.WriteLine(line);
            return 0;
        case ["gallery", var folder, .. var only]:
            Gallery.Write(folder, only);
            Console.WriteLine($"sheets in {Path.GetFullPath(folder)} after {watch.Elapsed.TotalSeconds:0.00} s");
            return 0;
        default:
            Console.Error.WriteLine("usage: ContentBuilder art | world | charts | gallery OUT [SHEET]");
            return 2;
    }
}
catch (Exception fault) when (fault is AggregateException or FormatException or IOException or InvalidOperationException)
{
    Console.Error.WriteLine(ContentFaults.In(fault) is { Length: > 0 } told ? string.Join('\n', told) : fault.Message);
    return 1;
}
