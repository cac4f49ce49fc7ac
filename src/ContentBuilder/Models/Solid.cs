using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>At most three bones move a corner; the shares are the second one's and the third one's.</summary>
public readonly record struct Hold(int Bone, int Other = 0, float Share = 0, int Third = 0, float ThirdShare = 0);

public readonly record struct Corner(Vector3 Position, Vector3 Normal, Vector2 Uv, Hold Hold);

/// <summary>One ring of a tube: its middle and half widths across and along.</summary>
public readonly record struct Ring(Vector3 Middle, float Across, float Along);

/// <summary>A mesh in the making. Plain colours are squares of the texture's right half, so a whole model needs one material.</summary>
public sealed class Solid
{
    public List<Corner> Corners { get; } = [];
    public List<int> Triangles { get; } = [];
    public List<SKColor> Colors { get; init; } = [];

    /// <summary>How far round parts may lie inside their true shape, so that they need fewer corners. In units.</summary>
    public float Error { get; init; }

    /// <summary>With fewer, a flower would be a square.</summary>
    private const int FewestSides = 6;

    /// <summary>As many as a circle of this size needs.</summary>
    public int Sides(float radius, int most) => Error <= 0 || radius <= 0 ? most
        : Math.Min(most, Math.Max(FewestSides, (int)MathF.Ceiling(MathF.PI / MathF.Acos(MathF.Max(0, 1 - Error / radius)))));

    /// <summary>The texture is 1024 x 512: a painted picture on the left, 16 x 16 colours on the right.</summary>
    public const int TextureWidth = 1024, TextureHeight = 512;

    public Vector2 Swatch(SKColor color)
    {
        var i = Colors.IndexOf(color);
        // All places share one page: shades that no eye tells apart are one.
        if (i < 0)
            i = Colors.FindIndex(known => IsNear(known, color));
        if (i < 0)
        {
            i = Colors.Count;
            Colors.Add(color);
        }
        return new(0.5f + (i % 16 + 0.5f) / 32, (i / 16 + 0.5f) / 16);
    }

    private static bool IsNear(SKColor known, SKColor color) => known.Alpha == color.Alpha && Math.Abs(known.Red - color.Red) <= 3
        && Math.Abs(known.Green - color.Green) <= 3 && Math.Abs(known.Blue - color.Blue) <= 3;

    /// <summary>What `Swatch` has given a place for.</summary>
    public SKColor ColorAt(Vector2 uv) => Colors[(int)((uv.X - 0.5f) * 32) + (int)(uv.Y * 16) * 16];

    public void PaintSwatches(SKCanvas canvas)
    {
        using var paint = new SKPaint();
        for (var i = 0; i < Colors.Count; i++)
        {
            paint.Color = Colors[i];
            canvas.DrawRect(512 + i % 16 * 32, i / 16 * 32, 32, 32, paint);
        }
    }

    /// <summary>
    /// A surface of rows (going up) and columns (from the front to the right), smooth across its cells.
    /// Colours go by cell; a cell without one shows the painted picture, whose places go by corner.
    /// </summary>
    public void Grid(int rows, int columns, bool isClosed, Func<int, int, Vector3> at, Func<int, int, SKColor?> color,
        Func<Vector3, Hold> hold, bool isInside = false, Func<int, int, Vector2>? paint = null)
    {
        var points = new Vector3[rows + 1, columns + 1];
        for (var r = 0; r <= rows; r++)
            for (var c = 0; c <= columns; c++)
                points[r, c] = at(r, isClosed && c == columns ? 0 : c);
        Vector3 Normal(int r, int c)
        {
            int left = c > 0 ? c - 1 : isClosed ? columns - 1 : 0, right = c < columns ? c + 1 : isClosed ? 1 : columns;
            int above = Math.Max(0, r - 1), below = Math.Min(rows, r + 1);
            var normal = Vector3.Cross(points[r, right] - points[r, left], points[below, c] - points[above, c]);
            // At a pole the row has no width: take the neighbouring row's direction.
            if (normal.LengthSquared() < 1e-10f)
            {
                var near = r == 0 ? 1 : rows - 1;
                normal = Vector3.Zero;
                for (var i = 0; i < columns; i++)
                    normal += Vector3.Cross(points[near, i + 1] - points[near, i],
                        r == 0 ? points[near, i] - points[r, c] : points[r, c] - points[near, i]);
            }
            return normal.LengthSquared() < 1e-14f ? Vector3.UnitY : Vector3.Normalize(normal) * (isInside ? -1 : 1);
        }
        var made = new Dictionary<(int, int, Vector2), int>();
        int Corner(int r, int c, Vector2 uv)
        {
            if (made.TryGetValue((r, c, uv), out var number))
                return number;
            Corners.Add(new(points[r, c], Normal(r, c), uv, hold(points[r, c])));
            return made[(r, c, uv)] = Corners.Count - 1;
        }
        for (var r = 0; r < rows; r++)
            for (var c = 0; c < columns; c++)
            {
                int i, j, k, l;
                if (color(r, c) is SKColor plain)
                {
                    var uv = Swatch(plain);
                    i = Corner(r, c, uv);
                    j = Corner(r, c + 1, uv);
                    k = Corner(r + 1, c + 1, uv);
                    l = Corner(r + 1, c, uv);
                }
                else
                {
                    i = Corner(r, c, paint!(r, c));
                    j = Corner(r, c + 1, paint(r, c + 1));
                    k = Corner(r + 1, c + 1, paint(r + 1, c + 1));
                    l = Corner(r + 1, c, paint(r + 1, c));
                }
                Face(i, j, k, isInside);
                Face(i, k, l, isInside);
            }
    }

