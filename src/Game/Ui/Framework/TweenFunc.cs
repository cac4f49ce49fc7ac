/*
 * Offers easing curves as delegates chosen by TweenType. The first GetTween fills a table by
 * looking up, for each enum value, the public method of the same name; later calls only read it.
 * Each of these curves takes the elapsed time t, start b, change c and duration d, and leads from
 * b at t = 0 to b + c at t = d, the Expo curves only nearly. None of them clamps t or guards
 * against a d of zero, so callers must keep to that range.
 */
namespace Zorv.Ui;

/// <summary>
/// Each name must match a public method of TweenFunc letter for letter, with four floats in and one
/// out. A value without its method makes Initialize throw.
/// </summary>
public enum TweenType
{
    LinearTween, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic, EaseInQuart, EaseOutQuart,
    EaseInOutQuart, EaseInQuint,
    EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine, EaseInOutSine, EaseInExpo, EaseOutExpo, EaseInOutExpo, EaseInCirc, EaseOutCirc,
    EaseInOutCirc,
}

/// <summary>Easing curves: elapsed time, start, change and duration give the value.</summary>
public static class TweenFunc
{
    private static readonly Dictionary<TweenType, Func<float, float, float, float, float>> tweendDic = [];

    public static bool IsInitailized { get; private set; }

    public static void Initialize()
    {
        tweendDic.Clear();
        foreach (var type in Enum.GetValues<TweenType>())
            tweendDic[type] = typeof(TweenFunc).GetMethod(type.ToString())!.CreateDelegate<Func<float, float, float, float, float>>();
        // Set last, so that a failed fill is tried again by the next GetTween.
        IsInitailized = true;
    }

    public static Func<float, float, float, float, float>? GetTween(TweenType tweenType)
    {
        if (!IsInitailized)
            Initialize();
        // Null only for a number that is no member of the enum.
        return tweendDic.GetValueOrDefault(tweenType);
    }

    public static float LinearTween(float t, float b, float c, float d) => t * c / d + b;

    /// <summary>
    /// With b = 10, c = 20 and d = 1, half the time gives 20 * 0.25 + 10 = 15; EaseOutQuad gives 25
    /// there.
    /// </summary>
    public static float EaseInQuad(float t, float b, float c, float d) => c * Power(t / d, 2) + b;

    public static float EaseOutQuad(float t, float b, float c, float d) => -c * (t / d) * (t / d - 2) + b;

    /// <summary>
    /// In the InOut curves of this form s runs from 0 to 2, and both halves meet at s = 1 with the
    /// value b + c / 2. Here s = 1.5 gives b + 0.875 * c.
    /// </summary>
    public static float EaseInOutQuad(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? c / 2 * s * s + b : -c / 2 * ((s - 1) * (s - 3) - 1) + b;

    public static float EaseInCubic(float t, float b, float c, float d) => c * Power(t / d, 3) + b;

    /// <summary>
    /// t / d - 1 runs from -1 to 0, so its cube plus 1 runs from 0 to 1.
    /// </summary>
    public static float EaseOutCubic(float t, float b, float c, float d) => c * (Power(t / d - 1, 3) + 1) + b;

    public static float EaseInOutCubic(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? c / 2 * Power(s, 3) + b : c / 2 * (Power(s - 2, 3) + 2) + b;

    public static float EaseInQuart(float t, float b, float c, float d) => c * Power(t / d, 4) + b;

    /// <summary>
    /// An even power loses the sign of t / d - 1, hence the negative factor and the - 1 where the
    /// odd powers have + 1.
    /// </summary>
    public static float EaseOutQuart(float t, float b, float c, float d) => -c * (Power(t / d - 1, 4) - 1) + b;

    public static float EaseInOutQuart(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? c / 2 * Power(s, 4) + b : -c / 2 * (Power(s - 2, 4) - 2) + b;

    public static float EaseInQuint(float t, float b, float c, float d) => c * Power(t / d, 5) + b;

    public static float EaseOutQuint(float t, float b, float c, float d) => c * (Power(t / d - 1, 5) + 1) + b;

    public static float EaseInOutQuint(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? c / 2 * Power(s, 5) + b : c / 2 * (Power(s - 2, 5) + 2) + b;

    public static float EaseInSine(float t, float b, float c, float d) => -c * (float)Math.Cos(t / d * (Math.PI / 2)) + c + b;

    public static float EaseOutSine(float t, float b, float c, float d) => c * (float)Math.Sin(t / d * (Math.PI / 2)) + b;

    public static float EaseInOutSine(float t, float b, float c, float d) => -c / 2 * ((float)Math.Cos(Math.PI * t / d) - 1) + b;

    /// <summary>
    /// Starts at b + c / 1024, since 2 to the power of -10 isn't zero; EaseOutExpo stops short of
    /// its end by the same amount.
    /// </summary>
    public static float EaseInExpo(float t, float b, float c, float d) => c * (float)Math.Pow(2, 10 * (t / d - 1)) + b;

    public static float EaseOutExpo(float t, float b, float c, float d) => c * (1 - (float)Math.Pow(2, -10 * t / d)) + b;

    public static float EaseInOutExpo(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? c / 2 * (float)Math.Pow(2, 10 * (s - 1)) + b : c / 2 * (2 - (float)Math.Pow(2, -10 * (s - 1))) + b;

    /// <summary>
    /// A t beyond d makes the root's argument negative and the result NaN.
    /// </summary>
    public static float EaseInCirc(float t, float b, float c, float d) => -c * ((float)Math.Sqrt(1 - t / d * (t / d)) - 1) + b;

    public static float EaseOutCirc(float t, float b, float c, float d) => c * MathF.Sqrt(1 - Power(t / d - 1, 2)) + b;

    public static float EaseInOutCirc(float t, float b, float c, float d) =>
        t / (d / 2) is var s && s < 1 ? -c / 2 * ((float)Math.Sqrt(1 - s * s) - 1) + b
        : c / 2 * ((float)Math.Sqrt(1 - (s - 2) * (s - 2)) + 1) + b;

    /// <summary>Falls and bounces to rest within 0 to 1.</summary>
    public static float BounceLogic(float val) => val switch
    {
        < 0.363636f => 7.5625f * val * val,
        < 0.727272f => 7.5625f * Power(val - 0.545454f, 2) + 0.75f,
        < 0.90909f => 7.5625f * Power(val - 0.818181f, 2) + 0.9375f,
        _ => 7.5625f * Power(val - 0.9545454f, 2) + 0.984375f,
    };

    /// <summary>
    /// Multiplies times - 1 times, so times must be at least 1; the curves here pass 2 to 5.
    /// </summary>
    private static float Power(float value, int times)
    {
        var result = value;
        for (var i = 1; i < times; i++)
            result *= value;
        return result;
    }
}
