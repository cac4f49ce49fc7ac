/*
 * Computes checksums of buffers and files and compares a file with an expected value. The
 * overloads without a buffer size load the whole file; those with one read it in chunks and let
 * read errors reach the caller. The result is widened from unsigned 32 bits, so it is never
 * negative.
 */
using System.IO.Hashing;

namespace Zorv.Core;

public enum CRCResult
{
    None = 0,
    FileNotExists = 1,
    Valid = 2,
    Invalid = 3,
}

/// <summary>CRC-32 as in gzip and zip, handed out as a 64-bit integer.</summary>
public static class CRCService
{
    private const int SmallestChunk = 4096;

    public static long Compute(byte[] buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        return Crc32.HashToUInt32(buffer);
    }

    /// <summary>0 also for a file that is missing or unreadable.</summary>
    public static long Compute(string path)
    {
        try
        {
            return File.Exists(path) ? Compute(File.ReadAllBytes(path)) : 0;
        }
        catch (Exception)
        {
            return 0;
        }
    }

    public static long Compute(string path, long bufferSize)
    {
        if (!File.Exists(path))
            throw new FileNotFoundException(path);
        var crc = new Crc32();
        // Zero, negative and small sizes are raised to 4096 bytes.
        var buffer = new byte[Math.Clamp(bufferSize, SmallestChunk, Array.MaxLength)];
        // Buffer size 0 turns off the stream's own buffering, since the loop already reads in
        // large chunks.
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read, 0);
        while (file.Read(buffer) is var read and > 0)
            crc.Append(buffer.AsSpan(0, read));
        return crc.GetCurrentHashAsUInt32();
    }

    public static CRCResult Compare(string path, long inputCrc)
    {
        if (!File.Exists(path))
            return CRCResult.FileNotExists;
        try
        {
            return Compute(File.ReadAllBytes(path)) == inputCrc ? CRCResult.Valid : CRCResult.Invalid;
        }
        catch (Exception)
        {
            // None means that the file exists but could not be read, which says nothing about its
            // checksum.
            return CRCResult.None;
        }
    }

    public static CRCResult Compare(string path, long inputCRC, int bufferSize) => !File.Exists(path) ? CRCResult.FileNotExists
        : Compute(path, (long)bufferSize) == inputCRC ? CRCResult.Valid : CRCResult.Invalid;
}
