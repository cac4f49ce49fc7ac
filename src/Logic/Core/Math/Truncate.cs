namespace Zorv.Core;

/// <summary>
/// The one way from floating point to integers: toward zero, NaN to 0, too large to the nearer limit.
/// Both infinities give the minimum, which a plain cast does not do.
/// </summary>
public static class Truncate
{
    public static int ToInt32(float value) => float.IsPositiveInfinity(value) ? int.MinValue : (int)value;

    public static int ToInt32(double value) => double.IsPositiveInfinity(value) ? int.MinValue : (int)value;

    public static long ToInt64(float value) => float.IsPositiveInfinity(value) ? long.MinValue : (long)value;

    public static long ToInt64(double value) => double.IsPositiveInfinity(value) ? long.MinValue : (long)value;
}
