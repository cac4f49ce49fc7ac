/*
 * Keeps a ratio as a whole number of ten-thousandths, so that sums, differences and comparisons
 * work on integers. Products and quotients go through double and come back through Truncate; the *
 * and / operators forward to Multiply, MultiplyLong and Divide. A plain long beside a ratio counts
 * in whole units, so sums and quotients scale it by Multiplier first. Values are immutable, and
 * the default value equals Zero.
 */
using Newtonsoft.Json;

namespace Zorv.Core;

/// <summary>
/// A ratio in ten-thousandths. Some products pass through double precision and lose one unit on the way;
/// every device loses the same one, so don't replace them by integer arithmetic or rounding.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
[WireNamespace("Zorv.Core.Math")]
public readonly struct BasisPoint(long rawValue) : IEquatable<BasisPoint>, IComparable<BasisPoint>
{
    public const long Multiplier = 10000;
    public const double OneOver10_4 = 0.0001;
    public const double DoubleEpsilon = 0.0001;

    public static readonly BasisPoint Zero = new(0);
    public static readonly BasisPoint One = new(Multiplier);
    public static readonly BasisPoint Epsilon = new(1);

    /// <summary>
    /// With OptIn this field alone is serialized, so the name "rawValue" is part of the JSON
    /// format. In the initializer the right-hand name is the constructor parameter; in the methods
    /// it is the field.
    /// </summary>
    [JsonProperty("rawValue")]
    private readonly long rawValue = rawValue;

    public long RawValue => rawValue;

    public static BasisPoint FromLong(long value) => new(value * Multiplier);

    public static BasisPoint FromDouble(double value) => new(Truncate.ToInt64(10000.0 * value));

    /// <summary>
    /// The product is formed in float, which holds whole numbers exactly up to 16777216; ratios
    /// above about 1677 can lose units that FromDouble keeps.
    /// </summary>
    public static BasisPoint FromFloat(float value) => new(Truncate.ToInt64(10000.0f * value));

    public double ToDouble() => OneOver10_4 * rawValue;

    public float ToFloat() => (float)ToDouble();

    public long ToLong() => Truncate.ToInt64(ToDouble());

    public static BasisPoint Min(BasisPoint a, BasisPoint b) => a.rawValue < b.rawValue ? a : b;

    public static BasisPoint Max(BasisPoint a, BasisPoint b) => a.rawValue > b.rawValue ? a : b;

    /// <summary>
    /// The minimum is applied last, so it wins if the bounds are crossed.
    /// </summary>
    public static BasisPoint Clamp(BasisPoint value, BasisPoint min, BasisPoint max) => Max(Min(value, max), min);

    public static BasisPoint Sum(IEnumerable<BasisPoint> values)
    {
        var sum = Zero;
        foreach (var value in values)
            sum += value;
        return sum;
    }

    /// <summary>
    /// Half of a half: 5000 and 5000 become 0.5 and 0.5, and 0.25 * 10000 gives 2500.
    /// </summary>
    public static BasisPoint Multiply(BasisPoint lhs, BasisPoint rhs) =>
        new(Truncate.ToInt64(lhs.ToDouble() * rhs.ToDouble() * Multiplier));

    /// <summary>
    /// The integer product comes first and must fit a long, which limits `value` to about 9.2e14 at
    /// ratio One. 200 at 15000 gives 3000000, then 300.
    /// </summary>
    public static long MultiplyLong(long value, BasisPoint basisPoint) =>
        Truncate.ToInt64(OneOver10_4 * (value * basisPoint.rawValue));

    /// <summary>
    /// The test for zero is needed because double division would give infinity or NaN instead of
    /// throwing.
    /// </summary>
    public static BasisPoint Divide(BasisPoint lhs, BasisPoint rhs) => rhs.rawValue == 0
        ? throw new DivideByZeroException("rhs")
        : new(Truncate.ToInt64(lhs.ToDouble() / rhs.ToDouble() * Multiplier));

    public static BasisPoint Divide(long lhs, BasisPoint rhs) => Divide(FromLong(lhs), rhs);

    public static BasisPoint Divide(BasisPoint lhs, long rhs) => rhs == 0
        ? throw new DivideByZeroException("rhs")
        : Divide(lhs, FromLong(rhs));

    public static BasisPoint operator +(BasisPoint a, BasisPoint b) => new(a.rawValue + b.rawValue);
    public static BasisPoint operator +(long a, BasisPoint b) => new(a * Multiplier + b.rawValue);
    public static BasisPoint operator +(BasisPoint a, long b) => new(a.rawValue + b * Multiplier);
    public static BasisPoint operator -(BasisPoint a, BasisPoint b) => new(a.rawValue - b.rawValue);
    public static BasisPoint operator -(long a, BasisPoint b) => new(a * Multiplier - b.rawValue);
    public static BasisPoint operator -(BasisPoint a, long b) => new(a.rawValue - b * Multiplier);
    public static BasisPoint operator *(BasisPoint a, BasisPoint b) => Multiply(a, b);
    /// <summary>
    /// A long times a ratio stays a long, while a long divided by a ratio gives a BasisPoint.
    /// </summary>
    public static long operator *(long a, BasisPoint b) => MultiplyLong(a, b);
    public static long operator *(BasisPoint a, long b) => MultiplyLong(b, a);
    public static BasisPoint operator /(BasisPoint a, BasisPoint b) => Divide(a, b);
    public static BasisPoint operator /(long a, BasisPoint b) => Divide(a, b);
    public static BasisPoint operator /(BasisPoint a, long b) => Divide(a, b);

    public static bool operator ==(BasisPoint a, BasisPoint b) => a.rawValue == b.rawValue;
    public static bool operator !=(BasisPoint a, BasisPoint b) => a.rawValue != b.rawValue;
    public static bool operator <(BasisPoint a, BasisPoint b) => a.rawValue < b.rawValue;
    public static bool operator <=(BasisPoint a, BasisPoint b) => a.rawValue <= b.rawValue;
    public static bool operator >(BasisPoint a, BasisPoint b) => a.rawValue > b.rawValue;
    public static bool operator >=(BasisPoint a, BasisPoint b) => a.rawValue >= b.rawValue;

    public int CompareTo(BasisPoint other) => rawValue.CompareTo(other.rawValue);

    public bool Equals(BasisPoint other) => rawValue == other.rawValue;

    public override bool Equals(object? other) => other is BasisPoint point && Equals(point);

    public override int GetHashCode() => (int)rawValue ^ (int)(rawValue >> 32);

    /// <summary>
    /// One unit is 0.01%, so two decimals show the value in full: 1250 prints as 12.50%, with the
    /// separator of the current culture.
    /// </summary>
    public override string ToString() => $"{ToDouble() * 100.0:F2}%";
}
