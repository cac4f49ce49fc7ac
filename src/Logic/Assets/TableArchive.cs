using System.IO.Hashing;
using ICSharpCode.SharpZipLib.Zip;

namespace Zorv.Assets;

/// <summary>
/// Packs data files the way the client reads them: by bare lower-case name, under the password that follows from the archive's name.
/// </summary>
public static class TableArchive
{
    public static void Write(string path, string archive, IEnumerable<(string Name, byte[] Content)> files)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        using var zip = new ZipOutputStream(File.Create(path))
        {
            Password = TableService.CreatePassword(archive, 20),
            UseZip64 = UseZip64.Dynamic
        };
        foreach (var (name, content) in files)
        {
            // A fixed date: the same content gives the same archive, which the catalog tells by its checksum.
            zip.PutNextEntry(new ZipEntry(Path.GetFileName(name).ToLowerInvariant())
            {
                DateTime = new DateTime(2020, 1, 1),
                Size = content.Length,
                Crc = Crc32.HashToUInt32(content),
                // Enciphered tables can't be made smaller; as they are, they are read faster.
                CompressionMethod = name.EndsWith("table.bytes", StringComparison.OrdinalIgnoreCase) ? CompressionMethod.Stored
                    : CompressionMethod.Deflated,
            });
            zip.Write(content);
            zip.CloseEntry();
        }
    }
}

/// <summary>Archives that lie in one folder, found by what they pack.</summary>
public sealed class TableArchiveFolder(string folder) : ITableArchives
{
    private Dictionary<string, string>? archiveOf;

    public string GetFilePath(string archive) => Folders.Inside(folder, archive);

    public string FindArchive(string relativePath) => (archiveOf ??= ReadIndex()).GetValueOrDefault(Path.GetFileName(relativePath), "");

    private Dictionary<string, string> ReadIndex()
    {
        var index = new Dictionary<string, string>();
        foreach (var path in Directory.EnumerateFiles(folder, "*.zip").Order(StringComparer.Ordinal))
        {
            using var zip = new ZipFile(path);
            foreach (ZipEntry entry in zip)
                index.TryAdd(entry.Name.ToLowerInvariant(), Path.GetFileName(path));
        }
        return index;
    }
}
