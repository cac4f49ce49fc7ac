/*
 * Tests a ring, or a slice of one, by holding two fans and taking the inner from the outer. The
 * setters for centre, sweep and heading write to both fans, because the tests rely on their
 * sharing these values. Contains is a plain difference; Collide must do more, since a shape may
 * reach both the hole and the ring. It then looks for contact with the ring's straight edges and
 * with the inner arc.
 */
namespace Zorv.Core;

/// <summary>A ring sector: the outer fan without the inner one, which share centre, start and sweep.</summary>
public class Donut : Shape, IEquatable<Donut>
{
    public static readonly Donut Empty = new(Vec2.Zero, 0f, 0f, 0f, 0f);

    private readonly Fan OuterFan;
    private readonly Fan InnerFan;

    /// <summary>
    /// An int here is in degrees and a float in radians: 90 gives a quarter ring, while 90f is
    /// clamped by Fan to a full turn.
    /// </summary>
    public Donut(Vec2 center, Vec2 direction, float outerRadius, float innerRadius, int degree)
        : this(center, direction, outerRadius, innerRadius, degree * MathHelper.fPiOver180)
    {
    }

    public Donut(Vec2 center, Vec2 direction, float outerRadius, float innerRadius, float angleInRadian)
    {
        OuterFan = new Fan(center, direction, outerRadius, angleInRadian);
        InnerFan = new Fan(center, direction, innerRadius, angleInRadian);
    }

    public Donut(Vec2 center, float outerRadius, float innerRadius, float startAngleRadian, float sweepAngleRadian)
    {
        OuterFan = new Fan(center, outerRadius, startAngleRadian, sweepAngleRadian);
        InnerFan = new Fan(center, innerRadius, startAngleRadian, sweepAngleRadian);
    }

    public override ShapeType ShapeType => ShapeType.Donut;

    public override (float, float) Size => (OuterRadius, InnerRadius);

    public override Vec2 Center
    {
        get => OuterFan.Center;
        set
        {
            OuterFan.Center = value;
            InnerFan.Center = value;
        }
    }

    public float OuterRadius => OuterFan.Radius;

    public float InnerRadius => InnerFan.Radius;

    public float StartAngleInRadian => OuterFan.StartAngleInRadian;

    public float SweepAngleInRadian
    {
        get => OuterFan.SweepAngleInRadian;
        set
        {
            OuterFan.SweepAngleInRadian = value;
            InnerFan.SweepAngleInRadian = value;
        }
    }

    public override Vec2 Forward
    {
        get => OuterFan.Forward;
        set
        {
            // Each fan works out its start from its own sweep, so the two starts agree only while
            // the sweeps are equal.
            InnerFan.Forward = value;
            OuterFan.Forward = value;
        }
    }

    public override Vec2 Right
    {
        get => Forward;
        set => Forward = value;
    }

    /// <summary>
    /// With radii 5 and 2, a point in the sweep at distance 3 is inside; at distance 2 it counts as
    /// hole, and so does the centre.
    /// </summary>
    public override bool Contains(Vec2 pos) => OuterFan.Contains(pos) && !InnerFan.Contains(pos);

    /// <summary>The inner arc is approximated by chords; a fan that reaches both fans is missed.</summary>
    public override bool Collide(Shape? shape)
    {
        if (!OuterFan.Collide(shape))
            return false;
        // Reaching the outer fan but not the inner one means that the contact is with the ring
        // itself.
        if (!InnerFan.Collide(shape))
            return true;
        // From here the shape meets both fans: it may lie wholly in the hole or straddle its rim,
        // so the ring's inner borders decide. Over a full turn the two straight edges coincide and
        // bound nothing, hence the sweep check.
        var sweep = OuterFan.SweepAngleInRadian;
        if (!MathHelper.AlmostEqual(sweep, MathHelper.fTwoPi)
            && (Touches(InnerFan.ArcStart, OuterFan.ArcStart, shape) || Touches(InnerFan.ArcEnd, OuterFan.ArcEnd, shape)))
            return true;

        // Four chords for each π of arc length: radius 2 over a full turn has an arc of 4π, so 16
        // chords. A zero radius or sweep gives none, and the exit below comes before the division
        // by that count.
        var chords = Truncate.ToInt32(MathF.Ceiling(InnerFan.Radius * sweep / MathHelper.fPi * 4f));
        if (chords <= 0)
            return false;
        var step = sweep / chords;
        var previous = InnerFan.ArcStart;
        var edge = InnerFan.ArcStart - InnerFan.Center;
        for (var i = 1; i <= chords; i++)
        {
            // Each end is turned from the first edge, not from the previous end, so rounding
            // errors do not add up along the arc.
            var next = MathHelper.RotateRadian(edge, step * i) + InnerFan.Center;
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
        || (other is not null && OuterFan.Equals(other.OuterFan) && InnerFan.Equals(other.InnerFan));

    public override bool Equals(object? other) => Equals(other as Donut);

    public override int GetHashCode() => Fold(Center.GetHashCode(), OuterFan.GetHashCode(), InnerFan.GetHashCode());

    public override string ToString() =>
        $"Donut : Center [{Center}], Radius [{OuterRadius}], Exclude Radius [{InnerRadius}], "
        + $"Angle [{SweepAngleInRadian}], ArcStart [{OuterFan.ArcStart}], ArcEnd [{OuterFan.ArcEnd}]";
}
