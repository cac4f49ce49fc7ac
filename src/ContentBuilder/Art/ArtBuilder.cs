using System.Collections.Concurrent;
using System.Diagnostics;
using System.IO.Hashing;
using System.Text;

namespace Zorv.ContentBuilder;

/// <summary>A built file, the address under which the game asks for it, its kind (the loader's) and the addresses that it needs.</summary>
public sealed record BuiltAsset(string Address, string Kind, string File, string[] Needs);

/// <summary>
/// What can be rebuilt by itself: its name, the text it is made from, and its maker. `Work` tells about how long it takes beside others.
/// </summary>
public sealed record ArtGroup(string Name, string Source, Action<Output> Make, double Work = 1);

/// <summary>Where a group leaves its files: at their address, with their kind as extension.</summary>
public sealed class Output(string folder)
{
    private readonly List<string> lines = [];

    public void Add(string address, string kind, ReadOnlySpan<byte> bytes, params string[] needs)
    {
        var file = $"{address}.{kind}";
        var path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
        lock (lines) lines.Add($"{address}\t{kind}\t{file}\t{string.Join('|', needs)}");
    }

    public void Text(string address, string kind, string text, params string[] needs) =>
        Add(address, kind, Encoding.UTF8.GetBytes(text), needs);

    internal void Close() => File.WriteAllLines(Path.Combine(folder, ArtBuilder.Index), lines.Order(StringComparer.Ordinal));
}

/// <summary>
/// Makes all art and sound, or takes it from the cache. A group's folder is named after everything that it is made from,
/// this program included, so it never goes stale; it appears whole or not at all.
/// </summary>
public static class ArtBuilder
{
    internal const string Index = "index.tsv";

    /// <summary>Two builds of one program would write the same unfinished folders.</summary>
    private static readonly Lock building = new();

    private static string Root => Path.Combine(Sources.Cache, "art");

    /// <summary>Where all drawings stand, or will: a name that stays the same stands for the same content.</summary>
    public static string[] Folders() => [.. Groups().Select(static group => group.Folder)];

    private static IEnumerable<(ArtGroup Group, string Folder)> Groups()
    {
        var shared = SharedSource();
        return ArtGroups.All().Select(group => (group, FolderOf(group, Hash(shared + group.Source))));
    }

    /// <summary>
    /// While a drawing is tried out, "ZORV_DRAW=figure-Ren,place" makes only the groups with such words in their names; all others are taken
    /// as they were drawn last, though the program has changed since.
    /// </summary>
    internal static readonly string Wanted = Environment.GetEnvironmentVariable("ZORV_DRAW") ?? "";

    private static string FolderOf(ArtGroup group, string hash)
    {
        var folder = Path.Combine(Root, $"{group.Name}-{hash}");
        if (Wanted.Length == 0 || Array.Exists(Wanted.Split(','), group.Name.Contains) || !Directory.Exists(Root))
            return folder;
        return new DirectoryInfo(Root).GetDirectories($"{group.Name}-{new string('?', hash.Length)}")
            .MaxBy(static made => made.CreationTimeUtc)?.FullName ?? folder;
    }

    public static IReadOnlyList<BuiltAsset> Build(Action<string>? log = null)
    {
        lock (building)
            return BuildAll(log);
    }

    private static List<BuiltAsset> BuildAll(Action<string>? log)
    {
        var root = Root;
        Directory.CreateDirectory(root);
        var assets = new List<BuiltAsset>();
        var byWork = Groups().Select(static made => (made.Group, made.Folder, Work: Directory.Exists(made.Folder) ? 0 : made.Group.Work))
            .OrderBy(static made => made.Work).ToArray();
        // Long and short ones begin in turns, and each thread takes one at a time: some are done at any moment, and none is left alone with
        // the longest in the end.
        var groups = byWork.Select((_, i) => i % 2 == 0 ? byWork[^(1 + i / 2)] : byWork[i / 2]).ToArray();
        BuildProgress.Enter(BuildProgress.Drawings, groups.Sum(static made => made.Work));
        Parallel.ForEach(Partitioner.Create(groups, EnumerablePartitionerOptions.NoBuffering),
            new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, made =>
        {
            var (group, folder, work) = made;
            if (!Seal.Check(folder))
            {
                var watch = Stopwatch.StartNew();
                Make(group, folder);
                log?.Invoke($"{group.Name}: {watch.ElapsedMilliseconds} ms");
            }
            Directory.SetLastAccessTimeUtc(folder, DateTime.UtcNow);
            var read = File.ReadLines(Path.Combine(folder, Index)).Select(line => line.Split('\t'))
                .Select(parts => new BuiltAsset(parts[0], parts[1], Path.Combine(folder, parts[2]),
                    parts[3].Split('|', StringSplitOptions.RemoveEmptyEntries))).ToArray();
            lock (assets) assets.AddRange(read);
            BuildProgress.Step(work);
        });
        Prune(root);
        Seal.Sweep(root);
        foreach (var twice in assets.GroupBy(asset => asset.Address, StringComparer.OrdinalIgnoreCase).Where(same => same.Count() > 1))
            throw new InvalidOperationException($"two drawings claim the address {twice.First().Address}");
        return [.. assets.OrderBy(asset => asset.Address, StringComparer.Ordinal)];
    }

    private static void Make(ArtGroup group, string folder)
    {
        var unfinished = $"{folder}.{Environment.ProcessId}";
        Directory.CreateDirectory(unfinished);
        try
        {
            var output = new Output(unfinished);
            group.Make(output);
            output.Close();
            Seal.Publish(unfinished, folder);
        }
        catch (Exception fault)
        {
            Directory.Delete(unfinished, true);
            throw new InvalidOperationException(
                $"{group.Name}: {(fault is AggregateException all ? all.Flatten().InnerException : fault)!.Message}", fault);
        }
    }

    /// <summary>
    /// Lets go of what no build has used for a week. Several work trees may share the cache, so nothing younger is touched.
    /// </summary>
    private static void Prune(string root)
    {
        foreach (var folder in new DirectoryInfo(root).EnumerateDirectories()
            .Where(folder => folder.LastAccessTimeUtc < DateTime.UtcNow.AddDays(-7)))
            Seal.Delete(folder);
    }

    private static string SharedSource()
    {
        var text = new StringBuilder().Append(typeof(ArtBuilder).Module.ModuleVersionId);
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Sources.Content, "art")).Order(StringComparer.Ordinal))
            text.Append(File.ReadAllText(file));
        return text.Append(File.ReadAllText(Path.Combine(Sources.Content, "ui", "styles"))).ToString();
    }

    private static string Hash(string text) => Convert.ToHexStringLower(XxHash128.Hash(Encoding.UTF8.GetBytes(text)))[..20];
}
