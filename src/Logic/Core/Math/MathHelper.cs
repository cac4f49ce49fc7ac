/*
 * Supplies the shared arithmetic of the logic plane: comparisons with a tolerance, rounding,
 * distances, conversion to visual space, interpolation and folds over sequences. It keeps no state
 * beyond constants and a table of powers. The float and Vec2 overloads of Round and Floor end in
 * the double versions with a number of decimals, and Distance, Resize and the Vec2 Lerp round
 * their results through them. Float and double overloads can differ in tolerance, so the type of
 * an argument may decide the answer.
 */
namespace Zorv.Core;

/// <summary>
/// Tolerant comparisons, rounding and unit conversions of the logic plane. The order of the single steps is part of
/// each result, so that a battle repeats to the last digit.
/// </summary>
public static partial class MathHelper
{
    public const float Epsilon = 0.0001f;
    public const double dEpsilon = 1e-4;
    public const float E = 2.718282f;
    public const float Log10E = 0.4342945f;
    public const float Log2E = 1.442695f;
    public const float fPi = 3.1415927f;
    public const float fPiOver2 = 1.5707964f;
    public const float fPiOver4 = 0.7853982f;
    public const float fTwoPi = 6.2831855f;
    public const float fPiOver180 = 0.017453292f;
    /// <summary>
    /// The double constants repeat the float ones to nine digits, so Pi lies about 9e-8 above
    /// Math.PI. Using Math.PI here would shift results and part the two families.
    /// </summary>
    public const double Pi = 3.14159274;
    public const double PiOver2 = 1.57079637;
    public const double PiOver4 = 0.785398185;
    public const double PiOver180 = 0.0174532924;
    public const double TwoPi = 6.28318548;

    /// <summary>
    /// Below this length a vector has no usable direction, and Truncate returns zero instead of
    /// dividing by it.
    /// </summary>
    private const float Shortest = 1e-5f;

    // Comparisons. The absolute band exists only in the float AlmostEqual: 5e-5 is both almost equal to and greater than 0.

    public static bool AlmostEqual(float a, float b)
    {
        // The absolute band serves values near 0, the relative one large values: 10000 and 10001
        // differ by 1, within 1.0001, and count as equal; 10000 and 10002 don't.
        var difference = MathF.Abs(a - b);
        return difference < Epsilon || difference <= MathF.Max(MathF.Abs(a), MathF.Abs(b)) * Epsilon;
    }

    /// <summary>
    /// The margin is a ten-thousandth of the larger magnitude: 100.005 isn't greater than 100, but
    /// 100.02 is. Against 0 the margin shrinks with the value, so 1e-6 is already greater.
    /// </summary>
    public static bool AlmostGreater(float a, float b) => a - b > MathF.Max(MathF.Abs(a), MathF.Abs(b)) * Epsilon;

    public static bool AlmostLess(float a, float b) => b - a > MathF.Max(MathF.Abs(a), MathF.Abs(b)) * Epsilon;

    /// <summary>
    /// Takes in the absolute band of AlmostEqual, so 0 passes as greater than or equal to 5e-5.
    /// </summary>
    public static bool AlmostGreaterOrEqual(float x, float y) => AlmostEqual(x, y) || AlmostGreater(x, y);

    public static bool AlmostLessOrEqual(float a, float b) => AlmostEqual(a, b) || AlmostLess(a, b);

    public static bool AlmostEqual(Vec2 a, Vec2 b) => AlmostEqual(a.X, b.X) && AlmostEqual(a.Y, b.Y);

    /// <summary>
    /// Within the tolerance the second argument is returned, even if it is the larger: Min(99.999,
    /// 100) gives 100. Swapping the arguments can therefore change the result; Max works the same
    /// way.
    /// </summary>
    public static float Min(float value1, float value2) => AlmostLess(value1, value2) ? value1 : value2;

    public static float Max(float value1, float value2) => AlmostGreater(value1, value2) ? value1 : value2;

    /// <summary>
    /// Purely relative, unlike the float overload: 0 and 1e-12 are different here. `&lt;=` is what
    /// makes 0 equal to 0.
    /// </summary>
    public static bool AlmostEqual(double a, double b) => Math.Abs(a - b) <= Math.Max(Math.Abs(a), Math.Abs(b)) * dEpsilon;

    public static bool AlmostGreater(double a, double b) => a - b > Math.Max(Math.Abs(a), Math.Abs(b)) * dEpsilon;

    public static bool AlmostLess(double a, double b) => b - a > Math.Max(Math.Abs(a), Math.Abs(b)) * dEpsilon;

    public static bool AlmostGreaterOrEqual(double x, double y) => AlmostEqual(x, y) || AlmostGreater(x, y);

    public static bool AlmostLessOrEqual(double a, double b) => AlmostEqual(a, b) || AlmostLess(a, b);

