/*
 * Replaces the resting shape in pauses between two segments, writing into the animation it is
 * given. Each inner X goes with both neighbours to `GetPauseShape`, which decides by duration: 11
 * holds the previous shape, 12 to 19 relaxes it, 20 stays X. The first and last segments are left
 * as they are.
 */
namespace Zorv.LipSync;

/// <summary>Fifth stage: in a short pause the mouth doesn't rest, it holds or relaxes.</summary>
public static class PauseOptimizer
{
    private const int blinkPauseDuration = 12;
    private const int shortPauseDuration = 20;

    /// <summary>Writes into `animation` and gives it back.</summary>
    public static ContinuousTimestamp<MouthShape> AnimatePauses(ContinuousTimestamp<MouthShape> animation)
    {
        // Gathered first, since inserting can join segments and shift the indexes the loop reads
        // by.
        var changes = new List<TimedValue<MouthShape>>();
        for (var i = 1; i < animation.Count - 1; i++)
            if (animation[i] is { Value: MouthShape.X } pause)
                changes.Add(pause with { Value = GetPauseShape(animation[i - 1].Value, animation[i + 1].Value, pause.Duration) });
        foreach (var change in changes)
            animation.Insert(change);
        return animation;
    }

    public static MouthShape GetPauseShape(MouthShape previous, MouthShape next, int duration) => duration switch
    {
        < blinkPauseDuration => previous,
        < shortPauseDuration => FindRelaxedPauseShape(previous, next),
        _ => MouthShape.X,
    };

    public static MouthShape FindRelaxedPauseShape(MouthShape previous, MouthShape next)
    {
        var relaxed = AnimatingUtilities.GetRelaxedMouthShape(previous);
        if (relaxed != next)
            return relaxed;
        // The second try gets `next` twice, so it ends there: relaxed `next` if that differs from
        // `next`, else X.
        return previous == next ? MouthShape.X : FindRelaxedPauseShape(next, next);
    }
}
