using System.Buffers.Binary;
using System.IO.Compression;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Zorv.Engine;

/// <summary>
/// Reads the usual kinds of PNG file, whose bytes the system's own library unpacks: a tenth of the time that the general reader
/// takes, and pictures are most of what a screen waits for.
/// </summary>
public static class PngReader
{
    private const int Rgb = 2, Rgba = 6, HeaderLength = 13;

    private static ReadOnlySpan<byte> Signature => [0x89, (byte)'P', (byte)'N', (byte)'G', 13, 10, 26, 10];

    /// <summary>
    /// Four bytes a pixel, and behind them room for what follows, up to `length` bytes; null when the file is damaged or of another kind,
    /// which the general reader settles.
    /// </summary>
    public static byte[]? TryRead(byte[] file, int width, int height, int length = 0)
    {
        if (!file.AsSpan().StartsWith(Signature))
            return null;
        var channels = 0;
        using var packed = new MemoryStream(file.Length);
        for (var at = Signature.Length; at + 12 <= file.Length;)
        {
            var size = BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(at));
            if (size < 0 || size > file.Length - at - 12)
                return null;
            var name = file.AsSpan(at + 4, 4);
            var data = file.AsSpan(at + 8, size);
            if (name.SequenceEqual("IHDR"u8))
            {
                // Eight bits a channel, no palette, not interlaced.
                if (size != HeaderLength || data[8] != 8 || data[9] is not (Rgb or Rgba) || data[12] != 0)
                    return null;
                channels = data[9] == Rgba ? 4 : 3;
            }
            else if (name.SequenceEqual("tRNS"u8))
                return null;
            else if (name.SequenceEqual("IDAT"u8))
                packed.Write(data);
            at += size + 12;
        }
        if (channels == 0)
            return null;
        packed.Position = 0;
        try
        {
            return Unpack(packed, width, height, channels, Math.Max(length, width * height * 4));
        }
        catch (Exception damaged) when (damaged is InvalidDataException or EndOfStreamException)
        {
            return null;
        }
    }

    private static byte[]? Unpack(Stream packed, int width, int height, int channels, int length)
    {
        using var rows = new ZLibStream(packed, CompressionMode.Decompress);
        // Every byte is written soon: touching memory for the first time takes longer than all the rest.
        var pixels = GC.AllocateUninitializedArray<byte>(length);
        var (line, above) = (new byte[width * channels + 1], new byte[width * channels + 1]);
        for (var y = 0; y < height; y++)
        {
            rows.ReadExactly(line);
            if (!Unfilter(line[0], line.AsSpan(1), above.AsSpan(1), channels))
                return null;
            var row = pixels.AsSpan(y * width * 4, width * 4);
            if (channels == 4)
                line.AsSpan(1).CopyTo(row);
            else
                Widen(line.AsSpan(1), row);
            (line, above) = (above, line);
        }
        return pixels;
    }

    private static void Widen(ReadOnlySpan<byte> from, Span<byte> to)
    {
        for (int i = 0, j = 0; i + 2 < from.Length; i += 3, j += 4)
        {
            to[j + 3] = 255;
            to[j + 2] = from[i + 2];
            to[j + 1] = from[i + 1];
            to[j] = from[i];
        }
    }

    /// <summary>Each byte was written as its difference to its neighbours'; the row's first byte tells to which.</summary>
    private static bool Unfilter(byte kind, Span<byte> line, ReadOnlySpan<byte> above, int step)
    {
        above = above[..line.Length];
        switch (kind)
        {
            case 0:
                return true;
            case 1 when step == 4:
                AddLeft(line);
                return true;
            case 1:
                for (var i = step; i < line.Length; i++)
                    line[i] += line[i - step];
                return true;
            case 2:
                Add(line, above);
                return true;
            case 3:
                for (var i = 0; i < line.Length; i++)
                    line[i] += (byte)(((i < step ? 0 : line[i - step]) + above[i]) / 2);
                return true;
            case 4 when step == 4:
                AddNearest(MemoryMarshal.Cast<byte, uint>(line), MemoryMarshal.Cast<byte, uint>(above));
                return true;
            case 4:
                for (var i = 0; i < Math.Min(step, line.Length); i++)
                    line[i] += above[i];
                for (var i = step; i < line.Length; i++)
                    line[i] += Nearest(line[i - step], above[i], above[i - step]);
                return true;
            default:
                return false;
        }
    }

    private static void Add(Span<byte> line, ReadOnlySpan<byte> above)
    {
        var i = 0;
        for (; i <= line.Length - Vector<byte>.Count; i += Vector<byte>.Count)
            (new Vector<byte>(line[i..]) + new Vector<byte>(above[i..])).CopyTo(line[i..]);
        for (; i < line.Length; i++)
            line[i] += above[i];
    }

    /// <summary>Four pixels at once: to each what stands one to its left, then what stands two to its left, then what came before all four.</summary>
    private static void AddLeft(Span<byte> line)
    {
        var before = Vector128<uint>.Zero;
        var i = 0;
        for (; i <= line.Length - Vector128<byte>.Count; i += Vector128<byte>.Count)
        {
            // A place past the last stands for nothing.
            var four = Vector128.Create<byte>(line[i..]);
            four += Vector128.Shuffle(four.AsUInt32(), Vector128.Create(4u, 0, 1, 2)).AsByte();
            four += Vector128.Shuffle(four.AsUInt32(), Vector128.Create(4u, 4, 0, 1)).AsByte();
            four += before.AsByte();
            four.CopyTo(line[i..]);
            before = Vector128.Shuffle(four.AsUInt32(), Vector128.Create(3u, 3, 3, 3));
        }
        for (i = Math.Max(i, 4); i < line.Length; i++)
            line[i] += line[i - 4];
    }

    /// <summary>All four channels of a pixel at once: most rows of most pictures come this way.</summary>
    private static void AddNearest(Span<uint> line, ReadOnlySpan<uint> above)
    {
        var (left, corner) = (Vector128<short>.Zero, Vector128<short>.Zero);
        for (var i = 0; i < line.Length; i++)
        {
            var up = Widen(above[i]);
            var toLeft = Vector128.Abs(up - corner);
            var toUp = Vector128.Abs(left - corner);
            var toCorner = Vector128.Abs(left + up - corner - corner);
            var least = Vector128.Min(toCorner, Vector128.Min(toLeft, toUp));
            var nearest = Vector128.ConditionalSelect(Vector128.Equals(least, toLeft), left,
                Vector128.ConditionalSelect(Vector128.Equals(least, toUp), up, corner));
            left = (Widen(line[i]) + nearest) & Vector128.Create((short)255);
            line[i] = Vector128.Narrow(left.AsUInt16(), left.AsUInt16()).AsUInt32().ToScalar();
            corner = up;
        }
    }

    private static Vector128<short> Widen(uint pixel) => Vector128.WidenLower(Vector128.CreateScalarUnsafe(pixel).AsByte()).AsInt16();

    /// <summary>Whichever of the three lies nearest to left + up - corner.</summary>
    private static byte Nearest(int left, int up, int corner)
    {
        var toLeft = Math.Abs(up - corner);
        var toUp = Math.Abs(left - corner);
        var toCorner = Math.Abs(left + up - corner - corner);
        return (byte)(toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner);
    }
}
