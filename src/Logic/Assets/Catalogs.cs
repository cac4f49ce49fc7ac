using Newtonsoft.Json;

namespace Zorv.Assets;

/// <summary>One downloadable file as a catalog lists it.</summary>
public interface ICatalogEntry
{
    [JsonIgnore] public string EntryName { get; }
    [JsonIgnore] public long EntrySize { get; }
    [JsonIgnore] public long EntryCrc { get; }
}

/// <summary>
/// The published list of one kind of content. A document without its list is no catalog: everything on the device would count as
/// deprecated.
/// </summary>
public interface IPatchCatalog<TEntry> where TEntry : class, ICatalogEntry
{
    /// <summary>Null when the document lacks its list.</summary>
    [JsonIgnore] public IEnumerable<TEntry>? Entries { get; }
}

public static class CatalogEntries
{
    public static bool IsMatch(this ICatalogEntry entry, PatchFileInfo? file) => file != null
        && string.Equals(entry.EntryName, file.FileName, StringComparison.Ordinal) && entry.EntrySize == file.Size
        && entry.EntryCrc == file.Crc;

    public static bool IsAnyOf(this ICatalogEntry entry, IEnumerable<PatchFileInfo>? files) => files != null && files.Any(entry.IsMatch);

    /// <summary>The entries of `own` that have no equal in `other`, in their order.</summary>
    public static IEnumerable<TEntry> Diff<TEntry>(IEnumerable<TEntry>? own, IEnumerable<TEntry>? other)
    {
        var known = (other ?? []).ToHashSet();
        return (own ?? []).Where(entry => !known.Contains(entry));
    }
}

public sealed class BundleFile : ICatalogEntry
{
    public string Name { get; set; } = "";
    public long Size { get; set; }

    /// <summary>Needed before the title.</summary>
    public bool IsInbuild { get; set; }
    public long Crc { get; set; }

    string ICatalogEntry.EntryName => Name;
    long ICatalogEntry.EntrySize => Size;
    long ICatalogEntry.EntryCrc => Crc;

    [JsonIgnore] public ulong FileHash => XXHashService.CalculateHash64(Name);
    [JsonIgnore] public string Signature => $"{FileHash}_{Crc}";

    /// <summary>Where the patcher lays them.</summary>
    public static string Folder => Folders.Persistent + "/AssetBundls/";

    public string GetFilePath() => GetFilePath(Folder);

    public string GetFilePath(string root) => Folders.Inside(root, Name);

    public string GetFileHashPath() => GetFileHashPath(Folder);

    public string GetFileHashPath(string root) => $"{root}{Signature}.dat";

    public override bool Equals(object? obj) =>
        obj is BundleFile other && string.Equals(Name, other.Name, StringComparison.Ordinal) && (Size, Crc) == (other.Size, other.Crc);

    // More than equality looks at: two sets also tell entries apart that differ in their place in the patch.
    public override int GetHashCode() => HashCode.Combine(Name, Size, IsInbuild, Crc);

    public override string ToString() => $"Name: {Name}, Size: {Size}, Hash: {FileHash}, CRC: {Crc}";
}

public sealed class BundleDownloadInfo : IPatchCatalog<BundleFile>
{
    public BundleFile[]? BundleFiles { get; set; }

    IEnumerable<BundleFile>? IPatchCatalog<BundleFile>.Entries => BundleFiles;

    public IEnumerable<BundleFile> Diff(BundleDownloadInfo? other) => CatalogEntries.Diff(BundleFiles, other?.BundleFiles);

    public override bool Equals(object? obj) => obj is BundleDownloadInfo other
        && (BundleFiles == other.BundleFiles || BundleFiles != null && BundleFiles.Length == other.BundleFiles?.Length
            && BundleFiles.All(other.BundleFiles.Contains));

    public override int GetHashCode() => BundleFiles?.Length ?? 0;
}

public sealed class TableBundle : ICatalogEntry
{
    public string Name { get; set; } = "";
    public long Size { get; set; }
    public long Crc { get; set; }
    [JsonProperty("isInbuild")] public bool isInbuild { get; set; }
    [JsonProperty("isChanged")] public bool isChanged { get; set; }
    public bool IsPrologue { get; set; }
    public bool IsSplitDownload { get; set; }

    /// <summary>Lower-case relative paths of the files it packs.</summary>
    public List<string>? Includes { get; set; }

    string ICatalogEntry.EntryName => Name;
    long ICatalogEntry.EntrySize => Size;
    long ICatalogEntry.EntryCrc => Crc;

    public override bool Equals(object? obj) =>
        obj is TableBundle other && string.Equals(Name, other.Name, StringComparison.Ordinal) && (Size, Crc) == (other.Size, other.Crc);

    public override int GetHashCode() => HashCode.Combine(Name, Size, Crc);
}

public sealed class TableCatalog : IPatchCatalog<TableBundle>
{
    public Dictionary<string, TableBundle>? Table { get; set; }

    IEnumerable<TableBundle>? IPatchCatalog<TableBundle>.Entries => Table?.Values;

    public IEnumerable<TableBundle> Diff(TableCatalog? other) => CatalogEntries.Diff(Table?.Values, other?.Table?.Values);
}

public enum MediaType
{
    None = 0,
    Audio = 1,
    Video = 2,
    Texture = 3,
}

public sealed class Media : ICatalogEntry
{
    /// <summary>With folders; the place on the server and in the build.</summary>
    public string path { get; set; } = "";
    public string fileName { get; set; } = "";
    public long bytes { get; set; }
    public long Crc { get; set; }

    /// <summary>A copy is delivered with the application.</summary>
    public bool isInbuild { get; set; }
    public bool IsSplitDownload { get; set; }

    /// <summary>The delivered copy is outdated, or the file is needed before the title.</summary>
    public bool isChanged { get; set; }
    public MediaType mediaType { get; set; }

    string ICatalogEntry.EntryName => fileName;
    long ICatalogEntry.EntrySize => bytes;
    long ICatalogEntry.EntryCrc => Crc;

    public override bool Equals(object? obj) =>
        obj is Media other && string.Equals(fileName, other.fileName, StringComparison.Ordinal) && (bytes, Crc) == (other.bytes, other.Crc);

    public override int GetHashCode() => HashCode.Combine(fileName, bytes, Crc);

    public override string ToString() => $"{path}:{bytes}:{Crc}";
}

public sealed class MediaCatalog : IPatchCatalog<Media>
{
    /// <summary>By lower-case media key.</summary>
    public Dictionary<string, Media>? Table { get; set; }
    public List<Media>? MediaList { get; set; }

    IEnumerable<Media>? IPatchCatalog<Media>.Entries => Table?.Values;

    public bool TryGet(string key, out Media? media)
    {
        media = null;
        return Table?.TryGetValue(key.ToLowerInvariant(), out media) == true;
    }

    public IEnumerable<Media> Diff(MediaCatalog? other) => CatalogEntries.Diff(Table?.Values, other?.Table?.Values);
}