    public static double Min(double a, double b) => AlmostLess(a, b) ? a : b;

    /// <summary>
    /// Compares squares to spare the root. The tolerance applies to the square, so it is about half
    /// as wide on the length: around 100 it is 0.005. Squaring would hide the sign of `y`, hence
    /// the separate test.
    /// </summary>
    public static bool MagnitudeEqual(Vec2 x, float y) => y >= 0 && AlmostEqual(x.SqrMagnitude, y * y);

    public static bool MagnitudeLess(Vec2 x, float y) => y >= 0 && AlmostLess(x.SqrMagnitude, y * y);

    public static bool MagnitudeLessOrEqual(Vec2 x, float y) => y >= 0 && AlmostLessOrEqual(x.SqrMagnitude, y * y);

    /// <summary>
    /// A length is greater than any negative `y`; the square alone would miss that.
    /// </summary>
    public static bool MagnitudeGreater(Vec2 x, float y) => y < 0 || AlmostGreater(x.SqrMagnitude, y * y);

    public static bool MagnitudeGreaterOrEqual(Vec2 x, float y) => y < 0 || AlmostGreaterOrEqual(x.SqrMagnitude, y * y);

    public static bool MagnitudeEqual(Vec2 x, double y) => AlmostEqual((double)x.SqrMagnitude, y * y);

    public static bool MagnitudeGreater(Vec2 x, double y) => y < 0 || AlmostGreater((double)x.SqrMagnitude, y * y);

    public static bool MagnitudeGreaterOrEqual(Vec2 x, double y) => y < 0 || AlmostGreaterOrEqual((double)x.SqrMagnitude, y * y);

    public static bool MagnitudeEqual(Vec2 a, Vec2 b) => AlmostEqual(a.SqrMagnitude, b.SqrMagnitude);

    // Rounding, lengths and distances.

    public static float Round(float val) => (float)Round((double)val, 4);

    public static float Round(float val, int decimals) => (float)Round((double)val, decimals);

    public static double Round(double val) => Round(val, 4);

    public static Vec2 Round(Vec2 val) => new(Round(val.X), Round(val.Y));

    public static Vec2 Round(Vec2 val, int decimals) => new(Round(val.X, decimals), Round(val.Y, decimals));

    /// <summary>Half to even.</summary>
    public static double Round(double val, int decimals)
    {
        // The cast turns negative numbers into huge ones, so one test guards both ends of the
        // table index.
        if ((uint)decimals > 15)
            throw new ArgumentOutOfRangeException(nameof(decimals));
        // Doubles this large have no fraction left, and scaling the largest would overflow to
        // infinity. NaN passes this test and comes out as NaN.
        if (Math.Abs(val) >= 1e16)
            return val;
        var power = PowersOfTen[decimals];
        return ToNearest(val * power) / power;
    }

    /// <summary>
    /// The index is the number of decimals, so the length of the table and the limit of 15 in Round
    /// belong together.
    /// </summary>
    private static readonly double[] PowersOfTen =
        [1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15];

    private static double ToNearest(double value)
    {
        var whole = Math.Truncate(value);
        // An exact half goes to the even neighbour: 2.5 gives 2, 3.5 gives 4 and -3.5 gives -4.
        // With one decimal, 0.25 thus becomes 0.2 and 0.75 becomes 0.8.
        if (Math.Abs(value - whole) == 0.5)
            return whole % 2 == 0 ? whole : whole + Math.Sign(value);
        return value >= 0 ? Math.Floor(value + 0.5) : Math.Ceiling(value - 0.5);
    }

    /// <summary>Toward zero, so negative values move up.</summary>
    public static double Floor(double val, int decimals)
    {
        // No range check here: negative decimals clear whole digits, so 1234 with -2 gives 1200.
        // With 4 decimals, -1.23456 gives -1.2345.
        var power = Math.Pow(10, decimals);
        return Math.Truncate(val * power) / power;
    }

    public static double Floor(double val) => Floor(val, 4);

    /// <summary>
    /// The float is widened before cutting, so 0.7f, which is about 0.69999999, gives 0.6999.
    /// </summary>
    public static float Floor(float val) => (float)Floor((double)val, 4);

    public static float Floor(float val, int decimals) => (float)Floor((double)val, decimals);

    public static Vec2 Floor(Vec2 val) => new(Floor(val.X), Floor(val.Y));

    public static Vec2 Floor(Vec2 val, int decimals) => new(Floor(val.X, decimals), Floor(val.Y, decimals));

