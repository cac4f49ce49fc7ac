using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The soft edge of light on students before a window: along the upper left, just inside the outline. Every portrait has three of them, so
/// they are worked out pixel by pixel: layers laid over each other would take most of the time that the whole portrait does.
/// </summary>
public static class WindowLight
{
    /// <summary>From here to the right the light fades.</summary>
    private const float Strongest = 150, Gone = 330;

    private const float Softness = 1.6f;

    /// <summary>The edge lies between the outline moved that far and the outline moved thus far.</summary>
    private static readonly SKPoint outer = new(4, 3), inner = new(12, 9);

    /// <summary>How much it brightens what it falls on, whose colour stays: blue, green and red.</summary>
    private static readonly float[] light = [0x60 / 255f, 0x70 / 255f, 0x7A / 255f];

    /// <summary>Draws a layer of a portrait and its light; what the layer leaves bare stays bare.</summary>
    public static void Draw(SKCanvas canvas, Action<SKCanvas> draw, SKRect? frame = null)
    {
        var matrix = canvas.TotalMatrix;
        var scale = MathF.Sqrt(MathF.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        // An outline that lies outside the picture may still throw its edge into it.
        var reach = (int)MathF.Ceiling(scale * (inner.X + inner.Y + 3 * Softness)) + 2;
        var area = SKRectI.Intersect(SKRectI.Inflate(canvas.DeviceClipBounds, reach, reach),
            SKRectI.Ceiling(matrix.MapRect(frame ?? Portraits.Frame), true));
        if (area.Width < 1 || area.Height < 1)
            return;
        using var layer = new SKBitmap(new SKImageInfo(area.Width, area.Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        matrix = matrix.PostConcat(SKMatrix.CreateTranslation(-area.Left, -area.Top));
        using (var own = new SKCanvas(layer))
        {
            own.Clear();
            own.SetMatrix(matrix);
            draw(own);
        }
        Shine(layer, matrix, scale, reach);
        // Drawn without a copy.
        layer.SetImmutable();
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawBitmap(layer, area.Left, area.Top, SKSamplingOptions.Default);
        canvas.Restore();
    }

    private static void Shine(SKBitmap layer, SKMatrix matrix, float scale, int margin)
    {
        var pixels = MemoryMarshal.Cast<byte, uint>(layer.GetPixelSpan());
        var area = PixelArea.Of(pixels, layer.Width);
        if (area.IsEmpty)
            return;
        // Bare all around, so that whatever is moved finds nothing there.
        var stride = area.Width + 2 * margin;
        var shape = new float[stride * (area.Height + 2 * margin)];
        for (var y = 0; y < area.Height; y++)
            for (var x = 0; x < area.Width; x++)
                shape[(y + margin) * stride + x + margin] = (pixels[(y + area.Top) * layer.Width + x + area.Left] >> 24) / 255f;
        var (edge, dark) = (Moved(shape, stride, matrix.MapVector(outer)), Moved(shape, stride, matrix.MapVector(inner)));
        for (var i = 0; i < edge.Length; i++)
            edge[i] *= 1 - dark[i];
        edge = Soft(Soft(edge, 1, scale * Softness), stride, scale * Softness);

        var (start, way) = (matrix.MapPoint(Strongest, 0), matrix.MapPoint(Gone, 60) - matrix.MapPoint(Strongest, 0));
        way = new(way.X / way.LengthSquared, way.Y / way.LengthSquared);
        start -= new SKPoint(area.Left + 0.5f, area.Top + 0.5f);
        for (var y = 0; y < area.Height; y++)
            for (var x = 0; x < area.Width; x++)
            {
                var at = (y + margin) * stride + x + margin;
                var strength = edge[at] * shape[at] * Math.Clamp(1 - (x - start.X) * way.X - (y - start.Y) * way.Y, 0, 1);
                if (strength > 0.002f)
                    Brighten(MemoryMarshal.AsBytes(pixels.Slice((y + area.Top) * layer.Width + x + area.Left, 1)), strength);
            }
    }

    private static void Brighten(Span<byte> pixel, float strength)
    {
        var cover = pixel[3] / 255f;
        for (var i = 0; i < 3; i++)
        {
            var color = pixel[i] / 255f;
            color = strength * (Math.Min(cover, color / (1 - light[i])) + light[i] * (1 - cover)) + color * (1 - strength);
            pixel[i] = (byte)(color * 255 + 0.5f);
        }
        pixel[3] = (byte)((strength + cover - strength * cover) * 255 + 0.5f);
    }

    /// <summary>By parts of pixels, too.</summary>
    private static float[] Moved(float[] plane, int stride, SKPoint way)
    {
        var moved = new float[plane.Length];
        var (x, y) = ((int)MathF.Floor(way.X), (int)MathF.Floor(way.Y));
        var (right, down) = (way.X - x, way.Y - y);
        Add(moved, plane, y * stride + x, (1 - right) * (1 - down));
        Add(moved, plane, y * stride + x + 1, right * (1 - down));
        Add(moved, plane, (y + 1) * stride + x, (1 - right) * down);
        Add(moved, plane, (y + 1) * stride + x + 1, right * down);
        return moved;
    }

    /// <summary>`step` leads to the next pixel: along the rows, or down the columns.</summary>
    private static float[] Soft(float[] plane, int step, float softness)
    {
        var reach = (int)MathF.Ceiling(2.5f * softness);
        var weights = Enumerable.Range(-reach, 2 * reach + 1).Select(i => MathF.Exp(-i * i / (2 * softness * softness))).ToArray();
        var (soft, all) = (new float[plane.Length], weights.Sum());
        for (var i = -reach; i <= reach; i++)
            Add(soft, plane, i * step, weights[i + reach] / all);
        return soft;
    }

    /// <summary>Adds a plane that was moved by so many pixels.</summary>
    private static void Add(float[] sum, float[] plane, int way, float weight)
    {
        var to = sum.AsSpan(Math.Max(0, way), sum.Length - Math.Abs(way));
        var from = plane.AsSpan(Math.Max(0, -way), to.Length);
        var i = 0;
        for (; i <= to.Length - Vector<float>.Count; i += Vector<float>.Count)
            (new Vector<float>(to[i..]) + new Vector<float>(from[i..]) * weight).CopyTo(to[i..]);
        for (; i < to.Length; i++)
            to[i] += from[i] * weight;
    }
}
