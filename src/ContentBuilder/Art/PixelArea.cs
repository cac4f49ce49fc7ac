using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Most layers fill a small part of the picture for which they are drawn.</summary>
internal static class PixelArea
{
    /// <summary>Around all pixels that aren't bare; empty if there are none.</summary>
    public static SKRectI Of(ReadOnlySpan<uint> pixels, int width)
    {
        int left = width, top = -1, right = 0, bottom = 0;
        for (var y = 0; y < pixels.Length / width; y++)
        {
            var row = pixels.Slice(y * width, width);
            var first = row.IndexOfAnyExcept(0u);
            if (first < 0)
                continue;
            left = Math.Min(left, first);
            right = Math.Max(right, row.LastIndexOfAnyExcept(0u) + 1);
            top = top < 0 ? y : top;
            bottom = y + 1;
        }
        return top < 0 ? SKRectI.Empty : new(left, top, right, bottom);
    }
}
