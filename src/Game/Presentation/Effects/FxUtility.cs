/*
 * Gives effects ready-made curves over time 0 to 1, a random sign, and numbers or vectors that
 * glide to a target. A container holds the state of one glide: the caller writes `TargetValue`,
 * passes it to `UpdateValueToTarget` once a frame and reads `CurrentValue`. Both overloads of that
 * method go through the same steps, so a change to one usually belongs in the other.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Curves and easing that effects share.</summary>
public static class FxUtility
{
    public enum CurveType
    {
        IncreaseLinear,
        IncreaseEaseIn,
        IncreaseEaseOut,
        IncreaseEaseInOut,
        DecreaseLinear,
        DecreaseEaseIn,
        DecreaseEaseOut,
        DecreaseEaseInOut,
        Constant,
    }

    /// <summary>From time 0 to time 1; the caller may change it.</summary>
    public static Curve? AniCurve(CurveType type) => type switch
    {
        CurveType.IncreaseLinear => Between(0, 1, 1, 1),
        CurveType.IncreaseEaseIn => Between(0, 0, 1, 1),
        CurveType.IncreaseEaseOut => Between(0, 1, 1, 0),
        CurveType.IncreaseEaseInOut => Between(0, 0, 1, 0),
        CurveType.DecreaseLinear => Between(1, -1, 0, -1),
        CurveType.DecreaseEaseIn => Between(1, 0, 0, -1),
        CurveType.DecreaseEaseOut => Between(1, -1, 0, 0),
        CurveType.DecreaseEaseInOut => Between(1, 0, 0, 0),
        CurveType.Constant => Between(1, 0, 1, 0),
        _ => null,
    };

    /// <summary>By the exact name of the type.</summary>
    public static Curve? AniCurve(string typeName) => AniCurve(Enum.Parse<CurveType>(typeName));

    /// <summary>
    /// Only the slopes that face each other shape the curve between the two keys, so the outer ones
    /// are 0. Between(0, 0, 1, 0) leaves 0 flat and arrives flat at 1, which eases both ends.
    /// </summary>
    private static Curve Between(float first, float firstSlope, float last, float lastSlope) =>
        new(new CurveKey(0, first, 0, firstSlope), new CurveKey(1, last, lastSlope, 0));

    /// <summary>`minusAmount` is how likely -1 is.</summary>
    public static int RandomPlusMinus(float minusAmount) => SceneRandom.Next(0f, 1f) < minusAmount ? -1 : 1;

    /// <summary>A number that follows its target, each time within the same while.</summary>
    public sealed class UpdateFloatContainer(float initialValue, int durationMs)
    {
        public float TargetValue = initialValue;
        /// <summary>
        /// The target that the running glide was started for; when `TargetValue` differs from it, a
        /// new glide begins.
        /// </summary>
        public float PreviousTargetValue = initialValue;
        public float StartValue;
        public float DiffValue;
        public float CurrentValue = initialValue;
        public int StartTimeMs;
        public int DurationMs = durationMs;
    }

    public sealed class UpdateVector3Container(Vector3 initialValue, int durationMs)
    {
        public Vector3 TargetValue = initialValue;
        public Vector3 PreviousTargetValue = initialValue;
        public Vector3 StartValue;
        public Vector3 CurrentValue = initialValue;
        public int StartTimeMs;
        public int DurationMs = durationMs;
    }

    /// <summary>Once a frame, after `TargetValue` was set.</summary>
    public static void UpdateValueToTarget(UpdateFloatContainer value)
    {
        if (value.CurrentValue == value.TargetValue)
            return;
        if (value.TargetValue != value.PreviousTargetValue)
        {
            // A target that changes on the way is approached from where the value is now, so
            // nothing jumps, and gets the whole duration again: with the value at 5 on its way to
            // 10, a new target of 20 gives a start of 5 and a difference of 15.
            value.StartValue = value.CurrentValue;
            value.DiffValue = value.TargetValue - value.CurrentValue;
            value.StartTimeMs = TimeUtility.TimeMs();
            value.PreviousTargetValue = value.TargetValue;
        }
        // At the end the exact target is set, not a sum with rounding errors, so that the equality
        // test above can stop the work from the next call on.
        value.CurrentValue = TimeUtility.ElapsedMs(value.StartTimeMs) < value.DurationMs
            ? value.StartValue + value.DiffValue * TimeUtility.ElapsedRatio(value.StartTimeMs, value.DurationMs)
            : value.TargetValue;
    }

    public static void UpdateValueToTarget(UpdateVector3Container value)
    {
        if (AreEqual(value.CurrentValue, value.TargetValue))
            return;
        if (!AreEqual(value.TargetValue, value.PreviousTargetValue))
        {
            value.StartValue = value.CurrentValue;
            value.StartTimeMs = TimeUtility.TimeMs();
            value.PreviousTargetValue = value.TargetValue;
        }
        value.CurrentValue = TimeUtility.ElapsedMs(value.StartTimeMs) < value.DurationMs
            ? Vector3.Lerp(value.StartValue, value.TargetValue,
                Math.Clamp(TimeUtility.ElapsedRatio(value.StartTimeMs, value.DurationMs), 0, 1))
            : value.TargetValue;

        // The limit is on the squared distance, so vectors closer than about 0.00001 count as
        // equal.
        static bool AreEqual(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 9.9999994e-11f;
    }
}
