using System.Diagnostics;
using System.IO.Hashing;
using System.Text;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>A built world: what the content server serves, and what is delivered with the application.</summary>
public sealed record World(string Folder, IReadOnlyList<string> Findings)
{
    public string Served => Path.Combine(Folder, "served");
    public string BuiltIn => Path.Combine(Folder, "builtin");
}

/// <summary>
/// Builds the sample world from content/, or takes it from the cache. Its folder is named after everything that it is made from
/// and appears whole or not at all.
/// </summary>
public static class WorldBuilder
{
    /// <summary>The newest world's folder stands here, for the content server.</summary>
    public static string Current => Path.Combine(Sources.Cache, "world", "current");

    private const string FindingsFile = "findings.txt";

    public static World Build(Action<string>? log = null)
    {
        var watch = Stopwatch.StartNew();
        var root = Path.Combine(Sources.Cache, "world");
        var known = new KnownWorld(root, Programs);
        if (known.Find() is string whole)
        {
            // A first start that was broken off leaves a quarter of a gigabyte.
            foreach (var place in Directory.GetDirectories(Sources.Cache))
                Seal.Sweep(place);
            return Take(whole);
        }
        var folder = Path.Combine(root, Signature(BuiltInFiles.Files.Concat(Publication.PlainFiles), ArtBuilder.Folders()));
        Once(folder, unfinished =>
        {
            BuildProgress.Begin();
            Names.Check();
            // A world that stands has all drawings in it: their own folders aren't needed then.
            var assets = ArtBuilder.Build(log);
            log?.Invoke($"art: {watch.ElapsedMilliseconds} ms");
            Make(new World(unfinished, []), assets, log);
        });
        BuildProgress.End();
        Forget(root, folder);
        Seal.Sweep(root);
        known.Remember(folder);
        log?.Invoke($"world: {watch.ElapsedMilliseconds} ms");
        return Take(folder);
    }

    private static World Take(string folder)
    {
        // Most starts find both as they are: a disk that is busy with something else takes its time to write.
        if (!File.Exists(Current) || File.ReadAllText(Current) != folder)
            Engine.SafeFile.Replace(Current, Encoding.UTF8.GetBytes(folder));
        // Another work tree's build sees that this one is still needed.
        if (Directory.GetLastAccessTimeUtc(folder) < DateTime.UtcNow.AddHours(-1))
            Directory.SetLastAccessTimeUtc(folder, DateTime.UtcNow);
        return new World(folder, File.ReadAllLines(Path.Combine(folder, FindingsFile)));
    }

    /// <summary>The tables and battle data alone, without any art: what a battle needs. Gives their folder.</summary>
    public static string PackTables() => PackedTables.Value;

    /// <summary>What is delivered with the application, but for its art: enough for a picture of a screen.</summary>
    public static string PackBuiltIn() => Path.Combine(PackTables(), BuiltInFolder);

    private const string BuiltInFolder = "builtin";

    private static readonly Lazy<string> PackedTables = new(static () =>
    {
        var root = Path.Combine(Sources.Cache, "tables");
        var folder = Path.Combine(root, Signature(BuiltInFiles.Delivered, []));
        Once(folder, static unfinished =>
        {
            Names.Check();
            var tables = new WorldTables();
            DataFiles.Pack(tables, unfinished);
            BuiltInFiles.Write(Path.Combine(unfinished, BuiltInFolder), tables);
        });
        Forget(root, folder);
        return folder;
    });

    /// <summary>Makes a folder that isn't there yet, whole or not at all; several processes may want it at the same time.</summary>
    private static void Once(string folder, Action<string> make)
    {
        if (Seal.Check(folder))
            return;
        var unfinished = $"{folder}.{Environment.ProcessId}";
        try
        {
            make(unfinished);
            Seal.Publish(unfinished, folder);
        }
        catch
        {
            if (Directory.Exists(unfinished))
                Directory.Delete(unfinished, true);
            throw;
        }
    }

    /// <summary>Work trees share the cache, and some process may still serve what it took this day.</summary>
    private static void Forget(string root, string folder)
    {
        Directory.SetLastAccessTimeUtc(folder, DateTime.UtcNow);
        foreach (var old in new DirectoryInfo(root).GetDirectories()
            .Where(old => !old.Name.Contains('.') && old.LastAccessTimeUtc < DateTime.UtcNow.AddDays(-1)))
            Seal.Delete(old);
    }

    private static void Make(World world, IReadOnlyList<BuiltAsset> assets, Action<string>? log)
    {
        var watch = Stopwatch.StartNew();
        var archives = Path.Combine(world.Folder, "archives");
        var tables = new WorldTables();
        BuildProgress.Enter(BuildProgress.Tables, DataFiles.TableCount);
        var includes = DataFiles.Pack(tables, archives);
        log?.Invoke($"tables: {watch.ElapsedMilliseconds} ms");
        var findings = tables.Check(archives);
        log?.Invoke($"check: {watch.ElapsedMilliseconds} ms");
        BuildProgress.Enter(1, assets.Count);
        Publication.Tables(Path.Combine(world.Served, "TableBundles"), archives, includes);
        Publication.Bundles(Path.Combine(world.Served, "Android"), assets);
        Publication.Media(Path.Combine(world.Served, "MediaResources"), assets);
        Publication.Plain(world.Served);
        Publication.Pages(world.Served, assets);
        BuiltInFiles.Write(world.BuiltIn, tables, assets);
        Directory.Delete(archives, true);
        File.WriteAllLines(Path.Combine(world.Folder, FindingsFile), findings);
        log?.Invoke($"published: {watch.ElapsedMilliseconds} ms");
    }

    /// <summary>The program's own code is a source too: its table formats, its accessors' checks.</summary>
    private static string Programs => string.Concat(new[] { typeof(WorldBuilder), typeof(DataBase), typeof(TableFile), typeof(Engine.AssetSource) }
        .Select(static type => type.Module.ModuleVersionId));

    private static string Signature(IEnumerable<string> files, string[] drawings)
    {
        var hash = new XxHash128();
        void Add(string text) => hash.Append(Encoding.UTF8.GetBytes(text));
        Add(Programs);
        foreach (var file in WorldTables.Files.Concat(DataFiles.Files).Concat(files).Distinct().Order(StringComparer.Ordinal))
        {
            Add(file);
            hash.Append(File.ReadAllBytes(file));
        }
        foreach (var folder in drawings)
            Add(folder);
        return Convert.ToHexStringLower(hash.GetCurrentHash())[..20];
    }
}
