using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Builds things out of bevelled blocks, rods and balls, each placed within the thing it belongs to.</summary>
public sealed class Mason(Solid solid, Matrix4x4 place)
{
    public Solid Solid => solid;

    /// <summary>Where a place within this thing lies in the model.</summary>
    public Vector3 Place(Vector3 inside) => Vector3.Transform(inside, place);

    public Vector3 Place(float x, float y, float z) => Place(new(x, y, z));

    private float Scale => new Vector3(place.M11, place.M12, place.M13).Length();

    public Mason At(float x, float y, float z, float turn = 0, float size = 1) =>
        new(solid, Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(x, y,
            z) * place);

    /// <summary>Upside down: what would stand there hangs from it.</summary>
    public Mason Hanging(float x, float y, float z, float turn = 0, float size = 1) =>
        At(x, y, z).Rolled(180).At(0, 0, 0, 180 - turn, size);

    /// <summary>Turned around its z.</summary>
    public Mason Rolled(float degrees) => new(solid, Matrix4x4.CreateRotationZ(degrees * MathF.PI / 180) * place);

    /// <summary>From the middle of its foot.</summary>
    public void Block(float x, float y, float z, float width, float height, float depth, SKColor top, SKColor? side = null,
        float bevel = -1)
    {
        if (bevel < 0)
            bevel = MathF.Min(0.05f, MathF.Min(width, MathF.Min(height, depth)) * 0.18f);
        solid.Box(new(x - width / 2, y, z - depth / 2), new(x + width / 2, y + height, z + depth / 2), top, side ?? top,
            IsLost(bevel * 0.7f) ? 0 : bevel, default, place);
    }

    /// <summary>Whether so little doesn't count in this model.</summary>
    private bool IsLost(float size) => size * Scale <= solid.Error;

    /// <summary>A block whose edges and corners are all round, from the middle of its foot. A stuffed one is higher in its middle.</summary>
    public void Soft(float x, float y, float z, float width, float height, float depth, float round, SKColor color, float stuffed = 0)
    {
        if (IsLost(round * 0.4f))
        {
            Block(x, y, z, width, height, depth, color, null, 0);
            return;
        }
        var (across, along) = (width / 2 - round, depth / 2 - round);
        (float Y, float Out)[] rows = IsLost(round * 0.25f) ? [(0, 0.2f), (round, 1), (height - round, 1), (height, 0)]
            : [(0, 0.2f), (round * 0.3f, 0.7f), (round, 1), (height - round, 1), (height - round * 0.3f, 0.7f), (height, 0)];
        solid.Grid(rows.Length, 12, true, (r, c) =>
        {
            if (r == rows.Length)
                return Place(x, y + height + stuffed, z);
            // Each corner is a quarter of a circle in two steps; the flat sides lie between them.
            var (sin, cos) = MathF.SinCos((c / 3 + c % 3 / 2f) * MathF.PI / 2);
            var reach = rows[r].Out * round;
            return Place(x + (c is < 6 ? across : -across) + sin * reach, y + rows[r].Y, z + (c is < 3 or > 8 ? along : -along) + cos * reach);
        }, (_, _) => color, _ => default);
    }

    /// <summary>A rod with flat ends.</summary>
    public void Rod(Vector3 from, Vector3 to, float radius, SKColor color, int sides = 8, float? end = null)
    {
        var scale = Scale;
        sides = solid.Sides(MathF.Max(radius, end ?? 0) * scale, sides);
        from = Vector3.Transform(from, place);
        to = Vector3.Transform(to, place);
        ReadOnlySpan<Ring> rings = [new(from, radius * scale, radius * scale), new(to, (end ?? radius) * scale, (end ?? radius) * scale)];
        solid.Tube(rings, sides, color, _ => default, false);
        var way = Vector3.Normalize(to - from);
        var x = MathF.Abs(way.X) > 0.9f ? Vector3.Normalize(Vector3.Cross(Vector3.UnitY, way))
            : Vector3.Normalize(Vector3.UnitX - way * way.X);
        var z = Vector3.Cross(x, way);
        foreach (var ring in rings)
        {
            if (ring.Across < 0.015f)
                continue;
            Vector3 At(int i) => ring.Middle + (x * MathF.Sin(i * MathF.Tau / sides) + z * MathF.Cos(i * MathF.Tau / sides)) * ring.Across;
            for (var i = 1; i < sides - 1; i++)
                if (ring.Middle == to)
                    solid.Facet(color, At(0), At(i), At(i + 1), At(i + 1));
                else
                    solid.Facet(color, At(0), At(i + 1), At(i), At(i));
        }
    }

