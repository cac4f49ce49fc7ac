/*
 * Works with angles and headings of the logic plane, in radians and in degrees, and carries points
 * between local and world frames. Vectors become angles through Atan2 and Reduce; the frame
 * methods that take a `right` vector do this first and then turn by that angle. Constants, Clamp
 * and Round belong to the same class, so a change to them changes these results too.
 */
namespace Zorv.Core;

public static partial class MathHelper
{
    private const float DegreesPerRadian = 57.29578f;

    private static float Reduce(float angle)
    {
        // % keeps the sign of its left side, so a negative rest needs one more turn: -π/2 becomes
        // 3π/2.
        var rest = angle % fTwoPi;
        return rest < 0 ? rest + fTwoPi : rest;
    }

    /// <summary>In [0, 2π).</summary>
    public static float WrapTo2Pi(float angle) => Reduce(angle);

    /// <summary>In [-π, π).</summary>
    public static float WrapToPi(float angle) => Reduce(angle + fPi) - fPi;

    /// <summary>The heading of a vector, in [0, 2π).</summary>
    public static float ToRadianInFloat(Vec2 v) => Reduce((float)Math.Atan2(v.Y, v.X));

    /// <summary>
    /// The zero vector gets heading 0, since Atan2(0, 0) is 0.
    /// </summary>
    public static float ToRadian(Vec2 v) => ToRadianInFloat(v);

    public static Direction Mirror(Direction direction) => new(Reduce(direction.Angle + fPi));

    public static Vec2 RadianToVector2(float radian)
    {
        var (sin, cos) = (MathF.Sin(radian), MathF.Cos(radian));
        // The cosine of float π/2 is about -4e-8; snapping it to 0 gives (0, 1) there.
        return new Vec2(MathF.Abs(cos) < Epsilon ? 0 : cos, MathF.Abs(sin) < Epsilon ? 0 : sin);
    }

    /// <summary>
    /// Rounds before converting, so 1.57 gives 90; the double overload hands 89.95 to Truncate
    /// unrounded.
    /// </summary>
    public static int RadianToDegree(float radians) => Core.Truncate.ToInt32(Math.Round((double)(radians * DegreesPerRadian)));

    public static long RadianToDegree(double radians) => Core.Truncate.ToInt64(radians * 57.29578);

    public static float DegreeToRadian(int degrees) => degrees * fPiOver180;

    public static double DegreeToRadian(long degrees) => degrees * PiOver180;

    /// <summary>The signed turn, in [-π, π): a half turn is reported negative.</summary>
    public static float AngleDistanceRadian(float from, float to)
    {
        // Adding π before the remainder and taking it off afterwards centres the range on 0. From
        // 3π/2 to 0 this gives -3π/2, and the next line adds a turn to reach π/2.
        var d = (to - from + fPi) % fTwoPi - fPi;
        return d < -fPi ? d + fTwoPi : d;
    }

    public static double AngleDistanceRadian(double from, double to)
    {
        var d = (to - from + Pi) % TwoPi - Pi;
        return d < -Pi ? d + TwoPi : d;
    }

    public static float AngleDistanceRadian(Vec2 from, Vec2 to) => AngleDistanceRadian(ToRadianInFloat(from), ToRadianInFloat(to));

    public static int AngleDistanceDegree(int angleFrom, int angleTo)
    {
        // From 350 to 10, r is -160 and the result 20; from 10 to 350, r is 160 and the result
        // -20. A half turn gives -180.
        var r = (angleTo - angleFrom + 180) % 360;
        return r >= 0 ? r - 180 : r + 180;
    }

    public static long AngleDistanceDegree(long angleFrom, long angleTo)
    {
        var r = (angleTo - angleFrom + 180) % 360;
        return r >= 0 ? r - 180 : r + 180;
    }