    /// <summary>To the nearest multiple of one half.</summary>
    public static float RoundHalf(float value)
    {
        // Rounds the double to a whole number and halves it: 1.3 goes to 2.6, 3 and 1.5. Ties go
        // to the even whole number, so 0.25 gives 0 and 0.75 gives 1.
        var doubled = value + value;
        var whole = MathF.Truncate(doubled);
        if (MathF.Abs(doubled - whole) == 0.5f)
            return (whole % 2 == 0 ? whole : whole + MathF.Sign(doubled)) * 0.5f;
        return (doubled >= 0 ? MathF.Floor(doubled + 0.5f) : MathF.Ceiling(doubled - 0.5f)) * 0.5f;
    }

    public static Vec2 RoundHalf(Vec2 value) => new(RoundHalf(value.X), RoundHalf(value.Y));

    /// <summary>Rounds to the nearest, unlike every other conversion; NaN and infinity give the maximum.</summary>
    public static int ToInt32(float val) => float.IsNaN(val) ? int.MaxValue : (int)MathF.Round(val);

    public static float RoundMagnitude(Vec2 v) => Round(v.Magnitude);

    public static float RoundSqrMagnitude(Vec2 v) => Round(v.SqrMagnitude);

    public static float Distance(Vec2 value1, Vec2 value2) => RoundMagnitude(value1 - value2);

    public static float Distance(float value1, float value2) => Round(MathF.Abs(value1 - value2));

    /// <summary>
    /// Not rounded, so its root can differ from Distance after the fourth decimal.
    /// </summary>
    public static float DistanceSquared(Vec2 value1, Vec2 value2) => (value2 - value1).SqrMagnitude;

    public static Vec2 Resize(Vec2 v, float length)
    {
        var unit = v.Normalized;
        // Each component is rounded by itself, so the new length is approximate: (1, 1) resized to
        // 1 gives (0.7071, 0.7071), about 0.99999 long.
        return new Vec2(Round(unit.X * length), Round(unit.Y * length));
    }

    /// <summary>Shortens only; a negative length always rescales and reverses.</summary>
    public static Vec2 Truncate(Vec2 v, float length)
    {
        // Squares are compared with tolerance, so a vector barely over the limit is returned
        // unchanged.
        if (length >= 0 && !AlmostGreater(v.SqrMagnitude, length * length))
            return v;
        var magnitude = v.Magnitude;
        // (3, 4) cut to 2 is divided by 5 and gives (1.2, 1.6), unrounded.
        return magnitude > Shortest ? new Vec2(v.X / magnitude * length, v.Y / magnitude * length) : Vec2.Zero;
    }

    // Logic plane and visual space, units. Tables give lengths in centimetres.

    public static Vec3 ConvertToVisual(Vec2 logicVector) => new(logicVector.X, 0, logicVector.Y);

    /// <summary>
    /// Logic Y becomes visual Z, and `y` is the height, which ConvertToLogic drops again.
    /// </summary>
    public static Vec3 ConvertToVisual(Vec2 logicVector, float y) => new(logicVector.X, y, logicVector.Y);

    public static Vec2 ConvertToLogic(Vec3 visualVector) => new(visualVector.X, visualVector.Z);

    public static float ToMeter(long cm) => cm * 0.01f;

    public static long ToCentiMeter(float meter) => Core.Truncate.ToInt64(meter * 100f);

    // Interpolation.

    public static float Lerp(float start, float end, float amount) => (end - start) * amount + start;

    /// <summary>
    /// Rounded to four decimals, unlike the float Lerp. `amount` isn't clamped, so values outside 0
    /// to 1 extrapolate.
    /// </summary>
    public static Vec2 Lerp(Vec2 from, Vec2 to, float amount) =>
        new(Round(from.X + (to.X - from.X) * amount), Round(from.Y + (to.Y - from.Y) * amount));

    /// <summary>
    /// Amounts (0, 0) give value1, (1, 0) value2 and (0, 1) value3.
    /// </summary>
    public static float Barycentric(float value1, float value2, float value3, float amount1, float amount2) =>
        (value2 - value1) * amount1 + value1 + (value3 - value1) * amount2;

    /// <summary>
    /// Runs from value2 at amount 0 to value3 at amount 1; value1 and value4 just shape the curve.
    /// </summary>
    public static float CatmullRom(float value1, float value2, float value3, float value4, float amount)
    {
        double linear = (value3 - value1) * amount;
        // This product and the one above are formed in float and then widened, while `cubed` is
        // multiplied in double. Widening earlier could change the last digits.
        double squared = amount * amount;
        var cubed = amount * squared;
        return (float)(0.5 * (2.0 * value2 + linear
            + (2.0 * value1 - 5.0 * value2 + 4.0 * value3 - value4) * squared
            + (3.0 * value2 - value1 - 3.0 * value3 + value4) * cubed));
    }

