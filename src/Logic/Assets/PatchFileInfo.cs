namespace Zorv.Assets;

/// <summary>One version of one file: what the catalog says about it, where it comes from and where it lies.</summary>
public sealed class PatchFileInfo(string fileName, long size, long crc)
{
    private const int BlockSize = 1 << 17;

    public PatchFileInfo(ICatalogEntry entry, Uri? url, string localPath, string localRoot)
        : this(entry.EntryName, entry.EntrySize, entry.EntryCrc)
    {
        URL = url;
        LocalPath = localPath;
        HashFilePath = Path.Combine(localRoot, Signature + ".dat");
    }

    public string FileName { get; } = fileName;

    public long Size { get; } = size;

    public long Crc { get; } = crc;

    public Uri? URL { get; }

    public string LocalPath { get; } = "";

    /// <summary>The marker: it exists when exactly this version was fetched and found whole.</summary>
    public string HashFilePath { get; } = "";

    public ulong FileNameHash => XXHashService.CalculateHash64(FileName);

    public string Signature => $"{FileNameHash}_{Crc}";

    /// <summary>Null when there is no file.</summary>
    public static PatchFileInfo? CreateFromLocal(string path, string name)
    {
        var file = new FileInfo(path);
        return file.Exists ? new PatchFileInfo(name, file.Length, CRCService.Compute(path, BlockSize)) : null;
    }

    /// <summary>
    /// Whether it was found whole once and has not been written to since. One that was touched later is measured, so that damage doesn't
    /// stay.
    /// </summary>
    public bool IsKept()
    {
        var (file, marker) = (new FileInfo(LocalPath), new FileInfo(HashFilePath));
        if (!file.Exists || !marker.Exists || file.Length != Size)
            return false;
        if (file.LastWriteTimeUtc <= marker.LastWriteTimeUtc)
            return true;
        if (!IsIntact())
            return false;
        Mark();
        return true;
    }

    /// <summary>The file must lie in its place already.</summary>
    public void Mark() => File.WriteAllText(HashFilePath, "\n");

    /// <summary>The reader of a damaged file has it fetched again at the next start.</summary>
    public static void Forget(string folder, string fileName)
    {
        foreach (var marker in Directory.EnumerateFiles(folder, $"{XXHashService.CalculateHash64(fileName)}_*.dat"))
            File.Delete(marker);
    }

    /// <summary>Whether the file on the device is this version. One that can't be read is not.</summary>
    public bool IsIntact()
    {
        try
        {
            // The length alone tells most damaged files, and costs nothing.
            return new FileInfo(LocalPath) is { Exists: true } file && file.Length == Size && Equals(CreateFromLocal(LocalPath, FileName));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{FileName} can't be checked: {error.Message}");
            return false;
        }
    }

    public override bool Equals(object? obj) =>
        obj is PatchFileInfo other && string.Equals(FileName, other.FileName, StringComparison.Ordinal)
        && (Size, Crc) == (other.Size, other.Crc);

    public override int GetHashCode() => HashCode.Combine(FileName, Size, Crc);

    public override string ToString() => $"Name: {FileName}, Size: {Size}, CRC: {Crc}";
}
