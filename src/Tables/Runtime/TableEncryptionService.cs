using System.Runtime.InteropServices;
using System.Text;
using Zorv.Core;

namespace Zorv.Data;

/// <summary>
/// Table files are enciphered twice: every byte under the name of the table's type, and every value under the name of the table.
/// </summary>
public static class TableEncryptionService
{
    // Shared by everything that writes tables.
    private const int DivisorModulus = 10;
    private const int DivisorFallback = 7;

    public static byte[] CreateKey(string name) => Stream(name).NextBytes(8);

    /// <summary>In place; applied twice it gives the bytes back.</summary>
    public static byte[] XOR(string name, byte[] bytes)
    {
        var stream = Stream(name);
        var words = MemoryMarshal.Cast<byte, int>(bytes.AsSpan());
        stream.XOR(words);
        var rest = bytes.AsSpan(words.Length * 4);
        if (rest.Length > 0)
            for (int i = 0, word = stream.Next(); i < rest.Length; i++, word >>= 8)
                rest[i] ^= (byte)word;
        return bytes;
    }

    private static MersenneTwister Stream(string name) => new((int)XXHashService.CalculateHash(name));

    // Whole numbers: the same operation both ways.

    public static int Convert(int value, byte[] key) => value ^ MemoryMarshal.Read<int>(key);

    public static long Convert(long value, byte[] key) => value ^ MemoryMarshal.Read<long>(key);

    public static uint Convert(uint value, byte[] key) => value ^ MemoryMarshal.Read<uint>(key);

    public static ulong Convert(ulong value, byte[] key) => value ^ MemoryMarshal.Read<ulong>(key);

    // Floats are stored as whole numbers times a signed divisor taken from the key.

    internal static int Divisor(byte[] key)
    {
        var size = key[0] % DivisorModulus;
        if (size < 2)
            size = DivisorFallback;
        return key[0] % 2 == 0 ? size : -size;
    }

    internal static int ToWhole(float value) => float.IsPositiveInfinity(value) ? int.MinValue : (int)value;

    private static long ToWhole(double value) => double.IsPositiveInfinity(value) ? long.MinValue : (long)value;

    public static float Convert(float value, byte[] key) => (float)ToWhole(value) / Divisor(key) / 10000f;

    public static float Encrypt(float value, byte[] key) => unchecked(ToWhole(value * 10000f) * Divisor(key));

    /// <summary>With single precision only.</summary>
    public static double Convert(double value, byte[] key) => (float)ToWhole(value) / Divisor(key) / 1000000f;

    public static double Encrypt(double value, byte[] key) => unchecked(ToWhole(value * 1000000.0) * Divisor(key));

    // Texts are Base64 of UTF-16 under the key.

    public static string Convert(string? value, byte[] key) =>
        string.IsNullOrEmpty(value) ? "" : Encoding.Unicode.GetString(Cycle(System.Convert.FromBase64String(value), key));

    public static string Encrypt(string? value, byte[] key) =>
        string.IsNullOrEmpty(value) ? "" : System.Convert.ToBase64String(Cycle(Encoding.Unicode.GetBytes(value), key));

    private static byte[] Cycle(byte[] bytes, byte[] key)
    {
        for (var i = 0; i < bytes.Length; i++)
            bytes[i] ^= key[i % key.Length];
        return bytes;
    }
}
