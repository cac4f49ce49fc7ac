/*
 * Maps progress, normally 0 to 1, to a value between two ends along a chosen curve. `Evaluate`
 * picks the method by `TransitionType`, and its vector form does so once for each axis. The curves
 * scale a unit shape by `end - start` and add `start`; the in-out ones double the progress and
 * treat the halves apart. Nothing is kept between calls. `CircularLerp` and `Spring` have no enum
 * value and are called directly.
 */
namespace Zorv.Core;

public enum TransitionType
{
    /// <summary>
    /// `None` has no curve, so `Evaluate` throws for it. `EaseIn` and `EaseOut` are evaluated as
    /// plain `Linear`.
    /// </summary>
    None, Linear, EaseIn, EaseOut,
    EaseInSine, EaseOutSine, EaseInOutSine,
    EaseInQuad, EaseOutQuad, EaseInOutQuad,
    EaseInCubic, EaseOutCubic, EaseInOutCubic,
    EaseInQuart, EaseOutQuart, EaseInOutQuart,
    EaseInQuint, EaseOutQuint, EaseInOutQuint,
    EaseInExpo, EaseOutExpo, EaseInOutExpo,
    EaseInCirc, EaseOutCirc, EaseInOutCirc,
    EaseInBack, EaseOutBack, EaseInOutBack,
    EaseInElastic, EaseOutElastic, EaseInOutElastic,
    EaseInBounce, EaseOutBounce, EaseInOutBounce,
}

/// <summary>
/// Easing curves from `start` to `end`. Combatants move along them, so every single step of arithmetic is fixed.
/// The exponential curves have no end cases and miss both ends a little.
/// </summary>
public static class Transition
{
    private const float Pi = MathHelper.fPi, HalfPi = MathHelper.fPiOver2, TwoPi = MathHelper.fTwoPi;

