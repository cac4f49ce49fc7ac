using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// An arm or a leg: a way through its joints, as thick at each as it is told. The outline is put together from discs and the pieces between
/// them, because an outline that is moved off the way would tie knots in the crook of an elbow.
/// </summary>
public static class Limb
{
    private const int Steps = 14, Corners = 36;

    public static SKPath Outline(ReadOnlySpan<Vector2> joints, ReadOnlySpan<float> widths)
    {
        using var pieces = new SKPathBuilder { FillType = SKPathFillType.Winding };
        var way = Way(joints, widths);
        for (var i = 0; i < way.Count; i++)
        {
            var (at, radius) = way[i];
            Polygon(pieces, [.. Enumerable.Range(0, Corners).Select(static corner => MathF.SinCos(corner * MathF.Tau / Corners))
                .Select(way => at + radius * new Vector2(way.Cos, way.Sin))]);
            if (i == 0)
                continue;
            var (before, other) = way[i - 1];
            if (Vector2.Distance(at, before) < 0.01f)
                continue;
            var along = Vector2.Normalize(at - before);
            var aside = new Vector2(-along.Y, along.X);
            Polygon(pieces, [before - aside * other, at - aside * radius, at + aside * radius, before + aside * other]);
        }
        using var all = pieces.Detach();
        var outline = all.Simplify() ?? throw new FormatException("a limb without an outline");
        _ = outline.Bounds;
        return outline;
    }

    /// <summary>Each joint between two others is a bow.</summary>
    private static List<(Vector2 At, float Radius)> Way(ReadOnlySpan<Vector2> joints, ReadOnlySpan<float> widths)
    {
        var way = new List<(Vector2, float)> { (joints[0], widths[0] / 2) };
        for (var i = 1; i < joints.Length - 1; i++)
        {
            Vector2 joint = joints[i], back = joints[i - 1] - joint, on = joints[i + 1] - joint;
            var reach = Math.Min(widths[i] * 0.6f, 0.45f * Math.Min(back.Length(), on.Length()));
            Vector2 from = joint + Vector2.Normalize(back) * reach, to = joint + Vector2.Normalize(on) * reach;
            for (var step = 0; step <= Steps; step++)
            {
                var t = step / (float)Steps;
                way.Add((Vector2.Lerp(Vector2.Lerp(from, joint, t), Vector2.Lerp(joint, to, t), t), widths[i] / 2));
            }
        }
        way.Add((joints[^1], widths[^1] / 2));
        return way;
    }

    private static void Polygon(SKPathBuilder path, Vector2[] corners)
    {
        path.MoveTo(corners[0].X, corners[0].Y);
        foreach (var corner in corners.AsSpan(1))
            path.LineTo(corner.X, corner.Y);
        path.Close();
    }
}
