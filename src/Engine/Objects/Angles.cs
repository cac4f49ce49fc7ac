using System.Numerics;

namespace Zorv.Engine;

/// Rotations as degrees around the axes, applied in the order z, x, y.
public static class Angles
{
    private const float Degree = MathF.PI / 180;

    public static Quaternion ToRotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * Degree, degrees.X * Degree, degrees.Z * Degree);

    public static Quaternion ToRotation(float x, float y, float z) => ToRotation(new(x, y, z));

    /// Each angle lies in 0 to 360.
    public static Vector3 FromRotation(Quaternion turn)
    {
        var sine = Math.Clamp(2 * (turn.W * turn.X - turn.Y * turn.Z), -1, 1);
        if (MathF.Abs(sine) > 0.99999f)
            return Positive(new(MathF.CopySign(90, sine), 2 * MathF.Atan2(turn.Y, turn.W) / Degree, 0));
        return Positive(new Vector3(
            MathF.Asin(sine),
            MathF.Atan2(2 * (turn.W * turn.Y + turn.X * turn.Z), 1 - 2 * (turn.X * turn.X + turn.Y * turn.Y)),
            MathF.Atan2(2 * (turn.W * turn.Z + turn.X * turn.Y), 1 - 2 * (turn.X * turn.X + turn.Z * turn.Z))) / Degree);

        static Vector3 Positive(Vector3 angles) => new(Wrap(angles.X), Wrap(angles.Y), Wrap(angles.Z));
    }

    /// The rotation whose z axis points along a direction.
    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        if (direction.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var forward = Vector3.Normalize(direction);
        var right = Vector3.Cross(up, forward);
        right = right.LengthSquared() < 1e-8f ? Vector3.UnitX : Vector3.Normalize(right);
        var top = Vector3.Cross(forward, right);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            right.X, right.Y, right.Z, 0, top.X, top.Y, top.Z, 0, forward.X, forward.Y, forward.Z, 0, 0, 0, 0, 1)));
    }

    /// An angle in degrees as one in 0 to 360.
    public static float Wrap(float degrees)
    {
        var rest = degrees % 360;
        return rest < 0 ? rest + 360 : rest;
    }

    /// The shorter way from one angle to another, in -180 to 180.
    public static float Between(float from, float to)
    {
        var turn = Wrap(to - from);
        return turn > 180 ? turn - 360 : turn;
    }

    public static float Lerp(float from, float to, float share) => from + Between(from, to) * share;
}
