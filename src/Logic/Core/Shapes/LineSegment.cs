/*
 * Holds a segment between two points and supplies line tests that the other shapes use too.
 * Length, centre and direction are computed from Origin and Dest on each read, so there is no
 * cached state to refresh. The static IntersectsCircle and Cross take bare points, which lets
 * callers test edges and paths without building segments. Cross decides by the side on which each
 * end lies relative to the other segment.
 */
namespace Zorv.Core;

public class LineSegment(Vec2 origin, Vec2 dest) : Shape, IEquatable<LineSegment>
{
    public static readonly LineSegment Invalid = new(Vec2.Zero, Vec2.Zero);

    /// <summary>
    /// Handed out by Cross when there is no common point; callers should go by the returned bool.
    /// </summary>
    private static readonly Vec2 NoPoint = new(float.MinValue, float.MinValue);

    public override ShapeType ShapeType => ShapeType.LineSegment;

    public Vec2 Origin { get; set; } = origin;

    public Vec2 Dest { get; set; } = dest;

    public Vec2 ToDest => Dest - Origin;

    /// <summary>
    /// The full offset, not a unit vector. Only the getter is overridden, so assigning Forward or
    /// Right runs Shape's empty setter and turns nothing.
    /// </summary>
    public override Vec2 Forward => ToDest;

    public override Vec2 Right => ToDest;

    public float Length => MathHelper.RoundMagnitude(ToDest);

    public float LengthSquared => MathHelper.RoundSqrMagnitude(ToDest);

    public override (float, float) Size => (Length, Length);

    public override Vec2 Center
    {
        get => (Origin + Dest) * 0.5f;
        set
        {
            // Taken once before either end moves, because Center depends on both.
            var offset = value - Center;
            Origin += offset;
            Dest += offset;
        }
    }

    /// <summary>
    /// A point on the segment splits it into two parts that add up to its length. From (0,0) to
    /// (10,0), the point (4,0) gives 4 + 6 = 10, while (5,12) gives 13 + 13 and fails.
    /// </summary>
    public override bool Contains(Vec2 pos) =>
        MathHelper.AlmostEqual(ToDest.Magnitude - ((pos - Origin).Magnitude + (Dest - pos).Magnitude), 0f);

    public override bool Collide(Shape? shape) => shape switch
    {
        Circle circle => Intersects(circle),
        OBB box => Intersects(box),
        LineSegment line => Intersects(line),
        _ => false,
    };

    public bool Intersects(Circle circle) => IntersectsCircle(Origin, Dest, circle.Center, circle.Radius);

    internal static bool IntersectsCircle(Vec2 origin, Vec2 dest, Vec2 center, float radius)
    {
        var d = dest - origin;
        var a = d.SqrMagnitude;
        // With both ends in one place there is no line to solve for, and a + a below would be a
        // zero divisor.
        if (a == 0)
            return MathHelper.MagnitudeLessOrEqual(center - dest, radius);
        var f = origin - center;
        var dot = d.X * f.X + d.Y * f.Y;
        var b = dot + dot;
        var c = f.X * f.X + f.Y * f.Y - radius * radius;
        var discriminant = b * b + a * -4f * c;
        if (discriminant < 0)
            return false;
        // From (-3,0) to (3,0) with radius 1 around (0,0): a = 36, b = -36, c = 8, discriminant
        // 144, so (36 - 12) / 72 = 1/3, the entry at (-1,0). A start inside the circle makes this
        // negative, and the test on the origin catches it.
        var nearer = (-b - MathF.Sqrt(discriminant)) / (a + a);
        return nearer is >= 0 and <= 1 || MathHelper.MagnitudeLessOrEqual(center - dest, radius)
            || MathHelper.MagnitudeLessOrEqual(center - origin, radius);
    }

    public bool Intersects(OBB oBB) => oBB.Intersects(this);

    public bool Intersects(LineSegment value) => Intersects(value, out _);

    public bool Intersects(LineSegment value, out Vec2 interSectPoint) => Cross(Origin, Dest, value.Origin, value.Dest, out interSectPoint);

