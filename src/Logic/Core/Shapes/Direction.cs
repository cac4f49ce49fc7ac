/*
 * Wraps one angle and offers it as radians, degrees or a heading vector. The three views share a
 * single field, so a write through one shows in the others. Radian and degree input is wrapped
 * before it is stored; vector input is stored as ToRadianInFloat returns it. Being a struct, it is
 * copied on assignment, and Rotate changes just the copy it is called on.
 */
namespace Zorv.Core;

public enum RotationType
{
    None = 0,
    Clockwise = 1,
    CounterClockwise = 2,
}

/// <summary>An angle in radians, kept in [0, 2π]. Equality compares the angles, so 0 and a hair below 2π differ.</summary>
public struct Direction : IEquatable<Direction>
{
    private float angle;

    public static readonly Direction Default = new(0f);

    public Direction(float angleInRadian) => angle = MathHelper.WrapTo2Pi(angleInRadian);

    /// <summary>
    /// The argument type picks the unit: 90 is a quarter turn, 90f is 90 radians.
    /// </summary>
    public Direction(int angleInDegree) => angle = MathHelper.WrapTo2Pi(angleInDegree * MathHelper.fPiOver180);

    public Direction(Vec2 vec2) => angle = MathHelper.ToRadianInFloat(vec2);

    public float Angle
    {
        readonly get => angle;
        set => angle = MathHelper.WrapTo2Pi(value);
    }

    public Vec2 Heading
    {
        readonly get => MathHelper.RadianToVector2(angle);
        set => angle = MathHelper.ToRadianInFloat(value);
    }

    /// <summary>
    /// Setting 450 stores the angle of 90 degrees. The getter yields an int, so reading and writing
    /// back may shift the angle.
    /// </summary>
    public int Degree
    {
        readonly get => MathHelper.RadianToDegree(angle);
        set => angle = MathHelper.WrapTo2Pi(value * MathHelper.fPiOver180);
    }

    /// <summary>
    /// An angle of 6 turned by 1 gives 7, stored as about 0.717.
    /// </summary>
    public void Rotate(float angleInRadian) => angle = MathHelper.WrapTo2Pi(angle + angleInRadian);

    public readonly float Distance(Direction to) => MathHelper.AngleDistanceRadian(angle, to.angle);

    public static double Distance(Direction from, Direction to) => from.Distance(to);

    public static bool operator ==(Direction a, Direction b) => a.Equals(b);

    public static bool operator !=(Direction a, Direction b) => !a.Equals(b);

    public readonly bool Equals(Direction other) => MathHelper.AlmostEqual(angle, other.angle);

    public override readonly bool Equals(object? other) => other is Direction direction && Equals(direction);

    public override readonly int GetHashCode() => angle.GetHashCode();
}