    public static Vec2 RotateRadian(Vec2 v, float radian)
    {
        var (sin, cos) = (MathF.Sin(radian), MathF.Cos(radian));
        return new Vec2(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>
    /// Zero returns `v` untouched; infinite components, as Heading gives for equal points, would
    /// become NaN when multiplied by a zero sine.
    /// </summary>
    public static Vec2 RotateDegree(Vec2 v, int degrees) => degrees == 0 ? v : RotateRadian(v, degrees * fPiOver180);

    public static Vec2 RotateDegree(Vec2 v, float degrees) => degrees == 0 ? v : RotateRadian(v, degrees * fPiOver180);

    public static float Cos(int degree) => MathF.Cos(degree * fPiOver180);

    public static float Sin(int degree) => MathF.Sin(degree * fPiOver180);

    // Frames on the logic plane.

    public static Vec2 GetRight(Vec2 forward) => new(forward.Y, -forward.X);

    public static Vec2 GetForward(Vec2 right) => new(-right.Y, right.X);

    public static Vec2 PerpLeft(Vec2 v) => new(-v.Y, v.X);

    public static Vec2 PerpRight(Vec2 v) => new(v.Y, -v.X);

    public static Vec2 Mirror(Vec2 v) => new(-v.X, -v.Y);

    /// <summary>Between equal points there is no heading: both components are negative infinity.</summary>
    public static Vec2 Heading(Vec2 from, Vec2 to) => from == to ? Vec2.NegativeInfinity : to - from;

    /// <summary>
    /// offset.X runs along GetRight(forward) and offset.Y along `forward`, which must have length 1
    /// or the offset is scaled.
    /// </summary>
    public static Vec2 LocalToWorldPosition(Vec2 offset, Vec2 origin, Vec2 forward) =>
        new(origin.X + (offset.X * forward.Y + offset.Y * forward.X), origin.Y + (offset.Y * forward.Y - offset.X * forward.X));

    public static Vec2 PointToLocalSpace(Vec2 worldPoint, Vec2 worldOrigin, float angleInRadian)
    {
        // The move comes before the turn, because the turn is about the local origin.
        // PointToWorldSpace undoes both in reverse order.
        var moved = Matrix2.CreateTranslate(-worldOrigin).Transform(worldPoint);
        return Round(Matrix2.CreateRotate(-angleInRadian).Transform(moved), 4);
    }

    public static Vec2 PointToLocalSpace(Vec2 worldPoint, Vec2 position, Vec2 right) =>
        PointToLocalSpace(worldPoint, position, ToRadianInFloat(right));

    public static Vec2 PointToWorldSpace(Vec2 localPoint, Vec2 localOrigin, float angleInRadian)
    {
        if (localPoint == Vec2.Zero)
            return localOrigin;
        var turned = Matrix2.CreateRotate(angleInRadian).Transform(localPoint);
        return Round(Matrix2.CreateTranslate(localOrigin).Transform(turned), 4);
    }

    public static Vec2 PointToWorldSpace(Vec2 localPoint, Vec2 localOrigin, Vec2 right) =>
        PointToWorldSpace(localPoint, localOrigin, ToRadianInFloat(right));

    /// <summary>
    /// A zero local vector returns `right` itself, unrounded.
    /// </summary>
    public static Vec2 VectorToWorldSpace(Vec2 localVector, Vec2 right) =>
        localVector == Vec2.Zero ? right : Round(Matrix2.CreateRotate(ToRadianInFloat(right)).Transform(localVector), 4);

    public static float Index(Vec2 v, int i) => i switch
    {
        0 => v.X,
        1 => v.Y,
        _ => throw new IndexOutOfRangeException(),
    };

    /// <summary>In visual space: `localPosition` turned about the vertical axis so that forward becomes `direction`.</summary>
    public static Vec3 PointToWorldPosition(Vec3 localPosition, Vec3 origin, Vec3 direction)
    {
        var product = MathF.Sqrt(direction.SqrMagnitude);
        // Dividing by the length spares callers from normalizing. Without Clamp, a quotient that
        // rounding pushed past 1 would make Acos return NaN.
        var angle = product < 1e-15f
            ? 0
            : (float)Math.Acos(Clamp(Vec3.Dot(Vec3.Forward, direction) / product, -1f, 1f)) * DegreesPerRadian;
        // Acos gives 0 to 180 degrees and no side, so the side comes from the sign of X.
        if (direction.X < 0)
            angle = -angle;
        var (sin, cos) = MathF.SinCos(angle * fPiOver180);
        return new Vec3(localPosition.X * cos + localPosition.Z * sin, localPosition.Y, localPosition.Z * cos - localPosition.X * sin)
            + origin;
    }
}
