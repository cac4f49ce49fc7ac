/*
 * Models a circular sector and tests points and shapes against it. Centre, radius, start angle and
 * sweep define it; ArcStart and ArcEnd are derived from them by CalcArcPoints, which must run
 * after a change to these values because the collision tests read the stored points. The heading
 * is not stored: it is the middle of the sweep, and setting it moves the start angle. Point tests
 * turn the point into a frame where the start edge is at angle 0. Shape tests combine a distance
 * check with closer looks at ends, corners and sweep.
 */
namespace Zorv.Core;

/// <summary>A sector: within `Radius` of the centre, from `StartAngleInRadian` counterclockwise through the sweep.</summary>
public class Fan : Shape, IEquatable<Fan>
{
    public static readonly Fan Empty = new(Vec2.Zero, 0f, 0f, 0f);

    private Vec2 center;
    private float radius;
    private float sweepAngle;
    private float startAngle;

    public Fan(Vec2 center, Vec2 direction, float radius, int degree) : this(center, direction, radius, degree * MathHelper.fPiOver180)
    {
    }

    public Fan(Vec2 center, Vec2 direction, float radius, float angleInRadian)
    {
        this.center = center;
        this.radius = radius;
        // Sweep, centre and radius must be set before Direction, whose setter takes half the sweep
        // off the heading and computes the arc points.
        sweepAngle = MathHelper.Clamp(angleInRadian, 0f, MathHelper.fTwoPi);
        Direction = direction;
    }

    public Fan(Vec2 center, float radius, float startAngleRadian, float sweepAngleRadian)
    {
        this.radius = radius;
        this.center = center;
        sweepAngle = MathHelper.Clamp(sweepAngleRadian, 0f, MathHelper.fTwoPi);
        startAngle = MathHelper.WrapTo2Pi(startAngleRadian);
        CalcArcPoints();
    }

    public override ShapeType ShapeType => ShapeType.Fan;

    public override (float, float) Size => (radius, radius);

    public override Vec2 Center
    {
        get => center;
        set
        {
            center = value;
            CalcArcPoints();
        }
    }

    public float Radius
    {
        get => radius;
        set
        {
            radius = value;
            CalcArcPoints();
        }
    }

    /// <summary>The start angle stays, so the bisector moves.</summary>
    public float SweepAngleInRadian
    {
        get => sweepAngle;
        set
        {
            sweepAngle = MathHelper.Clamp(value, 0f, MathHelper.fTwoPi);
            CalcArcPoints();
        }
    }

    public float StartAngleInRadian => startAngle;

    public Vec2 ArcStart { get; private set; }

    public Vec2 ArcEnd { get; private set; }

    /// <summary>
    /// May pass 2π: start 7π/4 with sweep π gives 9π/4. That does no harm, as the angle is only
    /// turned into a vector, which repeats with each turn.
    /// </summary>
    private float AxisAngleInRadian => startAngle + sweepAngle * 0.5f;

    private Vec2 Direction
    {
        get => MathHelper.RadianToVector2(AxisAngleInRadian);
        set
        {
            // A heading at angle 0 with a sweep of π/2 starts at -π/4, stored as 7π/4.
            startAngle = MathHelper.WrapTo2Pi(MathHelper.ToRadianInFloat(value) + sweepAngle * -0.5f);
            CalcArcPoints();
        }
    }

    public override Vec2 Forward
    {
        get => Direction;
        set => Direction = value;
    }

    /// <summary>
    /// The same axis as Forward, not a perpendicular as in Shape, so setting either one turns the
    /// fan.
    /// </summary>
    public override Vec2 Right
    {
        get => Direction;
        set => Direction = value;
    }

    private void CalcArcPoints()
    {
        var edge = new Vec2(radius, radius * 0);
        // The edge lies along the local X axis, so turning it by the start or end angle puts its
        // tip on that end of the arc.
        ArcStart = MathHelper.PointToWorldSpace(edge, center, startAngle);
        ArcEnd = MathHelper.PointToWorldSpace(edge, center, startAngle + sweepAngle);
    }

