using System.IO.Hashing;
using System.Text;
using ICSharpCode.SharpZipLib.Zip;

namespace Zorv.Assets;

/// Where the downloaded table archives lie. The patcher knows.
public interface ITableArchives
{
    /// The archive that packs a file, by its lower-case relative path; empty when none does.
    string FindArchive(string relativePath);

    string GetFilePath(string archive);
}

/// Reads data files out of the password-protected table archives, by bare file name.
public sealed class BundleLogicDataReader(ITableArchives? archives = null) : ILogicDataReader
{
    private static readonly string[] Cached = ["Excel.zip", "Module.zip", "Battle.zip"];

    /// No data file comes near this; an entry that claims more is refused.
    private const long LargestEntry = 1L << 30;

    private readonly Dictionary<string, byte[]> _dataCache = [];

    /// What a reader asks that was made without archives of its own.
    public static ITableArchives? Installed { get; set; }

    private ITableArchives Archives => archives ?? Installed ?? throw new FileNotFoundException("No table archives are installed.");

    public byte[]? ReadBinary(string name, string extension)
    {
        var path = PathHelper.CombineFileName(name, extension).ToLowerInvariant();
        var file = path[(path.LastIndexOf('/') + 1)..];
        if (_dataCache.TryGetValue(file, out var cached))
            return cached;
        using var zip = Open(Archives.FindArchive(path));
        foreach (ZipEntry entry in zip)
            if (entry.IsFile && entry.Name.Equals(file, StringComparison.OrdinalIgnoreCase))
                return Read(zip, entry);
        return null;
    }

    public string ReadText(string name, string extension)
    {
        var bytes = ReadBinary(name, extension) ?? [];
        return Encoding.UTF8.GetString(bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? bytes.AsSpan(3) : bytes);
    }

    /// What can't be read is left out, and said; reads then go to the archives.
    public void BuildCache()
    {
        _dataCache.Clear();
        foreach (var archive in Cached)
        {
            try
            {
                using var zip = Open(archive);
                foreach (ZipEntry entry in zip)
                    if (entry.IsFile)
                        _dataCache.Add(entry.Name, Read(zip, entry));
            }
            catch (Exception error)
            {
                Log.Error($"The archive {archive} can't be cached", error);
                return;
            }
        }
    }

    public void ClearCache() => _dataCache.Clear();

    private ZipFile Open(string archive)
    {
        var path = Archives.GetFilePath(archive);
        if (!File.Exists(path))
            throw new FileNotFoundException(path);
        return new ZipFile(path) { Password = TableService.CreatePassword(archive, 20) };
    }

    private static byte[] Read(ZipFile zip, ZipEntry entry)
    {
        using var stream = zip.GetInputStream(entry);
        var bytes = new MemoryStream((int)Math.Clamp(entry.Size, 0, 1 << 20));
        var buffer = new byte[1 << 16];
        while (stream.Read(buffer) is var read and > 0)
        {
            bytes.Write(buffer, 0, read);
            if (bytes.Length > LargestEntry)
                throw new InvalidDataException($"The entry {entry.Name} is larger than any data file.");
        }
        var content = bytes.Length == bytes.Capacity ? bytes.GetBuffer() : bytes.ToArray();
        if (entry.HasCrc && Crc32.HashToUInt32(content) != (uint)entry.Crc)
            throw new InvalidDataException($"The entry {entry.Name} is damaged.");
        return content;
    }
}
