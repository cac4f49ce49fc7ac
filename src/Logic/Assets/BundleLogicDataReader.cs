using System.IO.Hashing;
using System.Text;
using ICSharpCode.SharpZipLib;
using ICSharpCode.SharpZipLib.Zip;

namespace Zorv.Assets;

/// <summary>Where the downloaded table archives lie. The patcher knows.</summary>
public interface ITableArchives
{
    /// <summary>The archive that packs a file, by its lower-case relative path; empty when none does.</summary>
    public string FindArchive(string relativePath);

    public string GetFilePath(string archive);
}

/// <summary>Reads data files out of the password-protected table archives, by bare file name.</summary>
public sealed class BundleLogicDataReader(ITableArchives? archives = null) : ILogicDataReader
{
    /// <summary>These are read whole when the game's data loads.</summary>
    public static IReadOnlyList<string> Cached { get; } = ["Excel.zip", "Module.zip", "Battle.zip"];

    /// <summary>No data file comes near this; an entry that claims more is refused.</summary>
    private const long LargestEntry = 1L << 30;

    private readonly Dictionary<string, byte[]> _dataCache = [];

    /// <summary>As many unpack what is cached; somebody that loads beside other work leaves it some.</summary>
    public int Cores { get; init; } = Environment.ProcessorCount;

    /// <summary>What a reader asks that was made without archives of its own.</summary>
    public static ITableArchives? Installed { get; set; }

    private ITableArchives Archives => archives ?? Installed ?? throw new FileNotFoundException("No table archives are installed.");

    /// <summary>Keeps what is cached; everything else comes from the installed archives from now on.</summary>
    public void UseInstalled() => archives = null;

    public byte[]? ReadBinary(string name, string extension)
    {
        var path = PathHelper.CombineFileName(name, extension).ToLowerInvariant();
        var file = path[(path.LastIndexOf('/') + 1)..];
        if (_dataCache.TryGetValue(file, out var cached))
            return cached;
        var archive = Archives.FindArchive(path);
        if (archive.Length == 0)
            throw new FileNotFoundException($"No table archive packs {path}.", path);
        using var zip = Open(archive);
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

    /// <summary>What can't be read is left out, and said; reads then go to the archives.</summary>
    public void BuildCache()
    {
        _dataCache.Clear();
        foreach (var archive in Cached)
        {
            try
            {
                foreach (var (name, content) in ReadAll(archive))
                    _dataCache.Add(name, content);
            }
            catch (Exception error)
            {
                Log.Error($"The archive {archive} can't be cached", error);
                return;
            }
        }
    }

    private IEnumerable<(string Name, byte[] Content)> ReadAll(string archive) => ReadAll(() => Open(archive), skipsDamaged: true, Cores);

    /// <summary>All of one archive's files; a damaged one fails the whole.</summary>
    public static IEnumerable<(string Name, byte[] Content)> ReadAll(string path, string archive) =>
        ReadAll(() => Open(path, archive), skipsDamaged: false, Environment.ProcessorCount);

    /// <summary>Deciphering takes most of the time, so each core reads entries of its own. They come in the archive's order.</summary>
    private static IEnumerable<(string Name, byte[] Content)> ReadAll(Func<ZipFile> open, bool skipsDamaged, int cores)
    {
        using var list = open();
        var entries = list.Cast<ZipEntry>().Where(entry => entry.IsFile).ToArray();
        var contents = new byte[]?[entries.Length];
        // The largest first: one of them can take as long as all the others.
        var order = Enumerable.Range(0, entries.Length).OrderByDescending(i => entries[i].Size).ToArray();
        var next = -1;
        Parallel.For(0, Math.Min(entries.Length, cores), _ =>
        {
            using var zip = open();
            while (Interlocked.Increment(ref next) is var turn && turn < order.Length)
            {
                try
                {
                    contents[order[turn]] = Read(zip, zip[(int)entries[order[turn]].ZipFileIndex]);
                }
                catch (InvalidDataException error) when (skipsDamaged)
                {
                    // The others load; a reader of this one meets the error again.
                    Log.Error(error.Message);
                }
            }
        });
        return entries.Select((entry, i) => (entry.Name, contents[i]!)).Where(file => file.Item2 != null);
    }

    public void ClearCache() => _dataCache.Clear();

    private ZipFile Open(string archive)
    {
        var path = Archives.GetFilePath(archive);
        if (!File.Exists(path))
            throw new FileNotFoundException(path);
        return Open(path, archive);
    }

    private static ZipFile Open(string path, string archive) => new(path) { Password = TableService.CreatePassword(archive, 20) };

    private static byte[] Read(ZipFile zip, ZipEntry entry)
    {
        try
        {
            using var stream = zip.GetInputStream(entry);
            var content = ReadToEnd(stream, entry);
            return !entry.HasCrc || Crc32.HashToUInt32(content) == (uint)entry.Crc ? content
                : throw new InvalidDataException($"{entry.Name} is damaged in its archive.");
        }
        catch (SharpZipBaseException error)
        {
            throw new InvalidDataException($"{entry.Name} is damaged in its archive.", error);
        }
    }

    private static byte[] ReadToEnd(Stream stream, ZipEntry entry)
    {
        // A claimed size is believed only as far as the bytes that are really there make it likely.
        var isLikely = entry.Size >= 0 && entry.Size <= Math.Max(entry.CompressedSize * 8, 4096);
        var content = new byte[isLikely ? entry.Size : 4096];
        var length = 0;
        while (true)
        {
            // In small pieces: the deciphering stream rents a buffer as large as what it is asked for.
            while (length < content.Length && stream.Read(content, length, Math.Min(content.Length - length, 1 << 16)) is var read and > 0)
                length += read;
            if (length < content.Length)
                return content[..length];
            var more = stream.ReadByte();
            if (more < 0)
                return content;
            if (length >= LargestEntry)
                throw new InvalidDataException($"{entry.Name} is larger than any data file.");
            Array.Resize(ref content, Math.Max(length * 2, 4096));
            content[length++] = (byte)more;
        }
    }
}
