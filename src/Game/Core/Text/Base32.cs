/*
 * Encodes bytes as Base32 text, collecting bits and writing a letter for each five; empty input
 * gives empty text.
 */
using System.Text;

namespace Zorv.Core;

/// RFC 4648, with the upper-case alphabet and its fill characters.
public static class Base32
{
    private const string Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";

    public static string ToBase32String(byte[] bytes)
    {
        var text = new StringBuilder((bytes.Length + 4) / 5 * 8);
        var (bits, count) = (0, 0);
        foreach (var value in bytes)
        {
            (bits, count) = (bits << 8 | value, count + 8);
            for (; count >= 5; count -= 5)
                text.Append(Alphabet[bits >> (count - 5) & 31]);
            bits &= 31;
        }
        // Leftover bits are filled with zeros on the right: the single byte 0xFF gives 74 and six
        // fill characters.
        if (count > 0)
            text.Append(Alphabet[bits << (5 - count) & 31]);
        return text.Append('=', (8 - text.Length % 8) % 8).ToString();
    }
}
