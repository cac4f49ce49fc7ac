using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// A convex body: a middle, up to three half axes and a rounding radius. That is a box, a sphere or a capsule; a triangle
/// has its corners instead.
/// </summary>
internal readonly record struct Shape
{
    private readonly Vector3 a, b, c, d;
    private readonly bool isTriangle;

    public readonly float Radius;

    public Shape(Vector3 middle, Vector3 x, Vector3 y, Vector3 z, float radius)
    {
        a = middle;
        b = x;
        c = y;
        d = z;
        Radius = radius;
    }

    public Shape(Vector3 first, Vector3 second, Vector3 third)
    {
        a = first;
        b = second;
        c = third;
        isTriangle = true;
    }

    public Vector3 Middle => isTriangle ? (a + b + c) / 3 : a;

    public Shape MovedBy(Vector3 way) => isTriangle ? new(a + way, b + way, c + way) : new(a + way, b, c, d, Radius);

    public Box3 Bounds
    {
        get
        {
            if (isTriangle)
                return new Box3(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
            var half = Vector3.Abs(b) + Vector3.Abs(c) + Vector3.Abs(d) + new Vector3(Radius);
            return new Box3(a - half, a + half);
        }
    }

    /// <summary>The corner that lies farthest along a direction, without the rounding.</summary>
    public Vector3 Farthest(Vector3 way)
    {
        if (isTriangle)
        {
            var (da, db, dc) = (Vector3.Dot(a, way), Vector3.Dot(b, way), Vector3.Dot(c, way));
            return da >= db && da >= dc ? a : db >= dc ? b : c;
        }
        return a + (Vector3.Dot(b, way) >= 0 ? b : -b) + (Vector3.Dot(c, way) >= 0 ? c : -c) + (Vector3.Dot(d, way) >= 0 ? d : -d);
    }

    /// <summary>How far two bodies are apart, 0 or less when they touch; `way` leads from the other to this one.</summary>
    public static float Distance(in Shape one, in Shape other, out Vector3 way)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        var count = 0;
        way = one.Middle - other.Middle;
        if (way.LengthSquared() < 1e-12f)
            way = Vector3.UnitX;
        // The nearest point to the origin of all differences between points of the two, closed in on corner by corner.
        for (var i = 0; i < 32; i++)
        {
            var corner = one.Farthest(-way) - other.Farthest(way);
            var length = way.LengthSquared();
            if (count > 0 && length - Vector3.Dot(way, corner) <= 1e-6f * length)
                break;
            corners[count++] = corner;
            way = Nearest(corners, ref count);
            if (count == 4 || way.LengthSquared() < 1e-12f)
            {
                way = Vector3.Zero;
                break;
            }
        }
        return way.Length() - one.Radius - other.Radius;
    }

    /// <summary>The point of the corners' hull that is nearest to the origin; drops the corners that don't matter for it.</summary>
    private static Vector3 Nearest(Span<Vector3> p, ref int count)
    {
        switch (count)
        {
            case 1:
                return p[0];
            case 2:
                return OnLine(p, ref count);
            case 3:
                return OnTriangle(p, ref count);
        }
        Span<Vector3> best = stackalloc Vector3[3];
        Span<Vector3> side = stackalloc Vector3[3];
        ReadOnlySpan<int> faces = [0, 1, 2, 3, 0, 1, 3, 2, 0, 2, 3, 1, 1, 2, 3, 0];
        var nearest = Vector3.Zero;
        var (least, kept) = (float.MaxValue, 4);
        for (var i = 0; i < 16; i += 4)
        {
            var (a, b, c, inside) = (p[faces[i]], p[faces[i + 1]], p[faces[i + 2]], p[faces[i + 3]]);
            var normal = Vector3.Cross(b - a, c - a);
            // Only a face that the origin lies outside of can hold the nearest point.
            if (Vector3.Dot(normal, -a) * Vector3.Dot(normal, inside - a) > 0)
                continue;
            side[0] = a;
            side[1] = b;
            side[2] = c;
            var sideCount = 3;
            var point = OnTriangle(side, ref sideCount);
            if (point.LengthSquared() >= least)
                continue;
            least = point.LengthSquared();
            nearest = point;
            kept = sideCount;
            side.CopyTo(best);
        }
        if (kept < 4)
            best[..kept].CopyTo(p);
        count = kept;
        return nearest;
    }

    private static Vector3 OnLine(Span<Vector3> p, ref int count)
    {
        var line = p[1] - p[0];
        var share = line.LengthSquared() > 0 ? Vector3.Dot(-p[0], line) / line.LengthSquared() : 0;
        if (share <= 0)
        {
            count = 1;
            return p[0];
        }
        if (share >= 1)
        {
            p[0] = p[1];
            count = 1;
            return p[0];
        }
        return p[0] + line * share;
    }

    private static Vector3 OnTriangle(Span<Vector3> p, ref int count)
    {
        var (a, b, c) = (p[0], p[1], p[2]);
        var normal = Vector3.Cross(b - a, c - a);
        if (normal.LengthSquared() > 1e-14f
            && Vector3.Dot(Vector3.Cross(b - a, normal), -a) <= 0 && Vector3.Dot(Vector3.Cross(c - b, normal), -b) <= 0
            && Vector3.Dot(Vector3.Cross(a - c, normal), -c) <= 0)
            return normal * (Vector3.Dot(a, normal) / normal.LengthSquared());
        Span<Vector3> edge = stackalloc Vector3[2];
        Span<Vector3> best = stackalloc Vector3[2];
        var (nearest, least, kept) = (Vector3.Zero, float.MaxValue, 0);
        for (var i = 0; i < 3; i++)
        {
            edge[0] = i == 0 ? a : i == 1 ? b : c;
            edge[1] = i == 0 ? b : i == 1 ? c : a;
            var edgeCount = 2;
            var point = OnLine(edge, ref edgeCount);
            if (point.LengthSquared() >= least)
                continue;
            nearest = point;
            least = point.LengthSquared();
            kept = edgeCount;
            edge.CopyTo(best);
        }
        best[..kept].CopyTo(p);
        count = kept;
        return nearest;
    }
}
