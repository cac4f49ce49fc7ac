using System.Numerics;

namespace Zorv.Engine;

/// <summary>Rotations in degrees. Forward is +z, up is +y.</summary>
public static class Angles
{
    private const float Radians = MathF.PI / 180;

    public static Quaternion FromEuler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * Radians, degrees.X * Radians, degrees.Z * Radians);

    public static Vector3 ToEuler(Quaternion q)
    {
        var sinPitch = 2 * (q.W * q.X - q.Y * q.Z);
        // Looking straight up or down, only the sum of the other two turns can be told.
        if (MathF.Abs(sinPitch) > 0.99999f)
            return new Vector3(MathF.CopySign(90, sinPitch), 2 * MathF.Atan2(q.Y, q.W) / Radians, 0);
        var pitch = MathF.Asin(sinPitch);
        var yaw = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
        var roll = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        return new Vector3(pitch, yaw, roll) / Radians;
    }

    public static Quaternion Look(Vector3 direction)
    {
        var flat = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        var (aside, ahead) = Half(direction.X, direction.Z, flat);
        var (down, level) = Half(-direction.Y, flat, direction.Length());
        return new Quaternion(ahead * down, aside * level, -aside * down, ahead * level);
    }

    /// <summary>Sine and cosine of half the angle at which a point lies; cameras and figures ask in every picture.</summary>
    private static (float Sine, float Cosine) Half(float across, float along, float length)
    {
        if (length == 0)
            return (0, 1);
        // The larger of the two is exact, and gives the other.
        var larger = MathF.Sqrt((1 + MathF.Abs(along) / length) / 2);
        var smaller = MathF.Abs(across) / length / (2 * larger);
        var (sine, cosine) = along >= 0 ? (smaller, larger) : (larger, smaller);
        return (MathF.CopySign(sine, across), cosine);
    }

    /// <summary>The shorter way from one angle to another, in -180 to 180.</summary>
    public static float Between(float from, float to) => MathF.IEEERemainder(to - from, 360);
}
