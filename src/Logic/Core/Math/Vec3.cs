/*
 * Carries three floats, with the few operations needed on them, and converts to the
 * System.Numerics vector. As in `Vec2`, `==` is tolerant while `Equals` and the hash work on exact
 * components. Only x, y and z are written to JSON, since members must opt in.
 */
using Newtonsoft.Json;

namespace Zorv.Core;

/// <summary>A point in visual space (y up) as the logic passes it on.</summary>
[JsonObject(MemberSerialization.OptIn)]
public struct Vec3(float x, float y, float z) : IEquatable<Vec3>
{
    [JsonProperty("x")] public float X = x;
    [JsonProperty("y")] public float Y = y;
    [JsonProperty("z")] public float Z = z;

    public static readonly Vec3 Zero = new(0, 0, 0);
    public static readonly Vec3 Forward = new(0, 0, 1);
    public static readonly Vec3 Up = new(0, 1, 0);

    public readonly float SqrMagnitude => X * X + Y * Y + Z * Z;

    public readonly float Magnitude => MathF.Sqrt(SqrMagnitude);

    public static float Dot(Vec3 a, Vec3 b) => a.X * b.X + a.Y * b.Y + a.Z * b.Z;

    public static Vec3 operator +(Vec3 a, Vec3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static Vec3 operator -(Vec3 a, Vec3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static Vec3 operator *(Vec3 a, float b) => new(a.X * b, a.Y * b, a.Z * b);
    /// <summary>
    /// The limit is the square of about 1e-5, set against the squared distance. Infinite components
    /// in the same place give NaN and so compare unequal.
    /// </summary>
    public static bool operator ==(Vec3 a, Vec3 b) => (a - b).SqrMagnitude < 9.9999994e-11f;
    public static bool operator !=(Vec3 a, Vec3 b) => !(a == b);

    /// <summary>
    /// Exact for each component, so values that are equal under `==` can still be different
    /// dictionary keys.
    /// </summary>
    public readonly bool Equals(Vec3 other) => X.Equals(other.X) && Y.Equals(other.Y) && Z.Equals(other.Z);

    public override readonly bool Equals(object? other) => other is Vec3 vector && Equals(vector);

    public override readonly int GetHashCode() => X.GetHashCode() ^ (Y.GetHashCode() << 2) ^ (Z.GetHashCode() >> 2);

    public override readonly string ToString() => $"({X:0.00}, {Y:0.00}, {Z:0.00})";

    public static implicit operator System.Numerics.Vector3(Vec3 v) => new(v.X, v.Y, v.Z);
}
