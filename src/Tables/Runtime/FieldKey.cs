using System.Buffers;
using System.Buffers.Binary;
using System.Buffers.Text;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Zorv.Data;

/// <summary>The eight key bytes of a table in the forms in which fields need them.</summary>
public sealed class FieldKey
{
    private const int LargestOnStack = 1024;

    /// <summary>Before a table's file was parsed: values come out as they are stored.</summary>
    public static readonly FieldKey None = new([0, 0, 0, 0, 0, 0, 0, 0]) { Bytes = null };

    private readonly float divisor;

    private FieldKey(byte[] bytes)
    {
        Bytes = bytes;
        Long = BinaryPrimitives.ReadInt64LittleEndian(bytes);
        Int = (int)Long;
        divisor = TableEncryptionService.Divisor(bytes);
    }

    public static FieldKey Of(byte[]? bytes) => bytes == null ? None : new FieldKey(bytes);

    public byte[]? Bytes { get; private init; }

    public long Long { get; }

    public int Int { get; }

    public float Decode(float value) => TableEncryptionService.ToWhole(value) / divisor / 10000f;

    /// <summary>Base64 of UTF-16 under the key, deciphered without a step in between: that is as fast as reading a plain text.</summary>
    [SkipLocalsInit]
    public string Decode(ReadOnlySpan<byte> base64)
    {
        if (base64.IsEmpty)
            return "";
        var size = Base64.GetMaxDecodedFromUtf8Length(base64.Length);
        byte[]? rented = null;
        var bytes = size <= LargestOnStack ? stackalloc byte[LargestOnStack] : rented = ArrayPool<byte>.Shared.Rent(size + 8);
        try
        {
            if (Base64.DecodeFromUtf8(base64, bytes, out _, out var written) != OperationStatus.Done)
                throw new FormatException("The stored text is not Base64.");
            var words = MemoryMarshal.Cast<byte, long>(bytes[..((written + 7) & ~7)]);
            for (var i = 0; i < words.Length; i++)
                words[i] ^= Long;
            return written % 2 == 0
                ? new string(MemoryMarshal.Cast<byte, char>(bytes[..written]))
                : Encoding.Unicode.GetString(bytes[..written]);
        }
        finally
        {
            if (rented != null)
                ArrayPool<byte>.Shared.Return(rented);
        }
    }
}
