using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A named picture of the interface. Borders are left, bottom, right and top, for nine-slice stretching.</summary>
public sealed record Sprite(string Name, int Width, int Height, Action<SKCanvas> Draw, int Left = 0, int Bottom = 0, int Right = 0,
    int Top = 0);

/// <summary>
/// Packs sprites into pages. The index at "UI/Atlas" has one line a sprite:
/// name, page, x, y, width, height, left, bottom, right, top, and the colour in its middle as RRGGBBAA; pixels from the page's top left
/// corner, separated by tabs.
/// The pages stand at "UI/Atlas_0" and so on, their colours not premultiplied.
/// </summary>
public static class Atlas
{
    public const int PageSize = 2048;
    private const int Gap = 4;

    public static void Write(Output output, IEnumerable<Sprite> sprites)
    {
        var index = new StringBuilder();
        var pages = new List<List<(Sprite Sprite, int X, int Y)>> { new() };
        // Only as high as it is filled: every start lays all pages into memory.
        var heights = new List<int> { 0 };
        int x = Gap, y = Gap, row = 0;
        foreach (var sprite in sprites.OrderByDescending(sprite => sprite.Height).ThenBy(sprite => sprite.Name, StringComparer.Ordinal))
        {
            if (x + sprite.Width + Gap > PageSize)
                (x, y, row) = (Gap, y + row + Gap, 0);
            if (y + sprite.Height + Gap > PageSize)
            {
                pages.Add([]);
                heights.Add(0);
                x = Gap;
                y = Gap;
                row = 0;
            }
            pages[^1].Add((sprite, x, y));
            heights[^1] = Math.Max(heights[^1], y + sprite.Height + Gap);
            index.Append(CultureInfo.InvariantCulture,
                $"{sprite.Name}\t{pages.Count - 1}\t{x}\t{y}\t{sprite.Width}\t{sprite.Height}\t{sprite.Left}\t{sprite.Bottom}\t{sprite.Right}\t{sprite.Top}\t{Middle(sprite)}\n");
            x += sprite.Width + Gap;
            row = Math.Max(row, sprite.Height);
        }
        Parallel.For(0, pages.Count, page => output.Add($"UI/Atlas_{page}", "png", Shapes.Picture(PageSize, heights[page], canvas =>
        {
            foreach (var (sprite, left, top) in pages[page]) Paint(canvas, sprite, left, top);
        })));
        output.Text("UI/Atlas", "atlas", index.ToString(), [.. pages.Select((_, page) => $"UI/Atlas_{page}")]);
    }

    /// <summary>What lies behind letters that stand on it.</summary>
    private static string Middle(Sprite sprite)
    {
        using var pixel = new SKBitmap(new SKImageInfo(1, 1, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using var canvas = new SKCanvas(pixel);
        Paint(canvas, sprite, -sprite.Width / 2, -sprite.Height / 2);
        canvas.Flush();
        var color = pixel.GetPixel(0, 0);
        return $"{color.Red:X2}{color.Green:X2}{color.Blue:X2}{color.Alpha:X2}";
    }

    public static void Paint(SKCanvas canvas, Sprite sprite, float x, float y)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.ClipRect(new SKRect(0, 0, sprite.Width, sprite.Height));
        sprite.Draw(canvas);
        canvas.Restore();
    }

    /// <summary>Draws a sprite stretched as the interface will, for pictures and the gallery.</summary>
    public static void Stretch(SKCanvas canvas, Sprite sprite, SKRect to)
    {
        Span<float> xs = [0, sprite.Left, sprite.Width - sprite.Right, sprite.Width],
            ys = [0, sprite.Top, sprite.Height - sprite.Bottom, sprite.Height];
        Span<float> tx = [to.Left, to.Left + sprite.Left, to.Right - sprite.Right, to.Right],
            ty = [to.Top, to.Top + sprite.Top, to.Bottom - sprite.Bottom, to.Bottom];
        using var surface = SKSurface.Create(new SKImageInfo(sprite.Width, sprite.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        sprite.Draw(surface.Canvas);
        using var image = surface.Snapshot();
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                var from = new SKRect(xs[column], ys[row], xs[column + 1], ys[row + 1]);
                if (from.Width > 0 && from.Height > 0)
                    canvas.DrawImage(image, from, new SKRect(tx[column], ty[row], tx[column + 1], ty[row + 1]),
                        new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            }
    }
}
