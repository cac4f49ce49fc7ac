/*
 * Models a disc on the logic plane and tests it against points and other shapes. Circle against
 * circle is settled here by comparing the centre distance with the radii; boxes, segments and fans
 * run their own test with this circle as the argument. Collide picks the test from the runtime
 * type of the shape. Nothing is cached, so centre and radius may be set in any order.
 */
namespace Zorv.Core;

public class Circle : Shape, IEquatable<Circle>
{
    /// <summary>
    /// `readonly` fixes the reference only: the centre and radius of this shared instance can still
    /// be set, and every holder would see the change.
    /// </summary>
    public static readonly Circle Empty = new(Vec2.Zero, 0);
    public static readonly Circle Default = new(Vec2.Zero, 1);

    public Circle(Vec2 center, float radius)
    {
        Center = center;
        Radius = radius;
    }

    public override ShapeType ShapeType => ShapeType.Circle;

    public override Vec2 Center { get; set; }

    public float Radius { get; set; }

    public override (float, float) Size => (Radius, Radius);

    public override bool Contains(Vec2 pos) => MathHelper.MagnitudeLessOrEqual(Center - pos, Radius);

    /// <summary>Wholly inside: a circle that touches the rim from within is not contained.</summary>
    public bool Contains(Circle circle) => Contains(circle.Center)
        && MathHelper.AlmostGreater(Radius, MathHelper.RoundMagnitude(Center - circle.Center) + circle.Radius);

    /// <summary>
    /// A donut, like null, takes the last arm and gives false; call Collide on the donut to have
    /// that pair tested.
    /// </summary>
    public override bool Collide(Shape? shape) => shape switch
    {
        Circle circle => Intersects(circle),
        OBB box => Intersects(box),
        LineSegment line => Intersects(line),
        Fan fan => Intersects(fan),
        _ => false,
    };

    /// <summary>
    /// Touching counts: radii 2 and 3 meet at a centre distance of exactly 5.
    /// </summary>
    public bool Intersects(Circle circle) => MathHelper.MagnitudeLessOrEqual(circle.Center - Center, Radius + circle.Radius);

    public bool Intersects(OBB obb) => obb.Intersects(this);

    public bool Intersects(LineSegment line) => line.Intersects(this);

    public bool Intersects(Fan fan) => fan.Intersects(this);

    /// <summary>Whether the two paths of the centres cross; the radii play no part.</summary>
    public static bool SweptCircle(Circle p0, Circle q0, Circle p1, Circle q1) =>
        LineSegment.Cross(p1.Center, p0.Center, q1.Center, q0.Center, out _);

    /// <summary>
    /// `is not null` bypasses the overloaded operator, which would otherwise call itself here. Two
    /// nulls are equal.
    /// </summary>
    public static bool operator ==(Circle? a, Circle? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(Circle? a, Circle? b) => !(a == b);

    public bool Equals(Circle? other) => ReferenceEquals(this, other)
        || (other is not null && MathHelper.AlmostEqual(Center, other.Center) && MathHelper.AlmostEqual(Radius, other.Radius));

    public override bool Equals(object? other) => Equals(other as Circle);

    public override int GetHashCode() => Fold(Center.GetHashCode(), Radius.GetHashCode());

    public override string ToString() => $"Circle : Center [{Center}], Radius [{Radius}]";
}
