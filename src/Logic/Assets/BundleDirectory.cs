/*
 * Reads single entries of a zip bundle without walking the whole archive. The static Read opens
 * the file, takes its list of entries from Known or has the constructor parse it from the
 * archive's end, then seeks straight to the entry's bytes and unpacks them, with ZipContent doing
 * the inflating and checking. Damage is reported as InvalidDataException, on which BundleSource
 * drops the bundle's marker; a missing entry is just null.
 */
using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.IO.Compression;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Zorv.Assets;

/// <summary>
/// Where each entry of a bundle lies. The list is kept until the file is another one: the largest bundles hold thousands of entries, and a
/// battle reads hundreds of them one by one.
/// </summary>
internal sealed class BundleDirectory
{
    private const uint EndMark = 0x06054b50, EntryMark = 0x02014b50, LocalMark = 0x04034b50;
    private const int EndSize = 22, LongestComment = 65535, EntrySize = 46, LocalSize = 30;
    private const int Stored = 0, Deflated = 8;

    /// <summary>
    /// Shared by all callers, by path. A list is not changed once built; a changed file gets a new
    /// one in its place.
    /// </summary>
    private static readonly ConcurrentDictionary<string, BundleDirectory> Known = new(StringComparer.Ordinal);

    private readonly Dictionary<string, Place> places = new(StringComparer.Ordinal);
    private readonly (long Length, DateTime Written) version;

    private readonly record struct Place(int Method, uint Crc, uint Packed, uint Size, uint Start);

    private BundleDirectory(SafeFileHandle file, (long Length, DateTime Written) version)
    {
        this.version = version;
        // The end record is 22 bytes plus a comment of up to 65535, so it must start within the
        // last 65557 bytes. The search runs backwards from the last place it fits, where it lies
        // if there is no comment.
        var tail = Read(file, Math.Max(0, version.Length - EndSize - LongestComment), (int)Math.Min(version.Length, EndSize + LongestComment));
        var end = tail.Length - EndSize;
        while (end >= 0 && Number(tail, end) != EndMark)
            end--;
        if (end < 0)
            throw new InvalidDataException("The bundle has no list of its entries.");
        var (size, start) = (Number(tail, end + 12), Number(tail, end + 16));
        // Widened to long, since the sum of two uints could wrap round and pass.
        if (start + (long)size > version.Length)
            throw new InvalidDataException("The bundle's list of entries is damaged.");
        var list = Read(file, start, (int)size);
        for (var at = 0; at < list.Length;)
        {
            if (list.Length - at < EntrySize || Number(list, at) != EntryMark)
                throw new InvalidDataException("The bundle's list of entries is damaged.");
            var (name, extra, comment) = (Short(list, at + 28), Short(list, at + 30), Short(list, at + 32));
            if (list.Length - at - EntrySize < name)
                throw new InvalidDataException("The bundle's list of entries is damaged.");
            // Of entries with the same name, the first one counts.
            places.TryAdd(Encoding.UTF8.GetString(list, at + EntrySize, name),
                new(Short(list, at + 10), Number(list, at + 16), Number(list, at + 20), Number(list, at + 24), Number(list, at + 42)));
            // Three variable parts follow the fixed 46 bytes: a name of 10 and an extra field of 4
            // put the next entry 60 further on.
            at += EntrySize + name + extra + comment;
        }
    }

    /// <summary>Null when the bundle has no such entry.</summary>
    public static byte[]? Read(string path, string name, long limit)
    {
        using var file = File.OpenHandle(path);
        // Both values come from the open handle, so they describe the very file that is read
        // below, even if the path is given another one meanwhile.
        var version = (RandomAccess.GetLength(file), File.GetLastWriteTimeUtc(file));
        if (!Known.TryGetValue(path, out var directory) || directory.version != version)
            Known[path] = directory = new(file, version);
        return directory.places.TryGetValue(name, out var place) ? Read(file, name, place, limit) : null;
    }

    private static byte[] Read(SafeFileHandle file, string name, Place place, long limit)
    {
        // Checked before anything is allocated by these sizes; the limit must also keep the cast
        // of Packed to int in range.
        if (Math.Max(place.Size, place.Packed) > limit)
            throw new InvalidDataException($"{name} claims {Math.Max(place.Size, place.Packed)} bytes.");
        var local = Read(file, place.Start, LocalSize);
        if (Number(local, 0) != LocalMark || place.Method is not (Stored or Deflated))
            throw new InvalidDataException($"{name} is damaged in its archive.");
        // The local header has name and extra lengths of its own, and the extra field may differ
        // from the list's. With Start 100 and lengths 10 and 4, the data begins at 144.
        var packed = Read(file, place.Start + (long)LocalSize + Short(local, 26) + Short(local, 28), (int)place.Packed);
        using var stream = new MemoryStream(packed);
        using Stream content = place.Method == Stored ? stream : new DeflateStream(stream, CompressionMode.Decompress);
        // A stored entry with the right checksum is returned without another copy. One with a
        // wrong checksum goes on to ZipContent, which throws.
        return place.Method == Stored && System.IO.Hashing.Crc32.HashToUInt32(packed) == place.Crc ? packed
            : ZipContent.Read(content, name, place.Size, place.Packed, place.Crc, limit);
    }

    private static byte[] Read(SafeFileHandle file, long start, int count)
    {
        if (start + count > RandomAccess.GetLength(file))
            throw new InvalidDataException("The bundle ends too early.");
        var bytes = GC.AllocateUninitializedArray<byte>(count);
        // One read may bring fewer bytes than asked for. The array starts uninitialized, so it may
        // only be returned once it is filled.
        for (var (done, read) = (0, 0); done < count; done += read)
            if ((read = RandomAccess.Read(file, bytes.AsSpan(done), start + done)) == 0)
                throw new InvalidDataException("The bundle ends too early.");
        return bytes;
    }

    private static uint Number(byte[] bytes, int at) => BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(at));

    private static int Short(byte[] bytes, int at) => BinaryPrimitives.ReadUInt16LittleEndian(bytes.AsSpan(at));
}
