/*
 * Walks over neighbouring segments and puts a short in-between shape near the boundary of certain
 * pairs. GetTween picks the shape and its timing from the pair, Place turns the timing into a
 * start and a duration, and InsertTweens drops what is too short. The rest is written into the
 * animation it was given, only after the walk has ended.
 */
namespace Zorv.LipSync;

/// <summary>Where an in-between shape stands: at the end of the first shape, over the boundary, or at the start of the second.</summary>
public enum TweenTiming
{
    Early = 0,
    Centered = 1,
    Late = 2,
}

/// <summary>Last stage: between some shapes the mouth passes through another one.</summary>
public static class TweeningOptimizer
{
    /// <summary>
    /// With the maximum below, a tween lasts 5 or 6. Early and late ones thus need a segment of at
    /// least 15 (15 / 3 = 5), centered ones at least 20 on both sides.
    /// </summary>
    private const int tweeningThreshold = 5;
    private const int maxTweenDuration = 6;

    /// <summary>Writes into `animation` and gives it back.</summary>
    public static ContinuousTimestamp<MouthShape> InsertTweens(ContinuousTimestamp<MouthShape> animation)
    {
        // Collected first, because inserting during the walk would change the segments that the
        // index and the durations refer to.
        var changes = new List<TimedValue<MouthShape>>();
        for (var i = 1; i < animation.Count; i++)
        {
            var (first, second) = (animation[i - 1], animation[i]);
            var (shape, timing) = GetTween(first.Value, second.Value);
            if (shape == MouthShape.Invalid)
                continue;
            var (start, duration) = Place(timing, first.TimeRange, second.TimeRange);
            if (duration >= tweeningThreshold)
                changes.Add(new(start, start + duration, shape));
        }
        foreach (var change in changes)
            animation.Insert(change);
        return animation;
    }

    /// <summary>`Invalid` where the mouth goes straight from one to the other.</summary>
    public static (MouthShape Shape, TweenTiming Timing) GetTween(MouthShape first, MouthShape second) => (first, second) switch
    {
        (MouthShape.D, MouthShape.A) => (MouthShape.C, TweenTiming.Early),
        (MouthShape.D, MouthShape.B) => (MouthShape.C, TweenTiming.Centered),
        (MouthShape.D, MouthShape.G) => (MouthShape.C, TweenTiming.Early),
        (MouthShape.D, MouthShape.X) => (MouthShape.C, TweenTiming.Late),
        (MouthShape.C, MouthShape.F) => (MouthShape.E, TweenTiming.Centered),
        (MouthShape.F, MouthShape.C) => (MouthShape.E, TweenTiming.Centered),
        (MouthShape.D, MouthShape.F) => (MouthShape.E, TweenTiming.Centered),
        (MouthShape.H, MouthShape.F) => (MouthShape.E, TweenTiming.Late),
        (MouthShape.F, MouthShape.H) => (MouthShape.E, TweenTiming.Early),
        _ => (MouthShape.Invalid, TweenTiming.Early),
    };

    /// <summary>
    /// Tweens at both ends of one segment can't meet, as each takes at most a third of it.
    /// </summary>
    private static (int Start, int Duration) Place(TweenTiming timing, TimeRange first, TimeRange second)
    {
        switch (timing)
        {
            case TweenTiming.Early:
                var early = Math.Min(first.Duration / 3, maxTweenDuration);
                return (first.End - early, early);
            case TweenTiming.Centered:
                // The shorter neighbour sets the length: 20 and 40 give 5, which starts 2 before
                // the boundary and ends 3 after it, since the half is rounded down.
                var centered = Math.Min(Math.Min(first.Duration, second.Duration) / 4, maxTweenDuration);
                return (first.End - centered / 2, centered);
            case TweenTiming.Late:
                return (second.Begin, Math.Min(second.Duration / 3, maxTweenDuration));
            default:
                throw new ArgumentException($"Unknown Timing: {timing}");
        }
    }
}