    private void Face(int a, int b, int c, bool isInside)
    {
        if (Corners[a].Position == Corners[b].Position || Corners[b].Position == Corners[c].Position
            || Corners[a].Position == Corners[c].Position)
            return;
        Triangles.AddRange(isInside ? [a, c, b] : [a, b, c]);
    }

    /// <summary>A tube through rings from its first end to its last; a ring's plane stands across the way to its neighbours.</summary>
    public void Tube(ReadOnlySpan<Ring> rings, int sides, SKColor color, Func<Vector3, Hold> hold, bool isRound = true,
        Func<int, SKColor>? rowColor = null, float square = 0)
    {
        var all = rings.ToArray();
        var frames = new (Vector3 X, Vector3 Z)[all.Length];
        for (var i = 0; i < all.Length; i++)
        {
            var way = Vector3.Normalize(all[Math.Min(i + 1, all.Length - 1)].Middle - all[Math.Max(i - 1, 0)].Middle);
            var x = MathF.Abs(way.X) > 0.9f ? Vector3.Normalize(Vector3.Cross(Vector3.UnitY, way))
                : Vector3.Normalize(Vector3.UnitX - way * Vector3.Dot(Vector3.UnitX, way));
            frames[i] = (x, Vector3.Cross(x, way));
        }
        int caps = isRound ? 1 : 0, rows = all.Length - 1 + caps * 2;
        Grid(rows, sides, true, (r, c) =>
        {
            var i = Math.Clamp(r - caps, 0, all.Length - 1);
            var ring = all[i];
            if (isRound && (r == 0 || r == rows))
            {
                var way = Vector3.Cross(frames[i].Z, frames[i].X);
                return ring.Middle + way * ((r == 0 ? -1 : 1) * MathF.Min(ring.Across, ring.Along) * 0.45f);
            }
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides + (square > 0 ? MathF.PI / sides : 0));
            if (square > 0)
            {
                var wide = 1 / MathF.Pow(MathF.Pow(MathF.Abs(sin), 2 + square * 8) + MathF.Pow(MathF.Abs(cos), 2 + square * 8),
                    1 / (2 + square * 8));
                sin = sin * wide;
                cos = cos * wide;
            }
            return ring.Middle + frames[i].X * (sin * ring.Across) + frames[i].Z * (cos * ring.Along);
        }, (r, _) => rowColor?.Invoke(Math.Clamp(r - caps, 0, all.Length - 2)) ?? color, hold);
    }

    public void Ball(Vector3 middle, Vector3 half, SKColor color, Func<Vector3, Hold> hold, int sides = 10, int rows = 6) =>
        Grid(rows, sides, true, (r, c) =>
        {
            var (up, flat) = MathF.SinCos(r * MathF.PI / rows - MathF.PI / 2);
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
            return middle + new Vector3(sin * flat * half.X, up * half.Y, cos * flat * half.Z);
        }, (_, _) => color, hold);

    /// <summary>A box with bevelled upper edges; flat sides keep their own normals. One that stands on something needs no bottom.</summary>
    public void Box(Vector3 low, Vector3 high, SKColor top, SKColor side, float bevel = 0, Hold hold = default, Matrix4x4? place = null,
        bool hasBottom = false)
    {
        Vector3 a = low, b = high;
        var inner = bevel;
        void Quad(Vector3 p, Vector3 q, Vector3 r, Vector3 s, SKColor color)
        {
            if (place is Matrix4x4 matrix)
            {
                p = Vector3.Transform(p, matrix);
                q = Vector3.Transform(q, matrix);
                r = Vector3.Transform(r, matrix);
                s = Vector3.Transform(s, matrix);
            }
            var normal = Vector3.Normalize(Vector3.Cross(q - p, s - p));
            var uv = Swatch(color);
            var first = Corners.Count;
            foreach (var point in (ReadOnlySpan<Vector3>)[p, q, r, s])
                Corners.Add(new(point, normal, uv, hold));
            Triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
        var shoulder = b.Y - bevel;
        Quad(new(a.X, a.Y, b.Z), new(b.X, a.Y, b.Z), new(b.X, shoulder, b.Z), new(a.X, shoulder, b.Z), side);
        Quad(new(b.X, a.Y, b.Z), new(b.X, a.Y, a.Z), new(b.X, shoulder, a.Z), new(b.X, shoulder, b.Z), side);
        Quad(new(b.X, a.Y, a.Z), new(a.X, a.Y, a.Z), new(a.X, shoulder, a.Z), new(b.X, shoulder, a.Z), side);
        Quad(new(a.X, a.Y, a.Z), new(a.X, a.Y, b.Z), new(a.X, shoulder, b.Z), new(a.X, shoulder, a.Z), side);
        if (bevel > 0)
        {
            Quad(new(a.X, shoulder, b.Z), new(b.X, shoulder, b.Z), new(b.X - inner, b.Y, b.Z - inner), new(a.X + inner, b.Y, b.Z - inner),
                top);
            Quad(new(b.X, shoulder, b.Z), new(b.X, shoulder, a.Z), new(b.X - inner, b.Y, a.Z + inner), new(b.X - inner, b.Y, b.Z - inner),
                top);
            Quad(new(b.X, shoulder, a.Z), new(a.X, shoulder, a.Z), new(a.X + inner, b.Y, a.Z + inner), new(b.X - inner, b.Y, a.Z + inner),
                top);
            Quad(new(a.X, shoulder, a.Z), new(a.X, shoulder, b.Z), new(a.X + inner, b.Y, b.Z - inner), new(a.X + inner, b.Y, a.Z + inner),
                top);
        }
        Quad(new(a.X + inner, b.Y, b.Z - inner), new(b.X - inner, b.Y, b.Z - inner), new(b.X - inner, b.Y, a.Z + inner),
            new(a.X + inner, b.Y, a.Z + inner), top);
        if (hasBottom)
            Quad(new(a.X, a.Y, a.Z), new(b.X, a.Y, a.Z), new(b.X, a.Y, b.Z), new(a.X, a.Y, b.Z), side);
    }

    /// <summary>A flat face with four corners, the last of which may repeat the third.</summary>
    public void Facet(SKColor color, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        var normal = Vector3.Normalize(Vector3.Cross(b - a, c - a));
        var uv = Swatch(color);
        var first = Corners.Count;
        foreach (var point in (ReadOnlySpan<Vector3>)[a, b, c])
            Corners.Add(new(point, normal, uv, default));
        Triangles.AddRange([first, first + 1, first + 2]);
        if (d == c)
            return;
        Corners.Add(new(d, normal, uv, default));
        Triangles.AddRange([first, first + 2, first + 3]);
    }

    /// <summary>A flat shape standing in the xy plane, with a front and a back, made from a fan around its middle.</summary>
    public void Plate(ReadOnlySpan<Vector2> outline, float depth, SKColor color, Matrix4x4 place, Hold hold)
    {
        var uv = Swatch(color);
        foreach (var front in (ReadOnlySpan<int>)[1, -1])
        {
            var normal = Vector3.Normalize(Vector3.TransformNormal(new(0, 0, front), place));
            var first = Corners.Count;
            Corners.Add(new(Vector3.Transform(new Vector3(0, 0, front * depth * 1.6f), place), normal, uv, hold));
            foreach (var point in outline)
                Corners.Add(new(Vector3.Transform(new Vector3(point, front * depth), place), normal, uv, hold));
            for (var i = 0; i < outline.Length; i++)
            {
                int a = first + 1 + i, b = first + 1 + (i + 1) % outline.Length;
                Triangles.AddRange(front > 0 ? [first, a, b] : [first, b, a]);
            }
        }
        for (var i = 0; i < outline.Length; i++)
        {
            Vector2 a = outline[i], b = outline[(i + 1) % outline.Length];
            var normal = Vector3.Normalize(Vector3.TransformNormal(new(b.Y - a.Y, a.X - b.X, 0), place));
            var first = Corners.Count;
            foreach (var (point, z) in (ReadOnlySpan<(Vector2, float)>)[(a, depth), (a, -depth), (b, -depth), (b, depth)])
                Corners.Add(new(Vector3.Transform(new Vector3(point, z), place), normal, uv, hold));
            Triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
    }
}
