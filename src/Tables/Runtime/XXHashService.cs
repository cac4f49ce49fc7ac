/*
 * Hashes names and raw bytes with xxHash, in 32 or 64 bits. The text overloads hash the UTF-8
 * bytes that OfText prepares in a temporary buffer. The byte overloads hash an empty array like
 * any other and throw on null.
 */
using System.Buffers;
using System.IO.Hashing;
using System.Text;

namespace Zorv.Core;

/// <summary>The key of every name-keyed registry. An empty or missing text hashes to 0, not to the hash of no bytes.</summary>
public static class XXHashService
{
    public static uint CalculateHash(string? name) =>
        string.IsNullOrEmpty(name) ? 0 : OfText(name, static bytes => XxHash32.HashToUInt32(bytes));

    public static uint CalculateHash(byte[] bytes)
    {
        ArgumentNullException.ThrowIfNull(bytes);
        return XxHash32.HashToUInt32(bytes);
    }

    public static ulong CalculateHash64(string? name) =>
        string.IsNullOrEmpty(name) ? 0 : OfText(name, static bytes => XxHash64.HashToUInt64(bytes));

    public static ulong CalculateHash64(byte[] bytes)
    {
        ArgumentNullException.ThrowIfNull(bytes);
        return XxHash64.HashToUInt64(bytes);
    }

    private delegate T Hash<T>(ReadOnlySpan<byte> bytes);

    private static T OfText<T>(string text, Hash<T> hash)
    {
        var size = Encoding.UTF8.GetMaxByteCount(text.Length);
        // The size is an upper bound, (length + 1) * 3: 169 characters need at most 510 bytes and
        // go on the stack, 170 take a rented array.
        if (size <= 512)
        {
            Span<byte> bytes = stackalloc byte[size];
            return hash(bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
        }
        var rented = ArrayPool<byte>.Shared.Rent(size);
        // A rented array may be longer than asked for and hold old bytes, so only what was just
        // written is hashed.
        var result = hash(rented.AsSpan(0, Encoding.UTF8.GetBytes(text, rented)));
        ArrayPool<byte>.Shared.Return(rented);
        return result;
    }
}
