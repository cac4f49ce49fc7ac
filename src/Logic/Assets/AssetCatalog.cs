using System.IO.Compression;
using Newtonsoft.Json;

namespace Zorv.Assets;

/// <summary>Which address lies in which bundle. The content builder writes it, the asset loader works by it.</summary>
public sealed class AssetCatalog
{
    public List<AssetLine> Assets { get; set; } = [];

    /// <summary>A document that is no such catalog is refused.</summary>
    public static AssetCatalog Parse(string text) =>
        JsonConvert.DeserializeObject<AssetCatalog>(text) is { Assets.Count: > 0 } catalog
        && catalog.Assets.TrueForAll(static line => line is { Address: not "", Bundle: not "", Entry: not "" })
            ? catalog : throw new InvalidDataException("The asset catalog lists nothing.");

    public string Write() => JsonConvert.SerializeObject(this,
        new JsonSerializerSettings { DefaultValueHandling = DefaultValueHandling.Ignore });
}

public sealed class AssetLine
{
    public string Address { get; set; } = "";
    public string Kind { get; set; } = "";
    public string Bundle { get; set; } = "";
    public string Entry { get; set; } = "";
    public string[]? Needs { get; set; }
    public string[]? Labels { get; set; }
}

/// <summary>
/// Downloaded bundles: zip archives of data files in one folder. Each read opens its bundle and closes it again, so that the patcher can
/// replace it.
/// </summary>
public sealed class BundleSource : AssetSource
{
    private const long LargestAsset = 1L << 30;

    private readonly string folder;
    private readonly Dictionary<string, AssetEntry> entries = [];
    private readonly Dictionary<string, List<AssetEntry>> labels = new(StringComparer.OrdinalIgnoreCase);

    public BundleSource(AssetCatalog catalog, string folder)
    {
        this.folder = folder;
        foreach (var line in catalog.Assets)
        {
            var address = line.Address.ToLowerInvariant();
            var entry = new AssetEntry(address, line.Kind, $"{line.Bundle}|{line.Entry}")
            {
                Dependencies = line.Needs ?? [],
                Labels = line.Labels ?? []
            };
            entries.TryAdd(address, entry);
            foreach (var label in entry.Labels)
            {
                if (!labels.TryGetValue(label, out var list))
                    labels[label] = list = [];
                list.Add(entry);
            }
        }
    }

    public IEnumerable<AssetEntry> All => entries.Values;

    public override AssetEntry? Find(string address) => entries.GetValueOrDefault(address);

    public override IEnumerable<AssetEntry> WithLabel(string label) => labels.GetValueOrDefault(label) ?? [];

    public override byte[] Read(AssetEntry entry)
    {
        var cut = entry.Location.IndexOf('|');
        var bundle = entry.Location[..cut];
        try
        {
            return BundleDirectory.Read(Folders.Inside(folder, bundle), entry.Location[(cut + 1)..], LargestAsset)
                ?? throw new FileNotFoundException($"The bundle lacks '{entry.Address}'.");
        }
        catch (InvalidDataException)
        {
            PatchFileInfo.Forget(folder, bundle);
            throw;
        }
    }
}

/// <summary>Reads entries of archives from outside: never more than they may hold, and only if their checksum agrees.</summary>
public static class ZipContent
{
    public static byte[] Read(ZipArchiveEntry entry, long limit)
    {
        if (entry.Length > limit)
            throw new InvalidDataException($"{entry.FullName} claims {entry.Length} bytes.");
        using var stream = entry.Open();
        return Read(stream, entry.FullName, entry.Length, entry.CompressedLength, entry.Crc32, limit);
    }

    internal static byte[] Read(Stream stream, string name, long length, long packed, uint crc, long limit)
    {
        // What an entry claims is believed only as far as the bytes that are there make it likely.
        var content = new MemoryStream((int)Math.Min(length, Math.Max(packed * 8, 4096)));
        var buffer = new byte[64 * 1024];
        for (int count; (count = stream.Read(buffer)) > 0;)
        {
            content.Write(buffer, 0, count);
            if (content.Length > limit)
                throw new InvalidDataException($"{name} is larger than anything that belongs there.");
        }
        var bytes = content.Length == content.Capacity ? content.GetBuffer() : content.ToArray();
        return System.IO.Hashing.Crc32.HashToUInt32(bytes) == crc ? bytes
            : throw new InvalidDataException($"{name} is damaged in its archive.");
    }
}
