/*
 * Converts between bytes and base-32 text through a small bit store: input enters `bits` at the
 * low end, and output leaves from the top once `count` shows enough has gathered. Only the unused
 * low bits are carried on, so long input cannot overflow the store. CharToInt reverses the digit
 * table for the decoder, which turns its -1 into an exception.
 */
using System.Text;

namespace Zorv.Core;

/// <summary>RFC 4648 with the upper-case alphabet. Servers compare such texts, and want them without the fill characters.</summary>
public static class Base32
{
    private const string _digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";
    private const int _mask = 31, _shift = 5;
    private const int TooLong = 1 << 28;

    public static string ToBase32String(byte[] data, bool padOutput)
    {
        ArgumentNullException.ThrowIfNull(data);
        return ToBase32String(data, 0, data.Length, padOutput);
    }

    public static string ToBase32String(byte[] data, int offset, int length, bool padOutput)
    {
        ArgumentNullException.ThrowIfNull(data);
        ArgumentOutOfRangeException.ThrowIfNegative(offset);
        ArgumentOutOfRangeException.ThrowIfNegative(length);
        // An offset past the end makes the difference negative, so even a length of zero is
        // refused.
        ArgumentOutOfRangeException.ThrowIfGreaterThan(length, data.Length - offset);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(length, TooLong, nameof(data));
        var text = new StringBuilder((length + 4) / 5 * 8);
        var (bits, count) = (0, 0);
        foreach (var value in data.AsSpan(offset, length))
        {
            bits = bits << 8 | value;
            count = count + 8;
            for (; count >= _shift; count -= _shift)
                text.Append(_digits[bits >> (count - _shift) & _mask]);
            bits &= _mask;
        }
        // Left-over bits are filled with zeros on the right: the byte 255 gives 31, then 7 << 2 =
        // 28, thus "74".
        if (count > 0)
            text.Append(_digits[bits << (_shift - count) & _mask]);
        return padOutput ? text.Append('=', (8 - text.Length % 8) % 8).ToString() : text.ToString();
    }

    /// <summary>Takes small letters too. Bits that make no whole byte are dropped.</summary>
    public static byte[] FromBase32String(string encoded)
    {
        ArgumentNullException.ThrowIfNull(encoded);
        var text = encoded.Trim().TrimEnd('=').ToUpperInvariant();
        // Rounds down to whole bytes, and the long product cannot overflow: "74" has 10 bits, so
        // one byte, and its last two bits go.
        var data = new byte[(int)(text.Length * (long)_shift / 8)];
        var (bits, count, next) = (0, 0, 0);
        foreach (var letter in text)
        {
            var value = CharToInt(letter);
            if (value < 0)
                throw new FormatException($"Illegal character: `{letter}`");
            bits = bits << _shift | value;
            count = count + _shift;
            if (count < 8)
                continue;
            count -= 8;
            data[next++] = (byte)(bits >> count);
            bits &= (1 << count) - 1;
        }
        return data;
    }

    /// <summary>-1 for whatever the alphabet lacks.</summary>
    public static int CharToInt(char c) => _digits.IndexOf(c);
}
