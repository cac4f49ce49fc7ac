/*
 * Models a turned box and tests points, circles, segments and other boxes against it. The turn is
 * kept as the angle of Right, and SetAngle is the one place that writes it, together with both
 * axis vectors, so the three stay in step. Corners are worked out from centre, size and angle on
 * each read. The tests start with a cheap distance check on the circumcircle; then points and
 * circles are taken into the box's own frame, segments are crossed with the four sides, and boxes
 * are compared along their axes. Fans run their own test on the box.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Core;

/// <summary>A turned box. Width runs along `Right`, height along `Forward`; both and the circumcircle's radius never change.</summary>
public class OBB : Shape, IEquatable<OBB>
{
    public static readonly OBB Empty = new(Vec2.Zero, new Vec2(0, 1), 0, 0);

    /// <summary>
    /// Index 0 is Right and index 1 is Forward; the box against box test treats them as unit
    /// vectors.
    /// </summary>
    private readonly Vec2[] axis = new Vec2[2];
    private Vec2 center;
    private float rightAngleInRadian;

    public OBB(Vec2 center, Vec2 forward, float width, float height)
    {
        this.center = center;
        Width = width;
        Height = height;
        // Centre, size and angle must all be set before the next line reads TopRight. A 6 by 8 box
        // gives a circumcircle radius of 5.
        SetAngle(MathHelper.ToRadianInFloat(MathHelper.PerpRight(forward)));
        CircumcircleRadius = (TopRight - center).Magnitude;
        CircumCircle = new Circle(center, CircumcircleRadius);
    }

    public override ShapeType ShapeType => ShapeType.OBB;

    public float Width { get; }

    public float Height { get; }

    /// <summary>
    /// The Center setter moves this circle in place, so a held reference follows the box.
    /// </summary>
    public Circle CircumCircle { get; }

    private float CircumcircleRadius { get; }

    private Vec2 HalfWidths => new(Width * 0.5f, Height * 0.5f);

    public override (float, float) Size => (Width, Height);

    public override Vec2 Center
    {
        get => center;
        set
        {
            center = value;
            CircumCircle.Center = value;
        }
    }

    public override Vec2 Forward
    {
        get => axis[1];
        // The angle kept is that of Right, so a new forward vector is first turned to its
        // right-hand perpendicular.
        set => SetAngle(MathHelper.ToRadianInFloat(MathHelper.PerpRight(value)));
    }

    public override Vec2 Right
    {
        get => axis[0];
        set => SetAngle(MathHelper.ToRadianInFloat(value));
    }

    public Vec2 TopLeft => Corner(-0.5f, 0.5f);

    public Vec2 TopRight => Corner(0.5f, 0.5f);

    public Vec2 BottomLeft => Corner(-0.5f, -0.5f);

    public Vec2 BottomRight => Corner(0.5f, -0.5f);

    private Vec2 Corner(float x, float y) => MathHelper.PointToWorldSpace(new Vec2(Width * x, Height * y), center, rightAngleInRadian);

    private void SetAngle(float angle)
    {
        rightAngleInRadian = MathHelper.WrapTo2Pi(angle);
        axis[0] = MathHelper.RadianToVector2(rightAngleInRadian);
        axis[1] = MathHelper.PerpLeft(axis[0]);
    }

    /// <summary>In whole metres.</summary>
    public Rect ToRect()
    {
        // Only the corner reflects the turn: width and height go in as they are, and no angle is
        // passed on.
        var corner = TopLeft;
        return new Rect(Truncate.ToInt32(corner.X), Truncate.ToInt32(corner.Y), Truncate.ToInt32(Width), Truncate.ToInt32(Height));
    }

    public override bool Contains(Vec2 pos)
    {
        // No point of the box lies beyond the circumcircle, so far points are refused without the
        // turn into the box's frame.
        if (MathHelper.MagnitudeGreater(pos - center, CircumcircleRadius))
            return false;
        var corner = ToCornerFrame(pos);
        return MathHelper.AlmostGreaterOrEqual(corner.X, 0f) && MathHelper.AlmostGreaterOrEqual(corner.Y, 0f)
            && MathHelper.AlmostLessOrEqual(corner.X, Width) && MathHelper.AlmostLessOrEqual(corner.Y, Height);
    }

    /// <summary>
    /// Adding half the size puts the bottom left corner at (0,0). A 6 by 8 box at (10,10) with
    /// Right along +X takes (12,13) to (2,3) + (3,4) = (5,7), which is within 0 to 6 and 0 to 8.
    /// </summary>
    private Vec2 ToCornerFrame(Vec2 pos) => MathHelper.PointToLocalSpace(pos, center, MathHelper.ToRadianInFloat(Right)) + HalfWidths;

    public override bool Collide(Shape? shape) => shape switch
    {
        Circle circle => Intersects(circle),
        OBB box => Intersects(box),
        LineSegment line => Intersects(line),
        Fan fan => Intersects(fan),
        _ => false,
    };

    /// <summary>A circle outside that only touches a side does not intersect.</summary>
    public bool Intersects(Circle circle) => IntersectsCircle(circle.Center, circle.Radius);

    internal bool IntersectsCircle(Vec2 target, float radius)
    {
        if (!MathHelper.MagnitudeLessOrEqual(target - center, CircumcircleRadius + radius))
            return false;
        if (Contains(target))
            return true;
        var corner = ToCornerFrame(target);
        // A NaN coordinate has no nearest point, so it counts as a miss.
        if (float.IsNaN(corner.X) || float.IsNaN(corner.Y))
            return false;
        // Clamping gives the closest point of the box, and since turning keeps lengths, the gap
        // can be measured in this frame. For a 6 by 8 box, (9,12) clamps to (6,8), a gap of 5:
        // radius 5 misses, 5.1 hits.
        var nearest = new Vec2(MathHelper.Clamp(corner.X, 0, Width), MathHelper.Clamp(corner.Y, 0, Height));
        return MathHelper.MagnitudeLess(corner - nearest, radius);
    }

    public bool Intersects(Fan fan) => fan.Intersects(this);

    public bool Intersects(LineSegment line) => IntersectsLine(line.Origin, line.Dest);

    internal bool IntersectsLine(Vec2 origin, Vec2 dest)
    {
        if (TooFar(origin, dest))
            return false;
        // A segment wholly inside crosses no side, so its ends must be tested as well as the
        // sides.
        if (Contains(origin) || Contains(dest))
            return true;
        Vec2 bottomLeft = BottomLeft, topLeft = TopLeft, topRight = TopRight, bottomRight = BottomRight;
        return LineSegment.Cross(bottomLeft, topLeft, origin, dest, out _)
            || LineSegment.Cross(topLeft, topRight, origin, dest, out _)
            || LineSegment.Cross(topRight, bottomRight, origin, dest, out _)
            || LineSegment.Cross(bottomRight, bottomLeft, origin, dest, out _);
    }

    /// <summary>With an end inside, the one point given is the segment's middle; a line through a corner may give it twice.</summary>
    public bool Intersects(LineSegment line, [NotNullWhen(true)] out Vec2[]? intersectPoints)
    {
        intersectPoints = null;
        if (TooFar(line.Origin, line.Dest))
            return false;
        if (Contains(line.Origin) || Contains(line.Dest))
        {
            intersectPoints = [line.Center];
            return true;
        }
        var points = new List<Vec2>();
        // The first corner is repeated so that i + 1 closes the loop on the fourth side. Points
        // therefore come in the order of the sides, not along the line.
        Vec2[] corners = [BottomLeft, TopLeft, TopRight, BottomRight, BottomLeft];
        for (var i = 0; i < 4; i++)
            if (LineSegment.Cross(corners[i], corners[i + 1], line.Origin, line.Dest, out var point))
                points.Add(point);
        // Stays null when no side is crossed, so that the result keeps the NotNullWhen promise.
        if (points.Count > 0)
            intersectPoints = [.. points];
        return intersectPoints != null;
    }

    private bool TooFar(Vec2 origin, Vec2 dest)
    {
        // Puts a circle around the segment too: length 4 and a circumcircle radius of 5 reach 7.
        // Being within reach proves no contact; it only means that the closer tests must run.
        var reach = MathHelper.RoundMagnitude(dest - origin) * 0.5f + CircumcircleRadius;
        return Vec2.SqrDistance((origin + dest) * 0.5f, center) > reach * reach;
    }

    public bool Intersects(OBB other) => Intersects(this, other);

    /// <summary>Separating axes of both boxes.</summary>
    public static bool Intersects(OBB first, OBB second)
    {
        var reach = first.CircumcircleRadius + second.CircumcircleRadius;
        if (Vec2.SqrDistance(first.center, second.center) > reach * reach)
            return false;

        // These products tell how far the sides of one box extend along the axes of the other; the
        // absolute values make that extent the same for either sign.
        float r00 = Vec2.Dot(first.axis[0], second.axis[0]), r01 = Vec2.Dot(first.axis[0], second.axis[1]);
        float r10 = Vec2.Dot(first.axis[1], second.axis[0]), r11 = Vec2.Dot(first.axis[1], second.axis[1]);
        float a00 = MathF.Abs(r00), a01 = MathF.Abs(r01), a10 = MathF.Abs(r10), a11 = MathF.Abs(r11);
        var t = second.center - first.center;
        float t0 = Vec2.Dot(t, first.axis[0]), t1 = Vec2.Dot(t, first.axis[1]);
        float w1 = first.Width * 0.5f, h1 = first.Height * 0.5f, w2 = second.Width * 0.5f, h2 = second.Height * 0.5f;

        // A gap along one of the four axes is enough to part the boxes. The last two tests project
        // t on the second box's axes by way of r00 to r11. Two unturned 2 by 2 boxes 2.5 apart
        // along X fail the first test, as 2.5 > 1 + 1; at 2 they touch, which counts.
        return !(MathHelper.AlmostGreater(MathF.Abs(t0), w1 + (w2 * a00 + h2 * a01))
            || MathHelper.AlmostGreater(MathF.Abs(t1), h1 + (w2 * a10 + h2 * a11))
            || MathHelper.AlmostGreater(MathF.Abs(t0 * r00 + t1 * r10), w1 * a00 + h1 * a10 + w2)
            || MathHelper.AlmostGreater(MathF.Abs(t0 * r01 + t1 * r11), w1 * a01 + h1 * a11 + h2));
    }

    public static bool operator ==(OBB? a, OBB? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(OBB? a, OBB? b) => !(a == b);

    /// <summary>
    /// Compares the angle, not the ground covered: a square and the same square given a quarter
    /// turn are not equal.
    /// </summary>
    public bool Equals(OBB? other) => ReferenceEquals(this, other) || (other is not null
        && MathHelper.AlmostEqual(center, other.center) && MathHelper.AlmostEqual(Width, other.Width)
        && MathHelper.AlmostEqual(Height, other.Height) && MathHelper.AlmostEqual(rightAngleInRadian, other.rightAngleInRadian));

    public override bool Equals(object? other) => Equals(other as OBB);

    public override int GetHashCode() =>
        Fold(center.GetHashCode(), Width.GetHashCode(), Height.GetHashCode(), rightAngleInRadian.GetHashCode());

    public override string ToString() =>
        $"Obb : Point:[{center}/{BottomLeft}/{TopRight}], Width,Height:[{Width},{Height}], Angle:[{rightAngleInRadian}]";
}
