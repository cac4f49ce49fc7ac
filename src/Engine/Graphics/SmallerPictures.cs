using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>A picture in half its size, in a quarter and so on, for where it is drawn small. Any thread may make them.</summary>
public static class SmallerPictures
{
    /// <summary>Of a picture and all smaller ones behind it, down to a single pixel, in bytes.</summary>
    public static int LengthOf(int width, int height)
    {
        var length = 0;
        for (var (w, h) = (width, height); ; (w, h) = Half(w, h))
        {
            length += w * h * 4;
            if (w == 1 && h == 1)
                return length;
        }
    }

    /// <summary>`all` begins with the picture itself.</summary>
    public static void Fill(int width, int height, Span<byte> all)
    {
        var colors = MemoryMarshal.Cast<byte, uint>(all);
        while (width > 1 || height > 1)
        {
            var smaller = colors[(width * height)..];
            Halve(colors, width, height, smaller);
            colors = smaller;
            (width, height) = Half(width, height);
        }
    }

    public static (int Width, int Height) Half(int width, int height) => (Math.Max(1, width / 2), Math.Max(1, height / 2));

    /// <summary>Each pixel is the middle of four. Two of a colour's parts are added up at a time, with room between them.</summary>
    private static void Halve(ReadOnlySpan<uint> from, int width, int height, Span<uint> to)
    {
        const uint parts = 0x00FF00FF, half = 0x00020002;
        var (toWidth, toHeight) = Half(width, height);
        for (var y = 0; y < toHeight; y++)
        {
            var upper = from.Slice(y * 2 * width, width);
            var lower = height > 1 ? from.Slice((y * 2 + 1) * width, width) : upper;
            var row = to.Slice(y * toWidth, toWidth);
            for (var x = 0; x < row.Length; x++)
            {
                var (left, right) = (x * 2, Math.Min(x * 2 + 1, width - 1));
                var (a, b, c, d) = (upper[left], upper[right], lower[left], lower[right]);
                var even = (a & parts) + (b & parts) + (c & parts) + (d & parts) + half;
                var odd = (a >> 8 & parts) + (b >> 8 & parts) + (c >> 8 & parts) + (d >> 8 & parts) + half;
                row[x] = even >> 2 & parts | (odd >> 2 & parts) << 8;
            }
        }
    }
}