    /// <summary>
    /// The centre is accepted on its own because a zero offset has no angle to hold against the
    /// sweep.
    /// </summary>
    public override bool Contains(Vec2 pos) => MathHelper.AlmostEqual(pos, center)
        || (MathHelper.MagnitudeLessOrEqual(center - pos, radius) && InSweep(pos));

    /// <summary>Angles count from the start edge: just clockwise of it is almost a full turn and lies outside.</summary>
    private bool InSweep(Vec2 pos)
    {
        // With the start at 315° and a sweep of 90°, a point at 30° has a local angle of 75° and
        // is inside; one at 60° has 105° and is outside.
        var angle = MathHelper.ToRadianInFloat(MathHelper.PointToLocalSpace(pos, center, startAngle));
        return MathHelper.AlmostGreaterOrEqual(angle, 0f) && MathHelper.AlmostLessOrEqual(angle, sweepAngle);
    }

    public override bool Collide(Shape? shape) => shape switch
    {
        Circle circle => Intersects(circle),
        OBB box => Intersects(box),
        Fan fan => Intersects(fan),
        _ => false,
    };

    public bool Intersects(Circle targetCircle) => IntersectsCircle(targetCircle.Center, targetCircle.Radius);

    /// <summary>
    /// InSweep looks only at the angle, so the leading distance test is what keeps far circles out:
    /// radius 5 and target radius 1 allow a distance of 6. The tests on ends, centre and straight
    /// edges catch circles whose centre lies outside the sweep.
    /// </summary>
    private bool IntersectsCircle(Vec2 target, float targetRadius) =>
        MathHelper.MagnitudeLessOrEqual(target - center, radius + targetRadius)
        && (MathHelper.MagnitudeLessOrEqual(target - ArcStart, targetRadius)
            || MathHelper.MagnitudeLessOrEqual(target - ArcEnd, targetRadius)
            || MathHelper.MagnitudeLessOrEqual(target - center, targetRadius)
            || LineSegment.IntersectsCircle(center, ArcStart, target, targetRadius)
            || LineSegment.IntersectsCircle(center, ArcEnd, target, targetRadius)
            || InSweep(target));

    /// <summary>No edges are crossed: a thin box through the middle, with all corners outside, is missed.</summary>
    public bool Intersects(OBB obb) => obb.IntersectsCircle(center, radius)
        && (obb.Contains(center) || obb.Contains(ArcEnd) || obb.Contains(ArcStart)
            || Contains(obb.TopLeft) || Contains(obb.TopRight) || Contains(obb.BottomLeft) || Contains(obb.BottomRight));

    /// <summary>Each against the other's full circle.</summary>
    public bool Intersects(Fan other) =>
        IntersectsCircle(other.center, other.radius) && other.IntersectsCircle(center, radius);

    public static bool operator ==(Fan? a, Fan? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(Fan? a, Fan? b) => !(a == b);

    /// <summary>
    /// Start angles are compared as plain numbers, so a start of 0 and one just under 2π differ
    /// although the fans nearly coincide.
    /// </summary>
    public bool Equals(Fan? other) => ReferenceEquals(this, other) || (other is not null
        && MathHelper.AlmostEqual(center, other.center) && MathHelper.AlmostEqual(radius, other.radius)
        && MathHelper.AlmostEqual(startAngle, other.startAngle) && MathHelper.AlmostEqual(sweepAngle, other.sweepAngle));

    public override bool Equals(object? other) => Equals(other as Fan);

    public override int GetHashCode() =>
        Fold(center.GetHashCode(), radius.GetHashCode(), startAngle.GetHashCode(), sweepAngle.GetHashCode());

    public override string ToString() =>
        $"Fan : Center [{center}], Radius [{radius}], Angle [{sweepAngle}], ArcStart [{ArcStart}], ArcEnd [{ArcEnd}]";
}