    /// <summary>Touching ends count; for overlapping collinear segments the point is the first end found.</summary>
    internal static bool Cross(Vec2 p0, Vec2 p1, Vec2 q0, Vec2 q1, out Vec2 point)
    {
        var a = DirectionBetweenLineAndPoint(q0, q1, p0);
        var b = DirectionBetweenLineAndPoint(q0, q1, p1);
        var c = DirectionBetweenLineAndPoint(p0, p1, q0);
        var d = DirectionBetweenLineAndPoint(p0, p1, q1);
        // Opposite signs in both pairs mean that each segment has its ends on either side of the
        // other.
        if (a * b < 0 && c * d < 0)
        {
            // For (0,0)-(4,4) against (0,4)-(4,0), a is 16 and the divisor 32, so the point lies
            // half way, at (2,2).
            var scale = a / ((p1.Y - p0.Y) * (q1.X - q0.X) - (p1.X - p0.X) * (q1.Y - q0.Y));
            point = new Vec2(p0.X + (p1.X - p0.X) * scale, p0.Y + (p1.Y - p0.Y) * scale);
            return true;
        }
        // A zero says only that the end lies on the other segment's infinite line; the range check
        // confirms that it is within the segment.
        if (MathHelper.AlmostEqual(a, 0f) && IsSingularPointOnLine(q0, q1, p0))
            point = p0;
        else if (MathHelper.AlmostEqual(b, 0f) && IsSingularPointOnLine(q0, q1, p1))
            point = p1;
        else if (MathHelper.AlmostEqual(c, 0f) && IsSingularPointOnLine(p0, p1, q0))
            point = q0;
        else if (MathHelper.AlmostEqual(d, 0f) && IsSingularPointOnLine(p0, p1, q1))
            point = q1;
        else
        {
            point = NoPoint;
            return false;
        }
        return true;
    }

    /// <summary>
    /// Twice the signed area of the triangle: the sign tells the side, and zero means in line. From
    /// (0,0) to (2,0), the point (0,-1) gives 2.
    /// </summary>
    private static float DirectionBetweenLineAndPoint(Vec2 origin, Vec2 dest, Vec2 point) =>
        (dest.X - point.X) * (origin.Y - point.Y) - (dest.Y - point.Y) * (origin.X - point.X);

    private static bool IsSingularPointOnLine(Vec2 origin, Vec2 dest, Vec2 point) =>
        MathHelper.AlmostGreaterOrEqual(point.X, MathF.Min(origin.X, dest.X))
        && MathHelper.AlmostLessOrEqual(point.X, MathF.Max(origin.X, dest.X))
        && MathHelper.AlmostGreaterOrEqual(point.Y, MathF.Min(origin.Y, dest.Y))
        && MathHelper.AlmostLessOrEqual(point.Y, MathF.Max(origin.Y, dest.Y));

    /// <summary>How many points the whole line through the segment shares with the circle's rim.</summary>
    public int FindLineCircleIntersections(Circle circle)
    {
        var a = ToDest.SqrMagnitude;
        if (MathHelper.AlmostEqual(0f, a))
            return 0;
        var away = Origin - circle.Center;
        var b = 2 * Vec2.Dot(ToDest, away);
        // The ends play no part: from (0,0) to (1,0), a circle of radius 1 at (10,0) gives 400 -
        // 396 = 4, hence 2.
        var discriminant = b * b + a * -4f * (away.SqrMagnitude - circle.Radius * circle.Radius);
        return MathHelper.AlmostLess(discriminant, 0f) ? 0 : MathHelper.AlmostEqual(discriminant, 0f) ? 1 : 2;
    }

    /// <summary>Rounded to four decimals.</summary>
    public float Distance(Vec2 position)
    {
        var squared = LengthSquared;
        if (!MathHelper.AlmostGreater(squared, 0f))
            return MathHelper.RoundMagnitude(position - Origin);
        // The projection as a share of the length, held to the ends below. From (0,0) to (10,0),
        // (4,3) has t = 0.4 and distance 3; (13,4) has t = 1.3, so Dest is nearest, at distance 5.
        var t = Vec2.Dot(position - Origin, ToDest) / squared;
        var nearest = MathHelper.AlmostLess(t, 0f) ? Origin : MathHelper.AlmostGreater(t, 1f) ? Dest : Origin + ToDest * t;
        return MathHelper.RoundMagnitude(position - nearest);
    }

    public static bool operator ==(LineSegment? a, LineSegment? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(LineSegment? a, LineSegment? b) => !(a == b);

    /// <summary>
    /// Ends are matched in order: (0,0)-(1,0) is not equal to (1,0)-(0,0).
    /// </summary>
    public bool Equals(LineSegment? other) => ReferenceEquals(this, other)
        || (other is not null && MathHelper.AlmostEqual(Origin, other.Origin) && MathHelper.AlmostEqual(Dest, other.Dest));

    public override bool Equals(object? other) => Equals(other as LineSegment);

    public override int GetHashCode() => Fold(Origin.GetHashCode(), Dest.GetHashCode());

    public override string ToString() => $"[Zorv.LineSegment] Origin:{Origin} Dest:{Dest}";
}