    public static float Hermite(float value1, float tangent1, float value2, float tangent2, float amount)
    {
        // Amounts within about 1e-4 of an end return that end's value itself; the double overload
        // does so just at exactly 0 and 1.
        if (AlmostEqual(amount, 0f))
            return value1;
        return AlmostEqual(amount, 1f) ? value2 : (float)Cubic(value1, tangent1, value2, tangent2, amount);
    }

    public static double Hermite(double value1, double tangent1, double value2, double tangent2, double amount) =>
        amount == 0 ? value1 : amount == 1 ? value2 : Cubic(value1, tangent1, value2, tangent2, amount);

    /// <summary>
    /// `a` and `b` are the end values, `t` and `u` their tangents and `s` the position. From 0 to 1
    /// with flat tangents, 0.5 gives -2 * 0.125 + 3 * 0.25 = 0.5.
    /// </summary>
    private static double Cubic(double a, double t, double b, double u, double s)
    {
        var squared = s * s;
        return t * s + ((2 * a - 2 * b + u + t) * (squared * s) + (3 * b - 3 * a - 2 * t - u) * squared) + a;
    }

    /// <summary>
    /// Zero tangents flatten both ends: from 0 to 1, amount 0.25 gives 0.15625. A NaN amount throws
    /// in Clamp.
    /// </summary>
    public static float SmoothStep(float value1, float value2, float amount) => Hermite(value1, 0f, value2, 0f, Clamp(amount, 0f, 1f));

    // Integers, sequences and small tests.

    /// <summary>The minimum wins over a smaller maximum.</summary>
    public static float Clamp(float value, float min, float max)
    {
        // NaN fails both comparisons below and would slip through as the result.
        if (float.IsNaN(value))
            throw new ArgumentOutOfRangeException(nameof(value));
        var capped = max < value ? max : value;
        return capped < min ? min : capped;
    }

    public static int Clamp(int value, int min, int max) => Math.Max(min, Math.Min(max, value));

    public static long Clamp(long value, long min, long max) => Math.Max(min, Math.Min(max, value));

    /// <summary>
    /// Tests the minimum first, so with crossed bounds the maximum can win: 6 between 5 and 3 gives
    /// 3, where the int overload gives 5.
    /// </summary>
    public static T Clamp<T>(T value, T min, T max) where T : IComparable<T> =>
        value.CompareTo(min) < 0 ? min : value.CompareTo(max) <= 0 ? value : max;

    /// <summary>
    /// value &amp; (value - 1) clears the lowest set bit: 8 &amp; 7 is 0, 12 &amp; 11 is 8. The
    /// sign test keeps out 0 and int.MinValue.
    /// </summary>
    public static bool IsPowerOfTwo(int value) => value > 0 && (value & (value - 1)) == 0;

    /// <summary>
    /// An empty sequence gives the starting value int.MinValue instead of throwing; Min gives
    /// int.MaxValue likewise.
    /// </summary>
    public static int Max(IEnumerable<int> values) => values.Aggregate(int.MinValue, Math.Max);

    public static long Max(IEnumerable<long> values) => values.Aggregate(long.MinValue, Math.Max);

    public static int Min(IEnumerable<int> values) => values.Aggregate(int.MaxValue, Math.Min);

    public static long Min(IEnumerable<long> values) => values.Aggregate(long.MaxValue, Math.Min);

    /// <summary>
    /// Wraps around on overflow, where LINQ's own Sum would throw.
    /// </summary>
    public static int Sum(IEnumerable<int> values) => values.Aggregate(0, (sum, value) => unchecked(sum + value));

    public static long Sum(IEnumerable<long> values) => values.Aggregate(0L, (sum, value) => unchecked(sum + value));

    /// <summary>Of a sample; 0 for fewer than two elements.</summary>
    public static double StdDev<T>(IEnumerable<T> list, Func<T, double> values)
    {
        var count = 0;
        double mean = 0, squares = 0;
        foreach (var item in list)
        {
            var value = values(item);
            var before = mean;
            mean += (value - before) / ++count;
            // Uses the distance from the old mean times that from the new, so one pass is enough
            // and `before` must be saved first. For 2, 4, 6 the squares grow 0, 2, 8, and the root
            // of 8 / 2 is 2.
            squares += (value - before) * (value - mean);
        }
        return count > 1 ? Math.Sqrt(squares / (count - 1)) : 0;
    }

    /// <summary>
    /// Position counts too: a rectangle without size away from the origin isn't empty.
    /// </summary>
    public static bool IsEmpty(Rect rect) => rect is { Width: 0, Height: 0, X: 0, Y: 0 };

    public static bool CustomEquals(Vec3 vector, Vec3 compareVector)
    {
        var d = vector - compareVector;
        // The limit is on the squared distance, so points up to about 0.01 apart are equal.
        return d.Z * d.Z + (d.X * d.X + d.Y * d.Y) <= 1e-4f;
    }
}
