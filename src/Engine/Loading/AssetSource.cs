namespace Zorv.Engine;

/// <summary>Where an asset lies. `Kind` picks its decoder; what it depends on is loaded before it.</summary>
public sealed record AssetEntry(string Address, string Kind, string Location)
{
    public IReadOnlyList<string> Labels { get; init; } = [];
    public IReadOnlyList<string> Dependencies { get; init; } = [];
}

/// <summary>Knows which assets there are and reads their bytes, also from other threads. Addresses are lower-case.</summary>
public abstract class AssetSource
{
    public abstract AssetEntry? Find(string address);

    public abstract IEnumerable<AssetEntry> WithLabel(string label);

    public abstract byte[] Read(AssetEntry entry);
}

/// <summary>The files below a folder: a file's address is its path without the extension, and the extension is its kind.</summary>
public sealed class FolderSource : AssetSource
{
    private readonly Dictionary<string, AssetEntry> entries = [];

    public FolderSource(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var address = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/').ToLowerInvariant();
            entries.TryAdd(address, new AssetEntry(address, Path.GetExtension(file).TrimStart('.').ToLowerInvariant(), file));
        }
        // An atlas needs its pages, which are numbered beside it.
        foreach (var atlas in entries.Values.Where(static entry => entry.Kind == "atlas").ToArray())
            entries[atlas.Address] = atlas with
            {
                Dependencies = [.. Enumerable.Range(0, entries.Count)
                .Select(page => $"{atlas.Address}_{page}").TakeWhile(entries.ContainsKey)]
            };
    }

    public override AssetEntry? Find(string address) => entries.GetValueOrDefault(address);

    /// <summary>A folder's files carry its path as their label.</summary>
    public override IEnumerable<AssetEntry> WithLabel(string label)
    {
        var start = label.TrimEnd('/').ToLowerInvariant() + "/";
        return entries.Values.Where(entry => entry.Address.StartsWith(start, StringComparison.Ordinal));
    }

    public override byte[] Read(AssetEntry entry) => File.ReadAllBytes(entry.Location);
}

/// <summary>Asks several sources in turn.</summary>
public sealed class CombinedSource(params AssetSource[] sources) : AssetSource
{
    public override AssetEntry? Find(string address) =>
        sources.Select(source => source.Find(address)).FirstOrDefault(static entry => entry != null);

    public override IEnumerable<AssetEntry> WithLabel(string label) =>
        sources.SelectMany(source => source.WithLabel(label)).DistinctBy(static entry => entry.Address);

    /// <summary>
    /// A copy that is missing or damaged gives way to the next source's: what is delivered with a program opens before, and without, any
    /// download.
    /// </summary>
    public override byte[] Read(AssetEntry entry)
    {
        var copies = sources.Select(source => (Source: source, Entry: source.Find(entry.Address)))
            .Where(copy => copy.Entry?.Kind == entry.Kind).ToArray();
        for (var i = 0; ; i++)
        {
            try
            {
                return copies[i].Source.Read(copies[i].Entry!);
            }
            catch (Exception error) when (i + 1 < copies.Length
                && error is IOException or UnauthorizedAccessException or InvalidDataException)
            {
                // What isn't there yet is no surprise.
                if (error is not (FileNotFoundException or DirectoryNotFoundException))
                    Log.Warning($"Another copy of '{entry.Address}' is taken: {error.Message}");
            }
        }
    }
}
