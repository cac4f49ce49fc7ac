using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The soft edge of light on students before a window: along the upper left, just inside the outline.</summary>
public static class WindowLight
{
    /// <summary>From here to the right the light fades.</summary>
    private const float Strongest = 150, Gone = 330;

    /// <summary>How much it brightens what it falls on, whose colour stays.</summary>
    private static readonly SKColor light = SKColor.Parse("7A7060");

    /// <summary>Draws a layer of a portrait and its light; what the layer leaves bare stays bare.</summary>
    public static void Draw(SKCanvas canvas, Action<SKCanvas> draw)
    {
        using var recorder = new SKPictureRecorder();
        draw(recorder.BeginRecording(Portraits.Frame));
        using var layer = recorder.EndRecording();
        using var shining = new SKPaint { BlendMode = SKBlendMode.ColorDodge };
        using var inside = new SKPaint { BlendMode = SKBlendMode.DstIn };
        using var soft = new SKPaint { ImageFilter = SKImageFilter.CreateBlur(1.6f, 1.6f) };
        using var white = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(SKColors.White, SKBlendMode.SrcIn) };
        using var cut = new SKPaint { BlendMode = SKBlendMode.DstOut };
        using var tint = new SKPaint
        {
            BlendMode = SKBlendMode.SrcIn,
            Shader = Shapes.Gradient(new(Strongest, 0), new(Gone, 60), light, light.Alpha(0)),
        };
        canvas.SaveLayer(Portraits.Frame, null);
        canvas.DrawPicture(layer);
        canvas.SaveLayer(Portraits.Frame, shining);
        canvas.SaveLayer(Portraits.Frame, soft);
        Moved(4, 3, white);
        Moved(12, 9, cut);
        canvas.Restore();
        canvas.DrawRect(Portraits.Frame, tint);
        Moved(0, 0, inside);
        canvas.Restore();
        canvas.Restore();

        void Moved(float x, float y, SKPaint paint)
        {
            canvas.SaveLayer(Portraits.Frame, paint);
            canvas.Translate(x, y);
            canvas.DrawPicture(layer);
            canvas.Restore();
        }
    }
}
