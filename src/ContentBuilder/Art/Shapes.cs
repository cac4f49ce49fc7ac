/*
 * Turns path text into Skia paths and paints them in one common style, then encodes finished
 * drawings as PNG. The overloads that take text parse it, pass the path to their counterpart and
 * dispose of it afterwards. Shape builds on Fill and Stroke and adds the shadow, while Picture
 * supplies the canvas that a drawing callback paints on.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The hand that draws everything: flat colour, one shadow towards the lower right, a coloured outline that is heavier below.
/// </summary>
public static partial class Shapes
{
    /// <summary>
    /// Matches a capital O or R and everything up to the next letter, so a number with an exponent
    /// would be cut off at its e.
    /// </summary>
    [GeneratedRegex("[OR][^A-Za-z]*")] private static partial Regex Extras();

    /// <summary>SVG path data, plus O cx cy rx ry for an ellipse and R x y w h r for a rounded box.</summary>
    public static SKPath Path(string data)
    {
        // The extras are removed first because SVG path data knows neither of them. Skia answers
        // null to data it can't parse, which becomes the exception.
        using var plain = SKPath.ParseSvgPathData(Extras().Replace(data, "")) ?? throw new FormatException($"bad path '{data}'");
        using var builder = new SKPathBuilder(plain);
        foreach (Match extra in Extras().Matches(data))
        {
            // Only spaces and commas separate numbers here, so the SVG shorthand 10-5 fails to
            // parse. For example, O 522 32 24 24 becomes the box from 498, 8 to 546, 56.
            var n = extra.Value[1..].Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                .Select(text => float.Parse(text, CultureInfo.InvariantCulture)).ToArray();
            if (extra.Value[0] == 'O')
                builder.AddOval(new SKRect(n[0] - n[2], n[1] - n[3], n[0] + n[2], n[1] + n[3]), SKPathDirection.Clockwise);
            else
                builder.AddRoundRect(new SKRect(n[0], n[1], n[0] + n[2], n[1] + n[3]), n[4], n[4], SKPathDirection.Clockwise);
        }
        var path = builder.Detach();
        // Skia computes bounds lazily and caches them; reading them does that work before the path
        // is handed out. The caller owns the path and disposes of it.
        _ = path.Bounds;
        return path;
    }

    public static void Fill(this SKCanvas canvas, SKPath path, SKColor color)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawPath(path, paint);
    }

    public static void Fill(this SKCanvas canvas, string path, SKColor color)
    {
        using var parsed = Path(path);
        canvas.Fill(parsed, color);
    }

    /// <summary>
    /// Takes over the shader and disposes of it, so a shader can't be used again after this call.
    /// </summary>
    public static void Fill(this SKCanvas canvas, SKPath path, SKShader shader)
    {
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        canvas.DrawPath(path, paint);
        shader.Dispose();
    }

    public static void Stroke(this SKCanvas canvas, SKPath path, SKColor color, float width)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Color = color,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = width,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(path, paint);
    }

    public static void Stroke(this SKCanvas canvas, string path, SKColor color, float width)
    {
        using var parsed = Path(path);
        canvas.Stroke(parsed, color, width);
    }

    /// <summary>The shadow is the part of the shape that a copy of it, moved to the upper left, leaves bare.</summary>
    public static void Shape(this SKCanvas canvas, SKPath path, SKColor color, float line = 4.5f, float depth = 12, Action? inside = null)
    {
        // The lower outline goes under the fill, which hides its inner half. With a line of 4.5 it
        // moves by 0.72 and 1.35, which thickens the edge at the lower right. A line of 0 leaves
        // out both outlines.
        if (line > 0)
        {
            canvas.Save();
            canvas.Translate(line * 0.16f, line * 0.3f);
            canvas.Stroke(path, color.Line(), line);
            canvas.Restore();
        }
        canvas.Fill(path, color);
        canvas.Save();
        canvas.ClipPath(path, SKClipOperation.Intersect, true);
        // Runs while the clip is set and before the shadow, so details stay within the shape and
        // are darkened along with it.
        inside?.Invoke();
        if (depth > 0)
        {
            using var moved = new SKPath(path);
            // A depth of 12 moves the copy by -12 and -6.6. Clipping the copy away leaves a band
            // along the lower right edges.
            moved.Transform(SKMatrix.CreateTranslation(-depth, -depth * 0.55f));
            canvas.ClipPath(moved, SKClipOperation.Difference, true);
            using var paint = new SKPaint { Color = new SKColor(204, 194, 224), BlendMode = SKBlendMode.Multiply };
            canvas.DrawPaint(paint);
        }
        // Lifts the clip, which would otherwise cut off the outer half of the last outline. That
        // outline also covers the ends of details that reach the edge.
        canvas.Restore();
        if (line > 0)
            canvas.Stroke(path, color.Line(), line * 0.82f);
    }

    public static void Shape(this SKCanvas canvas, string path, SKColor color, float line = 4.5f, float depth = 12)
    {
        using var parsed = Path(path);
        canvas.Shape(parsed, color, line, depth);
    }

    /// <summary>
    /// Without positions the colours are spread evenly, and beyond both points the end colours
    /// continue.
    /// </summary>
    public static SKShader Gradient(SKPoint from, SKPoint to, params SKColor[] colors) =>
        SKShader.CreateLinearGradient(from, to, colors, null, SKShaderTileMode.Clamp);

    /// <summary>
    /// The callback draws in unscaled units whatever the scale; fractions of a pixel in the final
    /// size are dropped.
    /// </summary>
    public static byte[] Picture(int width, int height, Action<SKCanvas> draw, float scale = 1)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)(width * scale), (int)(height * scale), SKColorType.Rgba8888,
            SKAlphaType.Premul));
        surface.Canvas.Scale(scale);
        draw(surface.Canvas);
        using var image = surface.Snapshot();
        // Gives a view of the image's memory, not a copy, so the image has to outlive the
        // encoding.
        using var pixels = image.PeekPixels();
        using var data = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 5));
        return data!.ToArray();
    }
}
