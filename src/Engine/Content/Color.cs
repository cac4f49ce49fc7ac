/*
 * Holds a colour as four floats and turns it into vectors, packed bytes and hexadecimal text, and
 * back. The floats can leave 0 to 1, since arithmetic doesn't clamp them; only Byte does, on the
 * way to ToBytes and ToString.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Red, green, blue and alpha, each 0 to 1; not premultiplied.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Clear => new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public Vector4 ToVector() => new(R, G, B, A);

    public static Color FromVector(Vector4 value) => new(value.X, value.Y, value.Z, value.W);

    /// <summary>Four bytes in the order that vertex buffers want: red lowest.</summary>
    public uint ToBytes() => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public static Color FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    public static Color Lerp(Color from, Color to, float share) => FromVector(Vector4.Lerp(from.ToVector(), to.ToVector(), share));

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color operator *(Color color, float factor) =>
        new(color.R * factor, color.G * factor, color.B * factor, color.A * factor);

    /// <summary>"RRGGBB" or "RRGGBBAA", with or without a leading #.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        // A failed parse hands back white along with false.
        color = White;
        text = text.TrimStart('#');
        if (text.Length is not (6 or 8) || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            return false;
        // Six digits carry no alpha, so a full one is added at the low end: "FF8000" becomes
        // 0xFF8000FF, that is 255, 128, 0 and 255.
        if (text.Length == 6)
            bits = bits << 8 | 255;
        color = FromBytes((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits);
        return true;
    }

    public override string ToString()
    {
        var text = $"{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}";
        // Alpha is left out when it rounds to 255, and TryParse puts it back.
        return Byte(A) == 255 ? text : $"{text}{Byte(A):X2}";
    }

    /// <summary>
    /// Adding a half before the cut rounds to the nearest: 0.5 gives 127.5 + 0.5 = 128.
    /// </summary>
    private static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
