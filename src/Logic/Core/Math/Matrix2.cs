/*
 * Builds 2D frames as 3x3 values and applies them to points. The factories fill the third column
 * with 0, 0, 1, and the axis properties read and write the first two cells of a row, leaving that
 * column alone. Frames are combined with the product and then applied with `Transform`, which
 * reads the first two columns only.
 */
namespace Zorv.Core;

/// <summary>Frame changes on the logic plane. Row 1 is the right axis, row 2 the up axis, row 3 the translation.</summary>
public struct Matrix2(float m11, float m12, float m13, float m21, float m22, float m23, float m31, float m32, float m33)
{
    public float M11 = m11, M12 = m12, M13 = m13;
    public float M21 = m21, M22 = m22, M23 = m23;
    public float M31 = m31, M32 = m32, M33 = m33;

    public static Matrix2 Identity { get; } = new(1, 0, 0, 0, 1, 0, 0, 0, 1);

    public Vec2 Right
    {
        readonly get => new(M11, M12);
        set => (M11, M12) = (value.X, value.Y);
    }

    public Vec2 Left
    {
        readonly get => new(-M11, -M12);
        set => (M11, M12) = (-value.X, -value.Y);
    }

    public Vec2 Up
    {
        readonly get => new(M21, M22);
        set => (M21, M22) = (value.X, value.Y);
    }

    public Vec2 Backward
    {
        readonly get => Up;
        set => Up = value;
    }

    public Vec2 Down
    {
        readonly get => new(-M21, -M22);
        set => (M21, M22) = (-value.X, -value.Y);
    }

    /// <summary>
    /// Row 2 with its sign turned: setting (0, 1) stores (0, -1) in row 2, so `Up` then reads (0,
    /// -1).
    /// </summary>
    public Vec2 Forward
    {
        readonly get => Down;
        set => Down = value;
    }

    public Vec2 Translation
    {
        readonly get => new(M31, M32);
        set => (M31, M32) = (value.X, value.Y);
    }

    public static Matrix2 CreateScale(float scale) => CreateScale(scale, scale);

    public static Matrix2 CreateScale(float xScale, float yScale) => new(xScale, 0, 0, 0, yScale, 0, 0, 0, 1);

    /// <summary>
    /// A positive angle turns counterclockwise under `Transform`: for a quarter turn the rows are
    /// about (0, -1) and (1, 0), so (1, 0) goes to (0, 1).
    /// </summary>
    public static Matrix2 CreateRotate(float angleInRadian)
    {
        var (sin, cos) = (MathF.Sin(angleInRadian), MathF.Cos(angleInRadian));
        return new Matrix2(cos, -sin, 0, sin, cos, 0, 0, 0, 1);
    }

    public static Matrix2 CreateRotate(double angleInRadian) => CreateRotate((float)angleInRadian);

    public static Matrix2 CreateRotate(Vec2 direction) => CreateRotate(MathHelper.ToRadianInFloat(direction));

    public static Matrix2 CreateTranslate(float x, float y) => new(1, 0, 0, 0, 1, 0, x, y, 1);

    public static Matrix2 CreateTranslate(Vec2 v) => CreateTranslate(v.X, v.Y);

    /// <summary>
    /// Takes the dot product of the point with row 1 for x and with row 2 for y, then adds row 3.
    /// </summary>
    public readonly Vec2 Transform(Vec2 point) =>
        new(M31 + (point.X * M11 + point.Y * M12), M32 + (point.X * M21 + point.Y * M22));

    public static Matrix2 Multiply(Matrix2 matrix1, Matrix2 matrix2) => matrix1 * matrix2;

    /// <summary>
    /// Operand order matters. Scale 2 times translate (3, 0) keeps row 3 at (3, 0), while translate
    /// times scale makes it (6, 0).
    /// </summary>
    public static Matrix2 operator *(Matrix2 a, Matrix2 b) => new(
        a.M11 * b.M11 + a.M12 * b.M21 + a.M13 * b.M31, a.M11 * b.M12 + a.M12 * b.M22 + a.M13 * b.M32,
        a.M11 * b.M13 + a.M12 * b.M23 + a.M13 * b.M33, a.M21 * b.M11 + a.M22 * b.M21 + a.M23 * b.M31,
        a.M21 * b.M12 + a.M22 * b.M22 + a.M23 * b.M32, a.M21 * b.M13 + a.M22 * b.M23 + a.M23 * b.M33,
        a.M31 * b.M11 + a.M32 * b.M21 + a.M33 * b.M31, a.M31 * b.M12 + a.M32 * b.M22 + a.M33 * b.M32,
        a.M31 * b.M13 + a.M32 * b.M23 + a.M33 * b.M33);
}
