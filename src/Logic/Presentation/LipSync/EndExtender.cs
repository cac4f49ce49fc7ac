namespace Zorv.LipSync;

/// <summary>Third stage: a mouth lingers into a long pause instead of closing at once, and rests at the end.</summary>
public static class EndExtender
{
    private const int periodTimeThreshold = 35;
    private const int maxExtendDuration = 20;
    private const int backwardFindDuration = 25;

    public static ContinuousTimestamp<MouthShape> ExtendEnding(ContinuousTimestamp<MouthShape> animation)
    {
        var result = animation.ChangeTimeBound(animation.TimeBound.EndAdjusted(animation.TimeBound.End + periodTimeThreshold));
        var changes = new List<TimedValue<MouthShape>>();
        for (var i = 1; i < result.Count; i++)
        {
            var pause = result[i];
            if (pause.Value != MouthShape.X || pause.Duration <= periodTimeThreshold)
                continue;
            // Of a mouth that closes step by step, its widest shape lingers.
            var lingering = result[i - 1];
            var walked = lingering.Duration;
            for (var j = i - 2; j >= 0 && walked <= backwardFindDuration && result[j].Value.IsLargerThan(lingering.Value); j--)
            {
                lingering = result[j];
                walked += lingering.Duration;
            }
            var extension = Math.Min(pause.Duration / 2, maxExtendDuration);
            changes.Add(new(lingering.BeginTime, pause.BeginTime + extension, lingering.Value));
        }
        foreach (var change in changes)
            result.Insert(change);
        return result;
    }
}
