/*
 * Describes a ring sector as two fans and answers point and overlap questions by combining their
 * answers. Both fans must keep the same centre, direction and sweep, so the constructors and
 * setters pass those values to both, while the radii stay as constructed. Collide goes from the
 * cheap fan tests to the edges of the ring and stops at the first certain answer.
 */
namespace Zorv.Core;

/// A ring sector: the outer fan without the inner one, which share centre, start and sweep.
public class Donut : Shape, IEquatable<Donut>
{
    /// <summary>
    /// One shared instance with working setters; treat it as read-only, or the change shows
    /// wherever it is used.
    /// </summary>
    public static readonly Donut Empty = new(Vec2.Zero, 0f, 0f, 0f, 0f);

    private readonly Fan outerFan;
    private readonly Fan innerFan;

    /// <summary>
    /// The type of the last argument picks the unit: 90 comes here and means a quarter turn, while
    /// 90f picks the radian overload.
    /// </summary>
    public Donut(Vec2 center, Vec2 direction, float outerRadius, float innerRadius, int degree)
        : this(center, direction, outerRadius, innerRadius, degree * MathHelper.fPiOver180)
    {
    }

    public Donut(Vec2 center, Vec2 direction, float outerRadius, float innerRadius, float angleInRadian)
    {
        outerFan = new Fan(center, direction, outerRadius, angleInRadian);
        innerFan = new Fan(center, direction, innerRadius, angleInRadian);
    }

    public Donut(Vec2 center, float outerRadius, float innerRadius, float startAngleRadian, float sweepAngleRadian)
    {
        outerFan = new Fan(center, outerRadius, startAngleRadian, sweepAngleRadian);
        innerFan = new Fan(center, innerRadius, startAngleRadian, sweepAngleRadian);
    }

    public override ShapeType ShapeType => ShapeType.Donut;

    public override (float, float) Size => (OuterRadius, InnerRadius);

    public override Vec2 Center
    {
        get => outerFan.Center;
        set
        {
            outerFan.Center = value;
            innerFan.Center = value;
        }
    }

    public float OuterRadius => outerFan.Radius;

    public float InnerRadius => innerFan.Radius;

    public float StartAngleInRadian => outerFan.StartAngleInRadian;

    public float SweepAngleInRadian
    {
        get => outerFan.SweepAngleInRadian;
        set
        {
            outerFan.SweepAngleInRadian = value;
            innerFan.SweepAngleInRadian = value;
        }
    }

    public override Vec2 Forward
    {
        get => outerFan.Forward;
        set
        {
            innerFan.Forward = value;
            outerFan.Forward = value;
        }
    }

    public override Vec2 Right
    {
        get => Forward;
        set => Forward = value;
    }

    public override bool Contains(Vec2 pos) => outerFan.Contains(pos) && !innerFan.Contains(pos);

    /// The inner arc is approximated by chords; a fan that reaches both fans is missed.
    public override bool Collide(Shape? shape)
    {
        if (!outerFan.Collide(shape))
            return false;
        // The shape reaches the outer fan but not the inner one, so the overlap must lie in the
        // ring itself.
        if (!innerFan.Collide(shape))
            return true;
        // From here the shape touches both fans and may lie wholly in the hole, so only contact
        // with the ring's border counts. The straight sides come first; a full circle has none.
        var sweep = outerFan.SweepAngleInRadian;
        if (!MathHelper.AlmostEqual(sweep, MathHelper.fTwoPi)
            && (Touches(innerFan.ArcStart, outerFan.ArcStart, shape) || Touches(innerFan.ArcEnd, outerFan.ArcEnd, shape)))
            return true;

        // The count grows with the arc's length, so a chord spans at most a quarter of pi in
        // length units. Radius 2 with a sweep of half pi gives 2 * 0.5 * 4 = 4 chords.
        var chords = Truncate.ToInt32(MathF.Ceiling(innerFan.Radius * sweep / MathHelper.fPi * 4f));
        if (chords <= 0)
            return false;
        var step = sweep / chords;
        var previous = innerFan.ArcStart;
        var edge = innerFan.ArcStart - innerFan.Center;
        for (var i = 1; i <= chords; i++)
        {
            // Turning the first edge by the whole angle, not the previous point by one step, keeps
            // rounding errors from adding up.
            var next = MathHelper.RotateRadian(edge, step * i) + innerFan.Center;
            if (Touches(previous, next, shape))
                return true;
            previous = next;
        }
        return false;
    }

    private static bool Touches(Vec2 origin, Vec2 dest, Shape? shape) => shape switch
    {
        Circle circle => LineSegment.IntersectsCircle(origin, dest, circle.Center, circle.Radius),
        OBB box => box.IntersectsLine(origin, dest),
        _ => false,
    };

    public static bool operator ==(Donut? a, Donut? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(Donut? a, Donut? b) => !(a == b);

    public bool Equals(Donut? other) => ReferenceEquals(this, other)
        || (other is not null && outerFan.Equals(other.outerFan) && innerFan.Equals(other.innerFan));

    public override bool Equals(object? other) => Equals(other as Donut);

    /// <summary>
    /// The centre can be set, so moving a donut that serves as a dictionary key may change its
    /// hash.
    /// </summary>
    public override int GetHashCode() => Fold(Center.GetHashCode(), outerFan.GetHashCode(), innerFan.GetHashCode());

    public override string ToString() =>
        $"Donut : Center [{Center}], Radius [{OuterRadius}], Exclude Radius [{InnerRadius}], Angle [{SweepAngleInRadian}], ArcStart [{outerFan.ArcStart}], ArcEnd [{outerFan.ArcEnd}]";
}
