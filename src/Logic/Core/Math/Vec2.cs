/*
 * Holds two floats with the arithmetic that positions, directions and velocities need. There are
 * three ways to compare: `==` accepts a small distance, `Equals` compares each component exactly
 * and fits `GetHashCode`, and `IsSame` compares bits. Choose by purpose, since they disagree on
 * near, signed-zero and infinite values.
 */
using System.Runtime.CompilerServices;
using Newtonsoft.Json;

namespace Zorv.Core;

/// <summary>A point or direction on the logic plane. Equality is tolerant (1e-5), so never use it as a key.</summary>
[JsonObject(MemberSerialization.OptIn)]
public struct Vec2(float x, float y) : IEquatable<Vec2>
{
    /// <summary>
    /// About 1e-5 squared, so that `==` can compare squared lengths without a root.
    /// </summary>
    private const float EqualSquared = 9.9999994e-11f;
    private const float Smallest = 1e-5f;

    [JsonProperty("x")] public float X = x;
    [JsonProperty("y")] public float Y = y;

    public static readonly Vec2 Zero = new(0, 0);
    public static readonly Vec2 One = new(1, 1);
    public static readonly Vec2 Up = new(0, 1);
    public static readonly Vec2 Right = new(1, 0);

    /// <summary>Stands for "no heading" and "no position".</summary>
    public static readonly Vec2 NegativeInfinity = new(float.NegativeInfinity, float.NegativeInfinity);

    public readonly float SqrMagnitude => X * X + Y * Y;

    public readonly float Magnitude => MathF.Sqrt(SqrMagnitude);

    /// <summary>Zero when shorter than 1e-5.</summary>
    public readonly Vec2 Normalized
    {
        get
        {
            var length = Magnitude;
            // The limit avoids dividing by a length near zero. An infinite vector passes it and
            // gives NaN components.
            return length > Smallest ? this / length : Zero;
        }
    }

    public static float Dot(Vec2 a, Vec2 b) => a.X * b.X + a.Y * b.Y;

    public static float Distance(Vec2 a, Vec2 b) => (a - b).Magnitude;

    public static float SqrDistance(Vec2 a, Vec2 b) => (a - b).SqrMagnitude;

    public static Vec2 operator +(Vec2 a, Vec2 b) => new(a.X + b.X, a.Y + b.Y);
    public static Vec2 operator -(Vec2 a, Vec2 b) => new(a.X - b.X, a.Y - b.Y);
    public static Vec2 operator -(Vec2 a) => new(-a.X, -a.Y);
    public static Vec2 operator *(Vec2 a, float b) => new(a.X * b, a.Y * b);
    public static Vec2 operator *(float a, Vec2 b) => new(a * b.X, a * b.Y);
    public static Vec2 operator /(Vec2 a, float b) => new(a.X / b, a.Y / b);

    /// <summary>
    /// Not transitive: 0 equals 0.9e-5, which equals 1.8e-5, yet 0 does not equal 1.8e-5. Comparing
    /// with `NegativeInfinity` is always false, even for itself, because the difference is NaN;
    /// `IsSame` does recognise it.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool operator ==(Vec2 a, Vec2 b) => (a - b).SqrMagnitude < EqualSquared;

    public static bool operator !=(Vec2 a, Vec2 b) => !(a == b);

    /// <summary>Bit by bit, where zero and minus zero differ: what is computed from two such vectors is the same.</summary>
    public readonly bool IsSame(Vec2 other) =>
        BitConverter.SingleToInt32Bits(X) == BitConverter.SingleToInt32Bits(other.X)
        && BitConverter.SingleToInt32Bits(Y) == BitConverter.SingleToInt32Bits(other.Y);

    /// <summary>
    /// Stricter than `==`: vectors 5e-6 apart are equal there but not here. NaN equals NaN here.
    /// </summary>
    public readonly bool Equals(Vec2 other) => X.Equals(other.X) && Y.Equals(other.Y);

    public override readonly bool Equals(object? other) => other is Vec2 vector && Equals(vector);

    public override readonly int GetHashCode() => X.GetHashCode() ^ (Y.GetHashCode() << 2);

    public override readonly string ToString() => $"({X:0.00}, {Y:0.00})";
}