    /// <summary>
    /// Progress is not clamped here. At 1.5 `Linear` runs on half the distance past `end`, and the
    /// circular curves can give NaN, so callers must keep the range.
    /// </summary>
    public static float Evaluate(TransitionType type, float start, float end, float progress) => type switch
    {
        TransitionType.Linear or TransitionType.EaseIn or TransitionType.EaseOut => Linear(start, end, progress),
        TransitionType.EaseInSine => EaseInSine(start, end, progress),
        TransitionType.EaseOutSine => EaseOutSine(start, end, progress),
        TransitionType.EaseInOutSine => EaseInOutSine(start, end, progress),
        TransitionType.EaseInQuad => EaseInQuad(start, end, progress),
        TransitionType.EaseOutQuad => EaseOutQuad(start, end, progress),
        TransitionType.EaseInOutQuad => EaseInOutQuad(start, end, progress),
        TransitionType.EaseInCubic => EaseInCubic(start, end, progress),
        TransitionType.EaseOutCubic => EaseOutCubic(start, end, progress),
        TransitionType.EaseInOutCubic => EaseInOutCubic(start, end, progress),
        TransitionType.EaseInQuart => EaseInQuart(start, end, progress),
        TransitionType.EaseOutQuart => EaseOutQuart(start, end, progress),
        TransitionType.EaseInOutQuart => EaseInOutQuart(start, end, progress),
        TransitionType.EaseInQuint => EaseInQuint(start, end, progress),
        TransitionType.EaseOutQuint => EaseOutQuint(start, end, progress),
        TransitionType.EaseInOutQuint => EaseInOutQuint(start, end, progress),
        TransitionType.EaseInExpo => EaseInExpo(start, end, progress),
        TransitionType.EaseOutExpo => EaseOutExpo(start, end, progress),
        TransitionType.EaseInOutExpo => EaseInOutExpo(start, end, progress),
        TransitionType.EaseInCirc => EaseInCirc(start, end, progress),
        TransitionType.EaseOutCirc => EaseOutCirc(start, end, progress),
        TransitionType.EaseInOutCirc => EaseInOutCirc(start, end, progress),
        TransitionType.EaseInBack => EaseInBack(start, end, progress),
        TransitionType.EaseOutBack => EaseOutBack(start, end, progress),
        TransitionType.EaseInOutBack => EaseInOutBack(start, end, progress),
        TransitionType.EaseInElastic => EaseInElastic(start, end, progress),
        TransitionType.EaseOutElastic => EaseOutElastic(start, end, progress),
        TransitionType.EaseInOutElastic => EaseInOutElastic(start, end, progress),
        TransitionType.EaseInBounce => EaseInBounce(start, end, progress),
        TransitionType.EaseOutBounce => EaseOutBounce(start, end, progress),
        TransitionType.EaseInOutBounce => EaseInOutBounce(start, end, progress),
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, "There is no such curve."),
    };

    /// <summary>
    /// Both axes get the same progress and thus the same fraction, so the point stays on the line
    /// through `start` and `end`, apart from rounding, even where a curve overshoots.
    /// </summary>
    public static Vec2 Evaluate(TransitionType type, Vec2 start, Vec2 end, float progress) =>
        new(Evaluate(type, start.X, end.X, progress), Evaluate(type, start.Y, end.Y, progress));

    private static float Exp2(float power) => MathF.Pow(2f, power);

    /// <summary>
    /// At 1 this gives `(end - start) + start`, which rounding can move off `end`: from 1e8 to 1 it
    /// returns 0, as the difference rounds to -1e8.
    /// </summary>
    public static float Linear(float start, float end, float value) => (end - start) * value + start;

    public static float EaseInSine(float start, float end, float value)
    {
        var c = end - start;
        return c - c * MathF.Cos(value * HalfPi) + start;
    }

    public static float EaseOutSine(float start, float end, float value) => (end - start) * MathF.Sin(value * HalfPi) + start;

    /// <summary>
    /// The cosine falls from 1 to -1, so the bracket runs from 0 to -2 and the factor -0.5 turns
    /// that into 0 to 1.
    /// </summary>
    public static float EaseInOutSine(float start, float end, float value) => (end - start) * -0.5f * (MathF.Cos(value * Pi) - 1) + start;

    public static float EaseInQuad(float start, float end, float value) => (end - start) * value * value + start;

    /// <summary>
    /// Equals 1 - (1 - value)² as a fraction: halfway in time gives 0.75 of the distance.
    /// </summary>
    public static float EaseOutQuad(float start, float end, float value) => start - (end - start) * value * (value - 2);

    public static float EaseInOutQuad(float start, float end, float value)
    {
        float c = end - start, w = value + value;
        // With value 0.25, `w` is 0.5 and the fraction 0.125. With 0.75, `w` becomes 0.5 after the
        // subtraction and the fraction is 0.875, the mirror image.
        if (w < 1)
            return w * (c * 0.5f * w) + start;
        w -= 1;
        return c * -0.5f * (w * (w - 2) - 1) + start;
    }

    public static float EaseInCubic(float start, float end, float value) => (end - start) * value * value * value + start;

    public static float EaseOutCubic(float start, float end, float value)
    {
        // `q` runs from -1 to 0, so its cube plus 1 runs from 0 to 1; halfway gives 0.875.
        var q = value - 1;
        return (end - start) * (q * (q * q) + 1) + start;
    }

    public static float EaseInOutCubic(float start, float end, float value)
    {
        float w = value + value, h = (end - start) * 0.5f;
        if (w < 1)
            return w * (w * (h * w)) + start;
        // Continues from the middle with `q` from -1 to 0. At value 0.5 the bracket is 1 and the
        // result half the distance, which is where the first branch ends.
        var q = w - 2;
        return h * (q * (q * q) + 2) + start;
    }

    public static float EaseInQuart(float start, float end, float value) => (end - start) * value * value * value * value + start;

    public static float EaseOutQuart(float start, float end, float value)
    {
        var q = value - 1;
        // An even power is positive for negative `q`, so here the fourth power is subtracted from
        // 1, where the cubic curve adds. Halfway gives 0.9375.
        return start - (end - start) * (q * (q * (q * q)) - 1);
    }

    public static float EaseInOutQuart(float start, float end, float value)
    {
        float c = end - start, w = value + value;
        if (w < 1)
            return w * (w * (w * (c * 0.5f * w))) + start;
        var q = w - 2;
        return c * -0.5f * (q * (q * (q * q)) - 2) + start;
    }

    public static float EaseInQuint(float start, float end, float value) => (end - start) * value * value * value * value * value + start;

    public static float EaseOutQuint(float start, float end, float value)
    {
        var q = value - 1;
        // The brackets multiply from the right. Written as a plain chain the product would group
        // from the left and could round differently in the last bits.
        return (end - start) * (q * (q * (q * (q * q))) + 1) + start;
    }

    public static float EaseInOutQuint(float start, float end, float value)
    {
        float w = value + value, h = (end - start) * 0.5f;
        if (w < 1)
            return w * (w * (w * (w * (h * w)))) + start;
        var q = w - 2;
        return h * (q * (q * (q * (q * q))) + 2) + start;
    }

    /// <summary>
    /// At 0 the fraction is still 2^-10, about 0.001, so the curve starts slightly off `start`. At
    /// 1 the power is 1 and it arrives.
    /// </summary>
    public static float EaseInExpo(float start, float end, float value) => (end - start) * Exp2((value - 1) * 10) + start;

    /// <summary>
    /// The other way round: exact at 0, but at 1 it is 2^-10 of the distance short of `end`.
    /// </summary>
    public static float EaseOutExpo(float start, float end, float value) => (end - start) * (1 - Exp2(value * -10)) + start;

    public static float EaseInOutExpo(float start, float end, float value)
    {
        float w = value + value, a = w - 1;
        // Off by 2^-11 of the distance at both ends. In the middle `a` is 0 and the second branch
        // gives exactly half.
        return (end - start) * 0.5f * (w < 1 ? Exp2(a * 10) : 2 - Exp2(a * -10)) + start;
    }

    /// <summary>
    /// Above 1 the root gets a negative number and the result is NaN. At 0.6 the root is 0.8 and
    /// the fraction 0.2.
    /// </summary>
    public static float EaseInCirc(float start, float end, float value) => start - (end - start) * (MathF.Sqrt(1 - value * value) - 1);

    public static float EaseOutCirc(float start, float end, float value)
    {
        var q = value - 1;
        return (end - start) * MathF.Sqrt(1 - q * q) + start;
    }

    public static float EaseInOutCirc(float start, float end, float value)
    {
        float c = end - start, w = value + value;
        if (w < 1)
            return c * -0.5f * (MathF.Sqrt(1 - w * w) - 1) + start;
        var q = w - 2;
        return c * 0.5f * (MathF.Sqrt(1 - q * q) + 1) + start;
    }

    /// <summary>
    /// The bracket is negative up to about 0.63, so the value first moves behind `start`: halfway
    /// it is at about -0.088 of the distance. Both ends still come out right because the factors
    /// differ by 1.
    /// </summary>
    public static float EaseInBack(float start, float end, float value) =>
        (end - start) * value * value * (value * 2.70158f - 1.70158f) + start;

    /// <summary>
    /// Mirror of `EaseInBack`: it passes `end` and comes back, standing at about 1.088 of the
    /// distance halfway.
    /// </summary>
    public static float EaseOutBack(float start, float end, float value)
    {
        var q = value - 1;
        return (end - start) * (q * q * (q * 2.70158f + 1.70158f) + 1) + start;
    }

    public static float EaseInOutBack(float start, float end, float value)
    {
        float h = (end - start) * 0.5f, w = value + value;
        if (w < 1)
            return h * (w * w * (w * 3.5949094f - 2.5949094f)) + start;
        var q = w - 2;
        return h * (q * q * (q * 3.5949094f + 2.5949094f) + 2) + start;
    }

    public static float EaseInElastic(float start, float end, float value)
    {
        var c = end - start;
        // Without this case the formula gives about -0.0005 of the distance at 0.
        if (value == 0)
            return start;
        if (value == 1)
            return c + start;
        var q = value - 1;
        // 0.075 is a quarter of the period 0.3, so at `q` = 0 the sine is 1 and the swing ends on
        // `end`.
        return start + c * Exp2(q * 10) * MathF.Sin((q - 0.075f) * -TwoPi / 0.3f);
    }

    public static float EaseOutElastic(float start, float end, float value)
    {
        var c = end - start;
        if (value == 0)
            return start;
        // At 1 the formula would still be about 0.0005 of the distance past `end`, hence the exact
        // case.
        return value == 1 ? c + start : c + c * Exp2(value * -10) * MathF.Sin((value - 0.075f) * TwoPi / 0.3f) + start;
    }

    public static float EaseInOutElastic(float start, float end, float value)
    {
        float c = end - start, w = value + value, a = w - 1;
        if (value == 0)
            return start;
        if (w == 2)
            return c + start;
        // The halves meet at `w` = 1: `a` is 0, the sine is 1 in the first formula and -1 in the
        // second, and both give half the distance.
        return w < 1
            ? start + c * Exp2(a * 10) * MathF.Sin((a - 0.075f) * -TwoPi / 0.3f) * 0.5f
            : c + c * Exp2(a * -10) * MathF.Sin((a - 0.075f) * TwoPi / 0.3f) * 0.5f + start;
    }

    public static float EaseOutBounce(float start, float end, float value)
    {
        const float k = 7.5625f;
        float b;
        // Four parabolas that touch 1 where they join. The first reaches 1 at 4/11; the later ones
        // dip to 0.75, 0.9375 and 0.984375, and the last climbs back to 1 at value 1.
        if (value < 0.36363637f)
            b = value * k * value;
        else if (value < 0.72727275f)
            b = Bounce(value + -0.54545456f, 0.75f);
        else if ((double)value < 0.9090909090909091)
            b = Bounce(value + -0.8181818f, 0.9375f);
        else
            b = Bounce(value + -0.95454544f, 0.984375f);
        return (end - start) * b + start;

        static float Bounce(float q, float height) => q * (q * k) + height;
    }

    public static float EaseInBounce(float start, float end, float value)
    {
        var c = end - start;
        // Plays `EaseOutBounce` backward. It is asked for the bare distance from 0, so that
        // `start` is added only once.
        return c - EaseOutBounce(0, c, 1 - value) + start;
    }

    public static float EaseInOutBounce(float start, float end, float value)
    {
        float c = end - start, w = value + value;
        // The first half is `EaseInBounce` from 0 to `c` at double pace, written out; the second
        // is `EaseOutBounce` scaled by half and raised by half.
        return value < 0.5f
            ? (c - EaseOutBounce(0, c, 1 - w) + 0) * 0.5f + start
            : c * 0.5f + EaseOutBounce(0, c, w - 1) * 0.5f + start;
    }

    /// <summary>Degrees, along the shorter arc.</summary>
    public static float CircularLerp(float start, float end, float value)
    {
        // Going from 350 to 10, `d` is -340 and the path is 20 degrees upward, ending at 370. The
        // result is not wrapped back into 0 to 360, and only one full turn is corrected.
        var d = end - start;
        if (d < -180)
            return (360 - start + end) * value + start;
        return d > 180 ? start - (360 - end + start) * value : d * value + start;
    }

    public static float Spring(float start, float end, float value)
    {
        // Past 1 the base of the power below would be negative and give NaN. The clamp also makes
        // the ends exact fractions: 0 at 0 and 1 at 1.
        var v = MathHelper.Clamp(value, 0f, 1f);
        var swing = MathF.Sin(v * Pi * (v * (v * (v * 2.5f)) + 0.2f));
        return (end - start) * (((1 - v) * 1.2f + 1) * (v + MathF.Pow(1 - v, 2.2f) * swing)) + start;
    }
}
