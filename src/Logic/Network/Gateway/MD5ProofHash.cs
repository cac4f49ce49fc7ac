using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Zorv.Network;

public interface IProofHash
{
    public string Evaluate(string text);
}

/// <summary>
/// MD5 of a text's UTF-16 bytes in Base32. Texts whose last block has 56 to 62 bytes are padded one block short: the server does the same.
/// </summary>
public sealed class MD5ProofHash : IProofHash
{
    private const int Block = 64;

    private static readonly int[] s = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21];
    private static readonly uint[] K = [.. Enumerable.Range(1, 64)
        .Select(static i => (uint)Math.Floor(Math.Abs(Math.Sin(i)) * 4294967296.0))];

    public string Evaluate(string text) => Base32.ToBase32String(Calculate(MemoryMarshal.AsBytes(text.AsSpan())), false);

    public byte[] Calculate(ReadOnlySpan<byte> input) =>
        input.Length % Block is >= 56 and <= 62 ? CalculateShort(input) : MD5.HashData(input);

    private static byte[] CalculateShort(ReadOnlySpan<byte> input)
    {
        var buffer = new byte[input.Length / Block * Block + Block];
        input.CopyTo(buffer);
        buffer[input.Length] = 0x80;
        // This overwrites the text's end.
        BinaryPrimitives.WriteUInt32LittleEndian(buffer.AsSpan(buffer.Length - 8), (uint)input.Length * 8);
        uint a = 0x67452301, b = 0xEFCDAB89, c = 0x98BADCFE, d = 0x10325476;
        for (var start = 0; start < buffer.Length; start += Block)
            Compress(buffer.AsSpan(start, Block), ref a, ref b, ref c, ref d);
        var digest = new byte[16];
        BinaryPrimitives.WriteUInt32LittleEndian(digest, a);
        BinaryPrimitives.WriteUInt32LittleEndian(digest.AsSpan(4), b);
        BinaryPrimitives.WriteUInt32LittleEndian(digest.AsSpan(8), c);
        BinaryPrimitives.WriteUInt32LittleEndian(digest.AsSpan(12), d);
        return digest;
    }

    private static void Compress(ReadOnlySpan<byte> block, ref uint a0, ref uint b0, ref uint c0, ref uint d0)
    {
        var (a, b, c, d) = (a0, b0, c0, d0);
        for (var i = 0; i < 64; i++)
        {
            var (f, word) = (i / 16) switch
            {
                0 => ((b & c) | (~b & d), i),
                1 => ((d & b) | (~d & c), 5 * i + 1),
                2 => (b ^ c ^ d, 3 * i + 5),
                _ => (c ^ (b | ~d), 7 * i),
            };
            f += a + K[i] + BinaryPrimitives.ReadUInt32LittleEndian(block[(word % 16 * 4)..]);
            a = d;
            d = c;
            c = b;
            b += LeftRotate(f, s[i / 16 * 4 + i % 4]);
        }
        a0 += a;
        b0 += b;
        c0 += c;
        d0 += d;
    }

    public static uint LeftRotate(uint x, int c) => BitOperations.RotateLeft(x, c);
}

/// <summary>What the plain form calls a protocol.</summary>
public static class ProtocolHashHelper
{
    public static IProofHash Hash { get; } = new MD5ProofHash();

    public static string GetHash(int protocol) => Hash.Evaluate(((Protocol)protocol).ToString());
}