    public void Ball(float x, float y, float z, float width, float height, float depth, SKColor color, int sides = 10, int rows = 6)
    {
        var scale = Scale;
        sides = solid.Sides(MathF.Max(width, depth) * scale, sides);
        rows = solid.Sides(height * scale, rows * 2) / 2;
        solid.Ball(Vector3.Transform(new(x, y, z), place), new Vector3(width, height, depth) * scale, color, _ => default, sides, rows);
    }

    /// <summary>Turned on a lathe about its own upright axis: heights and radii from below to above, and a colour for each row.</summary>
    public void Turned(ReadOnlySpan<(float Y, float Radius)> profile, int sides, Func<int, SKColor> color, float folds = 0, int count = 8)
    {
        var rings = profile.ToArray();
        if (folds == 0)
            sides = solid.Sides(rings.Max(static ring => ring.Radius) * Scale, sides);
        solid.Grid(rings.Length - 1, sides, true, (r, c) =>
        {
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
            // Folds run out towards the upper end.
            var radius = rings[r].Radius * (1 + folds * (1 - r / (rings.Length - 1f)) * MathF.Cos(c * MathF.Tau * count / sides));
            return Vector3.Transform(new(sin * radius, rings[r].Y, cos * radius), place);
        }, (r, _) => color(r), _ => default);
    }

    /// <summary>Tipped forward about its own left-to-right axis.</summary>
    public Mason Tipped(float degrees) => new(solid, Matrix4x4.CreateRotationX(degrees * MathF.PI / 180) * place);

    /// <summary>Leaning to its own left.</summary>
    public Mason Leaning(float degrees) => new(solid, Matrix4x4.CreateRotationZ(degrees * MathF.PI / 180) * place);

    /// <summary>A round rod through points.</summary>
    public void Bent(ReadOnlySpan<Vector3> points, float radius, SKColor color, int sides = 8)
    {
        var size = radius * Scale;
        sides = solid.Sides(size, sides);
        var rings = new Ring[points.Length];
        for (var i = 0; i < rings.Length; i++)
            rings[i] = new(Vector3.Transform(points[i], place), size, size);
        solid.Tube(rings, sides, color, _ => default);
    }

    /// <summary>A cluster of leaves: a ball whose rim stands out in points, lighter towards the sky.</summary>
    public void Leaves(float x, float y, float z, float radius, SKColor color)
    {
        const int sides = 12, rows = 6;
        var middle = Vector3.Transform(new(x, y, z), place);
        var size = radius * Scale;
        solid.Grid(rows, sides, true, (r, c) =>
        {
            var (up, flat) = MathF.SinCos(r * MathF.PI / rows - MathF.PI / 2);
            var (sin, cos) = MathF.SinCos((c + r * 0.5f) * MathF.Tau / sides);
            // Every other one hangs over its neighbours.
            var isOut = (r + c) % 2 == 0 && r > 0 && r < rows;
            var reach = size * (isOut ? 1.1f : 0.93f);
            return middle + new Vector3(sin * flat * reach, up * size * 0.88f - (isOut ? size * 0.07f : 0), cos * flat * reach);
        }, (r, c) =>
        {
            // Lighter towards the sky; here and there a tuft catches the light, so that it is no smooth ball from near.
            var tone = (r >= 4 ? 2 : r >= 2 ? 1 : 0) + (((r * 5 + c * 3 + (int)(x * 10 + 40)) % 7) switch { 0 or 3 => 1, 5 => -1, _ => 0 });
            return tone >= 2 ? color.Lit(0.16) : tone == 1 ? color : color.Times(0.9, 0.92, 0.98);
        }, _ => default);
    }

    /// <summary>Lies on the ground. It has no thickness that would be outlined.</summary>
    public void Disc(float x, float y, float z, float radius, SKColor color, int sides = 18)
    {
        sides = solid.Sides(radius * Scale, sides);
        Vector3 At(int i) => Vector3.Transform(
            new(x + MathF.Sin(i * MathF.Tau / sides) * radius, y, z + MathF.Cos(i * MathF.Tau / sides) * radius), place);
        for (var i = 1; i < sides - 1; i++)
            solid.Facet(color, At(0), At(i), At(i + 1), At(i + 1));
    }

    /// <summary>A roof with two slopes along z.</summary>
    public void Gable(float x, float y, float z, float width, float height, float depth, SKColor roof, SKColor wall)
    {
        Vector3 P(float dx, float dy, float dz) => Vector3.Transform(new(x + dx * width / 2, y + dy * height, z + dz * depth / 2), place);
        solid.Facet(roof, P(-1, 0, 1), P(0, 1, 1), P(0, 1, -1), P(-1, 0, -1));
        solid.Facet(roof, P(1, 0, -1), P(0, 1, -1), P(0, 1, 1), P(1, 0, 1));
        solid.Facet(wall, P(-1, 0, 1), P(1, 0, 1), P(0, 1, 1), P(0, 1, 1));
        solid.Facet(wall, P(1, 0, -1), P(-1, 0, -1), P(0, 1, -1), P(0, 1, -1));
    }

    /// <summary>A flat, upward face.</summary>
    public void Floor(float x, float y, float z, float width, float depth, SKColor color)
    {
        Vector3 P(float dx, float dz) => Vector3.Transform(new(x + dx * width / 2, y, z + dz * depth / 2), place);
        solid.Facet(color, P(-1, 1), P(1, 1), P(1, -1), P(-1, -1));
    }

    /// <summary>A triangle, seen from the side on which its corners run against the clock.</summary>
    public void Facet(SKColor color, Vector3 a, Vector3 b, Vector3 c)
    {
        c = Vector3.Transform(c, place);
        solid.Facet(color, Vector3.Transform(a, place), Vector3.Transform(b, place), c, c);
    }

    /// <summary>A thin sheet that shows on both sides.</summary>
    public void Slab(SKColor color, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        a = Vector3.Transform(a, place);
        b = Vector3.Transform(b, place);
        c = Vector3.Transform(c, place);
        d = Vector3.Transform(d, place);
        solid.Facet(color, a, b, c, d);
        solid.Facet(color.Shade(), d, c, b, a);
    }

    /// <summary>Sides of a prism, its top and bevel: hexagonal tiles and pots.</summary>
    public void Prism(float radius, float height, int sides, SKColor top, SKColor side, float bevel, float turn = 0)
    {
        Vector3 P(int i, float r, float y)
        {
            var (sin, cos) = MathF.SinCos((i + turn) * MathF.Tau / sides);
            return Vector3.Transform(new(sin * r, y, cos * r), place);
        }
        for (var i = 0; i < sides; i++)
        {
            solid.Facet(side, P(i, radius, 0), P(i + 1, radius, 0), P(i + 1, radius, height - bevel), P(i, radius, height - bevel));
            solid.Facet(top.Lit(0.25), P(i, radius, height - bevel), P(i + 1, radius, height - bevel),
                P(i + 1, radius - bevel * 1.4f, height), P(i, radius - bevel * 1.4f, height));
            solid.Facet(top, P(i, radius - bevel * 1.4f, height), P(i + 1, radius - bevel * 1.4f, height), P(0, 0, height),
                P(0, 0, height));
        }
    }
}
